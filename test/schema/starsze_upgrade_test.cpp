#include "starsze_upgrade.h"

#include <filesystem>

#include "USLVDBEr.h"
#include "rtl/Registry.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"

namespace {

// Records of older upgrades, in a shop of the test's own: the upgrade 126 is missing.
class StarszeUpgrade : public TNaSerwerach {
protected:
    StarszeUpgrade()
    {
        Sklep.ZapiszPolaczenie("Sklep \"A\"");
        Polacz(Slv, "Sklep \"A\"");
        Slv.ExecSQL("delete from Wersja_7_2 where Upgrade = 126");
    }

    // A program in the machine's programs folder that notes the words it was started with.
    void DodajProgram(const char* nazwa, bool wykonywalny = true)
    {
        TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", Ustawienia.Folder.Sciezka()}});
        Ustawienia.Folder.Zapisz(nazwa, "#!/bin/sh\nprintf '%s|' \"$@\" >>\"$(dirname \"$0\")/slowa\"\n");
        if (wykonywalny)
            std::filesystem::permissions(Ustawienia.Folder.Natywna(nazwa), std::filesystem::perms::owner_all);
    }
    std::string Slowa() { return Ustawienia.Folder.Odczytaj("slowa"); }

    const TWlasneUstawienia Ustawienia;
    const TSubstitute<std::function<void(int)>> Pauza{Seams::Pause, [](int) {}};
    const TProbnaBaza Sklep{GetParam()};
    TSLVBazaDanych Slv{typZaplecze, "7.9.1.0", 0};
};
NA_SERWERACH(StarszeUpgrade);

}    // namespace

TEST_P(StarszeUpgrade, Wpisy)
{
    Slv.ExecSQL("update Wersja_7_2 set Status = 0 where Upgrade = 95");
    EXPECT_TRUE(Slv.CzyUpgradeWykryty(117));    // read by the question itself
    EXPECT_FALSE(Slv.CzyUpgradeWykryty(95));
    EXPECT_EQ(Slv.IleWykrytychUpgrade(), 9);
    EXPECT_FALSE(Slv.CzyWykrytyUpgradeJestSpoko(0));    // nobody has the marks yet
    EXPECT_EQ(Slv.SubwersjaWykrytegoUpgrade(9), -1);
    EXPECT_EQ(Slv.NazwaWykrytegoUpgrade(-1), "-1");

    const auto wpis = [&] { return Wiersze(Slv, "select * from Wersja_7_2 where Upgrade in (117, 126, 999)"); };
    const AnsiString przed = wpis();
    Slv.ZmienWpisOUpgradzie(126, true, true, false, true);
    EXPECT_EQ(wpis(), przed);    // not this program's task

    TSLVBazaDanych narzedzie(typNarzedzieUpgrade, "7.9.1.0", 0);
    Polacz(narzedzie, "Sklep \"A\"");
    narzedzie.ZmienWpisOUpgradzie(117, false, false, false, false);
    narzedzie.ZmienWpisOUpgradzie(999, true, false, false, false);
    narzedzie.ZmienWpisOUpgradzie(126, true, true, false, true);
    EXPECT_EQ(wpis(), "126,1,rozbicie na stawki VAT w cenach magazynowych");
    for (const char* znacznik : {"SpokoSLV", "SpokoJSLVRepl", "SpokoVantor"})
        Slv.ExecSQL(AnsiString("alter table Wersja_7_2 add ") + znacznik + " smallint null");
    narzedzie.ZmienWpisOUpgradzie(126, true, true, false, true);
    EXPECT_EQ(wpis(), "126,1,rozbicie na stawki VAT w cenach magazynowych,1,,1");
}

TEST_P(StarszeUpgrade, BrakujacyRobiNajpierwProgramPotemUzytkownik)
{
    Slv.SprawdzCzyUpgradeWykryty(117, false, "", nullptr);
    Slv.SprawdzCzyUpgradeWykryty(125, false, "", nullptr);    // unknown: nobody needs it
    EXPECT_EQ(KodBledu([&] { Slv.SprawdzCzyUpgradeWykryty(126, false, "", nullptr); }), bladBrakUpgradeWpisow);

    DodajProgram("Up72_126.exe");
    int pokazane = 0;
    const TSubstitute okno(
        TPowiadomieniaUpgrade::BrakUpgrade, [&](int numer, auto& nazwa, auto& polaczenie, bool, auto*) {
            EXPECT_EQ(ToText(numer) + nazwa + polaczenie, "126rozbicie na stawki VAT w cenach magazynowychSklep \"A\"");
            if (++pokazane == 2)
                Slv.ExecSQL("insert into Wersja_7_2 (Upgrade, Status) values (126, 1)");
            return pokazane < 3;
        });
    Slv.SprawdzCzyUpgradeWykryty(126, false, " anna ", nullptr);
    EXPECT_EQ(pokazane, 2);
    EXPECT_EQ(Slowa(), "-u|Sklep \"A\"|-a|anna|");

    Slv.ExecSQL("delete from Wersja_7_2 where Upgrade = 126");
    EXPECT_THROW(Slv.SprawdzCzyUpgradeWykryty(126, true, "", nullptr), EAbort);    // the user gives up
    TSLVBazaDanych usluga(typSerwerKasowy, "7.9.1.0", 0);
    Polacz(usluga, "Sklep \"A\"");
    EXPECT_EQ(KodBledu([&] { usluga.SprawdzCzyUpgradeWykryty(126, false, "", nullptr); }), bladBrakUpgradeWpisow);
    EXPECT_EQ(pokazane, 3);
}

TEST_P(StarszeUpgrade, NieznanyZatrzymujeProgram)
{
    const auto sprawdz = [&] {
        Slv.WczytajPrzeprowadzoneUpgradeyWpisow();
        SprawdzStarszeUpgrade(Slv, "", nullptr);
    };
    sprawdz();
    Slv.ExecSQL("insert into Wersja_7_2 (Upgrade, Status) values (131, 1)");
    EXPECT_EQ(KodBledu(sprawdz), bladNieznanyUpgrade);
    Slv.ExecSQL("alter table Wersja_7_2 add SpokoSLV smallint null");
    Slv.ExecSQL("update Wersja_7_2 set SpokoSLV = 1 where Upgrade = 131");
    sprawdz();
}

TEST_P(StarszeUpgrade, Programy)
{
    const auto uruchom = [](bool downgrade) {
        TSLVBazaDanych::UruchomUpgradeLubDowngrade(95, downgrade, " Sklep -d", " ");
    };
    EXPECT_EQ(KodBledu([&] { uruchom(false); }), bladBrakProgramuUpgrade);
    DodajProgram("Up72_95.exe", false);
    EXPECT_EQ(KodBledu([&] { uruchom(false); }), bladUruchomieniaAplikacji);

    std::filesystem::create_directories(Ustawienia.Folder.Natywna("Up72/Up72_95"));
    DodajProgram("Up72/Up72_95/Up72_95.exe");    // preferred
    uruchom(true);
    EXPECT_EQ(Ustawienia.Folder.Odczytaj("Up72/Up72_95/slowa"), "-d| Sklep -d|");

    TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", ""}});
    const auto katalog = std::filesystem::current_path();
    std::filesystem::current_path(Ustawienia.Folder.Natywna());
    EXPECT_EQ(KodBledu([&] { uruchom(false); }), bladBrakProgramuUpgrade);    // never one of the current folder
    std::filesystem::current_path(katalog);
}
