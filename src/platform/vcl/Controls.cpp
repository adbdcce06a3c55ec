#include "vcl/Controls.h"

#include <QLabel>
#include <QPalette>
#include <QPointer>
#include <QTextDocument>
#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "vcl/Forms.h"
#include "vcl/Labels.h"
#include "vcl/Toolkit.h"

static int Pixels(double length) { return static_cast<int>(std::lround(length)); }

static std::unordered_map<const QWidget*, TControl*>& Controls()
{
    static std::unordered_map<const QWidget*, TControl*> map;
    return map;
}

TControl* vcl::ControlOf(const QWidget* widget)
{
    for (; widget; widget = widget->parentWidget()) {
        if (const auto place = Controls().find(widget); place != Controls().end())
            return place->second;
        if (widget->isWindow() && widget->windowType() != Qt::Popup)    // a dialog for files has keys of its own
            return nullptr;
    }
    return nullptr;
}

vcl::TAlive::operator bool() const
{
    const auto place = Controls().find(FWidget);
    return place != Controls().end() && place->second == FControl;
}

TWinControl* vcl::WinControlOf(const QWidget* widget)
{
    TControl* control = ControlOf(widget);
    while (control && !dynamic_cast<TWinControl*>(control))
        control = control->GetParent();
    return static_cast<TWinControl*>(control);
}

// ---- TControl

TControl::TControl(TComponent* owner, TWinControl* parent, QWidget* widget)
    : TComponent(owner), W(widget), FBorn(THandling::Count)
{
    Controls()[W] = this;
    if (W->focusPolicy() == Qt::WheelFocus)         // else turning the wheel over a list would enter and change it
        W->setFocusPolicy(Qt::StrongFocus);
    if (parent)
        TControl::SetParent(parent);
}

TControl::~TControl()
{
    if (FParent)
        std::erase(FParent->FControls, this);
    Controls().erase(W);
    Free(W, FBorn);
}

void TControl::SetParent(TWinControl* parent)
{
    if (TForm* form = GetOuterForm())
        form->Forget(*this);
    if (FParent)
        std::erase(FParent->FControls, this);
    FParent = parent;
    if (parent)
        parent->FControls.push_back(this);
    W->setParent(parent ? parent->Inside() : nullptr);
    W->setVisible(FVisible && parent);
    Rebase();
}

TForm* TControl::GetOuterForm() const
{
    const TControl* control = this;
    while (control->FParent)
        control = control->FParent;
    return const_cast<TForm*>(dynamic_cast<const TForm*>(control));
}

int TControl::GetLeft() const { return Pixels(FPlace.Left); }
int TControl::GetTop() const { return Pixels(FPlace.Top); }
int TControl::GetWidth() const { return Pixels(FPlace.Width); }
int TControl::GetHeight() const { return Pixels(FPlace.Height); }

void TControl::SetLength(double& length, int pixels)
{
    if (Pixels(length) != pixels)
        length = pixels;
}

void TControl::SetBounds(int left, int top, int width, int height) { SetPixels(left, top, width, height); }

void TControl::SetPixels(int left, int top, int width, int height)
{
    SetLength(FPlace.Left, left);
    SetLength(FPlace.Top, top);
    SetLength(FPlace.Width, std::max(width, 0));
    SetLength(FPlace.Height, std::max(height, 0));
    Rebase();
    Apply();
    if (FParent)
        FAlign == alNone ? FParent->Realigned() : FParent->Realign();
}

void TControl::Place(const TPlace& place)
{
    FPlace = place;
    Apply();
}

// A hidden widget gets no resize event, so the controls inside are told here.
void TControl::Apply()
{
    W->setGeometry(GetLeft(), GetTop(), GetWidth(), GetHeight());
    Resized();
}

void TControl::Rebase()
{
    FBase = FPlace;
    if (FParent) {
        FBaseWidth = FParent->FPlace.Width;
        FBaseHeight = FParent->FPlace.Height;
    }
}

void TControl::SetAnchors(unsigned anchors)
{
    FAnchors = anchors;
    Rebase();
}

void TControl::SetAlign(TAlign align)
{
    FAlign = align;
    if (FParent)
        FParent->Realign();
}

// The focus leaves first, else Qt would choose its next place. A field that refuses changes all the same, unless its
// handler has decided otherwise; its error goes on afterwards.
static void AfterLeaving(const TAlive& alive, const std::function<void()>& leave, const std::function<void()>& change)
{
    std::exception_ptr refused;
    try {
        leave();
    } catch (...) {
        refused = std::current_exception();
    }
    if (alive)
        change();
    if (refused)
        std::rethrow_exception(refused);
}

void TControl::SetVisible(bool visible)
{
    if (visible == FVisible)
        return;
    FVisible = visible;
    TForm* form = visible ? nullptr : GetOuterForm();
    AfterLeaving(TAlive(*this), [&] { if (form) form->MoveFocusOff(); }, [&] {
        W->setVisible(FVisible && FParent);
        if (FAlign != alNone && FParent)
            FParent->Realign();
    });
}

void TControl::SetEnabled(bool enabled)
{
    if (enabled == FEnabled)
        return;
    FEnabled = enabled;
    TForm* form = enabled ? nullptr : GetOuterForm();
    AfterLeaving(TAlive(*this), [&] { if (form) form->MoveFocusOff(); }, [&] { W->setEnabled(FEnabled); });
}

constexpr char named[] = "named";                   // the field that has its name from this text

static void TellName(const QWidget& widget, const AnsiString& text)
{
    const auto field = widget.property(named).value<QPointer<QWidget>>();
    if (!field)
        return;
    QString name = ToQt(text).remove('&');
    if (name.endsWith(':'))
        name.chop(1);
    field->setAccessibleName(name);
    if (field->focusProxy())                        // the part with the caret
        field->focusProxy()->setAccessibleName(name);
}

void vcl::NameField(TWinControl& field, TControl& text)
{
    text.GetWidget()->setProperty(named, QVariant::fromValue(QPointer<QWidget>(field.GetWidget())));
    TellName(*text.GetWidget(), text.GetText());
    if (auto* label = qobject_cast<QLabel*>(text.GetWidget()))
        label->setBuddy(field.GetWidget());         // of a list they tell the entry and ask for its label
}

void TControl::SetText(const AnsiString& text)
{
    FText = text;
    TellName(*W, text);
    Refresh();
}

void TControl::SetHint(const AnsiString& hint)
{
    FHint = hint;
    const QString text = ToQt(hint);
    W->setToolTip(Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text) : text);
}

const TFont& TControl::GetFont() const
{
    const TControl* control = this;
    while (!control->FOwnFont && control->FParent)
        control = control->FParent;
    return control->FFont;
}

void TControl::SetFont(const TFont& font)
{
    FFont = font;
    FOwnFont = true;
    W->setFont(ToQt(font));
    QPalette palette = W->palette();
    for (QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        for (QPalette::ColorGroup group : {QPalette::Active, QPalette::Inactive})
            palette.setColor(group, role, ToQt(font.Color));
    W->setPalette(palette);
    FontChanged();
}

TColor TControl::GetColor() const
{
    const TControl* control = this;
    while (control->FColor == clParent && control->FParent)
        control = control->FParent;
    return control->FColor == clParent ? TColor(clBtnFace) : control->FColor;
}

void TControl::SetColor(TColor color)
{
    FColor = color;
    const QPalette::ColorRole role = W->backgroundRole() == QPalette::Base ? QPalette::Base : QPalette::Window;
    QPalette palette = W->palette();
    if (color != clParent)
        palette.setColor(role, ToQt(color));
    W->setPalette(palette);
    W->setAutoFillBackground(role == QPalette::Window && color != clParent);
}

void TControl::SetCursor(TCursor cursor)
{
    W->setCursor(cursor == crHandPoint ? Qt::PointingHandCursor : Qt::ArrowCursor);
}

void TControl::SetDrawStyle(TSLVControlDrawStyle style)
{
    FDrawStyle = style;
    Refresh();
}

void TControl::SetStyleElements(unsigned elements)
{
    FStyleElements = elements;
    Refresh();
}

void TControl::Refresh() { W->update(); }

void TControl::Update() { W->repaint(); }

void TControl::Click() { Notify(OnClick); }

void TControl::Report(const TNotifyEvent& event)
{
    Application.Guard([&] { Notify(event); });
}

void TControl::Scale(double factor)
{
    FPlace = {FPlace.Left * factor, FPlace.Top * factor, FPlace.Width * factor, FPlace.Height * factor};
    if (FOwnFont) {
        FFont.Height *= factor;
        W->setFont(ToQt(FFont));
    }
    Rebase();
    Apply();
}

// ---- TWinControl

TWinControl::~TWinControl()
{
    DestroyComponents();
    while (!FControls.empty())
        FControls.back()->SetParent(nullptr);       // they live on with their owner
    if (TForm* form = GetOuterForm())               // the focus may have come here from one of them
        form->Forget(*this);
}

void TWinControl::Scale(double factor)
{
    FAlignLock++;
    TControl::Scale(factor);
    for (TControl* control : FControls)
        control->Scale(factor);
    FAlignLock--;
    Realign();
}

void TWinControl::FontChanged()
{
    for (TControl* control : FControls)
        if (!control->FOwnFont)
            control->FontChanged();
}

void TWinControl::Realign()
{
    if (FAlignLock > 0)
        return;
    TPlace rest = GetRoom();
    for (TAlign align : {alTop, alBottom, alLeft, alRight, alClient, alNone})
        for (size_t i = 0; i < FControls.size(); i++) {
            TControl& control = *FControls[i];
            if (control.FAlign != align)
                continue;
            if (align == alNone)
                PlaceAnchored(control);
            else if (control.FVisible)
                PlaceAligned(control, rest);
        }
    Realigned();
}

void TWinControl::PlaceAligned(TControl& control, TPlace& rest)
{
    TPlace place = rest;
    switch (control.FAlign) {
    case alTop:
    case alBottom:
        place.Height = control.FPlace.Height;
        if (control.FAlign == alBottom)
            place.Top += rest.Height - place.Height;
        else
            rest.Top += place.Height;
        rest.Height -= place.Height;
        break;
    case alLeft:
    case alRight:
        place.Width = control.FPlace.Width;
        if (control.FAlign == alRight)
            place.Left += rest.Width - place.Width;
        else
            rest.Left += place.Width;
        rest.Width -= place.Width;
        break;
    default: break;
    }
    control.Place({place.Left, place.Top, std::max(place.Width, 0.0), std::max(place.Height, 0.0)});
}

// While a form is designed, places are those of the design: a parent that gets its size late moves nothing.
void TWinControl::PlaceAnchored(TControl& control)
{
    const TForm* form = GetOuterForm();
    if (form && form->FDesigning) {
        control.Rebase();
        return;
    }
    const double wider = FPlace.Width - control.FBaseWidth, higher = FPlace.Height - control.FBaseHeight;
    TPlace place = control.FBase;
    if (control.FAnchors & akRight)
        (control.FAnchors & akLeft ? place.Width : place.Left) += wider;
    if (control.FAnchors & akBottom)
        (control.FAnchors & akTop ? place.Height : place.Top) += higher;
    control.Place(place);
}

bool TWinControl::CanFocus() const
{
    for (const TControl* control = this; control; control = control->FParent)
        if (!control->FVisible || !control->FEnabled)
            return false;
    return true;
}

void TWinControl::SetFocus()
{
    if (TForm* form = GetOuterForm())
        form->SetActiveControl(this);
}

bool TWinControl::GetFocused() const
{
    const TForm* form = GetOuterForm();
    return form && form->FActive == this;
}

void TWinControl::GetTabOrderList(std::vector<TWinControl*>& list) const
{
    std::vector<TWinControl*> own;
    for (TControl* control : FControls)
        if (auto* window = dynamic_cast<TWinControl*>(control))
            own.push_back(window);
    std::stable_sort(own.begin(), own.end(), [](const TWinControl* a, const TWinControl* b) {
        return static_cast<unsigned>(a->TabOrder) < static_cast<unsigned>(b->TabOrder);
    });
    for (TWinControl* window : own) {
        list.push_back(window);
        window->GetTabOrderList(list);
    }
}

void TWinControl::Dispatch(TMessage& message) { Broadcast(message); }

// An embedded form only passes the message on: if it judged keys itself, Tab would never leave it.
void TWinControl::Broadcast(TMessage& message)
{
    const TAlive alive(*this);
    for (size_t i = 0; !message.Result && i < FControls.size(); i++) {
        if (auto* form = dynamic_cast<TForm*>(FControls[i]))
            form->Broadcast(message);
        else if (auto* window = dynamic_cast<TWinControl*>(FControls[i]))
            window->Dispatch(message);
        if (!alive)
            message.Result = 1;
    }
}
