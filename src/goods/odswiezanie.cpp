#include "odswiezanie.h"

#include <algorithm>

#include "tollib/TdtTools.h"
#include "zapytanie.h"

constexpr TDateTime najdluzszaTransakcja = Minutes(10);

void TOdswiezanie::Laduj(const std::function<void()>& praca)
{
    if (FTrwa)
        return;
    const TBezNastepnych bezNastepnych(*this);
    praca();
}

void TOdswiezanie::Calosc(const std::function<void()>& praca)
{
    FBylo = true;
    try {
        UstalCzas();
        praca();
    } catch (...) {
        CzytajWszystko();
        throw;
    }
}

void TOdswiezanie::Nowsze(const std::function<void()>& praca)
{
    const TDateTime czas = FCzas;
    try {
        UstalCzas();
        praca();
    } catch (...) {
        if (!CzyCzytacWszystko())    // else a setting changed meanwhile that everything must be read for
            FCzas = czas;
        throw;
    }
}

void TOdswiezanie::UstalCzas()
{
    const TZapytanie czas(FBaza, "select getdate() as Teraz");
    FOd = FCzas;
    FCzas = czas.FieldByName("Teraz")->GetAsDateTime() - Seconds(1);
}

void TOdswiezanie::CofnijDoSpoznionych(
    const AnsiString& kolumnyITabela,
    const std::function<bool(const TMRows& wiersze, size_t wiersz, TDateTime zmiana)>& czyZnana)
{
    const auto czas = [](TDateTime t) { return TdtTools(t).ToDBField(10); };
    const TZapytanie zmiany(FBaza, "select " + kolumnyITabela + " where Zmiana >= " + czas(FOd - najdluzszaTransakcja) +
                                       " and Zmiana < " + czas(FOd));
    const TMRows& wiersze = *zmiany.GetRows();
    for (size_t i = 0; i < RowCount(wiersze); i++) {
        const TDateTime zmiana = wiersze.back().GetFloat(i);
        if (!czyZnana(wiersze, i, zmiana))
            FOd = std::min(FOd, zmiana);
    }
}
