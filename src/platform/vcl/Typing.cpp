#include "vcl/Typing.h"

#include <QApplication>
#include <QMenu>
#include <QMimeData>
#include <QRegularExpression>
#include <algorithm>

#include "vcl/Toolkit.h"

// The plain sign that looks the same, for texts from web pages and office programs.
static QString Plain(char32_t letter)
{
    static constexpr std::u32string_view quotes = U"\u2018\u2019\u201A\u201B\u2032\u02BC",
                                         doubleQuotes = U"\u201C\u201D\u201E\u201F\u2033";
    if (letter > 0xFF00 && letter < 0xFF5F)         // as wide as a Chinese letter
        return QChar(static_cast<char16_t>(letter - 0xFEE0));
    if (letter == U'\u2044')                        // within a fraction
        return "/";
    if (letter == U'\u2212' || QChar::category(letter) == QChar::Punctuation_Dash)
        return "-";
    if (QChar::category(letter) == QChar::Separator_Space)
        return " ";
    return quotes.find(letter) != quotes.npos ? "'" : doubleQuotes.find(letter) != quotes.npos ? "\"" : "";
}

// What names of goods hold beside Windows-1250, in plain signs: n for ñ, fi for the ligature, m2 for m², CO2 for CO₂, 1 1/4
// for 1¼. Left out, they would make another name or size. A fraction by itself may go on with a number before the caret.
static QString Spelt(char32_t letter, const QString& before)
{
    static const QRegularExpression metres(R"((^|\P{L})[cdkm]?m$)", QRegularExpression::CaseInsensitiveOption),
        formula(R"([\p{L})\]](\d+[.,])?\d*$)");    // also PM₂.₅; not the 4 of ³⁄₄, whose 3 stays out
    if (letter == U'μ')                             // the Greek one
        return "µ";
    if (letter == U'ℹ')                             // a picture beside a name, as the ⓘ below
        return "";
    QString plain = QString::fromUcs4(&letter, 1).normalized(QString::NormalizationForm_KD);
    switch (QChar::decompositionTag(letter)) {
    case QChar::Circle:                             // the ⓘ of web pages
    case QChar::Super:                              // no footnote
        return (letter == U'²' || letter == U'³') && metres.match(before.right(3)).hasMatch() ? plain : QString();
    case QChar::Sub:
        return plain[0].isDigit() && formula.match(before.right(9)).hasMatch() ? plain : QString();
    case QChar::Fraction:
        return before.isEmpty() ? QString() : (before.back().isDigit() ? " " : "") + plain.replace(QChar(0x2044), '/');
    default:
        plain.removeIf([](QChar part) { return part.isMark(); });
        return std::all_of(plain.begin(), plain.end(),
                           [](QChar part) { return part.isLetterOrNumber() && part < QChar(0x80); })
                   ? plain
                   : QString();
    }
}

QString vcl::Kept(const QString& typed)
{
    const bool number = std::any_of(typed.begin(), typed.end(), [](QChar letter) { return letter.isDigit(); }) &&
                        std::none_of(typed.begin(), typed.end(), [](QChar letter) { return letter.isLetter(); });
    QString kept;
    bool all = true;
    for (const char32_t letter : typed.normalized(QString::NormalizationForm_C).toStdU32String()) {
        const QString one = QString::fromUcs4(&letter, 1);
        const QString plain = Plain(letter);
        const bool known = ToQt(FromQt(one)) == one && letter != QChar::Nbsp;
        QString sign = known && (!number || plain.isEmpty()) ? one : plain;
        if (sign.isEmpty() && !number)
            sign = Spelt(letter, kept);
        if (sign.isEmpty() && number && (QChar::isNumber(letter) || QChar::isPunct(letter))) {
            Application.Beep();
            return {};                              // the rest would be another number
        }
        kept += sign;
        all = all && !sign.isEmpty();
    }
    if (!all)
        Application.Beep();
    return kept;
}

// ---- One line

QString TTypedLine::Allowed(const QString& typed) const
{
    const auto ends = [](QChar letter) {
        return letter == '\r' || letter == '\n' || letter == QChar::LineSeparator || letter == QChar::ParagraphSeparator;
    };
    const auto from = std::find_if_not(typed.begin(), typed.end(), ends);
    const QString line(from, std::find_if(from, typed.end(), ends) - from);
    return Filters() ? Kept(line) : line;
}

// The toolkit's own way of pasting can't be changed, so it is passed by wherever it begins.
void TTypedLine::Paste(QClipboard::Mode from)
{
    const QString text = Allowed(QGuiApplication::clipboard()->text(from));
    if (text.isEmpty())
        return;
    MakeRoom();
    if (!text.mid(maxLength() - this->text().size() + selectedText().size()).trimmed().isEmpty())
        Application.Beep();                         // its end stays out
    insert(text);
}

void TTypedLine::EndTyping()
{
    Keep([] {});                                    // the toolkit's only way
    setModified(false);
}

void TTypedLine::Keep(const std::function<void()>& change)
{
    const QString kept = text();
    const int caret = cursorPosition(), from = selectionStart(), length = static_cast<int>(selectedText().size());
    const bool modified = isModified();
    change();
    setText(kept);
    const int anchor = std::min(caret == from ? from + length : from, static_cast<int>(text().size()));
    length ? setSelection(anchor, caret - anchor) : setCursorPosition(caret);
    setModified(modified);
}

void TTypedLine::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::DeleteCompleteLine))       // Ctrl+U: of a button that can't be pressed just now
        return event->ignore();
    !isReadOnly() && event->matches(QKeySequence::Paste) ? Paste(QClipboard::Clipboard) : TTyping::keyPressEvent(event);
}

void TTypedLine::mousePressEvent(QMouseEvent* event)
{
    FDoubleClick.reset();
    TTyping::mousePressEvent(event);
}

// The toolkit takes what stands behind the nearest gap: of 5% the sign, when the right half of the 5 is clicked.
void TTypedLine::TakeWord(QMouseEvent& click)
{
    const QString letter = displayText().mid(cursorPositionAt(click.position().toPoint()) - 1, 1);
    const QPointF place = click.position() - QPointF((fontMetrics().horizontalAdvance(letter) - 1) / 2, 0);
    QMouseEvent onLetter(click.type(), place, click.globalPosition(), click.button(), click.buttons(), click.modifiers());
    TTyping::mouseDoubleClickEvent(&onLetter);
    const int from = selectionStart(), length = static_cast<int>(selectedText().size());
    TTyping::mouseDoubleClickEvent(&click);         // tells the toolkit where a third click belongs
    if (length)
        setSelection(from, length);
}

// Of 6,99 the toolkit takes one side of the comma.
void TTypedLine::mouseDoubleClickEvent(QMouseEvent* event)
{
    TakeWord(*event);
    if (event->button() != Qt::LeftButton)
        return;
    FDoubleClick = event->position();
    static const QRegularExpression prices(R"((?<![\w.,])(-?(\d{1,3}([\s.]\d{3})+|\d+)[.,]\d+|-\d+)(?![.,]?\d))",
                                           QRegularExpression::UseUnicodePropertiesOption);
    const int at = selectionStart();
    for (auto found = prices.globalMatch(displayText()); hasSelectedText() && found.hasNext();)
        if (const auto price = found.next(); price.capturedStart() <= at && at < price.capturedEnd())
            return setSelection(static_cast<int>(price.capturedStart()), static_cast<int>(price.capturedLength()));
}

// The toolkit would select anew when the hand isn't still.
void TTypedLine::mouseMoveEvent(QMouseEvent* event)
{
    if (FDoubleClick && (event->position() - *FDoubleClick).manhattanLength() < QApplication::startDragDistance())
        return;
    FDoubleClick.reset();
    TTyping::mouseMoveEvent(event);
}

void TTypedLine::mouseReleaseEvent(QMouseEvent* event)
{
    if (isReadOnly() || event->button() != Qt::MiddleButton || !QGuiApplication::clipboard()->supportsSelection())
        return TTyping::mouseReleaseEvent(event);
    deselect();
    Paste(QClipboard::Selection);
}

void TTypedLine::contextMenuEvent(QContextMenuEvent* event)
{
    QMenu* menu = createStandardContextMenu();
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (QAction* action : menu->actions())
        if (action->text().endsWith('\t' + QKeySequence(QKeySequence::Paste).toString(QKeySequence::NativeText))) {
            action->disconnect(this);
            connect(action, &QAction::triggered, this, [this] { Paste(QClipboard::Clipboard); });
        }
    menu->popup(event->globalPos());
}

void TTypedLine::dropEvent(QDropEvent* event)
{
    const QString text = event->mimeData()->text();
    const auto room = maxLength() - this->text().size();
    QMimeData kept;
    kept.setText(Allowed(text));
    QDropEvent drop(event->position(), event->possibleActions(), &kept, event->buttons(), event->modifiers());
    drop.setDropAction(event->dropAction());
    TTyping::dropEvent(&drop);
    const bool whole = kept.text() == text && text.size() <= room;
    event->setDropAction(whole ? drop.dropAction() : Qt::CopyAction);      // the rest stays where it came from
    event->setAccepted(drop.isAccepted());
}

// ---- Several lines

void TTypedLines::insertFromMimeData(const QMimeData* source)
{
    if (!source || !source->hasText())              // a clipboard that was never filled ends the program in Qt 6.4
        return;
    QMimeData kept;
    kept.setText(Kept(source->text().replace(QChar::LineSeparator, '\n').replace(QChar::ParagraphSeparator, '\n')));
    QPlainTextEdit::insertFromMimeData(&kept);
}

// A text that is dragged away is dropped within this call. Qt then goes on as if the button were still held, and drags
// again: no key or click would get through.
void TTypedLines::mouseMoveEvent(QMouseEvent* event)
{
    TTyping::mouseMoveEvent(event);
    if (event->buttons() & Qt::LeftButton && !(QGuiApplication::mouseButtons() & Qt::LeftButton)) {
        QMouseEvent release(QEvent::MouseButtonRelease, event->position(), event->globalPosition(), Qt::LeftButton, {}, {});
        mouseReleaseEvent(&release);
    }
}
