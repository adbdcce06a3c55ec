#pragma once
#include <functional>

#include "rtl/Classes.h"
#include "rtl/Dates.h"
#include "tollib/TMUpdatableQuery.h"

class TSLVBazaDanych;

inline namespace slvdb {

// When a buffer last read its table, and from when on it reads changes next. The holder of the buffer's lock uses it.
class TOdswiezanie {
public:
    explicit TOdswiezanie(TSLVBazaDanych& baza) : FBaza(baza) {}

    // One at a time. What begins inside a progress closure of another load, on a timer of the program, does nothing.
    void Laduj(const std::function<void()>& praca);
    bool CzyTrwa() const { return FTrwa; }

    struct TBezNastepnych {    // the same for work that reads nothing
        explicit TBezNastepnych(TOdswiezanie& o) : FTrwa(o.FTrwa), FPrzedtem(o.FTrwa) { FTrwa = true; }
        ~TBezNastepnych() { FTrwa = FPrzedtem; }
        TBezNastepnych(const TBezNastepnych&) = delete;
        TBezNastepnych& operator=(const TBezNastepnych&) = delete;

    private:
        bool& FTrwa;
        const bool FPrzedtem;
    };

    // What another thread's open transaction has changed may be taken back: refreshes wait for its end.
    bool CzyCzeka() const;
    // When this fails, or such a transaction was taken back meanwhile, and after CzytajWszystko, the next refresh reads
    // everything.
    void Calosc(const std::function<void()>& praca);
    // What was changed since the last load that succeeded: the first asks GetOd for the time and reads, the second
    // takes that over, unless such a transaction is open by then, or was taken back: then the next refresh does so.
    void Nowsze(const std::function<void()>& czytaj, const std::function<void()>& przyjmij);
    void CzytajWszystko() { FCzas = 0; }
    bool CzyCzytacWszystko() const;
    bool CzyBylo() const { return FBylo; }    // a first load was begun
    bool CzyPrzeczytano(TDateTime zmiana) const { return zmiana > 1 && zmiana < FCzas; }
    TDateTime GetOd() const { return FOd; }

    // Changes are stamped when they are made, but seen when their transaction ends: perhaps after a refresh that should
    // have read them. The rows of the ten minutes before are asked for their key and Zmiana again; where that isn't
    // what "trzymane" holds, this refresh reads from that change on. Some engines keep whole seconds, in which two
    // programs may change the same row: there the other columns are compared too. "ustawSie" goes to the held row, and
    // answers false when there is none.
    struct TPorownywane {
        const char *Tabela, *Klucz, *Inne;
    };
    void CofnijDoSpoznionych(const TPorownywane& porownywane, const TMUpdatableQuery& trzymane,
                             const std::function<bool(const TMRows& wiersze, size_t wiersz)>& ustawSie);

    void UstalCzas();
    void PrzywrocCzas() { FCzas = FOd; }

private:
    bool CzyPewne(int cofniete) const;

    TSLVBazaDanych& FBaza;
    TDateTime FCzas = 0;    // the server's time at the last load, less a second; 0: read everything
    TDateTime FOd = 0;      // that of the load before
    int FNiepewne = -1;     // a transaction was open as everything was read: how many had been taken back; -1: none was
    bool FBylo = false, FTrwa = false;
};

}    // namespace slvdb
