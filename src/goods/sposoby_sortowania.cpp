#include "sposoby_sortowania.h"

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
    TLiczba Liczba = nullptr;
    int Precyzja = -1;
    TTekst Tekst = nullptr;
    TPoleTowaru Slownik = polaTowaruRazem;    // the id by which the names are found
};

// clang-format off
constexpr TSposob sposoby[sposobowSortowania] = {
    /*  0 */ {},
    /*  1 */ {Miejsce<slownikAsort>,                 0, Tekst<poleNazwa>, poleAsId},
    /*  2 */ {Miejsce<slownikJM>,                    0, Tekst<poleNazwa>, poleJMId},
    /*  3 */ {Miejsce<slownikJMCenyJednostkowej>,    0, Tekst<poleNazwa>, poleJMIdCenyJednostkowej},
    /*  4 */ {Miejsce<slownikKategoria>,             0, Tekst<poleNazwa>, poleKatId},
    /*  5 */ {nullptr,                              -1, Tekst<poleArtNazwa>},
    /*  6 */ {nullptr,                              -1, Tekst<poleNazwa>},
    /*  7 */ {nullptr,                              -1, Tekst<poleSkrot>},
    /*  8 */ {nullptr,                              -1, Tekst<poleKod>},
    /*  9 */ {Calkowita<poleObslugaPartii>,          0, CzyJest<poleObslugaPartii>},
    /* 10 */ {nullptr,                              -1, Tekst<poleIndeks1>},
    /* 11 */ {nullptr,                              -1, Tekst<poleIndeks2>},
    /* 12 */ {nullptr,                              -1, Tekst<poleCKU>},
    /* 13 */ {nullptr,                              -1, Tekst<poleKodCN>},
    /* 14 */ {nullptr,                              -1, Tekst<poleAkcyzowy>},
    /* 15 */ {nullptr,                              -1, Tekst<poleOpis1>},
    /* 16 */ {nullptr,                              -1, Tekst<poleOpis2>},
    /* 17 */ {nullptr,                              -1, Tekst<poleOpis3>},
    /* 18 */ {nullptr,                              -1, Tekst<poleOpis4>},
    /* 19 */ {nullptr,                              -1, Tekst<poleNazwaProducenta>},
    /* 20 */ {nullptr,                              -1, Tekst<poleNazwaProducentaSkrot>},
    /* 21 */ {Narzut<poleMarza, poleOpcjaMarzy>,     4},
    /* 22 */ {Marza<poleCenaEw, poleCenaDet>,        4},
    /* 23 */ {Narzut<poleHurtRabat, poleOpcjaRabatu>, 4},
    /* 24 */ {Marza<poleCenaEw, poleCenaHurt>,       4},
    /* 25 */ {Narzut<poleNocNarzut, poleOpcjaNarzutu>, 4},
    /* 26 */ {Marza<poleCenaEw, poleCenaNoc>,        4},
    /* 27 */ {Narzut<poleHurtRabat, poleOpcjaRabatu>, 4},
    /* 28 */ {Marza<poleCenaDet, poleCenaHurt>,      4},
    /* 29 */ {Narzut<poleNocNarzut, poleOpcjaNarzutu>, 4},
    /* 30 */ {Marza<poleCenaDet, poleCenaNoc>,       4},
    /* 31 */ {Ulamek<poleCenaEw>,                    4},
    /* 32 */ {Ulamek<poleCenaDet>,                   4},
    /* 33 */ {Brutto<poleCenaDet>,                   4},
    /* 34 */ {Ulamek<poleCenaHurt>,                  4},
    /* 35 */ {Brutto<poleCenaHurt>,                  4},
    /* 36 */ {Ulamek<poleCenaNoc>,                   4},
    /* 37 */ {Brutto<poleCenaNoc>,                   4},
    /* 38 */ {Ulamek<poleCenaDod>,                   4},
    /* 39 */ {Brutto<poleCenaDod>,                   4},
    /* 40 */ {Ulamek<poleMinCenaSp>,                 4},
    /* 41 */ {Brutto<poleMinCenaSp>,                 4},
    /* 42 */ {CzyZero<polePoziomCen>,                0},
    /* 43 */ {Calkowita<poleStawka>,                 0},
    /* 44 */ {Ulamek<poleZmiana>,                    6},
    /* 45 */ {Ulamek<poleIlosc>,                     3},
    /* 46 */ {Ulamek<poleIloscZBlokada>,             3},
    /* 47 */ {Rabat<2>,                              4},
    /* 48 */ {Rabat<3>,                              4},
    /* 49 */ {nullptr,                               0, Tekst<poleNrDrukarki>},
    /* 50 */ {CzyZero<poleUkrycNaKasie>,             0},
    /* 51 */ {Rabat<1>,                              4},
    /* 52 */ {Calkowita<polePrefPLU>,                0},
    /* 53 */ {Calkowita<poleCenaOtwarta>,            0},
    /* 54 */ {Calkowita<poleStatusZam>,              0},
    /* 55 */ {Ulamek<poleNowoscOd>,                  0},
    /* 56 */ {Calkowita<poleNowoscPrzez>,            0},
    /* 57 */ {Ulamek<poleIleWCalosci>,               4},
    /* 58 */ {Ulamek<poleIleWZgrzewce>,              4},
    /* 59 */ {CzyZero<poleWysylacNaSklepInternetowy>, 0},
    /* 60 */ {CzyZero<poleAktywnyWSI>,               0},
    /* 61 */ {nullptr,                              -1, Tekst<poleNazwaWSI>},
    /* 62 */ {Parametr<0>,                           0, CzyJestParametr<0>},
    /* 63 */ {Parametr<1>,                           0, CzyJestParametr<1>},
    /* 64 */ {Parametr<2>,                           0, CzyJestParametr<2>},
    /* 65 */ {Parametr<3>,                           0, CzyJestParametr<3>},
    /* 66 */ {Parametr<4>,                           0, CzyJestParametr<4>},
    /* 67 */ {Calkowita<poleBlokDostawcow>,          0},
    /* 68 */ {Calkowita<poleBlokCenyZak>,            0},
    /* 69 */ {Calkowita<poleBlokCenSp>,              0},
    /* 70 */ {Calkowita<poleBlokZmian>,              0},
    /* 71 */ {nullptr,                              -1, Tekst<poleGrupaGTU>},
    /* 72 */ {Miejsce<slownikKraj>,                  0, Tekst<poleNazwa>, poleKrajIdPochodzenia},
    /* 73 */ {nullptr,                              -1, Tekst<poleKodSklepu>},
    /* 74 */ {Calkowita<poleZywnosc>,                0},
    /* 75 */ {Calkowita<poleStanWMagCentr>,          3},
    /* 76 */ {Calkowita<poleStanMinWMagCentr>,       3},
    /* 77 */ {Calkowita<poleIloscZdjec>,             0},
    /* 78 */ {NajnizszaCena<0>,                      4},
    /* 79 */ {NajnizszaCenaBrutto<0>,                4},
    /* 80 */ {NajnizszaCena<1>,                      4},
    /* 81 */ {NajnizszaCenaBrutto<1>,                4},
    /* 82 */ {NajnizszaCena<2>,                      4},
    /* 83 */ {NajnizszaCenaBrutto<2>,                4},
    /* 84 */ {NajnizszaCena<3>,                      4},
    /* 85 */ {NajnizszaCenaBrutto<3>,                4},
    /* 86 */ {nullptr,                              -1, Tekst<poleLokalizacja>},
};
// clang-format on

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
