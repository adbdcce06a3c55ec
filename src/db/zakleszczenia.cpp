#include <algorithm>
#include <iterator>

#include "USLVDB.h"
#include "USLVERR.h"
#include "tollib/TxTools.h"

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
