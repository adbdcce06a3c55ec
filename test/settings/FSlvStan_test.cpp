#include "FSlvStan.h"

#include <sys/stat.h>

#include "USLVDB.h"
#include "tollib/TMLgTools.h"
#include "typy_aplikacji.h"
#include "ui/okna.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "wsparcie/stanowisko.h"

namespace {

class KonfiguracjaStanowiska : public Okna {
protected:
    KonfiguracjaStanowiska() : FMiejsce(Seams::ProgramPath, [this] { return Folder() + "Selvane.exe"; })
    {
        for (const char* polaczenie : {"Kiosk", "Sklep"})
            Wpisz(AnsiString("Bazy\\") + polaczenie, {{"OdbcDsn", "x"}});
        Ustawienia.Folder.Zapisz("programy/Kastel.exe", "#!/bin/sh\ntouch \"$0.start\"\n");
        chmod(Ustawienia.Folder.Natywna("programy/Kastel.exe").c_str(), 0755);
        Slv.FNazwaPolaczenia = "Sklep";
    }
    AnsiString Folder() const { return Ustawienia.Folder.Sciezka("programy") + "\\"; }
    static void Wpisz(const AnsiString& klucz, const std::vector<std::pair<AnsiString, AnsiString>>& teksty)
    {
        TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, klucz, teksty);
    }
    static AnsiString Maszyna(const AnsiString& klucz) { return TStanowisko::Maszyna(klucz); }
    bool Pokaz(AnsiString* token = nullptr, const TSLVObslugaKSeF& ksef = {})
    {
        return TFmSLVNazwaStanowiska::Pokaz(&Slv, token, "Pomoc", ksef);
    }
    static bool Widac(TForm& okno, const char* nazwa) { return Kontrolka<TControl>(okno, nazwa).GetVisible(); }

    TSLVBazaDanych Slv{typZaplecze, "7.9.1.0", 0};

private:
    const TSubstitute<std::function<AnsiString()>> FMiejsce;
};

}    // namespace

TEST_F(KonfiguracjaStanowiska, ZapisujeWszystkoKlawiszami)
{
    D.Then([&](TForm& okno) {
        EXPECT_EQ("<nie używany>", Kontrolka<TSLVComboBox>(okno, "CbSKBaza").GetText());
        EXPECT_FALSE(Kontrolka<TSLVEdit>(okno, "EdSKUzytkownik").GetEnabled());
        EXPECT_EQ("", Kontrolka<TMEditor>(okno, "MEdAgPrzerwa").GetText());
        EXPECT_TRUE(Widac(okno, "LblUwaga1"));    // the till server works elsewhere, or not at all
        EXPECT_FALSE(Widac(okno, "EdToken"));
        D.Type("Kasa-1");
        D.Keys({vkTab});
        D.Type("S");    // Sklep
        D.Keys({vkTab});
        EXPECT_FALSE(Widac(okno, "LblUwaga1"));
        D.Type("ewa");
        D.Keys({vkTab, ' ', vkTab});
        D.Type("7");
        D.Keys({vkTab, vkTab});
        D.Type("C:\\Moje kasy");
        D.Keys({vkTab});
        D.Type("K");    // the Agent's: Kiosk
        D.Keys({vkTab});
        D.Type("jan");
        D.Keys({vkF2});
    });
    EXPECT_TRUE(Pokaz());
    EXPECT_EQ("Stanowisko=\"Kasa1\"", Maszyna("Instalacja"));
    EXPECT_EQ("Baza=\"Sklep\" Kolejkowanie=1 Ponawianie=7", Maszyna("SerwerKasowy"));
    EXPECT_EQ("Sklep=\"ewa\"", Maszyna("SerwerKasowy\\Uzytkownik"));
    EXPECT_EQ("Baza=\"Kiosk\" Ponawianie=60 Przerwa=0", Maszyna("Agent"));
    EXPECT_EQ("KartotekaKas=\"C:\\Moje kasy\" OdbcDsn=\"x\"", Maszyna("Bazy\\Sklep"));
    EXPECT_NE("", Ustawienia.Folder.Odczytaj("autostart/Kastel.desktop"));
}

TEST_F(KonfiguracjaStanowiska, DzialajacySerwerDowiadujeSieOZmianie)
{
    Wpisz("SerwerKasowy", {{"Baza", "Dawna"}});    // is no longer among the saved connections
    AnsiString polecenia;
    TMDDEServer serwer;
    serwer.SetService("SERWER_KASOWY");
    serwer.SetTopic("KONTROLA_SERWERA");
    serwer.OnExecute = [&](const AnsiString& polecenie) { polecenia += polecenie; };
    serwer.SetActive(true);
    D.Then([&](TForm&) { D.Keys({vkF3}); }).Answer("NO", "Serwer Kasowy jest już uruchomiony na tym stanowisku.");
    D.Then([&](TForm&) {
        EXPECT_EQ("", polecenia);
        D.Keys({vkF3});
    });
    D.Answer("YES");
    EXPECT_TRUE(Pokaz());
    EXPECT_EQ("ZmianaKonfiguracji", polecenia);
    EXPECT_EQ("Baza=\"Dawna\" Kolejkowanie=1 Ponawianie=60", Maszyna("SerwerKasowy"));

    serwer.SetActive(false);
    D.Then([&](TForm&) { D.Keys({vkF3}); });    // now it is started
    EXPECT_TRUE(Pokaz());
    chmod(Ustawienia.Folder.Natywna("programy/Kastel.exe").c_str(), 0644);
    D.Then([&](TForm&) { D.Keys({vkF3}); }).Answer("OK", "(natomiast konfiguracja została zapisana)");
    D.Then([&](TForm&) { D.Keys({vkEscape}); });
    EXPECT_FALSE(Pokaz());
}

TEST_F(KonfiguracjaStanowiska, TokenWracaDoProgramu)
{
    Ustawienia.Folder.Zapisz("en.mlg", "language=EN\nproduct=SlvWin\n[SlvDB_FSlvStan]\nLblTokenCaption=\"KSeF token:\"\n");
    TMLgTools angielski;
    angielski.SetFilePath(Ustawienia.Folder.Sciezka("en.mlg"));
    ASSERT_TRUE(angielski.LoadStringsFromFile(true, true, nullptr));
    const TSubstitute jezyk(TMLgTools::LgDB, &angielski);
    AnsiString token = "stary", wolania;
    const TSLVObslugaKSeF ksef{
        .GenerujTokenyDostepowe = [&](AnsiString& komunikat) { return !(komunikat = "Gotowe").IsEmpty(); },
        .KonfigurujCertyfikaty = [&](const AnsiString& stanowisko,
                                     bool poZapisie) { wolania += stanowisko + ToText(poZapisie); },
        .CzyJestCertyfikat = {},
        .PodajTokenDostepowy = [](AnsiString& konfiguracja, AnsiString&,
                                  AnsiString&) { return !(konfiguracja = "test").IsEmpty(); },
    };
    D.Then([&](TForm& okno) {
        auto& pole = Kontrolka<TSLVEdit>(okno, "EdToken");
        EXPECT_EQ("********", pole.GetText());
        EXPECT_EQ("test", Kontrolka<TSLVEdit>(okno, "EdTokenAuthKonfig").GetText());
        EXPECT_EQ("KSeF token:", Kontrolka<TControl>(okno, "LblToken").GetText());
        EXPECT_EQ("Konfiguracja:", Kontrolka<TControl>(okno, "LblTokenAuthKonfig").GetText());
        pole.SetFocus();
        pole.SelectAll();
        D.Key(vkDelete);
        D.Keys({'D' | scCtrl});
    });
    D.Answer("OK", "braku podania Tokenu KSeF").Then([&](TForm& okno) {
        Kontrolka<TSLVEdit>(okno, "EdToken").SetFocus();
        D.Type(" nowy ");
        D.Keys({'D' | scCtrl});
    });
    D.Answer("OK", "Gotowe").Then([&](TForm&) { D.Keys({'T' | scCtrl, vkEscape}); });
    EXPECT_FALSE(Pokaz(&token, ksef));
    EXPECT_EQ(" nowy ", token);
    D.Then([&](TForm& okno) {
        Kontrolka<TSLVEdit>(okno, "EdToken").SetFocus();
        D.Keys({vkEnd, vkLeft});
        D.Type("nowszy");    // in the middle of the stars
        D.Keys({vkTab, vkEscape});
    });
    EXPECT_FALSE(Pokaz(&token, ksef));
    EXPECT_EQ("nowszy", token);
    EXPECT_EQ("00", wolania);    // the workstation's name, and not after saving
}

TEST_F(KonfiguracjaStanowiska, SerwerKasowyNieUruchamiaSiebie)
{
    TSLVBazaDanych serwer(typSerwerKasowy, "7.9.1.0", 0);
    serwer.FNazwaPolaczenia = "Kiosk";
    Wpisz("SerwerKasowy", {{"Baza", "Sklep"}});
    D.Then([&](TForm& okno) {
        EXPECT_FALSE(dynamic_cast<TFmSLVDBDlgBase&>(okno).StatBar->ButtonByName("Uruchom").GetVisible());
        EXPECT_EQ("Sklep", Kontrolka<TControl>(okno, "StBaza").GetText());
        EXPECT_FALSE(Widac(okno, "LblUwaga1"));
        Kontrolka<TSLVEdit>(okno, "EdKatalog").SetText("C:\\Kasy");
        D.Keys({vkF2});
    });
    EXPECT_TRUE(serwer.KonfigurujNazweStanowiska(nullptr, "", nullptr, nullptr, nullptr, nullptr));
    EXPECT_EQ("KartotekaKas=\"C:\\Kasy\" OdbcDsn=\"x\"", Maszyna("Bazy\\Sklep"));
    EXPECT_EQ("OdbcDsn=\"x\"", Maszyna("Bazy\\Kiosk"));
}
