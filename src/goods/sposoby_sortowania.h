#pragma once

// How a list of goods is ordered; equal goods go by name, then by id. An order is called like the column that it goes
// by: kolumnaCenaDet, sposobCenaDet. Programs keep the numbers in their settings, so each stays what it is. Any other
// number acts as 0.
enum TSLVSposobSortowaniaTowarow : int {
    // clang-format off
    sposobTowId                     = 0,
    sposobAsortyment                = 1,     // tables of names: by the name there, first the goods without one
    sposobJM                        = 2,
    sposobJMCenyJednostkowej        = 3,
    sposobKategoria                 = 4,
    sposobArtNazwa                  = 5,
    sposobNazwa                     = 6,
    sposobSkrot                     = 7,
    sposobKod                       = 8,     // with a row for each code of a goods
    sposobObslugaPartii             = 9,
    sposobIndeks1                   = 10,
    sposobIndeks2                   = 11,
    sposobCKU                       = 12,
    sposobKodCN                     = 13,
    sposobAkcyzowy                  = 14,
    sposobOpis1                     = 15,
    sposobOpis2                     = 16,
    sposobOpis3                     = 17,
    sposobOpis4                     = 18,
    sposobNazwaProducenta           = 19,
    sposobNazwaProducentaSkrot      = 20,
    sposobMarza                     = 21,    // margins above the book price, as entered; Ef: as the prices are
    sposobMarzaEf                   = 22,
    sposobHurtMarza                 = 23,
    sposobHurtMarzaEf               = 24,
    sposobNocMarza                  = 25,
    sposobNocMarzaEf                = 26,
    sposobHurtRabat                 = 27,    // against the retail price; as entered they are 23 and 25
    sposobHurtRabatEf               = 28,
    sposobNocNarzut                 = 29,
    sposobNocNarzutEf               = 30,
    sposobCenaEw                    = 31,
    sposobCenaDet                   = 32,
    sposobCenaDetBrutto             = 33,    // Brutto: with VAT
    sposobCenaHurt                  = 34,
    sposobCenaHurtBrutto            = 35,
    sposobCenaNoc                   = 36,
    sposobCenaNocBrutto             = 37,
    sposobCenaDod                   = 38,
    sposobCenaDodBrutto             = 39,
    sposobMinCenaSp                 = 40,
    sposobMinCenaSpBrutto           = 41,
    sposobPoziomCen                 = 42,    // first those with a price level
    sposobStawka                    = 43,
    sposobZmiana                    = 44,
    sposobIlosc                     = 45,
    sposobIloscZBlokada             = 46,
    sposobMinRabatZReki             = 47,
    sposobMaxRabatZReki             = 48,
    sposobNrDrukarki                = 49,
    sposobUkrycNaKasie              = 50,    // first the hidden ones
    sposobDodRabatNaKasach          = 51,
    sposobPrefPLU                   = 52,
    sposobCenaOtwarta               = 53,
    sposobStatusZam                 = 54,
    sposobNowoscOd                  = 55,
    sposobNowoscPrzez               = 56,
    sposobIleWCalosci               = 57,
    sposobIleWZgrzewce              = 58,
    sposobWysylacNaSklepInternetowy = 59,    // first those that are sent
    sposobAktywnyWSI                = 60,    // first the active ones
    sposobNazwaWSI                  = 61,
    sposobWartParam1                = 62,    // the user's five parameters
    sposobWartParam2                = 63,
    sposobWartParam3                = 64,
    sposobWartParam4                = 65,
    sposobWartParam5                = 66,
    sposobBlokDostawcow             = 67,
    sposobBlokCenyZak               = 68,
    sposobBlokCenSp                 = 69,
    sposobBlokZmian                 = 70,
    sposobGrupaGTU                  = 71,
    sposobKraj                      = 72,    // of origin, by its id
    sposobKodSklepu                 = 73,
    sposobZywnosc                   = 74,
    sposobStanWMagCentr             = 75,
    sposobStanMinWMagCentr          = 76,
    sposobIloscZdjec                = 77,
    sposobNajnizszaCenaSp1          = 78,    // the four lowest prices at which a goods was sold
    sposobNajnizszaCenaSp1Brutto    = 79,
    sposobNajnizszaCenaSp2          = 80,
    sposobNajnizszaCenaSp2Brutto    = 81,
    sposobNajnizszaCenaSp3          = 82,
    sposobNajnizszaCenaSp3Brutto    = 83,
    sposobNajnizszaCenaSp4          = 84,
    sposobNajnizszaCenaSp4Brutto    = 85,
    sposobLokalizacja               = 86,
    // clang-format on
};
constexpr int sposobowSortowania = 87;
