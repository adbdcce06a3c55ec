#pragma once
#include "vcl/Controls.h"

inline namespace vcl {
class TComboWidget;
}

enum TComboBoxStyle { csDropDown, csDropDownList }; // with typing, or only a choice

// Only a choice until SetStyle(csDropDown).
class TCustomComboBox : public TWinControl {
    RTL_CLASS(TCustomComboBox, TWinControl)
    TCustomComboBox(TComponent* owner, TWinControl* parent);

    // May be changed at any time; the chosen entry stays chosen while it is in the list.
    TStringList& GetItems() { return FItems; }
    int GetItemIndex() const;                       // -1: none
    void SetItemIndex(int index);
    AnsiString GetText() const override;            // typed or chosen
    void SetText(const AnsiString& text) override;
    void SetStyle(TComboBoxStyle style);
    void SetMaxLength(int length);

    bool GetDroppedDown() const;
    void SetDroppedDown(bool open);
    int GetDropDownCount() const;                   // entries shown at once
    void SetDropDownCount(int count);
    int GetDroppedWidth() const;
    void SetDroppedWidth(int width);                // the list is at least as wide as the box
    static int GetScrollBarWidth();                 // in the window that is open

    bool TakesTyping() const override { return true; }
    bool KeepsKey(TShortCut key) const override;    // as TEdit
    void BeginTyping() override;
    void EndTyping() override;
    TNotifyEvent OnDropDown;                        // before the list is measured: it may still get entries and a width
    TNotifyEvent OnCloseUp;

protected:
    void DoEnter() override;                        // as TEdit, where it takes other texts than its list

private:
    friend TComboWidget;
    void ShowItems() const;

    TStringList FItems;
    mutable TStringList FShown;
};

// Entries one below the other; one is chosen. Up and Down are its own until they reach the end.
class TListBox : public TWinControl {
    RTL_CLASS(TListBox, TWinControl)
    TListBox(TComponent* owner, TWinControl* parent);
    const TStringList& GetItems() const { return FItems; }
    void SetItems(const TStringList& items);
    int GetItemIndex() const;                       // -1: none
    void SetItemIndex(int index);
    bool KeepsKey(TShortCut key) const override;
    TNotifyEvent OnDblClick;                        // of the chosen entry

private:
    TStringList FItems;
};

class TSLVComboBox : public TCustomComboBox {
    RTL_CLASS(TSLVComboBox, TCustomComboBox)
    using TCustomComboBox::TCustomComboBox;
};
