// Qt's side of the layer; only the sources of this folder and the test driver include it.
#pragma once
#include <QColor>
#include <QFont>
#include <QPainter>
#include <QPixmap>
#include <QString>
#include <QWidget>

#include "vcl/Application.h"

class QApplication;
class QDialog;
class QStyle;

inline namespace vcl {

QString ToQt(const AnsiString& text);
AnsiString FromQt(const QString& text);             // what Windows-1250 lacks becomes "?"
QFont ToQt(const TFont& font);
QColor ToQt(TColor color);                          // invalid for clParent
QPixmap ToQt(const TPicture& picture, const TFont& beside);   // grown with the letters beside it
Qt::Alignment ToQt(TAlignment alignment);

QApplication* NewProgram(int& count, char** words); // the one entrance of all events
uint64_t CountEvents();                             // that have begun until now
void Free(QWidget* widget, uint64_t born);          // once no event needs it that has begun since
QStyle* NewLook();                                  // how all controls are drawn
void DrawField(QPainter& painter, const QRect& place, const QWidget& widget, bool focused);   // frame and ground
void DrawEdges(QPainter& painter, const QRect& place, unsigned edges, QColor color);          // akLeft, akTop, ...
bool OnMainThread();
void ShowCursor();                                  // after a window was opened or closed
TControl* ControlOf(const QWidget* widget);         // also for its parts, such as an open list; null when none of ours
TWinControl* WinControlOf(const QWidget* widget);

bool RunDialog(QDialog& dialog);                    // one of the toolkit's own, in our loop; true when accepted

// For code of ours that runs while something is drawn. No window can be opened then: the first error is shown later.
class TDrawingGuard {
public:
    void Run(const std::function<void()>& call);
    void Reset() { FFailed = false; }

private:
    bool FFailed = false;
};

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

}    // namespace vcl
