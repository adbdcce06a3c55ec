#include "USlvTBuf.h"

#include "USLVDBEr.h"
#include "USlvTFlg.h"
#include "tollib/TdtTools.h"
#include "towary_sklepu.h"

class BuforTowarow : public TTowarySklepu {};
NA_SERWERACH(BuforTowarow);

TEST_P(BuforTowarow, PolaTowaru)
{
    Slv.ExecSQL("update Towar set GrupaGTU = 'G01', NowoscOd = '2024-05-01', NowoscPrzez = 7 where TowId = 2");
    const struct {
        int Id;
        const char *Pola, *Wartosci;
    } towary[] = {
        {1, "Nazwa Kod ArtNazwa NazwaProducentaSkrot CenaDet Stawka Zmiana",
         "Chleb żytni 500 g 2000000000015 Chleb Piekarnia 3.99 500 2024-03-01 08:00:00"},
        {1, "Lokalizacja NajnizszeCenySp StanWMagCentr StanMinWMagCentr Wlasny IloscZdjec IleKodowDod",
         "Regał 1 3.79;3.89;0;0 12550 2000 1 2 2"},
        {1, "Ilosc IloscZBlokada NrDrukarki JMIdCenyJednostkowej MarzaEf WartParam1 Wlasny", "25 24 1 1 - - 1"},
        {2, "GrupaGTU NowoscOd NowoscPrzez ObslugaPartii", "G01 2024-05-01 00:00:00 7 -"},
        {6, "JMId JMIdCenyJednostkowej", "1 2"},
        {7, "NrDrukarki IloscZBlokada", "3 6.2"},
        {8, "AktywnyWSI NazwaWSI OpakowanieDRS", "1 Woda źródlana 20"},
        {9, "OpakowanieZwrotne", "17"},
        {11, "IleOpakJednorazowych IleOplatZaOpakowanie", "1 1"},
        {14, "KatId Ilosc IloscZBlokada", "- - -"},
    };
    for (const auto& t : towary)
        EXPECT_EQ(t.Wartosci, Towar(t.Id, t.Pola)) << t.Id;
}

TEST_P(BuforTowarow, JedenTowarINazwy)
{
    EXPECT_EQ(bladOdczytuTowaru, KodBledu([&] { Bufor().ZablokujNaTowarze(777); }));
    const auto nazwy = [&](int towId) {
        Bufor().ZablokujNaTowarze(towId);
        const AnsiString tekst = Bufor().QAsort->FieldByName("Asortyment")->GetAsString() + "," +
                                 Bufor().QJM->FieldByName("JM")->GetAsString() + "," +
                                 Bufor().QJM->FieldByName("Precyzja")->GetAsString() + "," +
                                 Bufor().QKategoria->FieldByName("Kategoria")->GetAsString();
        Bufor().Odblokuj();
        return tekst;
    };
    EXPECT_EQ("Nabiał,kg,3,Świeże", nazwy(7));
    EXPECT_EQ("Warzywa i owoce,kg,3,", nazwy(14));    // not the category of the goods before

    int towId = 0, ile = 0;
    while (Bufor().ZablokujNaKolejnymTowarze(ile, towId)) {
        EXPECT_EQ(++ile, towId);
        Bufor().Odblokuj();
    }
    EXPECT_EQ(20, ile);
    EXPECT_EQ(-1, towId);
    EXPECT_FALSE(Bufor().ZablokujNaKolejnymTowarze(-1, towId));
    EXPECT_EQ(20, Bufor().MaxTowId());

    AnsiString kod, kody;
    for (bool jest = Bufor().ZnajdzPierwszyKodDodatkowy(1, kod); jest; jest = Bufor().ZnajdzKolejnyKodDodatkowy(1, kod))
        kody += kod + " ";
    EXPECT_EQ("2100000000014 2100000000021 ", kody);

    TMacSetOfIntegers towary;
    EXPECT_EQ(19, Bufor().SpiszTowary(towary, true));
    EXPECT_FALSE(towary.Contains(16));
    TMacIntegerIndex kategorie;
    int katId = 0;
    EXPECT_EQ(20, Bufor().SpiszSlownikTowId2KatId(kategorie));
    EXPECT_TRUE(kategorie.Contains(14, &katId));
    EXPECT_EQ(-1, katId);

    const int asortymenty[] = {1, 5};
    int ilosci[6][2];
    Bufor().WypelnijIlosciKodow(asortymenty, ilosci[0], ilosci[1], ilosci[2], ilosci[3], ilosci[4], 2, ilosci[5]);
    EXPECT_EQ(3, ilosci[0][0]);
    EXPECT_EQ(2, ilosci[1][0]);
    EXPECT_EQ(4, ilosci[0][1]);
    EXPECT_EQ(1, ilosci[2][1]);
}

TEST_P(BuforTowarow, WartosciParametrow)
{
    Bufor().ZmienWartosciKtoregoParametru(0, 1);
    Bufor().ZmienWartosciKtoregoParametru(3, 2);
    const auto wartosc = [&](int towId, int kolumna) {
        bool null = false;
        Bufor().ZablokujNaTowarze(towId);
        const int liczba = Bufor().EfektywnaWartoscParametru(null, kolumna);
        Bufor().Odblokuj();
        return null ? -1 : liczba;
    };
    EXPECT_EQ(-1, wartosc(1, 0));    // until the goods have been read anew
    Bufor().WczytajZmiany({}, nullptr);
    EXPECT_EQ(7, wartosc(1, 0));    // its own
    EXPECT_EQ(5, wartosc(2, 0));    // its category's
    EXPECT_EQ(2, wartosc(8, 0));
    EXPECT_EQ(-1, wartosc(9, 0));    // neither
    EXPECT_EQ(-1, wartosc(2, 3));
    EXPECT_EQ(-1, wartosc(14, 0));
    EXPECT_EQ(-1, wartosc(1, 1));

    TMacSetOfIntegers towary;
    for (const int towId : {1, 2, 8, 10, 15})
        towary.Add(towId);
    TZwyklaLista warunki(sposobWartParam1);
    warunki.Towary1 = &towary;
    warunki.Kolumny.set(kolumnaWartParam1);
    EXPECT_EQ("10 -|15 -|8 2|2 5|1 7", Lista(warunki, "TowId WartParam1"));

    Bufor().ZmienWartosciKtoregoParametru(0, 2);
    Bufor().WczytajTowar(8, 0);
    EXPECT_EQ(2, wartosc(8, 0));    // of the parameter that the others show until the next refresh
}

TEST_P(BuforTowarow, SposobyLadowaniaDajaTeSameListy)
{
    std::vector<AnsiString> listy;
    for (const int strategia : {0, 1, 2, 3}) {
        Slv.FStrategiaLadowania = strategia;
        FBufor.reset();
        AnsiString lista;
        for (int sposob = 0; sposob < sposobowSortowania; sposob++) {
            TZwyklaLista warunki(sposob);
            lista += ToText(sposob) + ": " + Lista(warunki) + "\n";
            warunki.Rosnaco = false;
            lista += Lista(warunki) + "\n";
        }
        listy.push_back(lista);
        EXPECT_EQ(listy[0], lista) << strategia;
    }
    // A refresh before anything was loaded does nothing.
    TSLVBuforTowarow pusty(nullptr, &Slv);
    pusty.WczytajZmiany({}, nullptr);
    pusty.WczytajTowar(1, 0);
    EXPECT_EQ(0, pusty.IleJestTowarow());
    EXPECT_EQ("", TLista(pusty, TZwyklaLista()).Tekst("TowId"));
}

TEST_P(BuforTowarow, PostepLadowania)
{
    AnsiString teksty;
    TSLVBuforTowarow bufor(nullptr, &Slv);
    TSLVPostep postep = [&](void* dane, int procent, const AnsiString& tekst) {
        EXPECT_EQ(&teksty, dane);
        teksty += ToText(procent) + " " + tekst + "\n";
        bufor.WczytajZmiany(postep, dane);    // a timer of the program
        teksty += bufor.IleJestTowarow() ? "" : "(pusty)";
    };
    bufor.WczytajWszystko(sposobCenaDet, postep, &teksty);
    EXPECT_EQ("-1 Wczytywanie kategorii, asortymentów i jednostek miary...\n(pusty)-1 Wczytywanie towarów...\n(pusty)"
              "-1 Wczytywanie towarów: 0\n(pusty)-1 Zakładanie początkowych indeksów: 0\n(pusty)",
              teksty);
    teksty = "";
    WykonajSQL(Slv, "update Towar set Zmiana = {0} where TowId < 3", {TdtTools(Slv.PobierzCzasSerwera()).ToString(10)});
    bufor.WczytajZmiany(postep, &teksty);
    EXPECT_GT(teksty.Find("0 Aktualizacja danych i indeksów: 0 z 2"), 0);
}

// So many that they come in parts, some with numbers below 0. Between two parts the connection is free.
TEST_P(BuforTowarow, WieleTowarowIFlag)
{
    const AnsiString numery = GetParam() == MYSQL ? "(select seq as n from seq_1001_to_11000) L"
                                                  : "(select generate_series(1001, 11000) as n) L";
    Slv.ExecSQL(
        "insert into Towar (TowId, Kod, Nazwa, Skrot, AsId, JMId, KatId, TypTowaru, SledzPartii, Stawka, "
        "Aktywny, CenaDet) select case when n > 10990 then -n else n end, 'k', 'Towar', '', 1, 1, 1, 0, 0, 500, "
        "mod(n, 2), 1 from " +
        numery);
    Slv.ExecSQL("insert into SklepFlagi (SklepId, TowId) select SklepId, TowId from Towar, Sklep "
                "where TowId > 1000 and SklepId in (1, 2)");
    AnsiString ile;
    const TSLVPostep postep = [&](void*, int, const AnsiString& tekst) {
        const int liczba = tekst.Find(":") + 1;
        ile += liczba > 0 ? Trim(tekst.Substring(liczba)) + " " : "";
        EXPECT_EQ("10020", Wynik("select count(*) from Towar"));
    };
    for (const auto& [strategia, kolejne] : {std::pair(2, "0 5000 10000 "), {3, "0 5000 0 5000 "}}) {
        Slv.FStrategiaLadowania = strategia;
        ile = "";
        TSLVBuforTowarow bufor(nullptr, &Slv);
        bufor.WczytajWszystko({}, postep, nullptr);
        EXPECT_EQ(kolejne, ile);
        EXPECT_EQ(10020, bufor.IleJestTowarow());
        bufor.ZablokujNaTowarze(-11000);
        bufor.Odblokuj();
    }
    ile = "";
    TSLVBuforFlagTowarow flagi(&Slv);
    flagi.WczytajWszystko(postep, nullptr);
    EXPECT_EQ("0 5000 9992 14992 ", ile.Substring(0, 18));
    EXPECT_EQ(Wynik("select count(*) from SklepFlagi"), ToText(flagi.FUQFlagi->GetCount()));
    for (const int sklepId : {1, 2}) {
        ASSERT_TRUE(flagi.ZablokujNaFlagach(sklepId, 10990, false));
        flagi.Odblokuj();
    }
}
