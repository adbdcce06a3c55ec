#include "tollib/TMLgTools.h"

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
