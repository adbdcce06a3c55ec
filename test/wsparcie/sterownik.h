// A driver for tests, below the links: it records every text, refuses what it is told to, and either answers by itself
// as one of the six engines or lets the real driver run the statements.
#pragma once
#include <initializer_list>
#include <mutex>
#include <variant>
#include <vector>

#include "rodzaj_bazy.h"
#include "rtl/Seams.h"
#include "tollib/Driver.h"

// A value of an answer: null, number or text. Dates are given as texts.
using TWartosc = std::variant<std::nullptr_t, int, double, AnsiString>;

// Serves every link opened while it lives, from any thread; it must outlive them.
class TSterownik {
public:
    TSterownik();                                       // before the real driver
    explicit TSterownik(TSLVRodzajBazyDanych rodzaj);   // alone
    explicit TSterownik(const char* silnik);            // the same, as an engine of that name

    // Rows for each query that holds the fragment; the newest answer counts. Other queries have no rows and no columns.
    void Odpowiedz(const AnsiString& fragment, std::initializer_list<AnsiString> kolumny,
                   std::initializer_list<std::initializer_list<TWartosc>> wiersze);
    // Each statement that holds the fragment fails with this number and message, such as "[42S02] Brak tabeli".
    void Odmawiaj(const AnsiString& fragment, int numer, const AnsiString& opis);
    // The n-th text from now fails, 1 being the next; zerwij: the connection dies with it.
    void OdmowPrzy(int n, bool zerwij = false);

    // What was sent. Transactions show as <begin>, <commit> and <rollback>; parameters follow their text, " <- 1, Mleko"
    // for each row.
    std::vector<AnsiString> Teksty() const;
    int Ile(const AnsiString& fragment) const;          // texts that hold the fragment
    void Zapomnij();                                    // the texts, not the answers
    AnsiString TekstPolaczenia() const;                 // of the last connection

private:
    class TPolaczenie;
    struct TOdpowiedz {
        AnsiString Fragment;
        TMRows Wiersze;
    };
    struct TOdmowa {
        AnsiString Fragment, Opis;
        int Numer;
    };
    void Przyjmij(const AnsiString& tekst, bool& zerwane);  // records it, and raises when it is to fail
    TMRows Wiersze(const AnsiString& sql) const;

    const char* FSilnik;                                // null: the real driver answers
    mutable std::mutex FSekcja;
    std::vector<AnsiString> FTeksty;
    std::vector<TOdpowiedz> FOdpowiedzi;
    std::vector<TOdmowa> FOdmowy;
    AnsiString FTekstPolaczenia;
    int FDoOdmowy = 0;                                  // texts until the refused one; 0 none
    bool FZerwij = false;
    TSubstitute<decltype(Seams::DatabaseDriver)> FMiejsce;
};
