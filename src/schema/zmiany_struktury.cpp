#include "zmiany_struktury.h"

#include "kroki.h"
#include "silniki.h"
#include "zapis_sesji.h"
#include "zapytanie.h"

namespace {

constexpr int zmianaZFunkcja = 1205;        // makes the function SetNumberOnly
constexpr int zmianaZGrupaPlikow = 1296;    // older programs made it without the file group
constexpr int zdarzenieZmianyStruktury = 628;

// Versions are compared as texts, so that 7.8.99.0 counts as newer.
bool CzyDoPowtorzenia(const TSLVBazaDanych& baza, int modId, const AnsiString& wersja)
{
    return modId == zmianaZGrupaPlikow && baza.Silnik().grupyPlikow && wersja < "7.8.128.134";
}

}    // namespace

void TZmianaWgKrokow::Wykonaj()
{
    if (const Krok* krok = ZnajdzKrok(FModId))
        WykonajKrok(*FBaza, *krok);
}

void slvdb::WypelnijListeUpgradeowStruktury_7_3(TMacSetOfIntegers& lista)
{
    lista.Clear();
    for (const Krok& krok : KrokiStruktury())
        lista.Add(krok.modId);
}

TSLVZmianaStruktury_7_3* slvdb::UtworzZmianeStruktury_7_3(TSLVBazaDanych* baza, int modId)
{
    return ZnajdzKrok(modId) ? new TZmianaWgKrokow(baza, modId) : nullptr;
}

int slvdb::WczytajPrzeprowadzoneUpgradeyStruktury_7_3(TSLVBazaDanych* baza, TMacSetOfIntegers& wykonane)
{
    wykonane.Clear();
    for (TZapytanie rejestr(*baza, "select ModId, Wersja from Struktura_7_3 order by ModId"); !rejestr.GetEnd();
         rejestr.Next()) {
        const int modId = rejestr.FieldByName("ModId")->GetAsInteger();
        if (!CzyDoPowtorzenia(*baza, modId, rejestr.FieldByName("Wersja")->GetAsString()))
            wykonane.Add(modId);
    }
    // A copy of the tables alone has lost the function; then nothing that was recorded is trusted.
    if (wykonane.Contains(zmianaZFunkcja) && !baza->SprawdzCzyJestFunkcjaONazwie("SetNumberOnly")) {
        baza->ExecSQL("delete from Struktura_7_3");
        wykonane.Clear();
    }
    return wykonane.GetCount();
}

void slvdb::ZapiszPrzeprowadzonyUpgradeStruktury_7_3(TSLVBazaDanych* baza, int modId)
{
    {
        TZapisSesji zapis(*baza);
        WykonajSQL(*baza, "delete from Struktura_7_3 where ModId = {0}", {modId});
        WykonajSQL(*baza,
                   "insert into Struktura_7_3 (ModId, TypAplikacji, Wersja, Kiedy)\r\n"
                   "values ({0}, {1}, {2}, getdate())\r\n",
                   {modId, baza->TypAplikacji, {baza->FWersjaProgramu, 40}});
        zapis.Koniec();
    }
    baza->RejestrujZmianeBezSesji(zdarzenieZmianyStruktury, baza->FWersjaProgramu, bezTabeli, -1, -1);
}
