/*
 * Stands between the links and the database: each connection opened through the seam is a
 * TPolaczenie, which reports its texts to the shared TSterownik. Przyjmij records a text and
 * throws if it is to be refused; otherwise the statement goes to the real connection or, when
 * there is none, to the prepared answers. Lists, counters and connection text are shared by all
 * connections and guarded by FSekcja, while a break is remembered in the broken connection alone.
 */
#include "wsparcie/sterownik.h"

#include <algorithm>

#include "rtl/Exceptions.h"

namespace {

constexpr const char* silniki[] = {
    // as the engines report themselves, by TSLVRodzajBazyDanych
    "SQL Anywhere", "Microsoft SQL Server",       "Adaptive Server Anywhere",
    "PostgreSQL",   "Adaptive Server Enterprise", "MariaDB",
};

[[noreturn]] void Odmow(int numer, const AnsiString& opis)
{
    EMException blad(nullptr, opis);
    blad.AddTopic(AnsiString("MODBCDRV/") + ToText(numer), "Błąd ODBC", opis);
    throw blad;
}

void Dodaj(TMColumn& kolumna, const TWartosc& wartosc)
{
    if (const int* liczba = std::get_if<int>(&wartosc))
        kolumna.AddInteger(*liczba);
    else if (const double* ulamek = std::get_if<double>(&wartosc))
        kolumna.AddFloat(*ulamek);
    else if (const AnsiString* tekst = std::get_if<AnsiString>(&wartosc))
        kolumna.AddText(tekst->Bytes());
    else
        kolumna.AddNull();
}

// Columns are stored one by one, so the outer loop walks row numbers and the inner one picks that
// row's value from each column. Rows (1, Mleko) and (2, null) give " <- 1, Mleko <- 2, null".
AnsiString Parametry(const TMRows& wiersze)
{
    AnsiString tekst;
    for (size_t i = 0; i < RowCount(wiersze); i++)
        for (const TMColumn& kolumna : wiersze)
            tekst += AnsiString(&kolumna == &wiersze.front() ? " <- " : ", ") +
                     (kolumna.IsNull(i) ? "null" : kolumna.AsString(i));
    return tekst;
}

class TWynik : public TMDriverResult {
public:
    explicit TWynik(TMRows wiersze) : FWiersze(std::move(wiersze)) {}
    void Read(TMRows* rows) override
    {
        if (rows)
            *rows = FWiersze;
    }

private:
    TMRows FWiersze;
};

}    // namespace

class TSterownik::TPolaczenie : public TMDriverConnection {
public:
    TPolaczenie(TSterownik& sterownik, std::unique_ptr<TMDriverConnection> prawdziwe)
        : FSterownik(sterownik), FPrawdziwe(std::move(prawdziwe))
    {
    }
    AnsiString EngineName() const override { return FPrawdziwe ? FPrawdziwe->EngineName() : FSterownik.FSilnik; }
    bool IsDead() override { return FZerwane || (FPrawdziwe && FPrawdziwe->IsDead()); }

    void BeginTransaction() override
    {
        Przyjmij("<begin>");
        if (FPrawdziwe)
            FPrawdziwe->BeginTransaction();
    }
    void EndTransaction(bool commit) override
    {
        // A refused commit must not leave the real transaction open, so it is rolled back before
        // the error goes on to the caller.
        try {
            Przyjmij(commit ? "<commit>" : "<rollback>");
        } catch (const Exception&) {
            if (FPrawdziwe)
                FPrawdziwe->EndTransaction(false);
            throw;
        }
        if (FPrawdziwe)
            FPrawdziwe->EndTransaction(commit);
    }
    std::unique_ptr<TMDriverResult> Execute(const AnsiString& text, const TMParams* params, int timeout) override
    {
        TMRows parametry;
        if (params)
            AddRow(parametry, *params);
        Przyjmij(text + Parametry(parametry));
        return FPrawdziwe ? FPrawdziwe->Execute(text, params, timeout)
                          : std::make_unique<TWynik>(FSterownik.Wiersze(text));
    }
    void ExecuteRows(const AnsiString& text, const TMRows& rows, int timeout) override
    {
        // A whole batch is one text, so it counts once for Ile and for OdmowPrzy however many rows
        // it has.
        Przyjmij(text + Parametry(rows));
        if (FPrawdziwe)
            FPrawdziwe->ExecuteRows(text, rows, timeout);
    }

private:
    void Przyjmij(const AnsiString& tekst)
    {
        // A broken connection refuses here, before TSterownik is reached, so such texts are
        // neither recorded nor counted towards OdmowPrzy.
        if (FZerwane)
            Odmow(0, "[08S01] Połączenie zerwane");
        FSterownik.Przyjmij(tekst, FZerwane);
    }

    TSterownik& FSterownik;
    std::unique_ptr<TMDriverConnection> FPrawdziwe;    // null: the script answers
    bool FZerwane = false;
};

TSterownik::TSterownik() : TSterownik(nullptr) {}

TSterownik::TSterownik(TSLVRodzajBazyDanych rodzaj) : TSterownik(silniki[rodzaj]) {}

// Only the pointer to the name is kept, so its text must live as long as the driver. FMiejsce is
// the last member: the fields its function uses are ready before it is installed and outlive it.
TSterownik::TSterownik(const char* silnik)
    : FSilnik(silnik), FMiejsce(Seams::DatabaseDriver, [this](const AnsiString& tekst, int czas) {
          const std::lock_guard blokada(FSekcja);
          FTekstPolaczenia = tekst;
          return std::make_unique<TPolaczenie>(*this, FSilnik ? nullptr : ConnectOdbc(tekst, czas));
      })
{
}

void TSterownik::Odpowiedz(const AnsiString& fragment, std::initializer_list<AnsiString> kolumny,
                           std::initializer_list<std::initializer_list<TWartosc>> wiersze)
{
    TMRows wynik;
    for (const AnsiString& nazwa : kolumny) {
        const size_t i = wynik.size();
        // The column takes its type from the first row that is not null there: null, then 5 makes
        // ftInteger, and nulls alone or no rows make ftText. Every row needs a value for each
        // column, since they are read by position without a count.
        const auto wartosc =
            std::find_if(wiersze.begin(), wiersze.end(), [&](auto& wiersz) { return wiersz.begin()[i].index() != 0; });
        constexpr TMFieldType typy[] = {ftText, ftInteger, ftExtended, ftText};    // by TWartosc
        wynik.emplace_back(nazwa, typy[wartosc == wiersze.end() ? 0 : wartosc->begin()[i].index()]);
        for (const auto& wiersz : wiersze)
            Dodaj(wynik.back(), wiersz.begin()[i]);
    }
    const std::lock_guard blokada(FSekcja);
    FOdpowiedzi.push_back({fragment, std::move(wynik)});
}

void TSterownik::Odmawiaj(const AnsiString& fragment, int numer, const AnsiString& opis)
{
    const std::lock_guard blokada(FSekcja);
    FOdmowy.push_back({fragment, opis, numer});
}

void TSterownik::OdmowPrzy(int n, bool zerwij)
{
    const std::lock_guard blokada(FSekcja);
    FDoOdmowy = n;
    FZerwij = zerwij;
}

std::vector<AnsiString> TSterownik::Teksty() const
{
    const std::lock_guard blokada(FSekcja);
    return FTeksty;
}

int TSterownik::Ile(const AnsiString& fragment) const
{
    const std::lock_guard blokada(FSekcja);
    return static_cast<int>(
        std::count_if(FTeksty.begin(), FTeksty.end(), [&](auto& tekst) { return tekst.Find(fragment) >= 0; }));
}

void TSterownik::Zapomnij()
{
    const std::lock_guard blokada(FSekcja);
    FTeksty.clear();
}

AnsiString TSterownik::TekstPolaczenia() const
{
    const std::lock_guard blokada(FSekcja);
    return FTekstPolaczenia;
}

void TSterownik::Przyjmij(const AnsiString& tekst, bool& zerwane)
{
    const std::lock_guard blokada(FSekcja);
    FTeksty.push_back(tekst);
    // OdmowPrzy(2) lets one text through, 2 to 1, and refuses the next, 1 to 0; at 0 the countdown
    // is off. The text is already recorded by then, so Teksty shows refused ones too.
    if (FDoOdmowy > 0 && --FDoOdmowy == 0) {
        zerwane = FZerwij;
        Odmow(0, "[HY000] Odmowa na życzenie testu");
    }
    // Refusals are tried in the order they were added, so the first that fits gives the number and
    // message, whereas Wiersze looks from the newest answer back.
    for (const TOdmowa& odmowa : FOdmowy)
        if (tekst.Find(odmowa.Fragment) >= 0)
            Odmow(odmowa.Numer, odmowa.Opis);
}

TMRows TSterownik::Wiersze(const AnsiString& sql) const
{
    const std::lock_guard blokada(FSekcja);
    const auto odpowiedz =
        std::find_if(FOdpowiedzi.rbegin(), FOdpowiedzi.rend(), [&](auto& o) { return sql.Find(o.Fragment) >= 0; });
    return odpowiedz == FOdpowiedzi.rend() ? TMRows() : odpowiedz->Wiersze;
}
