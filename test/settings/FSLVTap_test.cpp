#include "FSLVTap.h"

#include "USLVDB.h"
#include "ui/okna.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "wsparcie/stanowisko.h"

namespace {

class Tapeta : public Okna {
protected:
    Tapeta()
    {
        Ustawienia.Folder.Zapisz("moje pliki/start.png", "");
        Ustawienia.Folder.Zapisz("moje pliki/tapeta.png", "");
        Slv.FNazwaPolaczenia = "Sklep";
    }
    AnsiString Plik(const char* nazwa) const { return Ustawienia.Folder.Sciezka(AnsiString("moje pliki\\") + nazwa); }
    static AnsiString Zapisane()
    {
        return TStanowisko::Uzytkownik("Bazy") + "|" + TStanowisko::Uzytkownik("Bazy\\Sklep");
    }

    TSLVBazaDanych Slv{typZaplecze, "7.9.1.0", 0};
};

}    // namespace

TEST_F(Tapeta, WlasnePlikiIPowrotDoDomyslnych)
{
    D.Then([&](TForm& okno) {
        EXPECT_EQ("Ustawienia dla programu: Selvane", Kontrolka<TControl>(okno, "PanRodzajProgramu").GetText());
        auto& start = Kontrolka<TSLVEdit>(okno, "EdPathStart");
        EXPECT_EQ(0, start.GetText().Find("<BINARIA>\\"));
        EXPECT_FALSE(start.GetEnabled());
        D.Click(Kontrolka<TControl>(okno, "RbUserStart"));
        EXPECT_TRUE(start.GetEnabled());
        start.SetFocus();
        start.SelectAll();
        D.Key(vkDelete);
        EXPECT_FALSE(dynamic_cast<TFmSLVDBDlgBase&>(okno).StatBar->ButtonByName("OK").GetEnabled());
        D.Type(Plik("brak.png"));
        D.Click(Kontrolka<TControl>(okno, "RbUserTapeta"));
        Kontrolka<TSLVEdit>(okno, "EdPathTapeta").SetFocus();
        D.Key(vkReturn);    // opens the choice of a file
    });
    D.Choose(Plik("tapeta.png")).Then([&](TForm& okno) {
        EXPECT_EQ(Plik("tapeta.png"), Kontrolka<TSLVEdit>(okno, "EdPathTapeta").GetText());
        D.Key(vkF2);
        EXPECT_EQ("brak|brak", Zapisane());
        D.Type(Plik("start.png"));    // in place of the refused one
        D.Key(vkF2);
    });
    Oczekiwane = {"Brak pliku o podanej ścieżce"};
    EXPECT_TRUE(Slv.KonfigurujSciezkeBitmapyPulpitu(0));
    EXPECT_EQ("StartBmpPath3=\"" + Plik("start.png") + "\"|BmpPath3=\"" + Plik("tapeta.png") + "\"", Zapisane());

    D.Then([&](TForm& okno) {
        EXPECT_TRUE(Kontrolka<TSLVRadioButton>(okno, "RbUserTapeta").GetChecked());
        D.Click(Kontrolka<TControl>(okno, "RbDefaultTapeta"));
        D.Key(vkF2);
    });
    EXPECT_TRUE(Slv.KonfigurujSciezkeBitmapyPulpitu(0));
    EXPECT_EQ("StartBmpPath3=\"" + Plik("start.png") + "\"|", Zapisane());
}
