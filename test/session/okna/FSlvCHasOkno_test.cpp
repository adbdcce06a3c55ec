#include "FSlvCHasOkno.h"

#include "ui/okna.h"

using ZasadyHasel = Okna;

// By keyboard alone: Tab or Down goes on, the space bar ticks, F2 saves, Esc leaves.
TEST_F(ZasadyHasel, ZmienianeWgPrawUzytkownika)
{
    constexpr TShortCut spacja = ' ';
    const struct {
        const char* opis;
        bool wolnoZmieniac, wolnoDlaSieci, narzuconeZSieci;
        TSLVUserPwdCfg przed;    // letter case, strong passwords, whole network
        std::vector<TShortCut> klawisze;
        const char* po;    // the switches that are on, and the answer
    } przypadki[] = {
        {"both", true, false, false, {}, {spacja, vkTab, spacja, vkF2}, "WS-tak"},
        {"strong ones wait for letter case", true, false, false, {true, true}, {spacja, vkTab, vkF2}, "S-tak"},
        {"and come back with it", true, false, false, {false, true}, {spacja, vkF2}, "WS-tak"},
        {"given up", true, false, false, {true, true}, {vkEscape}, "WS-nie"},
        {"not allowed", false, true, false, {true, true}, {spacja, vkF2, vkEscape}, "WS-nie"},
        {"whole network", true, true, false, {}, {spacja, vkTab, spacja, vkF2}, "W-Ctak"},
        {"bound by the network", true, true, true, {true, false, true}, {spacja, vkF2, vkEscape}, "W-Cnie"},
        {"the tick itself binds nobody", true, true, true, {}, {spacja, vkF2}, "-Ctak"},
        {"not from here", true, false, true, {}, {spacja, vkF2}, "W-tak"},
    };
    for (const auto& p : przypadki) {
        TSLVUserPwdCfg zasady = p.przed;
        D.Then([&](TForm&) { D.Keys(p.klawisze); });
        const bool wynik =
            TFmSLVUstawieniaHaselUz::PokazUstawienia(&zasady, p.wolnoZmieniac, p.wolnoDlaSieci, p.narzuconeZSieci);
        EXPECT_EQ(p.po, AnsiString(zasady.CaseSensitive ? "W" : "") + (zasady.StrongPWD ? "S" : "") + "-" +
                            (zasady.GlobalOverride ? "C" : "") + (wynik ? "tak" : "nie"))
            << p.opis;
    }
}
