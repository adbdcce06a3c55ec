#include "tollib/TxTools.h"

#include "wsparcie/wsparcie.h"

TEST(TxTools, SearchesAndCompares)
{
    const TxTools text("Zażółć GĘŚLĄ jaźń");
    EXPECT_EQ(7, text.FindStr("gęślą", true));
    EXPECT_EQ(-1, text.FindStr("gęślą", false));
    EXPECT_EQ(-1, text.FindStr("GĘŚLĄ", false, 8));
    EXPECT_EQ(-1, text.FindStr("", true));
    EXPECT_EQ(6, text.FindChar(' '));
    EXPECT_EQ(12, text.FindChar(' ', 7));
    EXPECT_EQ(2, text.FindAnyChar("żź"));
    EXPECT_EQ(1, text.FindAnyOtherChar("ZŻ"));
    EXPECT_EQ(-1, text.FindChar('Z', 99));

    EXPECT_EQ(0, TxTools("ŁÓDŹ").Compare("łódź", true));
    EXPECT_NE(0, TxTools("ŁÓDŹ").Compare("łódź", false));
    EXPECT_LT(TxTools("ćma").Compare("dom", true), 0);
    EXPECT_EQ(0, TxTools("select *").NCompare("SELECT TOP", 6, true));
    EXPECT_NE(0, TxTools("sel").NCompare("sel", 6, true));
    EXPECT_EQ(0, TxTools("a where b").NCompareFrom(2, "WHERE", 5, true));
}

TEST(TxTools, ChangesTheTextInPlace)
{
    const struct { const char* before; void (*change)(TxTools&); const char* after; } cases[] = {
        {"a-b-c",   [](TxTools& t) { t.DelChars('-'); },               "abc"},
        {"1 234,5", [](TxTools& t) { t.DelAnyChar(" ,"); },            "12345"},
        {"NIP 12-3", [](TxTools& t) { t.DelAnyOtherChar("0123456789"); }, "123"},
        {"abcdef",  [](TxTools& t) { t.DelCharsFrom(4, 99); },         "abcd"},
        {"abc",     [](TxTools& t) { t.InsChar(1, '|'); },             "a|bc"},
        {"7",       [](TxTools& t) { t.PadLeft('0', 3, 0); },          "007"},
        {"1234",    [](TxTools& t) { t.PadLeft('0', 3, 0); },          "1234"},
        {"ab",      [](TxTools& t) { t.PadRight('.', 4); },            "ab.."},
        {"aAa",     [](TxTools& t) { t.Str2Str("a", "aa", true); },    "aaaaaa"},
        {"aAa",     [](TxTools& t) { t.Str2Str("a", "", false); },     "A"},
    };
    for (const auto& c : cases) {
        TxTools text(c.before);
        c.change(text);
        EXPECT_EQ(AnsiString(c.after), text.GetText()) << c.before;
    }
    EXPECT_EQ(AnsiString("ACELNOSZZ acelnoszz ü"), TxTools("ĄĆĘŁŃÓŚŹŻ ąćęłńóśźż ü").NoPl());
}

TEST(TxTools, EmptyWordsCount)
{
    const struct { const char* text; int fields; const char *word0, *word2; } cases[] = {
        {"7.9.67.130", 4, "7", "67"}, {"a..c.", 4, "a", "c"}, {"\"a.b\"", 2, "\"a", ""}, {".", 2, "", ""}, {"", 0, "", ""},
    };
    for (const auto& c : cases) {
        TStringList list;
        list.Add("old");
        const TxTools text(c.text);
        text.ParseLineFields(list, '.');
        EXPECT_EQ(c.fields, list.GetCount()) << c.text;
        EXPECT_EQ(AnsiString(c.word0), text.SelectWord(0, '.')) << c.text;
        EXPECT_EQ(AnsiString(c.word2), text.SelectWord(2, '.')) << c.text;
    }
}

TEST(TxTools, WritesSqlLiterals)
{
    const struct { const char* text; int limit, style; const char* literal; } cases[] = {
        {"O'Neil", -1, 1, "'O''Neil'"},
        {"O'Neil", 2, 1, "'O'''"},                  // cut before the apostrophe is doubled
        {R"(C:\Kasy\)", -1, 1, R"('C:\Kasy\')"},
        {R"(C:\Kasy\)", -1, 2, R"('C:\\Kasy\\')"},
        {R"(\')", -1, 2, R"('\\''')"},
        {R"(\')", -1, 3, R"('\''')"},
        {"", -1, 1, "''"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(AnsiString(c.literal), TxTools(c.text).ToDBField(c.limit, c.style)) << c.text;
}

TEST(TxTools, MessageBoxAsksTheHookOrTakesTheDefault)
{
    const struct { int flags, answer; } cases[] = {
        {MB_OK, IDOK}, {MB_OKCANCEL | MB_DEFBUTTON2, IDCANCEL}, {MB_YESNO | MB_ICONQUESTION, IDYES},
        {MB_YESNO | MB_DEFBUTTON2, IDNO}, {MB_YESNOCANCEL | MB_DEFBUTTON3, IDCANCEL},
        {MB_ABORTRETRYIGNORE, IDABORT}, {MB_ABORTRETRYIGNORE | MB_DEFBUTTON3, IDIGNORE},
        {MB_RETRYCANCEL, IDRETRY}, {MB_RETRYCANCEL | MB_DEFBUTTON2, IDCANCEL},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.answer, TxTools::MsgBox("Usunąć?", "Towary", c.flags)) << c.flags;

    TxTools::OnMsgBox = [](int& result, const AnsiString& text, const AnsiString&, int) {
        result = text == "Usunąć?" ? IDNO : IDYES;
    };
    EXPECT_EQ(IDNO, TxTools::MsgBox("Usunąć?", "Towary", MB_YESNO));
    TxTools::OnMsgBox = nullptr;
}
