#pragma once
#include <map>

#include "rtl/Classes.h"

// Texts for people by section and key, in the language of one file.
class TMLgTools : public TComponent {
    RTL_CLASS(TMLgTools, TComponent)
    explicit TMLgTools(TComponent* owner = nullptr) : TComponent(owner) {}

    // The text in the language in use, or the default when it has none.
    static AnsiString GetString(const char* section, const char* key, int, AnsiString defaultText);

    static TMLgTools* LgDB;                         // the tool of all look-ups; null: the defaults
    static bool LgDBPrintDocOnly, IsPrintingDocInLg;   // just one of them set: the defaults (printing in another language)

    void SetFilePath(const AnsiString& path) { FFilePath = path; }
    const AnsiString& GetFilePath() const { return FFilePath; }
    void ClearStrings();
    int LoadOption = 0;                             // no effect
    // False with an error code: 1 unreadable, 2 language or product missing, 3 bad line. A failed load changes nothing.
    bool LoadStringsFromFile(bool, bool, int* error);
    const AnsiString& GetLanguage() const { return FLanguage; }
    const AnsiString& GetProduct() const { return FProduct; }

private:
    const AnsiString* Find(const char* section, const char* key) const;
    int ReadFile(const AnsiString& path);           // gives the error code, 0 for none
    bool ReadEntry(const std::string& line, std::string& section);

    AnsiString FFilePath, FLanguage, FProduct;
    std::map<std::string, std::map<std::string, AnsiString, std::less<>>, std::less<>> FTexts;   // by section and key
};
