#include "tollib/TxTools.h"

#include <algorithm>
#include <cstdio>

#include "rtl/Windows1250.h"

namespace {

int Place(size_t found) { return found == std::string::npos ? -1 : static_cast<int>(found); }

size_t Start(int from) { return static_cast<size_t>(std::max(from, 0)); }

}

std::atomic<int> TxTools::DBLiterals = 1;
std::function<void(int&, const AnsiString&, const AnsiString&, int)> TxTools::OnMsgBox;

int TxTools::FindStr(const AnsiString& text, bool anyCase, int from) const
{
    return anyCase ? FindText(FText, text, from) : FText.Find(text, from);
}

int TxTools::FindChar(unsigned char c, int from) const
{
    return Place(FText.Bytes().find(static_cast<char>(c), Start(from)));
}

int TxTools::FindAnyChar(const AnsiString& chars, int from) const
{
    return Place(FText.Bytes().find_first_of(chars.Bytes(), Start(from)));
}

int TxTools::FindAnyOtherChar(const AnsiString& chars, int from) const
{
    return Place(FText.Bytes().find_first_not_of(chars.Bytes(), Start(from)));
}

int TxTools::Compare(const AnsiString& text, bool anyCase) const
{
    return anyCase ? AnsiCompareText(FText, text) : FText.Bytes().compare(text.Bytes());
}

int TxTools::NCompare(const AnsiString& word, int n, bool anyCase) const { return NCompareFrom(0, word, n, anyCase); }

int TxTools::NCompareFrom(int place, const AnsiString& word, int n, bool anyCase) const
{
    const AnsiString piece = ExtractFrom(place, n);
    const int difference = TxTools(piece).Compare(word.Substring(0, n), anyCase);
    return difference == 0 && piece.Length() < n ? -1 : difference;
}

void TxTools::DelChars(unsigned char c) { DelAnyChar(AnsiString::OfChar(c)); }

void TxTools::DelAnyChar(const AnsiString& chars)
{
    std::string bytes = FText.Bytes();
    std::erase_if(bytes, [&](char c) { return chars.Bytes().find(c) != std::string::npos; });
    FText = AnsiString::FromBytes(std::move(bytes));
}

void TxTools::DelAnyOtherChar(const AnsiString& chars)
{
    std::string bytes = FText.Bytes();
    std::erase_if(bytes, [&](char c) { return chars.Bytes().find(c) == std::string::npos; });
    FText = AnsiString::FromBytes(std::move(bytes));
}

void TxTools::DelCharsFrom(int from, int count) { FText.Delete(from, count); }

void TxTools::InsChar(int place, unsigned char c) { FText.Insert(place, AnsiString::OfChar(c)); }

void TxTools::PadLeft(unsigned char c, int length, int) { FText = AnsiString::OfChar(c, length - FText.Length()) + FText; }

void TxTools::PadRight(unsigned char c, int length) { FText += AnsiString::OfChar(c, length - FText.Length()); }

void TxTools::Str2Str(const AnsiString& from, const AnsiString& to, bool anyCase)
{
    AnsiString result;
    int done = 0;
    for (int place; (place = FindStr(from, anyCase, done)) >= 0; done = place + from.Length())
        result += FText.Substring(done, place - done) + to;
    FText = result + FText.Substring(done);
}

AnsiString TxTools::ExtractFrom(int from, int count) const { return FText.Substring(from, count); }

AnsiString TxTools::SelectWord(int index, unsigned char separator) const
{
    int begin = 0;
    for (; index > 0; index--) {
        const int end = FindChar(separator, begin);
        if (end < 0)
            return {};
        begin = end + 1;
    }
    const int end = FindChar(separator, begin);
    return index < 0 ? AnsiString() : FText.Substring(begin, end < 0 ? INT_MAX : end - begin);
}

void TxTools::ParseLineFields(TStringList& list, unsigned char separator) const
{
    list.Clear();
    for (int begin = 0; !FText.IsEmpty() && begin >= 0;) {
        const int end = FindChar(separator, begin);
        list.Add(FText.Substring(begin, end < 0 ? INT_MAX : end - begin));
        begin = end < 0 ? -1 : end + 1;
    }
}

AnsiString TxTools::NoPl() const
{
    static const AnsiString polish("ĄĆĘŁŃÓŚŹŻąćęłńóśźż");
    std::string bytes = FText.Bytes();
    for (char& c : bytes)
        if (polish.Bytes().find(c) != std::string::npos)
            c = static_cast<char>(Windows1250[static_cast<unsigned char>(c)].Base);
    return AnsiString::FromBytes(std::move(bytes));
}

AnsiString TxTools::ToDBField(int limit) const { return ToDBField(limit, DBLiterals); }

AnsiString TxTools::ToDBField(int limit, int style) const
{
    const std::string& bytes = FText.Bytes();
    std::string literal = "'";
    for (const char c : bytes.substr(0, limit < 0 ? std::string::npos : static_cast<size_t>(limit))) {
        if (c == '\'' || (c == '\\' && style == 2))
            literal += c;
        literal += c;
    }
    return AnsiString::FromBytes(literal + "'");
}

int TxTools::DefaultAnswer(int flags)
{
    static constexpr int answers[][4] = {           // by the buttons asked for; the default button's place picks one
        {IDOK, IDOK, IDOK, IDOK},
        {IDOK, IDCANCEL, IDCANCEL, IDCANCEL},
        {IDABORT, IDRETRY, IDIGNORE, IDIGNORE},
        {IDYES, IDNO, IDCANCEL, IDCANCEL},
        {IDYES, IDNO, IDNO, IDNO},
        {IDRETRY, IDCANCEL, IDCANCEL, IDCANCEL},
        {IDRETRY, IDCONTINUE, IDCANCEL, IDCANCEL},
        {IDOK, IDOK, IDOK, IDOK},
    };
    return answers[flags & 7][flags >> 8 & 3];
}

int TxTools::MsgBox(const AnsiString& text, const AnsiString& caption, int flags)
{
    if (!OnMsgBox)
        return MsgBoxWithoutWindow(text, caption, flags);
    int result = DefaultAnswer(flags);
    OnMsgBox(result, text, caption, flags);
    return result;
}

int TxTools::MsgBoxWithoutWindow(const AnsiString& text, const AnsiString& caption, int flags)
{
    std::fprintf(stderr, "%s: %s\n", caption.Utf8().c_str(), text.Utf8().c_str());
    return DefaultAnswer(flags);
}
