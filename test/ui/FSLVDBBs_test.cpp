#include "FSLVDBDg.h"
#include "ui/okna.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"
#include "vcl/Panels.h"

namespace {

// A price, for any window that has room for it.
class TFmCena : public TFmSLVDBBase {
    RTL_CLASS(TFmCena, TFmSLVDBBase)
    TFmCena() : TFmSLVDBBase(nullptr) {}
    TSLVEdit* EdCena = nullptr;
    int Cena = 5;

protected:
    void Design() override
    {
        OpiszOkno("", "", 200, 30);
        DodajKontrolki({{"EdCena", EdCena, {0, 0, 100, 23}}});
        DodajReguly({{EdCena,
                      [this] {
                          const int cena = ToInt(EdCena->GetText(), -1);
                          if (cena < 0)
                              throw Exception("Cena musi być liczbą");
                          Cena = cena;
                      },
                      [this] { EdCena->SetText(ToText(Cena)); }}});
    }
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override { pasek->ButtonByName("Gratis").SetEnabled(Cena > 0); }
    bool ObsluzPrzycisk(TMStatusButton* przycisk, bool, bool wykonaj) override
    {
        if (!przycisk->HasName("Gratis") || !wykonaj)
            return false;
        Cena = 0;
        DostosujWszystkieKontrolki();
        return true;
    }
};

class TFmTowar : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmTowar, TFmSLVDBDlgBase)
    TFmTowar() : TFmSLVDBDlgBase(nullptr) {}
    TSLVEdit* EdNazwa = nullptr;
    TSLVComboBox* CbRodzaj = nullptr;
    TLabel* LblStan = nullptr;
    TPageControl* Zakladki = nullptr;
    TTabSheet *Ogolne = nullptr, *Kody = nullptr;
    std::unique_ptr<TFmCena> Cena;
    TMEditor* MEdStan = nullptr;
    TMTextGrid* GrKody = nullptr;
    TSLVCheckBox* CbWagowy = nullptr;
    AnsiString Nazwa = "Ser", Stan = "7";
    int F5 = 0, ZmianyWagowego = 0;

    AnsiString Aktywna() const { return GetActiveControl() ? GetActiveControl()->GetName() : AnsiString("-"); }

protected:
    void Design() override
    {
        TFmSLVDBDlgBase::Design();
        OpiszOkno("", "Towar", 400, 300);
        DodajKontrolki({
            {"LblNazwa", NowaKontrolka<TLabel>(), {220, 14, 80, 16}, "&Nazwa:"},
            {"EdNazwa", EdNazwa, {10, 10, 200, 23}},
            {"CbRodzaj", CbRodzaj, {10, 40, 200, 23}},
            {"Zakladki", Zakladki, {10, 70, 380, 180}},
        });
        for (const char* rodzaj : {"spożywczy", "przemysłowy"})
            CbRodzaj->GetItems().Add(rodzaj);
        Ogolne = new TTabSheet(this, Zakladki);
        Kody = new TTabSheet(this, Zakladki);
        DodajKontrolki({{"LblStan", LblStan, {120, 54, 80, 16}, "Stan:"}, {"MEdStan", MEdStan, {10, 50, 100, 23}}},
                       Ogolne);
        DodajKontrolki({{"CbWagowy", CbWagowy, {10, 100, 100, 17}, "Wagowy"}}, Kody);
        DodajKontrolki({{"GrKody", GrKody, {10, 10, 300, 80}}}, Kody);
        GrKody->SetRowCount(3);
        CbWagowy->SetChecked(true);
        DodajReguly({
            {EdNazwa, [this] { Nazwa = EdNazwa->GetText(); }, [this] { EdNazwa->SetText(Nazwa); }},
            {CbWagowy, [this] { ZmianyWagowego++; }, nullptr},
            {MEdStan, [this] { Stan = MEdStan->GetText(); }, [this] { MEdStan->SetText(Stan); }},
        });
        DodajPrzyciski({
            {"OK", "Zapisz", vkF2, Zamknij(mrOk)},
            {"Anuluj", "Wyjście", vkEscape, Zamknij(mrCancel)},
            {"Licz", "", vkF5, [this] { F5++; }, false},
            {"Gratis", "Gratis", 'G' | scCtrl},
        });
    }
    void Construct() override
    {
        Cena = New<TFmCena>();
        Cena->SetParent(Ogolne);
    }
};

class TFmTermin : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmTermin, TFmSLVDBDlgBase)
    TFmTermin() : TFmSLVDBDlgBase(nullptr) {}
    TSLVDateTimePicker* Data = nullptr;
    TSLVEdit* Nazwa = nullptr;
    TSLVComboBox* Port = nullptr;
    TSLVMemo* Uwagi = nullptr;
    TDateTime Termin = FromParts({2026, 12, 23});
    AnsiString Zapisane;
    std::function<void()> PoDacie = [] {}, PoNazwie = [] {}, NaEnter = [] {};
    int Zatrzymania = 0;

protected:
    void EnterNaKontrolce(TWinControl*, bool&, bool) override
    {
        const auto zrob = NaEnter;    // a copy: it may destroy the window
        zrob();
    }
    void Design() override
    {
        TFmSLVDBDlgBase::Design();
        OpiszOkno("", "Termin", 300, 100);
        DodajKontrolki({
            {"Data", Data, {10, 10, 120, 23}},
            {"Nazwa", Nazwa, {10, 40, 120, 23}},
            {"Port", Port, {140, 10, 120, 23}},
            {"Uwagi", Uwagi, {140, 40, 120, 23}},
        });
        Port->SetStyle(csDropDown);
        Data->OnChange = [this](TObject*) { PoDacie(); };
        DodajReguly({
            {Data, [this] { Termin = Data->GetDate(); }, nullptr},
            {Nazwa, [this] { PoNazwie(); }, nullptr},
            {Uwagi,
             [this] {
                 if (Uwagi->GetText().Length() > 12)
                     throw Exception("Za długie uwagi");
                 Zapisane = Uwagi->GetText();
             },
             [this] { Uwagi->SetText(Zapisane); }},
        });
        DodajPrzyciski({
            {"OK", "Zapis i wyjście", vkF2, Zamknij(mrOk)},
            {"Zatrzymaj", "Zatrzymaj", 'Z' | scCtrl, [this] { Zatrzymania++; }},
        });
    }
};

// A window whose author may have forgotten something.
class TFmNiepelne : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmNiepelne, TFmSLVDBDlgBase)
    TFmNiepelne(bool podstawa, bool opis) : TFmSLVDBDlgBase(nullptr), FPodstawa(podstawa), FOpis(opis) {}

protected:
    void Design() override
    {
        if (FPodstawa)
            TFmSLVDBDlgBase::Design();
        if (FOpis)
            OpiszOkno("", "", 200, 100);
        DodajKontrolki({{"Pole", FPole, {0, 0, 100, 23}}});
    }

private:
    const bool FPodstawa, FOpis;
    TSLVEdit* FPole = nullptr;
};

}    // namespace

using KontrolkiOkna = Okna;

TEST_F(KontrolkiOkna, OknoMowiCzegoMuBrakuje)
{
    const auto zapamietane = [](TFmSLVDBDlgBase& okno) { okno.PokazWZapamietanymMiejscu("Okna\\Niepelne"); };
    const auto wprost = [](TFmSLVDBDlgBase& okno) { okno.ShowModal(); };
    const struct {
        std::unique_ptr<TFmSLVDBDlgBase> okno;
        const char* brak;
    } okna[] = {
        {std::make_unique<TFmNiepelne>(true, true), "New<TFmNiepelne>"},
        {New<TFmNiepelne>(false, true), "Design klasy bazowej"},
        {New<TFmNiepelne>(true, false), "OpiszOkno"},
        {New<TFmSLVDBDlgBase>(nullptr), "OpiszOkno"},
    };
    for (const auto& [okno, brak] : okna)
        for (const auto& pokaz : {+zapamietane, +wprost})
            try {
                pokaz(*okno);
                ADD_FAILURE() << brak;
            } catch (const Exception& blad) {
                EXPECT_GT(blad.GetMessage().Find(brak), 0) << blad.what();
            }
}

TEST_F(KontrolkiOkna, SaPrzyjmowaneGdyUzytkownikJeOpuszcza)
{
    const auto okno = New<TFmTowar>();
    auto& o = *okno;
    D.Then([&](TForm&) {
         D.Type("Masło");
         D.Key(vkDown);
         EXPECT_EQ("Masło", o.Nazwa);
         EXPECT_EQ("CbRodzaj", o.Aktywna());
         o.CbRodzaj->SetDroppedDown(true);
     }).Then([&](TForm&) {
        D.Key(vkDown);    // the list's own keys
        D.Key(vkReturn);
        EXPECT_EQ("CbRodzaj", o.Aktywna());
        D.Key(vkReturn);
        EXPECT_EQ("Zakladki", o.Aktywna());
        D.Key(vkReturn);
        D.Type("12");
        D.Key(vkDown);
        EXPECT_EQ("12", o.Stan);
        EXPECT_EQ("EdCena", o.Aktywna());    // in the embedded window
        D.Type("drogo");
        D.Key(vkDown);    // refused: the old price is back, and so is the focus
        EXPECT_EQ("EdCena 5", o.Aktywna() + " " + o.Cena->EdCena->GetText());
        D.Key(vkReturn | scCtrl);
        EXPECT_EQ("EdCena", o.Aktywna());
        D.Key('G' | scCtrl);
        EXPECT_EQ(0, o.Cena->Cena);
        EXPECT_FALSE(o.StatBar->ButtonByName("Gratis").GetEnabled());
        D.Key(vkF5);
        D.Key(vkF6);    // nobody's, but no control gets it either
        D.Key(vkTab | scCtrl);
        EXPECT_EQ(1, o.F5);
        D.Key(vkUp);
        EXPECT_EQ("MEdStan", o.Aktywna());
        D.Key(vkF2);
    });
    EXPECT_EQ(mrOk, o.PokazWZapamietanymMiejscu("Okna\\Towar"));
    EXPECT_EQ("12", o.Stan);
    Oczekiwane = {"Cena musi być liczbą"};
}

TEST_F(KontrolkiOkna, OdrzuconaPrzyZapisieWracaNaWierzch)
{
    const auto okno = New<TFmTowar>();
    auto& o = *okno;
    D.Then([&](TForm&) {
        o.MEdStan->SetText("3");    // nobody gives it another text, so it keeps its own
        o.Cena->EdCena->SetText("?");
        o.Zakladki->SetActivePage(o.Kody);
        D.Key(vkF2);
        EXPECT_EQ(mrNone, o.GetModalResult());
        EXPECT_EQ(o.Ogolne, o.Zakladki->GetActivePage());
        EXPECT_EQ("EdCena", o.Aktywna());
        EXPECT_EQ("3", o.Stan);
        D.Type("x");
        D.Key(vkF2);    // refused where the focus was already
        D.Type("4");
        o.PokazKontrolke(o.Cena->EdCena);    // as on a timer, for scanned codes: typing goes on
        D.Type("2");
        EXPECT_EQ("42", o.Cena->EdCena->GetText());
        o.Ogolne->SetTabVisible(false);
        o.Zakladki->SetActivePage(o.Kody);
        o.PokazKontrolke(o.Cena->EdCena);
        EXPECT_EQ(o.Kody, o.Zakladki->GetActivePage());
        D.Key(vkEscape);
    });
    EXPECT_EQ(mrCancel, o.PokazWZapamietanymMiejscu("Okna\\Towar"));
    Oczekiwane = {"Cena musi być liczbą", "Cena musi być liczbą"};
}

TEST_F(KontrolkiOkna, DataZapisujeSieTylkoTakaJakaWpisano)
{
    const auto okno = New<TFmTermin>();
    D.Then([&](TForm&) {
        D.Type("2027-02-31");
        D.Key(vkF2);
        EXPECT_EQ(mrNone, okno->GetModalResult());
        D.Type("15.02.27");    // in place of the refused one
        D.Key(vkF2);
    });
    EXPECT_EQ(mrOk, okno->PokazWZapamietanymMiejscu("Okna\\Termin"));
    EXPECT_EQ(FromParts({2027, 2, 15}), okno->Termin);
    Oczekiwane = {"\"2027-02-31\" nie jest datą"};
}

TEST_F(KontrolkiOkna, PoZapisieNieMoznaCofnacTegoCoWpisano)
{
    const auto okno = New<TFmTermin>();
    const std::vector<TWinControl*> pola = {okno->Data, okno->Nazwa, okno->Port, okno->Uwagi};
    D.Then([&](TForm&) {
        for (TWinControl* pole : pola) {
            pole->SetFocus();
            D.Type("15.02.27");
        }
        okno->AkceptujWszystkieKontrolki();
        for (TWinControl* pole : pola) {
            pole->SetFocus();
            D.Key('Z' | scCtrl);
        }
        okno->SetModalResult(mrOk);
    });
    okno->ShowModal();
    EXPECT_EQ(FromParts({2027, 2, 15}), okno->Data->GetDate());
    for (size_t i = 1; i < pola.size(); i++)
        EXPECT_EQ("15.02.27", pola[i]->GetText()) << i;
    EXPECT_EQ(0, okno->Zatrzymania);
}

TEST_F(KontrolkiOkna, UwagiSaPrzyjmowanePoWyjsciu)
{
    const auto okno = New<TFmTermin>();
    D.Then([&](TForm&) {
        okno->Port->SetFocus();
        D.Hold(vkReturn, 3);    // breaks no lines in the next field
        EXPECT_TRUE(okno->Uwagi->GetFocused());
        D.Type("pilne");
        D.Key(vkReturn);
        D.Type("dziś!!");
        D.Key(vkReturn | scCtrl);    // refused, but not lost
        D.Key(vkBack);
        D.Key(vkBack);
        D.Key(vkReturn | scCtrl);
        EXPECT_TRUE(okno->Data->GetFocused());
        okno->DostosujWszystkieKontrolki();
        EXPECT_EQ("pilne\r\ndziś", okno->Uwagi->GetText());
        okno->SetModalResult(mrOk);
    });
    okno->ShowModal();
    Oczekiwane = {"Za długie uwagi"};
}

TEST_F(KontrolkiOkna, RegulaMozeUsunacSwojaKontrolkeIInne)
{
    for (const TShortCut klawisz : {vkTab, vkF2}) {
        const auto okno = New<TFmTermin>();
        okno->PoNazwie = [&] {
            for (TWinControl* pole : std::initializer_list<TWinControl*>{okno->Nazwa, okno->Port, okno->Uwagi})
                delete pole;
        };
        D.Then([&](TForm&) {
            okno->Nazwa->SetFocus();
            D.Key(klawisz);
            okno->SetModalResult(mrOk);
        });
        EXPECT_EQ(mrOk, okno->ShowModal());
    }
}

TEST_F(KontrolkiOkna, RegulaMozeZniszczycOkno)
{
    const struct {
        std::function<void()> TFmTermin::*kiedy;
        std::vector<TShortCut> klawisze;
    } przypadki[] = {
        {&TFmTermin::PoDacie, {vkF2}},
        {&TFmTermin::PoNazwie, {vkTab, vkTab}},
        {&TFmTermin::PoNazwie, {vkTab, vkReturn}},
        {&TFmTermin::PoNazwie, {vkTab, vkF2}},
        {&TFmTermin::NaEnter, {vkReturn}},
    };
    for (const auto& [kiedy, klawisze] : przypadki) {
        auto okno = New<TFmTermin>();
        (*okno).*kiedy = [&] { okno.reset(); };
        D.Then([&, klawisze = klawisze](TForm&) {
            D.Type("15.02.27");
            D.Keys(klawisze);
        });
        EXPECT_EQ(mrCancel, okno->ShowModal());
        EXPECT_EQ(nullptr, okno);
    }
}

TEST_F(KontrolkiOkna, SiatkaOddajeStrzalkiNaSwoichKoncach)
{
    const auto okno = New<TFmTowar>();
    auto& o = *okno;
    D.Then([&](TForm&) {
        o.Zakladki->SetActivePage(o.Kody);
        o.GrKody->SetFocus();
        AnsiString droga;
        for (const TShortCut klawisz : {vkDown, vkDown, vkDown, vkUp, vkUp, vkUp, vkUp}) {
            D.Key(klawisz);
            droga += o.Aktywna() + ToText(o.GrKody->GetRow()) + " ";
        }
        EXPECT_EQ("GrKody1 GrKody2 EdNazwa2 GrKody2 GrKody1 GrKody0 CbWagowy0 ", droga);
        D.Close();
    });
    EXPECT_EQ(mrCancel, o.PokazWZapamietanymMiejscu("Okna\\Towar"));
}

TEST_F(KontrolkiOkna, ListaMiesciSwojePozycje)
{
    const auto okno = New<TFmTowar>();
    TSLVComboBox& lista = *okno->CbRodzaj;
    const auto szerokosc = [&] {
        TFmSLVDBBase::UstawSzerokoscListy(&lista);
        return lista.GetDroppedWidth();
    };
    EXPECT_EQ(200, szerokosc());
    lista.SetDropDownCount(1);
    EXPECT_EQ(200 + TCustomComboBox::GetScrollBarWidth(), szerokosc());
    const AnsiString dluga = "wyroby cukiernicze trwałe i nietrwałe, na wagę";
    lista.GetItems().Add(dluga);
    EXPECT_EQ(TextWidth(lista.GetFont(), dluga) + 8, szerokosc());
}

TEST_F(KontrolkiOkna, PrzyciskWcisnietyKlawiszemToPokazuje)
{
    const auto okno = New<TFmTowar>();
    TSLVSpeedButton przycisk(nullptr, okno.get());
    int uruchomiony = 0;
    const auto kliknij = [&] {
        const uint32_t przed = Ticks();
        TFmSLVDBBase::KliknijPrzyciskAnimowany(&przycisk);
        return ToText(uruchomiony) + " po " + ToText(Ticks() - przed);
    };
    EXPECT_EQ("0 po 0", kliknij());    // it has nothing to do yet
    przycisk.OnClick = [&](TObject*) { uruchomiony += przycisk.GetDown() ? 100 : 1; };
    EXPECT_EQ("1 po 100", kliknij());
    przycisk.SetEnabled(false);
    EXPECT_EQ("1 po 0", kliknij());
}

TEST_F(KontrolkiOkna, MajaDlaCzytnikaEkranuNazweZNapisuPrzedSoba)
{
    const auto okno = New<TFmTowar>();
    EXPECT_EQ("Nazwa", D.Heard(*okno->EdNazwa));
    EXPECT_EQ("", D.Heard(*okno->CbRodzaj));
    EXPECT_EQ("Stan", D.Heard(*okno->MEdStan));
    okno->LblStan->SetText("Stan w sklepie:");
    EXPECT_EQ("Stan w sklepie", D.Heard(*okno->MEdStan));
}

TEST_F(KontrolkiOkna, ZmieniaJeTakzeProgram)
{
    const auto okno = New<TFmTowar>();
    EXPECT_EQ(0, okno->ZmianyWagowego);    // as it was designed
    okno->CbWagowy->SetChecked(false);
    EXPECT_EQ(1, okno->ZmianyWagowego);
}

// What the user's font size does to a window, and what must not move.
TEST_F(KontrolkiOkna, RosnaZCzcionkaUzytkownika)
{
    Powieksz(16);
    const auto okno = New<TFmTowar>();
    EXPECT_EQ(246, okno->EdNazwa->GetWidth());
    EXPECT_EQ(16, okno->GetFont().Height);
    EXPECT_EQ(136, TSLVBazaDanych::SkalujOdleglosc(111));
    EXPECT_EQ(-12, TSLVBazaDanych::SkalujOdleglosc(-10));
}
