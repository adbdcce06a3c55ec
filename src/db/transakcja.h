#pragma once
#include <utility>

#include "USLVDB.h"

inline namespace slvdb {

// A transaction for one scope: rolled back at its end unless Koniec was reached.
class TTransakcja {
public:
    enum TRodzaj {
        Wlasna,               // raises when one is open
        WlasnaAlboOtwarta,    // works inside the caller's open one, which the caller ends
    };

    explicit TTransakcja(TSLVBazaDanych& baza, TRodzaj rodzaj = Wlasna)
        : FBaza(baza), FZakonczona(rodzaj == WlasnaAlboOtwarta && baza.GetCzyWTransakcji())
    {
        if (!FZakonczona)
            FBaza.StartTransakcji();
    }
    ~TTransakcja()
    {
        if (!FZakonczona)
            FBaza.WycofTransakcji();
    }
    TTransakcja(const TTransakcja&) = delete;
    TTransakcja& operator=(const TTransakcja&) = delete;

    void Koniec()
    {
        if (!FZakonczona)
            FBaza.KoniecTransakcji();
        FZakonczona = true;
    }

private:
    TSLVBazaDanych& FBaza;
    bool FZakonczona;    // also: not ours to end
};

// Whether the engine took a transaction back in favour of another program's. A wait for a lock that lasted too long is
// no collision: whoever holds it may go on holding it.
bool CzyKolizja(const Exception& blad);
void PoczekajPoKolizji(int proba);    // a short random time

// Waits for an entry that another thread is just writing, which is no open transaction.
inline bool MaTransakcje(TMCustomDBLink& link)
{
    const std::scoped_lock kolejka(link.InUse);
    return link.GetInTransaction();
}

// Work with a transaction of its own on this link, done again after a collision. Inside an open transaction it runs
// once, since all before it is lost as well.
template <class TPraca>
auto PowtarzajPoKolizji(TMCustomDBLink& link, TPraca praca)
{
    const int proby = MaTransakcje(link) ? 1 : 10;
    for (int proba = 1;; proba++)
        try {
            return praca();
        } catch (const Exception& blad) {
            if (proba == proby || !CzyKolizja(blad))
                throw;
            PoczekajPoKolizji(proba);
        }
}

// Statements that may take as long as they need, for one scope.
class TBezLimituCzasu {
public:
    explicit TBezLimituCzasu(TMOdbcLink& link) : FLink(link), FLimit(link.GetQueryTimeout())
    {
        link.SetQueryTimeout(0);
    }
    ~TBezLimituCzasu() { FLink.SetQueryTimeout(FLimit); }
    TBezLimituCzasu(const TBezLimituCzasu&) = delete;
    TBezLimituCzasu& operator=(const TBezLimituCzasu&) = delete;

private:
    TMOdbcLink& FLink;
    const int FLimit;
};

// Rows that belong together, for one scope: within the link's open transaction, which the caller ends, else in one of
// their own. Unlike TTransakcja it leaves the engine's isolation as it is, and serves any link.
class TTransakcjaLinku {
public:
    explicit TTransakcjaLinku(TMCustomDBLink& link) : FLink(link)
    {
        const std::scoped_lock kolejka(link.InUse);    // else another thread begins one, which this would end
        FWlasna = !link.GetInTransaction();
        if (FWlasna)
            FLink.StartTransaction();
    }
    ~TTransakcjaLinku()
    {
        if (!FWlasna)
            return;
        try {
            FLink.Rollback();
        } catch (const std::exception&) {    // the failure that led here is the one to report
        }
    }
    TTransakcjaLinku(const TTransakcjaLinku&) = delete;
    TTransakcjaLinku& operator=(const TTransakcjaLinku&) = delete;

    void Koniec()
    {
        if (std::exchange(FWlasna, false))          // a failed one has ended, too
            FLink.Commit();
    }

private:
    TMCustomDBLink& FLink;
    bool FWlasna;
};

}    // namespace slvdb
