#pragma once
#include <map>

#include "FSLVDBBs.h"
#include "polozenie_okna.h"

// Base of all dialogs: a form with a status bar, whose buttons work by mouse and by key. Up and Down move between the
// controls; Enter confirms one, in a memo Ctrl+Enter. See TFmSLVDBBase for how a dialog is written; its buttons are a
// second table:
//
//     DodajPrzyciski({
//         {"OK",     "Zapisz",             vkF2,     Zamknij(mrOk)},
//         {"Anuluj", "Wyjście bez zapisu", vkEscape, Zamknij(mrCancel)},
//     });
//
// An action of its own that stores what was typed begins with AkceptujWszystkieKontrolki().
class TFmSLVDBDlgBase : public TFmSLVDBBase {
    RTL_CLASS(TFmSLVDBDlgBase, TFmSLVDBBase)
    using TFmSLVDBBase::TFmSLVDBBase;
    ~TFmSLVDBDlgBase() override;

    // Where the user left it, with its controls up to date. The key is one such as "Okna\Login".
    int PokazWZapamietanymMiejscu(const AnsiString& klucz);
    // The same for what is asked during long work: it never covers the progress window.
    int PokazObokPostepu(const AnsiString& klucz);
    // mrCancel, without having been shown, when the program stays minimised until the logout.
    int ShowModal() override;
    bool CloseQuery() override;
    void OdswiezPrzyciski() override;
    bool ObsluzPrzycisk(TMStatusButton* przycisk, bool flaga, bool wykonaj) override;

    // Automatic lock and logout
    virtual bool CzyObslugaAutoLogout() { return true; }    // does it take part while it is shown?
    virtual bool CzyMoznaZablokowac() { return true; }      // may it be locked, and closed for a logout?
    // Closes it without saving. Overridden, it may ask whether to save, whoever sits there; false: it stays open.
    virtual bool ZamknijDlaWylogowania();
    virtual bool CzyCzekacNaPrzywrocenie();                 // go on waiting while the program is minimised?

    TMStatusButtonBar* StatBar = nullptr;

protected:
    void Design() override;
    void DodajPrzyciski(std::initializer_list<TOpisPrzycisku> opisy);
    // An action that closes the dialog. With mrOk it accepts all controls first; one that is refused keeps it open.
    std::function<void()> Zamknij(int wynik);

private:
    TMStatusButtonBar& Pasek() const;    // raises when there is none
    int PokazIZapamietaj(const AnsiString& klucz);
    void StatBarButtonClick(TObject* nadawca, TMStatusButton* przycisk, bool& obsluzony);

    std::map<AnsiString, std::function<void()>> FAkcje;    // by the button's name
    bool FEnterPrzesuwa = false;                           // the last Enter only went on to the next control
};
