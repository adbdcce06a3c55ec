#pragma once
#include <map>
#include <memory>
#include <vector>

#include "rtl/AnsiString.h"

class TMCustomDataSet;

// From a goods' id to the row that holds it, in ascending order of the ids. Null pointers are allowed for the answers.
class TSLVBufTowIdxTowId {
public:
    struct TWpis {
        int TowId, Wiersz;
    };

    explicit TSLVBufTowIdxTowId(int klucz = -1) : FKlucz(klucz) {}
    int GetKlucz() const { return FKlucz; }
    void Clear();
    void Add(int towId, int wiersz);    // a known id gets the new row
    bool Contains(int towId, int* wiersz) const;
    int GetCount() const { return static_cast<int>(FWpisy.size() + FNowe.size()); }
    void GetByIdx(int i, int* towId, int* wiersz) const;    // -1 past the end; below 0 reads the first
    const std::vector<TWpis>& Wpisy() const;                // all, for loops over many

private:
    const TWpis* Znajdz(int towId) const;

    int FKlucz;
    mutable std::vector<TWpis> FWpisy;
    mutable std::map<int, int> FNowe;    // added out of order, until somebody asks for the order
};

// From an id to the row of a small table that holds it.
class TSLVBufTowSmallIdx {
public:
    void Clear() { FWpisy.clear(); }
    void Set(TMCustomDataSet* tabela, const AnsiString& pole);    // of an id met twice, the first row counts
    bool Find(int& wiersz, int id) const;                         // false and -1 when missing
    // Searches the places low to high; the place is where the id stands or belongs.
    bool FindIndex(int& miejsce, int low, int high, int id) const;
    // -1, then the ids in the order of the rows. The caller frees it with delete[].
    int* CreateSortedList(int& ile) const;

private:
    struct TWpis {
        int Id, Wiersz;
    };
    std::vector<TWpis> FWpisy;    // by id
    int FWierszy = 0;
};

// From a shop and a goods' id to a row, in ascending order of both.
class TSLVBufTowIdxSklepIdTowId {
public:
    void Clear() { FSklepy.clear(); }
    void Add(int sklepId, int towId, int wiersz);
    bool Contains(int sklepId, int towId, int* wiersz) const;
    int GetCount() const;
    void GetByIdx(int i, int* sklepId, int* towId, int* wiersz) const;    // -1 past the end; below 0 reads the first
    TSLVBufTowIdxTowId* FindIdx(int sklepId, bool utworz);                // null when the shop has none
    TSLVBufTowIdxTowId* FindIdxInRange(int& miejsce, int low, int high, int sklepId) const;

private:
    std::vector<std::unique_ptr<TSLVBufTowIdxTowId>> FSklepy;    // one for each shop, by its id
};
