#include "wsparcie/serwery.h"
#include "wsparcie/sterownik.h"
#include "wsparcie/ustawienia.h"

#include <algorithm>
#include <clocale>
#include <cstdlib>
#include <thread>

#include "rtl/Exceptions.h"
#include "tollib/SqlScanner.h"
#include "tollib/TKMQuery.h"
#include "tollib/TMUpdate.h"

namespace {

class Lacza : public TNaSerwerach {
protected:
    static AnsiString Dla(const char* postgres, const char* maria) { return GetParam() == MYSQL ? maria : postgres; }

    static void UstawKonto(TMOdbcLink& link, const AnsiString& konto, const AnsiString& haslo)
    {
        link.SetDataSourceName(Baza().Nazwa);
        link.OnBeforeConnect = [=](auto*, AnsiString& user, AnsiString& password) {
            user = konto;
            password = haslo;
        };
    }

    // The values of all rows: fields apart by commas, rows by bars.
    AnsiString Wynik(const AnsiString& sql)
    {
        TKMQuery zapytanie;
        zapytanie.SetLink(&Link());
        zapytanie.SetSQL(sql);
        zapytanie.Open();
        return Wiersze(zapytanie);
    }
    static AnsiString Wiersze(TKMQuery& zapytanie)
    {
        AnsiString tekst;
        for (zapytanie.First(); !zapytanie.GetEnd(); zapytanie.Next()) {
            for (int i = 0; i < zapytanie.GetFields().GetCount(); i++)
                tekst += AnsiString(i ? "," : "") +
                         (zapytanie.GetFields(i)->GetIsNull() ? "null" : zapytanie.GetFields(i)->GetAsString());
            tekst += "|";
        }
        return tekst;
    }
    AnsiString Blad(const std::function<void()>& praca)
    {
        try {
            praca();
        } catch (const EMException& blad) {
            return blad.MacDescription().IsEmpty() ? blad.GetMessage() : blad.MacDescription();
        }
        return "";
    }
    AnsiString BladSQL(const AnsiString& sql)
    {
        return Blad([&] { Link().ExecSQL(sql); });
    }
};
NA_SERWERACH(Lacza);

TEST_P(Lacza, KazdyZnakIdzieTamIZPowrotem)
{
    std::string strona;
    for (int znak = 1; znak < 256; znak++)
        strona += static_cast<char>(znak);
    Link().ExecSQL("create temporary table Teksty (Id int, Tekst varchar(300))");
    int id = 0;
    for (const AnsiString& tekst : {AnsiString::FromBytes(strona), AnsiString("C:\\Kasy\\"), AnsiString("O'Neil'"),
                                    AnsiString("\\'"), AnsiString(" żółw "), AnsiString("")}) {
        TMParams parametry;
        parametry.Add("Id")->SetAsInteger(++id);
        parametry.Add("Tekst")->SetAsString(tekst);
        Link().ExecSQL("insert into Teksty values (:Id, :Tekst)", &parametry);
        Link().ExecSQL(AnsiString("insert into Teksty values (") + ToText(id) + ", " + Link().Literal(tekst) + ")");
        EXPECT_EQ(tekst + "|" + tekst + "|", Wynik(AnsiString("select Tekst from Teksty where Id = ") + ToText(id)));
    }
    EXPECT_EQ("?a|", Wynik(Dla("select chr(1046) || 'a'", "select concat(_utf8mb3 x'D096', 'a')")));
}

// Never cut there and reported as stored.
TEST_P(Lacza, TekstZeZnakiemZero)
{
    const AnsiString tekst = AnsiString::FromBytes("ab\0cd", 5);
    Link().ExecSQL("create temporary table Teksty (Tekst varchar(9))");
    TMUpdate paczka;
    paczka.SetLink(&Link());
    paczka.SetSQL("insert into Teksty values (:Tekst)");
    paczka.BeginUpdate();
    for (const AnsiString& wartosc : {AnsiString("x"), tekst}) {
        paczka.ParamByName("Tekst")->SetAsString(wartosc);
        paczka.ExecSQL();
    }
    const bool przyjety = GetParam() == MYSQL;
    EXPECT_EQ(Blad([&] { paczka.Fetch(); }).IsEmpty(), przyjety);
    EXPECT_EQ(Wynik("select Tekst from Teksty"), przyjety ? "x|" + tekst + "|" : AnsiString());
    EXPECT_NE(BladSQL(AnsiString("delete from Teksty ") + AnsiString::FromBytes("\0", 1) + "where Tekst = 'y'"), "");
    EXPECT_EQ(Wynik("select count(*) from Teksty"), przyjety ? "2|" : "0|");
}

TEST_P(Lacza, KolumnyMajaSwojeTypy)
{
    Link().ExecSQL(
        AnsiString("create temporary table Typy (Calk numeric(9), Kwota numeric(16,4), Duza bigint, Ulamek ") +
        Dla("float8", "double") + ", Dzien date, Chwila " + Dla("timestamp", "datetime(3)") +
        ", Znaki char(5), Tekst varchar(20), Bajty " + Dla("bytea", "blob") + ")");
    Link().ExecSQL(AnsiString("insert into Typy values (7, 12.5, 12345678901, 0.1, '2024-02-29', '2024-02-29 "
                              "13:04:05.678', 'ab', 'ab ', ") +
                   Dla("'\\x410042'", "x'410042'") + ")");
    Link().ExecSQL("insert into Typy (Calk) values (null)");

    TKMQuery zapytanie;
    zapytanie.SetLink(&Link());
    zapytanie.SetSQL("select * from Typy order by Kwota is null");
    zapytanie.Open();
    const struct {
        const char* nazwa;
        TMFieldType typ;
        AnsiString tekst;
        int calkowita;
    } kolumny[] = {
        {"CALK", ftInteger, "7", 7},
        {"kwota", ftExtended, "12.5", 12},
        {"Duza", ftInteger, "12345678901", 2147483647},
        {"Ulamek", ftExtended, "0.1", 0},
        {"Dzien", ftDateTime, "2024-02-29 00:00:00", 45351},
        {"Chwila", ftDateTime, "2024-02-29 13:04:05", 45351},
        {"Znaki", ftText, "ab", 0},
        {"Tekst", ftText, "ab ", 0},
        {"Bajty", ftText, AnsiString::FromBytes("A\0B", 3), 0},
    };
    for (const auto& kolumna : kolumny) {
        const TMField& pole = *zapytanie.FieldByName(kolumna.nazwa);
        EXPECT_EQ(kolumna.typ, pole.GetType()) << kolumna.nazwa;
        EXPECT_EQ(kolumna.tekst, pole.GetAsString()) << kolumna.nazwa;
        EXPECT_EQ(kolumna.calkowita, pole.GetAsInteger()) << kolumna.nazwa;
    }
    zapytanie.Next();
    EXPECT_EQ("null,null,null,null,null,null,null,null,null|", Wynik("select * from Typy where Kwota is null"));
    EXPECT_EQ(0, zapytanie.FieldByName("Chwila")->GetAsDateTime());
    EXPECT_EQ("", zapytanie.FieldByName("Calk")->GetAsString());
    EXPECT_EQ("null", zapytanie.FieldByName("Tekst")->ToStringSQL());
    EXPECT_EQ(nullptr, zapytanie.FindField("Brak"));
    EXPECT_THROW(zapytanie.FieldByName("Brak"), Exception);
}

TEST_P(Lacza, PolskiPrzecinekNieObcinaGroszy)
{
    static const TTymczasowyFolder jezyki;
    static const int blad =
        std::system(("localedef -i pl_PL -f UTF-8 '" + jezyki.Natywna("pl_PL.UTF-8") + "'").c_str());
    ASSERT_EQ(0, blad);
    setenv("LOCPATH", jezyki.Natywna().c_str(), 1);
    ASSERT_TRUE(std::setlocale(LC_ALL, "pl_PL.UTF-8"));
    Link().ExecSQL("create temporary table Ceny (Cena numeric(16,4))");
    TMParams parametry;
    parametry.Add("Cena")->SetAsFloat(12.75);
    Link().ExecSQL("insert into Ceny values (:Cena)", &parametry);
    EXPECT_EQ("12.75,żółw|", Wynik("select Cena, 'żółw' from Ceny"));
    EXPECT_STREQ(",", std::localeconv()->decimal_point);    // the program keeps its own
    std::setlocale(LC_ALL, "C");
}

TEST_P(Lacza, DlugieTekstyPrzychodzaCale)
{
    // Short rows come in blocks; the long ones stand in the middle of the second block and after it.
    Link().ExecSQL(AnsiString("create temporary table Opisy (Id int primary key, Opis ") + Dla("text", "longtext") +
                   ", Nazwa varchar(40))");
    TMUpdate paczka;
    paczka.SetLink(&Link());
    paczka.SetSQL("insert into Opisy values (:Id, :Opis, :Nazwa)");
    paczka.BeginUpdate();
    const auto opis = [](int id) {
        return AnsiString::OfChar(static_cast<unsigned char>('a' + id % 20), id % 700 == 650 ? 100'000 + id : id % 9) +
               "ż";
    };
    constexpr int ile = 3000;
    for (int id = 0; id < ile; id++) {
        paczka.ParamByName("Id")->SetAsInteger(id);
        paczka.ParamByName("Opis")->SetAsString(opis(id));
        paczka.ParamByName("nazwa")->SetAsString(AnsiString("Towar ") + ToText(id));
        paczka.ExecSQL();
    }
    paczka.Fetch();
    paczka.EndUpdate();

    TKMQuery zapytanie;
    zapytanie.SetLink(&Link());
    zapytanie.SetSQL("select * from Opisy order by Id");
    zapytanie.Open();
    ASSERT_EQ(ile, zapytanie.GetCount());
    for (int id = 0; id < ile; id++, zapytanie.Next()) {
        ASSERT_EQ(id, zapytanie.FieldByName("Id")->GetAsInteger());
        ASSERT_TRUE(opis(id) == zapytanie.FieldByName("Opis")->GetAsString()) << id;
        ASSERT_EQ(AnsiString("Towar ") + ToText(id), zapytanie.FieldByName("Nazwa")->GetAsString());
    }

    // PostgreSQL's driver can't go back in the answer to anything but a plain select.
    EXPECT_EQ(AnsiString::OfChar('a', 600) + "|b|" + AnsiString::OfChar('c', 600) + "|",
              Wynik("with T as (select 1) "
                    "select repeat('a', 600) union all select 'b' union all select repeat('c', 600)"));
}

TEST(Parametry, NazwyWPoleceniu)
{
    const struct {
        const char *sql, *postgres, *maria;
    } polecenia[] = {
        {"select :Od::date, a::text, :1 from T where x=:Do_2)", "Od 1 Do_2 ", "Od 1 Do_2 "},
        {"':a' \":b\" `:c` -- :d\n:e /* :f */ :g '", "e g ", "e g "},
        {"'it''s :a' :ilość := :", "ilość ", "ilość "},
        {"$$it's :a$$ :b $x$ :c $$' $x$ :d, a$b :e", "b d e ", "d e "},
        {R"('it\'s :a' :b -- ')", "a ", "b "},
    };
    for (const auto& polecenie : polecenia) {
        const auto nazwy = [&](TSqlSyntax skladnia) {
            AnsiString wynik;
            for (const TMParamPlace& miejsce : FindParams(polecenie.sql, skladnia))
                wynik += miejsce.Name + " ";
            return wynik;
        };
        EXPECT_EQ(polecenie.postgres, nazwy(postgresSyntax));
        EXPECT_EQ(polecenie.maria, nazwy(mariaSyntax));
    }
}

TEST_P(Lacza, ParametrStoiPozaCudzyslowemIKomentarzem)
{
    Link().ExecSQL("create temporary table P (Id int, Tekst varchar(40))");
    TMParams parametry;
    parametry.Add("id")->SetAsInteger(5);
    parametry.Add("Nazwa")->SetAsString(":Id");
    Link().ExecSQL("/* :Id ? */ insert into P -- :Nazwa ?\n select :Id, ':Id ?' union all select :Id + 1, :NAZWA",
                   &parametry);
    EXPECT_EQ("5,:Id ?|6,:Id|", Wynik("select * from P order by Id"));
    parametry.ByName("Id")->SetNull(ftInteger);
    Link().ExecSQL("update P set Id = :Id where Tekst = :Nazwa", &parametry);
    EXPECT_EQ("null,:Id|", Wynik("select * from P where Id is null"));
    TKMQuery zapytanie;
    zapytanie.SetLink(&Link());
    zapytanie.SetSQL("select * from P where Id = :Id and Tekst <> :Tekst");
    for (const int id : {6, 5}) {
        zapytanie.GetParams().Add("Id")->SetAsInteger(id);
        zapytanie.GetParams().Add("Tekst")->SetAsString("");
        zapytanie.Open();
        EXPECT_EQ(id == 5 ? "5,:Id ?|" : "", Wiersze(zapytanie));
    }
    EXPECT_EQ("a?b :x 5% {d '1'} $$|", Wynik("select 'a?b :x 5% {d ''1''} $$' /* ? */ -- :Id ?"));
}

TEST_P(Lacza, TransakcjaPrzetrwaNieudanePolecenie)
{
    Link().ExecSQL("create temporary table T (Id int primary key)");
    Link().StartTransaction();
    EXPECT_THROW(Link().StartTransaction(), Exception);
    Link().ExecSQL(Dla("begin", "start transaction"));
    Link().ExecSQL("insert into T values (1)");
    EXPECT_NE("", BladSQL("insert into T values (1)"));
    Link().ExecSQL("insert into T values (2)");
    Link().Commit();
    EXPECT_THROW(Link().Commit(), Exception);
    Link().ExecSQL("insert into T values (3)");
    Link().Rollback();
    EXPECT_EQ("1|2|3|", Wynik("select Id from T order by Id"));    // the third at once

    Link().StartTransaction();
    Link().ExecSQL("delete from T");
    Link().Rollback();
    EXPECT_FALSE(Link().GetInTransaction());
    EXPECT_EQ("3|", Wynik("select count(*) from T"));
}

TEST_P(Lacza, ZrodloDanychZaczynaOdKilkuPolecen)
{
    if (GetParam() != MYSQL)
        GTEST_SKIP();
    for (const AnsiString dalsze : {"", "set @a = 1 -- noc"}) {
        TMOdbcLink link;
        UstawKonto(link, "slv", "slv");
        link.OnGetConnectString = [&](auto*, AnsiString& tekst, auto&&...) {
            tekst += ";INITSTMT={use " + Baza().Nazwa + "; " + dalsze + "}";
        };
        EXPECT_EQ(Blad([&] { link.Open(); }), "");
        EXPECT_EQ(Blad([&] { link.ExecSQL("select 1; select 2"); }).IsEmpty(), !dalsze.IsEmpty());
    }
}

// MariaDB's driver expects no rows of these.
TEST_P(Lacza, NieoczekiwaneWiersze)
{
    if (GetParam() != MYSQL)
        GTEST_SKIP();
    const struct {
        const char *sql, *wynik;
    } polecenia[] = {
        {"values (1), (2)", "1|2|"},
        {"(values (1)) union select 3;", "1|3|"},
        {" /*!50000 values (4) */", "4|"},
        {"# noc\n--\tnoc\nvalues (7)", "7|"},
        {"set statement max_statement_time = 9 for select 5", "5|"},
        {"if 1 then select 6; end if", "6|"},
        {"xa recover", ""},
        {"prepare P from 'select ''execute'''", ""},
        {"{ call Cena() }", "8|"},
        {"call Cena()", "8|"},
    };
    Link().ExecSQL("create procedure Cena() begin select 8; values (9); end");
    for (const auto& polecenie : polecenia) {
        EXPECT_EQ(Wynik(polecenie.sql), polecenie.wynik) << polecenie.sql;
        Link().ExecSQL(polecenie.sql);
    }
    for (const char* sql : {"{optimize table Towar}", "{values (1)}", "select 1; select 2"})
        EXPECT_NE(BladSQL(sql), "") << sql;
    BladSQL("set statement max_statement_time = 9 for execute P");    // only newer drivers take it
    Link().ExecSQL("create or replace table Dzielona (Id int, Opis longtext) partition by hash (Id) partitions 2");
    const AnsiString dlugie = "insert into Dzielona values (1, '" + AnsiString::OfChar('x', 40000) + "') returning Id";
    for (const AnsiString& sql : std::initializer_list<AnsiString>{
             "load index into cache Towar", "cache index Towar in default", "help 'select'",
             "alter table Dzielona check partition all", "insert into Dzielona values (2, '')returning(Id)", dlugie}) {
        Link().ExecSQL(sql);
        EXPECT_NE(Wynik(sql), "") << sql.Substring(0, 50).Utf8();
    }
    TMParams parametry;
    parametry.Add("Id")->SetAsInteger(1);
    Link().ExecSQL("if :Id then select '\\':'; end if", &parametry);
    EXPECT_EQ(Wynik("select 1"), "1|");
}

TEST_P(Lacza, PielegnacjaTabelOdpowiadaWierszami)
{
    Link().ExecSQL(Dla("analyze Towar", "analyze table Towar"));
    EXPECT_EQ(Wynik("select 1"), "1|");
    const AnsiString wynik = Wynik(Dla("vacuum Towar", "/* noc */ Optimize local tables Towar ; \r\n"));
    EXPECT_EQ(wynik.Find("status,OK|") >= 0, GetParam() == MYSQL) << wynik.Utf8();
    EXPECT_EQ(Wynik("delete from Towar where TowId < 0 returning TowId"), "");
    EXPECT_NE(BladSQL("selekt"), "");
}

TEST_P(Lacza, BladPrzyProcencie)
{
    for (const char* wzor : {"%napój%", "%ser%s%s%s%s%s%s%s%s%s%s%s%s", "100% naturalny"})
        EXPECT_GE(BladSQL("select 1 frm Towar where Nazwa like '" + AnsiString(wzor) + "'").Find("syntax"), 0) << wzor;
    EXPECT_EQ(Wynik("select '100% naturalny'"), "100% naturalny|");
}

// As when a timer refreshes a list during long work. It waits for one statement of the other thread, not for many.
TEST_P(Lacza, WatkiWysylajaPoKolei)
{
    const auto wynik = [&](const AnsiString& sql) {
        AnsiString wiersze;
        return Blad([&] { wiersze = Wynik(sql); }) + wiersze;
    };
    Link();    // connects
    int polecen = 0;
    AnsiString koniec;
    std::thread praca([&] {
        while ((koniec = wynik(Dla("select 1; select pg_sleep(0.02); select 3",
                                   "begin not atomic select 1; do sleep(0.02); select 3; end"))) == "1|")
            polecen++;
    });
    for (int i = 0; i < 10; i++) {
        Pause(5);
        EXPECT_EQ(wynik("select 2"), "2|");
    }
    Link().Close();
    praca.join();
    EXPECT_EQ(koniec, "Brak połączenia z bazą danych");
    EXPECT_LE(polecen, 30);
}

// The driver would never come back.
TEST_P(Lacza, DaneNieIdaPrzezLacze)
{
    for (const char* sql : {"copy Towar to stdout", "-- noc\nCOPY (select 1)TO\nSTDOUT with csv",
                            "copy Towar from stdin", "set datestyle to iso; /* noc /* i dzień */ */ copy Towar to stdin",
                            "select E'\\''; copy Towar to stdout -- '", "copy Towar to\fstdout"})
        EXPECT_NE(BladSQL(sql), "") << sql;
    EXPECT_EQ(Wynik("select '; copy Towar to stdout'"), "; copy Towar to stdout|");
}

TEST_P(Lacza, SerwerKonczyPolaczenie)
{
    const AnsiString numer = Replace(Wynik(Dla("select pg_backend_pid()", "select connection_id()")), "|", "");
    Link().StartTransaction();
    Baza().Polacz()->ExecSQL(Dla("select pg_terminate_backend(", "kill (") + numer + ")");
    EXPECT_NE("", BladSQL("select 1"));
    EXPECT_FALSE(Link().GetConnected());
    EXPECT_FALSE(Link().GetInTransaction());
    Link().Open();
    EXPECT_EQ("1|", Wynik("select 1"));
}

// The same while the server works on the statement.
TEST_P(Lacza, SerwerUrywaWTrakciePolecenia)
{
    const AnsiString numer = Replace(Wynik(Dla("select pg_backend_pid()", "select connection_id()")), "|", "");
    std::thread kat([&, drugi = Baza().Polacz()] {
        TKMQuery praca;
        praca.SetLink(drugi.get());
        praca.SetSQL(Dla("select 1 from pg_stat_activity where wait_event = 'PgSleep' and pid = ",
                         "select 1 from information_schema.processlist where state = 'User sleep' and id = ") +
                     numer);
        do
            praca.Open();
        while (praca.GetEnd());
        drugi->ExecSQL(Dla("select pg_terminate_backend(", "kill (") + numer + ")");
    });
    EXPECT_NE("", BladSQL(Dla("select pg_sleep(60)", "select sleep(60)")));
    kat.join();
    EXPECT_FALSE(Link().GetConnected());
}

TEST_P(Lacza, PaczkaZOdrzuconymWierszemNieZostawiaNic)
{
    Link().ExecSQL("create temporary table T (Id int primary key, Kwota numeric(16,4), Kiedy " +
                   Dla("timestamp", "datetime") + ")");
    Link().SetBulkParArrayLen(300);
    const auto wyslij = [&](int od, int ile, int powtorzony) {
        TMUpdate paczka;
        paczka.SetLink(&Link());
        paczka.SetSQL("insert into T values (:Id, :Kwota, :Kiedy)");
        paczka.BeginUpdate();
        for (int i = 0; i < ile; i++) {
            paczka.ParamByName("Id")->SetAsInteger(i == powtorzony ? od : od + i);
            paczka.ParamByName("Kwota")->SetAsFloat(i / 4.0);
            i % 2 ? paczka.ParamByName("Kiedy")->SetAsDateTime(45351 + i)
                  : paczka.ParamByName("Kiedy")->SetNull(ftText);
            paczka.ExecSQL();
        }
        paczka.Fetch();
    };
    for (const bool transakcja : {false, true}) {
        if (transakcja)
            Link().StartTransaction();
        const int od = transakcja ? 10'000 : 0;
        wyslij(od, 400, -1);
        EXPECT_NE("", Blad([&] { wyslij(od + 1000, 600, 590); }));
        if (transakcja)
            Link().Commit();
        EXPECT_EQ("700|", Wynik(AnsiString("select count(*) from T where Id >= ") + ToText(od)));
    }
    EXPECT_EQ("3,0.75,2024-03-03 00:00:00|", Wynik("select * from T where Id = 3"));
}

// MariaDB's drivers tell of the refused row only for plain inserts.
TEST_P(Lacza, PaczkaKazdegoRodzajuMowiOOdmowie)
{
    for (const char* sql : {"insert into T values (:Id)", "insert into T values (:Id /* % */)",
                            "insert into T values (:Id) returning Id", "insert into T select :Id",
                            "-- paczka\ninsert into T values (:Id)", "insert into T values (:Id) -- paczka"}) {
        Link().ExecSQL("create temporary table T (Id int primary key)");
        const auto wyslij = [&](std::initializer_list<int> idsy) {
            TMUpdate paczka;
            paczka.SetLink(&Link());
            paczka.SetSQL(sql);
            paczka.BeginUpdate();
            for (const int id : idsy) {
                paczka.ParamByName("Id")->SetAsInteger(id);
                paczka.ExecSQL();
            }
            paczka.Fetch();
        };
        wyslij({1, 2, 3});
        wyslij({4});
        EXPECT_NE("", Blad([&] { wyslij({5, 1, 6}); })) << sql;
        EXPECT_EQ("4,10|", Wynik("select count(*), sum(Id) from T")) << sql;
        Link().ExecSQL("drop table T");
    }
}

// Some of MariaDB's know no savepoint.
TEST_P(Lacza, PaczkaDoTabeliBezTransakcji)
{
    Link().ExecSQL(AnsiString("create table T (Id int)") + Dla("", " engine = Aria"));
    TMUpdate paczka;
    paczka.SetLink(&Link());
    paczka.SetSQL("insert into T values (:Id)");
    paczka.BeginUpdate();
    paczka.ParamByName("Id")->SetAsInteger(1);
    paczka.ExecSQL();
    EXPECT_EQ("", Blad([&] { paczka.Fetch(); }));
    EXPECT_EQ("1|", Wynik("select * from T"));
    Link().ExecSQL("drop table T");
}

// MariaDB's newer driver keeps statements that it knows.
TEST_P(Lacza, TabelaZmieniaSieMiedzyPytaniami)
{
    Link().ExecSQL("create temporary table T (Nazwa varchar(9))");
    Link().ExecSQL("insert into T values ('ryba')");
    EXPECT_EQ("ryba|", Wynik("select * from T where Nazwa like '%b%'"));
    Link().ExecSQL("alter table T add Ile int");
    EXPECT_EQ("ryba,null|", Wynik("select * from T where Nazwa like '%b%'"));
}

TEST_P(Lacza, KontoIHasloZDziwnymiZnakami)
{
    const AnsiString nazwa = Baza().Nazwa + "@sklep 5%+1=[ż]", konto = Dla("\"", "`") + nazwa + Dla("\"", "`");
    for (const char* haslo : {"a;b", "}x{=1;UID=slv", "{a}", "a b'c\"d\\e", "50%+1"}) {
        Link().ExecSQL(Dla("drop role if exists ", "drop user if exists ") + konto);
        Link().ExecSQL(Dla("create role ", "create user ") + konto + Dla(" login password ", " identified by ") +
                       Link().Literal(haslo));
        if (GetParam() == MYSQL)
            Link().ExecSQL("grant select on *.* to " + konto);
        TMOdbcLink link;
        UstawKonto(link, nazwa, haslo);
        EXPECT_NO_THROW(link.Open()) << haslo;
    }
    Link().ExecSQL(Dla("drop role ", "drop user ") + konto);
}

TEST_P(Lacza, NieudanePolaczenieMowiDlaczegoINieZdradzaHasla)
{
    const struct {
        AnsiString tekst, powod;
    } polaczenia[] = {
        {"", Dla("authentication failed", "Access denied")},
        {"DSN=nie ma;UID=slv;PWD=tajne", "Data source name not found"},
        {"Driver={nie ma};PWD=tajne", "Can't open lib"},
        {"bzdura;PWD={tajne", "Data source name not found"},
    };
    for (const auto& polaczenie : polaczenia) {
        TMOdbcLink link;
        UstawKonto(link, "slv", "tajne");
        link.OnGetConnectString = [&](auto*, AnsiString& tekst, auto&&...) {
            if (!polaczenie.tekst.IsEmpty())
                tekst = polaczenie.tekst;
        };
        const AnsiString blad = Blad([&] { link.Open(); });
        EXPECT_LE(0, blad.Find(polaczenie.powod)) << blad.Utf8();
        EXPECT_EQ(-1, blad.Find("tajne")) << blad.Utf8();
        EXPECT_FALSE(link.GetConnected());
        EXPECT_NE("", Blad([&] { link.ExecSQL("select 1"); }));
    }
    TMOdbcLink link;
    link.SetDataSourceName("sklad");
    EXPECT_EQ("Brak źródła danych ODBC \"sklad\" albo jego sterownika", Blad([&] { link.Open(); }));
}

TEST_P(Lacza, OdrzuconyWierszNieStoiWKomunikacie)
{
    Link().ExecSQL("create temporary table Konta (Nazwa varchar(20) not null, Haslo varchar(20))");
    const AnsiString blad = BladSQL("insert into Konta (Nazwa, Haslo) values (null, 'tajne')");
    EXPECT_LE(0, AnsiLowerCase(blad).Find("nazwa")) << blad.Utf8();
    EXPECT_EQ(-1, blad.Find("tajne")) << blad.Utf8();
}

TEST_P(Lacza, NagranieZOdmowaPrzyPrawdziwymSerwerze)
{
    TSterownik sterownik;
    const auto link = Baza().Polacz();
    link->ExecSQL("create temporary table T (Id int)");
    sterownik.OdmowPrzy(3);
    link->StartTransaction();
    link->ExecSQL("insert into T values (1)");
    EXPECT_THROW(link->Commit(), EMException);
    link->ExecSQL("insert into T values (2)");
    TKMQuery zapytanie;
    zapytanie.SetLink(link.get());
    zapytanie.SetSQL("select * from T");
    zapytanie.Open();
    EXPECT_EQ("2|", Wiersze(zapytanie));
    EXPECT_EQ(6U, sterownik.Teksty().size());
}

// Fields made before opening take their column, or none; the others go with the result.
TEST_P(Lacza, PolaZrobionePrzedOtwarciem)
{
    TKMQuery zapytanie;
    zapytanie.SetLink(&Link());
    TMField* const brak = zapytanie.GetFields().Add();
    TMField* const nazwa = zapytanie.GetFields().Add();
    brak->SetName("Brak");
    nazwa->SetName(" Nazwa ");
    zapytanie.SetOpenEmpty(true);
    zapytanie.Open();
    EXPECT_TRUE(zapytanie.GetActive() && zapytanie.GetEnd() && nazwa->GetIsNull());
    zapytanie.SetOpenEmpty(false);
    for (const char* sql : {"select 1 as Id, 'Mleko' as NAZWA", "select 'Mleko' as nazwa, 2 as Id"}) {
        zapytanie.SetSQL(sql);
        zapytanie.Open();
        EXPECT_EQ("Mleko", nazwa->GetAsString());
        EXPECT_TRUE(brak->GetIsNull());
        EXPECT_EQ(nazwa, zapytanie.FieldByName("nazwa"));
        EXPECT_EQ(3, zapytanie.GetFields().GetCount());
    }
    zapytanie.SetSQL("select * from nie_ma");
    EXPECT_THROW(zapytanie.Open(), EMException);
    EXPECT_TRUE(zapytanie.GetEnd() && nazwa->GetIsNull() && !zapytanie.GetActive());
    zapytanie.Close();
    EXPECT_EQ(2, zapytanie.GetFields().GetCount());
}

TEST_P(Lacza, RuchSortowanieIWyszukiwanie)
{
    TKMQuery zapytanie;
    zapytanie.SetLink(&Link());
    zapytanie.SetSQL(
        "select 3 as Id, 'c' as T union all select 1, 'x' union all select 3, 'd' union all select 2, 'y'");
    zapytanie.Open();
    const TMField& id = *zapytanie.FieldByName("Id");
    int klucz = 0;
    zapytanie.OnCacheCurrentValue = [&](TKMQuery*) { klucz = id.GetAsInteger(); };
    zapytanie.OnCompareCurrentValue = [&](TKMQuery*, TMDSCompareResult& wynik) {
        wynik = id.GetAsInteger() < klucz ? crLess : id.GetAsInteger() > klucz ? crGreater : crEqual;
    };
    zapytanie.QuickSort();
    EXPECT_EQ("1,x|2,y|3,c|3,d|", Wiersze(zapytanie));
    for (klucz = 0; klucz < 5; klucz++) {
        EXPECT_EQ(klucz >= 1 && klucz <= 3, zapytanie.QuickFind() == 0);
        EXPECT_EQ(std::clamp(klucz, 1, 3), id.GetAsInteger());
        EXPECT_EQ(std::max(klucz - 1, 0), zapytanie.GetPosition());
    }
    for (const int pozycja : {2, 7, -1}) {
        zapytanie.SetPosition(pozycja);
        EXPECT_EQ(2, zapytanie.GetPosition());
    }
}

}    // namespace
