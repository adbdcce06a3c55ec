#include "rtl/Hive.h"

#include <algorithm>
#include <charconv>

namespace {

// A broken heading opens this key, which no path reaches, so that its values count nowhere.
constexpr char unreachable[] = "\\";

constexpr struct {
    TRegDataType Type;
    std::string_view Name;
} types[] = {{rdString, "text"}, {rdExpandString, "expand"}, {rdInteger, "int"}, {rdBinary, "hex"}};

// Control characters have symbols from U+2400 on: three bytes, of which the last tells the character.
constexpr std::string_view symbol = "\xE2\x90";

std::string Shown(const AnsiString& text)
{
    std::string shown;
    for (const char c : text.Utf8())
        if (static_cast<unsigned char>(c) < ' ')
            shown.append(symbol) += static_cast<char>(0x80 + c);
        else
            shown += c;
    return shown;
}

AnsiString Read(std::string_view shown)
{
    std::string utf8;
    for (size_t i = 0; i < shown.size(); i++)
        if (shown.substr(i, 2) == symbol && i + 2 < shown.size() && (shown[i + 2] & 0xE0) == 0x80) {
            utf8 += static_cast<char>(shown[i + 2] & 0x1F);
            i += 2;
        } else {
            utf8 += shown[i];
        }
    return AnsiString(utf8);
}

std::string Quoted(const AnsiString& text) { return '"' + Shown(Replace(text, "\"", "\"\"")) + '"'; }

// Takes a quoted text off the front of the line.
bool TakeQuoted(std::string_view& line, AnsiString& text)
{
    if (!line.starts_with('"'))
        return false;
    std::string inside;
    for (size_t i = 1; i < line.size(); i++) {
        if (line[i] == '"' && line.substr(i + 1, 1) != "\"") {
            line.remove_prefix(i + 1);
            text = Read(inside);
            return true;
        }
        inside += line[i];
        i += line[i] == '"';
    }
    return false;
}

bool ReadData(std::string_view text, TRegValue& value)
{
    switch (value.Type) {
    case rdString:
    case rdExpandString:
        return TakeQuoted(text, value.Data) && text.empty();
    case rdInteger: {
        int number = 0;
        const auto result = std::from_chars(text.data(), text.data() + text.size(), number);
        value.Data = ToText(number);
        return result.ec == std::errc() && result.ptr == text.data() + text.size();
    }
    default:
        return FromHex(AnsiString(text), value.Data);
    }
}

bool ReadValue(std::string_view line, AnsiString& name, TRegValue& value)
{
    if (!TakeQuoted(line, name) || !line.starts_with('='))
        return false;
    line.remove_prefix(1);
    const std::string_view typeName = line.substr(0, line.find(':'));
    for (const auto& type : types)
        if (type.Name == typeName && line.size() > typeName.size()) {
            value.Type = type.Type;
            return ReadData(line.substr(typeName.size() + 1), value);
        }
    return false;
}

std::string WriteValue(const AnsiString& name, const TRegValue& value)
{
    const auto type = std::find_if(std::begin(types), std::end(types), [&](auto& t) { return t.Type == value.Type; });
    const std::string data = value.Type == rdInteger  ? value.Data.Utf8()
                             : value.Type == rdBinary ? ToHex(value.Data).Utf8()
                                                      : Quoted(value.Data);
    return Quoted(name) + '=' + std::string(type->Name) + ':' + data;
}

std::string_view TrimEnd(std::string_view line) { return line.substr(0, line.find_last_not_of(" \t\r") + 1); }

bool Same(const AnsiString& a, const AnsiString& b) { return a.Length() == b.Length() && AnsiCompareText(a, b) == 0; }

// Is it the key itself or one below it?
bool Belongs(const AnsiString& key, const AnsiString& path)
{
    const int length = path.Length();
    return length == 0 || ((key.Length() == length || key[length] == '\\') && Same(key.Substring(0, length), path));
}

}

THive::THive(std::string_view utf8) : FKeys(1)
{
    if (constexpr std::string_view mark = "\xEF\xBB\xBF"; utf8.starts_with(mark))    // editors put it there
        utf8.remove_prefix(mark.size());
    size_t key = 0;
    while (!utf8.empty()) {
        const std::string_view whole = utf8.substr(0, utf8.find('\n'));
        utf8.remove_prefix(std::min(whole.size() + 1, utf8.size()));
        const std::string_view line = TrimEnd(whole);
        if (!line.starts_with('[')) {
            TLine& added = FKeys[key].Lines.emplace_back(std::string(whole));
            if (!ReadValue(line, added.Name, added.Value))
                added.Value.Type = rdUnknown;
            continue;
        }
        const AnsiString path = line.ends_with(']') ? Read(line.substr(1, line.size() - 2)) : unreachable;
        const TKey* known = path == unreachable ? nullptr : Find(path);
        key = known ? static_cast<size_t>(known - FKeys.data()) : FKeys.size();
        if (!known)
            FKeys.push_back({path, std::string(whole), {}});
    }
}

std::string THive::Utf8() const
{
    std::string utf8;
    for (const TKey& key : FKeys) {
        if (!key.Heading.empty())
            utf8 += key.Heading + '\n';
        for (const TLine& line : key.Lines)
            utf8 += line.Utf8 + '\n';
    }
    return utf8;
}

const THive::TKey* THive::Find(const AnsiString& path) const
{
    const auto key = std::find_if(FKeys.begin(), FKeys.end(), [&](const TKey& k) { return Same(k.Path, path); });
    return key == FKeys.end() ? nullptr : &*key;
}

bool THive::Contains(const AnsiString& path) const
{
    return std::any_of(FKeys.begin(), FKeys.end(), [&](const TKey& key) { return Belongs(key.Path, path); });
}

void THive::Make(const AnsiString& path)
{
    if (Find(path))
        return;
    std::vector<TLine>& before = FKeys.back().Lines;
    if (FKeys.size() > 1 || !before.empty())
        if (before.empty() || !before.back().Utf8.empty())
            before.emplace_back();
    FKeys.push_back({path, '[' + Shown(path) + ']', {}});
}

bool THive::Delete(const AnsiString& path)
{
    if (std::erase_if(FKeys, [&](const TKey& key) { return Belongs(key.Path, path); }) == 0)
        return false;
    const size_t parentEnd = path.Bytes().rfind('\\');
    if (parentEnd != std::string::npos) {
        const AnsiString parent = path.Substring(0, static_cast<int>(parentEnd));
        if (!Contains(parent))
            Make(parent);
    }
    return true;
}

void THive::GetKeyNames(const AnsiString& path, TStringList& list) const
{
    list.Clear();
    const int begin = path.IsEmpty() ? 0 : path.Length() + 1;
    for (const TKey& key : FKeys) {
        if (!Belongs(key.Path, path))
            continue;
        const AnsiString below = key.Path.Substring(begin);
        const AnsiString name = below.Substring(0, below.Find("\\") < 0 ? below.Length() : below.Find("\\"));
        int place = 0;
        if (!name.IsEmpty() && !list.Find(name, place))
            list.Insert(place, name);
    }
}

TRegValue THive::Value(const AnsiString& path, const AnsiString& name) const
{
    if (const TKey* key = Find(path))
        for (const TLine& line : key->Lines)
            if (line.Value.Type != rdUnknown && Same(line.Name, name))
                return line.Value;
    return {};
}

void THive::SetValue(const AnsiString& path, const AnsiString& name, const TRegValue& value)
{
    Make(path);
    std::vector<TLine>& lines = Find(path)->Lines;
    const auto known = std::find_if(lines.begin(), lines.end(), [&](const TLine& line) {
        return line.Value.Type != rdUnknown && Same(line.Name, name);
    });
    if (known != lines.end()) {
        *known = {WriteValue(known->Name, value), known->Name, value};
        return;
    }
    auto end = lines.end();
    while (end != lines.begin() && std::prev(end)->Utf8.empty())
        --end;    // blank lines stay between this key and the next
    lines.insert(end, {WriteValue(name, value), name, value});
}

bool THive::DeleteValue(const AnsiString& path, const AnsiString& name)
{
    TKey* key = Find(path);
    return key && std::erase_if(key->Lines, [&](const TLine& line) {
                      return line.Value.Type != rdUnknown && Same(line.Name, name);
                  }) > 0;
}

void THive::GetValueNames(const AnsiString& path, TStringList& list) const
{
    list.Clear();
    if (const TKey* key = Find(path))
        for (const TLine& line : key->Lines) {
            int place = 0;
            if (line.Value.Type != rdUnknown && !list.Find(line.Name, place))
                list.Insert(place, line.Name);
        }
}
