// A handler may destroy its own control, or the window around it.
#include "platform/vcl/example.h"
#include "vcl/Labels.h"

namespace {

using TMake = std::function<TControl*(TForm& form, const std::function<void()>& handler)>;
using TAct = std::function<void(TDriver& d, TControl& control)>;

class TFmOneControl : public TFmExample {
    RTL_CLASS(TFmOneControl, TFmExample)
    TFmOneControl(TMake make, std::function<void()> handler) : Make(std::move(make)), Handler(std::move(handler)) {}
    TControl* Control = nullptr;

protected:
    void Design() override
    {
        TFmExample::Design();
        SetClientSize(300, 200);
        Control = Make(*this, Handler);
        Control->SetBounds(10, 10, 100, 60);
        (new TSLVEdit(this, this))->SetBounds(10, 100, 100, 22);       // where the focus can go
    }

private:
    TMake Make;
    std::function<void()> Handler;
};

void Fill(TControl&) {}
void Fill(TSLVComboBox& list) { list.GetItems().SetText("a\nb"); }
void Fill(TMEditor& editor) { editor.SetEditStyle(mesUpDown); }
void Fill(TMStatusButtonBar& bar) { bar.Add("Go", "Go", vkF5); }

void Fill(TListBox& list)
{
    TStringList items;
    items.SetText("a\nb");
    list.SetItems(items);
}

void Fill(TPageControl& pages)
{
    for (int i = 0; i < 2; i++)
        new TTabSheet(pages.GetOuterForm(), &pages);
}

void Fill(TMTextGrid& grid)                         // a number above a choice
{
    grid.SetRowCount(2);
    grid.OnGetEditStyle = [](TObject*, int, int row, TMEditStyle& style, bool& typing) {
        style = row == 0 ? mesEdit : mesDrop;
        typing = row == 0;
    };
    if (!grid.OnGetDropList)
        grid.OnGetDropList = [](TObject*, int, int, TStringList& list, int&) { list.SetText("a\nb"); };
}

template <class C, class B, class... A>
TMake On(std::function<void(TObject*, A...)> B::* event)
{
    return [event](TForm& form, const std::function<void()>& handler) {
        auto* control = new C(&form, &form);
        control->*event = [handler](TObject*, A...) { handler(); };
        Fill(*control);
        return control;
    };
}

TAct Keys(const std::vector<TShortCut>& keys)
{
    return [keys](TDriver& d, TControl&) { d.Keys(keys); };
}

TAct Type(const char* text, TShortCut then = 0)
{
    return [text, then](TDriver& d, TControl&) {
        d.Type(text);
        if (then)
            d.Key(then);
    };
}

void Click(TDriver& d, TControl& control) { d.Click(control); }

void ClickArrow(TDriver& d, TControl& control)
{
    control.SetBounds(10, 10, 20, 44);              // only the buttons have room
    d.Click(control);
}

constexpr TShortCut open = vkDown | scAlt;

TAct InChoice(const std::vector<TShortCut>& keys)
{
    return [keys](TDriver& d, TControl& grid) {
        static_cast<TMTextGrid&>(grid).SetCell(0, 1);
        d.Keys(keys);
    };
}

// No event of the toolkit stands around it.
void LeaveByProgram(TDriver& d, TControl& control)
{
    dynamic_cast<TMTextGrid*>(&control) ? d.Type("1") : d.Key(open);
    Application.Guard([&] { control.GetOuterForm()->SelectNext(static_cast<TWinControl*>(&control), true); });
}

const struct {
    const char* Name;
    TMake Make;
    TAct Act;
} cases[] = {
    {"label",               On<TLabel>(&TControl::OnClick),                     Click},
    {"speed button",        On<TSLVSpeedButton>(&TControl::OnClick),            Click},
    {"check box",           On<TSLVCheckBox>(&TControl::OnClick),               Click},
    {"check box, by key",   On<TSLVCheckBox>(&TControl::OnClick),               Keys({vkSpace})},
    {"radio button",        On<TSLVRadioButton>(&TControl::OnClick),            Click},
    {"status bar",          On<TMStatusButtonBar>(&TMStatusButtonBar::OnButtonClick), Keys({vkF5})},
    {"status bar, clicked", On<TMStatusButtonBar>(&TMStatusButtonBar::OnButtonClick),
                            [](TDriver& d, TControl& bar) { d.Click(static_cast<TMStatusButtonBar&>(bar).GetButtons(0)); }},
    {"edit, clicked",       On<TSLVEdit>(&TControl::OnClick),                   Click},
    {"edit, typed",         On<TSLVEdit>(&TWinControl::OnChange),               Type("a")},
    {"edit, left",          On<TSLVEdit>(&TWinControl::OnExit),                 Keys({vkTab})},
    {"edit, key",           On<TSLVEdit>(&TWinControl::OnKeyDown),              Keys({vkDelete})},
    {"edit, letter",        On<TSLVEdit>(&TWinControl::OnKeyPress),             Type("a")},
    {"memo, typed",         On<TSLVMemo>(&TWinControl::OnChange),               Type("a")},
    {"memo, left",          On<TSLVMemo>(&TWinControl::OnExit),                 Keys({vkTab})},
    {"list, searched",      On<TSLVComboBox>(&TWinControl::OnChange),           Type("a")},
    {"list, chosen",        On<TSLVComboBox>(&TWinControl::OnChange),           Keys({open, vkDown, vkReturn})},
    {"list, opened",        On<TSLVComboBox>(&TCustomComboBox::OnDropDown),     Keys({open})},
    {"list, closed",        On<TSLVComboBox>(&TCustomComboBox::OnCloseUp),      Keys({open, vkEscape})},
    {"list box",            On<TListBox>(&TWinControl::OnChange),               Keys({vkDown})},
    {"date, typed",         On<TSLVDateTimePicker>(&TWinControl::OnChange),     Type("2001-01-01", vkTab)},
    {"date, left",          On<TSLVDateTimePicker>(&TWinControl::OnExit),       Keys({vkTab})},
    {"date, chosen",        On<TSLVDateTimePicker>(&TWinControl::OnChange),     Keys({open, vkRight, vkReturn})},
    {"date, left open",     On<TSLVDateTimePicker>(&TDateTimePicker::OnCloseUp), LeaveByProgram},
    {"date, closed",        On<TSLVDateTimePicker>(&TDateTimePicker::OnCloseUp), Keys({open, vkEscape})},
    {"grid, left",          On<TMTextGrid>(&TMTextGrid::OnAcceptText),          Type("1", vkTab)},
    {"grid, left by program", On<TMTextGrid>(&TMTextGrid::OnAcceptText),        LeaveByProgram},
    {"grid, clicked",       On<TMTextGrid>(&TMTextGrid::OnAcceptText),
                            [](TDriver& d, TControl& grid) { d.Type("1"), d.Click(grid); }},
    {"grid, list opened",   On<TMTextGrid>(&TMTextGrid::OnGetDropList),         InChoice({open})},
    {"grid, chosen",        On<TMTextGrid>(&TMTextGrid::OnAcceptText),          InChoice({open, vkDown, vkReturn})},
    {"editor, typed",       On<TMEditor>(&TMEditor::OnAcceptText),              Type("1", vkTab)},
    {"editor, arrow",       On<TMEditor>(&TMCustomGrid::OnButtonClick),         ClickArrow},
    {"pages",               On<TPageControl>(&TWinControl::OnChange),           Keys({vkRight})},
};

}

TEST(Handlers, MayDestroyTheirControlOrWindowAndRaise)
{
    for (const auto& row : cases)
        for (const bool wholeWindow : {false, true})
            for (const bool raises : {false, true}) {
                SCOPED_TRACE(std::string(row.Name) + (wholeWindow ? ", window" : "") + (raises ? ", raises" : ""));
                TDriver d;
                std::unique_ptr<TFmOneControl> form;
                bool done = false;
                form = New<TFmOneControl>(row.Make, [&] {
                    if (std::exchange(done, true))
                        return;
                    wholeWindow ? form.reset() : delete form->Control;
                    if (raises)
                        throw Exception("za późno");
                });
                if (auto* control = dynamic_cast<TWinControl*>(form->Control))
                    control->SetFocus();
                d.Then([&](TForm&) { row.Act(d, *form->Control); })
                    .Wait(1)
                    .Then([&](TForm&) { form->SetModalResult(mrOk); });
                EXPECT_EQ(form->ShowModal(), wholeWindow ? mrCancel : mrOk);
                EXPECT_TRUE(done);
                EXPECT_EQ(d.Errors, std::vector<AnsiString>(raises, "za późno"));
            }
}

TEST(Handlers, KeepNothingOfTheWindowsThatTheyHaveOpened)
{
    TDriver d;
    std::vector<int> widgets;
    const auto form = New<TFmOneControl>(On<TMStatusButtonBar>(&TMStatusButtonBar::OnButtonClick), [&] {
        for (int i = 0; i < 2; i++) {
            auto window = New<TFmOneControl>(On<TSLVComboBox>(&TWinControl::OnChange), [] {});
            window->SetModalResult(mrOk);
            window->ShowModal();
            window.reset();
            widgets.push_back(TDriver::CountWidgets());
        }
    });
    d.Then([&](TForm&) { d.Key(vkF5); }).Then([&](TForm&) { form->SetModalResult(mrOk); });
    form->ShowModal();
    ASSERT_EQ(widgets.size(), 2u);
    EXPECT_EQ(widgets[0], widgets[1]);
}

// The event of the field goes on when the window above it is closed.
TEST(Handlers, MayDestroyAControlWhoseHandlerHasOpenedTheirWindow)
{
    TDriver d;
    std::unique_ptr<TFmOneControl> below, above;
    above = New<TFmOneControl>(On<TMStatusButtonBar>(&TMStatusButtonBar::OnButtonClick), [&] { delete below->Control; });
    below = New<TFmOneControl>(On<TSLVEdit>(&TWinControl::OnChange), [&] { above->ShowModal(); });
    d.Then([&](TForm&) { d.Type("a"); })
        .Then([&](TForm&) { d.Key(vkF5); })
        .Wait(1)
        .Then([&](TForm&) { above->SetModalResult(mrOk); })
        .Then([&](TForm&) { below->SetModalResult(mrOk); });
    EXPECT_EQ(below->ShowModal(), mrOk);
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}
