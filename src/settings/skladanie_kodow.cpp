#include "skladanie_kodow.h"

#include <utility>

namespace {

constexpr uint32_t przerwaWKodzie = 1000;    // milliseconds
constexpr size_t najdluzszyKod = 8192;

}    // namespace

void TSkladanieKodow::Dodaj(std::string_view znaki, uint32_t teraz)
{
    if (teraz - FOstatnio > przerwaWKodzie) {
        FPoczatek.clear();
        FZaDlugi = false;
    }
    for (const char znak : znaki) {
        FOstatnio = teraz;
        if (znak == '\r' || znak == '\n') {
            const std::string kod = std::exchange(FPoczatek, {});
            if (!std::exchange(FZaDlugi, false) && !kod.empty())
                FOnKod(AnsiString::FromBytes(kod));
        } else if (FPoczatek.size() == najdluzszyKod) {
            FZaDlugi = true;
        } else if (znak != '\0') {
            FPoczatek += znak;
        }
    }
}
