#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <QPointer>
#include <QThread>
#include <QWindow>
#include <algorithm>

#include "rtl/Seams.h"
#include "vcl/EarlyInput.h"
#include "vcl/Forms.h"
#include "vcl/Toolkit.h"

static TShortCut KeyOf(const QKeyEvent& event)
{
    static constexpr struct {
        int Qt;
        TShortCut Key;
    } keys[] = {
        {Qt::Key_Return, vkReturn}, {Qt::Key_Enter, vkReturn}, {Qt::Key_Escape, vkEscape}, {Qt::Key_Tab, vkTab},
        {Qt::Key_Backtab, vkTab},         {Qt::Key_Left, vkLeft}, {Qt::Key_Up, vkUp},           {Qt::Key_Down, vkDown},
        {Qt::Key_Backspace, vkBack}, {Qt::Key_Right, vkRight}, {Qt::Key_PageUp, vkPrior},    {Qt::Key_End, vkEnd},
        {Qt::Key_PageDown, vkNext}, {Qt::Key_Insert, vkInsert}, {Qt::Key_Delete, vkDelete}, {Qt::Key_Home, vkHome},
        {Qt::Key_Question, vkSlash}, {Qt::Key_Slash, vkSlash},
    }, pad[] = {
        {Qt::Key_Asterisk, vkMultiply}, {Qt::Key_Plus, vkAdd}, {Qt::Key_Minus, vkSubtract}, {Qt::Key_Slash, vkDivide},
    };
    const int code = event.key();
    TShortCut key = vkOther;
    if (code == Qt::Key_Space || (code >= '0' && code <= '9') || (code >= 'A' && code <= 'Z'))
        key = static_cast<TShortCut>(code);         // others below 128 have the numbers of our named keys
    else if (code >= Qt::Key_F1 && code <= Qt::Key_F24)
        key = vkF1 + static_cast<TShortCut>(code - Qt::Key_F1);
    for (const auto& [qt, own] : keys)
        if (code == qt)
            key = own;
    if (event.modifiers() & Qt::KeypadModifier)
        for (const auto& [qt, own] : pad)
            if (code == qt)
                key = own;
    if (event.modifiers() & Qt::ShiftModifier)
        key |= scShift;
    if (event.modifiers() & Qt::ControlModifier)
        key |= scCtrl;
    if (event.modifiers() & Qt::AltModifier)
        key |= scAlt;
    return key;
}

// The letter that a Latin keyboard has where this key types one of another alphabet; 0 for all other keys. Who writes
// Ukrainian finds the shortcuts in their places.
static int LatinLetter(const QKeyEvent& event)
{
    static constexpr struct {
        quint32 First;                              // as X11 numbers keys
        std::string_view Letters;
    } rows[] = {{24, "QWERTYUIOP"}, {38, "ASDFGHJKL"}, {52, "ZXCVBNM"}};
    if (QChar::script(static_cast<char32_t>(event.key())) > QChar::Script_Latin)
        for (const auto& [first, letters] : rows)
            if (const quint32 place = event.nativeScanCode() - first; place < letters.size())
                return letters[place];
    return 0;
}

static unsigned char CharacterOf(const QKeyEvent& event)
{
    const AnsiString text = FromQt(event.text());
    return text.Length() == 1 && event.key() != Qt::Key_Delete ? text[0] : 0;      // X11 gives it one
}

// The number that the desktop's messages of this kind have in our OnMessage; 0 for all other events.
static unsigned MessageOf(const QEvent& event)
{
    const auto button = [&](unsigned left, unsigned right, unsigned other) {
        const Qt::MouseButton pressed = static_cast<const QMouseEvent&>(event).button();
        return pressed == Qt::LeftButton ? left : pressed == Qt::RightButton ? right : other;
    };
    const auto key = [&](unsigned plain, unsigned withAlt) {
        return static_cast<const QKeyEvent&>(event).modifiers() & Qt::AltModifier ? withAlt : plain;
    };
    switch (event.type()) {
    case QEvent::KeyPress: return key(0x100, 0x104);
    case QEvent::KeyRelease: return key(0x101, 0x105);
    case QEvent::MouseButtonPress: return button(0x201, 0x204, 0x207);
    case QEvent::MouseButtonRelease: return button(0x202, 0x205, 0x208);
    case QEvent::MouseButtonDblClick: return button(0x203, 0x206, 0x209);
    case QEvent::Wheel: return 0x20A;
    default: return 0;
    }
}

static bool IsInput(const QEvent& event)
{
    static constexpr QEvent::Type others[] = {
        QEvent::ShortcutOverride, QEvent::Shortcut,    QEvent::InputMethod, QEvent::ContextMenu,
        QEvent::TouchBegin,       QEvent::TabletPress, QEvent::Drop,
    };
    // The toolkit also closes an open list in this way, before it shows a window, and tries until it has gone.
    const bool frame = event.type() == QEvent::Close && event.spontaneous() && !QApplication::activePopupWidget();
    return frame || MessageOf(event) || std::ranges::find(others, event.type()) != std::end(others);
}

vcl::THandling::~THandling()
{
    Latest = Outer;
    for (QWidget* widget : Gone)
        widget->deleteLater();
}

// The toolkit goes on with a widget whose control was destroyed by a handler: it stays until the events of its lifetime
// have ended. Those around them know nothing of it.
void vcl::Free(QWidget* widget, uint64_t born)
{
    widget->blockSignals(true);
    widget->clearFocus();
    widget->hide();
    widget->setParent(nullptr);
    widget->setEnabled(false);                      // an arrow in it that is held would go on
    QCoreApplication::removePostedEvents(widget);
    THandling* last = nullptr;
    for (THandling* event = THandling::Latest; event && event->Number > born; event = event->Outer)
        last = event;
    last ? last->Gone.push_back(widget) : delete widget;
}

namespace {

// X11 repeats a held key as a release and a press of one moment. Qt marks them only when both have arrived by the time it
// looks at the first: most come without a mark.
class TRepeatedKey : public QKeyEvent {
public:
    explicit TRepeatedKey(const QKeyEvent& unmarked) : QKeyEvent(unmarked) { m_autoRepeat = true; }
};

// Sees every event before any widget. A key comes twice, each time to the window and then to the widget: asking whether it
// is a shortcut (ShortcutOverride), and as KeyPress, or as Shortcut to the control that has its letter.
class TProgram : public QApplication {
public:
    using QApplication::QApplication;

    bool notify(QObject* receiver, QEvent* event) override
    {
        if (QThread::currentThread() != thread())
            return QApplication::notify(receiver, event);
        if (receiver->isWindowType() && event->spontaneous() && IsUnmarkedRepeat(*event)) {
            TRepeatedKey key(static_cast<QKeyEvent&>(*event));
            const bool used = notify(receiver, &key);
            event->setAccepted(key.isAccepted());
            return used;
        }
        if (event->type() == QEvent::KeyPress)
            Application.KeyPressed = Ticks();
        const unsigned message = MessageOf(*event);
        if (const auto told = message ? Application.OnActivity : nullptr)
            Application.Guard([&] { told(message); });
        if (IsInput(*event) && EarlyInput.Takes(*receiver, *event)) {
            event->setAccepted(event->type() != QEvent::TouchBegin);       // else a shortcut would go on
            return true;
        }
        const auto mayAsk = Application.BeginEvent(ControlOf(qobject_cast<QWidget*>(receiver)));
        const TSubstitute answers(answersInput, receiver->isWidgetType());
        if (!receiver->isWidgetType())
            return QApplication::notify(receiver, event);
        if (const auto told = message ? Application.OnMessage : nullptr)
            Application.Guard([&] { told(message); });
        auto& widget = static_cast<QWidget&>(*receiver);
        const THandling handling;
        const bool pressed = event->type() == QEvent::KeyPress || event->type() == QEvent::ShortcutOverride;
        if (const int letter = pressed ? LatinLetter(static_cast<QKeyEvent&>(*event)) : 0)
            return Renamed(widget, static_cast<QKeyEvent&>(*event), letter);
        if (Taken(widget, *event))
            return true;
        const TSubstitute asked(FAsked, FAsked);    // a window that opens meanwhile has keys of its own
        return QApplication::notify(receiver, event);
    }

private:
    bool IsUnmarkedRepeat(const QEvent& event)
    {
        const bool release = event.type() == QEvent::KeyRelease;
        if (!release && event.type() != QEvent::KeyPress && event.type() != QEvent::ShortcutOverride)
            return false;
        const auto& key = static_cast<const QKeyEvent&>(event);
        const std::pair moment(key.nativeScanCode(), key.timestamp());
        if (release)
            FReleased = moment;
        // Some remote desktops give all keys the time 0.
        return !release && !key.isAutoRepeat() && key.nativeScanCode() && key.timestamp() && moment == FReleased;
    }

    // The same key under another letter, also for what the toolkit knows, such as Ctrl+V. It types what it typed.
    bool Renamed(QWidget& widget, QKeyEvent& key, int letter)
    {
        QKeyEvent latin(key.type(), letter, key.modifiers(), key.nativeScanCode(), key.nativeVirtualKey(),
                        key.nativeModifiers(), key.text(), key.isAutoRepeat(), static_cast<quint16>(key.count()));
        latin.setTimestamp(key.timestamp());
        latin.setAccepted(key.isAccepted());
        const bool used = Taken(widget, latin) || QApplication::notify(&widget, &latin);
        key.setAccepted(latin.isAccepted());
        return used;
    }

    bool Taken(QWidget& widget, QEvent& event)
    {
        switch (event.type()) {
        case QEvent::MouseButtonPress:
            FPressedIn = PressedIn(widget, static_cast<QMouseEvent&>(event));
            FPressedAt = static_cast<QMouseEvent&>(event).timestamp();
            FStray = false;
            return !activePopupWidget() &&
                   (!FocusFollows(widget) || Completed(widget, static_cast<QMouseEvent&>(event)));
        case QEvent::MouseButtonDblClick:
            return FStray = !activePopupWidget() && MeantForAnother(widget, static_cast<QMouseEvent&>(event));
        case QEvent::MouseButtonRelease:
            return std::exchange(FStray, false) || Clicked(widget, static_cast<QMouseEvent&>(event));
        case QEvent::Wheel: return Turned(widget, static_cast<QWheelEvent&>(event));
        case QEvent::Shortcut: return Chosen(widget, static_cast<QShortcutEvent&>(event));
        case QEvent::ShortcutOverride:
        case QEvent::KeyPress:
            if (!KeyUsed(widget, static_cast<QKeyEvent&>(event)) && !ChoosesAgain(static_cast<QKeyEvent&>(event)))
                return false;
            event.accept();
            return true;
        default: return false;
        }
    }

    // An open list gets the presses beside it, too, and only closes.
    static QWidget* PressedIn(const QWidget& widget, const QMouseEvent& press)
    {
        const bool beside = widget.parentWidget() && !widget.rect().contains(press.position().toPoint());
        return (beside ? widget.parentWidget() : &widget)->window();
    }

    // Is this the second half of a double click whose first half has brought up the window? A finger means each tap: Qt
    // may call one a double click wherever it falls. It also counts a click on a window that was still blocked.
    bool MeantForAnother(const QWidget& widget, const QMouseEvent& press) const
    {
        return FPressedIn != widget.window() && press.pointerType() != QPointingDevice::PointerType::Finger &&
               press.timestamp() - FPressedAt <= static_cast<quint64>(doubleClickInterval());
    }

    // The focus moves before the widget sees the press. When the old control refuses, nothing was pressed.
    bool FocusFollows(QWidget& widget)
    {
        TWinControl* control = WinControlOf(&widget);
        if (!control || !(control->GetWidget()->focusPolicy() & Qt::ClickFocus))
            return true;
        const TAlive alive(*control);
        Application.Guard([&] { control->SetFocus(); });
        return alive && control->GetFocused();
    }

    // A window that the left control has opened got the release, so the click is ended here. A text stays selected, as
    // after Tab: behind a message, nobody remembers where the caret was to go.
    bool Completed(QWidget& widget, QMouseEvent& press)
    {
        if (mouseButtons() || EarlyInput.GetReleaseWaits())
            return false;
        const QPointer<QWidget> pressed(&widget);
        if (const auto* line = qobject_cast<QLineEdit*>(&widget); !line || !line->hasSelectedText())
            QApplication::notify(&widget, &press);
        QMouseEvent release(QEvent::MouseButtonRelease, press.position(), press.globalPosition(), press.button(), {},
                            press.modifiers());
        if (pressed)
            sendEvent(pressed, &release);
        return true;
    }

    // Buttons tell of their clicks themselves.
    bool Clicked(QWidget& widget, const QMouseEvent& event)
    {
        TControl* control = ControlOf(&widget);
        if (!control || !control->OnClick || control->GetWidget() != &widget ||
            qobject_cast<QAbstractButton*>(&widget) || event.button() != Qt::LeftButton ||
            !widget.rect().contains(event.position().toPoint()))
            return false;
        const TAlive alive(*control);
        Application.Guard([&] { control->Click(); });
        return !alive;
    }

    // With Alt and its letter. The toolkit would show a button pressed for a tenth of a second, and only then click it.
    bool Chosen(QWidget& widget, const QShortcutEvent& event)
    {
        auto* button = qobject_cast<QAbstractButton*>(&widget);
        if (!button || event.isAmbiguous())
            return false;
        EarlyInput.Command(event.key()[0].key());
        if (FocusFollows(widget))
            button->click();
        return true;
    }

    // Held since it was pressed with Alt, a letter would answer the next question, too, or type.
    bool ChoosesAgain(const QKeyEvent& key)
    {
        FWithAlt = key.modifiers() & Qt::AltModifier || (FWithAlt && key.isAutoRepeat());
        const bool types = !key.text().isEmpty() && key.text()[0].isPrint();
        return FWithAlt && key.isAutoRepeat() && (types || key.type() == QEvent::ShortcutOverride);
    }

    bool Turned(QWidget& widget, const QWheelEvent& event)
    {
        const TControl* control = ControlOf(&widget);
        TForm* form = control ? control->GetOuterForm() : nullptr;
        bool handled = false;
        if (const auto turned = form ? form->OnMouseWheel : nullptr)
            Application.Guard([&] { turned(form, event.angleDelta().y(), handled); });
        return handled;
    }

    // An open list takes a key, and closes, at ShortcutOverride. So the key is asked about then, and not once more when
    // it is pressed.
    bool KeyUsed(QWidget& widget, QKeyEvent& event)
    {
        if (qobject_cast<QMenu*>(activePopupWidget()))
            return false;
        const bool list = activePopupWidget(), press = event.type() == QEvent::KeyPress;
        if (std::exchange(FAsked, list && !press))
            return press && (FUsed || !list);
        TWinControl* target = list || press ? WinControlOf(&widget) : nullptr;
        FUsed = target && target->GetOuterForm() && UsedBy(*target, widget, event);
        return FUsed;
    }

    bool UsedBy(TWinControl& target, QWidget& widget, QKeyEvent& event)
    {
        const unsigned char typed = CharacterOf(event);
        unsigned char character = typed;
        bool used = true;                           // also by an error in a handler
        const TSubstitute asked(FAsked, FAsked);    // a window that opens meanwhile has keys of its own
        const bool alone = IsModifier(event);       // it belongs to the key that it is pressed with
        if (!alone)
            EarlyInput.Command(event.key());
        Application.Guard([&] {
            used = target.GetOuterForm()->OfferKey(target, KeyOf(event), character, event.isAutoRepeat());
        });
        if (used)
            return true;
        if (auto* button = qobject_cast<QAbstractButton*>(&widget); button && event.key() == Qt::Key_Space) {
            if (!event.isAutoRepeat())              // Qt waits for the release, and takes each unmarked one for the last
                button->click();
            return true;
        }
        if (!alone)
            EarlyInput.Type();
        if (event.type() != QEvent::KeyPress || character == typed)
            return false;
        QKeyEvent other(event.type(), 0, {}, ToQt(AnsiString::OfChar(character)));     // such as a comma for a point
        QApplication::notify(&widget, &other);
        return true;
    }

    QPointer<QWidget> FPressedIn;                   // the window of the latest single press, and when
    quint64 FPressedAt = 0;
    bool FStray = false;                            // the button is held since a press that did nothing
    bool FWithAlt = false;                          // the latest key was pressed with it
    bool FAsked = false, FUsed = false;             // the latest key of an open list
    std::pair<quint32, quint64> FReleased;          // the latest key let go, and when
};

}

QApplication* vcl::NewProgram(int& count, char** words) { return new TProgram(count, words); }
