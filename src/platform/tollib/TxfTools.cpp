#include "tollib/TxfTools.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <iterator>

namespace {

constexpr int exactFrom = 10;       // with so many decimals a text for machines holds the number as it is

// The shortest decimal notation that reads back as the same number; without its sign.
std::string NotationOf(double number)
{
    std::array<char, 400> text;
    const auto end = std::to_chars(text.data(), text.data() + text.size(), std::fabs(number), std::chars_format::fixed).ptr;
    return {text.data(), end};
}

// Adds one to the last digit.
void StepUp(std::string& digits)
{
    for (size_t i = digits.size(); i-- > 0;) {
        if (digits[i] == '.')
            continue;
        if (digits[i] != '9') {
            digits[i]++;
            return;
        }
        digits[i] = '0';
    }
    digits.insert(0, 1, '1');
}

void CutTo(std::string& digits, int decimals)
{
    const size_t point = digits.find('.'), end = point + 1 + static_cast<size_t>(std::max(decimals, 0));
    if (point == std::string::npos || end >= digits.size())
        return;
    const bool up = digits[end] >= '5';
    digits.resize(end);
    if (up)
        StepUp(digits);
    digits.erase(digits.find_last_not_of('0') + 1);
    if (digits.back() == '.')
        digits.pop_back();
}

std::string Text(double number, int decimals, bool exact)
{
    if (!std::isfinite(number))
        return "0";
    std::string text = NotationOf(number);
    if (!exact) {
        // More than 15 digits come from a calculation, which may just miss a half: 0.375 * 0.6 is 0.22499999999999998.
        if (text.size() > 16)
            CutTo(text, std::max(decimals + 3, 14 - static_cast<int>(text.find('.'))));
        CutTo(text, decimals);
    }
    return number < 0 && text != "0" ? "-" + text : text;
}

}

double TxfTools::Round(int decimals) const
{
    // Goods lists round hundreds of thousands of numbers. Only close to a half does the notation have to tell.
    constexpr double powers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6};
    if (decimals >= 0 && static_cast<size_t>(decimals) < std::size(powers)) {
        const double scaled = std::fabs(FNumber) * powers[decimals];
        if (scaled < 1e12) {
            const double whole = static_cast<double>(static_cast<int64_t>(scaled));
            const double rest = scaled - whole - 0.5;
            if (std::fabs(rest) > 1e-3) {
                const double rounded = (rest > 0 ? whole + 1 : whole) / powers[decimals];
                return FNumber < 0 && rounded > 0 ? -rounded : rounded;
            }
        }
    }
    const std::string text = Text(FNumber, decimals, false);
    double number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

double TxfTools::RoundUp(int decimals) const { return Round(decimals); }

AnsiString TxfTools::ToString(int kind, int decimals) const
{
    std::string text = Text(FNumber, decimals, kind != 0 && decimals >= exactFrom);
    if (kind == 0)
        std::replace(text.begin(), text.end(), '.', ',');
    return AnsiString::FromBytes(std::move(text));
}

AnsiString TxfTools::ToDBField(int, int decimals) const { return ToString(1, decimals); }

bool TxfTools::FromString(const AnsiString& text, int, bool)
{
    FNumber = 0;
    std::string number = Trim(text).Bytes();
    std::replace(number.begin(), number.end(), ',', '.');
    if (number.starts_with('+') && !number.starts_with("+-"))
        number.erase(0, 1);
    if (number.find_first_not_of("-.0123456789") != std::string::npos)
        return false;       // also "inf" and "nan"
    double value = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    if (error != std::errc() || end != number.data() + number.size())
        return false;
    FNumber = value;
    return true;
}

bool TxfTools::FromDBField(const AnsiString& text) { return FromString(text, exactFrom, false); }
