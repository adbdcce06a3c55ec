// Qt's side of the layer; only the sources of this folder and the test driver include it.
#pragma once
#include <QColor>
#include <QFont>
#include <QPainter>
#include <QString>
#include <QWidget>

#include "vcl/Application.h"

QString ToQt(const AnsiString& text);
AnsiString FromQt(const QString& text);             // what Windows-1250 lacks becomes "?"
QFont ToQt(const TFont& font);
QColor ToQt(TColor color);                          // invalid for clParent
Qt::Alignment ToQt(TAlignment alignment);

class QStyle;
QStyle* NewLook();                                  // how all controls are drawn
void DrawField(QPainter& painter, const QRect& place, const QWidget& widget, bool focused);   // what something is typed into
bool OnMainThread();
TControl* ControlOf(const QWidget* widget);         // also for parts of it, such as an open list; null when it is none of ours
TWinControl* WinControlOf(const QWidget* widget);

// A widget that one function draws.
class TDrawnWidget : public QWidget {
public:
    using TDraw = std::function<void(QPainter& painter, const QRect& place)>;
    explicit TDrawnWidget(TDraw draw) : FDraw(std::move(draw)) {}

protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        FDraw(painter, rect());
    }

private:
    TDraw FDraw;
};
