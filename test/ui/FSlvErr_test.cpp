#include "FSlvErr.h"

#include "rtl/Exceptions.h"
#include "ui/okna.h"

using SzczegolyBledu = Okna;

static void Zglos(const AnsiString& komunikat)
{
    EMException blad(nullptr, komunikat);
    blad.AddTopic("SLV/DB/1002", "Połączenie nie jest aktywne", "");
    EMException::ShowExceptionNow(&blad);
}

TEST_F(SzczegolyBledu, ProwadzaDoWczesniejszychBledow)
{
    D.Then([&](TForm&) { D.Key(vkReturn); });
    Zglos("Pierwszy błąd");
    D.Then([&](TForm& f) {
        auto& okno = dynamic_cast<TFmSLVErrorDetails&>(f);
        const auto stan = [&] {
            const AnsiString kroki = okno.StatBar->ButtonByName("Previous").GetVisible() ? " <>" : "";
            return okno.MemMessage->GetText() + (okno.MemDetails->GetVisible() ? " ze szczegółami" : "") + kroki;
        };
        EXPECT_EQ("Drugi błąd", stan());
        const int wysokosc = okno.GetHeight();
        D.Key('P');    // only with the details
        D.Key('S');
        EXPECT_EQ("Drugi błąd ze szczegółami <>", stan());
        EXPECT_GE(okno.MemDetails->GetText().Find("1002"), 0);
        D.Key('P');
        EXPECT_EQ("Pierwszy błąd ze szczegółami <>", stan());
        D.Key('P');    // there is none before it
        D.Key(vkEnd);
        D.Key(vkRight);
        EXPECT_EQ("Drugi błąd ze szczegółami <>", stan());
        D.Key(vkRight);
        D.Key(vkLeft);    // moves the caret
        EXPECT_EQ("Drugi błąd ze szczegółami <>", stan());
        D.Key(vkHome);
        D.Key(vkLeft);
        EXPECT_EQ("Pierwszy błąd ze szczegółami <>", stan());
        D.Key(vkSlash | scShift);    // back to the error that is being reported
        EXPECT_EQ("Drugi błąd", stan());
        EXPECT_EQ(wysokosc, okno.GetHeight());
        D.Key(vkEscape);
    });
    Zglos("Drugi błąd");
}

TEST_F(SzczegolyBledu, BledyTimeraDolaczajaDoOtwartegoOkna)
{
    int razy = 0;
    TTimer odswiezanie(nullptr);
    odswiezanie.OnTimer = [&](TObject*) { Zglos(razy++ < 100 ? "Serwer nie odpowiada" : "Brak sieci"); };
    odswiezanie.SetEnabled(true);
    const auto komunikat = [](TForm& okno) { return dynamic_cast<TFmSLVErrorDetails&>(okno).MemMessage->GetText(); };
    D.Wait(50'000).Then([&](TForm& okno) {
        EXPECT_EQ(1, Application.GetModalFormCount());
        D.Key('S');
        D.Key('N');
        EXPECT_EQ("Serwer nie odpowiada", komunikat(okno));
        D.Key('N');    // the same again is no new one
        EXPECT_EQ("Serwer nie odpowiada", komunikat(okno));
    });
    D.Wait(60'000).Then([&](TForm& okno) {
        D.Key('N');
        EXPECT_EQ("Brak sieci", komunikat(okno));
        for (int i = 0; i < 100; i++)
            Zglos("Brak towaru " + ToText(i));
        D.Key('S');
        EXPECT_EQ("Nie zapisano dokumentu", komunikat(okno)) << "still the one that opened it";

        // The lock screen, for one, opens over it and reports errors of its own.
        D.Then([&](TForm& ekran) {
            D.Then([&](TForm& drugie) {
                EXPECT_EQ("Złe hasło", komunikat(drugie));
                D.Key(vkEscape);
            });
            Zglos("Złe hasło");
            ekran.SetModalResult(mrOk);
        });
        const auto ekran = New<TFmSLVDBDlgBase>(nullptr);
        ekran->SetClientSize(200, 100);
        ekran->ShowModal();
        D.Key(vkEscape);
    });
    Zglos("Nie zapisano dokumentu");
    EXPECT_EQ(0, Application.GetModalFormCount());
}

TEST_F(SzczegolyBledu, DlugiTekstCzytaSieWierszPoWierszu)
{
    AnsiString tekst;
    for (int i = 0; i < 30; i++)
        tekst += "Wiersz " + ToText(i) + "\r\n";
    D.Then([&](TForm& f) {
        const auto& okno = dynamic_cast<TFmSLVErrorDetails&>(f);
        D.Key(vkDown);
        D.Key(vkDown);
        EXPECT_EQ(okno.MemMessage, okno.GetActiveControl());
        EXPECT_EQ(20, okno.MemMessage->GetSelStart());
        D.Key(vkReturn);
    });
    Zglos(tekst);
}

TEST_F(SzczegolyBledu, IkonkaIDlugoscTekstow)
{
    for (const auto& [flagi, jest] : {std::pair(0, true), {0x11, true}, {0x100, false}}) {
        const auto okno = New<TFmSLVErrorDetails>(
            nullptr, [flagi](int&, AnsiString& tytul, AnsiString& komunikat, AnsiString& szczegoly, int& wynik) {
                tytul = komunikat = szczegoly = AnsiString::OfChar('x', 10000);
                wynik = flagi;
            });
        okno->WypelnijOkno();
        EXPECT_EQ(jest, okno->ImgIcon->GetVisible()) << flagi;
        EXPECT_EQ("256 1024 8192", ToText(okno->GetText().Length()) + " " +
                                       ToText(okno->MemMessage->GetText().Length()) + " " +
                                       ToText(okno->MemDetails->GetText().Length()));
    }
}

TEST_F(SzczegolyBledu, OknoKonczySieNaEkranie)
{
    const auto okno = New<TFmSLVErrorDetails>(nullptr, nullptr);
    okno->SetTop(1000);
    okno->WypelnijOkno();
    EXPECT_EQ(1080, okno->GetTop() + okno->GetHeight() + okno->GetFrameHeight());
}
