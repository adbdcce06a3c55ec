// A login corrects one set, and programs ask for kinds all the time: 50 microseconds and 10 nanoseconds are the limits.
#include <benchmark/benchmark.h>

#include "USLVUpr.h"

namespace {

TSLVUprawnienia Wszystkie()
{
    TSLVUprawnienia zbior;
    for (int i = 0; i < liczbaUprawnien; ++i)
        zbior << TSLVUprawnienie{i};
    return zbior;
}

void PoprawienieZbioru(benchmark::State& state)
{
    const TSLVUprawnienia wszystkie = Wszystkie();
    for (auto _ : state) {
        TSLVUprawnienia zbior = wszystkie;
        benchmark::DoNotOptimize(LogiczniePoprawUprawnienia(zbior, nullptr));
    }
}
BENCHMARK(PoprawienieZbioru);

void PytanieORodzaj(benchmark::State& state)
{
    const TSLVUprawnienia zbior = Wszystkie();
    int rodzaj = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(zbior.Contains(TSLVUprawnienie{rodzaj}));
        rodzaj = rodzaj < liczbaUprawnien ? rodzaj + 1 : 0;
    }
}
BENCHMARK(PytanieORodzaj);

}    // namespace

BENCHMARK_MAIN();
