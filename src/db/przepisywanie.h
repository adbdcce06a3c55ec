#pragma once
#include "rtl/AnsiString.h"
#include "skaner_sql.h"

struct TSilnik;

// Statements are written once, in the family's own dialect; this fits one to the engine.
AnsiString DostosujPolecenie(const AnsiString& sql, const TSilnik& silnik);

// Passwords, card codes and tokens stay out of everything that is kept or shown of statements.
bool CzyNazywaHaslo(const AnsiString& tekst);
// The statement without its texts and numbers.
AnsiString BezWartosci(const AnsiString& sql, TSkladniaSQL skladnia);
// The same for a statement that names a secret; others stay as they are.
AnsiString BezHasel(const AnsiString& sql, TSkladniaSQL skladnia);
