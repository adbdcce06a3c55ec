#pragma once
#include "FSLVDBDg.h"
#include "USLVDB.h"
#include "vcl/Edits.h"

inline namespace slvdb {

// Warns of an operation that cannot be undone, and asks the user to confirm it with his password.
class TFmSLVPrzedOperacjaSerwisowa : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVPrzedOperacjaSerwisowa, TFmSLVDBDlgBase)
    static bool Pokaz(TSLVBazaDanych* baza, int liczbaProb, bool naWierzchu);

    TFmSLVPrzedOperacjaSerwisowa(TComponent* wlasciciel, TSLVBazaDanych* baza, int liczbaProb)
        : TFmSLVDBDlgBase(wlasciciel), FBaza(baza), FPozostaleProby(liczbaProb)
    {
    }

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

}    // namespace slvdb
