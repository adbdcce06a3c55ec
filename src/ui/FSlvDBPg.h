#pragma once
#include <atomic>

#include "FSLVDBDg.h"
#include "tollib/TMThread.h"
#include "vcl/Labels.h"

// Long work on a thread of its own, while a window says that it goes on. Short work shows no window. Windows and
// message boxes of the work open on the main thread; message boxes get there by themselves.
class TFmSLVDBProgress : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVDBProgress, TFmSLVDBDlgBase)
    using TPraca = std::function<void(TFmSLVDBProgress* postep)>;
    // True when the work came to its end. A failure is shown here, not raised.
    static bool Wykonaj(const TPraca& praca, const AnsiString& tekst, bool moznaPrzerwac);

    TFmSLVDBProgress(TComponent* wlasciciel, TPraca praca, const AnsiString& tekst, bool moznaPrzerwac)
        : TFmSLVDBDlgBase(wlasciciel), FPraca(std::move(praca)), FTekst(tekst), FMoznaPrzerwac(moznaPrzerwac)
    {
    }

    // For the work: returns when the call has run. Aborts silently when the work is to end.
    void WykonajWWatkuGlownym(const std::function<void()>& wywolanie);
    void MsgBoxZWatku(int& odpowiedz, const AnsiString& tekst, const AnsiString& tytul, int flagi);
    bool CzyZakonczyc() const { return FWatek.GetShouldEnd(); }

    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;
    bool CzyMoznaZablokowac() override { return FZakonczone; }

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
    void ZakonczWatek();

    const TPraca FPraca;
    const AnsiString FTekst;
    const bool FMoznaPrzerwac;
    const TDateTime FCzasStartu = Now();
    bool FZwiniete = false;    // open, but nothing is to be seen yet
    TMiejsce FMiejsce{};       // where it will be
    bool FPrzerwano = false, FZakonczone = false;
    TTimer FZegar{this};
    TLabel* Lbl2 = nullptr;

    // Calls that wait for the main thread, one at a time. They live on the thread that waits for them.
    TMQueue FKolejka;
    std::atomic<bool> FWywolanieWykonane{false};
    TMThread FWatek;    // last: it ends before the rest goes
};
