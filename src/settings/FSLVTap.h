#pragma once
#include "FSLVDBDg.h"
#include "vcl/Dialogs.h"

class TSLVEdit;
class TSLVPanel;
class TSLVRadioButton;

// The start picture of a program and the wallpaper of its main window: the supplied ones, or files of the user's own.
class TFmSLVSciezkaTapety : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVSciezkaTapety, TFmSLVDBDlgBase)
    TFmSLVSciezkaTapety(int typAplikacji, const AnsiString& polaczenie, int wydanie)
        : TFmSLVDBDlgBase(nullptr), FTypAplikacji(typAplikacji), FPolaczenie(polaczenie), FWydanie(wydanie)
    {
    }
    static bool Pokaz(int typAplikacji, const AnsiString& polaczenie,
                      int wydanie);    // true when the choice was stored

    void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl) override;
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    void Design() override;
    void Construct() override;

private:
    // One of the two pictures with its controls.
    struct TObraz {
        TSLVRadioButton *RbDefault = nullptr, *RbUser = nullptr;
        TSLVEdit* EdPath = nullptr;
        TSLVSpeedButton* SbPath = nullptr;
        AnsiString TytulWyboru, Domyslna, Sciezka;    // Domyslna: as it is shown

        bool CzyWlasny() const;
    };
    struct TOpisObrazu {
        const char* koniecNazw;    // of the controls
        int gora;                  // of the first one
        const char *domyslny, *kluczDomyslnego, *wlasny, *kluczWlasnego, *tytul, *kluczTytulu;
    };
    TSLVPanel& Pas(const char* nazwa, int gora, int wysokosc, const char* tekst, const char* klucz, int litery,
                   TColor kolor, TWinControl* rodzic = nullptr);
    void ProjektujObraz(TObraz& obraz, const TOpisObrazu& opis, TWinControl& panel);
    void WskazPlik(TObraz& obraz);
    void Zapisz();

    const int FTypAplikacji;
    const AnsiString FPolaczenie;
    const int FWydanie;    // edition of the installed product
    TObraz FStart, FTapeta;
    TOpenDialog OpenDlg{nullptr};
};
