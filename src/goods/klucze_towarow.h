#pragma once
#include <array>
#include <string_view>

#include "sposoby_sortowania.h"
#include "towary.h"

inline namespace slvdb {

// What stands first in an order of goods; after it come the name and the id. Equal numbers are equal to the last bit.
struct TKluczTowaru {
    double Liczba = 0;
    std::string_view Tekst;    // of the goods itself: use it before the next refresh
};
// Allocates nothing.
TKluczTowaru KluczTowaru(const TTowary& towary, size_t wiersz, TSLVSposobSortowaniaTowarow sposob);

// Where goods go by a table of names, such as categories: the field with its id; else polaTowaruRazem.
TPoleTowaru PoleSlownika(TSLVSposobSortowaniaTowarow sposob);
// Decimals of the number that count; -1: none is compared.
int PrecyzjaSortowania(TSLVSposobSortowaniaTowarow sposob);

// The four lowest prices at which a goods was sold, kept as one text; what is unreadable or negative counts as 0.
std::array<double, 4> NajnizszeCenySprzedazy(std::string_view tekst);

}    // namespace slvdb
