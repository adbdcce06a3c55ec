#pragma once
#include <bitset>
#include <cstddef>

#include "rtl/AnsiString.h"

// A kind of permission, known by its number: TSLVUprawnienie{310}. Those that the library itself asks for have names.
enum TSLVUprawnienie : int {
    uprawnienieAdministracja = 0,    // of users and permissions
    uprawnienieNarzedzieSQL = 41,
    uprawnienieLogowanie = 60,    // in the programs of the back office
};

constexpr int liczbaUprawnien = 644;

// What a user may do: a set of kinds. A value outside the kinds is never held; adding one changes nothing.
class TSLVUprawnienia {
public:
    TSLVUprawnienia& operator<<(TSLVUprawnienie rodzaj) { return Ustaw(rodzaj, true); }
    TSLVUprawnienia& operator>>(TSLVUprawnienie rodzaj) { return Ustaw(rodzaj, false); }
    bool Contains(TSLVUprawnienie rodzaj) const { return CzyRodzaj(rodzaj) && FRodzaje[static_cast<size_t>(rodzaj)]; }
    TSLVUprawnienia& Clear()
    {
        FRodzaje.reset();
        return *this;
    }
    bool Empty() const { return FRodzaje.none(); }
    bool operator==(const TSLVUprawnienia& inne) const = default;

private:
    static bool CzyRodzaj(int rodzaj) { return rodzaj >= 0 && rodzaj < liczbaUprawnien; }
    TSLVUprawnienia& Ustaw(TSLVUprawnienie rodzaj, bool jest)
    {
        if (CzyRodzaj(rodzaj))
            FRodzaje[static_cast<size_t>(rodzaj)] = jest;
        return *this;
    }

    std::bitset<liczbaUprawnien> FRodzaje;
};

inline namespace slvdb {

// The kind's name in the language in use; empty for a kind that has none.
AnsiString NazwaUprawnienia(TSLVUprawnienie rodzaj);

// The cashier's and the user's role, 1 to 4, travel inside the set, each as two kinds. Other numbers are moved into
// range.
int DekodujRoleKasjeraZUprawnien(TSLVUprawnienia zbior);
void ZakodujRoleKasjeraDoUprawnien(TSLVUprawnienia& zbior, int rola);
int DekodujRoleUzytkownikaZUprawnien(TSLVUprawnienia zbior);
void ZakodujRoleUzytkownikaDoUprawnien(TSLVUprawnienia& zbior, int rola);

// Whoever holds nothing but such kinds works at the tills only and doesn't log in to the back office.
bool CzyToJestUprawnienieKasowe(TSLVUprawnienie rodzaj);
// May any trading partner be added who could be a company, or a private person?
bool CzySaUprawnieniaDoDodawaniaPotencjalnieFirmy(const TSLVUprawnienia& zbior);
bool CzySaUprawnieniaDoDodawaniaPotencjalnieOsoby(const TSLVUprawnienia& zbior);

// Makes the set consistent: a broad kind brings its parts, a kind without the one it needs goes. Returns the kinds
// whose state was decided here, changed or not, so that a dialog can lock them. The previous set, or null, is the one
// before the user's last change.
TSLVUprawnienia LogiczniePoprawUprawnienia(TSLVUprawnienia& zbior, const TSLVUprawnienia* poprzedni);

}    // namespace slvdb
