// Reading and writing goods through the library, each beside plain ODBC calls with bound columns and row arrays.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cstdio>
#include <stdexcept>
#include <vector>

#include "odbc_wprost.h"
#include "tollib/TKMQuery.h"
#include "tollib/TMUpdate.h"
#include "wsparcie/serwery.h"

namespace {

// wysylane must be a multiple of wBloku, as PisanieWprost sends whole blocks, 50 of them here. The
// numbers in the texts of Dane have to agree with wiersze.
constexpr int wiersze = 200'000, wysylane = 50'000, wBloku = 1000;

// One engine's statements: the table to read, its contents, and the table to write to. The tables
// are temporary, so only the connection that created them sees them, and each benchmark does all
// its work on one.
struct TSerwer {
    TSLVRodzajBazyDanych Rodzaj;
    const char *Tabela, *Dane, *Nowa;
};
// The same columns and rows in two dialects. Row 3 gets the code 5903, the price 1.11 and no
// Uwagi, as every third row has null there. The registrations at the end count on PostgreSQL being
// first and MariaDB second.
const TSerwer serwery[] = {
    {POSTGRESQL_8_0,
     "create temporary table Towar (TowId numeric(9) primary key, GrupaId numeric(9), Kod varchar(20), Nazwa "
     "varchar(40), "
     "Opis varchar(255), CenaDet numeric(16, 4), Stan numeric(16, 4), Stawka numeric(9), Zmiana timestamp, "
     "Aktywny numeric(1), Waga float8, Uwagi varchar(120))",
     "insert into Towar select i, i % 50, '590' || i, 'Półka i towar ' || i, 'Opis towaru numer ' || i, i * 0.37, i % "
     "1000, "
     "23, timestamp '2020-01-01' + i * interval '1 minute', 1, i / 7.0, case when i % 3 > 0 then 'Uwagi ' || i end "
     "from generate_series(1, 200000) i",
     "create temporary table Nowy (Id numeric(9), Nazwa varchar(40), Cena numeric(16, 4), Zmiana timestamp)"},
    {MYSQL,
     "create temporary table Towar (TowId numeric(9) primary key, GrupaId numeric(9), Kod varchar(20), Nazwa "
     "varchar(40), "
     "Opis varchar(255), CenaDet numeric(16, 4), Stan numeric(16, 4), Stawka numeric(9), Zmiana datetime(3), "
     "Aktywny numeric(1), Waga double, Uwagi varchar(120))",
     "insert into Towar select seq, seq % 50, concat('590', seq), concat('Półka i towar ', seq), "
     "concat('Opis towaru numer ', seq), seq * 0.37, seq % 1000, 23, timestamp('2020-01-01') + interval seq minute, 1, "
     "seq / 7.0, case when seq % 3 > 0 then concat('Uwagi ', seq) end from seq_1_to_200000",
     "create temporary table Nowy (Id numeric(9), Nazwa varchar(40), Cena numeric(16, 4), Zmiana datetime)"},
};

// Places for one column or parameter, a block of rows long.
struct TKolumna {
    // Typ is the type in memory and TypSql the one on the server. Only writing uses TypSql, so the
    // reading benchmark leaves it 0.
    SQLSMALLINT Typ, TypSql;
    // Bytes for one row. It must stay declared before Wartosci, whose initializer multiplies it by
    // the block.
    size_t Szerokosc;
    std::vector<char> Wartosci = std::vector<char>(Szerokosc * wBloku);
    // Lengths in bytes, one for each row. For numbers and dates the zeros may stay, as ODBC
    // ignores the length of fixed types unless it marks a null.
    std::vector<SQLLEN> Dlugosci = std::vector<SQLLEN>(wBloku);
};

void CzytanieWprost(benchmark::State& stan, const TSerwer& serwer)
{
    const TProbnaBaza baza(serwer.Rodzaj, TProbnaBaza::pusta);
    TOdbc odbc(baza);
    odbc.Wykonaj(serwer.Tabela);
    odbc.Wykonaj(serwer.Dane);
    // One entry for each column of Towar, in the table's order. Texts get two bytes a character
    // and a closing zero: varchar(20) takes 41, varchar(255) takes 511. A new column in Tabela
    // needs its entry here.
    std::vector<TKolumna> kolumny = {
        {SQL_C_SLONG, 0, 4},           {SQL_C_SLONG, 0, 4},  {SQL_C_CHAR, 0, 41},  {SQL_C_CHAR, 0, 81},
        {SQL_C_CHAR, 0, 511},          {SQL_C_DOUBLE, 0, 8}, {SQL_C_DOUBLE, 0, 8}, {SQL_C_SLONG, 0, 4},
        {SQL_C_TYPE_TIMESTAMP, 0, 16}, {SQL_C_SLONG, 0, 4},  {SQL_C_DOUBLE, 0, 8}, {SQL_C_CHAR, 0, 241},
    };
    for (auto _ : stan) {
        const SQLHSTMT polecenie = odbc.Polecenie();
        TOdbc::Sprawdz(SQLExecDirect(polecenie, TOdbc::Znaki("select * from Towar"), SQL_NTS));
        SQLULEN ile = 0;
        size_t razem = 0;
        // Rows arrive in blocks of 1000 straight into the vectors of kolumny, which keep their
        // size and so their addresses through all rounds.
        SQLSetStmtAttr(polecenie, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<SQLPOINTER>(wBloku), 0);
        SQLSetStmtAttr(polecenie, SQL_ATTR_ROWS_FETCHED_PTR, &ile, 0);
        for (size_t i = 0; i < kolumny.size(); i++)
            SQLBindCol(polecenie, static_cast<SQLUSMALLINT>(i + 1), kolumny[i].Typ, kolumny[i].Wartosci.data(),
                       static_cast<SQLLEN>(kolumny[i].Szerokosc), kolumny[i].Dlugosci.data());
        // 200 full fetches, and one more that reports no data.
        while (SQL_SUCCEEDED(SQLFetch(polecenie)))
            razem += ile;
        if (razem != wiersze)
            stan.SkipWithError("missing rows");
        SQLFreeHandle(SQL_HANDLE_STMT, polecenie);
    }
}

// The same reading through TKMQuery, with the memory it holds compared to the bare size of the
// values.
void CzytanieZapytaniem(benchmark::State& stan, const TSerwer& serwer)
{
    const TProbnaBaza baza(serwer.Rodzaj, TProbnaBaza::pusta);
    const auto polaczenie = baza.Polacz();
    TMOdbcLink& link = *polaczenie;
    link.ExecSQL(serwer.Tabela);
    link.ExecSQL(serwer.Dane);
    TKMQuery zapytanie;
    zapytanie.SetLink(&link);
    zapytanie.SetSQL("select * from Towar");
    size_t pamiec = 0;
    for (auto _ : stan) {
        // Drops the rows of the previous round before the memory is measured; otherwise the
        // difference would not show what one open result takes. Close and the measuring are timed
        // along with Open.
        zapytanie.Close();
        const size_t przed = mallinfo2().uordblks + mallinfo2().hblkhd;
        zapytanie.Open();
        pamiec = mallinfo2().uordblks + mallinfo2().hblkhd - przed;
        if (zapytanie.GetCount() != wiersze)
            stan.SkipWithError("missing rows");
    }
    // Four bytes for an integer, eight for a number or date, one for each character.
    size_t wartosci = 0;
    // Goes through the result still open from the last round, outside the timed loop. A null
    // number counts as its full 4 or 8 bytes, a null text only as the length of its string.
    for (zapytanie.First(); !zapytanie.GetEnd(); zapytanie.Next())
        for (int i = 0; i < zapytanie.GetFields().GetCount(); i++) {
            const TMField& pole = *zapytanie.GetFields(i);
            wartosci += pole.GetType() == ftInteger ? 4
                        : pole.GetType() == ftText  ? static_cast<size_t>(pole.GetAsString().Length())
                                                    : 8;
        }
    stan.counters["held/values"] = static_cast<double>(pamiec) / static_cast<double>(wartosci);
}

void PisanieWprost(benchmark::State& stan, const TSerwer& serwer)
{
    const TProbnaBaza baza(serwer.Rodzaj, TProbnaBaza::pusta);
    TOdbc odbc(baza);
    odbc.Wykonaj(serwer.Nowa);
    // The columns of Nowy. The 40 bytes for a name are enough: the longest, "Towar 49999", takes
    // 11 and the closing zero.
    std::vector<TKolumna> kolumny = {
        {SQL_C_SLONG, SQL_INTEGER, 4},
        {SQL_C_CHAR, SQL_VARCHAR, 40},
        {SQL_C_DOUBLE, SQL_DOUBLE, 8},
        {SQL_C_TYPE_TIMESTAMP, SQL_TYPE_TIMESTAMP, 16},
    };
    for (auto _ : stan) {
        // Empties the table, so that each round inserts into the same state. The delete is timed
        // here and in PisaniePaczka alike.
        odbc.Wykonaj("delete from Nowy");
        for (int od = 0; od < wysylane; od += wBloku) {
            // Fills one block in place, column by column, as the driver will read it: row i of a
            // column starts at i times its width.
            for (int i = 0; i < wBloku; i++) {
                reinterpret_cast<SQLINTEGER*>(kolumny[0].Wartosci.data())[i] = od + i;
                // sprintf returns the number of bytes written, which is the length ODBC needs. For
                // od = 1000 and i = 2 "Towar 1002" goes to byte 80 with length 10.
                kolumny[1].Dlugosci[static_cast<size_t>(i)] =
                    std::sprintf(&kolumny[1].Wartosci[static_cast<size_t>(i) * 40], "Towar %d", od + i);
                reinterpret_cast<double*>(kolumny[2].Wartosci.data())[i] = i / 4.0;
                reinterpret_cast<SQL_TIMESTAMP_STRUCT*>(kolumny[3].Wartosci.data())[i] = {2024, 2, 29, 10, 0, 0, 0};
            }
            // One transaction for each block; Autocommit(true) below commits it.
            odbc.Autocommit(false);
            const SQLHSTMT polecenie = odbc.Polecenie();
            // Makes a single execution insert the whole block, one row for each set of parameters.
            SQLSetStmtAttr(polecenie, SQL_ATTR_PARAMSET_SIZE, reinterpret_cast<SQLPOINTER>(wBloku), 0);
            for (size_t i = 0; i < kolumny.size(); i++)
                SQLBindParameter(polecenie, static_cast<SQLUSMALLINT>(i + 1), SQL_PARAM_INPUT, kolumny[i].Typ,
                                 kolumny[i].TypSql, i == 3 ? 23 : 40, i == 3 ? 3 : 0, kolumny[i].Wartosci.data(),
                                 static_cast<SQLLEN>(kolumny[i].Szerokosc), kolumny[i].Dlugosci.data());
            TOdbc::Sprawdz(SQLExecDirect(polecenie, TOdbc::Znaki("insert into Nowy values (?, ?, ?, ?)"), SQL_NTS));
            SQLFreeHandle(SQL_HANDLE_STMT, polecenie);
            odbc.Autocommit(true);
        }
    }
}

// The same 50,000 rows through TMUpdate, with named parameters set one by one for each row.
void PisaniePaczka(benchmark::State& stan, const TSerwer& serwer)
{
    const TProbnaBaza baza(serwer.Rodzaj, TProbnaBaza::pusta);
    const auto polaczenie = baza.Polacz();
    TMOdbcLink& link = *polaczenie;
    // The same block length as in PisanieWprost, so that the two stay comparable.
    link.SetBulkParArrayLen(wBloku);
    link.ExecSQL(serwer.Nowa);
    TMUpdate paczka;
    paczka.SetLink(&link);
    paczka.SetSQL("insert into Nowy values (:Id, :Nazwa, :Cena, :Zmiana)");
    for (auto _ : stan) {
        link.ExecSQL("delete from Nowy");
        paczka.BeginUpdate();
        for (int i = 0; i < wysylane; i++) {
            // Parameters are looked up by name for every row, so that cost belongs to the measured
            // time.
            paczka.ParamByName("Id")->SetAsInteger(i);
            paczka.ParamByName("Nazwa")->SetAsString(AnsiString("Towar ") + ToText(i));
            paczka.ParamByName("Cena")->SetAsFloat(i / 4.0);
            paczka.ParamByName("Zmiana")->SetAsDateTime(45351.5);
            paczka.ExecSQL();
        }
        paczka.Fetch();
        paczka.EndUpdate();
    }
}

// Plain calls and library stand in pairs for each engine, so that neighbouring results can be
// compared. The index must fit the engine in the name: 0 is PostgreSQL, 1 MariaDB.
BENCHMARK_CAPTURE(CzytanieWprost, PostgreSQL, serwery[0])->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CzytanieZapytaniem, PostgreSQL, serwery[0])->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CzytanieWprost, MariaDB, serwery[1])->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CzytanieZapytaniem, MariaDB, serwery[1])->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PisanieWprost, PostgreSQL, serwery[0])->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PisaniePaczka, PostgreSQL, serwery[0])->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PisanieWprost, MariaDB, serwery[1])->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PisaniePaczka, MariaDB, serwery[1])->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
