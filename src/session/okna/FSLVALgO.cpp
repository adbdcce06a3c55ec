#include "FSLVALgO.h"

#include <algorithm>

#include "logowanie.h"
#include "obrazki.h"
#include "wyglad_opisow.h"

namespace {

constexpr int sekundyBledu = 2;

}    // namespace

bool TFmSLVAutoLogoutPWD::Pokaz(TSLVBazaDanych* baza, bool automatyczna, int liczbaProb, int sekundy)
{
    const auto okno = New<TFmSLVAutoLogoutPWD>(nullptr, baza, automatyczna, liczbaProb, sekundy);
    return okno->PokazWZapamietanymMiejscu("Okna\\AutoLogoutPWD") == mrOk && okno->FHasloPoprawne;
}

void TFmSLVAutoLogoutPWD::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVALGO", "Blokada sesji", 432, 138);
    TLabel* powod;
    TImage* obrazek;
    DodajKontrolki({
        // clang-format off
        {"LblUwaga1",    powod,                   {8, 8, 416, 16},   "", nullptr, naglowek},
        {"LblUwaga2",    NowaKontrolka<TLabel>(), {8, 26, 416, 16},  "Aby kontynuować pracę, należy wpisać hasło.", "LblUwagaCaption_00001", naglowek},
        {"ImgPWD",       obrazek,                 {16, 50, 32, 32}},
        {"LblHaslo",     LblHaslo,                {80, 58, 40, 16},  "Hasło:"},
        {"EdHaslo",      EdHaslo,                 {130, 54, 200, 24}},
        {"LblErr",       LblErr,                  {80, 58, 340, 16}, "", nullptr, {.Kolor = clRed, .Pogrubiony = true}},
        {"LblAutoClose", LblAutoClose,            {80, 90, 340, 16}, "", nullptr, {.Kolor = niebieski}},
        // clang-format on
    });
    powod->SetText(FAutomatyczna
                       ? Tekst("TFmSLVAuLblUwagaCaption", "Automatyczna blokada po braku aktywności użytkownika.")
                       : Tekst("TFmSLVAuLblUwagaCaption_00001", "Blokada - przerwa w pracy."));
    obrazek->SetPicture(Obrazek("okna", "KLUCZ"));
    EdHaslo->SetPassword(true);
    LblErr->SetVisible(false);
    LblAutoClose->SetVisible(false);
    DodajPrzyciski({
        {"OK", "Kontynuacja", vkF2, [this] { Kontynuuj(); }},
        {"Anuluj", "Zamknięcie sesji", vkF10,
         [this] {
             FZamykanie = true;
             SetModalResult(mrCancel);
         }},
    });
}

void TFmSLVAutoLogoutPWD::Construct()
{
    TimerAutoClose.SetInterval(100);
    TimerAutoClose.OnTimer = [this](TObject*) { TimerAutoCloseTimer(); };
    OnCloseQuery = [this](TObject*, bool& mozna) { mozna = FHasloPoprawne || FZamykanie; };
}

void TFmSLVAutoLogoutPWD::DoShow()
{
    TFmSLVDBDlgBase::DoShow();
    TimerAutoClose.SetEnabled(true);
}

void TFmSLVAutoLogoutPWD::DoClose()
{
    TimerAutoClose.SetEnabled(false);
    TFmSLVDBDlgBase::DoClose();
}

// A minimised program is logged out without the screen ever being seen.
bool TFmSLVAutoLogoutPWD::CzyCzekacNaPrzywrocenie()
{
    return (FSekundy <= 0 || PozostaleSekundy() > 0) && TFmSLVDBDlgBase::CzyCzekacNaPrzywrocenie();
}

// ---- The password

void TFmSLVAutoLogoutPWD::Kontynuuj()
{
    if (FPozostaleProby < 1 || FBlad)    // nothing can be typed meanwhile
        return;
    AkceptujWszystkieKontrolki();
    SprawdzHaslo();
    if (FHasloPoprawne)
        SetModalResult(mrOk);
}

// Nobody may be there to close a message box: what went wrong stands in the window for a while.
void TFmSLVAutoLogoutPWD::SprawdzHaslo()
{
    try {
        FHasloPoprawne = CzyHasloZalogowanego(*FBaza, EdHaslo->GetText(), FPozostaleProby);
        if (!FHasloPoprawne)
            ZglosBlad(Tekst("MAuTimerAutLblErrCaption_00001", "Nieprawidłowe hasło."));
    } catch (const std::exception&) {
        ZglosBlad(Tekst("MAuTimerAutLblErrCaption", "Wystąpił błąd podczas weryfikacji hasła."));
    }
}

void TFmSLVAutoLogoutPWD::ZglosBlad(const AnsiString& tekst)
{
    EdHaslo->SetText("");
    LblErr->SetText(tekst);
    FTickBledu = Ticks();
    FBlad = true;
}

// ---- Time

int TFmSLVAutoLogoutPWD::PozostaleSekundy() const { return std::max(FSekundy - SecondsSince(FTickStartu), 0); }

void TFmSLVAutoLogoutPWD::TimerAutoCloseTimer()
{
    if (!FHasloPoprawne && !FZamykanie) {
        FBlad = FBlad && Ticks() - FTickBledu <= sekundyBledu * 1000;
        PokazBladAlboHaslo();
        PokazOdliczanie();
        FZamykanie = !FBlad && (FPozostaleProby < 1 || (FSekundy > 0 && PozostaleSekundy() == 0));
    }
    if (FHasloPoprawne || FZamykanie)
        SetModalResult(FZamykanie ? mrCancel : mrOk);
}

// The time in which nothing can be typed is added to the countdown.
void TFmSLVAutoLogoutPWD::PokazBladAlboHaslo()
{
    if (FBlad == LblErr->GetVisible())
        return;
    LblErr->SetVisible(FBlad);
    LblHaslo->SetVisible(!FBlad);
    EdHaslo->SetVisible(!FBlad);
    if (!FBlad) {
        PokazKontrolke(EdHaslo);
        EdHaslo->Select(EdHaslo->GetText().Length(), 0);    // typing may have begun
    } else if (FSekundy > 0)
        FSekundy += sekundyBledu;
}

void TFmSLVAutoLogoutPWD::PokazOdliczanie()
{
    LblAutoClose->SetVisible(FSekundy > 0 && !FBlad);
    const int sekundy = PozostaleSekundy();
    AnsiString tekst = Tekst("TFmSLVAuTimerAutstr", "Automatyczne zamknięcie okna za: ");
    if (sekundy >= 60)
        tekst += ToText(sekundy / 60) + Tekst("TFmSLVAuTimerAutstr_00001", " min ");
    LblAutoClose->SetText(tekst + ToText(sekundy % 60) + Tekst("TFmSLVAuTimerAutstr_00002", " s"));
}
