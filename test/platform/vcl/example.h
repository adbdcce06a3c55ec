// Two forms, cut down to what the rules of the layer need: one holds the other on a panel.
#pragma once
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Grid.h"
#include "vcl/Lists.h"
#include "vcl/Panels.h"
#include "wsparcie/okna/TDriver.h"

class TFmExample : public TForm {
    RTL_CLASS(TFmExample, TForm)
    TFmExample() : TForm(nullptr) {}
    TMStatusButtonBar* StatBar = nullptr;
    int BaseFont = 13;

    void Dispatch(TMessage& message) override
    {
        const TShortCut key = KeyOnly(message.Key);
        if (key == vkTab && message.Key & scCtrl)
            message.Result = 1;
        else if (key == vkUp || key == vkDown)
            Broadcast(message);
        else if (key >= vkF2 && key <= vkF10) {
            Broadcast(message);
            message.Result = 1;
        } else
            TForm::Dispatch(message);
    }

protected:
    virtual bool Press(TMStatusButton& button)
    {
        if (!button.GetTag())
            return false;
        SetModalResult(button.GetTag());
        return true;
    }

    void Design() override
    {
        StatBar = new TMStatusButtonBar(this, this);
        StatBar->Add("Prev", "", vkUp, false);
        StatBar->Add("Next", "", vkDown, false);
        StatBar->Add("Enter", "", vkReturn, false);
        StatBar->OnButtonClick = [this](TObject*, TMStatusButton* button, bool& handled) {
            const auto* combo = dynamic_cast<TCustomComboBox*>(GetActiveControl());
            const auto* date = dynamic_cast<TDateTimePicker*>(GetActiveControl());
            const auto* grid = dynamic_cast<TMCustomGrid*>(GetActiveControl());
            if ((combo && combo->GetDroppedDown()) || (date && date->GetDroppedDown()) ||
                (grid && grid->GetExtendedEdition()))
                return;                             // the keys belong to the open list
            handled = button->HasName("Prev") || button->HasName("Next") || button->HasName("Enter");
            if (handled)
                SelectNext(GetActiveControl(), !button->HasName("Prev"));
            else
                handled = Press(*button);
        };
    }

    bool GetBaseFont(int& size, int& designed) override
    {
        size = BaseFont;
        designed = 13;
        return size != designed;
    }
};

class TFmInner : public TFmExample {
    RTL_CLASS(TFmInner, TFmExample)
    TSLVEdit *City = nullptr, *Code = nullptr;

protected:
    void Design() override
    {
        SetClientSize(200, 60);
        City = new TSLVEdit(this, this);
        City->SetBounds(0, 0, 190, 23);
        Code = new TSLVEdit(this, this);
        Code->SetBounds(0, 30, 190, 23);
    }
};

class TFmPerson : public TFmExample {
    RTL_CLASS(TFmPerson, TFmExample)
    explicit TFmPerson(int baseFont = 13) { BaseFont = baseFont; }
    TSLVEdit *Name = nullptr, *Age = nullptr;
    TSLVPanel* Panel = nullptr;
    TSLVComboBox* Kind = nullptr;
    std::unique_ptr<TFmInner> Inner;
    AnsiString Log;
    int Presses = 0;

protected:
    bool Press(TMStatusButton& button) override
    {
        if (button.HasName("Boom"))
            throw std::runtime_error("boom");
        if (!button.HasName("F5"))
            return TFmExample::Press(button);
        Presses++;
        return true;
    }

    void Design() override
    {
        TFmExample::Design();
        Name = new TSLVEdit(this, this);
        Name->SetBounds(10, 10, 200, 23);
        Panel = new TSLVPanel(this, this);
        Panel->SetBounds(10, 70, 220, 70);
        Age = new TSLVEdit(this, this);
        Age->SetBounds(10, 40, 200, 23);
        Age->SetAnchors(akLeft | akRight | akBottom);
        Kind = new TSLVComboBox(this, this);
        Kind->SetBounds(10, 150, 200, 23);
        for (const char* kind : {"a", "b", "c"})
            Kind->GetItems().Add(kind);
        SetClientSize(320, 240);
        Name->TabOrder = 0;
        Age->TabOrder = 1;
        Panel->TabOrder = 2;
        Kind->TabOrder = 3;
        Age->OnExit = [this](TObject*) {
            if (Age->GetText() == "x") {
                Age->SetFocus();
                throw Exception("Wiek musi być liczbą");
            }
        };
        StatBar->Add("OK", "Zapisz", vkF2).SetTag(mrOk);
        StatBar->Add("Cancel", "Anuluj", vkEscape).SetTag(mrCancel);
        StatBar->Add("F5", "", vkF5, false);
        StatBar->Add("Boom", "Boom", 'B' | scCtrl);
        Log += "design";
    }
    bool MayScale() override { return Say(", may scale"); }
    void Look() override { Say(", look"); }
    void Construct() override
    {
        Inner = New<TFmInner>();
        Inner->SetParent(Panel);
        Say(", construct");
    }
    void AfterConstruction() override { Say(", after"); }

private:
    bool Say(const char* phase)
    {
        Log += AnsiString(phase) + " " + ToText(GetWidth());
        return true;
    }
};
