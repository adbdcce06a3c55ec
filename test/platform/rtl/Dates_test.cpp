#include "rtl/Dates.h"

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "wsparcie/wsparcie.h"

TEST(Dates, CountDaysFromTheirZero)
{
    EXPECT_EQ(0, FromParts({}));
    EXPECT_EQ(45351.25, FromParts({2024, 2, 29, 6}));
    EXPECT_EQ(-1.25, FromParts({1899, 12, 29, 6}));
    for (const TDateParts parts : {TDateParts{1, 1, 1}, TDateParts{1899, 12, 29, 18, 0, 1}, TDateParts{9999, 12, 31, 23, 59, 59, 999}}) {
        const TDateParts back = PartsOf(FromParts(parts));
        EXPECT_EQ(std::tuple(parts.Year, parts.Month, parts.Day, parts.Hour, parts.Second, parts.Millisecond),
                  std::tuple(back.Year, back.Month, back.Day, back.Hour, back.Second, back.Millisecond));
    }
    for (const TDateParts parts : {TDateParts{2023, 2, 29}, TDateParts{2024, 13, 1}, TDateParts{2024, 257, 1}, TDateParts{2024, 1, 1, 24}})
        EXPECT_THROW(FromParts(parts), EConvert);
    EXPECT_THROW(PartsOf(1e9), EConvert);
}

TEST(Dates, TenSecondsStayTen)
{
    const TDateTime start = FromParts({2024, 3, 30, 23, 59, 55});
    EXPECT_EQ(10, SecondsBetween(start, start + Seconds(10)));
    EXPECT_EQ(9, SecondsBetween(start + Seconds(9.999), start));
    EXPECT_EQ(2 * 86400 + 60, SecondsBetween(start, start + 2 + Minutes(1)));
    EXPECT_EQ(5, PartsOf(start + Seconds(10)).Second);

    TDateTime midnight = FromParts({2026, 3, 1, 8});
    for (int i = 0; i < 16; i++)
        midnight += Minutes(60);        // falls short of the next day by a rounding error
    EXPECT_EQ(FromParts({2026, 3, 2}), DateOf(midnight));
    EXPECT_EQ(0, TimeOf(midnight));
}

TEST(Dates, FollowTheClockThatIsSet)
{
    TSubstitute now(Seams::Now, [] { return FromParts({2024, 2, 29, 18}); });
    EXPECT_EQ(FromParts({2024, 2, 29}), Date());
    EXPECT_EQ(0.75, TimeOf(Now()));
}
