#pragma once
#include <initializer_list>
#include <optional>

#include "USLVDB.h"

inline namespace slvdb {

// Single settings of the table Konfig, within the caller's transaction. Whole groups:
// TSLVBazaDanych::WczytajKonfiguracje.
struct TUstawienie {
    const char *grupa, *nazwa;
};

std::optional<AnsiString> OdczytajUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie);    // none: not set
int OdczytajLiczbe(TSLVBazaDanych& baza, const TUstawienie& ustawienie, int domyslna);    // also for other texts
void ZapiszUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie, const AnsiString& wartosc);
// For who knows whether it is set: the first adds one that is missing, the second changes one that is there.
void DodajUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie, const AnsiString& wartosc);
void ZmienUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie, const AnsiString& wartosc);
void UsunUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie);

// A new setting starts with the value of an older one; it keeps its own when it is set already.
struct TKopiaUstawienia {
    TUstawienie skad, dokad;
};
void KopiujUstawienia(TSLVBazaDanych& baza, std::initializer_list<TKopiaUstawienia> kopie);

}    // namespace slvdb
