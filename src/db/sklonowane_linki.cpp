#include "USLVDBEr.h"
#include "rtl/Program.h"
#include "silniki.h"
#include "sklonowany_link.h"

namespace {

// The server may have ended the connection while the link lay idle. Past the routing: the answer "no" is no failure.
bool CzyOdpowiada(TMOdbcLink& link)
{
    try {
        link.DoExecSQL("select 1", nullptr);
        return true;
    } catch (const Exception&) {
        return false;
    }
}

}    // namespace

// When the server drops all connections, the main link's thread clears the object while others borrow. What they share
// is read and changed under the lock; links connect and close outside it.

TMOdbcLink* TSLVBazaDanych::WypozyczSklonowanyLink()
{
    int polaczenie = 0;
    const auto polaczony = [&] {
        {
            const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
            polaczenie = FNumerPolaczenia;
            if (Program::ThreadId() != FWatekGlowny)    // which clears a dropped connection away by itself
                return FStanDlaLogu.Polaczony;
        }
        return GetPolaczenieAktywne();
    };
    const auto wolny = [&]() -> std::unique_ptr<TSklonowanyLink> {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        if (FSklonowaneLinki.empty())
            return nullptr;
        std::unique_ptr<TSklonowanyLink> link = std::move(FSklonowaneLinki.back());
        FSklonowaneLinki.pop_back();
        link->TylkoDoOdczytu = FTylkoDoOdczytu;
        return link;
    };
    const auto nowy = [&] {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        if (polaczenie != FNumerPolaczenia)    // the main link has gone meanwhile, perhaps on its way to another shop
            throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
        auto link = std::make_unique<TSklonowanyLink>(Silnik(), FNumerPolaczenia);
        link->TylkoDoOdczytu = FTylkoDoOdczytu;
        link->SetDataSourceName(FLinkGlowny->GetDataSourceName());
        link->SetConnectionTimeout(FLinkGlowny->GetConnectionTimeout());
        link->SetQueryTimeout(FLinkGlowny->GetQueryTimeout());
        PrzygotujLinkPrzedPolaczeniem(link.get());
        return link;
    };

    if (!polaczony())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    while (std::unique_ptr<TSklonowanyLink> link = wolny())
        if (CzyOdpowiada(*link))
            return link.release();

    std::unique_ptr<TSklonowanyLink> link = nowy();
    link->Open();
    const TBezOchronyOdczytu bezOchrony(*this);
    DostosujLinkPoPolaczeniu(link.get());
    return link.release();
}

void TSLVBazaDanych::ZwrotSklonowanegoLinku(TMOdbcLink* link, bool zachowaj)
{
    std::vector<std::unique_ptr<TSklonowanyLink>> rozlaczone;
    std::unique_ptr<TMOdbcLink> zwrocony(link);
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        for (std::unique_ptr<TSklonowanyLink>& wolny : FSklonowaneLinki)
            if (wolny.get() == link)    // given back twice
                wolny.release();
            else if (!wolny->GetConnected())
                rozlaczone.push_back(std::move(wolny));
        std::erase(FSklonowaneLinki, nullptr);
    }

    auto* const klon = dynamic_cast<TSklonowanyLink*>(link);
    if (!klon || !zachowaj || !klon->Silnik.klonyWPuli)
        return;
    try {
        klon->DoRollback();    // a transaction left open, also one begun by a statement, would keep its locks
    } catch (const std::exception&) {
        return;
    }
    WyczyscSklonowaneLinkiDoDyspozycji(true);
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    if (klon->GetConnected() && klon->Polaczenie == FNumerPolaczenia) {
        zwrocony.release();
        FSklonowaneLinki.emplace_back(klon);
    }
}

void TSLVBazaDanych::ZakonczWypozyczanie()
{
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        ++FNumerPolaczenia;
    }
    WyczyscSklonowaneLinkiDoDyspozycji(false);
}

void TSLVBazaDanych::WyczyscSklonowaneLinkiDoDyspozycji(bool zostawJeden)
{
    std::vector<std::unique_ptr<TSklonowanyLink>> zamykane;
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    zamykane.swap(FSklonowaneLinki);
    if (zostawJeden && !zamykane.empty()) {
        FSklonowaneLinki.push_back(std::move(zamykane.back()));
        zamykane.pop_back();
    }
}
