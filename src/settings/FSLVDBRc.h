#pragma once
#include "FSLVDBDg.h"
#include "USLVRc.h"
#include "vcl/Grid.h"

inline namespace slvdb {

// The user's font sizes, each with an example.
class TFmSLVRozmiarCzcionki : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVRozmiarCzcionki, TFmSLVDBDlgBase)
    using TFmSLVDBDlgBase::TFmSLVDBDlgBase;
    static bool Pokaz(TSLVKonfiguracjaWlasnosciInterfejsu* konfiguracja);    // true, and only then changed: confirmed

    TMHeader* HKonfig = nullptr;
    TMTextGrid* GrKonfig = nullptr;

protected:
    void Design() override;
    void Construct() override;

private:
    enum TKolumna { kolumnaOpis, kolumnaRozmiar, kolumnaPrzyklad };
    void PodlaczSiatke();
    AnsiString TekstKomorki(int kolumna, TSLVWlasnosciInterfejsu& element) const;
    void UstawRozmiar(TSLVWlasnosciInterfejsu& element, int rozmiar);
    void PrzyjmijTekst(TSLVWlasnosciInterfejsu& element, const AnsiString& tekst);
    void PrzywrocDomyslne();
    void DostosujSiatke();
    void DostosujSzerokoscOpisu();

    TSLVKonfiguracjaWlasnosciInterfejsu FKonfiguracja;    // the edited copy
    int FSzerokoscOpisu = 0;                              // as designed
};

}    // namespace slvdb
