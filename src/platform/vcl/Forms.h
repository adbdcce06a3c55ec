#pragma once
#include "vcl/Controls.h"

inline namespace vcl {
class TFormWidget;
}

enum TFormBorderStyle { bsNone, bsSingle, bsSizeable, bsDialog };
enum TWindowState { wsNormal, wsMinimized, wsMaximized };
enum { mrNone = 0, mrOk = 1, mrCancel = 2, mrYes = 6, mrNo = 7 };

// A window, or a part of one when it has a parent. Made by New<TFmName>(arguments): the constructors only keep their
// arguments; then the phases below run on the whole object, each calling its base first.
class TForm : public TWinControl {
    RTL_CLASS(TForm, TWinControl)
    explicit TForm(TComponent* owner);
    ~TForm() override;
    void Build();                                   // runs the phases; New does it

    // The modal result; mrCancel when the program ends meanwhile, or a handler destroys the window. What was typed while
    // it was being made goes into it, unless it is a message, asks for a password, shows work or comes by itself.
    virtual int ShowModal();
    int GetModalResult() const { return FModalResult; }
    void SetModalResult(int result);                // other than 0 closes the window, also one that is yet to be shown
    virtual bool CloseQuery();                      // may the user close it with the frame's button?

    // A window that was only given a size is placed by the window manager; until then it counts as standing in the middle
    // of the screen.
    void SetBounds(int left, int top, int width, int height) override;
    void SetClientSize(int width, int height) { SetPixels(GetLeft(), GetTop(), width, height); }
    bool GetPlaced() const;                         // false: it was never shown, and nobody said where it belongs
    bool GetMoved() const;                          // away from where it was when the user got it
    TFormBorderStyle GetBorderStyle() const { return FBorderStyle; }
    void SetBorderStyle(TFormBorderStyle style);
    void SetStayOnTop(bool onTop);                  // above the windows of other programs too
    TWindowState GetWindowState() const;
    void SetWindowState(TWindowState state);
    void SetConstraints(int minWidth, int minHeight, int maxWidth, int maxHeight);   // 0: no limit
    void GetConstraints(int& minWidth, int& minHeight, int& maxWidth, int& maxHeight) const;
    int GetFrameWidth() const;                      // of both sides together; 0 until a window was shown
    int GetFrameHeight() const;
    void* GetHandle() const;                        // the desktop's name of the window

    virtual void ChangeScale(int m, int d);         // places, sizes and fonts of everything in it
    void SetParent(TWinControl* parent) override;
    void SetText(const AnsiString& text) override;

    // These act on the outermost form.
    TWinControl* GetActiveControl() const;
    void SetActiveControl(TWinControl* control);
    void SelectNext(TWinControl* from, bool forward);      // the next tab stop, round the end

    bool GetForeground() const;                     // is its window the one that gets the keys?
    void BringToFront();

    void Dispatch(TMessage& message) override;      // a dialog key; asked of the outermost form only
    // True: the key is used up. Else it types what the character is by then.
    bool OfferKey(TWinControl& target, TShortCut key, unsigned char& character, bool repeated = false);

    bool GetAsks() const { return FAsks; }          // does it get keys and clicks while the program is locked?
    bool MayAsk() const;                            // would it, if it opened now?
    bool ShowsWork = false;                         // the hourglass stays over it
    bool GetUnasked() const { return FUnasked; }    // work that a timer has begun: its user doesn't know of it
    bool GetUnseen() const;                         // such work, while nothing shows it yet
    bool GetRolledUp() const { return GetHeight() <= 1; }          // any work that people needn't see yet
    bool IsMessage = false;                         // it tells or asks one thing: nothing typed before answers it
    TNotifyEvent OnShow, OnResize;
    std::function<void(TObject* sender, bool& canClose)> OnCloseQuery;
    std::function<void(TObject* sender, int delta, bool& handled)> OnMouseWheel;

protected:
    virtual void Design() {}                        // makes the controls
    virtual bool GetBaseFont(int& /*size*/, int& /*designed*/) { return false; }   // true when they differ
    virtual bool MayScale() { return true; }
    virtual void Look() {}
    virtual void Construct() {}                     // what a derived class would do in its constructor
    virtual void AfterConstruction() {}

    virtual void DoShow() { Notify(OnShow); }
    virtual void DoClose() {}                       // after the window has gone
    virtual void ActiveChanged() {}                 // the active control is another one
    virtual void Resize() { Notify(OnResize); }
    void RequireDesign() const;                     // raises for a window that could not be shown
    void Apply() override;
    void Resized() override;

private:
    friend class TApplication;
    friend class TControl;
    friend class TWinControl;
    friend TFormWidget;
    class TShown;
    void ApplyLimits();
    void CountAsCentred();
    void FitScreen(int size, int designed);
    bool MayOpen();
    void ShowWindow();
    void MoveFocusOff();                            // when the active control can't keep the focus
    void Forget(const TControl& control);           // it leaves the form
    void TakePlace(int left, int top, int width, int height);      // from the user or the window manager
    void KeepShownPlace();

    TWinControl* FActive = nullptr;
    int FModalResult = mrNone;
    int FToldWidth = 0, FToldHeight = 0;            // the size at the last Resize
    int FShownLeft = 0, FShownTop = 0;              // the place that it opened at
    int FMinWidth = 0, FMinHeight = 0, FMaxWidth = 0, FMaxHeight = 0;
    TFormBorderStyle FBorderStyle = bsSingle;
    bool FOnTop = false, FAsks = false, FUnasked = false;
    bool FNewResult = false;                        // set since the window was last shown
    bool FDesigning = false, FBuilt = false, FPlaced = false, FPlacing = false, FClosing = false;
};

inline namespace vcl {

// The form is its caller's. An exception in any phase frees it and goes on.
template <class F, class... A>
std::unique_ptr<F> New(A&&... arguments)
{
    auto form = std::make_unique<F>(std::forward<A>(arguments)...);
    form->Build();
    return form;
}

}    // namespace vcl
