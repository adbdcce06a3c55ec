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
    const auto czyGlownyWatek = [&] {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        return Program::ThreadId() == FWatekGlowny;
    };
    if (czyGlownyWatek())
        GetPolaczenieAktywne();    // clears a dropped connection away
    for (;;) {
        std::unique_ptr<TSklonowanyLink> link = WolnyAlboNowyLink();
        if (link->GetConnected()) {
            if (CzyOdpowiada(*link))
                return link.release();
            continue;
        }
        const bool tylkoDoOdczytu = std::exchange(link->TylkoDoOdczytu, false);    // for its session's statements
        link->Open();
        DostosujLinkPoPolaczeniu(link.get());
        link->TylkoDoOdczytu = tylkoDoOdczytu;
        return link.release();
    }
}

// A new one already knows its shop and account: the main link may go on to another shop before it is connected.
std::unique_ptr<TSklonowanyLink> TSLVBazaDanych::WolnyAlboNowyLink()
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    if (!FWypozyczanie || !FStanDlaLogu.Polaczony)
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    std::unique_ptr<TSklonowanyLink> link;
    if (FSklonowaneLinki.empty()) {
        link = std::make_unique<TSklonowanyLink>(Silnik(), FNumerPolaczenia);
        link->ConnectLike(*FLinkGlowny);
        PrzygotujLinkPrzedPolaczeniem(link.get());
    } else {
        link = std::move(FSklonowaneLinki.back());
        FSklonowaneLinki.pop_back();
    }
    link->TylkoDoOdczytu = FTylkoDoOdczytu;
    return link;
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
        FWypozyczanie = false;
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
