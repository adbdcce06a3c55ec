#pragma once
#include <functional>

#include "agent_etykiet.h"
#include "okno_uslugi.h"

class TSLVCheckBox;
class TSLVEdit;
class TSLVPanel;

// Questions to the program that shows the settings of the Agent.
struct TSLVPytaniaAgenta {
    // True when the Agent may not use the print server: it is already chosen, for the labels of promotion rules when
    // gdzie is 1, else for the program's own; or it doesn't work over TCP/IP.
    std::function<bool(const AnsiString& serwer, bool& juzWybrany, int& gdzie)> SprawdzSerwerWydruku;
    std::function<void()> KonfigurujDrukarkiQN;    // the printers of promotion rules
};

// Settings of the label-printing Agent for the connection of the database object, and the service that it runs as.
class TFmSLVDBUstawieniaUslugiAgent : public TFmSLVDBUstawieniaUslugi {
    RTL_CLASS(TFmSLVDBUstawieniaUslugiAgent, TFmSLVDBUstawieniaUslugi)
    TFmSLVDBUstawieniaUslugiAgent(TSLVBazaDanych* baza, const TStringList* serweryWydruku, bool buforEtykiet,
                                  bool zAkcjamiQN, TSLVPytaniaAgenta pytania);
    // True when the settings were saved and the window closed. The first entry of the list stands for no print server.
    static bool Pokaz(TSLVBazaDanych* baza, const TStringList* serweryWydruku, bool buforEtykiet, bool zAkcjamiQN,
                      const TSLVPytaniaAgenta& pytania);

protected:
    void Design() override;
    void Construct() override;
    const AnsiString* CzyjaUsluga() const override { return CzyPolaczenie() ? &FPolaczenie : nullptr; }
    bool CzyGotowa() const override { return CzyPolaczenie() && !FKonfiguracja.Uzytkownik.IsEmpty(); }
    void Zapisz(bool wyjscie) override;

private:
    bool CzyPolaczenie() const { return !FPolaczenie.IsEmpty(); }
    void ProjektujPolaczenie();
    void ProjektujParametry();
    void ProjektujAkcje();
    TRegulaKontrolki PoleWyboru(TSLVCheckBox*& pole, bool& wartosc);
    void Wczytaj();
    AnsiString BrakSerwera() const;
    TSLVAgentAkcjaEtykiety* Akcja(int wiersz) const;    // null outside the grid
    void WybierzSerwer(TSLVAgentAkcjaEtykiety& akcja, const AnsiString& serwer, int miejsce);

    TSLVComboBox *CbBaza = nullptr, *CbDodawacDoBuforaEtykiet = nullptr;
    TSLVEdit* EdUzytkownik = nullptr;
    TMEditor *MEdAgPrzerwa = nullptr, *MEdAgPonawianie = nullptr;
    TMHeader* HdSterowniki = nullptr;
    TMTextGrid* GrSterowniki = nullptr;
    TSLVCheckBox *CbNieDrukujEtykietyBezStanu = nullptr, *CbNieDrukujEtykietyBezCeny = nullptr,
                 *CbDrukPrzecen = nullptr;

    const TStringList* const FSerweryWydruku;    // the program's
    const bool FBuforEtykietDostepny;            // may the choice about the label buffer be changed?
    const TSLVPytaniaAgenta FPytania;
    AnsiString FPolaczenie;                  // empty: the service is not used
    TSLVKonfiguracjaAgenta FKonfiguracja;    // as it is being edited
};
