#include "klucze_towarow.h"

#include <algorithm>

#include "tollib/TxfTools.h"

namespace {

using TLiczba = double (*)(const TTowary&, size_t);
using TTekst = std::string_view (*)(const TTowary&, size_t);

// Numbers of a goods. Null reads as 0.

template <TPoleTowaru pole>
double Calkowita(const TTowary& towary, size_t wiersz)
{
    return polaTowaru[pole].Typ == ftInteger ? static_cast<double>(towary[pole].GetInteger(wiersz))
                                             : towary[pole].AsInteger(wiersz);
}

template <TPoleTowaru pole>
double Ulamek(const TTowary& towary, size_t wiersz)    // also a date, in days
{
    return towary[pole].GetFloat(wiersz);
}

template <TPoleTowaru pole>
double CzyZero(const TTowary& towary, size_t wiersz)
{
    return towary[pole].GetInteger(wiersz) == 0;
}

template <TSlownikTowaru slownik>
double Miejsce(const TTowary& towary, size_t wiersz)
{
    return towary.MiejsceWSlowniku(slownik, wiersz);
}

// With its option set, a margin or discount was entered on the other price.
template <TPoleTowaru pole, TPoleTowaru opcja>
double Narzut(const TTowary& towary, size_t wiersz)
{
    const double narzut = towary[pole].GetFloat(wiersz);
    if (towary[opcja].GetInteger(wiersz) == 0)
        return narzut;
    return narzut == -1 ? 0 : 1 - 1 / (1 + narzut);
}

template <TPoleTowaru nizsza, TPoleTowaru wyzsza>
double Marza(const TTowary& towary, size_t wiersz)
{
    const auto cena = [&](TPoleTowaru pole) {
        return std::max(TxfTools(towary[pole].GetFloat(wiersz)).Round(2), 0.01);
    };
    return 1 - cena(nizsza) / cena(wyzsza);
}

double ZPodatkiem(double cena, const TTowary& towary, size_t wiersz)
{
    const auto stawka = std::max<int64_t>(towary[poleStawka].GetInteger(wiersz), 0);
    return TxfTools(cena * static_cast<double>(10000 + stawka)).Round(0);
}

template <TPoleTowaru pole>
double Brutto(const TTowary& towary, size_t wiersz)
{
    return ZPodatkiem(towary[pole].GetFloat(wiersz), towary, wiersz);
}

template <size_t ktora>
double NajnizszaCena(const TTowary& towary, size_t wiersz)
{
    return NajnizszeCenySprzedazy(towary[poleNajnizszeCenySp].GetText(wiersz))[ktora];
}

template <size_t ktora>
double NajnizszaCenaBrutto(const TTowary& towary, size_t wiersz)
{
    return ZPodatkiem(NajnizszaCena<ktora>(towary, wiersz), towary, wiersz);
}

template <int kolumna>
double Parametr(const TTowary& towary, size_t wiersz)
{
    return towary.WartoscParametru(kolumna, wiersz).value_or(0);
}

// Words count from 0. A missing or unreadable one is 0.
double LiczbaZeSlowa(std::string_view tekst, int ktore)
{
    for (; ktore > 0; ktore--) {
        const size_t koniec = tekst.find(';');
        if (koniec == std::string_view::npos)
            return 0;
        tekst.remove_prefix(koniec + 1);
    }
    TxfTools liczba;
    liczba.FromDBField(AnsiString::FromBytes(std::string(tekst.substr(0, tekst.find(';')))));
    return liczba.Value();
}

template <int slowo>
double Rabat(const TTowary& towary, size_t wiersz)
{
    return LiczbaZeSlowa(towary[poleRezerwa2].GetText(wiersz), slowo);
}

// Texts of a goods. Those without a value come first.

template <TPoleTowaru pole>
std::string_view Tekst(const TTowary& towary, size_t wiersz)
{
    return towary[pole].GetText(wiersz);
}

template <TPoleTowaru pole>
std::string_view CzyJest(const TTowary& towary, size_t wiersz)
{
    return towary[pole].IsNull(wiersz) ? "0" : "1";
}

template <int kolumna>
std::string_view CzyJestParametr(const TTowary& towary, size_t wiersz)
{
    return towary.WartoscParametru(kolumna, wiersz) ? "1" : "0";
}

struct TSposob {
    TSLVSposobSortowaniaTowarow Sposob;
    TLiczba Liczba = nullptr;
    int Precyzja = -1;
    TTekst Tekst = nullptr;
    TPoleTowaru Slownik = polaTowaruRazem;    // the id by which the names are found
};

// clang-format off
constexpr TSposob sposoby[sposobowSortowania] = {
    {sposobTowId},
    {sposobAsortyment,                Miejsce<slownikAsort>,                    0, Tekst<poleNazwa>, poleAsId},
    {sposobJM,                        Miejsce<slownikJM>,                       0, Tekst<poleNazwa>, poleJMId},
    {sposobJMCenyJednostkowej,        Miejsce<slownikJMCenyJednostkowej>,       0, Tekst<poleNazwa>, poleJMIdCenyJednostkowej},
    {sposobKategoria,                 Miejsce<slownikKategoria>,                0, Tekst<poleNazwa>, poleKatId},
    {sposobArtNazwa,                  nullptr,                                 -1, Tekst<poleArtNazwa>},
    {sposobNazwa,                     nullptr,                                 -1, Tekst<poleNazwa>},
    {sposobSkrot,                     nullptr,                                 -1, Tekst<poleSkrot>},
    {sposobKod,                       nullptr,                                 -1, Tekst<poleKod>},
    {sposobObslugaPartii,             Calkowita<poleObslugaPartii>,             0, CzyJest<poleObslugaPartii>},
    {sposobIndeks1,                   nullptr,                                 -1, Tekst<poleIndeks1>},
    {sposobIndeks2,                   nullptr,                                 -1, Tekst<poleIndeks2>},
    {sposobCKU,                       nullptr,                                 -1, Tekst<poleCKU>},
    {sposobKodCN,                     nullptr,                                 -1, Tekst<poleKodCN>},
    {sposobAkcyzowy,                  nullptr,                                 -1, Tekst<poleAkcyzowy>},
    {sposobOpis1,                     nullptr,                                 -1, Tekst<poleOpis1>},
    {sposobOpis2,                     nullptr,                                 -1, Tekst<poleOpis2>},
    {sposobOpis3,                     nullptr,                                 -1, Tekst<poleOpis3>},
    {sposobOpis4,                     nullptr,                                 -1, Tekst<poleOpis4>},
    {sposobNazwaProducenta,           nullptr,                                 -1, Tekst<poleNazwaProducenta>},
    {sposobNazwaProducentaSkrot,      nullptr,                                 -1, Tekst<poleNazwaProducentaSkrot>},
    {sposobMarza,                     Narzut<poleMarza, poleOpcjaMarzy>,        4},
    {sposobMarzaEf,                   Marza<poleCenaEw, poleCenaDet>,           4},
    {sposobHurtMarza,                 Narzut<poleHurtRabat, poleOpcjaRabatu>,   4},
    {sposobHurtMarzaEf,               Marza<poleCenaEw, poleCenaHurt>,          4},
    {sposobNocMarza,                  Narzut<poleNocNarzut, poleOpcjaNarzutu>,  4},
    {sposobNocMarzaEf,                Marza<poleCenaEw, poleCenaNoc>,           4},
    {sposobHurtRabat,                 Narzut<poleHurtRabat, poleOpcjaRabatu>,   4},
    {sposobHurtRabatEf,               Marza<poleCenaDet, poleCenaHurt>,         4},
    {sposobNocNarzut,                 Narzut<poleNocNarzut, poleOpcjaNarzutu>,  4},
    {sposobNocNarzutEf,               Marza<poleCenaDet, poleCenaNoc>,          4},
    {sposobCenaEw,                    Ulamek<poleCenaEw>,                       4},
    {sposobCenaDet,                   Ulamek<poleCenaDet>,                      4},
    {sposobCenaDetBrutto,             Brutto<poleCenaDet>,                      4},
    {sposobCenaHurt,                  Ulamek<poleCenaHurt>,                     4},
    {sposobCenaHurtBrutto,            Brutto<poleCenaHurt>,                     4},
    {sposobCenaNoc,                   Ulamek<poleCenaNoc>,                      4},
    {sposobCenaNocBrutto,             Brutto<poleCenaNoc>,                      4},
    {sposobCenaDod,                   Ulamek<poleCenaDod>,                      4},
    {sposobCenaDodBrutto,             Brutto<poleCenaDod>,                      4},
    {sposobMinCenaSp,                 Ulamek<poleMinCenaSp>,                    4},
    {sposobMinCenaSpBrutto,           Brutto<poleMinCenaSp>,                    4},
    {sposobPoziomCen,                 CzyZero<polePoziomCen>,                   0},
    {sposobStawka,                    Calkowita<poleStawka>,                    0},
    {sposobZmiana,                    Ulamek<poleZmiana>,                       6},
    {sposobIlosc,                     Ulamek<poleIlosc>,                        3},
    {sposobIloscZBlokada,             Ulamek<poleIloscZBlokada>,                3},
    {sposobMinRabatZReki,             Rabat<2>,                                 4},
    {sposobMaxRabatZReki,             Rabat<3>,                                 4},
    {sposobNrDrukarki,                nullptr,                                  0, Tekst<poleNrDrukarki>},
    {sposobUkrycNaKasie,              CzyZero<poleUkrycNaKasie>,                0},
    {sposobDodRabatNaKasach,          Rabat<1>,                                 4},
    {sposobPrefPLU,                   Calkowita<polePrefPLU>,                   0},
    {sposobCenaOtwarta,               Calkowita<poleCenaOtwarta>,               0},
    {sposobStatusZam,                 Calkowita<poleStatusZam>,                 0},
    {sposobNowoscOd,                  Ulamek<poleNowoscOd>,                     0},
    {sposobNowoscPrzez,               Calkowita<poleNowoscPrzez>,               0},
    {sposobIleWCalosci,               Ulamek<poleIleWCalosci>,                  4},
    {sposobIleWZgrzewce,              Ulamek<poleIleWZgrzewce>,                 4},
    {sposobWysylacNaSklepInternetowy, CzyZero<poleWysylacNaSklepInternetowy>,   0},
    {sposobAktywnyWSI,                CzyZero<poleAktywnyWSI>,                  0},
    {sposobNazwaWSI,                  nullptr,                                 -1, Tekst<poleNazwaWSI>},
    {sposobWartParam1,                Parametr<0>,                              0, CzyJestParametr<0>},
    {sposobWartParam2,                Parametr<1>,                              0, CzyJestParametr<1>},
    {sposobWartParam3,                Parametr<2>,                              0, CzyJestParametr<2>},
    {sposobWartParam4,                Parametr<3>,                              0, CzyJestParametr<3>},
    {sposobWartParam5,                Parametr<4>,                              0, CzyJestParametr<4>},
    {sposobBlokDostawcow,             Calkowita<poleBlokDostawcow>,             0},
    {sposobBlokCenyZak,               Calkowita<poleBlokCenyZak>,               0},
    {sposobBlokCenSp,                 Calkowita<poleBlokCenSp>,                 0},
    {sposobBlokZmian,                 Calkowita<poleBlokZmian>,                 0},
    {sposobGrupaGTU,                  nullptr,                                 -1, Tekst<poleGrupaGTU>},
    {sposobKraj,                      Miejsce<slownikKraj>,                     0, Tekst<poleNazwa>, poleKrajIdPochodzenia},
    {sposobKodSklepu,                 nullptr,                                 -1, Tekst<poleKodSklepu>},
    {sposobZywnosc,                   Calkowita<poleZywnosc>,                   0},
    {sposobStanWMagCentr,             Calkowita<poleStanWMagCentr>,             3},
    {sposobStanMinWMagCentr,          Calkowita<poleStanMinWMagCentr>,          3},
    {sposobIloscZdjec,                Calkowita<poleIloscZdjec>,                0},
    {sposobNajnizszaCenaSp1,          NajnizszaCena<0>,                         4},
    {sposobNajnizszaCenaSp1Brutto,    NajnizszaCenaBrutto<0>,                   4},
    {sposobNajnizszaCenaSp2,          NajnizszaCena<1>,                         4},
    {sposobNajnizszaCenaSp2Brutto,    NajnizszaCenaBrutto<1>,                   4},
    {sposobNajnizszaCenaSp3,          NajnizszaCena<2>,                         4},
    {sposobNajnizszaCenaSp3Brutto,    NajnizszaCenaBrutto<2>,                   4},
    {sposobNajnizszaCenaSp4,          NajnizszaCena<3>,                         4},
    {sposobNajnizszaCenaSp4Brutto,    NajnizszaCenaBrutto<3>,                   4},
    {sposobLokalizacja,               nullptr,                                 -1, Tekst<poleLokalizacja>},
};
// clang-format on

constexpr bool CzyWKolejnosci()
{
    for (int i = 0; i < sposobowSortowania; i++)
        if (sposoby[i].Sposob != i)
            return false;
    return true;
}
static_assert(CzyWKolejnosci(), "the row of an order is found by its number");

const TSposob& Sposob(int sposob) { return sposoby[sposob >= 0 && sposob < sposobowSortowania ? sposob : 0]; }

}    // namespace

TKluczTowaru slvdb::KluczTowaru(const TTowary& towary, size_t wiersz, TSLVSposobSortowaniaTowarow sposob)
{
    const TSposob& s = Sposob(sposob);
    return {s.Liczba ? TxfTools(s.Liczba(towary, wiersz)).Round(s.Precyzja) : 0,
            s.Tekst ? s.Tekst(towary, wiersz) : std::string_view()};
}

TPoleTowaru slvdb::PoleSlownika(TSLVSposobSortowaniaTowarow sposob) { return Sposob(sposob).Slownik; }

int slvdb::PrecyzjaSortowania(TSLVSposobSortowaniaTowarow sposob) { return Sposob(sposob).Precyzja; }

std::array<double, 4> slvdb::NajnizszeCenySprzedazy(std::string_view tekst)
{
    std::array<double, 4> ceny;
    for (int i = 0; i < 4; i++)
        ceny[static_cast<size_t>(i)] = std::max(LiczbaZeSlowa(tekst, i), 0.0);
    return ceny;
}
