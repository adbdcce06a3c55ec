#include "wzorzec_tekstu.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>

#include "rtl/Windows1250.h"

namespace {

// 16 characters that the processor compares at once.
constexpr size_t naraz = 16;
using TZnaki = unsigned char __attribute__((vector_size(naraz)));
using TPolowki = uint64_t __attribute__((vector_size(naraz)));

// The first of 16 places that is marked; 16 when none is.
size_t Pierwsze(TPolowki miejsca)
{
    static_assert(std::endian::native == std::endian::little);
    const auto zera = [](uint64_t polowka) { return static_cast<size_t>(std::countr_zero(polowka)) / 8; };
    return miejsca[0] ? zera(miejsca[0]) : naraz / 2 + zera(miejsca[1]);
}

char InnaWielkosc(char znak)
{
    const TCharacter& litera = Windows1250[static_cast<unsigned char>(znak)];
    return static_cast<char>(litera.Upper == static_cast<unsigned char>(znak) ? litera.Lower : litera.Upper);
}

}    // namespace

TWzorzecTekstu::TWzorzecTekstu(const AnsiString& tekst, const AnsiString& maska, bool kazdaWielkoscLiter)
    : FOdPoczatku(maska[0] != '*'), FDoKonca(maska[maska.Length() - 1] != '*')
{
    for (int i = 0; i < maska.Length(); i++) {
        if (maska[i] == '*')
            continue;
        if (i == 0 || maska[i - 1] == '*')
            FOdcinki.emplace_back();
        const char znak = static_cast<char>(tekst[i]);
        FOdcinki.back().Znaki.push_back({znak, kazdaWielkoscLiter ? InnaWielkosc(znak) : znak, maska[i] == '?'});
    }
}

bool TWzorzecTekstu::TOdcinek::PasujeTu(const char* miejsce) const
{
    for (const TZnak& znak : Znaki) {
        if (*miejsce != znak.Litera && *miejsce != znak.DrugaWielkosc && !znak.Dowolny)
            return false;
        miejsce++;
    }
    return true;
}

size_t TWzorzecTekstu::TOdcinek::Znajdz(std::string_view wartosc, size_t od) const
{
    if (wartosc.size() < od + Znaki.size())
        return std::string_view::npos;
    const size_t ostatni = Znaki.size() - 1, koniec = wartosc.size() - ostatni;    // behind the last possible place
    const auto sprawdz = [&](size_t i, size_t doMiejsca) {
        while (i < doMiejsca && !PasujeTu(&wartosc[i]))
            i++;
        return i < doMiejsca ? i : std::string_view::npos;
    };
    if (koniec - od < naraz || Znaki.front().Dowolny || Znaki.back().Dowolny)
        return sprawdz(od, koniec);

    // Only where both its ends stand can it be.
    const auto gdzie = [](const char* miejsce, const TZnak& znak) {
        TZnaki znaki;
        std::memcpy(&znaki, miejsce, naraz);
        return (znaki == static_cast<unsigned char>(znak.Litera)) |
               (znaki == static_cast<unsigned char>(znak.DrugaWielkosc));
    };
    for (size_t i = od;; i = std::min(i + naraz, koniec - naraz)) {    // the last 16 may repeat some places
        const auto oba = gdzie(&wartosc[i], Znaki.front()) & gdzie(&wartosc[i + ostatni], Znaki.back());
        const size_t pierwsze = Pierwsze(reinterpret_cast<TPolowki>(oba));
        if (const size_t miejsce = sprawdz(i + pierwsze, i + naraz); miejsce != std::string_view::npos)
            return miejsce;
        if (i + naraz >= koniec)
            return std::string_view::npos;
    }
}

bool TWzorzecTekstu::Pasuje(std::string_view wartosc) const
{
    if (FOdcinki.size() == 1 && !FOdPoczatku && !FDoKonca)    // what people mostly look for
        return FOdcinki.front().Znajdz(wartosc, 0) != std::string_view::npos;
    size_t od = 0;
    for (const TOdcinek& odcinek : FOdcinki) {
        const size_t ile = odcinek.Znaki.size();
        if (wartosc.size() < od + ile)
            return false;
        const bool pierwszy = FOdPoczatku && &odcinek == &FOdcinki.front();
        const bool ostatni = FDoKonca && &odcinek == &FOdcinki.back();
        if (pierwszy && ostatni && wartosc.size() != ile)
            return false;
        const size_t miejsce = ostatni ? wartosc.size() - ile : pierwszy ? 0 : odcinek.Znajdz(wartosc, od);
        if (miejsce == std::string_view::npos || ((pierwszy || ostatni) && !odcinek.PasujeTu(&wartosc[miejsce])))
            return false;
        od = miejsce + ile;
    }
    return true;
}
