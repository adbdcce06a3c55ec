#include "auto_logout.h"

#include <algorithm>

#include "DSlvDbGE.h"
#include "USLVDB.h"
#include "logowanie.h"
#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "rtl/Seams.h"
#include "tollib/TMConfig.h"
#include "tollib/TdtTools.h"
#include "vcl/Application.h"
#include "vcl/Forms.h"

// ---- Settings

namespace {

constexpr char grupa[] = "AutoLogout";

struct TCzas {
    const char* Nazwa;
    int TSLVAutoLogoutParams::*Pole;
};
constexpr TCzas czasy[] = {
    {"ToLock", &TSLVAutoLogoutParams::ToLock},
    {"FromLockToLogout", &TSLVAutoLogoutParams::FromLockToLogout},
    {"FromPauseToLogout", &TSLVAutoLogoutParams::FromPauseToLogout},
};
constexpr char nadrzedne[] = "GlobalOverride";

}    // namespace

int TSLVAutoLogoutParams::ValidateOne(int sekundy) { return std::clamp(sekundy / 30 * 30, 0, 60000); }

void TSLVAutoLogoutParams::Validate()
{
    for (const TCzas& czas : czasy)
        this->*czas.Pole = ValidateOne(this->*czas.Pole);
}

void TSLVAutoLogoutParams::CopyFrom(const TSLVAutoLogoutParams& inne)
{
    *this = inne;
    Validate();
}

void TSLVAutoLogoutParams::SetOneParam(const AnsiString& nazwa, const AnsiString& wartosc, bool zNadrzednym)
{
    const int liczba = ToInt(Trim(wartosc), 0);
    for (const TCzas& czas : czasy)
        if (Trim(nazwa) == czas.Nazwa)
            this->*czas.Pole = ValidateOne(liczba);
    if (zNadrzednym && Trim(nazwa) == nadrzedne)
        GlobalOverride = liczba != 0;
}

void TSLVAutoLogoutParams::ReadCfg(TSLVBazaDanych* baza, bool zNadrzednym)
{
    TMConfig zbior;
    DlaCzlowieka(*baza, [&] { baza->WczytajKonfiguracje(&zbior, grupa, true); });
    *this = {};
    for (int i = 0; i < zbior.Params.GetCount(); i++)
        SetOneParam(zbior.Params.GetParams(i)->GetName(), zbior.Params.GetParams(i)->GetValue(), zNadrzednym);
}

void TSLVAutoLogoutParams::WriteCfg(TSLVBazaDanych* baza, bool zNadrzednym)
{
    TMConfig zbior;
    for (const TCzas& czas : czasy)
        zbior.Param(czas.Nazwa).SetAsInteger(ValidateOne(this->*czas.Pole));
    if (zNadrzednym)
        zbior.Param(nadrzedne).SetAsInteger(GlobalOverride);
    DlaCzlowieka(*baza, [&] { baza->ZapiszKonfiguracje(&zbior, grupa); });
}

// ---- Lock and logout

namespace {

constexpr int proby = 3;                                              // to type the password on the lock screen
enum { akcjaBlokady = 7, akcjaPrzerwy = 8, akcjaWylogowania = 9 };    // of the event log

// A lock that could not be written down must come all the same. The connection log holds the failure.
void ZapiszZdarzenie(TSLVBazaDanych& baza, int akcja, const AnsiString& tekst)
{
    try {
        baza.RejestrujZmianeSzybko(akcja, tekst, bezTabeli, -1, -1);
    } catch (const Exception&) {
    }
}

// A lock screen that fails keeps nobody out: its user counts as gone.
bool CzyWrocil(TSLVBazaDanych* baza, bool automatycznie, int sekundy, std::exception_ptr& blad)
{
    try {
        bool wrocil = false;
        Application.Ask(
            [&] { wrocil = TDmSLVDBGraphEnvResources::OnEkranBlokady(baza, automatycznie, proby, sekundy); });
        return wrocil;
    } catch (...) {
        blad = std::current_exception();
        return false;
    }
}

// Keys, clicks and the wheel; moving the mouse is not enough.
bool CzyAktywnosc(unsigned komunikat)
{
    constexpr unsigned klawisz = 0x100, znak = 0x102, lewyPrzycisk = 0x201, prawyPrzyciskDwukrotnie = 0x206,
                       kolko = 0x20A;
    return (komunikat >= klawisz && komunikat <= znak) ||
           (komunikat >= lewyPrzycisk && komunikat <= prawyPrzyciskDwukrotnie) || komunikat == kolko;
}

}    // namespace

std::function<bool(TSLVBazaDanych*, bool, int, int)> TDmSLVDBGraphEnvResources::OnEkranBlokady;
std::function<bool(TSLVAutoLogoutParams*, bool, bool, bool)> TDmSLVDBGraphEnvResources::OnUstawieniaAutoLogout;

void TDmSLVDBGraphEnvResources::BeginAutoLogout(TSLVBazaDanych* baza, bool zNadrzednym, bool)
{
    TDmSLVDBGraphEnvResources* zasoby = DmSLVDBGraphEnvResources;
    if (!zasoby)
        return;
    const TCriticalSection::TGuard blokada(zasoby->FLock);
    zasoby->FLogoutInProgress = false;    // the one of the user before may not have come to its end
    zasoby->FLastParamsRead = Ticks();
    zasoby->FAutoLogoutParams.ReadCfg(baza, zNadrzednym);
    zasoby->FAutoLogout = true;
    zasoby->FAutoLogoutThreadId = Program::ThreadId();
    zasoby->FLastActivity = Ticks();
    Application.EndClosing();
    Application.OnMessage = Application.OnActivity = [](unsigned komunikat) {
        if (CzyAktywnosc(komunikat))
            OnAnyUserActivity();
    };
}

void TDmSLVDBGraphEnvResources::EndAutoLogout()
{
    TDmSLVDBGraphEnvResources* zasoby = DmSLVDBGraphEnvResources;
    if (!zasoby)
        return;
    const TCriticalSection::TGuard blokada(zasoby->FLock);
    Application.OnMessage = Application.OnActivity = nullptr;
    Application.EndClosing();
    zasoby->FModalForms.clear();
    zasoby->FAutoLogout = false;
    zasoby->ExDlg->Forget();
}

void TDmSLVDBGraphEnvResources::OnAnyUserActivity()
{
    if (!DmSLVDBGraphEnvResources)
        return;
    const TCriticalSection::TGuard blokada(DmSLVDBGraphEnvResources->FLock);
    DmSLVDBGraphEnvResources->FLastActivity = Ticks();
}

void TDmSLVDBGraphEnvResources::OnUserChanged(const TSLVBazaDanych* baza)
{
    if (!DmSLVDBGraphEnvResources)
        return;
    TDmSLVDBGraphEnvResources& zasoby = *DmSLVDBGraphEnvResources;
    const TCriticalSection::TGuard blokada(zasoby.FLock);
    // Some programs make an object for each login. While windows close, or somebody is asked who he is, another one is
    // some other database.
    if (Application.GetLocked() && zasoby.FBazaWylogowana != baza &&
        (zasoby.FLogoutInProgress || !zasoby.FModalForms.empty()))
        return;
    Application.EndClosing();
    zasoby.ZakonczWylogowanie();
    zasoby.ExDlg->Forget();
}

bool TDmSLVDBGraphEnvResources::AutoLogoutInProgress()
{
    if (!DmSLVDBGraphEnvResources)
        return false;
    const TCriticalSection::TGuard blokada(DmSLVDBGraphEnvResources->FLock);
    return DmSLVDBGraphEnvResources->FLogoutInProgress;
}

// With FLock held. Windows are asked from the last one opened to the first.
bool TDmSLVDBGraphEnvResources::CzyMoznaZablokowac()
{
    const int ostatnie = static_cast<int>(FModalForms.size()) - 1;
    bool mozna = true;
    int aktywne = -1, naWierzchu = -1;
    for (int i = ostatnie; i >= 0; i--) {
        const TAutoLogoutModalForm& okno = FModalForms[static_cast<size_t>(i)];
        mozna = mozna && okno.ThreadId == FAutoLogoutThreadId;
        if (mozna)
            okno.CanLock(mozna);
        bool czyAktywne = false, czyNaWierzchu = false;
        okno.GetState(czyAktywne, czyNaWierzchu);
        if (czyAktywne && aktywne < 0)
            aktywne = i;
        if (czyNaWierzchu && naWierzchu < 0)
            naWierzchu = i;
    }
    if (Application.GetLocked())    // where they stand matters to nobody, unless whoever sits there is being asked
        return mozna && Application.GetDropsInput();
    if (aktywne != ostatnie)
        return false;
    if (naWierzchu >= 0 && naWierzchu != aktywne) {
        FModalForms.back().BringToFront();
        return false;
    }
    return mozna;
}

// Is it time for the lock screen? With FLock held.
bool TDmSLVDBGraphEnvResources::CzyBezczynnosc(TSLVBazaDanych* baza, bool zNadrzednym)
{
    constexpr int odswiezanieParametrow = 15;
    if (FModalForms.size() < 2 && SecondsSince(FLastParamsRead) > odswiezanieParametrow) {
        FLastParamsRead = Ticks();
        if (baza->SprawdzCzyPolaczenieAktywne())
            FAutoLogoutParams.ReadCfg(baza, zNadrzednym);
    }
    return FAutoLogoutParams.ToLock > 0 && SecondsSince(FLastActivity) > FAutoLogoutParams.ToLock;
}

bool TDmSLVDBGraphEnvResources::Zablokuj(TSLVBazaDanych* baza, bool zNadrzednym, bool automatycznie)
{
    AnsiString okres;
    int sekundy;
    {
        const TCriticalSection::TGuard blokada(FLock);
        if (!OnEkranBlokady || Application.GetLock() == TApplication::lkPassword || FLogoutInProgress || !FAutoLogout ||
            !Application.OnMessage || FAutoLogoutThreadId != Program::ThreadId())
            return false;
        // First of all: work behind a window that may not be locked has the connection for itself.
        if (!CzyMoznaZablokowac())
            return false;
        bool potrzebna = true;
        if (automatycznie) {
            potrzebna = CzyBezczynnosc(baza, zNadrzednym) || Application.GetLocked();    // a logout was refused
            const TDateTime teraz = Now();
            okres = TdtTools(teraz - Seconds(SecondsSince(FLastActivity))).ToString(13) + "/" +
                    TdtTools(teraz).ToString(13);
        } else {
            FLastParamsRead = Ticks();
            try {
                FAutoLogoutParams.ReadCfg(baza, zNadrzednym);
            } catch (const Exception&) {    // without the server he is locked all the same
            }
        }
        if (!potrzebna)
            return false;
        sekundy = automatycznie ? FAutoLogoutParams.FromLockToLogout : FAutoLogoutParams.FromPauseToLogout;
    }
    ZapiszZdarzenie(*baza, automatycznie ? akcjaBlokady : akcjaPrzerwy, okres);
    std::exception_ptr blad;
    Application.SetLock(TApplication::lkPassword);
    const bool wrocil = CzyWrocil(baza, automatycznie, sekundy, blad);
    if (DmSLVDBGraphEnvResources != this)
        return false;
    if (Application.GetLock() == TApplication::lkPassword)    // else the screen has decided, or a later one above it
        Application.SetLock(wrocil ? TApplication::lkOpen : TApplication::lkClosing);
    if (wrocil)
        return false;
    {
        const TCriticalSection::TGuard blokada(FLock);
        FLogoutInProgress = true;
        FBazaWylogowana = baza;
        ExDlg->Forget();
    }
    ZapiszZdarzenie(*baza, akcjaWylogowania, "");
    if (blad)
        EMException::ShowExceptionNow(blad);
    return true;
}

bool TDmSLVDBGraphEnvResources::CheckAutoLogout(TSLVBazaDanych* baza, bool zNadrzednym, bool)
{
    return DmSLVDBGraphEnvResources && DmSLVDBGraphEnvResources->Zablokuj(baza, zNadrzednym, true);
}

bool TDmSLVDBGraphEnvResources::UserLogout(TSLVBazaDanych* baza, bool zNadrzednym, bool)
{
    return DmSLVDBGraphEnvResources && DmSLVDBGraphEnvResources->Zablokuj(baza, zNadrzednym, false);
}

void TDmSLVDBGraphEnvResources::ZakonczWylogowanie()
{
    FLogoutInProgress = false;
    FLastActivity = Ticks();
}

bool TDmSLVDBGraphEnvResources::ContinueAutoLogout(bool& zamkniete)
{
    zamkniete = false;
    TDmSLVDBGraphEnvResources* zasoby = DmSLVDBGraphEnvResources;
    if (!zasoby)
        return false;
    std::function<void(bool&)> zamknij;
    {
        const TCriticalSection::TGuard blokada(zasoby->FLock);
        zamkniete = zasoby->FLogoutInProgress && zasoby->FModalForms.empty();
        if (!zasoby->FLogoutInProgress || zamkniete ||
            zasoby->FModalForms.back().ThreadId != zasoby->FAutoLogoutThreadId) {
            if (zamkniete)    // the program may tell of it, and lets the next user log in
                Application.AskFromNowOn();
            zasoby->ZakonczWylogowanie();
            return false;
        }
        const TForm* naWierzchu = Application.GetActiveForm();
        if (naWierzchu && naWierzchu->GetAsks())    // whether to save: that waits for whoever sits there
            return true;
        if (naWierzchu == zasoby->FModalForms.back().Form)    // others take no part, and stay
            zamknij = zasoby->FModalForms.back().CloseForLogout;
    }
    bool zamyka = zamknij != nullptr;
    if (zamyka)
        Application.Ask([&] {
            try {
                zamknij(zamyka);
            } catch (...) {
                EMException::ShowExceptionNow(std::current_exception());
                zamyka = false;
            }
        });
    if (!zamyka && DmSLVDBGraphEnvResources == zasoby) {
        const TCriticalSection::TGuard blokada(zasoby->FLock);
        zasoby->ZakonczWylogowanie();
    }
    return zamyka;
}

void TDmSLVDBGraphEnvResources::ShowAutoLogoutParams(TSLVBazaDanych* baza, bool zNadrzednym, bool narzucone,
                                                     bool wartosc)
{
    TDmSLVDBGraphEnvResources* zasoby = DmSLVDBGraphEnvResources;
    if (!zasoby || !OnUstawieniaAutoLogout)
        return;
    TSLVAutoLogoutParams parametry;
    {
        const TCriticalSection::TGuard blokada(zasoby->FLock);
        zasoby->FLastParamsRead = Ticks();
        zasoby->FAutoLogoutParams.ReadCfg(baza, zNadrzednym);
        parametry.CopyFrom(zasoby->FAutoLogoutParams);
    }
    if (narzucone)
        parametry.GlobalOverride = wartosc;
    if (!OnUstawieniaAutoLogout(&parametry, baza->GetUprawnienia().Contains(uprawnienieAdministracja), zNadrzednym,
                                narzucone) ||
        DmSLVDBGraphEnvResources != zasoby)
        return;
    const TCriticalSection::TGuard blokada(zasoby->FLock);
    zasoby->FAutoLogoutParams.CopyFrom(parametry);
    zasoby->FLastParamsRead = Ticks();
    zasoby->FAutoLogoutParams.WriteCfg(baza, zNadrzednym);
}
