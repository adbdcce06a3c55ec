#pragma once
#include "USlvTBuf.h"

inline namespace slvdb {

struct TSilnik;

// The statements that read goods, in the columns that this shop's database has. The server is asked for them when this
// is made: once for each load.
class TSelectTowarow {
public:
    TSelectTowarow(TSLVBazaDanych& baza, bool skrocony, const TMacSetOfIntegers& magazyny,
                   const std::array<int, 5>& parametry);

    // The goods of that kind which also meet the condition; in the order of their ids, unless another one is named.
    AnsiString Tekst(TSLVBuforTowarow::TJakiTekstSQLTowarow jaki, const AnsiString& warunek = "",
                     const AnsiString& kolejnosc = "T.TowId", int najwyzej = -1) const;

private:
    const TSilnik& FSilnik;
    const bool FSkrocony;    // for programs that need few columns, always of all goods
    const AnsiString FMagazyny, FParametry;
    AnsiString FPartie, FNowszeKolumny;
    const char* FZdjecia;
};

}    // namespace slvdb
