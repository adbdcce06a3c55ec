#include "nadawanie.h"

#include "polecenie_sql.h"
#include "silniki.h"

namespace {

template <class TCzynnosc>
void DlaKazdego(TRodzajeUprawnien rodzaje, TCzynnosc czynnosc)
{
    for (const TZakresUprawnien& zakres : rodzaje)
        for (int rodzaj = zakres.pierwszy; rodzaj <= zakres.ostatni; ++rodzaj)
            czynnosc(rodzaj);
}

// Does a user that the head office keeps for a shop hold the kind? 0 or 1.
AnsiString PosiadaWSklepie(int rodzaj)
{
    return WstawDoSQL(
        "(select count(*) from UprawnienieNaSklep P where P.UzNSId = UzNaSklep.UzNSId and P.Rodzaj = {0})",
        {ToText(rodzaj)});
}

// The stamp sends the users to their shops. One for all kinds: PostgreSQL keeps each state of a row until the
// transaction ends, and goes through them all whenever it needs the row. Nor does a row get it twice: PostgreSQL would
// then look for its shop, which may be gone.
void OznaczUzytkownikowSklepow(TSLVBazaDanych& baza, TRodzajeUprawnien rodzaje)
{
    AnsiString brakuje;
    DlaKazdego(rodzaje, [&](int rodzaj) {
        brakuje += AnsiString(brakuje.IsEmpty() ? "" : " or ") + PosiadaWSklepie(rodzaj) + " = 0";
    });
    baza.ExecSQL("update UzNaSklep set Zmiana = getdate() where (Zmiana is null or Zmiana <> getdate()) and (" +
                 brakuje + ")");
}

}    // namespace

AnsiString slvdb::Posiada(int rodzaj) { return Posiada("= " + ToText(rodzaj)); }

// Everywhere here kinds are counted for one user at a time, which takes the key. With "exists" PostgreSQL reads the
// whole table for every kind, since it doesn't know yet how much the steps before have added.
AnsiString slvdb::Posiada(const AnsiString& warunek)
{
    return WstawDoSQL("(select count(*) from Uprawnienie P where P.UzId = U.UzId and P.Rodzaj {0}) > 0", {warunek});
}

void slvdb::NadajUprawnienia(TSLVBazaDanych& baza, TRodzajeUprawnien rodzaje, const AnsiString& komu)
{
    DlaKazdego(rodzaje, [&](int rodzaj) {
        WykonajSQL(baza, R"(
            insert into Uprawnienie (UzId, Rodzaj)
            select U.UzId, {0}
            from Uzytkownik U
            where (select count(*) from Uprawnienie P where P.UzId = U.UzId and P.Rodzaj = {0}) = 0{1})",
                   {rodzaj, KodSQL{komu.IsEmpty() ? komu : " and " + komu}});
    });
}

void slvdb::DodajUprawnienieUzytkownikomISklepom(TSLVBazaDanych& baza, bool narzucac, TRodzajeUprawnien rodzaje,
                                                 int wymagany)
{
    AnsiString komu, komuWSklepie;
    if (wymagany >= 0) {
        komu = Posiada(wymagany);
        komuWSklepie = " and " + PosiadaWSklepie(wymagany) + " = 1";
    }
    if (narzucac)
        komu += AnsiString(komu.IsEmpty() ? "" : " and ") + "U.CentrUzNSId is null";

    OznaczUzytkownikowSklepow(baza, rodzaje);
    DlaKazdego(rodzaje, [&](int rodzaj) {
        WykonajSQL(baza, R"(
            insert into UprawnienieNaSklep (UzNSId, Rodzaj)
            select UzNSId, {0}
            from UzNaSklep
            where {1} = 0{2})",
                   {rodzaj, KodSQL{PosiadaWSklepie(rodzaj)}, KodSQL{komuWSklepie}});
    });
    NadajUprawnienia(baza, rodzaje, komu);
}
