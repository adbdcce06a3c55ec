#include "rtl/AnsiString.h"

#include <algorithm>

#include "rtl/Exceptions.h"
#include "wsparcie/wsparcie.h"

TEST(AnsiString, ConvertsBothWays)
{
    std::string all;
    for (int c = 1; c < 256; c++)
        all += static_cast<char>(c);
    const AnsiString text = AnsiString::FromBytes(all);
    EXPECT_EQ(text, AnsiString(std::string_view(text.Utf8())));

    const struct { const char *utf8, *bytes; } cases[] = {
        {"Łódź €", "\xA3\xF3\x64\x9F \x80"}, {"日本 漢", "?? ?"}, {"a\xC5", "a?"}, {"\xFF\x80z", "??z"},
        {"\xC0\xA7", "??"}, {"\xE0\x80\xA7", "?"},          // an apostrophe in disguise
        {"\xF0\x9F\x98\x80!", "?!"}, {nullptr, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.bytes, AnsiString(c.utf8).Bytes());
}

TEST(AnsiString, CutsWhatLiesBeyondTheEnd)
{
    AnsiString text("Sklep");
    EXPECT_EQ(AnsiString("ep"), text.Substring(3, 99));
    EXPECT_EQ(AnsiString(""), text.Substring(9));
    EXPECT_EQ(AnsiString("Sk"), text.Substring(-4, 2));
    EXPECT_EQ(0, text[5] + text[-1]);
    text.Insert(99, "y");
    text.Delete(0, 1);
    text.Delete(50);
    text.SetChar(9, 'x');
    EXPECT_EQ(AnsiString("klepy"), text);
    EXPECT_EQ(-1, text.Find("K"));
    EXPECT_EQ(-1, text.Find("", 2));
}

TEST(AnsiString, SortsAsADictionary)
{
    const char* const words[] = {"", "!", "7", "a", "ab", "ą", "Ć", "D", "łan", "Ło", "m", "ź", "Ż"};
    std::vector<AnsiString> sorted(std::begin(words), std::end(words));
    std::reverse(sorted.begin(), sorted.end());
    std::sort(sorted.begin(), sorted.end(), [](const AnsiString& a, const AnsiString& b) { return AnsiCompareText(a, b) < 0; });
    for (size_t i = 0; i < sorted.size(); i++)
        EXPECT_EQ(AnsiString(words[i]), sorted[i]);

    EXPECT_EQ(AnsiString("ZAŻÓŁĆ ŠŤ"), AnsiUpperCase("zażółć šť"));
    EXPECT_EQ(AnsiString("zażółć šť"), AnsiLowerCase("ZAŻÓŁĆ ŠŤ"));
    for (int a = 0; a < 256; a++)
        for (int b = 0; b < 256; b++) {
            const AnsiString x = AnsiString::OfChar(static_cast<unsigned char>(a)), y = AnsiString::OfChar(static_cast<unsigned char>(b));
            ASSERT_EQ(AnsiUpperCase(x) == AnsiUpperCase(y), AnsiCompareText(x, y) == 0) << a << " " << b;
        }
}

TEST(AnsiString, ReadsAndWritesIntegers)
{
    const struct { const char* text; int value; } good[] = {
        {" 42 ", 42}, {"+7", 7}, {"-2147483648", INT_MIN}, {"2147483647", INT_MAX}, {"007", 7},
    };
    for (const auto& c : good)
        EXPECT_EQ(c.value, ToInt(c.text)) << c.text;
    for (const char* text : {"", " ", "-", "+-1", "2147483648", "1.0", "1 2", "0x1F", "dwa"}) {
        EXPECT_THROW(ToInt(text), EConvert) << text;
        EXPECT_EQ(-5, ToInt(text, -5)) << text;
    }
    EXPECT_EQ(AnsiString("-007|12345|00FF"), ToText(-7, 3) + "|" + ToText(12345, 3) + "|" + ToHex(255, 4));
}

TEST(AnsiString, WritesBytesAsDigits)
{
    AnsiString bytes;
    ASSERT_TRUE(FromHex(ToHex(AnsiString("ąż\\")), bytes));
    EXPECT_EQ(AnsiString("ąż\\"), bytes);
    for (const char* digits : {"A", "0G", "ABC", "-1", "0x12", " 1"})
        EXPECT_FALSE(FromHex(digits, bytes)) << digits;
}

TEST(AnsiString, ReplacesWithoutSearchingWhatWasPutIn)
{
    EXPECT_EQ(AnsiString("''''b"), Replace("''b", "'", "''"));
    EXPECT_EQ(AnsiString("ab"), Replace("ab", "", "x"));
    EXPECT_EQ(AnsiString("x TOP, top"), ReplaceFirst("Żółw TOP, top", "żóŁW", "x"));
    EXPECT_EQ(AnsiString("ab"), ReplaceFirst("ab", "", "x"));
    EXPECT_EQ(AnsiString("a\tb"), Trim(" \r\na\tb \t"));
}
