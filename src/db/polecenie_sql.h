#pragma once
#include <concepts>
#include <initializer_list>
#include <variant>

#include "USLVDB.h"

inline namespace slvdb {

// A piece of SQL for a statement: a name, a condition, an expression. It goes in as it stands, so it never comes from
// people or files.
struct KodSQL {
    AnsiString Tekst;
};

// A value for a statement, written as the engine of its link reads it: a text between apostrophes, a number, or null.
// Prices and dates go in as texts, {"12.49", "2024-05-31"}. From variables: TxfTools(cena).ToString(1, 2) and
// TdtTools(czas).ToString(7). A TDateTime is a double as well, so neither compiles as it is.
class TWartoscSQL {
public:
    TWartoscSQL() = default;    // {} is null
    TWartoscSQL(const AnsiString& tekst, int limit = -1) : FWartosc(tekst), FLimit(limit) {}
    TWartoscSQL(const char* tekst, int limit = -1) : FWartosc(AnsiString(tekst)), FLimit(limit) {}
    TWartoscSQL(int liczba) : FWartosc(static_cast<long long>(liczba)) {}
    template <std::integral TLiczba>
    TWartoscSQL(TLiczba liczba) : FWartosc(static_cast<long long>(liczba))
    {
    }
    TWartoscSQL(KodSQL kod) : FWartosc(std::move(kod)) {}
    TWartoscSQL(double) = delete;
    TWartoscSQL(char) = delete;    // would be its number

    AnsiString Zapis(const TMCustomDBLink& link) const;

private:
    std::variant<std::monostate, AnsiString, long long, KodSQL> FWartosc;
    int FLimit = -1;
};
using TWartosciSQL = std::initializer_list<TWartoscSQL>;

// The statement with its values in place of {0}, {1} ...; a number without a value raises 1065. A value may be left
// over, as engines differ in what they need.
AnsiString ZlozSQL(const TMCustomDBLink& link, const AnsiString& szablon, TWartosciSQL wartosci);
// The same with pieces of SQL alone, which need no link.
AnsiString WstawDoSQL(const AnsiString& szablon, std::initializer_list<AnsiString> kawalki);

// WykonajSQL(baza, "insert into Komentarz (ZmId, Opis) values ({0}, {1})", {zmId, {komentarz, 255}});
void WykonajSQL(TMCustomDBLink& link, const AnsiString& szablon, TWartosciSQL wartosci);
void WykonajSQL(TSLVBazaDanych& baza, const AnsiString& szablon, TWartosciSQL wartosci);

}    // namespace slvdb
