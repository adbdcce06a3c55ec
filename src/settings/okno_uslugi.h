#pragma once
#include "FSLVDBDg.h"
#include "vcl/Application.h"

class TSLVBazaDanych;
inline namespace slvdb {
struct TUslugaRodziny;

// What the settings dialogs of the background services share: the service's state, asked for every few seconds, and the
// buttons that install, start and stop it.
class TFmSLVDBUstawieniaUslugi : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVDBUstawieniaUslugi, TFmSLVDBDlgBase)
    TFmSLVDBUstawieniaUslugi(TSLVBazaDanych* baza, const TUslugaRodziny& usluga, int okres)
        : TFmSLVDBDlgBase(nullptr), FBazaDanych(baza), FUsluga(usluga), FOkres(okres)
    {
    }

    void OdswiezStatusUslugi();    // of the service that is shown now
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    // The connection or number to which the service belongs; null: no service is shown, and none asked for.
    virtual const AnsiString* CzyjaUsluga() const = 0;
    virtual bool CzyGotowa() const = 0;    // can it be controlled?
    virtual bool CzyMoznaZapisac() const { return CzyGotowa(); }
    virtual void Zapisz(bool wyjscie) = 0;    // what the controls show; raises when nothing was saved
    virtual void WykonajPolecenie(const AnsiString& polecenie);

    // With the program's own connection, which may be kept elsewhere than the others. Returns it as the list spells it.
    AnsiString WypelnijListe(TCustomComboBox& lista, const AnsiString& brak) const;
    void DodajPrzyciskiUslugi(const char* tekstZapisu);
    void DoShow() override;
    void DoClose() override;

    TSLVBazaDanych* const FBazaDanych;
    int FStatusUslugi = 0;

private:
    void PrzyjmijIZapisz(bool wyjscie);
    void PrzyjmijIWykonaj(const AnsiString& polecenie);
    void ZapytajOStatus();

    const TUslugaRodziny& FUsluga;
    const int FOkres;    // milliseconds between two questions
    TTimer* TimerStatusUslugi = nullptr;
};

}    // namespace slvdb
