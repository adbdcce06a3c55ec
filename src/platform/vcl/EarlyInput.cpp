#include "vcl/EarlyInput.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QThread>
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

static bool Types(const QKeyEvent& press) { return !press.text().isEmpty() && press.text()[0].isPrint(); }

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
        return FCollecting && receiver.isWidgetType();             // which would take the focus
    if (!FCollecting && event.spontaneous() && QThread::currentThread()->loopLevel() > 0)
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
    const bool held = press && FHeld.Repeats(key);
    if (!press && key.spontaneous())
        FHeld.Release(key);
    if (AwaitsAnother() && press && !FCollecting &&
        key.timestamp() > static_cast<const QKeyEvent&>(*FWaiting.back().Event).timestamp() + blindness)
        FWaiting.clear();                           // it was pressed long before its window came
    const bool first = FWaiting.empty() || FWaiting.back().Again;
    const bool early = FCollecting || (form && (form->GetModalResult() || IsUnnoticed(*form))) ||
                       (!FWaiting.empty() && key.spontaneous() && !(form && FUnasked && form->ShowsWork));
    if (IsModifier(key))                            // the keys pressed with it tell of it
        return early;
    if (!early)
        return press && (IsRest(key) || IsPassword(key));
    if (first && (!press || held))                  // since the window before
        return true;
    // During work that nobody sees: he has looked, and presses the command once more.
    if (FUnasked && press && (key.key() == Qt::Key_Escape || (key.key() >= Qt::Key_F1 && key.key() <= Qt::Key_F35))) {
        const auto latest = std::find_if(FWaiting.rbegin(), FWaiting.rend(),
                                         [](const TEarly& early) { return early.Event->type() == QEvent::KeyPress; });
        if (latest != FWaiting.rend()) {
            const auto& before = static_cast<const QKeyEvent&>(*latest->Event);
            if (before.key() == key.key() && key.timestamp() > before.timestamp() + blindness)
                return true;
        }
    }
    // A letter or a digit is no command: it goes on with a text.
    const bool text = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) && !key.text().isEmpty() &&
                      key.text()[0].isLetterOrNumber();
    FWaiting.push_back({nullptr, std::unique_ptr<QEvent>(key.clone()), Ticks(),
                        first && !FUnasked && FCommand && key.key() == FCommand && !text});
    return true;
}

// Of a text that has lost a part, or was begun in another window. Only a password may begin right behind one of those. A
// number is no answer to a message: somebody scans on, and hasn't seen it.
bool TEarlyInput::IsRest(const QKeyEvent& press)
{
    const TForm* top = Application.GetActiveForm();
    const TWinControl* control = WinControlOf(QApplication::focusWidget());
    const bool unseen = top && top->IsMessage && !(control && control->TakesTyping()) && !press.text().isEmpty() &&
                        press.text()[0].isDigit();
    // Such as Return, pressed again once he has looked. A text behind a lost Tab would get into the field before it.
    const uint32_t pause = press.key() == FCommand && !Types(press) ? blindness : pauseOfText;
    if (!top || (!unseen && (FTypedIn == top->GetWidget() || Ticks() - FTyped >= pause ||
                             (FTypedIn && KeepsToItself(*top)))))
        return false;
    Lose(press);
    return true;
}

bool TEarlyInput::IsPassword(const QKeyEvent& press)
{
    const TForm* top = Application.GetActiveForm();
    if (Ticks() - FPasswordGone >= pauseOfText || !top || KeepsToItself(*top))
        return false;
    // Nobody has seen yet what was behind it: he has confirmed it twice, and answers no question.
    const bool blind = FUncovered == top->GetWidget() && (top->IsMessage || press.key() == FCommand);
    FPasswordGone = Ticks() - pauseOfText;          // only the first key tells
    const bool again = blind || (!FFirst.isEmpty() && press.text() == FFirst);
    if (again)
        Lose(press);
    return again;
}

void TEarlyInput::Lose(const QKeyEvent& press)
{
    if (Types(press) || press.key() != FCommand)           // whoever presses an arrow or F2 again and again has ended his text
        FTyped = Ticks();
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

// The window of work has no size until people would wonder.
bool TEarlyInput::IsUnnoticed(const TForm& form) const
{
    return FUnasked && form.ShowsWork && form.GetWidget()->height() <= 1;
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
    const TForm* top = Application.GetActiveForm();
    QWindow* window = QGuiApplication::modalWindow();              // also a dialog of the toolkit's own
    if (AwaitsAnother() || FWaiting.empty() || !window || (top && (top->GetModalResult() || (FUnasked && top->ShowsWork))))
        return false;
    const TEarly next = std::move(FWaiting.front());
    FWaiting.pop_front();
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
    const auto types = [&](const TEarly& early) {
        return key(early) && Types(static_cast<const QKeyEvent&>(*early.Event));
    };
    if (std::ranges::any_of(FWaiting, key)) {
        FTyped = FWaiting.back().At;
        FTypedIn = nullptr;
        if (std::ranges::none_of(FWaiting, types))
            FCommand = IsClick(*FWaiting.back().Event) ? aClick : static_cast<const QKeyEvent&>(*FWaiting.back().Event).key();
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
    if (const TForm* top = Application.GetActiveForm(); top && KeepsToItself(*top) && !IsUnnoticed(*top))
        DropKeys();
}

void TEarlyInput::Opened(const TForm& form, bool awaited)
{
    const bool own = KeepsToItself(form), message = form.IsMessage;
    if (form.ShowsWork && !awaited) {
        if (!FUnasked)                              // else another timer's work goes on below
            FUnasked = form.GetWidget();
        return Collect(true);
    }
    Collect(!form.ShowsWork);                       // a handler may destroy the window
    if (awaited && FTypedIn && !message)            // nobody types for a message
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
    if (FUnasked && form.ShowsWork) {
        if (FUnasked == window)
            FUnasked.clear();
        return Collect(true);
    }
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
}
