#include "rtl/AnsiString.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>

#include "rtl/Exceptions.h"
#include "rtl/Windows1250.h"

namespace {

constexpr uint32_t unknownCharacter = 0xFFFFFFFF;

// The next character of a UTF-8 text; broken bytes count as one unknown character each.
uint32_t NextCharacter(std::string_view text, size_t& place)
{
    const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(place++);
    if (first < 0x80)
        return first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    if (more == 0 || first > 0xF4)
        return unknownCharacter;
    constexpr uint32_t least[] = {0, 0x80, 0x800, 0x10000};       // longer spellings of a character are broken ones
    uint32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; i++) {
        if (place >= text.size() || (byte(place) & 0xC0) != 0x80)
            return unknownCharacter;
        character = character << 6 | (byte(place++) & 0x3F);
    }
    return character < least[more] ? unknownCharacter : character;
}

unsigned char ToCodePage(uint32_t character)
{
    static const auto codes = [] {      // every character of the code page stands below U+2123
        std::array<unsigned char, 0x2123> table;
        table.fill('?');
        for (int i = 0; i < 256; i++)
            table[Windows1250[i].Unicode] = static_cast<unsigned char>(i);
        return table;
    }();
    return character < codes.size() ? codes[character] : '?';
}

unsigned char Upper(char c) { return Windows1250[static_cast<unsigned char>(c)].Upper; }

template <class F>
AnsiString ByCharacter(const AnsiString& text, F convert)
{
    std::string bytes = text.Bytes();
    for (char& c : bytes)
        c = static_cast<char>(convert(Windows1250[static_cast<unsigned char>(c)]));
    return AnsiString::FromBytes(std::move(bytes));
}

size_t Clip(int place, size_t size) { return place <= 0 ? 0 : std::min(static_cast<size_t>(place), size); }

}

AnsiString::AnsiString(const char* utf8) : AnsiString(std::string_view(utf8 ? utf8 : "")) {}

AnsiString::AnsiString(std::string_view utf8)
{
    if (std::all_of(utf8.begin(), utf8.end(), [](char c) { return static_cast<signed char>(c) >= 0; })) {
        FBytes = utf8;
        return;
    }
    FBytes.reserve(utf8.size());
    for (size_t place = 0; place < utf8.size();)
        FBytes += static_cast<char>(ToCodePage(NextCharacter(utf8, place)));
}

AnsiString AnsiString::FromBytes(const void* bytes, size_t count)
{
    return FromBytes(std::string(static_cast<const char*>(bytes), count));
}

AnsiString AnsiString::FromBytes(std::string bytes)
{
    AnsiString text;
    text.FBytes = std::move(bytes);
    return text;
}

AnsiString AnsiString::OfChar(unsigned char c, int count)
{
    return FromBytes(std::string(static_cast<size_t>(std::max(count, 0)), static_cast<char>(c)));
}

std::string AnsiString::Utf8() const
{
    std::string utf8;
    utf8.reserve(FBytes.size());
    for (const char byte : FBytes) {
        const uint32_t c = Windows1250[static_cast<unsigned char>(byte)].Unicode;
        if (c < 0x80) {
            utf8 += static_cast<char>(c);
        } else if (c < 0x800) {
            utf8 += static_cast<char>(0xC0 | c >> 6);
            utf8 += static_cast<char>(0x80 | (c & 0x3F));
        } else {
            utf8 += static_cast<char>(0xE0 | c >> 12);
            utf8 += static_cast<char>(0x80 | (c >> 6 & 0x3F));
            utf8 += static_cast<char>(0x80 | (c & 0x3F));
        }
    }
    return utf8;
}

AnsiString AnsiString::Substring(int from, int count) const
{
    const size_t begin = Clip(from, FBytes.size());
    return FromBytes(FBytes.substr(begin, count <= 0 ? 0 : static_cast<size_t>(count)));
}

void AnsiString::Delete(int from, int count)
{
    if (count > 0)
        FBytes.erase(Clip(from, FBytes.size()), static_cast<size_t>(count));
}

void AnsiString::Insert(int at, const AnsiString& text) { FBytes.insert(Clip(at, FBytes.size()), text.FBytes); }

void AnsiString::SetChar(int i, unsigned char c)
{
    if (i >= 0 && i < Length())
        FBytes[static_cast<size_t>(i)] = static_cast<char>(c);
}

int AnsiString::Find(const AnsiString& text, int from) const
{
    if (text.IsEmpty())
        return -1;
    const size_t place = FBytes.find(text.FBytes, Clip(from, FBytes.size()));
    return place == std::string::npos ? -1 : static_cast<int>(place);
}

inline namespace rtl {

AnsiString Trim(const AnsiString& text)
{
    int begin = 0, end = text.Length();
    while (begin < end && text[begin] <= ' ')
        begin++;
    while (end > begin && text[end - 1] <= ' ')
        end--;
    return text.Substring(begin, end - begin);
}

AnsiString AnsiUpperCase(const AnsiString& text)
{
    return ByCharacter(text, [](const TCharacter& c) { return c.Upper; });
}

AnsiString AnsiLowerCase(const AnsiString& text)
{
    return ByCharacter(text, [](const TCharacter& c) { return c.Lower; });
}

int AnsiCompareText(const AnsiString& a, const AnsiString& b)
{
    const int common = std::min(a.Length(), b.Length());
    for (int i = 0; i < common; i++)
        if (const int difference = Windows1250[a[i]].Order - Windows1250[b[i]].Order)
            return difference;
    return a.Length() - b.Length();
}

int FindText(const AnsiString& text, const AnsiString& what, int from)
{
    const std::string& where = text.Bytes();
    const std::string& wanted = what.Bytes();
    const auto place = std::search(where.begin() + static_cast<long>(Clip(from, where.size())), where.end(),
                                   wanted.begin(), wanted.end(), [](char a, char b) { return Upper(a) == Upper(b); });
    return wanted.empty() || place == where.end() ? -1 : static_cast<int>(place - where.begin());
}

AnsiString ToText(long long value) { return AnsiString::FromBytes(std::to_string(value)); }

AnsiString ToText(long long value, int digits)
{
    const std::string number = std::to_string(value);
    const size_t sign = value < 0 ? 1 : 0;
    const size_t missing = static_cast<size_t>(std::max(digits, 0)) + sign;
    return AnsiString::FromBytes(number.substr(0, sign) +
                                 std::string(missing > number.size() ? missing - number.size() : 0, '0') +
                                 number.substr(sign));
}

AnsiString ToHex(unsigned long long value, int digits)
{
    std::array<char, 32> text;
    const int length = std::snprintf(text.data(), text.size(), "%0*llX", std::clamp(digits, 1, 16), value);
    return AnsiString::FromBytes(text.data(), static_cast<size_t>(length));
}

AnsiString ToHex(const AnsiString& bytes)
{
    AnsiString digits;
    for (const char byte : bytes.Bytes())
        digits += ToHex(static_cast<unsigned char>(byte), 2);
    return digits;
}

bool FromHex(const AnsiString& digits, AnsiString& bytes)
{
    std::string read;
    const char* const text = digits.Bytes().data();
    for (int i = 0; i < digits.Length(); i += 2) {
        unsigned char byte = 0;
        if (std::from_chars(text + i, text + std::min(i + 2, digits.Length()), byte, 16).ptr != text + i + 2) {
            bytes = {};
            return false;
        }
        read += static_cast<char>(byte);
    }
    bytes = AnsiString::FromBytes(std::move(read));
    return true;
}

static bool ReadInt(const AnsiString& text, int& value)
{
    const AnsiString number = Trim(text);
    const char* begin = number.Bytes().data();
    const char* const end = begin + number.Length();
    if (begin != end && *begin == '+' && begin + 1 != end && begin[1] != '-')
        begin++;
    const auto result = std::from_chars(begin, end, value);
    return begin != end && result.ec == std::errc() && result.ptr == end;
}

int ToInt(const AnsiString& text)
{
    int value = 0;
    if (!ReadInt(text, value))
        throw EConvert(AnsiString("\"") + text + "\" nie jest liczbą całkowitą");
    return value;
}

int ToInt(const AnsiString& text, int fallback)
{
    int value = 0;
    return ReadInt(text, value) ? value : fallback;
}

AnsiString Replace(const AnsiString& text, const AnsiString& from, const AnsiString& to)
{
    AnsiString result;
    int done = 0;
    for (int place; (place = text.Find(from, done)) >= 0; done = place + from.Length())
        result += text.Substring(done, place - done) + to;
    return result + text.Substring(done);
}

AnsiString ReplaceFirst(const AnsiString& text, const AnsiString& from, const AnsiString& to)
{
    const int place = FindText(text, from);
    if (place < 0)
        return text;
    AnsiString result = text;
    result.Delete(place, from.Length());
    result.Insert(place, to);
    return result;
}

}    // namespace rtl
