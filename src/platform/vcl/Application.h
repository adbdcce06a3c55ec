#pragma once
#include <exception>

#include "vcl/Controls.h"

inline namespace rtl { template <class T> class TSubstitute; }

// The program as the desktop sees it. The first form starts it; a program that shows no window never does.
class TApplication {
public:
    std::function<void(std::exception_ptr error)> OnException;    // from event handlers; empty: EMException shows it
    std::function<void(unsigned message)> OnMessage;              // keys and mouse, before anybody else
    std::function<void(unsigned message)> OnActivity;             // the same and scanned codes, for the automatic lock alone
    std::function<void()> OnIdle;                                 // for tests: runs in place of waiting

    void HandleMessage();                           // one step of the loop; waits when there is nothing to do
    // Draws what a closed window has covered. For work that then lets no event through; keys and mouse wait.
    void Redraw();
    void DropInput();                               // forgets them and clicks on the frame's X, on the main thread
    // While the program is locked, keys and clicks reach only windows that ask: what opens within a call of Ask, or in
    // answer to an event of such a window, and messages and work of code that ran before the lock, as when a document
    // has closed. What the program opens by itself, as on a timer, waits behind those; dialogs for files don't open, and
    // a logout cancels those that are.
    enum TLock { lkOpen, lkPassword, lkClosing };   // the user is to come back; he did not, and his windows close
    void SetLock(TLock lock);
    TLock GetLock() const { return FLock; }
    bool GetLocked() const { return FLock != lkOpen; }
    int GetLogouts() const { return FLogouts; }     // so far
    void EndClosing();                              // the logout is over; a lock that waits for a password stays
    void Ask(const std::function<void()>& call);
    void AskFromNowOn() { FMayAsk = maAll; }        // until the handler that runs now has ended
    // Held while an event is handled: which of the windows that it opens may ask? A timer's event belongs to the
    // control that owns the timer. Null: it reaches none.
    enum TMayAsk { maNothing, maMessages, maAll };
    TSubstitute<TMayAsk> BeginEvent(const TControl* receiver);
    bool GetDropsInput() const;                     // is what is pressed now lost?
    void Terminate();                               // ends every modal loop
    bool GetTerminated() const { return FTerminated; }
    bool GetMinimized() const { return FMinimized; }
    void SetMinimized(bool minimized) { FMinimized = minimized; }   // the host tells how its main window is

    void Beep();
    uint32_t KeyPressed = 0;                        // when the latest one was, as Ticks() counts
    void CountAsInput();                            // the timer's handler that runs now answers the user, as behind a key
    uint32_t CodeAwaited = 0;                       // when that was read for which the program asks in vain; 0: none

    int GetModalFormCount() const { return static_cast<int>(FModalForms.size()); }
    TForm* GetActiveForm() const { return FModalForms.empty() ? nullptr : FModalForms.back(); }
    TForm* GetShownForm() const;                    // the same, but for a timer's work that nothing shows yet

    void Start();
    void Stop();                                    // at the end of main, after the last form
    bool GetHasScreen();                            // false: forms can be made and measured but not shown

    // Every call from the toolkit into our code goes through here: no exception may cross the toolkit.
    void Guard(const std::function<void()>& call) noexcept;

private:
    friend class TForm;
    std::vector<TForm*> FModalForms;
    bool FTerminated = false, FMinimized = false;
    TLock FLock = lkOpen;
    int FLogouts = 0;
    TMayAsk FMayAsk = maMessages;
};

inline namespace vcl {

extern TApplication Application;

// The main screen. Its size is known from any thread, also before a window was made.
namespace Screen {
int GetWidth();
int GetHeight();
bool GetBusy();                                     // is the cursor an hourglass?
void SetBusy(bool busy);                            // from any thread; windows opened later get an arrow
}

}    // namespace vcl

// Calls OnTimer again and again on the main thread, also inside a modal loop that its handler opened.
class TTimer : public TComponent {
    RTL_CLASS(TTimer, TComponent)
    explicit TTimer(TComponent* owner) : TComponent(owner) {}
    ~TTimer() override { SetEnabled(false); }
    bool GetEnabled() const;
    void SetEnabled(bool enabled);                  // true starts the interval anew
    int GetInterval() const { return FInterval; }
    void SetInterval(int milliseconds);
    TNotifyEvent OnTimer;                           // may stop, restart or destroy the timer

    // For a clock that tests move by hand.
    static bool GetNextDue(uint32_t& ticks);        // false when no timer runs
    static void FireDue();

private:
    int FInterval = 1000;
    bool FAnswers = false;                          // started by a key or a click: the window that it opens is awaited
};
