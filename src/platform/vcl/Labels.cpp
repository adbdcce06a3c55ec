#include "vcl/Labels.h"

#include <QFontMetrics>
#include <QLabel>
#include <QPainter>

#include "vcl/Toolkit.h"

// ---- TLabel

static QLabel& Label(QWidget* widget) { return *static_cast<QLabel*>(widget); }

TLabel::TLabel(TComponent* owner, TWinControl* parent) : TControl(owner, parent, new QLabel)
{
    Label(W).setTextFormat(Qt::PlainText);          // else "<b>" in a text is markup
    SetAlignment(taLeftJustify);
}

void TLabel::SetText(const AnsiString& text)
{
    TControl::SetText(text);
    ShowText();
    AdjustSize();
}

// The toolkit breaks lines between words alone. One that is wider than the label gets places to break at.
void TLabel::ShowText()
{
    QString text = ToQt(GetText());
    const int room = static_cast<int>(FAutoSize ? FWrapWidth : FPlace.Width);
    if (FWordWrap && room > 0) {
        const QFontMetrics letters = W->fontMetrics();
        for (int from = 0, to; from < text.size(); from = to + 1) {
            for (to = from; to < text.size() && !text[to].isSpace();)
                to++;
            if (letters.horizontalAdvance(text.mid(from, to - from)) <= room)
                continue;
            for (int i = to - 1; i > from; i--, to++)
                text.insert(i, QChar(0x200B));
        }
    }
    Label(W).setText(text);
}

void TLabel::SetBounds(int left, int top, int width, int height)
{
    if (width != GetWidth())
        FWrapWidth = width;
    TControl::SetBounds(left, top, width, height);
    ShowText();
    AdjustSize();
}

void TLabel::SetAutoSize(bool autoSize)
{
    FAutoSize = autoSize;
    AdjustSize();
}

void TLabel::SetWordWrap(bool wrap)
{
    FWordWrap = wrap;
    Label(W).setWordWrap(wrap);
    ShowText();
    AdjustSize();
}

void TLabel::SetAlignment(TAlignment alignment)
{
    FAlignment = alignment;
    Label(W).setAlignment(ToQt(alignment) | Qt::AlignTop);
}

void TLabel::SetFocusControl(TWinControl* control)
{
    Label(W).setBuddy(control ? control->GetWidget() : nullptr);
    AdjustSize();
}

void TLabel::Scale(double factor)
{
    FWrapWidth *= factor;
    TControl::Scale(factor);
    ShowText();
    AdjustSize();
}

void TLabel::AdjustSize()
{
    if (!FAutoSize || GetText().IsEmpty())
        return;
    constexpr int unlimited = 1 << 20;
    const bool wrap = FWordWrap && FWrapWidth > 0;
    const int flags = (wrap ? Qt::TextWordWrap : 0) | (Label(W).buddy() ? Qt::TextShowMnemonic : 0);
    const QRect room(0, 0, wrap ? static_cast<int>(FWrapWidth) : unlimited, unlimited);
    const QSize size = W->fontMetrics().boundingRect(room, flags, Label(W).text()).size();
    const int width = size.width() + 1;             // the last letter may lean over
    if (FAlignment != taLeftJustify)                // its right edge stays, or its middle
        FPlace.Left += (FPlace.Width - width) / (FAlignment == taCenter ? 2 : 1);
    SetPixels(GetLeft(), GetTop(), width, size.height());
}

// ---- TImage

TImage::TImage(TComponent* owner, TWinControl* parent) : TControl(owner, parent, new QLabel)
{
    Label(W).setAlignment(Qt::AlignLeft | Qt::AlignTop);
}

void TImage::SetPicture(const TPicture& picture)
{
    FPicture = picture;
    Label(W).setPixmap(ToQt(picture, GetFont()));
    AdjustSize();
}

void TImage::Scale(double factor)
{
    TControl::Scale(factor);
    SetPicture(FPicture);
}

void TImage::SetAutoSize(bool autoSize)
{
    FAutoSize = autoSize;
    AdjustSize();
}

void TImage::SetStretch(bool stretch) { Label(W).setScaledContents(stretch); }

void TImage::AdjustSize()
{
    if (FAutoSize && !FPicture.IsEmpty())
        SetPixels(GetLeft(), GetTop(), ToQt(FPicture, GetFont()).deviceIndependentSize().toSize().width(),
                  ToQt(FPicture, GetFont()).deviceIndependentSize().toSize().height());
}

// ---- Drawn by hand

constexpr unsigned allEdges = akLeft | akTop | akRight | akBottom;

TStaticText::TStaticText(TComponent* owner, TWinControl* parent)
    : TWinControl(owner, parent, new TDrawnWidget([this](QPainter& painter, const QRect& place) {
          DrawEdges(painter, place, allEdges, QColor(0xB0B0B0));
          painter.setPen(W->palette().color(QPalette::WindowText));
          painter.drawText(place.adjusted(4, 0, -4, 0), Qt::AlignLeft | Qt::AlignVCenter, ToQt(GetText()));
      }))
{
}

TBevel::TBevel(TComponent* owner, TWinControl* parent)
    : TControl(owner, parent, new TDrawnWidget([](QPainter& painter, const QRect& place) {
          DrawEdges(painter, place, place.height() > 2 ? allEdges : akTop, QColor(0xB0B0B0));
      }))
{
}

TShape::TShape(TComponent* owner, TWinControl* parent)
    : TControl(owner, parent, new TDrawnWidget([this](QPainter& painter, const QRect& place) {
          painter.fillRect(place, ToQt(GetColor()));
          DrawEdges(painter, place, allEdges, ToQt(FFrameColor));
      }))
{
}

void TShape::SetFrameColor(TColor color)
{
    FFrameColor = color;
    Refresh();
}

constexpr int spokes = 12;

TActivityIndicator::TActivityIndicator(TComponent* owner, TWinControl* parent)
    : TControl(owner, parent, new TDrawnWidget([this](QPainter& painter, const QRect& place) {
          const double size = std::min(place.width(), place.height());
          painter.setRenderHint(QPainter::Antialiasing);
          painter.translate(QRectF(place).center());
          for (int i = 0; i < spokes; i++) {
              const int age = (FStep - i + spokes) % spokes;
              painter.setPen(QPen(QColor(0x2F, 0x6F, 0xB5, 255 - age * 18), size / 12, Qt::SolidLine, Qt::RoundCap));
              painter.save();
              painter.rotate(360.0 / spokes * i);
              painter.drawLine(QPointF(0, -size * 0.25), QPointF(0, -size * 0.42));
              painter.restore();
          }
      }))
{
    FTimer.SetInterval(120);
    FTimer.OnTimer = [this](TObject*) {
        FStep = (FStep + 1) % spokes;
        Refresh();
    };
}
