// A shop brought from structure 7.2 to today's, then its data, by the library; beside the same statements sent by the
// server's own client.
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>

#include "USLVUpgr.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

using TPraca = void (*)(const TProbnaBaza& sklep);

void Nic(const TProbnaBaza&) {}

void UpgradeStruktury(const TProbnaBaza& sklep)
{
    sklep.ZapiszPolaczenie("Sklep");
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    baza.PolaczBezSesji("Sklep");
}

// A head office: 40 shops, each with 2000 articles and 25 users.
void ZalozCentrale(const TProbnaBaza& sklep)
{
    UpgradeStruktury(sklep);
    const auto link = sklep.Polacz();
    const auto liczby = [&](const char* od, const char* ostatnia) {
        return AnsiString(sklep.Rodzaj == MYSQL ? "(select seq as n from seq_" : "(select n from generate_series(") +
               od + (sklep.Rodzaj == MYSQL ? "_to_" : ", ") + ostatnia + (sklep.Rodzaj == MYSQL ? ")" : ") n)");
    };
    const AnsiString sklepy = liczby("1001", "1040") + " s, ", artykuly = liczby("1", "2000") + " a";
    link->ExecSQL(R"(
        insert into Kontrahent (KontrId, Nazwa, EMail, Bank, Rezerwa1, Odbiorca, Dostawca, Producent)
        select n, concat('Sklep ', n), '', '', '', 0, 0, 0 from )" +
                  liczby("1001", "1040") + " s");
    link->ExecSQL("insert into Sklep (SklepId) select n from " + liczby("1001", "1040") + " s");
    link->ExecSQL("insert into SklepArtykul (SklepId, SklepArtId) select s.n, a.n from " + sklepy + artykuly);
    link->ExecSQL(
        "insert into SklepTowar (SklepId, SklepTowId, SklepArtId, Nazwa) select s.n, a.n, a.n, 'Towar' from " + sklepy +
        artykuly);
    link->ExecSQL("insert into UzNaSklep (Identyfikator, Haslo, Nazwisko, Aktywny, NrKasjera) "
                  "select concat('U', n), '', '', 1, 1 from " +
                  liczby("1", "1000") + " u");
}

void UpgradeDanych(const TProbnaBaza& sklep)
{
    sklep.ZapiszPolaczenie("Sklep");
    TSLVBazaDanych baza(typZaplecze, "7.9.131.200", 0);
    Polacz(baza, "Sklep");
    PrzeprowadzUpgradeDanych(baza);
}

// What the library sends, as a script for the client.
void ZapiszSkrypt(const std::string& plik, TSLVRodzajBazyDanych rodzaj, TPraca przygotuj, TPraca praca)
{
    std::ofstream skrypt(plik);
    const std::string koniec = rodzaj == MYSQL ? "$$\n" : ";\n";
    if (rodzaj == MYSQL)
        skrypt << "delimiter $$\n";
    const TProbnaBaza sklep(rodzaj);
    przygotuj(sklep);
    TSterownik polecenia;
    praca(sklep);
    for (const AnsiString& sql : polecenia.Teksty())
        skrypt << (sql[0] == '<' ? sql.Substring(1, sql.Length() - 2) : sql).Utf8() << koniec;    // <begin>, <commit>
}

void Klient(const TProbnaBaza& sklep, const std::string& skrypt)
{
    const auto budowa = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
    const std::string klient =
        sklep.Rodzaj == MYSQL ? "mariadb --default-character-set=utf8mb4 " : "psql -qv ON_ERROR_STOP=1 ";
    const std::string polecenie = ". " + (budowa / "serwery/env").string() + "; " + klient + sklep.Nazwa.Utf8() +
                                  " <'" + skrypt + "' >/dev/null 2>&1";
    if (std::system(polecenie.c_str()) != 0)
        throw std::runtime_error(polecenie);
}

// Only the work is measured, not the making of the shop.
void Mierz(benchmark::State& stan, TPraca przygotuj, const std::function<void(const TProbnaBaza&)>& praca)
{
    const TWlasneUstawienia ustawienia;
    for (auto _ : stan) {
        const TProbnaBaza sklep(static_cast<TSLVRodzajBazyDanych>(stan.range(0)));
        przygotuj(sklep);
        const auto poczatek = std::chrono::steady_clock::now();
        praca(sklep);
        stan.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - poczatek).count());
    }
}

void Biblioteka(benchmark::State& stan, TPraca przygotuj, TPraca praca) { Mierz(stan, przygotuj, praca); }

void KlientSerwera(benchmark::State& stan, TPraca przygotuj, TPraca praca)
{
    const TWlasneUstawienia ustawienia;
    const std::string skrypt = ustawienia.Folder.Natywna("upgrade.sql");
    ZapiszSkrypt(skrypt, static_cast<TSLVRodzajBazyDanych>(stan.range(0)), przygotuj, praca);
    Mierz(stan, przygotuj, [&](const TProbnaBaza& sklep) { Klient(sklep, skrypt); });
}

void NaSerwerach(benchmark::internal::Benchmark* pomiar)
{
    pomiar->Arg(POSTGRESQL_8_0)->Arg(MYSQL)->UseManualTime()->Iterations(7)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(Biblioteka, struktura, Nic, UpgradeStruktury)->Apply(NaSerwerach);
BENCHMARK_CAPTURE(KlientSerwera, struktura, Nic, UpgradeStruktury)->Apply(NaSerwerach);
BENCHMARK_CAPTURE(Biblioteka, dane, ZalozCentrale, UpgradeDanych)->Apply(NaSerwerach);
BENCHMARK_CAPTURE(KlientSerwera, dane, ZalozCentrale, UpgradeDanych)->Apply(NaSerwerach);

}    // namespace

BENCHMARK_MAIN();
