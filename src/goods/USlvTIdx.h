#pragma once
#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "klucze_towarow.h"

inline namespace slvdb {

// Sorts by number, text, name, a further number and an id, in the order of goods texts.
class TSortownik {
public:
    void Dodaj(const TKluczTowaru& klucz, std::string_view nazwa, int numer, int id, uint32_t rzecz);
    std::vector<uint32_t> Posortuj();    // the things that were added
    size_t Ile() const { return FRzeczy.size(); }

private:
    struct TRzecz {
        double Liczba;
        uint64_t Poczatek;    // the first eight bytes of the texts, which decide nearly always
        size_t Od;            // the texts in FTeksty, one byte a letter
        uint32_t Ile;
        int Numer, Id;
        uint32_t Rzecz;
    };
    std::string_view Teksty(const TRzecz& rzecz) const { return {&FTeksty[rzecz.Od], rzecz.Ile}; }

    std::vector<TRzecz> FRzeczy;
    std::string FTeksty;
};

// Puts goods, given by their rows in the columns, into the order of a sort kind: number, text, name, id.
// "postep" hears of every 500 goods, from 0; it may be empty.
void SortujTowary(const TTowary& towary, TSLVSposobSortowaniaTowarow sposob, std::vector<uint32_t>& wiersze,
                  const std::function<void(int ile)>& postep);

// Orders of all goods that are kept ready, so that a long list needs no sorting. They hold positions in the query of
// the buffer, which last longer than rows; "wiersze" tells the row of each position.
class TPorzadkiTowarow {
public:
    using TPorzadek = std::vector<uint32_t>;

    const TPorzadek* Znajdz(TSLVSposobSortowaniaTowarow sposob) const;    // null when it is not kept
    const TPorzadek& Dodaj(const TTowary& towary, std::span<const uint32_t> wiersze, TSLVSposobSortowaniaTowarow sposob,
                           const std::function<void(int ile)>& postep);
    void Usun(TSLVSposobSortowaniaTowarow sposob) { FPorzadki.erase(sposob); }
    void Wyczysc() { FPorzadki.clear(); }

    // Goods at these positions were changed or added.
    void Zmien(const TTowary& towary, std::span<const uint32_t> wiersze, const std::vector<uint32_t>& zmienione);

private:
    std::map<int, TPorzadek> FPorzadki;
};

}    // namespace slvdb
