#include "FSlvCHas.h"
#include "USLVHAS.h"
#include "wsparcie/baza.h"

namespace {

class Hasla : public TPrzezBaze {
protected:
    void LiczySieWielkoscLiter(bool tak)
    {
        TSLVUserPwdCfg zasady;
        zasady.CaseSensitive = tak;
        zasady.WriteCfg(&Slv, false);
    }
};
NA_SERWERACH(Hasla);

}    // namespace

TEST(NormalizacjaHasla, PostacISila)
{
    const struct {
        const char* haslo;
        bool wielkoscLiter;
        int maks;
        const char* postac;
        int sila;
    } przypadki[] = {
        {" Żółw1 ", true, 16, "Zolw1", 3},
        {" Żółw1 ", false, 16, "ZOLW1", 2},
        {"abc", true, 16, "abc", 1},
        {"abcdefgh", true, 16, "abcdefgh", 2},
        {"Abcdefg1", true, 16, "Abcdefg1", 4},
        {"Abcdefg1!", true, 16, "Abcdefg1!", 5},
        {"Abcdefg1!", false, 16, "ABCDEFG1!", 4},
        {"ab cd", true, 16, "ab cd", 2},
        {"", true, 16, "", 0},
        {"12345678901234567890", true, 16, "1234567890123456", 2},
        {"12345678901234  7890", true, 16, "12345678901234", 2},
        {"1234567890", true, 5, "12345678", 2},
    };
    for (const auto& p : przypadki) {
        AnsiString haslo = p.haslo;
        EXPECT_EQ(NormalizujHaslo(haslo, p.wielkoscLiter, p.maks), p.sila) << p.haslo;
        EXPECT_EQ(haslo, p.postac);
    }
}

TEST_P(Hasla, PasujaWgZasadZChwiliZapisu)
{
    const struct {
        bool wielkoscLiter;
        const char *zapisane, *wpisane;
        bool zgodne;
    } przypadki[] = {
        {false, "Żółw 7", "ZOLW 7", true}, {false, "Żółw 7", "zolw 7", true}, {true, "Żółw 7", "Żółw 7", true},
        {true, "Żółw 7", "żółw 7", false}, {true, "KASA 7", "kasa 7", true},  {true, "KASA 7", "kasa 8", false},
        {true, "KASA 7", "", false},
    };
    for (const auto& p : przypadki) {
        LiczySieWielkoscLiter(p.wielkoscLiter);
        const AnsiString zakodowane = Slv.KodujHasloUzytkownika("Anna", p.zapisane);
        EXPECT_EQ(Slv.CzyZgadzaSieHasloUzytkownika("ANNA", p.wpisane, zakodowane + " "), p.zgodne)
            << p.zapisane << " " << p.wpisane << " " << p.wielkoscLiter;
        EXPECT_FALSE(Slv.CzyZgadzaSieHasloUzytkownika("ANNA", p.wpisane, ""));
    }
}

TEST_P(Hasla, ZmianaIdentyfikatora)
{
    LiczySieWielkoscLiter(true);
    const AnsiString zakodowane = Slv.KodujHasloUzytkownika("Anna", "Kasa 7");
    const AnsiString nowe = Slv.RekodujHasloUzytkownikaPoZmianieIdentyfikatora("anna", "Ewa", zakodowane);
    EXPECT_NE(nowe, zakodowane);
    EXPECT_EQ(Slv.DekodujHasloUzytkownika("ewa", nowe), "Kasa 7");
    EXPECT_EQ(Slv.DekodujHasloUzytkownika("Ewa", "zepsute"), "Ewa");
    EXPECT_EQ(KodBledu([&] { Slv.RekodujHasloUzytkownikaPoZmianieIdentyfikatora("Anna", "Ewa", "zepsute"); }), 1006);
}

TEST_P(Hasla, HasloIKartaBiezacegoUzytkownika)
{
    Slv.ExecSQL("update Uzytkownik set Haslo = '123', Aktywny = 1 where UzId = 2");
    Slv.FUzId = 2;
    EXPECT_EQ(Slv.ZakodowaneHasloBiezacegoUzytkownika(), "123");
    EXPECT_EQ(Slv.KodKartyBiezacegoUzytkownika(), "2001");
    Slv.ExecSQL("update Uzytkownik set Aktywny = 0 where UzId = 2");
    EXPECT_EQ(KodBledu([&] { Slv.ZakodowaneHasloBiezacegoUzytkownika(); }), 1004);
    Slv.Odlacz();
    EXPECT_EQ(KodBledu([&] { Slv.KodKartyBiezacegoUzytkownika(); }), 1002);
}

TEST_P(Hasla, Zasady)
{
    TSLVUserPwdCfg zasady, odczytane;
    zasady.StrongPWD = zasady.GlobalOverride = true;
    zasady.WriteCfg(&Slv, true);
    odczytane.ReadCfg(&Slv, true);
    EXPECT_FALSE(odczytane.StrongPWD);    // strong passwords need both letter cases
    EXPECT_TRUE(odczytane.GlobalOverride);

    zasady.CaseSensitive = true;
    zasady.WriteCfg(&Slv, false);
    odczytane.ReadCfg(&Slv, true);
    EXPECT_TRUE(odczytane.CaseSensitive && odczytane.StrongPWD);
    EXPECT_FALSE(odczytane.GlobalOverride);
}

TEST(HasloSerwisowe, OsiemLiterZTrzechTekstow)
{
    const TWlasneUstawienia ustawienia;
    const AnsiString haslo = TSLVBazaDanych(typZaplecze, "7.9.1.0", 0).HasloDealera();
    EXPECT_EQ(haslo.Length(), 8);
    for (int i = 0; i < 8; ++i)
        EXPECT_TRUE(haslo[i] >= 'A' && haslo[i] <= 'Z') << haslo.Utf8();
    EXPECT_EQ(WyliczHaslo("sklep próbny", "klucz haseł", "klucz serwisu"), haslo);
    EXPECT_NE(WyliczHaslo("sklep próbny 2", "klucz haseł", "klucz serwisu"), haslo);
    EXPECT_NE(WyliczHaslo("sklep próbny", "klucz haseł", "inny klucz"), haslo);
}
