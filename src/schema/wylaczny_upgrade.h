#pragma once
#include "silniki.h"
#include "USLVDB.h"

// Programs that find the same old database take turns at changing its structure; the next one then sees what is done.
// Where the engine has no lock for this, they don't wait.
class TWylacznyUpgrade {
public:
    explicit TWylacznyUpgrade(TSLVBazaDanych& baza) : FBaza(baza), FSilnik(*ZnajdzSilnik(baza.FRodzajBazyDanych))
    {
        if (FSilnik.zajmijStrukture)
            FBaza.ExecSQL(FSilnik.zajmijStrukture);
    }
    ~TWylacznyUpgrade()
    {
        try {
            if (FSilnik.zwolnijStrukture)
                FBaza.ExecSQL(FSilnik.zwolnijStrukture);
        } catch (const std::exception&) {    // a lost connection has given it back already
        }
    }
    TWylacznyUpgrade(const TWylacznyUpgrade&) = delete;
    TWylacznyUpgrade& operator=(const TWylacznyUpgrade&) = delete;

private:
    TSLVBazaDanych& FBaza;
    const TSilnik& FSilnik;
};
