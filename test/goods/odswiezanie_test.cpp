// Goods in memory while other programs change them, threads read them and connections break.
#include "odswiezanie.h"

#include <map>
#include <thread>

#include "USlvTFlg.h"
#include "tollib/TdtTools.h"
#include "towary_sklepu.h"
#include "wsparcie/sterownik.h"

class Odswiezanie : public TPrzezBaze {
protected:
    Odswiezanie() : TPrzezBaze(Sklep())
    {
        Slv.WewnUpgradeDowngrade("", nullptr);
        Polacz(Drugi, "Sklep");
        Bufor.WczytajWszystko(sposobCenaDet, {}, nullptr);
    }
    // Changes are seen by all, so these tests have a shop of their own.
    static TProbnaBaza& Sklep()
    {
        static std::map<TSLVRodzajBazyDanych, TProbnaBaza> sklepy;
        return sklepy.try_emplace(GetParam(), GetParam()).first->second;
    }
    AnsiString Lista(int sposob, const AnsiString& pola = "TowId")
    {
        return TLista(Bufor, TZwyklaLista(sposob)).Tekst(pola);
    }
    // As another program stamps it; "sekund" ago, when its transaction began then.
    void Zmien(TSLVBazaDanych& baza, const AnsiString& wartosci, const AnsiString& warunek, double sekund = 0)
    {
        baza.ExecSQL("update Towar set " + wartosci + ", Zmiana = " +
                     TdtTools(baza.PobierzCzasSerwera() - Seconds(sekund)).ToDBField(10) + " where " + warunek);
    }
    AnsiString Cena(int towId)
    {
        Bufor.ZablokujNaTowarze(towId);
        const AnsiString cena = Bufor.FUQTowary->FieldByName("CenaDet")->GetAsString();
        Bufor.Odblokuj();
        return cena;
    }

    TSLVBazaDanych Drugi{typZaplecze, "7.9.1.0", 0};
    TSLVBuforTowarow Bufor{nullptr, &Slv};
};
NA_SERWERACH(Odswiezanie);

TEST_P(Odswiezanie, OtwarteListyPokazujaTeSameTowary)
{
    for (const char* tabela : {"Istw", "Dostawca", "Towar"})
        Drugi.ExecSQL(AnsiString("delete from ") + tabela + " where TowId = 3");
    Bufor.ZmienWartosciKtoregoParametru(0, 1);
    Bufor.WczytajZmiany({}, nullptr);
    const AnsiString parametry = Lista(sposobWartParam1);
    std::vector<std::unique_ptr<TLista>> listy;
    std::vector<AnsiString> przedtem;
    for (const int sposob : {sposobTowId, sposobKategoria, sposobNazwa, sposobKod, sposobCenaDet, sposobWartParam1}) {
        listy.push_back(std::make_unique<TLista>(Bufor, TZwyklaLista(sposob)));
        przedtem.push_back(listy.back()->Tekst("TowId"));
    }

    Drugi.ExecSQL("insert into Towar (TowId, Kod, Nazwa, Skrot, AsId, JMId, KatId, TypTowaru, SledzPartii, Stawka, "
                  "Aktywny, CenaDet) "
                  "values (3, 'b1', 'Bułka grahamka', '', 1, 1, 1, 0, 0, 500, 1, 0.01)");
    Zmien(Drugi, "Stawka = 500", "TowId = 3");
    Zmien(Drugi, "CenaDet = 99, Nazwa = 'Żurek'", "TowId = 5");
    Zmien(Drugi, "KatId = 2", "TowId = 12");
    Drugi.ExecSQL("insert into KodDod (TowId, Kolejnosc, Kod, Skrot) values (5, 7, 'a7', '')");
    Drugi.ExecSQL("update KatParam set WartDom = 1 where KatId = 1 and ParId = 1");
    Drugi.ExecSQL("update Kategoria set Nazwa = 'Zawsze' where KatId = 1");
    Bufor.WczytajZmiany({}, nullptr);

    for (size_t i = 0; i < listy.size(); i++)
        EXPECT_EQ(przedtem[i], listy[i]->Tekst("TowId")) << i;
    listy[2]->SetPosition(0);
    EXPECT_EQ("Butelka z kaucją", listy[2]->FieldByName("Nazwa")->GetAsString());
    // New lists are as in a buffer that was just loaded.
    TSLVBuforTowarow nowy(nullptr, &Drugi);
    nowy.WczytajWszystko(sposobTowId, {}, nullptr);
    for (int sposob = 0; sposob < sposobowSortowania; sposob++)
        EXPECT_EQ(TLista(nowy, TZwyklaLista(sposob)).Tekst("TowId Nazwa Kod"), Lista(sposob, "TowId Nazwa Kod"))
            << sposob;
    EXPECT_NE(parametry, Lista(sposobWartParam1));
    EXPECT_GT(Lista(sposobKod, "Kod").Find("a7|b1"), 0);
    EXPECT_EQ("99", Cena(5));
    Drugi.ExecSQL("delete from KodDod where Kod = 'a7'");
}

// A price list saved in a transaction of five seconds, while others refresh.
TEST_P(Odswiezanie, PoznoZatwierdzoneZmiany)
{
    TSLVBuforFlagTowarow flagi(&Slv);
    flagi.WczytajWszystko({}, nullptr);
    Drugi.StartTransakcji();
    Zmien(Drugi, "CenaDet = CenaDet + 1", "TowId in (1, 2)", 5);
    Drugi.ExecSQL("update KodDod set Kod = 'późny' where TowId = 1 and Kolejnosc = 1");
    Drugi.ExecSQL("update SklepFlagi set NarzCenaDet = 55, Zmiana = " +
                  TdtTools(Drugi.PobierzCzasSerwera() - Seconds(5)).ToDBField(10) + " where SklepId = 1 and TowId = 1");
    const AnsiString dawna = Cena(1);
    for (int i = 0; i < 2; i++) {
        Bufor.WczytajZmiany({}, nullptr);
        flagi.WczytajZmiany({}, nullptr);
    }
    EXPECT_EQ(dawna, Cena(1));
    Drugi.KoniecTransakcji();
    Bufor.WczytajZmiany({}, nullptr);
    flagi.WczytajZmiany({}, nullptr);
    EXPECT_NE(dawna, Cena(1));
    AnsiString kod;
    EXPECT_TRUE(Bufor.ZnajdzPierwszyKodDodatkowy(1, kod));
    EXPECT_TRUE(Bufor.ZnajdzKolejnyKodDodatkowy(1, kod));
    EXPECT_EQ("późny", kod);
    ASSERT_TRUE(flagi.ZablokujNaFlagach(1, 1, false));
    EXPECT_EQ("55", flagi.FUQFlagi->FieldByName("NarzCenaDet")->GetAsString());
    flagi.Odblokuj();

    // Another program's change of the same second, which MariaDB's tables don't tell from the first.
    const AnsiString czas = GetParam() == MYSQL ? "" : ", Zmiana = Zmiana + interval '1 millisecond'";
    Drugi.ExecSQL("update Towar set CenaDet = 77" + czas + " where TowId = 1");
    Drugi.ExecSQL("update SklepFlagi set NarzCenaDet = 66" + czas + " where SklepId = 1 and TowId = 1");
    Bufor.WczytajZmiany({}, nullptr);
    flagi.WczytajZmiany({}, nullptr);
    EXPECT_EQ("77", Cena(1));
    ASSERT_TRUE(flagi.ZablokujNaFlagach(1, 1, false));
    EXPECT_EQ("66", flagi.FUQFlagi->FieldByName("NarzCenaDet")->GetAsString());
    flagi.Odblokuj();
}

TEST_P(Odswiezanie, ZegarSerweraCofniety)
{
    if (GetParam() == MYSQL) {
        Slv.ExecSQL("set timestamp = unix_timestamp() - 3600");
    } else {
        Slv.ExecSQL("create schema zima");
        Slv.ExecSQL("create function zima.getdate() returns timestamp with time zone language sql "
                    "as 'select now() - interval ''1 hour'''");
        Slv.ExecSQL("set search_path = zima, public");
    }
    Zmien(Drugi, "CenaDet = 31", "TowId = 4", 3600);
    Bufor.WczytajZmiany({}, nullptr);
    EXPECT_EQ("31", Cena(4));
}

// The connection dies at each statement in turn: of a refresh, then of a full load.
TEST_P(Odswiezanie, ZerwanePolaczenie)
{
    TSterownik sterownik;
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    Polacz(baza, "Sklep");
    TSLVBuforTowarow bufor(nullptr, &baza);
    bufor.WczytajWszystko(sposobTowId, {}, nullptr);
    const auto nazwa = [&] {
        TZwyklaLista warunki(sposobTowId);
        warunki.TylkoArtId = 3;
        return TLista(bufor, warunki).Tekst("Nazwa");
    };
    for (const bool calosc : {false, true}) {
        bool udane = false;
        int n = 0;
        while (!udane) {
            const AnsiString przedtem = nazwa();
            Zmien(Drugi, "Nazwa = 'Woda " + ToText(++n) + "'", "TowId = 8");
            sterownik.OdmowPrzy(n, true);
            try {
                calosc ? bufor.WczytajWszystko(sposobTowId, {}, nullptr) : bufor.WczytajZmiany({}, nullptr);
                udane = true;
            } catch (const Exception&) {
                EXPECT_EQ(przedtem, nazwa()) << n;
                std::thread([&] { EXPECT_EQ(20, bufor.IleJestTowarow()); }).join();    // the lock is free
                baza.Odlacz();
                Polacz(baza, "Sklep");
                sterownik.OdmowPrzy(0);
                bufor.WczytajZmiany({}, nullptr);
            }
            EXPECT_EQ("Woda " + ToText(n) + "|Woda 1,5 l", nazwa()) << calosc;
        }
        EXPECT_GT(n, 10);
        sterownik.OdmowPrzy(0);
    }
}

// On a timer, while long work changes goods on the same connection and takes that back.
TEST_P(Odswiezanie, PodczasDlugiejPracy)
{
    const AnsiString dawna = Cena(1);
    std::atomic<bool> koniec = false;
    std::thread praca([&] {
        while (!koniec) {
            Slv.StartTransakcji();
            Zmien(Slv, "CenaDet = 0.07", "TowId = 1");
            Slv.WycofTransakcji();
        }
    });
    for (int i = 0; i < 30; i++)
        Bufor.WczytajZmiany({}, nullptr);
    koniec = true;
    praca.join();
    EXPECT_EQ(dawna, Cena(1));
    Zmien(Drugi, "CenaDet = 88", "TowId = 1");
    Bufor.WczytajZmiany({}, nullptr);
    EXPECT_EQ("88", Cena(1));
}

// The same in slow motion: the work has its transaction open, then has short ones, while prices are read.
TEST_P(Odswiezanie, ObokTransakcjiInnegoWatku)
{
    const auto praca = [](const std::function<void()>& co) { std::thread(co).join(); };
    TSLVBuforFlagTowarow flagi(&Slv);
    const auto ceny = [&] {
        EXPECT_TRUE(flagi.ZablokujNaFlagach(1, 1, false));
        const AnsiString narzucona = flagi.FUQFlagi->FieldByName("NarzCenaDet")->GetAsString();
        flagi.Odblokuj();
        return Cena(1) + " " + narzucona;
    };
    const auto zmien = [&](TSLVBazaDanych& baza, const char* cena, double sekund = 0) {
        const AnsiString zmiana = TdtTools(baza.PobierzCzasSerwera() - Seconds(sekund)).ToDBField(10);
        for (const char* sql :
             {"update Towar set CenaDet = {0}, Zmiana = {1} where TowId = 1",
              "update SklepFlagi set NarzCenaDet = {0}, Zmiana = {1} where SklepId = 1 and TowId = 1"})
            baza.ExecSQL(WstawDoSQL(sql, {cena, zmiana}));
    };
    zmien(Drugi, "5", 3600);
    praca([&] {
        Slv.StartTransakcji();
        zmien(Slv, "0.07");
    });
    Bufor.WczytajWszystko(sposobTowId, {}, nullptr);
    flagi.WczytajWszystko({}, nullptr);
    praca([&] { Slv.WycofTransakcji(); });
    Bufor.WczytajZmiany({}, nullptr);
    flagi.WczytajZmiany({}, nullptr);
    EXPECT_EQ("5 5", ceny());

    zmien(Drugi, "6");
    const TSLVPostep sprzedaz = [&](auto&&...) {
        praca([&] {
            Slv.StartTransakcji();
            Slv.KoniecTransakcji();
        });
    };
    Bufor.WczytajZmiany(sprzedaz, nullptr);
    flagi.WczytajZmiany(sprzedaz, nullptr);
    EXPECT_EQ("6 6", ceny());
}

TEST_P(Odswiezanie, WatkiCzytajaPodczasLadowania)
{
    std::atomic<bool> koniec = false;
    std::vector<std::thread> watki;
    for (const int sposob : {sposobTowId, sposobKategoria, sposobNazwa, sposobKod})
        watki.emplace_back([&, sposob] {
            while (!koniec) {
                TZwyklaLista warunki(sposob);
                warunki.Kolumny.set(kolumnaKategoria);
                TLista lista(Bufor, warunki);
                EXPECT_GE(lista.GetCount(), 19);
                for (; !lista.GetEnd(); lista.Next()) {
                    EXPECT_FALSE(lista.FieldByName("Nazwa")->GetAsString().IsEmpty());
                    lista.FieldByName("Kategoria")->GetAsString();
                }
            }
        });
    for (int i = 0; i < 10; i++) {
        Zmien(Drugi, "CenaDet = " + ToText(i), "TowId > " + ToText(i));
        Bufor.WczytajZmiany({}, nullptr);
        if (i % 5 == 0)
            Bufor.WczytajWszystko(sposobKategoria, {}, nullptr);
    }
    koniec = true;
    for (std::thread& watek : watki)
        watek.join();
    EXPECT_EQ("9", Cena(20));
}

// Shops moved from older servers keep their letters in other ways than the connection does.
TEST_P(Odswiezanie, InneLiteryTabel)
{
    if (GetParam() != MYSQL)
        GTEST_SKIP();
    for (const char* litery : {"latin2", "latin1", "utf8mb4 collate utf8mb4_bin"}) {
        for (const char* tabela : {"Notatki", "Zasob"})
            Drugi.ExecSQL(AnsiString("alter table ") + tabela + " convert to character set " + litery);
        Bufor.WczytajWszystko(sposobTowId, {}, nullptr);
        TSLVBuforFlagTowarow flagi(&Slv);
        flagi.WczytajWszystko({}, nullptr);
        ASSERT_TRUE(flagi.ZablokujNaFlagach(1, 1, false));
        EXPECT_EQ("3.89", flagi.FUQFlagi->FieldByName("StareCeny")->GetAsString()) << litery;
        flagi.Odblokuj();
    }
}
