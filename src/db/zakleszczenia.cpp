#include <algorithm>
#include <iterator>
#include <random>

#include "USLVERR.h"
#include "tollib/TxTools.h"
#include "transakcja.h"

bool TSLVBazaDanych::CzyJestDeadlock(const AnsiString& tekst)
{
    static constexpr const char* oznaki[] = {
        "deadlock",
        "MODBCDRV/1205",    // Microsoft SQL Server, Adaptive Server
        "MODBCDRV/-306",    // SQL Anywhere
        "[40P01]",          // PostgreSQL
        "MODBCDRV/1213",    // MariaDB, MySQL
    };
    const TxTools narzedzie(tekst);
    return std::ranges::any_of(oznaki, [&](const char* oznaka) { return narzedzie.ContainsStr(oznaka, true); });
}

bool TSLVBazaDanych::CzyPowtorzycPoDeadlocku(const Exception* wyjatek)
{
    const auto* blad = dynamic_cast<const EMException*>(wyjatek);
    return blad && CzyJestDeadlock(TematyBledu(*blad));
}

namespace {

bool CzyKolizja(const EMException& blad) { return TxTools(TematyBledu(blad)).ContainsStr("[40001]", true); }

void PoczekajLosowo(int proba)
{
    static thread_local std::minstd_rand losowe{std::random_device{}()};
    Pause(std::uniform_int_distribution(1, 20 << proba)(losowe));
}

}    // namespace

void transakcje::PowtarzajPoKolizji(const std::function<void()>& praca)
{
    constexpr int powtorzenia = 5;
    for (int proba = 0;; ++proba)
        try {
            return praca();
        } catch (const EMException& blad) {
            if (proba == powtorzenia || !CzyKolizja(blad))
                throw;
            PoczekajLosowo(proba);
        }
}
