#pragma once
#include "opis_okna.h"

inline namespace slvdb {

// Explanations in the windows about users and passwords.
constexpr TColor niebieski = 14120960;
constexpr TStylNapisu opis{.Kolor = niebieski, .Wyrownanie = taCenter};
constexpr TStylNapisu naglowek{.Kolor = niebieski, .Pogrubiony = true, .Wyrownanie = taCenter};

}    // namespace slvdb
