#include "vcl/EarlyInput.h"

#include <QAbstractButton>
#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QThread>
#include <QTimer>
#include <QWindow>
#include <algorithm>

#include "rtl/Seams.h"
#include "vcl/Forms.h"
#include "vcl/Toolkit.h"

constexpr int aClick = -1;                          // in place of a key
// Milliseconds: after which a text has ended, after which nobody goes on without having looked, for the desktop's answer.
constexpr uint32_t pauseOfText = 500, blindness = 250, patience = 300;

static bool IsClick(const QEvent& event)
{
    return event.type() == QEvent::MouseButtonPress || event.type() == QEvent::MouseButtonDblClick ||
           event.type() == QEvent::MouseButtonRelease || event.type() == QEvent::Close;
}

// Other controls act when they are pressed. There a late release would repeat an arrow or close a list.
static bool LetsButtonGo(const QEvent& event)
{
    if (event.type() != QEvent::MouseButtonRelease)
        return false;
    const QPoint place = static_cast<const QMouseEvent&>(event).globalPosition().toPoint();
    const auto* button = qobject_cast<const QAbstractButton*>(QApplication::widgetAt(place));
    return button && button->isDown() && !button->autoRepeat();
}

static bool Types(const QKeyEvent& press) { return !press.text().isEmpty() && press.text()[0].isPrint(); }

static bool IsCommand(const QKeyEvent& press)
{
    return press.key() == Qt::Key_Escape || (press.key() >= Qt::Key_F1 && press.key() <= Qt::Key_F35);
}

static bool AsksPassword(const TForm& form)
{
    const auto fields = form.GetWidget()->findChildren<QLineEdit*>();
    return std::ranges::any_of(fields, [](const QLineEdit* field) { return field->echoMode() != QLineEdit::Normal; });
}

static bool KeepsToItself(const TForm& form) { return form.ShowsWork || AsksPassword(form); }

static bool IsWork(const TForm* form) { return form && form->ShowsWork; }
static bool IsUnasked(const TForm* form) { return form && form->GetUnasked(); }

// Above work that isn't shown until people would wonder: they still write in the window below it. But it may ask by a
// dialog of the toolkit's own, and such a dialog may ask, too, in a loop that gives nothing.
static bool KeysWaitBelow(const TForm* form)
{
    const QWindow* front = QGuiApplication::modalWindow();
    return form && form->GetUnseen() && !QThread::currentThread()->loopLevel() &&
           (!front || front->transientParent() != form->GetWidget()->windowHandle());
}

static const QWidget* TopWidget()
{
    const TForm* top = Application.GetActiveForm();
    return top ? top->GetWidget() : nullptr;
}

// ---- What comes

bool TEarlyInput::Takes(const QObject& receiver, const QEvent& event)
{
    if (Application.GetDropsInput()) {
        if (event.type() == QEvent::KeyPress)
            Lose(static_cast<const QKeyEvent&>(event), Ticks());
        return true;
    }
    if (!FCollecting && event.spontaneous() && QThread::currentThread()->loopLevel() > 0)
        FWaiting.clear();                           // a question of the toolkit's has opened, whose loop gives nothing
    const TForm* top = Application.GetActiveForm();
    const bool touch = event.type() == QEvent::TouchBegin;         // the toolkit makes a click of it
    const bool click = touch || (IsClick(event) && event.spontaneous() && receiver.isWindowType());
    // Given before the keys that wait, a click would take the focus from them.
    const bool behind = click && (!FWaiting.empty() || (LetsButtonGo(event) && IsBehindCode(Ticks()))) &&
                        !AwaitsAnother() && !IsUnasked(top);
    const bool early = FCollecting || behind || KeysWaitBelow(top);
    if (touch)
        return early && receiver.isWidgetType();
    if (!receiver.isWindowType())
        return early;
    if (event.type() == QEvent::ShortcutOverride)   // comes before each press
        return (FForField = !static_cast<const QWindow&>(receiver).isVisible()) || early;
    if (event.type() == QEvent::KeyPress || event.type() == QEvent::KeyRelease)
        return TakesKey(receiver, static_cast<const QKeyEvent&>(event));
    if (IsClick(event)) {
        const auto& list = static_cast<const QWindow&>(receiver);
        if (list.type() == Qt::Popup && !list.isVisible() && event.isPointerEvent()) {     // it has closed meanwhile
            const auto& click = static_cast<const QMouseEvent&>(event);
            const QPointF place = click.globalPosition();
            const auto* text = qobject_cast<const QLineEdit*>(QApplication::widgetAt(place.toPoint()));
            if (text && text->hasFocus()) {         // its own field, which it never covers
                QWindow* window = text->window()->windowHandle();
                const auto make = [&] {
                    return std::make_unique<QMouseEvent>(click.type(), window->mapFromGlobal(place), place, click.button(),
                                                         click.buttons(), click.modifiers());
                };
                FWaiting.push_back({window, make(), Ticks(), false});
                make();                             // the toolkit writes the next event's place into the latest one
            } else if (FCommand != aClick) {        // by a key: what he types next is for the field that he meant to click
                FTyped = Ticks();
                FTypedIn.clear();
            }
            return true;
        }
        if (AwaitsAnother())                        // he has looked
            FWaiting.clear();
        FCommand = aClick;
        EndText();
        if (early)
            FWaiting.push_back({&receiver, std::unique_ptr<QEvent>(event.clone()), Ticks(), false});
    }
    return early;
}

// The toolkit hands out all waiting keys in one go, to the window that had the focus then. Those behind the key that
// opens or closes a window are for the next one.
bool TEarlyInput::TakesKey(const QObject& window, const QKeyEvent& key)
{
    const auto* form = dynamic_cast<const TForm*>(ControlOf(QWidget::find(static_cast<const QWindow&>(window).winId())));
    const TForm* top = Application.GetActiveForm();
    const bool press = key.type() == QEvent::KeyPress, unasked = IsUnasked(top);
    const bool behindCode = IsBehindCode(Ticks());
    if (AwaitsAnother() && press && !FCollecting && key.timestamp() > Press(FWaiting.back()).timestamp() + blindness)
        FWaiting.clear();                           // it was pressed long before its window came
    const bool first = FWaiting.empty() || FWaiting.back().Again;
    const bool closed = FForField && !static_cast<const QWindow&>(window).isVisible();
    const bool early = FCollecting || closed || (form && form->GetModalResult()) || KeysWaitBelow(top) ||
                       ((!FWaiting.empty() || behindCode) && key.spontaneous() && !unasked);
    if (IsModifier(key))                            // the keys pressed with it tell of it
        return early;
    if (!early)
        return press && (IsRest(key) || IsPassword(key));
    if (!press || (first && key.isAutoRepeat()))    // held since the window before
        return true;
    if (IsCommand(key) && !FWaiting.empty() && !IsClick(*FWaiting.back().Event) &&
        key.key() == Press(FWaiting.back()).key() && key.timestamp() > Press(FWaiting.back()).timestamp() + blindness)
        return true;                                // he has looked, and nothing was to be seen yet
    // A letter or a digit is no command: it goes on with a text.
    const bool text = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) && !key.text().isEmpty() &&
                      key.text()[0].isLetterOrNumber();
    FWaiting.push_back({nullptr, std::unique_ptr<QEvent>(key.clone()), Ticks(),
                        first && !unasked && !behindCode && FCommand && key.key() == FCommand && !text});
    return true;
}

// Of a text that has lost a part, or was begun in another window. Only a password may begin right behind one of those. A
// number is no answer to a message: somebody scans on, and hasn't seen it.
bool TEarlyInput::IsRest(const QKeyEvent& press)
{
    const TForm* top = Application.GetActiveForm();
    if (!top)
        return false;
    const TWinControl* control = WinControlOf(QApplication::focusWidget());
    const bool scanned = top->IsMessage && !(control && control->TakesTyping()) && !press.text().isEmpty() &&
                         press.text()[0].isDigit();
    // Such as Return, pressed again once he has looked. A text behind a lost Tab would get into the field before it.
    const bool again = press.key() == FCommand && !Types(press);
    const bool looked = again && press.timestamp() >= FLatestLost + blindness;
    const bool rest = FTypedIn != top->GetWidget() && !looked && Ticks() - FTyped < (again ? blindness : pauseOfText) &&
                      !(FTypedIn && KeepsToItself(*top));
    if (scanned || rest)
        Lose(press, Ticks());
    return scanned || rest;
}

// Right behind a window that wanted a password, until he types something else: that once more, or what has confirmed it.
// Nobody has seen yet what was behind that window, so he answers no question there either.
bool TEarlyInput::IsPassword(const QKeyEvent& press)
{
    const TForm* top = Application.GetActiveForm();
    if (Ticks() - FPasswordGone >= pauseOfText || !top || KeepsToItself(*top))
        return false;
    const bool blind = FUncovered == top->GetWidget() && (top->IsMessage || (IsCommand(press) && press.key() == FCommand));
    const bool again = blind || (!FFirst.isEmpty() && press.text() == FFirst);
    if (again)
        Lose(press, Ticks());
    else
        FPasswordGone = Ticks() - pauseOfText;
    return again;
}

void TEarlyInput::Lose(const QKeyEvent& press, uint32_t at)
{
    if (Types(press) || press.key() != FCommand)    // whoever presses an arrow or F2 again and again has ended his text
        FTyped = at;
    FTypedIn = nullptr;
    FCommand = press.key();
    const quint64 since = press.timestamp() - std::exchange(FLatestLost, press.timestamp());
    if (since >= pauseOfText)
        Application.Beep();                         // he may look at his keys
    const TForm* top = Application.GetActiveForm();
    if (FCommand == Qt::Key_Return && since > 0 && since < 10 && !(top && top->IsMessage))
        EndText();                                  // no hand, but a scanner: its next code is whole
}

void TEarlyInput::Command(int key)
{
    if (const auto* field = qobject_cast<QLineEdit*>(QApplication::focusWidget()); field && !field->text().isEmpty())
        FFirst = field->text()[0];
    FCommand = key;
    EndText();
}

void TEarlyInput::Type()
{
    FCommand = 0;
    FTyped = Ticks();
    FTypedIn = TopWidget();
}

void TEarlyInput::EndText() { FTyped = Ticks() - pauseOfText; }

// ---- Who gets it

// Who goes on with another key before he can have seen the window meant both.
bool TEarlyInput::AwaitsAnother()
{
    if (!FWaiting.empty() && FWaiting.back().Again && Ticks() - FWaiting.back().At > blindness)
        FWaiting.clear();
    return !FWaiting.empty() && FWaiting.back().Again;
}

// Work keeps the program from getting a code. What is typed behind that, such as a quantity, is for the window that it
// then opens, unless it asks no more.
bool TEarlyInput::IsBehindCode(uint32_t at) const
{
    const uint32_t code = Application.CodeAwaited;
    return code && static_cast<int32_t>(at - code) > 0 && !IsWork(Application.GetActiveForm()) &&
           (!FAsksSince || Ticks() - FAsksSince < pauseOfText);
}

bool TEarlyInput::Give()
{
    FCollecting = false;                            // a window has opened meanwhile, and needs them
    const TForm* top = Application.GetActiveForm();
    QWindow* window = QGuiApplication::modalWindow();              // also a dialog of the toolkit's own
    if (std::exchange(FCode, Application.CodeAwaited) != Application.CodeAwaited)
        FAsksSince = 0;
    if (FCode && !FAsksSince && !IsWork(top)) {
        FAsksSince = Ticks();
        QTimer::singleShot(pauseOfText + 50, [] {});               // wakes the loop when nothing else does
    }
    if (AwaitsAnother() || FWaiting.empty() || !window || (top && top->GetModalResult()) || IsUnasked(top) ||
        IsBehindCode(FWaiting.front().At))
        return false;
    const TEarly next = std::move(FWaiting.front());
    FWaiting.pop_front();
    if (const QWidget* list = QApplication::activePopupWidget(); list && next.Window == list->windowHandle())
        window = list->windowHandle();
    if (!IsClick(*next.Event) || next.Window == window)            // else what was clicked is no longer there
        QCoreApplication::sendEvent(window, next.Event.get());
    return true;
}

bool TEarlyInput::GetReleaseWaits() const
{
    return !FWaiting.empty() && FWaiting.front().Event->type() == QEvent::MouseButtonRelease;
}

// Keys looked at before the window has the focus are lost.
void TEarlyInput::Collect(bool waits)
{
    auto* events = QAbstractEventDispatcher::instance();
    const QPointer<const QWindow> top = waits ? QGuiApplication::modalWindow() : nullptr;
    const uint32_t since = Ticks();
    const auto awaited = [&] {
        return top && !QApplication::activePopupWidget() && QGuiApplication::focusWindow() != top &&
               !(top->windowStates() & Qt::WindowMinimized) && Ticks() - since < patience;
    };
    while (awaited()) {
        events->processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::X11ExcludeTimers);
        if (awaited())                              // Qt 6.8 always says that there were events
            Pause(1);
    }
    const TSubstitute all(FCollecting, true);
    events->processEvents(QEventLoop::X11ExcludeTimers);
}

void TEarlyInput::DropKeys()
{
    std::erase_if(FWaiting, [this](const TEarly& early) {
        if (IsClick(*early.Event))
            return false;
        Lose(Press(early), early.At);
        return true;
    });
}

void TEarlyInput::Drop()
{
    Collect(false);
    DropKeys();
    FWaiting.clear();
}

void TEarlyInput::Opens(bool awaited)
{
    Collect(awaited);
    FElsewhere = !awaited && Application.GetActiveForm() && !QGuiApplication::focusWindow();
    if (const TForm* top = Application.GetActiveForm(); top && KeepsToItself(*top) && !KeysWaitBelow(top))
        DropKeys();
}

void TEarlyInput::Opened(const TForm& form, bool awaited)
{
    const bool own = KeepsToItself(form), message = form.IsMessage;
    if (form.GetUnasked())
        return Collect(true);
    Collect(!form.ShowsWork);                       // a handler may destroy the window
    if (awaited && FTypedIn && !message)            // nobody types for a message
        EndText();
    if (FElsewhere || (!awaited && !message && !own && Ticks() - Application.KeyPressed < pauseOfText)) {
        // What follows a command was for the window before, too. Letters to another program go on here.
        FTyped = FElsewhere ? Ticks() : Application.KeyPressed;
        FTypedIn.clear();
        FCommand = 0;
    }
    if (!awaited)
        FUncovered = form.GetWidget();              // nobody has seen this one either
    if (!awaited || message || own || Application.GetLocked())
        DropKeys();
}

void TEarlyInput::Closed(const TForm& form)
{
    if (form.GetUnasked())
        return Collect(true);
    const bool password = AsksPassword(form), own = KeepsToItself(form), message = form.IsMessage;
    const QWidget* window = form.GetWidget();
    const QObject* gone = window->windowHandle();
    if (own)
        Drop();
    if (password) {
        FPasswordGone = Ticks();
        FUncovered = TopWidget();
    }
    if (FTypedIn == window) {
        if (password && !FCommand)
            FTyped = Ticks();                       // he has typed on behind it, and sees only now that its window is gone
        own || message ? FTypedIn.clear() : EndText();
    }
    Collect(true);
    // It may be shown again, and what was clicked there has gone.
    std::erase_if(FWaiting, [gone](const TEarly& early) { return early.Window == gone; });
}
