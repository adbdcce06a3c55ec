#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "tollib/TMFile.h"
#include "tollib/TMOdbcLink.h"

class TSLVBazaDanych;

// The value that the host gives for a macro of a script.
enum TSLVSkryptMakro { smParametryBazy = 0 };    // <PARAMETRY_BAZY>

// An archive script: a text file "*.arh" in the programs folder, with which a shop copies and moves files, starts
// programs, leaves and enters its database and reads it. doc/archive-scripts.md shows how one is written.
class TSLVSkrypt : public TMFile {
    RTL_CLASS(TSLVSkrypt, TMFile)
    using TZdarzenie = std::function<void(TSLVSkrypt* skrypt)>;
    explicit TSLVSkrypt(TComponent* wlasciciel = nullptr);

    // Lets a person choose a script and runs it to its end or first failure, which is shown; raises nothing. The host's
    // windows stand still meanwhile. onRozlacz disconnects and clears Baza, onPolacz connects and sets it.
    // This and Wypytaj need the library with windows: okna/FSlvArch.cpp
    static void WykonajWszystko(TSLVBazaDanych* baza, TZdarzenie onRozlacz, TZdarzenie onPolacz,
                                std::function<void(TSLVSkrypt*, TSLVSkryptMakro, AnsiString&)> onMakro);
    void Wypytaj();    // sets the path to the chosen script; aborts silently when there is none

    TSLVBazaDanych* Baza = nullptr;    // the host's; null while the script has no connection
    AnsiString NazwaPolaczenia;
    TZdarzenie OnRozlacz, OnPolacz;
    std::function<void(TSLVSkrypt*, TSLVSkryptMakro, AnsiString&)> OnMakro;

    // The run: przebieg.cpp
    void Open() override;
    // The whole file. A failure is shown, and so is what a person must know besides; false when there was any of this.
    bool WykonajPlik();
    bool WykonajKolejnePolecenie();    // one command or block of statements of the open file; false at its end
    void WykonajSQL(const AnsiString& polecenia);

    // The scripts of the programs folder that have a description: lista_skryptow.cpp
    static int DostepnePliki(TStrings* sciezki, TStrings* opisy);

    // Commands, with their arguments: polecenia_skryptu.cpp
    void Kopiuj(TStrings* parametry);
    void Przenies(TStrings* parametry);
    void Usun(TStrings* parametry);
    void Wykonaj(TStrings* parametry);    // waits for the program's end
    void Polacz(TStrings* parametry);
    void Rozlacz(TStrings* parametry);
    void Przejdz(TStrings* parametry);

    // Lines: linia_skryptu.cpp
    static int ParsujLinie(TStrings* parametry, const AnsiString& linia);    // a TSLVLiniaSkryptu
    static bool CzyLiniaZaczynaSieOdSlowa(const AnsiString& linia, const AnsiString& slowo);
    static bool CzyLiniaZawieraSlowo(const AnsiString& linia, const AnsiString& slowo);

    // Macros: makra.cpp
    void RozwinSlowaKluczowe(AnsiString& tekst);
    void ProcesujParametry(TStrings* lista);

private:
    bool CzytajWiersz(AnsiString& linia);
    bool WykonajNastepne();
    bool WykonajLinie(int kod, TStrings& parametry);    // false: nothing to run
    void WykonajBlokSQL();
    std::unique_ptr<TMOdbcLink> WlasnyLink() const;
    void RozwinWSQL(AnsiString& linia, const AnsiString& przed);    // przed: the statements in front of the line
    void Rozwin(AnsiString& tekst, const AnsiString* przedWSQL);
    void Zanotuj(int wiersz, const AnsiString& zdarzenie);

    int FWiersz = 0;                       // of the line that was read last, from 1
    int FWierszPolecenia = 0;              // of the command, or the first one of the statements, that is run
    std::unique_ptr<TMOdbcLink> FLink;     // of the run's statements; null before the first ones
    std::vector<AnsiString> FZdarzenia;    // of the run, for the person: a line each
};
