#pragma once
#include "vcl/Application.h"

// A text on the form. "&" marks a key only when there is a control to focus.
class TLabel : public TControl {
    RTL_CLASS(TLabel, TControl)
    TLabel(TComponent* owner, TWinControl* parent);
    void SetText(const AnsiString& text) override;
    void SetBounds(int left, int top, int width, int height) override;
    bool GetAutoSize() const { return FAutoSize; }
    void SetAutoSize(bool autoSize);                // takes the size of its text at once
    void SetWordWrap(bool wrap);                    // within the width that it was last given
    void SetAlignment(TAlignment alignment);        // also what stays in its place when the size follows the text
    void SetFocusControl(TWinControl* control);

protected:
    void Scale(double factor) override;
    void FontChanged() override { AdjustSize(); }

private:
    void ShowText();
    void AdjustSize();

    bool FAutoSize = true, FWordWrap = false;
    TAlignment FAlignment = taLeftJustify;
    double FWrapWidth = 0;
};

inline namespace vcl {
// Screen readers call the field by the text of that control, without "&" and colon, also after it has changed.
void NameField(TWinControl& field, TControl& text);
}

class TImage : public TControl {
    RTL_CLASS(TImage, TControl)
    TImage(TComponent* owner, TWinControl* parent);
    void SetPicture(const TPicture& picture);
    void SetAutoSize(bool autoSize);                // takes the size of its picture
    void SetStretch(bool stretch);                  // the picture takes its size

protected:
    void Scale(double factor) override;

private:
    void AdjustSize();

    TPicture FPicture;
    bool FAutoSize = false;
};

// A text in a sunken frame, in the size that it was given.
class TStaticText : public TWinControl {
    RTL_CLASS(TStaticText, TWinControl)
    TStaticText(TComponent* owner, TWinControl* parent);
};

// A line between groups of controls, or a frame round them.
class TBevel : public TControl {
    RTL_CLASS(TBevel, TControl)
    TBevel(TComponent* owner, TWinControl* parent);
};

// A filled rectangle with a frame.
class TShape : public TControl {
    RTL_CLASS(TShape, TControl)
    TShape(TComponent* owner, TWinControl* parent);
    void SetFrameColor(TColor color);

private:
    TColor FFrameColor = clBlack;
};

// Turns while something long is going on.
class TActivityIndicator : public TControl {
    RTL_CLASS(TActivityIndicator, TControl)
    TActivityIndicator(TComponent* owner, TWinControl* parent);
    void SetAnimate(bool animate) { FTimer.SetEnabled(animate); }
    void SetFrameDelay(int milliseconds) { FTimer.SetInterval(milliseconds); }

private:
    TTimer FTimer{nullptr};
    int FStep = 0;
};
