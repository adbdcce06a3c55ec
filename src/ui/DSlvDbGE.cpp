#include "DSlvDbGE.h"

#include <algorithm>

#include "FSlvErr.h"
#include "FSlvMBox.h"
#include "obrazki.h"
#include "rtl/Program.h"
#include "tollib/TxTools.h"
#include "vcl/Application.h"
#include "vcl/Buttons.h"
#include "vcl/Panels.h"

TDmSLVDBGraphEnvResources* slvdb::DmSLVDBGraphEnvResources = nullptr;

TDmSLVDBGraphEnvResources::TDmSLVDBGraphEnvResources(TComponent* wlasciciel)
    : TDmSLVDBBase(wlasciciel), PicList_SmallButtons(new TMPicList(this)), ExDlg(new TMExceptionDialog(this))
{
    WczytajObrazki(*PicList_SmallButtons, "przyciski",
                   {"Dots", "Refresh", "Zoom", "Add", "Password", "Next", "Previous", "Delete", "Options", "Write",
                    "Notes", "ArrowUp", "ArrowDown", "NewDocument", "ModifyDocument", "Finances", "Serial", "Basket"});
    ExDlg->OnDlgShow = [](TObject* nadawca, int& x, int& y, const EMException* blad, bool& pokaz) {
        if (pokaz)
            TFmSLVErrorDetails::Pokaz(static_cast<TMExceptionDialog*>(nadawca), &x, &y, blad);
        pokaz = false;
    };
    ExDlg->SetUsed(true);
    TxTools::OnMsgBox = [this](int& wynik, const AnsiString& tekst, const AnsiString& tytul, int flagi) {
        OnMsgBox(wynik, tekst, tytul, flagi);
    };
}

TDmSLVDBGraphEnvResources::~TDmSLVDBGraphEnvResources()
{
    Application.SetLock(TApplication::lkOpen);
    TxTools::OnMsgBox = nullptr;
}

TDmSLVDBGraphEnvResources* TDmSLVDBGraphEnvResources::GlobalResources() { return DmSLVDBGraphEnvResources; }

template <class T>
static bool WskazIkonki(T& kontrolka, bool wymus)
{
    if (!DmSLVDBGraphEnvResources || (kontrolka.GetPictureList() && !wymus))
        return false;
    kontrolka.SetPictureList(DmSLVDBGraphEnvResources->PicList_SmallButtons);
    return true;
}

bool TDmSLVDBGraphEnvResources::WskazIkonkiDlaPrzycisku(TSLVSpeedButton* przycisk, bool wymus)
{
    return WskazIkonki(*przycisk, wymus);
}

bool TDmSLVDBGraphEnvResources::WskazIkonkiDlaPanelaFiltrow(TMAdvFilterPanel* panel, bool wymus)
{
    return WskazIkonki(*panel, wymus);
}

// ---- Message boxes

void TDmSLVDBGraphEnvResources::BeginMsgBoxSynchronizationForCurrentThread(TOnMsgBox onMsgBox)
{
    EndMsgBoxSynchronizationForCurrentThread();
    if (!DmSLVDBGraphEnvResources)
        return;
    const TCriticalSection::TGuard blokada(DmSLVDBGraphEnvResources->FLock);
    DmSLVDBGraphEnvResources->FMsgBoxThreads.push_back({Program::ThreadId(), std::move(onMsgBox)});
}

void TDmSLVDBGraphEnvResources::EndMsgBoxSynchronizationForCurrentThread()
{
    if (!DmSLVDBGraphEnvResources)
        return;
    const TCriticalSection::TGuard blokada(DmSLVDBGraphEnvResources->FLock);
    std::erase_if(DmSLVDBGraphEnvResources->FMsgBoxThreads,
                  [](const TMsgBoxThreadHook& watek) { return watek.ThreadId == Program::ThreadId(); });
}

void TDmSLVDBGraphEnvResources::OnMsgBox(int& wynik, const AnsiString& tekst, const AnsiString& tytul, int flagi)
{
    TOnMsgBox watku;
    {
        const TCriticalSection::TGuard blokada(FLock);
        for (const TMsgBoxThreadHook& watek : FMsgBoxThreads)
            if (watek.ThreadId == Program::ThreadId())
                watku = watek.OnMsgBox;
    }
    if (watku)
        watku(wynik, tekst, tytul, flagi);
    else
        wynik = TFmSLVMessageBox::Pokaz(tekst, tytul, flagi);
}

// ---- Dialogs

void TDmSLVDBGraphEnvResources::OnModalFormShow(TForm* okno, std::function<void(bool& mozna)> canLock,
                                                std::function<void(bool& zamkniete)> closeForLogout,
                                                std::function<void(bool& aktywne, bool& naWierzchu)> getState,
                                                std::function<void()> bringToFront)
{
    TDmSLVDBGraphEnvResources* zasoby = DmSLVDBGraphEnvResources;
    if (!zasoby)
        return;
    const TCriticalSection::TGuard blokada(zasoby->FLock);
    if (!zasoby->FAutoLogout)
        return;
    // A timer's work would keep the program from ever locking. But somebody waits for what begins right behind his scan,
    // or has asked him.
    constexpr uint32_t tuzPo = 5000;
    const uint32_t bezczynnosc = okno->ShowsWork ? Ticks() - zasoby->FLastActivity : 0;
    if (!okno->ShowsWork && !zasoby->FModalForms.empty())
        zasoby->FModalForms.back().LongestIdle = 0;
    zasoby->FModalForms.push_back({okno, Program::ThreadId(), std::move(canLock), std::move(closeForLogout),
                                   std::move(getState), std::move(bringToFront),
                                   bezczynnosc < tuzPo ? bezczynnosc : UINT32_MAX});
    zasoby->FLastActivity = Ticks() - bezczynnosc;
}

void TDmSLVDBGraphEnvResources::OnModalFormHide(const TForm* okno)
{
    TDmSLVDBGraphEnvResources* zasoby = DmSLVDBGraphEnvResources;
    if (!zasoby)
        return;
    const TCriticalSection::TGuard blokada(zasoby->FLock);
    std::erase_if(zasoby->FModalForms, [&](const TAutoLogoutModalForm& pokazane) {
        if (pokazane.Form == okno)
            zasoby->FLastActivity = Ticks() - std::min(Ticks() - zasoby->FLastActivity, pokazane.LongestIdle);
        return pokazane.Form == okno;
    });
}

int TDmSLVDBGraphEnvResources::AutoLogoutModalFormsCount()
{
    if (!DmSLVDBGraphEnvResources)
        return 0;
    const TCriticalSection::TGuard blokada(DmSLVDBGraphEnvResources->FLock);
    return static_cast<int>(DmSLVDBGraphEnvResources->FModalForms.size());
}

// Of several dialogs that wait, the last one goes first: the others wait further down on the same stack. The lock
// screen may be among them, and nobody could close what opens before it.
bool TDmSLVDBGraphEnvResources::WaitForAppRestoreBeforeShowingModalForm(
    TForm* okno, const std::function<void(bool& czekac)>& keepWaiting)
{
    // What the logout asks must not be lost: it opens beside the minimised program.
    const bool pyta = Application.GetLock() == TApplication::lkClosing && okno && okno->MayAsk();
    if (!DmSLVDBGraphEnvResources || !Application.GetMinimized() || pyta)
        return true;
    while (Application.GetMinimized()) {
        Application.HandleMessage();
        bool czekac = !Application.GetTerminated();
        if (czekac && keepWaiting)
            keepWaiting(czekac);
        if (!czekac || !DmSLVDBGraphEnvResources)
            return false;
    }
    return !Application.GetLocked() || (okno && (okno->MayAsk() || okno->ShowsWork));
}
