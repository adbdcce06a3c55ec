#pragma once
#include "vcl/Controls.h"

// What is ticked or chosen. OnClick comes after every change, also one made by the program.
class TButtonControl : public TWinControl {
    RTL_CLASS(TButtonControl, TWinControl)
    bool GetChecked() const;
    void SetChecked(bool checked);
    void SetText(const AnsiString& text) override;
    void SetAlignment(TAlignment alignment);        // taLeftJustify: the text stands left of the box

protected:
    TButtonControl(TComponent* owner, TWinControl* parent, QWidget* widget);
};

class TSLVCheckBox : public TButtonControl {
    RTL_CLASS(TSLVCheckBox, TButtonControl)
    TSLVCheckBox(TComponent* owner, TWinControl* parent);
};

// One of those on the same parent is chosen.
class TSLVRadioButton : public TButtonControl {
    RTL_CLASS(TSLVRadioButton, TButtonControl)
    TSLVRadioButton(TComponent* owner, TWinControl* parent);
};

// A small button with a picture or text; it never takes the focus.
class TSLVSpeedButton : public TControl {
    RTL_CLASS(TSLVSpeedButton, TControl)
    TSLVSpeedButton(TComponent* owner, TWinControl* parent);
    void SetText(const AnsiString& text) override;
    TMPicList* GetPictureList() const { return FPictures; }
    void SetPictureList(TMPicList* pictures);       // not owned
    void SetPictureName(const AnsiString& name);
    void SetFlat(bool flat);
    bool GetDown() const;
    void SetDown(bool down);                        // only shows it pressed

protected:
    void Scale(double factor) override;

private:
    void ShowPicture();

    TMPicList* FPictures = nullptr;
    AnsiString FPictureName;
};
