// The dialogs of the background services, by keyboard alone.
#include <sys/stat.h>

#include "FSLVDBDg.h"
#include "USLVDB.h"
#include "ui/okna.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "wsparcie/stanowisko.h"

namespace {

class OknaUslug : public Okna, public testing::WithParamInterface<int> {
protected:
    OknaUslug()
        : FMiejsce(Seams::ProgramPath, [this] { return Ustawienia.Folder.Sciezka("host") + "\\Selvane.exe"; }),
          FStany(Seams::ServiceState, [this](const AnsiString& usluga) {
              Pytanie = usluga;
              Pause(CzasOdpowiedzi);
              return Stan;
          })
    {
        Powieksz(GetParam());
        for (const char* plik : {"programy/Kastel.exe", "programy/SlvAgent.exe"})
            Ustawienia.Folder.Zapisz(plik, "");
        Wpisz("Instalacja", {{"Binaria", Ustawienia.Folder.Sciezka("programy") + "\\"}});
        for (const char* polaczenie : {"Kiosk", "Sklep"})
            Wpisz(AnsiString("Bazy\\") + polaczenie, {{"OdbcDsn", "x"}});
        Slv.FNazwaPolaczenia = "sklep";    // as somebody typed it
    }
    static void Wpisz(const AnsiString& klucz, const std::vector<std::pair<AnsiString, AnsiString>>& teksty)
    {
        TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, klucz, teksty);
    }
    static AnsiString Maszyna(const AnsiString& klucz) { return TStanowisko::Maszyna(klucz); }

    // Initials of the service buttons that work.
    static AnsiString Przyciski(TForm& okno)
    {
        AnsiString dostepne;
        for (const char* nazwa : {"Instaluj", "Odinstaluj", "Uruchom", "Zatrzymaj"})
            if (dynamic_cast<TFmSLVDBDlgBase&>(okno).StatBar->ButtonByName(nazwa).GetEnabled())
                dostepne += AnsiString(nazwa).Substring(0, 1);
        return dostepne;
    }
    void Wpisz(const char* tekst) { D.Type(tekst); }    // over the selected text
    void Wybierz(TForm& okno, int polaczenie) { WybierzZListy(D, okno, "CbBaza", polaczenie); }

    enum { kiosk = 1, sklep };    // places in the list of connections

    TSLVBazaDanych Slv{typZaplecze, "7.9.1.0", 0};
    int Stan = 0, CzasOdpowiedzi = 0;
    AnsiString Pytanie;    // the service that was asked for last

private:
    const TSubstitute<std::function<AnsiString()>> FMiejsce;
    const TSubstitute<std::function<int(const AnsiString&)>> FStany;
};
INSTANTIATE_TEST_SUITE_P(, OknaUslug, testing::Values(13, 20),
                         [](const auto& info) { return "Czcionka" + std::to_string(info.param); });

}    // namespace

TEST_P(OknaUslug, SerwerKasowyZapisanyDlaPolaczenia)
{
    D.Then([&](TForm& okno) {
        EXPECT_EQ("<usługa nie używana>", Kontrolka<TSLVComboBox>(okno, "CbBaza").GetText());
        EXPECT_FALSE(Kontrolka<TSLVEdit>(okno, "EdKatalog").GetEnabled());
        EXPECT_EQ("", Przyciski(okno));
        EXPECT_EQ("", Pytanie);
        Wybierz(okno, sklep);
        EXPECT_EQ("SvSLVKastel_Sklep", Pytanie);
        EXPECT_EQ("", Przyciski(okno));    // nobody to work as
        Wpisz("ewa");
        EXPECT_EQ("I", Przyciski(okno));
        D.Keys({'U' | scCtrl, vkTab});    // nothing to start: the text stays
        Wpisz("1200");    // no more than three digits fit
        D.Keys({vkTab, ' ', vkTab});
        Wpisz("C:\\Moje kasy ");
        D.Keys({'I' | scCtrl});    // the folder isn't taken yet
    });
    D.Answer("OK", "Katalog wymiany dla serwera kasowego nie został wskazany.");
    D.Then([&](TForm&) { D.Keys({vkF3}); });
    D.Then([&](TForm& okno) {
        EXPECT_EQ("Katalog=\"C:\\Moje kasy \" Kolejkowanie=0 Ponawianie=120 Uzytkownik=\"ewa\"",
                  Maszyna("SerKas\\US_Sklep"));
        D.Keys({vkUp, vkUp, vkUp});
        Wpisz("jan");
        Wybierz(okno, kiosk);
        EXPECT_EQ("", Kontrolka<TSLVEdit>(okno, "EdUzytkownik").GetText());
        EXPECT_EQ("60", Kontrolka<TMEditor>(okno, "MEdPonawianie").GetText());
        Wybierz(okno, sklep);
        EXPECT_EQ("ewa", Kontrolka<TSLVEdit>(okno, "EdUzytkownik").GetText());    // what was not saved is gone
        D.Keys({vkEscape});
    });
    EXPECT_FALSE(Slv.PokazKonfiguracjeUslugiSerwerKasowy());

    D.Then([&](TForm& okno) {
        EXPECT_EQ("Sklep", Kontrolka<TSLVComboBox>(okno, "CbBaza").GetText());
        D.Keys({vkF2});
    });
    EXPECT_TRUE(Slv.PokazKonfiguracjeUslugiSerwerKasowy());
}

// By its first letter, without opening the list.
TEST_P(OknaUslug, ZaWybranymPolaczeniemWpisujeSieUzytkownika)
{
    Slv.FNazwaPolaczenia = "";
    for (const auto pokaz : {&TSLVBazaDanych::PokazKonfiguracjeUslugiSerwerKasowy,
                             &TSLVBazaDanych::KonfigurujUstawieniaUslugiZamykaniaDnia}) {
        D.Then([&](TForm& okno) {
            Wpisz("S");
            D.Keys({vkTab});
            Wpisz("ewa");
            EXPECT_EQ("ewa", Kontrolka<TSLVEdit>(okno, "EdUzytkownik").GetText());
            D.Keys({vkEscape});
        });
        (Slv.*pokaz)();
    }
}

TEST_P(OknaUslug, PolaczenieSpozaListyZostaje)
{
    Wpisz("SerKas\\US_Dawne", {{"Uzytkownik", "ewa"}, {"Katalog", "C:\\Kasy"}});
    Slv.FNazwaPolaczenia = "Dawne";
    D.Then([&](TForm& okno) {
        EXPECT_EQ("Dawne", Kontrolka<TSLVComboBox>(okno, "CbBaza").GetText());
        D.Keys({vkF2});
    });
    EXPECT_TRUE(Slv.PokazKonfiguracjeUslugiSerwerKasowy());
    EXPECT_EQ("Katalog=\"C:\\Kasy\" Kolejkowanie=1 Ponawianie=60 Uzytkownik=\"ewa\"", Maszyna("SerKas\\US_Dawne"));
}

TEST_P(OknaUslug, PrzyciskiIdaZaStanemUslugi)
{
    Wpisz("SerKas\\US_Sklep", {{"Uzytkownik", "ewa"}, {"Katalog", "C:\\Kasy"}});
    const std::pair<int, const char*> stany[] = {{1, "OU"}, {2, "O"}, {4, "OZ"}, {0, "I"}};
    for (const auto& [stan, przyciski] : stany) {
        D.Then([&, stan = stan](TForm&) { Stan = stan; }).Wait(3100);
        D.Then([&, przyciski = przyciski](TForm& okno) { EXPECT_EQ(przyciski, Przyciski(okno)); });
    }
    D.Then([&](TForm&) { CzasOdpowiedzi = 1500; }).Wait(10'000);    // a slow answer: the window must stay usable
    D.Then([&](TForm&) {
        CzasOdpowiedzi = 0;
        Pytanie = "";
    });
    D.Wait(15'000).Then([&](TForm&) {
        EXPECT_EQ("", Pytanie);
        D.Keys({'I' | scCtrl});
    });
    D.Answer("OK", "Nie znaleziono pliku Dorvane.exe").Then([&](TForm&) { D.Keys({vkEscape}); });
    Slv.PokazKonfiguracjeUslugiSerwerKasowy();
}

TEST_P(OknaUslug, PolecenieIdzieDoUslugiKtoraWidac)
{
    for (const char* polaczenie : {"Kiosk", "Sklep"})
        Wpisz(AnsiString("SerKas\\US_") + polaczenie, {{"Uzytkownik", "ewa"}, {"Katalog", "C:\\Kasy"}});
    Stan = 4;
    D.Then([&](TForm&) {
        Wpisz("K");
        D.Keys({'Z' | scCtrl});
        EXPECT_EQ("SvSLVKastel_Kiosk", Pytanie);    // shown, not stopped
        D.Keys({'Z' | scCtrl});
    });
    D.Answer("OK", "Nie znaleziono pliku Dorvane.exe").Then([&](TForm&) { D.Keys({vkEscape}); });
    Slv.PokazKonfiguracjeUslugiSerwerKasowy();
}

TEST_P(OknaUslug, ZamykanieDniaWgNumeruIPolaczenia)
{
    Wpisz("UslugaZamk", {{"ListaUslug", "1;10;2"}});
    Wpisz("UslugaZamk\\N_2", {{"NazwaPolaczenia", "Kiosk"}, {"Uzytkownik", "jan"}});
    const auto stan = [](TForm& okno) {
        AnsiString tekst;
        for (const char* pole : {"EdNrUslugi", "CbBaza", "EdUzytkownik", "MEdOdczekac", "MEdProby", "MEdKontrola"})
            tekst += (tekst.IsEmpty() ? "" : ",") + Kontrolka<TWinControl>(okno, pole).GetText();
        return tekst;
    };
    D.Then([&](TForm& okno) {
        EXPECT_EQ("11,<usługa nie używana>,,5,5,15", stan(okno));
        Wybierz(okno, kiosk);
        EXPECT_EQ("2,Kiosk,jan,5,5,15", stan(okno));
        EXPECT_EQ("SvSLVZamkDnia2", Pytanie);
        Wybierz(okno, sklep);
        EXPECT_EQ("11,Sklep,,5,5,15", stan(okno));
        D.Keys({vkF2});
    });
    D.Answer("OK", "Nie wpisano nazwy użytkownika").Then([&](TForm& okno) {
        Wpisz("ewa");
        D.Keys({vkTab});
        Wpisz("abc");    // the smallest
        D.Keys({vkTab, vkTab, vkTab});
        EXPECT_EQ("11,Sklep,ewa,1,5,15", stan(okno));
        Wpisz("2");
        D.Keys({vkF3});    // belongs to another one, which is shown and not changed
        EXPECT_EQ("2,Kiosk,jan,5,5,15", stan(okno));
        Wybierz(okno, sklep);
        Wpisz("ewa");
        D.Keys({vkTab, vkTab, vkTab, vkTab});
        Wpisz("a3b");
        D.Keys({vkF3});
    });
    D.Answer("OK", "Proszę podać wyłącznie cyfry.").Then([&](TForm& okno) {
        EXPECT_EQ("3,Sklep,ewa,5,5,15", stan(okno));
        EXPECT_EQ("brak", Maszyna("UslugaZamk\\N_3"));
        D.Keys({'I' | scCtrl});
    });
    D.Answer("OK", "Konfiguracja usługi o numerze 3 nie została zapisana").Then([&](TForm&) {
        Wpisz("UslugaZamk", {{"ListaUslug", "1;10;2;7"}});    // another program has added one
        D.Keys({vkF2});
    });
    EXPECT_TRUE(Slv.KonfigurujUstawieniaUslugiZamykaniaDnia());
    EXPECT_EQ("ListaUslug=\"1;10;2;3;7\"", Maszyna("UslugaZamk"));
    EXPECT_EQ("MinutPrzerwy=15 NazwaPolaczenia=\"Sklep\" NrUslugi=\"3\" SekundOdczekacPoBledzie=5 "
              "SekundOdczekacStart=5 Uzytkownik=\"ewa\"",
              Maszyna("UslugaZamk\\N_3"));
}

TEST_P(OknaUslug, ZamykanieDniaUstawioneTymczasemGdzieIndziej)
{
    const auto innyProgram = [](const char* lista, const char* numer, const char* polaczenie) {
        Wpisz("UslugaZamk", {{"ListaUslug", lista}});
        Wpisz(AnsiString("UslugaZamk\\N_") + numer, {{"NazwaPolaczenia", polaczenie}, {"Uzytkownik", "jan"}});
    };
    D.Then([&](TForm& okno) {
        Wybierz(okno, sklep);
        Wpisz("ewa");
        innyProgram("1", "1", "Kiosk");
        D.Keys({vkF3});
        EXPECT_EQ("2", Kontrolka<TSLVEdit>(okno, "EdNrUslugi").GetText());
        EXPECT_EQ("1;2", Maszyna("UslugaZamk").Substring(12, 3));
        EXPECT_EQ("NazwaPolaczenia=\"Kiosk\" Uzytkownik=\"jan\"", Maszyna("UslugaZamk\\N_1"));
        EXPECT_GE(Maszyna("UslugaZamk\\N_2").Find("\"Sklep\""), 0);
        innyProgram("1;2", "2", "Centrala");
        innyProgram("1;2;3", "3", "Sklep");
        D.Keys({vkF2});
    });
    D.Answer("OK", "Połączenie Sklep jest już zdefiniowane dla uslugi o numerze 3");
    D.Then([&](TForm&) { D.Keys({vkEscape}); });
    EXPECT_FALSE(Slv.KonfigurujUstawieniaUslugiZamykaniaDnia());
    EXPECT_GE(Maszyna("UslugaZamk\\N_2").Find("\"Centrala\""), 0);
    EXPECT_EQ("brak", Maszyna("UslugaZamk\\N_4"));
}

TEST_P(OknaUslug, ZamykanieDniaBezNumeru)
{
    Wpisz("UslugaZamk", {{"NazwaPolaczenia", "Sklep"}, {"Uzytkownik", "ewa"}});
    D.Then([&](TForm& okno) {
        EXPECT_EQ("SvSLVZamkDnia", Pytanie);
        D.Keys({vkTab, vkDelete, vkTab, vkUp});
        Wpisz("jan");
        EXPECT_EQ("", Przyciski(okno));
        D.Keys({vkF3});
        EXPECT_EQ("I", Przyciski(okno));
        EXPECT_EQ("0", Kontrolka<TSLVEdit>(okno, "EdNrUslugi").GetText());
        D.Keys({vkUp, vkHome, vkF2});    // out of use
    });
    EXPECT_TRUE(Slv.KonfigurujUstawieniaUslugiZamykaniaDnia());
    EXPECT_EQ("MinutPrzerwy=15 NazwaPolaczenia=\"\" SekundOdczekacPoBledzie=5 SekundOdczekacStart=5 Uzytkownik=\"\"",
              Maszyna("UslugaZamk"));
}

TEST_P(OknaUslug, AgentDrukujeNaWybranychSerwerach)
{
    TStringList serwery;
    serwery.SetText("<brak>\nSala\nZaplecze");
    const auto pokaz = [&](bool zAkcjamiQN) {
        return Slv.PokazKonfiguracjeUslugiAgenta(
            &serwery, false, zAkcjamiQN,
            [](const AnsiString& serwer, bool& juzWybrany, int& gdzie) {
                juzWybrany = true;
                gdzie = 1;
                return serwer == "Sala";
            },
            nullptr);
    };
    D.Then([&](TForm& okno) {
        auto& akcje = Kontrolka<TMTextGrid>(okno, "GrSterowniki");
        EXPECT_EQ(4, akcje.GetRowCount());
        EXPECT_EQ("SvSLVAgent_Sklep", Pytanie);
        EXPECT_FALSE(Kontrolka<TSLVComboBox>(okno, "CbBaza").GetEnabled());
        EXPECT_FALSE(Kontrolka<TSLVComboBox>(okno, "CbDodawacDoBuforaEtykiet").GetEnabled());
        Wpisz("ewa");
        D.Keys({vkTab});
        Wpisz("0");
        D.Keys({vkTab, vkTab});
        akcje.OnAcceptText(&akcje, 1, 0, "Zaplecze", 2);
        akcje.OnAcceptText(&akcje, 2, 0, "x", -1);
        akcje.OnAcceptText(&akcje, 1, 1, "Sala", 1);
    });
    D.Answer("OK", "Serwer wydruku \"Sala\" jest już wybrany w konfiguracji wydruku etykiet reguł Quenlo.");
    D.Then([&](TForm&) { D.Keys({vkF2}); });
    EXPECT_TRUE(pokaz(false));
    EXPECT_EQ("DMSerwer=\"Zaplecze\" DodacDoBufEtykiet=1 DrukPrzeceny=0 NieDrukEtykBezCeny=0 NieDrukEtykBezStanu=0 "
              "PoIleEtykiet=1 Ponawianie=60 Przerwa=0 Uzytkownik=\"ewa\"",
              Maszyna("Agent\\US_Sklep"));

    D.Then([&](TForm& okno) {
        EXPECT_EQ(6, Kontrolka<TMTextGrid>(okno, "GrSterowniki").GetRowCount());
        D.Keys({vkTab, vkTab, vkTab, vkTab, ' ', vkF3, vkEscape});
    });
    EXPECT_FALSE(pokaz(true));
    EXPECT_GE(Maszyna("Agent\\US_Sklep").Find("NieDrukEtykBezStanu=1"), 0);
}

// After a refused write the dialog must not believe that its values are stored.
TEST_P(OknaUslug, OdmowaZapisuNieWygladaNaZapis)
{
    Wpisz("SerKas\\US_Sklep", {{"Uzytkownik", "ewa"}, {"Katalog", "C:\\Kasy"}});
    Oczekiwane = {"Brak pliku Serwera Kasowego w 'binariach'"};
    D.Then([&](TForm& okno) {
        std::remove(Ustawienia.Folder.Natywna("programy/Kastel.exe").c_str());
        D.Keys({vkTab});
        Wpisz("jan");
        D.Keys({vkF2});
        Wybierz(okno, kiosk);
        Wybierz(okno, sklep);
        EXPECT_EQ("ewa", Kontrolka<TSLVEdit>(okno, "EdUzytkownik").GetText());
        D.Keys({vkEscape});
    });
    EXPECT_FALSE(Slv.PokazKonfiguracjeUslugiSerwerKasowy());
}
