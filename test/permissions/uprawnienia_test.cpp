#include "USLVUpr.h"

#include <algorithm>
#include <initializer_list>
#include <string>
#include <vector>

#include "tollib/TMLgTools.h"
#include "wsparcie/baza.h"

namespace {

TSLVUprawnienia Zbior(std::initializer_list<int> rodzaje)
{
    TSLVUprawnienia zbior;
    for (int rodzaj : rodzaje)
        zbior << TSLVUprawnienie{rodzaj};
    return zbior;
}

// "19-22 60": the kinds held.
std::string Rodzaje(const TSLVUprawnienia& zbior)
{
    const auto ma = [&](int rodzaj) { return zbior.Contains(TSLVUprawnienie{rodzaj}); };
    std::string wynik;
    for (int i = 0; i < liczbaUprawnien; ++i) {
        if (!ma(i))
            continue;
        const int pierwszy = i;
        while (ma(i + 1))
            ++i;
        wynik += (wynik.empty() ? "" : " ") + std::to_string(pierwszy);
        if (i > pierwszy)
            wynik += "-" + std::to_string(i);
    }
    return wynik;
}

TSLVUprawnienia Wszystkie()
{
    TSLVUprawnienia zbior;
    for (int i = 0; i < liczbaUprawnien; ++i)
        zbior << TSLVUprawnienie{i};
    return zbior;
}

}    // namespace

TEST(Uprawnienia, ZbiorTrzymaTylkoSwojeRodzaje)
{
    TSLVUprawnienia zbior = Zbior({643, 0, 310, 310, -1, liczbaUprawnien, 1 << 30});
    EXPECT_EQ("0 310 643", Rodzaje(zbior));
    EXPECT_FALSE(zbior.Contains(TSLVUprawnienie{-1}) || zbior.Contains(TSLVUprawnienie{liczbaUprawnien}));

    TSLVUprawnienia kopia = zbior;
    kopia >> TSLVUprawnienie{310} >> TSLVUprawnienie{5};
    EXPECT_NE(zbior, kopia);
    EXPECT_EQ(kopia, Zbior({643, 0}));
    EXPECT_TRUE(kopia.Clear().Empty());
}

TEST(Uprawnienia, NazwyWJezykuTekstow)
{
    const TTymczasowyFolder folder;
    folder.Zapisz("en.mlg", "language=EN\nproduct=SlvWin\n[SlvDB_USLVUpr]\nreturn_00039=\"Viewing receipts\"\n");
    TMLgTools angielski;
    angielski.SetFilePath(folder.Sciezka("en.mlg"));
    int blad = 0;
    ASSERT_TRUE(angielski.LoadStringsFromFile(true, true, &blad));
    const TSubstitute jezyk(TMLgTools::LgDB, &angielski);

    const struct {
        int rodzaj;
        const char* nazwa;
    } nazwy[] = {
        {27, "Viewing receipts"},
        {335, "Viewing receipts"},                             // one text for both
        {0, "Administracja użytkownikami i uprawnieniami"},    // not translated
        {513, "Przywracanie towarów"},
        {623, "Edycja zakładek "},    // the same in every language
        {191, ""},
        {450, ""},
        {-1, ""},
        {liczbaUprawnien, ""},
    };
    for (const auto& n : nazwy)
        EXPECT_EQ(NazwaUprawnienia(TSLVUprawnienie{n.rodzaj}), n.nazwa) << n.rodzaj;
}

TEST(Uprawnienia, RoleSaDwomaBitami)
{
    const struct {
        int rola;
        const char* rodzaje;
    } role[] = {
        {-3, "72-73"}, {1, "72-73"}, {2, "58 72-73"}, {3, "59 72-73"}, {4, "58-59 72-73"}, {7, "58-59 72-73"},
    };
    for (const auto& r : role) {
        TSLVUprawnienia zbior = Zbior({58, 59, 72, 73});
        ZakodujRoleKasjeraDoUprawnien(zbior, r.rola);
        EXPECT_EQ(r.rodzaje, Rodzaje(zbior)) << r.rola;
        EXPECT_EQ(std::clamp(r.rola, 1, 4), DekodujRoleKasjeraZUprawnien(zbior));
        EXPECT_EQ(4, DekodujRoleUzytkownikaZUprawnien(zbior));
    }
    TSLVUprawnienia zbior;
    ZakodujRoleUzytkownikaDoUprawnien(zbior, 3);
    EXPECT_EQ("73", Rodzaje(zbior));
}

TEST(Uprawnienia, Reguly)
{
    const TSLVUprawnienia bezSprzedazy, zeSprzedaza = Zbior({21});
    const struct {
        TSLVUprawnienia zbior;
        std::string poprawiony;
        std::vector<int> rozstrzygniete = {}, wolne = {};    // some of the kinds that are returned, and that aren't
        const TSLVUprawnienia* poprzedni = nullptr;
    } przypadki[] = {
        {{}, "", {64, 79, 160, 190, 455, 456, 458}, {60, 101}},
        {Zbior({57, 58, 59, 265, 449}), "57-59 265 449"},
        {Zbior({0}), "0 60 101", {101}, {455, 456, 458}},
        {Zbior({79}), "2 60 79", {2}, {79}},
        {Zbior({17}), "19-23 27-40 60 217 219-220 300-304 616-621", {19, 27, 217}, {17, 33, 220}},
        {Zbior({85}), "60 85 266", {266, 267}},
        {Zbior({278}), "60 266 278", {266}, {267}},
        {Zbior({586}), "60", {411, 586}},
        {Zbior({9, 160}), "9 60 116-129 139 198 275", {139, 160}, {9}},
        {Zbior({21}), "21 30 60", {30}, {46}},
        {Zbior({21}), "21 30 60", {30}, {46}, &zeSprzedaza},
        {Zbior({21}), "21 30 46 60", {30}, {46}, &bezSprzedazy},
        {Wszystkie(), "0-16 18-95 97-289 292-" + std::to_string(liczbaUprawnien - 1)},
    };
    for (const auto& p : przypadki) {
        SCOPED_TRACE("from " + Rodzaje(p.zbior));
        TSLVUprawnienia zbior = p.zbior;
        const TSLVUprawnienia wynik = LogiczniePoprawUprawnienia(zbior, p.poprzedni);
        EXPECT_EQ(p.poprawiony, Rodzaje(zbior));
        for (int rodzaj : p.rozstrzygniete)
            EXPECT_TRUE(wynik.Contains(TSLVUprawnienie{rodzaj})) << rodzaj;
        for (int rodzaj : p.wolne)
            EXPECT_FALSE(wynik.Contains(TSLVUprawnienie{rodzaj})) << rodzaj;

        LogiczniePoprawUprawnienia(zbior, nullptr);
        EXPECT_EQ(p.poprawiony, Rodzaje(zbior)) << "second pass";
    }
}

namespace {

class WczytanieUprawnien : public TPoUpgrade {};
NA_SERWERACH(WczytanieUprawnien);

AnsiString Lista(const TMacSetOfIntegers& zbior)
{
    AnsiString wynik;
    for (int id : zbior)
        wynik += AnsiString(wynik.IsEmpty() ? "" : " ") + ToText(id);
    return wynik;
}

}    // namespace

TEST_P(WczytanieUprawnien, UzytkownikowIRol)
{
    for (const char* sql : {
             "insert into Uprawnienie (UzId, Rodzaj) values (2, 643), (2, 30000), (2, -1)",
             "insert into SklepUzytkownik (SklepId, SklepUzId) values (1, 2)",
             "insert into SklepUprawnienie (SklepId, SklepUzId, Rodzaj) values (1, 2, 5)",
             "insert into UzNaSklep (UzNSId, Identyfikator, Haslo, Nazwisko, Aktywny, NrKasjera) values (2, 'A', '', "
             "'', 1, 1)",
             "insert into UprawnienieNaSklep (UzNSId, Rodzaj) values (2, 6)",
             "insert into PowiazanieUz (UzId, RodzajPow, Id) values (4, 5001, 7)",
             "insert into Rola (RolaId, Typ, Aktywna, Nazwa, Zmiana, KonfigRegTypZapisu) values (4, 0, 1, 'Szef', "
             "getdate(), 2)",
             "insert into RolaUprawnienie (RolaId, Rodzaj) values (4, 8)",
             "insert into SklepRola (SklepId, SklepRolaId, Typ, Aktywna, Nazwa, Zmiana) values (1, 4, 0, 1, 'Szef', "
             "getdate())",
             "insert into SklepRolaUprawnienie (SklepId, SklepRolaId, Rodzaj) values (1, 4, 9)",
         })
        Slv.ExecSQL(sql);

    const struct {
        std::function<void(TSLVBazaDanych&, TSLVUprawnienia&)> wczytaj;
        const char* rodzaje;
    } zbiory[] = {
        {[](auto& baza, auto& zbior) { baza.WczytajUprawnieniaUzytkownika(zbior, -1, 2, false); },
         "18 21 26 30 57-58 60 643"},
        {[](auto& baza, auto& zbior) { baza.WczytajUprawnieniaUzytkownika(zbior, 1, 2, false); }, "5"},
        {[](auto& baza, auto& zbior) { baza.WczytajUprawnieniaUzytkownika(zbior, 0, 2, false); }, ""},
        {[](auto& baza, auto& zbior) { baza.WczytajUprawnieniaUzytkownika(zbior, 1, 2, true); }, "6"},
        {[](auto& baza, auto& zbior) { baza.WczytajDostepneUprawnieniaUzytkownika(zbior, 1); }, "18 21 26 57 60"},
        {[](auto& baza, auto& zbior) { baza.WczytajDostepneUprawnieniaRoliUzytkownika(zbior, 4); }, "7"},
        {[](auto& baza, auto& zbior) { baza.WczytajUprawnieniaRoliUzytkownika(zbior, -1, 4); }, "8"},
        {[](auto& baza, auto& zbior) { baza.WczytajUprawnieniaRoliUzytkownika(zbior, 1, 4); }, "9"},
    };
    TSLVBazaDanych niepolaczona(typZaplecze, "7.9.1.0", 0);
    for (const auto& z : zbiory) {
        TSLVUprawnienia zbior = Wszystkie();    // what an earlier user left must go
        z.wczytaj(Slv, zbior);
        EXPECT_EQ(z.rodzaje, Rodzaje(zbior)) << &z - zbiory;
        z.wczytaj(niepolaczona, zbior);
        EXPECT_EQ("", Rodzaje(zbior)) << &z - zbiory;
    }
    EXPECT_EQ(Slv.WczytajKonfigRegTypZapisuRoliUzytkownika(4), 2);
    EXPECT_EQ(Slv.WczytajKonfigRegTypZapisuRoliUzytkownika(5), 0);
    EXPECT_EQ(niepolaczona.WczytajKonfigRegTypZapisuRoliUzytkownika(4), 0);
}

TEST_P(WczytanieUprawnien, MagazynowISklepow)
{
    Slv.ExecSQL(
        "insert into PowiazanieUz (UzId, RodzajPow, Id) values (1, 2000, 99), (1, 2002, 99), (88, 2002, 2)");    // gone
    TMacSetOfIntegers zbior;
    const auto magazyny = [&](int sklepId) {
        return Slv.WczytajPrzydzialUzytkownikaDoMagazynow(zbior, sklepId, 1), Lista(zbior);
    };
    const auto sklepy = [&](int sklepId) { return Slv.WczytajSklepyOpiekuna(zbior, sklepId, 1), Lista(zbior); };
    const auto opiekunowie = [&](int sklepId) { return Slv.WczytajOpiekunowSklepu(zbior, sklepId), Lista(zbior); };
    EXPECT_EQ(magazyny(-1), "1 2");
    EXPECT_EQ(magazyny(0), "");
    EXPECT_EQ(sklepy(-1), "1 2");
    EXPECT_EQ(sklepy(0), "");
    EXPECT_EQ(opiekunowie(2), "1 88");
    EXPECT_EQ(opiekunowie(-1), "");
    Slv.FWersjaBazy = "7.1";
    EXPECT_EQ(magazyny(-1) + sklepy(-1) + opiekunowie(2), "");
}
