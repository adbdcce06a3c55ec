#pragma once
#include <string_view>
#include <utility>
#include <vector>

#include "rtl/Registry.h"

inline namespace rtl {

struct TRegValue {
    TRegDataType Type = rdUnknown;
    AnsiString Data;    // the text, the decimal number or the bytes
};

// The settings of one file:
//   [SOFTWARE\TOLVAR\SLVWin\Bazy\Sklep]
//   "OdbcDsn"=text:"sklep"
//   "Limit"=int:60
// The other types are expand:"text" and hex:digits. A quote inside quotes is doubled, a control character is written as
// its symbol, such as U+240A for a line end. Lines in any other form have no meaning and are kept.
class THive {
public:
    explicit THive(std::string_view utf8 = {});
    std::string Utf8() const;

    // Paths have no "\" at either end; the empty one is the root, which always exists.
    bool Contains(const AnsiString& path) const;
    void Make(const AnsiString& path);
    bool Delete(const AnsiString& path);    // with its subkeys; false when there was no such key
    void GetKeyNames(const AnsiString& path, TStringList& list) const;

    TRegValue Value(const AnsiString& path, const AnsiString& name) const;    // rdUnknown when missing
    void SetValue(const AnsiString& path, const AnsiString& name, const TRegValue& value);
    bool DeleteValue(const AnsiString& path, const AnsiString& name);
    void GetValueNames(const AnsiString& path, TStringList& list) const;

private:
    struct TLine {
        std::string Utf8;
        AnsiString Name;
        TRegValue Value;    // rdUnknown when the line is no value
    };
    struct TKey {
        AnsiString Path;
        std::string Heading;
        std::vector<TLine> Lines;
    };
    const TKey* Find(const AnsiString& path) const;
    TKey* Find(const AnsiString& path) { return const_cast<TKey*>(std::as_const(*this).Find(path)); }

    std::vector<TKey> FKeys;    // in the order of the file; the first is the root, without a heading. A key may exist
                                // through its subkeys alone
};

}    // namespace rtl
