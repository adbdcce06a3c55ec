#include <algorithm>
#include <map>
#include <set>

#include "kroki_danych.h"
#include "tollib/TxTools.h"
#include "waluta_krajowa.h"
#include "zapytanie.h"

namespace {

constexpr int szerokoscNumeru = 40;    // of KontoBankoweKontr.Numer

AnsiString SameCyfry(const AnsiString& numer)
{
    TxTools cyfry(numer);
    cyfry.DelAnyOtherChar("0123456789");
    return cyfry.GetText();
}

constexpr int bezBanku = -1;

// The banks, found by sort code or name in any letter case. Of several alike the first counts.
class TBanki {
public:
    explicit TBanki(TSLVBazaDanych& baza) : FBaza(baza)
    {
        for (TZapytanie banki(baza, "select BankId, Nazwa, NrRozliBank from Bank order by BankId"); !banki.GetEnd();
             banki.Next())
            Zapamietaj(banki.GetFields(0)->GetAsInteger(), banki.GetFields(1)->GetAsString(),
                       banki.GetFields(2)->GetAsString());
    }

    // `nazwa` is what the contractor calls his bank.
    int ZnajdzLubDodaj(const AnsiString& nrRozliczeniowy, const AnsiString& nazwa, int kontrId)
    {
        if (const auto bank = FWgNumeru.find(nrRozliczeniowy); bank != FWgNumeru.end())
            return bank->second;
        if (!nazwa.Length())
            return bezBanku;
        if (const int bank = Znajdz(nazwa, kontrId); bank != bezBanku)
            return bank;
        WykonajSQL(FBaza, R"(
            insert into Bank (Nazwa, Adres, Aktywny, Zmiana, NrRozliBank)
            select Bank, '', 1, getdate(), '' from Kontrahent where KontrId = {0})",
                   {kontrId});
        const int nowy = FBaza.PobierzAutoId();
        Zapamietaj(nowy, nazwa, "");
        return nowy;
    }

private:
    // A letter that the program doesn't know reads as a question mark, and so do others: then the database compares.
    int Znajdz(const AnsiString& nazwa, int kontrId)
    {
        if (nazwa.Find("?") >= 0)
            return LiczbaSQL(FBaza, R"(
                select B.BankId
                from Bank B join Kontrahent K on K.Bank = B.Nazwa
                where K.KontrId = {0}
                order by B.BankId)",
                             {kontrId}, bezBanku);
        const auto bank = FWgNazwy.find(AnsiUpperCase(nazwa));
        return bank == FWgNazwy.end() ? bezBanku : bank->second;
    }

    void Zapamietaj(int bankId, const AnsiString& nazwa, const AnsiString& nrRozliczeniowy)
    {
        if (nrRozliczeniowy.Length())
            FWgNumeru.emplace(nrRozliczeniowy, bankId);
        FWgNazwy.emplace(AnsiUpperCase(nazwa), bankId);
    }

    TSLVBazaDanych& FBaza;
    std::map<AnsiString, int> FWgNumeru, FWgNazwy;
};

// By one pair of statements for many contractors. The bank's name is copied inside the database, which knows more
// letters than the program.
void DodajKonta(TSLVBazaDanych& baza, int bankId, const AnsiString& numerSQL, const std::vector<int>& kontrahenci,
                int walId)
{
    constexpr size_t paczka = 500;
    for (size_t od = 0; od < kontrahenci.size(); od += paczka) {
        AnsiString idsy;
        for (size_t i = od; i < std::min(od + paczka, kontrahenci.size()); ++i)
            idsy += (idsy.IsEmpty() ? "" : ", ") + ToText(kontrahenci[i]);
        WykonajSQL(baza, R"(
            insert into KontoBankoweKontr (Numer, KontrId, Nazwa, Typ, Domyslne, Aktywne, WykazVat, BankId, WalId)
            select {0}, K.KontrId, '', 0, 1, 1, 0, {1}, {2}
            from Kontrahent K
            where K.KontrId in ({3}))",
                   {KodSQL{numerSQL}, bankId < 0 ? TWartoscSQL() : bankId, walId, KodSQL{idsy}});
        WykonajSQL(baza, "update Kontrahent set Zmiana = getdate(){0} where KontrId in ({1})",
                   {KodSQL{bankId > 0 ? ", Bank = (select Nazwa from Bank where BankId = " + ToText(bankId) + ")" : ""},
                    KodSQL{idsy}});
    }
}

}    // namespace

void slvdb::PrzeniesKontaBankoweKontrahentow(TSLVBazaDanych& baza)
{
    const int walId = WalutaKrajowa(baza);
    if (walId <= 0)
        return;
    std::set<std::pair<int, AnsiString>> przeniesione;
    for (TZapytanie konta(baza, "select KontrId, Numer from KontoBankoweKontr"); !konta.GetEnd(); konta.Next())
        przeniesione.emplace(konta.GetFields(0)->GetAsInteger(), SameCyfry(konta.GetFields(1)->GetAsString()));

    TBanki banki(baza);
    std::map<std::pair<int, AnsiString>, std::vector<int>> nowe;    // by bank and by the SQL that gives the number
    for (TZapytanie kontrahenci(baza, "select KontrId, Konto, Bank from Kontrahent where Konto <> '' order by KontrId");
         !kontrahenci.GetEnd(); kontrahenci.Next()) {
        const int kontrId = kontrahenci.GetFields(0)->GetAsInteger();
        const AnsiString konto = kontrahenci.GetFields(1)->GetAsString(), cyfry = SameCyfry(konto);
        if (!cyfry.Length() || przeniesione.contains({kontrId, cyfry}))
            continue;
        const AnsiString bezOdstepow = Replace(konto, " ", "");
        if (bezOdstepow.Length() > szerokoscNumeru)
            continue;
        const AnsiString numerSQL = konto.Length() <= szerokoscNumeru ? "K.Konto" : baza.Literal(bezOdstepow);
        // The sort code follows the two check digits.
        const int bankId =
            banki.ZnajdzLubDodaj(cyfry.Substring(2, 8), kontrahenci.GetFields(2)->GetAsString(), kontrId);
        nowe[{bankId, numerSQL}].push_back(kontrId);
    }
    for (const auto& [klucz, konta] : nowe)
        DodajKonta(baza, klucz.first, klucz.second, konta, walId);
}
