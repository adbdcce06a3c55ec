#include "wsparcie/baza.h"

#define main ProgramDemo
#include "../demo/program.cpp"
#undef main

namespace {

class Demo : public TNaSerwerach {};
NA_SERWERACH(Demo);

AnsiString Uruchom()
{
    char program[] = "program", polaczenie[] = "Sklep";
    char* slowa[] = {program, polaczenie};
    testing::internal::CaptureStdout();
    EXPECT_EQ(ProgramDemo(2, slowa), 0);
    return testing::internal::GetCapturedStdout().c_str();
}

}    // namespace

TEST_P(Demo, PokazujeZmianyStrukturyTylkoZaPierwszymRazem)
{
    const TWlasneUstawienia ustawienia;
    Baza().ZapiszPolaczenie("Sklep");
    for (const bool pierwszy : {true, false}) {
        const AnsiString ekran = Uruchom();
        EXPECT_EQ(ekran.Find("Konwersja struktury bazy") >= 0, pierwszy) << ekran.Utf8();
        EXPECT_GE(ekran.Find("Dodanie nowego towaru. Skrót: 'Obwarzanek'"), 0) << ekran.Utf8();
        EXPECT_GE(ekran.Find("Koniec sesji"), 0) << ekran.Utf8();
    }
}
