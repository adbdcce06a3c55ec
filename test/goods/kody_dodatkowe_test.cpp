#include "USlvTKod.h"

#include <map>
#include <random>
#include <set>

#include "wsparcie/wsparcie.h"

namespace {

AnsiString Kody(const TSLVBufTowIdxKodDod& indeks, int towId)
{
    AnsiString kody;
    for (AnsiString kod; indeks.FindNextCode(towId, kod);)
        kody += kod + " ";
    return kody;
}

}    // namespace

TEST(KodyDodatkowe, WKolejnosciSlownika)
{
    TSLVBufTowIdxKodDod indeks;
    AnsiString kod = "x";
    EXPECT_FALSE(indeks.FindNextCode(5, kod));
    EXPECT_EQ(kod, "x");
    for (const char* nowy : {"B2", "a1", "C3", "A1", ""})
        indeks.AddCode(5, nowy);
    indeks.AddCode(4, "z");
    indeks.AddCode(6, "a");
    EXPECT_EQ(Kody(indeks, 5), "a1 B2 C3 ");
    kod = "b";
    EXPECT_TRUE(indeks.FindNextCode(5, kod));
    EXPECT_EQ(kod, "B2");

    indeks.RemoveCodes(5);
    EXPECT_EQ(Kody(indeks, 4) + Kody(indeks, 5) + Kody(indeks, 6), "z a ");
    indeks.AddCode(5, "A1");    // one that comes back takes the new spelling
    EXPECT_EQ(Kody(indeks, 5), "A1 ");
    indeks.Clear();
    EXPECT_EQ(Kody(indeks, 5), "");
}

// What years of refreshes do, against a plain set; a loop over all goods finds the same.
TEST(KodyDodatkowe, PoWieluZmianach)
{
    TSLVBufTowIdxKodDod indeks;
    std::map<int, std::set<std::string>> wzor;
    std::mt19937 los(7);
    for (int i = 0; i < 20000; i++) {
        const int towId = static_cast<int>(los() % 300);
        if (los() % 4 == 0) {
            indeks.RemoveCodes(towId);
            wzor.erase(towId);
        } else {
            const AnsiString kod = ToText(static_cast<int>(los() % 1000), 4);
            indeks.AddCode(towId, kod);
            wzor[towId].insert(kod.Bytes());
        }
    }
    size_t miejsce = 0;
    for (int krok : {1, 7, -3})    // also from another place each time
        for (int i = 0; i < 300; i++) {
            const int towId = (krok * i % 300 + 300) % 300;
            std::set<std::string> kody;
            indeks.CzyKtorys(towId, miejsce, [&](std::string_view kod) {
                kody.emplace(kod);
                return false;
            });
            EXPECT_EQ(kody, wzor[towId]) << towId;
            if (!kody.empty()) {
                EXPECT_TRUE(
                    indeks.CzyKtorys(towId, miejsce, [&](std::string_view kod) { return kod == *kody.rbegin(); }));
            }
        }
}

TEST(KodyDodatkowe, StanMagazynuCentralnegoWSetnych)
{
    EXPECT_EQ(ZakodujStanMagCentrDoParam(12.34), 1234);
    EXPECT_EQ(ZakodujStanMagCentrDoParam(-1.5), -150);
    EXPECT_EQ(ZakodujStanMagCentrDoParam(1e12), INT_MAX);
    EXPECT_EQ(OdkodujStanMagCentrZParam(1234), 12.34);
}
