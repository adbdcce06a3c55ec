#include "FSlvArch.h"

#include "USlvArch.h"
#include "rtl/Registry.h"
#include "ui/okna.h"

namespace {

class Archiwizacja : public Okna {
protected:
    Archiwizacja()
    {
        TRegistry rejestr;
        rejestr.RootKey = HKEY_LOCAL_MACHINE;
        rejestr.OpenKey("SOFTWARE\\TOLVAR\\SLVWin\\Instalacja", true);
        rejestr.WriteString("Binaria", Folder.Sciezka());
    }
    // A script that leaves a file behind.
    void Skrypt(const std::string& nazwa) const
    {
        Folder.Zapisz(nazwa + ".arh", "OPIS \"Kopia " + nazwa + "\"\nKOPIUJ \"" + Folder.Natywna(nazwa + ".arh") +
                                          "\" \"" + Folder.Natywna("wykonano " + nazwa) + "\"\n");
    }
    bool Wykonano(const std::string& nazwa) const { return !Folder.Odczytaj("wykonano " + nazwa).empty(); }
    static void Uruchom() { TSLVSkrypt::WykonajWszystko(nullptr, nullptr, nullptr, nullptr); }

    const TTymczasowyFolder Folder;
};

TEST_F(Archiwizacja, WybranySkryptJestWykonywany)
{
    Skrypt("a");
    Skrypt("b");
    D.Then([&](TForm& okno) {
        EXPECT_FALSE(dynamic_cast<TFmSLVArchiwizacja&>(okno).StatBar->ButtonByName("OK").GetEnabled());
        D.Key(vkF2);    // nothing is chosen yet
    });
    D.Then([&](TForm&) { D.Key(vkDown | scAlt); });
    D.Then([&](TForm&) {
        D.Key(vkDown);
        D.Key(vkDown);
        D.Key(vkReturn);
    });
    D.Then([&](TForm&) { D.Key(vkF2); });
    Uruchom();
    EXPECT_TRUE(Wykonano("b") && !Wykonano("a"));
}

TEST_F(Archiwizacja, JedynySkryptCzekaWybrany)
{
    Skrypt("a");
    for (const TShortCut klawisz : {vkEscape, vkF2}) {
        EXPECT_FALSE(Wykonano("a"));
        D.Then([&, klawisz](TForm&) { D.Key(klawisz); });
        Uruchom();
    }
    EXPECT_TRUE(Wykonano("a"));
}

TEST_F(Archiwizacja, BezSkryptowJestKomunikat)
{
    D.Answer("OK", "Brak konfiguracji archiwizatora");
    Uruchom();
}

}    // namespace
