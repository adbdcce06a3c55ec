#pragma once
#include <algorithm>

#include "USLVERR.h"
#include "polecenie_sql.h"
#include "silniki.h"
#include "tollib/TMOdbcLink.h"
#include "zapytanie.h"

inline namespace slvdb {

// Names of settings, their groups and workstations as the database keeps them.

// Goes behind "column = text", so that different letters make different names on every engine. Letter case counts as
// the engine has it. The kind of engine may be unknown.
inline AnsiString TeSameLitery(const TMCustomDBLink& link, int rodzajBazy, const AnsiString& kolumna,
                               const TWartoscSQL& tekst)
{
    const TSilnik* silnik = ZnajdzSilnik(rodzajBazy);
    return silnik && silnik->teSameLitery ? ZlozSQL(link, silnik->teSameLitery, {KodSQL{kolumna}, tekst}) : "";
}

constexpr int sekundyDoby = 86400;

// From now on other programs that change these settings wait. This one waits as long as a statement may take, and no
// longer than so many seconds.
inline void ZajmijKlucz(TMCustomDBLink& link, const TSilnik& silnik, const AnsiString& klucz,
                        int najdluzej = sekundyDoby)
{
    const auto* const odbc = dynamic_cast<const TMOdbcLink*>(&link);
    const int limit = odbc && odbc->GetQueryTimeout() > 0 ? std::min(odbc->GetQueryTimeout(), najdluzej) : najdluzej;
    try {
        if (LiczbaSQL(link, silnik.zajmijKlucz, {klucz, limit}) == 1)
            return;
    } catch (const EMException& blad) {    // so PostgreSQL tells that the time of a lock is over, or a statement's
        const AnsiString tematy = TematyBledu(blad);
        if (tematy.Find("[55P03]") < 0 && tematy.Find("[57014]") < 0)
            throw;
    }
    throw Exception("Ustawienia nie zostały zapisane w bazie danych, bo zbyt długo zmienia je inny program");
}

// Some engines cut what their column cannot hold, and say nothing.
[[noreturn]] inline void ZglosZaDlugieUstawienie(const AnsiString& nazwa)
{
    throw Exception(AnsiString("Ustawienie \"") + nazwa.Substring(0, 255) +
                    "\" jest za długie i nie zostało zapisane w bazie danych");
}

}    // namespace slvdb
