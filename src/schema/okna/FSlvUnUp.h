#pragma once
#include "powiadomienie_upgrade.h"

// The database has an older upgrade that only newer programs know: this one can't work with it until it is undone.
class TFmSLVNieznanyUpgrade : public TFmPowiadomienieUpgrade {
    RTL_CLASS(TFmSLVNieznanyUpgrade, TFmPowiadomienieUpgrade)
    // True when the program that undoes it was run, whatever it did.
    static bool Pokaz(int subwersja, const AnsiString& nazwa, const AnsiString& nazwaPolaczenia,
                      TFmSLVDBProgress* postep);

    using TFmPowiadomienieUpgrade::TFmPowiadomienieUpgrade;
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    void Design() override;

private:
    void OtworzStrone();

    const bool FWChmurze = TSLVBazaDanych::CzyUruchomionoDlaChmury();    // no browser there
    TLabel* LblWWW = nullptr;
};
