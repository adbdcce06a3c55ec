#pragma once
#include <functional>
#include <memory>

#include "rtl/Dates.h"
#include "tollib/Integers.h"
#include "tollib/TKMQuery.h"
#include "ustawienia_bufora.h"

class TMUpdatableQuery;
class TSLVBazaDanych;
inline namespace towary { class TTowary; }
enum TSLVSposobSortowaniaTowarow : int;

// Every goods of a shop in memory, for lists that show at once and for single values. It reads the database and never
// writes it.
class TSLVBuforTowarow : public TMCustomDBLink {
    RTL_CLASS(TSLVBuforTowarow, TMCustomDBLink)
    TSLVBuforTowarow(TComponent* wlasciciel, TSLVBazaDanych* baza);

    // What the user of this connection chose to see: goods/ustawienia_bufora.cpp
    // Kept in the registry below the connection. A change that the goods must be read anew for waits for the next
    // refresh.
    int SpiszStanyDlaMagazynow(TMacSetOfIntegers& zbior, bool sumowane);    // returns their number
    // The warehouses whose free stock is summed, empty: all; among those that the user may see, null: all.
    void ZmienStanyDlaMagazynow(const TMacSetOfIntegers& wybrane, const TMacSetOfIntegers* dozwolone);
    // The ids in the columns, parameters in 0 to 4 and warehouses in 0 to 2; -1: none. Other columns give 0.
    int WartosciKtoregoParametru(int kolumna);
    void ZmienWartosciKtoregoParametru(int kolumna, int parId);
    int MagIdWKolumnie(int kolumna);
    void ZmienMagIdWKolumnie(int kolumna, int magId);

    // Order of goods: goods/sortowanie.cpp
    static int PrecyzjaDlaSortowania(TSLVSposobSortowaniaTowarow sposob, bool zId);
    // The keys of the goods on which FUQTowary stands. The caller holds the lock.
    void UstawBiezaceWartosciDlaSortowania(double& liczba, AnsiString& tekst, int& id, AnsiString& nazwa, int wartosc,
                                           TSLVSposobSortowaniaTowarow sposob, bool zId);
    static int WartoscZnakuDoPorownania(unsigned char znak);
    static int PorownajTeksty(const AnsiString& a, const AnsiString& b);    // -1, 0, 1
    static AnsiString ZakodujTekstNajnizszychCenSp(double cena1, double cena2, double cena3, double cena4);
    static bool DekodujTekstNajnizszychCenSp(const AnsiString& tekst, double& cena1, double& cena2, double& cena3,
                                             double& cena4);

private:
    TCriticalSection FSekcjaKrytyczna;
    TSLVBazaDanych* const FBazaDanych;
    TUstawieniaBufora FUstawienia;
    TDateTime FCzasAktualizacji = 0;    // server time of the last load; 0: the next refresh reads everything

    const TTowary& Towary() const;    // all goods
    size_t BiezacyWiersz() const;     // the one on which FUQTowary stands
};
