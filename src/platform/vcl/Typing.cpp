#include "vcl/Typing.h"

#include <QGuiApplication>
#include <QMenu>
#include <QMimeData>

#include "vcl/Toolkit.h"

QString vcl::Kept(const QString& typed)
{
    QString kept;
    bool all = true;
    for (const char32_t letter : typed.normalized(QString::NormalizationForm_C).toStdU32String()) {
        const QString one = QString::fromUcs4(&letter, 1);
        if (ToQt(FromQt(one)) == one)
            kept += one;
        else
            all = false;
    }
    if (!all)
        Application.Beep();
    return kept;
}

QString vcl::KeptLine(const QString& typed)
{
    const auto end = std::find_if(typed.begin(), typed.end(), [](QChar letter) {
        return letter == '\r' || letter == '\n' || letter == QChar::LineSeparator || letter == QChar::ParagraphSeparator;
    });
    return Kept(typed.left(end - typed.begin()));
}

// ---- One line

// The toolkit's own way of pasting can't be changed, so it is passed by wherever it begins.
void TTypedLine::Paste(QClipboard::Mode from)
{
    const QString text = QGuiApplication::clipboard()->text(from);
    if (const QString kept = Filters() ? KeptLine(text) : text; !kept.isEmpty())
        insert(kept);
}

void TTypedLine::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::DeleteCompleteLine))       // Ctrl+U: of a button that can't be pressed just now
        return event->ignore();
    Filters() && event->matches(QKeySequence::Paste) ? Paste(QClipboard::Clipboard) : TTyping::keyPressEvent(event);
}

void TTypedLine::mouseReleaseEvent(QMouseEvent* event)
{
    if (!Filters() || event->button() != Qt::MiddleButton || !QGuiApplication::clipboard()->supportsSelection())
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
    kept.setText(Filters() ? KeptLine(text) : text);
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
