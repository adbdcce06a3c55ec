/*
 * Gives a test a temporary folder and points the registry, secrets and autostart places into it.
 * Files go in and out as raw bytes under the names Natywna builds, which Sciezka turns into
 * backslash form. Only the secrets file is written at the start, so both registry hives begin
 * empty.
 */
#include "wsparcie/ustawienia.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

// clang-format off
constexpr char sekrety[] = R"("HasloKlucz"=text:"klucz haseł"
"SerwisKlucz"=text:"klucz serwisu"
"TokenKlucz"=text:"klucz tokenów"
"KatalogKlucz"=text:"klucz katalogu"
"Instalacja"=text:"sklep próbny"
"HasloBazy"=text:"slv"
"TokenDemo"=text:"token demo"
"Ochrona"=hex:000102030405060708090A0B0C0D0E0F101112131415161718191A1B1C1D1E1F
)";
// clang-format on

TTymczasowyFolder::TTymczasowyFolder()
{
    FFolder = (std::filesystem::temp_directory_path() / "próba XXXXXX").string();
    // mkdtemp writes the real name over the six X in place, so FFolder holds it afterwards.
    if (!mkdtemp(FFolder.data()))
        throw std::runtime_error("mkdtemp " + FFolder);
}

TTymczasowyFolder::~TTymczasowyFolder()
{
    // Takes an error code, as an exception must not leave a destructor.
    std::error_code pominiety;
    std::filesystem::remove_all(FFolder, pominiety);
}

AnsiString TTymczasowyFolder::Sciezka(const AnsiString& nazwa) const
{
    return Replace(AnsiString(Natywna(nazwa.Utf8())), "/", "\\");
}

std::string TTymczasowyFolder::Natywna(const std::string& nazwa) const
{
    return nazwa.empty() ? FFolder : FFolder + "/" + nazwa;
}

void TTymczasowyFolder::Zapisz(const std::string& nazwa, const std::string& tresc) const
{
    const std::filesystem::path plik = Natywna(nazwa);
    std::filesystem::create_directories(plik.parent_path());
    std::ofstream(plik, std::ios::binary) << tresc;
}

std::string TTymczasowyFolder::Odczytaj(const std::string& nazwa) const
{
    std::stringstream tresc;
    tresc << std::ifstream(Natywna(nazwa), std::ios::binary).rdbuf();
    return tresc.str();
}

// Folder is the first member, so it exists before the places inside it are named and is deleted
// only after the substitutes are gone.
TWlasneUstawienia::TWlasneUstawienia()
    : FKomputer(Seams::MachineFolder, Folder.Natywna("komputer")),
      FUzytkownik(Seams::UserFolder, Folder.Natywna("uzytkownik")),
      FAutostart(Seams::AutostartFolder, Folder.Natywna("autostart")), FTylkoOdczyt(Seams::MachineReadOnly, false),
      FAdministrator(Seams::IsAdministrator, [] { return true; })
{
    Folder.Zapisz("komputer/secrets.txt", sekrety);
}
