#include "vcl/Application.h"

#include <unistd.h>

#include <QAbstractButton>
#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QDialog>
#include <QKeyEvent>
#include <QLibraryInfo>
#include <QMenu>
#include <QScreen>
#include <QThread>
#include <QTranslator>
#include <QWindow>
#include <atomic>
#include <clocale>
#include <cstdlib>

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "vcl/Forms.h"
#include "vcl/Timers.h"
#include "vcl/Toolkit.h"

TApplication Application;

bool OnMainThread() { return getpid() == gettid(); }

// ---- The one entrance of events

static TShortCut KeyOf(const QKeyEvent& event)
{
    static constexpr struct {
        int Qt;
        TShortCut Key;
    } keys[] = {
        {Qt::Key_Return, vkReturn},   {Qt::Key_Enter, vkReturn},       {Qt::Key_Escape, vkEscape}, {Qt::Key_Tab, vkTab},
        {Qt::Key_Backtab, vkTab},     {Qt::Key_Backspace, vkBack},     {Qt::Key_Left, vkLeft},     {Qt::Key_Up, vkUp},
        {Qt::Key_Right, vkRight},     {Qt::Key_Down, vkDown},          {Qt::Key_PageUp, vkPrior},  {Qt::Key_PageDown, vkNext},
        {Qt::Key_Home, vkHome},       {Qt::Key_End, vkEnd},            {Qt::Key_Insert, vkInsert}, {Qt::Key_Delete, vkDelete},
        {Qt::Key_Question, vkSlash},  {Qt::Key_Slash, vkSlash},
    }, pad[] = {
        {Qt::Key_Asterisk, vkMultiply}, {Qt::Key_Plus, vkAdd}, {Qt::Key_Minus, vkSubtract}, {Qt::Key_Slash, vkDivide},
    };
    const int code = event.key();
    TShortCut key = 0;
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

static unsigned char CharacterOf(const QKeyEvent& event)
{
    const AnsiString text = FromQt(event.text());
    return text.Length() == 1 ? text[0] : 0;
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

namespace {

// Sees every event once, before any widget.
class TProgram : public QApplication {
public:
    using QApplication::QApplication;

    bool notify(QObject* receiver, QEvent* event) override
    {
        if (!receiver->isWidgetType() || QThread::currentThread() != thread())
            return QApplication::notify(receiver, event);
        if (const unsigned message = MessageOf(*event); message && Application.OnMessage)
            Application.Guard([&] { Application.OnMessage(message); });
        auto& widget = static_cast<QWidget&>(*receiver);
        return Taken(widget, *event) || QApplication::notify(receiver, event);
    }

private:
    bool Taken(QWidget& widget, QEvent& event)
    {
        switch (event.type()) {
        case QEvent::MouseButtonPress: return !activePopupWidget() && !FocusFollows(widget);
        case QEvent::MouseButtonRelease: return Clicked(widget, static_cast<QMouseEvent&>(event));
        case QEvent::Wheel: return Turned(widget, static_cast<QWheelEvent&>(event));
        case QEvent::ShortcutOverride:
        case QEvent::KeyPress:
            if (!KeyUsed(widget, static_cast<QKeyEvent&>(event)))
                return false;
            event.accept();
            return true;
        default: return false;
        }
    }

    // The focus moves before the widget sees the press. When the old control refuses, nothing was pressed.
    bool FocusFollows(QWidget& widget)
    {
        TWinControl* control = WinControlOf(&widget);
        if (!control || !(control->GetWidget()->focusPolicy() & Qt::ClickFocus))
            return true;
        Application.Guard([&] { control->SetFocus(); });
        return control->GetFocused();
    }

    // Buttons tell of their clicks themselves.
    bool Clicked(QWidget& widget, const QMouseEvent& event)
    {
        TControl* control = ControlOf(&widget);
        if (!control || !control->OnClick || control->GetWidget() != &widget || qobject_cast<QAbstractButton*>(&widget) ||
            event.button() != Qt::LeftButton || !widget.rect().contains(event.position().toPoint()))
            return false;
        Application.Guard([&] { control->Click(); });
        return true;
    }

    bool Turned(QWidget& widget, const QWheelEvent& event)
    {
        const TControl* control = ControlOf(&widget);
        TForm* form = control ? control->GetOuterForm() : nullptr;
        bool handled = false;
        if (form && form->OnMouseWheel)
            Application.Guard([&] { form->OnMouseWheel(form, event.angleDelta().y(), handled); });
        return handled;
    }

    // An open list takes a key, and closes, at ShortcutOverride. So the key is asked about then, and not again when pressed.
    bool KeyUsed(QWidget& widget, QKeyEvent& event)
    {
        if (qobject_cast<QMenu*>(activePopupWidget()))
            return false;
        const bool list = activePopupWidget(), press = event.type() == QEvent::KeyPress;
        if (std::exchange(FAsked, list && !press))
            return press && (FUsed || !list);
        TWinControl* target = list || press ? WinControlOf(&widget) : nullptr;
        if (!target || !target->GetOuterForm())
            return false;
        FUsed = true;                               // an error in a handler uses the key up
        Application.Guard([&] { FUsed = target->GetOuterForm()->OfferKey(*target, KeyOf(event), CharacterOf(event)); });
        return FUsed;
    }

    bool FAsked = false, FUsed = false;
};

TProgram* program = nullptr;                        // no smart pointer: freeing it after main crashes
bool platformGiven = false;

// What other threads may ask for.
std::atomic<int> screenWidth{1920}, screenHeight{1080};
std::atomic<bool> active{false}, busy{false};
std::atomic<void*> foreground{nullptr};

void MeasureScreen()
{
    if (const QScreen* screen = QGuiApplication::primaryScreen()) {
        screenWidth = screen->geometry().width();
        screenHeight = screen->geometry().height();
    }
}

void ApplyCursor()
{
    if (busy && !QGuiApplication::overrideCursor())
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    else if (!busy)
        QGuiApplication::restoreOverrideCursor();
}

template <class F, class V>
void SetWhenEmpty(F& seam, V value)
{
    if (!seam)
        seam = value;
}

void ConnectSeams()
{
    MeasureScreen();
    if (QScreen* screen = QGuiApplication::primaryScreen())
        QObject::connect(screen, &QScreen::geometryChanged, program, MeasureScreen);
    QObject::connect(program, &QGuiApplication::primaryScreenChanged, program, MeasureScreen);
    QObject::connect(program, &QGuiApplication::applicationStateChanged, program,
                     [](Qt::ApplicationState state) { active = state == Qt::ApplicationActive; });
    QObject::connect(program, &QGuiApplication::focusWindowChanged, program,
                     [](QWindow* window) { foreground = window ? reinterpret_cast<void*>(window->winId()) : nullptr; });
    SetWhenEmpty(Seams::ScreenSize, [](int& width, int& height) {
        width = screenWidth;
        height = screenHeight;
    });
    SetWhenEmpty(Seams::ProgramActive, [] { return active.load(); });
    SetWhenEmpty(Seams::ForegroundWindow, [] { return foreground.load(); });
    SetWhenEmpty(Seams::BusyCursor, Screen::SetBusy);
}

// The toolkit's own words, such as those of the file dialog, in Polish where they are installed.
void SetLanguage()
{
    auto* words = new QTranslator(program);
    if (words->load("qtbase_pl", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QCoreApplication::installTranslator(words);
}

void SetLook()
{
    QApplication::setStyle(NewLook());
    QPalette palette(QColor(0xE0E0E0));
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::Highlight, QColor(0x2F6FB5));
    palette.setColor(QPalette::HighlightedText, Qt::white);
    QApplication::setPalette(palette);
}

}

// ---- The application

void TApplication::Start()
{
    if (program)
        return;
    if (!OnMainThread())
        throw Exception("Okno można utworzyć tylko w głównym wątku");
    platformGiven = std::getenv("QT_QPA_PLATFORM");
    const bool display = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    if (!platformGiven)                             // the last one always works; xcb alone would end the process
        setenv("QT_QPA_PLATFORM", display ? "xcb;wayland;offscreen" : "offscreen", 1);
    static int count = 1;
    static char name[] = "slvdb";
    static char* words[] = {name, nullptr};
    program = new TProgram(count, words);
    if (!platformGiven)
        unsetenv("QT_QPA_PLATFORM");                // not for the programs that we start
    std::setlocale(LC_NUMERIC, "C");                // Qt has set the user's, with a decimal comma
    SetLanguage();
    SetLook();
    ConnectSeams();
    Timers::Start(program);
    // Any other road of the focus, such as a screen reader.
    QObject::connect(program, &QApplication::focusChanged, program, [](QWidget*, QWidget* now) {
        TWinControl* control = WinControlOf(now);
        TForm* form = control ? control->GetOuterForm() : nullptr;
        if (form && form->GetWidget() == now->window())
            Application.Guard([&] { form->SetActiveControl(control); });
    });
}

void TApplication::Stop()
{
    Timers::Stop();
    delete std::exchange(program, nullptr);
}

bool TApplication::GetHasScreen() const { return platformGiven || QGuiApplication::platformName() != "offscreen"; }

void TApplication::HandleMessage()
{
    Start();
    auto* events = QAbstractEventDispatcher::instance();
    if (!OnIdle)
        events->processEvents(QEventLoop::WaitForMoreEvents);
    else if (!events->processEvents(QEventLoop::AllEvents))
        OnIdle();
}

void TApplication::Terminate()
{
    FTerminated = true;
    QAbstractEventDispatcher::instance()->wakeUp();
}

void TApplication::Guard(const std::function<void()>& call) noexcept
{
    try {
        call();
    } catch (const EAbort&) {
    } catch (...) {
        try {
            OnException ? OnException(std::current_exception()) : EMException::ShowExceptionNow(std::current_exception());
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
        } catch (...) {
            std::fputs("error while an error was shown\n", stderr);
        }
    }
}

void TDrawingGuard::Run(const std::function<void()>& call)
{
    try {
        call();
    } catch (...) {
        if (!std::exchange(FFailed, true))
            QMetaObject::invokeMethod(program, [error = std::current_exception()] {
                Application.Guard([&] { std::rethrow_exception(error); });
            }, Qt::QueuedConnection);
    }
}

bool RunDialog(QDialog& dialog)
{
    dialog.setWindowModality(Qt::ApplicationModal);
    bool open = true;
    QObject::connect(&dialog, &QDialog::finished, [&open] { open = false; });
    dialog.show();
    while (open && !Application.GetTerminated())
        Application.HandleMessage();
    return dialog.result() == QDialog::Accepted;
}

int Screen::GetWidth()
{
    int width = screenWidth, height = screenHeight;
    if (Seams::ScreenSize)
        Seams::ScreenSize(width, height);
    return width;
}

int Screen::GetHeight()
{
    int width = screenWidth, height = screenHeight;
    if (Seams::ScreenSize)
        Seams::ScreenSize(width, height);
    return height;
}

bool Screen::GetBusy() { return busy; }

void Screen::SetBusy(bool on)
{
    busy = on;
    if (program)
        QMetaObject::invokeMethod(program, ApplyCursor, Qt::QueuedConnection);
}
