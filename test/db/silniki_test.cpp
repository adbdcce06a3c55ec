// The engines out of reach: what we send them, one statement a line, runs of blanks and line ends as one blank.
#include <functional>

#include "rtl/Exceptions.h"
#include "tollib/TMConfig.h"
#include "transakcja.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

void Podlacz(TSLVBazaDanych& baza, const char* rodzaj)
{
    TMConfig parametry;
    parametry.Param("RodzajBazyDanych").SetValue(rodzaj);
    parametry.Param("OdbcDsn").SetValue("sklep");
    parametry.Param("UserId").SetValue("kasa");
    baza.DostosujDoParametrowPolaczenia(&parametry, "Sklep Nowy");
    baza.WewnPolacz();
}

std::string Skrocony(const AnsiString& sql)
{
    std::string wynik;
    for (const char znak : Trim(sql).Utf8())
        if (znak > ' ' || znak < 0 || wynik.back() != ' ')
            wynik += znak > ' ' || znak < 0 ? znak : ' ';
    return wynik;
}

std::string Wyslane(TSterownik& sterownik, const std::function<void()>& praca)
{
    sterownik.Zapomnij();
    praca();
    std::string wynik;
    for (const AnsiString& sql : sterownik.Teksty())
        wynik += Skrocony(sql) + "\n";
    return wynik;
}

constexpr char wersja[] = "select 1 as Jest from sysobjects where type='U' and name = 'Wersja_7_2'\n";

// What the three engines without an own form of temporary tables share.
constexpr char tymczasoweZWyjatkiem[] =
    "Begin CREATE TABLE dbo.#Ids (Id numeric(9) unique); Exception when others then DROP TABLE dbo.#Ids; "
    "CREATE TABLE dbo.#Ids (Id numeric(9) unique); end;\n"
    "insert into #Ids (Id) values (:Id) <- 3 <- 5\n"
    "Begin DROP TABLE #Ids; Exception when others then end;\n"
    "Begin CREATE TABLE dbo.#Ceny (TowId int, constraint pkCeny primary key (TowId)); Exception when others then "
    "DROP TABLE dbo.#Ceny; CREATE TABLE dbo.#Ceny (TowId int, constraint pkCeny primary key (TowId)); end;\n";
constexpr char katalogSybase[] =
    "SELECT coltype AS TypDanych FROM sys.syscolumns WHERE tname = 'Towar' AND cname = 'Nazwa'\n"
    "IF object_id('SetNumberOnly') IS NOT NULL SELECT 1 AS isfunction ELSE SELECT 0 AS isfunction\n"
    "select max(PMId) as MaxPMId from PrtMag where TowId = 7\n"
    "select @@identity as OstatniId\n";
constexpr char tabeleAnywhere[] =
    "select top 1 user_id from SYS.SYSUSERPERM where user_name = 'DBA'\n"
    "select top 1 user_id from SYS.SYSUSERPERM where user_name = 'dbo'\n"
    "SELECT top 1 table_id FROM systable WHERE table_type = 'BASE' and primary_root <> 0 and creator = 1 order by "
    "table_id\n"
    "SELECT table_name AS Tabela FROM systable WHERE table_type = 'BASE' and primary_root <> 0 and "
    "( creator = 1 or (creator = 3 and table_id > 0)) order by table_id\n";
constexpr char transakcjaAnywhere[] =
    "set temporary option isolation_level = 3\n<begin>\n<commit>\nset temporary option isolation_level =\n";
constexpr char transakcjaSerwera[] = "set transaction isolation level serializable\n<begin>\n<commit>\n"
                                     "set transaction isolation level read committed\n";

const struct TNieosiagalny {
    TSLVRodzajBazyDanych rodzaj;
    const char *kod, *sesja, *transakcja, *katalog, *tabele, *tymczasowe, *dodajDni;
} silniki[] = {
    {SYBASESQLANY, "SYBASESQLANY",
     "set temporary option date_order = 'ymd'\n"
     "set temporary option string_rtruncation = 'off'\n",
     transakcjaAnywhere, katalogSybase, tabeleAnywhere, tymczasoweZWyjatkiem, "dateadd(day, -7, cast(D.Data as date))"},
    {MSSQLSERVER, "MSSQLSERVER",
     "set ANSI_NULLS ON\n"
     "set ANSI_PADDING ON\n"
     "set QUOTED_IDENTIFIER ON\n"
     "set ANSI_WARNINGS OFF\n"
     "set CURSOR_CLOSE_ON_COMMIT OFF\n"
     "set DATEFORMAT ymd\n",
     transakcjaSerwera,
     "SELECT DATA_TYPE AS TypDanych FROM INFORMATION_SCHEMA.COLUMNS WHERE TABLE_NAME= 'Towar' AND COLUMN_NAME='Nazwa'\n"
     "IF EXISTS(SELECT 1 FROM dbo.sysobjects WHERE id = OBJECT_ID(N'[dbo].[SetNumberOnly]') AND [type] = N'FN') "
     "SELECT 1 AS isfunction ELSE SELECT 0 AS isfunction\n"
     "select max(PMId) as MaxPMId from PrtMag where TowId = 7\n"
     "select @@identity as OstatniId\n",
     "set DATEFORMAT ymd -- Lista tabel SELECT TABLE_NAME AS Tabela FROM INFORMATION_SCHEMA.TABLES "
     "WHERE TABLE_TYPE IN('TABLE', 'BASE TABLE')\n",
     "IF OBJECT_ID('tempdb..#Ids') IS NOT NULL DROP TABLE #Ids CREATE TABLE #Ids (Id numeric(9) unique)\n"
     "insert into #Ids (Id) values (:Id) <- 3 <- 5\n"
     "IF OBJECT_ID('tempdb..#Ids') IS NOT NULL DROP TABLE #Ids\n"
     "IF OBJECT_ID('tempdb..#Ceny') IS NOT NULL DROP TABLE #Ceny CREATE TABLE #Ceny (TowId int, constraint pkCeny "
     "primary key (TowId))\n",
     "dateadd(day, -7, cast(D.Data as date))"},
    {SYBASEASEANY, "SYBASEASEANY",
     "SET TEMPORARY OPTION MAX_STATEMENT_COUNT = 0\n"
     "SET TEMPORARY OPTION MAX_CURSOR_COUNT = 0\n"
     "SET TEMPORARY OPTION CLOSE_ON_ENDTRANS = OFF\n"
     "set temporary option date_order = 'ymd'\n"
     "set temporary option string_rtruncation = 'off'\n",
     transakcjaAnywhere, katalogSybase, tabeleAnywhere, tymczasoweZWyjatkiem, "dateadd(day, -7, cast(D.Data as date))"},
    {SYBASE_ASE, "SYBASE_ASE",
     "set ansinull ON\n"
     "set quoted_identifier ON\n"
     "set dateformat ymd\n"
     "set arithabort numeric_truncation off\n"
     "set transaction isolation level 1\n"
     "set temporary option string_rtruncation = 'off'\n",
     transakcjaSerwera, katalogSybase, "", tymczasoweZWyjatkiem, "dateadd(day, -7, cast(D.Data as date))"},
};

}    // namespace

TEST(Silniki, PoleceniaNieosiagalnych)
{
    const TWlasneUstawienia ustawienia;
    for (const TNieosiagalny& s : silniki) {
        SCOPED_TRACE(s.kod);
        TSterownik sterownik(s.rodzaj);
        sterownik.Odpowiedz("Wersja_7_2", {"Jest"}, {{1}});
        TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
        EXPECT_EQ(Wyslane(sterownik, [&] { Podlacz(baza, s.kod); }), std::string(s.sesja) + wersja);
        EXPECT_EQ(Wyslane(sterownik, [&] { TTransakcja(baza).Koniec(); }), s.transakcja);

        bool gotowe = false;
        EXPECT_EQ(Wyslane(sterownik,
                          [&] {
                              EXPECT_FALSE(baza.SprawdzCzyTypPolaKolumnyWTabeliSieZgadza("Nazwa", "Towar", "varchar"));
                              EXPECT_FALSE(baza.SprawdzCzyJestFunkcjaONazwie("SetNumberOnly"));
                              EXPECT_EQ(baza.GenerujPMIdWTransakcji(gotowe, 7), 1);
                              EXPECT_EQ(baza.PobierzAutoId(), -1);
                          }),
                  s.katalog);
        TStringList tabele;
        EXPECT_EQ(Wyslane(sterownik, [&] { baza.PobierzListeTabel(&tabele); }), s.tabele);

        TMacSetOfIntegers idsy;
        idsy.Add(5);
        idsy.Add(3);
        baza.FLinkGlowny->SetBulkParArrayLen(20);
        EXPECT_EQ(Wyslane(sterownik,
                          [&] {
                              baza.PrzygotujTabeleTempIdsy("Ids");
                              baza.ZaladujTempIdsy("Ids", idsy);
                              baza.UsunTabeleTempIdsy("Ids");
                              baza.TempTabCreate("Ceny", "TowId int", "TowId", nullptr);
                          }),
                  s.tymczasowe);
        EXPECT_EQ(baza.UtworzSelectSQLZTabeliTemp("Ids"), "select Id from  #Ids");
        EXPECT_EQ(baza.DateAdd("D.Data", "-7", true), s.dodajDni);
        EXPECT_EQ(baza.DateAdd("D.Data", "x ", false), "dateadd(day, x , D.Data)");
    }
}

// Its transactions begin with the first statement that reads a table. What needs an open one fails in front of that.
TEST(Silniki, SQLServerNajpierwCzytaTabele)
{
    const TWlasneUstawienia ustawienia;
    TSterownik sterownik(MSSQLSERVER);
    sterownik.Odpowiedz("Wersja_7_2", {"Jest"}, {{1}});
    sterownik.Odpowiedz("sp_getapplock", {"Zajety"}, {{1}});
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    Podlacz(baza, "MSSQLSERVER");
    TMConfig zbior;
    zbior.Param("Limit").SetValue("5");
    const struct {
        const char* wTransakcji;
        std::function<void()> praca;
    } przypadki[] = {
        {"sp_getapplock", [&] { baza.ZapiszKonfiguracje(&zbior, "Kasa"); }},
        {"save transaction",
         [&] {
             const TTransakcja transakcja(baza);
             baza.ExecSQL(TSavepoint(baza.FLinkGlowny->GetEngineName(), "PrzedPaczka").Set);
         }},
    };
    for (const auto& p : przypadki) {
        const std::string wyslane = Wyslane(sterownik, p.praca);
        const size_t poczatek = wyslane.find("<begin>"), praca = wyslane.find(p.wTransakcji, poczatek);
        EXPECT_NE(praca, std::string::npos) << wyslane;
        EXPECT_LT(wyslane.find(" from ", poczatek), praca) << wyslane;
    }
}

TEST(Silniki, StareIOkrojoneSerwery)
{
    const TWlasneUstawienia ustawienia;
    const struct {
        const char *wersja, *runtime;
        bool stary, okrojony;
    } serwery[] = {{"5.5.05.2787", "yes", true, true}, {"50.1", "No", false, false}, {"5", "", false, false}};
    for (const auto& s : serwery) {
        SCOPED_TRACE(s.wersja);
        TSterownik sterownik(SYBASESQLANY);
        sterownik.Odpowiedz("Wersja_7_0", {"Jest"}, {{1}});
        sterownik.Odpowiedz("ProductVersion", {"Wersja"}, {{s.wersja}});
        sterownik.Odpowiedz("IsRuntimeServer", {"IsRuntime"}, {{s.runtime}});
        TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
        Podlacz(baza, "SYBASESQLANY");
        EXPECT_EQ(baza.FWersjaBazy, "7.0");
        EXPECT_EQ(baza.CzySybase5(false), s.stary);
        EXPECT_EQ(baza.CzySybaseRuntime(false), s.okrojony);
        if (s.stary) {
            EXPECT_THROW(baza.CzySybase5(true), EMException);
        }
        sterownik.Odmawiaj("property", -1, "[HY000] brak");
        EXPECT_FALSE(baza.CzySybase5(true) || baza.CzySybaseRuntime(true));
    }
}

// Newer servers no longer know one word of the mode, and say so with the number 1231.
TEST(Silniki, NowszyMySQLDostajeInnyTryb)
{
    const TWlasneUstawienia ustawienia;
    for (const int numer : {1231, 2013}) {
        TSterownik sterownik(MYSQL);
        sterownik.Odpowiedz("lower_case", {"Param"}, {{"1"}});
        sterownik.Odpowiedz("isfunction", {"isfunction"}, {{1}});
        sterownik.Odpowiedz("Wersja_7_2", {"table_name"}, {{"Wersja_7_2"}});
        sterownik.Odmawiaj("NO_AUTO_CREATE_USER", numer, "[42000] odmowa");
        TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
        if (numer == 1231)
            Podlacz(baza, "MYSQL");
        else
            EXPECT_THROW(Podlacz(baza, "MYSQL"), EMException);
        EXPECT_EQ(sterownik.Ile("sql_mode = 'NO_ENGINE_SUBSTITUTION'"), numer == 1231);
    }
}

TEST(Silniki, MariaDBRozrozniajacaNazwyTabel)
{
    const TWlasneUstawienia ustawienia;
    TSterownik sterownik(MYSQL);
    sterownik.Odpowiedz("lower_case", {"Param"}, {{"2"}});
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    EXPECT_EQ(KodBledu([&] { Podlacz(baza, "MYSQL"); }), 1062);
    EXPECT_EQ(sterownik.Ile("FUNCTION"), 0);
}
