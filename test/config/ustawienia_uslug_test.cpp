// What the background services work with, and how they are installed, started and stopped.
#include <sys/stat.h>

#include "USLVDBEr.h"
#include "agent_etykiet.h"
#include "rtl/Files.h"
#include "rtl/Program.h"
#include "serwer_kasowy.h"
#include "sterowanie_uslugami.h"
#include "tollib/TMFile.h"
#include "tollib/TxTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"

namespace {

// Supplies both service programs in the Binaria folder, since saving settings is refused when the
// program is missing, and prints the settings of a connection as one line. The readers there start
// from a fresh configuration and pass its own fields as outputs, so settings that are missing show
// up as the defaults.
class UstawieniaUslug : public TStanowisko {
protected:
    UstawieniaUslug()
    {
        Ustawienia.Folder.Zapisz("programy/Kastel.exe", "");
        Ustawienia.Folder.Zapisz("programy/SlvAgent.exe", "");
        Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", Programy}});
    }
    static AnsiString SerKas(const AnsiString& polaczenie)
    {
        TSLVKonfiguracjaSerKas k;
        const bool sa = k.OdczytUstawienZRejestru(polaczenie, k.Uzytkownik, k.Ponawianie, k.Kolejkowanie, k.Katalog);
        return k.Uzytkownik + "," + ToText(k.Ponawianie) + "," + ToText(k.Kolejkowanie) + "," + k.Katalog +
               (sa ? " są" : " brak");
    }
    static AnsiString Agent(const AnsiString& polaczenie, bool zAkcjamiQN)
    {
        TSLVKonfiguracjaAgenta k;
        // Has to be set before the actions are prepared, because it decides whether the QN actions
        // are among them; actions that were not prepared are not read.
        k.ZAkcjamiQN = zAkcjamiQN;
        k.PrzygotujDomyslneAkcjeEtykiet();
        const bool sa =
            k.OdczytUstawienZRejestru(polaczenie, k.Uzytkownik, k.Przerwa, k.Ponawianie, k.NieDrukEtykBezCeny,
                                      k.NieDrukEtykBezStanu, k.DrukPrzeceny, k.DodacDoBufEtykiet, &k.AkcjeEtykiet);
        AnsiString stan = k.Uzytkownik + "," + ToText(k.Przerwa) + "," + ToText(k.Ponawianie) + "," +
                          ToText(k.NieDrukEtykBezCeny) + ToText(k.NieDrukEtykBezStanu) + ToText(k.DrukPrzeceny) +
                          ToText(k.DodacDoBufEtykiet);
        // Actions without a print server are left out, so the line shows those that are in use, as
        // code=server*labels.
        for (const auto& [kod, akcja] : k.AkcjeEtykiet)
            if (!akcja->SerwerWydruku.IsEmpty())
                stan += " " + kod + "=" + akcja->SerwerWydruku + "*" + ToText(akcja->IloscEtykiet);
        return stan + (sa ? " są" : " brak");
    }

    const AnsiString Programy = Ustawienia.Folder.Sciezka("programy") + "\\";
};

}    // namespace

TEST_F(UstawieniaUslug, SerwerKasowyDlaPolaczenia)
{
    EXPECT_EQ(",60,1, brak", SerKas("Sklep"));
    TSLVKonfiguracjaSerKas konfiguracja;
    konfiguracja.Uzytkownik = " ewa ";
    konfiguracja.Ponawianie = 1500;
    konfiguracja.Kolejkowanie = false;
    konfiguracja.Katalog = "C:\\Kasy ";
    // User and folder are stored with their spaces, unlike the connection settings elsewhere, and
    // 1500 is limited to 999 on reading. The save for a blank connection writes nothing, or it
    // would leave a key named just US_.
    konfiguracja.ZapisUstawienDoRejestru("Sklep");
    konfiguracja.ZapisUstawienDoRejestru(" ");
    EXPECT_EQ(" ewa ,999,0,C:\\Kasy  są", SerKas("sklep"));
    EXPECT_EQ("Katalog=\"C:\\Kasy \" Kolejkowanie=0 Ponawianie=1500 Uzytkownik=\" ewa \"", Maszyna("SerKas\\US_Sklep"));
    EXPECT_EQ("brak", Maszyna("SerKas\\US_"));

    // Text where a number belongs and a number where text belongs. The result is still true, since
    // it tells that the key exists, not that its values are usable.
    Wpisz(HKEY_LOCAL_MACHINE, "SerKas\\US_Kiosk", {{"Ponawianie", "5"}});
    Wpisz(HKEY_LOCAL_MACHINE, "SerKas\\US_Kiosk", "Uzytkownik", 7);
    EXPECT_EQ(",60,1, są", SerKas("Kiosk"));    // other types count as missing

    Files::Remove(Programy + "Kastel.exe");
    // Both refusals, for a missing program and for a missing right, must leave no key behind; the
    // last line checks this for the two together.
    EXPECT_EQ(bladBrakSerweraKasowego, KodBledu([&] { konfiguracja.ZapisUstawienDoRejestru("Nowy"); }));
    Ustawienia.Folder.Zapisz("programy/Kastel.exe", "");
    const TSubstitute tylkoOdczyt(Seams::MachineReadOnly, true);
    EXPECT_THROW(konfiguracja.ZapisUstawienDoRejestru("Nowy"), EAbort);
    EXPECT_EQ("brak", Maszyna("SerKas\\US_Nowy"));
}

TEST_F(UstawieniaUslug, AgentIJegoAkcje)
{
    EXPECT_EQ("", KodAkcjiEtykiety(6));
    EXPECT_EQ("", KodAkcjiEtykiety(-1));
    EXPECT_EQ("<brak informacji>", OpisAkcjiEtykiety("dmserwer"));
    // The four digits are the flags in the order of the reading call; by default just the last
    // one, DodacDoBufEtykiet, is on.
    EXPECT_EQ(",10,60,0001 brak", Agent("Sklep", true));

    TSLVKonfiguracjaAgenta konfiguracja;
    konfiguracja.Uzytkownik = "ewa";
    konfiguracja.NieDrukEtykBezStanu = true;
    konfiguracja.ZAkcjamiQN = true;
    konfiguracja.PrzygotujDomyslneAkcjeEtykiet();
    konfiguracja.DodajAkcjeEtykiety("DMSerwer", "Zaplecze", 2);
    konfiguracja.DodajAkcjeEtykiety("DMSerwerQNKP", "Sala", 3);
    konfiguracja.ZapisUstawienDoRejestru("Sklep");
    EXPECT_EQ("ewa,10,60,0101 DMSerwer=Zaplecze*2 DMSerwerQNKP=Sala*3 są", Agent("Sklep", true));
    // The QN action is still in the registry, but a configuration prepared without such actions
    // doesn't show it.
    EXPECT_EQ("ewa,10,60,0101 DMSerwer=Zaplecze*2 są", Agent("Sklep", false));

    TSLVKonfiguracjaAgenta bezPromocji;    // leaves what it doesn't know
    bezPromocji.PrzygotujDomyslneAkcjeEtykiet();
    EXPECT_EQ(4, bezPromocji.GetIloscAkcjiEtykiet());
    // Codes are matched with regard to case, so the lower-case spelling finds nothing.
    EXPECT_EQ(nullptr, bezPromocji.PobierzAkcjeEtykiety("dmserwer"));
    bezPromocji.ZapisUstawienDoRejestru("Sklep");
    // DMSerwer was known to the saving configuration and empty there, so it is cleared.
    // DMSerwerQNKP was unknown to it and stays. The user and flags are overwritten with the
    // defaults.
    EXPECT_EQ(",10,60,0001 DMSerwerQNKP=Sala*3 są", Agent("Sklep", true));

    // Neither 2 nor 7 is a valid flag, so both flags read as their defaults, 0 and 1, while the
    // negative Ponawianie is raised to 0.
    Wpisz(HKEY_LOCAL_MACHINE, "Agent\\US_Sklep", "DrukPrzeceny", 2);
    Wpisz(HKEY_LOCAL_MACHINE, "Agent\\US_Sklep", "DodacDoBufEtykiet", 7);
    Wpisz(HKEY_LOCAL_MACHINE, "Agent\\US_Sklep", "Ponawianie", -3);
    EXPECT_EQ(",10,0,0001 są", Agent("Sklep", false));
    konfiguracja.PobierzAkcjeEtykiety("DMSerwerQNSP")->SerwerWydruku = "Sala";
    const auto* trzymana = konfiguracja.PobierzAkcjeEtykiety("DMSerwer");
    // Copies from the first list to the second, into the action objects already there, so a
    // pointer held by a caller stays good. The empty server of the source replaces Zaplecze; an
    // action that the source lacks keeps its own server.
    TSLVKonfiguracjaAgenta::KopiujAkcjeEtykiet(&bezPromocji.AkcjeEtykiet, &konfiguracja.AkcjeEtykiet);
    EXPECT_EQ(trzymana, konfiguracja.PobierzAkcjeEtykiety("DMSerwer"));
    EXPECT_EQ("", konfiguracja.PobierzAkcjeEtykiety("DMSerwer")->SerwerWydruku);
    EXPECT_EQ("Sala", konfiguracja.PobierzAkcjeEtykiety("DMSerwerQNSP")->SerwerWydruku);
}

TEST_F(UstawieniaUslug, StanyUslug)
{
    // Replaces the system's list of services with one name, so the result doesn't depend on the
    // computer running the test.
    const TSubstitute nazwy(Seams::ServiceNames, [](TStringList& lista) { lista.Add("SvSLVKastel_Żabka"); });
    // True asks for the whole name and false for a part of it; case is ignored both ways, Polish
    // letters included.
    EXPECT_TRUE(TSLVBazaDanych::ZnajdzUslugePoNazwie("svslvkastel_żabka", true));
    EXPECT_TRUE(TSLVBazaDanych::ZnajdzUslugePoNazwie("KASTEL", false));
    EXPECT_FALSE(TSLVBazaDanych::ZnajdzUslugePoNazwie("Kastel", true));
    EXPECT_EQ("Usługa działa", TSLVBazaDanych::PobierzStatusUslugiTxt(4));
    // Windows service states run from 1 to 7, so 8 and -1 have no text.
    EXPECT_EQ("", TSLVBazaDanych::PobierzStatusUslugiTxt(8));
    EXPECT_EQ("", TSLVBazaDanych::PobierzStatusUslugiTxt(-1));
    EXPECT_EQ("SvSLVKastel_Sklep", NazwaUslugi(uslugaSerweraKasowego, "Sklep"));
    EXPECT_EQ("SvSLVZamkDnia12", NazwaUslugi(uslugaZamykaniaDnia, "12"));
    // Number 0 means the day closing service without a number, so nothing is added to its name.
    EXPECT_EQ("SvSLVZamkDnia", NazwaUslugi(uslugaZamykaniaDnia, "0"));
}

// ---- Orders to the programs that manage services

namespace {

// Lets the tests see which words reach the programs that manage services. The program path is
// moved to a temporary host folder, where small shell scripts take the place of those programs and
// write down their arguments. Message boxes are gathered in Odmowy instead of being shown.
class PoleceniaUslug : public UstawieniaUslug {
protected:
    PoleceniaUslug()
        : FMiejsce(Seams::ProgramPath, [this] { return Ustawienia.Folder.Sciezka("host") + "\\Selvane.exe"; }),
          FOkna(TxTools::OnMsgBox,
                [this](int&, const AnsiString& tekst, const AnsiString& tytul, int) { Odmowy += tytul + ": " + tekst; })
    {
        Program("Dorvane.exe", true);
        Program("SlvZamk.exe", true);
    }
    void Program(const std::string& nazwa, bool doUruchomienia)
    {
        // A bar after each argument shows where one word ends and the next begins. The text goes
        // to a .part file that is then renamed, so Slowa never finds a half-written one.
        Ustawienia.Folder.Zapisz("host/" + nazwa,
                                 "#!/bin/sh\nprintf '%s|' \"$@\" >\"$0.part\"; mv \"$0.part\" \"$0.txt\"\n");
        // Mode 0644 leaves the file in place but not executable, which makes the start fail in
        // another way than a missing file does.
        chmod(Ustawienia.Folder.Natywna("host/" + nazwa).c_str(), doUruchomienia ? 0755 : 0644);
    }
    // The program runs on its own, so its file is awaited in small steps. It is removed once read,
    // or the next order would get the words of this one; "nic" means that nothing came in time.
    AnsiString Slowa(const std::string& program)
    {
        for (int i = 0; i < 6000; i++, Pause(10))
            if (const std::string slowa = Ustawienia.Folder.Odczytaj("host/" + program + ".txt"); !slowa.empty()) {
                Files::Remove(Ustawienia.Folder.Sciezka("host\\" + AnsiString(program) + ".txt"));
                return AnsiString(slowa);
            }
        return "nic";
    }
    // Declared before the substitutes, so it is still alive while the message hook that writes to
    // it is being taken away.
    AnsiString Odmowy;

private:
    const TSubstitute<std::function<AnsiString()>> FMiejsce;
    const TSubstitute<decltype(TxTools::OnMsgBox)> FOkna;
    // Puts no hook in place of the pause, because Slowa waits for another process.
    const TSubstitute<std::function<void(int)>> FPauza{Seams::Pause, nullptr};
};

}    // namespace

TEST_F(PoleceniaUslug, NazwyIdaJakoOsobneSlowa)
{
    // Spaces, quotes and a piece that looks like the -type switch: if the command were split again
    // on the way, the name would fall apart or change the order given.
    const AnsiString polaczenie = "Sklep \"A\" -type x, Kraków";
    WykonajPolecenieUslugi(uslugaSerweraKasowego, "install", polaczenie);
    const AnsiString folder(Ustawienia.Folder.Natywna("host/"));
    EXPECT_EQ("-run|-path|" + folder + "Kastel.exe|-order|install|-p|" + polaczenie + "|-type|SerwerKasowy|",
              Slowa("Dorvane.exe"));
    WykonajPolecenieUslugi(uslugaAgenta, "stop", polaczenie);
    EXPECT_EQ("-run|-path|" + folder + "SlvAgent.exe|-order|stop|-p|" + polaczenie + "|-type|SLVAgent|",
              Slowa("Dorvane.exe"));
    WykonajPolecenieUslugi(uslugaZamykaniaDnia, "start", "12");
    EXPECT_EQ("-start|-n|12|", Slowa("SlvZamk.exe"));
    // The service without a number gets no -n at all.
    WykonajPolecenieUslugi(uslugaZamykaniaDnia, "uninstall", "0");
    EXPECT_EQ("-uninstall|", Slowa("SlvZamk.exe"));
    EXPECT_EQ("", Odmowy);

    Program("Dorvane.exe", false);
    WykonajPolecenieUslugi(uslugaAgenta, "stop", "Sklep");
    EXPECT_GE(Odmowy.Find("Błąd: Nie można uruchomić programu " + Ustawienia.Folder.Sciezka("host") + "\\Dorvane.exe"),
              0);
    // The hook appends, so the former message has to go before the next comparison.
    Odmowy = "";
    Files::Remove(Ustawienia.Folder.Sciezka("host\\Dorvane.exe"));
    WykonajPolecenieUslugi(uslugaAgenta, "stop", "Sklep");
    EXPECT_EQ("Błąd: Nie znaleziono pliku Dorvane.exe odpowiedzialnego za sterowanie usługą \"SlvAgent\".", Odmowy);
}

// The same program may run without a service on this workstation.
TEST_F(PoleceniaUslug, ProgramNaStanowiskuWykluczaUsluge)
{
    // Gives the refusal or, when there was none, the first four characters of the words received,
    // "-run". Slowa is asked just in the second case, since after a refusal it would wait in vain.
    const auto odmowa = [&](const TUslugaRodziny& usluga, const char* polecenie, const char* polaczenie) {
        Odmowy = "";
        WykonajPolecenieUslugi(usluga, polecenie, polaczenie);
        return Odmowy.IsEmpty() ? Slowa("Dorvane.exe").Substring(0, 4) : Odmowy;
    };
    TSLVBazaDanych::ZapiszUstawieniaSerKas("Sklep", true, 60, true);
    TSLVBazaDanych::ZapiszUstawieniaAgenta("Sklep", true, 60, 0);
    EXPECT_GE(odmowa(uslugaSerweraKasowego, "install", "sklep").Find("Uwaga: Wskazana baza \"sklep\" ma już"), 0);
    // The cash server is limited to one for the workstation, so autostart for Sklep blocks the
    // service for Kiosk too. The agent is blocked for the same connection alone, and stopping is
    // allowed regardless.
    EXPECT_GE(odmowa(uslugaSerweraKasowego, "start", "Kiosk").Find("Uwaga: Stanowisko ma już"), 0);
    EXPECT_EQ("-run", odmowa(uslugaSerweraKasowego, "stop", "Kiosk"));
    EXPECT_GE(odmowa(uslugaAgenta, "install", "Sklep").Find("usługi Agent dla wskazanej bazy."), 0);
    EXPECT_EQ("-run", odmowa(uslugaAgenta, "install", "Kiosk"));

    // With autostart off, what remains is whether the program is running now, which is judged by
    // its log file.
    TSLVBazaDanych::ZapiszUstawieniaSerKas("Sklep", false, 60, true);
    Ustawienia.Folder.Zapisz("programy/Uz_log/Kastel.log", "stary");
    // A log that is merely read-only must not be taken for one held open by a running program.
    chmod(Ustawienia.Folder.Natywna("programy/Uz_log/Kastel.log").c_str(), 0444);
    EXPECT_EQ("-run", odmowa(uslugaSerweraKasowego, "install", "Sklep"));    // nobody holds it
    // Holds the log named after the connection open, as a running Kastel.exe would, and that is
    // enough to refuse the start.
    TMLogfile log;
    log.SetPath(Programy + "Uz_log\\Kastel_Sklep.log");
    log.Open();
    EXPECT_EQ("Uwaga: Na wskazanej bazie \"Sklep\" jest uruchomiona aplikacja Kastel.exe.",
              odmowa(uslugaSerweraKasowego, "start", "Sklep"));
}
