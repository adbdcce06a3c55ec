#pragma once
#include <cstdint>
#include <ctime>

inline namespace rtl {    // a program may have functions of these names for itself

// Days since 30 December 1899, 00:00, which means "none".
using TDateTime = double;

struct TDateParts {
    int Year = 1899, Month = 12, Day = 30, Hour = 0, Minute = 0, Second = 0, Millisecond = 0;
};
TDateParts PartsOf(TDateTime date);             // from whole milliseconds, so that 10 seconds stay 10
TDateTime FromParts(const TDateParts& parts);   // EConvert when there is no such day or time

TDateTime Now();                                // local time
TDateTime Date();                               // today
TDateTime LocalTime(const timespec& time);      // what the system counts since 1970
TDateTime DateOf(TDateTime date);
TDateTime TimeOf(TDateTime date);
constexpr TDateTime Seconds(double n) { return n / 86400; }
constexpr TDateTime Minutes(double n) { return n / 1440; }
long long SecondsBetween(TDateTime a, TDateTime b);   // whole seconds, never negative

// Milliseconds since the system started; wraps after 49 days. For countdowns: no clock change moves it.
uint32_t Ticks();
int SecondsSince(uint32_t ticks);               // whole seconds
void Pause(int milliseconds);

}    // namespace rtl
