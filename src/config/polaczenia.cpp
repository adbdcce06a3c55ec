#include "USLVDB.h"
#include "klucz_ustawien.h"
#include "tollib/TMConfig.h"
#include "tollib/TxTools.h"

namespace {

const char uzytkownikPolaczenia[] = "Uzytkownik";    // older place of the connection's last user

TKluczUstawien KluczPolaczenia(const AnsiString& nazwa) { return KluczMaszyny("Bazy\\" + Trim(nazwa)); }

// Blanks and "\" alone would name the key that holds all connections.
bool CzyNazwaPolaczenia(const AnsiString& nazwa) { return TxTools(Trim(nazwa)).ContainsAnyOtherChar("\\ "); }

void UsunPozaZapisanymi(TSLVKonfigReg& klucz, const TStringList& zapisane)
{
    TStringList wartosci;
    klucz.GetValueNames(&wartosci);
    for (const AnsiString& nazwa : wartosci)
        if (zapisane.IndexOf(nazwa) < 0)
            klucz.DeleteValue(nazwa);
}

}    // namespace

void TSLVBazaDanych::WczytajPolaczenia(TStringList* lista, bool tylkoZewnetrzne, bool bezLiniiPolecen)
{
    const bool wgLinii = !bezLiniiPolecen && CzyUruchomionoDlaChmury();
    TStringList dozwolone;
    if (wgLinii && tylkoZewnetrzne)
        ListaZewnBazZCmdLine(&dozwolone);
    else if (wgLinii) {
        AnsiString polaczenie, uzytkownik, haslo;
        DekodujParametryPolaczeniaCpar(polaczenie, uzytkownik, haslo);
        dozwolone.Add(polaczenie);
    }
    lista->Clear();
    OdczytajZKlucza(KluczMaszyny("Bazy"), [&](TSLVKonfigReg& klucz) {
        if (!klucz.GetCurrentKey())    // connections are never kept in a database
            return;
        TStringList nazwy;
        klucz.GetKeyNames(&nazwy);
        for (const AnsiString& nazwa : nazwy)
            if (!wgLinii || dozwolone.IndexOf(nazwa) >= 0)
                lista->Add(nazwa);
    });
}

void TSLVBazaDanych::WczytajParametryPolaczenia(TMConfig* parametry, const AnsiString& nazwa)
{
    parametry->Forget();
    OdczytajZKlucza(KluczPolaczenia(nazwa), [&](TSLVKonfigReg& klucz) {
        if (!klucz.GetCurrentKey())
            return;
        TStringList wartosci;
        klucz.GetValueNames(&wartosci);
        for (const AnsiString& wartosc : wartosci) {
            const AnsiString parametr = Trim(wartosc);
            if (parametr.IsEmpty() || klucz.GetDataType(parametr) != rdString)
                continue;
            TMCfgParam& cel = parametry->Param(parametr);
            cel.SetValue(Trim(klucz.ReadString(parametr)));
            cel.ReadState = 0;
        }
    });
}

void TSLVBazaDanych::ZapiszParametryPolaczenia(TMConfig* parametry, const AnsiString& nazwa)
{
    if (!CzyNazwaPolaczenia(nazwa))
        return;
    TestPrzedZapisemLocalMachine(true);
    ZapiszWKluczu(KluczPolaczenia(nazwa), [&](TSLVKonfigReg& klucz) {
        TStringList zapisane;
        for (int i = 0; i < parametry->Params.GetCount(); i++) {
            const TMCfgParam& parametr = *parametry->Params.GetParams(i);
            const AnsiString nazwaParametru = Trim(parametr.GetName());
            if (nazwaParametru.IsEmpty() || AnsiCompareText(nazwaParametru, uzytkownikPolaczenia) == 0)
                continue;
            klucz.WriteString(nazwaParametru, Trim(parametr.GetValue()));
            zapisane.Add(nazwaParametru);
        }
        UsunPozaZapisanymi(klucz, zapisane);
    });
}

void TSLVBazaDanych::UsunPolaczenie(const AnsiString& nazwa)
{
    if (!CzyNazwaPolaczenia(nazwa))
        return;
    TestPrzedZapisemLocalMachine(true);
    UsunKlucz(KluczPolaczenia(nazwa));
}

AnsiString TSLVBazaDanych::WczytajDomyslnePolaczenie()
{
    const AnsiString ostatnie = OdczytajTekst(KluczUzytkownika("OstatniePolaczenie"), "Baza").value_or("");
    return ostatnie.IsEmpty() ? OdczytajTekst(KluczMaszyny("Bazy"), "Baza").value_or("") : ostatnie;
}

void TSLVBazaDanych::ZapiszDomyslnePolaczenie(const AnsiString& nazwa)
{
    ZapiszPola(KluczUzytkownika("OstatniePolaczenie"), {{"Baza", Trim(nazwa)}});
}

AnsiString TSLVBazaDanych::OdczytajDomyslnegoUzytkownikaPolaczenia(const AnsiString& nazwa)
{
    const AnsiString ostatni = OdczytajTekst(KluczUzytkownika("OstatniUzytkownik"), Trim(nazwa)).value_or("");
    return ostatni.IsEmpty() ? OdczytajTekst(KluczPolaczenia(nazwa), uzytkownikPolaczenia).value_or("") : ostatni;
}

void TSLVBazaDanych::ZapiszDomyslnegoUzytkownikaPolaczenia(const AnsiString& nazwa, const AnsiString& uzytkownik)
{
    if (!Trim(nazwa).IsEmpty())
        ZapiszPola(KluczUzytkownika("OstatniUzytkownik"), {{Trim(nazwa), Trim(uzytkownik)}});
}

bool TSLVBazaDanych::CzyPolaczenieRuntime(const AnsiString& nazwa)
{
    TMConfig parametry;
    WczytajParametryPolaczenia(&parametry, nazwa);
    const int rodzaj = DekodujRodzajBazyDanych(&parametry);
    const AnsiString zrodlo = Trim(parametry.ParamByName("OdbcDsn")->GetValue());
    if ((rodzaj != SYBASESQLANY && rodzaj != SYBASEASEANY) || zrodlo.IsEmpty())
        return false;
    AnsiString start;    // the command that starts the engine; the user's data source hides the machine's
    for (const TRegistryRoot korzen : {HKEY_CURRENT_USER, HKEY_LOCAL_MACHINE})
        if (OdczytajPola({korzen, "Software\\ODBC\\ODBC.INI\\" + zrodlo}, {{"Start", &start}}))
            break;
    return TxTools(start).ContainsStr("rtdsk", true) || TxTools(start).ContainsStr("rteng", true);
}
