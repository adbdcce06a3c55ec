#include "tollib/TdtTools.h"

#include "rtl/Exceptions.h"

namespace {

[[noreturn]] void Unreadable(const AnsiString& text)
{
    throw EConvert(AnsiString("\"") + text + "\" nie jest datą ani godziną");
}

void AddNumber(std::string& text, int number, size_t digits)
{
    text.resize(text.size() + digits);
    for (size_t place = text.size(); digits > 0; digits--, number /= 10)
        text[--place] = static_cast<char>('0' + number % 10);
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
        else if (std::string_view("-./: ,'T").find(c) == std::string_view::npos && !(zone && c == '+'))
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
    const TDateParts parts = PartsOf(FDate);
    const char* pattern = form == 1 ? "y-m-d" : form == 4 ? "h:n" : form == 13 ? "ymdhns" : "y-m-d h:n:s";
    std::string text;
    for (; *pattern; pattern++) {
        switch (*pattern) {
        case 'y': AddNumber(text, parts.Year, 4); break;
        case 'm': AddNumber(text, parts.Month, 2); break;
        case 'd': AddNumber(text, parts.Day, 2); break;
        case 'h': AddNumber(text, parts.Hour, 2); break;
        case 'n': AddNumber(text, parts.Minute, 2); break;
        case 's': AddNumber(text, parts.Second, 2); break;
        default: text += *pattern;
        }
    }
    if (form == 10 && parts.Millisecond)
        AddNumber(text += '.', parts.Millisecond, 3);
    return AnsiString::FromBytes(std::move(text));
}

AnsiString TdtTools::ToDBField(int form) const { return AnsiString("'") + ToString(form) + "'"; }

void TdtTools::FromString(const AnsiString& text, int form)
{
    const std::string digits = DigitsOf(text);
    const size_t count = digits.size(), time = form == 4 ? 0 : 8;
    if (form == 4 ? count != 4 && count != 6 : count != 8 && count != 12 && count < 14)
        Unreadable(text);
    const auto number = [&](size_t from, size_t length) {       // digits that are not there count as 0
        int value = 0;
        for (size_t i = from; i < from + length; i++)
            value = value * 10 + (i < count ? digits[i] - '0' : 0);
        return value;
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
