#pragma once
#include "FSLVDBDg.h"
#include "USLVDB.h"
#include "vcl/Edits.h"

// Asks for the service password of the installation, in any letter case.
class TFmSLVHasloDealera : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVHasloDealera, TFmSLVDBDlgBase)
    static bool Pokaz(TSLVBazaDanych* baza, int liczbaProb);

    TFmSLVHasloDealera(TComponent* wlasciciel, TSLVBazaDanych* baza, int liczbaProb)
        : TFmSLVDBDlgBase(wlasciciel), FBaza(baza), FPozostaleProby(liczbaProb)
    {
    }
    void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl) override;

protected:
    void Design() override;

private:
    void SprawdzHaslo();
    void Zatwierdz();

    TSLVBazaDanych* const FBaza;
    int FPozostaleProby;
    bool FHasloPoprawne = false;
    TSLVEdit* EdHaslo = nullptr;
};
