#pragma once
#include "USLVDB.h"

// Rows of sessions, events and the register of structure changes for one scope: written on read-only connections too,
// within the open transaction or one of the main link's own. Its own is rolled back unless Koniec was reached.
class TZapisSesji {
public:
    explicit TZapisSesji(TSLVBazaDanych& baza)
        : FBezOchrony(baza), FLink(*baza.FLinkGlowny), FWlasnaTransakcja(!FLink.GetInTransaction())
    {
        if (FWlasnaTransakcja)
            FLink.StartTransaction();
    }
    ~TZapisSesji()
    {
        try {
            if (FWlasnaTransakcja)
                FLink.Rollback();
        } catch (const std::exception&) {    // the connection is gone, and the transaction with it
        }
    }
    TZapisSesji(const TZapisSesji&) = delete;
    TZapisSesji& operator=(const TZapisSesji&) = delete;

    void Koniec()
    {
        if (FWlasnaTransakcja)
            FLink.Commit();
        FWlasnaTransakcja = false;
    }

private:
    const TBezOchronyOdczytu FBezOchrony;
    TMOdbcLink& FLink;
    bool FWlasnaTransakcja;
};
