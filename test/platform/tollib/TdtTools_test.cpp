#include "tollib/TdtTools.h"

#include "rtl/Exceptions.h"
#include "wsparcie/wsparcie.h"

namespace {

TDateTime Read(const AnsiString& text, int form = 13)
{
    TdtTools date;
    date.FromString(text, form);
    return date.Value();
}

}

TEST(TdtTools, WritesTheFiveForms)
{
    const TDateTime date = FromParts({2024, 2, 29, 7, 5, 9, 40});
    const struct { int form; const char* text; } cases[] = {
        {1, "2024-02-29"}, {4, "07:05"}, {7, "2024-02-29 07:05:09"}, {10, "2024-02-29 07:05:09.040"}, {13, "20240229070509"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(AnsiString(c.text), TdtTools(date).ToString(c.form)) << c.form;
    EXPECT_EQ(AnsiString("'2024-02-29 00:00:00'"), TdtTools(DateOf(date)).ToDBField(10));
}

TEST(TdtTools, ReadsThemBack)
{
    const struct { const char* text; int form; TDateParts parts; } cases[] = {
        {"2024-02-29",              1,  {2024, 2, 29}},
        {"20240229",                13, {2024, 2, 29}},
        {" '2024-02-29 07:05' ",    7,  {2024, 2, 29, 7, 5}},
        {"2024-02-29T07:05:09",     7,  {2024, 2, 29, 7, 5, 9}},
        {"2024-02-29 07:05:09.5",   10, {2024, 2, 29, 7, 5, 9, 500}},
        {"2024-02-29 07:05:09.123456+02", 10, {2024, 2, 29, 7, 5, 9, 123}},
        {"2024-02-29 07:05:09-03:30", 10, {2024, 2, 29, 7, 5, 9}},
        {"20240229070509",          13, {2024, 2, 29, 7, 5, 9}},
        {"07:05",                   4,  {1899, 12, 30, 7, 5}},
        {"23:59:58",                4,  {1899, 12, 30, 23, 59, 58}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FromParts(c.parts), Read(c.text, c.form)) << c.text;

    for (const double date : {0.0, 1.0 / 3, 45351.999988, 2958465.5, 36526 + 0.1})      // what was written reads back the same
        EXPECT_EQ(TdtTools(date).ToString(13), TdtTools(Read(TdtTools(date).ToString(13))).ToString(13));
}

TEST(TdtTools, RefusesWhatIsNoDate)
{
    const struct { const char* text; int form; } cases[] = {
        {"", 13}, {"2024", 1}, {"2024-2-9", 1}, {"2023-02-29", 1}, {"0000-00-00", 10}, {"2024-13-01", 1}, {"wczoraj", 7},
        {"2024-02-29 24:00", 7}, {"20240229070", 13}, {"2024022907050", 13}, {"2024-02-29 07:05:09+dwa", 10},
        {"", 4}, {"7:05", 4}, {"24:00", 4}, {"12:60", 4}, {"20240229", 4},
    };
    for (const auto& c : cases)
        EXPECT_THROW(Read(c.text, c.form), EConvert) << c.text;
}

TEST(TdtTools, NamesDaysAndMonths)
{
    const TdtTools date(FromParts({2024, 1, 1, 23}));
    EXPECT_EQ(AnsiString("poniedziałek"), date.ToDayOfWeekNamePl(true));
    EXPECT_EQ(AnsiString("styczeń"), date.ToMonthNamePl(true));
    EXPECT_EQ(AnsiString("piątek"), TdtTools(-1).ToDayOfWeekNamePl(true));
    EXPECT_EQ(0, date.CompareDate(FromParts({2024, 1, 1, 2})));
    EXPECT_LT(date.CompareDate(FromParts({2024, 1, 2})), 0);
}
