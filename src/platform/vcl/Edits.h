#pragma once
#include "vcl/Controls.h"

// Positions count characters; a line end in a memo counts two, as in its text.
class TCustomEdit : public TWinControl {
    RTL_CLASS(TCustomEdit, TWinControl)
    virtual bool GetReadOnly() const = 0;
    virtual void SetReadOnly(bool readOnly) = 0;
    virtual int GetSelStart() const = 0;            // of the caret when nothing is selected
    virtual int GetSelLength() const = 0;
    virtual void Select(int start, int length) = 0;
    void SelectAll() { Select(0, GetText().Length()); }
    bool TakesTyping() const override { return !GetReadOnly(); }

protected:
    using TWinControl::TWinControl;
};

class TEdit : public TCustomEdit {
    RTL_CLASS(TEdit, TCustomEdit)
    TEdit(TComponent* owner, TWinControl* parent);
    AnsiString GetText() const override;
    // OnChange comes when the text becomes another one. While the user types, blanks at the ends make no other text.
    void SetText(const AnsiString& text) override;
    bool GetReadOnly() const override;
    void SetReadOnly(bool readOnly) override;
    int GetSelStart() const override;
    int GetSelLength() const override;
    void Select(int start, int length) override;
    void SetPassword(bool password);                // hides the characters
    // Only a hidden text takes letters that Windows-1250 lacks; false when it has some: GetText gives "?" for each.
    bool GetAllKept() const;
    void SetMaxLength(int length);                  // 0: no limit
    void SetAlignment(TAlignment alignment);
    void BeginTyping() override { SelectAll(); }
    void EndTyping() override;

protected:
    void DoEnter() override;                        // by keyboard, the whole text is selected; a hidden one always
};

class TSLVEdit : public TEdit {
    RTL_CLASS(TSLVEdit, TEdit)
    using TEdit::TEdit;
};

// A text of several lines, CR LF between them. Up and Down are its own while the caret can still move. Unless it is read
// only, Enter breaks a line.
class TSLVMemo : public TCustomEdit {
    RTL_CLASS(TSLVMemo, TCustomEdit)
    TSLVMemo(TComponent* owner, TWinControl* parent);
    AnsiString GetText() const override;
    void SetText(const AnsiString& text) override;
    bool GetReadOnly() const override;
    void SetReadOnly(bool readOnly) override;
    int GetSelStart() const override;
    int GetSelLength() const override;
    void Select(int start, int length) override;
    bool KeepsKey(TShortCut key) const override;
    void EndTyping() override;
};

// A calendar date; the time of day stays 0. Up, Down and the wheel change the part at the caret. A typed date is accepted,
// and OnChange comes, when the field is left.
class TDateTimePicker : public TWinControl {
    RTL_CLASS(TDateTimePicker, TWinControl)
    TDateTimePicker(TComponent* owner, TWinControl* parent);
    ~TDateTimePicker() override;
    double GetDate() const;                         // a TDateTime; raises while the typed text is no date
    void SetDate(double date);
    void AcceptTyped();                             // before the window is saved
    bool GetDroppedDown() const;
    bool TakesTyping() const override { return true; }
    void BeginTyping() override;
    TNotifyEvent OnCloseUp;

protected:
    void DoEnter() override;
    void DoExit() override;
};

class TSLVDateTimePicker : public TDateTimePicker {
    RTL_CLASS(TSLVDateTimePicker, TDateTimePicker)
    using TDateTimePicker::TDateTimePicker;
};
