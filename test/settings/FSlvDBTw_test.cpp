// The dialog of the outside goods catalogue, by keyboard, and its test of a connection against all kinds of servers.
#include "FSlvDBTw.h"

#include <arpa/inet.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "ui/okna.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Lists.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"
#include "wsparcie/sterownik.h"

namespace {

class OknoKatalogu : public TPrzezBaze {
protected:
    OknoKatalogu()
    {
        TSLVBazaDanych::FKonfiguracjaWlasnosciInterfejsu.UstawDomyslne();
        TDmSLVDBGraphEnvResources::CreateGlobalResources();
        Slv.WewnUpgradeDowngrade("", nullptr);
        Slv.ExecSQL("delete from Konfig where ParGrupa in ('ZewnBazaTow', 'EuroPlatf_KonfAPI')");
        Slv.ExecSQL("update Uzytkownik set Haslo = " + Slv.Literal(Slv.KodujHasloUzytkownika("ADMIN", haslo)) +
                    " where UzId = 1");
    }
    ~OknoKatalogu() override
    {
        TDmSLVDBGraphEnvResources::DestroyGlobalResources();
        EXPECT_EQ(D.GetStepsLeft(), 0u);
        for (const char* plik : {"komputer/registry.txt", "uzytkownik/registry.txt"})
            EXPECT_EQ(Ustawienia.Folder.Odczytaj(plik).find(haslo), std::string::npos);
    }

    bool Pokaz(const TSLVPytaniaKatalogu& pytania = {}, const AnsiString& token = "")
    {
        return Slv.KonfigurujUstawienieZewnBazaTowarow(false, true, token, pytania.Komunikat, pytania.TestUslugi);
    }
    void WybierzBaze(TForm& okno, int baza) { WybierzZListy(D, okno, "CbBaza", baza); }
    void WybierzRodzaj(TForm& okno, int rodzaj) { WybierzZListy(D, okno, "CbWyborPolaczenia", rodzaj); }

    // Texts of the fields that the user sees.
    static AnsiString Pola(TForm& okno)
    {
        AnsiString pola;
        for (const char* nazwa : {"CbBaza", "EdAdresSrvCKTLew", "EdUzytkownik", "EdHaslo", "EdAdresNorvex",
                                  "EdTokenNorvex", "CbAsortDodac", "CbAkcjaImpKodowDod"})
            if (auto& pole = Kontrolka<TWinControl>(okno, nazwa); pole.GetParent()->GetVisible())
                pola += (pola.IsEmpty() ? "" : "|") + pole.GetText();
        return pola;
    }
    static AnsiString Przyciski(TForm& okno)
    {
        AnsiString widoczne;
        for (const char* nazwa : {"Test", "DemoKody"})
            if (dynamic_cast<TFmSLVDBDlgBase&>(okno).StatBar->ButtonByName(nazwa).GetVisible())
                widoczne += nazwa;
        return widoczne;
    }
    AnsiString Odczytane()
    {
        AnsiString polaczenie, login, hasloKatalogu, token;
        int rodzaj = -1;
        Slv.OdczytajKonfPolaczeniaZewnBazyTowarow(polaczenie, login, hasloKatalogu, token, rodzaj);
        return ToText(rodzaj) + "," + polaczenie + "," + login + "," + hasloKatalogu + "," + token;
    }

    static constexpr char haslo[] = "Tajne 12";
    TDriver D;
};
NA_SERWERACH(OknoKatalogu);

constexpr char bezPolaczenia[] = "<połączenia nie ustawiono>|||importuj tylko szukany kod dodatkowy";

}    // namespace

TEST_P(OknoKatalogu, BazaRodzinyKlawiszami)
{
    for (const int czcionka : {13, 20}) {
        TSLVBazaDanych::KonfiguracjaElementuInterfejsu(elementCzcionkaPodstawowa)->UstawWielkoscCzcionki(czcionka);
        D.Then([&](TForm& okno) {
            EXPECT_EQ(Pola(okno), bezPolaczenia);
            D.Keys({vkTab, vkTab});
            D.Type("ewa");    // to nowhere
            EXPECT_EQ(Pola(okno), bezPolaczenia);
            WybierzBaze(okno, 1);
            D.Type("ewa ");
            D.Key(vkTab);
            D.Type(haslo);
            D.Keys({vkTab, ' ', vkF2});
        });
        EXPECT_TRUE(Pokaz());
        EXPECT_EQ(Odczytane(), AnsiString("0,Sklep,ewa,") + haslo + ",");

        // On a workstation without that connection nothing is lost by looking at it.
        TSLVBazaDanych::UsunPolaczenie("Sklep");
        D.Then([&](TForm& okno) {
            EXPECT_EQ(Pola(okno), AnsiString("Sklep|ewa|") + haslo + "|importuj tylko szukany kod dodatkowy");
            EXPECT_FALSE(Kontrolka<TSLVCheckBox>(okno, "CbSzukajWgKodowDodWZewnBazieSLV").GetChecked());
            D.Key(vkF3);
        });
        D.Answer("OK", "Brak połączenia z bazą Sklep.").Then([&](TForm&) { D.Key(vkF2); });
        EXPECT_TRUE(Pokaz());
        EXPECT_EQ(Odczytane(), AnsiString("0,Sklep,ewa,") + haslo + ",");

        D.Then([&](TForm& okno) {
            WybierzRodzaj(okno, zewnEuroPlatform);
            WybierzRodzaj(okno, zewnBazaSLV);
            D.Key(vkF2);
        });
        EXPECT_TRUE(Slv.KonfigurujUstawienieZewnBazaTowarow(true, false, "", nullptr, nullptr));
        EXPECT_EQ(Odczytane(), AnsiString("0,Sklep,ewa,") + haslo + ",");

        D.Then([&](TForm& okno) {
            WybierzBaze(okno, 0);
            D.Key(vkEscape);
        });
        EXPECT_FALSE(Pokaz());
        EXPECT_EQ(Odczytane(), AnsiString("0,Sklep,ewa,") + haslo + ",");
        D.Then([&](TForm& okno) {
            WybierzBaze(okno, 0);
            D.Key(vkF2);
        });
        EXPECT_TRUE(Pokaz());
        EXPECT_EQ(Odczytane(), "0,,,,");
        Baza().ZapiszPolaczenie("Sklep");
    }
    EXPECT_TRUE(D.Errors.empty());
}

TEST_P(OknoKatalogu, SerwisyWymagajaDanych)
{
    D.Then([&](TForm& okno) {
        WybierzRodzaj(okno, zewnCKTLewiatan);
        EXPECT_EQ(Pola(okno), "http://ckt.example/cktwebservice||");
        EXPECT_EQ(Przyciski(okno), "");
        D.Key(vkF2);
    });
    D.Answer("OK", "Konfiguracja nie może zostać zapisana z powodu błędu:\r\n- login nie został podany\r\n"
                   "- hasło nie zostało podane");
    D.Then([&](TForm& okno) {
        Kontrolka<TSLVEdit>(okno, "EdUzytkownik").SetFocus();
        D.Type("ewa");
        D.Key(vkTab);
        D.Type(haslo);
        WybierzRodzaj(okno, 3);    // Makro: the one between was not offered
        EXPECT_EQ(Pola(okno), "https://makro.example/api/v1.0||");
        D.Key(vkTab);
        D.Type("jan");
        D.Key(vkTab);
        D.Type(haslo);
        D.Key(vkF2);
    });
    EXPECT_TRUE(Pokaz());
    EXPECT_EQ(Odczytane(), AnsiString("4,https://makro.example/api/v1.0,jan,") + haslo + ",");

    D.Then([&](TForm& okno) {
        WybierzRodzaj(okno, zewnBazaSLV);
        EXPECT_EQ(Pola(okno), bezPolaczenia);
        WybierzRodzaj(okno, 3);
        EXPECT_EQ(Pola(okno), AnsiString("https://makro.example/api/v1.0|jan|") + haslo);
        TSLVUstawieniaZewnBazyTowarow::ZapiszNowyTokenWBazie(&Slv, "Odnowiony");    // by a program, meanwhile
        D.Key(vkF2);
    });
    EXPECT_TRUE(Pokaz());
    EXPECT_EQ(Odczytane(), AnsiString("4,https://makro.example/api/v1.0,jan,") + haslo + ",Odnowiony");
    EXPECT_TRUE(D.Errors.empty());
}

TEST_P(OknoKatalogu, TamrixPytaProgram)
{
    AnsiString pytania;
    bool zgoda = false;
    int wynik = 0;
    const TSLVPytaniaKatalogu program{[&](int pytanie) {
                                          pytania += ToText(pytanie);
                                          return zgoda;
                                      },
                                      [&](int, const AnsiString& adres, const AnsiString&) {
                                          EXPECT_EQ(adres, "https://tamrix.example/api/v1");
                                          Pause(5000);
                                          if (wynik > 2)
                                              throw Exception("Brak sieci");
                                          return wynik++;
                                      }};
    D.Then([&](TForm& okno) {
        WybierzBaze(okno, 1);
        D.Type("ewa");
        WybierzRodzaj(okno, zewnTamrix);
        EXPECT_EQ(Pola(okno), "Sklep|ewa||importuj tylko szukany kod dodatkowy") << "declined: nothing typed is lost";
        EXPECT_EQ(std::exchange(pytania, ""), "22");
        zgoda = true;
        WybierzRodzaj(okno, zewnTamrix);
        EXPECT_EQ(Pola(okno), "https://tamrix.example/api/v1|token|nie dodawać, ustawić domyśłny");
        EXPECT_EQ(Przyciski(okno), "Test");
        D.Key(vkF3);
    });
    D.Answer("OK", "zakończyła się niepowodzeniem").Then([&](TForm&) { D.Key(vkF3); });
    D.Answer("OK", "zakończyła się powodzeniem").Then([&](TForm&) {
        D.Keys({vkF3, vkF3});    // an answer without a message, then a failure
        zgoda = false;
        D.Key(vkF2);
        zgoda = true;
        D.Key(vkF2);
    });
    EXPECT_TRUE(Pokaz(program, "token"));
    EXPECT_EQ(pytania, "211");
    EXPECT_EQ(D.Errors, std::vector<AnsiString>{"Brak sieci"});
    EXPECT_EQ(Odczytane(), "2,https://tamrix.example/api/v1,,,");
}

namespace {

// A server that takes connections and says this, or nothing at all.
class TObcySerwer {
public:
    explicit TObcySerwer(std::string odpowiedz) : FGniazdo(socket(AF_INET, SOCK_STREAM, 0))
    {
        sockaddr_in adres{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t rozmiar = sizeof adres;
        bind(FGniazdo, reinterpret_cast<sockaddr*>(&adres), rozmiar);
        getsockname(FGniazdo, reinterpret_cast<sockaddr*>(&adres), &rozmiar);
        Port = ntohs(adres.sin_port);
        listen(FGniazdo, 5);
        FWatek = std::thread([this, odpowiedz = std::move(odpowiedz)] {
            for (int klient; (klient = accept(FGniazdo, nullptr, nullptr)) >= 0; FKlienci.push_back(klient))
                if (!odpowiedz.empty()) {
                    (void)!write(klient, odpowiedz.data(), odpowiedz.size());
                    shutdown(klient, SHUT_WR);
                }
        });
    }
    ~TObcySerwer() { Zamknij(); }
    void Zamknij()
    {
        if (!FWatek.joinable())
            return;
        shutdown(FGniazdo, SHUT_RDWR);
        FWatek.join();
        close(FGniazdo);
        for (const int klient : FKlienci)
            close(klient);
    }

    int Port = 0;

private:
    int FGniazdo;
    std::vector<int> FKlienci;
    std::thread FWatek;
};

}    // namespace

TEST_P(OknoKatalogu, ProbaPolaczeniaNieZatrzymujeOkna)
{
    TObcySerwer smieci("HTTP/1.1 400 Bad Request\r\n\r\n" + std::string(3000, '\xff')), milczacy(""), zamkniety("");
    zamkniety.Zamknij();
    const bool maria = GetParam() == MYSQL;
    for (const auto& [nazwa, port] :
         {std::pair{"Milczacy", milczacy.Port}, {"Smieci", smieci.Port}, {"Zamkniety", zamkniety.Port}}) {
        const std::string zrodlo = nazwa + std::to_string(port);
        std::ofstream(getenv("ODBCINI"), std::ios::app)
            << "[" << zrodlo << "]\nDriver = " << (maria ? "MariaDB Unicode\nServer" : "PostgreSQL ANSI\nServername")
            << " = 127.0.0.1\nPort = " << port << "\nDatabase = x\n";
        TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, AnsiString("Bazy\\") + nazwa,
                           {{"RodzajBazyDanych", maria ? "MYSQL" : "POSTGRESQL_8_0"},
                            {"OdbcDsn", AnsiString(zrodlo)},
                            {"UserId", "slv"},
                            {"CTO", "1"}});
    }
    enum { milczy = 1, sklep, bzdury, port };    // places in the list
    const auto sprobuj = [&](TForm& okno, int baza, const char* hasloProby) {
        WybierzBaze(okno, baza);
        D.Type("admin");
        D.Key(vkTab);
        D.Type(hasloProby);
        D.Key(vkF3);
    };
    D.Then([&](TForm&) { D.Key(vkF3); });
    D.Answer("OK", "Dane do połączenia nie zostały podane!").Then([&](TForm& okno) { sprobuj(okno, sklep, haslo); });
    D.Answer("OK", "Połączenie zostało nawiązane: 20").Then([&](TForm& okno) {
        WybierzBaze(okno, 0);
        sprobuj(okno, sklep, "Inne 12");
    });
    D.Then([&](TForm&) { D.Key(vkReturn); }, "TFmSLVErrorDetails");    // says that the password is wrong
    D.Answer("OK", "Brak połączenia z bazą Sklep.\r\nNależy poprawnie skonfigurować połączenie z bazą.");
    D.Then([&](TForm&) {
        D.Type(haslo);    // in place of the refused one
        D.Key(vkF3);
    });
    D.Answer("OK", "Połączenie zostało nawiązane: 20").Then([&](TForm& okno) {
        for (const int baza : {milczy, bzdury, port}) {
            const auto poczatek = std::chrono::steady_clock::now();
            sprobuj(okno, baza, haslo);
            EXPECT_LT(std::chrono::steady_clock::now() - poczatek, std::chrono::seconds(30)) << baza;
            EXPECT_EQ(std::exchange(D.Errors, {}).size(), 1u) << baza;
        }
        TSterownik zrywany;
        zrywany.OdmowPrzy(5, true);
        sprobuj(okno, sklep, haslo);
        EXPECT_EQ(std::exchange(D.Errors, {}).size(), 1u);
        D.Key(vkEscape);
    });
    EXPECT_FALSE(Pokaz());
    EXPECT_EQ(Odczytane(), "0,,,,");
    Slv.ExecSQL("update Uzytkownik set Haslo = '' where UzId = 1");
}
