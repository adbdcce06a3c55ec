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

void TEdit::SetMaxLength(int length) { Line(W).setMaxLength(length > 0 ? length : 32767); }

void TEdit::SetAlignment(TAlignment alignment) { Line(W).setAlignment(ToQt(alignment) | Qt::AlignVCenter); }

bool TEdit::KeepsKey(TShortCut key) const { return key == ('Z' | scCtrl) && Line(W).isUndoAvailable(); }

void TEdit::EndTyping()
{
    const int from = GetSelStart(), length = GetSelLength();
    Line(W).setText(Line(W).text());
    Select(from, length);
}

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

static const QDate dayZero(1899, 12, 30);

static QDate ReadDate(const QString& text)
{
    static const QRegularExpression forms[] = {
        QRegularExpression("^(?<y>\\d{4})([-./ ])(?<m>\\d\\d?)\\2(?<d>\\d\\d?)$"),
        QRegularExpression("^(?<d>\\d\\d?)([-./ ])(?<m>\\d\\d?)\\2(?<y>\\d{4})$"),
        QRegularExpression("^(?<d>\\d\\d?)([./ ])(?<m>\\d\\d?)\\2(?<y>\\d\\d)$"),      // "27-02-15" has two readings
        QRegularExpression("^(?<y>\\d{4})(?<m>\\d\\d)(?<d>\\d\\d)$"),
        QRegularExpression("^(?<d>\\d\\d)(?<m>\\d\\d)(?<y>\\d{4})$"),
    };
    for (const QRegularExpression& form : forms) {
        const auto found = form.match(text);
        const auto part = [&](const char* name) { return found.captured(name).toInt(); };
        const QDate date(part("y") < 100 ? part("y") + 2000 : part("y"), part("m"), part("d"));
        if (date >= dayZero)
            return date;
    }
    return {};
}

namespace {

// What is typed replaces the date from the part with the caret on. It is read when the field is left.
class TDateLine : public TTypedLine {
public:
    QDate Date;                                     // before anything was typed

    TDateLine()
    {
        connect(this, &QLineEdit::textEdited, [this](const QString& text) {
            for (const int from : {5, 8})           // a whole date behind other parts stands by itself
                if (text.startsWith(Written().left(from)) && ReadDate(text.mid(from)).isValid())
                    ShowTyped(text.mid(from));
        });
    }

    void Show(const QDate& date)
    {
        Date = date;
        setText(Written());
        if (hasFocus())
            selectAll();                            // the next text replaces it
    }

    QDate Read() const { return isModified() ? ReadDate(text().trimmed()) : Date; }    // invalid: the text is no date

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        const bool types = !event->text().isEmpty() && event->text()[0].isPrint();
        if (types || event->matches(QKeySequence::Paste))
            SelectPart();
        TTypedLine::keyPressEvent(event);
        if (types)
            Complete();
    }

    void mouseReleaseEvent(QMouseEvent* event) override
    {
        TTypedLine::mouseReleaseEvent(event);
        SelectPart();
    }

private:
    QString Written() const { return Date.toString("yyyy-MM-dd"); }

    void SelectPart()
    {
        const int caret = cursorPosition();
        if (!isModified() && !hasSelectedText())
            setSelection(caret < 5 ? 0 : caret < 8 ? 5 : 8, maxLength());
    }

    // The parts behind a typed year or month stay, until others are typed.
    void Complete()
    {
        static const QRegularExpression beginning("^\\d{4}(-\\d\\d)?-?$");
        const QString typed = text();
        if (!beginning.match(typed).hasMatch())
            return;
        ShowTyped(typed + Written().mid(typed.size()));
        setSelection(static_cast<int>(typed.size()), maxLength());
    }

    void ShowTyped(const QString& text)
    {
        setText(text);
        setModified(true);
    }
};

class TCalendar : public QCalendarWidget {
public:
    using QCalendarWidget::QCalendarWidget;
    std::function<void()> OnClose;

protected:
    void hideEvent(QHideEvent*) override
    {
        if (OnClose)
            Application.Guard(OnClose);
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
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }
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
    if (day == DateEdit(W).Line.Read())
        return;
    DateEdit(W).Line.Show(day);
    Notify(OnChange);
}

void TDateTimePicker::AcceptTyped()
{
    TDateLine& line = DateEdit(W).Line;
    const QDate before = line.Date;
    line.selectAll();                               // when it is refused, the next text replaces it
    line.Show(dayZero.addDays(static_cast<qint64>(GetDate())));
    if (line.Date != before)
        Notify(OnChange);
}

void TDateTimePicker::DoEnter()
{
    if (!QGuiApplication::mouseButtons())
        DateEdit(W).Line.selectAll();
    TWinControl::DoEnter();
}

void TDateTimePicker::DoExit()
{
    const TAlive alive(*this);
    try {
        AcceptTyped();
    } catch (...) {
        if (alive)
            SetFocus();
        throw;
    }
    if (alive)
        TWinControl::DoExit();
}

bool TDateTimePicker::GetDroppedDown() const { return DateEdit(W).Calendar.isVisible(); }
