#pragma once
#include <optional>

#include "nazwy_w_bazie.h"
#include "transakcja.h"

inline namespace slvdb {

// Changes of settings that belong together, within the link's open transaction or in one of their own. Each key that is
// taken waits until other programs have finished with it; nobody waits for the keys beside it. Take all keys before the
// first change: who waits for a key must hold no rows.
class TZmianaKluczy {
public:
    TZmianaKluczy(TMCustomDBLink& link, int rodzajBazy) : FLink(link), FSilnik(ZnajdzSilnik(rodzajBazy))
    {
        const std::scoped_lock kolejka(link.InUse);    // else another thread begins a transaction in between
        FWlasna = !link.GetInTransaction();
        if (FSilnik && FSilnik->zwolnijKlucz && FWlasna)
            link.ExecSQL(FSilnik->poTransakcji);    // the everyday isolation, not the server's
        FTransakcja.emplace(link);
    }
    ~TZmianaKluczy()
    {
        FTransakcja.reset();
        try {    // by a question, since read-only connections take nothing else
            for (const AnsiString& klucz : FZajete)
                LiczbaSQL(FLink, FSilnik->zwolnijKlucz, {klucz});
        } catch (const std::exception&) {    // a lost connection has given them back already
        }
    }
    TZmianaKluczy(const TZmianaKluczy&) = delete;
    TZmianaKluczy& operator=(const TZmianaKluczy&) = delete;

    // The caller's open transaction keeps rows until its end, for which another program may wait while it has the key.
    // Where the engine doesn't see that each waits for the other, such a transaction takes no key.
    void Zajmij(const AnsiString& klucz, int najdluzej = sekundyDoby)
    {
        if (!FSilnik || !FSilnik->zajmijKlucz || (FSilnik->zwolnijKlucz && !FWlasna))
            return;
        ZajmijKlucz(FLink, *FSilnik, klucz, najdluzej);
        if (FSilnik->zwolnijKlucz)
            FZajete.push_back(klucz);
    }
    void Koniec() { FTransakcja->Koniec(); }

private:
    TMCustomDBLink& FLink;
    const TSilnik* FSilnik;
    bool FWlasna;
    std::optional<TTransakcjaLinku> FTransakcja;
    std::vector<AnsiString> FZajete;
};

}    // namespace slvdb
