// Tests of windows include this. It sets up fonts, a screen and a clock that needs no waiting.
#pragma once
#include <deque>

#include "rtl/Dates.h"
#include "rtl/Exceptions.h"
#include "vcl/Application.h"
#include "vcl/Forms.h"
#include "vcl/StatusBar.h"
#include "wsparcie/wsparcie.h"

// Acts as the user. Steps run one by one, each when the innermost modal loop has nothing left to do.
class TDriver {
public:
    using TStep = std::function<void(TForm& form)>;

    TDriver();
    ~TDriver();
    TDriver(const TDriver&) = delete;

    TDriver& Then(TStep step, const char* window = "TForm");       // waits for a window of that class
    // Waits for a message box that says this, and presses its button of that name.
    TDriver& Answer(const AnsiString& button, const AnsiString& part = "");
    TDriver& Choose(const AnsiString& path);                       // in a dialog for files or printing; empty: gives up
    TDriver& InDialog(std::function<void()> step);                 // waits for such a dialog; keys then go there
    TDriver& Wait(int milliseconds);                               // timers and threads go on meanwhile

    // To the window that has the keyboard; all keys take the road of real ones.
    void Key(TShortCut key) { Hold(key, 0); }
    void Keys(const std::vector<TShortCut>& keys);                 // one after the other
    void KeysAhead(const std::vector<TShortCut>& keys);            // pressed before the program has seen the first one
    void Hold(TShortCut key, int repeats);                         // pressed until it has been repeated so often
    void Type(const char* utf8);                                   // any letters, also such as no shop's text can hold
    void Type(const AnsiString& text) { Type(text.Utf8().c_str()); }
    void TypeAhead(const char* utf8);                              // the program is busy: it sees them when it next looks
    // A key that types a letter of another alphabet. Its place is X11's number for it.
    static void Foreign(const char* letter, unsigned place, bool ctrl = false);
    void Paste(const char* utf8);                                  // with Ctrl+V; null: what the clipboard holds
    void Click(TControl& control);
    void Click(TMStatusButton& button);
    void Press(TControl& control);                                 // the mouse button, until Release
    void Release(TControl& control);
    void ClickAgain(TControl& control);                            // what a double click does after the first one
    void ClickAgain(TMStatusButton& button);
    void TapAgain(TControl& control);                              // the same by finger
    void TapAhead(TControl& control);                              // a tap that the program sees when it next looks
    void ClickAhead(TShortCut key, TControl& control);             // a list is open: the key closes it before he sees that
    static void Turn(TControl& control);                           // the wheel, by one notch down
    void Pick(const AnsiString& entry);                            // by mouse, in the list or menu that is open
    static void Drag(TForm& form, int left, int top, int width, int height);       // the window and its edges
    void Close();                                                  // with the button in its frame
    static void LeaveProgram();                                    // the keyboard is with another one until a window opens
    static void Picture(TForm& form, const std::string& path);     // saves it as PNG
    static AnsiString Heard(TControl& control);                    // what a screen reader calls it
    static int CountWidgets();                                     // that the toolkit holds

    std::vector<AnsiString> Errors;                                // from event handlers and the toolkit
    size_t GetStepsLeft() const { return FSteps.size(); }

private:
    bool DoStep();

    std::deque<std::pair<AnsiString, TStep>> FSteps;
    uint32_t FResume = 0;                                          // when Wait ends
    bool FWaiting = false;
};

testing::Environment* NewWindowEnvironment();
inline testing::Environment* const windowEnvironment = testing::AddGlobalTestEnvironment(NewWindowEnvironment());
