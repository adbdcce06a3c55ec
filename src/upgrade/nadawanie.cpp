#include "nadawanie.h"

#include "wykonaj_sql.h"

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

// Everywhere here kinds are counted for one user at a time, which takes the key. With "exists" PostgreSQL reads the
// whole table for every kind, since it doesn't know yet how much the steps before have added.
AnsiString Posiada(const AnsiString& warunek)
{
    return WstawDoSQL("(select count(*) from Uprawnienie P where P.UzId = U.UzId and P.Rodzaj {0}) > 0", {warunek});
}

void NadajUprawnienia(TSLVBazaDanych& baza, TRodzajeUprawnien rodzaje, const AnsiString& komu)
{
    DlaKazdego(rodzaje, [&](const AnsiString& rodzaj) {
        WykonajSQL(baza, R"(
            insert into Uprawnienie (UzId, Rodzaj)
            select U.UzId, {0}
            from Uzytkownik U
            where (select count(*) from Uprawnienie P where P.UzId = U.UzId and P.Rodzaj = {0}) = 0{1})",
                   {rodzaj, komu.IsEmpty() ? "" : " and " + komu});
    });
}

void DodajUprawnienieUzytkownikomISklepom(TSLVBazaDanych& baza, bool narzucac, TRodzajeUprawnien rodzaje, int wymagany)
{
    AnsiString komu, komuWSklepie;
    if (wymagany >= 0) {
        komu = Posiada(wymagany);
        komuWSklepie = WstawDoSQL(
            " and (select count(*) from UprawnienieNaSklep P where P.UzNSId = U.UzNSId and P.Rodzaj = {0}) > 0",
            {ToText(wymagany)});
    }
    if (narzucac)
        komu += AnsiString(komu.IsEmpty() ? "" : " and ") + "U.CentrUzNSId is null";

    DlaKazdego(rodzaje, [&](const AnsiString& rodzaj) {
        // The stamp sends the user to the shop.
        WykonajSQL(baza, R"(
            update UzNaSklep set Zmiana = getdate()
            where (select count(*) from UprawnienieNaSklep P where P.UzNSId = UzNaSklep.UzNSId and P.Rodzaj = {0}) = 0)",
                   {rodzaj});
        WykonajSQL(baza, R"(
            insert into UprawnienieNaSklep (UzNSId, Rodzaj)
            select U.UzNSId, {0}
            from UzNaSklep U
            where (select count(*) from UprawnienieNaSklep P where P.UzNSId = U.UzNSId and P.Rodzaj = {0}) = 0{1})",
                   {rodzaj, komuWSklepie});
    });
    NadajUprawnienia(baza, rodzaje, komu);
}
