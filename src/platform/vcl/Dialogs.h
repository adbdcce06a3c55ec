#pragma once
#include <deque>

#include "rtl/Exceptions.h"
#include "vcl/Controls.h"

// The user's choice of a file that exists. TMFile takes its name; for the standard library it goes through Files::Native.
class TOpenDialog : public TComponent {
    RTL_CLASS(TOpenDialog, TComponent)
    explicit TOpenDialog(TComponent* owner) : TComponent(owner) {}
    AnsiString Title, FileName;                     // the chosen file; at first the one to start from
    AnsiString Filter;                              // "Bitmapy|*.bmp|Wszystkie|*.*"
    AnsiString DefaultExt;                          // "bmp": a typed "tapeta" finds "tapeta.bmp"
    bool Execute();                                 // false when the user gave up
};

class TMFolderDialog : public TComponent {
    RTL_CLASS(TMFolderDialog, TComponent)
    explicit TMFolderDialog(TComponent* owner) : TComponent(owner) {}
    AnsiString Title, Folder;                       // the chosen folder; at first the one to start from
    bool Execute();
};

// While in use it shows every error that EMException::ShowExceptionNow reports, and remembers the latest ones. Errors that
// come while its window is in front, as from a timer, only join those: one window tells them all.
class TMExceptionDialog : public TComponent {
    RTL_CLASS(TMExceptionDialog, TComponent)
    explicit TMExceptionDialog(TComponent* owner) : TComponent(owner) {}
    ~TMExceptionDialog() override { SetUsed(false); }
    void SetUsed(bool used);
    void Forget() { FErrors.clear(); }              // another user is to come

    enum : int { HasEarlier = 0x100000, HasLater = 0x1000000 };
    // Texts of one remembered error: 0 is the one in the window, or else the latest; higher positions are earlier ones,
    // lower ones have joined since. A wrong one is corrected.
    // The flags hold its icon, as EMException::MacIcon numbers them, and whether there are neighbours.
    void ShowSingleError(int& position, AnsiString& caption, AnsiString& message, AnsiString& details,
                         int& flags) const;

    // x and y: the middle of the new window. A handler that shows the error clears the last argument.
    std::function<void(TObject* sender, int& x, int& y, const EMException* error, bool& show)> OnDlgShow;
    TNotifyEvent OnJoined;                          // there is one more behind the error in the window

private:
    struct TError {
        AnsiString Caption, Message, Details;
        int Icon;
        bool operator==(const TError&) const = default;
    };
    void Show(const Exception& error);
    bool Join(const TError& error);                 // false: it needs a window of its own
    void Remember(const TError& error);
    int GetLater() const { return FShown ? FCount - FShown : 0; }
    static TError Describe(const Exception& error);

    std::deque<TError> FErrors;                     // the latest first
    int FCount = 0;                                 // of all errors so far
    int FShown = 0, FBelow = 0;                     // the error in the window, by that count, and the windows below; 0: none
    bool FUsed = false;
};
