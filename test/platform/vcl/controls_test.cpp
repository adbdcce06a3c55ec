#include "platform/vcl/example.h"
#include "vcl/Labels.h"

// An empty form on which a test puts its controls.
class TFmEmpty : public TFmExample {
    RTL_CLASS(TFmEmpty, TFmExample)
protected:
    void Design() override
    {
        TFmExample::Design();
        SetClientSize(400, 300);
    }
};

template <class C>
C& Put(TForm& form, TWinControl& parent, int left, int top, int width, int height)
{
    auto* control = new C(&form, &parent);
    control->SetBounds(left, top, width, height);
    return *control;
}

TEST(Labels, TakeTheSizeOfTheirText)
{
    const auto form = New<TFmEmpty>();
    auto& label = Put<TLabel>(*form, *form, 10, 10, 100, 0);
    label.SetText("<b>Żółty</b> & zielony");        // no markup, no accelerator
    EXPECT_EQ(label.GetWidth(), TextWidth({}, "<b>Żółty</b> & zielony") + 1);
    label.SetBounds(10, 10, 60, 15);
    label.SetWordWrap(true);
    EXPECT_EQ(label.GetHeight(), 45);               // three lines within 60 pixels
    label.SetAutoSize(false);
    label.SetBounds(10, 10, 200, 20);
    label.SetText("x");
    EXPECT_EQ(label.GetWidth(), 200);
}

TEST(Edits, TellOfChangesAndHideNothingInTheirText)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& edit = Put<TSLVEdit>(*form, *form, 10, 10, 100, 22);
    auto& other = Put<TSLVEdit>(*form, *form, 10, 40, 100, 22);
    int changes = 0;
    edit.OnChange = [&](TObject*) { changes++; };
    edit.SetText("stary");
    edit.SetText("stary");
    edit.SetMaxLength(6);
    other.OnKeyDown = [](TObject*, TShortCut&) {};  // one that does nothing changes nothing
    d.Then([&](TForm&) {
        other.SetFocus();
        d.Type("12,50-ł");
        EXPECT_EQ(other.GetText(), "12,50-ł");
        for (const auto& [typed, left] :
             {std::pair("-1 299,00 zł", "7 zł"), {"B12 400 ml", "B12 7 ml"}, {"101 102 103", "101 7 103"},
              {"Mleko 2%", "Mleko 7%"}}) {
            other.SetText(typed);
            d.Click(other);
            d.ClickAgain(other);                    // selects a price whole, not one side of its comma
            d.Type("7");
            EXPECT_EQ(other.GetText(), left);
        }
        edit.SetFocus();                            // selects the text, so typing replaces it
        d.Type("Łódź 12");
        EXPECT_EQ(edit.GetText(), "Łódź 1");
        EXPECT_EQ(changes, 7);
        edit.SetEnabled(false);                     // the focus goes on
        EXPECT_EQ(form->GetActiveControl(), &other);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Edits, GoOnAsTypedWhateverAHandlerDoes)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& price = Put<TSLVEdit>(*form, *form, 10, 10, 100, 22);
    auto& port = Put<TSLVComboBox>(*form, *form, 10, 40, 100, 22);
    auto& box = Put<TSLVCheckBox>(*form, *form, 10, 70, 100, 22);
    int pressed = 0;
    form->StatBar->Add("Delete", "Delete", 0);
    form->StatBar->OnButtonClick = [&](TObject*, TMStatusButton*, bool&) { pressed++; };
    price.SetText("7");
    price.OnEnter = [&](TObject*) { price.SetMaxLength(10); };
    price.OnKeyPress = [](TObject*, unsigned char& character) { character = character == '.' ? ',' : character; };
    port.SetStyle(csDropDown);
    port.SetText("COM1");
    port.OnEnter = [&](TObject*) { port.GetItems().SetText("COM1\nCOM2"); };
    port.OnKeyDown = [&](TObject*, TShortCut& key) {
        if (key == vkAdd) {
            price.SetFocus();
            key = 0;
        }
    };
    d.Then([&](TForm&) {
        price.SetFocus();
        d.Type("12.50");
        port.SetFocus();
        d.Type("COM2");
        d.Key(vkAdd);                               // goes to the price, and is typed nowhere
        EXPECT_EQ(form->GetActiveControl(), &price);
        EXPECT_EQ(price.GetText(), "12,50");
        EXPECT_EQ(port.GetText(), "COM2");
        box.SetFocus();
        d.Type("ł,");                               // without a number, as AltGr and Caps Lock: no button's key
        EXPECT_EQ(pressed, 0);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Edits, LetInOnlyWhatCanBeKept)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& edit = Put<TSLVEdit>(*form, *form, 10, 10, 100, 22);
    auto& list = Put<TSLVComboBox>(*form, *form, 10, 40, 100, 22);
    auto& memo = Put<TSLVMemo>(*form, *form, 10, 70, 100, 60);
    auto& hidden = Put<TSLVEdit>(*form, *form, 10, 140, 100, 22);
    edit.SetMaxLength(6);
    list.SetStyle(csDropDown);
    hidden.SetPassword(true);
    const auto over = [&](TWinControl& field) {     // what comes replaces the old text
        field.SetFocus();
        d.Key('A' | scCtrl);
    };
    d.Then([&](TForm&) {
        memo.SetFocus();
        d.Paste(nullptr);                           // nothing was ever copied
        const struct {
            const char *Pasted, *Line, *Lines;
        } texts[] = {
            {"Zo\u0301łty", "Zółty", "Zółty"},      // the accent by itself
            {"Ключ 7", " 7", " 7"},
            {"raz\r\ndwa", "raz", "raz\r\ndwa"},
            {"\ntrzy\n", "trzy", "\r\ntrzy\r\n"},    // as web pages give it
            {"\u22121\u202F2\u2033", "-1 2\"", "-1 2\""},     // a minus, a thin blank, inches
            {"–１’2", "-1'2", "-1'2"},                // all of it plain, as it is a number
            {"12\u066B5", "-1'2", "-1'2"},          // an Arab's 12.5, which must not become 125: the old text stays
            {"„A”–", "„A”–", "„A”–"},
            {"5 MM²", "5 MM2", "5 MM2"},
            {"krem²", "krem", "krem"},
            {"ñ1¼", "n1 1/4", "n1 1/4"},
            {"ﬁB₁₂≠", "fiB12", "fiB12"},
            {"(H)₂ⓘℹ𝟯", "(H)23", "(H)23"},
            {"PM₂.₅,₁", "PM2.5,", "PM2.5,"},           // a footnote
            {"1³⁄₄ A", "1/ A", "1/ A"},             // not 1/4
            {"½ 9 μg¹", " 9 µg", " 9 µg"},          // which may come behind a digit, as a footnote does
        };
        for (const auto& text : texts) {
            for (TWinControl* field : std::initializer_list<TWinControl*>{&edit, &list, &memo}) {
                over(*field);
                d.Paste(text.Pasted);
            }
            EXPECT_EQ(edit.GetText(), text.Line);
            EXPECT_EQ(list.GetText(), text.Line);
            EXPECT_EQ(memo.GetText(), text.Lines);
        }
        for (TWinControl* field : std::initializer_list<TWinControl*>{&edit, &list, &memo}) {
            over(*field);
            d.Type("mio\u0301d");
            over(*field);
            d.Type("ю");                            // leaves the selected text alone
            EXPECT_EQ(field->GetText(), "miód");
        }
        hidden.SetFocus();
        d.Paste("zażółć\n");
        EXPECT_TRUE(hidden.GetAllKept());
        d.Type("ю");
        EXPECT_FALSE(hidden.GetAllKept());
        EXPECT_EQ(hidden.GetText(), "zażółć?");
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Memo, KeepsUpAndDownWhileItsCaretCanMove)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& memo = Put<TSLVMemo>(*form, *form, 10, 10, 300, 60);
    auto& edit = Put<TSLVEdit>(*form, *form, 10, 80, 100, 22);
    memo.SetText("raz\r\ndwa\r\ntrzy");
    memo.SetReadOnly(true);
    int letters = 0;
    form->StatBar->Add("S", "", 'S', false);
    form->StatBar->OnButtonClick = [&, old = form->StatBar->OnButtonClick](TObject* sender, TMStatusButton* button,
                                                                           bool& handled) {
        letters += button->HasName("S");
        old(sender, button, handled);
    };
    d.Then([&](TForm&) {
        d.Key(vkDown);
        EXPECT_EQ(memo.GetSelStart(), 5);           // a line end counts two
        d.Key(vkDown);
        EXPECT_EQ(form->GetActiveControl(), &memo);
        d.Type("s");                                // nothing can be typed here, so the letter is a shortcut
        EXPECT_EQ(letters, 1);
        d.Key(vkDown);
        EXPECT_EQ(form->GetActiveControl(), &edit);
        d.Type("s");
        EXPECT_EQ(letters, 1);
        memo.Select(5, 3);
        EXPECT_EQ(memo.GetSelStart(), 5);
        EXPECT_EQ(memo.GetSelLength(), 3);
        EXPECT_EQ(memo.GetText(), "raz\r\ndwa\r\ntrzy");
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Buttons, AreChosenWithAltAsByAClick)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& price = Put<TSLVEdit>(*form, *form, 10, 10, 100, 22);
    auto& gross = Put<TSLVCheckBox>(*form, *form, 10, 40, 100, 22);
    gross.SetText("&Brutto");
    d.Then([&](TForm&) {
        d.Type("5");
        d.Hold('X' | scAlt, 3);                     // no control has it: it types once, however long it is held
        d.Hold('B' | scAlt, 3);                     // nor does it choose again
        EXPECT_EQ(price.GetText(), "5x");
        EXPECT_TRUE(gross.GetChecked());
        EXPECT_EQ(form->GetActiveControl(), &gross);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(ComboBox, FollowsItsListWhenItChanges)
{
    const auto form = New<TFmEmpty>();
    auto& combo = Put<TSLVComboBox>(*form, *form, 10, 10, 100, 22);
    combo.GetItems().SetText("Kraków\nŁódź");
    combo.SetItemIndex(1);
    combo.GetItems().Insert(0, "<nie używany>");
    EXPECT_EQ(combo.GetItemIndex(), 2);
    EXPECT_EQ(combo.GetText(), "Łódź");
    combo.GetItems().Delete(2);
    EXPECT_EQ(combo.GetItemIndex(), -1);
    combo.SetItemIndex(7);
    EXPECT_EQ(combo.GetItemIndex(), -1);
    combo.SetStyle(csDropDown);
    combo.SetItemIndex(0);
    combo.SetText("100");
    EXPECT_EQ(combo.GetItemIndex(), -1);
    combo.GetItems().Clear();
    EXPECT_EQ(combo.GetText(), "100");
}

TEST(ComboBox, KeepsATypedTextWhenItsListIsClosedAndBeginsAnewWhenShownAgain)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& port = Put<TSLVComboBox>(*form, *form, 10, 10, 100, 22);
    port.GetItems().SetText("COM1\nCOM2");
    port.SetStyle(csDropDown);
    port.SetItemIndex(0);
    d.Then([&](TForm&) { d.Type("/dev/ttyACM0"); });
    for (const TShortCut closes : {TShortCut{vkReturn}, TShortCut{vkEscape}, vkDown | scAlt})
        d.Then([&](TForm&) { d.Key(vkDown | scAlt); }).Then([&, closes](TForm&) {
            EXPECT_TRUE(port.GetDroppedDown());
            d.Key(closes);
            EXPECT_FALSE(port.GetDroppedDown());
            EXPECT_EQ(port.GetText(), "/dev/ttyACM0");
        });
    d.Then([&](TForm&) { form->SetModalResult(mrOk); });
    form->ShowModal();
    d.Then([&](TForm&) {
        d.Type("COM2");
        EXPECT_EQ(port.GetText(), "COM2");
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(ComboBox, TurnsOnFromATypedTextAndKeepsItSelectedAtTheEnd)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& unit = Put<TSLVComboBox>(*form, *form, 10, 10, 100, 22);
    unit.GetItems().SetText("kg\nl\nszt");
    unit.SetStyle(csDropDown);
    d.Then([&](TForm&) {
        d.Type("L");
        d.Turn(unit);
        EXPECT_EQ(unit.GetText(), "szt");
        unit.SetText("L");
        d.Key(vkPrior);
        EXPECT_EQ(unit.GetText(), "kg");
        unit.SetText("SZT");
        unit.BeginTyping();
        d.Turn(unit);
        d.Type("opak");
        EXPECT_EQ(unit.GetText(), "opak");
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Lists, AreSearchedWithBlanksAndBeginAtTheirFirstEntry)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& combo = Put<TSLVComboBox>(*form, *form, 10, 10, 100, 22);
    auto& list = Put<TListBox>(*form, *form, 10, 40, 100, 80);
    combo.GetItems().SetText("Filia 00\nFilia 01\nFilia 25");
    list.SetItems(combo.GetItems());
    d.Then([&](TForm&) {
        d.Type(" ");
        EXPECT_TRUE(combo.GetDroppedDown());
        d.Key(vkReturn);
        EXPECT_FALSE(combo.GetDroppedDown());
        EXPECT_EQ(combo.GetItemIndex(), -1);
        d.Key(vkDown | scAlt);
        d.Key(vkDown);
        d.Key(vkReturn);
        EXPECT_EQ(combo.GetText(), "Filia 00");
        d.Type("filia 25");
        EXPECT_EQ(combo.GetText(), "Filia 25");
        list.SetFocus();
        EXPECT_EQ(list.GetItemIndex(), -1);
        d.Key(vkDown);
        EXPECT_EQ(list.GetItemIndex(), 0);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(DatePicker, TakesADateByKeyboardAndFromItsCalendar)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& date = Put<TSLVDateTimePicker>(*form, *form, 10, 10, 120, 22);
    auto& other = Put<TSLVEdit>(*form, *form, 10, 40, 120, 22);
    int closed = 0;
    date.OnCloseUp = [&](TObject*) { closed++; };
    d.Then([&](TForm&) {
        const TDateTime february = FromParts({2027, 2, 15});
        const struct {
            const char* Typed;
            TDateTime Date;
        } texts[] = {
            {"2027-02-15", february}, {"20270215", february}, {"2027.2.15", february},
            {"15.02.2027", february}, {"15022027", february}, {"15,2,27",   february},
            {"2027",       FromParts({2027, 2, 28})},           // the month and the day stay
        };
        for (const auto& text : texts) {
            date.SetDate(FromParts({2024, 2, 28}));
            date.SetFocus();
            d.Type(text.Typed);
            EXPECT_EQ(date.GetDate(), text.Date) << text.Typed;
            other.SetFocus();
            EXPECT_EQ(date.GetDate(), text.Date) << text.Typed;
        }
        for (const char* text : {"2026-12-23", "23.12.2026"}) {
            date.SetDate(february);
            date.SetFocus();
            d.Key(vkEnd);                           // the caret is in the day
            d.Type(text);
            other.SetFocus();
            EXPECT_EQ(date.GetDate(), FromParts({2026, 12, 23})) << text;
        }
        date.SetFocus();
        d.Type("2027-02-16");
        d.Keys({vkBack, vkBack, '7'});              // corrected while typing
        other.SetFocus();
        EXPECT_EQ(date.GetDate(), FromParts({2027, 2, 7}));
        date.SetFocus();
        d.Keys({vkHome, vkRight, vkRight, vkRight, vkRight, vkRight});
        d.Type("11");                               // the month alone
        EXPECT_EQ(date.GetDate(), FromParts({2027, 11, 7}));
        d.Key(vkEnd);
        TDriver::Turn(date);
        EXPECT_EQ(date.GetDate(), FromParts({2027, 11, 6}));
        date.SetDate(FromParts({2024, 2, 28}));
        d.Key(vkDown | scAlt);
    }).Then([&](TForm&) {
        EXPECT_TRUE(date.GetDroppedDown());
        d.Key(vkRight);
        d.Key(vkReturn);
        EXPECT_FALSE(date.GetDroppedDown());
        EXPECT_EQ(date.GetDate(), FromParts({2024, 2, 29}));
        EXPECT_EQ(closed, 1);
        d.Key(vkDown | scAlt);
        other.SetFocus();
        EXPECT_EQ(closed, 2);                       // at once: what comes next may need the date
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

// The calendar was still to be seen.
TEST(DatePicker, TakesNoDayFromAClickBehindItsLastKey)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& date = Put<TSLVDateTimePicker>(*form, *form, 150, 10, 90, 22);               // the month in its middle
    auto& next = Put<TSLVEdit>(*form, *form, 10, 40, 120, 22);
    auto& clicked = Put<TSLVEdit>(*form, *form, 10, 120, 120, 22);
    date.SetDate(FromParts({2024, 2, 28}));
    for (const TShortCut key : {vkTab, vkEscape}) {
        d.Then([&](TForm&) {
             date.SetFocus();
             d.Key(vkDown | scAlt);
         }).Then([&, key](TForm&) {
            d.ClickAhead(key, clicked);
            d.Type("12");                           // meant for what he has clicked
        });
        d.Wait(1000).Then([&](TForm&) {
            EXPECT_EQ(date.GetDate(), FromParts({2024, 2, 28}));
            EXPECT_EQ(next.GetText() + clicked.GetText(), "");
        });
    }
    const struct { const char* typed; TDateParts expected; } behind[] = {{"20230115", {2023, 1, 15}}, {"05", {2023, 5, 15}}};
    for (const auto& b : behind) {
        d.Then([&](TForm&) { d.Key(vkDown | scAlt); }).Then([&](TForm&) {
            d.ClickAhead(vkEscape, date);           // which has the focus
            d.Type(b.typed);
        });
        d.Wait(1000).Then([&](TForm&) { EXPECT_EQ(date.GetDate(), FromParts(b.expected)); });
    }
    d.Then([&](TForm&) { form->SetModalResult(mrOk); });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(DatePicker, TakesNoDateTypedIntoItsCalendar)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& date = Put<TSLVDateTimePicker>(*form, *form, 10, 10, 120, 22);
    d.Then([&](TForm&) {
         date.SetDate(FromParts({2026, 3, 19}));
         date.SetFocus();
         d.Key(vkDown | scAlt);
     }).Then([&](TForm&) {
        EXPECT_TRUE(date.GetDroppedDown());
        d.Type("15");
        d.Key(vkReturn);
        EXPECT_FALSE(date.GetDroppedDown());
        EXPECT_EQ(date.GetDate(), FromParts({2026, 3, 19}));
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(DatePicker, IsNotLeftWithATextThatIsNoDate)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& date = Put<TSLVDateTimePicker>(*form, *form, 10, 10, 120, 22);
    Put<TSLVEdit>(*form, *form, 10, 40, 120, 22);
    date.SetDate(FromParts({2027, 1, 31}));
    date.OnChange = [&](TObject*) { date.SetDate(std::min(date.GetDate(), double(FromParts({2027, 12, 31})))); };
    d.Then([&](TForm&) {
        for (const char* text : {"2027-02-31", "32.1.2027", "27-02-15", "0027-02-15", "15.02", ""}) {
            d.Errors.clear();
            date.SetFocus();
            d.Type(text);
            if (!*text)
                d.Key(vkDelete);
            d.Key(vkTab);
            EXPECT_EQ(d.Errors, std::vector<AnsiString>{AnsiString("\"") + text + "\" nie jest datą"});
            EXPECT_TRUE(date.GetFocused());
        }
        d.Type("2031");                             // in place of the refused one
        EXPECT_EQ(date.GetDate(), FromParts({2031, 1, 31}));
        d.Key('A' | scCtrl);
        d.Type("1.2.2030");
        d.Key(vkTab);
        EXPECT_FALSE(date.GetFocused());
        EXPECT_EQ(date.GetDate(), FromParts({2027, 12, 31}));      // the program has changed it
        date.SetFocus();
        d.Type("2028-");
        EXPECT_EQ(date.GetDate(), FromParts({2028, 12, 31}));
        d.Type("x");
        EXPECT_THROW(date.SetEnabled(false), EConvert);
        EXPECT_EQ(date.GetDate(), FromParts({2027, 12, 31}));      // nobody could correct the text
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Buttons, AreChosenByKeyboardAndByTheProgram)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& check = Put<TSLVCheckBox>(*form, *form, 10, 10, 200, 17);
    auto& first = Put<TSLVRadioButton>(*form, *form, 10, 30, 200, 17);
    auto& second = Put<TSLVRadioButton>(*form, *form, 10, 50, 200, 17);
    auto& speed = Put<TSLVSpeedButton>(*form, *form, 10, 70, 30, 24);
    AnsiString clicks;
    check.OnClick = [&](TObject*) { clicks += "c"; };
    second.OnClick = [&](TObject*) { clicks += "r"; };
    speed.OnClick = [&](TObject*) { clicks += "s"; };
    first.SetChecked(true);
    d.Then([&](TForm&) {
        d.Key(vkSpace);
        EXPECT_TRUE(check.GetChecked());
        check.SetChecked(false);
        check.SetChecked(false);
        second.SetFocus();
        d.Key(vkSpace);
        EXPECT_FALSE(first.GetChecked());
        d.Click(speed);
        EXPECT_EQ(form->GetActiveControl(), &second);
        EXPECT_EQ(clicks, "ccrs");
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Buttons, StayDownBelowAnotherWindow)
{
    TDriver d;
    const auto form = New<TFmEmpty>(), other = New<TFmEmpty>();
    auto& button = Put<TSLVSpeedButton>(*form, *form, 10, 10, 100, 22);
    button.SetDown(true);
    d.Then([&](TForm&) {
        other->SetModalResult(mrOk);
        other->ShowModal();
        EXPECT_TRUE(button.GetDown());
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Buttons, LeaveASecondClickThatWasMeantForTheWindowAbove)
{
    TDriver d;
    const auto form = New<TFmEmpty>(), above = New<TFmEmpty>();
    auto& label = Put<TLabel>(*form, *form, 10, 10, 100, 22);
    auto& speed = Put<TSLVSpeedButton>(*form, *form, 10, 40, 100, 22);
    auto& list = Put<TSLVComboBox>(*form, *form, 10, 70, 100, 22);
    list.GetItems().Add("a");
    AnsiString orders;
    label.OnClick = [&](TObject*) { orders += "l"; };
    speed.OnClick = [&](TObject*) { orders += "s"; };
    for (TFmEmpty* window : {above.get(), form.get()}) {
        window->StatBar->Add("OK", "OK", 0);
        window->StatBar->OnButtonClick = [&, window](TObject*, TMStatusButton*, bool&) {
            orders += "o";
            if (window == above.get())
                window->SetModalResult(mrOk);
        };
    }
    const auto ok = [](TFmEmpty& window) -> TMStatusButton& { return window.StatBar->ButtonByName("OK"); };
    d.Then([&](TForm&) {
         d.Click(ok(*form));
         d.ClickAgain(ok(*form));                   // such as a row that is added
         EXPECT_EQ(orders, "oo");
         above->ShowModal();
         d.ClickAgain(ok(*form));                   // the first click has closed the window above
         d.ClickAgain(speed);
         d.ClickAgain(label);
         EXPECT_EQ(orders, "ooo");
         d.TapAgain(speed);                         // a cashier who is fast
         EXPECT_EQ(orders, "ooos");
         above->ShowModal();
         d.ClickAgain(speed);                       // the first click came too early
         EXPECT_EQ(orders, "oooss");
         d.Click(speed);
         d.ClickAgain(speed);
         d.Click(label);
         EXPECT_EQ(orders, "ooossssl");
         d.Click(list);
         d.Click(list);                             // beside what it has opened, which only closes
         d.ClickAgain(list);
         EXPECT_TRUE(list.GetDroppedDown());
         form->SetModalResult(mrOk);
     })
        .Then([&](TForm&) { d.Click(ok(*above)); })
        .Then([&](TForm&) {
            d.Click(speed);
            above->SetModalResult(mrOk);
        });
    form->ShowModal();
}

TEST(Pages, ShowOneAndHideTheFocusOfTheOthers)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto& pages = Put<TPageControl>(*form, *form, 0, 0, 300, 200);
    auto* general = new TTabSheet(form.get(), &pages);
    auto* access = new TTabSheet(form.get(), &pages);
    auto& name = Put<TSLVEdit>(*form, *general, 10, 10, 100, 22);
    auto& key = Put<TSLVEdit>(*form, *access, 10, 10, 100, 22);
    pages.SetActivePage(general);
    EXPECT_EQ(general->GetWidth(), 300);
    EXPECT_LT(general->GetHeight(), 200);
    d.Then([&](TForm&) {
        name.SetFocus();
        key.SetFocus();                             // on a page that isn't seen
        EXPECT_EQ(form->GetActiveControl(), &name);
        pages.SetActivePage(access);
        EXPECT_EQ(form->GetActiveControl(), &key);
        pages.SetFocus();
        d.Key(vkLeft);                              // from tab to tab
        EXPECT_EQ(pages.GetActivePage(), general);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(StatusBar, NeedsRoomForVisibleButtonsAndPutsTheRestIntoAMenu)
{
    const auto form = New<TFmEmpty>();
    TMStatusButtonBar& bar = *form->StatBar;
    const int empty = bar.NeedsWidth();
    TMStatusButton& save = bar.Add("Zapisz", "&Zapisz", vkF2);
    const int one = bar.NeedsWidth();
    EXPECT_GT(one, empty);
    save.SetShowShortCut(false);
    EXPECT_LT(bar.NeedsWidth(), one);
    save.SetVisible(false);
    EXPECT_EQ(bar.NeedsWidth(), empty);
    EXPECT_EQ(bar.FindButton("zapisz"), &save);
    EXPECT_THROW(bar.ButtonByName("Brak"), Exception);

    const int height = bar.GetHeight();
    bar.SetMarginTB(11);
    EXPECT_EQ(bar.GetHeight(), height + 16);
    EXPECT_EQ(bar.GetTop() + bar.GetHeight(), 300);

    TDriver d;
    for (const char* text : {"Bardzo długi przycisk", "Drugi długi przycisk", "Trzeci długi przycisk"})
        bar.Add(text, text, 0);
    d.Then([&](TForm&) {
        EXPECT_NE(bar.GetButtonWidget(bar.ButtonByName("Bardzo długi przycisk")), nullptr);
        EXPECT_EQ(bar.GetButtonWidget(bar.ButtonByName("Trzeci długi przycisk")), nullptr);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Controls, AParentOnlyShowsAndTheOwnerFrees)
{
    const auto form = New<TFmEmpty>();
    auto* panel = new TSLVPanel(form.get(), form.get());
    auto& edit = Put<TSLVEdit>(*form, *panel, 10, 10, 100, 22);
    edit.SetText("zostaje");
    edit.SetFocus();
    delete panel;
    EXPECT_EQ(form->GetActiveControl(), nullptr);
    EXPECT_EQ(edit.GetParent(), nullptr);
    EXPECT_EQ(edit.GetText(), "zostaje");
}

TEST(Controls, MayGoWithTheFocusInside)
{
    TDriver d;
    const auto form = New<TFmEmpty>();
    auto* pages = new TPageControl(form.get(), form.get());
    auto& edit = Put<TSLVEdit>(*form, *new TTabSheet(form.get(), pages), 0, 0, 50, 20);
    d.Then([&](TForm&) {
        edit.SetFocus();
        delete pages;
        EXPECT_EQ(form->GetActiveControl(), nullptr);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

TEST(Controls, MayGoInTheirOwnEvents)
{
    const auto form = New<TFmPerson>();
    auto* button = new TSLVSpeedButton(form.get(), form.get());
    auto kept = std::make_shared<int>();
    const std::weak_ptr<int> watched = kept;
    bool alive = false;
    button->OnClick = [button, &watched, &alive, kept = std::move(kept)](TObject*) {
        delete button;
        alive = !watched.expired();                 // what the handler holds
    };
    button->Click();
    EXPECT_TRUE(alive);
}
