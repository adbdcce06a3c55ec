#pragma once
#include "tollib/TMParams.h"

// What the goods buffer holds of each goods, in the order of its fields. Any of them may be null.
// clang-format off
#define POLA_TOWARU(POLE)                                                                                     \
    POLE(TowId,                     ftInteger)                                                                \
    POLE(AsId,                      ftInteger)      /* assortment */                                          \
    POLE(ArtId,                     ftInteger)      /* article, of which this goods is one kind */            \
    POLE(ArtNazwa,                  ftText)                                                                   \
    POLE(FrakId,                    ftInteger)                                                                \
    POLE(JMId,                      ftInteger)      /* unit of measure */                                     \
    POLE(JMIdCenyJednostkowej,      ftInteger)      /* unit for which the shelf label shows a price */        \
    POLE(KatId,                     ftInteger)      /* category; null: none */                                \
    POLE(Producent,                 ftInteger)      /* a contractor's id */                                   \
    POLE(Nazwa,                     ftText)                                                                   \
    POLE(Skrot,                     ftText)                                                                   \
    POLE(Kod,                       ftText)         /* the main code; the others are extra codes */           \
    POLE(TypTowaru,                 ftInteger)      /* 4 single-use packaging, 5 packaging fee */             \
    POLE(SledzPartii,               ftInteger)                                                                \
    POLE(ObslugaPartii,             ftInteger)                                                                \
    POLE(Indeks1,                   ftText)                                                                   \
    POLE(Indeks2,                   ftText)                                                                   \
    POLE(CKU,                       ftText)                                                                   \
    POLE(KodCN,                     ftText)                                                                   \
    POLE(Akcyzowy,                  ftText)                                                                   \
    POLE(BlokCenyZak,               ftInteger)                                                                \
    POLE(BlokCenSp,                 ftInteger)                                                                \
    POLE(BlokZmian,                 ftInteger)                                                                \
    POLE(BlokDostawcow,             ftInteger)                                                                \
    POLE(Opis1,                     ftText)                                                                   \
    POLE(Opis2,                     ftText)                                                                   \
    POLE(Opis3,                     ftText)                                                                   \
    POLE(Opis4,                     ftText)                                                                   \
    POLE(NazwaProducenta,           ftText)                                                                   \
    POLE(NazwaProducentaSkrot,      ftText)                                                                   \
    POLE(IleWZgrzewce,              ftExtended)     /* pieces in a bulk pack */                               \
    POLE(IleWCalosci,               ftExtended)     /* kilograms or litres in one unit */                     \
    POLE(Waga,                      ftInteger)                                                                \
    POLE(TermWazn,                  ftInteger)                                                                \
    POLE(Marza,                     ftExtended)     /* as planned; Ef: as it is, which programs compute */    \
    POLE(MarzaEf,                   ftExtended)                                                               \
    POLE(OpcjaMarzy,                ftInteger)                                                                \
    POLE(HurtRabat,                 ftExtended)                                                               \
    POLE(HurtRabatEf,               ftExtended)                                                               \
    POLE(OpcjaRabatu,               ftInteger)                                                                \
    POLE(NocNarzut,                 ftExtended)                                                               \
    POLE(NocNarzutEf,               ftExtended)                                                               \
    POLE(OpcjaNarzutu,              ftInteger)                                                                \
    POLE(CenaEw,                    ftExtended)     /* book price; all prices are without VAT */              \
    POLE(CenaDet,                   ftExtended)                                                               \
    POLE(CenaHurt,                  ftExtended)                                                               \
    POLE(CenaNoc,                   ftExtended)                                                               \
    POLE(CenaDod,                   ftExtended)                                                               \
    POLE(MinCenaSp,                 ftExtended)                                                               \
    POLE(CenaOtwarta,               ftInteger)                                                                \
    POLE(PoziomCen,                 ftInteger)                                                                \
    POLE(StareCeny,                 ftText)                                                                   \
    POLE(StaraCenaZak,              ftText)                                                                   \
    POLE(PrefPLU,                   ftInteger)      /* preferred number on the till */                        \
    POLE(IleKodowDod,               ftInteger)                                                                \
    POLE(Stawka,                    ftInteger)      /* VAT in hundredths of a percent; -1 exempt */           \
    POLE(Aktywny,                   ftInteger)                                                                \
    POLE(Rezerwa2,                  ftText)         /* its words 1 to 3 are discounts */                      \
    POLE(Zmiana,                    ftDateTime)     /* when the goods was last changed */                     \
    POLE(Ilosc,                     ftExtended)     /* stock in all warehouses */                             \
    POLE(IloscZBlokada,             ftExtended)     /* free stock in the warehouses that the user chose */    \
    POLE(NrDrukarki,                ftText)                                                                   \
    POLE(UkrycNaKasie,              ftInteger)                                                                \
    POLE(StatusZam,                 ftInteger)                                                                \
    POLE(NowoscOd,                  ftDateTime)     /* a novelty from this day, for NowoscPrzez days */       \
    POLE(NowoscPrzez,               ftInteger)                                                                \
    POLE(WysylacNaSklepInternetowy, ftInteger)                                                                \
    POLE(AktywnyWSI,                ftInteger)      /* WSI: the online shop */                                \
    POLE(NazwaWSI,                  ftText)                                                                   \
    POLE(PodlegaMPP,                ftText)                                                                   \
    POLE(TowarZMobilnegoMagazyniera, ftText)                                                                  \
    POLE(Lokalizacja,               ftText)                                                                   \
    POLE(NazwaBotaniczna,           ftText)                                                                   \
    POLE(GrupaGTU,                  ftText)                                                                   \
    POLE(KodSklepu,                 ftText)                                                                   \
    POLE(Zywnosc,                   ftText)                                                                   \
    POLE(Wlasny,                    ftInteger)                                                                \
    POLE(StanWMagCentr,             ftInteger)      /* in hundredths: OdkodujStanMagCentrZParam */            \
    POLE(StanMinWMagCentr,          ftInteger)                                                                \
    POLE(IloscZdjec,                ftInteger)                                                                \
    POLE(NajnizszeCenySp,           ftText)         /* four prices: DekodujTekstNajnizszychCenSp */           \
    POLE(WartParam1,                ftInteger)      /* the goods' own values of the user's five parameters */ \
    POLE(WartParam2,                ftInteger)                                                                \
    POLE(WartParam3,                ftInteger)                                                                \
    POLE(WartParam4,                ftInteger)                                                                \
    POLE(WartParam5,                ftInteger)                                                                \
    POLE(KrajIdPochodzenia,         ftInteger)                                                                \
    POLE(OpakowanieZwrotne,         ftInteger)      /* the goods that is its returnable packaging */          \
    POLE(IleOpakJednorazowych,      ftInteger)                                                                \
    POLE(IleOplatZaOpakowanie,      ftInteger)                                                                \
    POLE(OpakowanieDRS,             ftInteger)      /* the goods that is its packaging with a deposit */
// clang-format on

inline namespace slvdb {

// poleTowId, poleAsId, ...: also the number of the field in the query of the buffer.
enum TPoleTowaru : int {
#define POLE(Nazwa_, Typ_) pole##Nazwa_,
    POLA_TOWARU(POLE)
#undef POLE
    polaTowaruRazem
};

struct TOpisPolaTowaru {
    const char* Nazwa;
    TMFieldType Typ;
};

inline constexpr TOpisPolaTowaru polaTowaru[polaTowaruRazem] = {
#define POLE(Nazwa_, Typ_) {#Nazwa_, Typ_},
    POLA_TOWARU(POLE)
#undef POLE
};

}    // namespace slvdb
