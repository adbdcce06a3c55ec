#include "USlvTIdx.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "kolejnosc_tekstow.h"

namespace {

uint64_t Poczatek(std::string_view klucz)
{
    uint64_t poczatek = 0;
    std::memcpy(&poczatek, klucz.data(), std::min(klucz.size(), sizeof poczatek));
    return std::endian::native == std::endian::little ? __builtin_bswap64(poczatek) : poczatek;
}

// In an order by name the text is the name itself.
bool CzySamaNazwa(std::string_view tekst, std::string_view nazwa)
{
    return !nazwa.empty() && tekst.data() == nazwa.data();
}

int Porownaj(const TTowary& towary, TSLVSposobSortowaniaTowarow sposob, uint32_t a, uint32_t b)
{
    const TKluczTowaru kluczA = KluczTowaru(towary, a, sposob), kluczB = KluczTowaru(towary, b, sposob);
    if (kluczA.Liczba != kluczB.Liczba)
        return kluczA.Liczba < kluczB.Liczba ? -1 : 1;
    if (const int roznica = PorownajTekstyTowarow(kluczA.Tekst, kluczB.Tekst))
        return roznica;
    if (const int roznica = PorownajTekstyTowarow(towary[poleNazwa].GetText(a), towary[poleNazwa].GetText(b)))
        return roznica;
    return towary[poleTowId].GetInteger(a) < towary[poleTowId].GetInteger(b) ? -1 : 1;
}

}    // namespace

void TSortownik::Dodaj(const TKluczTowaru& klucz, std::string_view nazwa, int numer, int id, uint32_t rzecz)
{
    const size_t od = FTeksty.size();
    DopiszKluczTekstu(FTeksty, klucz.Tekst);
    if (!CzySamaNazwa(klucz.Tekst, nazwa)) {
        FTeksty += '\0';    // a shorter text stands before a longer one, whatever the names
        DopiszKluczTekstu(FTeksty, nazwa);
    }
    const std::string_view teksty(&FTeksty[od], FTeksty.size() - od);
    FRzeczy.push_back({klucz.Liczba, Poczatek(teksty), od, static_cast<uint32_t>(teksty.size()), numer, id, rzecz});
}

std::vector<uint32_t> TSortownik::Posortuj()
{
    std::sort(FRzeczy.begin(), FRzeczy.end(), [&](const TRzecz& a, const TRzecz& b) {
        if (a.Liczba != b.Liczba)
            return a.Liczba < b.Liczba;
        if (a.Poczatek != b.Poczatek)
            return a.Poczatek < b.Poczatek;
        if (const int roznica = Teksty(a).compare(Teksty(b)))
            return roznica < 0;
        return a.Numer != b.Numer ? a.Numer < b.Numer : a.Id < b.Id;
    });
    std::vector<uint32_t> rzeczy(FRzeczy.size());
    std::transform(FRzeczy.begin(), FRzeczy.end(), rzeczy.begin(), [](const TRzecz& r) { return r.Rzecz; });
    return rzeczy;
}

void slvdb::SortujTowary(const TTowary& towary, TSLVSposobSortowaniaTowarow sposob, std::vector<uint32_t>& wiersze,
                         const std::function<void(int ile)>& postep)
{
    TSortownik sortownik;
    for (const uint32_t wiersz : wiersze) {
        if (postep && sortownik.Ile() % 500 == 0)
            postep(static_cast<int>(sortownik.Ile()));
        sortownik.Dodaj(KluczTowaru(towary, wiersz, sposob), towary[poleNazwa].GetText(wiersz), 0,
                        static_cast<int>(towary[poleTowId].GetInteger(wiersz)), wiersz);
    }
    wiersze = sortownik.Posortuj();
}

const TPorzadkiTowarow::TPorzadek* TPorzadkiTowarow::Znajdz(TSLVSposobSortowaniaTowarow sposob) const
{
    const auto porzadek = FPorzadki.find(sposob);
    return porzadek == FPorzadki.end() ? nullptr : &porzadek->second;
}

const TPorzadkiTowarow::TPorzadek& TPorzadkiTowarow::Dodaj(const TTowary& towary, std::span<const uint32_t> wiersze,
                                                           TSLVSposobSortowaniaTowarow sposob,
                                                           const std::function<void(int ile)>& postep)
{
    if (const TPorzadek* const porzadek = Znajdz(sposob))
        return *porzadek;
    TPorzadek porzadek(wiersze.begin(), wiersze.end());
    SortujTowary(towary, sposob, porzadek, postep);
    std::vector<uint32_t> pozycje(towary[poleTowId].GetCount());
    for (size_t i = 0; i < wiersze.size(); i++)
        pozycje[wiersze[i]] = static_cast<uint32_t>(i);
    for (uint32_t& miejsce : porzadek)
        miejsce = pozycje[miejsce];
    return FPorzadki[sposob] = std::move(porzadek);
}

void TPorzadkiTowarow::Zmien(const TTowary& towary, std::span<const uint32_t> wiersze,
                             const std::vector<uint32_t>& zmienione)
{
    std::vector<bool> czyZmieniony(wiersze.size());
    for (const uint32_t pozycja : zmienione)
        czyZmieniony[pozycja] = true;
    for (auto& [sposob, porzadek] : FPorzadki) {
        const auto przed = [&, sposob = static_cast<TSLVSposobSortowaniaTowarow>(sposob)](uint32_t a, uint32_t b) {
            return Porownaj(towary, sposob, wiersze[a], wiersze[b]) < 0;
        };
        std::erase_if(porzadek, [&](uint32_t pozycja) { return czyZmieniony[pozycja]; });
        std::vector<uint32_t> nowe;
        for (uint32_t pozycja = 0; pozycja < wiersze.size(); pozycja++)
            if (czyZmieniony[pozycja])
                nowe.push_back(pozycja);
        std::sort(nowe.begin(), nowe.end(), przed);

        TPorzadek calosc;
        calosc.reserve(wiersze.size());
        auto reszta = porzadek.cbegin();
        for (const uint32_t pozycja : nowe) {
            const auto miejsce = std::lower_bound(reszta, porzadek.cend(), pozycja, przed);
            calosc.insert(calosc.end(), reszta, miejsce);
            calosc.push_back(pozycja);
            reszta = miejsce;
        }
        calosc.insert(calosc.end(), reszta, porzadek.cend());
        porzadek = std::move(calosc);
    }
}
