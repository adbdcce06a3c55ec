#pragma once
#include <functional>

#include "FSLVDBDg.h"
#include "tollib/TMDDE.h"
#include "vcl/Dialogs.h"

class TSLVBazaDanych;
class TSLVCheckBox;
class TSLVEdit;

// What the program does for the KSeF part of the window. Each may be missing.
struct TSLVObslugaKSeF {
    std::function<bool(AnsiString& komunikat)> GenerujTokenyDostepowe;    // the message is shown, whatever the answer
    std::function<void(const AnsiString& stanowisko, bool poZapisie)> KonfigurujCertyfikaty;
    std::function<bool(AnsiString& opis)> CzyJestCertyfikat;
    std::function<bool(AnsiString& konfiguracja, AnsiString& pochodzenie, AnsiString& data)> PodajTokenDostepowy;
};

// Settings that this workstation keeps for itself: its name, the connections for which the till server and the Agent
// run without being services, and the folder through which tills exchange files.
class TFmSLVNazwaStanowiska : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVNazwaStanowiska, TFmSLVDBDlgBase)
    TFmSLVNazwaStanowiska(TSLVBazaDanych* baza, const AnsiString* token, const AnsiString& pomoc, TSLVObslugaKSeF ksef);
    // True when the settings were saved. Without a token the KSeF part is hidden; else the token comes back as it was
    // edited, also when the user gave up.
    static bool Pokaz(TSLVBazaDanych* baza, AnsiString* token, const AnsiString& pomoc, const TSLVObslugaKSeF& ksef);

    void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl) override;
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    void Design() override;
    void Construct() override;

private:
    // A program that works for one connection and may start with the system.
    struct TProgram {
        AnsiString (*OdczytajUzytkownika)(const AnsiString& polaczenie);

        AnsiString Baza, Uzytkownik;    // no connection: not in use
        bool AutoStart = false;
        int Ponawianie = 60;    // seconds between attempts to connect

        TSLVComboBox* CbBaza = nullptr;
        TSLVEdit* EdUzytkownik = nullptr;
        TSLVCheckBox* CbAutoStart = nullptr;
        TMEditor* MEdPonawianie = nullptr;
    };
    void ProjektujStanowisko();
    void ProjektujToken();
    void ProjektujSerwer();
    void ProjektujAgenta();
    void DodajRegulyProgramu(TProgram& program);
    void DodajRegulyKatalogu();
    void DodajRegulyTokenu();
    void PrzyjmijPolaczenie(TProgram& program);
    bool CzyKatalog() const { return !FBiezacaBaza.IsEmpty() || !FSerwer.Baza.IsEmpty(); }
    bool CzySerwerKasowy() const;    // is this program the till server itself?

    void Zapisz(bool uruchom);
    void ZapiszUstawienia();
    bool PolaczZSerwerem();
    bool UruchomSerwer();
    void WskazKatalog();
    void OdswiezTokenDostepowy();
    void GenerujTokenyDostepowe();

    TSLVBazaDanych* const FBaza;
    const bool FObslugaTokenu;
    const AnsiString FTokenPomoc;
    const TSLVObslugaKSeF FKSeF;

    AnsiString FStanowisko, FToken;
    TProgram FSerwer, FAgent;
    bool FKolejkowanie = true;    // the till server talks to one device at a time
    int FPrzerwa = 0;             // minutes without a connection when the Agent has nothing to do
    AnsiString FBiezacaBaza;      // this program's connection; empty in the till server
    AnsiString FKatalog;          // of that connection, in the till server of its own one
    AnsiString FTokenKonfig, FTokenPochodzenie, FTokenData;

    TSLVEdit *EdStanowisko = nullptr, *EdKatalog = nullptr, *EdToken = nullptr;
    TSLVEdit *EdTokenAuthKonfig = nullptr, *EdTokenAuthPochodzenie = nullptr, *EdTokenAuthData = nullptr;
    TSLVCheckBox *CbSKKolejkowanie = nullptr, *CbKonfigCertyfikatKSeF = nullptr;
    TMEditor* MEdAgPrzerwa = nullptr;
    TControl* StBaza = nullptr;
    TSLVSpeedButton *SbKatalog = nullptr, *SbToken = nullptr, *SbGenerowanieTokenowAuth = nullptr,
                    *SbCertyfikatKSeF = nullptr;
    std::vector<TControl*> FUwagi, FKontrolkiTokenu;    // shown together
    TMFolderDialog FoldDlg{nullptr};
    TMDDEClient DDEClient;
};
