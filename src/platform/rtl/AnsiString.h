#pragma once
#include <climits>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

// A text of the shop: Windows-1250, one byte is one character, whatever the locale.
// Sources are UTF-8; a literal is converted here and nowhere else.
class AnsiString {
public:
    AnsiString() = default;
    AnsiString(const char* utf8);                   // null gives the empty text; what Windows-1250 lacks becomes "?"
    explicit AnsiString(std::string_view utf8);

    // Bytes that already are Windows-1250, such as those of a file.
    static AnsiString FromBytes(const void* bytes, size_t count);
    static AnsiString FromBytes(std::string bytes);
    static AnsiString OfChar(unsigned char c, int count = 1);

    std::string Utf8() const;                       // for file names, screen and terminal
    const std::string& Bytes() const& { return FBytes; }
    std::string Bytes() && { return std::move(FBytes); }    // so that a loop may walk the bytes of a function's result

    int Length() const { return static_cast<int>(FBytes.size()); }
    bool IsEmpty() const { return FBytes.empty(); }
    unsigned char operator[](int i) const           // 0 outside the text
    {
        return i >= 0 && i < Length() ? static_cast<unsigned char>(FBytes[static_cast<size_t>(i)]) : 0;
    }

    // Positions count from 0; what lies beyond the end is cut.
    AnsiString Substring(int from, int count = INT_MAX) const;
    void Delete(int from, int count = INT_MAX);
    void Insert(int at, const AnsiString& text);
    void SetChar(int i, unsigned char c);           // nothing outside the text
    int Find(const AnsiString& text, int from = 0) const;   // exact case; -1 when missing, and for the empty text

    AnsiString& operator+=(const AnsiString& text) { FBytes += text.FBytes; return *this; }
    friend AnsiString operator+(AnsiString a, const AnsiString& b) { a.FBytes += b.FBytes; return a; }
    friend bool operator==(const AnsiString& a, const AnsiString& b) { return a.FBytes == b.FBytes; }
    friend bool operator<(const AnsiString& a, const AnsiString& b) { return a.FBytes < b.FBytes; }   // by unsigned byte

private:
    std::string FBytes;
};

using String = AnsiString;
using UnicodeString = AnsiString;

template <>
struct std::hash<AnsiString> {
    size_t operator()(const AnsiString& text) const noexcept { return std::hash<std::string>()(text.Bytes()); }
};

inline namespace rtl {    // a program may have functions of these names for itself

AnsiString Trim(const AnsiString& text);            // takes characters 0 to 32 off both ends
AnsiString AnsiUpperCase(const AnsiString& text);
AnsiString AnsiLowerCase(const AnsiString& text);

// Below 0, 0 or above 0 in Polish dictionary order, whatever the letter case. 0 exactly when the upper-case forms are equal.
int AnsiCompareText(const AnsiString& a, const AnsiString& b);

// The first place at or after from, in any letter case; -1 when missing, and for the empty text.
int FindText(const AnsiString& text, const AnsiString& what, int from = 0);

AnsiString ToText(long long value);
AnsiString ToText(long long value, int digits);     // filled with leading zeros
AnsiString ToHex(unsigned long long value, int digits);
AnsiString ToHex(const AnsiString& bytes);          // two digits a byte
bool FromHex(const AnsiString& digits, AnsiString& bytes);   // false, and no bytes, when they are no such digits
int ToInt(const AnsiString& text);                  // EConvert when it is no 32-bit decimal number
int ToInt(const AnsiString& text, int fallback);

AnsiString Replace(const AnsiString& text, const AnsiString& from, const AnsiString& to);        // every occurrence, exact case
AnsiString ReplaceFirst(const AnsiString& text, const AnsiString& from, const AnsiString& to);   // the first one, any case

}    // namespace rtl
