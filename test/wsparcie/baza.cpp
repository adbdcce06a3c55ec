#include "wsparcie/baza.h"

#include "USLVDBEr.h"
#include "tollib/TMConfig.h"
#include "zapytanie.h"

TPrzezBaze::TPrzezBaze(const TProbnaBaza& sklep)
{
    sklep.ZapiszPolaczenie("Sklep");
    Polacz(Slv, "Sklep");
}

TPoUpgrade::TPoUpgrade()
{
    Slv.WewnUpgradeDowngrade("", nullptr);
    Slv.StartTransakcji();
}

void Polacz(TSLVBazaDanych& baza, const AnsiString& zapisanePolaczenie)
{
    TMConfig parametry;
    TSLVBazaDanych::WczytajParametryPolaczenia(&parametry, zapisanePolaczenie);
    baza.DostosujDoParametrowPolaczenia(&parametry, zapisanePolaczenie);
    baza.WewnPolacz();
}

AnsiString Wiersze(TSLVBazaDanych& baza, const AnsiString& sql)
{
    AnsiString wynik;
    for (TZapytanie wiersze(baza, sql); !wiersze.GetEnd(); wiersze.Next()) {
        wynik += wynik.IsEmpty() ? "" : "|";
        for (int i = 0; i < wiersze.GetFields().GetCount(); ++i)
            wynik += (i ? "," : "") + wiersze.GetFields(i)->GetAsString();
    }
    return wynik;
}

int KodBledu(const std::function<void()>& praca)
{
    try {
        praca();
        return 0;
    } catch (const ESLVDBError& blad) {
        return blad.GetKod();
    }
}
