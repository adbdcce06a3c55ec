#include "FSLVDBLo.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include "FSlvCHas.h"
#include "USLVDBEr.h"
#include "rtl/Program.h"
#include "session/okna/zaplecze.h"
#include "wylaczny_upgrade.h"

namespace {

class Logowanie : public Zaplecze {};
NA_SERWERACH(Logowanie);

}    // namespace

TEST_P(Logowanie, OdWyboruSklepuDoZmianyUzytkownika)
{
    Podglad.ExecSQL("delete from Wersja_7_2 where Upgrade = 95");
    Programy.Zapisz("Up72_95.exe", "#!/bin/sh\necho \"$@\" >>\"$(dirname \"$0\")/slowa\"\n");
    std::filesystem::permissions(Programy.Natywna("Up72_95.exe"), std::filesystem::perms::owner_all);

    D.Then([&](TForm&) { D.Key(vkDown | scAlt); });
    D.Then([&](TForm&) {
        D.Key(vkDown);
        D.Key(vkReturn);
    });
    Wpisz("admin");
    Wpisz("Admin1");
    Blad("Złe hasło użytkownika");
    D.Then([&](TForm&) {
        EXPECT_EQ(" PL", Kto());    // a failed attempt leaves nothing behind
        D.Type("admin");
        D.Key(vkReturn);
    });
    // The upgrade's program has run, and did nothing.
    D.Then(
        [&](TForm&) {
            EXPECT_EQ("-u Sklep -a admin\n", Programy.Odczytaj("slowa"));
            Podglad.ExecSQL("insert into Wersja_7_2 (Upgrade, Nazwa, Status) values (95, '', 1)");
            D.Key(vkF5);
        },
        "TFmSLVBrakUpgrade");
    Slv.Polacz("", 3, "", "", true);
    EXPECT_EQ("Administrator 0 1 60 PL", Kto());
    EXPECT_EQ("1,3", Wynik("select UzId, TypAplikacji from Sesja where SesjaId = " + ToText(Slv.FSesjaId)));

    DodajAnne();
    Podglad.ExecSQL("update Uzytkownik set Jezyk = 'EN' where UzId = 3");
    const int sesjaAdministratora = Slv.FSesjaId;
    Wpisz("anna", vkDown);
    Wpisz("Tajne 7");
    Slv.ZmianaUzytkownika();
    EXPECT_EQ("Anna 60 EN", Kto());
    EXPECT_NE(sesjaAdministratora, Slv.FSesjaId);
    const int sesjaAnny = Slv.FSesjaId;

    // One that the person declines in the check, one that fails at the new session.
    Podglad.ExecSQL("insert into Wersja_7_2 (Upgrade, Nazwa, Status) values (999, 'z przyszłości', 1)");
    Sterownik.Odmawiaj("insert into Sesja (", 0, "Brak miejsca");
    Wpisz("admin", vkDown);
    Wpisz("admin");
    D.Then([&](TForm&) { D.Key(vkEscape); }, "TFmSLVNieznanyUpgrade");
    D.Then(
        [&](TForm&) {
            EXPECT_EQ("Anna 60 EN", Kto());
            Podglad.ExecSQL("delete from Wersja_7_2 where Upgrade = 999");
            D.Key(vkF2);
        },
        "TFmSLVDBLogin");
    Blad("Brak miejsca");
    D.Then([&](TForm&) { D.Key(vkEscape); });
    EXPECT_THROW(Slv.ZmianaUzytkownika(), EAbort);
    EXPECT_EQ("Anna 60 EN", Kto());
    const int zmId = Slv.RejestrujZmiane(5, "dalej", bezTabeli, -1, -1, "");
    EXPECT_EQ(ToText(sesjaAnny), Wynik("select SesjaId from Zmiana where ZmId = " + ToText(zmId)));
}

TEST_P(Logowanie, KogoWpuszcza)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);    // brings the shop up to date
    DodajAnne();
    Podglad.ExecSQL(
        "insert into Uzytkownik (UzId, Identyfikator, Haslo, Nazwisko, Aktywny) values "
        "(4, 'anna', '', 'Druga', 1), (5, 'JAN', '', 'Jan', 1), (6, 'EWA', '', 'Ewa', 0), (7, 'OLA', '', 'Ola', 1)");
    Podglad.ExecSQL("insert into Uprawnienie (UzId, Rodzaj) values (4, 60), (5, 60), (6, 60)");
    for (const auto& [uzId, identyfikator, haslo] : {std::tuple(4, "anna", "inne"), {6, "EWA", ""}, {7, "OLA", "ola"}})
        WykonajSQL(Podglad, "update Uzytkownik set Haslo = {0} where UzId = {1}",
                   {Podglad.KodujHasloUzytkownika(identyfikator, haslo), uzId});

    constexpr char nieMa[] = "Nie ma użytkownika o tym identyfikatorze", zleHaslo[] = "Złe hasło użytkownika";
    const struct {
        int typ;
        AnsiString identyfikator, haslo;
        const char *blad, *kto;
    } przypadki[] = {
        {typZaplecze, " ADMIN ", "Admin", nullptr, "Administrator"},
        {typZaplecze, "Anna", "Tajne 7", nullptr, "Anna"},    // the first of those who differ in case alone
        {typZaplecze, "anna", "inne", nullptr, "Druga"},
        {typZaplecze, "anna", "Tajne 7", zleHaslo, ""},
        {typZaplecze, "JAN", " ", zleHaslo, ""},    // never had a password
        {typZaplecze, "EWA", " ", nieMa, ""},
        {typReplikacja, "EWA", " ", nullptr, "Ewa"},    // lets in who is no longer active, with an empty password
        {typZaplecze, "OLA", "ola", "Brak uprawnienia do logowania w Selvane 7", ""},
        {typNarzedzieSQL, "anna", "inne", "Brak uprawnień do korzystania z programu", ""},
        {typZaplecze, "' or 1=1 --", "admin", nieMa, ""},
        {typZaplecze, "%", "admin", nieMa, ""},
        {typZaplecze, "ADMIN\\", "admin", nieMa, ""},
        {typZaplecze, AnsiString::OfChar('A', 10000), "admin", nieMa, ""},
    };
    for (const auto& p : przypadki) {
        TSLVBazaDanych baza(p.typ, "7.9.131.139", 0);
        if (p.blad)
            Blad(p.blad);
        baza.Polacz(" SKLEP ", 1, p.identyfikator, p.haslo, false);
        EXPECT_EQ(p.kto, baza.FNazwiskoUzytkownika) << p.identyfikator.Substring(0, 20).Utf8();
        EXPECT_EQ(!p.blad, baza.GetPolaczenieAktywne());
    }
}

TEST_P(Logowanie, BledyZLiniiPolecenNieSaPokazywane)
{
    const std::vector<AnsiString> slowa = Program::Words();
    Program::SetWords({"program", "-nocparerr"});
    Slv.Polacz("Sklep", 1, "admin", "zle", true);
    EXPECT_FALSE(Slv.GetPolaczenieAktywne());

    D.Then([&](TForm& okno) {
        auto& identyfikator = Kontrolka<TSLVEdit>(okno, "EdIdentyfikator");
        D.Type("gorsze");    // in place of the wrong one
        EXPECT_EQ("gorsze", Kontrolka<TSLVEdit>(okno, "EdHaslo").GetText());
        identyfikator.SetText("");
        D.Key(vkReturn);
        EXPECT_EQ(&identyfikator, okno.GetActiveControl());
        D.Type("admin");
        D.Key(vkF2);    // the person takes over, and sees all
    });
    Blad("Złe hasło użytkownika");
    D.Then([&](TForm&) { D.Key(vkEscape); });
    Slv.Polacz("Sklep", 3, "admin", "zle", true);
    Program::SetWords(slowa);
}

TEST_P(Logowanie, WeryfikacjaHasla)
{
    EXPECT_EQ(bladBrakPolaczenia, KodBledu([&] { Slv.WeryfikacjaHasla(3); }));
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    Wpisz("zle");
    Blad("Złe hasło użytkownika");
    Wpisz("admin");    // in place of the wrong one
    Slv.WeryfikacjaHasla(2);

    Podglad.ExecSQL("update Uzytkownik set Aktywny = 0 where UzId = 1");
    Wpisz("admin");
    Blad("W bazie danych nie znaleziono użytkownika");
    EXPECT_THROW(Slv.WeryfikacjaHasla(3), EAbort);
    Podglad.ExecSQL("update Uzytkownik set Aktywny = 1 where UzId = 1");

    Slv.StartTransakcji();
    EXPECT_EQ(bladTransakcjaOtwarta, KodBledu([&] { Slv.ZmianaUzytkownika(); }));
}

// Whatever statement it is at which the server goes: nobody keeps any rights, and the person is told.
TEST_P(Logowanie, ZerwanePolaczenieWylogowuje)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    DodajAnne();
    Sterownik.Zapomnij();
    Wpisz("anna", vkDown);
    Wpisz("Tajne 7");
    Slv.ZmianaUzytkownika();
    const int polecen = static_cast<int>(Sterownik.Teksty().size());
    for (int n = 1; n <= polecen; n += 3) {
        Slv.Polacz("Sklep", 1, "admin", "admin", false);
        Wpisz("anna", vkDown);
        D.Then([&, n](TForm&) {
            D.Type("Tajne 7");
            Sterownik.OdmowPrzy(n, true);
            D.Key(vkReturn);
        });
        Blad("Połączenie nie jest aktywne");
        EXPECT_THROW(Slv.ZmianaUzytkownika(), EAbort) << n;
        EXPECT_FALSE(Slv.GetPolaczenieAktywne()) << n;
        EXPECT_EQ(" PL", Kto()) << n;
    }
}

// As after a night in which the server was restarted, or MariaDB's 8 hours for an idle connection.
TEST_P(Logowanie, ZerwanePodOtwartymOknemLaczySieSamo)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    DodajAnne();
    for (const bool programZauwazyl : {false, true}) {    // by a timer of his
        Slv.Polacz("Sklep", 1, "admin", "admin", false);
        D.Then([&](TForm& okno) {
            Kontrolka<TSLVEdit>(okno, "EdIdentyfikator").SetText("anna");
            Sterownik.OdmowPrzy(1, true);
            EXPECT_FALSE(programZauwazyl && (Slv.SprawdzCzyPolaczenieAktywne() || Slv.GetPolaczenieAktywne()));
            D.Type("Tajne 7");
            D.Key(vkReturn);
        });
        Slv.Polacz("Sklep", 1, "admin", "", true);
        EXPECT_EQ("Anna 60 PL", Kto()) << programZauwazyl;
    }
}

TEST_P(Logowanie, ZerwanePodOtwartymOknemNieProbujeHaslaWInnymSklepie)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    Baza().ZapiszPolaczenie("Filia");
    D.Then([&](TForm& okno) {
        D.Type("admin");
        D.Keys({vkTab | scShift, vkTab | scShift});
        D.Type("f");
        Sterownik.OdmowPrzy(1, true);
        D.Key(vkF2);
        EXPECT_EQ("Filia", Slv.FNazwaPolaczenia);
        EXPECT_EQ("", Kontrolka<TSLVEdit>(okno, "EdHaslo").GetText());
        D.Key(vkEscape);
    });
    Slv.Polacz("Sklep", 1, "admin", "", true);
}

TEST_P(Logowanie, ZerwanePodOtwartymOknemCzekaNaSerwer)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    std::optional<TSubstitute<decltype(Seams::DatabaseDriver)>> wylaczony;
    D.Then([&](TForm&) {
        Sterownik.OdmowPrzy(1, true);
        wylaczony.emplace(Seams::DatabaseDriver, [](const AnsiString&, int) -> std::unique_ptr<TMDriverConnection> {
            throw EMException(nullptr, "[08001] Connection refused");
        });
        D.Type("admin");
        D.Key(vkReturn);
    });
    D.Then([&](TForm&) {
        EXPECT_EQ(std::vector<AnsiString>{"Połączenie nie jest aktywne"}, std::exchange(D.Errors, {}));
        wylaczony.reset();
        D.Key(vkReturn);    // the connection that the host has chosen
        D.Type("admin");
        D.Key(vkReturn);
    });
    Slv.Polacz("Sklep", 1, "admin", "", false);
    EXPECT_EQ("Administrator 0 1 60 PL", Kto());
}

TEST_P(Logowanie, ZauwazoneZerwaniePozwalaWybracPolaczenie)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    D.Then([&](TForm&) {
        Sterownik.OdmowPrzy(1, true);
        EXPECT_FALSE(Slv.SprawdzCzyPolaczenieAktywne());    // by a timer of the program
        D.Keys({vkTab | scShift, vkTab});                   // both fields have been left and are grey
        D.Key(vkReturn);                                    // the connection that the host has chosen
        D.Type("admin");
        D.Key(vkReturn);
    });
    Slv.Polacz("Sklep", 1, "admin", "", false);
    EXPECT_EQ("Administrator 0 1 60 PL", Kto());
}

TEST_P(Logowanie, BezSerweraMowiPoPolsku)
{
    const auto zaloguj = [&] { Slv.Polacz("Sklep", 1, "admin", "admin", false); };
    zaloguj();
    Sterownik.Zapomnij();
    zaloguj();
    const std::vector<AnsiString> teksty = Sterownik.Teksty();
    const auto sesja =
        std::ranges::find_if(teksty, [](const AnsiString& sql) { return sql.Find("insert into Sesja (") >= 0; });
    Sterownik.OdmowPrzy(static_cast<int>(sesja - teksty.begin()) + 1, true);
    EXPECT_EQ(bladBrakPolaczenia, KodBledu(zaloguj));

    zaloguj();
    Sterownik.OdmowPrzy(1, true);
    EXPECT_EQ(bladBrakPolaczenia, KodBledu([&] { TSLVUserPwdCfg().ReadCfg(&Slv, false); }));

    const TSubstitute nieodpowiada(Seams::DatabaseDriver,
                                   [](const AnsiString&, int) -> std::unique_ptr<TMDriverConnection> {
                                       throw EMException(nullptr, "[08001] Connection refused");
                                   });
    EXPECT_EQ(bladBrakPolaczenia, KodBledu(zaloguj));
}

TEST_P(Logowanie, WylaczonyPodczasSprawdzaniaBazyNieWchodzi)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    DodajAnne();
    const auto trasa = Slv.FLinkGlowny->OnQuery;
    const TSubstitute wylacz(Slv.FLinkGlowny->OnQuery, [&](TMCustomDBLink* link, AnsiString& sql, auto&&... reszta) {
        if (sql.Find("Struktura_7_3") >= 0)
            Podglad.ExecSQL("update Uzytkownik set Aktywny = 0 where UzId = 3");
        trasa(link, sql, reszta...);
    });
    Wpisz("anna", vkDown);
    Wpisz("Tajne 7");
    Blad("Nie ma użytkownika o tym identyfikatorze");
    D.Then([&](TForm&) { D.Key(vkEscape); });
    EXPECT_THROW(Slv.ZmianaUzytkownika(), EAbort);
    EXPECT_EQ("Administrator 0 1 60 PL", Kto());
    EXPECT_EQ("0", Wynik("select Aktywny from Uzytkownik where UzId = 3"));
}

TEST_P(Logowanie, WylaczonyPodczasUpgradeDanychNieWchodzi)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    DodajAnne();
    TSLVBazaDanych nowszy(typZaplecze, "7.9.132.0", 0);
    D.Then([&](TForm&) {
        const auto trasa = nowszy.FLinkGlowny->OnQuery;
        nowszy.FLinkGlowny->OnQuery = [&, trasa](TMCustomDBLink* link, AnsiString& sql, auto&&... reszta) {
            if (sql.Find("update Struktura_7_3") >= 0)
                Podglad.ExecSQL("update Uzytkownik set Aktywny = 0 where UzId = 3");
            trasa(link, sql, reszta...);
        };
        D.Type("Tajne 7");
        D.Key(vkReturn);
    });
    EXPECT_EQ(bladBrakIdentyfikatora, KodBledu([&] { nowszy.Polacz("Sklep", 1, "anna", "", false); }));
    EXPECT_FALSE(nowszy.GetPolaczenieAktywne());
}

TEST_P(Logowanie, NarzedzieSQLPytaOHasloSerwisowe)
{
    TSLVBazaDanych narzedzie(typNarzedzieSQL, "7.9.131.139", 0);
    const AnsiString haslo = AnsiLowerCase(narzedzie.HasloDealera());
    Wpisz("admin");
    Blad("Złe hasło serwisowe");
    D.Then([&](TForm& okno) {
        EXPECT_EQ("admin", Kontrolka<TSLVEdit>(okno, "EdHaslo").GetText());
        D.Type(" " + haslo);
        D.Key(vkReturn);
    });
    narzedzie.Polacz("Sklep", 2, "admin", "admin", false);
    EXPECT_GE(narzedzie.FSesjaId, 0);

    Wpisz("admin", vkEscape);
    EXPECT_THROW(narzedzie.Polacz("Sklep", 2, "admin", "admin", false), EAbort);
    EXPECT_FALSE(narzedzie.GetPolaczenieAktywne());
}

TEST_P(Logowanie, OperacjaSerwisowaChceHaslaIF2)
{
    EXPECT_EQ(bladBrakPolaczenia, KodBledu([&] { Slv.WeryfikacjaHaslaPrzedOperacjaSerwisowa(1, true); }));
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    Wpisz("admin");    // Enter is not enough
    D.Then([&](TForm&) { D.Key(vkF2); });
    EXPECT_TRUE(Slv.WeryfikacjaHaslaPrzedOperacjaSerwisowa(1, true));
    Wpisz("zle", vkF2);
    Blad("Złe hasło użytkownika");
    EXPECT_THROW(Slv.WeryfikacjaHaslaPrzedOperacjaSerwisowa(0, false), EAbort);
}

TEST_P(Logowanie, TylkoDoOdczytuTezWpuszcza)
{
    TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", {{"Blokada", "1"}});
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    EXPECT_TRUE(Slv.FTylkoDoOdczytu);
    EXPECT_NE("0", Wynik("select count(*) from Struktura_7_3"));    // an old shop is brought up to date all the same
    DodajAnne();
    Wpisz("anna", vkDown);
    Wpisz("Tajne 7");
    Slv.ZmianaUzytkownika();
    EXPECT_EQ("Anna 60 PL", Kto());
    EXPECT_EQ(bladTylkoDoOdczytu, KodBledu([&] { Slv.ExecSQL("update Towar set Nazwa = ''"); }));
}

TEST_P(Logowanie, RezygnujeGdyInneStanowiskoAktualizujeDane)
{
    Slv.Polacz("Sklep", 1, "admin", "admin", false);
    Podglad.ExecSQL("delete from Konfig where ParGrupa = 'Upgrade'");    // due again
    const TWylacznyUpgrade inny(Podglad);
    D.Wait(6000).Then([&](TForm&) { D.Key('P' | scCtrl); }, "TFmSLVDBProgress");
    EXPECT_NO_THROW(Slv.Polacz("Sklep", 1, "admin", "admin", false));
    EXPECT_FALSE(Slv.GetPolaczenieAktywne());
}
