#pragma once
#include "rtl/AnsiString.h"
#include "tollib/SqlScanner.h"

class TMParams;

inline namespace slvdb {

struct TSilnik;

// Statements are written once, in the family's own dialect; this fits one to the engine.
AnsiString DostosujPolecenie(const AnsiString& sql, const TSilnik& silnik);

// Passwords, card codes and tokens stay out of everything that is kept or shown of statements.
bool CzyNazywaHaslo(const AnsiString& tekst, const TMParams* parametry = nullptr);
// A statement that names one loses its texts and numbers.
AnsiString BezHasel(const AnsiString& sql, TSqlSyntax skladnia, const TMParams* parametry = nullptr);
// Where a server's message begins to quote the statement; -1: nowhere.
int PoczatekCytatu(const AnsiString& komunikat);

}    // namespace slvdb
