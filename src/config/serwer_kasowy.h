#pragma once
#include "rtl/AnsiString.h"

// Settings with which the till server works for one saved connection.
class TSLVKonfiguracjaSerKas {
public:
    // False when the connection has none: the defaults.
    static bool OdczytUstawienZRejestru(const AnsiString& polaczenie, AnsiString& uzytkownik, int& ponawianie,
                                        bool& kolejkowanie, AnsiString& katalog);
    // Raises when the till server isn't installed, and aborts silently without the right to write.
    void ZapisUstawienDoRejestru(const AnsiString& polaczenie) const;

    AnsiString Uzytkownik;
    int Ponawianie = 60;         // seconds between attempts to connect
    bool Kolejkowanie = true;    // it talks to one device at a time
    AnsiString Katalog;          // through which it exchanges files with the devices
};
