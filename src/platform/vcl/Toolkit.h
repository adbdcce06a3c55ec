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
QStyle* NewLook();                                  // how all controls are drawn
void DrawField(QPainter& painter, const QRect& place, const QWidget& widget, bool focused);   // frame and ground
void DrawEdges(QPainter& painter, const QRect& place, unsigned edges, QColor color);          // akLeft, akTop, ...
bool OnMainThread();
void ShowCursor();                                  // after a window was opened or closed
TControl* ControlOf(const QWidget* widget);         // also for its parts, such as an open list; null when none of ours
TWinControl* WinControlOf(const QWidget* widget);

// The top window of a program that ours has started, while ours is the active one. On an X11 desktop, from any thread.
void BringToFront(uint32_t process);

inline bool answersInput = false;                   // true while an event's handler runs, but not a timer's
inline bool answersLater = false;                   // while that of a timer does which follows one, or a scan

bool RunDialog(QDialog& dialog);                    // one of the toolkit's own, in our loop; true when accepted

// An event that the toolkit is handling, or a call of its into our code. A window may be opened in it, whose events then
// come inside.
struct THandling {
    static inline THandling* Latest = nullptr;
    static inline uint64_t Count = 0;
    const uint64_t Number = ++Count;
    THandling* const Outer = std::exchange(Latest, this);
    std::vector<QWidget*> Gone;
    ~THandling();
};
void Free(QWidget* widget, uint64_t born);          // once nothing needs it that has begun since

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
