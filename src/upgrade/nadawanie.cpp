#include "nadawanie.h"

#include "silniki.h"

namespace {

template <class TCzynnosc>
void DlaKazdego(TRodzajeUprawnien rodzaje, TCzynnosc czynnosc)
{
    for (const TZakresUprawnien& zakres : rodzaje)
        for (int rodzaj = zakres.pierwszy; rodzaj <= zakres.ostatni; ++rodzaj)
            czynnosc(ToText(rodzaj));
}

}    // namespace

AnsiString Posiada(int rodzaj) { return Posiada("= " + ToText(rodzaj)); }

AnsiString Posiada(const AnsiString& warunek)
{
    return WstawDoSQL("exists (select P.UzId from Uprawnienie P where P.UzId = U.UzId and P.Rodzaj {0})", {warunek});
}

void NadajUprawnienia(TSLVBazaDanych& baza, TRodzajeUprawnien rodzaje, const AnsiString& komu)
{
    DlaKazdego(rodzaje, [&](const AnsiString& rodzaj) {
        baza.ExecSQL(WstawDoSQL(R"(
            insert into Uprawnienie (UzId, Rodzaj)
            select U.UzId, {0}
            from Uzytkownik U
            where not exists (select P.UzId from Uprawnienie P where P.UzId = U.UzId and P.Rodzaj = {0}){1})",
                                {rodzaj, komu.Length() ? " and " + komu : ""}));
    });
}

void DodajUprawnienieUzytkownikomISklepom(TSLVBazaDanych& baza, bool narzucac, TRodzajeUprawnien rodzaje, int wymagany)
{
    const AnsiString posiadaczWSklepie = wymagany < 0 ? AnsiString() : WstawDoSQL(
        " and exists (select P.UzNSId from UprawnienieNaSklep P where P.UzNSId = U.UzNSId and P.Rodzaj = {0})",
        {ToText(wymagany)});
    DlaKazdego(rodzaje, [&](const AnsiString& rodzaj) {
        // The stamp sends the user to the shop.
        baza.ExecSQL(WstawDoSQL(R"(
            update UzNaSklep set Zmiana = getdate()
            where not exists (select P.UzNSId from UprawnienieNaSklep P where P.UzNSId = UzNaSklep.UzNSId and P.Rodzaj = {0}))",
                                {rodzaj}));
        baza.ExecSQL(WstawDoSQL(R"(
            insert into UprawnienieNaSklep (UzNSId, Rodzaj)
            select U.UzNSId, {0}
            from UzNaSklep U
            where not exists (select P.UzNSId from UprawnienieNaSklep P where P.UzNSId = U.UzNSId and P.Rodzaj = {0}){1})",
                                {rodzaj, posiadaczWSklepie}));
    });
    AnsiString komu = wymagany < 0 ? AnsiString() : Posiada(wymagany);
    if (narzucac)
        komu += AnsiString(komu.Length() ? " and " : "") + "U.CentrUzNSId is null";
    NadajUprawnienia(baza, rodzaje, komu);
}
