#include <algorithm>

#include "USLVDB.h"
#include "USLVDBEr.h"
#include "silniki.h"

TMOdbcLink* TSLVBazaDanych::WypozyczSklonowanyLink()
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    while (!FSklonowaneLinki.empty()) {
        std::unique_ptr<TMOdbcLink> link = std::move(FSklonowaneLinki.back());
        FSklonowaneLinki.pop_back();
        if (link->GetConnected())
            return link.release();
    }

    auto link = std::make_unique<TMOdbcLink>();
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
    const auto wPuli = std::ranges::find(FSklonowaneLinki, link, &std::unique_ptr<TMOdbcLink>::get);
    if (wPuli != FSklonowaneLinki.end()) {
        wPuli->release();
        FSklonowaneLinki.erase(wPuli);
    }
    std::erase_if(FSklonowaneLinki, [](const auto& wolny) { return !wolny->GetConnected(); });

    std::unique_ptr<TMOdbcLink> zwrocony(link);
    if (!link || !zachowaj || !Silnik().klonyWPuli)
        return;
    try {
        link->Rollback();    // an open transaction would keep its locks
    } catch (const std::exception&) {
        return;
    }
    if (link->GetConnected()) {
        WyczyscSklonowaneLinkiDoDyspozycji(true);
        FSklonowaneLinki.push_back(std::move(zwrocony));
    }
}

void TSLVBazaDanych::WyczyscSklonowaneLinkiDoDyspozycji(bool zostawJeden)
{
    const size_t zostaje = zostawJeden ? 1 : 0;
    if (FSklonowaneLinki.size() > zostaje)
        FSklonowaneLinki.erase(FSklonowaneLinki.begin(), FSklonowaneLinki.end() - static_cast<long>(zostaje));
}
