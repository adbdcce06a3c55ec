#include "slowniki_towarow.h"

#include <algorithm>
#include <numeric>

#include "kolejnosc_tekstow.h"
#include "zapytanie.h"

namespace {

struct TOpis {
    const char *SQL, *Id, *Nazwa;    // the first two columns of the statement
    TPoleTowaru Pole;
    bool PoNazwie;    // else in the order of ids
};

// clang-format off
constexpr TOpis opisy[slownikow] = {
    {"select AsId, Nazwa as Asortyment from Asort order by Nazwa",    "AsId", "Asortyment", poleAsId,              true},
    {"select JMId, Nazwa as JM, Precyzja from JM order by JM",        "JMId", "JM",         poleJMId,              true},
    {"select JMId as JMIdCenyJednostkowej, Nazwa as JMCenyJednostkowej from JM order by JMCenyJednostkowej",
                     "JMIdCenyJednostkowej", "JMCenyJednostkowej",                 poleJMIdCenyJednostkowej,       true},
    {"select KatId, Nazwa as Kategoria from Kategoria order by Nazwa", "KatId", "Kategoria", poleKatId,             true},
    {"select KrajId, Nazwa as Kraj from Kraj order by KrajId",        "KrajId", "Kraj",     poleKrajIdPochodzenia, false},
};
// clang-format on

TMField* DodajPole(TKMQuery& zapytanie, const char* nazwa, TMFieldType typ)
{
    TMField* const pole = zapytanie.GetFields().Add();
    pole->SetName(nazwa);
    pole->SetType(typ);
    return pole;
}

// The engines order names in ways of their own; lists have one order.
std::unordered_map<int, int> MiejscaWgNazw(const TMRows& wiersze, bool poNazwie)
{
    const TMColumn &id = wiersze[0], &nazwa = wiersze[1];
    std::vector<size_t> kolejnosc(RowCount(wiersze));
    std::iota(kolejnosc.begin(), kolejnosc.end(), size_t{0});
    std::sort(kolejnosc.begin(), kolejnosc.end(), [&](size_t a, size_t b) {
        const int roznica = poNazwie ? PorownajTekstyTowarow(nazwa.GetText(a), nazwa.GetText(b)) : 0;
        return roznica ? roznica < 0 : id.GetInteger(a) < id.GetInteger(b);
    });
    std::unordered_map<int, int> miejsca;
    for (const size_t wiersz : kolejnosc)
        miejsca.emplace(id.AsInteger(wiersz), static_cast<int>(miejsca.size()));
    return miejsca;
}

int64_t KluczWartosci(int katId, int parId) { return static_cast<int64_t>(katId) << 32 | static_cast<uint32_t>(parId); }

}    // namespace

TSlownikiTowarow::TSlownikiTowarow()
{
    for (int i = 0; i < slownikow; i++)
        DodajPole(*FSlowniki[static_cast<size_t>(i)].Zapytanie, opisy[i].Nazwa, ftText);
    DodajPole(*Zapytanie(slownikJM), "Precyzja", ftInteger);
}

void TSlownikiTowarow::Wczytaj(TSLVBazaDanych& baza, const std::array<int, 5>& parametry)
{
    for (int i = 0; i < slownikow; i++) {
        TSlownik& slownik = FSlowniki[static_cast<size_t>(i)];
        baza.PowiazQuery(slownik.Zapytanie.get());
        slownik.Zapytanie->SetSQL(opisy[i].SQL);
        slownik.Zapytanie->Open();
        slownik.Wiersze.Set(slownik.Zapytanie.get(), opisy[i].Id);
        slownik.Miejsca = MiejscaWgNazw(*slownik.Zapytanie->GetRows(), opisy[i].PoNazwie);
    }
    FWartosciKategorii.clear();
    AnsiString numery;
    for (const int parId : parametry)
        if (parId >= 0)
            numery += (numery.IsEmpty() ? "" : ", ") + ToText(parId);
    if (numery.IsEmpty())
        return;
    TZapytanie wartosci(baza, "select KatId, ParId, WartDom from KatParam\r\nwhere ParId in (" + numery + ")\r\n");
    for (; !wartosci.GetEnd(); wartosci.Next()) {
        const auto liczba = [&](int i) { return wartosci.GetFields(i)->GetAsInteger(); };
        FWartosciKategorii[KluczWartosci(liczba(0), liczba(1))] =
            wartosci.GetFields(2)->GetIsNull() ? std::nullopt : std::optional(liczba(2));
    }
}

void TSlownikiTowarow::Przejmij(TSlownikiTowarow& nowe)
{
    for (size_t i = 0; i < slownikow; i++) {
        FSlowniki[i].Zapytanie->TakeRows(*nowe.FSlowniki[i].Zapytanie);
        FSlowniki[i].Wiersze = std::move(nowe.FSlowniki[i].Wiersze);
        FSlowniki[i].Miejsca = std::move(nowe.FSlowniki[i].Miejsca);
    }
    FWartosciKategorii = std::move(nowe.FWartosciKategorii);
}

TPoleTowaru TSlownikiTowarow::Pole(TSlownikTowaru slownik) { return opisy[slownik].Pole; }

bool TSlownikiTowarow::UstawSie(TSlownikTowaru slownik, std::optional<int> id) const
{
    int wiersz = -1;
    const bool jest = id && FSlowniki[slownik].Wiersze.Find(wiersz, *id);
    if (jest)
        Zapytanie(slownik)->SetPosition(wiersz);
    else
        Zapytanie(slownik)->SetNoPosition();
    return jest;
}

const TMColumn* TSlownikiTowarow::Znajdz(TSlownikTowaru slownik, std::optional<int> id, const char* kolumna,
                                         size_t& wiersz) const
{
    int pozycja = -1;
    if (!id || !FSlowniki[slownik].Wiersze.Find(pozycja, *id))
        return nullptr;
    wiersz = static_cast<size_t>(pozycja);
    const TMRows& wiersze = *Zapytanie(slownik)->GetRows();
    return &*std::ranges::find_if(wiersze,
                                  [&](const TMColumn& k) { return TMField::IsTheSameName(k.GetName(), kolumna); });
}

std::optional<std::string_view> TSlownikiTowarow::Nazwa(TSlownikTowaru slownik, std::optional<int> id) const
{
    int pozycja = -1;
    if (!id || !FSlowniki[slownik].Wiersze.Find(pozycja, *id))
        return {};
    return (*Zapytanie(slownik)->GetRows())[1].GetText(static_cast<size_t>(pozycja));
}

int TSlownikiTowarow::Miejsce(TSlownikTowaru slownik, int id) const
{
    const auto miejsce = FSlowniki[slownik].Miejsca.find(id);
    return miejsce == FSlowniki[slownik].Miejsca.end() ? -1 : miejsce->second;
}

bool TSlownikiTowarow::CzyTaSamaKolejnosc(TSlownikTowaru slownik, const TSlownikiTowarow& inne) const
{
    return FSlowniki[slownik].Miejsca == inne.FSlowniki[slownik].Miejsca;
}

const std::optional<int>* TSlownikiTowarow::WartoscKategorii(int katId, int parId) const
{
    const auto wartosc = FWartosciKategorii.find(KluczWartosci(katId, parId));
    return wartosc == FWartosciKategorii.end() ? nullptr : &wartosc->second;
}
