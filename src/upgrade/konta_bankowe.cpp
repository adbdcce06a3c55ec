#include <algorithm>
#include <map>
#include <set>

#include "kroki_danych.h"
#include "tollib/TxTools.h"
#include "waluta_krajowa.h"
#include "wykonaj_sql.h"
#include "zapytanie.h"

namespace {

constexpr int szerokoscNumeru = 40;    // of KontoBankoweKontr.Numer

AnsiString SameCyfry(const AnsiString& numer)
{
    TxTools cyfry(numer);
    cyfry.DelAnyOtherChar("0123456789");
    return cyfry.GetText();
}

struct TBank {
    int id = -1;    // -1: none
    AnsiString nazwa;
};

// The banks, found by sort code or name in any letter case. Of several alike the first counts.
class TBanki {
public:
    explicit TBanki(TSLVBazaDanych& baza) : FBaza(baza)
    {
        for (TZapytanie banki(baza, "select BankId, Nazwa, NrRozliBank from Bank order by BankId"); !banki.GetEnd();
             banki.Next())
            Zapamietaj({banki.GetFields(0)->GetAsInteger(), banki.GetFields(1)->GetAsString()},
                       banki.GetFields(2)->GetAsString());
    }

    TBank ZnajdzLubDodaj(const AnsiString& nrRozliczeniowy, const AnsiString& nazwa)
    {
        if (const auto bank = FWgNumeru.find(nrRozliczeniowy); bank != FWgNumeru.end())
            return bank->second;
        if (!nazwa.Length())
            return {};
        if (const auto bank = FWgNazwy.find(AnsiUpperCase(nazwa)); bank != FWgNazwy.end())
            return bank->second;
        WykonajZKawalkow(FBaza,
                   "insert into Bank (Nazwa, Adres, Aktywny, Zmiana, NrRozliBank) values ({0}, '', 1, getdate(), '')",
                   {FBaza.Literal(nazwa)});
        const TBank nowy = {FBaza.PobierzAutoId(), nazwa};
        Zapamietaj(nowy, "");
        return nowy;
    }

private:
    void Zapamietaj(const TBank& bank, const AnsiString& nrRozliczeniowy)
    {
        if (nrRozliczeniowy.Length())
            FWgNumeru.emplace(nrRozliczeniowy, bank);
        FWgNazwy.emplace(AnsiUpperCase(bank.nazwa), bank);
    }

    TSLVBazaDanych& FBaza;
    std::map<AnsiString, TBank> FWgNumeru, FWgNazwy;
};

// Contractors that get accounts at one bank by one pair of statements.
struct TNoweKonta {
    TBank bank;
    std::vector<int> kontrahenci;
};

void DodajKonta(TSLVBazaDanych& baza, const AnsiString& numerSQL, const TNoweKonta& konta, int walId)
{
    constexpr size_t paczka = 500;
    for (size_t od = 0; od < konta.kontrahenci.size(); od += paczka) {
        AnsiString idsy;
        for (size_t i = od; i < std::min(od + paczka, konta.kontrahenci.size()); ++i)
            idsy += (idsy.IsEmpty() ? "" : ", ") + ToText(konta.kontrahenci[i]);
        WykonajZKawalkow(baza, R"(
            insert into KontoBankoweKontr (Numer, KontrId, Nazwa, Typ, Domyslne, Aktywne, WykazVat, BankId, WalId)
            select {0}, K.KontrId, '', 0, 1, 1, 0, {1}, {2}
            from Kontrahent K
            where K.KontrId in ({3}))",
                   {numerSQL, konta.bank.id < 0 ? "null" : ToText(konta.bank.id), ToText(walId), idsy});
        WykonajZKawalkow(baza, "update Kontrahent set Zmiana = getdate(){0} where KontrId in ({1})",
                   {konta.bank.id > 0 ? ", Bank = " + baza.Literal(konta.bank.nazwa) : "", idsy});
    }
}

}    // namespace

void PrzeniesKontaBankoweKontrahentow(TSLVBazaDanych& baza)
{
    const int walId = WalutaKrajowa(baza);
    if (walId <= 0)
        return;
    std::set<std::pair<int, AnsiString>> przeniesione;
    for (TZapytanie konta(baza, "select KontrId, Numer from KontoBankoweKontr"); !konta.GetEnd(); konta.Next())
        przeniesione.emplace(konta.GetFields(0)->GetAsInteger(), SameCyfry(konta.GetFields(1)->GetAsString()));

    TBanki banki(baza);
    std::map<std::pair<int, AnsiString>, TNoweKonta> nowe;    // by bank and by the SQL that gives the number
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
        const TBank bank = banki.ZnajdzLubDodaj(cyfry.Substring(2, 8), kontrahenci.GetFields(2)->GetAsString());
        TNoweKonta& konta = nowe[{bank.id, numerSQL}];
        konta.bank = bank;
        konta.kontrahenci.push_back(kontrId);
    }
    for (const auto& [klucz, konta] : nowe)
        DodajKonta(baza, klucz.second, konta, walId);
}
