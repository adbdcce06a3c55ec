#include <QAbstractScrollArea>
#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>
#include <algorithm>

#include "vcl/Printing.h"
#include "vcl/Toolkit.h"

// Pixels round all pages, and between two: so many that a page fitted into the view leaves no strip of the next one.
constexpr int edge = 10, gap = 30;

inline namespace vcl {

class TPreviewWidget : public QAbstractScrollArea {
public:
    TMPrintPreview* Preview = nullptr;

protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(viewport());
        painter.fillRect(viewport()->rect(), QColor(0xA8A8A8));
        painter.setRenderHint(QPainter::Antialiasing);
        const TMPrintDocument* document = Preview->FDocument;
        if (!document || document->GetPageCount() == 0)
            return;
        const int width = Preview->PagePixels(document->PageWidth), height = Preview->PagePixels(document->PageHeight);
        const int left = std::max((viewport()->width() - width) / 2, edge) - horizontalScrollBar()->value();
        int first, last;
        Preview->GetPagesInView(verticalScrollBar()->value(), first, last);
        for (int page = first; page <= last; page++) {
            const QRect place(left, edge + page * (height + gap) - verticalScrollBar()->value(), width, height);
            painter.fillRect(place, Qt::white);
            painter.save();
            painter.setClipRect(place);
            painter.translate(place.topLeft());
            painter.scale(double(width) / document->PageWidth, double(height) / document->PageHeight);
            FGuard.Run([&] {
                TPageCanvas canvas(painter);
                document->Paint(canvas, page);
            });
            painter.restore();
        }
    }

    void keyPressEvent(QKeyEvent* event) override
    {
        Application.Guard([&] {
            if (!KeyDone(event->key(), event->modifiers() & Qt::ControlModifier,
                         event->modifiers() & Qt::KeypadModifier))
                QAbstractScrollArea::keyPressEvent(event);
        });
    }

    void resizeEvent(QResizeEvent*) override        // also when a scroll bar takes its room
    {
        Application.Guard([this] { Preview->AdjustBars(); });
    }

    void scrollContentsBy(int, int) override
    {
        viewport()->update();
        Application.Guard([this] { Preview->Moved(); });
    }

private:
    TDrawingGuard FGuard;

    bool KeyDone(int key, bool ctrl, bool pad)
    {
        const int pages = Preview->FDocument ? Preview->FDocument->GetPageCount() : 0;
        if (key == Qt::Key_PageUp)
            ctrl ? Preview->GoToPage(0) : Preview->MovePages(-1);
        else if (key == Qt::Key_PageDown)
            ctrl ? Preview->GoToPage(pages - 1) : Preview->MovePages(1);
        else if (pad && key == Qt::Key_Asterisk)
            Preview->SetZoom(Preview->GetZoomForWidth(Preview->GetWidth()));
        else if (pad && key == Qt::Key_Slash)
            Preview->ShowWholePage();
        else if (pad && (key == Qt::Key_Plus || key == Qt::Key_Minus) && Preview->OnSetNextZoom)
            Preview->OnSetNextZoom(Preview, key == Qt::Key_Plus);
        else
            return false;
        return true;
    }
};

}

static TPreviewWidget& View(QWidget* widget) { return *static_cast<TPreviewWidget*>(widget); }

// ---- Scrolling

int TMAutoScrollingControl::GetPosition() const { return View(W).verticalScrollBar()->value(); }

void TMAutoScrollingControl::SetPosition(int position) { View(W).verticalScrollBar()->setValue(position); }

bool TMAutoScrollingControl::GetScrollBarVisible() const { return View(W).verticalScrollBar()->maximum() > 0; }

void TMAutoScrollingControl::SetLineStep(int pixels)
{
    View(W).verticalScrollBar()->setSingleStep(pixels);
    View(W).horizontalScrollBar()->setSingleStep(pixels);
}

// ---- Pages

TMPrintPreview::TMPrintPreview(TComponent* owner, TWinControl* parent)
    : TMAutoScrollingControl(owner, parent, new TPreviewWidget)
{
    View(W).Preview = this;
    View(W).setFocusPolicy(Qt::StrongFocus);
    TabStop = true;
}

void TMPrintPreview::SetDocument(TMPrintDocument* document)
{
    FDocument = document;
    AdjustBars();
}

int TMPrintPreview::PagePixels(int length) const { return static_cast<int>(length / 254.0 * 96 * FZoom / 100); }

int TMPrintPreview::PageStep() const { return PagePixels(FDocument ? FDocument->PageHeight : 2970) + gap; }

void TMPrintPreview::SetZoom(int percent)
{
    percent = std::clamp(percent, 10, 1000);
    if (percent == FZoom)
        return;
    const double pagesAbove = static_cast<double>(GetPosition()) / PageStep();
    FZoom = percent;
    AdjustBars();
    SetPosition(static_cast<int>(pagesAbove * PageStep()));
    Notify(OnZoomChange);
}

static int ZoomFor(int pixels, int length)
{
    return std::clamp(static_cast<int>((pixels - 2 * edge) * 254.0 * 100 / 96 / length), 10, 1000);
}

int TMPrintPreview::GetZoomForWidth(int width) const
{
    const int edges = 2 * View(W).frameWidth() + View(W).verticalScrollBar()->sizeHint().width();
    return ZoomFor(width - edges, FDocument ? FDocument->PageWidth : 2100);
}

int TMPrintPreview::GetZoomForHeight(int height) const
{
    return ZoomFor(height - 2 * View(W).frameWidth(), FDocument ? FDocument->PageHeight : 2970);
}

// The first page of which at least half is in view; of one that is higher than the view, half the view.
void TMPrintPreview::ShowWholePage()
{
    const int half = std::min(PageStep(), View(W).viewport()->height()) / 2, page = (GetPosition() + half) / PageStep();
    SetZoom(std::min(GetZoomForWidth(GetWidth()), GetZoomForHeight(GetHeight())));
    GoToPage(page);
}

void TMPrintPreview::GoToPage(int page)
{
    if (FDocument)
        SetPosition(std::max(page, 0) * PageStep());
}

void TMPrintPreview::MovePages(int count)
{
    int first, last;
    GetPagesInView(GetPosition(), first, last);
    GoToPage(first + count);
}

void TMPrintPreview::GetPagesInView(int position, int& first, int& last) const
{
    first = last = 0;
    if (!FDocument || FDocument->GetPageCount() == 0)
        return;
    const int step = PageStep(), end = FDocument->GetPageCount() - 1;
    first = std::min((position + gap - edge) / step, end);
    last = std::clamp((position + View(W).viewport()->height() - edge - 1) / step, first, end);
}

void TMPrintPreview::AdjustBars()
{
    const int pages = FDocument ? FDocument->GetPageCount() : 0;
    const QSize view = View(W).viewport()->size();
    const int width = FDocument ? PagePixels(FDocument->PageWidth) + 2 * edge : 0;
    const int height = FDocument ? pages * PageStep() - gap + 2 * edge : 0;
    View(W).horizontalScrollBar()->setRange(0, std::max(width - view.width(), 0));
    View(W).horizontalScrollBar()->setPageStep(view.width());
    View(W).verticalScrollBar()->setRange(0, std::max(height - view.height(), 0));
    View(W).verticalScrollBar()->setPageStep(view.height());
    View(W).viewport()->update();
    Moved();
}

void TMPrintPreview::Moved()
{
    const int x = View(W).horizontalScrollBar()->value(), y = GetPosition();
    const auto& event = View(W).verticalScrollBar()->isSliderDown() ? OnTrackPosition : OnUpdatePosition;
    if (event)
        event(this, x, y);
}
