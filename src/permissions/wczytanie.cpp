#include "zapytanie.h"

namespace {

// PowiazanieUz links a user with an assigned warehouse (RodzajPow 2000), a supervised shop (2002) or a kind of
// permission to grant (5000). With 5001 it links a role with a kind of permission to grant.

void Dodaj(TSLVUprawnienia& zbior, int rodzaj) { zbior << TSLVUprawnienie{rodzaj}; }
void Dodaj(TMacSetOfIntegers& zbior, int id) { zbior.Add(id); }

// The statement's first column. The set stays empty while there is no connection.
template <class TZbior>
void Wczytaj(TSLVBazaDanych& baza, TZbior& zbior, const char* sql, TWartosciSQL wartosci)
{
    zbior.Clear();
    if (!baza.GetPolaczenieAktywne())
        return;
    for (TZapytanie zapytanie(baza, sql, wartosci); !zapytanie.GetEnd(); zapytanie.Next())
        Dodaj(zbior, zapytanie.GetFields(0)->GetAsInteger());
}

// Links with warehouses and shops exist from structure 7.2 on. Unless "dotyczy", there are none to ask for.
void WczytajPowiazania(TSLVBazaDanych& baza, TMacSetOfIntegers& zbior, bool dotyczy, const char* sql,
                       TWartosciSQL wartosci)
{
    if (dotyczy && (baza.FWersjaBazy == "7.2" || baza.FWersjaBazy == "7.3"))
        Wczytaj(baza, zbior, sql, wartosci);
    else
        zbior.Clear();
}

}    // namespace

void TSLVBazaDanych::WczytajUprawnieniaUzytkownika(TSLVUprawnienia& zbior, int sklepId, int id, bool wgSklepu)
{
    const char* sql = "select Rodzaj from SklepUprawnienie where SklepUzId = {0} and SklepId = {1}";
    if (wgSklepu)
        sql = "select Rodzaj from UprawnienieNaSklep where UzNSId = {0}";
    else if (sklepId < 0)
        sql = "select Rodzaj from Uprawnienie where UzId = {0}";
    Wczytaj(*this, zbior, sql, {id, sklepId});
}

void TSLVBazaDanych::WczytajDostepneUprawnieniaUzytkownika(TSLVUprawnienia& zbior, int uzId)
{
    const char* sql = "select Id from PowiazanieUz where UzId = {0} and RodzajPow = 5000";
    Wczytaj(*this, zbior, sql, {uzId});
}

void TSLVBazaDanych::WczytajDostepneUprawnieniaRoliUzytkownika(TSLVUprawnienia& zbior, int rola)
{
    const char* sql = "select Id from PowiazanieUz where UzId = {0} and RodzajPow = 5001";
    Wczytaj(*this, zbior, sql, {rola});
}

void TSLVBazaDanych::WczytajUprawnieniaRoliUzytkownika(TSLVUprawnienia& zbior, int sklepId, int rola)
{
    const char* sql = sklepId < 0 ? "select Rodzaj from RolaUprawnienie where RolaId = {0}"
                                  : "select Rodzaj from SklepRolaUprawnienie where SklepRolaId = {0} and SklepId = {1}";
    Wczytaj(*this, zbior, sql, {rola, sklepId});
}

int TSLVBazaDanych::WczytajKonfigRegTypZapisuRoliUzytkownika(int rola)
{
    if (!GetPolaczenieAktywne())
        return 0;
    return LiczbaSQL(*this, "select KonfigRegTypZapisu from Rola where RolaId = {0}", {rola});
}

void TSLVBazaDanych::WczytajPrzydzialUzytkownikaDoMagazynow(TMacSetOfIntegers& zbior, int sklepId, int uzId)
{
    const char* sql = R"(
        select P.Id
        from PowiazanieUz P, Magazyn M
        where P.Id = M.MagId and P.RodzajPow = 2000 and P.UzId = {0})";
    WczytajPowiazania(*this, zbior, sklepId < 0, sql, {uzId});
}

void TSLVBazaDanych::WczytajSklepyOpiekuna(TMacSetOfIntegers& zbior, int sklepId, int uzId)
{
    const char* sql = R"(
        select P.Id
        from PowiazanieUz P, Sklep S
        where P.Id = S.SklepId and P.RodzajPow = 2002 and P.UzId = {0})";
    WczytajPowiazania(*this, zbior, sklepId < 0, sql, {uzId});
}

void TSLVBazaDanych::WczytajOpiekunowSklepu(TMacSetOfIntegers& zbior, int sklepId)
{
    const char* sql = "select UzId from PowiazanieUz where Id = {0} and RodzajPow = 2002";
    WczytajPowiazania(*this, zbior, sklepId >= 0, sql, {sklepId});
}
