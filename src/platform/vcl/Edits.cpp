#include "vcl/Edits.h"

#include <QApplication>
#include <QCalendarWidget>
#include <QComboBox>
#include <QLineEdit>
#include <QRegularExpression>
#include <QScreen>
#include <QTextBlock>

#include "rtl/Dates.h"
#include "rtl/Exceptions.h"
#include "vcl/Toolkit.h"
#include "vcl/Typing.h"

// ---- TEdit

namespace {

class TLineWidget : public TTypedLine {
public:
    bool KeepWhole = false;     // the press that brings the focus leaves the whole text selected

protected:
    void mousePressEvent(QMouseEvent* event) override
    {
        if (!KeepWhole)
            TTypedLine::mousePressEvent(event);
    }
    void mouseMoveEvent(QMouseEvent* event) override
    {
        if (!KeepWhole)
            TTypedLine::mouseMoveEvent(event);
    }
    void mouseReleaseEvent(QMouseEvent* event) override
    {
        if (!std::exchange(KeepWhole, false))
            TTypedLine::mouseReleaseEvent(event);
    }
};

}

static TLineWidget& Line(QWidget* widget) { return *static_cast<TLineWidget*>(widget); }

TEdit::TEdit(TComponent* owner, TWinControl* parent) : TCustomEdit(owner, parent, new TLineWidget)
{
    TabStop = true;
    W->setBackgroundRole(QPalette::Base);
    Line(W).setTextMargins(2, 0, 2, 0);             // texts of fields and lists begin below each other
    QObject::connect(&Line(W), &QLineEdit::textEdited, [this] { Report(OnChange); });
}

AnsiString TEdit::GetText() const { return FromQt(Line(W).text()); }

void TEdit::SetText(const AnsiString& text)
{
    // What is typed may go on behind a blank: until the field is left, blanks at the ends are the user's.
    const bool typing = GetFocused() && Line(W).isModified() && Trim(text) == Trim(GetText());
    if (text == GetText() || typing)
        return;
    Line(W).setText(ToQt(text));
    Notify(OnChange);
}

bool TEdit::GetReadOnly() const { return Line(W).isReadOnly(); }

void TEdit::SetReadOnly(bool readOnly) { Line(W).setReadOnly(readOnly); }

bool TEdit::GetAllKept() const { return ToQt(GetText()) == Line(W).text(); }

int TEdit::GetSelStart() const
{
    return Line(W).hasSelectedText() ? Line(W).selectionStart() : Line(W).cursorPosition();
}

int TEdit::GetSelLength() const { return static_cast<int>(Line(W).selectedText().size()); }

void TEdit::Select(int start, int length) { Line(W).setSelection(start, length); }

void TEdit::SetPassword(bool password) { Line(W).setEchoMode(password ? QLineEdit::Password : QLineEdit::Normal); }

void TEdit::SetMaxLength(int length)
{
    Line(W).Keep([&] { Line(W).setMaxLength(length > 0 ? length : 32767); });
}

void TEdit::SetAlignment(TAlignment alignment) { Line(W).setAlignment(ToQt(alignment) | Qt::AlignVCenter); }

void TEdit::EndTyping() { Line(W).EndTyping(); }

void TEdit::DoEnter()
{
    const bool hidden = Line(W).echoMode() == QLineEdit::Password;
    const bool mouse = QGuiApplication::mouseButtons() && W->underMouse();
    Line(W).KeepWhole = hidden && mouse;            // nobody can place the caret among stars
    if (!mouse || hidden)
        SelectAll();
    TCustomEdit::DoEnter();
}

// ---- TSLVMemo

static QPlainTextEdit& Memo(QWidget* widget) { return *static_cast<QPlainTextEdit*>(widget); }

TSLVMemo::TSLVMemo(TComponent* owner, TWinControl* parent) : TCustomEdit(owner, parent, new TTypedLines)
{
    TabStop = true;
    W->setBackgroundRole(QPalette::Base);
    Memo(W).setTabChangesFocus(true);
    QObject::connect(&Memo(W), &QPlainTextEdit::textChanged, [this] {
        if (W->hasFocus())                          // typed; the program's own changes report themselves
            Report(OnChange);
    });
}

AnsiString TSLVMemo::GetText() const { return Replace(FromQt(Memo(W).toPlainText()), "\n", "\r\n"); }

void TSLVMemo::SetText(const AnsiString& text)
{
    const AnsiString lines = Replace(Replace(text, "\r\n", "\n"), "\r", "\n");
    if (lines == FromQt(Memo(W).toPlainText()))
        return;
    {
        const QSignalBlocker quiet(&Memo(W));
        Memo(W).setPlainText(ToQt(lines));
    }
    Notify(OnChange);
}

bool TSLVMemo::GetReadOnly() const { return Memo(W).isReadOnly(); }

void TSLVMemo::SetReadOnly(bool readOnly)
{
    Memo(W).setReadOnly(readOnly);
    if (readOnly)                                   // the caret still moves, for reading a long text by keyboard
        Memo(W).setTextInteractionFlags(Qt::TextSelectableByMouse | Qt::TextSelectableByKeyboard);
}

// A line end is one character to Qt.
static int FromQt(const QPlainTextEdit& memo, int position)
{
    return position + memo.document()->findBlock(position).blockNumber();
}

static int ToQt(const AnsiString& text, int position)
{
    return position - static_cast<int>(std::count(text.Bytes().begin(), text.Bytes().begin() + position, '\r'));
}

int TSLVMemo::GetSelStart() const { return FromQt(Memo(W), Memo(W).textCursor().selectionStart()); }

int TSLVMemo::GetSelLength() const { return FromQt(Memo(W), Memo(W).textCursor().selectionEnd()) - GetSelStart(); }

void TSLVMemo::Select(int start, int length)
{
    const AnsiString text = GetText();
    const int from = std::clamp(start, 0, text.Length()), to = std::clamp(start + length, from, text.Length());
    QTextCursor cursor = Memo(W).textCursor();
    cursor.setPosition(ToQt(text, from));
    cursor.setPosition(ToQt(text, to), QTextCursor::KeepAnchor);
    Memo(W).setTextCursor(cursor);
}

bool TSLVMemo::KeepsKey(TShortCut key) const
{
    if (key != vkUp && key != vkDown)
        return TCustomEdit::KeepsKey(key) || (key == vkReturn && !GetReadOnly());
    QTextCursor cursor = Memo(W).textCursor();
    return cursor.movePosition(key == vkUp ? QTextCursor::Up : QTextCursor::Down);
}

void TSLVMemo::EndTyping() { Memo(W).document()->clearUndoRedoStacks(); }

// ---- TDateTimePicker

static const QDate dayZero(1899, 12, 30);

static QDate ReadDate(const QString& text)
{
    static const QRegularExpression forms[] = {
        QRegularExpression("^(?<y>\\d{4})[-.,/ ](?<m>\\d\\d?)[-.,/ ](?<d>\\d\\d?)$"),     // the number pad types a comma
        QRegularExpression("^(?<d>\\d\\d?)[-.,/ ](?<m>\\d\\d?)[-.,/ ](?<y>\\d{4})$"),
        QRegularExpression("^(?<d>\\d\\d?)[.,/ ](?<m>\\d\\d?)[.,/ ](?<y>\\d\\d)$"),       // "27-02-15" has two readings
        QRegularExpression("^(?<y>\\d{4})(?<m>\\d\\d)(?<d>\\d\\d)$"),
        QRegularExpression("^(?<d>\\d\\d)(?<m>\\d\\d)(?<y>\\d{4})$"),
    };
    for (const QRegularExpression& form : forms) {
        const auto found = form.match(text.trimmed());
        const auto part = [&](const char* name) { return found.captured(name).toInt(); };
        const QDate date(part("y") + (found.capturedLength("y") == 2 ? 2000 : 0), part("m"), part("d"));
        if (date.year() > 1752)                     // the first whole year of our calendar, also to the engines
            return date;
    }
    return {};
}

static QString Written(const QDate& date) { return date.toString("yyyy-MM-dd"); }

namespace {

// What is typed replaces the date from the part at the caret on. It is accepted when the field is left.
class TDateLine : public TTypedLine {
public:
    QDate Date;                                     // before anything was typed

    TDateLine()
    {
        connect(this, &QLineEdit::textEdited, [this](const QString& text) {
            for (const int from : {5, 8})           // a whole date behind other parts stands by itself
                if (text.startsWith(Written(FWhole).left(from)) && ReadDate(text.mid(from)).isValid())
                    ShowTyped(text.mid(from));
        });
    }

    void Show(const QDate& date)
    {
        Date = FWhole = date;
        FTypedTo = -1;
        setText(Written(date));
        if (hasFocus())
            selectAll();                            // the next text replaces it
    }

    QDate Read() const                              // invalid: the text is no date
    {
        if (!isModified())
            return Date;
        const QDate date = ReadDate(text());
        return date.isValid() ? date : Completed();
    }

    void Step(int by)
    {
        const QDate date = Read();
        const int part = Part();
        if (!date.isValid())
            return;
        FWhole = part == 0 ? date.addYears(by) : part == 5 ? date.addMonths(by) : date.addDays(by);
        ShowTyped(Written(FWhole));
        SelectFrom(part);
    }

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->matches(QKeySequence::Undo))
            return Show(Date);
        const bool types = !event->text().isEmpty() && event->text()[0].isPrint();
        if (types)
            MakeRoom();
        TTypedLine::keyPressEvent(event);
        if (!types)
            return;
        FTypedTo = cursorPosition();
        if (const QString typed = text(), whole = Written(Completed()); whole.startsWith(typed)) {
            ShowTyped(whole);
            setSelection(static_cast<int>(typed.size()), maxLength());
        }
    }

    void mouseDoubleClickEvent(QMouseEvent* event) override { TakeWord(*event); }     // one part

    void mouseReleaseEvent(QMouseEvent* event) override
    {
        TTypedLine::mouseReleaseEvent(event);
        MakeRoom();
    }

    void MakeRoom() override
    {
        const QDate date = Read();
        if (hasSelectedText() || cursorPosition() == FTypedTo || !date.isValid() || text() != Written(date))
            return;
        FWhole = date;
        SelectFrom(Part());
    }

private:
    int Part() const                                // where the one at the caret begins
    {
        return cursorPosition() < 5 ? 0 : cursorPosition() < 8 ? 5 : 8;
    }

    void SelectFrom(int part)                       // the caret stays at its beginning
    {
        const int end = static_cast<int>(text().size());
        setSelection(end, part - end);
    }

    // The parts behind a typed year or month stay as they were.
    QDate Completed() const
    {
        static const QRegularExpression beginning("^(\\d{4})(?:-(\\d\\d?))?-?$");
        const auto found = beginning.match(text());
        const int month = found.capturedLength(2) ? found.captured(2).toInt() : FWhole.month();
        const QDate first(found.captured(1).toInt(), month, 1);
        return first.isValid() ? first.addDays(std::min(FWhole.day(), first.daysInMonth()) - 1) : first;
    }

    void ShowTyped(const QString& text)
    {
        setText(text);
        setModified(true);
    }

    QDate FWhole;                                   // the latest one in the field, while another is typed over it
    int FTypedTo = -1;                              // typing goes on there
};

class TCalendar : public QCalendarWidget {
public:
    using QCalendarWidget::QCalendarWidget;
    std::function<void()> OnClose;

protected:
    // By Esc, or a click beside it. Keys on their way to a closed window would be lost.
    void closeEvent(QCloseEvent* event) override { event->ignore(), hide(); }

    // The lock screen closes it just before it is shown itself: what the handler asks must not come first.
    void hideEvent(QHideEvent*) override
    {
        const auto closed = [this] {
            if (OnClose)
                Application.Guard(OnClose);
        };
        QMetaObject::invokeMethod(this, closed, Application.GetLocked() ? Qt::QueuedConnection : Qt::DirectConnection);
    }
};

class TDateWidget : public QComboBox {
public:
    TDateLine& Line = *new TDateLine;
    TCalendar Calendar;

    TDateWidget() : Calendar(this)
    {
        setEditable(true);
        setLineEdit(&Line);
        setInsertPolicy(NoInsert);                  // else Enter would make an entry of the text and forget that it was typed
        setCompleter(nullptr);
        Line.setTextMargins(1, 0, 0, 0);            // as in TEdit
        Calendar.setWindowFlags(Qt::Popup);
        Calendar.setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
        Calendar.setDateEditEnabled(false);         // it would take "15" for the 15th of December, "20270512" for the year 512
    }

    void showPopup() override
    {
        const QRect room = screen()->availableGeometry();
        const QSize size = Calendar.sizeHint();
        QPoint place = mapToGlobal(rect().bottomLeft());
        if (place.y() + size.height() > room.bottom())
            place = mapToGlobal(QPoint(0, -size.height()));
        Calendar.move(std::min(place.x(), room.right() - size.width()), place.y());
        Calendar.setSelectedDate(Line.Read().isValid() ? Line.Read() : Line.Date);
        Calendar.show();
        Calendar.setFocus();
    }

protected:
    void wheelEvent(QWheelEvent* event) override    // as in lists: changes nothing by accident
    {
        hasFocus() ? Line.Step(event->angleDelta().y() > 0 ? 1 : -1) : event->ignore();
    }

    void keyPressEvent(QKeyEvent* event) override
    {
        const int key = event->modifiers() & Qt::AltModifier ? 0 : event->key();       // Alt+Down opens the calendar
        const int step = key == Qt::Key_Up       ? 1
                         : key == Qt::Key_Down     ? -1
                         : key == Qt::Key_PageUp   ? 10
                         : key == Qt::Key_PageDown ? -10
                                                   : 0;
        step ? Line.Step(step) : QComboBox::keyPressEvent(event);
    }
};

}

static TDateWidget& DateEdit(QWidget* widget) { return *static_cast<TDateWidget*>(widget); }

TDateTimePicker::TDateTimePicker(TComponent* owner, TWinControl* parent)
    : TWinControl(owner, parent, new TDateWidget)
{
    TabStop = true;
    W->setBackgroundRole(QPalette::Base);
    SetDate(Date());
    TCalendar& calendar = DateEdit(W).Calendar;
    const auto chosen = [this, &calendar](const QDate& date) {
        Application.Guard([&] { SetDate(static_cast<double>(dayZero.daysTo(date))); });
        calendar.hide();
    };
    QObject::connect(&calendar, &QCalendarWidget::clicked, chosen);
    QObject::connect(&calendar, &QCalendarWidget::activated, chosen);
    calendar.OnClose = [this] {
        const TAlive alive(*this);
        AcceptTyped();
        if (alive)
            Notify(OnCloseUp);
    };
}

TDateTimePicker::~TDateTimePicker()
{
    DateEdit(W).Calendar.OnClose = nullptr;
    DateEdit(W).Calendar.hide();
}

double TDateTimePicker::GetDate() const
{
    const QDate date = DateEdit(W).Line.Read();
    if (!date.isValid())
        throw EConvert("\"" + FromQt(DateEdit(W).Line.text()) + "\" nie jest datą");
    return static_cast<double>(dayZero.daysTo(date));
}

void TDateTimePicker::SetDate(double date)
{
    const QDate day = dayZero.addDays(static_cast<qint64>(date));
    TDateLine& line = DateEdit(W).Line;
    const QDate before = line.Date;
    if (day == line.Read())
        return;
    line.Show(day);
    if (day != before)
        Notify(OnChange);
}

void TDateTimePicker::AcceptTyped()
{
    TDateLine& line = DateEdit(W).Line;
    if (!line.isModified())
        return;
    const QDate before = line.Date;
    line.Show(dayZero.addDays(static_cast<qint64>(GetDate())));
    if (line.Date != before)
        Notify(OnChange);
}

void TDateTimePicker::BeginTyping() { DateEdit(W).Line.selectAll(); }

void TDateTimePicker::DoEnter()
{
    if (!QGuiApplication::mouseButtons())
        BeginTyping();
    TWinControl::DoEnter();
}

void TDateTimePicker::DoExit()
{
    const TAlive alive(*this);
    try {
        AcceptTyped();
    } catch (...) {
        if (alive && CanFocus()) {
            BeginTyping();
            SetFocus();
        } else if (alive)                           // nobody could correct it
            DateEdit(W).Line.Show(DateEdit(W).Line.Date);
        throw;
    }
    if (alive)
        TWinControl::DoExit();
}

bool TDateTimePicker::GetDroppedDown() const { return DateEdit(W).Calendar.isVisible(); }
