#pragma once
#include "rtl/AnsiString.h"

inline namespace slvdb {

// Coding of users' passwords. What is coded is the normalised password: without Polish letters and blanks around it, in
// upper case where letter case doesn't count, cut to the greatest length (at least 8).

// Replaces the password by its normalised form and returns its strength, 0 to 5.
int NormalizujHaslo(AnsiString& haslo, bool wielkoscLiter, int maksDlugosc);

// The coded form fits one identifier, in any letter case.
AnsiString ZaszyfrujHaslo(const AnsiString& identyfikator, AnsiString haslo, const AnsiString& klucz,
                          bool wielkoscLiter, int maksDlugosc);
AnsiString OdszyfrujHaslo(const AnsiString& identyfikator, const AnsiString& zakodowane, const AnsiString& klucz,
                          bool& powodzenie);

// Any text as it stands, under two keys, whose Polish letters don't count. Blanks around it are lost. What wasn't coded
// under these keys comes back empty.
AnsiString ZaszyfrujTekst(const AnsiString& tekst, const AnsiString& klucz1, const AnsiString& klucz2);
AnsiString OdszyfrujTekst(const AnsiString& zakodowany, const AnsiString& klucz1, const AnsiString& klucz2);

// Eight capital letters that follow from the three texts.
AnsiString WyliczHaslo(const AnsiString& dane, const AnsiString& klucz1, const AnsiString& klucz2);

}    // namespace slvdb
