#include "tollib/TMParams.h"

#include <algorithm>

#include "rtl/Exceptions.h"
#include "rtl/Windows1250.h"
#include "tollib/TMRows.h"

AnsiString TMParam::GetText() const
{
    TMColumn column(FName, FType);
    column.Add(*this);
    return column.AsString(0);
}

TMParam* TMParams::GetParams(int i) const
{
    if (i < 0 || i >= GetCount())
        throw EIndex(AnsiString("Brak parametru zapytania nr ") + ToText(i));
    return FParams[static_cast<size_t>(i)].get();
}

TMParam* TMParams::Add(const AnsiString& name)
{
    if (TMParam* param = Find(name))
        return param;
    FParams.push_back(std::make_unique<TMParam>(name));
    return FParams.back().get();
}

TMParam* TMParams::Find(const AnsiString& name) const
{
    for (const auto& param : FParams)
        if (AnsiCompareText(param->GetName(), name) == 0)
            return param.get();
    return nullptr;
}

TMParam* TMParams::ByName(const AnsiString& name) const
{
    if (TMParam* param = Find(name))
        return param;
    throw Exception(AnsiString("Brak parametru zapytania: ") + name);
}

static bool IsNameCharacter(unsigned char c)
{
    return c == '_' || (c >= '0' && c <= '9') || Windows1250[c].Upper != Windows1250[c].Lower;
}

// The "$$" or "$name$" that encloses a text on PostgreSQL; empty when none begins here.
static std::string DollarSign(const std::string& text, size_t from)
{
    size_t end = from + 1;
    while (end < text.size() && IsNameCharacter(static_cast<unsigned char>(text[end])))
        end++;
    const bool inName = from > 0 && IsNameCharacter(static_cast<unsigned char>(text[from - 1]));
    return text[end] == '$' && !inName ? text.substr(from, end + 1 - from) : std::string();
}

// The place behind a quoted text or a comment that begins here; the same place when none does.
static size_t SkipQuotedOrComment(const std::string& text, size_t from)
{
    const auto behind = [&](const char* end, size_t start) {
        const size_t place = text.find(end, start);
        return place == std::string::npos ? text.size() : place + std::char_traits<char>::length(end);
    };
    switch (text[from]) {
    case '\'': return behind("'", from + 1);
    case '"': return behind("\"", from + 1);
    case '`': return behind("`", from + 1);
    case '-': return text.compare(from, 2, "--") == 0 ? behind("\n", from) : from;
    case '$': {
        const std::string sign = DollarSign(text, from);
        return sign.empty() ? from : behind(sign.c_str(), from + sign.size());
    }
    case '/': return text.compare(from, 2, "/*") == 0 ? behind("*/", from + 2) : from;
    default: return from;
    }
}

std::string tollib::CodeOf(std::string text)
{
    for (size_t i = 0, next = 0; i < text.size(); i = std::max(next, i + 1)) {
        next = SkipQuotedOrComment(text, i);
        std::fill(text.begin() + static_cast<long>(i), text.begin() + static_cast<long>(next), ' ');
    }
    return text;
}

std::vector<TMParamPlace> tollib::FindParams(const AnsiString& text)
{
    std::vector<TMParamPlace> places;
    const std::string code = CodeOf(text.Bytes());
    for (size_t i = 0, end = 0; i < code.size(); i = end) {
        end = i + 1;
        if (code[i] == ':' && code[end] == ':') {
            end++;
        } else if (code[i] == ':') {
            while (IsNameCharacter(static_cast<unsigned char>(code[end])))
                end++;
            if (end > i + 1)
                places.push_back({static_cast<int>(i), AnsiString::FromBytes(code.substr(i + 1, end - i - 1))});
        }
    }
    return places;
}
