#include "skladanie_kodow.h"

#include <utility>

namespace {

constexpr uint32_t przerwaWKodzie = 1000, przerwaMiedzyKodami = 50;    // milliseconds: at most, at least
constexpr size_t najdluzszyKod = 8192;

}    // namespace

void TSkladanieKodow::Dodaj(std::string_view znaki, uint32_t teraz)
{
    const uint32_t cisza = teraz - FOstatnio;
    if (!FPomijany && cisza > przerwaWKodzie)
        FPoczatek.clear();
    if (znaki.empty() && cisza >= FPomijany)    // characters may have waited for a busy machine
        FPomijany = 0;
    for (const char znak : znaki) {
        FOstatnio = teraz;
        if (znak == '\r' || znak == '\n') {
            const std::string kod = std::exchange(FPoczatek, {});
            if (!std::exchange(FPomijany, 0) && !kod.empty())
                FOnKod(AnsiString::FromBytes(kod));
        } else if (FPoczatek.size() == najdluzszyKod) {
            FPoczatek.clear();
            FPomijany = przerwaWKodzie;
        } else if (znak != '\0' && !FPomijany) {
            FPoczatek += znak;
        }
    }
}

void TSkladanieKodow::ZacznijWSrodku(uint32_t teraz)
{
    FOstatnio = teraz;
    FPomijany = przerwaMiedzyKodami;
}
