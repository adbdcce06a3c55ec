#pragma once
#include "USLVDB.h"

// One numbered change of the database's structure. Where it was made before, it does nothing and may run again.
class TSLVZmianaStruktury_7_3 : public TObject {
    RTL_CLASS(TSLVZmianaStruktury_7_3, TObject)
    TSLVZmianaStruktury_7_3(TSLVBazaDanych* baza, int modId) : FBaza(baza), FModId(modId) {}
    virtual void Wykonaj() = 0;

    TSLVBazaDanych* const FBaza;
    const int FModId;
};

inline namespace slvdb {

// What the tables in steps/ say for its number. Every change is of this class; nazwy_zmian.h gives their own names.
class TZmianaWgKrokow : public TSLVZmianaStruktury_7_3 {
    RTL_CLASS(TZmianaWgKrokow, TSLVZmianaStruktury_7_3)
    using TSLVZmianaStruktury_7_3::TSLVZmianaStruktury_7_3;
    void Wykonaj() override;
};

// The changes that this program knows, in the order in which they are made.
void WypelnijListeUpgradeowStruktury_7_3(TMacSetOfIntegers& lista);
// Null for a number without a change; otherwise the caller frees it.
TSLVZmianaStruktury_7_3* UtworzZmianeStruktury_7_3(TSLVBazaDanych* baza, int modId);

// The changes recorded in the database; the answer is their number.
int WczytajPrzeprowadzoneUpgradeyStruktury_7_3(TSLVBazaDanych* baza, TMacSetOfIntegers& wykonane);
void ZapiszPrzeprowadzonyUpgradeStruktury_7_3(TSLVBazaDanych* baza, int modId);

}    // namespace slvdb
