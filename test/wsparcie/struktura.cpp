/*
 * Reads the structure and rows of a shop database into sorted maps and sets of plain text, so that
 * two databases, or one before and after a change, can be compared. Opis picks the query for the
 * engine, and the queries translate into common words. WierszeTabel builds its statements from
 * what Kolumny returns, and ZgubioneWiersze runs those same statements again later. The
 * comparisons depend on the sorted order of the containers, and an empty result means there is
 * nothing to report.
 */
#include "wsparcie/struktura.h"

#include <algorithm>

#include "zapytanie.h"

namespace {

std::string Pole(TZapytanie& wiersz, int i)
{
    return AnsiLowerCase(wiersz.GetFields().GetFields(i)->GetAsString()).Utf8();
}

// Reads pairs: what it is, and how it is.
TOpisStruktury Opis(TSLVBazaDanych& baza, const char* postgres, const char* maria)
{
    TOpisStruktury opis;
    for (TZapytanie w(baza, baza.FRodzajBazyDanych == MYSQL ? maria : postgres); !w.GetEnd(); w.Next())
        opis[Pole(w, 0)] = Pole(w, 1);
    return opis;
}

// A multiset, because equal rows may repeat and their number matters to ZgubioneWiersze. Values
// keep their case here, unlike in Pole.
std::multiset<std::string> Wczytaj(TSLVBazaDanych& baza, const std::string& sql)
{
    std::multiset<std::string> wiersze;
    for (TZapytanie w(baza, AnsiString(sql)); !w.GetEnd(); w.Next()) {
        std::string wiersz;
        for (int i = 0; i < w.GetFields().GetCount(); ++i)
            wiersz += (i ? "," : "") + w.GetFields().GetFields(i)->GetAsString().Utf8();
        wiersze.insert(wiersz);
    }
    return wiersze;
}

}    // namespace

TOpisStruktury Kolumny(TSLVBazaDanych& baza)
{
    // Each engine's type names are turned into one set: numeric with 10 and 2 becomes
    // decimal(10,2), and int loses the display width MariaDB may add. Only defaults made of digits
    // and dots are shown, without trailing zeros, so 0.00 reads " default 0" on both; others, such
    // as a sequence's next value, are left out.
    return Opis(baza, R"(
        select c.table_name || '.' || c.column_name,
               case data_type
                   when 'character varying' then
                       case when character_maximum_length is null then 'text' else 'varchar(' || character_maximum_length || ')' end
                   when 'numeric' then 'decimal(' || numeric_precision || ',' || numeric_scale || ')'
                   when 'integer' then 'int'
                   when 'timestamp without time zone' then 'datetime'
                   when 'bytea' then 'blob'
                   else data_type
               end || case is_nullable when 'NO' then ' not null' else '' end
                 || case when column_default ~ '^[0-9.]+$' then ' default ' || trim_scale(column_default::numeric) else '' end
        from information_schema.columns c
        where table_schema = 'public')",
                R"(
        select concat(c.table_name, '.', c.column_name),
               concat(case data_type
                   when 'varchar' then if(character_maximum_length = 21844, 'text', column_type)
                   when 'longtext' then 'text'
                   when 'longblob' then 'blob'
                   when 'int' then 'int'
                   when 'smallint' then 'smallint'
                   else column_type
               end, if(is_nullable = 'NO', ' not null', ''),
                      if(column_default regexp '^[0-9.]+$', concat(' default ', column_default + 0), ''))
        from information_schema.columns c
        where table_schema = database())");
}

TOpisStruktury Klucze(TSLVBazaDanych& baza)
{
    // In PostgreSQL the ordinality n pairs each column with the one it refers to and keeps their
    // order; the left join is needed because a primary key refers to nothing. In MariaDB PRIMARY
    // is the constraint's name in every table, so the grouping needs table_name too, and a null
    // referenced table tells the primary key from a foreign one.
    return Opis(baza, R"(
        with kolumny as (
            select k.oid, conrelid::regclass::text as tabela, confrelid::regclass::text as obca, contype,
                   string_agg(a.attname, ',' order by n) as nazwy, string_agg(o.attname, ',' order by n) as obce
            from pg_constraint k cross join unnest(conkey) with ordinality as u(nr, n)
                join pg_attribute a on a.attrelid = conrelid and a.attnum = nr
                left join pg_attribute o on o.attrelid = confrelid and o.attnum = confkey[n]
            where connamespace = 'public'::regnamespace and contype in ('p', 'f')
            group by k.oid, conrelid, confrelid, contype)
        select case contype when 'p' then tabela || '.pk' else tabela || '(' || nazwy || ')' end,
               case contype when 'p' then nazwy else obca || '(' || obce || ')' end
        from kolumny)",
                R"(
        select if(max(referenced_table_name) is null, concat(table_name, '.pk'),
                  concat(table_name, '(', group_concat(column_name order by ordinal_position), ')')),
               if(max(referenced_table_name) is null, group_concat(column_name order by ordinal_position),
                  concat(max(referenced_table_name), '(', group_concat(referenced_column_name order by ordinal_position), ')'))
        from information_schema.key_column_usage
        where table_schema = database() and (constraint_name = 'PRIMARY' or referenced_table_name is not null)
        group by table_name, constraint_name)");
}

// Kept apart from Kolumny, whose map sorts by name and so loses the position.
TOpisStruktury KolejnoscKolumn(TSLVBazaDanych& baza)
{
    return Opis(baza, R"(
        select table_name, string_agg(column_name, ',' order by ordinal_position)
        from information_schema.columns where table_schema = 'public' group by table_name)",
                R"(
        select table_name, group_concat(column_name order by ordinal_position)
        from information_schema.columns where table_schema = database() group by table_name)");
}

std::set<std::string> Indeksy(TSLVBazaDanych& baza)
{
    std::set<std::string> nazwy;
    // In PostgreSQL a foreign key's conindid names the index of the table it refers to, hence 'f'
    // is no reason to leave an index out. MariaDB has a row for each column of an index, hence
    // distinct.
    for (const auto& [nazwa, tabela] : Opis(baza, R"(
             select i.relname, x.indrelid::regclass from pg_index x join pg_class i on i.oid = x.indexrelid
             where i.relnamespace = 'public'::regnamespace
             and not exists (select * from pg_constraint k where k.conindid = i.oid and k.contype <> 'f'))",
                                            R"(
             select distinct index_name, table_name from information_schema.statistics
             where table_schema = database() and index_name <> 'PRIMARY' and index_name not in (
                 select constraint_name from information_schema.key_column_usage
                 where table_schema = database() and referenced_table_name is not null))"))
        nazwy.insert(nazwa);
    return nazwy;
}

TWierszeTabel WierszeTabel(TSLVBazaDanych& baza)
{
    std::map<std::string, std::string> kolumny;
    // Names come sorted, so towar.skrot and towar.towid make "select t.skrot, t.towid from towar
    // t" wherever the columns stand in the table.
    for (const auto& [nazwa, typ] : Kolumny(baza)) {
        const size_t kropka = nazwa.find('.');
        std::string& lista = kolumny[nazwa.substr(0, kropka)];
        lista += (lista.empty() ? "t." : ", t.") + nazwa.substr(kropka + 1);    // alone, Int1 names a type
    }
    TWierszeTabel wiersze;
    for (const auto& [tabela, lista] : kolumny) {
        const std::string sql = "select " + lista + " from " + tabela + " t";
        wiersze[sql] = Wczytaj(baza, sql);
    }
    return wiersze;
}

std::string ZgubioneWiersze(TSLVBazaDanych& baza, const TWierszeTabel& przed)
{
    std::string zgubione;
    for (const auto& [sql, wiersze] : przed) {
        const std::multiset<std::string> teraz = Wczytaj(baza, sql);
        std::vector<std::string> roznica;
        // A row that stood twice and now stands once is reported once; new rows are not reported.
        // A column added since does no harm, as the statement names its columns, but those it
        // names must still exist.
        std::ranges::set_difference(wiersze, teraz, std::back_inserter(roznica));
        for (const std::string& wiersz : roznica)
            zgubione += sql + ": " + wiersz + "\n";
    }
    return zgubione;
}

std::string Roznice(const TOpisStruktury& jedna, const TOpisStruktury& druga)
{
    std::vector<TOpisStruktury::value_type> roznice;
    // Name and description are compared as a pair, so a changed column gives two lines, one from
    // each side: "towar.skrot varchar(120)" and "towar.skrot varchar(60)".
    std::ranges::set_symmetric_difference(jedna, druga, std::back_inserter(roznice));
    std::string tekst;
    for (const auto& [nazwa, opis] : roznice)
        tekst += nazwa + " " + opis + "\n";
    return tekst;
}

std::string Roznice(const TObrazStruktury& jedna, const TObrazStruktury& druga)
{
    std::vector<std::string> indeksy;
    std::ranges::set_symmetric_difference(jedna.indeksy, druga.indeksy, std::back_inserter(indeksy));
    // A column that only moved shows in kolejnosc alone.
    std::string tekst = Roznice(jedna.kolumny, druga.kolumny) + Roznice(jedna.kolejnosc, druga.kolejnosc) +
                        Roznice(jedna.klucze, druga.klucze);
    for (const std::string& nazwa : indeksy)
        tekst += nazwa + "\n";
    return tekst;
}
