#include "FSlvNoUp.h"
#include "FSlvUnUp.h"
#include "rtl/Program.h"
#include "ui/okna.h"

namespace {

class PowiadomieniaUpgrade : public Okna {
protected:
    static AnsiString Napis(TForm& okno, const char* nazwa) { return Kontrolka<TLabel>(okno, nazwa).GetText(); }
};

}    // namespace

TEST_F(PowiadomieniaUpgrade, BezProgramuOknoZostaje)
{
    for (const bool opcja : {false, true}) {
        D.Then([&, opcja](TForm& okno) {
            EXPECT_EQ("[95] nowe stawki, ", Napis(okno, "LblUwaga2"));
            EXPECT_EQ(opcja ? "wymaganej do działania wybranej opcji w tej wersji programu."
                            : "wymaganej do działania tej wersji programu.",
                      Napis(okno, "LblUwaga3"));
            EXPECT_EQ("Up72_95.exe", Napis(okno, "LblJakUpgradowac2"));
            if (opcja)
                D.Key(vkF5);    // there is no such program
            D.Key(vkEscape);
        });
        EXPECT_FALSE(TFmSLVBrakUpgrade::Pokaz(95, "nowe stawki", "Sklep", opcja, nullptr));
    }
    ASSERT_EQ(1u, D.Errors.size());
    Oczekiwane = D.Errors;
}

TEST_F(PowiadomieniaUpgrade, WChmurzeNieMaStronyWWW)
{
    const std::vector<AnsiString> slowa = Program::Words();
    for (const bool chmura : {false, true}) {
        Program::SetWords(chmura ? std::vector<AnsiString>{"program", "-cloud", "-cpar", "baza=sklep;id=anna"} : slowa);
        D.Then([&, chmura](TForm& okno) {
            EXPECT_EQ(!chmura, dynamic_cast<TFmSLVDBDlgBase&>(okno).StatBar->ButtonByName("WWW").GetVisible());
            D.Key(vkEscape);
        });
        EXPECT_FALSE(TFmSLVNieznanyUpgrade::Pokaz(140, "nowe stawki", "Sklep", nullptr));
    }
    Program::SetWords(slowa);
}
