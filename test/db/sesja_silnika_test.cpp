#include <thread>

#include "rtl/Exceptions.h"
#include "tollib/TKMQuery.h"
#include "tollib/TxTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

class SesjaSilnika : public TPrzezBaze {};
NA_SERWERACH(SesjaSilnika);

}    // namespace

TEST_P(SesjaSilnika, FunkcjePomocnicze)
{
    EXPECT_EQ(Wynik("select datalength('Łódź')"), "4");
    EXPECT_EQ(Wynik("select patindex('[0-9]', 'ab3')"), "3");
    EXPECT_NEAR(Slv.PobierzCzasSerwera(), Now(), Minutes(1));
    EXPECT_EQ(Wynik("select Nazwa from Towar where Nazwa like 'ser ŻÓŁ%'"), "Ser żółty");
}

TEST_P(SesjaSilnika, ParametrObokTekstu)
{
    TKMQuery towary;
    Slv.PowiazQuery(&towary);
    towary.SetSQL("select Nazwa from Towar where :Nazwa = '' or Nazwa like :Nazwa");
    towary.GetParams().Add("Nazwa")->SetAsString("ser ŻÓŁ%");
    towary.Open();
    EXPECT_EQ(towary.FieldByName("Nazwa")->GetAsString(), "Ser żółty");
}

// Else the rows of a workstation that lost its power stay locked for hours.
TEST_P(SesjaSilnika, SerwerPilnujeMartwychPolaczen)
{
    EXPECT_EQ(Wynik(GetParam() == MYSQL ? "select @@idle_transaction_timeout" : "show client_connection_check_interval"),
              GetParam() == MYSQL ? "1800" : "10s");
}

// What is missing is made again at the next connection; what is there stays.
TEST_P(SesjaSilnika, BrakujacaFunkcjaWraca)
{
    Slv.ExecSQL(GetParam() == MYSQL ? "drop function datalength" : "drop function datalength(varchar)");
    EXPECT_FALSE(Slv.SprawdzCzyJestFunkcjaONazwie("DataLength"));
    Slv.Odlacz();
    Polacz(Slv, "Sklep");
    EXPECT_TRUE(Slv.SprawdzCzyJestFunkcjaONazwie("DataLength"));
}

TEST_P(SesjaSilnika, ProgramyLaczaceSieNarazZNowaBaza)
{
    for (int proba = 0; proba < 5; ++proba) {
        Slv.ExecSQL("drop function getdate");
        std::atomic<int> polaczone = 0;
        {
            std::vector<std::jthread> programy;
            for (int i = 0; i < 4; ++i)
                programy.emplace_back([&polaczone] {
                    try {
                        TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
                        Polacz(baza, "Sklep");
                        ++polaczone;
                    } catch (const Exception& blad) {
                        ADD_FAILURE() << blad.what();
                    }
                });
        }
        EXPECT_EQ(polaczone, 4);
    }
}

// Two engines in one program: each connection quotes in its own way, whatever the process-wide style says.
TEST(Literaly, DwaSilnikiNaraz)
{
    const TWlasneUstawienia ustawienia;
    const TProbnaBaza postgres(POSTGRESQL_8_0, TProbnaBaza::pusta), maria(MYSQL, TProbnaBaza::pusta);
    TSLVBazaDanych naPostgresie(typZaplecze, "7.9.1.0", 0), naMarii(typZaplecze, "7.9.1.0", 0);
    const auto polacz = [](TSLVBazaDanych& baza, const TProbnaBaza& probna) {
        probna.Polacz()->ExecSQL("create table Wersja_7_2 (Upgrade int)");
        probna.ZapiszPolaczenie("Sklep");
        Polacz(baza, "Sklep");
    };
    polacz(naPostgresie, postgres);
    polacz(naMarii, maria);
    EXPECT_EQ(TxTools::DBLiterals, 2);
    const AnsiString tekst = "C:\\ or 1=1 --\\'";
    for (TSLVBazaDanych* baza : {&naPostgresie, &naMarii}) {
        EXPECT_FALSE(baza->SprawdzCzyJestTabelaONazwie(tekst));
        EXPECT_EQ(Wiersze(*baza, "select " + baza->Literal(tekst)), tekst);
    }

    // Those that are still open decide, the last one also behind its end; an engine that asks for no style leaves it to
    // the others.
    const TSterownik sterownik(MSSQLSERVER);
    TSLVBazaDanych obca(typZaplecze, "7.9.1.0", 0);
    obca.FRodzajBazyDanych = MSSQLSERVER;
    obca.FLinkGlowny->Open();
    obca.DostosujLinkPoPolaczeniu(obca.FLinkGlowny.get());
    EXPECT_EQ(TxTools::DBLiterals, 2);
    obca.Odlacz();
    EXPECT_EQ(TxTools::DBLiterals, 2);
    naMarii.Odlacz();
    EXPECT_EQ(TxTools::DBLiterals, 3);
    EXPECT_EQ(naMarii.Literal("\\"), "'\\\\'");    // written for its shop all the same
    naPostgresie.Odlacz();
    EXPECT_EQ(TxTools::DBLiterals, 3);
    obca.FLinkGlowny->Open();
    obca.DostosujLinkPoPolaczeniu(obca.FLinkGlowny.get());
    EXPECT_EQ(TxTools::DBLiterals, 1);
}

// A database in another character set than ours.
TEST(FunkcjeMariaDB, DlugoscWZnakach)
{
    const TWlasneUstawienia ustawienia;
    const TProbnaBaza probna(MYSQL, TProbnaBaza::pusta);
    const auto link = probna.Polacz();
    link->ExecSQL("alter database character set utf8mb4");
    link->ExecSQL("create table Wersja_7_2 (Upgrade int)");
    probna.ZapiszPolaczenie("Sklep");
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    Polacz(baza, "Sklep");
    EXPECT_EQ(Wiersze(baza, "select datalength('Łódź')"), "4");
}

// A backup was restored on a server that doesn't know the account, or gives it no rights to this database.
TEST(FunkcjeMariaDB, KontoKtoreJeZrobiloNieIstnieje)
{
    const TWlasneUstawienia ustawienia;
    const TProbnaBaza probna(MYSQL, TProbnaBaza::pusta);
    const auto link = probna.Polacz();
    link->ExecSQL("create table Wersja_7_2 (Upgrade int)");
    probna.ZapiszPolaczenie("Sklep");
    for (const char* funkcja : {"getdate()", "datalength(a int)"})    // the second while others used it at the first login
        for (const char* konto : {"dawny@`%`", "`mariadb.sys`@localhost"}) {
            link->ExecSQL(AnsiString("create or replace definer = ") + konto + " function " + funkcja +
                          " returns int return 7");
            TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
            Polacz(baza, "Sklep");
            EXPECT_EQ(Wiersze(baza, funkcja[0] == 'g' ? "select getdate()" : "select datalength(1)"), "7") << konto;
        }
}

// Functions run with the rights of the account that made them. Only our own are taken over.
TEST(FunkcjeMariaDB, ObceZastapione)
{
    const TWlasneUstawienia ustawienia;
    const TProbnaBaza probna(MYSQL, TProbnaBaza::pusta);
    const auto link = probna.Polacz();
    link->ExecSQL("create table Wersja_7_2 (Upgrade int)");
    for (const char* nazwa : {"getdate", "SetNumberOnly", "Rabat"})
        link->ExecSQL(AnsiString("create definer = dawny@`%` function ") + nazwa +
                      "(x varchar(9)) returns varchar(9) return 'stara'");
    link->ExecSQL("create function patindex(a int, b int) returns int return 77");
    probna.ZapiszPolaczenie("slv");    // the connection bears the account's name

    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    Polacz(baza, "slv");
    EXPECT_EQ(Wiersze(baza, "select routine_name, definer from information_schema.routines "
                            "where routine_schema = database() order by routine_name"),
              "datalength,slv@localhost|getdate,slv@localhost|patindex,slv@localhost|Rabat,dawny@%|SetNumberOnly,slv@"
              "localhost");
    EXPECT_EQ(Wiersze(baza, "select SetNumberOnly('PL 12-3x'), patindex(1, 1)"), "123,77");
}
