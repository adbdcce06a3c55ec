#pragma once
#include <optional>

#include "pola_towaru.h"
#include "tollib/TMRows.h"

inline namespace slvdb {

// The tables that give names to ids of a goods.
enum TSlownikTowaru : int { slownikAsort, slownikJM, slownikJMCenyJednostkowej, slownikKategoria, slownikKraj };

// The goods in memory, as conditions, sort keys and filters read them: straight from the columns, each of which holds
// its values in the kind of its field. Made for loops over all goods. The buffer's lock must be held.
//     if (towary[poleAktywny].GetInteger(wiersz) != 0 && towary[poleCenaDet].GetFloat(wiersz) < 5) ...
// A "wiersz" is a place in the columns, not the place of a goods in a list; it holds until the next refresh.
class TTowary {
public:
    virtual ~TTowary() = default;

    const TMColumn& operator[](TPoleTowaru pole) const { return (*FKolumny)[static_cast<size_t>(pole)]; }

    // Where the goods' entry stands among the names of that table, countries among their ids; -1: it has none, or an
    // unknown one.
    virtual int MiejsceWSlowniku(TSlownikTowaru slownik, size_t wiersz) const = 0;
    // Of the parameter that the user put into the column 0 to 4: the goods' own value, else that of its category.
    virtual std::optional<int> WartoscParametru(int kolumna, size_t wiersz) const = 0;

protected:
    const TMRows* FKolumny = nullptr;
};

}    // namespace slvdb
