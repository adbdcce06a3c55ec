#include "vcl/EarlyInput.h"

#include <QAbstractEventDispatcher>
#include <QCoreApplication>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QLineEdit>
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
           event.type() == QEvent::Close;
}

static bool AsksPassword(const TForm& form)
{
    const auto fields = form.GetWidget()->findChildren<QLineEdit*>();
    return std::ranges::any_of(fields, [](const QLineEdit* field) { return field->echoMode() != QLineEdit::Normal; });
}

static bool KeepsToItself(const TForm& form) { return form.ShowsWork || AsksPassword(form); }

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
            Lose(static_cast<const QKeyEvent&>(event));
        return true;
    }
    if (event.type() == QEvent::TouchBegin)         // the toolkit makes a click of it
        return false;
    if (FGivenTo && !FCollecting && event.spontaneous() && QGuiApplication::modalWindow() != FGivenTo)
        FWaiting.clear();                           // a question of the toolkit's has opened, whose loop gives nothing
    if (!receiver.isWindowType())
        return FCollecting;
    if (event.type() == QEvent::KeyPress || event.type() == QEvent::KeyRelease)
        return TakesKey(receiver, static_cast<const QKeyEvent&>(event));
    if (IsClick(event)) {
        if (AwaitsAnother())                        // he has looked
            FWaiting.clear();
        FCommand = aClick;
        EndText();
        if (FCollecting)
            FWaiting.push_back({&receiver, std::unique_ptr<QEvent>(event.clone()), Ticks(), false});
    }
    return FCollecting;
}

// The toolkit hands out all waiting keys in one go, to the window that had the focus then. Those behind the key that
// opens or closes a window are for the next one.
bool TEarlyInput::TakesKey(const QObject& window, const QKeyEvent& key)
{
    const auto* form = dynamic_cast<const TForm*>(ControlOf(QWidget::find(static_cast<const QWindow&>(window).winId())));
    const bool press = key.type() == QEvent::KeyPress;
    if (AwaitsAnother() && press && !FCollecting &&
        key.timestamp() > static_cast<const QKeyEvent&>(*FWaiting.back().Event).timestamp() + blindness)
        FWaiting.clear();                           // it was pressed long before its window came
    const bool first = FWaiting.empty() || FWaiting.back().Again;
    const bool early = FCollecting || (form && form->GetModalResult()) || (!FWaiting.empty() && key.spontaneous());
    if (key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_Alt)
        return early;                               // the keys pressed with them tell of them
    if (!early)
        return press && (IsRest(key) || IsPassword(key));
    if (first && (!press || key.isAutoRepeat()))    // held since the window before
        return true;
    // A letter or a digit is no command: it goes on with a text.
    const bool text = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) && !key.text().isEmpty() &&
                      key.text()[0].isLetterOrNumber();
    FWaiting.push_back({nullptr, std::unique_ptr<QEvent>(key.clone()), Ticks(),
                        first && FCommand && key.key() == FCommand && !text});
    return true;
}

// Of a text that has lost a part, or was begun in another window. Only a password may begin right behind one of those.
bool TEarlyInput::IsRest(const QKeyEvent& press)
{
    const TForm* top = Application.GetActiveForm();
    if (!top || FTypedIn == top->GetWidget() || Ticks() - FTyped >= pauseOfText || (FTypedIn && KeepsToItself(*top)))
        return false;
    Lose(press);
    return true;
}

bool TEarlyInput::IsPassword(const QKeyEvent& press)
{
    const TForm* top = Application.GetActiveForm();
    if (Ticks() - FPasswordGone >= pauseOfText || !top || KeepsToItself(*top))
        return false;
    FPasswordGone = Ticks() - pauseOfText;          // only the first key tells
    const bool again = !FFirst.isEmpty() && press.text() == FFirst;
    if (again)
        Lose(press);
    return again;
}

void TEarlyInput::Lose(const QKeyEvent& press)
{
    const bool types = !press.text().isEmpty() && press.text()[0].isPrint();
    if (FTypedIn)
        Application.Beep();                         // he may look at his keys
    if (types || press.key() != FCommand)           // whoever presses an arrow or F2 again and again has ended his text
        FTyped = Ticks();
    FTypedIn = nullptr;
    FCommand = press.key();
    const quint64 since = press.timestamp() - std::exchange(FLatestLost, press.timestamp());
    if (FCommand == Qt::Key_Return && since > 0 && since < 10)     // no hand, but a scanner: its next code is whole
        EndText();
}

void TEarlyInput::Command(int key)
{
    FBegins = FCommand;
    FCommand = key;
    EndText();
}

void TEarlyInput::Type(const QString& text)
{
    if (text.isEmpty() || !text[0].isPrint())       // such as BackSpace
        FFirst.clear();
    else if (FBegins || FFirst.isEmpty())
        FFirst = text;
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

bool TEarlyInput::Give()
{
    FCollecting = false;                            // a window has opened meanwhile, and needs them
    FGivenTo = nullptr;
    const TForm* top = Application.GetActiveForm();
    QWindow* window = QGuiApplication::modalWindow();              // also a dialog of the toolkit's own
    if (AwaitsAnother() || FWaiting.empty() || !window || (top && top->GetModalResult()))
        return false;
    const TEarly next = std::move(FWaiting.front());
    FWaiting.pop_front();
    const TSubstitute giving(FGivenTo, window);
    if (!IsClick(*next.Event) || next.Window == window)            // else what was clicked is no longer there
        QCoreApplication::sendEvent(window, next.Event.get());
    return true;
}

// Keys looked at before the window has the focus are lost.
void TEarlyInput::Collect(bool waits)
{
    auto* events = QAbstractEventDispatcher::instance();
    const QPointer<const QWindow> top = waits ? QGuiApplication::modalWindow() : nullptr;
    const uint32_t since = Ticks();
    while (top && QGuiApplication::focusWindow() != top && !(top->windowStates() & Qt::WindowMinimized) &&
           Ticks() - since < patience)
        if (!events->processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::X11ExcludeTimers))
            Pause(1);
    const TSubstitute all(FCollecting, true);
    events->processEvents(QEventLoop::X11ExcludeTimers);
}

void TEarlyInput::DropKeys()
{
    const auto key = [](const TEarly& early) { return !IsClick(*early.Event); };
    if (std::ranges::any_of(FWaiting, key)) {
        FTyped = FWaiting.back().At;
        FTypedIn = nullptr;
    }
    std::erase_if(FWaiting, key);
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
    if (const TForm* top = Application.GetActiveForm(); top && KeepsToItself(*top))
        DropKeys();
}

void TEarlyInput::Opened(const TForm& form, bool awaited)
{
    const bool own = KeepsToItself(form), message = form.IsMessage;
    Collect(!form.ShowsWork);                       // a handler may destroy the window
    if (awaited && FTypedIn)
        EndText();
    if (!awaited && !message && !own && Ticks() - Application.KeyPressed < pauseOfText) {
        FTyped = Application.KeyPressed;            // what follows a command was for the window before, too
        FTypedIn.clear();
    }
    if (!awaited || message || own || Application.GetLocked())
        DropKeys();
}

void TEarlyInput::Closed(const TForm& form)
{
    const bool password = AsksPassword(form), own = KeepsToItself(form), message = form.IsMessage;
    const QWidget* window = form.GetWidget();
    if (own)
        Drop();
    if (password)
        FPasswordGone = Ticks();
    if (FTypedIn == window) {
        if (password && !FCommand)
            FTyped = Ticks();                       // he has typed on behind it, and sees only now that its window is gone
        own || message ? FTypedIn.clear() : EndText();
    }
    Collect(true);
}
