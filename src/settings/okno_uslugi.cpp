#include "okno_uslugi.h"

#include "USLVDB.h"
#include "pola_ustawien.h"
#include "rtl/Exceptions.h"
#include "rtl/System.h"
#include "sterowanie_uslugami.h"

static constexpr int nieznany = -1;    // while the answer is awaited

AnsiString TFmSLVDBUstawieniaUslugi::WypelnijListe(TCustomComboBox& lista, const AnsiString& brak) const
{
    WypelnijPolaczeniami(lista, brak);
    WybierzZListy(lista, FBazaDanych->FNazwaPolaczenia);
    return WybranaZListy(lista);
}

void TFmSLVDBUstawieniaUslugi::DodajPrzyciskiUslugi(const char* tekstZapisu)
{
    const auto polecenie = [this](const char* nazwa) { return [this, nazwa] { PrzyjmijIWykonaj(nazwa); }; };
    DodajPrzyciski({
        // clang-format off
        {"OK",         tekstZapisu,          vkF2,         [this] { PrzyjmijIZapisz(true); },  true, "StatBarButtons1Text_00005"},
        {"Anuluj",     "Wyjście bez zapisu", vkEscape,     Zamknij(mrCancel),                  true, "StatBarButtons1Text_00006"},
        {"Zapisz",     "Zapisz",             vkF3,         [this] { PrzyjmijIZapisz(false); }, true, "StatBarButtonsZapiszText_00001"},
        {"Instaluj",   "Instaluj",           'I' | scCtrl, polecenie("install")},
        {"Odinstaluj", "Odinstaluj",         'O' | scCtrl, polecenie("uninstall")},
        {"Uruchom",    "Uruchom",            'U' | scCtrl, polecenie("start")},
        {"Zatrzymaj",  "Zatrzymaj",          'Z' | scCtrl, polecenie("stop")},
        // clang-format on
    });
    TimerStatusUslugi = new TTimer(this);
    TimerStatusUslugi->OnTimer = [this](TObject*) { ZapytajOStatus(); };
}

void TFmSLVDBUstawieniaUslugi::PrzyjmijIZapisz(bool wyjscie)
{
    AkceptujWszystkieKontrolki();
    OdswiezPrzyciski();
    if (!CzyMoznaZapisac())    // the last choice has taken something away that is needed
        Abort();
    Zapisz(wyjscie);
    if (wyjscie)
        SetModalResult(mrOk);
}

// The field with the focus may name another service already, which no order has been meant for yet: it is only shown.
void TFmSLVDBUstawieniaUslugi::PrzyjmijIWykonaj(const AnsiString& polecenie)
{
    const auto czyja = [this] { return CzyjaUsluga() ? *CzyjaUsluga() : AnsiString(); };
    const AnsiString dotad = czyja();
    if (TWinControl* pole = AktywnaKontrolka(); pole && pole->OnExit)
        pole->OnExit(pole);
    if (czyja() == dotad && CzyGotowa())
        WykonajPolecenie(polecenie);
}

void TFmSLVDBUstawieniaUslugi::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    const bool gotowa = CzyGotowa();
    for (const char* nazwa : {"OK", "Zapisz"})
        pasek->ButtonByName(nazwa).SetEnabled(CzyMoznaZapisac());
    pasek->ButtonByName("Instaluj").SetEnabled(gotowa && FStatusUslugi == Services::Missing);
    pasek->ButtonByName("Odinstaluj").SetEnabled(gotowa && FStatusUslugi > Services::Missing);
    pasek->ButtonByName("Uruchom").SetEnabled(gotowa && FStatusUslugi == Services::Stopped);
    pasek->ButtonByName("Zatrzymaj").SetEnabled(gotowa && FStatusUslugi == Services::Running);
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

void TFmSLVDBUstawieniaUslugi::OdswiezStatusUslugi()
{
    FStatusUslugi = nieznany;
    OdswiezPrzyciski();
    StatBar->Update();
    ZapytajOStatus();
}

// The window stands still until the answer is there, so a slow one is not asked for often.
void TFmSLVDBUstawieniaUslugi::ZapytajOStatus()
{
    constexpr int dlugo = 1000, rzadko = 30'000;
    TimerStatusUslugi->SetEnabled(false);
    const uint32_t start = Ticks();
    const AnsiString* czyja = CzyjaUsluga();
    FStatusUslugi = czyja ? TSLVBazaDanych::PobierzStatusUslugi(NazwaUslugi(FUsluga, *czyja)) : Services::Missing;
    TimerStatusUslugi->SetInterval(Ticks() - start > dlugo ? rzadko : FOkres);
    TimerStatusUslugi->SetEnabled(true);
    OdswiezPrzyciski();
}

void TFmSLVDBUstawieniaUslugi::WykonajPolecenie(const AnsiString& polecenie)
{
    if (const AnsiString* czyja = CzyjaUsluga())
        WykonajPolecenieUslugi(FUsluga, polecenie, *czyja);
}

void TFmSLVDBUstawieniaUslugi::DoShow()
{
    TFmSLVDBDlgBase::DoShow();
    if (TimerStatusUslugi->GetInterval() == FOkres)
        TimerStatusUslugi->SetInterval(1000);    // the first time sooner
    TimerStatusUslugi->SetEnabled(true);
}

void TFmSLVDBUstawieniaUslugi::DoClose()
{
    TimerStatusUslugi->SetEnabled(false);
    TFmSLVDBDlgBase::DoClose();
}
