#include "USLVDBEr.h"
#include "tollib/TMConfig.h"
#include "zapytanie.h"

namespace {

// After a failure the object is disconnected.
void PolaczIPrzygotuj(TSLVBazaDanych& baza, const AnsiString& nazwa, const std::function<void()>& przygotuj)
{
    baza.Odlacz();
    try {
        TMConfig parametry;
        TSLVBazaDanych::WczytajParametryPolaczenia(&parametry, nazwa);
        baza.DostosujDoParametrowPolaczenia(&parametry, nazwa);
        baza.WewnPolacz();
        przygotuj();
    } catch (...) {
        baza.Odlacz();
        throw;
    }
}

// Among the active users with permissions, administrators first; -1 when nobody fits.
int ZnajdzUzytkownika(TSLVBazaDanych& baza, const AnsiString& identyfikator, bool dokladnie)
{
    TZapytanie uzytkownicy(baza, R"(
        select U.UzId, U.Identyfikator
        from Uzytkownik U inner join Uprawnienie UP on U.UzId = UP.UzId
        where U.Aktywny <> 0
        group by (case when UP.Rodzaj = 0 then 1 else 0 end), U.UzId, U.Identyfikator
        order by (case when UP.Rodzaj = 0 then 1 else 0 end) desc, U.UzId)");
    const int pierwszy = uzytkownicy.GetEnd() ? -1 : uzytkownicy.FieldByName("UzId")->GetAsInteger();
    if (!dokladnie && identyfikator.IsEmpty())
        return pierwszy;
    for (; !uzytkownicy.GetEnd(); uzytkownicy.Next())
        if (AnsiCompareText(Trim(uzytkownicy.FieldByName("Identyfikator")->GetAsString()), Trim(identyfikator)) == 0)
            return uzytkownicy.FieldByName("UzId")->GetAsInteger();
    return dokladnie ? -1 : pierwszy;
}

// An administrator, else an active user, else anybody; -1 when there are no users.
int ZnajdzUzytkownikaSerwisu(TSLVBazaDanych& baza)
{
    TZapytanie uzytkownik(baza, R"(
        select top 1 U.UzId
        from Uzytkownik U left join Uprawnienie UP on U.UzId = UP.UzId
        group by (case when UP.Rodzaj = 0 then 1 else 0 end), U.UzId, U.Aktywny
        order by (case when UP.Rodzaj = 0 then 1 else 0 end) desc, U.Aktywny desc, U.UzId)");
    return uzytkownik.GetEnd() ? -1 : uzytkownik.FieldByName("UzId")->GetAsInteger();
}

}    // namespace

void TSLVBazaDanych::PolaczBezOkna(const AnsiString& nazwa, const AnsiString& identyfikator, bool dokladnie)
{
    PolaczIPrzygotuj(*this, nazwa, [&] {
        WewnUpgradeDowngrade(identyfikator, nullptr);
        FUzId = ZnajdzUzytkownika(*this, identyfikator, dokladnie);
        if (FUzId < 0) {
            const Exception ktory("Identyfikator \"" + identyfikator + "\"");
            throw ESLVDBError(bladBrakAdministratora, "", &ktory);
        }
        OdswiezDaneUzytkownika(false);
        if (!FUprawnienia.Contains(uprawnienieLogowanie))
            throw ESLVDBError(bladBrakPrawaLogowania, "", nullptr);
    });
    WewnRozpocznijSesje();
}

void TSLVBazaDanych::PolaczBezOknaSerwis(const AnsiString& nazwa)
{
    PolaczIPrzygotuj(*this, nazwa, [&] {
        FUzId = ZnajdzUzytkownikaSerwisu(*this);
        if (FUzId < 0)
            throw ESLVDBError(bladBrakAdministratora, "", nullptr);
    });
    WewnRozpocznijSesje();
}

void TSLVBazaDanych::PolaczBezSesji(const AnsiString& nazwa)
{
    PolaczIPrzygotuj(*this, nazwa, [&] { WewnUpgradeDowngrade("", nullptr); });
}
