#include "vcl/Lists.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QHelpEvent>
#include <QLineEdit>
#include <QListWidget>
#include <QStyle>
#include <QToolTip>

#include "vcl/DropList.h"
#include "vcl/Forms.h"
#include "vcl/Toolkit.h"
#include "vcl/Typing.h"

inline namespace vcl {

class TComboWidget : public TDropList {
public:
    TCustomComboBox* Control = nullptr;

    void showPopup() override
    {
        const TAlive alive(*Control);
        Application.Guard([this] { Control->Notify(Control->OnDropDown); });
        if (!alive)
            return;
        Control->ShowItems();
        FindTyped();
        TDropList::showPopup();
    }

    void hidePopup() override
    {
        const bool open = view()->isVisible();
        QComboBox::hidePopup();
        if (open)                                   // later: the new entry is chosen only after this call
            QMetaObject::invokeMethod(this, [this] {
                Application.Guard([this] { Control->Notify(Control->OnCloseUp); });
            }, Qt::QueuedConnection);
    }

protected:
    void paintEvent(QPaintEvent* event) override
    {
        Control->ShowItems();
        QComboBox::paintEvent(event);
    }

    // Letters search for an entry, and a blank behind them does too. Any other blank opens the list.
    void keyPressEvent(QKeyEvent* event) override
    {
        Control->ShowItems();
        if (event->key() == Qt::Key_PageUp || event->key() == Qt::Key_PageDown)
            FindTyped();
        const bool blank = event->key() == Qt::Key_Space;
        if (blank && !isEditable() && FTyped.isValid() && !FTyped.hasExpired(QApplication::keyboardInputInterval())) {
            QKeyEvent letter(event->type(), 0, event->modifiers(), " ");
            QComboBox::keyPressEvent(&letter);
        } else {
            QComboBox::keyPressEvent(event);
        }
        if (!blank && !event->text().isEmpty())
            FTyped.start();
    }

    void wheelEvent(QWheelEvent* event) override    // turning the wheel over a form must change nothing by accident
    {
        if (!hasFocus())
            return event->ignore();
        FindTyped();
        QComboBox::wheelEvent(event);
    }

    bool event(QEvent* event) override              // a text too long for the box is shown as its hint
    {
        if (event->type() == QEvent::ToolTip && toolTip().isEmpty() &&
            fontMetrics().horizontalAdvance(currentText()) > width() - 30) {
            QToolTip::showText(static_cast<QHelpEvent*>(event)->globalPos(), currentText().toHtmlEscaped(), this);
            return true;
        }
        return QComboBox::event(event);
    }

private:
    // Else Enter would bring the old entry back, and the wheel would go on from there.
    void FindTyped()
    {
        if (const QString typed = currentText(); isEditable() && typed != itemText(currentIndex())) {
            const QSignalBlocker quiet(this);
            static_cast<TTypedLine*>(lineEdit())->Keep([this] { setCurrentIndex(Control->GetItemIndex()); });
        }
    }

    QElapsedTimer FTyped;
};

}

static TComboWidget& Combo(QWidget* widget) { return *static_cast<TComboWidget*>(widget); }

TCustomComboBox::TCustomComboBox(TComponent* owner, TWinControl* parent) : TWinControl(owner, parent, new TComboWidget)
{
    Combo(W).Control = this;
    TabStop = true;
    const auto changed = [this] { Report(OnChange); };
    QObject::connect(&Combo(W), &QComboBox::activated, changed);
    QObject::connect(&Combo(W), &QComboBox::editTextChanged, [this, changed] {
        if (Combo(W).lineEdit() && Combo(W).lineEdit()->isModified())
            changed();
    });
}

void TCustomComboBox::ShowItems() const
{
    if (std::equal(FItems.begin(), FItems.end(), FShown.begin(), FShown.end()))
        return;
    const int chosen = Combo(W).currentIndex();
    const AnsiString text = chosen >= 0 && chosen < FShown.GetCount() ? FShown[chosen] : AnsiString();
    FShown = FItems;
    const QSignalBlocker quiet(&Combo(W));
    const auto show = [&] {
        Combo(W).clear();
        for (const AnsiString& item : FItems)
            Combo(W).addItem(ToQt(item));
        const bool same = chosen >= 0 && chosen < FItems.GetCount() && FItems[chosen] == text;
        Combo(W).setCurrentIndex(same ? chosen : chosen < 0 ? -1 : FItems.IndexOf(text));
    };
    auto* line = static_cast<TTypedLine*>(Combo(W).lineEdit());
    line ? line->Keep(show) : show();
}

int TCustomComboBox::GetItemIndex() const
{
    ShowItems();
    // The toolkit keeps the old entry while something else is typed.
    const int chosen = Combo(W).currentIndex();
    return Combo(W).currentText() == Combo(W).itemText(chosen) ? chosen : FItems.IndexOf(GetText());
}

void TCustomComboBox::SetItemIndex(int index)
{
    ShowItems();
    Combo(W).setCurrentIndex(index < FItems.GetCount() ? index : -1);
}

AnsiString TCustomComboBox::GetText() const
{
    ShowItems();
    return FromQt(Combo(W).currentText());
}

void TCustomComboBox::SetText(const AnsiString& text)
{
    if (Combo(W).isEditable()) {
        const bool typing = GetFocused() && Combo(W).lineEdit()->isModified() && Trim(text) == Trim(GetText());
        if (text != GetText() && !typing)           // as in TEdit
            Combo(W).setEditText(ToQt(text));
    } else
        SetItemIndex(FItems.IndexOf(text));
}

void TCustomComboBox::SetStyle(TComboBoxStyle style)
{
    Combo(W).setEditable(style == csDropDown);
    Combo(W).setInsertPolicy(QComboBox::NoInsert);
    if (style == csDropDownList)
        return;
    Combo(W).setLineEdit(new TTypedLine);
    Combo(W).setCompleter(nullptr);
    Combo(W).lineEdit()->setTextMargins(1, 0, 0, 0);           // as in TEdit
}

void TCustomComboBox::SetMaxLength(int length)
{
    if (auto* line = static_cast<TTypedLine*>(Combo(W).lineEdit()))
        line->Keep([&] { line->setMaxLength(length); });
}

bool TCustomComboBox::KeepsKey(TShortCut key) const { return TWinControl::KeepsKey(key) && Combo(W).isEditable(); }

void TCustomComboBox::BeginTyping()
{
    if (Combo(W).lineEdit())
        Combo(W).lineEdit()->selectAll();
}

void TCustomComboBox::EndTyping()
{
    if (auto* line = static_cast<TTypedLine*>(Combo(W).lineEdit()))
        line->EndTyping();
}

void TCustomComboBox::DoEnter()
{
    if (!QGuiApplication::mouseButtons())
        BeginTyping();
    TWinControl::DoEnter();
}

bool TCustomComboBox::GetDroppedDown() const { return Combo(W).view()->isVisible(); }

void TCustomComboBox::SetDroppedDown(bool open) { open ? Combo(W).showPopup() : Combo(W).hidePopup(); }

int TCustomComboBox::GetDropDownCount() const { return Combo(W).maxVisibleItems(); }

void TCustomComboBox::SetDropDownCount(int count) { Combo(W).setMaxVisibleItems(count); }

int TCustomComboBox::GetDroppedWidth() const { return std::max(Combo(W).view()->minimumWidth(), GetWidth()); }

void TCustomComboBox::SetDroppedWidth(int width) { Combo(W).view()->setMinimumWidth(width); }

int TCustomComboBox::GetScrollBarWidth()
{
    Application.Start();
    const TForm* form = Application.GetActiveForm();
    return QApplication::style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, form ? form->GetWidget() : nullptr);
}

// ---- TListBox

static QListWidget& List(QWidget* widget) { return *static_cast<QListWidget*>(widget); }

TListBox::TListBox(TComponent* owner, TWinControl* parent) : TWinControl(owner, parent, new QListWidget)
{
    TabStop = true;
    W->setBackgroundRole(QPalette::Base);
    SetDrawStyle(slvcdsAero);
    QObject::connect(&List(W), &QListWidget::currentRowChanged, [this] { Report(OnChange); });
    QObject::connect(&List(W), &QListWidget::itemDoubleClicked, [this] { Report(OnDblClick); });
}

bool TListBox::KeepsKey(TShortCut key) const
{
    return (key == vkUp && GetItemIndex() > 0) || (key == vkDown && GetItemIndex() < FItems.GetCount() - 1);
}

void TListBox::SetItems(const TStringList& items)
{
    FItems = items;
    const QSignalBlocker quiet(&List(W));
    List(W).clear();
    for (const AnsiString& item : items)
        List(W).addItem(ToQt(item));
    List(W).setCurrentIndex({});                    // as in TDropList
}

int TListBox::GetItemIndex() const { return List(W).currentRow(); }

void TListBox::SetItemIndex(int index) { List(W).setCurrentRow(index); }
