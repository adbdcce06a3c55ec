#include "FSLVDBRd.h"
#include "FSlvDBPg.h"

#include <atomic>
#include <fcntl.h>
#include <filesystem>
#include <termios.h>
#include <unistd.h>

#include "USLVDB.h"
#include "klucz_ustawien.h"
#include "skladanie_kodow.h"
#include "ui/okna.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Lists.h"

namespace {

TEST(SkladanieKodow, KazdyKodOsobno)
{
    AnsiString kody;
    TSkladanieKodow skladanie([&](const AnsiString& kod) { kody += kod + "|"; });
    const std::string dlugi(9000, '1');
    const struct {
        std::string znaki;
        uint32_t czas;
        const char* kody;
    } przypadki[] = {
        {"590", 0, ""},
        {"", 900, ""},
        {"123\r", 950, "590123|"},
        {"\n1\r2\r\n\n3", 1000, "1|2|"},
        {std::string("4\0" "5\r", 4), 1100, "345|"},
        {"pol", 1200, ""},
        {"", 2300, ""},    // its plug was pulled
        {"77\r", 2400, "77|"},
        {dlugi, 2500, ""},
        {"1\r8\r", 2600, "8|"},
    };
    for (const auto& p : przypadki) {
        kody = "";
        skladanie.Dodaj(p.znaki, p.czas);
        EXPECT_EQ(p.kody, kody) << p.czas;
    }
}

TEST(SkladanieKodow, ResztaKoduZaczetegoPrzedOtwarciemNieJestKodem)
{
    const struct {
        std::vector<std::pair<std::string_view, uint32_t>> odczyty;
        const char* kody;
    } przypadki[] = {
        {{{"901\r590\r", 110}}, "590|"},
        {{{"901", 110}, {"", 150}, {"234\r", 155}, {"590\r", 160}}, "590|"},
        {{{"", 140}, {"", 150}, {"590\r", 151}}, "590|"},
        {{{"901", 300}, {"234\r", 700}}, ""},    // read late by a busy machine
    };
    for (const auto& p : przypadki) {
        AnsiString kody;
        TSkladanieKodow skladanie([&](const AnsiString& kod) { kody += kod + "|"; });
        skladanie.ZacznijWSrodku(100);
        for (const auto& [znaki, czas] : p.odczyty)
            skladanie.Dodaj(znaki, czas);
        EXPECT_EQ(p.kody, kody) << p.odczyty.front().first;
    }
}

// A reader that can be plugged in and pulled out, always behind the same name.
class Czytnik : public Okna {
protected:
    Czytnik()
    {
        Wepnij();
        ZapiszPola(KluczMaszyny("Czytnik"), {{"PortName", AnsiString(FLink)}, {"BaudRate", " 19200 "}, {"Parity", 5}});
    }
    void Wepnij()
    {
        FUrzadzenie = TDescriptor(posix_openpt(O_RDWR | O_NOCTTY));
        grantpt(FUrzadzenie);
        unlockpt(FUrzadzenie);
        std::filesystem::remove(FLink);
        std::filesystem::create_symlink(ptsname(FUrzadzenie), FLink);
    }
    void Wypnij()
    {
        FUrzadzenie = TDescriptor();
        for (int i = 0; i < dlugo && Slv.GetCzytnikObslugiwany(); i++)
            Pause(10);
    }
    void Wyslij(std::string_view znaki) { ASSERT_EQ(static_cast<ssize_t>(znaki.size()), write(FUrzadzenie, znaki.data(), znaki.size())); }
    // A program whose window is in front.
    void Aktywuj()
    {
        Slv.AplikacjaJestTerazAktywna(false);
        Slv.AplikacjaJestTerazAktywna(true);
        for (int i = 0; i < 2; i++)
            Kod();
        Pause(100);    // what comes sooner may be the rest of a code
    }
    AnsiString Kod(bool tylkoPierwszy = true)
    {
        AnsiString kod;
        Slv.PodajKodDlaOknaWTimerze(this, kod, Seconds(60), tylkoPierwszy);
        return kod;
    }
    AnsiString CzekajNaKod()
    {
        AnsiString kod;
        for (int i = 0; i < dlugo && (kod = Kod()).IsEmpty(); i++)
            Pause(10);
        return kod;
    }
    // So many codes have come from the device since the last call, whatever became of them.
    void CzekajNaOdczytanie(int kody)
    {
        for (int i = 0; i < dlugo && FOdczytane < kody; i++)
            Pause(10);
        EXPECT_EQ(kody, FOdczytane.exchange(0));
    }

    struct TSpis;

    std::atomic<int> FOdczytane = 0;
    const TSubstitute<std::function<TDateTime()>> FCzasKodu{Seams::Now, [this, teraz = Seams::Now] {
                                                                FOdczytane += getpid() != gettid();    // asked for each
                                                                return teraz();
                                                            }};
    TSLVBazaDanych Slv{typZaplecze, "7.9.1.0", 0};
    const std::string FLink = Ustawienia.Folder.Natywna("czytnik");
    void* FZPrzodu = this;

private:
    // The device is no part of the tests' clock: at each of these steps the reading thread waits 10 ms of real time.
    static constexpr int dlugo = 6000;
    TDescriptor FUrzadzenie;
    TSubstitute<std::function<void*()>> FOkno{Seams::ForegroundWindow, [this] { return FZPrzodu; }};
};

// Takes stock of one item: its code opens a window for the quantity.
struct Czytnik::TSpis {
    TSpis(Czytnik& czytnik, int coIle)
    {
        for (TForm* okno : {Lista.get(), Ilosc.get()})
            okno->SetClientSize(300, 60);
        Zegar.SetInterval(coIle);
        Zegar.OnTimer = [this, &czytnik](TObject*) {
            if (czytnik.Kod().IsEmpty())
                return;
            Ilosc->ShowModal();
            Lista->SetModalResult(mrOk);
        };
    }

    const std::unique_ptr<TForm> Lista = New<TForm>(nullptr), Ilosc = New<TForm>(nullptr);
    TSLVEdit Szukane{nullptr, Lista.get()}, Sztuk{nullptr, Ilosc.get()};
    TTimer Zegar{nullptr};
};

TEST_F(Czytnik, KodyTrafiajaDoOknaZPrzodu)
{
    EXPECT_TRUE(Slv.GetCzytnikZainstalowany());
    Wyslij("dawny\r");
    EXPECT_EQ("", Kod()) << "the program is not active";
    EXPECT_FALSE(Slv.GetCzytnikObslugiwany());

    Aktywuj();
    Wyslij("5901234");
    Wyslij("123457\r\n");
    EXPECT_EQ("5901234123457", CzekajNaKod());

    CzekajNaOdczytanie(1);
    Wyslij("obcy\r");
    CzekajNaOdczytanie(1);
    FZPrzodu = nullptr;
    EXPECT_EQ("", Kod());
    Wyslij("tamten\r");
    CzekajNaOdczytanie(1);
    FZPrzodu = this;
    EXPECT_EQ("", Kod()) << "read before another window was in front, or while it was";
    FZPrzodu = nullptr;
    EXPECT_EQ("", Kod());
    FZPrzodu = this;
    Wyslij("szybki\r");
    EXPECT_EQ("szybki", CzekajNaKod()) << "read before the first question since";
    Slv.AplikacjaJestTerazAktywna(false);
    EXPECT_FALSE(Slv.GetCzytnikObslugiwany());
}

// The scan is his latest act, not the Enter before it.
TEST_F(Czytnik, IloscWpisanaZarazPoKodzieTrafiaDoSwojegoOkna)
{
    Aktywuj();
    TSpis spis(*this, 50);
    D.Then([&](TForm&) {
         D.Key(vkReturn);
         Wyslij("590\r");
         CzekajNaOdczytanie(1);
         spis.Zegar.SetEnabled(true);
     })
        .Wait(100)
        .Then([&](TForm&) {
            D.Type("3");
            spis.Ilosc->SetModalResult(mrOk);
        });
    spis.Lista->ShowModal();
    EXPECT_EQ("3", spis.Sztuk.GetText());
}

// The code waits until a timer's work has ended. So does the quantity behind it, but not what was typed before.
TEST_F(Czytnik, IloscWpisanaPodczasPracyZegaraTrafiaZaKodem)
{
    Aktywuj();
    TSpis spis(*this, 200);
    TTimer praca(nullptr);
    spis.Zegar.SetEnabled(true);
    praca.OnTimer = [&](TObject*) {
        praca.SetEnabled(false);
        TFmSLVDBProgress::Wykonaj([](TFmSLVDBProgress*) { Pause(2000); }, "Odświeżanie", false);
    };
    praca.SetEnabled(true);
    D.Wait(1500)
        .Then(
            [&](TForm&) {
                D.Type("1");
                Pause(50);
                Wyslij("590\r");
                CzekajNaOdczytanie(1);
            },
            "TFmSLVDBProgress")
        .Wait(600)
        .Then([&](TForm&) { D.Type("3"); }, "TFmSLVDBProgress")
        .Wait(1500)
        .Then([&](TForm&) { spis.Ilosc->SetModalResult(mrOk); });
    spis.Lista->ShowModal();
    EXPECT_EQ("1|3", spis.Szukane.GetText() + "|" + spis.Sztuk.GetText());
}

// Such as the key that stores a receipt, behind all its goods.
TEST_F(Czytnik, KlawiszeNacisnieteMiedzyKodamiPrzychodzaMiedzyNimi)
{
    Aktywuj();
    const auto paragon = New<TForm>(nullptr);
    paragon->SetClientSize(300, 60);
    TSLVEdit pole(nullptr, paragon.get());
    AnsiString przyszlo;
    pole.OnKeyDown = [&](TObject*, TShortCut& klawisz) {
        przyszlo += "|";
        if (klawisz == vkReturn)
            paragon->SetModalResult(mrOk);
    };
    TTimer zegar(nullptr), praca(nullptr);
    zegar.SetInterval(200);
    zegar.OnTimer = [&](TObject*) { przyszlo += Kod(); };
    praca.OnTimer = [&](TObject*) {
        praca.SetEnabled(false);
        TFmSLVDBProgress::Wykonaj([](TFmSLVDBProgress*) { Pause(2000); }, "Odświeżanie", false);
    };
    for (TTimer* t : {&zegar, &praca})
        t->SetEnabled(true);
    D.Wait(1500).Then(
        [&](TForm&) {
            for (const char* kod : {"111\r", "222\r", "333\r", "444\r"}) {
                Wyslij(kod);
                CzekajNaOdczytanie(1);
                Pause(50);
                if (*kod == '2')
                    D.Type("7");
            }
            D.Key(vkReturn);
        },
        "TFmSLVDBProgress");
    paragon->ShowModal();
    EXPECT_EQ("111222|333444|", przyszlo);
}

TEST_F(Czytnik, KliknieciePrzyciskuCzekaZaKodami)
{
    Aktywuj();
    const auto paragon = New<TForm>(nullptr);
    paragon->SetClientSize(300, 60);
    TSLVSpeedButton zapisz(nullptr, paragon.get());
    AnsiString przyszlo;
    zapisz.OnClick = [&](TObject*) {
        przyszlo += "|";
        paragon->SetModalResult(mrOk);
    };
    TTimer zegar(nullptr);
    zegar.SetInterval(200);
    zegar.OnTimer = [&](TObject*) { przyszlo += Kod(); };
    D.Then([&](TForm&) {
         Wyslij("111\r222\r");
         CzekajNaOdczytanie(2);
         zegar.SetEnabled(true);
     })
        .Wait(250)
        .Then([&](TForm&) { D.Click(zapisz); });
    paragon->ShowModal();
    EXPECT_EQ("111222|", przyszlo);
}

TEST_F(Czytnik, OstatnieStoKodowZostajeWKolejnosci)
{
    Aktywuj();
    std::string kody;
    for (int i = 1; i <= 1000; i++)
        kody += std::to_string(i) + "\r";
    Wyslij(kody);
    CzekajNaOdczytanie(1000);
    for (int i = 901; i <= 1000; i++)
        EXPECT_EQ(ToText(i), Kod());
    EXPECT_EQ("", Kod());
}

TEST_F(Czytnik, WepnietyNaNowoCzytaPoAktywacji)
{
    Aktywuj();
    Wyslij("12");
    Wypnij();
    EXPECT_FALSE(Slv.GetCzytnikObslugiwany());
    Pause(6000);
    EXPECT_EQ("", Kod());
    Wepnij();
    Aktywuj();
    Wyslij("34\r");
    EXPECT_EQ("34", CzekajNaKod());
}

TEST_F(Czytnik, PortNalezyDoJednegoProgramu)
{
    Aktywuj();
    EXPECT_TRUE(Slv.GetCzytnikObslugiwany());
    TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);
    AnsiString kod;
    druga.AplikacjaJestTerazAktywna(true);
    druga.PodajKodDlaOknaWTimerze(this, kod, 1, true);
    EXPECT_FALSE(druga.GetCzytnikObslugiwany());
    Slv.AplikacjaJestTerazAktywna(false);
    druga.PodajKodDlaOknaWTimerze(this, kod, 1, true);
    EXPECT_TRUE(druga.GetCzytnikObslugiwany());
}

TEST_F(Czytnik, UstawieniaLezaTamGdzieUstawieniaOkien)
{
    const TSubstitute program(TSLVKonfigReg::OnKonfigReg, [](bool instalacji) {
        EXPECT_FALSE(instalacji);
        return new TSLVKonfigReg;
    });
    EXPECT_TRUE(Slv.GetCzytnikZainstalowany());
}

// To the database, where a program may keep its settings.
struct TBezPolaczenia {
    const TSubstitute<std::function<TSLVKonfigReg*(bool)>> Ustawienia{
        TSLVKonfigReg::OnKonfigReg, [](bool) -> TSLVKonfigReg* { throw Exception("Nie ma połączenia"); }};
};

TEST_F(Czytnik, CzekaNaPierwszePytanieOknaZPrzodu)
{
    auto bezPolaczenia = std::make_unique<TBezPolaczenia>();
    FZPrzodu = &Slv;    // the login's window
    Slv.AplikacjaJestTerazAktywna(true);
    EXPECT_EQ("", Kod());
    Pause(60'000);
    bezPolaczenia.reset();
    EXPECT_EQ("", Kod());
    EXPECT_FALSE(Slv.GetCzytnikZainstalowany()) << "the connection may be in use";
    FZPrzodu = this;
    EXPECT_EQ("", Kod());
    EXPECT_TRUE(Slv.GetCzytnikObslugiwany());
}

TEST_F(Czytnik, PytanyPrzedLogowaniemDzialaPoNim)
{
    auto bezPolaczenia = std::make_unique<TBezPolaczenia>();
    Aktywuj();
    Pause(60'000);
    EXPECT_EQ("", Kod());
    bezPolaczenia.reset();
    Pause(6000);
    EXPECT_EQ("", Kod());
    EXPECT_TRUE(Slv.GetCzytnikObslugiwany());
}

TEST_F(Czytnik, NiezapisaneUstawieniaObowiazujaDoKoncaProgramu)
{
    ZapiszPola(KluczMaszyny("Czytnik"), {{"PortName", ""}});
    std::unique_ptr<TBezPolaczenia> bezPolaczenia;
    D.Then([&](TForm&) {
        D.Type(AnsiString(FLink));
        bezPolaczenia = std::make_unique<TBezPolaczenia>();
        D.Key(vkF2);
    });
    EXPECT_THROW(Slv.PokazKonfiguracjeCzytnika(false), Exception);
    bezPolaczenia.reset();
    Aktywuj();
    EXPECT_TRUE(Slv.GetCzytnikObslugiwany());
}

TEST_F(Czytnik, UstawieniaZmieniaSieWOknie)
{
    Aktywuj();
    Powieksz(20);
    const auto lista = [](TForm& okno, const char* nazwa) -> TSLVComboBox& { return Kontrolka<TSLVComboBox>(okno, nazwa); };
    D.Then([&](TForm& okno) {
        EXPECT_FALSE(Slv.GetCzytnikObslugiwany());
        EXPECT_EQ(AnsiString(FLink), lista(okno, "CbPort").GetText()) << "not in the list, but chosen";
        EXPECT_EQ("19200", lista(okno, "CbBaudRate").GetText());
        EXPECT_EQ("brak", lista(okno, "CbParity").GetText());
        D.Key(vkDown);
        D.Type("115");
        D.Key(vkF2);
    });
    Slv.PokazKonfiguracjeCzytnika(true);
    EXPECT_TRUE(Slv.GetCzytnikObslugiwany());
    EXPECT_EQ("115200", OdczytajTekst(KluczMaszyny("Czytnik"), "BaudRate").value_or(""));

    D.Then([&](TForm& okno) {
        lista(okno, "CbPort").SetItemIndex(0);
        D.Key(vkEscape);
    });
    Slv.PokazKonfiguracjeCzytnika(false);
    EXPECT_TRUE(Slv.GetCzytnikZainstalowany());
    EXPECT_EQ(AnsiString(FLink), OdczytajTekst(KluczMaszyny("Czytnik"), "PortName").value_or(""));
}

TEST_F(Czytnik, PierwszyPortMoznaWpisac)
{
    ZapiszPola(KluczMaszyny("Czytnik"), {{"PortName", ""}});
    D.Then([&](TForm&) {
        D.Type("/dev/ttyACM9");
        D.Key(vkF2);
    });
    Slv.PokazKonfiguracjeCzytnika(false);
    EXPECT_EQ("/dev/ttyACM9", OdczytajTekst(KluczMaszyny("Czytnik"), "PortName").value_or(""));
}

}    // namespace
