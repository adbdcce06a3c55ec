#include "vcl/StatusBar.h"

#include <QAbstractButton>
#include <QFontMetrics>
#include <QMenu>
#include <QToolButton>
#include <algorithm>
#include <cmath>

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "vcl/Toolkit.h"

bool TMStatusButton::DoClick()
{
    bool handled = false;
    if (const auto event = FEnabled ? FBar.OnButtonClick : nullptr)     // a copy: it may destroy the bar
        event(&FBar, this, handled);
    return handled;
}

constexpr int edge = 4;                             // free room before the first button and after the last

inline namespace vcl {

// What is seen of a button; a real one, so that the mouse and screen readers know it.
class TButtonFace : public QAbstractButton {
public:
    TButtonFace(TMStatusButtonBar& bar, TMStatusButton& button) : QAbstractButton(bar.W), FBar(bar), FButton(button)
    {
        setFocusPolicy(Qt::NoFocus);
        setAttribute(Qt::WA_Hover);
        QObject::connect(this, &QAbstractButton::clicked, [this] { Application.Guard([this] { FButton.DoClick(); }); });
    }

    void Take()                                     // what the button says now
    {
        const TPicture* picture = FBar.FPictures ? FBar.FPictures->FindPicture(FButton.GetName()) : nullptr;
        FPicture = picture ? ToQt(*picture, FBar.GetFont()) : QPixmap();
        FKey = FButton.GetShowShortCut() ? ToQt(FButton.GetKeyText()) : QString();
        setText(ToQt(FButton.GetText()));
        setEnabled(FButton.GetEnabled());
        setToolTip(FKey);
        update();
    }

    int Needs(bool withKey) const
    {
        const int key = FKey.isEmpty() || !withKey ? 0 : FBar.Scaled(FBar.FMarginPic) + fontMetrics().horizontalAdvance(FKey);
        return 2 * FBar.Scaled(FBar.FMarginLR) + PictureWidth() + fontMetrics().size(Flags(), text()).width() + key;
    }

protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        if (FButton.GetDefault() || isDown() || (underMouse() && isEnabled())) {
            painter.setRenderHint(QPainter::Antialiasing);
            painter.setPen(FButton.GetDefault() ? QColor(0x2F6FB5) : ToQt(FBar.FSeparatorColor));
            painter.setBrush(isDown() ? QColor(0xC9DCF0) : QColor(Qt::white));
            painter.drawRoundedRect(QRectF(rect()).adjusted(1.5, 3.5, -1.5, -3.5), 3, 3);
        } else if (x() > edge) {                    // a line between neighbours
            DrawEdges(painter, rect().adjusted(0, height() / 4, 0, -height() / 4), akLeft, ToQt(FBar.FSeparatorColor));
        }
        QRect place = rect().adjusted(FBar.Scaled(FBar.FMarginLR), 0, -FBar.Scaled(FBar.FMarginLR), 0);
        if (!FPicture.isNull()) {
            painter.setOpacity(isEnabled() ? 1 : 0.4);
            painter.setRenderHint(QPainter::SmoothPixmapTransform);
            painter.drawPixmap(place.left(), (height() - Size().height()) / 2, FPicture);
            painter.setOpacity(1);
            place.setLeft(place.left() + PictureWidth());
        }
        const QColor faint = ToQt(FBar.FDisabledColor);
        painter.setPen(isEnabled() ? palette().color(QPalette::WindowText) : faint);
        painter.drawText(place, Qt::AlignVCenter | Flags(), text());
        painter.setPen(isEnabled() ? QColor(0x5F5F5F) : faint);
        if (width() >= Needs(true))
            painter.drawText(place, Qt::AlignVCenter | Qt::AlignRight, FKey);
    }

private:
    int Flags() const { return FButton.GetShowAmp() ? Qt::TextShowMnemonic : 0; }
    QSize Size() const { return FPicture.deviceIndependentSize().toSize(); }
    int PictureWidth() const { return FPicture.isNull() ? 0 : Size().width() + FBar.Scaled(FBar.FMarginPic); }

    TMStatusButtonBar& FBar;
    TMStatusButton& FButton;
    QPixmap FPicture;
    QString FKey;
};

}

TMStatusButtonBar::TMStatusButtonBar(TComponent* owner, TWinControl* parent) : TWinControl(owner, parent, new QWidget)
{
    FMore = new QToolButton(W);
    FMore->setText("»");
    FMore->setAutoRaise(true);
    FMore->setFocusPolicy(Qt::NoFocus);
    FMore->hide();
    QObject::connect(FMore, &QToolButton::clicked, [this] { Application.Guard([this] { ShowMenu(); }); });
    SetColor(0xEFEFEF);
    AdjustHeight();
    SetAlign(alBottom);
}

TMStatusButtonBar::~TMStatusButtonBar() { ClearButtons(); }

TMStatusButton& TMStatusButtonBar::Add(const AnsiString& name, const AnsiString& text, TShortCut key, bool visible)
{
    BeginUpdate();
    TMStatusButton& button = *FButtons.emplace_back(std::make_unique<TMStatusButton>(*this, name));
    FFaces.push_back(new TButtonFace(*this, button));
    button.SetText(text);
    button.SetShortCut(key);
    button.SetVisible(visible);
    EndUpdate();
    return button;
}

TMStatusButton* TMStatusButtonBar::FindButton(const AnsiString& name) const
{
    for (const auto& button : FButtons)
        if (button->HasName(name))
            return button.get();
    return nullptr;
}

TMStatusButton& TMStatusButtonBar::ButtonByName(const AnsiString& name) const
{
    if (TMStatusButton* button = FindButton(name))
        return *button;
    throw Exception(AnsiString("Pasek nie ma przycisku ") + name);
}

void TMStatusButtonBar::ClearButtons()
{
    for (TButtonFace* face : FFaces)
        Free(face, FBorn);
    FFaces.clear();
    FButtons.clear();
}

void TMStatusButtonBar::EndUpdate()
{
    FUpdates--;
    Changed();
}

void TMStatusButtonBar::Changed()
{
    if (FUpdates > 0)
        return;
    for (TButtonFace* face : FFaces)
        face->Take();
    Arrange();
}

void TMStatusButtonBar::Arrange()
{
    const bool withKeys = NeedsWidth() <= GetWidth();       // else they are only in the hints
    int needed = 2 * edge;
    for (size_t i = 0; i < FButtons.size(); i++)
        needed += FButtons[i]->GetVisible() ? FFaces[i]->Needs(withKeys) : 0;
    const bool crowded = needed > GetWidth();
    const int more = GetHeight() * 3 / 4, end = GetWidth() - edge - (crowded ? more : 0);
    int left = edge;
    bool full = false;
    for (size_t i = 0; i < FButtons.size(); i++) {
        const int width = FFaces[i]->Needs(withKeys);
        if (FButtons[i]->GetVisible())
            full = full || left + width > end;
        const bool shown = FButtons[i]->GetVisible() && !full;
        FFaces[i]->setVisible(shown);
        if (shown) {
            FFaces[i]->setGeometry(left, 0, width, GetHeight());
            left += width;
        }
    }
    FMore->setVisible(full);
    FMore->setGeometry(end, 0, more, GetHeight());
}

void TMStatusButtonBar::ShowMenu()
{
    auto* menu = new QMenu(FMore);
    menu->setFont(W->font());
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (size_t i = 0; i < FButtons.size(); i++) {
        TMStatusButton* button = FButtons[i].get();
        if (!button->GetVisible() || FFaces[i]->isVisible())
            continue;
        QAction* entry = menu->addAction(ToQt(button->GetText() + "\t" + button->GetKeyText()));
        entry->setEnabled(button->GetEnabled());
        QObject::connect(entry, &QAction::triggered, [button] { Application.Guard([button] { button->DoClick(); }); });
    }
    menu->popup(FMore->mapToGlobal(QPoint(0, -menu->sizeHint().height())));
}

int TMStatusButtonBar::NeedsWidth() const
{
    int width = 2 * edge;
    for (size_t i = 0; i < FButtons.size(); i++)
        if (FButtons[i]->GetVisible())
            width += FFaces[i]->Needs(true);
    return width;
}

void TMStatusButtonBar::SetPictureList(TMPicList* pictures)
{
    FPictures = pictures;
    Changed();
}

void TMStatusButtonBar::SetMarginTB(int margin)
{
    FMarginTB = margin;
    AdjustHeight();
}

void TMStatusButtonBar::SetMarginLR(int margin)
{
    FMarginLR = margin;
    Changed();
}

void TMStatusButtonBar::SetMarginPic(int margin)
{
    FMarginPic = margin;
    Changed();
}

void TMStatusButtonBar::SetDisabledFgColor(TColor color)
{
    FDisabledColor = color;
    Changed();
}

void TMStatusButtonBar::SetSeparatorColor(TColor color)
{
    FSeparatorColor = color;
    Changed();
}

int TMStatusButtonBar::Scaled(int length) const
{
    return static_cast<int>(std::lround(length * GetFont().Height / TFont().Height));
}

void TMStatusButtonBar::AdjustHeight() { SetHeight(W->fontMetrics().height() + 2 * Scaled(FMarginTB)); }

void TMStatusButtonBar::Scale(double factor)
{
    TWinControl::Scale(factor);
    FontChanged();
}

void TMStatusButtonBar::FontChanged()
{
    Changed();
    AdjustHeight();
}

void TMStatusButtonBar::Dispatch(TMessage& message)
{
    const TAlive alive(*this);
    const auto repeated = FRepeated;
    const TSubstitute now(*repeated, message.Repeated);
    for (size_t i = 0; !message.Result && i < FButtons.size(); i++)
        if (message.Msg == CM_DIALOGKEY && FButtons[i]->GetEnabled() && FButtons[i]->GetShortCut() == message.Key)
            message.Result = (message.Repeated && !FButtons[i]->FRepeats) || FButtons[i]->DoClick() || !alive;
}

QWidget* TMStatusButtonBar::GetButtonWidget(const TMStatusButton& button) const
{
    for (size_t i = 0; i < FButtons.size(); i++)
        if (FButtons[i].get() == &button && FFaces[i]->isVisible())
            return FFaces[i];
    return nullptr;
}
