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
        if (FSilnik && FSilnik->zwolnijKlucz && !link.GetInTransaction())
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

    void Zajmij(const AnsiString& klucz)
    {
        if (!FSilnik || !FSilnik->zajmijKlucz)
            return;
        ZajmijKlucz(FLink, *FSilnik, klucz);
        if (FSilnik->zwolnijKlucz)
            FZajete.push_back(klucz);
    }
    void Koniec() { FTransakcja->Koniec(); }

private:
    TMCustomDBLink& FLink;
    const TSilnik* FSilnik;
    std::optional<TTransakcjaLinku> FTransakcja;
    std::vector<AnsiString> FZajete;
};

}    // namespace slvdb
