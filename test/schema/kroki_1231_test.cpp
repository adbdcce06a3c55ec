// Steps from 1231 on that do more than add what is missing.
#include "USLVDBEr.h"
#include "kroki.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

struct TWlasnySklep {
    const TProbnaBaza Sklep{TNaSerwerach::GetParam()};
    TSterownik Sterownik;
};

class OsobneKroki : protected TWlasnySklep, public TPrzezBaze {
protected:
    OsobneKroki() : TPrzezBaze(Sklep) {}

    void Wykonaj(std::initializer_list<const char*> polecenia)
    {
        for (const char* sql : polecenia)
            Slv.ExecSQL(sql);
    }
    void Krok(int modId) { WykonajKrok(Slv, *ZnajdzKrok(modId)); }
    // The connection breaks at the n-th statement, and the program starts again. False when there were fewer.
    bool PrzerwanyKrok(int modId, int n)
    {
        Sterownik.OdmowPrzy(n, true);
        try {
            Krok(modId);
            Sterownik.OdmowPrzy(0);
            return false;
        } catch (const Exception&) {
            Slv.Odlacz();
            Polacz(Slv, "Sklep");
            return true;
        }
    }
};
NA_SERWERACH(OsobneKroki);

}    // namespace

TEST_P(OsobneKroki, FormyPlatnosciDostajaKolejnoscTakzePoPrzerwaniu)
{
    Krok(1247);
    Wykonaj(
        {"insert into FormaPlatnVnt7 (Nazwa, Typ, Reszta, Aktywny, Zmiana) values ('Karta', 1, 0, 1, getdate())",
         "insert into FormaPlatnVnt7 (Nazwa, Typ, Reszta, Aktywny, Zmiana) values ('Bon', 2, 0, 1, getdate())",
         "insert into SklepFormaPlatnVnt7 (SklepId, SklepFormaId, Nazwa, Typ, Reszta, Aktywny, Zmiana) "
         "select SklepId, 7, 'Karta', 1, 0, 1, getdate() from Sklep where SklepId = (select min(SklepId) from Sklep)"});
    int n = 0;
    while (PrzerwanyKrok(1265, ++n)) {
        Krok(1265);
        EXPECT_EQ(Wynik("select FormaId, Kolejnosc from FormaPlatnVnt7 order by FormaId"), "1,1|2,2") << n;
        EXPECT_EQ(Wynik("select Kolejnosc from SklepFormaPlatnVnt7"), "7") << n;
        Wykonaj({"alter table FormaPlatnVnt7 drop column Kolejnosc",
                 "alter table SklepFormaPlatnVnt7 drop column Kolejnosc"});
    }
    EXPECT_GT(n, 6);
}

TEST_P(OsobneKroki, DlugieTekstyWUtf8)
{
    if (GetParam() == MYSQL)
        Slv.ExecSQL("alter database " + Sklep.Nazwa + " character set utf8mb3");
    Krok(1296);
    Wykonaj(
        {"insert into DlugiZasob (Zastosowanie, Opcje, Nazwa, Sciezka, Aktywny, Zmiana, TypDanych, Wersja) "
         "values ('', '', 'Regulamin', '', 1, getdate(), 'txt', '1')",
         "insert into DlugiZasobTxt (ZasobId, Porcja, Dane) select ZasobId, 1, repeat('ż', 50000) from DlugiZasob"});
    EXPECT_EQ(Wynik("select char_length(Dane) from DlugiZasobTxt"), "50000");
}

TEST_P(OsobneKroki, DawneTabeleUstawienUstepujaNowym)
{
    Wykonaj({"create table Rola (RolaId int)", "create table KonfigReg (RegId int primary key, Klucz varchar(60))",
             "create table KonfigRegParam (RegId int references KonfigReg (RegId), Nazwa varchar(255), Kolejnosc int, "
             "Typ int, Dane varchar(255))",
             "insert into KonfigReg values (1, 'Okna')", "insert into KonfigRegParam values (1, 'Lewa', 0, 3, '10')"});
    Krok(1328);
    EXPECT_EQ(Wynik("select count(*) from KonfigReg") + Wynik("select count(*) from KonfigRegParam"), "00");

    Wykonaj({"insert into KonfigReg (Prefix, Lokalizacja, Sciezka, Zmiana) values (1, 0, 'Okna', getdate())",
             "insert into KonfigRegParam select RegId, 'Lewa', 0, 3, '10' from KonfigReg"});
    Krok(1328);
    EXPECT_EQ(Wynik("select Sciezka, Nazwa, Dane from KonfigReg, KonfigRegParam"), "Okna,Lewa,10");
}

TEST_P(OsobneKroki, HistoriaImportuKazdaTabelaOsobno)
{
    Krok(1339);
    Wykonaj({"drop table HistImpWart", "drop table SklepHistImpWart"});
    Krok(1339);
    EXPECT_EQ(Wynik("select count(*) from HistImpWart") + Wynik("select count(*) from SklepHistImpWart"), "00");
}

namespace {

// No server stands behind: every table and column looks missing, whatever was made.
class KrokiBezSerwera : public testing::Test {
protected:
    KrokiBezSerwera()
    {
        Baza.FRodzajBazyDanych = MSSQLSERVER;
        Baza.FLinkGlowny->Open();
    }

    const TWlasneUstawienia Ustawienia;
    TSterownik Sterownik{MSSQLSERVER};
    TSLVBazaDanych Baza{typZaplecze, "7.9.1.0", 0};
};

}    // namespace

TEST_F(KrokiBezSerwera, DlugieZasobyWeWlasnejGrupiePlikow)
{
    Sterownik.Odpowiedz("sys.filegroups AS fg", {"name", "physical_name"}, {{"Sklep", "D:\\Sklep.mdf"}});
    Sterownik.Odpowiedz("DB_NAME()", {""}, {{"Sklep"}});
    for (const int modId : {1296, 1307})
        WykonajKrok(Baza, *ZnajdzKrok(modId));

    int utworzone = 0, pozaGrupa = 0, przedGrupa = 0;
    for (const AnsiString& tekst : Sterownik.Teksty()) {
        const std::string sql = tekst.Utf8();
        if (sql.find("ADD FILEGROUP") != std::string::npos)
            przedGrupa = utworzone;
        if (sql.find("create ") != std::string::npos) {
            ++utworzone;
            pozaGrupa += !sql.ends_with("\r\nON ZASOBY");
        }
    }
    EXPECT_EQ(utworzone, 8);
    EXPECT_EQ(pozaGrupa, 0);
    EXPECT_EQ(przedGrupa, 0);
    EXPECT_EQ(Sterownik.Ile("ADD FILEGROUP"), 1);
}

TEST_F(KrokiBezSerwera, BrakKolumnRejestruUpgradeJestBledem)
{
    EXPECT_EQ(KodBledu([this] { WykonajKrok(Baza, *ZnajdzKrok(1342)); }), bladWeryfikacjiStruktury);
}
