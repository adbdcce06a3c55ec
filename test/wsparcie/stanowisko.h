// A workstation with settings of its own, for tests of what reads and writes them.
#pragma once
#include <string>
#include <vector>

#include "rtl/Registry.h"
#include "wsparcie/ustawienia.h"
#include "wsparcie/wsparcie.h"

class TStanowisko : public testing::Test {
public:
    TStanowisko();
    ~TStanowisko() override;

    // A whole key in one line: names in order, texts in quotes. "brak" when there is none.
    static AnsiString Maszyna(const AnsiString& podklucz) { return Klucz(HKEY_LOCAL_MACHINE, podklucz); }
    static AnsiString Uzytkownik(const AnsiString& podklucz) { return Klucz(HKEY_CURRENT_USER, podklucz); }
    static AnsiString Klucz(TRegistryRoot korzen, const AnsiString& podklucz);    // an absolute path begins with "\"

    static void Wpisz(TRegistryRoot korzen, const AnsiString& podklucz,
                      const std::vector<std::pair<AnsiString, AnsiString>>& teksty);
    static void Wpisz(TRegistryRoot korzen, const AnsiString& podklucz, const AnsiString& nazwa, int liczba);

    AnsiString Komunikaty();    // titles of the message boxes since the last call

    const TWlasneUstawienia Ustawienia;
    bool Administrator = true;
    int Odpowiedz = 1;    // to every message box

private:
    AnsiString FKomunikaty;
    TSubstitute<std::function<bool()>> FAdministrator;
    TSubstitute<std::function<void(int)>> FPauza;
    TSubstitute<std::function<void(int&, const AnsiString&, const AnsiString&, int)>> FOkna;
};
