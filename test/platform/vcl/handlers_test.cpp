// A handler may destroy its control or its window, and raise afterwards.
#include "platform/vcl/example.h"
#include "vcl/Labels.h"

namespace {

class TFmEmpty : public TFmExample {
    RTL_CLASS(TFmEmpty, TFmExample)
protected:
    void Design() override
    {
        TFmExample::Design();
        SetClientSize(400, 300);
    }
};

using TGo = std::function<void()>;

struct TCase {
    const char* Name;
    std::function<TControl*(TForm& form, const TGo& go)> Make;
    std::function<void(TDriver& d, TControl& control)> Act;
};

template <class C>
C* Put(TForm& form)
{
    auto* control = new C(&form, &form);
    control->SetBounds(10, 10, 100, 60);
    return control;
}

template <class C>
std::function<TControl*(TForm&, const TGo&)> On(TNotifyEvent C::* event)
{
    return [event](TForm& form, const TGo& go) {
        C* control = Put<C>(form);
        control->*event = [go](TObject*) { go(); };
        if constexpr (std::is_same_v<C, TSLVComboBox>)
            control->GetItems().SetText("a\nb");
        if constexpr (std::is_same_v<C, TListBox>) {
            TStringList items;
            items.SetText("a\nb");
            control->SetItems(items);
        }
        return control;
    };
}

template <class C>
auto Notify(TNotifyEvent TWinControl::* event) { return On<C>(static_cast<TNotifyEvent C::*>(event)); }

template <class C>
auto Clicked() { return On<C>(static_cast<TNotifyEvent C::*>(&TControl::OnClick)); }

std::function<void(TDriver&, TControl&)> Type(const char* text)
{
    return [text](TDriver& d, TControl&) { d.Type(text); };
}

std::function<void(TDriver&, TControl&)> Keys(std::vector<TShortCut> keys)
{
    return [keys](TDriver& d, TControl&) { for (auto k : keys) d.Key(k); };
}

void Click(TDriver& d, TControl& control) { d.Click(control); }

std::function<TControl*(TForm&, const TGo&)> Grid(TMEditStyle style, const char* event)
{
    return [=](TForm& form, const TGo& go) {
        auto* grid = Put<TMTextGrid>(form);
        grid->SetRowCount(3);
        const auto is = [event](const char* name) { return std::string(event) == name; };
        grid->OnGetEditStyle = [=](TObject*, int, int, TMEditStyle& s, bool& typing) { s = style; typing = style != mesDrop; };
        grid->OnGetDropList = [=](TObject*, int, int, TStringList& l, int&) { l.SetText("a\nb"); if (is("list")) go(); };
        if (is("accept"))
            grid->OnAcceptText = [=](TObject*, int, int, const AnsiString&, int) { go(); };
        if (is("button"))
            grid->OnButtonClick = [=](TObject*, int, int, bool&) { go(); };
        if (is("exit"))
            grid->OnExit = [=](TObject*) { go(); };
        return grid;
    };
}

std::function<TControl*(TForm&, const TGo&)> Editor(const char* event)
{
    return [=](TForm& form, const TGo& go) {
        auto* editor = Put<TMEditor>(form);
        editor->SetEditStyle(mesUpDown);
        const auto is = [event](const char* name) { return std::string(event) == name; };
        if (is("accept"))
            editor->OnAcceptText = [=](TObject*, int, int, const AnsiString&) { go(); };
        if (is("button"))
            editor->OnButtonClick = [=](TObject*, int, int, bool&) { go(); };
        if (is("exit"))
            editor->OnExit = [=](TObject*) { go(); };
        return editor;
    };
}

void Spin(TDriver& d, TControl& control)
{
    control.SetBounds(10, 10, 20, 44);              // only its buttons have room
    d.Click(control);
}

template <class C>
auto KeyDown()
{
    return [](TForm& form, const TGo& go) {
        C* control = Put<C>(form);
        control->OnKeyDown = [go](TObject*, TShortCut&) { go(); };
        return control;
    };
}

template <class C>
auto KeyPress()
{
    return [](TForm& form, const TGo& go) {
        C* control = Put<C>(form);
        control->OnKeyPress = [go](TObject*, unsigned char&) { go(); };
        return control;
    };
}

const std::vector<TCase> cases = {
    {"label click", Clicked<TLabel>(), Click},
    {"edit click", Clicked<TSLVEdit>(), Click},
    {"panel click", Clicked<TSLVPanel>(), Click},
    {"speed click", Clicked<TSLVSpeedButton>(), Click},
    {"check click", Clicked<TSLVCheckBox>(), Click},
    {"check space", Clicked<TSLVCheckBox>(), Keys({vkSpace})},
    {"radio click", Clicked<TSLVRadioButton>(), Click},
    {"radio space", Clicked<TSLVRadioButton>(), Keys({vkSpace})},
    {"edit change", Notify<TSLVEdit>(&TWinControl::OnChange), Type("a")},
    {"edit paste", Notify<TSLVEdit>(&TWinControl::OnChange), [](TDriver& d, TControl&) { d.Paste("abc"); }},
    {"edit exit", Notify<TSLVEdit>(&TWinControl::OnExit), Keys({vkTab})},
    {"edit keydown", KeyDown<TSLVEdit>(), Keys({vkDelete})},
    {"edit keypress", KeyPress<TSLVEdit>(), Type("a")},
    {"memo change", Notify<TSLVMemo>(&TWinControl::OnChange), Type("a")},
    {"memo paste", Notify<TSLVMemo>(&TWinControl::OnChange), [](TDriver& d, TControl&) { d.Paste("abc"); }},
    {"memo exit", Notify<TSLVMemo>(&TWinControl::OnExit), Keys({vkTab})},
    {"memo keydown", KeyDown<TSLVMemo>(), Keys({vkDelete})},
    {"combo change", Notify<TSLVComboBox>(&TWinControl::OnChange), Type("a")},
    {"combo wheel", Notify<TSLVComboBox>(&TWinControl::OnChange), [](TDriver&, TControl& c) { TDriver::Turn(c); }},
    {"combo choose", Notify<TSLVComboBox>(&TWinControl::OnChange), Keys({vkDown | scAlt, vkDown, vkReturn})},
    {"combo pick", Notify<TSLVComboBox>(&TWinControl::OnChange), [](TDriver& d, TControl& c) { d.Click(c); d.Pick("b"); }},
    {"combo closeup", On<TSLVComboBox>(static_cast<TNotifyEvent TSLVComboBox::*>(&TCustomComboBox::OnCloseUp)), Keys({vkDown | scAlt, vkDown, vkReturn})},
    {"combo closeup esc", On<TSLVComboBox>(static_cast<TNotifyEvent TSLVComboBox::*>(&TCustomComboBox::OnCloseUp)), Keys({vkDown | scAlt, vkEscape})},
    {"combo dropdown", On<TSLVComboBox>(static_cast<TNotifyEvent TSLVComboBox::*>(&TCustomComboBox::OnDropDown)), Keys({vkDown | scAlt})},
    {"combo dropdown mouse", On<TSLVComboBox>(static_cast<TNotifyEvent TSLVComboBox::*>(&TCustomComboBox::OnDropDown)), Click},
    {"combo exit", Notify<TSLVComboBox>(&TWinControl::OnExit), Keys({vkTab})},
    {"combo typed", [](TForm& form, const TGo& go) {
         auto* list = Put<TSLVComboBox>(form);
         list->SetStyle(csDropDown);
         list->OnChange = [go](TObject*) { go(); };
         return list;
     }, Type("a")},
    {"date change", Notify<TSLVDateTimePicker>(&TWinControl::OnChange), [](TDriver& d, TControl&) { d.Type("2001-01-01"); d.Key(vkTab); }},
    {"date exit", Notify<TSLVDateTimePicker>(&TWinControl::OnExit), Keys({vkTab})},
    {"date calendar", Notify<TSLVDateTimePicker>(&TWinControl::OnChange), Keys({vkDown | scAlt, vkRight, vkReturn})},
    {"date closeup", On<TSLVDateTimePicker>(static_cast<TNotifyEvent TSLVDateTimePicker::*>(&TDateTimePicker::OnCloseUp)), Keys({vkDown | scAlt, vkRight, vkReturn})},
    {"date closeup esc", On<TSLVDateTimePicker>(static_cast<TNotifyEvent TSLVDateTimePicker::*>(&TDateTimePicker::OnCloseUp)), Keys({vkDown | scAlt, vkEscape})},
    {"listbox change", Notify<TListBox>(&TWinControl::OnChange), Keys({vkDown})},
    {"listbox change click", Notify<TListBox>(&TWinControl::OnChange), Click},
    {"grid accept", Grid(mesEdit, "accept"), [](TDriver& d, TControl&) { d.Type("a"); d.Key(vkDown); }},
    {"grid accept tab", Grid(mesEdit, "accept"), [](TDriver& d, TControl&) { d.Type("a"); d.Key(vkTab); }},
    {"grid accept click", Grid(mesEdit, "accept"), [](TDriver& d, TControl& c) { d.Type("a"); d.Click(c); }},
    {"grid exit", Grid(mesEdit, "exit"), Keys({vkTab})},
    {"grid list", Grid(mesDrop, "list"), Keys({vkDown | scAlt})},
    {"grid choose", Grid(mesDrop, "accept"), Keys({vkDown | scAlt, vkDown, vkReturn})},
    {"editor accept", Editor("accept"), [](TDriver& d, TControl&) { d.Type("1"); d.Key(vkTab); }},
    {"editor exit", Editor("exit"), [](TDriver& d, TControl&) { d.Type("1"); d.Key(vkTab); }},
    {"editor button", Editor("button"), Spin},
    {"bar key", [](TForm& form, const TGo& go) {
         auto& bar = *static_cast<TFmEmpty&>(form).StatBar;
         bar.Add("X", "X", vkF5);
         bar.OnButtonClick = [go](TObject*, TMStatusButton*, bool&) { go(); };
         return &bar;
     }, Keys({vkF5})},
    {"bar click", [](TForm& form, const TGo& go) {
         auto& bar = *static_cast<TFmEmpty&>(form).StatBar;
         bar.Add("X", "X", vkF5);
         bar.OnButtonClick = [go](TObject*, TMStatusButton*, bool&) { go(); };
         return &bar;
     }, [](TDriver& d, TControl& c) { d.Click(static_cast<TMStatusButtonBar&>(c).ButtonByName("X")); }},
    {"pages change", [](TForm& form, const TGo& go) {
         auto* pages = Put<TPageControl>(form);
         (new TTabSheet(&form, pages))->SetText("a");
         (new TTabSheet(&form, pages))->SetText("b");
         pages->OnChange = [go](TObject*) { go(); };
         return pages;
     }, Keys({vkRight})},
    {"timer", [](TForm& form, const TGo& go) {
         auto* timer = new TTimer(&form);
         timer->OnTimer = [go, timer](TObject*) { delete timer; go(); };
         timer->SetInterval(10);
         timer->SetEnabled(true);
         return Put<TLabel>(form);
     }, [](TDriver&, TControl&) {}},
    {"wheel", [](TForm& form, const TGo& go) {
         form.OnMouseWheel = [go](TObject*, int, bool&) { go(); };
         return Put<TLabel>(form);
     }, [](TDriver&, TControl& c) { TDriver::Turn(c); }},
};

}

static void Try(const TCase& c, bool window, bool raises)
{
    const std::string name = std::string(c.Name) + (window ? ", window" : "") + (raises ? ", raises" : "");
    SCOPED_TRACE(name);
    std::fprintf(stderr, "%s\n", name.c_str());
    TDriver d;
    auto form = New<TFmEmpty>();
    TControl* control = nullptr;
    const auto go = [&] {
        if (!control)
            return;
        if (window) {
            control = nullptr;
            form.reset();
        } else
            delete std::exchange(control, nullptr);
        if (raises)
            throw Exception("raised");
    };
    control = c.Make(*form, go);
    auto* edit = new TSLVEdit(form.get(), form.get());
    edit->SetBounds(10, 200, 100, 22);
    if (auto* w = dynamic_cast<TWinControl*>(control))
        w->SetFocus();
    d.Then([&](TForm&) { c.Act(d, *control); });
    d.Wait(50);
    d.Then([&](TForm&) { form->SetModalResult(mrOk); });
    auto* shown = form.get();
    shown->ShowModal();
    EXPECT_EQ(control, nullptr);
    EXPECT_EQ(d.Errors, raises ? std::vector<AnsiString>{"raised"} : std::vector<AnsiString>{});
}

template <class C>
static void Inside(const std::function<void(TDriver&, TControl&)>& act)
{
    TDriver d;
    const auto form = New<TFmEmpty>(), other = New<TFmEmpty>();
    C* control = Put<C>(*form);
    const TNotifyEvent open = [&](TObject*) {
        d.Then([&](TForm&) { d.Key(vkF5); }).Wait(50).Then([&](TForm&) { other->SetModalResult(mrOk); });
        other->ShowModal();
    };
    control->OnClick = open;
    control->OnChange = open;
    other->StatBar->Add("X", "X", vkF5);
    other->StatBar->OnButtonClick = [&](TObject*, TMStatusButton*, bool&) { delete std::exchange(control, nullptr); };
    control->SetFocus();
    d.Then([&](TForm&) { act(d, *control); }).Wait(50).Then([&](TForm&) { form->SetModalResult(mrOk); });
    form->ShowModal();
    EXPECT_EQ(control, nullptr);
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Handlers, InAWindowAboveIt)
{
    Inside<TSLVCheckBox>(Click);
    Inside<TSLVEdit>(Type("a"));
    Inside<TSLVMemo>(Type("a"));
}

TEST(Handlers, DestroyTheirControl)
{
    const char* only = std::getenv("ONLY");
    const char* mode = std::getenv("MODE");
    for (const TCase& c : cases)
        for (int m = 0; m < 4; m++)
            if ((!only || std::string(c.Name).find(only) != std::string::npos) && (!mode || std::atoi(mode) == m))
                Try(c, m & 2, m & 1);
}
