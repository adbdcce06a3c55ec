// A list that opens below its field. While no entry is chosen, none has the keys either: Down takes the first one, and
// Enter closes the list without a choice.
#pragma once
#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>

inline namespace vcl {

class TDropList : public QComboBox {
public:
    using QComboBox::QComboBox;

    void showPopup() override
    {
        // Qt 6.4 marks only a chosen one, and else begins at the first, without showing it. Qt 6.8 marks none anew.
        view()->setCurrentIndex(model()->index(currentIndex(), modelColumn()));
        FSearches = FAlt = false;
        view()->installEventFilter(this);
        QComboBox::showPopup();
    }

    // The entry that is marked in an open list becomes the chosen one, as by Enter.
    static void Take()
    {
        QWidget* open = QApplication::activePopupWidget();
        auto* list = open ? dynamic_cast<TDropList*>(open->parentWidget()) : nullptr;
        const int marked = list ? list->view()->currentIndex().row() : -1;
        if (marked < 0 || marked == list->currentIndex())
            return;
        open->hide();                               // hidePopup would tell of it behind the field's exit
        list->setCurrentIndex(marked);
        emit list->activated(marked);
    }

protected:
    bool eventFilter(QObject* object, QEvent* event) override
    {
        if (object == view() && event->type() == QEvent::KeyPress && !FSearches)
            return BeginsSearch(*static_cast<QKeyEvent*>(event));
        if (object != view() || event->type() != QEvent::ShortcutOverride || !Closes(*static_cast<QKeyEvent*>(event)))
            return QComboBox::eventFilter(object, event);
        hidePopup();
        return true;
    }

private:
    // Without a choice. Qt 6.8 would take the marked entry by Alt+Down and F4, or none in place of a typed text, and close
    // the list past hidePopup by Escape.
    bool Closes(const QKeyEvent& key) const
    {
        switch (key.key()) {
        case Qt::Key_Return:
        case Qt::Key_Enter: return !view()->currentIndex().isValid();
        case Qt::Key_Down: return key.modifiers() & Qt::AltModifier;
        default: return key.key() == Qt::Key_F4 || key.key() == Qt::Key_Escape;
        }
    }

    // Letters of the list before would go on within a second, as in the row above.
    bool BeginsSearch(const QKeyEvent& key)
    {
        const QString typed = key.text();
        FAlt = FAlt || key.key() == Qt::Key_Alt;
        const bool command = key.modifiers() & (Qt::ControlModifier | Qt::MetaModifier) ||
                             (FAlt && key.modifiers() & Qt::AltModifier);
        FSearches = !command && !typed.isEmpty() && typed[0].isPrint() && !typed[0].isSpace();
        if (!FSearches)
            return false;
        const int pause = QApplication::keyboardInputInterval();
        QApplication::setKeyboardInputInterval(0);
        view()->keyboardSearch(typed);
        QApplication::setKeyboardInputInterval(pause);
        return true;
    }

    // Since the list has opened: a search has begun; Alt was pressed. That of Alt+Down may still be held.
    bool FSearches = false, FAlt = false;
};

}    // namespace vcl
