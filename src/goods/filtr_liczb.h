#pragma once
#include "pola_filtrowane.h"
#include "tollib/TxfTools.h"

class TMField;

// How a value is compared with a constant. Any other number acts as "equal".
enum TSLVWarunekPorownaniaLiczb : int {
    warunekBrak = 0,
    warunekWieksze = 1,
    warunekWiekszeRowne = 2,
    warunekMniejsze = 3,
    warunekMniejszeRowne = 4,
    warunekRowne = 5,
    warunekRozne = 6
};

// A search for numbers: at most two comparisons, such as a price from 10 to 20.
class TSLVFiltrowanieLiczb {
public:
    TSLVWarunekPorownaniaLiczb Warunek1 = warunekBrak;
    extended Wartosc1 = 0;
    bool Lub = false;    // joins the two: true or, false and
    TSLVWarunekPorownaniaLiczb Warunek2 = warunekBrak;
    extended Wartosc2 = 0;

    bool CzyJestWarunek() const { return Warunek1 || Warunek2; }
    void Wyczysc() { *this = {}; }
    void SkopiujZ(const TSLVFiltrowanieLiczb& zrodlo) { *this = zrodlo; }

    // The value times "mnoznik", with VAT when "brutto", rounded to 0 to 4 decimals and then compared. VAT rates are in
    // hundredths of a percent: 2300 is 23 %.
    bool CzyWartoscLiczbowaPasujeDoZakresu(extended wartosc, int precyzja, int stawka, bool brutto,
                                           extended mnoznik) const;
    bool CzyWartoscPolaPasujeDoZakresu(const TMField* pole, int precyzja, const TMField* poleStawki, bool brutto,
                                       extended mnoznik) const;
    static extended N2B(int stawka, extended wartosc) { return wartosc * (1 + stawka / 10000.0); }

    // The same search for a statement, over the values as they are stored. False, and an empty text, when it is none.
    bool CzyDodacWarunekSQLDlaWybranychPol(AnsiString& warunek, const TSLVPolaFiltrowane* pola,
                                           const TSLVPoprawWarunekPola& popraw, int param1, int param2) const;
    AnsiString WarunekSQLDlaJednegoPola(const AnsiString& wyrazenie, const AnsiString& przyrostek) const;

    AnsiString SkrotUstawien() const;    // for people: "10..20", or "< 5 | > 7"
    static AnsiString OpisJednegoWarunku(TSLVWarunekPorownaniaLiczb warunek, extended wartosc);
};
