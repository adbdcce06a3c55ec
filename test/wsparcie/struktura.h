// What a shop database consists of, in words that are the same for PostgreSQL and MariaDB.
#pragma once
#include <map>
#include <set>

#include "wsparcie/baza.h"

// Columns: "towar.skrot" is "varchar(120) not null". Keys: "towar.pk" is "towid", "dok(magid)" is "magazyn(magid)".
using TOpisStruktury = std::map<std::string, std::string>;
TOpisStruktury Kolumny(TSLVBazaDanych& baza);
TOpisStruktury Klucze(TSLVBazaDanych& baza);
TOpisStruktury KolejnoscKolumn(TSLVBazaDanych& baza);    // "jm" is "jmid,nazwa"
std::set<std::string> Indeksy(TSLVBazaDanych& baza);     // by name, without those that keys bring

// The rows of every table, by the statement that reads its columns.
using TWierszeTabel = std::map<std::string, std::multiset<std::string>>;
TWierszeTabel WierszeTabel(TSLVBazaDanych& baza);
// Those that the same statements no longer find, one a line.
std::string ZgubioneWiersze(TSLVBazaDanych& baza, const TWierszeTabel& przed);

// What stands in one of the two only, one a line.
std::string Roznice(const TOpisStruktury& jedna, const TOpisStruktury& druga);

struct TObrazStruktury {
    explicit TObrazStruktury(TSLVBazaDanych& baza)
        : kolumny(Kolumny(baza)), kolejnosc(KolejnoscKolumn(baza)), klucze(Klucze(baza)), indeksy(Indeksy(baza))
    {
    }
    const TOpisStruktury kolumny, kolejnosc, klucze;
    const std::set<std::string> indeksy;
};
std::string Roznice(const TObrazStruktury& jedna, const TObrazStruktury& druga);
