#pragma once
#include "FSLVDBDg.h"
#include "USLVDB.h"
#include "vcl/Edits.h"
#include "vcl/Lists.h"

inline namespace slvdb {

// The one window in which people prove who they are: to log in on a saved connection, to take over from the user of an
// open one, or once more for the user himself. Programs call Polacz, ZmianaUzytkownika and WeryfikacjaHasla.
class TFmSLVDBLogin : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVDBLogin, TFmSLVDBDlgBase)
    // Without success the connection is closed afterwards. With all three texts nobody is asked, unless they fail.
    static void PokazLogowanie(TSLVBazaDanych* baza, const AnsiString& nazwaPolaczenia, int liczbaProb,
                               const AnsiString& identyfikator, const AnsiString& haslo, bool moznaZmienicPolaczenie);
    static bool PokazWeryfikacjeHasla(TSLVBazaDanych* baza, int liczbaProb);
    static bool PokazZmianeUzytkownika(TSLVBazaDanych* baza, int liczbaProb);

    TFmSLVDBLogin(TComponent* wlasciciel, TSLVBazaDanych* baza, int liczbaProb, bool trybLogowania,
                  bool trybZmianyUzytkownika, bool moznaZmienicPolaczenie);

    void DostosujWszystkieKontrolki() override;
    void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl) override;
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;
    bool CzyMoznaZablokowac() override { return !FTrybLogowania; }

    // A login that the host's command line asked for, "-NoCparErr" in it: failures stay unseen until a person takes
    // over.
    static inline bool UkryjBledyCpar = false;

protected:
    void Design() override;

private:
    static bool PokazNaPolaczeniu(TSLVBazaDanych* baza, int liczbaProb, bool zmianaUzytkownika);
    void PoczekajNaPrzywrocenie();

    // The choice of a connection
    void WczytajPolaczenia();
    void WybierzPolaczenie(const AnsiString& nazwa);
    void PolaczNaPoczatku(const AnsiString& nazwa);
    bool CzyWybiera() const;
    void PrzyjmijPolaczenie();
    void Polacz(const AnsiString& nazwa);
    void OdlaczIWyczysc();

    // Each of the three steps takes one attempt when it fails, and shows why.
    void Zatwierdz();
    void Zaloguj();
    void ZmienUzytkownika();
    void SprawdzHaslo();
    void Sprobuj(const std::function<void()>& krok);
    void SprawdzStrukture(const char* kluczTekstu);

    TSLVBazaDanych* const FBaza;
    int FPozostaleProby;
    const bool FTrybLogowania, FTrybZmianyUzytkownika;    // neither: the user's own password
    const bool FMoznaZmienicPolaczenie;
    bool FPowodzenie = false;
    bool FWlasniePolaczono = false;    // since OK was pressed
    AnsiString FSklep;                 // the one connected, also when its server has gone since

    TSLVComboBox* CbPolaczenie = nullptr;
    TSLVEdit *EdIdentyfikator = nullptr, *EdHaslo = nullptr;
};

}    // namespace slvdb
