#pragma once
#include "rtl/AnsiString.h"

struct TSilnik;

// Statements are written once, in the family's own dialect; this fits one to the engine.
AnsiString DostosujPolecenie(const AnsiString& sql, const TSilnik& silnik);

// Passwords stay out of everything that is kept or shown of statements.
bool CzyNazywaHaslo(const AnsiString& tekst);
AnsiString BezHasel(const AnsiString& sql);    // one that names a password loses whatever stands in quotes
