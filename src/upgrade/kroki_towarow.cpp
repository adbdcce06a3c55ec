#include "kroki_danych.h"
#include "rtl/Exceptions.h"
#include "zapytanie.h"

void slvdb::ZerujPoziomCenTowarow(TSLVBazaDanych& baza)
{
    baza.ExecSQL("update Towar set PoziomCen = 0, Zmiana = getdate() where PoziomCen <> 0");
}

// Only Microsoft SQL Server lacks it, and can do without it.
void slvdb::UtworzIndeksSklepFlagi(TSLVBazaDanych& baza)
{
    if (baza.FRodzajBazyDanych != MSSQLSERVER)
        return;
    try {
        baza.ExecSQL(R"(
            if not exists (select id from sysindexes where name = 'idx_SklFlgTowSklep')
                create index idx_SklFlgTowSklep on SklepFlagi (TowId, SklepId))");
    } catch (const Exception&) {    // already in the connection log
    }
}

void slvdb::DodajPanelAktualnosci(TSLVBazaDanych& baza)
{
    baza.ExecSQL(R"(
        insert into Panel (Aktywny, Rodzaj, UzId, Nazwa, T, L, H, W, Zmiana, TypAplikacji)
        select 1, 5, U.UzId, 'Aktualności', 1, 1, 217, 779, getdate(), 3
        from Uzytkownik U
        where not exists (select P.UzId from Panel P where P.UzId = U.UzId and P.Rodzaj = 5)
        order by U.UzId)");
}

void slvdb::OznaczPaneleJakoZmienione(TSLVBazaDanych& baza) { baza.ExecSQL("update Panel set Zmiana = getdate()"); }

static void DodajNotatkiSklepuInternetowego(TSLVBazaDanych& baza, int numer)
{
    WykonajSQL(baza, R"(
        insert into Notatki (TowId, Kolejnosc, Tekst, KoniecLinii)
        select T.TowId, {0}, '1', '0'
        from Towar T
        where T.WysylacNaSklepInternetowy = 1
          and not exists (select N.TowId from Notatki N where N.TowId = T.TowId and N.Kolejnosc = {0}))",
               {numer});
}

// The first goods of each article. Goods have no index by article, so they are gone through once for all articles.
void slvdb::UstawGlowneTowaryArtykulow(TSLVBazaDanych& baza)
{
    if (baza.FRodzajBazyDanych == MYSQL) {
        baza.ExecSQL(R"(
            update Artykul A join (select ArtId, min(TowId) as TowId from Towar group by ArtId) T on T.ArtId = A.ArtId
            set A.GlownyTowId = T.TowId
            where A.GlownyTowId is null)");
        baza.ExecSQL(R"(
            update SklepArtykul A join (
                    select SklepId, SklepArtId, min(SklepTowId) as SklepTowId from SklepTowar group by SklepId, SklepArtId) T
                on T.SklepId = A.SklepId and T.SklepArtId = A.SklepArtId
            set A.GlownySklepTowId = T.SklepTowId
            where A.GlownySklepTowId is null)");
    } else {
        baza.ExecSQL(R"(
            update Artykul set GlownyTowId = T.TowId
            from (select ArtId, min(TowId) as TowId from Towar group by ArtId) T
            where T.ArtId = Artykul.ArtId and Artykul.GlownyTowId is null)");
        baza.ExecSQL(R"(
            update SklepArtykul set GlownySklepTowId = T.SklepTowId
            from (select SklepId, SklepArtId, min(SklepTowId) as SklepTowId from SklepTowar group by SklepId, SklepArtId) T
            where T.SklepId = SklepArtykul.SklepId and T.SklepArtId = SklepArtykul.SklepArtId
              and SklepArtykul.GlownySklepTowId is null)");
    }
    DodajNotatkiSklepuInternetowego(baza, 138);
}

void slvdb::DodajNotatkiTowarowSklepuInternetowego(TSLVBazaDanych& baza) { DodajNotatkiSklepuInternetowego(baza, 148); }

// Kind 4 is told by the positions: the first, numbered 1, has goods tracked by batches (3), the others take less than a
// whole piece, and there are at least two, each with goods of its own.
void slvdb::PrzeklasyfikujWzorce(TSLVBazaDanych& baza)
{
    baza.ExecSQL(R"(
        update Wzorzec set TypWzorca = 4
        where TypWzorca = 0 and CentrWzId is null
          and exists (
            select P.WzId
            from PozWz P, Towar T
            where P.WzId = Wzorzec.WzId and P.Kolejnosc = 1 and coalesce(P.IloscPlus, 0) < 1 and coalesce(P.IloscMinus, 0) <= 1
              and T.TowId = P.TowId and coalesce(T.TypTowaru, 0) = 0 and T.SledzPartii = 3)
          and not exists (
            select P.WzId
            from PozWz P
            where P.WzId = Wzorzec.WzId and (P.Kolejnosc < 1 or P.Kolejnosc > 1 and P.IloscMinus >= 1))
          and 2 <= (select count(*) from PozWz P where P.WzId = Wzorzec.WzId)
          and (select count(*) from PozWz P where P.WzId = Wzorzec.WzId)
            = (select count(distinct coalesce(P.TowId, 0)) from PozWz P where P.WzId = Wzorzec.WzId))");
}

// The catalogue of goods that the category stands for has changed its name.
void slvdb::ZmienNazwyKategoriiZewnBazy(TSLVBazaDanych& baza)
{
    int dawna = -1, nowa = -1;
    for (TZapytanie kategorie(baza,
                              "select KatId, Nazwa from Kategoria where Nazwa in ('Norvex', 'Tamrix') order by KatId");
         !kategorie.GetEnd(); kategorie.Next())
        (AnsiCompareText(kategorie.GetFields(1)->GetAsString(), "Norvex") ? nowa : dawna) =
            kategorie.GetFields(0)->GetAsInteger();
    if (dawna < 0)
        return;
    if (nowa >= 0)
        WykonajSQL(baza, "update Kategoria set Nazwa = 'TamrixOld' where KatId = {0}", {nowa});
    WykonajSQL(baza, "update Kategoria set Nazwa = 'Tamrix' where KatId = {0}", {dawna});
}

void slvdb::DodajDomyslneReguly(TSLVBazaDanych& baza)
{
    constexpr struct {
        int typ;
        const char* nazwa;
    } reguly[] = {
        {100, "Rabat procentowy na pozycję"}, {101, "Rabat procentowy na paragon"}, {102, "Rabat kwotowy na paragon"},
        {103, "Ręczna zmiana ceny towaru"},   {104, "Rabat kontrahenta"},
    };
    for (const auto& regula : reguly)
        if (TZapytanie(baza, "select RegulaId from Regula where Typ = {0}", {regula.typ}).GetEnd())
            WykonajSQL(baza, R"(
                insert into Regula (Nazwa, Typ, Priorytet, Aktywny, Zmiana, Utworzono)
                values ({0}, {1}, 0, 1, getdate(), getdate()))",
                       {regula.nazwa, regula.typ});
}

void slvdb::UstawOpcje2Dokumentow146(TSLVBazaDanych& baza)
{
    baza.ExecSQL(R"(
        update Dok set Opcja2 = 1, Zmiana = getdate()
        where TypDok = 146 and Aktywny <> 0 and Opcja1 in (2, 3, 4) and Opcja2 = 0)");
}

void slvdb::OznaczOpakowaniaDRSJakoWlasne(TSLVBazaDanych& baza)
{
    constexpr const char* nieoznaczone = R"(
        where Towar.TypTowaru = 6
          and exists (select O.TowId from TowOpak O where O.Znaczenie = 1 and O.OpakId = Towar.TowId)
          and not exists (select P.TowId from TowIntParam P where P.TowId = Towar.TowId and P.Znaczenie = 10))";
    baza.ExecSQL(AnsiString("update Towar set Zmiana = getdate()") + nieoznaczone);
    baza.ExecSQL(AnsiString("insert into TowIntParam (TowId, Znaczenie, Param) select TowId, 10, 1 from Towar") +
                 nieoznaczone);
}
