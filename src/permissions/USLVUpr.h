#pragma once
#include <bitset>
#include <cstddef>

// A kind of permission, 0 to 643, known by its number: TSLVUprawnienie{310}.
enum TSLVUprawnienie : int {};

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
