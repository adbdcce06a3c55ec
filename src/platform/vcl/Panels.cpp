#include "vcl/Panels.h"

#include <QGroupBox>
#include <QScrollArea>
#include <QTabBar>

#include "vcl/Toolkit.h"

// ---- TSLVPanel

TSLVPanel::TSLVPanel(TComponent* owner, TWinControl* parent)
    : TWinControl(owner, parent,
                  new TDrawnWidget([this](QPainter& painter, const QRect& place) { Draw(painter, place); }))
{
}

void TSLVPanel::Draw(QPainter& painter, const QRect& place) const
{
    if (FRoundedCorner > 0) {                       // the corners show what lies behind the panel
        painter.fillRect(place, ToQt(GetParent() ? GetParent()->GetColor() : TColor(clBtnFace)));
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QColor(0xCFCFCF));
        painter.setBrush(ToQt(GetColor()));
        painter.drawRoundedRect(QRectF(place).adjusted(0.5, 0.5, -0.5, -0.5), FRoundedCorner, FRoundedCorner);
        painter.setRenderHint(QPainter::Antialiasing, false);
    }
    if (FBevel != bvNone) {
        const QColor dark(0xA0A0A0), light(Qt::white);
        DrawEdges(painter, place, FEdges & (akTop | akLeft), FBevel == bvLowered ? dark : light);
        DrawEdges(painter, place, FEdges & (akBottom | akRight), FBevel == bvLowered ? light : dark);
    }
    const int margin = FBorderWidth + W->fontMetrics().height() / 4;
    painter.setPen(W->palette().color(GetEnabled() ? QPalette::Active : QPalette::Disabled, QPalette::WindowText));
    painter.drawText(place.adjusted(margin, 0, -margin, 0), ToQt(FAlignment) | Qt::AlignVCenter, ToQt(GetText()));
}

void TSLVPanel::SetAlignment(TAlignment alignment)
{
    FAlignment = alignment;
    Refresh();
}

void TSLVPanel::SetBevel(TBevelCut bevel, unsigned edges)
{
    FBevel = bevel;
    FEdges = edges;
    Refresh();
}

TControl::TPlace TSLVPanel::GetRoom() const
{
    const double border = FBorderWidth;
    return {border, border, FPlace.Width - 2 * border, FPlace.Height - 2 * border};
}

void TSLVPanel::SetBorderWidth(int width)
{
    FBorderWidth = width;
    Realign();
}

void TSLVPanel::SetRoundedCorner(int radius)
{
    FRoundedCorner = radius;
    Refresh();
}

// ---- TGroupBox

TGroupBox::TGroupBox(TComponent* owner, TWinControl* parent) : TWinControl(owner, parent, new QGroupBox) {}

void TGroupBox::SetText(const AnsiString& text)
{
    TWinControl::SetText(text);
    static_cast<QGroupBox*>(W)->setTitle(ToQt(text));
}

// ---- TScrollBox

static QScrollArea* NewScrollArea()
{
    auto* area = new QScrollArea;
    area->setFocusPolicy(Qt::NoFocus);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidget(new QWidget);
    area->viewport()->setAutoFillBackground(false);
    area->widget()->setAutoFillBackground(false);
    return area;
}

TScrollBox::TScrollBox(TComponent* owner, TWinControl* parent) : TWinControl(owner, parent, NewScrollArea()) {}

QWidget* TScrollBox::Inside() const { return static_cast<QScrollArea*>(W)->widget(); }

void TScrollBox::Realigned()
{
    int width = 0, height = 0;
    for (int i = 0; i < GetControlCount(); i++) {
        const TControl& control = *GetControls(i);
        width = std::max(width, control.GetLeft() + control.GetWidth());
        height = std::max(height, control.GetTop() + control.GetHeight());
    }
    Inside()->resize(width, height);
}

// ---- TPageControl

static QTabBar* Tabs(QWidget* widget) { return widget->findChild<QTabBar*>(QString(), Qt::FindDirectChildrenOnly); }

TTabSheet::TTabSheet(TComponent* owner, TPageControl* pages) : TWinControl(owner, pages, new QWidget)
{
    SetVisible(false);
    SetAlign(alClient);
    pages->ShowTabs();
    if (!pages->GetActivePage())
        pages->SetActivePage(this);
}

TTabSheet::~TTabSheet()
{
    if (TPageControl* pages = GetPageControl(); pages && pages->FActivePage == this)
        pages->FActivePage = nullptr;
}

TPageControl* TTabSheet::GetPageControl() const { return dynamic_cast<TPageControl*>(GetParent()); }

void TTabSheet::SetText(const AnsiString& text)
{
    TWinControl::SetText(text);
    if (TPageControl* pages = GetPageControl())
        pages->ShowTabs();
}

void TTabSheet::SetTabVisible(bool visible)
{
    FTabVisible = visible;
    if (TPageControl* pages = GetPageControl())
        pages->ShowTabs();
}

TPageControl::TPageControl(TComponent* owner, TWinControl* parent) : TWinControl(owner, parent, new QWidget)
{
    auto* tabs = new QTabBar(W);
    tabs->setExpanding(false);
    W->setFocusPolicy(Qt::StrongFocus);
    W->setFocusProxy(tabs);
    TabStop = true;
    QObject::connect(tabs, &QTabBar::currentChanged, [this](int index) {
        const std::vector<TTabSheet*> pages = Pages();
        if (index >= 0 && index < static_cast<int>(pages.size()))
            Application.Guard([this, page = pages[static_cast<size_t>(index)]] {
                const TAlive alive(*this);
                SetActivePage(page);
                if (alive)
                    Notify(OnChange);
            });
    });
}

std::vector<TTabSheet*> TPageControl::Pages() const
{
    std::vector<TTabSheet*> pages;
    for (int i = 0; i < GetControlCount(); i++)
        if (auto* page = dynamic_cast<TTabSheet*>(GetControls(i)))
            pages.push_back(page);
    return pages;
}

void TPageControl::SetActivePage(TTabSheet* page)
{
    FActivePage = page;
    if (page)
        page->SetVisible(true);                     // first, so that the focus can go there from the old page
    ShowTabs();
    for (TTabSheet* other : Pages())
        if (other != page)
            other->SetVisible(false);               // a field on it may refuse to be left
}

void TPageControl::ShowTabs()
{
    QTabBar& tabs = *Tabs(W);
    const QSignalBlocker quiet(&tabs);
    const std::vector<TTabSheet*> pages = Pages();
    while (tabs.count() < static_cast<int>(pages.size()))
        tabs.addTab({});
    while (tabs.count() > static_cast<int>(pages.size()))
        tabs.removeTab(tabs.count() - 1);
    for (size_t i = 0; i < pages.size(); i++) {
        tabs.setTabText(static_cast<int>(i), ToQt(pages[i]->GetText()));
        tabs.setTabVisible(static_cast<int>(i), pages[i]->GetTabVisible());
        if (pages[i] == FActivePage)
            tabs.setCurrentIndex(static_cast<int>(i));
    }
    Resized();
}

void TPageControl::Resized()
{
    TWinControl::Resized();
    QTabBar& tabs = *Tabs(W);
    tabs.setGeometry(0, 0, GetWidth(), tabs.sizeHint().height());
}

TControl::TPlace TPageControl::GetRoom() const
{
    const double tabs = Tabs(W)->sizeHint().height();
    return {0, tabs, FPlace.Width, FPlace.Height - tabs};
}
