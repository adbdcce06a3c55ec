#pragma once
#include <array>
#include <string_view>

#include "towary.h"

// How a list of goods is ordered, 0 to 86: the row of the table in sposoby_sortowania.cpp. Any other number acts as 0,
// which leaves the order to the goods' ids.
enum TSLVSposobSortowaniaTowarow : int {};
constexpr int sposobowSortowania = 87;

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
int PrecyzjaSortowania(
    TSLVSposobSortowaniaTowarow sposob);    // decimals of the number that count; -1: none is compared

// The four lowest prices at which a goods was sold, kept as one text; what is unreadable or negative counts as 0.
std::array<double, 4> NajnizszeCenySprzedazy(std::string_view tekst);

}    // namespace slvdb
