#include "FSlvDBPg.h"

#include "DSlvDbGE.h"
#include "FSlvMBox.h"
#include "rtl/Seams.h"

constexpr char kluczOkna[] = "Okna\\ProgressDB";

static TDateTime ostatnieZamkniecieOkna = 0;    // of a window that was seen
static thread_local TFmSLVDBProgress* oknoWatku = nullptr;

void TFmSLVDBProgress::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvDBPg", "Czekaj na zakończenie operacji...", 457, 82);
    TActivityIndicator* wskaznik;
    DodajKontrolki({
        {"ActivityIndicator", wskaznik, {15, 8, 48, 48}},
        {"Lbl1", NowaKontrolka<TLabel>(), {80, 12, 360, 16}, "Poczekaj na zakończenie długotrwałej operacji..."},
        {"Lbl2", Lbl2, {80, 32, 360, 16}},
    });
    Lbl2->SetWordWrap(true);
    Lbl2->SetText(FTekst);
    wskaznik->SetAnimate(true);
    DodajPrzyciski({{"Przerwij", "Przerwij", 'P' | scCtrl, [this] { Przerwij(); }, true, "StatBarButtons1Text_00005"}});
}

void TFmSLVDBProgress::Construct()
{
    ShowsWork = true;
    if (const int brakuje = Lbl2->GetTop() + Lbl2->GetHeight() + Lbl2->GetTop() / 4 - StatBar->GetTop(); brakuje > 0)
        SetClientSize(GetWidth(), GetHeight() + brakuje);
    OnCloseQuery = [this](TObject*, bool& mozna) { mozna = FZakonczone; };
    FZegar.SetInterval(150);
    FZegar.OnTimer = [this](TObject*) { TimerTimer(); };
    FWatek.OnProcedure = [this](TMThread*) {
        TDmSLVDBGraphEnvResources::BeginMsgBoxSynchronizationForCurrentThread(
            std::bind_front(&TFmSLVDBProgress::MsgBoxZWatku, this));
        const struct TNaKoniec {
            ~TNaKoniec() { TDmSLVDBGraphEnvResources::EndMsgBoxSynchronizationForCurrentThread(); }
        } naKoniec;
        oknoWatku = this;
        FPraca(this);
    };
}

// ---- On the main thread

bool TFmSLVDBProgress::Wykonaj(const TPraca& praca, const AnsiString& tekst, bool moznaPrzerwac)
{
    if (!praca)
        return true;
    const auto okno = New<TFmSLVDBProgress>(nullptr, praca, tekst, moznaPrzerwac);
    const TBusyCursor klepsydra;
    return okno->PokazDoKonca();
}

// The window is seen after four seconds of work, or at once when another one has only just closed. That of a timer's
// work also waits until the keys have paused.
bool TFmSLVDBProgress::PokazDoKonca()
{
    if (!OdczytajZRejestruPolozenieOkna(this, kluczOkna))
        SetBounds((Screen::GetWidth() - GetWidth()) / 2, (Screen::GetHeight() - GetHeight()) / 2, GetWidth(),
                  GetHeight());
    DostosujWszystkieKontrolki();
    FWatek.SetAlive(true);    // not before: the place may stand in the database, which is the work's from now on
    bool udane = true, pokaz = true;
    if (FCzasStartu > ostatnieZamkniecieOkna + Seconds(1)) {
        Pause(200);
        pokaz = FWatek.GetAlive();
        if (pokaz)
            ZwinOkno();
    }
    if (pokaz) {
        FZegar.SetEnabled(true);
        udane = ShowModal() == mrOk;
        FZegar.SetEnabled(false);
        if (!FZwiniete) {
            ZapiszDoRejestruPolozenieOkna(this, kluczOkna);
            ostatnieZamkniecieOkna = Now();
        }
        ZakonczWatek();
    }
    return !FWatek.ShowError(false) && udane;
}

void TFmSLVDBProgress::ZwinOkno()
{
    FMiejsce = {GetLeft(), GetTop(), GetWidth(), GetHeight()};
    FZwiniete = true;
    SetBorderStyle(bsNone);
    SetBounds(0, 0, 1, 1);    // without any size a window is not modal everywhere
}

void TFmSLVDBProgress::RozwinOkno()
{
    FZwiniete = false;
    SetBounds(FMiejsce.Lewo, FMiejsce.Gora, FMiejsce.Szerokosc, FMiejsce.Wysokosc);
    SetBorderStyle(bsSingle);
}

void TFmSLVDBProgress::TimerTimer()
{
    FZegar.SetEnabled(false);    // a call may open windows, in which the timer would go on
    // Not while a message of the program is open, or in the middle of a text: they would lose the keys to this window.
    if (FZwiniete && FWatek.GetAlive() && Now() > FCzasStartu + Seconds(4) && Application.GetActiveForm() == this &&
        (!GetUnasked() || Ticks() - Application.KeyPressed > 500))
        RozwinOkno();
    PokazCzekanie();
    bool udane = !FPrzerwano;
    try {
        ObsluzKolejke();
        FZakonczone = !FWatek.GetAlive();
    } catch (...) {
        FWatek.SetAlive(false);
        EMException::ShowExceptionNow(std::current_exception());
        ZakonczWatek();
        FZakonczone = true;
        udane = false;
    }
    if (!FZakonczone)
        return FZegar.SetEnabled(true);
    if (!GetUnasked())
        TDmSLVDBGraphEnvResources::OnAnyUserActivity();
    SetModalResult(udane ? mrOk : mrCancel);
}

void TFmSLVDBProgress::ObsluzKolejke()
{
    while (const void* wywolanie = FKolejka.GetAny()) {
        const TSubstitute pyta(FPyta, true);
        std::exception_ptr blad;
        try {
            (*static_cast<const std::function<void()>*>(wywolanie))();
        } catch (...) {
            blad = std::current_exception();
        }
        FWywolanieWykonane = true;
        if (blad)
            std::rethrow_exception(blad);
    }
}

void TFmSLVDBProgress::ZakonczWatek()
{
    FWatek.SetAlive(false);
    FWatek.Join();
}

void TFmSLVDBProgress::PokazCzekanie()
{
    AnsiString czekanie;
    {
        const TCriticalSection::TGuard sekcja(FSekcja);
        czekanie = FCzekanie;
    }
    if (czekanie == FPokazaneCzekanie)
        return;
    FPokazaneCzekanie = czekanie;
    static_cast<TLabel*>(FindComponent("Lbl2"))->SetText(czekanie.IsEmpty() ? FTekst : czekanie);
    OdswiezPrzyciski();
}

void TFmSLVDBProgress::Przerwij()
{
    if (!CzyMoznaPrzerwac() || FZwiniete)
        return;
    if (!FMoznaPrzerwac) {    // the wait may have ended just now
        const TCriticalSection::TGuard sekcja(FSekcja);
        if (FCzekanie.IsEmpty())
            return;
        FZrezygnowano = true;
    }
    FPrzerwano = true;
    FWatek.SetAlive(false);
    OdswiezPrzyciski();
}

void TFmSLVDBProgress::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    pasek->ButtonByName("Przerwij").SetVisible(CzyMoznaPrzerwac());
    pasek->ButtonByName("Przerwij").SetEnabled(CzyMoznaPrzerwac() && !FPrzerwano);
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

// ---- On the thread of the work

void TFmSLVDBProgress::WykonajWWatkuGlownym(const std::function<void()>& wywolanie)
{
    auto* pozycja = const_cast<std::function<void()>*>(&wywolanie);
    FWywolanieWykonane = false;
    FKolejka.Put(pozycja);
    // Once the main thread has taken the call, it needs what the call refers to: wait for it in any case.
    for (;; Pause(50)) {
        const bool koniec = CzyZakonczyc();
        if (koniec && (FWywolanieWykonane || FKolejka.Withdraw(pozycja)))
            Abort();
        if (FWywolanieWykonane)
            return;
    }
}

void TFmSLVDBProgress::MsgBoxZWatku(int& odpowiedz, const AnsiString& tekst, const AnsiString& tytul, int flagi)
{
    WykonajWWatkuGlownym([&] { odpowiedz = TFmSLVMessageBox::Pokaz(tekst, tytul, flagi); });
}

bool TFmSLVDBProgress::Czekanie(const AnsiString& naCo)
{
    if (!oknoWatku)
        return true;
    const TCriticalSection::TGuard sekcja(oknoWatku->FSekcja);
    oknoWatku->FCzekanie = naCo;
    return !oknoWatku->FZrezygnowano && !oknoWatku->CzyZakonczyc();
}
