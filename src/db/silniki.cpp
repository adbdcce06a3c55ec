#include "silniki.h"

#include <algorithm>
#include <initializer_list>
#include <iterator>

#include "sklonowany_link.h"
#include "polecenie_sql.h"
#include "tollib/TMConfig.h"

// clang-format off
namespace {

// What the engines of one family share.
constexpr char izolacjaSzeregowa[] = "set transaction isolation level serializable";
constexpr char izolacjaCodzienna[] = "set transaction isolation level read committed";
constexpr char bezUcinaniaTekstow[] = "set temporary option string_rtruncation = 'off'";
constexpr char datyAnywhere[] = "set temporary option date_order = 'ymd'";
constexpr char tabelaSysobjects[] = "select 1 as Jest from sysobjects where type='U' and name = {0}";
constexpr char typSyscolumns[] =
    "SELECT coltype AS TypDanych \r\n"
    " FROM sys.syscolumns \r\n"
    " WHERE tname = {0}\r\n"
    " AND cname = {1}\r\n";
constexpr char funkcjaObjectId[] =
    "IF object_id({0}) IS NOT NULL \r\n"
    "    SELECT 1 AS isfunction \r\n"
    "ELSE \r\n"
    "\tSELECT 0 AS isfunction \r\n";
constexpr char sameCyfry[] =
    "CREATE FUNCTION SetNumberOnly(InputString VARCHAR(1000)) \r\n"
    "RETURNS VARCHAR(1000) \r\n"
    "BEGIN \r\n"
    "\tWHILE PATINDEX('%[^0-9]%',InputString)>0 LOOP \r\n"
    "        SET InputString =STUFF(InputString,PATINDEX('%[^0-9]%',InputString),1,''); \r\n"
    "\tEND LOOP; \r\n"
    "RETURN InputString; \r\n"
    "END \r\n";
constexpr char szerokoscSyscolumn[] =
    "SELECT [width] AS Rozmiar \r\n"
    " FROM SYSCOLUMN C WHERE \r\n"
    " EXISTS(SELECT * FROM SYSTABLE WHERE table_id = C.table_id AND table_name = {0})\r\n"
    " AND column_name = {1}\r\n";
constexpr char modify[] = "ALTER TABLE {0} modify {1} varchar({2}) {3}";
constexpr char identity[] = "select @@identity as OstatniId";
constexpr char maksimumPartii[] = "select max(PMId) as MaxPMId from PrtMag where TowId = {0}";
constexpr char dateadd[] = "dateadd(day, {1}, {0})";
constexpr char dateaddDoDaty[] = "dateadd(day, {1}, cast({0} as date))";
constexpr char utworzZWyjatkiem[] =
    "Begin\r\n"
    "CREATE TABLE dbo.#{0} ({1});\r\n"
    "Exception when others then\r\n"
    "DROP TABLE dbo.#{0};\r\n"
    "CREATE TABLE dbo.#{0} ({1});\r\n"
    "end;";
constexpr char usunZWyjatkiem[] =
    "Begin\r\n"
    "DROP TABLE #{0};\r\n"
    "Exception when others then\r\n"
    "end;";

// A workstation that lost its power or its cable lets go of its rows after 40 seconds, also while a statement runs. Older
// servers lack the last two settings, and those on Windows refuse the last one.
constexpr char straznikLinii[] = R"(
    select set_config(name, Wartosc, false)
    from pg_settings join (values
        ('tcp_keepalives_idle', '20'), ('tcp_keepalives_interval', '5'), ('tcp_keepalives_count', '4'),
        ('tcp_user_timeout', '40000'), ('client_connection_check_interval', '10000')) Straznicy (Nazwa, Wartosc)
        on name = Nazwa
    where Nazwa not like 'client%' or version() like '%linux%')";
// MariaDB's connections can't ask for that, only its own settings can: this one ends what is left, after half an hour, so
// that a person may think. A shorter time of the server's stays. MySQL lacks it, and takes it for a comment.
constexpr char bezOstrzezenZLimitem[] =
    "SET SESSION sql_warnings = 0 /*M!100300 , SESSION idle_transaction_timeout = "
    "if(@@idle_transaction_timeout between 1 and 1800, @@idle_transaction_timeout, 1800) */";

// SQL Anywhere 5 and its successor differ in little.
constexpr TSilnik anywhere = {
    .dialekt = 1, .paczka = 1, .wieleWierszy = true, .klonyWPuli = true,
    .skladnia = {.Brackets = true},
    .funkcje = {{"SetNumberOnly", sameCyfry, true}},
    .przedTransakcja = "set temporary option isolation_level = 3",
    .poTransakcji = "set temporary option isolation_level =",
    .slowaSQLServera = true,
    .tabela = tabelaSysobjects,
    .typKolumny = typSyscolumns,
    .wersjaSerwera = "select property ('ProductVersion') AS Wersja",
    .serwerRuntime = "select property ('IsRuntimeServer') AS IsRuntime",
    .funkcja = funkcjaObjectId,
    .listaTabel =
        "SELECT\r\n"
        " table_name AS Tabela\r\n"
        "FROM systable\r\n"
        "WHERE\r\n"
        "   table_type = 'BASE' and primary_root <> 0 and\r\n"
        "( creator = {0} or (creator = {1} and table_id > {2}))\r\n"
        "order by table_id",
    .tabeleWgWlasciciela = true,
    .kluczObcy = "select 1 as Jest from sysconstraint where constraint_name = {1}",
    .szerokoscKolumny = szerokoscSyscolumn,
    .zmianaSzerokosci = modify,
    .polaczTeksty = "{0} + {1}",
    .ostatnieId = identity,
    .ostatniaPartia = maksimumPartii,
    .dodajDni = dateadd, .dodajDniDoDaty = dateaddDoDaty,
    .przedrostekTymczasowej = "#",
    .utworzTymczasowa = utworzZWyjatkiem,
    .usunTymczasowa = usunZWyjatkiem,
};

TSilnik OdmianaAnywhere(const char* kod, const char* nazwa, std::initializer_list<const char*> sesja)
{
    TSilnik silnik = anywhere;
    silnik.kod = kod;
    silnik.nazwa = nazwa;
    std::ranges::copy(sesja, silnik.sesja);
    return silnik;
}

const TSilnik silniki[] = {
    OdmianaAnywhere("SYBASESQLANY", "Sybase SQL Anywhere 5.X", {
        datyAnywhere,
        bezUcinaniaTekstow,
    }),
    {
        .kod = "MSSQLSERVER",
        .nazwa = "Microsoft SQL Server",
        .dialekt = 2, .paczka = 20, .wieleWierszy = true, .klonyWPuli = true,
        .skladnia = {.Brackets = true, .NestedComments = true},
        .komentarzGubiFormatDaty = true,
        .sesja = {
            "set ANSI_NULLS ON",
            "set ANSI_PADDING ON",
            "set QUOTED_IDENTIFIER ON",
            "set ANSI_WARNINGS OFF",
            "set CURSOR_CLOSE_ON_COMMIT OFF",
            "set DATEFORMAT ymd",
        },
        .doTychSamychTabel = "select 'use ' + quotename(db_name())",
        .funkcje = {{"SetNumberOnly",
            "CREATE FUNCTION [dbo].[SetNumberOnly](@InputString VARCHAR(1000))\r\n"
            "RETURNS VARCHAR(1000) \r\n"
            "AS \r\n"
            "BEGIN \r\n"
            "  WHILE PATINDEX('%[^0-9]%',@InputString)>0 \r\n"
            "        SET @InputString = STUFF(@InputString,PATINDEX('%[^0-9]%',@InputString),1,'')\r\n"
            "  RETURN @InputString\r\n"
            "END\r\n", true}},
        .przedTransakcja = izolacjaSzeregowa,
        .poTransakcji = izolacjaCodzienna,
        .grupyPlikow = true,
        .slowaSQLServera = true,
        .tabela = tabelaSysobjects,
        .typKolumny =
            "SELECT DATA_TYPE AS TypDanych \r\n"
            "FROM INFORMATION_SCHEMA.COLUMNS \r\n"
            "WHERE TABLE_NAME= {0}\r\n"
            "AND COLUMN_NAME={1} \r\n",
        .funkcja =
            "IF EXISTS(SELECT 1 FROM dbo.sysobjects WHERE id = OBJECT_ID(N'[dbo].[{1}]') AND [type] = N'FN') \r\n"
            "\tSELECT 1 AS isfunction \r\n"
            "ELSE \r\n"
            "\tSELECT 0 AS isfunction \r\n",
        .listaTabel =
            "-- Lista tabel\r\n"
            "SELECT\r\n"
            " TABLE_NAME AS Tabela\r\n"
            "FROM INFORMATION_SCHEMA.TABLES\r\n"
            "WHERE TABLE_TYPE IN('TABLE', 'BASE TABLE')",
        .kluczObcy = "select 1 as Jest from sysobjects where type = 'F' and name = {1}",
        .zajmijKlucz =
            // The transaction itself begins with the first statement that reads a table.
            "set nocount on; declare @wynik int; select top 1 @wynik = 1 from Konfig with (nolock); "
            "exec @wynik = sp_getapplock {0}, 'Exclusive', 'Transaction', {1}000; "
            "if @wynik = -3 raiserror('deadlock', 16, 1); "
            "select case when @wynik >= 0 then 1 else 0 end as Zajety",
        .szerokoscKolumny =
            "SELECT CHARACTER_MAXIMUM_LENGTH as Rozmiar \r\n"
            " FROM INFORMATION_SCHEMA.COLUMNS WHERE TABLE_NAME = {0} and COLUMN_NAME = {1}",
        .zmianaSzerokosci = "ALTER TABLE {0} alter column {1} varchar({2}) {3}",
        .zajmijUpgrade =
            "set nocount on; declare @wynik int; exec @wynik = sp_getapplock 'Struktura_7_3', 'Exclusive', 'Session', 0; "
            "select case when @wynik >= 0 then 1 else 0 end as Zajety",
        .zwolnijUpgrade = "exec sp_releaseapplock 'Struktura_7_3', 'Session'",
        .limitCzekania = "set lock_timeout {0}", .zwyklyLimitCzekania = "set lock_timeout -1",
        .zajete = "MODBCDRV/1222",
        .wstrzymajZmiany = "declare @jest int; select top 1 @jest = 1 from {0} with (tablock, holdlock)",
        .wstrzymajUzycie = "declare @jest int; select top 1 @jest = 1 from {0} with (tablockx, holdlock)",
        .polaczTeksty = "{0} + {1}",
        .ostatnieId = identity,
        .ostatniaPartia = maksimumPartii,
        .dodajDni = dateadd, .dodajDniDoDaty = dateaddDoDaty,
        .przedrostekTymczasowej = "#",
        .utworzTymczasowa =
            "IF OBJECT_ID('tempdb..#{0}') IS NOT NULL DROP TABLE #{0}\r\n"
            "CREATE TABLE #{0} ({1})",
        .usunTymczasowa = "IF OBJECT_ID('tempdb..#{0}') IS NOT NULL DROP TABLE #{0}",
    },
    OdmianaAnywhere("SYBASEASEANY", "Sybase ASA", {
        "SET TEMPORARY OPTION MAX_STATEMENT_COUNT = 0",
        "SET TEMPORARY OPTION MAX_CURSOR_COUNT = 0",
        "SET TEMPORARY OPTION CLOSE_ON_ENDTRANS = OFF",
        datyAnywhere,
        bezUcinaniaTekstow,
    }),
    {
        .kod = "POSTGRESQL_8_0",
        .nazwa = "PostgreSQL",
        .dialekt = 3, .literaly = 3, .paczka = 20, .wieleWierszy = true, .klonyWPuli = true,
        .skladnia = postgresSyntax,
        .limitNaKoncu = true,
        .likeRozrozniaLitery = true,
        .sesja = {
            "set DateStyle to 'ISO, YMD'",
            "set default_transaction_isolation to 'read committed'",
            straznikLinii,
        },
        .nazwaProgramu = "set application_name to {0}",
        .doTychSamychTabel = R"(
            select 'select set_config(''search_path'', ' || quote_literal(current_setting('search_path')) || ', false), '
                || 'set_config(''application_name'', ' || quote_literal(current_setting('application_name')) || ', false)')",
        .funkcje = {
            {"getdate", R"(
                create function public.getdate() returns timestamp with time zone
                as 'select current_timestamp as result' language SQL;)"},
            {"datalength", R"(
                create function public.datalength(StringIn VARCHAR) returns int
                stable language sql as 'select length(StringIn)';)"},
            // Makes a regular expression of the pattern and looks up where its first match stands.
            {"patindex", R"(
                create function public.patindex(pattern VARCHAR, expression VARCHAR) returns int
                AS $$ SELECT COALESCE(STRPOS($2, (SELECT (REGEXP_MATCHES($2,
                    '(' || REPLACE(REPLACE(TRIM($1, '%'), '%', '.*?'), '_', '.') || ')','i'))[ 1 ] LIMIT 1)),0) $$
                IMMUTABLE LANGUAGE SQL)"},
            {"SetNumberOnly", R"(
                CREATE FUNCTION public.SetNumberOnly(InputString VARCHAR(1000))
                RETURNS VARCHAR(1000) AS $$ select regexp_replace($1, '[^0-9]', '', 'g') $$
                LANGUAGE SQL;)", true},
        },
        .przedTransakcja = izolacjaSzeregowa,
        .otwarcieTransakcji = "BEGIN",
        .poTransakcji = izolacjaCodzienna,
        .izolacjaWTransakcji = izolacjaSzeregowa,
        .tabela = R"(
            select table_name from information_schema.tables
            where table_schema = 'public' and table_type = 'BASE TABLE' and table_name = lower({0}))",
        .typKolumny = R"(
            select data_type as TypDanych from information_schema.columns
            where table_schema = 'public' and table_name = lower({0}) and column_name = lower({1}))",
        .typCalkowity = "integer",
        .funkcja = R"(
            select 1 as isfunction
            from pg_catalog.pg_proc p left join pg_catalog.pg_namespace n on n.oid = p.pronamespace
            where pg_catalog.pg_function_is_visible(p.oid)
            and n.nspname <> 'pg_catalog' and n.nspname <> 'information_schema'
            and p.proname = lower({0}))",
        .listaTabel = R"(select relname as "Tabela" from pg_catalog.pg_statio_user_tables order by relid)",
        .kluczObcy = R"(
            select 1 as Jest from information_schema.table_constraints
            where constraint_type = 'FOREIGN KEY' and table_schema = 'public'
            and table_name = lower({0}) and constraint_name = lower({1}))",
        .zajmijKlucz = R"(
            with Dotad as (select current_setting('lock_timeout') as Czas,
                                  set_config('lock_timeout', cast({1}000 as varchar), true)),
                 Klucz as (select pg_advisory_xact_lock(1328, hashtext({0})) from Dotad)
            select case when set_config('lock_timeout', Czas, true) = Czas then 1 end as Zajety from Dotad, Klucz)",
        .szerokoscKolumny = R"(
            select character_maximum_length as Rozmiar from information_schema.columns
            where table_schema = 'public' and table_name = lower({0}) and column_name = lower({1}))",
        .zalezneOdKolumny = R"(
            select string_agg(distinct regexp_replace(concat_ws(' ', type, identity),
                                                      '^(rule "_RETURN" on|default value for) ', ''), ', ') as Nazwy
            from pg_depend join pg_attribute on attrelid = refobjid and attnum = refobjsubid,
                pg_identify_object(classid, objid, objsubid) Opis
            where refclassid = 'pg_class'::regclass and refobjid = to_regclass(lower({0})) and attname = lower({1})
            and deptype = 'n' and classid <> 'pg_constraint'::regclass)",
        .zmianaSzerokosci = "ALTER TABLE {0} alter column {1} type varchar({2})",
        .zajmijUpgrade = "select case when pg_try_advisory_lock(73) then 1 else 0 end as Zajety",
        .zwolnijUpgrade = "select pg_advisory_unlock(73)",
        .limitPostoju = R"(
            select set_config(name, '60000', false) from pg_settings
            where name in ('idle_session_timeout', 'idle_in_transaction_session_timeout'))",
        .zwyklyLimitPostoju = R"(
            select set_config(name, reset_val, false) from pg_settings
            where name in ('idle_session_timeout', 'idle_in_transaction_session_timeout'))",
        .limitCzekania = "set lock_timeout to {0}", .zwyklyLimitCzekania = "set lock_timeout to default",
        .zajete = "[55P03]",
        .probyZajecia = {"lock table {0} in exclusive mode nowait", "lock table {0} in access exclusive mode nowait"},
        .bezKompilacji = "select setting as Dotad, set_config('jit', 'off', false) from pg_settings where name = 'jit'",
        .znowuKompiluj = "select set_config('jit', 'on', false)",
        .polaczTeksty = "concat({0}, {1})",
        .bezCzekania = "set local lock_timeout to 1; ",
        .ostatnieId = "select lastval() as OstatniId",
        .ostatniaPartia = maksimumPartii,
        .dodajDni = "({0}{2}({1} * interval '1 day'))",
        .dodajDniDoDaty = "cast(({0}{2}({1} * interval '1 day')) as date)",
        .dniPrzezInterval = true,
        .przedrostekTymczasowej = "",
        .utworzTymczasowa = "CREATE TEMP TABLE {0}({1})",
        .najpierwUsunTymczasowa = true,
        .usunTymczasowa = "DROP TABLE IF EXISTS {0}",
    },
    {
        .kod = "SYBASE_ASE",
        .nazwa = "Sybase Adaptive Server 11+",
        .dialekt = 1, .literaly = 1, .paczka = 1, .wieleWierszy = true, .klonyWPuli = true,
        .skladnia = {.Brackets = true},
        .sesja = {
            "set ansinull ON",
            "set quoted_identifier ON",
            "set dateformat ymd",
            "set arithabort numeric_truncation off",
            "set transaction isolation level 1",
            bezUcinaniaTekstow,
        },
        .funkcje = {{"SetNumberOnly", sameCyfry, true}},
        .przedTransakcja = izolacjaSzeregowa,
        .poTransakcji = izolacjaCodzienna,
        .slowaSQLServera = true,
        .tabela = tabelaSysobjects,
        .typKolumny = typSyscolumns,
        .funkcja = funkcjaObjectId,
        .listaTabel = "",
        .kluczObcy = "select 1 as Jest from sysobjects where type = 'RI' and name = {1}",
        .szerokoscKolumny = szerokoscSyscolumn,
        .zmianaSzerokosci = modify,
        .polaczTeksty = "{0} + {1}",
        .ostatnieId = identity,
        .ostatniaPartia = maksimumPartii,
        .dodajDni = dateadd, .dodajDniDoDaty = dateaddDoDaty,
        .przedrostekTymczasowej = "#",
        .utworzTymczasowa = utworzZWyjatkiem,
        .usunTymczasowa = usunZWyjatkiem,
    },
    {
        .kod = "MYSQL",
        .nazwa = "MariaDB / MySQL",
        .dialekt = 3, .literaly = 2, .paczka = 20, .replikacjaPoJednym = true, .wieleWierszy = false, .klonyWPuli = false,
        .skladnia = mariaSyntax,
        .limitNaKoncu = true,
        .int1ToTyp = true,
        .sesja = {
            "SET SESSION character_set_connection = 'cp1250'",
            "SET SESSION character_set_client = 'cp1250'",
            "SET SESSION character_set_results = 'cp1250'",
            // Newer servers else refuse a row to a program that has waited while another one changed it.
            "SET SESSION character_set_server = 'cp1250' /*M!110602 , innodb_snapshot_isolation = off */",
            // Parameters follow "names" alone, and else mix with no text of the statement. The driver refuses it in front.
            "SET SESSION collation_connection = 'cp1250_polish_ci', names cp1250 collate cp1250_polish_ci",
            bezOstrzezenZLimitem,
        },
        .tryb = "SET SESSION sql_mode = 'NO_AUTO_CREATE_USER,NO_ENGINE_SUBSTITUTION'",
        .nowszyTryb = "SET SESSION sql_mode = 'NO_ENGINE_SUBSTITUTION'",
        .literyTabel = "select @@lower_case_table_names as Param",
        .doTychSamychTabel = "select concat('use `', replace(database(), '`', '``'), '`')",
        .funkcjeMajaTworce = true,
        .funkcje = {
            {"getdate", R"(
                CREATE FUNCTION `getdate`()
                RETURNS timestamp(6)
                LANGUAGE SQL DETERMINISTIC
                BEGIN
                    declare res timestamp(6);
                    select now(6) into res;
                    return res;
                END)"},
            {"datalength", R"(
                CREATE FUNCTION `datalength`(StringIn VARCHAR(21844))
                RETURNS bigint
                LANGUAGE SQL DETERMINISTIC
                BEGIN
                    declare res bigint;
                    select CHAR_LENGTH(StringIn) into res;
                    return res;
                END)"},
            // Tries the pattern on one character at a time.
            {"patindex", R"(
                CREATE FUNCTION `patindex`(pattern VARCHAR(255), StringIn VARCHAR(21844))
                RETURNS int
                LANGUAGE SQL DETERMINISTIC
                BEGIN
                    declare res int;
                    set res = 1;
                    WHILE (res <= LENGTH(StringIn)) DO
                        IF SUBSTRING(StringIn, res, 1) REGEXP pattern THEN
                            RETURN(res);
                        END IF;
                        set res = res + 1;
                    END WHILE;
                    RETURN(0);
                END)"},
            {"SetNumberOnly", R"(
                CREATE FUNCTION `SetNumberOnly`(InputString VARCHAR(1000))
                RETURNS VARCHAR(1000)
                LANGUAGE SQL DETERMINISTIC
                BEGIN
                    DECLARE i INTEGER;
                    SET i = 1;
                    WHILE (i <= LENGTH(InputString)) DO
                        IF SUBSTRING(InputString, i, 1) REGEXP '[^0-9]' THEN
                            SET InputString = (SELECT INSERT(InputString,i,1,''));
                        ELSE
                            SET i = i + 1;
                        END IF;
                    END WHILE;
                    RETURN InputString;
                END)", true},
        },
        .przedTransakcja = izolacjaSzeregowa,
        .otwarcieTransakcji = "START TRANSACTION",
        .poTransakcji = izolacjaCodzienna,
        .tabela = "select table_name from information_schema.tables where table_schema = database() and table_name = {0}",
        .typKolumny = R"(
            select data_type as TypDanych from information_schema.columns
            where table_name = {0} and column_name = {1} and table_schema = database())",
        .funkcja = R"(
            select 1 as isfunction from information_schema.routines
            where routine_schema = database() and ucase(routine_name) = ucase({0}))",
        .listaTabel = R"(
            select table_name as Tabela from information_schema.tables
            where table_type = 'BASE TABLE' and table_schema = database())",
        .kluczObcy = R"(
            select 1 as Jest from information_schema.table_constraints
            where constraint_type = 'FOREIGN KEY' and table_schema = database()
            and table_name = {0} and constraint_name = {1})",
        .zajmijKlucz = "select get_lock(sha1(concat(database(), {0})), {1}) as Zajety",
        .zwolnijKlucz = "select release_lock(sha1(concat(database(), {0})))",
        .czasyCoDoSekundy = true,
        .szerokoscKolumny = R"(
            select character_maximum_length as Rozmiar,
                concat(' collate ', collation_name, coalesce(concat(' default ', nullif(column_default, 'NULL')), ''),
                    if(column_comment = '', '', concat(' comment ', quote(column_comment)))) as Cechy
            from information_schema.columns
            where lower(table_name) = lower({0}) and lower(column_name) = lower({1}) and table_schema = database())",
        .zmianaSzerokosci = "ALTER TABLE {0} modify {1} varchar({2}) {3}{4}",
        .zajmijUpgrade = "select get_lock(concat(database(), '.Struktura_7_3'), 0) as Zajety",
        .zwolnijUpgrade = "do release_lock(concat(database(), '.Struktura_7_3'))",
        // A transaction that has changed no row yet counts as one that reads.
        .limitPostoju =
            "set wait_timeout = 60 /*M!100300 , "
            "idle_write_transaction_timeout = 60, idle_readonly_transaction_timeout = 60 */",
        .zwyklyLimitPostoju =
            "set wait_timeout = default /*M!100300 , "
            "idle_write_transaction_timeout = default, idle_readonly_transaction_timeout = default */",
        .limitCzekania = "set lock_wait_timeout = ceil({0} / 1000), innodb_lock_wait_timeout = ceil({0} / 1000)",
        .zwyklyLimitCzekania = "set lock_wait_timeout = default, innodb_lock_wait_timeout = default",
        .zajete = "MODBCDRV/1205",
        .probyZajecia = {"lock tables {0} read nowait", "lock tables {0} write nowait"},
        .zajmijTabele = R"(
            set statement group_concat_max_len = 65536 for
            select concat('lock tables ', group_concat('`', replace(Tabela, '`', '``'), '` write')) as Polecenie
            from (select {0} as Tabela union
                  select table_name from information_schema.key_column_usage
                  where table_schema = database() and referenced_table_schema = database()
                  and referenced_table_name = {0}) Razem)",
        .zwolnijTabele = "unlock tables",
        .bezSprawdzania = "set statement foreign_key_checks = 0 for ",
        .teSameLitery = " and lower(convert({0} using cp1250)) collate cp1250_bin = lower(convert({1} using cp1250))",
        .polaczTeksty = "concat({0}, {1})",
        .bezCzekania = "/*M!100102 set statement lock_wait_timeout = 0, innodb_lock_wait_timeout = 0 for */ ",
        .liczbaNaTekst = "concat({0}, '')",        // a cast has a collation that others don't mix with
        .ostatnieId = "select LAST_INSERT_ID() as OstatniId",
        .ostatniaPartia = "select PMId as MaxPMId from PrtMag where TowId = {0} order by PMId DESC limit 1",
        .dodajDni = "date_add({0}, interval {1} day)",
        .dodajDniDoDaty = "cast(date_add({0}, interval {1} day) as date)",
        .przedrostekTymczasowej = "",
        .utworzTymczasowa = "CREATE TEMPORARY TABLE {0}({1})",
        .najpierwUsunTymczasowa = true,
        .usunTymczasowa = "DROP TEMPORARY TABLE IF EXISTS {0}",
    },
};

}    // namespace
// clang-format on

const TSilnik* slvdb::ZnajdzSilnik(int rodzaj)
{
    return rodzaj >= 0 && rodzaj < static_cast<int>(std::size(silniki)) ? &silniki[rodzaj] : nullptr;
}

AnsiString slvdb::NazwaWNawiasach(const AnsiString& nazwa) { return "[" + Replace(nazwa, "]", "]]") + "]"; }

AnsiString slvdb::PolaczTeksty(const TSilnik& silnik, std::initializer_list<AnsiString> tekstySQL)
{
    AnsiString wynik;
    for (const AnsiString& tekst : tekstySQL)
        wynik = wynik.IsEmpty() ? tekst : WstawDoSQL(silnik.polaczTeksty, {wynik, tekst});
    return wynik;
}

TSLVRodzajBazyDanych TSLVBazaDanych::DekodujRodzajBazyDanych(const TMConfig* parametry)
{
    const AnsiString kod = Trim(AnsiUpperCase(parametry->GetValue("RodzajBazyDanych")));
    for (const TSilnik& silnik : silniki)
        if (kod == silnik.kod)
            return static_cast<TSLVRodzajBazyDanych>(&silnik - silniki);
    return SYBASESQLANY;
}

AnsiString TSLVBazaDanych::NazwaRodzajuBazyDanych(int rodzaj)
{
    const TSilnik* silnik = ZnajdzSilnik(rodzaj);
    return silnik ? silnik->nazwa : "???";
}

const TSilnik& TSLVBazaDanych::Silnik() const { return *ZnajdzSilnik(FRodzajBazyDanych); }

const TSilnik& TSLVBazaDanych::Silnik(const TMCustomDBLink* link) const
{
    const auto* klon = dynamic_cast<const TSklonowanyLink*>(link);
    return klon ? klon->Silnik : Silnik();
}
