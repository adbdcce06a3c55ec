#pragma once
#include "USLVDB.h"

inline namespace slvdb {

// A link for another thread. The main link may go on to another shop while this one is lent, so it knows by itself what
// its own connection is like.
class TSklonowanyLink : public TMOdbcLink {
public:
    TSklonowanyLink(const TSilnik& silnik, int polaczenie) : Silnik(silnik), Polaczenie(polaczenie) {}

    const TSilnik& Silnik;
    const int Polaczenie;    // of the database object, as FNumerPolaczenia counts them
    bool TylkoDoOdczytu = false;
};

}    // namespace slvdb
