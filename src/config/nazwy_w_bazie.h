#pragma once
#include "polecenie_sql.h"
#include "rtl/Exceptions.h"
#include "silniki.h"

// Names of settings, their groups and workstations as the database keeps them.

// Goes behind "column = text", so that different letters make different names on every engine. Letter case counts as
// the engine has it. The kind of engine may be unknown.
inline AnsiString TeSameLitery(const TMCustomDBLink& link, int rodzajBazy, const AnsiString& kolumna,
                               const TWartoscSQL& tekst)
{
    const TSilnik* silnik = ZnajdzSilnik(rodzajBazy);
    return silnik && silnik->teSameLitery ? ZlozSQL(link, silnik->teSameLitery, {KodSQL{kolumna}, tekst}) : "";
}

// Some engines cut what their column cannot hold, and say nothing.
[[noreturn]] inline void ZglosZaDlugieUstawienie(const AnsiString& nazwa)
{
    throw Exception(AnsiString("Ustawienie \"") + nazwa.Substring(0, 255) +
                    "\" jest za długie i nie zostało zapisane w bazie danych");
}
