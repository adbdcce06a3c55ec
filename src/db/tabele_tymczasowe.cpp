#include "polecenie_sql.h"
#include "silniki.h"
#include "tollib/TMUpdate.h"

void TSLVBazaDanych::PrzygotujTabeleTempIdsy(const AnsiString& nazwa)
{
    TempTabCreate(nazwa, "Id numeric(9) unique", "", nullptr);
}

void TSLVBazaDanych::ZaladujTempIdsy(const AnsiString& nazwa, const TMacSetOfIntegers& idsy)
{
    TMUpdate wiersze;
    wiersze.SetLink(FLinkGlowny.get());
    wiersze.SetSQL("insert into " + TempTabName(nazwa) + " (Id) values (:Id)");
    wiersze.BeginUpdate();
    for (const int id : idsy) {
        wiersze.ParamByName("Id")->SetAsInteger(id);
        wiersze.ExecSQL();
    }
    wiersze.Fetch();
    wiersze.EndUpdate();
}

AnsiString TSLVBazaDanych::UtworzSelectSQLZTabeliTemp(const AnsiString& nazwa) const
{
    return "select Id from  " + TempTabName(nazwa);
}

void TSLVBazaDanych::UsunTabeleTempIdsy(const AnsiString& nazwa) { TempTabDrop(nazwa, nullptr); }

void TSLVBazaDanych::TempTabCreate(const AnsiString& nazwa, const AnsiString& kolumny, const AnsiString& klucz,
                                   TMOdbcLink* link)
{
    const TSilnik& silnik = Silnik(link);
    if (silnik.najpierwUsunTymczasowa)
        TempTabDrop(nazwa, link);
    const AnsiString kluczGlowny =
        klucz.IsEmpty() ? "" : ",\r\n constraint pk" + nazwa + " primary key (" + klucz + ")";
    WykonajSQL(link ? *link : *FLinkGlowny, silnik.utworzTymczasowa, {KodSQL{nazwa}, KodSQL{kolumny + kluczGlowny}});
}

void TSLVBazaDanych::TempTabDrop(const AnsiString& nazwa, TMOdbcLink* link)
{
    WykonajSQL(link ? *link : *FLinkGlowny, Silnik(link).usunTymczasowa, {KodSQL{nazwa}});
}

AnsiString TSLVBazaDanych::TempTabName(const AnsiString& nazwa) const
{
    return Silnik().przedrostekTymczasowej + nazwa;
}
