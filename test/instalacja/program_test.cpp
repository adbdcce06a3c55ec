#include <cstdio>
#include <cstdlib>

#include "wsparcie/baza.h"

namespace {

// The first program of the documentation, built against the installed library.
class Instalacja : public TNaSerwerach {
protected:
    Instalacja()
    {
        setenv("FOLDER_KOMPUTERA", Seams::MachineFolder.c_str(), 1);
        setenv("XDG_CONFIG_HOME", Seams::UserFolder.c_str(), 1);
    }

    // What it prints on both streams, and its exit code.
    static std::string Uruchom(const std::string& slowa)
    {
        std::string wynik;
        std::FILE* const program = popen((PIERWSZY_PROGRAM " " + slowa + " 2>&1").c_str(), "r");
        for (int znak = 0; (znak = std::fgetc(program)) != EOF;)
            wynik += static_cast<char>(znak);
        return wynik + std::to_string(WEXITSTATUS(pclose(program)));
    }

    const TWlasneUstawienia Ustawienia;
};
NA_SERWERACH(Instalacja);

}    // namespace

TEST_P(Instalacja, PierwszyProgram)
{
    const TProbnaBaza sklep(GetParam());
    sklep.ZapiszPolaczenie("Sklep");
    for (int raz = 1; raz <= 2; raz++)
        EXPECT_EQ(Uruchom("Sklep"), "Mleko 2% 1 l: 3.49 zł\nMleko 3,2% 1 l: 3.29 zł\n0") << raz;
    EXPECT_EQ(Uruchom("Sklad"), "[SLV/DB/1001] Błąd konfiguracji połączenia\n"
                                "Brak lub błędne wpisy w rejestrze definiujące wybrane połączenie do bazy danych\n"
                                "Połączenie \"Sklad\"\nBrak parametru \"OdbcDsn\"\n1");
}
