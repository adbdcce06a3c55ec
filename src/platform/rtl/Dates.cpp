#include "rtl/Dates.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <thread>

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"

inline namespace rtl {

namespace {

using namespace std::chrono;
constexpr long long dayLength = 86'400'000;
constexpr sys_days dayZero = year{1899} / 12 / 30;

// Before day zero the whole part counts backwards but the time of day still forwards.
long long Milliseconds(TDateTime date)
{
    const double days = std::trunc(date);
    return static_cast<long long>(days) * dayLength + std::llround(std::fabs(date - days) * dayLength);
}

TDateTime FromMilliseconds(long long count)
{
    const long long days = count >= 0 ? count / dayLength : -((-count + dayLength - 1) / dayLength);
    const double time = static_cast<double>(count - days * dayLength) / dayLength;
    return static_cast<double>(days) + (days < 0 ? -time : time);
}

// A sum of spans may fall short of midnight by less than the clock can tell.
TDateTime WholeMilliseconds(TDateTime date) { return FromMilliseconds(Milliseconds(date)); }

}

TDateParts PartsOf(TDateTime date)
{
    if (!(date > -693'594 && date < 2'958'466))       // the years 1 to 9999
        throw EConvert("Data poza zakresem");
    const long long count = Milliseconds(date);
    const long long days = count >= 0 ? count / dayLength : -((-count + dayLength - 1) / dayLength);
    const year_month_day day(dayZero + std::chrono::days(days));
    const int time = static_cast<int>(count - days * dayLength);
    return {int(day.year()), int(unsigned(day.month())), int(unsigned(day.day())),
            time / 3'600'000, time / 60'000 % 60, time / 1000 % 60, time % 1000};
}

TDateTime FromParts(const TDateParts& p)
{
    const auto within = [](int value, int low, int high) { return value >= low && value <= high; };
    const year_month_day day(year{p.Year}, month{unsigned(p.Month)}, std::chrono::day{unsigned(p.Day)});
    if (!within(p.Year, 1, 9999) || !within(p.Month, 1, 12) || !within(p.Day, 1, 31) || !day.ok() ||
        !within(p.Hour, 0, 23) || !within(p.Minute, 0, 59) || !within(p.Second, 0, 59) || !within(p.Millisecond, 0, 999))
        throw EConvert("Nie ma takiej daty lub godziny");
    const long long days = (sys_days(day) - dayZero).count();
    return FromMilliseconds(days * dayLength + ((p.Hour * 60LL + p.Minute) * 60 + p.Second) * 1000 + p.Millisecond);
}

TDateTime Now()
{
    if (Seams::Now)
        return Seams::Now();
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    return LocalTime(now);
}

TDateTime LocalTime(const timespec& time)
{
    tm local;
    localtime_r(&time.tv_sec, &local);
    return FromParts({local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min,
                      std::min(local.tm_sec, 59), static_cast<int>(time.tv_nsec / 1'000'000)});
}

TDateTime Date() { return DateOf(Now()); }

TDateTime DateOf(TDateTime date) { return std::trunc(WholeMilliseconds(date)); }

TDateTime TimeOf(TDateTime date)
{
    const TDateTime whole = WholeMilliseconds(date);
    return std::fabs(whole - std::trunc(whole));
}

long long SecondsBetween(TDateTime a, TDateTime b) { return std::llabs(Milliseconds(a) - Milliseconds(b)) / 1000; }

int SecondsSince(uint32_t ticks) { return static_cast<int>((Ticks() - ticks) / 1000); }

uint32_t Ticks()
{
    if (Seams::Ticks)
        return Seams::Ticks();
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<uint32_t>(now.tv_sec * 1000 + now.tv_nsec / 1'000'000);
}

void Pause(int milliseconds)
{
    if (Seams::Pause)
        Seams::Pause(milliseconds);
    else
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

}    // namespace rtl
