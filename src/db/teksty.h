#pragma once
#include "tollib/TMLgTools.h"

inline namespace slvdb {

// A text for people of the database object, in the language in use.
inline AnsiString TekstBazy(const char* klucz, const char* polski)
{
    return TMLgTools::GetString("SlvDB_USLVDB", klucz, 0, polski);
}

}    // namespace slvdb
