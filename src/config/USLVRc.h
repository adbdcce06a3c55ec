#pragma once
#include <vector>

#include "USLVDB.h"

// What a user may enlarge in the family's programs. The programs read the sizes of all but the first themselves.
enum TSLVElementInterfejsu : int {
    elementCzcionkaPodstawowa,    // scales all windows
    elementMenu,
    elementPasekNarzedzi,
    elementPrzyciskiZakladki,
    elementSekcjeZakladki,
    liczbaElementowInterfejsu
};

inline namespace slvdb {

AnsiString NazwaElementuInterfejsu(TSLVElementInterfejsu element);    // for people
AnsiString KodElementuInterfejsu(TSLVElementInterfejsu element);      // for the registry
int DomyslnaWielkoscCzcionki(TSLVElementInterfejsu element);          // in pixels, as all sizes here
int MinimalnaWielkoscCzcionki(TSLVElementInterfejsu element);
int MaksymalnaWielkoscCzcionki(TSLVElementInterfejsu element);

}    // namespace slvdb

class TSLVWlasnosciInterfejsu {
public:
    explicit TSLVWlasnosciInterfejsu(TSLVElementInterfejsu element);
    void UstawWielkoscCzcionki(int wielkosc);    // kept within the element's limits

    const TSLVElementInterfejsu Element;
    int WielkoscCzcionki;
};

// One entry for each element, in their order.
class TSLVKonfiguracjaWlasnosciInterfejsu {
public:
    TSLVKonfiguracjaWlasnosciInterfejsu();
    int Ilosc() const { return static_cast<int>(Lista.size()); }
    TSLVWlasnosciInterfejsu* Pozycja(int i);    // null outside the list
    TSLVWlasnosciInterfejsu* Znajdz(TSLVElementInterfejsu element);
    void UstawDomyslne();
    void KopiujRozmiary(const TSLVKonfiguracjaWlasnosciInterfejsu* zrodlo);
    void WczytajRozmiaryCzcionekZRejestru();    // what is not stored keeps its size
    void ZapiszRozmiaryCzcionekDoRejestru();    // default sizes are kept as no value at all

    std::vector<TSLVWlasnosciInterfejsu> Lista;
};
