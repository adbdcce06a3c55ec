#pragma once
#include "transakcja.h"

inline namespace slvdb {

// Rows of sessions, events and the register of structure changes, for one scope: written on read-only connections too.
class TZapisSesji {
public:
    explicit TZapisSesji(TSLVBazaDanych& baza) : FBezOchrony(baza), FTransakcja(*baza.FLinkGlowny) {}
    void Koniec() { FTransakcja.Koniec(); }

private:
    const TBezOchronyOdczytu FBezOchrony;
    TTransakcjaLinku FTransakcja;
};

}    // namespace slvdb
