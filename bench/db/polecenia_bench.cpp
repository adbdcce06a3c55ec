// A short statement on a plain link, and through the routing of a database object, the engine's own work left out.
// The routing may add 5 microseconds.
#include <benchmark/benchmark.h>

#include "USLVDB.h"
#include "rtl/Seams.h"
#include "tollib/Driver.h"

namespace {

// Answers at once.
class TPustePolaczenie : public TMDriverConnection {
    // Reading leaves the rows untouched, so no time goes into fetching.
    struct TWynik : TMDriverResult {
        void Read(TMRows*) override {}
    };
    // All four cases report this same name; they differ only in what rodzaj sets below.
    AnsiString EngineName() const override { return "PostgreSQL"; }
    bool IsDead() override { return false; }
    void BeginTransaction() override {}
    void EndTransaction(bool) override {}
    std::unique_ptr<TMDriverResult> Execute(const AnsiString&, const TMParams*, int) override
    {
        // A new result for each statement, so one small allocation is part of the time in every
        // case.
        return std::make_unique<TWynik>();
    }
    void ExecuteRows(const AnsiString&, const TMRows&, int) override {}
};

// A negative rodzaj leaves the link as constructed, which gives the figure to compare the others
// with; any other value is a TSLVRodzajBazyDanych.
void Polecenie(benchmark::State& state, int rodzaj)
{
    // Both substitutes must be in place before Open, and as locals they outlast baza, which is
    // declared after them.
    const TSubstitute sterownik(Seams::DatabaseDriver,
                                [](const AnsiString&, int) { return std::make_unique<TPustePolaczenie>(); });
    const TSubstitute sekret(Seams::Secret, [](const AnsiString&) { return AnsiString("x"); });
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    if (rodzaj >= 0) {
        baza.FRodzajBazyDanych = static_cast<TSLVRodzajBazyDanych>(rodzaj);
        baza.PrzygotujLinkPrzedPolaczeniem(baza.FLinkGlowny.get());
    }
    // Opened before the loop, so connecting is not timed.
    baza.FLinkGlowny->Open();
    const AnsiString sql =
        "update Towar set CenaDet = 12.50, Zmiana = getdate() where TowId = 123 and Nazwa like 'Mleko%'";
    for (auto _ : state)
        baza.ExecSQL(sql);
}
BENCHMARK_CAPTURE(Polecenie, bez_trasowania, -1);
BENCHMARK_CAPTURE(Polecenie, SQLServer, MSSQLSERVER);
BENCHMARK_CAPTURE(Polecenie, PostgreSQL, POSTGRESQL_8_0);
BENCHMARK_CAPTURE(Polecenie, MariaDB, MYSQL);

}    // namespace

BENCHMARK_MAIN();
