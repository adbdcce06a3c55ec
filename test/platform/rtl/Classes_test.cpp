#include "rtl/Classes.h"

#include "rtl/Exceptions.h"
#include "wsparcie/wsparcie.h"

namespace {

AnsiString freed;

class TPart : public TComponent {
    RTL_CLASS(TPart, TComponent)
    TPart(TComponent* owner, const char* name) : TComponent(owner) { SetName(name); }
    ~TPart() override { freed += GetName(); }
};

AnsiString Entries(const TStringList& list)
{
    AnsiString text;
    for (const AnsiString& line : list)
        text += line + "|";
    return text;
}

}

TEST(Classes, OwnerFreesItsComponentsLastToFirst)
{
    freed = "";
    {
        TComponent form(nullptr);
        new TPart(&form, "a");
        TPart* const b = new TPart(&form, "b");
        new TPart(&form, "c");
        EXPECT_EQ(b, form.FindComponent("B"));
        delete b;
        EXPECT_EQ(2, form.GetComponentCount());
        EXPECT_THROW(form.GetComponents(2), EIndex);
    }
    EXPECT_EQ(AnsiString("bca"), freed);
}

TEST(Classes, KnowTheirAncestors)
{
    const TPart part(nullptr, "");
    EXPECT_TRUE(IsNameOfObjectParentClass(&part, "tpart", true));
    EXPECT_TRUE(IsNameOfObjectParentClass(&part, "TComponent", false));
    EXPECT_FALSE(IsNameOfObjectParentClass(&part, "tcomponent", false));
    EXPECT_FALSE(IsNameOfObjectParentClass(nullptr, "TObject", true));
}

TEST(TStringList, ReadsAndWritesLines)
{
    TStringList list;
    list.SetText("jeden\r\ndwa\n\nx=1=2\rtrzy");
    EXPECT_EQ(AnsiString("jeden|dwa||x=1=2|trzy|"), Entries(list));
    EXPECT_EQ(AnsiString("x/1=2"), list.GetName(3) + "/" + list.GetValue(3));
    EXPECT_EQ(AnsiString("jeden\r\ndwa\r\n\r\nx=1=2\r\ntrzy\r\n"), list.GetText());
    EXPECT_THROW(list[5], EIndex);
    EXPECT_THROW(list.Insert(6, ""), EIndex);
    EXPECT_EQ(1, list.IndexOf("DWA"));
    list.Sort();
    int place = 0;
    EXPECT_TRUE(list.Find("Jeden", place));
    EXPECT_EQ(2, place);
    EXPECT_FALSE(list.Find("żaba", place));
    EXPECT_EQ(5, place);
}

TEST(TStringList, SplitsDelimitedTexts)
{
    const struct { const char *text, *entries; } cases[] = {
        {"a;b c\t\td", "a|b|c|d|"}, {"a;;b;", "a||b||"}, {";", "||"}, {"", ""}, {" ", ""},
        {R"("a b";"say ""hi""";"")", R"(a b|say "hi"||)"}, {" a ; b ", "a|b|"}, {R"("open; end)", "open; end|"},
    };
    TStringList list, again;
    list.SetDelimiter(';');
    again.SetDelimiter(';');
    for (const auto& c : cases) {
        list.SetDelimitedText(c.text);
        EXPECT_EQ(AnsiString(c.entries), Entries(list)) << c.text;
        again.SetDelimitedText(list.GetDelimitedText());
        EXPECT_EQ(AnsiString(c.entries), Entries(again)) << c.text;
    }
}
