#include <algorithm>
#include <memory>
#include <optional>

#include "USLVDBEr.h"
#include "krok.h"
#include "rtl/Seams.h"
#include "silniki.h"
#include "starsze_upgrade.h"
#include "zmiany_struktury.h"

namespace {

// No statement is ended by the connection's limit: changing a large table may take long.
class TBezLimituCzasu {
public:
    explicit TBezLimituCzasu(TMOdbcLink& link) : Limit(link.GetQueryTimeout()), FLink(link)
    {
        FLink.SetQueryTimeout(0);
    }
    ~TBezLimituCzasu() { FLink.SetQueryTimeout(Limit); }
    TBezLimituCzasu(const TBezLimituCzasu&) = delete;
    TBezLimituCzasu& operator=(const TBezLimituCzasu&) = delete;

    const int Limit;    // seconds, 0 none

private:
    TMOdbcLink& FLink;
};

// Programs that find the same old database take turns at changing it; the next one then sees what is done. Where the
// engine has no lock for this, they don't wait. For a table that a workstation keeps in use they wait no longer than
// the connection's limit: the whole shop would stand in the queue behind them.
class TWylacznyUpgrade {
public:
    explicit TWylacznyUpgrade(TSLVBazaDanych& baza)
        : FBaza(baza), FSilnik(*ZnajdzSilnik(baza.FRodzajBazyDanych)), FBezLimitu(*baza.FLinkGlowny)
    {
        if (baza.GetCzyWTransakcji())    // changes that the host rolls back would count as made
            throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);
        if (FSilnik.zajmijStrukture)
            FBaza.ExecSQL(
                WstawDoSQL(FSilnik.zajmijStrukture, {ToText(FBezLimitu.Limit > 0 ? FBezLimitu.Limit : 86400)}));
    }
    ~TWylacznyUpgrade()
    {
        try {
            if (FSilnik.zwolnijStrukture)
                FBaza.ExecSQL(FSilnik.zwolnijStrukture);
        } catch (const std::exception&) {    // a lost connection has given it back already
        }
    }
    TWylacznyUpgrade(const TWylacznyUpgrade&) = delete;
    TWylacznyUpgrade& operator=(const TWylacznyUpgrade&) = delete;

private:
    TSLVBazaDanych& FBaza;
    const TSilnik& FSilnik;
    const TBezLimituCzasu FBezLimitu;
};

std::vector<int> BrakujaceZmiany(const TSLVBazaDanych& baza)
{
    TMacSetOfIntegers znane;
    WypelnijListeUpgradeowStruktury_7_3(znane);
    std::vector<int> brakujace;
    std::ranges::copy_if(znane, std::back_inserter(brakujace),
                         [&](int modId) { return !baza.FWykonaneZmianyStruktury.Contains(modId); });
    return brakujace;
}

// Changes made before a failure stay; the failed one runs again at the next connection.
void WykonajZmiane(TSLVBazaDanych& baza, int modId)
{
    try {
        const std::unique_ptr<TSLVZmianaStruktury_7_3> zmiana(UtworzZmianeStruktury_7_3(&baza, modId));
        zmiana->Wykonaj();
    } catch (const Exception& blad) {
        throw ESLVDBError(bladUpgradeStruktury, "", &blad);
    } catch (const std::exception&) {
        throw ESLVDBError(bladUpgradeStruktury, "", nullptr);
    }
    ZapiszPrzeprowadzonyUpgradeStruktury_7_3(&baza, modId);
    baza.FWykonaneZmianyStruktury.Add(modId);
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
    const TWylacznyUpgrade wylacznosc(*this);
    const Tabela rejestr{"Struktura_7_3", R"(
        ModId         smallint     not null,
        TypAplikacji  smallint     null,
        Wersja        varchar(40)  null,
        Kiedy         datetime     null)",
                         "PK_STRUKTURA_7_3", "ModId"};
    WykonajKrok(*this, {0, {rejestr}});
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
    const TWylacznyUpgrade wylacznosc(*this);
    // Another program may have been first.
    WczytajPrzeprowadzoneUpgradeyStruktury_7_3(this, FWykonaneZmianyStruktury);
    for (const int modId : BrakujaceZmiany(*this))
        WykonajZmiane(*this, modId);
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
