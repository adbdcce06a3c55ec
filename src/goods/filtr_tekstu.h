#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

#include "pola_filtrowane.h"
#include "wzorzec_tekstu.h"

class TMField;

// A search as people type it: chleb -żytni OR "ml*ko 2%".
//   a b      both, in any of the searched fields       ^a   at the start of a value      "a b"   with the blank
//   a OR b   either; "OR" in capitals                  a^   at its end                   a*b     anything between
//   -a       in none of the fields                     ^a^  the whole value              \*      the character itself
// Letter case does not matter in memory. In a statement it is for the database to say.
class TSLVFiltrowanieTekstu {
public:
    AnsiString Sekwencja;    // the search as last set; only UstawSekwencje changes what is searched

    void UstawSekwencje(const AnsiString& tekst, bool doslownie);    // doslownie: values that begin with the text

    // Does something pass? "ktorys(pasuje)" tells whether pasuje(value) is true for one of its searched values, which
    // are Windows-1250. Made for whole goods lists: nothing is allocated. Without a search all pass.
    template <class TKtorys>
    bool CzyPrzechodzi(const TKtorys& ktorys) const
    {
        return FTeksty.empty() || std::any_of(FGrupy.begin(), FGrupy.end(), [&](const TGrupa& grupa) {
                   return std::all_of(&FTeksty[grupa.Od], &FTeksty[grupa.Do] + 1, [&](const TTekst& tekst) {
                       return ktorys([&](std::string_view wartosc) { return tekst.Wzorzec.Pasuje(wartosc); }) !=
                              tekst.Wykluczony;
                   });
               });
    }

    // The same in steps, with a flag for each text that is searched for, false at first: find a group of alternatives,
    // hold its texts against each value, then ask whether the group passes.
    int IleTekstow() const { return static_cast<int>(FTeksty.size()); }
    bool ZnajdzGrupeOrowana(int& odTekstu, int& doTekstu,
                            int grupa) const;    // false and -1 when there is no such group
    void DopasujTekstyDoWartosciTekstowej(const AnsiString& wartosc, bool* pasuje, int odTekstu, int doTekstu) const;
    void DopasujTekstyDoPolaTekstowego(const TMField* pole, bool* pasuje, int odTekstu, int doTekstu) const;
    bool CzyDopasowanieTekstowOkDlaGrupyOrowanej(const bool* pasuje, int odTekstu, int doTekstu) const;

    // The same search for a statement, over the selected fields. False, and an empty text, when it is none. It is
    // written for the engine that this program connected to last; while nothing is connected, so that it is safe on
    // all.
    bool CzyDodacWarunekSQLDlaWybranychPol(AnsiString& warunek, const TSLVPolaFiltrowane* pola,
                                           const TSLVPoprawWarunekPola& popraw, int param1, int param2) const;
    AnsiString KolejnaMaskaLikeDlaSQL(int i) const;

    // One text: its characters, and for each of them '*' any run, '?' any one character or '_' itself. EIndex outside
    // the range; KolejneFlagi then answers false.
    AnsiString KolejnyTekst(int i) const { return Tekst(i).Tekst; }
    AnsiString KolejnyTekstIC(int i) const { return AnsiUpperCase(Tekst(i).Tekst); }
    AnsiString KolejnaMaska(int i) const { return Tekst(i).Maska; }
    void KolejneFlagi(int i, bool& orowany, bool& wykluczony) const;

    // How a search is read. Positions count from 0.
    static bool DekodujFiltr_CzyBialyZnak(unsigned char znak);
    static void DekodujFiltr_PominBialeZnaki(const AnsiString& tekst, int& pozycja);
    // Moves behind the word when it stands there, with something before it and behind it where that is asked for.
    static bool DekodujFiltr_CzySlowoKluczowe(const AnsiString& tekst, int& pozycja, const AnsiString& slowo,
                                              bool bezWielkosciLiter, bool wymagajPrzed, bool wymagajPo);
    static void DekodujFiltr_AnalizujPrefiksy(const AnsiString& tekst, int& pozycja, bool& wykluczony,
                                              bool& odPoczatku);
    static int DekodujFiltr_ZakodujFlagi(bool orowany, bool wykluczony) { return orowany + 2 * wykluczony; }
    static bool DekodujFiltr_KolejnyFragment(const AnsiString& tekst, int& pozycja, AnsiString& tekstFragmentu,
                                             AnsiString& maska, bool& orowany, bool& wykluczony, bool& odPoczatku,
                                             bool& doKonca);
    // In exact letter case.
    static bool CzyWartoscTekstowaPasujeDoTekstu(const AnsiString& wartosc, const AnsiString& tekst,
                                                 const AnsiString& maska);

private:
    struct TTekst {
        AnsiString Tekst, Maska;    // of the same length
        bool Orowany, Wykluczony;
        TWzorzecTekstu Wzorzec;
    };
    struct TGrupa {
        size_t Od, Do;    // first and last text of an alternative
    };

    const TTekst& Tekst(int i) const;
    void Dodaj(const AnsiString& tekst, const AnsiString& maska, bool orowany, bool wykluczony);

    std::vector<TTekst> FTeksty;
    std::vector<TGrupa> FGrupy;
};
