#include <algorithm>
#include <random>
#include <span>

#include "USLVERR.h"
#include "tollib/TxTools.h"
#include "transakcja.h"

namespace {

// MariaDB: another program has changed them since our first look.
constexpr char zmienionyWiersz[] = "MODBCDRV/1020", zmienionaTabela[] = "MODBCDRV/1412";

bool Zawiera(const AnsiString& tekst, std::span<const char* const> oznaki)
{
    const TxTools narzedzie(tekst);
    return std::ranges::any_of(oznaki, [&](const char* oznaka) { return narzedzie.ContainsStr(oznaka, true); });
}

}    // namespace

bool TSLVBazaDanych::CzyJestDeadlock(const AnsiString& tekst)
{
    static constexpr const char* oznaki[] = {
        "deadlock",
        "MODBCDRV/1205",    // Microsoft SQL Server, Adaptive Server; also a lock wait of MariaDB's that lasted too long
        "MODBCDRV/-306",    // SQL Anywhere
        "[40P01]",          // PostgreSQL
        "MODBCDRV/1213",    // MariaDB, MySQL
        zmienionyWiersz, zmienionaTabela,
    };
    return Zawiera(tekst, oznaki);
}

bool TSLVBazaDanych::CzyPowtorzycPoDeadlocku(const Exception* wyjatek)
{
    const auto* blad = dynamic_cast<const EMException*>(wyjatek);
    return blad && CzyJestDeadlock(TematyBledu(*blad));
}

bool slvdb::CzyKolizja(const Exception& blad)
{
    static constexpr const char* oznaki[] = {
        "deadlock",
        "[40001]",          // deadlocks and changes that exclude each other; SQL Server, MariaDB, PostgreSQL
        "[40P01]",          // PostgreSQL's deadlocks
        "MODBCDRV/-306",    // SQL Anywhere
        zmienionyWiersz, zmienionaTabela,
    };
    const auto* znany = dynamic_cast<const EMException*>(&blad);
    const bool odrzuconyWiersz = blad.GetMessage().Find("[23") == 0;    // whose own text may say "deadlock"
    return znany && !odrzuconyWiersz && Zawiera(TematyBledu(*znany), oznaki);
}

void slvdb::PoczekajPoKolizji(int proba)
{
    static thread_local std::minstd_rand losowe{std::random_device{}()};
    Pause(std::uniform_int_distribution(1, 20 << std::min(proba, 5))(losowe));
}
