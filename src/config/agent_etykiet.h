#pragma once
#include <map>
#include <memory>

#include "rtl/AnsiString.h"

inline namespace slvdb {

// Settings with which the label-printing Agent works for one saved connection, and what it prints labels for.

AnsiString OpisAkcjiEtykiety(const AnsiString& kod);    // for people
AnsiString KodAkcjiEtykiety(int numer);                 // in the order of the settings dialog; empty outside the table

}    // namespace slvdb

class TSLVAgentAkcjaEtykiety {
public:
    TSLVAgentAkcjaEtykiety() = default;
    TSLVAgentAkcjaEtykiety(const AnsiString& kod, const AnsiString& serwerWydruku, int iloscEtykiet)
        : Kod(kod), SerwerWydruku(serwerWydruku), IloscEtykiet(iloscEtykiet)
    {
    }

    AnsiString Kod;
    AnsiString SerwerWydruku;    // empty: none
    int IloscEtykiet = 1;        // of one print, 0 to 999
};

using TSLVAkcjeEtykiet = std::map<AnsiString, std::unique_ptr<TSLVAgentAkcjaEtykiety>>;    // by code

class TSLVKonfiguracjaAgenta {
public:
    // False when the connection has none: the defaults. Of the actions only those in the map are read.
    static bool OdczytUstawienZRejestru(const AnsiString& polaczenie, AnsiString& uzytkownik, int& przerwa,
                                        int& ponawianie, bool& nieDrukEtykBezCeny, bool& nieDrukEtykBezStanu,
                                        bool& drukPrzeceny, int& dodacDoBufEtykiet, TSLVAkcjeEtykiet* akcje);
    // Raises when the Agent isn't installed, and aborts silently without the right to write.
    void ZapisUstawienDoRejestru(const AnsiString& polaczenie) const;

    static void WyczyscMape(TSLVAkcjeEtykiet* akcje) { akcje->clear(); }
    static void PrzygotujDomyslneAkcjeEtykiet(TSLVAkcjeEtykiet* akcje, bool zAkcjamiQN);
    static void KopiujAkcjeEtykiet(const TSLVAkcjeEtykiet* zrodlo, TSLVAkcjeEtykiet* cel);    // removes none
    void PrzygotujDomyslneAkcjeEtykiet() { PrzygotujDomyslneAkcjeEtykiet(&AkcjeEtykiet, ZAkcjamiQN); }
    void DodajAkcjeEtykiety(const AnsiString& kod, const AnsiString& serwerWydruku, int iloscEtykiet);
    TSLVAgentAkcjaEtykiety* PobierzAkcjeEtykiety(const AnsiString& kod) const;    // null when missing
    int GetIloscAkcjiEtykiet() const { return static_cast<int>(AkcjeEtykiet.size()); }

    AnsiString Uzytkownik;
    int Przerwa = 10;       // minutes without a connection when there is nothing to do
    int Ponawianie = 60;    // seconds between attempts to connect
    bool DrukPrzeceny = false;
    bool NieDrukEtykBezCeny = false;
    bool NieDrukEtykBezStanu = false;
    int DodacDoBufEtykiet = 1;    // 0 or 1: is a printed label also put into the label buffer?
    TSLVAkcjeEtykiet AkcjeEtykiet;
    bool ZAkcjamiQN = false;    // the actions include those of the promotion rules
};
