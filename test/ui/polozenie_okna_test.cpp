#include "polozenie_okna.h"

#include "klucz_ustawien.h"
#include "rtl/Exceptions.h"
#include "ui/okna.h"

namespace {

class PolozenieOkna : public Okna {
protected:
    static AnsiString Miejsce(const TForm& okno)
    {
        AnsiString tekst;
        for (const int liczba : {okno.GetLeft(), okno.GetTop(), okno.GetWidth(), okno.GetHeight()})
            tekst += ToText(liczba) + " ";
        return Trim(tekst);
    }

    // A window of 600 x 300 opens where the settings say.
    static AnsiString Otworz(TFormBorderStyle ramka, const std::vector<TPoleZapisu>& zapisane)
    {
        UsunKlucz(KluczOkien("Okna\\Proba"));
        ZapiszPola(KluczOkien("Okna\\Proba"), zapisane);
        const auto okno = New<TForm>(nullptr);
        okno->SetBorderStyle(ramka);
        okno->SetClientSize(600, 300);
        const bool znalezione = OdczytajZRejestruPolozenieOkna(okno.get(), "Okna\\Proba");
        return znalezione ? Miejsce(*okno) : AnsiString("brak");
    }
};

}    // namespace

TEST_F(PolozenieOkna, DostosowujeSieDoEkranu)    // 1920 x 1080
{
    const auto ramka = New<TForm>(nullptr);    // none, or that of the windows before
    const AnsiString prawa = ToText(1320 - ramka->GetFrameWidth()), dolna = ToText(780 - ramka->GetFrameHeight());
    const struct {
        const char* opis;
        TFormBorderStyle ramka;
        int lewo, gora, szerokosc, wysokosc, ekranX, ekranY;
        AnsiString oczekiwane;
    } przypadki[] = {
        // clang-format off
        {"as it was",                bsSizeable, 100,  50,  700, 400, 1920, 1080, "100 50 700 400"},
        {"fixed size",               bsSingle,   100,  50,  700, 400, 1920, 1080, "100 50 600 300"},
        {"from a smaller screen",    bsSizeable, 640,  512, 400, 512, 1280, 1024, "960 540 600 540"},
        {"only one side differs",    bsSizeable, 100,  50,  700, 400, 1920, 1200, "100 50 700 400"},
        {"left of the screen",       bsSizeable, -300, -5,  700, 400, 1920, 1080, "0 0 700 400"},
        {"beyond its right edge",    bsSingle,   1800, 900, 0,   0,   1920, 1080, prawa + " " + dolna + " 600 300"},
        {"larger than the screen",   bsSizeable, 100,  50,  5000, 400, 1920, 1080, "0 50 " + ToText(1920 - ramka->GetFrameWidth()) + " 400"},
        // clang-format on
    };
    for (const auto& p : przypadki)
        EXPECT_EQ(p.oczekiwane, Otworz(p.ramka, {{"Left", p.lewo},
                                                 {"Top", p.gora},
                                                 {"Width", p.szerokosc},
                                                 {"Height", p.wysokosc},
                                                 {"ScreenWidth", p.ekranX},
                                                 {"ScreenHeight", p.ekranY}}))
            << p.opis;
    EXPECT_EQ("brak", Otworz(bsSizeable, {{"Left", AnsiString("100")}, {"Top", 50}}));
}

TEST_F(PolozenieOkna, WracaPoZamknieciu)
{
    TMacListOfIntegers lista, odczytana;
    for (const int liczba : {7, -3, 7})
        lista.Add(liczba);
    const auto okno = New<TForm>(nullptr);
    ZapiszDoRejestruPolozenieOkna(okno.get(), "Okna\\Proba");
    EXPECT_FALSE(OdczytajZRejestruPolozenieOkna(okno.get(), "Okna\\Proba"));    // nobody has seen it anywhere yet
    okno->SetBorderStyle(bsSizeable);
    okno->SetBounds(300, 200, 640, 480);
    ZapiszDoRejestruPolozenieOkna(okno.get(), "Okna\\Proba", &lista);
    okno->SetWindowState(wsMaximized);
    lista.Delete(2);
    ZapiszDoRejestruPolozenieOkna(okno.get(), "Okna\\Proba", &lista);

    const auto nowe = New<TForm>(nullptr);
    nowe->SetBorderStyle(bsSizeable);
    EXPECT_TRUE(OdczytajZRejestruPolozenieOkna(nowe.get(), "Okna\\Proba", &odczytana));
    EXPECT_EQ(wsMaximized, nowe->GetWindowState());
    EXPECT_EQ("300 200 640 480", Miejsce(*nowe));    // where it goes when it is restored
    EXPECT_EQ(2, odczytana.GetCount());
}

TEST_F(PolozenieOkna, NigdyNiePrzeszkadzaOtworzycOkna)
{
    const TSubstitute niedostepne(TSLVKonfigReg::OnKonfigReg,
                                  [](bool) -> TSLVKonfigReg* { throw Exception("Nie ma połączenia"); });
    D.Answer("OK", "Serwer nie odpowiada");
    EXPECT_EQ(IDOK, TxTools::MsgBox("Serwer nie odpowiada", "Błąd", MB_ICONSTOP));
}

TEST_F(PolozenieOkna, KolumnaRosnieZEkranem)
{
    const auto szerokosc = [](const std::vector<TPoleZapisu>& zapisane) {
        UsunKlucz(KluczOkien("Kolumna"));
        ZapiszPola(KluczOkien("Kolumna"), zapisane);
        int wynik = 0;
        OdczytajZKlucza(KluczOkien("Kolumna"),
                        [&](TSLVKonfigReg& klucz) { wynik = KonfigRegUstawSzerokoscKolumny(&klucz, 80); });
        return wynik;
    };
    EXPECT_EQ(150, szerokosc({{"Size", 100}, {"ScreenWidth", 1280}}));
    EXPECT_EQ(100, szerokosc({{"Size", 100}, {"ScreenWidth", 0}}));
    EXPECT_EQ(80, szerokosc({{"ScreenWidth", 1280}}));
    EXPECT_EQ(80, KonfigRegUstawSzerokoscKolumny(nullptr, 80));
}
