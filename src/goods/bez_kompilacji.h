#pragma once
#include "rtl/Exceptions.h"
#include "silniki.h"
#include "zapytanie.h"

inline namespace slvdb {

// PostgreSQL compiles the large statements for goods, which takes it a second and saves less. For one scope it doesn't.
class TBezKompilacji {
public:
    explicit TBezKompilacji(TSLVBazaDanych& baza) : FBaza(baza)
    {
        const char* const sql = baza.Silnik().bezKompilacji;
        if (!sql)
            return;
        const TZapytanie dotad(baza, sql);
        FDotad = dotad.GetEnd() ? "" : dotad.FieldByName("Dotad")->GetAsString();
    }
    ~TBezKompilacji()
    {
        if (FDotad != "on")
            return;
        try {
            const TBezLogu bezLogu(FBaza);
            FBaza.ExecSQL(FBaza.Silnik().znowuKompiluj);
        } catch (const Exception&) {
            // The connection is gone, and its settings with it.
        }
    }
    TBezKompilacji(const TBezKompilacji&) = delete;
    TBezKompilacji& operator=(const TBezKompilacji&) = delete;

private:
    TSLVBazaDanych& FBaza;
    AnsiString FDotad;
};

}    // namespace slvdb
