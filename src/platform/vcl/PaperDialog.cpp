#include "vcl/PaperDialog.h"

#include <algorithm>

#include "vcl/Application.h"
#include "vcl/Labels.h"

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
    Direction = choice(44, "Układ:", "pionowy\npoziomy");
}

bool TFmPaper::GetBaseFont(int& size, int& designed)
{
    const TForm* below = Application.GetActiveForm();
    designed = static_cast<int>(GetFont().Height);
    size = below ? static_cast<int>(below->GetFont().Height) : designed;
    return size != designed;
}

bool TFmPaper::Ask(int& width, int& height, int ownWidth, int ownHeight)
{
    struct TPaper {
        AnsiString Name;
        int Width, Height;
    };
    std::vector<TPaper> papers{{"A3", 2970, 4200}, {"A4", 2100, 2970}, {"A5", 1480, 2100}, {"Letter", 2159, 2794}};
    const auto find = [&papers](int one, int other) {
        const auto [narrow, wide] = std::minmax(one, other);
        size_t i = 0;
        while (i < papers.size() && (papers[i].Width != narrow || papers[i].Height != wide))
            i++;
        if (i == papers.size())
            papers.push_back({ToText(one / 10) + " x " + ToText(other / 10) + " mm", narrow, wide});
        return static_cast<int>(i);
    };
    find(ownWidth, ownHeight);
    const int current = find(width, height);
    const auto form = New<TFmPaper>();
    for (const TPaper& paper : papers)
        form->Size->GetItems().Add(paper.Name);
    form->Size->SetItemIndex(current);
    form->Direction->SetItemIndex(width > height);
    if (form->ShowModal() != mrOk)
        return false;
    const TPaper& chosen = papers[static_cast<size_t>(form->Size->GetItemIndex())];
    width = chosen.Width;
    height = chosen.Height;
    if (form->Direction->GetItemIndex() == 1)
        std::swap(width, height);
    return true;
}
