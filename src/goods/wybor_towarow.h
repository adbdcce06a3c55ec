#pragma once
#include "pamiec_towarow.h"
#include "warunki_listy.h"

inline namespace slvdb {

// Goods that meet all conditions, as rows of the columns in the order of their ids. The buffer is locked. Closures of
// the program get the fields of its query, which stands on the goods.
std::vector<uint32_t> WybierzTowary(const TPamiecTowarow& towary, const TSLVWarunkiListyTowarow& warunki);

// Articles are chosen by the filters on their names alone.
bool CzyBracArtykul(const TList* filtry, std::string_view nazwa);

}    // namespace slvdb
