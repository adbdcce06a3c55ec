#pragma once
#include "krok.h"

inline namespace slvdb {

// Each range of steps stands in a source of its own, called after its first number.
std::vector<Krok> Kroki1150();
std::vector<Krok> Kroki1210();
std::vector<Krok> Kroki1231();
std::vector<Krok> Kroki1268();
std::vector<Krok> Kroki1308();

// All steps by ascending number.
const std::vector<Krok>& KrokiStruktury();

const Krok* ZnajdzKrok(int modId);    // null when there is none

}    // namespace slvdb
