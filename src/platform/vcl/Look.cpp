#include <QAbstractScrollArea>
#include <QProxyStyle>
#include <QStyleOption>

#include "vcl/Grid.h"
#include "vcl/Toolkit.h"

namespace {

// The toolkit's drawing, with flat fields for the controls that ask for it.
class TLook : public QProxyStyle {
public:
    TLook() : QProxyStyle("Fusion") {}

    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* answer) const override
    {
        switch (hint) {
        case SH_ComboBox_Popup: return 0;           // the list hangs below its box and has a limited length
        case SH_Table_GridLineColor:
            if (const auto* grid = dynamic_cast<const TMCustomGrid*>(ControlOf(widget)))
                return static_cast<int>(ToQt(grid->GetLineColor()).rgba());
            [[fallthrough]];
        default: return QProxyStyle::styleHint(hint, option, widget, answer);
        }
    }

    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override
    {
        switch (metric) {
        case PM_IndicatorWidth:
        case PM_IndicatorHeight:
        case PM_ExclusiveIndicatorWidth:
        case PM_ExclusiveIndicatorHeight: return widget ? widget->fontMetrics().height() - 1 : 14;
        case PM_CheckBoxLabelSpacing:
        case PM_RadioButtonLabelSpacing: return widget ? widget->fontMetrics().height() * 2 / 7 : 4;
        case PM_ScrollBarExtent:
            return QProxyStyle::pixelMetric(metric, option, widget) * LetterHeight(widget) / LetterHeight(nullptr);
        default: return QProxyStyle::pixelMetric(metric, option, widget);
        }
    }

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override
    {
        const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
        if (element == PE_PanelLineEdit && Flat(widget)) {
            if (frame && frame->lineWidth > 0)      // parts of other controls have none
                DrawField(*painter, option->rect, *widget, widget->hasFocus());
        } else if (element == PE_FrameFocusRect) {  // however the focus got there
            QRectF place = option->rect;
            if (widget && widget->layoutDirection() == Qt::RightToLeft)
                place.moveLeft(0);                  // round the text, not beside the box
            painter->setRenderHint(QPainter::Antialiasing);
            painter->setPen(QColor(0x2F6FB5));
            painter->setBrush(Qt::NoBrush);
            painter->drawRoundedRect(place.adjusted(0.5, 0.5, -0.5, -0.5), 2, 2);
            painter->setRenderHint(QPainter::Antialiasing, false);
        } else if (widget && (element == PE_IndicatorArrowDown || element == PE_IndicatorArrowUp)) {
            const double half = widget->fontMetrics().height() / 4.0, up = element == PE_IndicatorArrowUp ? -1 : 1;
            const QPointF middle = QRectF(option->rect).center();
            painter->setRenderHint(QPainter::Antialiasing);
            painter->setPen(Qt::NoPen);
            painter->setBrush(QColor(option->state & State_Enabled ? 0x5F5F5F : 0xA8A8A8));
            painter->drawPolygon(QPolygonF{{middle + QPointF(-half, -up * half / 2), middle + QPointF(half, -up * half / 2),
                                            middle + QPointF(0, up * half / 2)}});
            painter->setRenderHint(QPainter::Antialiasing, false);
        } else
            QProxyStyle::drawPrimitive(element, option, painter, widget);
    }

    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override
    {
        const auto* grid = dynamic_cast<const TMCustomGrid*>(widget ? ControlOf(widget) : nullptr);
        const auto* button = qstyleoption_cast<const QStyleOptionButton*>(option);
        if ((element == CE_CheckBoxLabel || element == CE_RadioButtonLabel) && button && option->direction == Qt::RightToLeft) {
            drawItemText(painter, option->rect, Qt::AlignLeft | Qt::AlignAbsolute | Qt::AlignVCenter | Qt::TextShowMnemonic,
                         option->palette, option->state & State_Enabled, button->text, QPalette::WindowText);
            return;                                 // the text begins at the left edge, the box ends at the right one
        }
        if (element == CE_TabBarTabLabel && widget && widget->hasFocus() && option->state & State_Selected) {
            QStyleOption focus(*option);
            focus.rect.adjust(3, 4, -3, -3);
            drawPrimitive(PE_FrameFocusRect, &focus, painter, widget);
        }
        if (element == CE_ShapedFrame && qobject_cast<const QAbstractScrollArea*>(widget) && Flat(widget)) {
            if (!grid || grid->GetAlign() != alClient)          // else its panel is the frame
                DrawField(*painter, option->rect, *widget, widget->hasFocus());
        }
        else if ((element == CE_HeaderSection || element == CE_HeaderEmptyArea) && Flat(widget)) {
            painter->fillRect(option->rect, option->palette.color(QPalette::Window));
            DrawEdges(*painter, option->rect, element == CE_HeaderSection ? akBottom | akRight : akBottom,
                      option->palette.color(QPalette::Mid));
        } else
            QProxyStyle::drawControl(element, option, painter, widget);
    }

    void drawComplexControl(ComplexControl element, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override
    {
        if (element == CC_ToolButton && Flat(widget) && ControlOf(widget)->GetWidget() == widget)
            DrawButton(*painter, *option);          // at rest too, else it looks like a text
        if (element != CC_ComboBox || !Flat(widget)) {
            QProxyStyle::drawComplexControl(element, option, painter, widget);
            return;
        }
        DrawField(*painter, option->rect, *widget, widget->hasFocus());
        QStyleOption arrow(*option);
        arrow.rect = subControlRect(CC_ComboBox, option, SC_ComboBoxArrow, widget).adjusted(4, 4, -4, -4);
        drawPrimitive(PE_IndicatorArrowDown, &arrow, painter, widget);
    }

private:
    static void DrawButton(QPainter& painter, const QStyleOption& option)
    {
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QColor(option.state & State_Enabled ? 0xA8A8A8 : 0xC4C4C4));
        painter.setBrush(QColor(option.state & State_Enabled ? 0xF4F4F4 : 0xE6E6E6));
        painter.drawRoundedRect(QRectF(option.rect).adjusted(0.5, 0.5, -0.5, -0.5), 2, 2);
        painter.setRenderHint(QPainter::Antialiasing, false);
    }

    static int LetterHeight(const QWidget* widget)
    {
        return (widget ? widget->fontMetrics() : QFontMetrics(ToQt(TFont()))).height();
    }

    static bool Flat(const QWidget* widget)
    {
        const TControl* control = widget ? ControlOf(widget) : nullptr;
        return control && control->GetDrawStyle() == slvcdsAero;
    }
};

}

void vcl::DrawField(QPainter& painter, const QRect& place, const QWidget& widget, bool focused)
{
    const bool framed = ControlOf(&widget)->GetStyleElements() & seBorder;
    const QColor frame = focused ? QColor(0x2F6FB5) : framed ? QColor(0x707070) : QColor(0xA8A8A8);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(widget.isEnabled() ? frame : QColor(0xC4C4C4));
    painter.setBrush(widget.isEnabled() ? widget.palette().color(QPalette::Base) : QColor(0xEAEAEA));
    painter.drawRoundedRect(QRectF(place).adjusted(0.5, 0.5, -0.5, -0.5), 2, 2);
    painter.setRenderHint(QPainter::Antialiasing, false);
}

// Filled, a line keeps its pixel. One drawn with a pen lies half outside its place: at 150 % it may not be seen at all.
void vcl::DrawEdges(QPainter& painter, const QRect& place, unsigned edges, QColor color)
{
    if (edges & akTop)
        painter.fillRect(place.left(), place.top(), place.width(), 1, color);
    if (edges & akLeft)
        painter.fillRect(place.left(), place.top(), 1, place.height(), color);
    if (edges & akBottom)
        painter.fillRect(place.left(), place.bottom(), place.width(), 1, color);
    if (edges & akRight)
        painter.fillRect(place.right(), place.top(), 1, place.height(), color);
}

QStyle* vcl::NewLook() { return new TLook; }
