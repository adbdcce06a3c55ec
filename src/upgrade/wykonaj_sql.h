#pragma once
#include <initializer_list>

#include "USLVDB.h"
#include "silniki.h"

// A statement with {0}, {1} ... where the values go.
inline void WykonajZKawalkow(TSLVBazaDanych& baza, const char* sql, std::initializer_list<AnsiString> wartosci)
{
    baza.ExecSQL(WstawDoSQL(sql, wartosci));
}
