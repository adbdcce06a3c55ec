#include <algorithm>

#include "USLVDBEr.h"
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

TMOdbcLink* TSLVBazaDanych::WypozyczSklonowanyLink()
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    while (!FSklonowaneLinki.empty()) {
        std::unique_ptr<TSklonowanyLink> link = std::move(FSklonowaneLinki.back());
        FSklonowaneLinki.pop_back();
        link->TylkoDoOdczytu = FTylkoDoOdczytu;
        if (CzyOdpowiada(*link))
            return link.release();
    }

    auto link = std::make_unique<TSklonowanyLink>(Silnik(), FNumerPolaczenia);
    link->TylkoDoOdczytu = FTylkoDoOdczytu;
    link->SetDataSourceName(FLinkGlowny->GetDataSourceName());
    link->SetConnectionTimeout(FLinkGlowny->GetConnectionTimeout());
    link->SetQueryTimeout(FLinkGlowny->GetQueryTimeout());
    PrzygotujLinkPrzedPolaczeniem(link.get());
    link->Open();
    const TBezOchronyOdczytu bezOchrony(*this);
    DostosujLinkPoPolaczeniu(link.get());
    return link.release();
}

void TSLVBazaDanych::ZwrotSklonowanegoLinku(TMOdbcLink* link, bool zachowaj)
{
    // A link given back twice still lies in the pool.
    const auto wPuli = std::ranges::find(FSklonowaneLinki, link, &std::unique_ptr<TSklonowanyLink>::get);
    if (wPuli != FSklonowaneLinki.end()) {
        wPuli->release();
        FSklonowaneLinki.erase(wPuli);
    }
    std::erase_if(FSklonowaneLinki, [](const auto& wolny) { return !wolny->GetConnected(); });

    std::unique_ptr<TMOdbcLink> zwrocony(link);
    auto* const klon = dynamic_cast<TSklonowanyLink*>(link);
    if (!klon || !zachowaj || klon->Polaczenie != FNumerPolaczenia || !klon->Silnik.klonyWPuli)
        return;
    try {
        klon->DoRollback();    // a transaction left open, also one begun by a statement, would keep its locks
    } catch (const std::exception&) {
        return;
    }
    if (klon->GetConnected()) {
        WyczyscSklonowaneLinkiDoDyspozycji(true);
        zwrocony.release();
        FSklonowaneLinki.emplace_back(klon);
    }
}

void TSLVBazaDanych::ZakonczWypozyczanie()
{
    ++FNumerPolaczenia;
    WyczyscSklonowaneLinkiDoDyspozycji(false);
}

void TSLVBazaDanych::WyczyscSklonowaneLinkiDoDyspozycji(bool zostawJeden)
{
    const size_t zostaje = zostawJeden ? 1 : 0;
    if (FSklonowaneLinki.size() > zostaje)
        FSklonowaneLinki.erase(FSklonowaneLinki.begin(), FSklonowaneLinki.end() - static_cast<long>(zostaje));
}
