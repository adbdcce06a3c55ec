#include "FSlvErr.h"

#include "obrazki.h"
#include "rtl/Seams.h"

void TFmSLVErrorDetails::Pokaz(TMExceptionDialog* nadawca, int* x, int* y, const EMException*)
{
    const auto okno = New<TFmSLVErrorDetails>(nullptr, std::bind_front(&TMExceptionDialog::ShowSingleError, nadawca));
    OdczytajZRejestruPolozenieOkna(okno.get(), "Okna\\ErrDetails");
    okno->SetBounds(*x - okno->GetWidth() / 2, *y - okno->GetHeight() / 2, okno->GetWidth(), okno->GetHeight());
    okno->WypelnijOkno();
    const TSubstitute dolaczenie(nadawca->OnJoined, [&okno](TObject*) { okno->OdswiezKroki(); });
    okno->ShowModal();
    ZapiszDoRejestruPolozenieOkna(okno.get(), "Okna\\ErrDetails");
}

void TFmSLVErrorDetails::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvErr_001", "", 513, 234);
    IsMessage = true;
    DodajKontrolki({
        {"ImgIcon", ImgIcon, {8, 8, 64, 64}},
        {"MemMessage", MemMessage, {80, 8, 417, 64}},
        {"MemDetails", MemDetails, {80, 80, 417, 121}},
    });
    for (TSLVMemo* tekst : {MemMessage, MemDetails}) {
        tekst->SetReadOnly(true);
        tekst->OnKeyDown = std::bind_front(&TFmSLVErrorDetails::MemKeyDown, this);
    }
    DodajPrzyciski({
        {"OK", "&OK", 'O', Zamknij(mrCancel)},
        {"Details", "&Szczegóły", 'S', [this] { PrzelaczSzczegoly(); }},
        {"Previous", "&Poprzedni", 'P', [this] { PokazInny(true); }},
        {"Next", "&Następny", 'N', [this] { PokazInny(false); }},
        {"Anuluj", "Anuluj", vkEscape, Zamknij(mrCancel), false},
    });
    WczytajObrazki(FObrazkiPrzyciskow, "bledy", {"OK", "Details", "Previous", "Next"});
    StatBar->SetPictureList(&FObrazkiPrzyciskow);
}

// ---- The error

void TFmSLVErrorDetails::WypelnijOkno()
{
    AnsiString tytul, komunikat, szczegoly;
    int flagi = 0;
    if (!FSzczegoly)
        FNumerBledu = 0;
    if (FPobierzBlad)
        FPobierzBlad(FNumerBledu, tytul, komunikat, szczegoly, flagi);
    SetText(tytul.Substring(0, 256));
    MemMessage->SetText(komunikat.Substring(0, 1024));
    MemDetails->SetText(szczegoly.Substring(0, 8192));
    MemDetails->SetVisible(FSzczegoly);
    PokazIkonke(flagi);

    const int dol = MemMessage->GetTop() + MemMessage->GetHeight(), odstep = MemDetails->GetTop() - dol;
    SetHeight((FSzczegoly ? MemDetails->GetTop() + MemDetails->GetHeight() : dol) + odstep + StatBar->GetHeight());
    if (const int najnizej = Screen::GetHeight() - GetHeight() - GetFrameHeight(); GetTop() > najnizej)
        SetTop(najnizej);

    UstawKroki(flagi);
    DostosujWszystkieKontrolki();
    if (GetActiveControl() != MemMessage && GetActiveControl() != MemDetails)
        PokazKontrolke(MemMessage);
}

void TFmSLVErrorDetails::UstawKroki(int flagi)
{
    FJestPoprzedni = FSzczegoly && flagi & TMExceptionDialog::HasEarlier;
    FJestNastepny = FSzczegoly && flagi & TMExceptionDialog::HasLater;
}

// The texts stay: somebody may be reading or copying them.
void TFmSLVErrorDetails::OdswiezKroki()
{
    AnsiString tytul, komunikat, szczegoly;
    int flagi = 0;
    FPobierzBlad(FNumerBledu, tytul, komunikat, szczegoly, flagi);
    UstawKroki(flagi);
    OdswiezPrzyciski();
}

void TFmSLVErrorDetails::PokazIkonke(int flagi)
{
    static constexpr struct {
        int flagi;
        const char* nazwa;
    } ikonki[] = {{0, "STOP"}, {1, "EXCLAMATION"}, {0x10, "QUESTION"}, {0x11, "INFO"}};
    ImgIcon->SetVisible(false);
    for (const auto& ikonka : ikonki)
        if (ikonka.flagi == (flagi & 0x1111)) {
            ImgIcon->SetPicture(Obrazek("komunikaty", ikonka.nazwa));
            ImgIcon->SetVisible(true);
        }
}

void TFmSLVErrorDetails::PrzelaczSzczegoly()
{
    FSzczegoly = !FSzczegoly;
    WypelnijOkno();
}

bool TFmSLVErrorDetails::PokazInny(bool wczesniejszy)
{
    if (!(wczesniejszy ? FJestPoprzedni : FJestNastepny))
        return false;
    FNumerBledu += wczesniejszy ? 1 : -1;
    WypelnijOkno();
    return true;
}

// ---- Buttons and keys

void TFmSLVErrorDetails::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    pasek->ButtonByName("Details").SetText(FSzczegoly ? Tekst("TFmSLVErModyfikuBText", "Bez &szczegółów")
                                                      : Tekst("TFmSLVErModyfikuBText_00001", "&Szczegóły"));
    for (const auto& [nazwa, jest] : {std::pair("Previous", FJestPoprzedni), {"Next", FJestNastepny}}) {
        pasek->ButtonByName(nazwa).SetVisible(FJestPoprzedni || FJestNastepny);
        pasek->ButtonByName(nazwa).SetEnabled(jest);
    }
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

void TFmSLVErrorDetails::EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl)
{
    if (ctrl)
        return TFmSLVDBDlgBase::EnterNaKontrolce(kontrolka, dalej, ctrl);
    dalej = false;
    StatBar->ButtonByName("OK").DoClick();
}

// Left at the beginning of a text and Right at its end lead to the neighbouring error.
void TFmSLVErrorDetails::MemKeyDown(TObject*, TShortCut& klawisz)
{
    const TSLVMemo& tekst = MemDetails == GetActiveControl() ? *MemDetails : *MemMessage;
    const int kursor = tekst.GetSelLength() > 0 ? -1 : tekst.GetSelStart();
    bool obsluzony = false;
    if (klawisz == vkLeft)
        obsluzony = kursor == 0 && PokazInny(true);
    else if (klawisz == vkRight)
        obsluzony = kursor >= tekst.GetText().Length() - 1 && kursor >= 0 && PokazInny(false);
    else if (klawisz == (vkSlash | scShift)) {
        PrzelaczSzczegoly();
        obsluzony = true;
    }
    if (obsluzony)
        klawisz = 0;
}
