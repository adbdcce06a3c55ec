#pragma once
#include <atomic>

#include "FSLVDBDg.h"
#include "tollib/TMThread.h"
#include "vcl/Labels.h"

// Long work on a thread of its own, while a window says that it goes on. Short work shows no window. Windows and
// message boxes of the work open on the main thread; message boxes get there by themselves. Timers of the program go
// on, and may read: their statements take turns with those of the work. They must not write before it has ended, not even
// to the event log: that would belong to the transaction that the work has open, and PobierzAutoId may give the work a
// number of theirs.
class TFmSLVDBProgress : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVDBProgress, TFmSLVDBDlgBase)
    using TPraca = std::function<void(TFmSLVDBProgress* postep)>;
    // True when the work came to its end, and nobody has asked to interrupt it. Who did so as it ended gets false, though
    // all is stored. A failure is shown here, not raised.
    static bool Wykonaj(const TPraca& praca, const AnsiString& tekst, bool moznaPrzerwac);

    TFmSLVDBProgress(TComponent* wlasciciel, TPraca praca, const AnsiString& tekst, bool moznaPrzerwac)
        : TFmSLVDBDlgBase(wlasciciel), FPraca(std::move(praca)), FTekst(tekst), FMoznaPrzerwac(moznaPrzerwac)
    {
    }

    // For the work: returns when the call has run. Aborts silently when the work is to end.
    void WykonajWWatkuGlownym(const std::function<void()>& wywolanie);
    void MsgBoxZWatku(int& odpowiedz, const AnsiString& tekst, const AnsiString& tytul, int flagi);
    bool CzyZakonczyc() const { return FWatek.GetShouldEnd(); }
    // Called again and again while the work only waits for another program, and at the end with an empty text: the
    // window says what for, and offers "Przerwij" until then. False: the person gave up. A thread without a window has
    // nobody to ask.
    static bool Czekanie(const AnsiString& naCo);

    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;
    bool CzyMoznaZablokowac() override { return FZakonczone || FPyta; }

protected:
    void Design() override;
    void Construct() override;

private:
    bool PokazDoKonca();
    void ZwinOkno();
    void RozwinOkno();
    void Przerwij();
    void TimerTimer();
    void ObsluzKolejke();
    void PokazCzekanie();
    bool CzyMoznaPrzerwac() const { return FMoznaPrzerwac || !FPokazaneCzekanie.IsEmpty(); }
    void ZakonczWatek();

    const TPraca FPraca;
    const AnsiString FTekst;
    const bool FMoznaPrzerwac;
    const TDateTime FCzasStartu = Now();
    bool FZwiniete = false;    // open, but nothing is to be seen yet
    TMiejsce FMiejsce{};       // where it will be
    bool FPrzerwano = false, FZakonczone = false;
    bool FPyta = false;    // the work only waits for an answer, and leaves the connection alone
    TTimer FZegar{this};
    TLabel* Lbl2 = nullptr;

    TCriticalSection FSekcja;    // of the next two
    AnsiString FCzekanie;        // what the work waits for; empty while it works
    bool FZrezygnowano = false;
    AnsiString FPokazaneCzekanie;

    // Calls that wait for the main thread, one at a time. They live on the thread that waits for them.
    TMQueue FKolejka;
    std::atomic<bool> FWywolanieWykonane{false};
    TMThread FWatek;    // last: it ends before the rest goes
};
