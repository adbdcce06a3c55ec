#include <algorithm>
#include <optional>

#include "USLVDBEr.h"
#include "kroki.h"
#include "rtl/Seams.h"
#include "starsze_upgrade.h"
#include "teksty.h"
#include "ustawienia_w_bazie.h"
#include "wylaczny_upgrade.h"
#include "zmiany_struktury.h"

namespace {

std::vector<int> BrakujaceZmiany(const TSLVBazaDanych& baza)
{
    TMacSetOfIntegers znane;
    WypelnijListeUpgradeowStruktury_7_3(znane);
    std::vector<int> brakujace;
    std::ranges::copy_if(znane, std::back_inserter(brakujace),
                         [&](int modId) { return !baza.FWykonaneZmianyStruktury.Contains(modId); });
    return brakujace;
}

// Changes made before a failure stay; the failed one runs again at the next connection. Where others at work are in its
// way, it does so at once.
void WykonajZmiane(TSLVBazaDanych& baza, TWylacznyUpgrade& wylacznosc, int modId, bool dokoncz)
{
    try {
        wylacznosc.Powtarzaj([&] { WykonajKrok(baza, *ZnajdzKrok(modId), std::exchange(dokoncz, true)); });
    } catch (const EAbort&) {    // the person gave up waiting
        throw;
    } catch (const ESLVDBError&) {    // tells more
        throw;
    } catch (const Exception& blad) {
        throw ESLVDBError(bladUpgradeStruktury, "", &blad);
    } catch (const std::exception&) {
        throw ESLVDBError(bladUpgradeStruktury, "", nullptr);
    }
    wylacznosc.Powtarzaj([&] { ZapiszPrzeprowadzonyUpgradeStruktury_7_3(&baza, modId); });
    baza.FWykonaneZmianyStruktury.Add(modId);
}

// The mark of a run, kept from before its first change to its end: the number of its last change. The next run that
// finds it knows that the first change without a record was stopped in the middle. A later change was not: then only the
// removal of the mark was missing.
class TZnacznikPrzebiegu {
public:
    TZnacznikPrzebiegu(TSLVBazaDanych& baza, TWylacznyUpgrade& wylacznosc, const std::vector<int>& zmiany)
        : FBaza(baza), FWylacznosc(wylacznosc)
    {
        wylacznosc.Powtarzaj([&] {
            TTransakcjaLinku transakcja(*baza.FLinkGlowny);
            FPrzerwana = OdczytajLiczbe(baza, znacznik, 0) >= zmiany.front() ? zmiany.front() : 0;
            ZapiszUstawienie(baza, znacznik, ToText(zmiany.back()));
            transakcja.Koniec();
        });
    }
    bool CzyPrzerwana(int modId) const { return modId == FPrzerwana; }
    void Koniec()
    {
        FWylacznosc.Powtarzaj([&] { UsunUstawienie(FBaza, znacznik); });
    }

private:
    static constexpr TUstawienie znacznik = {"UpgradeStruktury", "Trwa"};
    TSLVBazaDanych& FBaza;
    TWylacznyUpgrade& FWylacznosc;
    int FPrzerwana = 0;    // none
};

void WykonajZmiany(TSLVBazaDanych& baza, TWylacznyUpgrade& wylacznosc, const std::vector<int>& zmiany)
{
    TZnacznikPrzebiegu przebieg(baza, wylacznosc, zmiany);
    for (const int modId : zmiany)
        WykonajZmiane(baza, wylacznosc, modId, przebieg.CzyPrzerwana(modId));
    przebieg.Koniec();
}

// MySQL lacks words that the steps need, which would tell itself only in their middle.
void SprawdzSerwer(const TSLVBazaDanych& baza)
{
    if (baza.FRodzajBazyDanych == MYSQL && baza.FLinkGlowny->GetEngineName() == "MySQL")
        throw ESLVDBError(bladUpgradeStruktury,
                          TekstBazy("SerwerMySQL", "Serwerem bazy danych jest MySQL. Program wymaga serwera MariaDB."),
                          nullptr);
}

void DoprowadzDoPoziomu_7_3(TSLVBazaDanych& baza)
{
    const TSLVPrawaStruktury& prawa = baza.Aplikacja.struktura;
    if (baza.FWersjaBazy == "7.2") {
        if (baza.SprawdzCzyJestTabelaONazwie("Struktura_7_3"))
            baza.FWersjaBazy = "7.3";
        else if (prawa.tworzyRejestr && !baza.CzySybase5(false) && !baza.CzySybaseRuntime(false))
            baza.UpgradeujStruktureBazyZ_7_2_Do_7_3();
    }
    if (!prawa.wymagaPoziomu)
        return;
    baza.CzySybase5(true);
    baza.CzySybaseRuntime(true);
    if (!(baza.FWersjaBazy == "7.3"))
        throw ESLVDBError(bladWersjaBazy, "", nullptr);
}

}    // namespace

void TSLVBazaDanych::UpgradeujStruktureBazyZ_7_2_Do_7_3()
{
    TWylacznyUpgrade wylacznosc(*this);
    const Tabela rejestr{"Struktura_7_3", R"(
        ModId         smallint     not null,
        TypAplikacji  smallint     null,
        Wersja        varchar(40)  null,
        Kiedy         datetime     null)",
                         "PK_STRUKTURA_7_3", "ModId"};
    wylacznosc.Powtarzaj([&] { WykonajKrok(*this, {0, {rejestr}}); });
    if (SprawdzCzyJestTabelaONazwie("Struktura_7_3"))
        FWersjaBazy = "7.3";
}

void TSLVBazaDanych::WykonajOdpowiednieUpgradeStrukturyBazy_7_3(bool klepsydra)
{
    std::vector<int> brakujace = BrakujaceZmiany(*this);
    if (brakujace.empty())
        return;
    if (Aplikacja.struktura.oddajeZmiany)
        throw ESLVDBError(bladBrakUpgradeStruktury, ToText(brakujace.front()), nullptr);

    std::optional<TBusyCursor> kursor;
    if (klepsydra)
        kursor.emplace();
    SprawdzSerwer(*this);
    TWylacznyUpgrade wylacznosc(*this);
    // Another program may have been first.
    wylacznosc.Powtarzaj([&] { WczytajPrzeprowadzoneUpgradeyStruktury_7_3(this, FWykonaneZmianyStruktury); });
    brakujace = BrakujaceZmiany(*this);
    if (!brakujace.empty())
        wylacznosc.Wykonaj([&] { WykonajZmiany(*this, wylacznosc, brakujace); });
}

void TSLVBazaDanych::WewnUpgradeDowngrade(const AnsiString& dodatkowyParametr, TFmSLVDBProgress* postep)
{
    const TBezOchronyOdczytu bezOchrony(*this);
    UsunWykryteUpgrade();
    FWykonaneZmianyStruktury.Clear();
    {
        const TBezLogu bezLogu(*this);
        DoprowadzDoPoziomu_7_3(*this);
    }
    if (FWersjaBazy == "7.3") {
        WczytajPrzeprowadzoneUpgradeyStruktury_7_3(this, FWykonaneZmianyStruktury);
        if (Aplikacja.struktura.robiZmiany)
            WykonajOdpowiednieUpgradeStrukturyBazy_7_3(false);
    }
    if (FWersjaBazy == "7.2" || FWersjaBazy == "7.3") {
        WczytajPrzeprowadzoneUpgradeyWpisow();
        if (Aplikacja.struktura.sprawdzaUpgrade)
            SprawdzStarszeUpgrade(*this, dodatkowyParametr, postep);
    }
}
