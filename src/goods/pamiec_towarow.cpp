#include "pamiec_towarow.h"

#include <cmath>

namespace {

// By the names of each TSlownikTowaru.
constexpr TSLVSposobSortowaniaTowarow sposobySlownikow[slownikow] = {
    sposobAsortyment, sposobJM, sposobJMCenyJednostkowej, sposobKategoria, sposobKraj};

}    // namespace

TPamiecTowarow::TPamiecTowarow()
{
    for (const TOpisPolaTowaru& opis : polaTowaru) {
        TMField* const pole = Zapytanie->GetFields().Add();
        pole->SetName(opis.Nazwa);
        pole->SetType(opis.Typ);
    }
}

int TPamiecTowarow::MiejsceWSlowniku(TSlownikTowaru slownik, size_t wiersz) const
{
    const std::optional<int> id = Liczba(TSlownikiTowarow::Pole(slownik), wiersz);
    return id ? Slowniki.Miejsce(slownik, *id) : -1;
}

std::optional<int> TPamiecTowarow::WartoscParametru(int kolumna, size_t wiersz) const
{
    const int parId = kolumna >= 0 && kolumna < 5 ? Parametry[static_cast<size_t>(kolumna)] : -1;
    const std::optional<int> katId = Liczba(poleKatId, wiersz);
    const std::optional<int>* const wartoscKategorii =
        parId >= 0 && katId ? Slowniki.WartoscKategorii(*katId, parId) : nullptr;
    if (!wartoscKategorii)
        return {};
    const std::optional<int> wlasna = Liczba(static_cast<TPoleTowaru>(poleWartParam1 + kolumna), wiersz);
    return wlasna ? wlasna : *wartoscKategorii;
}

void TPamiecTowarow::Przejmij(TPamiecTowarow& nowe)
{
    Zapytanie->TakeRows(*nowe.Zapytanie);
    FKolumny = Zapytanie->GetRows();
    Slowniki.Przejmij(nowe.Slowniki);
    Idx = std::move(nowe.Idx);
    Kody = std::move(nowe.Kody);
    Porzadki = std::move(nowe.Porzadki);
    Parametry = nowe.Parametry;
}

void TPamiecTowarow::PrzejmijSlowniki(TSlownikiTowarow& nowe)
{
    for (int i = 0; i < slownikow; i++)
        if (!Slowniki.CzyTaSamaKolejnosc(static_cast<TSlownikTowaru>(i), nowe))
            Porzadki.Usun(sposobySlownikow[i]);
    if (!Slowniki.CzyTeSameWartosci(nowe))
        for (size_t i = 0; i < Parametry.size(); i++)
            Porzadki.Usun(static_cast<TSLVSposobSortowaniaTowarow>(sposobWartParam1 + i));
    Slowniki.Przejmij(nowe);
}

void TPamiecTowarow::PrzyjmijZmiany(bool tylkoNowe)
{
    FKolumny = Zapytanie->GetRows();
    std::vector<uint32_t> zmienione;
    Zapytanie->OnProgress = [&](TMUpdatableQuery* zapytanie, int, int, int, int& pozycja) {
        if (Idx.Contains(zapytanie->GetFields(poleTowId)->GetAsInteger(), &pozycja) && tylkoNowe)
            pozycja = -1;
    };
    Zapytanie->OnAfterChange = [&](TMUpdatableQuery* zapytanie, int, int pozycja) {
        Idx.Add(zapytanie->GetFields(poleTowId)->GetAsInteger(), pozycja);
        zmienione.push_back(static_cast<uint32_t>(pozycja));
    };
    Zapytanie->MoveUpdates(0);
    Zapytanie->OnProgress = nullptr;
    Zapytanie->OnAfterChange = nullptr;
    if (!zmienione.empty())
        Porzadki.Zmien(*this, Zapytanie->GetPlaces(), zmienione);
}

std::optional<bool> slvdb::CzyNowosc(const TTowary& towary, size_t wiersz, TDateTime dzien)
{
    if (towary[poleNowoscOd].IsNull(wiersz) || towary[poleNowoscPrzez].IsNull(wiersz))
        return {};
    const double od = std::trunc(towary[poleNowoscOd].GetFloat(wiersz)), dzis = std::trunc(dzien);
    return od <= dzis && dzis <= od + static_cast<double>(towary[poleNowoscPrzez].GetInteger(wiersz)) - 1;
}
