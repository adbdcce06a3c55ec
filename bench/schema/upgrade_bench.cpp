// A shop brought from structure 7.2 to today's by the library, beside the same statements sent by the server's own
// client.
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>

#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

void Upgrade(const TProbnaBaza& sklep)
{
    sklep.ZapiszPolaczenie("Sklep");
    TSLVBazaDanych baza(3, "7.9.1.0", 0);
    baza.PolaczBezSesji("Sklep");
}

// What the library sends, as a script for the client.
std::string Skrypt(TSLVRodzajBazyDanych rodzaj)
{
    const std::string plik = std::filesystem::temp_directory_path() / ("upgrade" + std::to_string(rodzaj) + ".sql");
    std::ofstream skrypt(plik);
    const std::string koniec = rodzaj == MYSQL ? "//\n" : ";\n";
    if (rodzaj == MYSQL)
        skrypt << "delimiter //\n";
    const TProbnaBaza sklep(rodzaj);
    TSterownik polecenia;
    Upgrade(sklep);
    for (const AnsiString& sql : polecenia.Teksty())
        skrypt << (sql[0] == '<' ? sql.Substring(1, sql.Length() - 2) : sql).Utf8() << koniec;    // <begin>, <commit>
    return plik;
}

void Klient(const TProbnaBaza& sklep, const std::string& skrypt)
{
    const auto budowa = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
    const std::string klient =
        sklep.Rodzaj == MYSQL ? "mariadb --default-character-set=utf8mb4 " : "psql -qv ON_ERROR_STOP=1 ";
    const std::string polecenie = ". " + (budowa / "serwery/env").string() + "; " + klient + sklep.Nazwa.Utf8() + " <" +
                                  skrypt + " >/dev/null 2>&1";
    if (std::system(polecenie.c_str()) != 0)
        throw std::runtime_error(polecenie);
}

// Only the work is measured, not the making of the shop.
void Mierz(benchmark::State& stan, const std::function<void(const TProbnaBaza&)>& praca)
{
    const TWlasneUstawienia ustawienia;
    for (auto _ : stan) {
        const TProbnaBaza sklep(static_cast<TSLVRodzajBazyDanych>(stan.range(0)));
        const auto poczatek = std::chrono::steady_clock::now();
        praca(sklep);
        stan.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - poczatek).count());
    }
}

void Biblioteka(benchmark::State& stan) { Mierz(stan, Upgrade); }

void KlientSerwera(benchmark::State& stan)
{
    const TWlasneUstawienia ustawienia;
    const std::string skrypt = Skrypt(static_cast<TSLVRodzajBazyDanych>(stan.range(0)));
    Mierz(stan, [&](const TProbnaBaza& sklep) { Klient(sklep, skrypt); });
    std::filesystem::remove(skrypt);
}

BENCHMARK(Biblioteka)->Arg(POSTGRESQL_8_0)->Arg(MYSQL)->UseManualTime()->Iterations(7)->Unit(benchmark::kMillisecond);
BENCHMARK(KlientSerwera)
    ->Arg(POSTGRESQL_8_0)
    ->Arg(MYSQL)
    ->UseManualTime()
    ->Iterations(7)
    ->Unit(benchmark::kMillisecond);

}    // namespace

BENCHMARK_MAIN();
