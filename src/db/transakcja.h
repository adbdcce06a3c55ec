#pragma once
#include "USLVDB.h"

// A transaction for one scope: rolled back at its end unless Koniec was reached.
class TTransakcja {
public:
    enum TRodzaj {
        Wlasna,               // raises when one is open
        WlasnaAlboOtwarta,    // works inside the caller's open one, which the caller ends
    };

    explicit TTransakcja(TSLVBazaDanych& baza, TRodzaj rodzaj = Wlasna)
        : FBaza(baza), FZakonczona(rodzaj == WlasnaAlboOtwarta && baza.GetCzyWTransakcji())
    {
        if (!FZakonczona)
            FBaza.StartTransakcji();
    }
    ~TTransakcja()
    {
        if (!FZakonczona)
            FBaza.WycofTransakcji();
    }
    TTransakcja(const TTransakcja&) = delete;
    TTransakcja& operator=(const TTransakcja&) = delete;

    void Koniec()
    {
        if (!FZakonczona)
            FBaza.KoniecTransakcji();
        FZakonczona = true;
    }

private:
    TSLVBazaDanych& FBaza;
    bool FZakonczona;    // also: not ours to end
};
