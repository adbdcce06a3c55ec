#pragma once
#include "towary.h"
#include "warunki_listy.h"

inline namespace slvdb {

// Where the values of a column come from.
enum TZrodloKolumny {
    zPola,         // of the goods: a TPoleTowaru
    zeSlownika,    // the column of that name in a table: a TSlownikTowaru
    zParametru,    // the goods' own value, else that of its category: 0 to 4
    zRabatow,      // word 1 to 3 of Rezerwa2
    zNowosci,      // is it a novelty today?
};

struct TKolumnaListy {
    const char* Nazwa;
    TMFieldType Typ;
    TZrodloKolumny Zrodlo;
    int Ktore;
};

// The columns that a list shows, in their order.
std::vector<TKolumnaListy> WybierzKolumny(const TSLVWarunkiListyTowarow& warunki);

}    // namespace slvdb
