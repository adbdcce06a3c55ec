#include "platform/vcl/example.h"
#include "tollib/TMThread.h"

static AnsiString PlaceOf(const TControl& control)
{
    AnsiString text;
    for (int length : {control.GetLeft(), control.GetTop(), control.GetWidth(), control.GetHeight()})
        text += (text.IsEmpty() ? AnsiString() : AnsiString(",")) + ToText(length);
    return text;
}

TEST(Forms, PhasesRunOnTheWholeObjectAndScalingComesBeforeItsOwnCode)
{
    EXPECT_EQ(New<TFmPerson>(13)->Log, "design, look 320, construct 320, after 320");
    EXPECT_EQ(New<TFmPerson>(16)->Log, "design, may scale 320, look 394, construct 394, after 394");
    EXPECT_THROW(TFmPerson().ShowModal(), Exception);
}

TEST(Forms, LiveOnTheMainThreadOnly)
{
    TDriver d;
    TMThread thread;
    thread.OnProcedure = [](TMThread*) { New<TFmPerson>(); };
    thread.SetAlive(true);
    thread.Join();
    EXPECT_THROW(std::rethrow_exception(thread.GetError()), Exception);
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Forms, ScalingBackRestoresEveryPixel)
{
    const auto form = New<TFmPerson>(16);
    EXPECT_EQ(PlaceOf(*form->Age), "12,49,246,28");
    form->ChangeScale(13, 16);
    EXPECT_EQ(PlaceOf(*form->Age), "10,40,200,23");
    EXPECT_EQ(PlaceOf(*form->Panel), "10,70,220,70");
    EXPECT_EQ(form->GetFont().Height, 13);
}

TEST(Forms, AnchorsKeepTheDistanceOfTheDesign)
{
    const auto form = New<TFmPerson>();
    form->SetClientSize(400, 200);
    EXPECT_EQ(PlaceOf(*form->Age), "10,0,280,23");
    EXPECT_EQ(form->StatBar->GetTop() + form->StatBar->GetHeight(), 200);
    for (int i = 0; i < 50; i++)
        form->SetClientSize(300 + i, 201 + i);      // no rounding adds up
    form->SetClientSize(320, 240);
    EXPECT_EQ(PlaceOf(*form->Age), "10,40,200,23");
}

TEST(Forms, FollowTheUserWhoMovesAndSizesTheWindow)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    form->SetBorderStyle(bsSizeable);
    form->SetBounds(100, 50, 320, 240);
    int sizes = 0;
    form->OnResize = [&](TObject*) { sizes++; };
    d.Then([&](TForm&) { TDriver::Drag(*form, 70, 80, 400, 240); }).Then([&](TForm&) { form->SetModalResult(mrOk); });
    form->ShowModal();
    EXPECT_EQ(PlaceOf(*form), "70,80,400,240");
    EXPECT_EQ(PlaceOf(*form->Age), "10,40,280,23");
    EXPECT_EQ(sizes, 1);
}

// The whole road of a key: status bar, focused control, embedded form, open list.
TEST(Keys, TakeTheRoadThroughTheStatusBar)
{
    TDriver d;
    const auto form = New<TFmPerson>(), question = New<TFmPerson>();
    auto& f = *form;
    d.Then([&](TForm&) {
        EXPECT_EQ(f.GetActiveControl(), f.Name);
        d.Type("Żółw Ola 7");
        EXPECT_EQ(f.Name->GetText(), "Żółw Ola 7");
        d.Key(vkDown);
        EXPECT_EQ(f.GetActiveControl(), f.Age);
        d.Key(vkReturn);
        EXPECT_EQ(f.GetActiveControl(), f.Inner->City);
        d.Key(vkF5);
        EXPECT_EQ(f.Presses, 1);                    // a hidden button, from inside the embedded form
        d.Key(vkTab);
        d.Key(vkTab | scCtrl);
        EXPECT_EQ(f.GetActiveControl(), f.Inner->Code);
        d.Key(vkTab);
        EXPECT_EQ(f.GetActiveControl(), f.Kind);
        d.Key(vkF4);
        EXPECT_FALSE(f.Kind->GetDroppedDown());     // it would open the list, but the form uses it up
        f.Kind->SetDroppedDown(true);
    }).Then([&](TForm&) {
        d.Key(vkDown);
        d.Key(vkF5);
        EXPECT_EQ(f.Presses, 1);
        f.Kind->OnChange = [&](TObject*) { question->ShowModal(); };
        d.Key(vkReturn);
        EXPECT_FALSE(f.Kind->GetDroppedDown());
        EXPECT_EQ(f.Kind->GetItemIndex(), 0);
        EXPECT_EQ(f.GetActiveControl(), f.Kind);
        f.Kind->SetDroppedDown(true);
    }).Then([&](TForm&) { d.Key(vkF2); }).Then([&](TForm&) {
        d.Key(vkEscape);                            // belongs to the list, not to the dialog
        EXPECT_FALSE(f.Kind->GetDroppedDown());
        EXPECT_EQ(f.GetModalResult(), mrNone);
        f.Kind->SetDroppedDown(true);
    }).Then([&](TForm&) {
        d.Key(vkTab);
        EXPECT_FALSE(f.Kind->GetDroppedDown());
        EXPECT_EQ(f.GetActiveControl(), f.Name);
        f.StatBar->ButtonByName("OK").SetEnabled(false);
        d.Key(vkF2);
        EXPECT_EQ(f.GetModalResult(), mrNone);
        f.StatBar->ButtonByName("OK").SetEnabled(true);
        d.Key(vkF2);
    });
    EXPECT_EQ(f.ShowModal(), mrOk);
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Keys, OfAnotherAlphabetAreKnownByTheirPlace)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    auto& f = *form;
    f.StatBar->Add("F5", "", 'N', false);
    constexpr unsigned n = 57, b = 56;              // a Ukrainian keyboard types "т" and "и" there
    d.Then([&](TForm&) {
        d.Foreign("т", n);                          // typed, though the shop's texts can't keep it
        EXPECT_EQ(f.Presses, 0);
        f.Name->SetReadOnly(true);
        d.Foreign("т", n);
        EXPECT_EQ(f.Presses, 1);
        d.Foreign("и", b, true);
        d.Key(vkEscape);
    });
    f.ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{"boom"});
}

// Also when a window opens before they have arrived.
TEST(Keys, ThatWaitAreDroppedAndLaterOnesCount)
{
    TDriver d;
    const auto form = New<TFmPerson>(), opened = New<TFmPerson>();
    d.Then([&](TForm&) {
         d.TypeAhead("a");
         Application.DropInput();
         EXPECT_EQ(opened->ShowModal(), mrOk);
     })
        .Wait(600)
        .Then([&](TForm& top) {
            EXPECT_EQ(&top, opened.get());
            d.Key(vkF2);
        })
        .Then([&](TForm&) { d.Key(vkF2); });
    EXPECT_EQ(form->ShowModal(), mrOk);
    EXPECT_EQ(form->Name->GetText(), "");
}

TEST(Keys, AreUsedUpByAnErrorAlsoBehindAWindow)
{
    TDriver d;
    const auto form = New<TFmPerson>(), above = New<TFmPerson>();
    form->Name->OnKeyDown = [&](TObject*, TShortCut&) {
        above->ShowModal();
        throw Exception("Nie ma takiej osoby");
    };
    d.Then([&](TForm&) {
        d.Type("a");
        EXPECT_EQ(form->Name->GetText(), "");
        form->SetModalResult(mrOk);
    }).Then([&](TForm&) {
        d.Type("b");
        above->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{"Nie ma takiej osoby"});
}

// A list tells later that it has closed: when the window that its entry opens is just being shown.
TEST(ModalLoop, AWindowMayGoBeforeItIsSeen)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    auto next = New<TFmPerson>();
    int result = mrNone;
    form->Kind->OnChange = [&](TObject*) { result = next->ShowModal(); };
    form->Kind->OnCloseUp = [&](TObject*) { next.reset(); };
    d.Then([&](TForm&) {
        form->Kind->SetDroppedDown(true);
        d.Pick("b");
        EXPECT_EQ(result, mrCancel);
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
}

// What the next window gets of "12", typed while it is being made or while the one before it is saved.
TEST(Keys, TypedAheadAreForTheNextWindowUnlessItAsksSomething)
{
    using TChange = void (*)(TFmPerson& form);
    const TChange none = [](TFmPerson&) {}, message = [](TFmPerson& form) { form.IsMessage = true; },
                  password = [](TFmPerson& form) { form.Age->SetPassword(true); };
    const struct { TChange First, Next; const char *Made, *Saved; } cases[] = {
        {none, none, "12", "12"}, {none, message, "", ""}, {none, password, "", ""}, {password, none, "", ""},
    };
    for (const auto& c : cases) {
        TDriver d;
        const auto first = New<TFmPerson>(), next = New<TFmPerson>();
        c.First(*first);
        c.Next(*next);
        const auto show = [&] {
            next->Name->SetText("");
            d.Then([&](TForm&) { next->SetModalResult(mrOk); });
            next->ShowModal();
            return next->Name->GetText();
        };
        d.Then([&](TForm&) {
            d.TypeAhead("12");
            EXPECT_EQ(show(), c.Made) << &c - cases;
            first->SetModalResult(mrOk);
            d.Type("1");                            // handed out with the key that has closed it
            d.TypeAhead("2");
        });
        first->ShowModal();
        EXPECT_EQ(first->Name->GetText(), "") << &c - cases;
        EXPECT_EQ(show(), c.Saved) << &c - cases;
    }
}

// What a window gets of keys that were pressed while it was being made. The last one is opened by a click.
TEST(Keys, PressedAgainTypeButCommandOnlyWithWhatFollows)
{
    const struct { const char *First, *Ahead, *Text; } cases[] = {
        {"2", "23", "23"}, {" ", " 4", " 4"}, {" ", " ", ""}, {nullptr, " ", " "},
    };
    for (const auto& c : cases) {
        TDriver d;
        const auto form = New<TFmPerson>(), next = New<TFmPerson>();
        TSLVCheckBox box(nullptr, form.get());
        box.SetBounds(220, 10, 90, 17);
        const auto open = [&] {
            d.TypeAhead(c.Ahead);
            d.Wait(300).Then([&](TForm&) { next->SetModalResult(mrOk); });
            next->ShowModal();
        };
        form->Name->OnKeyPress = [&](TObject*, unsigned char& key) {
            key = 0;
            open();
        };
        box.OnClick = [&](TObject*) { open(); };
        d.Then([&](TForm&) {
            if (c.Ahead[0] == ' ')
                box.SetFocus();
            c.First ? d.Type(c.First) : d.Click(box);
            form->SetModalResult(mrOk);
        });
        form->ShowModal();
        EXPECT_EQ(next->Name->GetText(), c.Text) << &c - cases;
    }
}

TEST(Taps, BeforeTheirWindowMoveNoFocusInTheOldOne)
{
    TDriver d;
    const auto form = New<TFmPerson>(), next = New<TFmPerson>();
    TListBox list(nullptr, form.get());
    list.SetBounds(220, 10, 90, 40);
    d.Then([&](TForm&) {
        d.TapAhead(list);
        d.Then([&](TForm&) { next->SetModalResult(mrOk); });
        next->ShowModal();
        EXPECT_EQ(form->GetActiveControl(), form->Name);
        d.TapAhead(list);
        d.Then([&](TForm&) {
            EXPECT_EQ(form->GetActiveControl(), &list);
            form->SetModalResult(mrOk);
        });
    });
    form->ShowModal();
}

// Half of a number would be stored as a whole one.
TEST(Keys, OfATextAreNotForAWindowThatATimerOpensMeanwhile)
{
    TDriver d;
    const auto form = New<TFmPerson>(), opened = New<TFmPerson>();
    TTimer timer(nullptr);
    timer.SetInterval(100);
    timer.OnTimer = [&](TObject*) {
        timer.SetEnabled(false);
        opened->ShowModal();
        form->SetModalResult(mrOk);
    };
    d.Then([&](TForm&) {
        d.Type("17");
        timer.SetEnabled(true);
    });
    d.Wait(400).Then([&](TForm&) { d.Type("2"); }).Wait(400).Then([&](TForm&) {
        d.Key('K' | scShift);                       // Shift begins no new text
        d.Type("14");
        d.Key(vkF2);
    });
    d.Wait(600).Then([&](TForm&) {
        d.Type("5");
        d.Key(vkF2);
    });
    form->ShowModal();
    EXPECT_EQ(form->Name->GetText(), "17");
    EXPECT_EQ(opened->Name->GetText(), "5");
}

// Somebody writes a letter, and hasn't looked: the rest of it is no answer.
TEST(Keys, ForAnotherProgramAreNotForAWindowThatATimerOpensMeanwhile)
{
    TDriver d;
    const auto form = New<TFmPerson>(), opened = New<TFmPerson>();
    TTimer timer(nullptr);
    timer.SetInterval(100);
    timer.OnTimer = [&](TObject*) {
        timer.SetEnabled(false);
        TDriver::LeaveProgram();
        opened->ShowModal();
        form->SetModalResult(mrOk);
    };
    d.Then([&](TForm&) { timer.SetEnabled(true); }).Wait(300).Then([&](TForm&) {
        d.Type("14");
        d.Key(vkF2);
    });
    d.Wait(600).Then([&](TForm&) {
        d.Type("5");
        d.Key(vkF2);
    });
    form->ShowModal();
    EXPECT_EQ(opened->Name->GetText(), "5");
}

TEST(Keys, AreForAWindowThatAKeyOpensByATimer)
{
    TDriver d;
    const auto form = New<TFmPerson>(), opened = New<TFmPerson>();
    TTimer timer(nullptr);
    timer.OnTimer = [&](TObject*) {
        timer.SetEnabled(false);
        opened->ShowModal();
        form->SetModalResult(mrOk);
    };
    timer.SetInterval(10);
    form->Name->OnKeyPress = [&](TObject*, unsigned char& key) {
        key = 0;
        timer.SetEnabled(true);
    };
    d.Then([&](TForm&) { d.Type("1"); }).Wait(50).Then([&](TForm&) {
        d.Type("5");
        d.Key(vkF2);
    });
    form->ShowModal();
    EXPECT_EQ(opened->Name->GetText(), "5");
}

// What is typed at once after a message was answered counts, but not what may go on with a text typed there.
TEST(Keys, TypedOnBehindAWindowThatAsks)
{
    const struct { bool Password, Answered; const char *Behind, *Text; } cases[] = {
        {false, true, "3", "3"}, {false, false, "3", ""}, {true, true, "3", "3"}, {true, false, "3", ""},
        {true, true, "1K7", ""}, {true, true, "", ""},             // the password once more, or F2
    };
    for (const auto& c : cases) {
        TDriver d;
        const auto form = New<TFmPerson>(), asks = New<TFmPerson>();
        asks->IsMessage = !c.Password;
        asks->Age->SetPassword(c.Password);
        d.Then([&](TForm&) {
             asks->ShowModal();
             *c.Behind ? d.Type(c.Behind) : d.Keys({vkF2, vkF2});
             EXPECT_EQ(form->Name->GetText(), c.Text) << &c - cases;
             EXPECT_EQ(form->GetModalResult(), mrNone);
             form->SetModalResult(mrOk);
         }).Then([&](TForm&) {
            d.Type("1");
            d.Key('K' | scShift);
            c.Answered ? d.Key(vkF2) : asks->SetModalResult(mrOk);
        });
        form->ShowModal();
    }
}

TEST(Focus, ARefusedExitKeepsTheFocusHoweverItWasTried)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    auto& f = *form;
    d.Then([&](TForm&) {
        f.Age->SetFocus();
        d.Type("x");
        d.Key(vkTab);
        EXPECT_EQ(f.GetActiveControl(), f.Age);
        d.Click(*f.Kind);                           // the list must not open either
        EXPECT_EQ(f.GetActiveControl(), f.Age);
        EXPECT_FALSE(f.Kind->GetDroppedDown());
        d.Type("y");
        EXPECT_EQ(f.Age->GetText(), "y");           // in place of what was refused, as after Tab
        d.Key('B' | scCtrl);
        d.Click(f.StatBar->ButtonByName("Boom"));
        d.Key(vkEscape);
    });
    EXPECT_EQ(f.ShowModal(), mrCancel);
    EXPECT_EQ(d.Errors, (std::vector<AnsiString>{"Wiek musi być liczbą", "Wiek musi być liczbą", "boom", "boom"}));
}

TEST(Focus, APanelIsHiddenOrDisabledThoughAFieldOnItRefuses)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    auto& f = *form;
    TSLVSpeedButton button(nullptr, f.Panel);
    button.SetBounds(195, 0, 20, 20);
    int clicks = 0;
    button.OnClick = [&](TObject*) { clicks++; };
    f.Inner->City->OnExit = [](TObject*) { throw Exception("Nie ma takiego miasta"); };
    d.Then([&](TForm&) {
        for (const auto change : {&TControl::SetVisible, &TControl::SetEnabled}) {
            f.Inner->City->SetFocus();
            EXPECT_THROW((f.Panel->*change)(false), Exception);
            EXPECT_EQ(f.GetActiveControl(), f.Kind);
            d.Click(button);
            EXPECT_EQ(clicks, 0);
            (f.Panel->*change)(true);
        }
        d.Click(button);
        EXPECT_EQ(clicks, 1);
        d.Key(vkEscape);
    });
    f.ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Focus, AWindowOnTheWayTakesNothingFromTheClick)
{
    TDriver d;
    const auto form = New<TFmPerson>(), question = New<TFmPerson>();
    auto& f = *form;
    TSLVCheckBox check(nullptr, &f);
    check.SetBounds(220, 10, 90, 17);
    TMEditor number(nullptr, &f);
    number.SetBounds(220, 40, 90, 23);
    number.SetText("10");
    number.OnAcceptText = [&](TObject*, int, int, const AnsiString& text) {
        if (text == "77") {
            number.SetFocus();
            throw Exception("Za dużo");
        }
        number.SetText(text);
    };
    f.Name->OnExit = [&](TObject*) { question->ShowModal(); };
    const auto answer = [&](TForm&) { d.Click(question->StatBar->ButtonByName("OK")); };
    d.Then([&](TForm&) { d.Click(check); }).Then(answer).Then([&](TForm&) {
        EXPECT_TRUE(check.GetChecked());
        f.Name->SetFocus();
        d.Click(number);
    }).Then(answer).Then([&](TForm&) {
        f.Name->OnExit = nullptr;
        d.Type("77");                               // in place of the old number, as after Tab
        d.Key(vkTab);
        d.Type("5");
        number.HideEditorNoMove();
        EXPECT_EQ(number.GetText(), "5");
        d.Key(vkEscape);
    });
    f.ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{"Za dużo"});
}

TEST(Focus, GoesToWhatTheLeftControlHasOpened)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    auto& f = *form;
    f.Age->SetEnabled(false);
    f.Name->OnExit = [&](TObject*) {
        f.Panel->SetVisible(false);                 // with the control that was to be the next
        f.Age->SetEnabled(true);
    };
    d.Then([&](TForm&) {
        EXPECT_EQ(f.GetActiveControl(), f.Name);
        d.Key(vkTab);
        EXPECT_EQ(f.GetActiveControl(), f.Age);
        d.Key(vkEscape);
    });
    f.ShowModal();
}

TEST(ModalLoop, NestsAndAnErrorHandlerMayOpenAWindow)
{
    TDriver d;
    const auto outer = New<TFmPerson>(), inner = New<TFmPerson>();
    Application.OnException = [&](std::exception_ptr) { EXPECT_EQ(inner->ShowModal(), mrOk); };
    d.Then([&](TForm& form) {
        EXPECT_EQ(&form, outer.get());
        d.Key('B' | scCtrl);
    }).Then([&](TForm& form) {
        EXPECT_EQ(&form, inner.get());
        d.Key(vkF2);
    }).Then([&](TForm& form) {
        EXPECT_EQ(&form, outer.get());
        outer->OnCloseQuery = [](TObject*, bool& canClose) { canClose = false; };
        d.Close();
        EXPECT_EQ(outer->GetModalResult(), mrNone);
        outer->OnCloseQuery = nullptr;
        d.Close();
    });
    EXPECT_EQ(outer->ShowModal(), mrCancel);
}

TEST(ModalLoop, AResultSetBeforeItEndsItAtOnceButAnOldOneDoesNot)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    form->SetModalResult(7);
    EXPECT_EQ(form->ShowModal(), 7);
    d.Then([&](TForm&) { d.Key(vkF2); });
    EXPECT_EQ(form->ShowModal(), mrOk);
}

TEST(ModalLoop, WorkThatBeginsBelowALockClosesTheListOfItsWindow)
{
    TDriver d;
    const auto login = New<TFmPerson>(), work = New<TFmPerson>();
    work->ShowsWork = true;
    TTimer start(nullptr);
    start.OnTimer = [&](TObject*) {
        start.SetEnabled(false);
        work->ShowModal();
    };
    d.Then([&](TForm&) {
        login->Kind->SetFocus();
        d.Key(vkDown | scAlt);
        EXPECT_TRUE(login->Kind->GetDroppedDown());
        start.SetEnabled(true);
    }).Wait(2000).Then([&](TForm& form) {
        EXPECT_EQ(&form, work.get());
        EXPECT_FALSE(login->Kind->GetDroppedDown());
        work->SetModalResult(mrOk);
    }).Then([&](TForm&) { login->SetModalResult(mrOk); });
    Application.SetLock(TApplication::lkPassword);
    Application.Ask([&] { login->ShowModal(); });
    Application.SetLock(TApplication::lkOpen);
}

TEST(Time, GoesStraightToTheNextTimerInsideEveryLoop)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    const uint32_t start = Ticks();
    int left = 30, gone = 0;
    TTimer countdown(form.get());
    countdown.OnTimer = [&](TObject*) {
        if (--left == 0)
            form->SetModalResult(7);
    };
    countdown.SetEnabled(true);
    auto* once = new TTimer(form.get());
    once->OnTimer = [&gone, once](TObject*) {
        gone++;
        delete once;
    };
    once->SetEnabled(true);
    d.Wait(10'500).Then([&](TForm&) { EXPECT_EQ(left, 20); });
    EXPECT_EQ(form->ShowModal(), 7);
    EXPECT_EQ(gone, 1);
    EXPECT_EQ(Ticks() - start, 30'000u);
}

// The thread takes exactly its two seconds, and the window sees the end at its next tick.
TEST(Time, AWaitingWindowAndAWorkingThreadShareIt)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    const uint32_t start = Ticks();
    uint32_t worked = 0;
    TMThread thread;
    thread.OnProcedure = [&](TMThread*) {
        for (int i = 0; i < 40; i++)
            Pause(50);
        worked = Ticks() - start;
    };
    TTimer watch(form.get());
    watch.SetInterval(150);
    watch.OnTimer = [&](TObject*) {
        if (!thread.GetAlive())
            form->SetModalResult(mrOk);
    };
    watch.SetEnabled(true);
    thread.SetAlive(true);
    EXPECT_EQ(form->ShowModal(), mrOk);
    EXPECT_EQ(worked, 2000u);
    EXPECT_EQ(Ticks() - start, 2100u);
    thread.SetAlive(true);                          // waited for when it is destroyed, asleep or not
}

TEST(Time, AForgottenWindowFailsTheTest)
{
    TDriver d;
    const auto form = New<TFmPerson>();
    EXPECT_THROW(form->ShowModal(), Exception);
    EXPECT_EQ(Application.GetModalFormCount(), 0);
}

TEST(Fonts, AreAsWideOnEveryMachine)
{
    EXPECT_EQ(TextWidth({}, "iiii"), 12);
    EXPECT_EQ(TextWidth({}, "WWWW"), 48);
    EXPECT_EQ(TextWidth({}, "Zażółć gęślą jaźń"), 102);
}
