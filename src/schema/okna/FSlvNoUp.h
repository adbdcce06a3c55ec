#pragma once
#include "powiadomienie_upgrade.h"

// The database lacks an older upgrade that the program needs.
class TFmSLVBrakUpgrade : public TFmPowiadomienieUpgrade {
    RTL_CLASS(TFmSLVBrakUpgrade, TFmPowiadomienieUpgrade)
    // True when the upgrade's program was run, whatever it did. "DlaWybranejOpcji": the rest works without.
    static bool Pokaz(int subwersja, const AnsiString& nazwa, const AnsiString& nazwaPolaczenia, bool dlaWybranejOpcji,
                      TFmSLVDBProgress* postep);

    TFmSLVBrakUpgrade(TComponent* wlasciciel, int subwersja, const AnsiString& nazwa, const AnsiString& nazwaPolaczenia,
                      bool dlaWybranejOpcji)
        : TFmPowiadomienieUpgrade(wlasciciel, subwersja, nazwa, nazwaPolaczenia), FDlaWybranejOpcji(dlaWybranejOpcji)
    {
    }

protected:
    void Design() override;

private:
    const bool FDlaWybranejOpcji;
};
