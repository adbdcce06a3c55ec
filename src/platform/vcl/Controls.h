#pragma once
#include <functional>

#include "vcl/Graphics.h"
#include "vcl/Keys.h"

class QWidget;
class TForm;
class TWinControl;

using TNotifyEvent = std::function<void(TObject* sender)>;

enum TAlign { alNone, alTop, alBottom, alLeft, alRight, alClient };
enum TAnchor : unsigned { akLeft = 1, akTop = 2, akRight = 4, akBottom = 8 };
enum TAlignment { taLeftJustify, taRightJustify, taCenter };
enum TCursor { crDefault, crHandPoint };

// How a control is drawn: as the desktop does, or flat like all windows of the family.
enum TSLVControlDrawStyle { slvcdsDefault, slvcdsAero };
enum TStyleElement : unsigned { seFont = 1, seClient = 2, seBorder = 4 };

// Something seen in a window. The owner destroys it; the parent only shows it.
class TControl : public TComponent {
    RTL_CLASS(TControl, TComponent)
    ~TControl() override;

    // Pixels inside the parent; for a form, the corner of its frame on the screen and the size without the frame.
    virtual void SetBounds(int left, int top, int width, int height);
    int GetLeft() const;
    int GetTop() const;
    int GetWidth() const;
    int GetHeight() const;
    void SetLeft(int left) { SetBounds(left, GetTop(), GetWidth(), GetHeight()); }
    void SetTop(int top) { SetBounds(GetLeft(), top, GetWidth(), GetHeight()); }
    void SetWidth(int width) { SetPixels(GetLeft(), GetTop(), width, GetHeight()); }
    void SetHeight(int height) { SetPixels(GetLeft(), GetTop(), GetWidth(), height); }
    unsigned GetAnchors() const { return FAnchors; }
    void SetAnchors(unsigned anchors);              // edges of the parent to which it keeps its distance
    TAlign GetAlign() const { return FAlign; }
    void SetAlign(TAlign align);

    TWinControl* GetParent() const { return FParent; }
    virtual void SetParent(TWinControl* parent);
    TForm* GetOuterForm() const;                    // the outermost form around it, or itself; null outside a form

    bool GetVisible() const { return FVisible; }
    void SetVisible(bool visible);
    bool GetEnabled() const { return FEnabled; }
    void SetEnabled(bool enabled);

    virtual AnsiString GetText() const { return FText; }   // caption or content
    virtual void SetText(const AnsiString& text);
    const AnsiString& GetHint() const { return FHint; }
    void SetHint(const AnsiString& hint);
    const TFont& GetFont() const;                   // the parent's until it gets one of its own
    void SetFont(const TFont& font);
    TColor GetColor() const;                        // the parent's until it gets one of its own
    void SetColor(TColor color);
    void SetCursor(TCursor cursor);
    TSLVControlDrawStyle GetDrawStyle() const { return FDrawStyle; }
    void SetDrawStyle(TSLVControlDrawStyle style);
    unsigned GetStyleElements() const { return FStyleElements; }
    void SetStyleElements(unsigned elements);       // an edit or list with seBorder has a clear frame
    virtual void Refresh();                         // draws it anew soon
    void Update();                                  // at once, before the program goes on

    int Tag = 0;
    TNotifyEvent OnClick;                           // of no memo, list, date, grid, header, editor, scroll box

    QWidget* GetWidget() const { return W; }        // for the layer's own sources and the test driver
    virtual void Click();                           // what a click of the mouse does

protected:
    struct TPlace {
        double Left = 0, Top = 0, Width = 0, Height = 0;
    };
    friend class TWinControl;
    friend class TForm;

    TControl(TComponent* owner, TWinControl* parent, QWidget* widget);
    virtual void Scale(double factor);
    virtual void Resized() {}                       // its place has changed
    virtual void FontChanged() {}                   // its own font or an inherited one
    virtual void Apply();
    static void SetLength(double& length, int pixels);     // one that stays as it is keeps its fraction
    void SetPixels(int left, int top, int width, int height);
    void Place(const TPlace& place);                // by the parent: keeps what anchors start from
    void Rebase();
    void Notify(TNotifyEvent event) { if (event) event(this); }    // a copy: it may destroy the control
    void Report(const TNotifyEvent& event);         // the same for a call from the toolkit: shows its error

    QWidget* W;
    const uint64_t FBorn;                           // how many events had begun by then
    TWinControl* FParent = nullptr;
    TPlace FPlace;                                  // unrounded; whole pixels only on the way to the screen

private:
    TPlace FBase;                                   // at the last explicit placing, with the parent's size then
    double FBaseWidth = 0, FBaseHeight = 0;
    TAlign FAlign = alNone;
    unsigned FAnchors = akLeft | akTop;
    bool FVisible = true, FEnabled = true, FOwnFont = false;
    TFont FFont;
    TColor FColor = clParent;
    TSLVControlDrawStyle FDrawStyle = slvcdsDefault;
    unsigned FStyleElements = seFont | seClient;
    AnsiString FText, FHint;
};

struct TMessage {
    unsigned Msg;
    TShortCut Key;
    bool Repeated = false;                          // the key is being held
    int Result = 0;                                 // other than 0: handled
};
enum : unsigned { CM_DIALOGKEY = 0xB005 };

// A control that can hold others and take the focus.
class TWinControl : public TControl {
    RTL_CLASS(TWinControl, TControl)
    ~TWinControl() override;

    int GetControlCount() const { return static_cast<int>(FControls.size()); }
    TControl* GetControls(int i) const { return FControls.at(static_cast<size_t>(i)); }
    void GetTabOrderList(std::vector<TWinControl*>& list) const;   // each control, then those inside it

    int TabOrder = -1;                              // -1: after the numbered ones, in the order of creation
    bool TabStop = false;
    bool CanFocus() const;                          // shown and enabled, and so is everything around it
    void SetFocus();
    bool GetFocused() const;                        // is it the active control of its window?

    virtual void Dispatch(TMessage& message);       // passes it on to the controls inside
    void Broadcast(TMessage& message);              // stops at the first that handles it
    virtual bool TakesTyping() const { return false; }             // characters are for it, not for the status bar
    // So is this key at the moment. Delete and Ctrl+Z are, wherever one types: when nothing is left to undo, it must
    // not stop a till by "Zatrzymaj".
    virtual bool KeepsKey(TShortCut key) const
    {
        return (key == ('Z' | scCtrl) || (key & ~scShift) == vkDelete) && TakesTyping();
    }
    virtual void BeginTyping() {}                   // what is typed next replaces its text, but for a memo's
    virtual void EndTyping() {}                     // its text was stored: Ctrl+Z brings back nothing older

    TNotifyEvent OnEnter, OnExit;
    TNotifyEvent OnChange;                          // check boxes call OnClick instead, grids and editors OnAcceptText
    std::function<void(TObject* sender, TShortCut& key)> OnKeyDown;          // 0 uses the key up
    std::function<void(TObject* sender, unsigned char& character)> OnKeyPress;   // the same; it may become another one

protected:
    friend class TControl;
    friend class TForm;

    using TControl::TControl;
    virtual void DoEnter() { Notify(OnEnter); }
    virtual void DoExit() { Notify(OnExit); }
    void Scale(double factor) override;
    void Resized() override { Realign(); }
    void FontChanged() override;
    void Realign();
    virtual void Realigned() {}
    virtual QWidget* Inside() const { return W; }   // where the controls on it are shown
    virtual TPlace GetRoom() const { return {0, 0, FPlace.Width, FPlace.Height}; }   // for aligned controls

private:
    void PlaceAligned(TControl& control, TPlace& rest);
    void PlaceAnchored(TControl& control);

    std::vector<TControl*> FControls;
    int FAlignLock = 0;
};

inline namespace vcl {

// For code that goes on after a handler: false when that has destroyed the control.
class TAlive {
public:
    explicit TAlive(const TControl& control) : FControl(&control), FWidget(control.GetWidget()) {}
    explicit operator bool() const;

private:
    const TControl* FControl;
    const QWidget* FWidget;
};

}    // namespace vcl
