#pragma once
#include "transakcja.h"

inline namespace slvdb {

// Rows of sessions, events and the register of structure changes, for one scope: written on read-only connections too.
class TZapisSesji {
public:
    explicit TZapisSesji(TSLVBazaDanych& baza)
        : FKolejka(baza.FLinkGlowny->InUse), FBezOchrony(baza), FTransakcja(*baza.FLinkGlowny)
    {
    }
    void Koniec() { FTransakcja.Koniec(); }

private:
    const std::scoped_lock<TTurnLock> FKolejka;    // else the number of a new row may be that of another thread's
    const TBezOchronyOdczytu FBezOchrony;          // behind it: what others write meanwhile stays refused
    TTransakcjaLinku FTransakcja;
};

}    // namespace slvdb
