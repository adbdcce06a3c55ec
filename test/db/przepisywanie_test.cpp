#include "przepisywanie.h"

#include "USLVDB.h"
#include "silniki.h"
#include "wsparcie/wsparcie.h"

TEST(Przepisywanie, TopStajeSieLimitem)
{
    const struct {
        const char *sql, *oczekiwane;
    } przypadki[] = {
        {"select top 5 Nazwa from Towar order by Nazwa", "select Nazwa from Towar order by Nazwa\r\nlimit 5"},
        {"select\r\ntop 5 Nazwa from Towar", "select Nazwa from Towar\r\nlimit 5"},
        {"select distinct TOP  15\tNazwa from Towar where x in (select b from u)\r\n",
         "select distinct\tNazwa from Towar where x in (select b from u)\r\nlimit 15"},
        {"select a from (select top 3 TowId, coalesce(x, 0) from Towar order by Zmiana desc) t",
         "select a from (select TowId, coalesce(x, 0) from Towar order by Zmiana desc limit 3) t"},
        {"select top 10 a from t where b = (select Top 1 c from u)",
         "select a from t where b = (select c from u limit 1)\r\nlimit 10"},
        {"select top 1 a from t union select top 2 a from u", "select a from t union select a from u\r\nlimit 2"},
        {"select top 5 a from t ; \n", "select a from t \r\nlimit 5; \n"},
        {"select top 1 a from t;\nselect a from u;", "select a from t\r\nlimit 1;\nselect a from u;"},
        {"top 5 x", "top 5 x"},
        {"select (top 5 x)", "select (top 5 x)"},
        {"select\rtop 5 x", "select\rtop 5 x"},
        {"select top (5) x, top x from t", "select top (5) x, top x from t"},
        {"select top 5", "select top 5"},
        {"select ' top 5 x', '' from t", "select ' top 5 x', '' from t"},
        {"-- top 5 x\n/* top 5 y */ select a", "-- top 5 x\n/* top 5 y */ select a"},
        {"select a from t -- top 5 x;", "select a from t -- top 5 x;"},
        {"select a as \"a top 5 x\", b as `its' top 1 x` from t",
         "select a as \"a top 5 x\", b as `its' top 1 x` from t"},
        // An apostrophe in a comment opens no text, and its parentheses close nothing.
        {"select /* it's */ top 5 a -- don't :)\n from t", "select /* it's */ a -- don't :)\n from t\r\nlimit 5"},
        {"(select top 3 a -- :)\n from t)", "(select a -- :)\n from t limit 3)"},
        {"select -- ceny\r\ntop 5 a from t", "select -- ceny\r\n a from t\r\nlimit 5"},
        // What follows the number is looked at too.
        {"select top 5'top 6 x', (select top 1(b) from u)", "select'top 6 x', (select(b) from u limit 1)\r\nlimit 5"},
    };
    for (const auto& p : przypadki)
        EXPECT_EQ(TSLVBazaDanych::ZamienTopNaLimit(p.sql), p.oczekiwane) << p.sql;
}

TEST(Przepisywanie, PolecenieDlaSilnika)
{
    const struct {
        TSLVRodzajBazyDanych silnik;
        const char *sql, *oczekiwane;
    } przypadki[] = {
        {POSTGRESQL_8_0, "x like 'a%' AND y NOT LIKE b or z Like", "x ilike 'a%' AND y NOT ILIKE b or z ILike"},
        {POSTGRESQL_8_0, "x = ' like ' and x_like = unlike and likes = 'O''Neil like'",
         "x = ' like ' and x_like = unlike and ilikes = 'O''Neil like'"},
        {POSTGRESQL_8_0, "/* it's */ x like y -- like", "/* it's */ x ilike y -- like"},
        {POSTGRESQL_8_0, "\"Tom's like\" like 'a' and x = E'it\\'s'||E'\\'' and y like 'b'",
         "\"Tom's like\" ilike 'a' and x = E'it\\'s'||E'\\'' and y ilike 'b'"},
        {POSTGRESQL_8_0, "select top 5 x from t", "select x from t\r\nlimit 5"},
        {POSTGRESQL_8_0, "select $$it's like$$ where x like $$a$b' top 1 c$$ and y like ' top 1 d'",
         "select $$it's like$$ where x ilike $$a$b' top 1 c$$ and y ilike ' top 1 d'"},
        {POSTGRESQL_8_0, "x = $opis$ it's $$ like $opis$ and a$b$ like $1 and c$b$ like $2",
         "x = $opis$ it's $$ like $opis$ and a$b$ ilike $1 and c$b$ ilike $2"},
        {MYSQL, "select top 1 a$$b, c$$d from t", "select a$$b, c$$d from t\r\nlimit 1"},
        {POSTGRESQL_8_0, "/* a /* b */ don't */ x like y", "/* a /* b */ don't */ x ilike y"},
        {MSSQLSERVER, "-- towary\r\nselect top 5 x", "set DATEFORMAT ymd\r\n-- towary\r\nselect top 5 x"},
        {MSSQLSERVER, "/* towary */ select x like y", "set DATEFORMAT ymd\r\n/* towary */ select x like y"},
        {MSSQLSERVER, " -- towary", " -- towary"},
        {MYSQL, "select r.Int3 as Int3, `Int1`, Int10, xInt2, int1 from Regula r where Int4 <> 5 order by Int2",
         "select r.`Int3` as `Int3`, `Int1`, Int10, xInt2, int1 from Regula r where `Int4` <> 5 order by `Int2`"},
        {MYSQL, "update Regula set Int1 = :Int1, Int2=:Int2 where Opis = 'Int1, Int2 ='",
         "update Regula set `Int1` = :Int1, `Int2`=:Int2 where Opis = 'Int1, Int2 ='"},
        {MYSQL, "select top 1 a from t where b = 'it\\' top 2 x' # don't\n and c = ' top 3 x'",
         "select a from t where b = 'it\\' top 2 x' # don't\n and c = ' top 3 x'\r\nlimit 1"},
        {MYSQL, "select top 1 5--1 from t; --", "select 5--1 from t\r\nlimit 1; --"},
        {MYSQL, "select Int1, Int2 from Towar", "select Int1, Int2 from Towar"},
        {SYBASESQLANY, "select top 5 x from t where x like y", "select top 5 x from t where x like y"},
    };
    for (const auto& p : przypadki)
        EXPECT_EQ(DostosujPolecenie(p.sql, *ZnajdzSilnik(p.silnik)), p.oczekiwane) << p.sql;
}

// Servers speak the language of their machine.
TEST(Przepisywanie, KomunikatKonczySiePrzedCytatem)
{
    const std::pair<const char*, const char*> przypadki[] = {
        {"[42703] BŁĄD: kolumna \"tajne\" nie istnieje", "[42703] BŁĄD: kolumna "},
        {"[42703] FEHLER: Spalte »tajne« existiert nicht", "[42703] FEHLER: Spalte "},
        {"ERREUR: la colonne « tajne » n'existe pas", "ERREUR: la colonne "},
        {"kolumna „tajne”", "kolumna "},
        {"Unknown column 998877 in 'tajne'", "Unknown column "},
        {"[HY000] zamknięto połączenie", "[HY000] zamknięto połączenie"},
    };
    for (const auto& [komunikat, przedCytatem] : przypadki) {
        const int cytat = PoczatekCytatu(komunikat);
        EXPECT_EQ(przedCytatem, AnsiString(komunikat).Substring(0, cytat < 0 ? INT_MAX : cytat));
    }
}

TEST(Przepisywanie, HaslaNieZostajaWTekstach)
{
    const struct {
        TSLVRodzajBazyDanych silnik;
        const char *sql, *oczekiwane;
    } przypadki[] = {
        {POSTGRESQL_8_0, "update Uzytkownik set HASLO = '12''34', Nazwa='A' where UzId = 5",
         "update Uzytkownik set HASLO = '***', Nazwa='***' where UzId = '***'"},
        {POSTGRESQL_8_0, "update Uzytkownik set KodKasjera = '4711'", "update Uzytkownik set KodKasjera = '***'"},
        {POSTGRESQL_8_0, "insert into\n  public.\"uzytkownik\" values (1, 'A', 'tajne')",
         "insert into\n  public.'***' values ('***', '***', '***')"},
        {MYSQL, "Insert ignore `sklep`./* x */`Uzytkownik` values (1, 'tajne')",
         "Insert ignore `sklep`./* x */`Uzytkownik` values ('***', '***')"},
        {MYSQL, "replace\tUzytkownik select 1, 'tajne'", "replace\tUzytkownik select '***', '***'"},
        {POSTGRESQL_8_0, "select Nazwisko from Uzytkownik where Identyfikator = 'anna' and Rola = 3",
         "select Nazwisko from Uzytkownik where Identyfikator = 'anna' and Rola = 3"},
        {POSTGRESQL_8_0, "insert into Konfig values ('X', 'Token_000', 'ab')",
         "insert into Konfig values ('***', '***', '***')"},
        {POSTGRESQL_8_0, "update U set \"Tom's\" = 1, Haslo = 'tajne'", "update U set '***' = '***', Haslo = '***'"},
        {POSTGRESQL_8_0, "-- Haslo = 'tajne'\nselect 1 /* it's Haslo='x' */", "-- Haslo = '***'\nselect '***' /* it'***'"},
        {MSSQLSERVER, "update U set [Tom's] = 1, Haslo = 'tajne'", "update U set [Tom's] = '***', Haslo = '***'"},
        {MYSQL, "update U set `Tom's` = 'it\\'s', Haslo = \"ta\\\"jne\"",
         "update U set `Tom's` = '***', Haslo = '***'"},
        {MYSQL, "create user x identified by \"tajne\"", "create user x identified by '***'"},
        {POSTGRESQL_8_0, "update Uzytkownik2 set KodKasjera=99887766, Rabat = -1.5e3 /* Haslo 0x4a */",
         "update Uzytkownik2 set KodKasjera='***', Rabat = -'***' /* Haslo '***' */"},
        {POSTGRESQL_8_0, "alter role x password $$it's$$", "alter role x password '***'"},
        {POSTGRESQL_8_0, "alter role x password 'niedomkniete", "alter role x password '***'"},
        {POSTGRESQL_8_0, "select Nazwa from Towar where Kod = '12' and Id = 3",
         "select Nazwa from Towar where Kod = '12' and Id = 3"},
    };
    for (const auto& p : przypadki)
        EXPECT_EQ(BezHasel(p.sql, ZnajdzSilnik(p.silnik)->skladnia), p.oczekiwane) << p.sql;
}
