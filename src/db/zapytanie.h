#pragma once
#include "polecenie_sql.h"
#include "tollib/TKMQuery.h"

inline namespace slvdb {

// A statement that reads, opened at once and standing on its first row.
// TZapytanie towar(baza, "select Nazwa from Towar where Kod = {0}", {kod});
class TZapytanie : public TKMQuery {
public:
    TZapytanie(TMCustomDBLink& link, const AnsiString& sql)
    {
        SetLink(&link);
        SetSQL(sql);
        Open();
    }
    TZapytanie(TSLVBazaDanych& baza, const AnsiString& sql) : TZapytanie(*baza.FLinkGlowny, sql) {}
    TZapytanie(TMCustomDBLink& link, const AnsiString& szablon, TWartosciSQL wartosci)
        : TZapytanie(link, ZlozSQL(link, szablon, wartosci))
    {
    }
    TZapytanie(TSLVBazaDanych& baza, const AnsiString& szablon, TWartosciSQL wartosci)
        : TZapytanie(*baza.FLinkGlowny, szablon, wartosci)
    {
    }
};

// The first column of the first row as a number; null counts as 0.
template <class TMiejsce>    // the database object, or a link
int LiczbaSQL(TMiejsce& miejsce, const AnsiString& szablon, TWartosciSQL wartosci, int bezWiersza = 0)
{
    TZapytanie wynik(miejsce, szablon, wartosci);
    return wynik.GetEnd() ? bezWiersza : wynik.GetFields(0)->GetAsInteger();
}
template <class TMiejsce>
int LiczbaSQL(TMiejsce& miejsce, const AnsiString& sql)
{
    return LiczbaSQL(miejsce, "{0}", {KodSQL{sql}});
}

}    // namespace slvdb
