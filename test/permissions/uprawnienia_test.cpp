#include "USLVUpr.h"

#include <algorithm>
#include <initializer_list>
#include <string>
#include <vector>

#include "wsparcie/wsparcie.h"

namespace {

TSLVUprawnienia Zbior(std::initializer_list<int> rodzaje)
{
    TSLVUprawnienia zbior;
    for (int rodzaj : rodzaje)
        zbior << TSLVUprawnienie{rodzaj};
    return zbior;
}

// "19-22 60": the kinds held.
std::string Rodzaje(const TSLVUprawnienia& zbior)
{
    const auto ma = [&](int rodzaj) { return zbior.Contains(TSLVUprawnienie{rodzaj}); };
    std::string wynik;
    for (int i = 0; i < liczbaUprawnien; ++i) {
        if (!ma(i))
            continue;
        const int pierwszy = i;
        while (ma(i + 1))
            ++i;
        wynik += (wynik.empty() ? "" : " ") + std::to_string(pierwszy);
        if (i > pierwszy)
            wynik += "-" + std::to_string(i);
    }
    return wynik;
}

TSLVUprawnienia Wszystkie()
{
    TSLVUprawnienia zbior;
    for (int i = 0; i < liczbaUprawnien; ++i)
        zbior << TSLVUprawnienie{i};
    return zbior;
}

}    // namespace

TEST(Uprawnienia, ZbiorTrzymaTylkoSwojeRodzaje)
{
    TSLVUprawnienia zbior = Zbior({643, 0, 310, 310, -1, 644, 1 << 30});
    EXPECT_EQ("0 310 643", Rodzaje(zbior));
    EXPECT_FALSE(zbior.Contains(TSLVUprawnienie{-1}) || zbior.Contains(TSLVUprawnienie{644}));

    TSLVUprawnienia kopia = zbior;
    kopia >> TSLVUprawnienie{310} >> TSLVUprawnienie{5};
    EXPECT_NE(zbior, kopia);
    EXPECT_EQ(kopia, Zbior({643, 0}));
    EXPECT_TRUE(kopia.Clear().Empty());
}

TEST(Uprawnienia, RoleSaDwomaBitami)
{
    const struct { int rola; const char* rodzaje; } role[] = {
        {-3, "72-73"}, {1, "72-73"}, {2, "58 72-73"}, {3, "59 72-73"}, {4, "58-59 72-73"}, {7, "58-59 72-73"},
    };
    for (const auto& r : role) {
        TSLVUprawnienia zbior = Zbior({58, 59, 72, 73});
        ZakodujRoleKasjeraDoUprawnien(zbior, r.rola);
        EXPECT_EQ(r.rodzaje, Rodzaje(zbior)) << r.rola;
        EXPECT_EQ(std::clamp(r.rola, 1, 4), DekodujRoleKasjeraZUprawnien(zbior));
        EXPECT_EQ(4, DekodujRoleUzytkownikaZUprawnien(zbior));
    }
    TSLVUprawnienia zbior;
    ZakodujRoleUzytkownikaDoUprawnien(zbior, 3);
    EXPECT_EQ("73", Rodzaje(zbior));
}

TEST(Uprawnienia, Reguly)
{
    const TSLVUprawnienia bezSprzedazy, zeSprzedaza = Zbior({21});
    const struct {
        TSLVUprawnienia zbior;
        const char* poprawiony;
        std::vector<int> rozstrzygniete = {}, wolne = {};       // some of the kinds that are returned, and that aren't
        const TSLVUprawnienia* poprzedni = nullptr;
    } przypadki[] = {
        {{}, "", {64, 79, 160, 190, 455, 456, 458}, {60, 101}},
        {Zbior({57, 58, 59, 265, 449}), "57-59 265 449"},
        {Zbior({0}), "0 60 101", {101}, {455, 456, 458}},
        {Zbior({79}), "2 60 79", {2}, {79}},
        {Zbior({17}), "19-23 27-40 60 217 219-220 300-304 616-621", {19, 27, 217}, {17, 33, 220}},
        {Zbior({85}), "60 85 266", {266, 267}},
        {Zbior({278}), "60 266 278", {266}, {267}},
        {Zbior({586}), "60", {411, 586}},
        {Zbior({9, 160}), "9 60 116-129 139 198 275", {139, 160}, {9}},
        {Zbior({21}), "21 30 60", {30}, {46}},
        {Zbior({21}), "21 30 60", {30}, {46}, &zeSprzedaza},
        {Zbior({21}), "21 30 46 60", {30}, {46}, &bezSprzedazy},
        {Wszystkie(), "0-16 18-95 97-289 292-643"},
    };
    for (const auto& p : przypadki) {
        SCOPED_TRACE("from " + Rodzaje(p.zbior));
        TSLVUprawnienia zbior = p.zbior;
        const TSLVUprawnienia wynik = LogiczniePoprawUprawnienia(zbior, p.poprzedni);
        EXPECT_EQ(p.poprawiony, Rodzaje(zbior));
        for (int rodzaj : p.rozstrzygniete)
            EXPECT_TRUE(wynik.Contains(TSLVUprawnienie{rodzaj})) << rodzaj;
        for (int rodzaj : p.wolne)
            EXPECT_FALSE(wynik.Contains(TSLVUprawnienie{rodzaj})) << rodzaj;

        LogiczniePoprawUprawnienia(zbior, nullptr);
        EXPECT_EQ(p.poprawiony, Rodzaje(zbior)) << "second pass";
    }
}
