#include "tollib/TMLgTools.h"

#include "rtl/Exceptions.h"
#include "tollib/TMFile.h"

namespace {

enum { unreadable = 1, headMissing = 2, badLine = 3 };

// What stands between the quotes; false when a quote is missing or a backslash leads nowhere.
bool Unquote(const std::string& quoted, AnsiString& text)
{
    static constexpr std::string_view marks = "rnt\"\\", meanings = "\r\n\t\"\\";
    const size_t end = quoted.size() - 1;
    if (quoted.size() < 2 || quoted.front() != '"' || quoted.back() != '"')
        return false;
    std::string bytes;
    for (size_t i = 1; i < end; i++) {
        if (quoted[i] == '"')
            return false;
        if (quoted[i] != '\\') {
            bytes += quoted[i];
            continue;
        }
        const size_t mark = marks.find(quoted[++i]);
        if (i == end || mark == std::string_view::npos)
            return false;
        bytes += meanings[mark];
    }
    text = AnsiString::FromBytes(std::move(bytes));
    return true;
}

}

TMLgTools* TMLgTools::LgDB = nullptr;
bool TMLgTools::LgDBPrintDocOnly = false;
bool TMLgTools::IsPrintingDocInLg = false;

AnsiString TMLgTools::GetString(const char* section, const char* key, int, AnsiString defaultText)
{
    const AnsiString* text = LgDB && LgDBPrintDocOnly == IsPrintingDocInLg ? LgDB->Find(section, key) : nullptr;
    return text ? *text : std::move(defaultText);
}

const AnsiString* TMLgTools::Find(const char* section, const char* key) const
{
    const auto texts = FTexts.find(section);
    if (texts == FTexts.end())
        return nullptr;
    const auto text = texts->second.find(key);
    return text == texts->second.end() ? nullptr : &text->second;
}

void TMLgTools::ClearStrings() { FTexts.clear(); }

bool TMLgTools::LoadStringsFromFile(bool, bool, int* error)
{
    TMLgTools fresh;
    const int result = fresh.ReadFile(FFilePath);
    if (error)
        *error = result;
    if (result != 0)
        return false;
    FLanguage = fresh.FLanguage;
    FProduct = fresh.FProduct;
    FTexts = std::move(fresh.FTexts);
    return true;
}

int TMLgTools::ReadFile(const AnsiString& path)
{
    TMFile file;
    file.SetPath(path);
    file.SetReadOnly(true);
    try {
        file.Open();
        std::string section;
        for (AnsiString utf8; file.ReadLine(utf8);) {
            if (utf8.Bytes().starts_with("\xEF\xBB\xBF"))      // some editors begin a file so
                utf8.Delete(0, 3);
            if (!ReadEntry(Trim(AnsiString(std::string_view(utf8.Bytes()))).Bytes(), section))
                return badLine;
        }
    } catch (const Exception&) {
        return unreadable;
    }
    return FLanguage.IsEmpty() || FProduct.IsEmpty() ? headMissing : 0;
}

bool TMLgTools::ReadEntry(const std::string& line, std::string& section)
{
    if (line.empty() || line.front() == ';')
        return true;
    if (line.front() == '[') {
        section = line.substr(1, line.size() - 2);
        return line.back() == ']' && !section.empty();
    }
    const size_t equals = line.find('=');
    if (equals == std::string::npos)
        return false;
    const std::string name = Trim(AnsiString::FromBytes(line.substr(0, equals))).Bytes();
    const AnsiString value = Trim(AnsiString::FromBytes(line.substr(equals + 1)));
    if (!section.empty())
        return Unquote(value.Bytes(), FTexts[section][name]);
    if (name != "language" && name != "product")
        return false;
    (name == "language" ? FLanguage : FProduct) = value;
    return true;
}
