// A program's own names, some of which the library has too. Without optimisation each of them is a symbol of its own,
// and none may take the place of the library's, nor the other way round.
#include <cstdlib>
#include <string>
#include <vector>

static bool wlasne = false;    // nobody but this file may call what stands here

template <class T>
static T Moje(T wynik)
{
    if (!wlasne)
        std::abort();
    return wynik;
}

// A class whose every member the program's own objects need.
#define KLASA(Nazwa)                                                                                                   \
    struct Nazwa {                                                                                                     \
        Nazwa() { Moje(0); }                                                                                           \
        Nazwa(const Nazwa& inna) : Dane(inna.Dane) { Moje(0); }                                                        \
        virtual ~Nazwa() { Moje(0); }                                                                                  \
        std::vector<std::string> Dane{"a", "b"};                                                                       \
    }
KLASA(Tabela);
KLASA(Kolumna);
KLASA(Indeks);
KLASA(Krok);
KLASA(Exception);
KLASA(Process);
KLASA(TTransakcja);
KLASA(TZapytanie);
KLASA(TTowary);

double Now() { return Moje(1.5); }
double Date() { return Moje(2.5); }
void Pause(int) { Moje(0); }
void Abort() { Moje(0); }
unsigned Ticks() { return Moje(0U); }
std::string ToText(long long liczba) { return Moje(std::to_string(liczba)); }
std::string ToHex(unsigned long long, int) { return Moje(std::string()); }
int ZnajdzKrok(int numer) { return Moje(numer); }
int ZnajdzSilnik(int numer) { return Moje(numer); }
int Application = 7;
int Windows1250[256];

namespace Screen {
int GetWidth() { return Moje(1); }
}    // namespace Screen
namespace Program {
int Id() { return Moje(1); }
}    // namespace Program
namespace Files {
int Count() { return Moje(1); }
}    // namespace Files
namespace Seams {
std::string MachineFolder = "/nowhere";
int Now = 5;
}    // namespace Seams

template <class T>
static void Uzyj()
{
    const T pierwsza, druga(pierwsza);
    if (druga.Dane != std::vector<std::string>{"a", "b"})
        std::abort();
}

static const bool uzyte = [] {
    wlasne = true;
    Uzyj<Tabela>();
    Uzyj<Kolumna>();
    Uzyj<Indeks>();
    Uzyj<Krok>();
    Uzyj<Exception>();
    Uzyj<Process>();
    Uzyj<TTransakcja>();
    Uzyj<TZapytanie>();
    Uzyj<TTowary>();
    Pause(0);
    Abort();
    const bool dobre = Now() + Date() == 4 && Ticks() == 0 && ToText(12) == "12" && ToHex(1, 2).empty() &&
                       ZnajdzKrok(3) + ZnajdzSilnik(4) == 7 &&
                       Screen::GetWidth() + Program::Id() + Files::Count() == 3 && Application == 7 &&
                       Windows1250[65] == 0 && Seams::MachineFolder == "/nowhere" && Seams::Now == 5;
    if (!dobre)
        std::abort();
    wlasne = false;
    return true;
}();
