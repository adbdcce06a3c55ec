#include "vcl/Forms.h"

#include <QAbstractButton>
#include <QApplication>
#include <QCloseEvent>
#include <QScreen>
#include <QWindow>
#include <algorithm>

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "vcl/CellField.h"
#include "vcl/DropList.h"
#include "vcl/EarlyInput.h"
#include "vcl/Toolkit.h"

inline namespace vcl {

class TFormWidget : public QWidget {
public:
    TForm* Form = nullptr;

protected:
    void closeEvent(QCloseEvent* event) override
    {
        event->ignore();
        Application.Guard([this] {
            if (Form && Form->CloseQuery() && Form)
                Form->SetModalResult(mrCancel);
        });
    }

    void moveEvent(QMoveEvent*) override { Tell(); }
    void resizeEvent(QResizeEvent*) override { Tell(); }

private:
    void Tell()
    {
        if (Form && isWindow() && isVisible())
            Application.Guard([this] { Form->TakePlace(x(), y(), width(), height()); });
    }
};

}

static QSize usualFrame(0, 0);                      // what the desktop has added to the latest window

static QWidget* NewWindow()
{
    Application.Start();
    return new TFormWidget;
}

TForm::TForm(TComponent* owner) : TWinControl(owner, nullptr, NewWindow())
{
    static_cast<TFormWidget*>(W)->Form = this;
    SetFont({});
    SetBorderStyle(bsSingle);
}

TForm::~TForm()
{
    FClosing = true;
    std::erase(Application.FModalForms, this);
    if (TForm* outer = GetOuterForm())
        outer->Forget(*this);                       // else hiding it would be an exit from a field in it
    static_cast<TFormWidget*>(W)->Form = nullptr;
    W->hide();
    DestroyComponents();
}

void TForm::Build()
{
    FDesigning = true;
    Design();
    FDesigning = false;
    int size = 0, designed = 0;
    const bool scaled = GetBaseFont(size, designed) && MayScale();
    if (scaled)
        ChangeScale(size, designed);
    Look();
    Construct();
    AfterConstruction();
    if (scaled && size > designed)
        FitScreen(size, designed);
    FBuilt = true;
}

// Large letters must not push the buttons off a small screen. Below the designed size nothing would be readable. Letters
// have whole pixels, so the window goes down to such a size too: between two, texts would be wider than their places.
void TForm::FitScreen(int size, int designed)
{
    const QScreen& screen = *QGuiApplication::primaryScreen();
    const QSize bars = screen.size() - screen.availableSize();     // the desktop's own
    const QSize frame = usualFrame.isNull() ? QSize(4, 32) : usualFrame;
    const QSizeF free = QSize(Screen::GetWidth(), Screen::GetHeight()) - bars - frame;
    const double room = std::min(free.width() / GetWidth(), free.height() / GetHeight());
    if (room < 1)
        ChangeScale(std::max(static_cast<int>(size * room), designed), size);
}

// ---- Place and size

// Places are those on the main screen. Another one may stand left of it, or above.
static QPoint MainCorner()
{
    const QScreen* screen = QGuiApplication::primaryScreen();
    return screen ? screen->geometry().topLeft() : QPoint();
}

void TForm::SetBounds(int left, int top, int width, int height)
{
    FPlaced = true;
    TWinControl::SetBounds(left, top, width, height);
}

bool TForm::GetPlaced() const { return FPlaced || W->windowHandle(); }

bool TForm::GetMoved() const { return GetLeft() != FShownLeft || GetTop() != FShownTop; }

static double WithinLimits(double length, int min, int max)
{
    return std::max<double>(max > 0 ? std::min<double>(length, max) : length, min);
}

void TForm::Apply()
{
    if (FParent) {
        TWinControl::Apply();
        return;
    }
    if (!(W->windowState() & Qt::WindowMaximized)) {
        if (FBorderStyle == bsSizeable) {
            FPlace.Width = WithinLimits(FPlace.Width, FMinWidth, FMaxWidth);
            FPlace.Height = WithinLimits(FPlace.Height, FMinHeight, FMaxHeight);
        }
        if (!GetPlaced())
            CountAsCentred();
        const TSubstitute placing(FPlacing, true);
        ApplyLimits();
        W->resize(GetWidth(), GetHeight());
        if (FPlaced)
            W->move(MainCorner() + QPoint(GetLeft(), GetTop()));
    }
    Resized();
}

void TForm::CountAsCentred()
{
    SetLength(FPlace.Left, std::max(0, (Screen::GetWidth() - GetWidth() - GetFrameWidth()) / 2));
    SetLength(FPlace.Top, std::max(0, (Screen::GetHeight() - GetHeight() - GetFrameHeight()) / 2));
}

void TForm::ApplyLimits()
{
    if (FParent || FBorderStyle == bsSizeable) {
        W->setMinimumSize(FMinWidth, FMinHeight);
        W->setMaximumSize(FMaxWidth ? FMaxWidth : QWIDGETSIZE_MAX, FMaxHeight ? FMaxHeight : QWIDGETSIZE_MAX);
    } else {
        W->setFixedSize(GetWidth(), GetHeight());
    }
}

void TForm::Resized()
{
    TWinControl::Resized();
    if (FToldWidth == GetWidth() && FToldHeight == GetHeight())
        return;
    FToldWidth = GetWidth();
    FToldHeight = GetHeight();
    Resize();
}

void TForm::TakePlace(int left, int top, int width, int height)
{
    if (const QSize frame = W->frameGeometry().size() - W->size(); !frame.isNull())
        usualFrame = frame;
    if (FPlacing)                                   // half of it is still the old place
        return;
    SetLength(FPlace.Left, left - MainCorner().x());
    SetLength(FPlace.Top, top - MainCorner().y());
    if (!W->isActiveWindow())                       // the window manager places it first, then it gets the keys
        KeepShownPlace();
    if (width == GetWidth() && height == GetHeight())
        return;
    FPlace.Width = width;
    FPlace.Height = height;
    Resized();
}

void TForm::KeepShownPlace()
{
    FShownLeft = GetLeft();
    FShownTop = GetTop();
}

void TForm::SetConstraints(int minWidth, int minHeight, int maxWidth, int maxHeight)
{
    FMinWidth = minWidth;
    FMinHeight = minHeight;
    FMaxWidth = maxWidth;
    FMaxHeight = maxHeight;
    ApplyLimits();
}

void TForm::GetConstraints(int& minWidth, int& minHeight, int& maxWidth, int& maxHeight) const
{
    minWidth = FMinWidth;
    minHeight = FMinHeight;
    maxWidth = FMaxWidth;
    maxHeight = FMaxHeight;
}

int TForm::GetFrameWidth() const { return FBorderStyle == bsNone ? 0 : usualFrame.width(); }

int TForm::GetFrameHeight() const { return FBorderStyle == bsNone ? 0 : usualFrame.height(); }

void* TForm::GetHandle() const { return reinterpret_cast<void*>(W->window()->winId()); }

void TForm::SetBorderStyle(TFormBorderStyle style)
{
    FBorderStyle = style;
    Qt::WindowFlags flags = Qt::Dialog | Qt::CustomizeWindowHint;
    if (style == bsNone)
        flags |= Qt::FramelessWindowHint;
    else
        flags |= Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;
    if (style == bsSizeable)
        flags |= Qt::WindowMaximizeButtonHint;
    if (FOnTop)
        flags |= Qt::WindowStaysOnTopHint;
    const auto& forms = Application.FModalForms;
    const bool shown = W->isVisible() || std::find(forms.begin(), forms.end(), this) != forms.end();
    if (!FParent)
        W->setWindowFlags(flags);                   // hides the window
    ApplyLimits();
    if (shown)
        ShowWindow();
}

void TForm::SetStayOnTop(bool onTop)
{
    FOnTop = onTop;
    SetBorderStyle(FBorderStyle);
}

TWindowState TForm::GetWindowState() const
{
    return W->isMinimized() ? wsMinimized : W->isMaximized() ? wsMaximized : wsNormal;
}

void TForm::SetWindowState(TWindowState state)
{
    W->setWindowState(state == wsMaximized   ? Qt::WindowMaximized
                      : state == wsMinimized ? Qt::WindowMinimized
                                             : Qt::WindowNoState);
}

void TForm::ChangeScale(int m, int d)
{
    const double factor = static_cast<double>(m) / d;
    for (int* limit : {&FMinWidth, &FMinHeight, &FMaxWidth, &FMaxHeight})
        *limit = static_cast<int>(*limit * factor);
    Scale(factor);
}

void TForm::SetParent(TWinControl* parent)
{
    TWinControl::SetParent(parent);
    FActive = nullptr;
    if (!parent)
        SetBorderStyle(FBorderStyle);
    ApplyLimits();
    Apply();
}

void TForm::SetText(const AnsiString& text)
{
    TWinControl::SetText(text);
    W->setWindowTitle(ToQt(text));
}

// ---- Focus

TWinControl* TForm::GetActiveControl() const { return GetOuterForm()->FActive; }

// An exit handler already sees the new active control, and may put the focus back. Its exception goes on afterwards.
void TForm::SetActiveControl(TWinControl* control)
{
    if (TForm* outer = GetOuterForm(); outer != this) {
        outer->SetActiveControl(control);
        return;
    }
    if (control == FActive || FClosing || (control && !control->CanFocus()))
        return;
    const TAlive alive(*this), wanted(control ? *control : *this);
    if (QWidget* list = QApplication::activePopupWidget())
        list->hide();                               // its handler may remove them
    if (!alive || !wanted || control == FActive)
        return;
    TWinControl* old = std::exchange(FActive, control);
    const TAlive left(old ? *old : *this);          // an editable list tells of its entry as the focus goes
    if (control)                                    // by keyboard, a check box shows where the focus is
        control->W->setFocus(QGuiApplication::mouseButtons() ? Qt::MouseFocusReason : Qt::TabFocusReason);
    std::exception_ptr error;
    try {
        if (old && left)
            old->DoExit();
        if (alive && control && control == FActive)
            control->DoEnter();
    } catch (...) {
        error = std::current_exception();
    }
    if (alive)
        ActiveChanged();
    if (error)
        std::rethrow_exception(error);
}

static std::vector<TWinControl*> InTabOrder(const TForm& form)
{
    std::vector<TWinControl*> list;
    form.GetTabOrderList(list);
    return list;
}

// Null when there is none, or when "from" is no longer in the window.
static TWinControl* NextStop(const TForm& form, const TWinControl* from, bool forward)
{
    const std::vector<TWinControl*> list = InTabOrder(form);
    const int count = static_cast<int>(list.size());
    int place = forward ? -1 : count;
    if (from)
        place = static_cast<int>(std::find(list.begin(), list.end(), from) - list.begin());
    if (from && place == count)
        return nullptr;
    for (int i = 1; i <= count; i++) {
        TWinControl* control = list[static_cast<size_t>((place + (forward ? i : count - i) + count) % count)];
        if (control->TabStop && control->CanFocus())
            return control;
    }
    return nullptr;
}

void TForm::SelectNext(TWinControl* from, bool forward)
{
    const TForm& outer = *GetOuterForm();
    const TAlive alive(outer);
    TWinControl* next = NextStop(outer, from, forward);
    if (!next)
        next = NextStop(outer, from = nullptr, forward);
    if (!next)
        return;
    if (next == from) {                             // the only one: it is accepted all the same
        const TAlive left(*from);
        from->DoExit();
        if (left)
            from->DoEnter();
    } else {
        SetActiveControl(next);
    }
    if (from && answersInput)                       // who goes on to the next field is still typing
        EarlyInput.Type();
    if (!from || !alive)
        return;

    // What was chosen there may have opened a nearer one, such as the field behind a list. It may also have hidden the
    // next one, which has sent the focus on.
    const std::vector<TWinControl*> list = InTabOrder(outer);
    const bool open = std::find(list.begin(), list.end(), next) != list.end() && next->CanFocus();
    TWinControl* nearer = NextStop(outer, from, forward);
    if (nearer && GetActiveControl() == (open ? next : NextStop(outer, next, true)))
        SetActiveControl(nearer);
}

void TForm::MoveFocusOff()
{
    if (!FActive || FClosing || FActive->CanFocus())
        return;
    const TAlive alive(*this);
    TWinControl* old = FActive;
    SelectNext(old, true);
    if (alive && FActive == old)
        SetActiveControl(nullptr);
}

void TForm::Forget(const TControl& control)
{
    for (const TControl* inner = FActive; inner && inner != this; inner = inner->GetParent())
        if (inner == &control)
            FActive = nullptr;
}

bool TForm::GetUnseen() const { return FUnasked && !W->isVisible(); }

bool TForm::GetForeground() const
{
    return GetUnseen() ? QApplication::activeWindow() != nullptr : W->window()->isActiveWindow();
}

void TForm::BringToFront()
{
    W->window()->raise();
    W->window()->activateWindow();
}

// ---- Keys

void TForm::Dispatch(TMessage& message)
{
    Broadcast(message);
    if (!message.Result && message.Msg == CM_DIALOGKEY && (message.Key & ~scShift) == vkTab) {
        const TAlive alive(*this);
        const TWinControl* from = FActive;
        TDropList::Take();
        if (alive && !FModalResult && (!FActive || FActive == from))   // else the list's handler has gone on already
            SelectNext(FActive, !(message.Key & scShift));
        message.Result = 1;
    }
}

bool TForm::OfferKey(TWinControl& target, TShortCut key, unsigned char& character, bool repeated)
{
    const TAlive alive(target);
    const bool typed = character >= ' ' && !(key & scCtrl) && target.TakesTyping();
    const bool kept = target.KeepsKey(key);
    if (kept && repeated && key == vkReturn)        // held since the field before, it would break line after line
        return true;
    if (!(key & scAlt) && !typed && !kept) {
        TMessage message{CM_DIALOGKEY, key, repeated};
        Dispatch(message);
        if (message.Result || !alive)
            return true;
    }
    if (const auto event = target.OnKeyDown) {      // a copy: it may destroy the control
        event(&target, key);
        if (!key || !alive)
            return true;
    }
    if (const auto event = character ? target.OnKeyPress : nullptr) {
        event(&target, character);
        return !character || !alive;
    }
    return false;
}

// ---- The modal loop

bool TForm::MayAsk() const
{
    return Application.GetLocked() &&
           (Application.FMayAsk == TApplication::maAll ||
            (Application.FMayAsk == TApplication::maMessages && (IsMessage || ShowsWork)));
}

// While the program is locked, a window must not cover the one that asks who is there, but for work that goes on by
// itself. What such work asks is refused: nobody could answer, and it would wait for ever. So is a window of a minimised
// program, or of one that was restored just now: the one that asks waits further down on the same stack.
bool TForm::MayOpen()
{
    TForm* front = Application.GetActiveForm();
    const bool asked = front && front->FAsks;
    FAsks = MayAsk();
    if (!front && !FAsks && Application.FMayAsk == TApplication::maMessages && !THandling::Latest)
        Application.EndClosing();                   // main goes on: the last window of the user who left has gone
    if (!Application.GetLocked() || FAsks || ShowsWork)
        return true;
    const bool awaited = Application.FMinimized || Application.FLock == TApplication::lkPassword;
    if ((front && front->ShowsWork) || (!asked && awaited))
        return false;
    if (!asked)
        return true;
    const TAlive alive(*this), frontAlive(*front);
    while (Application.GetLocked() && alive && !FModalResult && frontAlive && !front->FModalResult &&
           !Application.FTerminated)
        Application.HandleMessage();
    if (Application.GetLocked() || !alive)
        return false;
    if (frontAlive && front->FModalResult && front->W->isVisible()) {
        EarlyInput.Closed(*front);
        if (frontAlive)
            front->W->hide();                       // its own loop ends after this one
    }
    answersLater = false;                           // whoever has scanned a code meanwhile may have gone
    Application.DropInput();
    return static_cast<bool>(alive);
}

// Above the window that was open before it, and tied to it.
void TForm::ShowWindow()
{
    W->setWindowModality(Qt::ApplicationModal);
    QApplication::setFont(W->font());               // of hints, menus and dialogs for files
    KeepShownPlace();
    W->winId();                                     // makes the window that is tied
    const bool unseen = FUnasked && GetRolledUp();
    const QWidget* below = nullptr;
    for (const TForm* form : Application.FModalForms) {
        if (form == this)
            break;
        if (form->W->isVisible() && !form->GetRolledUp())
            below = form->W;
    }
    if (below) {
        W->windowHandle()->setTransientParent(below->windowHandle());
        const bool held = !unseen && (QGuiApplication::mouseButtons() || EarlyInput.GetReleaseWaits());
        for (auto* button : below->findChildren<QAbstractButton*>())
            if (button->autoRepeat() || (held && button->underMouse()))
                button->setDown(false);             // it would repeat itself, as this window gets the release
    }
    if (unseen)                                     // keyboard and mouse stay where they are until it has a size
        return;
    W->show();
    W->activateWindow();
    QT_WARNING_PUSH QT_WARNING_DISABLE_DEPRECATED
    if (QGuiApplication::focusWindow() == W->windowHandle())
        QApplication::setActiveWindow(W);           // shown again before the desktop told that it had gone
    QT_WARNING_POP
}

class TForm::TShown {
public:
    explicit TShown(TForm& form) : FForm(form), FAlive(form)
    {
        Application.FModalForms.push_back(&form);
        ShowCursor();
        form.ShowWindow();
    }
    ~TShown()
    {
        std::erase(Application.FModalForms, &FForm);
        ShowCursor();
        const bool unseen = FAlive && FForm.GetUnseen();
        if (const TForm* below = Application.GetShownForm(); below && !unseen)
            below->W->activateWindow();             // first, else the keys of this moment go nowhere
        if (FAlive)
            FForm.W->hide();
    }
    TShown(const TShown&) = delete;
    TShown& operator=(const TShown&) = delete;

private:
    TForm& FForm;
    const TAlive FAlive;
};

void TForm::RequireDesign() const
{
    const AnsiString name = ClassInfo().Name;
    if (!FBuilt)
        throw Exception("Okno " + name + " nie zostało zbudowane: tworzy je New<" + name + ">");
    if (GetWidth() <= 0 || GetHeight() <= 0)        // nobody would see it, nor be able to close it
        throw Exception("Okno " + name + " nie ma rozmiaru: podaje go OpiszOkno albo SetClientSize");
}

// A window that is shown again begins without what its user has given up in a cell.
static void ForgetHalfTyped(const QWidget& window)
{
    for (const QLineEdit* line : window.findChildren<QLineEdit*>())
        if (auto* cell = dynamic_cast<TCellField*>(line->parentWidget()))
            cell->Discard();
}

int TForm::ShowModal()
{
    RequireDesign();
    if (!OnMainThread())
        throw Exception("Okno można pokazać tylko w głównym wątku");
    if (!Application.GetHasScreen())
        throw Exception("Nie ma ekranu, na którym można pokazać okno");
    if (!FNewResult)
        FModalResult = mrNone;
    const TAlive alive(*this);                      // a handler may also destroy the window
    const TSubstitute later(answersLater, answersLater);           // changed by MayOpen for this window alone
    bool focused = false;
    if (MayOpen()) {
        if (!Application.GetLocked())
            Application.FMayAsk = TApplication::maMessages;    // what follows it began before the next lock
        const bool awaited = answersInput || (answersLater && !ShowsWork) || !THandling::Latest;
        FUnasked = ShowsWork && !awaited;
        if (!FUnasked)
            EarlyInput.Opens(awaited);
        if (!alive)
            return mrCancel;
        const TShown shown(*this);
        if (!FActive)
            SelectNext(nullptr, true);
        if (alive)
            DoShow();
        if (alive && !FModalResult)
            EarlyInput.Opened(*this, awaited);
        while (alive && !FModalResult && !Application.GetTerminated())
            Application.HandleMessage();
        focused = alive && QGuiApplication::focusWindow() == W->windowHandle();
    }
    if (alive && focused)
        EarlyInput.Closed(*this);
    if (!alive)
        return mrCancel;
    if (FModalResult != mrOk)                       // else the program may show it again, as it was
        ForgetHalfTyped(*W);
    FAsks = FNewResult = false;
    FActive = nullptr;                              // shown again, it begins anew
    if (QWidget* left = W->focusWidget())
        left->clearFocus();                         // else the toolkit goes back there
    DoClose();
    return FModalResult ? FModalResult : mrCancel;
}

void TForm::SetModalResult(int result)
{
    FModalResult = result;
    FNewResult = true;
}

bool TForm::CloseQuery()
{
    bool canClose = true;
    if (const auto event = OnCloseQuery)
        event(this, canClose);
    return canClose;
}
