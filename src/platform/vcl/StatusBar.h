#pragma once
#include "vcl/Controls.h"

class TMStatusButtonBar;
inline namespace vcl {
class TButtonFace;
}

// A button of the bar. Its shortcut works while it is enabled, shown or not.
class TMStatusButton : public TObject {
    RTL_CLASS(TMStatusButton, TObject)
    TMStatusButton(TMStatusButtonBar& bar, const AnsiString& name) : FBar(bar), FName(name) {}
    TMStatusButtonBar& GetBar() const { return FBar; }
    const AnsiString& GetName() const { return FName; }
    bool HasName(const AnsiString& name) const { return AnsiCompareText(FName, name) == 0; }
    bool IsTheSameName(const AnsiString& name) const { return HasName(name); }

    const AnsiString& GetText() const { return FText; }
    void SetText(const AnsiString& text) { Set(FText, text); }
    TShortCut GetShortCut() const { return FShortCut; }
    void SetShortCut(TShortCut key) { Set(FShortCut, key); }
    AnsiString GetKeyText() const { return FKeyText.IsEmpty() ? ShortCutToText(FShortCut) : FKeyText; }
    void SetKeyText(const AnsiString& text) { Set(FKeyText, text); }   // such as "F2, Enter"; empty: the key's own name
    bool GetVisible() const { return FVisible; }
    void SetVisible(bool visible) { Set(FVisible, visible); }
    bool GetEnabled() const { return FEnabled; }
    void SetEnabled(bool enabled) { Set(FEnabled, enabled); }
    bool GetDefault() const { return FDefault; }
    void SetDefault(bool isDefault) { Set(FDefault, isDefault); }   // framed: the one that Enter presses
    bool GetShowAmp() const { return FShowAmp; }
    void SetShowAmp(bool show) { Set(FShowAmp, show); }             // "&" underlines the next letter
    bool GetShowShortCut() const { return FShowShortCut; }
    void SetShowShortCut(bool show) { Set(FShowShortCut, show); }
    void SetRepeats(bool repeats) { FRepeats = repeats; }           // again and again while its key is held
    int GetTag() const { return FTag; }
    void SetTag(int tag) { FTag = tag; }

    bool DoClick();                                 // as by mouse; true when it was handled

private:
    friend class TMStatusButtonBar;
    template <class T>
    void Set(T& field, const T& value);

    TMStatusButtonBar& FBar;
    AnsiString FName, FText, FKeyText;
    TShortCut FShortCut = 0;
    bool FVisible = true, FEnabled = true, FDefault = false, FShowAmp = false, FShowShortCut = true, FRepeats = false;
    int FTag = 0;
};

// The buttons along the bottom of a window. Those without room are found in a menu at the end.
class TMStatusButtonBar : public TWinControl {
    RTL_CLASS(TMStatusButtonBar, TWinControl)
    TMStatusButtonBar(TComponent* owner, TWinControl* parent);
    ~TMStatusButtonBar() override;

    TMStatusButton& Add(const AnsiString& name, const AnsiString& text, TShortCut key, bool visible = true);
    int GetButtonCount() const { return static_cast<int>(FButtons.size()); }
    TMStatusButton& GetButtons(int i) const { return *FButtons.at(static_cast<size_t>(i)); }
    TMStatusButton* FindButton(const AnsiString& name) const;      // null when missing
    TMStatusButton& ButtonByName(const AnsiString& name) const;    // raises when missing
    void ClearButtons();                            // a derived form may put others in their place

    // Between them the buttons may change without being drawn each time. TUpdate does both for one scope.
    void BeginUpdate() { FUpdates++; }
    void EndUpdate();
    class TUpdate {
    public:
        explicit TUpdate(TMStatusButtonBar& bar) : FBar(bar) { FBar.BeginUpdate(); }
        ~TUpdate() { FBar.EndUpdate(); }
        TUpdate(const TUpdate&) = delete;
        TUpdate& operator=(const TUpdate&) = delete;

    private:
        TMStatusButtonBar& FBar;
    };

    bool GetRepeated() const { return *FRepeated; } // is the key being held that clicks a button at the moment?
    int NeedsWidth() const;                         // of the visible buttons
    TMPicList* GetPictureList() const { return FPictures; }
    void SetPictureList(TMPicList* pictures);       // pictures named like the buttons; not owned
    int GetMarginTB() const { return FMarginTB; }
    void SetMarginTB(int margin);                   // above and below the text: sets the height
    void SetMarginLR(int margin);                   // beside each button
    void SetMarginPic(int margin);                  // between picture and text
    void SetDisabledFgColor(TColor color);
    void SetSeparatorColor(TColor color);

    void Dispatch(TMessage& message) override;
    QWidget* GetButtonWidget(const TMStatusButton& button) const;  // for the test driver; null while it isn't shown
    std::function<void(TObject* sender, TMStatusButton* button, bool& handled)> OnButtonClick;

protected:
    void Scale(double factor) override;
    void Resized() override { Arrange(); }
    void FontChanged() override;

private:
    friend class TMStatusButton;
    friend TButtonFace;
    void Changed();
    void Arrange();
    void AdjustHeight();
    int Scaled(int length) const;                   // margins grow with the letters
    void ShowMenu();

    std::vector<std::unique_ptr<TMStatusButton>> FButtons;
    std::vector<TButtonFace*> FFaces;               // one for each button
    class QToolButton* FMore;
    TMPicList* FPictures = nullptr;
    TColor FDisabledColor = 0x7F7F7F, FSeparatorColor = 0xBFBFBF;
    int FMarginTB = 3, FMarginLR = 9, FMarginPic = 7, FUpdates = 0;
    const std::shared_ptr<bool> FRepeated = std::make_shared<bool>(false);     // a click may destroy the bar
};

template <class T>
void TMStatusButton::Set(T& field, const T& value)
{
    if (field == value)
        return;
    field = value;
    FBar.Changed();
}
