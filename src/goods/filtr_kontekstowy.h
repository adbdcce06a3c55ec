#pragma once
#include <unordered_map>

#include "filtr_liczb.h"
#include "filtr_tekstu.h"
#include "rtl/Classes.h"

enum TSLVTypFiltraKontekstowego : int { filtrTekstu = 0, filtrLiczb = 1 };

// One search that a user adds to a goods list: a text in some text fields, or a condition on some numbers.
// A list of them is a TList of pointers, which owns what DodajFiltr added until UsunFiltr or WyczyscFiltry.
class TSLVFiltrKontekstowy {
public:
    TSLVTypFiltraKontekstowego Typ = filtrTekstu;    // which half counts
    TSLVPolaFiltrowane PolaTekstowe;
    TSLVFiltrowanieTekstu FiltrowanieTekstu;
    TSLVPolaFiltrowane PolaLiczbowe;
    TSLVFiltrowanieLiczb FiltrowanieLiczb;

    // Is there a condition, and a field to which it applies? A filter without them is passed over everywhere.
    bool CzyJestCos() const;
    const TSLVPolaFiltrowane& Pola() const { return Typ == filtrTekstu ? PolaTekstowe : PolaLiczbowe; }
    AnsiString SkrotUstawien() const;    // for people; empty without a condition

    // The search of a pattern, also an older filter, over fields that may have changed since. Fields left null are the
    // pattern's own. Without a pattern only the fields are taken.
    void SkopiujDaneZ(const TSLVPolaFiltrowane* polaTekstowe, const TSLVPolaFiltrowane* polaLiczbowe,
                      const TSLVFiltrKontekstowy* wzor);

    static int IleFiltrow(const TList* lista) { return lista->GetCount(); }
    static TSLVFiltrKontekstowy* KolejnyFiltr(const TList* lista, int i);    // null outside the list
    static TSLVFiltrKontekstowy* DodajFiltr(TList* lista, const TSLVPolaFiltrowane* polaTekstowe,
                                            const TSLVPolaFiltrowane* polaLiczbowe, const TSLVFiltrKontekstowy* wzor);
    static void UsunFiltr(TList* lista, int i);
    static void WyczyscFiltry(TList* lista);
    static bool CzyJestFiltrowaniePoTakimPolu(const TList* lista, const AnsiString& nazwa);

    // Appends the conditions of all filters and tells how many there were. The first begins with "where" when
    // "pierwszy", else with "and": a blank or a line end must stand before it.
    static int DodajWarunkiSQL(const TList* lista, AnsiString& tekstSQL, bool pierwszy,
                               const TSLVPoprawWarunekPola& popraw, int param1, int param2);
};

// A number for each of some goods, by which certain lists choose them.
class TSLVDodWartosciWynikuListyTowarow {
public:
    void Wyczysc() { FWartosci.clear(); }
    bool Znajdz(int towId, extended* wartosc) const;    // the pointer may be null
    void DodajLubNadpisz(int towId, bool nadpisz, extended wartosc);

private:
    std::unordered_map<int, extended> FWartosci;
};
