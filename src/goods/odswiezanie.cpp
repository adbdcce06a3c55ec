#include "odswiezanie.h"

#include <algorithm>

#include "silniki.h"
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

bool TOdswiezanie::CzyCzeka() const { return FBaza.FLinkGlowny->GetInOthersTransaction(); }

bool TOdswiezanie::CzyPewne(int cofniete) const
{
    return !CzyCzeka() && FBaza.FLinkGlowny->GetTakenBack() == cofniete;
}

void TOdswiezanie::Calosc(const std::function<void()>& praca)
{
    FBylo = true;
    const int cofniete = FBaza.FLinkGlowny->GetTakenBack();
    try {
        UstalCzas();
        praca();
    } catch (...) {
        CzytajWszystko();
        throw;
    }
    FNiepewne = CzyPewne(cofniete) ? -1 : cofniete;
}

bool TOdswiezanie::CzyCzytacWszystko() const
{
    return FCzas < 0.1 || (FNiepewne >= 0 && FNiepewne != FBaza.FLinkGlowny->GetTakenBack());
}

void TOdswiezanie::Nowsze(const std::function<void()>& czytaj, const std::function<void()>& przyjmij)
{
    const int cofniete = FBaza.FLinkGlowny->GetTakenBack();
    const TDateTime czas = FCzas;
    const auto odNowa = [&] {
        if (!CzyCzytacWszystko())    // else a setting changed meanwhile that everything must be read for
            FCzas = czas;
    };
    try {
        UstalCzas();
        czytaj();
        if (CzyPewne(cofniete)) {
            FNiepewne = -1;
            return przyjmij();
        }
    } catch (...) {
        odNowa();
        throw;
    }
    odNowa();
}

void TOdswiezanie::UstalCzas()
{
    const TZapytanie czas(FBaza, "select getdate() as Teraz");
    const TDateTime teraz = czas.FieldByName("Teraz")->GetAsDateTime() - Seconds(1);
    FOd = std::min(FCzas, teraz);    // servers put their clock back, in autumn by an hour
    FCzas = teraz;
}

void TOdswiezanie::CofnijDoSpoznionych(const TPorownywane& porownywane, const TMUpdatableQuery& trzymane,
                                       const std::function<bool(const TMRows& wiersze, size_t wiersz)>& ustawSie)
{
    const auto czas = [](TDateTime t) { return TdtTools(t).ToDBField(10); };
    const bool czasNieWystarczy = FBaza.Silnik().czasyCoDoSekundy;
    const TZapytanie zmiany(FBaza,
                            WstawDoSQL("select {0}, {1}Zmiana from {2} where Zmiana >= {3} and Zmiana < {4}",
                                       {porownywane.Klucz, czasNieWystarczy ? porownywane.Inne + AnsiString(", ") : "",
                                        porownywane.Tabela, czas(FOd - najdluzszaTransakcja), czas(FOd)}));
    const TMRows& wiersze = *zmiany.GetRows();
    std::vector<const TMColumn*> kolumny;    // of the held rows, as those of the statement
    for (const TMColumn& kolumna : wiersze)
        kolumny.push_back(&*std::ranges::find_if(*trzymane.GetRows(), [&](const TMColumn& trzymana) {
            return TMField::IsTheSameName(trzymana.GetName(), kolumna.GetName());
        }));
    for (size_t i = 0; i < RowCount(wiersze); i++) {
        const auto taSama = [&](const TMColumn& kolumna, const TMColumn* trzymana) {
            const size_t wiersz = trzymane.GetPlaces()[static_cast<size_t>(trzymane.GetPosition())];
            return kolumna.GetType() == ftText ? kolumna.GetText(i) == trzymana->GetText(wiersz)
                                               : kolumna.AsExtended(i) == trzymana->AsExtended(wiersz);
        };
        if (!ustawSie(wiersze, i) || !std::ranges::equal(wiersze, kolumny, taSama))
            FOd = std::min(FOd, TDateTime(wiersze.back().GetFloat(i)));
    }
}
