// Where texts are typed, pasted or dropped, only what can be kept comes in: the field then shows what will be stored.
#pragma once
#include <QClipboard>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <functional>
#include <optional>

inline namespace vcl {

// The text with its accents joined to their letters. What Windows-1250 lacks becomes the plain sign that looks like it,
// such as a minus, or is left out with a beep. In a number each sign becomes a plain one; nothing is left of a number that
// would become another.
QString Kept(const QString& typed);

// Letters from the keyboard, and from what the desktop has to compose them.
template <class W>
class TTyping : public W {
protected:
    using W::W;
    virtual bool Filters() const { return !W::isReadOnly(); }

    void keyPressEvent(QKeyEvent* event) override
    {
        const QString text = event->text();
        if (!Filters() || event->modifiers() & Qt::ControlModifier || text.isEmpty() || text[0] < QChar(0x80))
            return W::keyPressEvent(event);
        QInputMethodEvent typed;
        typed.setCommitString(text);
        inputMethodEvent(&typed);
    }

    void inputMethodEvent(QInputMethodEvent* event) override
    {
        QString text = event->commitString();
        if (Filters() && !text.isEmpty()) {
            int from = event->replacementStart(), length = event->replacementLength();
            if (const QString before = LetterBefore(); text[0].isMark() && length == 0 && !before.isEmpty()) {
                text.prepend(before);
                from = -(length = 1);
            }
            event->setCommitString(Kept(text), from, length);
        }
        W::inputMethodEvent(event);
    }

private:
    QString LetterBefore() const                    // the caret; none while something is selected
    {
        const int caret = W::inputMethodQuery(Qt::ImCursorPosition).toInt();
        const bool selected = !W::inputMethodQuery(Qt::ImCurrentSelection).toString().isEmpty();
        return selected || caret == 0 ? QString() : W::inputMethodQuery(Qt::ImSurroundingText).toString().mid(caret - 1, 1);
    }
};

class TTypedLine : public TTyping<QLineEdit> {
public:
    using TTyping::TTyping;
    void EndTyping();                               // nothing that was typed until now can be taken back
    void Keep(const std::function<void()>& change); // text, caret and selection, where the toolkit would begin anew

protected:
    bool Filters() const override { return !isReadOnly() && echoMode() == Normal; }    // a hidden text stays as it is
    virtual void MakeRoom() {}                      // before a pasted text comes in at the caret
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void TakeWord(QMouseEvent& click);              // the one below the mouse
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    QString Allowed(const QString& typed) const;    // the first line that is not empty, also in a hidden field
    void Paste(QClipboard::Mode from);
    std::optional<QPointF> FDoubleClick;            // until the mouse moves from there
};

class TTypedLines : public TTyping<QPlainTextEdit> {
protected:
    void insertFromMimeData(const QMimeData* source) override;
    void mouseMoveEvent(QMouseEvent* event) override;
};

}    // namespace vcl
