// Keys and clicks that come before their window.
//
// Hands are faster than windows. What is pressed while a window is being made, or while another one closes, waits here.
// Then the window on top gets it, one by one, since each key may open or close another window.
//
//     The window that follows                        gets of what was pressed before it was there
//     ---------------------------------------------  --------------------------------------------------------------
//     was opened by a key or a click, or has been    all, in order
//       below the one that closes
//     tells or asks something, shows work, wants a   nothing
//       password, or comes by itself, as on a timer
//     follows one that wants a password, or shows    nothing that was typed there
//       work
//     is below work that a timer has begun           all that was pressed until people could see the work; nothing
//                                                    when it asks something; behind a code of the reader, once the
//                                                    program has asked for that
//     whichever                                      the command that has opened it once more, pressed because nothing
//                                                    was to be seen yet: only with what is typed right behind it
//
// Half a text is worse than none: it would be stored as a whole one. So a text that has lost a part, or its window, is
// dropped until its keys pause, with a beep. So is a number typed at a message, with the Enter behind it: somebody scans on,
// and hasn't seen it. And so is a text that begins like the password right before it: whoever feels that he has mistyped
// that one types it again at once, and it would stand in his document.
//
// Each key and click is offered to Takes as it comes. Give hands out what waits, from the loop of the window on top, and
// ShowModal tells of each window by Opens, Opened and Closed.
//
// Its tests stand with the windows that need it: ./run-tests -R 'vcl|FSlvDBPg|FSlvMBox|auto_logout|FSLVALgO|FSLVDBRd'
#pragma once
#include <QKeyEvent>
#include <QPointer>
#include <QWidget>
#include <deque>
#include <memory>

class TForm;

inline namespace vcl {

inline bool IsModifier(const QKeyEvent& press)
{
    return (press.key() >= Qt::Key_Shift && press.key() <= Qt::Key_Alt) || press.key() == Qt::Key_AltGr;
}

class TEarlyInput {
public:
    bool Takes(const QObject& receiver, const QEvent& event);      // else its window may have it now
    bool Give();                                    // the next one to the window on top; false when there is none

    // Around each window: before it is shown, as soon as it is (awaited: by a key, a click or main), and once it has gone.
    void Opens(bool awaited);
    void Opened(const TForm& form, bool awaited);
    void Closed(const TForm& form);
    void Drop();                                    // all that was pressed until now
    bool GetReleaseWaits() const;                   // that of the mouse button whose press was given just now
    // For the next window, before the toolkit hands it to another one; true: as soon as the one on top has the keyboard.
    void Collect(bool waits);

    // What a key has done that a window got: it counts as a command until it turns out to type, or to go on to another
    // field.
    void Command(int key);
    void Type();

private:
    struct TEarly {
        QPointer<const QObject> Window;             // that a click was aimed at
        std::unique_ptr<QEvent> Event;
        uint32_t At;
        bool Again;                                 // so far, the latest command has only been pressed once more
    };
    static const QKeyEvent& Press(const TEarly& early) { return static_cast<const QKeyEvent&>(*early.Event); }
    bool TakesKey(const QObject& window, const QKeyEvent& key);
    bool IsRest(const QKeyEvent& press);
    bool IsPassword(const QKeyEvent& press);
    void Lose(const QKeyEvent& press, uint32_t at);
    bool AwaitsAnother();
    bool IsBehindCode(uint32_t at) const;
    void DropKeys();
    void EndText();

    std::deque<TEarly> FWaiting;
    bool FCollecting = false;
    bool FElsewhere = false;                        // another program had the keyboard until this window came
    bool FForField = false;                         // the latest key, sent to a list that had closed by then
    int FCommand = 0;                               // the latest key, or a click; 0: it typed
    uint32_t FTyped = 0;                            // the latest key of a text, and the window that it belongs to
    QPointer<const QWidget> FTypedIn;               // null: it has lost a part
    uint64_t FLatestLost = 0;                       // key, by the desktop's clock
    QString FFirst;                                 // letter of the field that was written in last
    uint32_t FCode = 0;                             // CodeAwaited at the last look: each code has a time of its own
    uint32_t FAsksSince = 0;                        // when the work ended that kept the program from it; 0: not yet
    uint32_t FPasswordGone = 0;                     // when a window that wanted a password has closed, and what it covered
    QPointer<const QWidget> FUncovered;
};
inline TEarlyInput EarlyInput;

}    // namespace vcl
