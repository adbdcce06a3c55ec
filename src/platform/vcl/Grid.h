#pragma once
#include "vcl/Controls.h"

class TMTextGrid;
inline namespace vcl {
class TCellField;
class TGridModel;
class TGridView;
}

// A column of a header; its number is the order of adding, wherever it stands now.
class TMHeaderSection : public TObject {
    RTL_CLASS(TMHeaderSection, TObject)
    const AnsiString& GetName() const { return FName; }
    const AnsiString& GetText() const { return FText; }
    void SetText(const AnsiString& text);
    int GetWidth() const;
    void SetWidth(int width);                       // not below the smallest
    bool GetActive() const;                         // is it shown?
    void SetActive(bool active);
    int GetIndex() const;                           // its place from the left
    void SetIndex(int index);

private:
    friend class TMHeader;
    friend class TMTextGrid;
    TMHeaderSection(class TMHeader& header, int column, const AnsiString& name, int minWidth)
        : FHeader(header), FColumn(column), FName(name), FMinWidth(minWidth) {}

    TMHeader& FHeader;
    int FColumn;
    AnsiString FName, FText;
    double FWidth = 0, FMinWidth;                   // unrounded, as all sizes that are scaled
};

// Titles above a grid; the user may drag their borders. It rules the grid's columns.
class TMHeader : public TWinControl {
    RTL_CLASS(TMHeader, TWinControl)
    TMHeader(TComponent* owner, TWinControl* parent);
    ~TMHeader() override;
    TMHeaderSection& Add(const AnsiString& name, const AnsiString& text, int width, int minWidth = 20);
    int GetSectionCount() const { return static_cast<int>(FSections.size()); }
    TMHeaderSection& GetSections(int index) const;  // by place from the left
    TMHeaderSection* FindSection(const AnsiString& name) const;    // null when missing
    void SetSectionBorderColor(TColor color);

protected:
    void Scale(double factor) override;

private:
    friend class TMHeaderSection;
    friend class TMTextGrid;
    void ShowColumns();

    std::vector<std::unique_ptr<TMHeaderSection>> FSections;
    TMTextGrid* FGrid = nullptr;
};

enum TMGridMode { mgmSelect, mgmPreferEdit };       // the second goes to a cell that can be edited, if the row has one
enum TMEditStyle { mesStatic, mesEdit, mesUpDown, mesDrop };     // the last one only chooses from a list

// What grids and single-value editors share: a cell is edited in place, and what was typed is accepted when it is left.
class TMCustomGrid : public TWinControl {
    RTL_CLASS(TMCustomGrid, TWinControl)
    virtual int GetRowCount() const = 0;
    virtual int GetRow() const = 0;                 // the current one; -1 without rows
    virtual void HideEditorNoMove() = 0;            // accepts what was typed; the current cell stays
    virtual void DiscardEditor() = 0;               // drops what was typed; Esc does so only when the program calls it
    virtual bool GetExtendedEdition() const = 0;    // a list is open in the cell: all keys are its own
    virtual TMHeader* GetHeader() const { return nullptr; }
    TColor GetLineColor() const { return FLineColor; }
    void SetLineColor(TColor color);

    // Was the up or the down button of a cell pressed?
    std::function<void(TObject* sender, int column, int row, bool& down)> OnButtonClick;

protected:
    using TWinControl::TWinControl;
    void DoExit() override;

private:
    TColor FLineColor = 0xC0C0C0;
};

// Asks for every text at the moment when it is drawn.
class TMTextGrid : public TMCustomGrid {
    RTL_CLASS(TMTextGrid, TMCustomGrid)
    TMTextGrid(TComponent* owner, TWinControl* parent);
    ~TMTextGrid() override;

    int GetRowCount() const override;
    // What is half typed stays when rows are added at the end. When some go by themselves, as on a timer, it stays with
    // its row, known by its texts, or is lost with it; when a key or a click removes them, it is dropped. Before the
    // program sorts its rows, adds some above or shows others, it calls HideEditorNoMove; on a timer only while
    // GetFocused() is false, else the 12 of 12,50 is taken.
    void SetRowCount(int count);
    int GetRow() const override;
    int GetColumn() const;
    void SetCell(int column, int row);              // makes it the current one
    void SetRowHeight(int height);                  // a new one keeps the current row in view
    void SetMode(TMGridMode mode) { FMode = mode; }
    TMHeader* GetHeader() const override { return FHeader; }
    void SetHeader(TMHeader* header);               // not owned

    void HideEditorNoMove() override;
    void DiscardEditor() override;
    bool GetExtendedEdition() const override;
    bool TakesTyping() const override { return true; }
    bool KeepsKey(TShortCut key) const override;    // as TEdit, in a cell that takes typing
    void Refresh() override;

    std::function<void(TObject* sender, int column, int row, AnsiString& text)> OnGetText;
    // Without allowEdit a cell opens as a field in which nothing can be typed. Enter leaves the grid.
    std::function<void(TObject* sender, int column, int row, TMEditStyle& style, bool& allowEdit)> OnGetEditStyle;
    std::function<void(TObject* sender, int column, int row, TStringList& list, int& rows)> OnGetDropList;
    // The place in the list when the value was chosen there, else -1.
    std::function<void(TObject* sender, int column, int row, const AnsiString& value, int chosen)> OnAcceptText;
    std::function<void(TObject* sender, int column, int row, TFont& font)> OnChangeFont;

protected:
    void DoEnter() override;
    void Scale(double factor) override;

private:
    friend class TMHeader;
    friend TGridModel;
    friend TGridView;
    AnsiString TextOf(int column, int row);
    AnsiString TextOf(int row) const;               // all that it shows
    bool CanEdit(int column, int row, TMEditStyle& style, bool& typing);
    int PreferredColumn(int column, int row);
    void FindEdited();
    void OpenEditor();
    void CloseEditor();
    void PlaceEditor();
    void Accept(const AnsiString& value, int chosen);
    void AcceptTyped();
    void Spin(bool down);
    void Moved();
    void TakeColumns();

    TGridModel* FModel;
    TCellField* FField;                             // over the cell that is edited
    TMHeader* FHeader = nullptr;
    TMGridMode FMode = mgmSelect;
    double FRowHeight = 20;
    int FEditColumn = -1, FEditRow = -1;
    AnsiString FEdited;                             // what that row showed before anything was typed
    bool FAdrift = false;                           // rows have gone since, and it isn't found yet
};

class TMCustomEditor : public TMCustomGrid {
    RTL_CLASS(TMCustomEditor, TMCustomGrid)
protected:
    using TMCustomGrid::TMCustomGrid;
};

// One value: shown in one form, edited in another, accepted when the control is left.
class TMEditor : public TMCustomEditor {
    RTL_CLASS(TMEditor, TMCustomEditor)
    TMEditor(TComponent* owner, TWinControl* parent);
    AnsiString GetText() const override { return FValue; }
    void SetText(const AnsiString& text) override;
    void SetEditStyle(TMEditStyle style);
    void SetMaxLength(int length) { FMaxLength = length; }     // of what is typed
    void SetAlignment(TAlignment alignment);
    bool GetReadOnly() const;
    void SetReadOnly(bool readOnly);

    int GetRowCount() const override { return 1; }
    int GetRow() const override { return 0; }
    void HideEditorNoMove() override;
    void DiscardEditor() override;
    bool GetExtendedEdition() const override { return false; }
    bool TakesTyping() const override { return !GetReadOnly(); }
    void BeginTyping() override;
    void Refresh() override;                        // asks for the text again, unless something was typed

    // The text comes in as the editor has it. Without OnAcceptText the typed text becomes its own.
    std::function<void(TObject* sender, int, int, AnsiString& text)> OnGetText, OnGetEditText;
    std::function<void(TObject* sender, int, int, const AnsiString& text)> OnAcceptText;

protected:
    void DoEnter() override;
    void DoExit() override;

private:
    void Spin(bool down);
    TCellField& Field() const;

    AnsiString FValue;
    int FMaxLength = 32767;
};
