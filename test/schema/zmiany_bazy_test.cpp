// Widening of columns and file groups.
#include "USlvSt73.h"
#include "rtl/Exceptions.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

class Szerokosc : public TPrzezBaze {};
NA_SERWERACH(Szerokosc);

}    // namespace

TEST_P(Szerokosc, TylkoPoszerza)
{
    TMOdbcLink* const link = Slv.FLinkGlowny.get();
    const auto zmien = [&](const char* kolumna, int rozmiar) {
        TStruktura::ZmienRozmiarKolumnyVarchar(link, GetParam(), kolumna, "Proba", rozmiar, false);
        return TStruktura::SprawdzRozmiarKolumnyVarchar(link, GetParam(), kolumna, "proba");
    };
    Slv.ExecSQL("create table Proba (Skrot varchar(40) default 'O''Neil, ąę', Opis text, Ile int)");
    Slv.ExecSQL("insert into Proba (Skrot) values ('Chleb żytni na zakwasie')");
    EXPECT_EQ(zmien("Skrot", 120), 120);
    EXPECT_EQ(zmien("Skrot", 10), 120);
    EXPECT_GE(zmien("Opis", 255), 65535);
    Slv.ExecSQL("insert into Proba (Ile) values (1)");
    EXPECT_EQ(Wynik("select Skrot from Proba order by Ile desc"),
              GetParam() == MYSQL ? "O'Neil, ąę|Chleb żytni na zakwasie" : "Chleb żytni na zakwasie|O'Neil, ąę");
    EXPECT_THROW(zmien("Brak", 10), EMException);
    if (GetParam() == POSTGRESQL_8_0) {    // an upgraded shop may lie beside one that was restored
        Slv.ExecSQL("create schema Dawny create table Proba (Nazwa varchar(255))");
        EXPECT_EQ(TStruktura::SprawdzRozmiarKolumnyVarchar(link, GetParam(), "Nazwa", "Proba"), 0);
        EXPECT_FALSE(Slv.SprawdzCzyTypPolaKolumnyWTabeliSieZgadza("Nazwa", "Proba", "character varying"));
        Slv.ExecSQL("drop schema Dawny cascade");
    }
    Slv.ExecSQL("drop table Proba");
}

namespace {

class GrupyPlikow : public testing::Test {
protected:
    GrupyPlikow()
    {
        Baza.FRodzajBazyDanych = MSSQLSERVER;
        Baza.FLinkGlowny->Open();
        Sterownik.Odpowiedz("sys.filegroups AS fg", {"name", "physical_name"}, {{"Sklep", "D:\\Da.ta\\O'Neil.mdf"}});
        Sterownik.Odpowiedz("DB_NAME()", {""}, {{"Sklep [1]"}});
    }
    AnsiString Plik(const char* numer)
    {
        return AnsiString("ALTER DATABASE [Sklep [1]]]\r\nADD FILE\r\n(\r\n  NAME = [Sklep_zasoby],\r\n"
                          "  FILENAME = 'D:\\Da.ta\\O''Neil_zasoby") +
               numer +
               ".ndf',\r\n  SIZE = 8MB,\r\n  MAXSIZE = UNLIMITED,\r\n  FILEGROWTH = 64MB\r\n)\r\n"
               "TO FILEGROUP [ZASOBY]\r\n";
    }

    const TWlasneUstawienia Ustawienia;
    TSterownik Sterownik{MSSQLSERVER};
    TSLVBazaDanych Baza{typZaplecze, "7.9.1.0", 0};
};

}    // namespace

TEST_F(GrupyPlikow, NowaObokPierwszegoPliku)
{
    TStruktura::UtworzGrupePlikow(&Baza, "ZASOBY");
    EXPECT_EQ(Sterownik.Ile("ALTER DATABASE [Sklep [1]]]\r\nADD FILEGROUP [ZASOBY]"), 1);
    EXPECT_EQ(Sterownik.Teksty().back(), Plik(""));
}

TEST_F(GrupyPlikow, ZajetaNazwaPliku)
{
    Sterownik.Odpowiedz("sys.filegroups where", {"name"}, {{"ZASOBY"}});
    for (const char* zajety : {"zasoby.ndf", "zasoby1.ndf", "zasoby2.ndf", "zasoby3.ndf"})
        Sterownik.Odmawiaj(zajety, 5009, "[HY000] One or more files could not be initialized");
    TStruktura::UtworzGrupePlikow(&Baza, "ZASOBY");
    EXPECT_EQ(Sterownik.Ile("ADD FILEGROUP"), 0);
    EXPECT_EQ(Sterownik.Teksty().back(), Plik("4"));

    Sterownik.Odmawiaj("zasoby4.ndf", 5009, "[HY000]");
    EXPECT_THROW(TStruktura::UtworzGrupePlikow(&Baza, "ZASOBY"), EMException);
    Sterownik.Zapomnij();
    Sterownik.Odmawiaj("ADD FILE\r", 1105, "[HY000] disk full");
    EXPECT_THROW(TStruktura::UtworzGrupePlikow(&Baza, "ZASOBY"), EMException);
    EXPECT_LE(Sterownik.Ile("ADD FILE\r"), 5);
}

TEST_F(GrupyPlikow, NicDoZrobienia)
{
    Sterownik.Odpowiedz("sys.filegroups where", {"name"}, {{"ZASOBY"}});
    Sterownik.Odpowiedz("sys.database_files WHERE", {"name"}, {{"Sklep_zasoby"}});
    TStruktura::UtworzGrupePlikow(&Baza, "ZASOBY");
    EXPECT_EQ(Sterownik.Ile("ALTER"), 0);
    Sterownik.Zapomnij();
    Baza.FRodzajBazyDanych = POSTGRESQL_8_0;
    TStruktura::UtworzGrupePlikow(&Baza, "ZASOBY");
    EXPECT_TRUE(Sterownik.Teksty().empty());
    EXPECT_FALSE(TStruktura::CzyBladTworzeniaPliku(nullptr));
}
