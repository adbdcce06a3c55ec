#pragma once
#include <functional>
#include <vector>

#include "rtl/AnsiString.h"

// Called for each selected field before its condition is written into a statement. The program may change the
// expression, what follows the compared value, the pattern and "not"; a number condition takes the first two only.
using TSLVPoprawWarunekPola = std::function<void(AnsiString& wyrazenie, AnsiString& przyrostek, AnsiString& wzorzec,
                                                 bool& zaprzeczenie, const AnsiString& pole, int param1, int param2)>;

// The fields in which a search may look, and which of them the user selected.
// Names are found in any letter case. A bad number reads as an empty text or false, and changes nothing.
class TSLVPolaFiltrowane {
public:
    // Available fields, in the order of adding. A known name changes that field. An empty description or expression
    // becomes the name. Expressions go into statements as they stand, so they never come from people or files.
    void DodajDostepne(const AnsiString& nazwa, bool wybrane, const AnsiString& opis, const AnsiString& wSQL);
    int GetIleDostepnych() const { return static_cast<int>(FPola.size()); }
    AnsiString GetKolejneDostepne(int i) const { return Dostepne(i).Nazwa; }
    AnsiString GetOpisDostepnego(int i) const { return Dostepne(i).Opis; }
    AnsiString GetDostepneWSQL(int i) const { return Dostepne(i).WSQL; }
    bool GetCzyDostepneJestWybrane(int i) const { return Dostepne(i).Wybrane; }
    void SetCzyDostepneJestWybrane(int i, bool wybrane);
    bool CzyTakiePoleJestDostepne(const AnsiString& nazwa) const { return Znajdz(nazwa) >= 0; }
    void Wyczysc();

    // Selected fields, in the order in which they are available.
    int GetIleWybranych() const;
    AnsiString GetKolejneWybrane(int i) const { return Wybrane(i).Nazwa; }
    AnsiString GetOpisWybranego(int i) const { return Wybrane(i).Opis; }
    AnsiString GetWybraneWSQL(int i) const { return Wybrane(i).WSQL; }
    bool CzyTakiePoleJestWybrane(const AnsiString& nazwa) const { return Dostepne(Znajdz(nazwa)).Wybrane; }
    bool WybierzTakiePole(const AnsiString& nazwa, bool wybierz);    // false when there is none
    AnsiString SpiszWybrane(bool opisy) const;                       // names or descriptions, separated by ", "
    void WyczyscWybrane();

    // Takes the fields of the first set with their selection. The second one then decides the selection by name, unless
    // it selects none of these fields. Either may be null, or this set itself.
    void Kopiuj(const TSLVPolaFiltrowane* zrodlo, const TSLVPolaFiltrowane* wybor);

    // Selects the field of the column by which a list is sorted, until the other call or another column. A field that
    // the user selected stays selected.
    void UwzglednijKolumneSortowana(const AnsiString& nazwa);
    void OduwzglednijKolumneSortowana();

    // The selection below the given key of the current user, with two options of the program; null: none.
    // What was never stored leaves the selection as it is. Names that are no longer available are passed over.
    void ZapiszWybraneDoRejestru(const AnsiString& klucz, const bool* kolumnaSortowana,
                                 const bool* sekwencjaPoczatkowa) const;
    void OdczytajWybraneZRejestru(const AnsiString& klucz, bool* kolumnaSortowana, bool* sekwencjaPoczatkowa);
    void WyczyscWybraneWRejestrze(const AnsiString& klucz) const;

private:
    struct TPole {
        AnsiString Nazwa, Opis, WSQL;
        bool Wybrane = false;
    };

    int Znajdz(const AnsiString& nazwa) const;    // -1 when missing
    const TPole& Dostepne(int i) const;           // an empty one for a bad number
    const TPole& Wybrane(int i) const;

    std::vector<TPole> FPola;
    AnsiString FKolumnaSortowana;    // selected only for the sake of sorting; empty: none
};
