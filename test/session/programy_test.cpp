#include <filesystem>
#include <thread>

#include "rtl/Program.h"
#include "rtl/Registry.h"
#include "wsparcie/baza.h"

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
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    AnsiString polaczenie, uzytkownik, haslo;
    // What stands in quotes, such as the program's folder, holds no parameters.
    Program::SetWords({"/opt/x-biuro/x-u", "-B\"Sklep -ul. Nowa\"", "-u\"anna\""});
    EXPECT_FALSE(baza.DekodujParametryWywolaniaZewnProgramu(polaczenie, uzytkownik, haslo));
    EXPECT_EQ(polaczenie, "Sklep -ul. Nowa");
    EXPECT_EQ(uzytkownik, "anna");
}

namespace {

class PrzekazanieLogowania : public TPrzezBaze {
protected:
    ~PrzekazanieLogowania() override { std::filesystem::current_path(FKatalog); }
    // A program that writes down the words with which it was started.
    void Zainstaluj(const char* program)
    {
        const std::string plik = std::string("Lib/") + program;
        Ustawienia.Folder.Zapisz(plik, "#!/bin/sh\nprintf '%s\\n' \"$@\" >slowa && mv slowa gotowe\n");
        std::filesystem::permissions(Ustawienia.Folder.Natywna(plik), std::filesystem::perms::owner_all);
        std::filesystem::current_path(Ustawienia.Folder.Natywna());
        Zapisz("Binaria", Ustawienia.Folder.Sciezka());
    }
    std::vector<AnsiString> SlowaProgramu()
    {
        while (!std::filesystem::exists("gotowe"))
            std::this_thread::yield();
        TStringList linie;
        linie.SetText(AnsiString(Ustawienia.Folder.Odczytaj("gotowe").c_str()));
        std::vector<AnsiString> slowa(linie.begin(), linie.end());
        slowa.insert(slowa.begin(), "program");
        return slowa;
    }

private:
    const std::filesystem::path FKatalog = std::filesystem::current_path();
};
NA_SERWERACH(PrzekazanieLogowania);

}    // namespace

TEST_P(PrzekazanieLogowania, DrugiProgramLogujeTegoSamego)
{
    const std::vector<AnsiString> slowa = Program::Words();
    Zainstaluj("Raporty.exe");
    Slv.StartTransakcji();
    Slv.ExecSQL("update Uzytkownik set Identyfikator = 'Łucja', Haslo = " +
                Slv.Literal(Slv.KodujHasloUzytkownika("Łucja", "Zażółć 7")) + " where UzId = 1");
    Slv.FUzId = 1;
    Slv.FIdentyfikatorUzytkownika = "Lucyna";    // until she was renamed
    Slv.FNazwaPolaczenia = "Sklep - ul. Żółta";
    Slv.UruchomZewnProgramPrzekazujacHaslo(" Raporty.exe ");

    AnsiString polaczenie, uzytkownik, haslo;
    Program::SetWords(SlowaProgramu());
    EXPECT_TRUE(Slv.DekodujParametryWywolaniaZewnProgramu(polaczenie, uzytkownik, haslo));
    Program::SetWords(slowa);
    EXPECT_EQ(polaczenie + "|" + uzytkownik, "Sklep - ul. Żółta|Łucja");
    EXPECT_TRUE(Slv.CzyZgadzaSieHasloUzytkownika(uzytkownik, haslo, Slv.ZakodowaneHasloBiezacegoUzytkownika()));

    // A quote would end the name, and what follows would count as further parameters.
    Slv.FNazwaPolaczenia = "Sklep\" -u\"admin";
    EXPECT_EQ(KodBledu([&] { Slv.UruchomZewnProgramPrzekazujacHaslo("Raporty.exe"); }), 1105);
    EXPECT_EQ(KodBledu([&] { Slv.UruchomZewnProgramPrzekazujacHaslo("Brak.exe"); }), 1027);
    Slv.WycofTransakcji();
    Slv.Odlacz();
    EXPECT_EQ(KodBledu([&] { Slv.UruchomZewnProgramPrzekazujacHaslo("Raporty.exe"); }), 1002);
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
