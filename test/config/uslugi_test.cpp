/*
 * Checks the settings of the background programs: cash server, agent, day closing, REVU exchange
 * and taxpayer checks, along with the devices folder of a connection. Most tests save through
 * TSLVBazaDanych, compare the raw key, then read back, because limits may be applied on either
 * side. Autostart is no value in the program's own key but an entry under the system's Run key, so
 * changing it needs administrator rights and an existing program file.
 */
#include "USLVDBEr.h"
#include "tollib/TdtTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"

class Uslugi : public TStanowisko {
protected:
    // Autostart is refused when the program file is missing, so Kastel.exe has to exist. There is
    // no agent program here, and one test relies on that.
    Uslugi()
    {
        Ustawienia.Folder.Zapisz("programy/Kastel.exe", "");
        Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", Programy}});
    }
    static AnsiString Autostart() { return Klucz(HKEY_LOCAL_MACHINE, kluczAutostartu); }
    static AnsiString SerKas()
    {
        // The starting values differ from the defaults, so a setting that the reader leaves
        // untouched shows up in the text.
        AnsiString polaczenie = "?";
        bool autostart = true, kolejkowanie = false;
        int ponowienie = -1;
        const bool jest = TSLVBazaDanych::OdczytajUstawieniaSerKas(polaczenie, autostart, ponowienie, kolejkowanie);
        return polaczenie + " " + ToText(autostart) + " " + ToText(ponowienie) + " " + ToText(kolejkowanie) +
               (jest ? " jest" : " brak");
    }
    static AnsiString Zamykanie(const AnsiString& numer)
    {
        // These too differ from the defaults " 5 5 15", to show that each output is really set.
        AnsiString polaczenie = "?", uzytkownik = "?";
        int start = 0, ponowienie = 0, przerwa = 0;
        const bool jest = TSLVBazaDanych::OdczytajUstawieniaUslugiZamykaniaDnia(polaczenie, uzytkownik, start,
                                                                                ponowienie, przerwa, numer);
        return polaczenie + "/" + uzytkownik + " " + ToText(start) + " " + ToText(ponowienie) + " " + ToText(przerwa) +
               (jest ? " jest" : " brak");
    }

    static constexpr char kluczAutostartu[] = "\\SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Run";
    const AnsiString Programy = Ustawienia.Folder.Sciezka("programy") + "\\";
};

TEST_F(Uslugi, SerwerKasowyZAutostartem)
{
    TRegistry rejestr;
    rejestr.RootKey = HKEY_LOCAL_MACHINE;
    rejestr.DeleteKey(kluczAutostartu);    // a file written by hand lacks it
    EXPECT_EQ(" 0 60 1 brak", SerKas());
    TSLVBazaDanych::ZapiszUstawieniaSerKas(" Sklep ", true, 5000, false);
    // The value 5000 is stored as given and limited when read, to 999. Likewise -5 further down is
    // stored and read as 0.
    EXPECT_EQ("Baza=\"Sklep\" Kolejkowanie=0 Ponawianie=5000", Maszyna("SerwerKasowy"));
    EXPECT_EQ("Serwer Kasowy=\"" + Programy + "Kastel.exe\"", Autostart());
    EXPECT_EQ("Sklep 1 999 0 jest", SerKas());
    // Next to the registry value, autostart writes a desktop entry whose Exec holds the native
    // path in quotes. Switching autostart off has to undo both.
    EXPECT_EQ("[Desktop Entry]\nType=Application\nName=Serwer Kasowy\nExec=\"" +
                  Ustawienia.Folder.Natywna("programy/Kastel.exe") + "\"\n",
              Ustawienia.Folder.Odczytaj("autostart/Kastel.desktop"));

    TSLVBazaDanych::ZapiszUstawieniaSerKas(" ", true, -5, true);    // without a connection nothing is started
    EXPECT_EQ("Kolejkowanie=1 Ponawianie=-5", Maszyna("SerwerKasowy"));
    EXPECT_EQ("", Autostart());
    EXPECT_EQ("", Ustawienia.Folder.Odczytaj("autostart/Kastel.desktop"));
    EXPECT_EQ(" 0 0 1 brak", SerKas());
}

TEST_F(Uslugi, AgentBezProgramuNieZapisujeNiczego)
{
    // The missing program is noticed before the first write, so no half-saved settings remain.
    // With autostart off, as below, the program file isn't needed.
    EXPECT_EQ(bladBrakAgenta, KodBledu([] { TSLVBazaDanych::ZapiszUstawieniaAgenta("Sklep", true, 60, 0); }));
    EXPECT_EQ("brak", Maszyna("Agent"));
    TSLVBazaDanych::ZapiszUstawieniaAgenta("Sklep", false, 30, 7);
    EXPECT_EQ("Baza=\"Sklep\" Ponawianie=30 Przerwa=7", Maszyna("Agent"));
}

TEST_F(Uslugi, BezAdministratoraAutostartZostaje)
{
    Administrator = false;
    // Autostart would have to change from off to on, which needs the administrator; the refusal
    // comes before the settings are touched.
    EXPECT_THROW(TSLVBazaDanych::ZapiszUstawieniaSerKas("Sklep", true, 60, true), EAbort);
    EXPECT_EQ("Brak uprawnień do zmiany autostartu programów", Komunikaty());
    EXPECT_EQ("brak", Maszyna("SerwerKasowy"));

    // With an entry already there, autostart counts as on and nothing about it changes, so the
    // same call now passes without the right.
    Wpisz(HKEY_LOCAL_MACHINE, kluczAutostartu, {{"Serwer Kasowy", "C:\\Stare\\Kastel.exe"}});
    TSLVBazaDanych::ZapiszUstawieniaSerKas("Sklep", true, 60, true);    // goes on starting from the old folder
    EXPECT_EQ("Sklep 1 60 1 jest", SerKas());
    EXPECT_EQ("Serwer Kasowy=\"C:\\Stare\\Kastel.exe\"", Autostart());
    EXPECT_EQ("", Komunikaty());
}

TEST_F(Uslugi, UzytkownicyPolaczen)
{
    TSLVBazaDanych::ZapiszUzytkownikaSerKas(" Sklep ", " anna ");
    TSLVBazaDanych::ZapiszUzytkownikaSerKas("  ", "nikt");
    TSLVBazaDanych::ZapiszUzytkownikaAgenta("Sklep", "jan");
    // Users are kept in a subkey with the connection as the value name, apart for each program:
    // the agent's jan doesn't replace anna.
    EXPECT_EQ("Sklep=\"anna\"", Maszyna("SerwerKasowy\\Uzytkownik"));
    EXPECT_EQ("anna", TSLVBazaDanych::OdczytajUzytkownikaSerKas("SKLEP"));
    EXPECT_EQ("jan", TSLVBazaDanych::OdczytajUzytkownikaAgenta("Sklep"));
    EXPECT_EQ("", TSLVBazaDanych::OdczytajUzytkownikaAgenta("Kiosk"));
}

TEST_F(Uslugi, ZamykanieDniaMaUslugiZNumeramiIBez)
{
    EXPECT_EQ("/ 5 5 15 brak", Zamykanie(""));
    // A number made of blanks means the service without a number, stored in UslugaZamk. Here the
    // limits already apply when saving: the start delay 0 becomes 1 and the break 5000 becomes
    // 999.
    TSLVBazaDanych::ZapiszUstawieniaUslugiZamykaniaDnia("Sklep", "", 0, 7, 5000, "  ");
    TSLVBazaDanych::ZapiszUstawieniaUslugiZamykaniaDnia("Sklep", "anna", 1, 2, 3, " 2");
    EXPECT_EQ(
        "MinutPrzerwy=999 NazwaPolaczenia=\"Sklep\" SekundOdczekacPoBledzie=7 SekundOdczekacStart=1 Uzytkownik=\"\"",
        Maszyna("UslugaZamk"));
    // The settings come back although the result is false, because no user is set.
    EXPECT_EQ("Sklep/ 1 7 999 brak", Zamykanie(""));
    EXPECT_EQ("Sklep/anna 1 2 3 jest", Zamykanie(" 2"));
    // The number is not trimmed: the settings saved under " 2" are not found under "2", which gets
    // the defaults.
    EXPECT_EQ("/ 5 5 15 brak", Zamykanie("2"));

    // Limits apply when reading as well, so -4 written by hand is read as 1.
    Wpisz(HKEY_LOCAL_MACHINE, "UslugaZamk", "MinutPrzerwy", -4);
    TSLVBazaDanych::ZapiszListeUslugZamykaniaDnia(" 2;3 ");
    AnsiString lista;
    TSLVBazaDanych::OdczytajListeUslugZamykaniaDnia(lista);
    EXPECT_EQ("2;3", lista);
    EXPECT_EQ("Sklep/ 1 7 1 brak", Zamykanie(""));
}

TEST_F(Uslugi, WymianaZSystememREVU)
{
    // Marks that stay visible when the reader leaves an output alone. For missing settings the
    // three numbers get defaults, while the texts and the time of day, 0.75 or 18:00, keep what
    // the caller had.
    AnsiString polaczenie, uzytkownik = "u", baza = "b", uzytkownikREVU = "ur", haslo = "h", typy;
    int start = 0, wymiana = 0, poziom = 0;
    TDateTime pora = 0.75;
    const auto odczytaj = [&] {
        const bool jest = TSLVBazaDanych::OdczytajUstawieniaUslugiREVU(polaczenie, uzytkownik, start, wymiana, poziom,
                                                                       baza, uzytkownikREVU, haslo, typy, pora);
        AnsiString stan = jest ? "jest" : "brak";
        for (const AnsiString& tekst : {polaczenie, uzytkownik, ToText(start), ToText(wymiana), ToText(poziom), baza,
                                        uzytkownikREVU, haslo, typy, TdtTools(pora).ToString(4)})
            stan += "|" + tekst;
        return stan;
    };
    EXPECT_EQ("brak||u|10|600|-1|b|ur|h||18:00", odczytaj());

    // Expected back: 3000 is cut to 2000 and -1 raised to 0, but -7 is kept as it is. An empty
    // database name leaves the caller's b in place. The time loses its date part: 22.5/24 of a day
    // is 22:30.
    TSLVBazaDanych::ZapiszUstawieniaUslugiREVU("Sklep", "anna", 3000, -1, -7, "", "system", " tajne hasło ", "1,2",
                                               45000 + 22.5 / 24);
    // The password must not stand in the key as plain text.
    EXPECT_FALSE(Maszyna("ServiceREVU").Find("tajne") >= 0);
    EXPECT_EQ("jest|Sklep|anna|2000|0|-7|b|system|tajne hasło|1,2|22:30", odczytaj());

    // A password stored as plain text is still accepted and returned as it stands, so old settings
    // go on working. A time that can't be read becomes midnight.
    Wpisz(HKEY_LOCAL_MACHINE, "ServiceREVU", {{"HasloREVU", "sprzed lat"}, {"CzasEkspZam", "wieczorem"}});
    EXPECT_EQ("jest|Sklep|anna|2000|0|-7|b|system|sprzed lat|1,2|00:00", odczytaj());

    TSLVBazaDanych::ZapiszImportWszystkiegoUslugiREVU(true);
    EXPECT_TRUE(TSLVBazaDanych::OdczytajImportWszystkiegoUslugiREVU());
    // The flag is true for 1; another number such as 2 counts as off.
    Wpisz(HKEY_LOCAL_MACHINE, "ServiceREVU", "ImportWszystkiego", 2);
    EXPECT_FALSE(TSLVBazaDanych::OdczytajImportWszystkiegoUslugiREVU());
    const TSubstitute tylkoOdczyt(Seams::MachineReadOnly, true);
    EXPECT_THROW(TSLVBazaDanych::ZapiszImportWszystkiegoUslugiREVU(true), EAbort);
    EXPECT_EQ("", Komunikaty());
}

TEST_F(Uslugi, CzynnyPodatnikZapisujeTylkoZmiany)
{
    const auto zapisz = [](const AnsiString& uzytkownik, int cykliczna, bool konta, bool oznacz) {
        TSLVBazaDanych::ZapiszUstawieniaCzynnyPodatnik("Sklep", uzytkownik, 0, cykliczna, 0, konta, 0, false, oznacz);
    };
    // An empty user with -1 is nothing worth storing, so not even the key is created.
    zapisz("", -1, false, true);
    EXPECT_EQ("brak", Maszyna("CzynnyPodatnik\\Sklep"));
    zapisz("Anna", 1, true, false);
    const AnsiString zapisane = "AktDateZmTylkoKth=0 CyklicznaWeryfikacja=1 ImpDanychKontr=0 PrioDaneAdres=0 "
                                "SekPonawiania=0 Uzytkownik=\"Anna\" WeryfBankKonto=1";
    EXPECT_EQ(zapisane, Maszyna("CzynnyPodatnik\\Sklep"));
    // Same values again: the request to mark a change has no effect when there is none, and the
    // key stays as it was.
    zapisz("Anna", 1, true, true);
    EXPECT_EQ(zapisane, Maszyna("CzynnyPodatnik\\Sklep"));

    Administrator = false;
    // Anna and anna differ just in case, yet this counts as a change and therefore needs the
    // administrator. The call above with equal values would not show that.
    EXPECT_THROW(zapisz("anna", 1, true, true), EAbort);
    EXPECT_EQ("Brak uprawnień do zmiany autostartu programów", Komunikaty());
    Administrator = true;
    zapisz("anna", 1, true, true);
    AnsiString uzytkownik;
    // Each output starts opposite to what is expected, so the checks below can't pass on untouched
    // variables.
    int ponowienie = 5, cykliczna = 5, import = 5, priorytet = 5;
    bool konta = false, data = true, zmiana = false;
    TSLVBazaDanych::WczytajUstawieniaCzynnyPodatnik("Sklep", uzytkownik, ponowienie, cykliczna, import, konta,
                                                    priorytet, data, zmiana);
    EXPECT_EQ("anna", uzytkownik);
    EXPECT_TRUE(konta && !data && zmiana);
}

TEST_F(Uslugi, KatalogUrzadzenPolaczenia)
{
    TSLVBazaDanych::ZapiszKatalogUrzadzen("Sklep", "D:\\Kasy");
    EXPECT_EQ("brak", Maszyna("Bazy\\Sklep"));
    // For a connection that doesn't exist nothing was saved, and reading gives the default folder.
    // An empty folder saved on purpose, as at the end, is returned empty and not replaced by the
    // default.
    EXPECT_EQ("c:\\SlvWin\\Kasy", TSLVBazaDanych::OdczytajKatalogUrzadzen("Sklep"));
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", {{"OdbcDsn", "sklep"}});
    TSLVBazaDanych::ZapiszKatalogUrzadzen(" Sklep ", " D:\\Kasy ");
    EXPECT_EQ("D:\\Kasy", TSLVBazaDanych::OdczytajKatalogUrzadzen("Sklep"));
    TSLVBazaDanych::ZapiszKatalogUrzadzen("Sklep", "");
    EXPECT_EQ("", TSLVBazaDanych::OdczytajKatalogUrzadzen("Sklep"));
}
