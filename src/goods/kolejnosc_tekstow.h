#pragma once
#include <array>
#include <numeric>
#include <string>
#include <string_view>

inline namespace slvdb {

// The order of goods texts: any letter case, each Polish letter behind its plain one, other letters by their code.

inline constexpr auto wagiZnakow = [] {
    std::array<int, 256> wagi{};
    for (int znak = 0; znak < 256; znak++)
        wagi[static_cast<size_t>(znak)] = 3 * (znak >= 'A' && znak <= 'Z' ? znak + 32 : znak);
    constexpr struct {
        unsigned char Wielka, Mala, Zwykla, Ktora;
    } polskie[] = {{0xA5, 0xB9, 'a', 1}, {0xC6, 0xE6, 'c', 1}, {0xCA, 0xEA, 'e', 1},
                   {0xA3, 0xB3, 'l', 1}, {0xD1, 0xF1, 'n', 1}, {0xD3, 0xF3, 'o', 1},
                   {0x8C, 0x9C, 's', 1}, {0x8F, 0x9F, 'z', 1}, {0xAF, 0xBF, 'z', 2}};
    for (const auto& litera : polskie)
        wagi[litera.Wielka] = wagi[litera.Mala] = 3 * litera.Zwykla + litera.Ktora;
    return wagi;
}();

// The same order in one byte a character, for keys that are compared as bytes.
inline constexpr auto kolejnoscZnakow = [] {
    std::array<unsigned char, 3 * 256> mniejsze{};    // weights in use below each
    for (const int waga : wagiZnakow)
        mniejsze[static_cast<size_t>(waga)] = 1;
    std::exclusive_scan(mniejsze.begin(), mniejsze.end(), mniejsze.begin(), 0);
    std::array<unsigned char, 256> kolejnosc{};
    for (size_t znak = 0; znak < 256; znak++)
        kolejnosc[znak] = mniejsze[static_cast<size_t>(wagiZnakow[znak])];
    return kolejnosc;
}();

inline void DopiszKluczTekstu(std::string& klucze, std::string_view tekst)
{
    for (const char znak : tekst)
        klucze += static_cast<char>(kolejnoscZnakow[static_cast<unsigned char>(znak)]);
}

// Below 0, 0 or above 0. Windows-1250.
inline int PorownajTekstyTowarow(std::string_view a, std::string_view b)
{
    for (size_t i = 0; i < a.size() && i < b.size(); i++)
        if (const int roznica =
                wagiZnakow[static_cast<unsigned char>(a[i])] - wagiZnakow[static_cast<unsigned char>(b[i])])
            return roznica;
    return static_cast<int>(a.size() > b.size()) - static_cast<int>(a.size() < b.size());
}

}    // namespace slvdb
