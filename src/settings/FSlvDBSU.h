#pragma once
#include <map>

#include "okno_uslugi.h"
#include "serwer_kasowy.h"
#include "vcl/Dialogs.h"

class TSLVCheckBox;
class TSLVEdit;

// Settings of the till server for each saved connection, and the service that it runs as.
class TFmSLVDBUstawieniaUslugiSerKas : public TFmSLVDBUstawieniaUslugi {
    RTL_CLASS(TFmSLVDBUstawieniaUslugiSerKas, TFmSLVDBUstawieniaUslugi)
    explicit TFmSLVDBUstawieniaUslugiSerKas(TSLVBazaDanych* baza);
    static bool Pokaz(TSLVBazaDanych* baza);    // true when the settings were saved and the window closed

protected:
    void Design() override;
    void Construct() override;
    const AnsiString* CzyjaUsluga() const override { return CzyPolaczenie() ? &FNazwaPolaczenia : nullptr; }
    bool CzyGotowa() const override { return CzyPolaczenie() && !FKonfiguracja.Uzytkownik.IsEmpty(); }
    void Zapisz(bool wyjscie) override;
    void WykonajPolecenie(const AnsiString& polecenie) override;

private:
    bool CzyPolaczenie() const { return !FNazwaPolaczenia.IsEmpty(); }
    bool WybierzPolaczenie(const AnsiString& nazwa);    // false when it has no settings yet
    void PrzyjmijPolaczenie();
    void WskazKatalog();

    TSLVComboBox* CbBaza = nullptr;
    TSLVEdit *EdUzytkownik = nullptr, *EdKatalog = nullptr;
    TMEditor* MEdPonawianie = nullptr;
    TSLVCheckBox* CbKolejkowanie = nullptr;
    TSLVSpeedButton* SbKatalog = nullptr;
    TMFolderDialog FoldDlg{nullptr};

    std::map<AnsiString, TSLVKonfiguracjaSerKas> FKonfiguracje;    // as they are stored, by connection
    AnsiString FNazwaPolaczenia;                                   // empty: the service is not used
    TSLVKonfiguracjaSerKas FKonfiguracja;                          // as it is being edited
};
