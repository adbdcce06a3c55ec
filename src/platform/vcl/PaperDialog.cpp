#include "vcl/PaperDialog.h"

#include "vcl/Application.h"
#include "vcl/Labels.h"

static constexpr struct {
    const char* Name;
    int Width, Height;
} papers[] = {
    {"A3", 2970, 4200},
    {"A4", 2100, 2970},
    {"A5", 1480, 2100},
    {"Letter", 2159, 2794},
};

void TFmPaper::Design()
{
    SetText("Papier");
    SetClientSize(300, 117);
    auto* bar = new TMStatusButtonBar(this, this);
    bar->SetMarginTB(11);
    bar->Add("OK", "Zapisz", vkF2).SetTag(mrOk);
    bar->Add("Enter", "", vkReturn, false).SetTag(mrOk);
    bar->Add("Anuluj", "Anuluj", vkEscape).SetTag(mrCancel);
    bar->OnButtonClick = [this](TObject*, TMStatusButton* button, bool& handled) {
        handled = !Size->GetDroppedDown() && !Direction->GetDroppedDown();
        if (handled)
            SetModalResult(button->GetTag());
    };
    const auto choice = [this](int top, const char* title, const char* items) {
        auto* label = new TLabel(this, this);
        label->SetBounds(16, top + 4, 0, 0);
        label->SetText(title);
        auto* combo = new TSLVComboBox(this, this);
        combo->SetBounds(90, top, 190, 22);
        NameField(*combo, *label);
        combo->SetDrawStyle(slvcdsAero);
        combo->GetItems().SetText(items);
        return combo;
    };
    Size = choice(14, "Rozmiar:", "");
    for (const auto& paper : papers)
        Size->GetItems().Add(paper.Name);
    Direction = choice(44, "Układ:", "pionowy\npoziomy");
}

bool TFmPaper::GetBaseFont(int& size, int& designed)
{
    const TForm* below = Application.GetActiveForm();
    designed = static_cast<int>(GetFont().Height);
    size = below ? static_cast<int>(below->GetFont().Height) : designed;
    return size != designed;
}

bool TFmPaper::Ask(int& width, int& height)
{
    const auto form = New<TFmPaper>();
    const int narrow = std::min(width, height), wide = std::max(width, height);
    for (size_t i = 0; i < std::size(papers); i++)
        if (papers[i].Width == narrow && papers[i].Height == wide)
            form->Size->SetItemIndex(static_cast<int>(i));
    form->Direction->SetItemIndex(width > height);
    if (form->ShowModal() != mrOk)
        return false;
    const int chosen = form->Size->GetItemIndex();
    width = chosen < 0 ? narrow : papers[chosen].Width;
    height = chosen < 0 ? wide : papers[chosen].Height;
    if (form->Direction->GetItemIndex() == 1)
        std::swap(width, height);
    return true;
}
