#pragma once
#include <functional>
#include <memory>

#include "odswiezanie.h"
#include "sposoby_sortowania.h"
#include "tollib/Integers.h"
#include "tollib/TMUpdatableQuery.h"
#include "ustawienia_bufora.h"

class TSLVBazaDanych;
inline namespace slvdb {
class TPamiecTowarow;
class TPostepLadowania;
class TTowary;
}    // namespace slvdb

// Hears how a long work goes on: the pointer that was given with it, percent or -1, and a text for people.
using TSLVPostep = std::function<void(void* dane, int procent, const AnsiString& tekst)>;

// Every goods of a shop in memory, for lists that show at once and for single values. It reads the database and never
// writes it.
//
//     TSLVBuforTowarow bufor(nullptr, &baza);           // a new one after each login
//     bufor.WczytajWszystko({}, postep, nullptr);       // once; seconds for 100,000 goods
//     bufor.WczytajZmiany(postep, nullptr);             // on a timer
//     bufor.ZablokujNaTowarze(towId);                   // one goods ...
//     cena = bufor.FUQTowary->FieldByName("CenaDet")->GetAsFloat();
//     bufor.Odblokuj();
//     query.SetLink(&bufor);                            // ... or a list: USlvTRes.h
//
// Threads share the buffer: everything takes its lock, which the holder may take again. All its statements run on the
// main link of the database object, in turn with those of other threads.
class TSLVBuforTowarow : public TMCustomDBLink {
    RTL_CLASS(TSLVBuforTowarow, TMCustomDBLink)

    // Load: goods/ladowanie_towarow.cpp
    // Until a load has read everything, and when it fails, the goods held before stay. What was missed is read by the
    // next refresh. A load or refresh that begins inside a progress closure of another one does nothing.
    TSLVBuforTowarow(TComponent* wlasciciel, TSLVBazaDanych* baza);    // connected; outlives the buffer
    ~TSLVBuforTowarow() override;
    // Makes the orders by name and of this kind ready for long lists, where the connection's way of loading keeps
    // orders. Lists by code are always sorted.
    void WczytajWszystko(TSLVSposobSortowaniaTowarow sposob, const TSLVPostep& postep, void* dane);
    // Of all workstations. Not within a transaction that may be taken back: what was read there stays. While another
    // thread has one open, changes wait for the next refresh.
    void WczytajZmiany(const TSLVPostep& postep, void* dane);
    // One goods; "kiedy" is when it was changed, 0: unknown. A change that a refresh has read is not read again.
    void WczytajTowar(int towId, TDateTime kiedy);
    void UstalCzasAktualizacji() { FOdswiezanie.UstalCzas(); }    // from when on the next refresh reads
    void PrzywrocPoprzedniCzasAktualizacji() { FOdswiezanie.PrzywrocCzas(); }

    // Statement for goods: goods/select_towarow.cpp
    enum TJakiTekstSQLTowarow {
        sqlWszystkie = 0,
        sqlAktywne = 1,
        sqlNieaktywne = 2,
        sqlZmienione = 3,
        sqlJedenTowar = 5
    };
    AnsiString TekstSQLTowarow(TJakiTekstSQLTowarow jaki, int towId);

    // One goods: goods/czytanie_towarow.cpp
    // Those that succeed leave the buffer locked on the goods, its unit, category and so on; then call Odblokuj, once.
    void ZablokujNaTowarze(int towId);                    // reads a goods that is not held; 1016 when there is none
    bool ZablokujNaKolejnymTowarze(int i, int& towId);    // from 0 in the order of ids; false and -1 past the end
    void Odblokuj() { FSekcjaKrytyczna.Leave(); }

    // The current goods, by field name: pola_towaru.h. Its names by field: Asortyment, JM with Precyzja,
    // JMCenyJednostkowej, Kategoria, Kraj. What a goods lacks reads null. Only while the buffer is locked.
    TMUpdatableQuery* const FUQTowary;
    TKMQuery *const QAsort, *const QJM, *const QJMCenyJednostkowej, *const QKategoria, *const QKraj;
    bool GetCzyNowosc();
    int EfektywnaWartoscParametru(bool& null, int kolumna);    // its own value, else that of its category
    bool ZnajdzPierwszyKodDodatkowy(int towId, AnsiString& kod);
    bool ZnajdzKolejnyKodDodatkowy(int towId, AnsiString& kod);    // behind this one

    // Move the current goods, and its names. The caller has locked the buffer; only UstawSieNaPozycji does so itself.
    bool UstawSieNaPozycji(int i);
    bool WewnUstawSieNaPozycji(int i);
    bool UstawSieNaTowarze(int towId);
    bool UstawSieNaJM();
    bool UstawSieNaJMCenyJednostkowej();
    bool UstawSieNaAsortymencie();
    bool UstawSieNaKategorii();
    bool UstawSieNaKrajPochodzenia();

    // All goods at once: goods/czytanie_towarow.cpp
    int SpiszTowary(TMacSetOfIntegers& zbior, bool tylkoAktywne);    // these return how many there are
    int SpiszSlownikTowId2KatId(TMacIntegerIndex& slownik);          // -1: no category
    int IleJestTowarow();
    int MaxTowId();    // -1: no goods
    // Of the active goods in each of n assortments, ascending: goods that are no service and no packaging, their extra
    // codes, goods of type 1 and 2, goods whose code has a question mark, goods for the online shop.
    void WypelnijIlosciKodow(const int* asortymenty, int* towary, int* kody, int* typ1, int* typ2, int* pytajniki,
                             int n, int* sklepInternetowy);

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
    // The keys of the goods on which FUQTowary stands, 0 and empty when there is none. The caller holds the lock.
    void UstawBiezaceWartosciDlaSortowania(double& liczba, AnsiString& tekst, int& id, AnsiString& nazwa, int wartosc,
                                           TSLVSposobSortowaniaTowarow sposob, bool zId);
    static int WartoscZnakuDoPorownania(unsigned char znak);
    static int PorownajTeksty(const AnsiString& a, const AnsiString& b);    // -1, 0, 1
    static AnsiString ZakodujTekstNajnizszychCenSp(double cena1, double cena2, double cena3, double cena4);
    static bool DekodujTekstNajnizszychCenSp(const AnsiString& tekst, double& cena1, double& cena2, double& cena3,
                                             double& cena4);

    // As a link: queries over it show lists of goods, and nothing else happens.
    TMCustomResultSet* CreateResultSet(TKMQuery* query) override;
    void DoConnect(const AnsiString&, const AnsiString&) override {}
    void DoDisconnect() override {}
    bool GetInTransaction() const override { return false; }
    void DoStartTransaction() override {}
    void DoCommit() override {}
    void DoRollback() override {}
    void DoExecSQL(const AnsiString&, TMParams*) override {}

private:
    friend class TSLVWynikListyTowarow;

    TSLVBuforTowarow(TComponent* wlasciciel, TSLVBazaDanych* baza, std::unique_ptr<TPamiecTowarow> pamiec);
    void WczytajCalosc(TSLVSposobSortowaniaTowarow sposob, const TPostepLadowania& postep);
    void WczytajNowsze(const TPostepLadowania& postep);
    void WczytajWiersze(TPamiecTowarow& nowe, const TPostepLadowania& postep);
    void ZalozPorzadki(TPamiecTowarow& nowe, TSLVSposobSortowaniaTowarow sposob, const TPostepLadowania& postep);
    void OtworzZmiany(TJakiTekstSQLTowarow jakie, int towId);
    bool CzySaPorzadki() const;        // does this connection's way of loading keep orders?
    bool UstawSlownik(int slownik);    // a TSlownikTowaru
    void UstawSlowniki();
    const TTowary& Towary() const;    // all goods
    size_t BiezacyWiersz() const;     // the one on which FUQTowary stands

    TCriticalSection FSekcjaKrytyczna;
    TSLVBazaDanych* const FBazaDanych;
    const std::shared_ptr<TPamiecTowarow> FPamiec;    // lists see by it whether the buffer still lives
    const bool FOgraniczoneWczytywanie;    // tills and labels need fewer fields, no extra codes and no orders
    TUstawieniaBufora FUstawienia;
    TOdswiezanie FOdswiezanie;
};
