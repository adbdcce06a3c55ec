#pragma once
#include <array>
#include <span>

#include "tollib/Integers.h"

class TSLVBazaDanych;

inline namespace slvdb {

// What the user of a connection chose to see of the goods, kept in the registry below the connection.
struct TUstawieniaBufora {
    explicit TUstawieniaBufora(TSLVBazaDanych& baza);    // as stored; warehouses that are gone drop out

    TMacSetOfIntegers WybraneMagazyny;        // whose free stock is wanted; empty: of all. At most 255
    TMacSetOfIntegers SumowaneMagazyny;       // the same within what the user may see
    std::array<int, 5> Parametry;             // ids of the parameters shown in the columns, -1: none
    std::array<int, 3> MagazynyWKolumnach;    // ids, -1: none

    // True when something changed, which is then to be stored. A column that does not exist changes nothing.
    bool ZmienMagazyny(const TMacSetOfIntegers& wybrane, const TMacSetOfIntegers* dozwolone);    // null or empty: all
    bool ZmienParametr(int kolumna, int parId) { return ZmienKolumne(Parametry, kolumna, parId); }
    bool ZmienMagazynWKolumnie(int kolumna, int magId) { return ZmienKolumne(MagazynyWKolumnach, kolumna, magId); }
    void ZapiszMagazyny() const;
    void ZapiszParametry() const;
    void ZapiszMagazynyWKolumnach() const;

private:
    TMacSetOfIntegers PoprawneMagazyny(const TMacSetOfIntegers& zbior) const;
    static bool ZmienKolumne(std::span<int> kolumny, int kolumna, int id);

    TSLVBazaDanych& FBaza;
};

}    // namespace slvdb
