#include "vcl/Application.h"

#include <cerrno>
#include <unistd.h>

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QCloseEvent>
#include <QFileDialog>
#include <QHeaderView>
#include <QLibraryInfo>
#include <QScreen>
#include <QSplitter>
#include <QTranslator>
#include <QTreeView>
#include <QWindow>
#include <atomic>
#include <clocale>
#include <cstdlib>
#include <optional>

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "vcl/EarlyInput.h"
#include "vcl/Forms.h"
#include "vcl/Timers.h"
#include "vcl/Toolkit.h"

TApplication vcl::Application;

bool vcl::OnMainThread() { return getpid() == gettid(); }

namespace {

QApplication* program = nullptr;                    // no smart pointer: freeing it after main crashes
bool platformGiven = false;

// What other threads may ask for.
std::atomic<int> screenWidth{1920}, screenHeight{1080};
std::atomic<void*> foreground{nullptr};

int busyWindows = -1;                               // open when the program got busy; -1: it isn't

void MeasureScreen()
{
    if (const QScreen* screen = QGuiApplication::primaryScreen()) {
        screenWidth = screen->geometry().width();
        screenHeight = screen->geometry().height();
    }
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
    QObject::connect(program, &QGuiApplication::focusWindowChanged, program, [](QWindow* window) {
        // An open list is part of it, and work that nobody can see yet covers nothing.
        while (window && (window->type() == Qt::Popup || window->height() <= 1) && window->transientParent())
            window = window->transientParent();
        foreground = window ? reinterpret_cast<void*>(window->winId()) : nullptr;
    });
    SetWhenEmpty(Seams::ScreenSize, [](int& width, int& height) {
        width = screenWidth;
        height = screenHeight;
    });
    SetWhenEmpty(Seams::BringToFront, BringToFront);
    SetWhenEmpty(Seams::ForegroundWindow, [] { return foreground.load(); });
    SetWhenEmpty(Seams::BusyCursor, Screen::SetBusy);
    SetWhenEmpty(Seams::DropInput, [] { Application.DropInput(); });
}

// The toolkit's own words, such as those of the file dialog, in Polish where they are installed; days and months always.
void SetLanguage()
{
    QLocale::setDefault(QLocale(QLocale::Polish, QLocale::Poland));
    auto* words = new QTranslator(program);
    if (words->load("qtbase_pl", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QCoreApplication::installTranslator(words);
}

void SetLook()
{
    QApplication::setStyle(NewLook());
    QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);       // the desktop's own have letters and keys of theirs
    QApplication::setFont(ToQt(TFont()));           // of what the toolkit opens by itself, until there is a window
    QApplication::setKeyboardInputInterval(1000);   // within one search in a list, also for who looks for the keys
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
    if (!OnMainThread())
        throw Exception("Okno można utworzyć tylko w głównym wątku");
    if (program)
        return;
    platformGiven = std::getenv("QT_QPA_PLATFORM");
    const bool display = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    setenv("IBUS_ENABLE_SYNC_MODE", "1", 0);        // else keys on their way to it miss a window that opens
    if (!platformGiven)                             // the last one always works; xcb alone would end the process
        setenv("QT_QPA_PLATFORM", display ? "xcb;wayland;offscreen" : "offscreen", 1);
    static int count = 1;
    static char* words[] = {program_invocation_name, nullptr};
    program = NewProgram(count, words);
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

bool TApplication::GetHasScreen()
{
    Start();
    return platformGiven || QGuiApplication::platformName() != "offscreen";
}

void TApplication::HandleMessage()
{
    Start();
    const TSubstitute none(answersInput, false), later(answersLater, false);
    if (EarlyInput.Give())
        return;
    auto* events = QAbstractEventDispatcher::instance();
    if (!OnIdle)
        events->processEvents(QEventLoop::WaitForMoreEvents);
    else if (!events->processEvents(QEventLoop::AllEvents))
        OnIdle();
}

void TApplication::Redraw()
{
    if (!program)
        return;
    for (int i = 0; i < 5; i++) {                   // the desktop answers after a moment, and in several steps
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
        Pause(20);
    }
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void TApplication::DropInput()
{
    if (program && OnMainThread())
        EarlyInput.Drop();
}

void TApplication::SetLock(TLock lock)
{
    if (lock == lkOpen)
        for (TForm* form : FModalForms)
            form->FAsks = false;                    // at the next lock it is work like any other
    FLock = lock;
    FLogouts += lock == lkClosing;
}

void TApplication::EndClosing()
{
    if (FLock == lkClosing)
        SetLock(lkOpen);
}

void TApplication::Ask(const std::function<void()>& call)
{
    const TSubstitute all(FMayAsk, maAll);
    call();
}

TSubstitute<TApplication::TMayAsk> TApplication::BeginEvent(const TControl* receiver)
{
    const TForm* form = receiver ? receiver->GetOuterForm() : nullptr;
    return {FMayAsk, !GetLocked() ? maMessages : form && form->GetAsks() ? maAll : maNothing};
}

bool TApplication::GetDropsInput() const
{
    const TForm* top = GetActiveForm();
    return GetLocked() && !(top && (top->GetAsks() || top->GetUnseen()));          // then the one below gets it later
}

TForm* TApplication::GetShownForm() const
{
    const auto shown = std::find_if(FModalForms.rbegin(), FModalForms.rend(),
                                    [](const TForm* form) { return !form->GetUnseen(); });
    return shown == FModalForms.rend() ? nullptr : *shown;
}

void TApplication::Terminate()
{
    FTerminated = true;
    if (auto* events = QAbstractEventDispatcher::instance())
        events->wakeUp();
}

void TApplication::Guard(const std::function<void()>& call) noexcept
{
    const THandling handling;
    try {
        call();
    } catch (const EAbort&) {
    } catch (...) {
        try {
            OnException ? OnException(std::current_exception())
                        : EMException::ShowExceptionNow(std::current_exception());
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

// The toolkit gives it the same size for all letters, and columns that cut even small ones.
static void MakeRoom(QFileDialog& dialog)
{
    const int line = dialog.fontMetrics().height();
    dialog.resize(line * 42, line * 28);
    dialog.findChild<QSplitter*>()->setSizes({line * 8, line * 34});
    QHeaderView& columns = *dialog.findChild<QTreeView*>()->header();
    columns.setSectionResizeMode(QHeaderView::ResizeToContents);
    columns.setSectionResizeMode(0, QHeaderView::Stretch);
}

// A window that is closed or destroyed meanwhile takes the dialog along. So does a logout: the window may stay, and the
// next user would choose for the one who left.
bool vcl::RunDialog(QDialog& dialog)
{
    if (Application.GetLocked())
        return false;
    dialog.setWindowModality(Qt::ApplicationModal);
    const TForm* below = Application.GetActiveForm();
    const int result = below ? below->GetModalResult() : mrNone, logouts = Application.GetLogouts();
    const auto alive = below ? std::optional<TAlive>(*below) : std::nullopt;
    if (below) {
        dialog.setFont(below->GetWidget()->font());
        dialog.winId();                             // makes the window that is tied
        QWindow* tied = below->GetWidget()->windowHandle();
        if (below->GetRolledUp() && !below->GetUnseen())           // in a corner
            tied = tied->transientParent();
        dialog.windowHandle()->setTransientParent(tied);
    }
    if (auto* files = qobject_cast<QFileDialog*>(&dialog))
        MakeRoom(*files);
    bool open = true;
    QObject::connect(&dialog, &QDialog::finished, [&open] {
        open = false;
        if (QWidget* list = QApplication::activePopupWidget())     // of suggestions: it would write into the name
            list->hide();
    });
    const auto awaited = [&] {
        return !Application.GetTerminated() && Application.GetLogouts() == logouts &&
               (!alive || (*alive && below->GetModalResult() == result));
    };
    // What it opens by itself, as to ask whether to replace a file, waits in a loop of the toolkit's.
    const QObject untilHere;                        // the dialog outlives what this refers to
    QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, &untilHere, [&] {
        for (QWidget* part : awaited() ? QList<QWidget*>() : dialog.findChildren<QWidget*>())
            if (part->isWindow()) {
                QCloseEvent close;                  // a question takes it for a no
                QCoreApplication::sendEvent(part, &close);
                part->hide();
            }
        while (EarlyInput.Give()) {                 // our own loop doesn't run meanwhile
        }
    });
    EarlyInput.Collect(true);
    dialog.show();
    EarlyInput.Collect(true);                       // such as the first letters of a file's name
    while (open && awaited())
        Application.HandleMessage();
    if (const TForm* now = Application.GetShownForm())
        now->GetWidget()->activateWindow();
    EarlyInput.Collect(true);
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

void TApplication::CountAsInput()
{
    answersLater = true;
    if (OnActivity)
        OnActivity(0x0100);                         // as a key
}

void TApplication::Beep() { QApplication::beep(); }

// A window that was opened since waits for the user, unless it shows the work itself.
bool Screen::GetBusy()
{
    return busyWindows >= 0 &&
           (Application.GetModalFormCount() <= busyWindows || Application.GetActiveForm()->ShowsWork);
}

void Screen::SetBusy(bool busy)
{
    if (program)
        QMetaObject::invokeMethod(program, [busy] {     // at once on the main thread, which won't draw until it is done
            busyWindows = busy ? Application.GetModalFormCount() : -1;
            ShowCursor();
        });
}

void vcl::ShowCursor()
{
    const bool shown = QGuiApplication::overrideCursor();
    if (Screen::GetBusy() && !shown)
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    else if (!Screen::GetBusy() && shown)
        QGuiApplication::restoreOverrideCursor();
}
