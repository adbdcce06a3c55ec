// What a person does with windows by hand, on a small one of our own.
#include <filesystem>

#include "FSlvDBPg.h"
#include "FSlvMBox.h"
#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "ui/okna.h"
#include "vcl/Buttons.h"
#include "vcl/Dialogs.h"
#include "vcl/Edits.h"
#include "vcl/Lists.h"

namespace {

struct TFmLogowanie : TFmSLVDBDlgBase {
    RTL_CLASS(TFmLogowanie, TFmSLVDBDlgBase)
    using TFmSLVDBDlgBase::TFmSLVDBDlgBase;

    TSLVComboBox* CbBaza = nullptr;
    TSLVEdit *EdHaslo = nullptr, *EdKatalog = nullptr;
    TSLVCheckBox* CbPamietaj = nullptr;
    TSLVRadioButton* RbJedyny = nullptr;
    AnsiString Baza, Haslo, Katalog, Polaczono;    // as the window took them
    int Proby = 0, Zapisy = 0;

    void Design() override
    {
        TFmSLVDBDlgBase::Design();
        OpiszOkno("", "Logowanie na próbę", 300, 160);
        DodajKontrolki({
            {"CbBaza", CbBaza, {8, 8, 200, 24}},
            {"EdHaslo", EdHaslo, {8, 40, 200, 24}},
            {"EdKatalog", EdKatalog, {8, 72, 200, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
            {"CbPamietaj", CbPamietaj, {8, 104, 280, 17}, "Pamiętaj"},
            {"RbJedyny", RbJedyny, {8, 126, 280, 17}, "Zawsze"},
        });
        CbBaza->GetItems().SetText("<brak>\r\nCentrala\r\nSklep\r\nSkład");
        CbBaza->SetItemIndex(0);
        EdHaslo->SetPassword(true);
        DodajReguly({
            {CbBaza, [this] { Baza = CbBaza->GetText(); Polaczono += Baza + "|"; }, nullptr},
            {EdHaslo, [this] { Haslo = EdHaslo->GetText(); }, nullptr},
            {EdKatalog, [this] { Katalog = Trim(EdKatalog->GetText()); }, [this] { EdKatalog->SetText(Katalog); }},
        });
        DodajPrzyciski({
            {"OK", "OK", vkF2, [this] { Zaloguj(); }},
            {"Zapisz", "Zapisz", vkF3, [this] { Zapisy++; }},
            {"Cofnij", "Cofnij", 'Z' | scCtrl, [this] { Zapisy += 100; }},
            {"Anuluj", "Anuluj", vkEscape, Zamknij(mrCancel)},
        });
    }
    void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl) override
    {
        if (kontrolka != EdHaslo)
            return TFmSLVDBDlgBase::EnterNaKontrolce(kontrolka, dalej, ctrl);
        dalej = false;
        Zaloguj();
    }
    void Zaloguj()
    {
        AkceptujWszystkieKontrolki();
        Proby++;
        if (Haslo == "dobre")
            SetModalResult(mrOk);
        else
            TxTools::MsgBox("Złe hasło", "Logowanie", MB_OKCANCEL);
    }
};

class OknaReczne : public Okna {
protected:
    int Pokaz() { return F->ShowModal(); }
    const std::unique_ptr<TFmLogowanie> F = New<TFmLogowanie>(nullptr);
};

TEST_F(OknaReczne, LogowanieSamaKlawiatura)
{
    D.Then([&](TForm&) {
        D.Type("s");    // the list is closed
        EXPECT_EQ("", F->Baza);
        D.Key(vkTab);
        EXPECT_EQ("Sklep", F->Baza);
        D.Type("złe");
        D.Hold(vkReturn, 30);
    });
    D.Then([&](TForm&) {
        EXPECT_EQ(1, F->Proby) << "a long press";
        D.Key(vkReturn);
    }, "TFmSLVMessageBox");
    D.Then([&](TForm&) {
        F->EdHaslo->SelectAll();
        D.Type("dobre");
        D.Key(vkReturn);
    }, "TFmLogowanie");
    EXPECT_EQ(mrOk, Pokaz());
    EXPECT_EQ(2, F->Proby);
}

TEST_F(OknaReczne, LogowanieSamaMysza)
{
    D.Then([&](TForm&) { F->CbBaza->SetDroppedDown(true); });
    D.Then([&](TForm&) {
        EXPECT_EQ(F->GetHandle(), Seams::ForegroundWindow()) << "its open list is no other window";
        D.Pick("Skład");
    });
    D.Then([&](TForm&) {
        EXPECT_EQ("Skład|", F->Polaczono) << "taken when the list closes";
        F->CbBaza->SetItemIndex(1);
        D.Click(*F->CbPamietaj);
        D.Turn(*F->CbBaza);
        EXPECT_EQ(1, F->CbBaza->GetItemIndex()) << "the wheel, turned while another control has the focus";
        EXPECT_TRUE(F->CbPamietaj->GetChecked());
        for (int i = 0; i < 2; i++)
            D.Click(*F->RbJedyny);
        EXPECT_TRUE(F->RbJedyny->GetChecked()) << "a click clears none";
        F->RbJedyny->SetChecked(false);
        EXPECT_FALSE(F->RbJedyny->GetChecked());

        F->EdHaslo->SetText("********");
        D.Click(*F->EdHaslo);
        D.Type("dobre");    // in place of the stars
        D.Click(F->StatBar->ButtonByName("OK"));
    });
    EXPECT_EQ(mrOk, Pokaz());
}

TEST_F(OknaReczne, JedynePoleTezJestPrzyjmowane)
{
    for (TWinControl* pole : std::initializer_list<TWinControl*>{F->EdHaslo, F->EdKatalog, F->CbPamietaj, F->RbJedyny})
        pole->SetEnabled(false);
    D.Then([&](TForm&) {
        D.Type("c");
        D.Key(vkTab);
        D.Key(vkEnd);
        D.Key(vkReturn);
        D.Key(vkHome);
        D.Key(vkDown);
        EXPECT_EQ("Centrala|Skład|<brak>|", F->Polaczono);
        D.Key(vkEscape);
    });
    Pokaz();
}

TEST_F(OknaReczne, PoleMaSwojeZnakiIKlawisze)
{
    D.Then([&](TForm&) {
        D.Hold(vkF3, 5);
        EXPECT_EQ(1, F->Zapisy);
        D.Hold(vkDown, 1);
        EXPECT_EQ(F->EdKatalog, F->GetActiveControl()) << "moving on repeats";
        D.Type("C:\\Moje pliki ");
        EXPECT_EQ("C:\\Moje pliki ", F->EdKatalog->GetText());
        EXPECT_EQ("C:\\Moje pliki", F->Katalog) << "at every keystroke";
        D.Key('Z' | scCtrl);
        EXPECT_EQ("", F->EdKatalog->GetText());
        EXPECT_EQ(1, F->Zapisy);
        D.Type("a ");
        D.Key(vkTab);
        EXPECT_EQ("a", F->EdKatalog->GetText());
        D.Key('Z' | scCtrl);
        EXPECT_EQ(101, F->Zapisy) << "nothing to undo here";
        D.Hold(' ', 2);
        EXPECT_TRUE(F->CbPamietaj->GetChecked()) << "changed once";
        D.Key(vkEscape);
    });
    Pokaz();
}

TEST_F(OknaReczne, OknoPlikowMaKlawiszeDlaSiebie)
{
    for (const char* plik : {"tapeta.bmp", "skan"})
        Ustawienia.Folder.Zapisz(plik, "");
    TOpenDialog pliki(nullptr);
    pliki.FileName = Ustawienia.Folder.Sciezka("x");
    pliki.DefaultExt = "bmp";
    bool wybrano = false;
    D.Then([&](TForm&) { wybrano = pliki.Execute(); });
    D.InDialog([&] {
        D.Key(vkF3);
        D.Key(vkF2);
        D.Key(vkDelete);
        D.Key(vkEscape);
    });
    D.Then([&](TForm&) {
        EXPECT_FALSE(wybrano);
        EXPECT_EQ(0, F->Proby + F->Zapisy);
        wybrano = pliki.Execute();
    });
    D.Choose(Ustawienia.Folder.Sciezka("tapeta"));
    D.Then([&](TForm&) {
        EXPECT_TRUE(wybrano);
        EXPECT_EQ(Ustawienia.Folder.Sciezka("tapeta.bmp"), pliki.FileName);
        pliki.Execute();
    });
    D.Choose(Ustawienia.Folder.Sciezka("skan"));
    D.Then([&](TForm&) {
        EXPECT_EQ(Ustawienia.Folder.Sciezka("skan"), pliki.FileName);
        D.Key(vkEscape);
    });
    Pokaz();
}

TEST_F(OknaReczne, DlugieTekstyMieszczaSie)
{
    const AnsiString slowo = AnsiString::OfChar('W', 400);
    D.Then([&](TForm& okno) {
        const auto& napis = Kontrolka<TLabel>(okno, "Lbl0");
        EXPECT_GT(napis.GetHeight(), 16);
        EXPECT_LE(napis.GetLeft() + napis.GetWidth(), okno.GetWidth());
        EXPECT_EQ(slowo, napis.GetText());
        D.Key(vkReturn);
    });
    TFmSLVMessageBox::Pokaz(slowo, "", MB_OK);

    D.Wait(5000);
    D.Then([&](TForm& okno) {
        const auto& napis = Kontrolka<TLabel>(okno, "Lbl2");
        EXPECT_LE(napis.GetTop() + napis.GetHeight(), Kontrolka<TMStatusButtonBar>(okno, "StatBar").GetTop());
        EXPECT_GT(napis.GetHeight(), 32);
    });
    const AnsiString tekst = "Baza danych sklepu jest doprowadzana do bieżącej wersji, a inne stanowisko używa jeszcze tabeli "
                             "z kartoteką towarów, więc trzeba poczekać, aż skończy.";
    TFmSLVDBProgress::Wykonaj([](TFmSLVDBProgress*) { Pause(6000); }, tekst, false);
}

TEST_F(OknaReczne, DuzeLiteryNaMalymEkranie)
{
    const TSubstitute ekran(Seams::ScreenSize, [](int& szerokosc, int& wysokosc) { szerokosc = 1366, wysokosc = 768; });
    Powieksz(20);
    struct TFmWysokie : TFmLogowanie {
        using TFmLogowanie::TFmLogowanie;
        void Design() override
        {
            TFmLogowanie::Design();
            SetClientSize(624, 539);
        }
    };
    const auto okno = New<TFmWysokie>(nullptr);
    EXPECT_LE(okno->GetHeight() + okno->GetFrameHeight(), 768);
    EXPECT_GT(okno->GetHeight(), 700);
    EXPECT_EQ(17, okno->GetFont().Height) << "whole pixels: texts keep to their places";
    EXPECT_GT(F->GetLeft(), 400) << "counts as standing in the middle until it is shown";
    F->SetTop(5);
    EXPECT_GT(F->GetLeft(), 400);
}

}    // namespace
