#pragma once
#include <functional>
#include <vector>

#include "DSlvDbBs.h"
#include "auto_logout.h"
#include "rtl/Dates.h"
#include "vcl/Dialogs.h"
#include "vcl/Graphics.h"

class TForm;
class TMAdvFilterPanel;
class TSLVSpeedButton;

// A dialog that is shown, as the automatic logout sees it.
struct TAutoLogoutModalForm {
    const TForm* Form;
    uint32_t ThreadId;
    std::function<void(bool& mozna)> CanLock;               // cleared: not now
    std::function<void(bool& zamkniete)> CloseForLogout;    // asks it to close; cleared: it stays
    std::function<void(bool& aktywne, bool& naWierzchu)> GetState;
    std::function<void()> BringToFront;
    uint32_t LongestIdle;                                   // milliseconds without activity, at most, once it closes
};

// What all windows of a program share. A program with windows makes it first and destroys it last; while it exists,
// message boxes and errors are shown in the family's own windows. Without it, the static operations do nothing.
class TDmSLVDBGraphEnvResources : public TDmSLVDBBase {
    RTL_CLASS(TDmSLVDBGraphEnvResources, TDmSLVDBBase)
    explicit TDmSLVDBGraphEnvResources(TComponent* wlasciciel);
    ~TDmSLVDBGraphEnvResources() override;
    static void CreateGlobalResources();    // this and the next: settings/okna_programu.cpp
    static void DestroyGlobalResources();
    static TDmSLVDBGraphEnvResources* GlobalResources();

    // Pictures of small buttons. False when the control keeps those that it has.
    static bool WskazIkonkiDlaPrzycisku(TSLVSpeedButton* przycisk, bool wymus);
    static bool WskazIkonkiDlaPanelaFiltrow(TMAdvFilterPanel* panel, bool wymus);

    // A thread that may raise message boxes carries them to the main thread itself: it names a handler, and takes it
    // back before it ends.
    using TOnMsgBox = std::function<void(int& wynik, const AnsiString& tekst, const AnsiString& tytul, int flagi)>;
    static void BeginMsgBoxSynchronizationForCurrentThread(TOnMsgBox onMsgBox);
    static void EndMsgBoxSynchronizationForCurrentThread();

    // Dialogs, which all register themselves
    static void OnModalFormShow(TForm* okno, std::function<void(bool& mozna)> canLock,
                                std::function<void(bool& zamkniete)> closeForLogout,
                                std::function<void(bool& aktywne, bool& naWierzchu)> getState,
                                std::function<void()> bringToFront);
    static void OnModalFormHide(const TForm* okno);
    static int AutoLogoutModalFormsCount();
    // Waits while the program is minimised. False: the dialog is not to open at all, because "czekac" was cleared or
    // the program ends.
    static bool WaitForAppRestoreBeforeShowingModalForm(TForm* okno,
                                                        const std::function<void(bool& czekac)>& keepWaiting);

    // Automatic lock and logout: ui/auto_logout.cpp
    // After the login BeginAutoLogout; then CheckAutoLogout on the program's timer. When it answers true, or UserLogout
    // does, ContinueAutoLogout on the timer until it answers false, also once more when the program's last window has
    // closed: "zamkniete" then tells the program to log out. Until somebody has logged in, keys and clicks reach only
    // what a window asks while it is being closed, and what the program opens in the handler that "zamkniete" told.
    // A window that a timer opens meanwhile may come back as cancelled though nobody has seen it: a handler that
    // repeats it until somebody answers hangs the program. When a window stays open, the next CheckAutoLogout locks the
    // program again. EndAutoLogout goes before a login window of the program's own. Both set Application.OnMessage: the
    // program sets its own handler after BeginAutoLogout.
    static void BeginAutoLogout(TSLVBazaDanych* baza, bool zNadrzednym, bool = false);
    static void EndAutoLogout();
    static bool CheckAutoLogout(TSLVBazaDanych* baza, bool zNadrzednym, bool = false);
    static bool UserLogout(TSLVBazaDanych* baza, bool zNadrzednym, bool = false);    // the user takes a break
    static bool ContinueAutoLogout(bool& zamkniete);
    static bool AutoLogoutInProgress();
    static void OnAnyUserActivity();
    static void OnUserChanged(const TSLVBazaDanych* baza);    // somebody has logged in: the logout there is over
    static void ShowAutoLogoutParams(TSLVBazaDanych* baza, bool zNadrzednym, bool narzucone, bool wartosc);

    // The lock screen: true when the user came back. Without one nothing is ever locked.
    static std::function<bool(TSLVBazaDanych* baza, bool automatyczna, int proby, int sekundy)> OnEkranBlokady;
    // Changes the settings; true when they are to be stored.
    static std::function<bool(TSLVAutoLogoutParams* parametry, bool mozeZmieniac, bool zNadrzednym, bool narzucone)>
        OnUstawieniaAutoLogout;

    TMPicList* const PicList_SmallButtons;
    TMExceptionDialog* const ExDlg;

private:
    struct TMsgBoxThreadHook {
        uint32_t ThreadId;
        TOnMsgBox OnMsgBox;
    };

    void OnMsgBox(int& wynik, const AnsiString& tekst, const AnsiString& tytul, int flagi);
    bool Zablokuj(TSLVBazaDanych* baza, bool zNadrzednym, bool automatycznie);
    bool CzyBezczynnosc(TSLVBazaDanych* baza, bool zNadrzednym);
    bool CzyMoznaZablokowac();
    void ZakonczWylogowanie();

    TCriticalSection FLock;    // guards all below; never held while a window is open
    std::vector<TMsgBoxThreadHook> FMsgBoxThreads;
    std::vector<TAutoLogoutModalForm> FModalForms;
    bool FAutoLogout = false;    // between BeginAutoLogout and EndAutoLogout
    bool FLogoutInProgress = false;
    const TSLVBazaDanych* FBazaWylogowana = nullptr;    // whose user was the latest not to come back
    TSLVAutoLogoutParams FAutoLogoutParams;
    uint32_t FLastActivity = 0, FLastParamsRead = 0;    // ticks: the machine's clock may be set
    uint32_t FAutoLogoutThreadId = 0;
};

inline namespace slvdb {

extern TDmSLVDBGraphEnvResources* DmSLVDBGraphEnvResources;    // the one instance, or null

}    // namespace slvdb
