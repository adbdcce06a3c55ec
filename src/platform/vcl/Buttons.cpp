#include "vcl/Buttons.h"

#include <QCheckBox>
#include <QRadioButton>
#include <QToolButton>

#include "vcl/Toolkit.h"

static QAbstractButton& Button(QWidget* widget) { return *static_cast<QAbstractButton*>(widget); }

static void ConnectClick(TControl& control)
{
    QObject::connect(&Button(control.GetWidget()), &QAbstractButton::clicked,
                     [&control] { Application.Guard([&control] { control.Click(); }); });
}

TButtonControl::TButtonControl(TComponent* owner, TWinControl* parent, QWidget* widget)
    : TWinControl(owner, parent, widget)
{
    TabStop = true;
    ConnectClick(*this);
}

bool TButtonControl::GetChecked() const { return Button(W).isChecked(); }

void TButtonControl::SetChecked(bool checked)
{
    if (checked == GetChecked())
        return;
    const bool exclusive = Button(W).autoExclusive();
    Button(W).setAutoExclusive(exclusive && checked);          // else the chosen one can't be cleared
    Button(W).setChecked(checked);
    Button(W).setAutoExclusive(exclusive);
    Click();
}

void TButtonControl::SetText(const AnsiString& text)
{
    TWinControl::SetText(text);
    Button(W).setText(ToQt(text));
}

void TButtonControl::SetAlignment(TAlignment alignment)
{
    W->setLayoutDirection(alignment == taLeftJustify ? Qt::RightToLeft : Qt::LeftToRight);
}

TSLVCheckBox::TSLVCheckBox(TComponent* owner, TWinControl* parent) : TButtonControl(owner, parent, new QCheckBox) {}

inline namespace vcl {

class TRadioWidget : public QRadioButton {
protected:
    void nextCheckState() override { setChecked(true); }       // alone on its panel, it would be cleared
};

}

TSLVRadioButton::TSLVRadioButton(TComponent* owner, TWinControl* parent)
    : TButtonControl(owner, parent, new TRadioWidget)
{
}

// ---- TSLVSpeedButton

static QToolButton& ToolButton(QWidget* widget) { return *static_cast<QToolButton*>(widget); }

TSLVSpeedButton::TSLVSpeedButton(TComponent* owner, TWinControl* parent) : TControl(owner, parent, new QToolButton)
{
    W->setFocusPolicy(Qt::NoFocus);
    SetDrawStyle(slvcdsAero);
    ConnectClick(*this);
}

void TSLVSpeedButton::SetText(const AnsiString& text)
{
    TControl::SetText(text);
    Button(W).setText(ToQt(text));
}

void TSLVSpeedButton::SetPictureList(TMPicList* pictures)
{
    FPictures = pictures;
    ShowPicture();
}

void TSLVSpeedButton::SetPictureName(const AnsiString& name)
{
    FPictureName = name;
    ShowPicture();
}

void TSLVSpeedButton::ShowPicture()
{
    const TPicture* picture = FPictures ? FPictures->FindPicture(FPictureName) : nullptr;
    if (!picture || picture->IsEmpty()) {
        Button(W).setIcon({});
        return;
    }
    const QPixmap pixmap = ToQt(*picture, GetFont());
    Button(W).setIcon(pixmap);
    Button(W).setIconSize(pixmap.deviceIndependentSize().toSize());
}

void TSLVSpeedButton::Scale(double factor)
{
    TControl::Scale(factor);
    ShowPicture();
}

void TSLVSpeedButton::SetFlat(bool flat) { ToolButton(W).setAutoRaise(flat); }

bool TSLVSpeedButton::GetDown() const { return Button(W).isDown(); }

void TSLVSpeedButton::SetDown(bool down) { Button(W).setDown(down); }
