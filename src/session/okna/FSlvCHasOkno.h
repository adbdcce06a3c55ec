#pragma once
#include "FSLVDBDg.h"
#include "FSlvCHas.h"
#include "vcl/Buttons.h"
#include "vcl/Labels.h"

// Edits the rules for users' passwords. The caller reads and writes them.
class TFmSLVUstawieniaHaselUz : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVUstawieniaHaselUz, TFmSLVDBDlgBase)
    // Changes the rules in place; true when they are to be stored. "Narzucone": a network's own rules bind this shop.
    static bool PokazUstawienia(TSLVUserPwdCfg* zasady, bool mozeZmieniac, bool ustawiaSiec, bool narzucone);

    TFmSLVUstawieniaHaselUz(TComponent* wlasciciel, TSLVUserPwdCfg* zasady, bool mozeZmieniac, bool ustawiaSiec,
                            bool narzucone)
        : TFmSLVDBDlgBase(wlasciciel), FZasady(*zasady), FUstawiaSiec(ustawiaSiec), FNarzucone(narzucone),
          FMozeZmieniac(mozeZmieniac && !(narzucone && zasady->GlobalOverride))
    {
    }
    bool CzyMoznaZmieniac() const { return FMozeZmieniac; }
    bool CzyPokazacCalaSiec() const { return FUstawiaSiec || FNarzucone; }
    bool CzyMoznaZmieniacCalaSiec() const { return CzyMoznaZmieniac() && FUstawiaSiec; }
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    void Design() override;

private:
    void DodajRegulyZasad();

    TSLVUserPwdCfg& FZasady;
    const bool FUstawiaSiec, FNarzucone;
    const bool FMozeZmieniac;    // as the rules were stored: a tick here doesn't shut out who has made it
    TSLVCheckBox *CbWielkoscLiter = nullptr, *CbSilneHasla = nullptr, *CbCalaSiec = nullptr;
    TLabel* LblUwagaCalaSiec = nullptr;
};
