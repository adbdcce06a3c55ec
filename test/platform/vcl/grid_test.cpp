#include "vcl/Grid.h"

#include <filesystem>
#include <fstream>
#include <set>
#include <unistd.h>

#include "rtl/Program.h"
#include "vcl/Panels.h"
#include "platform/vcl/example.h"

// Sizes of elements: a name, a number with buttons, a choice.
class TFmSizes : public TFmExample {
    RTL_CLASS(TFmSizes, TFmExample)
    TMHeader* Header = nullptr;
    TMTextGrid* Grid = nullptr;
    TMEditor* Minutes = nullptr;
    int Sizes[3] = {13, 12, 40}, Left = 60;
    AnsiString Choices[3] = {"brak", "brak", "brak"};

protected:
    void Design() override
    {
        TFmExample::Design();
        SetClientSize(460, 220);
        StatBar->Add("OK", "Zapisz", vkF2).SetTag(mrOk);
        auto* panel = new TSLVPanel(this, this);
        panel->SetBounds(0, 0, 460, 150);
        Header = new TMHeader(this, panel);
        Header->SetBounds(0, 0, 0, 20);
        Header->SetAlign(alTop);
        Header->Add("Opis", "Opis elementu", 200, 150);
        Header->Add("Rozmiar", "Rozmiar czcionki", 100);
        Header->Add("Serwer", "Serwer wydruku", 120);
        Grid = new TMTextGrid(this, panel);
        Grid->SetAlign(alClient);
        Grid->SetHeader(Header);
        Grid->SetMode(mgmPreferEdit);
        Grid->SetRowCount(3);
        Grid->OnGetText = [this](TObject*, int column, int row, AnsiString& text) {
            text = column == 0   ? AnsiString("Główne okno ") + ToText(row)
                   : column == 1 ? AnsiString(ToText(Sizes[row]))
                                 : Choices[row];
        };
        Grid->OnGetEditStyle = [](TObject*, int column, int, TMEditStyle& style, bool& typing) {
            style = column == 1 ? mesUpDown : column == 2 ? mesDrop : mesStatic;
            typing = column == 1;
        };
        Grid->OnGetDropList = [](TObject*, int, int, TStringList& list, int&) {
            list.SetText("brak\nŁódź\nGdańsk\nGdynia\n-5%\n-10%");
        };
        Grid->OnButtonClick = [this](TObject*, int, int row, bool& down) { Sizes[row] += down ? -1 : 1; };
        Grid->OnAcceptText = [this](TObject*, int column, int row, const AnsiString& value, int) {
            if (column == 2)
                Choices[row] = value;
            else
                Sizes[row] = ToInt(value);
        };
        Minutes = new TMEditor(this, this);
        Minutes->SetBounds(10, 155, 57, 24);
        Minutes->SetEditStyle(mesUpDown);
        Minutes->SetMaxLength(3);
        Minutes->OnGetText = [this](TObject*, int, int, AnsiString& text) { text = AnsiString(ToText(Left)) + " min"; };
        Minutes->OnGetEditText = [this](TObject*, int, int, AnsiString& text) { text = ToText(Left); };
        Minutes->OnAcceptText = [this](TObject*, int, int, const AnsiString& text) { Left = ToInt(text); };
        Minutes->OnButtonClick = [this](TObject*, int, int, bool& down) { Left += down ? -1 : 1; };
    }
};

static std::string Seen(TForm& form)
{
    const std::string path = std::filesystem::temp_directory_path() / ("grid" + std::to_string(Program::Id()) + ".png");
    TDriver::Picture(form, path);
    std::ifstream file(path, std::ios::binary);
    const std::string picture(std::istreambuf_iterator<char>(file), {});
    std::filesystem::remove(path);
    return picture;
}

TEST(Grid, EditsInPlaceByKeyboard)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    auto& f = *form;
    d.Then([&](TForm&) {
        EXPECT_EQ(f.GetActiveControl(), f.Grid);
        EXPECT_EQ(f.Grid->GetColumn(), 1);          // the first that can be edited
        d.Type("1");
        d.Key(vkF12);                               // as Shift before a capital letter: no use for it, and no end
        d.Type("5");
        EXPECT_EQ(f.Sizes[0], 13);
        f.Grid->SetCell(1, 1);
        EXPECT_EQ(f.Sizes[0], 15);
        f.Grid->SetRowHeight(30);
        d.Type("x");
        d.Click(*f.Grid);                           // the row below; refused
        EXPECT_EQ(f.Grid->GetRow(), 1);
        d.Key(vkTab);                               // nor can the grid be left
        EXPECT_EQ(f.GetActiveControl(), f.Grid);
        d.Type("20");                               // in place of the refused text
        d.Key(vkTab);
        EXPECT_EQ(f.Sizes[1], 20);
        d.Click(*f.Grid);
        d.Type("30");
        f.Grid->SetCell(1, 1);
        EXPECT_EQ(f.Sizes[2], 30);
        d.Type("x");
        EXPECT_THROW(f.Grid->SetCell(1, 2), EConvert);
        EXPECT_THROW(f.Grid->HideEditorNoMove(), EConvert);      // nor can it be saved past
        f.Grid->DiscardEditor();
        f.Grid->HideEditorNoMove();
        d.Type("99");                               // begins a new edit
        d.Key(vkReturn | scCtrl);                   // nobody wants it
        f.Grid->HideEditorNoMove();
        EXPECT_EQ(f.Sizes[1], 99);
        EXPECT_EQ(f.Grid->GetRow(), 1);
        f.Grid->SetCell(2, 2);
        d.Key(vkDown | scAlt);
    }).Then([&](TForm&) {
        EXPECT_TRUE(f.Grid->GetExtendedEdition());
        d.Key(vkDown);
        d.Key(vkReturn);
        EXPECT_FALSE(f.Grid->GetExtendedEdition());
        EXPECT_EQ(f.Choices[2], "Łódź");
        d.Key(vkTab);
        EXPECT_EQ(f.GetActiveControl(), f.Minutes);
        d.Type("45");
        d.Key(vkTab);
        EXPECT_EQ(f.Left, 45);
        EXPECT_EQ(f.GetActiveControl(), f.Grid);
        d.Key(vkF2);
    });
    EXPECT_EQ(f.ShowModal(), mrOk);
    EXPECT_EQ(d.Errors.size(), 2u);
}

TEST(Grid, TakesTypingAfterAClickOnWhatNobodyEdits)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    auto& f = *form;
    d.Then([&](TForm&) {
        d.Click(*f.Grid);                           // below the rows
        d.Type("17");
        f.Grid->SetRowHeight(30);
        f.Header->FindSection("Opis")->SetWidth(300);
        d.Click(*f.Grid);                           // the name in the last row
        d.ClickAgain(*f.Grid);
        d.Type("19");
        d.Key(vkTab);
        EXPECT_EQ(f.Sizes[0], 17);
        EXPECT_EQ(f.Sizes[2], 19);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Grid, KeepsWhatIsHalfTypedOnlyWhenRowsAreAdded)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    TMTextGrid& grid = *form->Grid;
    std::vector<AnsiString> amounts = {"1", "2", "3"};
    grid.OnGetText = [&](TObject*, int column, int row, AnsiString& text) {
        text = column == 1 ? amounts.at(static_cast<size_t>(row)) : AnsiString();
    };
    grid.OnAcceptText = [&](TObject*, int, int row, const AnsiString& value, int) {
        amounts.at(static_cast<size_t>(row)) = value;
    };
    d.Then([&](TForm&) {
        d.Type("2");
        amounts.push_back("4");
        grid.SetRowCount(4);
        d.Type("5");
        grid.SetCell(1, 3);
        d.Key(vkHome);
        amounts.push_back("5");
        grid.SetRowCount(5);
        grid.Refresh();
        d.Type("1");                                // the caret is where it was
        grid.SetCell(1, 1);
        d.Type("9");
        const std::vector<AnsiString> left = {amounts[0], amounts[2], amounts[3], amounts[4]};
        amounts.clear();                            // they are read anew
        grid.SetRowCount(4);
        amounts = left;
    }).Then([&](TForm&) {
        d.Key(vkEnd);
        d.Type("0");                                // goes nowhere: its row has gone
        d.Key(vkTab);
        EXPECT_EQ(amounts, (std::vector<AnsiString>{"25", "3", "14", "5"}));
        grid.OnAcceptText = [&](TObject*, int, int row, const AnsiString&, int) {
            amounts.erase(amounts.begin() + row);
            grid.SetRowCount(static_cast<int>(amounts.size()));
            throw Exception("removed elsewhere");
        };
        grid.SetFocus();
        d.Type("7");
        d.Keys({vkTab, vkTab});
        EXPECT_EQ(amounts, (std::vector<AnsiString>{"25", "14", "5"}));
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{"removed elsewhere"});
}

TEST(Grid, LetsTypingGoOnInItsRowWhenOthersGoByThemselves)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    TMTextGrid& grid = *form->Grid;
    std::vector<AnsiString> amounts = {"", "0", "1", "2", "3", "4"};
    grid.OnGetText = [&](TObject*, int column, int row, AnsiString& text) {
        text = column == 1 ? amounts.at(static_cast<size_t>(row)) : AnsiString();
    };
    grid.OnAcceptText = [&](TObject*, int, int row, const AnsiString& value, int) {
        amounts.at(static_cast<size_t>(row)) = value;
    };
    const auto removeFirst = [&] {
        amounts.erase(amounts.begin());
        grid.SetRowCount(0);                        // they are read anew
        grid.SetRowCount(static_cast<int>(amounts.size()));
    };
    grid.OnKeyDown = [&](TObject*, TShortCut& key) {
        if (key == vkF12)
            removeFirst();
    };
    grid.SetRowCount(6);
    d.Then([&](TForm&) {
        grid.SetCell(1, 0);
        removeFirst();
    }).Then([&](TForm&) {
        d.Type("9");                                // in the row that stands there now
        grid.SetCell(1, 3);
        EXPECT_EQ(amounts, (std::vector<AnsiString>{"9", "1", "2", "3", "4"}));
        removeFirst();
    }).Then([&](TForm&) {
        d.Type("5");
        removeFirst();
        d.Type("0");
    }).Then([&](TForm&) {
        d.Type("7");
        removeFirst();
        d.Key(vkTab);
        EXPECT_EQ(amounts, (std::vector<AnsiString>{"507", "4"}));
        grid.SetFocus();
        d.Type("6");
        d.Key(vkF12);                               // whoever removes rows begins anew
    }).Then([&](TForm&) {
        d.Type("8");
        d.Key(vkTab);
        EXPECT_EQ(amounts, std::vector<AnsiString>{"8"});
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Grid, TakesNothingAlongToTheNextDocument)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    const struct { int Result, Lines; const char* Typed; int Size; } cases[] = {
        {mrCancel, 3, "", 40}, {mrCancel, 1, "", 40}, {mrCancel, 1, "50", 50},
        {mrOk, 3, "", 77},                          // the program has refused it, and shows the same document
    };
    for (const auto& c : cases) {
        form->Sizes[0] = 13;
        form->Grid->SetRowCount(3);
        d.Then([&](TForm&) {
            form->Grid->SetFocus();
            form->Grid->SetCell(1, 0);
            d.Type("77");
            form->SetModalResult(c.Result);
        });
        form->ShowModal();
        form->Sizes[0] = 40;
        form->Grid->SetRowCount(c.Lines);
        d.Then([&](TForm&) {}).Then([&](TForm&) {
            d.Type(c.Typed);
            d.Key(vkTab);
            EXPECT_EQ(form->Sizes[0], c.Size) << &c - cases;
            form->SetModalResult(mrOk);
        });
        form->ShowModal();
    }
}

TEST(Grid, ChangesNoOtherRowFromOneThatNobodyEdits)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    auto& f = *form;
    f.Grid->OnGetEditStyle = [](TObject*, int column, int row, TMEditStyle& style, bool& typing) {
        typing = column == 1 && row != 1;
        style = typing ? mesEdit : mesStatic;
    };
    d.Then([&](TForm&) {
        f.Grid->SetCell(1, 1);
        d.Type("15");                               // another row's number begins like this
        d.Key(vkTab);
        EXPECT_EQ(f.Sizes[0], 13);
        f.Grid->SetFocus();
        f.Grid->SetCell(1, 2);
        const auto message = New<TFmExample>();
        message->SetClientSize(100, 60);
        message->ShowModal();
    }).Then([&](TForm& message) {
        f.Grid->SetRowCount(2);
        message.SetModalResult(mrOk);
    }).Then([&](TForm&) {
        EXPECT_EQ(f.GetActiveControl(), f.Grid);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Grid, ChangesNoOtherRowByTheButtonsOfOneThatHasGone)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    TMTextGrid& grid = *form->Grid;
    std::vector<int> changed;
    grid.OnAcceptText = [&](TObject*, int, int, const AnsiString&, int) { grid.SetRowCount(2); };
    grid.OnButtonClick = [&](TObject*, int, int row, bool&) { changed.push_back(row); };
    form->Header->FindSection("Opis")->SetWidth(150);
    form->Header->FindSection("Rozmiar")->SetWidth(85);
    grid.SetRowHeight(200);                         // the upper button of the first row is in the middle of the grid
    d.Then([&](TForm&) {
        d.Type("0");
        d.Click(grid);
        EXPECT_EQ(changed, std::vector<int>{});
        d.Click(grid);
        EXPECT_EQ(changed, std::vector<int>{0});
        grid.OnAcceptText = [&](TObject*, int, int, const AnsiString&, int) {
            grid.SetRowCount(0);                    // they are read anew
            grid.SetRowCount(2);
        };
        grid.SetCell(1, 1);
        d.Type("0");
        d.Click(grid);
        EXPECT_EQ(changed, std::vector<int>{0});
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Grid, KeepsTheFocusWhenRowsGoBelowAnOpenList)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    d.Then([&](TForm&) {
        form->Grid->SetCell(2, 0);
        d.Key(vkDown | scAlt);
    }).Then([&](TForm&) {
        form->Grid->SetRowCount(2);
        EXPECT_FALSE(form->Grid->GetExtendedEdition());
        EXPECT_EQ(form->GetActiveControl(), form->Grid);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Grid, ForgetsARefusedChoice)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    TMTextGrid& grid = *form->Grid;
    std::vector<AnsiString> refused;
    grid.OnAcceptText = [&](TObject*, int, int, const AnsiString& value, int) {
        refused.push_back(value);
        throw Exception("no");
    };
    d.Then([&](TForm&) { grid.SetCell(2, 0); });
    for (int i = 0; i < 2; i++)                     // the list opens at what the cell shows
        d.Then([&](TForm&) { d.Key(vkDown | scAlt); }).Then([&](TForm&) { d.Keys({vkDown, vkReturn}); });
    d.Then([&](TForm&) { form->SetModalResult(mrOk); });
    form->ShowModal();
    EXPECT_EQ(refused, (std::vector<AnsiString>{"Łódź", "Łódź"}));
}

TEST(Grid, SearchesTheListOfEachRowAnew)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    // The second "g" goes on from where the first one stands.
    for (const auto& [row, letter] : {std::pair(0, "ł"), {1, "g"}, {1, "g"}, {2, "-1"}})
        d.Then([&, row = row](TForm&) {
             form->Grid->SetCell(2, row);
             d.Key(vkDown | scAlt);
         }).Then([&, row = row, letter = letter](TForm&) {
            usleep(2000);                           // the toolkit looks at a clock of its own
            d.Key('B' | scAlt);                     // no letter of a search
            d.Type(letter);
            d.Key(row == 2 ? vkTab : vkReturn);
        });
    d.Then([&](TForm&) { form->SetModalResult(mrOk); });
    form->ShowModal();
    EXPECT_EQ(form->Choices[0] + "|" + form->Choices[1] + "|" + form->Choices[2], "Łódź|Gdynia|-10%");
}

// A busy program gets them in one go, addressed to the list.
TEST(Grid, LosesNoKeysThatWerePressedBehindAList)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    d.Then([&](TForm&) {
         form->Grid->SetCell(2, 0);
         d.Key(vkDown | scAlt);
     }).Then([&](TForm&) {
        d.KeysAhead({vkDown, vkReturn, vkNext});
    }).Then([&](TForm&) {
        EXPECT_EQ(form->Choices[0], "Łódź");
        EXPECT_EQ(form->Grid->GetRow(), 2);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Grid, ShowsTheCellThatIsEdited)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    TMTextGrid& grid = *form->Grid;
    grid.OnGetText = nullptr;
    grid.OnAcceptText = nullptr;
    grid.SetRowCount(30);
    const auto rowInTheMiddle = [&] {
        d.Click(grid);
        return grid.GetRow();
    };
    const auto lookFurtherDown = [&] {
        for (int i = 0; i < 4; i++)
            TDriver::Turn(grid);
    };
    d.Then([&](TForm&) {
        lookFurtherDown();
        d.Type("5");
        EXPECT_LT(rowInTheMiddle(), 5);
        grid.SetCell(2, 0);
        lookFurtherDown();
        d.Keys({vkDown | scAlt, vkEscape});
        EXPECT_LT(rowInTheMiddle(), 5);
        grid.SetCell(1, 29);
        grid.SetRowHeight(60);
    }).Then([&](TForm&) {
        EXPECT_GT(rowInTheMiddle(), 27);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Grid, KeepsTheFieldInItsCellWhenTheWindowShrinks)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    form->SetBorderStyle(bsSizeable);
    form->Grid->GetParent()->SetAlign(alClient);
    d.Then([&](TForm&) {
        form->Grid->SetCell(1, 2);
        form->Grid->SetRowHeight(100);
    }).Then([&](TForm&) {
        TDriver::Drag(*form, 0, 0, 460, 200);
    }).Then([&](TForm&) {
        const std::string seen = Seen(*form);
        form->Header->FindSection("Serwer")->SetWidth(120);    // puts the field into its cell anew
        EXPECT_TRUE(seen == Seen(*form));
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Grid, ReportsAFailingTextOnceAndNotWhileDrawing)
{
    TDriver d;
    const auto form = New<TFmSizes>();
    form->Grid->OnGetEditStyle = nullptr;
    form->Grid->OnGetText = [](TObject*, int, int, AnsiString&) { throw Exception("brak wiersza"); };
    d.Wait(1000).Then([&](TForm&) { form->SetModalResult(mrOk); });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{"brak wiersza"});
}

TEST(Grid, FollowsItsHeader)
{
    const auto form = New<TFmSizes>();
    TMHeader& header = *form->Header;
    header.FindSection("Serwer")->SetIndex(0);
    header.FindSection("opis")->SetWidth(10);
    header.FindSection("Rozmiar")->SetActive(false);
    const auto layout = [&] {
        AnsiString text;
        for (int i = 0; i < header.GetSectionCount(); i++) {
            TMHeaderSection& section = header.GetSections(i);
            text += section.GetName() + " " + ToText(section.GetWidth()) + (section.GetActive() ? "; " : " hidden; ");
        }
        return text;
    };
    EXPECT_EQ(layout(), "Serwer 120; Opis 150; Rozmiar 100 hidden; ");
    form->ChangeScale(16, 13);
    EXPECT_EQ(layout(), "Serwer 148; Opis 185; Rozmiar 123 hidden; ");
    form->ChangeScale(13, 16);
    EXPECT_EQ(layout(), "Serwer 120; Opis 150; Rozmiar 100 hidden; ");
    EXPECT_EQ(header.FindSection("Brak"), nullptr);
}

TEST(Grid, ShowsTheColoursOfItsCells)
{
    const auto form = New<TFmSizes>();
    form->Grid->SetCell(0, 0);
    std::set<std::string> pictures;
    for (const int red : {-1, 0, 1}) {              // none, the current row, another one
        form->Grid->OnChangeFont = [red](TObject*, int, int row, TFont& font) {
            if (row == red)
                font.Color = clRed;
        };
        pictures.insert(Seen(*form));
    }
    EXPECT_EQ(pictures.size(), 3u);
}
