#include "FSlvPrPv.h"

#include "obrazki.h"
#include "tollib/TxTools.h"
#include "vcl/Buttons.h"

bool TFmSLVPrintPreview::Execute(TMPrinter* drukarka)
{
    const auto okno = New<TFmSLVPrintPreview>(nullptr, drukarka);
    OdczytajZRejestruPolozenieOkna(okno.get(), "Okna\\PodgladWydruku");
    okno->Rebuild(false);
    okno->DostosujWszystkieKontrolki();
    const int wynik = okno->ShowModal();
    ZapiszDoRejestruPolozenieOkna(okno.get(), "Okna\\PodgladWydruku");
    return wynik == mrOk;
}

// ---- Design

void TFmSLVPrintPreview::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvPrPv_001", "Podgląd wydruku", 806, 633);
    if (!FDrukarka->Title.IsEmpty())
        SetText(FDrukarka->Title);
    SetBorderStyle(bsSizeable);
    SetConstraints(640, 200, 0, 0);
    DodajKontrolki({{"PanTools", PanTools, {0, 0, 806, 30}}});
    PanTools->SetAlign(alTop);
    TFont czcionka;
    czcionka.Height = 12;
    PanTools->SetFont(czcionka);
    DodajNarzedzia();
    DodajPowiekszenie();
    DodajPodglad();

    StatBar->ClearButtons();    // Up, Down and Enter are the preview's
    const auto kliknij = [](TSLVSpeedButton*& przycisk) { return [&przycisk] { KliknijPrzyciskAnimowany(przycisk); }; };
    DodajPrzyciski({
        {"Ok", "Ok", vkF2, Zamknij(mrOk)},
        {"Eksport", "Eksport", vkF3, kliknij(SbExport)},
        {"Wydruk", "Wydruk", vkF4, kliknij(SbPrint)},
        {"Ustawienia", "Ustawienia", vkF5, kliknij(SbConfig)},
        {"Wyjscie", "Wyjście", vkEscape, kliknij(SbExit)},
    });
}

void TFmSLVPrintPreview::DodajNarzedzia()
{
    const auto strony = [this](int ile) { return [this, ile] { FPodglad->MovePages(ile); }; };
    TSLVSpeedButton* bezPola;
    const struct {
        const char* nazwa;
        TSLVSpeedButton*& pole;
        int lewo;
        const char *obrazek, *podpowiedz;
        std::function<void()> klik;
    } narzedzia[] = {
        // clang-format off
        {"SbFirstPage",    bezPola,   40, "FirstPage",    "Pierwsza strona - Ctrl + PgUp", [this] { FPodglad->GoToPage(0); }},
        {"SbPreviousPage", bezPola,   73, "PreviousPage", "Poprzednia strona - PgUp",      strony(-1)},
        {"SbNextPage",     bezPola,  185, "NextPage",     "Następna strona - PgDn",        strony(1)},
        {"SbLastPage",     bezPola,  218, "LastPage",     "Ostatnia strona - Ctrl + PgDn", [this] { FPodglad->GoToPage(FDrukarka->GetDocument().GetPageCount() - 1); }},
        {"SbPageSize",     bezPola,  258, "FullPage",     "Cała strona - prawy /",         [this] { FPodglad->ShowWholePage(); }},
        {"SbPageWidth",    bezPola,  291, "PageWidth",    "Szerokość strony - prawa *",    [this] { UstawSzerokoscStrony(); }},
        {"SbExport",       SbExport, 483, "ExportToFile", "Eksport do pliku - F3",         [this] { FDrukarka->Export(); }},
        {"SbPrint",        SbPrint,  516, "Print",        "Wydruk - F4",                   [this] { FDrukarka->Print(); }},
        {"SbConfig",       SbConfig, 556, "Config",       "Konfiguracja - F5",             [this] { if (FDrukarka->Configure()) Rebuild(true); }},
        {"SbExit",         SbExit,   589, "Exit",         "Wyjście - Esc",                 Zamknij(mrCancel)},
        // clang-format on
    };
    for (const auto& narzedzie : narzedzia) {
        DodajKontrolki({{narzedzie.nazwa, narzedzie.pole, {narzedzie.lewo, 0, 32, 29}}}, PanTools);
        FObrazki.Add(narzedzie.obrazek, Obrazek("wydruk", narzedzie.obrazek));
        narzedzie.pole->SetPictureList(&FObrazki);
        narzedzie.pole->SetPictureName(narzedzie.obrazek);
        narzedzie.pole->SetHint(Tekst(KluczTekstu(narzedzie.nazwa, "Hint"), narzedzie.podpowiedz));
        narzedzie.pole->OnClick = [klik = narzedzie.klik](TObject*) { klik(); };
    }
}

void TFmSLVPrintPreview::DodajPowiekszenie()
{
    DodajKontrolki({{"PanPage", PanPage, {105, 0, 80, 29}}, {"PanZoom", PanZoom, {323, 0, 160, 29}}}, PanTools);
    DodajKontrolki({{"LblZoom", LblZoom, {6, 7, 95, 16}, "&Powiększenie %:"}, {"CbZoom", CbZoom, {103, 3, 53, 23}}},
                   PanZoom);
    TFont czcionka = PanTools->GetFont();
    czcionka.Bold = true;
    PanPage->SetFont(czcionka);
    PanPage->SetHint(Tekst("PanPageHint", "Nr strony"));
    LblZoom->SetFocusControl(CbZoom);
    LblZoom->SetHint(Tekst("LblZoomHint", "zmiana powiększenia: prawy + / -"));
    CbZoom->SetHint(Tekst("CbZoomHint", "dowolne powiększenie od 10 do 1000%"));
    CbZoom->SetStyle(csDropDown);
    CbZoom->SetMaxLength(4);
    CbZoom->TabStop = false;
    for (const char* procent : {"500", "400", "250", "200", "125", "100", "64", "50", "32", "25", "16", "10"})
        CbZoom->GetItems().Add(procent);
    CbZoom->OnChange = CbZoom->OnCloseUp = [this](TObject*) { CbZoomChange(); };
    CbZoom->OnExit = [this](TObject*) { CbZoomExit(); };
    CbZoom->OnKeyDown = [this](TObject*, TShortCut& klawisz) { CbZoomKeyDown(klawisz); };
}

void TFmSLVPrintPreview::DodajPodglad()
{
    DodajKontrolki({{"Podglad", FPodglad, {0, 30, 806, 582}}});
    FPodglad->SetAlign(alClient);
    FPodglad->OnTrackPosition = [this](TObject*, int, int y) { PokazStrony(y); };
    FPodglad->OnUpdatePosition = [this](TObject*, int, int y) {
        PokazStrony(y);
        if (GetActiveControl() != CbZoom)    // where something may have been typed
            PokazPowiekszenie();
    };
    FPodglad->OnZoomChange = [this](TObject*) { PokazPowiekszenie(); };
    FPodglad->OnSetNextZoom = [this](TObject*, bool wieksze) { NastepnePowiekszenie(wieksze); };
    OnMouseWheel = [this](TObject*, int delta, bool& obsluzone) {
        obsluzone = FPodglad->GetScrollBarVisible() && GetActiveControl() == FPodglad;
        if (obsluzone)
            FPodglad->SetPosition(FPodglad->GetPosition() - delta);
    };
}

// ---- The document

void TFmSLVPrintPreview::Rebuild(bool keep)
{
    FPodglad->SetDocument(nullptr);
    if (!keep) {
        FDrukarka->ReadConfig();
        FDrukarka->Graphic.NeedsRebuilding = FDrukarka->Text.NeedsRebuilding = true;
    }
    FPodglad->SetDocument(&FDrukarka->GetBuiltDocument());
    FPodglad->GoToPage(0);
    FPodglad->SetLineStep(FDrukarka->LineStep);
    UstawSzerokoscStrony();
}

void TFmSLVPrintPreview::PokazStrony(int polozenie)
{
    int pierwsza, ostatnia;
    FPodglad->GetPagesInView(polozenie, pierwsza, ostatnia);
    AnsiString tekst = ToText(pierwsza + 1);
    if (ostatnia > pierwsza)
        tekst += AnsiString("..") + ToText(ostatnia + 1);
    if (const TMPrintDocument* dokument = FPodglad->GetDocument(); dokument && dokument->GetPageCount() > 0)
        tekst += AnsiString(" / ") + ToText(dokument->GetPageCount());
    PanPage->SetText(tekst);
}

// ---- Zoom

void TFmSLVPrintPreview::PokazPowiekszenie()
{
    const AnsiString procent = ToText(FPodglad->GetZoom());
    if (CbZoom->GetText() != procent)
        CbZoom->SetText(procent);
}

// Before the window is shown it doesn't have the width yet that it will have when it is maximised.
void TFmSLVPrintPreview::UstawSzerokoscStrony()
{
    const int brakuje = GetWindowState() == wsMaximized ? Screen::GetWidth() - GetWidth() - GetFrameWidth() : 0;
    FPodglad->SetZoom(FPodglad->GetZoomForWidth(FPodglad->GetWidth() + brakuje));
}

// The nearest one of the list, which is in descending order.
void TFmSLVPrintPreview::NastepnePowiekszenie(bool wieksze)
{
    int nastepne = -1;
    for (const AnsiString& pozycja : CbZoom->GetItems()) {
        const int procent = ToInt(pozycja);
        if (wieksze ? procent > FPodglad->GetZoom() : procent < FPodglad->GetZoom() && nastepne < 0)
            nastepne = procent;
    }
    if (nastepne > 0)
        FPodglad->SetZoom(nastepne);
}

int TFmSLVPrintPreview::WpisanePowiekszenie() const
{
    TxTools cyfry(CbZoom->GetText());
    cyfry.DelAnyOtherChar("0123456789");
    return ToInt(cyfry.GetText(), -1);
}

void TFmSLVPrintPreview::CbZoomChange()
{
    const int procent = WpisanePowiekszenie();
    if (CbZoom->GetDroppedDown())
        return;
    if (procent > 1000)
        Application.Beep();
    else if (procent >= 10)
        FPodglad->SetZoom(procent);
}

void TFmSLVPrintPreview::CbZoomExit()
{
    if (const int procent = WpisanePowiekszenie(); procent >= 0)
        FPodglad->SetZoom(procent);
    PokazPowiekszenie();
}

void TFmSLVPrintPreview::CbZoomKeyDown(TShortCut& klawisz)
{
    if (CbZoom->GetDroppedDown() || (klawisz != vkReturn && klawisz != vkEscape))
        return;
    if (klawisz == vkEscape)
        CbZoom->SetText(ToText(FPodglad->GetZoom()));
    FPodglad->SetFocus();
    klawisz = 0;
}

// ---- Buttons and keys

// Enter and Esc in the zoom box end the typing, not the preview.
void TFmSLVPrintPreview::Dispatch(TMessage& komunikat)
{
    const bool konczyWpis = komunikat.Key == vkReturn || komunikat.Key == vkEscape;
    if (!konczyWpis || GetActiveControl() != CbZoom)
        TFmSLVDBDlgBase::Dispatch(komunikat);
}

bool TFmSLVPrintPreview::CzyEksportDoPlikuDostepny() const
{
    if (!FDrukarka->OnExportAvailable)
        return true;
    bool pierwszy = false, drugi = false, trzeci = false, czwarty = false;
    FDrukarka->OnExportAvailable(FDrukarka, pierwszy, drugi, trzeci, czwarty);
    return pierwszy || drugi || trzeci || czwarty;
}

void TFmSLVPrintPreview::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    const bool eksport = CzyEksportDoPlikuDostepny(), zobowiazania = FDrukarka->ExportOfLiabilities;
    pasek->ButtonByName("Eksport").SetEnabled(eksport);
    SbExport->SetEnabled(eksport);
    pasek->ButtonByName("Ustawienia").SetEnabled(FDrukarka->MayConfigure);
    SbConfig->SetEnabled(FDrukarka->MayConfigure);
    pasek->ButtonByName("Ok").SetEnabled(zobowiazania);
    pasek->ButtonByName("Ok").SetVisible(zobowiazania);
    if (zobowiazania) {
        pasek->ButtonByName("Wyjscie").SetText(Tekst("TFmSLVPrModyfikuBText", "Powrót do edycji kwot zobowiązań"));
        pasek->ButtonByName("Eksport").SetText(Tekst("TFmSLVPrModyfikuBText_00001", "Eksportuj wydruk"));
        pasek->ButtonByName("Ok").SetText(Tekst("TFmSLVPrModyfikuBText_00002", "Eksportuj zobowiązania"));
    }
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}
