// A small shop's database, for tests and for trying the library out.
#pragma once
#include <vector>

#include "rodzaj_bazy.h"
#include "rtl/AnsiString.h"

namespace SklepPrzykladowy {

// Statements for an empty database, as texts for one engine kind. Run them on a connection that is closed afterwards.
std::vector<AnsiString> Tabele(TSLVRodzajBazyDanych rodzaj);     // as they stand before the upgrade
std::vector<AnsiString> Wiersze(TSLVRodzajBazyDanych rodzaj);
std::vector<AnsiString> WierszePoUpgradzie(TSLVRodzajBazyDanych rodzaj);    // for tables that the upgrade creates

}
