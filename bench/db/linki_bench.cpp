// A link for a worker thread, borrowed and given back: from the pool, and with a new login each time. The pool may take
// a fiftieth of a login.
#include <benchmark/benchmark.h>

#include "wsparcie/baza.h"

namespace {

void Pozyczka(benchmark::State& stan, TSLVRodzajBazyDanych rodzaj, bool zachowaj)
{
    const TWlasneUstawienia ustawienia;
    const TProbnaBaza sklep(rodzaj);
    sklep.ZapiszPolaczenie("Sklep");
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    Polacz(baza, "Sklep");
    baza.ZwrotSklonowanegoLinku(baza.WypozyczSklonowanyLink(), zachowaj);
    for (auto _ : stan)
        baza.ZwrotSklonowanegoLinku(baza.WypozyczSklonowanyLink(), zachowaj);
}
BENCHMARK_CAPTURE(Pozyczka, PostgreSQL_z_puli, POSTGRESQL_8_0, true)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK_CAPTURE(Pozyczka, PostgreSQL_nowy, POSTGRESQL_8_0, false)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK_CAPTURE(Pozyczka, MariaDB_nowy, MYSQL, false)->Unit(benchmark::kMicrosecond)->UseRealTime();

}    // namespace

BENCHMARK_MAIN();
