#pragma once
#include "logowanie.h"
#include "tollib/TMThread.h"

inline namespace slvdb {

// Asks for the connection's user as he is stored now, on a thread and over a connection of its own: the main one may be
// lost, wait for a server that hangs, or stand in a transaction that takes no statement any more.
class TPytanieOUzytkownika {
public:
    explicit TPytanieOUzytkownika(const TSLVBazaDanych& baza);
    bool GetTrwa() const { return FWatek.GetAlive(); }
    // Once it has ended. Raises why there is no answer; 1004: he was deleted or is not active any more.
    TZapisanyUzytkownik Odpowiedz() const;

private:
    TMOdbcLink FLink;
    TZapisanyUzytkownik FUzytkownik;
    TMThread FWatek;    // last: it ends before the rest goes
};

}    // namespace slvdb
