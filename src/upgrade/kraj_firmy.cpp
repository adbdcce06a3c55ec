#include "kroki_danych.h"
#include "ustawienia_w_bazie.h"
#include "waluta_krajowa.h"
#include "zapytanie.h"

namespace {

int ZnajdzLubDodajPolske(TSLVBazaDanych& baza)    // -1 when no currency is there to go with it
{
    TZapytanie kraje(baza,
                     "select KrajId from Kraj where Nazwa = 'Polska' and Kod = 'PL' and Aktywny = 1 order by KrajId");
    if (!kraje.GetEnd())
        return kraje.GetFields(0)->GetAsInteger();
    const int walId = WalutaKrajowa(baza);
    if (walId <= 0)
        return -1;
    WykonajSQL(baza, "insert into Kraj (WalId, Kod, Nazwa, Aktywny) values ({0}, 'PL', 'Polska', 1)", {walId});
    return baza.PobierzAutoId();
}

bool CzyObcyNIP(const AnsiString& nip)
{
    const auto cyfra = [&](int i) { return nip[i] >= '0' && nip[i] <= '9'; };
    return nip.Length() >= 2 && !cyfra(0) && !cyfra(1) && nip.Substring(0, 2) != "PL";
}

}    // namespace

void slvdb::UstawKrajFirmy(TSLVBazaDanych& baza)
{
    constexpr TUstawienie kraj = {"Firma", "Kraj"};    // a name until now, from now on an id
    const int polska = ZnajdzLubDodajPolske(baza);
    if (polska < 0 || OdczytajLiczbe(baza, kraj, -1) > 0 ||
        CzyObcyNIP(OdczytajUstawienie(baza, {"Firma", "NIP"}).value_or("")))
        return;
    ZapiszUstawienie(baza, kraj, ToText(polska));
    ZapiszUstawienie(baza, {"Firma", "KodKraju"}, "PL");
}
