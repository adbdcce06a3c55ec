#pragma once

class TSLVBazaDanych;

inline namespace slvdb {

// The program's versions by the third and fourth number of their text: before and now.
struct TWersjeUpgradeDanych {
    int PoprzWersja = 0, NowaWersja = 0;
    int PoprzPreWersja = 0, NowaPreWersja = 0;

    bool CzyNowsza() const;
};

// Brings the shop's data along when the program is newer than the one that last did so, in one transaction of its own.
// True when they were brought along, here or meanwhile at another workstation: the user's permissions may have changed.
// A failure leaves the data as they were, and the next session tries again; end the connection then.
bool PrzeprowadzUpgradeDanych(TSLVBazaDanych& baza);

// The steps between two versions, inside the caller's transaction.
void UpgradeDanych(TSLVBazaDanych& baza, const TWersjeUpgradeDanych& wersje);

// Does a step run that came with this version? A negative build (ProgPreWersji) stands for any.
bool CzyWykonacKrokUpgrade(const TWersjeUpgradeDanych& wersje, int ProgWersji, int ProgPreWersji);

}    // namespace slvdb
