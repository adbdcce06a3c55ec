#include "FSlvMBox.h"

#include "ui/okna.h"

using Komunikat = Okna;

TEST_F(Komunikat, OdpowiadaKlawiszami)
{
    constexpr int zestawBezNazwy = 7;
    const struct {
        int flagi;
        std::vector<TShortCut> klawisze;
        int odpowiedz;
    } przypadki[] = {
        {MB_OK, {vkReturn}, IDOK},
        {MB_OK, {vkEscape}, IDOK},
        {zestawBezNazwy, {'O'}, IDOK},
        {MB_OKCANCEL, {vkEscape}, IDCANCEL},
        {MB_OKCANCEL | MB_DEFBUTTON3, {vkReturn}, IDCANCEL},    // the last one that there is
        {MB_ABORTRETRYIGNORE, {vkEscape}, IDABORT},
        {MB_ABORTRETRYIGNORE, {'W'}, IDRETRY},
        {MB_ABORTRETRYIGNORE, {'I'}, IDIGNORE},
        {MB_YESNOCANCEL | MB_DEFBUTTON2, {vkReturn}, IDNO},
        {MB_YESNOCANCEL, {vkLeft, vkReturn}, IDCANCEL},    // round the ends
        {MB_YESNOCANCEL, {vkRight, vkRight, vkRight, vkReturn | scCtrl}, IDYES},
        {MB_YESNOCANCEL, {vkTab, vkSpace}, IDNO},
        {MB_YESNOCANCEL, {vkTab | scShift, vkSpace}, IDCANCEL},
        {MB_YESNO, {'T'}, IDYES},
        {MB_YESNO, {'O', 'A', vkUp, vkEscape}, IDNO},    // keys of buttons that are not there
        {MB_RETRYCANCEL, {'A'}, IDCANCEL},
        {MB_CANCELTRYCONTINUE, {'K'}, IDCONTINUE},
    };
    for (const auto& p : przypadki) {
        D.Then([&](TForm&) { D.Keys(p.klawisze); });
        EXPECT_EQ(p.odpowiedz, TxTools::MsgBox("Tekst", "Tytuł", p.flagi)) << p.flagi << " " << p.klawisze.front();
    }
}

// Somebody scans on, and hasn't seen it.
TEST_F(Komunikat, NieOdpowiadaNaKody)
{
    D.Then([&](TForm&) {
         D.Type("5901");
         D.Key(vkReturn);
     })
        .Wait(600)
        .Then([&](TForm&) { D.Key(vkEscape); });
    EXPECT_EQ(IDNO, TxTools::MsgBox("Usunąć?", "Tytuł", MB_YESNO));
}

TEST_F(Komunikat, ZamknietyRamkaOdpowiadaNajlagodniej)
{
    for (const auto& [flagi, odpowiedz] :
         {std::pair(MB_OK, IDOK), {MB_OKCANCEL, IDCANCEL}, {MB_ABORTRETRYIGNORE, IDABORT}, {MB_YESNO, IDNO}}) {
        D.Then([&](TForm&) { D.Close(); });
        EXPECT_EQ(odpowiedz, TxTools::MsgBox("Tekst", "Tytuł", flagi)) << flagi;
    }
}

TEST_F(Komunikat, OdpowiadaZaWszystkiePytaniaSerii)
{
    bool dlaWszystkich = true;
    const auto pytaj = [&](const char* przycisk, bool* flaga = nullptr) {
        D.Answer(przycisk);
        const int odpowiedz =
            TFmSLVMessageBox::Pokaz("Zastąpić?", "Import", MB_YESNO, flaga, true, true, " ", " Żadnego ");
        return ToText(odpowiedz) + (dlaWszystkich ? " na wszystkie" : "");
    };
    D.Then([&](TForm& okno) {
        auto& pasek = *dynamic_cast<TFmSLVMessageBox&>(okno).StatBar;
        EXPECT_EQ("Wszystkie tak", pasek.ButtonByName("YES2ALL").GetText());
        EXPECT_EQ(" Żadnego ", pasek.ButtonByName("NO2ALL").GetText());
    });
    EXPECT_EQ("6 na wszystkie", pytaj("YES2ALL", &dlaWszystkich));
    EXPECT_EQ("7 na wszystkie", pytaj("NO2ALL", &dlaWszystkich));
    EXPECT_EQ("6", pytaj("YES", &dlaWszystkich));
    D.Then([&](TForm& okno) {    // nobody wants to know it
        EXPECT_FALSE(dynamic_cast<TFmSLVMessageBox&>(okno).StatBar->ButtonByName("YES2ALL").GetVisible());
    });
    EXPECT_EQ("7", pytaj("NO"));
}

TEST_F(Komunikat, MaRozmiarSwojegoTekstu)
{
    const AnsiString zdanie = "Towar został już sprzedany. ";
    AnsiString akapit = zdanie;
    for (int i = 0; i < 14; i++)
        akapit += zdanie;
    const struct {
        AnsiString tekst, tytul;
        int flagi;
        const char* rozmiar;
    } przypadki[] = {
        {"Krótko", "", MB_OK, "400 x 100"},
        {"Krótko", "", MB_OK | MB_ICONSTOP, "400 x 149"},
        {zdanie + zdanie + zdanie, "", MB_OK, "528 x 100"},
    };
    for (const auto& p : przypadki) {
        D.Then([&](TForm& okno) {
            EXPECT_EQ(p.rozmiar, ToText(okno.GetWidth()) + " x " + ToText(okno.GetHeight()));
            D.Key(vkReturn);
        });
        TxTools::MsgBox(p.tekst, p.tytul, p.flagi);
    }
    D.Then([&](TForm& okno) {    // two lines, as the screen is 1920 wide
        EXPECT_EQ(115, okno.GetHeight());
        EXPECT_LE(okno.GetWidth() + okno.GetFrameWidth(), 1920);
        D.Key(vkReturn);
    });
    TxTools::MsgBox(akapit, "", MB_OK);

    D.Then([&](TForm& f) {
        const auto& okno = dynamic_cast<TFmSLVMessageBox&>(f);
        EXPECT_EQ(okno.StatBar->GetTop(), okno.Lbl0->GetTop() + okno.Lbl0->GetHeight());
        D.Key(vkReturn);
    });
    TxTools::MsgBox(AnsiString::OfChar('\n', 100), "", MB_OK);
}

TEST_F(Komunikat, OtwieraSieTamGdzieKtosGoPrzesunal)
{
    const auto miejsce = [this](const AnsiString& tekst, bool przesun) {
        AnsiString otwarty;
        D.Then([&](TForm& okno) {
            otwarty = ToText(okno.GetLeft()) + " " + ToText(okno.GetTop());
            if (przesun)
                D.Drag(okno, 100, 200, okno.GetWidth(), okno.GetHeight());
            D.Key(vkReturn);
        });
        TxTools::MsgBox(tekst, "", MB_OK);
        return otwarty;
    };
    const AnsiString duzy = AnsiString::OfChar('\n', 100), zwykle = miejsce("Krótko", false);
    miejsce(duzy, false);
    EXPECT_EQ(zwykle, miejsce("Krótko", true));
    EXPECT_NE("100 200", miejsce(duzy, false)) << "there it would end below the screen";
    EXPECT_EQ("100 200", miejsce("Krótko", false));
}
