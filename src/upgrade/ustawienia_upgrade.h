#pragma once
#include <initializer_list>
#include <optional>
#include <vector>

#include "USLVDB.h"

inline namespace slvdb {

// Single settings of the table Konfig, read and written inside the upgrade's transaction.
struct TUstawienie {
    const char *grupa, *nazwa;
};

std::optional<AnsiString> OdczytajUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie);    // none: not set
int OdczytajLiczbe(TSLVBazaDanych& baza, const TUstawienie& ustawienie, int domyslna);    // also for other texts
void ZapiszUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie, const AnsiString& wartosc);
void UsunUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie);

// A new setting starts with the value of an older one; it keeps its own when it is set already.
struct TKopiaUstawienia {
    TUstawienie skad, dokad;
};
void KopiujUstawienia(TSLVBazaDanych& baza, std::initializer_list<TKopiaUstawienia> kopie);

// One SQL text of several, as this engine joins them.
AnsiString PolaczTeksty(const TSLVBazaDanych& baza, std::initializer_list<AnsiString> tekstySQL);

// Long texts are stored in pieces of 255 characters, the last one shorter; an empty text has none.
std::vector<AnsiString> PodzielTekst(const AnsiString& tekst);

}    // namespace slvdb
