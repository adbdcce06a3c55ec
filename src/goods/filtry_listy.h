#pragma once
#include <optional>

#include "towary.h"
#include "warunki_listy.h"

inline namespace slvdb {

// A field by which goods lists are filtered.
struct TPoleFiltru {
    struct TWartosci {
        // clang-format off
        TPoleTowaru Pole = polaTowaruRazem;
        int Slownik = -1;            // or the name in this table, a TSlownikTowaru
        int Precyzja = 0;            // decimals that count
        bool ZPodatkiem = false;     // compared with VAT where the list asks for it
        double Mnoznik = 1;
        // Or a number that the program computes of these fields.
        TSLVWarunkiListyTowarow::TZDwochPol TSLVWarunkiListyTowarow::* ZDwoch = nullptr;
        TSLVWarunkiListyTowarow::TZTrzechPol TSLVWarunkiListyTowarow::* ZTrzech = nullptr;
        TPoleTowaru Skladniki[3] = {};
        // clang-format on
    };
    TSLVTypFiltraKontekstowego Typ;
    const char *Nazwa, *Klucz, *Opis;    // key of the description; null: the same in every language
    bool Wyrozniony;                     // programs may offer it first
    TWartosci Skad;
};

const TPoleFiltru* PoleFiltru(bool artykuly, int i);    // null past the end

}    // namespace slvdb
