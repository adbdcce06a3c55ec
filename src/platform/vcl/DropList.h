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
        view()->setCurrentIndex({});                // else the toolkit begins at the first entry, without showing it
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
        if (object != view() || event->type() != QEvent::ShortcutOverride || view()->currentIndex().isValid())
            return QComboBox::eventFilter(object, event);
        const int key = static_cast<QKeyEvent*>(event)->key();
        if (key != Qt::Key_Return && key != Qt::Key_Enter)
            return false;
        hidePopup();
        return true;
    }

private:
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
