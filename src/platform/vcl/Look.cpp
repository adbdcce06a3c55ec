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

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override
    {
        const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
        if (element == PE_PanelLineEdit && Flat(widget)) {
            if (frame && frame->lineWidth > 0)      // parts of other controls have none
                DrawField(*painter, option->rect, *widget, widget->hasFocus());
        } else
            QProxyStyle::drawPrimitive(element, option, painter, widget);
    }

    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override
    {
        if (element == CE_ShapedFrame && qobject_cast<const QAbstractScrollArea*>(widget) && Flat(widget))
            DrawField(*painter, option->rect, *widget, widget->hasFocus());
        else if ((element == CE_HeaderSection || element == CE_HeaderEmptyArea) && Flat(widget)) {
            painter->fillRect(option->rect, option->palette.color(QPalette::Window));
            painter->setPen(option->palette.color(QPalette::Mid));
            painter->drawLine(option->rect.bottomLeft(), option->rect.bottomRight());
            if (element == CE_HeaderSection)
                painter->drawLine(option->rect.topRight(), option->rect.bottomRight());
        } else
            QProxyStyle::drawControl(element, option, painter, widget);
    }

    void drawComplexControl(ComplexControl element, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override
    {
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
    static bool Flat(const QWidget* widget)
    {
        const TControl* control = widget ? ControlOf(widget) : nullptr;
        return control && control->GetDrawStyle() == slvcdsAero;
    }
};

}

void DrawField(QPainter& painter, const QRect& place, const QWidget& widget, bool focused)
{
    const bool framed = ControlOf(&widget)->GetStyleElements() & seBorder;
    painter.setPen(focused ? QColor(0x2F6FB5) : framed ? QColor(0x707070) : QColor(0xC4C4C4));
    painter.setBrush(widget.isEnabled() ? widget.palette().color(QPalette::Base) : QColor(0xEAEAEA));
    painter.drawRect(place.adjusted(0, 0, -1, -1));
}

QStyle* NewLook() { return new TLook; }
