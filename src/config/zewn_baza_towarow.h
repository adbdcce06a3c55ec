#pragma once
#include "rtl/AnsiString.h"
#include "rtl/Dates.h"

class TSLVBazaDanych;

// A shop may take the data of new goods from a catalogue outside: another database of the family, or a service on the
// internet. It has one such connection, kept in its table Konfig for all workstations.

enum TSLVRodzajZewnBazy : int {
    zewnBazaSLV = 0,
    zewnCKTLewiatan = 1,
    zewnTamrix = 2,          // "Norvex" in older names
    zewnEuroPlatform = 3,    // set up by the programs themselves, in a group of their own
    zewnMakro = 4,
};

inline namespace slvdb {

// For people; empty for a number that is no kind.
AnsiString NazwaRodzajuZewnBazy(TSLVRodzajZewnBazy rodzaj);
AnsiString NazwaZewnBazy(TSLVRodzajZewnBazy rodzaj, bool krotka);
// Where the service is unless the shop says otherwise; empty for a kind without a usual address.
AnsiString AdresHTTPZewnBazy(TSLVRodzajZewnBazy rodzaj);

}    // namespace slvdb

// The settings of that connection. Workstations that save at once do so one after the other; what is read is always
// what one of them has saved, whole.
class TSLVUstawieniaZewnBazyTowarow {
public:
    explicit TSLVUstawieniaZewnBazyTowarow(TSLVBazaDanych* baza) : BazaDanych(baza) {}

    TSLVBazaDanych* BazaDanych;
    int RodzajPolaczenia = zewnBazaSLV;
    AnsiString Polaczenie;    // name of a saved connection, or the service's address
    AnsiString Login;
    AnsiString Haslo;
    AnsiString Token;               // of Makro and EuroPlatform
    int AkcjaNaAsort = 0;           // Tamrix: 1 adds an assortment that the shop lacks, 0 takes the default one
    int AkcjaNaProduc = 0;          // Tamrix: 0 only looks for the producer, 1 also adds him, 2 also changes him
    int AkcjaNaZdjecia = 0;         // Tamrix: 1 takes pictures along
    bool SzukacWgKoduDod = true;    // family database: goods are looked up by additional codes too
    int AkcjaImpKodowDod = 0;       // family database: 0 takes the code that was looked up, 1 all of the goods

    void CzyscDane() { *this = TSLVUstawieniaZewnBazyTowarow(BazaDanych); }
    // In a transaction of its own. What only other kinds have stays stored.
    void Zapisz();
    void ZapiszBezTokenu();    // for a window that has no field for it: programs renew it at any time
    // The settings of a kind, or with null those of the stored kind. False when nothing is stored.
    bool Odczytaj(const int* rodzaj);
    void OdczytZapisanyRodzajPolaczenia();    // stays as it is when none is stored
    void OdczytajParametr(const AnsiString& nazwa, const AnsiString& wartosc);

    // These work within the caller's transaction, or in one of their own.
    static void ZapiszParametr(TSLVBazaDanych* baza, const AnsiString& grupa, const AnsiString& nazwa,
                               const AnsiString& wartosc, bool wstaw);                   // false: only removes it
    static void UsunDaneLogowania(TSLVBazaDanych* baza, int rodzaj);                     // of this kind; -1: of any
    static void ZapiszNowyTokenWBazie(TSLVBazaDanych* baza, const AnsiString& token);    // of Makro
    static void ZapiszDlugiToken(TSLVBazaDanych* baza, const AnsiString& grupa, const AnsiString& zakodowany);

    // For programs at their start: Tamrix, where the shop has no connection or only tries out the demo. A failure
    // leaves everything as it was.
    static void UstawDomyslniePolaczenieZNorvex(TSLVBazaDanych* baza, const AnsiString& token);

    // How passwords and tokens are stored. What cannot be decoded comes back empty. A password fits its login, in any
    // letter case where it is coded as those of users.
    AnsiString ZakodowanieHasla(const AnsiString& login, const AnsiString& haslo, bool jakUzytkownika) const;
    AnsiString DekodowanieHasla(const AnsiString& login, const AnsiString& zakodowane, bool jakUzytkownika) const;
    static AnsiString KodujTokenDbajacOWielkoscLiter(const AnsiString& token);
    static AnsiString DekodujTokenDbajacOWielkoscLiter(const AnsiString& zakodowany);

    // The demo of Tamrix, where this installation has one
    AnsiString DekodujToken(const AnsiString& token) const;     // the program's own, or that of the demo
    static bool CzyTokenDemoNorvex(const AnsiString& token);    // does a program with this token show the demo?
    static TDateTime CzyWybranaOpcjaDemoNorvex(TSLVBazaDanych* baza);    // since when; 0: no
    void UsunOpcjeDemoNorvex();

private:
    void ZapiszWiersze() const;    // without the token
};
