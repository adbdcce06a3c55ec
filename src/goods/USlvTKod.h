#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "rtl/AnsiString.h"

inline namespace slvdb {

// Codes that goods bear beside their main one, in memory. A goods' codes stand in dictionary order; two that differ
// only in letter case are the same code.
class TSLVBufTowIdxKodDod {
public:
    void Clear();
    void AddCode(int towId,
                 const AnsiString& kod);    // keeps the spelling of a code that is there; ignores an empty one
    void RemoveCodes(int towId);            // of one goods
    bool FindNextCode(int towId, AnsiString& kod) const;    // the next behind this one, the first behind ""; else false

    // Does "pasuje" hold for one of the goods' codes, a std::string_view? Made for loops over all goods, which go
    // through them by about ascending id: "miejsce" is the loop's own, 0 at first. Allocates nothing.
    template <class TPasuje>
    bool CzyKtorys(int towId, size_t& miejsce, const TPasuje& pasuje) const
    {
        miejsce = Znajdz(towId, miejsce);
        if (miejsce == FTowary.size() || FTowary[miejsce].TowId != towId)
            return false;
        for (const char* kod = &FTeksty[FTowary[miejsce].Kody]; *kod; kod += std::string_view(kod).size() + 1)
            if (pasuje(std::string_view(kod)))
                return true;
        return false;
    }

private:
    struct TTowar {
        int TowId;
        uint32_t Kody;    // where they begin in FTeksty; each ends with 0, and a further 0 ends them all
    };

    size_t Znajdz(int towId, size_t okolica = 0) const;    // its place in FTowary, or where it belongs
    size_t KoniecKodow(size_t kody) const;                 // the 0 that ends them all
    // The first code that is not before this one.
    size_t MiejsceKodu(size_t kody, const AnsiString& kod, bool& jest) const;
    AnsiString Kod(size_t miejsce) const { return AnsiString::FromBytes(std::string(&FTeksty[miejsce])); }
    void UsunMartwe();

    std::vector<TTowar> FTowary;    // by id
    std::string FTeksty;
    size_t FMartwe = 0;    // bytes of FTeksty that belong to no goods any more
};

// A central warehouse's stock is kept as a whole number of hundredths.
int ZakodujStanMagCentrDoParam(double stan);
double OdkodujStanMagCentrZParam(int wartosc);

}    // namespace slvdb
