/*
 * Checks how the workstation name is read, cleaned, compared and changed, and the trial write that
 * tells whether the machine settings are writable. The tests seed keys with Wpisz, call the
 * methods under test, then compare the key as Maszyna prints it and the messages Komunikaty has
 * gathered.
 */
#include "FSlvDBAc.h"

#include <thread>

#include "USLVDB.h"
#include "rtl/Exceptions.h"
#include "wsparcie/stanowisko.h"

using NazwaStanowiska = TStanowisko;

TEST_F(NazwaStanowiska, OdczytZUstawienMaszyny)
{
    EXPECT_EQ("0", TSLVBazaDanych::OdczytajNazweStanowiska());
    Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", "Stanowisko", 5);
    // The number 5 stored above is not text, so it is passed over and the trimmed NumerStanowiska
    // answers instead.
    Wpisz(HKEY_LOCAL_MACHINE, "Kasy", {{"NumerStanowiska", " 12 "}});
    EXPECT_EQ("12", TSLVBazaDanych::OdczytajNazweStanowiska());
    Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Stanowisko", "Kasa nr 1 (żółte zaplecze)"}});
    EXPECT_EQ("Kasanr1żółtezaplecze", TSLVBazaDanych::OdczytajNazweStanowiska());
    // An empty text still counts as set: the name is empty and does not fall back to 12.
    Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Stanowisko", ""}});
    EXPECT_EQ("", TSLVBazaDanych::OdczytajNazweStanowiska());
}

TEST_F(NazwaStanowiska, PorownanieBezLiterIOdstepow)
{
    EXPECT_EQ(0, TSLVBazaDanych::PorownajNazwyStanowisk("KASA-1Ł", "kasa 1ł"));
    // The underscore is part of the name, while hyphens and spaces drop out before comparing.
    EXPECT_NE(0, TSLVBazaDanych::PorownajNazwyStanowisk("kasa_1", "kasa1"));
    EXPECT_LT(TSLVBazaDanych::PorownajNazwyStanowisk("kasa1", "Kasa2"), 0);
}

TEST_F(NazwaStanowiska, ZmianaZapisujeOczyszczonaNazwe)
{
    TSLVBazaDanych baza(typInstalator, "7.9.0.0", 0);
    baza.ZmienNazweStanowiska(" Biuro 2 ");
    EXPECT_EQ("Stanowisko=\"Biuro2\"", Maszyna("Instalacja"));
    EXPECT_TRUE(baza.CzyNazwaStanowiskaJest("BIURO-2"));

    EXPECT_THROW(baza.ZmienNazweStanowiska("---"), EAbort);
    EXPECT_EQ("Uwaga", Komunikaty());
    const TSubstitute tylkoOdczyt(Seams::MachineReadOnly, true);
    EXPECT_THROW(baza.ZmienNazweStanowiska("Kasa"), EAbort);
    EXPECT_EQ("Brak uprawnień w systemie do zapisu konfiguracji", Komunikaty());
    EXPECT_EQ("Biuro2", baza.FNazwaStanowiska);
}

TEST_F(NazwaStanowiska, ProbaZapisuSprzataPoSobie)
{
    Wpisz(HKEY_LOCAL_MACHINE, "Instalacja",
          {{"Test", "po przerwanej próbie"}, {"Test_2147483647", "po zabitym programie"}, {"Testy", "czyjeś"}});
    bool wolnoDrugiemu = false;
    int pauzy = 0;
    const TSubstitute pauza(Seams::Pause, [&](int) {    // another program tests meanwhile
        // The inner trial pauses too, so just the first pause starts a thread; join lets that
        // trial finish while the outer one is still under way.
        if (pauzy++ == 0)
            std::thread([&] {
                wolnoDrugiemu = TFmSLVDBNoUserPrivileges::CzyJestDostepDoLocalMachineSoftwareTolvar();
            }).join();
    });
    EXPECT_TRUE(TFmSLVDBNoUserPrivileges::CzyJestDostepDoLocalMachineSoftwareTolvar());
    EXPECT_TRUE(wolnoDrugiemu);
    // Leftovers named Test, or Test_ with a number, are swept; Testy is somebody else's and has to
    // stay.
    EXPECT_EQ("Testy=\"czyjeś\"", Maszyna("Instalacja"));
    const TSubstitute tylkoOdczyt(Seams::MachineReadOnly, true);
    EXPECT_FALSE(TFmSLVDBNoUserPrivileges::CzyJestDostepDoLocalMachineSoftwareTolvar());
    EXPECT_THROW(TSLVBazaDanych::TestPrzedZapisemLocalMachine(false), EAbort);
    EXPECT_EQ("", Komunikaty());
}
