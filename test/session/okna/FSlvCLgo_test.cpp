#include "FSlvCLgo.h"

#include "ui/okna.h"

namespace {

class UstawieniaWylogowania : public Okna {
protected:
    bool Pokaz(bool administrator = true, bool zSiecia = true, bool narzucone = false)
    {
        return TFmSLVAutoLogoutCFG::Pokaz(&Parametry, administrator, zSiecia, narzucone);
    }
    TSLVAutoLogoutParams Parametry;
};

}    // namespace

TEST_F(UstawieniaWylogowania, MinutyCoPolowe)
{
    const struct {
        const char* wpisane;
        int sekundy;
    } przypadki[] = {{"2,3", 150}, {"0.2", 0}, {"1000", 60000}, {"", 0}, {" 7 ", 420}};
    for (const auto& [wpisane, sekundy] : przypadki) {
        Parametry.ToLock = 600;
        D.Then([&, wpisane = wpisane](TForm&) {
            D.Key(vkDelete);    // the whole text is selected
            D.Type(wpisane);
            D.Key(vkF2);
        });
        EXPECT_TRUE(Pokaz());
        EXPECT_EQ(sekundy, Parametry.ToLock) << wpisane;
    }

    const struct {
        const char* wpisane;
        TShortCut potem;
    } odmowy[] = {{"1001", vkF2}, {"-1", vkTab}, {"x", vkReturn}};
    for (const auto& [wpisane, potem] : odmowy) {
        Parametry.ToLock = 600;
        D.Then([&, wpisane = wpisane, potem = potem](TForm&) {
            D.Type(wpisane);
            D.Key(potem);
        });
        D.Answer("OK", "Należy podać liczbę minut");
        D.Then([&, wpisane = wpisane](TForm&) {
            EXPECT_EQ(600, Parametry.ToLock) << wpisane;
            D.Type("8");    // in place of the refused text
            D.Key(vkF2);
        });
        EXPECT_TRUE(Pokaz());
        EXPECT_EQ(480, Parametry.ToLock) << wpisane;
    }
}

TEST_F(UstawieniaWylogowania, ZmianaWSieciWymagaZgody)
{
    D.Then([&](TForm& okno) {
        Kontrolka<TSLVCheckBox>(okno, "CbCalaSiec").SetChecked(true);
        D.Key(vkF2);
    });
    D.Answer("CANCEL", "włączane jest nadpisywanie");
    D.Then([&](TForm&) { D.Key(vkF2); });
    D.Answer("OK", "obowiązywała również we wszystkich sklepach");
    EXPECT_TRUE(Pokaz());
    EXPECT_TRUE(Parametry.GlobalOverride);

    // Imposed from outside, or for who is no administrator: to be read only.
    for (const bool administrator : {true, false}) {
        D.Then([&](TForm& okno) {
            const auto& pasek = *dynamic_cast<TFmSLVDBDlgBase&>(okno).StatBar;
            EXPECT_FALSE(pasek.ButtonByName("OK").GetVisible());
            EXPECT_EQ("Powrót", pasek.ButtonByName("Anuluj").GetText());
            EXPECT_FALSE(Kontrolka<TMEditor>(okno, "MEdCzasDoAutoBlokady").GetEnabled());
            D.Key(vkF2);
            D.Key(vkEscape);
        });
        EXPECT_FALSE(Pokaz(administrator, true, administrator));
    }
}
