#include "USLVDB.h"
#include "zapytanie.h"

namespace {

// What a row of PowiazanieUz links a user (or a role) with.
constexpr const char* przydzielonyMagazyn = "2000";
constexpr const char* sklepOpiekuna = "2002";
constexpr const char* uprawnienieDoNadania = "5000";
constexpr const char* uprawnienieDoNadaniaPrzezRole = "5001";

void Dodaj(TSLVUprawnienia& zbior, int rodzaj) { zbior << TSLVUprawnienie{rodzaj}; }
void Dodaj(TMacSetOfIntegers& zbior, int id) { zbior.Add(id); }

// The statement's first column. The set stays empty while there is no connection.
template <class TZbior>
void Wczytaj(TSLVBazaDanych& baza, TZbior& zbior, const AnsiString& sql)
{
    zbior.Clear();
    if (!baza.GetPolaczenieAktywne())
        return;
    for (TZapytanie zapytanie(baza, sql); !zapytanie.GetEnd(); zapytanie.Next())
        Dodaj(zbior, zapytanie.GetFields(0)->GetAsInteger());
}

// Head office and databases of structure 7.2 and later link users with warehouses and shops.
void WczytajPowiazania(TSLVBazaDanych& baza, TMacSetOfIntegers& zbior, bool dotyczy, const AnsiString& sql)
{
    if (dotyczy && (baza.FWersjaBazy == "7.2" || baza.FWersjaBazy == "7.3"))
        Wczytaj(baza, zbior, sql);
    else
        zbior.Clear();
}

}    // namespace

void TSLVBazaDanych::WczytajUprawnieniaUzytkownika(TSLVUprawnienia& zbior, int sklepId, int id, bool wgSklepu)
{
    if (wgSklepu)
        Wczytaj(*this, zbior, AnsiString("select Rodzaj from UprawnienieNaSklep where UzNSId = ") + ToText(id));
    else if (sklepId < 0)
        Wczytaj(*this, zbior, AnsiString("select Rodzaj from Uprawnienie where UzId = ") + ToText(id));
    else
        Wczytaj(*this, zbior, AnsiString("select Rodzaj from SklepUprawnienie where SklepId = ") + ToText(sklepId) +
                                  " and SklepUzId = " + ToText(id));
}

void TSLVBazaDanych::WczytajDostepneUprawnieniaUzytkownika(TSLVUprawnienia& zbior, int uzId)
{
    Wczytaj(*this, zbior, AnsiString("select Id from PowiazanieUz where UzId = ") + ToText(uzId) +
                              " and RodzajPow = " + uprawnienieDoNadania);
}

void TSLVBazaDanych::WczytajDostepneUprawnieniaRoliUzytkownika(TSLVUprawnienia& zbior, int rola)
{
    Wczytaj(*this, zbior, AnsiString("select Id from PowiazanieUz where UzId = ") + ToText(rola) +
                              " and RodzajPow = " + uprawnienieDoNadaniaPrzezRole);
}

void TSLVBazaDanych::WczytajUprawnieniaRoliUzytkownika(TSLVUprawnienia& zbior, int sklepId, int rola)
{
    if (sklepId < 0)
        Wczytaj(*this, zbior, AnsiString("select Rodzaj from RolaUprawnienie where RolaId = ") + ToText(rola));
    else
        Wczytaj(*this, zbior, AnsiString("select Rodzaj from SklepRolaUprawnienie where SklepId = ") + ToText(sklepId) +
                                  " and SklepRolaId = " + ToText(rola));
}

int TSLVBazaDanych::WczytajKonfigRegTypZapisuRoliUzytkownika(int rola)
{
    if (!GetPolaczenieAktywne())
        return 0;
    TZapytanie zapytanie(*this, AnsiString("select KonfigRegTypZapisu from Rola where RolaId = ") + ToText(rola));
    return zapytanie.GetEnd() ? 0 : zapytanie.GetFields(0)->GetAsInteger();
}

void TSLVBazaDanych::WczytajPrzydzialUzytkownikaDoMagazynow(TMacSetOfIntegers& zbior, int sklepId, int uzId)
{
    WczytajPowiazania(*this, zbior, sklepId < 0, AnsiString(R"(
        select P.Id
        from PowiazanieUz P, Magazyn M
        where P.Id = M.MagId and P.RodzajPow = )") + przydzielonyMagazyn + " and P.UzId = " + ToText(uzId));
}

void TSLVBazaDanych::WczytajSklepyOpiekuna(TMacSetOfIntegers& zbior, int sklepId, int uzId)
{
    WczytajPowiazania(*this, zbior, sklepId < 0, AnsiString(R"(
        select P.Id
        from PowiazanieUz P, Sklep S
        where P.Id = S.SklepId and P.RodzajPow = )") + sklepOpiekuna + " and P.UzId = " + ToText(uzId));
}

void TSLVBazaDanych::WczytajOpiekunowSklepu(TMacSetOfIntegers& zbior, int sklepId)
{
    WczytajPowiazania(*this, zbior, sklepId >= 0, AnsiString("select UzId from PowiazanieUz where Id = ") +
                                                      ToText(sklepId) + " and RodzajPow = " + sklepOpiekuna);
}
