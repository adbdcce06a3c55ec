#include "FSlvPrPv.h"

#include "ui/okna.h"
#include "vcl/Buttons.h"

namespace {

class PodgladWydruku : public Okna {
protected:
    PodgladWydruku()
    {
        Drukarka.Graphic.OnBuild = [this](TMGraphicDocument& dokument) {
            Zbudowane++;
            for (int i = 0; i < 7; i++)
                dokument.AddPage([](TPageCanvas&) {});
        };
    }
    bool Pokaz(const std::function<void(TFmSLVPrintPreview& okno)>& krok)
    {
        D.Then([krok](TForm& okno) { krok(dynamic_cast<TFmSLVPrintPreview&>(okno)); });
        return TFmSLVPrintPreview::Execute(&Drukarka);
    }

    TMPrinter Drukarka{nullptr};
    int Zbudowane = 0;
};

}    // namespace

TEST_F(PodgladWydruku, KartkujeIZamykaSieKlawiszami)
{
    EXPECT_FALSE(Pokaz([this](TFmSLVPrintPreview& okno) {
        EXPECT_EQ("Podgląd wydruku", okno.GetText());
        EXPECT_EQ("1 / 7", okno.PanPage->GetText());
        D.Key(vkNext);
        EXPECT_EQ("2 / 7", okno.PanPage->GetText());
        D.Key(vkNext | scCtrl);
        EXPECT_EQ("7 / 7", okno.PanPage->GetText());
        D.Key(vkDivide);
        D.Key(vkPrior | scCtrl);
        const int cala = okno.FPodglad->GetZoom();
        D.Key(vkMultiply);
        EXPECT_LT(cala, okno.FPodglad->GetZoom());
        okno.FPodglad->SetZoom(20);
        D.Key(vkPrior | scCtrl);
        EXPECT_EQ("1..3 / 7", okno.PanPage->GetText());
        const int przed = okno.FPodglad->GetPosition();
        D.Key(vkDown);    // scrolls: there is nowhere else to go
        EXPECT_EQ(przed + Drukarka.LineStep, okno.FPodglad->GetPosition());
        D.Key(vkF2);    // only for liabilities
        D.Key(vkEscape);
    }));
    EXPECT_EQ(1, Zbudowane);
}

TEST_F(PodgladWydruku, PokazujeStronyDodaneWczesniej)
{
    Drukarka.Graphic.OnBuild = nullptr;
    Drukarka.Graphic.AddPage([](TPageCanvas&) {});
    Drukarka.Text.AddLine("Paragon");
    Drukarka.Text.AddLine("\fKopia");
    for (const char* strony : {"1 / 1", "1 / 2", "1 / 1"}) {
        Pokaz([&](TFmSLVPrintPreview& okno) {
            EXPECT_EQ(strony, okno.PanPage->GetText());
            D.Key(vkEscape);
        });
        Drukarka.Kind = Drukarka.GetUsesText() ? mdkGraphic : mdkText;
    }
}

TEST_F(PodgladWydruku, PowiekszenieMoznaWpisac)
{
    Pokaz([this](TFmSLVPrintPreview& okno) {
        const auto wpisz = [&](const char* tekst) {
            okno.FPodglad->SetZoom(90);
            okno.CbZoom->SetFocus();
            okno.CbZoom->SetText("");
            D.Type(tekst);
            const int podczas = okno.FPodglad->GetZoom();
            D.Key(vkReturn);
            EXPECT_EQ(okno.FPodglad, okno.GetActiveControl());
            EXPECT_EQ(ToText(okno.FPodglad->GetZoom()), okno.CbZoom->GetText());
            return ToText(podczas) + " " + ToText(okno.FPodglad->GetZoom());
        };
        EXPECT_EQ("125 125", wpisz("12a5"));
        EXPECT_EQ("90 10", wpisz("5"));    // the smallest that there is
        EXPECT_EQ("150 1000", wpisz("1500"));
        EXPECT_EQ("90 90", wpisz("x"));

        D.Key('P' | scAlt);
        D.Type("7");
        D.Key(vkEscape);
        EXPECT_EQ("90", okno.CbZoom->GetText());
        AnsiString kroki;
        for (const TShortCut klawisz : {vkAdd, vkAdd, vkSubtract, vkSubtract, vkSubtract}) {
            D.Key(klawisz);
            kroki += ToText(okno.FPodglad->GetZoom()) + " ";
        }
        EXPECT_EQ("100 125 100 64 50 ", kroki);
        D.Key(vkEscape);
    });
}

TEST_F(PodgladWydruku, PytaOEksportZobowiazan)
{
    Drukarka.Title = "Zobowiązania";
    Drukarka.ExportOfLiabilities = true;
    Drukarka.MayConfigure = false;
    Drukarka.OnExportAvailable = [](TObject*, bool&, bool&, bool&, bool&) {};
    EXPECT_TRUE(Pokaz([this](TFmSLVPrintPreview& okno) {
        EXPECT_EQ("Zobowiązania", okno.GetText());
        EXPECT_EQ("Powrót do edycji kwot zobowiązań", okno.StatBar->ButtonByName("Wyjscie").GetText());
        EXPECT_FALSE(okno.SbExport->GetEnabled());
        EXPECT_FALSE(okno.SbConfig->GetEnabled());
        D.Key(vkF2);
    }));
}

TEST_F(PodgladWydruku, EksportujeIPrzebudowujeDokument)
{
    D.Then([this](TForm&) { D.Key(vkF5); })
        .Then(
            [this](TForm&) {
                Drukarka.Graphic.NeedsRebuilding = true;
                D.Key(vkF2);
            },
            "TFmPaper");
    D.Then([this](TForm&) { D.Key(vkF3); }).Choose(Ustawienia.Folder.Sciezka("wydruk.pdf"));
    EXPECT_FALSE(Pokaz([this](TFmSLVPrintPreview&) { D.Key(vkEscape); }));
    EXPECT_EQ("%PDF", Ustawienia.Folder.Odczytaj("wydruk.pdf").substr(0, 4));
    EXPECT_EQ(2, Zbudowane);
}
