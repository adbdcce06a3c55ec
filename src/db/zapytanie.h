#pragma once
#include "USLVDB.h"
#include "tollib/TKMQuery.h"

// A statement that reads, opened at once and standing on its first row.
class TZapytanie : public TKMQuery {
public:
    TZapytanie(TMCustomDBLink& link, const AnsiString& sql)
    {
        SetLink(&link);
        SetSQL(sql);
        Open();
    }
    TZapytanie(TSLVBazaDanych& baza, const AnsiString& sql) : TZapytanie(*baza.FLinkGlowny, sql) {}
};
