#include "vcl/CellField.h"

#include <QKeyEvent>

#include "vcl/EarlyInput.h"
#include "vcl/Toolkit.h"

TCellField::TCellField(QWidget* parent) : QWidget(parent), FLine(this), FList(*this), FUp(this), FDown(this)
{
    setFocusPolicy(Qt::StrongFocus);
    setBackgroundRole(QPalette::Base);
    FLine.setFrame(false);
    FLine.setTextMargins(2, 0, 2, 0);               // as in TEdit
    for (QToolButton* button : {&FUp, &FDown}) {
        const bool down = button == &FDown;
        button->setArrowType(down ? Qt::DownArrow : Qt::UpArrow);
        button->setFocusPolicy(Qt::NoFocus);
        button->setAutoRepeat(true);
        button->setAutoRaise(true);
        connect(button, &QToolButton::clicked, [this, down, button] {
            const bool repeats = button->isDown();
            if (repeats)                            // but while the program worked, it was let go, or its row has gone
                EarlyInput.Collect(false);
            if (repeats && (!button->isDown() || EarlyInput.GetReleaseWaits()))
                return;
            Application.Guard([this, down] {
                if (OnSpin)
                    OnSpin(down);
            });
        });
    }
    connect(&FList, &QComboBox::activated, [this](int index) {
        Application.Guard([this, index] {
            if (OnChoose)
                OnChoose(FList.itemText(index), index);
        });
    });
    SetStyle(mesEdit, true);
}

void TCellField::SetStyle(TMEditStyle style, bool typing)
{
    FStyle = style;
    FLine.setReadOnly(!typing);
    FLine.setVisible(style != mesDrop);
    FList.setVisible(style == mesDrop);
    setFocusProxy(&GetEditWidget());
    FUp.setVisible(style == mesUpDown);
    FDown.setVisible(style == mesUpDown);
    Arrange();
}

void TCellField::Arrange()
{
    const int buttons = FStyle == mesUpDown ? std::min(height() * 3 / 4, fontMetrics().height() * 3 / 2) : 0;
    FLine.setGeometry(1, 1, width() - 2 - buttons, height() - 2);
    FList.setGeometry(rect());
    FUp.setGeometry(width() - 1 - buttons, 1, buttons, height() / 2 - 1);
    FDown.setGeometry(width() - 1 - buttons, height() / 2, buttons, height() - height() / 2 - 1);
}

void TCellField::showEvent(QShowEvent*)
{
    if (OnFirstSeen)
        Application.Guard(OnFirstSeen);
}

void TCellField::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    DrawField(painter, rect(), *this, FLine.hasFocus());
}

void TCellField::SetText(const QString& text)
{
    const bool selected = FLine.selectedText() == FLine.text();
    if (text != FLine.text())                       // else the program only refreshes it, and the caret stays
        FLine.setText(text);
    FLine.EndTyping();
    if (selected)
        FLine.selectAll();
    if (FStyle == mesDrop && !GetListOpen()) {
        FList.clear();
        FList.addItem(text);
    }
}

void TCellField::Accept(const std::function<void(const AnsiString& text)>& accept)
{
    if (!GetTyped())
        return;
    const QString typed = GetText();
    FLine.setModified(false);
    try {
        accept(FromQt(typed));
    } catch (...) {
        FLine.setModified(GetText() == typed);
        FLine.selectAll();                          // the next try replaces it
        throw;
    }
}

bool TCellField::GetListOpen() const { return FList.view()->isVisible(); }

QWidget& TCellField::GetEditWidget() { return FStyle == mesDrop ? static_cast<QWidget&>(FList) : FLine; }

// At the ends of the text the arrows belong to the grid.
void TCellField::TLine::keyPressEvent(QKeyEvent* event)
{
    const bool plain = !hasSelectedText() && event->modifiers() == Qt::NoModifier;
    if (plain && ((event->key() == Qt::Key_Left && cursorPosition() == 0) ||
                  (event->key() == Qt::Key_Right && cursorPosition() == text().size())))
        event->ignore();
    else
        TTypedLine::keyPressEvent(event);
}

void TCellField::TList::showPopup()
{
    TStringList list;
    int rows = maxVisibleItems();
    Application.Guard([&] {
        if (FField.OnGetList)
            FField.OnGetList(list, rows);
    });
    if (!isVisible())                               // the handler has closed the cell
        return;
    const QString text = currentText();
    clear();
    for (const AnsiString& entry : list)
        addItem(ToQt(entry));
    setCurrentIndex(findText(text));
    setMaxVisibleItems(rows);
    TDropList::showPopup();
}

// A closed list changes its value only on purpose; Alt+Down opens it.
void TCellField::TList::keyPressEvent(QKeyEvent* event)
{
    const bool opens = event->modifiers() & Qt::AltModifier || event->key() == Qt::Key_Space;
    opens ? QComboBox::keyPressEvent(event) : event->ignore();
}
