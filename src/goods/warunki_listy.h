#pragma once
#include <array>
#include <bitset>
#include <functional>

#include "filtr_kontekstowy.h"
#include "rtl/Dates.h"
#include "sposoby_sortowania.h"
#include "tollib/Integers.h"

class TMField;

// Columns of a goods list beside those that each list has. Some bring others that belong to them.
enum TSLVKolumnaListy {
    // clang-format off
    kolumnaSkrot, kolumnaIndeks1, kolumnaIndeks2, kolumnaCKU,
    kolumnaMarza, kolumnaMarzaEf, kolumnaHurtRabat, kolumnaHurtRabatEf, kolumnaNocNarzut, kolumnaNocNarzutEf,
    kolumnaCenaEw, kolumnaCenaDet, kolumnaCenaHurt, kolumnaCenaNoc, kolumnaCenaDod,
    kolumnaZmiana, kolumnaIlosc, kolumnaIloscZBlokada, kolumnaJM, kolumnaJMCenyJednostkowej,
    kolumnaPrefPLU, kolumnaIleKodowDod, kolumnaKategoria, kolumnaAsortyment,
    kolumnaOpis1, kolumnaOpis2, kolumnaOpis3, kolumnaOpis4, kolumnaNazwaProducenta, kolumnaNazwaProducentaSkrot,
    kolumnaArtNazwa, kolumnaRabatZReki, kolumnaNrDrukarki, kolumnaUkrycNaKasie, kolumnaDodRabatNaKasach,
    kolumnaCenaOtwarta, kolumnaStatusZam, kolumnaCzyNowosc, kolumnaIleWCalosci, kolumnaIleWZgrzewce,
    kolumnaWysylacNaSklepInternetowy, kolumnaAktywnyWSI, kolumnaNazwaWSI, kolumnaKodCN, kolumnaAkcyzowy,
    kolumnaWartParam1, kolumnaWartParam2, kolumnaWartParam3, kolumnaWartParam4, kolumnaWartParam5,
    kolumnaBlokDostawcow, kolumnaBlokCenyZak, kolumnaBlokCenSp, kolumnaBlokZmian,
    kolumnaPodlegaMPP, kolumnaMinCenaSp, kolumnaGrupaGTU, kolumnaTowarZMobilnegoMagazyniera, kolumnaKraj,
    kolumnaKodSklepu, kolumnaZywnosc, kolumnaStanWMagCentr, kolumnaStanMinWMagCentr, kolumnaIloscZdjec,
    kolumnaNajnizszeCenySp, kolumnaLokalizacja,
    kolumnListy
    // clang-format on
};

// Which goods a list shows, in which order and with which columns. The program fills a record, gives its address to the
// parameter "Warunki" of a query on the goods buffer and opens the query, which reads the record only while it opens.
//
// A new record is all false, 0 and empty, and shows no goods. A plain list of the active ones needs:
//     TSLVWarunkiListyTowarow warunki;
//     warunki.RodzajeTowarow.fill(true);
//     warunki.PokazWlasne = warunki.PokazObce = warunki.Rosnaco = true;
//     warunki.TylkoArtId = warunki.WarunekPodlegaMPP = warunki.WarunekMobilnegoMagazyniera =
//         warunki.WarunekCenaOtwarta = warunki.WarunekZywnosc = -1;
//
// Null pointers, empty sets, false and 0 impose nothing unless a comment says otherwise. Pointers stay the program's.
struct TSLVWarunkiListyTowarow {
    // A value for the number filters, as a fraction: from two or three fields of a goods. The text is not used.
    using TZDwochPol = std::function<void(TMField* a, TMField* b, AnsiString& tekst, double& wartosc)>;
    using TZTrzechPol = std::function<void(TMField* a, TMField* b, TMField* c, AnsiString& tekst, double& wartosc)>;

    std::bitset<kolumnListy> Kolumny;    // of TSLVKolumnaListy
    bool FiltrujAsortymenty = false;
    TMacSetOfIntegers Asortymenty{};                 // allowed ones; none when it is empty
    const TMacSetOfIntegers* Kategorie = nullptr;    // -1 allows goods without a category
    const TMacSetOfIntegers *Towary1 = nullptr, *Towary2 = nullptr, *Towary3 = nullptr, *Towary4 = nullptr;
    const TMacSetOfIntegers* TowaryRodzajuListy = nullptr;    // for kinds 17 and 18
    TMacSetOfIntegers Producenci{};
    const TMacSetOfIntegers *PominTowary1 = nullptr, *PominTowary2 = nullptr;
    // 0 active; 1 in stock, 2 without stock, 3 stock below 0, 4 any stock but 0; 5 to 12 in DodWartosci, 13 those in
    // stock; 14 not in DodWartosci; 15 inactive, with PokazNieaktywne; 16 all; 17, 18 among TowaryRodzajuListy.
    // Services and the like count as in stock.
    int RodzajListy = 0;
    bool TylkoPoziomCen0 = false;
    bool TylkoZCKU = false;
    // Allowed kinds: 0 to 6 plain goods by SledzPartii, 7 to 12 the other types. All false allow none.
    std::array<bool, 13> RodzajeTowarow{};
    const TList* FiltryKontekstowe = nullptr;    // of TSLVFiltrKontekstowy; a goods must pass all of them
    bool CenyBrutto = false;                     // number filters compare prices with VAT
    TZDwochPol ObliczMarze, ObliczMarzeEf;
    TZTrzechPol ObliczHurtRabat, ObliczHurtRabatEf, ObliczNocNarzut, ObliczNocNarzutEf;
    bool FiltrujStawke = false;
    int WymaganaStawka = 0;
    bool GrupujPoArtykulach = false;    // one row for each article; of the conditions only the filters count
    int TylkoArtId = 0;                 // below 0: any
    TDateTime ZmienioneOd = 0;
    int WarunekUkrycNaKasie = 0;    // 1 hidden, 2 shown, 3 the value 2
    TMacSetOfIntegers StatusyZam{};
    int WarunekPodlegaMPP = 0;              // below 0: any
    int WarunekMobilnegoMagazyniera = 0;    // 0 neither, 1, 2, 3 either; below 0: any
    int WarunekCenaOtwarta = 0;             // below 0: any
    bool TylkoNowosci = false;
    bool TylkoWysylaneDoSklepuInternetowego = false;
    int WarunekAktywnyWSI = 0;    // 1 active, 2 not
    bool PokazNieaktywne = false, PokazNieaktywneZCKU = false;
    AnsiString WarunekGrupaGTU;    // "NULL": goods without one
    int WarunekZywnosc = 0;        // below 0: any
    bool PokazWlasne = false, PokazObce = false;
    TMacSetOfIntegers JednostkiMiary{};
    int WarunekStanWMagCentr = 0;    // 1 above 0, 2 zero, 3 below 0, 4 any but 0
    int WarunekOpakowania = 0;       // with 1 returnable packaging, 2 single-use, 3 a packaging fee, 4 a deposit
    TSLVDodWartosciWynikuListyTowarow DodWartosci;
    int IdBiezacego = 0;         // a goods, or an article when grouped, whose row is wanted back ...
    int IndeksBiezacego = -1;    // ... here; -1: the list doesn't have it
    TSLVSposobSortowaniaTowarow SposobSortowania{};
    bool Rosnaco = false;
    std::function<void(void* dane, int procent, const AnsiString& tekst)> Postep;    // called only with DanePostepu
    void* DanePostepu = nullptr;
};
