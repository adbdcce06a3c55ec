#include "USLVDB.h"
#include "rtl/Program.h"
#include "rtl/Registry.h"
#include "wsparcie/ustawienia.h"
#include "wsparcie/wsparcie.h"

namespace {

class Programy : public testing::Test {
protected:
    ~Programy() override { Program::SetWords(FSlowa); }
    const TWlasneUstawienia Ustawienia;

private:
    const std::vector<AnsiString> FSlowa = Program::Words();
};

void Zapisz(const char* nazwa, const AnsiString& wartosc)
{
    TRegistry rejestr;
    rejestr.RootKey = HKEY_LOCAL_MACHINE;
    rejestr.OpenKey("SOFTWARE\\TOLVAR\\SLVWin\\Instalacja", true);
    rejestr.WriteString(nazwa, wartosc);
}

}    // namespace

TEST_F(Programy, WartoscZLiniiPolecen)
{
    const struct {
        const char* tekst;
        int od;
        const char* wartosc;
    } przypadki[] = {
        {"-b\"Sklep - Nowy\" -u", 2, "Sklep - Nowy"},
        {"-bSklep-Nowy", 2, "Sklep"},
        {"-b \tSklep Nowy", 2, "Sklep"},
        {"-b\"Sklep", 2, ""},
        {"-bSklep\"Nowy\"", 2, "Sklep"},
        {"-b\r\nSklep", 2, ""},
        {"-b", 7, ""},
    };
    for (const auto& p : przypadki)
        EXPECT_EQ(TSLVBazaDanych::GetPathFromCmdLine(p.tekst, p.od), p.wartosc) << p.tekst;
}

TEST_F(Programy, NiepelneLogowanieZLiniiPolecen)
{
    TSLVBazaDanych baza(3, "7.9.1.0", 0);
    AnsiString polaczenie, uzytkownik, haslo;
    // What stands in quotes, such as the program's folder, holds no parameters.
    Program::SetWords({"/opt/x-biuro/x-u", "-B\"Sklep -ul. Nowa\"", "-u\"anna\""});
    EXPECT_FALSE(baza.DekodujParametryWywolaniaZewnProgramu(polaczenie, uzytkownik, haslo));
    EXPECT_EQ(polaczenie, "Sklep -ul. Nowa");
    EXPECT_EQ(uzytkownik, "anna");
}

TEST_F(Programy, Katalogi)
{
    EXPECT_EQ(TSLVBazaDanych::WczytajSciezkeDoBinariow(), Program::Folder());
    Zapisz("Binaria", " \\opt\\slv ");
    EXPECT_EQ(TSLVBazaDanych::WczytajSciezkeDoBinariow(), "\\opt\\slv\\");
    EXPECT_EQ(TSLVBazaDanych::OkreslSciezkeDoSterownikow(), "\\opt\\slv\\Lib\\");
    Zapisz("Binaria", "");
    EXPECT_EQ(TSLVBazaDanych::OkreslSciezkeDoSterownikow(), "Lib\\");
}

TEST_F(Programy, Naprawy)
{
    const auto czyNaprawa = [](const std::vector<AnsiString>& slowa) {
        Program::SetWords(slowa);
        return TSLVBazaDanych::SprawdzCzySaAutoNaprawyZCmdLine();
    };
    EXPECT_TRUE(czyNaprawa({"program", "-autorun", "ZamkOkr"}));
    EXPECT_FALSE(czyNaprawa({"program", "-autorun", "Raport"}));
    EXPECT_FALSE(czyNaprawa({"program", "-autorunZamkOkr"}));
}
