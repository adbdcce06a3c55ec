#include "tollib/TxfTools.h"

#include "wsparcie/wsparcie.h"

TEST(TxfTools, RoundsByTheDecimalNotation)
{
    const struct { double number; int decimals; double rounded; const char* forPeople; } cases[] = {
        {1.005, 2, 1.01, "1,01"},     {-1.005, 2, -1.01, "-1,01"}, {2.675, 2, 2.68, "2,68"}, {0.5, 0, 1, "1"},
        {1.0049999, 2, 1, "1"},       {99.995, 2, 100, "100"},     {9.5, 0, 10, "10"},       {120, 2, 120, "120"},
        {-0.004, 2, 0, "0"},          {1234567.891, 1, 1234567.9, "1234567,9"},              {1e15, 2, 1e15, "1000000000000000"},
        {0.1 + 0.2, 4, 0.3, "0,3"},   {1e-7, 8, 1e-7, "0,0000001"},
        {0.375 * 0.6, 2, 0.23, "0,23"}, {-0.015 * 11, 2, -0.17, "-0,17"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.rounded, TxfTools(c.number).Round(c.decimals)) << c.number;
        EXPECT_EQ(c.rounded, TxfTools(c.number).RoundUp(c.decimals)) << c.number;
        EXPECT_EQ(AnsiString(c.forPeople), TxfTools(c.number).ToString(0, c.decimals));
    }
}

TEST(TxfTools, MachinesReadBackTheSameNumber)
{
    EXPECT_EQ(AnsiString("12.35"), TxfTools(12.3456).ToDBField(0, 2));
    for (const double number : {0.1 + 0.2, -1.0 / 3, 1e22, 5e-324, 123456789.123456789, 0.0}) {
        const AnsiString text = TxfTools(number).ToString(1, 10);
        TxfTools back;
        EXPECT_TRUE(back.FromString(text, 10, false)) << text.Utf8();
        EXPECT_EQ(number, back.Value()) << text.Utf8();
        EXPECT_EQ(-1, text.Find("e")) << text.Utf8();
    }
}

TEST(TxfTools, ReadsNumbers)
{
    const struct { const char* text; bool ok; double number; } cases[] = {
        {" 12,50 ", true, 12.5}, {"-0.25", true, -0.25}, {"+7", true, 7}, {".5", true, 0.5}, {"5,", true, 5},
        {"", false, 0}, {"-", false, 0}, {"1.2.3", false, 0}, {"1 000", false, 0}, {"12zł", false, 0},
        {"1e3", false, 0}, {"inf", false, 0}, {"nan", false, 0}, {"+-5", false, 0}, {"0x10", false, 0},
    };
    for (const auto& c : cases) {
        TxfTools number(99);
        EXPECT_EQ(c.ok, number.FromDBField(c.text)) << c.text;
        EXPECT_EQ(c.number, number.Value()) << c.text;
    }
}
