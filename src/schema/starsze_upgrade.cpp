#include <algorithm>

#include "transakcja.h"
#include "zapytanie.h"

namespace {

// clang-format off
const TSLVWykrytyUpgrade znaneUpgradeyWpisow[] = {
    {90,   "uproszczenie zapisów monitoringu"},
    {95,   "zmniejszenie plików replikacji do centrali"},
    {115,  "wykorzystanie nowych flag zmian dla towarów"},
    {117,  "przejście instalacji/bazy na pracę z partiami towarów"},
    {121,  "obsługa wielu kart stałego klienta/nowy system lojalnościowy"},
    {124,  "zmiana sposobu zapisu kont, banków oraz form płatności Vantor 7"},
    {1240, "konta bankowe kontrahentów, płatnik, płatności MPP"},
    {126,  "rozbicie na stawki VAT w cenach magazynowych"},
    {128,  "dokumenty w obcych walutach"},
    {129,  "role podmiotów trzecich KSeF"},
    {130,  "zmiana sposobu zapisywania powiązań towarów z dostawcami"},
};
// clang-format on

bool CzySaZnaczniki(TSLVBazaDanych& baza)
{
    const char* const znaczniki[] = {"SpokoSLV", "SpokoJSLVRepl", "SpokoVantor"};
    return std::ranges::all_of(znaczniki, [&](const char* znacznik) {
        return baza.SprawdzCzyJestKolumnaONazwieWTabeliONazwie(znacznik, "Wersja_7_2", "Upgrade = -1");
    });
}

}    // namespace

void TSLVBazaDanych::UsunWykryteUpgrade()
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);    // the link may be busy with a long statement
    FWykryteUpgrade.clear();
    FWykryteUpgradeOznaczone.Clear();
    FWczytanoUpgradeyWpisow = false;
}

void TSLVBazaDanych::WczytajPrzeprowadzoneUpgradeyWpisow()
{
    TZapytanie wpisy(*this, "select * from Wersja_7_2");
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);    // others never meet a part of the list
    UsunWykryteUpgrade();
    for (; !wpisy.GetEnd(); wpisy.Next()) {
        const TMField* znacznik = wpisy.FindField("SpokoSLV");    // missing in older databases
        if (wpisy.FieldByName("Status")->GetAsInteger() >= 1)
            DodajWykrytyUpgrade(wpisy.FieldByName("Upgrade")->GetAsInteger(),
                                Trim(wpisy.FieldByName("Nazwa")->GetAsString()),
                                znacznik && znacznik->GetAsInteger() != 0);
    }
    FWczytanoUpgradeyWpisow = true;
}

void TSLVBazaDanych::DodajWykrytyUpgrade(int numer, const AnsiString& nazwa, bool spoko)
{
    FWykryteUpgrade.push_back({numer, nazwa});
    if (spoko)
        FWykryteUpgradeOznaczone.Add(numer);
}

int TSLVBazaDanych::IleWykrytychUpgrade() const { return static_cast<int>(FWykryteUpgrade.size()); }

int TSLVBazaDanych::SubwersjaWykrytegoUpgrade(int i) const
{
    return i >= 0 && i < IleWykrytychUpgrade() ? FWykryteUpgrade[static_cast<size_t>(i)].Numer : -1;
}

AnsiString TSLVBazaDanych::NazwaWykrytegoUpgrade(int i) const
{
    return i >= 0 && i < IleWykrytychUpgrade() ? FWykryteUpgrade[static_cast<size_t>(i)].Nazwa : "-1";
}

bool TSLVBazaDanych::CzyWykrytyUpgradeJestSpoko(int i) const
{
    return FWykryteUpgradeOznaczone.Contains(SubwersjaWykrytegoUpgrade(i));
}

// Asked by the event log long before the structure check reads the records for itself.
bool TSLVBazaDanych::CzyUpgradeWykryty(int numer)
{
    const std::scoped_lock kolejka(FLinkGlowny->InUse);    // other threads ask, too
    for (;; WczytajPrzeprowadzoneUpgradeyWpisow()) {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        if (FWczytanoUpgradeyWpisow || (FWersjaBazy != "7.2" && FWersjaBazy != "7.3"))
            return std::ranges::find(FWykryteUpgrade, numer, &TSLVWykrytyUpgrade::Numer) != FWykryteUpgrade.end();
    }
}

bool TSLVBazaDanych::ZnajdzZnanyUpgradeWgSubwersji(int numer, AnsiString& nazwa)
{
    const auto* znany = std::ranges::find(znaneUpgradeyWpisow, numer, &TSLVWykrytyUpgrade::Numer);
    const bool jest = znany != std::end(znaneUpgradeyWpisow);
    nazwa = jest ? znany->Nazwa : "";
    return jest;
}

void TSLVBazaDanych::ZmienWpisOUpgradzie(int numer, bool dodaj, bool spokoSLV, bool spokoJSLVRepl, bool spokoVantor)
{
    if (!Aplikacja.piszeWpisyUpgrade || (!(FWersjaBazy == "7.2") && !(FWersjaBazy == "7.3")))
        return;

    TTransakcja transakcja(*this);
    WykonajSQL(*this, "delete from Wersja_7_2 where Upgrade = {0}", {numer});
    if (AnsiString nazwa; dodaj && ZnajdzZnanyUpgradeWgSubwersji(numer, nazwa)) {
        const auto znak = [](bool tak) { return tak ? TWartoscSQL(1) : TWartoscSQL(); };
        const char* const wpis =
            CzySaZnaczniki(*this)
                ? "insert into Wersja_7_2 (Upgrade, Status, Nazwa, SpokoSLV, SpokoJSLVRepl, SpokoVantor)\r\n"
                  "values ({0}, 1, {1}, {2}, {3}, {4})"
                : "insert into Wersja_7_2 (Upgrade, Status, Nazwa)\r\n"
                  "values ({0}, 1, {1})";
        WykonajSQL(*this, wpis, {numer, nazwa, znak(spokoSLV), znak(spokoJSLVRepl), znak(spokoVantor)});
    }
    transakcja.Koniec();
}
