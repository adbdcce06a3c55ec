#pragma once
#include <functional>

#include "rtl/AnsiString.h"

inline namespace tollib {

// Codes short texts such as passwords for a column of the database, three decimal digits a byte.
class TdesTools {
public:
    TdesTools(bool, const AnsiString& key1, const AnsiString& key2) : FKey1(key1), FKey2(key2) {}
    AnsiString EncryptToStr(const AnsiString& text, bool) const;
    AnsiString DecryptFromStr(const AnsiString& digits, bool& ok) const;   // loses trailing blanks

    // The coding of databases that were coded elsewhere; empty: ours.
    static std::function<AnsiString(const AnsiString& text, const AnsiString& key1, const AnsiString& key2)> OnEncrypt;
    static std::function<AnsiString(const AnsiString& digits, const AnsiString& key1, const AnsiString& key2, bool& ok)> OnDecrypt;

private:
    AnsiString FKey1, FKey2;
};

}    // namespace tollib
