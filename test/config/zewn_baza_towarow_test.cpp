/*
 * Saves connection settings for an external goods database in the Konfig table and checks what
 * programs read back, on the servers that the fixture is run with. The tests write through Zapisz,
 * or plant single raw values through Wpisz, and then compare two short texts: Odczytane for the
 * decoded view and Zapisane for the rows themselves. The later tests strain the saving: two
 * connections at once, a process killed midway, and refused statements whose secrets must stay out
 * of the log.
 */
#include "tollib/TMConfig.h"
#include "zewn_baza_towarow.h"

#include <csignal>
#include <sys/wait.h>

#include <barrier>
#include <thread>

#include "rtl/Exceptions.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"
#include "wsparcie/sterownik.h"

namespace {

using TKatalog = TSLVUstawieniaZewnBazyTowarow;

class ZewnBazaTowarow : public TPrzezBaze {
protected:
    ZewnBazaTowarow()
    {
        Slv.WewnUpgradeDowngrade("", nullptr);
        // The first expectation of KazdyRodzajMaSwojeUstawienia, "0,,,,,braki", holds only if no
        // row of these groups is left from before.
        Slv.ExecSQL("delete from Konfig where ParGrupa in ('ZewnBazaTow', 'EuroPlatf_KonfAPI')");
    }

    // Takes the database as an argument because the threads and the forked process below save
    // through connections of their own, not through Slv.
    static void Zapisz(TSLVBazaDanych& baza, int rodzaj, const AnsiString& polaczenie, const AnsiString& login,
                       const AnsiString& haslo, const AnsiString& token = "")
    {
        TKatalog katalog(&baza);
        katalog.RodzajPolaczenia = rodzaj;
        katalog.Polaczenie = polaczenie;
        katalog.Login = login;
        katalog.Haslo = haslo;
        katalog.Token = token;
        katalog.Zapisz();
    }
    // Writes one row past TKatalog::Zapisz, so a test can plant values that an ordinary save would
    // not produce, such as "abc" for a number.
    void Wpisz(const AnsiString& nazwa, const AnsiString& wartosc, const char* grupa = "ZewnBazaTow")
    {
        TKatalog::ZapiszParametr(&Slv, grupa, nazwa, wartosc, true);
    }
    // What programs get, and whether it will do.
    static AnsiString Odczytane(TSLVBazaDanych& baza)
    {
        AnsiString polaczenie, login, haslo, token;
        // Starts at -1 so that a read which leaves the kind untouched shows up in the text and
        // cannot pass for kind 0.
        int rodzaj = -1;
        const bool gotowe = baza.OdczytajKonfPolaczeniaZewnBazyTowarow(polaczenie, login, haslo, token, rodzaj);
        return ToText(rodzaj) + "," + polaczenie + "," + login + "," + haslo + "," + token + (gotowe ? "" : ",braki");
    }
    // Names and values as stored, without what is coded.
    AnsiString Zapisane()
    {
        return Wynik("select ParNazwa, ParWartosc from Konfig where ParGrupa = 'ZewnBazaTow'\r\n"
                     "and ParNazwa <> 'Haslo' and ParNazwa not like 'Token%' order by ParNazwa");
    }
    void DodajDemo()
    {
        const auto sekret = [](const char* nazwa, const char* tekst) {
            return "\"" + std::string(nazwa) + "\"=text:\"" + TKatalog::KodujTokenDbajacOWielkoscLiter(tekst).Utf8() +
                   "\"\n";
        };
        std::string sekrety = Ustawienia.Folder.Odczytaj("komputer/secrets.txt");
        // Cuts from "TokenDemo" up to, but not including, "Ochrona", so that the entries added
        // below are not doubled. The file must hold both names in this order: without the first
        // one, erase would throw std::out_of_range.
        sekrety.erase(sekrety.find("\"TokenDemo\""), sekrety.find("\"Ochrona\"") - sekrety.find("\"TokenDemo\""));
        Ustawienia.Folder.Zapisz("komputer/secrets.txt",
                                 sekrety + sekret("TokenDemo", "token-Demo") + sekret("ZnakDemo", "ZNAK-demo"));
    }
};
NA_SERWERACH(ZewnBazaTowarow);

}    // namespace

TEST_P(ZewnBazaTowarow, KazdyRodzajMaSwojeUstawienia)
{
    EXPECT_EQ(Odczytane(Slv), "0,,,,,braki");
    // The setting holds just host and port; AdresHTTPZewnBazy adds the scheme and the path around
    // them.
    TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, "KatalogTowarow", {{"Makro", "katalog.example:8443"}});
    EXPECT_EQ(AdresHTTPZewnBazy(zewnMakro), "https://katalog.example:8443/api/v1.0");
    EXPECT_EQ(AdresHTTPZewnBazy(zewnCKTLewiatan), "http://ckt.example/cktwebservice");

    const AnsiString haslo = "Zażółć gęślą 'jaźń' 1234";    // longer than a user's may be
    const AnsiString daneWspolne = "Login,Ewa|Polaczenie,Sklep O'Neil|", akcje = "AkcjaImpKodowDod,0|";
    // Each row pairs what programs read with what lies in the table. Every kind is given the same
    // data, so the differences come from the kind: zewnTamrix stores "Sklep O'Neil" but reads a
    // fixed address, and zewnBazaSLV drops the token. The apostrophes in the name and the password
    // also have to survive the SQL.
    const struct {
        int rodzaj;
        AnsiString odczytane, zapisane;
    } rodzaje[] = {
        {zewnBazaSLV, "0,Sklep O'Neil,Ewa," + haslo + ",",
         akcje + daneWspolne + "RodzajPolaczenia,0|SzukacWgKoduDod,1"},
        {zewnCKTLewiatan, "1,Sklep O'Neil,Ewa," + haslo + ",", daneWspolne + "RodzajPolaczenia,1"},
        {zewnTamrix, "2,https://tamrix.example/api/v1,Ewa," + haslo + ",",
         "AkcjaNaAsort,0|AkcjaNaProduc,0|AkcjaNaZdjecia,0|" + daneWspolne + "RodzajPolaczenia,2"},
        {zewnEuroPlatform, "3,https://euro.example,basic,,Token", "RodzajPolaczenia,3"},
        {zewnMakro, "4,Sklep O'Neil,Ewa," + haslo + ",Token", daneWspolne + "RodzajPolaczenia,4"},
    };
    const TKatalog katalog(&Slv);
    // The zewnEuroPlatform row takes its address and login from this second group, not from the
    // "Sklep O'Neil" and "Ewa" passed to Zapisz.
    Wpisz("Adres", "https://euro.example", "EuroPlatf_KonfAPI");
    Wpisz("BasicLogin", "basic", "EuroPlatf_KonfAPI");
    Wpisz("Token_000", katalog.ZakodowanieHasla("klucz katalogu", "Token", false), "EuroPlatf_KonfAPI");
    // Coded for "Ewa" and decoded for "ewa": with true as the last argument the letter case of the
    // login does not matter. In the stored setting it does, as the next test shows.
    EXPECT_EQ(Slv.DekodujHasloUzytkownika("ewa", katalog.ZakodowanieHasla("Ewa", haslo, true)), haslo)
        << "other programs read it as a user's";
    for (const auto& r : rodzaje) {
        // With -1 the rows go whatever kind is stored; otherwise those of the previous kind would
        // turn up in Zapisane. The EuroPlatf_KonfAPI group outlives this, which the
        // zewnEuroPlatform row relies on.
        TKatalog::UsunDaneLogowania(&Slv, -1);
        Zapisz(Slv, r.rodzaj, "Sklep O'Neil", "Ewa", haslo, "Token");
        EXPECT_EQ(Odczytane(Slv), r.odczytane);
        EXPECT_EQ(Zapisane(), r.zapisane);
    }
}

TEST_P(ZewnBazaTowarow, CzegoNieDaSieOdczytacJestPuste)
{
    // The coded form of 200 characters does not fit in one row, so it is spread over numbered
    // pieces that a read has to join in order.
    Zapisz(Slv, zewnMakro, "adres", "Ewa", "Hasło", AnsiString::OfChar('t', 200));
    EXPECT_EQ(Wynik("select ParNazwa from Konfig where ParNazwa like 'Token%' order by ParNazwa"),
              "Token_000|Token_001|Token_002");
    // The password was coded for "Ewa". Changing the login behind its back makes it undecodable,
    // and it reads as empty.
    Wpisz("Login", "ewa");    // letter case counts here
    // One damaged piece out of three empties the whole token; no part of it is returned.
    Wpisz("Token_001", "123");
    EXPECT_EQ(Odczytane(Slv), "4,adres,ewa,,,braki");
    // The short token replaces all the pieces of the long one, and its line end is dropped. The
    // settings stay incomplete because the password is still unreadable.
    TKatalog::ZapiszNowyTokenWBazie(&Slv, "krótki\r\n");
    EXPECT_EQ(Odczytane(Slv), "4,adres,ewa,,krótki,braki");

    TKatalog::UsunDaneLogowania(&Slv, -1);
    // Without a login the password still comes back in plain form, but the settings count as
    // incomplete.
    Zapisz(Slv, zewnCKTLewiatan, "adres", "", "bez loginu");
    EXPECT_EQ(Odczytane(Slv), "1,adres,,bez loginu,,braki") << "not the coded form, which a save would code again";
    // Text that is no number falls back to what an untouched object saves: 1 for SzukacWgKoduDod
    // and 0 for AkcjaNaProduc.
    Wpisz("SzukacWgKoduDod", "abc");
    Wpisz("AkcjaNaProduc", "x");
    TKatalog katalog(&Slv);
    katalog.Odczytaj(nullptr);
    EXPECT_TRUE(katalog.SzukacWgKoduDod);
    EXPECT_EQ(katalog.AkcjaNaProduc, 0);

    try {    // MariaDB would cut it and say nothing
        Zapisz(Slv, zewnMakro, AnsiString::OfChar('a', 300), "ewa", "nowe");
        ADD_FAILURE();
    } catch (const Exception& odmowa) {
        // Find gives the position counted from 0, so this asks that the message begins with the
        // text.
        EXPECT_EQ(odmowa.GetMessage().Find("Ustawienie \"Polaczenie\" jest za długie"), 0);
    }
    // The refused save also carried a new kind, login and password. None of them may have been
    // stored.
    EXPECT_EQ(Odczytane(Slv), "1,adres,,bez loginu,,braki");
}

TEST_P(ZewnBazaTowarow, NazwaZPolskimiLiterami)
{
    // The second write has to find the row of the first one. If the Polish letters did not match
    // themselves, it would insert instead of update, and the result would not be the single row
    // "Część,2".
    for (const char* wartosc : {"1", "2"})
        Wpisz("Część", wartosc);
    EXPECT_EQ(Zapisane(), "Część,2");
}

TEST_P(ZewnBazaTowarow, UsuniecieWgRodzaju)
{
    Zapisz(Slv, zewnTamrix, "adres", "", "");
    // The stored kind is zewnTamrix, so a deletion meant for another kind must leave
    // RodzajPolaczenia at 2.
    TKatalog::UsunDaneLogowania(&Slv, zewnCKTLewiatan);
    EXPECT_NE(Zapisane().Find("BrakPolaczenia,0"), -1);
    EXPECT_NE(Zapisane().Find("RodzajPolaczenia,2"), -1);

    // Deletion joins a transaction that the caller has opened, which is why the rollback brings
    // kind 2 back. Zapisz does not: it ends with code 1005, so a caller has to finish the
    // transaction before saving.
    Slv.StartTransakcji();
    TKatalog::UsunDaneLogowania(&Slv, zewnTamrix);
    EXPECT_EQ(Zapisane(), "BrakPolaczenia,0");
    EXPECT_EQ(KodBledu([&] { TKatalog(&Slv).Zapisz(); }), 1005);
    Slv.WycofTransakcji();
    EXPECT_NE(Zapisane().Find("RodzajPolaczenia,2"), -1);
}

TEST_P(ZewnBazaTowarow, DomyslnieTamrixTylkoGdyNicNieMa)
{
    const AnsiString tamrix = "2,https://tamrix.example/api/v1,,,";
    // An address of blanks counts as none, so the first row becomes the default connection, with
    // login and password gone. An existing zewnTamrix keeps "ewa" and "x" unless the demo was
    // chosen. Other kinds stay as they are, even zewnEuroPlatform with an empty address, since its
    // address lives elsewhere.
    const struct {
        int rodzaj;
        AnsiString adres;
        bool demo;
        AnsiString wynik;
    } przypadki[] = {
        {zewnBazaSLV, " ", false, tamrix},
        {zewnBazaSLV, "Sklep", false, "0,Sklep,ewa,x,"},
        {zewnTamrix, "dawny", false, "2,https://tamrix.example/api/v1,ewa,x,"},
        {zewnTamrix, "dawny", true, tamrix},
        {zewnMakro, "adres", true, "4,adres,ewa,x,"},
        {zewnEuroPlatform, "", false, "3,,,,"},
    };
    for (const auto& p : przypadki) {
        TKatalog::UsunDaneLogowania(&Slv, -1);
        Zapisz(Slv, p.rodzaj, p.adres, "ewa", "x");
        if (p.demo)
            Wpisz("NorvexDemo", "2026-12-01 08:00:00");
        TKatalog::UstawDomyslniePolaczenieZNorvex(&Slv, "token");
        EXPECT_EQ(Odczytane(Slv), p.wynik) << p.rodzaj << p.demo;
        // Replacing the demo connection also removes its mark; zewnMakro is left alone and so
        // keeps it.
        EXPECT_EQ(TKatalog::CzyWybranaOpcjaDemoNorvex(&Slv) > 0, p.demo && p.rodzaj == zewnMakro);
    }

    // A failure on the way keeps the demo and all else.
    Zapisz(Slv, zewnTamrix, "dawny", "ewa", "x");
    Wpisz("NorvexDemo", "2026-12-01 08:00:00");
    const AnsiString przed = Zapisane();
    // Slv is disconnected before sterownik is made and again before it goes out of scope, so the
    // connection with the refused statement lies wholly within its life.
    Slv.Odlacz();
    TSterownik sterownik;
    Polacz(Slv, "Sklep");
    sterownik.Odmawiaj("'AkcjaNaProduc',", 1, "[HY000] Awaria");
    // The refusal comes partway through the writing. The call does not pass the error on, and the
    // rows must equal those from before, which shows that the change is all or nothing.
    TKatalog::UstawDomyslniePolaczenieZNorvex(&Slv, "token");
    EXPECT_EQ(Zapisane(), przed);
    Slv.Odlacz();
}

TEST_P(ZewnBazaTowarow, DemoTylkoGdzieJestWInstalacji)
{
    const TKatalog katalog(&Slv);
    EXPECT_EQ(katalog.DekodujToken(" "), "");
    EXPECT_FALSE(TKatalog::CzyTokenDemoNorvex(""));
    DodajDemo();
    // A blank token stands for the demo one once the installation has it, while text that cannot
    // be decoded, such as " x ", comes back unchanged with its blanks.
    EXPECT_EQ(katalog.DekodujToken(" "), "token-Demo");
    EXPECT_EQ(katalog.DekodujToken(" x "), " x ");
    // The mark was stored as "ZNAK-demo", yet the lower-case spelling is the one that matches. An
    // empty token counts as demo too, though not before DodajDemo, as checked above.
    for (const auto& [token, demo] : {std::pair{"", true}, {"znak-demo", true}, {"ZNAK-demo", false}, {"x", false}})
        EXPECT_EQ(TKatalog::CzyTokenDemoNorvex(token), demo) << token;
}

// Each round one workstation saves everything while the other one stores a token.
TEST_P(ZewnBazaTowarow, DwaStanowiskaZapisujaNaraz)
{
    constexpr int rundy = 100;
    // Different letters and lengths make a mixture visible: pieces of both tokens joined together
    // would equal neither text.
    const AnsiString tokeny[] = {AnsiString::OfChar('a', 300), AnsiString::OfChar('B', 250)};
    std::barrier razem(2);
    AnsiString bledy[2];
    int odczytane = 0;
    const auto stanowisko = [&](int ja) {
        TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
        Polacz(baza, "Sklep");
        for (int i = 0; i < rundy; i++) {
            // The first wait lets both threads write at the same moment; the second one holds the
            // reading back until both are done. During the reading the other thread already waits
            // here for the next round, so nothing changes underneath.
            razem.arrive_and_wait();
            try {
                // The roles swap each round: thread 0 saves everything in even rounds and thread 1
                // in odd ones.
                if (ja == i % 2)
                    Zapisz(baza, zewnMakro, "adres", "ewa", "Hasło", tokeny[ja]);
                else
                    TKatalog::ZapiszNowyTokenWBazie(&baza, tokeny[ja]);
            } catch (const Exception& blad) {
                // An exception leaving the thread would end the program, and one that skipped the
                // second wait would block the other thread for good. Each thread has its own slot,
                // read only after join, so no lock is needed.
                bledy[ja] = blad.GetMessage();
            }
            razem.arrive_and_wait();
            if (ja == 0)
                for (const AnsiString& token : tokeny)
                    odczytane += Odczytane(baza) == "4,adres,ewa,Hasło," + token;
        }
    };
    std::thread drugie(stanowisko, 1);
    stanowisko(0);
    drugie.join();
    EXPECT_EQ(odczytane, rundy);
    EXPECT_EQ(bledy[0] + bledy[1], "");
}

TEST_P(ZewnBazaTowarow, ProgramZabityPodczasZapisuZostawiaCalosc)
{
    const AnsiString dlugi = AnsiString::OfChar('t', 400);
    // Whole states between which the child moves. The second is compared by its beginning only,
    // and the empty state between deletion and saving is allowed as well. A password of one with
    // the login of the other would match none.
    const AnsiString dozwolone[] = {"4,adres,ewa,Hasło 1," + dlugi, "1,inny,jan,Hasło 2,"};
    Zapisz(Slv, zewnMakro, "adres", "ewa", "Hasło 1", dlugi);
    for (int i = 0; i < 10; i++) {
        const pid_t program = fork();
        if (program == 0) {
            // The child opens its own connection and leaves the inherited Slv alone. Its loop has
            // no exit, so it cannot fall back into the test runner and run the remaining tests
            // twice.
            TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
            Polacz(baza, "Sklep");
            for (;;) {
                TKatalog::UsunDaneLogowania(&baza, -1);
                Zapisz(baza, zewnCKTLewiatan, "inny", "jan", "Hasło 2");
                Zapisz(baza, zewnMakro, "adres", "ewa", "Hasło 1", dlugi);
            }
        }
        // The delay grows from 40 ms to 73.3 ms over the ten rounds, so that the kill lands at
        // different points of the loop.
        usleep(static_cast<useconds_t>(40'000 + i * 3'700));
        kill(program, SIGKILL);
        waitpid(program, nullptr, 0);
        const AnsiString odczytane = Odczytane(Slv);
        EXPECT_TRUE(odczytane == dozwolone[0] || odczytane.Find(dozwolone[1]) == 0 || odczytane == "0,,,,,braki")
            << odczytane.Utf8();
    }
}

TEST_P(ZewnBazaTowarow, HaslaITokenyPozaLogiem)
{
    Slv.Odlacz();
    TSterownik sterownik;
    // The log is set while the connection parameters are being adjusted, hence the disconnecting
    // above and the new Polacz below.
    Slv.OnDostosujParametryPolaczenia = [&](auto, TMConfig* parametry, const AnsiString&) {
        parametry->Param("Log").SetValue(Ustawienia.Folder.Sciezka("log.txt"));
    };
    Polacz(Slv, "Sklep");
    const AnsiString haslo = "Tajne1234", token = AnsiString::OfChar('q', 100);
    const TKatalog katalog(&Slv);
    // The coded token is stored in pieces, so it is searched for by 30 characters from its start
    // and 30 from position 260, not as one text that no single row holds.
    const AnsiString tajemnice[] = {haslo, katalog.ZakodowanieHasla("ewa", haslo, false), token,
                                    TKatalog::KodujTokenDbajacOWielkoscLiter(token).Substring(0, 30),
                                    TKatalog::KodujTokenDbajacOWielkoscLiter(token).Substring(260, 30)};
    for (const char* polecenie : {"'Haslo',", "'Token_000',", "'Token_001',"}) {
        // The error text itself quotes the coded password, as a server may do with a bad value, so
        // messages have to be cleaned as well as statements.
        sterownik.Odmawiaj(polecenie, 1, "[HY000] Zła wartość '" + tajemnice[1] + "'");
        EXPECT_THROW(Zapisz(Slv, zewnMakro, "adres", "ewa", haslo, token), EMException);
        AnsiString kontekst;
        const AnsiString wszystko =
            AnsiString::FromBytes(Ustawienia.Folder.Odczytaj("log.txt")) + Slv.KontekstDump(kontekst) + kontekst;
        // Proves that the statement was logged at all; with an empty log the checks for absent
        // secrets would pass for nothing.
        EXPECT_NE(wszystko.Find("insert into Konfig"), -1);
        for (const AnsiString& tajemnica : tajemnice)
            EXPECT_EQ(wszystko.Find(tajemnica), -1) << polecenie;
    }
    Slv.Odlacz();
}
