// Places of a test's own, so that tests neither meet each other nor touch the machine's settings.
#pragma once
#include <string>

#include "rtl/Seams.h"

// Deleted at the end with all that it holds. Its name has a blank and a Polish letter.
class TTymczasowyFolder {
public:
    TTymczasowyFolder();
    ~TTymczasowyFolder();
    TTymczasowyFolder(const TTymczasowyFolder&) = delete;
    TTymczasowyFolder& operator=(const TTymczasowyFolder&) = delete;

    AnsiString Sciezka(const AnsiString& nazwa = "") const;      // with "\", as the library writes paths
    std::string Natywna(const std::string& nazwa = "") const;    // UTF-8 with "/"
    void Zapisz(const std::string& nazwa, const std::string& tresc) const;
    std::string Odczytaj(const std::string& nazwa) const;    // empty when there is no such file

private:
    std::string FFolder;
};

// Both registry hives, empty, and a set of secrets, for whom the system lets do anything. Programs started by the test
// keep the system's places.
class TWlasneUstawienia {
public:
    TWlasneUstawienia();

    const TTymczasowyFolder Folder;    // komputer/registry.txt, komputer/secrets.txt, uzytkownik/registry.txt

private:
    TSubstitute<std::string> FKomputer, FUzytkownik, FAutostart;
    TSubstitute<bool> FTylkoOdczyt;
    TSubstitute<std::function<bool()>> FAdministrator;
};
