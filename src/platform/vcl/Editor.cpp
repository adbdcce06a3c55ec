#include "rtl/Exceptions.h"
#include "vcl/CellField.h"
#include "vcl/Toolkit.h"

void TMCustomGrid::SetLineColor(TColor color)
{
    FLineColor = color;
    Refresh();
}

void TMCustomGrid::DoExit()
{
    const TAlive alive(*this);
    try {
        HideEditorNoMove();
    } catch (...) {
        if (alive)
            SetFocus();
        throw;
    }
    TWinControl::DoExit();
}

TMEditor::TMEditor(TComponent* owner, TWinControl* parent) : TMCustomEditor(owner, parent, new TCellField(nullptr))
{
    TabStop = true;
    Field().OnSpin = [this](bool down) { Spin(down); };
    Field().OnFirstSeen = [this] { Refresh(); };
}

TCellField& TMEditor::Field() const { return *static_cast<TCellField*>(W); }

void TMEditor::SetText(const AnsiString& text)
{
    FValue = text;
    Refresh();
}

void TMEditor::SetEditStyle(TMEditStyle style) { Field().SetStyle(style, !GetReadOnly()); }

void TMEditor::SetAlignment(TAlignment alignment)
{
    Field().GetLine().setAlignment(ToQt(alignment) | Qt::AlignVCenter);
}

bool TMEditor::GetReadOnly() const { return Field().GetLine().isReadOnly(); }

void TMEditor::SetReadOnly(bool readOnly) { Field().GetLine().setReadOnly(readOnly); }

void TMEditor::BeginTyping() { Field().GetLine().selectAll(); }

void TMEditor::Refresh()
{
    TMCustomEditor::Refresh();
    if (Field().GetTyped())
        return;
    AnsiString text = FValue;
    const auto& asked = GetFocused() ? OnGetEditText : OnGetText;
    if (asked)
        asked(this, 0, 0, text);
    if (const int length = GetFocused() ? FMaxLength : 32767; length != Field().GetLine().maxLength())
        Field().GetLine().setMaxLength(length);     // it also ends a selection
    Field().SetText(ToQt(text));
    if (!GetFocused())
        Field().GetLine().setCursorPosition(0);     // a long text is shown from its beginning
}

void TMEditor::HideEditorNoMove()
{
    Field().Accept([this](const AnsiString& text) {
        const TAlive alive(*this);
        if (const auto event = OnAcceptText)
            event(this, 0, 0, text);
        else
            FValue = text;
        if (!alive)
            Abort();                                // as in TMTextGrid
        Refresh();
        if (GetFocused())
            BeginTyping();                          // also when the program has changed or refused it
    });
}

void TMEditor::DiscardEditor()
{
    Field().Discard();
    Refresh();
    if (GetFocused())
        BeginTyping();
}

void TMEditor::Spin(bool down)
{
    HideEditorNoMove();
    const TAlive alive(*this);
    if (const auto event = GetReadOnly() ? nullptr : OnButtonClick)
        event(this, 0, 0, down);
    if (alive)
        Refresh();
}

void TMEditor::DoEnter()
{
    Refresh();
    BeginTyping();
    TMCustomEditor::DoEnter();
}

void TMEditor::DoExit()
{
    const TAlive alive(*this);
    TMCustomEditor::DoExit();
    if (alive)
        Refresh();
}
