#include "vcl/Edits.h"

#include <QApplication>
#include <QCalendarWidget>
#include <QDateEdit>
#include <QLineEdit>
#include <QRegularExpression>
#include <QTextBlock>

#include "rtl/Dates.h"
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

void TEdit::SetMaxLength(int length) { Line(W).setMaxLength(length > 0 ? length : 32767); }

void TEdit::SetAlignment(TAlignment alignment) { Line(W).setAlignment(ToQt(alignment) | Qt::AlignVCenter); }

bool TEdit::KeepsKey(TShortCut key) const { return key == ('Z' | scCtrl) && Line(W).isUndoAvailable(); }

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
    if (key == ('Z' | scCtrl))
        return Memo(W).document()->isUndoAvailable();
    if (key != vkUp && key != vkDown)
        return false;
    QTextCursor cursor = Memo(W).textCursor();
    return cursor.movePosition(key == vkUp ? QTextCursor::Up : QTextCursor::Down);
}

// ---- TDateTimePicker

namespace {

class TDateWidget : public QDateEdit {
public:
    explicit TDateWidget(std::function<void()> closed) : FClosed(std::move(closed))
    {
        setCalendarPopup(true);
        setDisplayFormat("yyyy-MM-dd");
        lineEdit()->setTextMargins(1, 0, 0, 0);     // as in TEdit
        calendarWidget()->installEventFilter(this);
        lineEdit()->installEventFilter(this);
    }

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        const QChar sign = event->text().isEmpty() ? QChar() : event->text()[0];
        if (event->key() == Qt::Key_Down && event->modifiers() & Qt::AltModifier) {
            OpenCalendar();
        } else if (sign.isDigit() || sign.isPunct() || sign == ' ') {
            if (FTyped.isEmpty())
                Begin();
            Show(FTyped + sign);
        } else if (event->key() == Qt::Key_Backspace && !FTyped.isEmpty()) {
            Show(FTyped.chopped(1));
        } else if (!sign.isPrint()) {
            Finish();
            QDateEdit::keyPressEvent(event);
        }
    }

    void focusOutEvent(QFocusEvent* event) override
    {
        Finish();
        QDateEdit::focusOutEvent(event);
    }

    void OpenCalendar()                             // Qt does it by mouse only
    {
        const QPointF arrow(width() - 8, height() / 2);
        QMouseEvent press(QEvent::MouseButtonPress, arrow, mapToGlobal(arrow), Qt::LeftButton, Qt::LeftButton, {});
        QDateEdit::mousePressEvent(&press);
    }

    void wheelEvent(QWheelEvent* event) override    // as in lists: changes nothing by accident
    {
        Finish();
        hasFocus() ? QDateEdit::wheelEvent(event) : event->ignore();
    }

    bool eventFilter(QObject* object, QEvent* event) override
    {
        if (object == lineEdit() && event->type() == QEvent::MouseButtonPress)
            Finish();
        if (object == calendarWidget() && event->type() == QEvent::Hide)
            Application.Guard(FClosed);
        if (object == lineEdit() && event->type() == QEvent::MouseButtonRelease)
            setSelectedSection(currentSection());   // typing replaces the part that was clicked
        return QDateEdit::eventFilter(object, event);
    }

private:
    // The toolkit reads each part by itself and passes over digits that don't fit there: "15.02.2027" and "2027-02-31"
    // would become other dates. So a date is read as a whole, from the chosen part on.
    void Begin()
    {
        FBefore = date();
        setSelectedSection(currentSection());
        FTyped = lineEdit()->text().left(lineEdit()->selectionStart());
    }

    // Year or day first. Parts that aren't typed stay as they were.
    QDate Read() const
    {
        static const QRegularExpression separator("\\D"), end("-+$"), parts("^(\\d{4}|(?=-))-?(\\d{0,2})-?(\\d{0,2})$");
        QString text = FTyped;
        text.replace(separator, "-");
        if (const auto found = parts.match(text.remove(end)); found.hasMatch()) {
            const auto part = [&](int number, int before) {
                return found.capturedLength(number) ? found.captured(number).toInt() : before;
            };
            const int year = part(1, FBefore.year()), month = part(2, FBefore.month());
            const QDate date(year, month, part(3, std::min(FBefore.day(), QDate(year, month, 1).daysInMonth())));
            if (date >= minimumDate())
                return date;
        }
        const QDate date = QDate::fromString(text, text.contains('-') ? "d-M-yyyy" : "ddMMyyyy");
        return date >= minimumDate() ? date : QDate();
    }

    void Show(const QString& typed)
    {
        FTyped = typed;
        const QDate date = Read();
        setDate(date.isValid() ? date : FBefore);
        if (const QString whole = text(); !FTyped.isEmpty()) {        // a handler may have left the field
            const QSignalBlocker quiet(lineEdit());
            const QValidator* validator = lineEdit()->validator();
            lineEdit()->setValidator(nullptr);      // it would change what is typed
            lineEdit()->setText(whole.startsWith(typed) ? whole : typed);
            lineEdit()->setValidator(validator);
            lineEdit()->setSelection(static_cast<int>(typed.size()), static_cast<int>(whole.size()));
        }
    }

    void Finish()
    {
        if (FTyped.isEmpty())
            return;
        if (!Read().isValid())
            QApplication::beep();
        const int caret = static_cast<int>(FTyped.size());
        FTyped.clear();
        setDate(date());                            // shows it
        lineEdit()->setCursorPosition(0);
        lineEdit()->setCursorPosition(caret);       // so arrows go on from there
    }

    std::function<void()> FClosed;
    QString FTyped;                                 // with the parts before it; empty: nothing since the last choice
    QDate FBefore;
};

}

static TDateWidget& DateEdit(QWidget* widget) { return *static_cast<TDateWidget*>(widget); }

static const QDate dayZero(1899, 12, 30);

TDateTimePicker::TDateTimePicker(TComponent* owner, TWinControl* parent)
    : TWinControl(owner, parent, new TDateWidget([this] { Notify(OnCloseUp); }))
{
    TabStop = true;
    W->setBackgroundRole(QPalette::Base);
    SetDate(Date());
    QObject::connect(&DateEdit(W), &QDateEdit::dateChanged, [this] { Report(OnChange); });
}

double TDateTimePicker::GetDate() const { return static_cast<double>(dayZero.daysTo(DateEdit(W).date())); }

void TDateTimePicker::SetDate(double date)
{
    if (date == GetDate())
        return;
    {
        const QSignalBlocker quiet(&DateEdit(W));
        DateEdit(W).setDate(dayZero.addDays(static_cast<qint64>(date)));
    }
    Notify(OnChange);
}

bool TDateTimePicker::GetDroppedDown() const { return DateEdit(W).calendarWidget()->isVisible(); }
