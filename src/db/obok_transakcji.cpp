#include "obok_transakcji.h"

#include <chrono>
#include <future>
#include <map>
#include <mutex>
#include <thread>

#include "USLVERR.h"
#include "rtl/Seams.h"
#include "silniki.h"
#include "sklonowany_link.h"

namespace {

constexpr int najdluzszeLaczenie = 10;    // seconds for which the host's work stands still

// No connection is tried for a while after one that was refused or came slowly: by data source, since when and for how
// many ms. So the host's work never stands still for more than a hundredth of the time, and a server that was only
// restarted is asked again at once.
class TPrzerwy {
public:
    bool CzyTrwa(const AnsiString& zrodlo)
    {
        const std::scoped_lock blokada(FDostep);
        const auto przerwa = FPrzerwy.find(zrodlo);
        return przerwa != FPrzerwy.end() && Ticks() - przerwa->second.first < przerwa->second.second;
    }
    void Zanotuj(const AnsiString& zrodlo, bool udane, uint32_t ms)
    {
        const std::scoped_lock blokada(FDostep);
        FPrzerwy[zrodlo] = {Ticks(), udane && ms < 2000 ? 0 : 100 * ms};
    }

private:
    std::mutex FDostep;
    std::map<AnsiString, std::pair<uint32_t, uint32_t>> FPrzerwy;
};
TPrzerwy przerwy;

// Like the given link in all that decides what it reads and writes.
std::unique_ptr<TMOdbcLink> Podobny(const TMOdbcLink& link)
{
    std::unique_ptr<TMOdbcLink> obok;
    if (const auto* klon = dynamic_cast<const TSklonowanyLink*>(&link)) {
        auto drugi = std::make_unique<TSklonowanyLink>(klon->Silnik, klon->Polaczenie);
        drugi->TylkoDoOdczytu = klon->TylkoDoOdczytu;
        obok = std::move(drugi);
    } else
        obok = std::make_unique<TMOdbcLink>();
    obok->ConnectLike(link);
    return obok;
}

// Where names don't resolve, or a pooler has no connection left, connecting takes minutes. It then goes on by itself,
// and what comes of it is closed.
std::unique_ptr<TMOdbcLink> PolaczNaCzas(std::unique_ptr<TMOdbcLink> link, const TSilnik& silnik,
                                         const AnsiString& doTychSamychTabel)
{
    std::packaged_task<std::unique_ptr<TMOdbcLink>()> laczenie(
        [link = std::move(link), &silnik, doTychSamychTabel]() mutable {
            OtworzDrugi(*link, silnik, doTychSamychTabel, 1000);
            return std::move(link);
        });
    std::future<std::unique_ptr<TMOdbcLink>> polaczony = laczenie.get_future();
    std::thread(std::move(laczenie)).detach();
    const uint32_t poczatek = Ticks();
    while (polaczony.wait_for(std::chrono::milliseconds(100)) != std::future_status::ready)
        if (SecondsSince(poczatek) >= najdluzszeLaczenie)
            return nullptr;
    return polaczony.get();
}

// Null where none can be had.
std::unique_ptr<TMOdbcLink> Polacz(TMOdbcLink& link, const TSilnik& silnik)
{
    const AnsiString zrodlo = link.GetDataSourceName();
    if (przerwy.CzyTrwa(zrodlo))
        return nullptr;
    const AnsiString doTychSamychTabel = DoTychSamychTabel(link, silnik);
    const uint32_t poczatek = Ticks();
    std::unique_ptr<TMOdbcLink> obok;
    try {
        obok = PolaczNaCzas(Podobny(link), silnik, doTychSamychTabel);
    } catch (const std::exception&) {    // the account may have no second connection
    }
    przerwy.Zanotuj(zrodlo, obok != nullptr, Ticks() - poczatek);
    if (obok)
        obok->OnQuery = link.OnQuery;    // not before: read-only programs are refused the session's statements
    return obok;
}

// The wait for a lock.
bool CzyMinalCzas(const Exception& blad, const TSilnik& silnik)
{
    const auto* const znany = dynamic_cast<const EMException*>(&blad);
    return znany && TematyBledu(*znany).Find(silnik.zajete) >= 0;
}

// False where the link itself must serve.
bool WykonajObok(TMBesideLink& obok, TMOdbcLink& link, const TSilnik& silnik, const TPracaObok& praca)
{
    while (!obok.Refused) {
        const bool nowy = !obok.Link || !obok.Link->GetConnected();
        if (nowy)
            obok.Link = Polacz(link, silnik);
        if (!obok.Link)
            return false;
        try {
            praca(*obok.Link);
            return true;
        } catch (const Exception& blad) {
            if (CzyMinalCzas(blad, silnik))
                return false;
            if (nowy || obok.Link->GetConnected())    // else it died while it lay idle
                throw;
        }
    }
    return false;
}

// MariaDB takes back a whole transaction where two wait for each other's rows, here the host's work. So this work waits
// for nobody.
void WykonajWTransakcji(TMOdbcLink& link, const TSilnik& silnik, const TPracaObok& praca)
{
    const std::scoped_lock kolejka(link.InUse);    // else it ends in the middle, or other threads wait for nobody, too
    if (!silnik.zwolnijKlucz)
        return praca(link);
    const auto dalej = link.OnQuery;
    const TSubstitute bezCzekania(link.OnQuery, [&](TMCustomDBLink* l, AnsiString& sql, TMParams* parametry,
                                                    TMQueryContext kontekst, const Exception* blad) {
        if (dalej)
            dalej(l, sql, parametry, kontekst, blad);
        if (kontekst == qcBeforeExecSQL || kontekst == qcBeforeOpen)
            sql = silnik.bezCzekania + sql;
    });
    praca(link);
}

}    // namespace

void slvdb::ObokTransakcji(TMCustomDBLink& link, int rodzajBazy, const TPracaObok& praca)
{
    auto* const odbc = dynamic_cast<TMOdbcLink*>(&link);
    const TSilnik* const silnik = ZnajdzSilnik(rodzajBazy);
    // Without a limit it would wait for the transaction, and that one for it.
    const auto znajdzObok = [&]() -> std::shared_ptr<TMBesideLink> {
        return odbc && silnik && silnik->limitCzekania ? odbc->GetBeside() : nullptr;
    };
    std::shared_ptr<TMBesideLink> obok = znajdzObok();
    if (!obok) {
        const std::scoped_lock kolejka(link.InUse);    // else another thread begins one now, and this work joins it
        obok = znajdzObok();
        if (!obok)
            return praca(link);
    }
    const std::scoped_lock blokada(obok->InUse);
    if (WykonajObok(*obok, *odbc, *silnik, praca))
        return;
    WykonajWTransakcji(*odbc, *silnik, praca);
    obok->Refused = true;    // the transaction now has a part in it, and keeps what it has used
}
