#include "tollib/TdtTools.h"

#include <array>
#include <cstdio>

#include "rtl/Exceptions.h"

namespace {

[[noreturn]] void Unreadable(const AnsiString& text)
{
    throw EConvert(AnsiString("\"") + text + "\" nie jest datą ani godziną");
}

// Without separators. A time zone behind the seconds is left out: the time counts as the server shows it.
std::string DigitsOf(const AnsiString& text)
{
    std::string digits;
    bool zone = false;
    for (const char c : Trim(text).Bytes()) {
        zone = zone || (digits.size() >= 14 && (c == '+' || c == '-'));
        if (c >= '0' && c <= '9')
            digits.append(zone ? 0 : 1, c);
        else if (!zone && std::string_view("-./: ,'T").find(c) == std::string_view::npos)
            Unreadable(text);
    }
    return digits;
}

}

TDateTime TdtTools::Date() const { return DateOf(FDate); }

int TdtTools::CompareDate(TDateTime other) const
{
    const TDateTime day = Date(), otherDay = DateOf(other);
    return day < otherDay ? -1 : day > otherDay;
}

AnsiString TdtTools::ToString(int form) const
{
    const TDateParts p = PartsOf(FDate);
    std::array<char, 64> text;
    const auto write = [&](const char* format, auto... parts) {
        return AnsiString::FromBytes(text.data(),
                                     static_cast<size_t>(std::snprintf(text.data(), text.size(), format, parts...)));
    };
    switch (form) {
    case 1: return write("%04d-%02d-%02d", p.Year, p.Month, p.Day);
    case 4: return write("%02d:%02d", p.Hour, p.Minute);
    case 13: return write("%04d%02d%02d%02d%02d%02d", p.Year, p.Month, p.Day, p.Hour, p.Minute, p.Second);
    default: break;
    }
    AnsiString whole = write("%04d-%02d-%02d %02d:%02d:%02d", p.Year, p.Month, p.Day, p.Hour, p.Minute, p.Second);
    if (form == 10 && p.Millisecond)
        whole += write(".%03d", p.Millisecond);
    return whole;
}

AnsiString TdtTools::ToDBField(int form) const { return AnsiString("'") + ToString(form) + "'"; }

void TdtTools::FromString(const AnsiString& text, int form)
{
    const std::string digits = DigitsOf(text);
    const size_t count = digits.size(), time = form == 4 ? 0 : 8;
    if (form == 4 ? count != 4 && count != 6 : count != 8 && count != 12 && count < 14)
        Unreadable(text);
    const auto number = [&](size_t from, size_t length) {
        return from < count ? std::stoi((digits + "000").substr(from, length)) : 0;
    };
    TDateParts parts;
    if (form != 4) {
        parts.Year = number(0, 4);
        parts.Month = number(4, 2);
        parts.Day = number(6, 2);
    }
    parts.Hour = number(time, 2);
    parts.Minute = number(time + 2, 2);
    parts.Second = number(time + 4, 2);
    parts.Millisecond = number(time + 6, 3);
    FDate = FromParts(parts);
}

AnsiString TdtTools::ToDayOfWeekNamePl(bool) const
{
    static constexpr const char* names[] = {"sobota", "niedziela", "poniedziałek", "wtorek", "środa", "czwartek", "piątek"};
    const int day = static_cast<int>(Date()) % 7;       // day zero was a Saturday
    return names[day < 0 ? day + 7 : day];
}

AnsiString TdtTools::ToMonthNamePl(bool) const
{
    static constexpr const char* names[] = {"styczeń", "luty", "marzec", "kwiecień", "maj", "czerwiec",
                                            "lipiec", "sierpień", "wrzesień", "październik", "listopad", "grudzień"};
    return names[PartsOf(FDate).Month - 1];
}
