#include "wsparcie/okna/TDriver.h"

#include <QAbstractButton>
#include <QAbstractEventDispatcher>
#include <QAbstractItemView>
#include <QAccessible>
#include <QApplication>
#include <QClipboard>
#include <QDialog>
#include <QLineEdit>
#include <QMenu>
#include <QStyleOptionButton>
#include <QWindow>
#include <QtTest/qtestkeyboard.h>
#include <QtTest/qtestmouse.h>
#include <QtTest/qtestsystem.h>
#include <QtTest/qtesttouch.h>

#include "rtl/Files.h"
#include "rtl/Seams.h"
#include "vcl/Labels.h"
#include "vcl/Toolkit.h"
#include "wsparcie/okna/TVirtualClock.h"

static TDriver* driver = nullptr;

static void Complaint(QtMsgType, const QMessageLogContext&, const QString& text)
{
    if (text.startsWith("This plugin does not support") || text.startsWith("QStandardPaths"))
        return;                                     // the surroundings of the test, not the windows
    if (driver)
        driver->Errors.push_back(FromQt(text));
    else
        std::fprintf(stderr, "%s\n", qPrintable(text));
}

// In the toolkit's own loops, such as those of its questions, the steps and the clock of the tests go on, too.
static void RunStep()
{
    auto* events = QAbstractEventDispatcher::instance();
    if (!events->processEvents(QEventLoop::AllEvents))
        Application.OnIdle();
    events->wakeUp();
}
static QMetaObject::Connection steps;

TDriver::TDriver()
{
    driver = this;
    qInstallMessageHandler(Complaint);
    Application.Start();
    Application.OnException = [this](std::exception_ptr error) {
        try {
            std::rethrow_exception(error);
        } catch (const std::exception& known) {
            Errors.push_back(AnsiString(known.what()));
        } catch (...) {
            Errors.push_back("?");
        }
    };
    TVirtualClock::OnStep = [this] { return DoStep(); };
    Pause(1000);                                    // what it types doesn't go on with a text of the test before
    steps = QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, RunStep);
}

TDriver::~TDriver()
{
    QObject::disconnect(steps);
    TVirtualClock::OnStep = nullptr;
    Application.OnException = nullptr;
    driver = nullptr;
}

TDriver& TDriver::Then(TStep step, const char* window)
{
    FSteps.emplace_back(window, std::move(step));
    return *this;
}

static constexpr const char* toolkitDialog = "QDialog";

static QDialog* ToolkitDialog() { return qobject_cast<QDialog*>(QApplication::activeModalWidget()); }

bool TDriver::DoStep()
{
    TForm* form = Application.GetActiveForm();
    if (FSteps.empty() || !form)
        return false;
    const bool choosing = ToolkitDialog();
    const AnsiString& window = FSteps.front().first;
    if (choosing ? window != AnsiString(toolkitDialog) : !IsNameOfObjectParentClass(form, window, false))
        return false;
    if (FWaiting && static_cast<int>(FResume - Ticks()) > 0)
        return false;
    FWaiting = false;
    if (!choosing && !QTest::qWaitForWindowActive(form->GetWidget(), 5000))    // a real window manager takes its time
        throw Exception("The window does not get the keyboard");
    const TStep step = std::move(FSteps.front().second);
    FSteps.pop_front();
    step(*form);
    return true;
}

// A timer of its own keeps the clock from going past the end.
TDriver& TDriver::Wait(int milliseconds)
{
    return Then([this, milliseconds](TForm&) {
        FWaiting = true;
        FResume = Ticks() + static_cast<uint32_t>(milliseconds);
        TVirtualClock::StopAt(FResume);
    });
}

TDriver& TDriver::Choose(const AnsiString& path)
{
    const auto step = [this, path](TForm&) {
        if (!path.IsEmpty())
            ToolkitDialog()->findChild<QLineEdit*>()->setText(QString::fromStdString(Files::Native(path)));
        Key(path.IsEmpty() ? vkEscape : vkReturn);
    };
    return Then(step, toolkitDialog);
}

TDriver& TDriver::Answer(const AnsiString& button, const AnsiString& part)
{
    const auto step = [this, button, part](TForm& form) {
        AnsiString text;
        TMStatusButtonBar* bar = nullptr;
        for (int i = 0; i < form.GetComponentCount(); i++) {
            if (const auto* label = dynamic_cast<TLabel*>(form.GetComponents(i)))
                text += label->GetText();
            if (auto* found = dynamic_cast<TMStatusButtonBar*>(form.GetComponents(i)))
                bar = found;
        }
        if (!part.IsEmpty() && text.Find(part) < 0)
            throw Exception(AnsiString("The message box says: ") + text);
        Click(bar->ButtonByName(button));
    };
    return Then(step, "TFmSLVMessageBox");
}

TDriver& TDriver::InDialog(std::function<void()> step)
{
    return Then([step = std::move(step)](TForm&) { step(); }, toolkitDialog);
}

static QWindow* hadKeyboard = nullptr;              // while keys come that were pressed ahead

static QWindow* Target()
{
    if (hadKeyboard)
        return hadKeyboard;
    const QWidget* target = QApplication::activePopupWidget();
    if (!target)
        target = ToolkitDialog();
    if (!target && !Application.GetActiveForm())
        throw Exception("No window is open");
    return (target ? target : Application.GetActiveForm()->GetWidget())->windowHandle();
}

// As X11 repeats a key: let go and pressed again at one moment.
static void RepeatUnmarked(int key, Qt::KeyboardModifiers modifiers, const QString& text)
{
    constexpr quint32 scanCode = 36;
    for (const QEvent::Type type : {QEvent::KeyRelease, QEvent::KeyPress}) {
        QKeyEvent event(type, key, modifiers, scanCode, 0, 0, text);
        event.setTimestamp(1);
        QSpontaneKeyEvent::setSpontaneous(&event);
        qApp->notify(Target(), &event);
    }
}

void TDriver::Keys(const std::vector<TShortCut>& keys)
{
    for (const TShortCut key : keys)
        Key(key);
}

void TDriver::KeysAhead(const std::vector<TShortCut>& keys)
{
    const TSubstitute all(hadKeyboard, Target());
    Keys(keys);
}

void TDriver::Hold(TShortCut key, int repeats)
{
    static constexpr struct {
        TShortCut Own;
        Qt::Key Qt;
    } keys[] = {
        {vkReturn, Qt::Key_Return}, {vkEscape, Qt::Key_Escape}, {vkTab, Qt::Key_Tab},       {vkBack, Qt::Key_Backspace},
        {vkLeft, Qt::Key_Left},     {vkUp, Qt::Key_Up},         {vkRight, Qt::Key_Right},   {vkDown, Qt::Key_Down},
        {vkPrior, Qt::Key_PageUp},  {vkNext, Qt::Key_PageDown}, {vkHome, Qt::Key_Home},     {vkEnd, Qt::Key_End},
        {vkInsert, Qt::Key_Insert}, {vkDelete, Qt::Key_Delete}, {vkSlash, Qt::Key_Question},
    }, pad[] = {
        {vkMultiply, Qt::Key_Asterisk}, {vkAdd, Qt::Key_Plus}, {vkSubtract, Qt::Key_Minus}, {vkDivide, Qt::Key_Slash},
    };
    const TShortCut bare = KeyOnly(key);
    int code = static_cast<int>(bare);
    QString text;
    Qt::KeyboardModifiers modifiers;
    if (bare >= vkF1 && bare < vkF1 + 24)
        code = Qt::Key_F1 + code - static_cast<int>(vkF1);
    else if (bare >= '0')
        text = key & scShift ? QChar(code) : QChar(code).toLower();
    for (const auto& [own, qt] : keys)
        if (bare == own)
            code = qt;
    for (const auto& [own, qt] : pad)
        if (bare == own) {
            code = qt;
            text = QChar(code);
            modifiers |= Qt::KeypadModifier;
        }
    if (key & scShift)
        modifiers |= Qt::ShiftModifier;
    if (key & scCtrl)
        modifiers |= Qt::ControlModifier;
    if (key & scAlt)
        modifiers |= Qt::AltModifier;
    if (!repeats)
        return QTest::sendKeyEvent(QTest::Click, Target(), Qt::Key(code), text, modifiers);
    QTest::simulateEvent(Target(), true, code, modifiers, text, false);
    for (int i = 0; i < repeats; i++)               // each goes to the window that is open by then
        i % 2 ? RepeatUnmarked(code, modifiers, text) : QTest::simulateEvent(Target(), true, code, modifiers, text, true);
    QTest::simulateEvent(Target(), false, code, modifiers, text, false);
}

static Qt::Key KeyOf(QChar letter) { return Qt::Key(letter.unicode() < 0x80 ? letter.toUpper().unicode() : 0); }

void TDriver::Type(const char* utf8)
{
    for (const QChar letter : QString::fromUtf8(utf8))
        QTest::sendKeyEvent(QTest::Click, Target(), KeyOf(letter), QString(letter), Qt::NoModifier);
}

void TDriver::TypeAhead(const char* utf8)
{
    for (const QChar letter : QString::fromUtf8(utf8))
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease})
            QCoreApplication::postEvent(Target(), new QKeyEvent(type, KeyOf(letter), {}, QString(letter)));
}

void TDriver::Foreign(const char* letter, unsigned place, bool ctrl)
{
    const QString text = QString::fromUtf8(letter);
    QKeyEvent event(QEvent::KeyPress, text.toUpper()[0].unicode(), ctrl ? Qt::ControlModifier : Qt::NoModifier, place, 0,
                    0, text);
    QCoreApplication::sendEvent(Target(), &event);
}

void TDriver::Paste(const char* utf8)
{
    if (utf8)
        QGuiApplication::clipboard()->setText(utf8);
    Key('V' | scCtrl);
}

static void ClickWidget(const QWidget& widget, const QPoint& place)
{
    const QWidget* own = widget.internalWinId() ? &widget : widget.nativeParentWidget();           // as the desktop does
    QTest::mouseClick(own->windowHandle(), Qt::LeftButton, {}, widget.mapTo(own, place));
}

static void ClickWidget(const QWidget& widget)
{
    const auto* box = qobject_cast<const QAbstractButton*>(&widget);
    QStyleOptionButton look;
    look.initFrom(&widget);
    ClickWidget(widget, box && box->isCheckable()   // of a wide one, the middle is no part
                            ? widget.style()->subElementRect(QStyle::SE_CheckBoxIndicator, &look, &widget).center()
                            : widget.rect().center());
}

void TDriver::Pick(const AnsiString& entry)
{
    const QWidget* popup = QApplication::activePopupWidget();
    if (const auto* menu = qobject_cast<const QMenu*>(popup)) {
        for (QAction* action : menu->actions())
            if (action->text().section('\t', 0, 0) == ToQt(entry))
                return ClickWidget(*menu, menu->actionGeometry(action).center());
    } else if (const auto* list = popup ? popup->findChild<QAbstractItemView*>() : nullptr) {
        const QModelIndexList found = list->model()->match(list->model()->index(0, 0), Qt::DisplayRole, ToQt(entry));
        if (!found.isEmpty())
            return ClickWidget(*list->viewport(), list->visualRect(found.first()).center());
    }
    throw Exception(AnsiString("No open list has the entry ") + entry);
}

void TDriver::Click(TControl& control) { ClickWidget(*control.GetWidget()); }

void TDriver::ClickAhead(TShortCut key, TControl& control)
{
    QWindow& list = *QApplication::activePopupWidget()->windowHandle();
    Key(key);
    const QWidget& widget = *control.GetWidget();
    QTest::mouseClick(&list, Qt::LeftButton, {}, list.mapFromGlobal(widget.mapToGlobal(widget.rect().center())));
}

void TDriver::Press(TControl& control)
{
    const QWidget& widget = *control.GetWidget();
    const QPoint place = widget.mapTo(widget.window(), widget.rect().center());
    QTest::mouseMove(widget.window()->windowHandle(), place);
    QTest::mousePress(widget.window()->windowHandle(), Qt::LeftButton, {}, place);
}

void TDriver::Release(TControl& control)
{
    const QWidget& widget = *control.GetWidget();
    QTest::mouseRelease(widget.window()->windowHandle(), Qt::LeftButton, {},
                        widget.mapTo(widget.window(), widget.rect().center()));
}

static QWidget& Face(const TMStatusButton& button)
{
    QWidget* face = button.GetBar().GetButtonWidget(button);
    if (!face)
        throw Exception(AnsiString("The button is not shown: ") + button.GetName());
    return *face;
}

void TDriver::Click(TMStatusButton& button) { ClickWidget(Face(button)); }

// The second press and release alone, soon after the first. No hand is quite still.
static void ClickWidgetAgain(QWidget& whole, const QPointingDevice& device = *QPointingDevice::primaryPointingDevice())
{
    QWidget* part = whole.childAt(whole.rect().center());
    QWidget& widget = part ? *part : whole;
    const QPointF place = widget.mapFrom(&whole, whole.rect().center());
    for (const auto& [type, button, held, moved] :
         {std::tuple(QEvent::MouseButtonDblClick, Qt::LeftButton, Qt::LeftButton, 0),
          std::tuple(QEvent::MouseMove, Qt::NoButton, Qt::LeftButton, 1),
          std::tuple(QEvent::MouseButtonRelease, Qt::LeftButton, Qt::NoButton, 1)}) {
        const QPointF there = place + QPointF(moved, 0);
        QMouseEvent event(type, there, widget.mapToGlobal(there), button, held, {}, &device);
        event.setTimestamp(static_cast<quint64>(QTest::lastMouseTimestamp - QTest::mouseDoubleClickInterval + 1));
        QSpontaneKeyEvent::setSpontaneous(&event);
        qApp->notify(&widget, &event);
    }
}

void TDriver::ClickAgain(TControl& control) { ClickWidgetAgain(*control.GetWidget()); }

static QPointingDevice& TouchScreen()
{
    static QPointingDevice& screen = *QTest::createTouchDevice();
    return screen;
}

void TDriver::TapAgain(TControl& control) { ClickWidgetAgain(*control.GetWidget(), TouchScreen()); }

void TDriver::TapAhead(TControl& control)
{
    QWidget& widget = *control.GetWidget();
    QWindow* window = widget.window()->windowHandle();
    const QPoint place = widget.mapTo(widget.window(), widget.rect().center());
    QMetaObject::invokeMethod(window, [=] {
        auto finger = QTest::touchEvent(window, &TouchScreen(), false);
        finger.press(0, place, window).commit(false);
        finger.release(0, place, window).commit(false);
    }, Qt::QueuedConnection);
}

void TDriver::ClickAgain(TMStatusButton& button) { ClickWidgetAgain(Face(button)); }

int TDriver::CountWidgets() { return static_cast<int>(QApplication::allWidgets().size()); }

void TDriver::Turn(TControl& control)
{
    const QWidget& widget = *control.GetWidget();
    const QPoint place = widget.rect().center();
    QWheelEvent event(widget.mapTo(widget.window(), place), widget.mapToGlobal(place), {}, {0, -120}, {}, {},
                      Qt::NoScrollPhase, false);
    QSpontaneKeyEvent::setSpontaneous(&event);      // only the user's own may bring the focus
    qApp->notify(widget.window()->windowHandle(), &event);
}

void TDriver::Drag(TForm& form, int left, int top, int width, int height)
{
    form.GetWidget()->move(left, top);
    form.GetWidget()->resize(width, height);
}

void TDriver::LeaveProgram()
{
    QWindow other;                                  // whose end leaves the focus nowhere
    other.show();
    other.requestActivate();
}

void TDriver::Close()
{
    QCloseEvent event;
    QSpontaneKeyEvent::setSpontaneous(&event);
    qApp->notify(Application.GetActiveForm()->GetWidget()->windowHandle(), &event);
}

void TDriver::Picture(TForm& form, const std::string& path)
{
    form.GetWidget()->grab().save(QString::fromStdString(path));
}

AnsiString TDriver::Heard(TControl& control)
{
    QWidget* widget = control.GetWidget();
    if (widget->focusProxy())                       // the part that gets the focus
        widget = widget->focusProxy();
    return FromQt(QAccessible::queryAccessibleInterface(widget)->text(QAccessible::Name));
}
