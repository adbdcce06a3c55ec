#pragma once
#include <initializer_list>

#include "opis_okna.h"
#include "vcl/Forms.h"
#include "vcl/Grid.h"
#include "vcl/Lists.h"
#include "vcl/StatusBar.h"

class TSLVSpeedButton;

// Base of all windows of the family, also of those embedded in another one.
//
// A window is a table of controls and a few rules. In Design, after that of its base:
//
//     OpiszOkno("SlvDB_FSLVDBLo", "Weryfikacja hasła użytkownika", 379, 111);
//     DodajKontrolki({
//         {"LblHaslo", LblHaslo, {40, 63, 80, 16}, "Hasło:"},
//         {"EdHaslo",  EdHaslo,  {130, 60, 240, 23}},
//     });
//     DodajReguly({
//         {EdHaslo, [this] { FHaslo = EdHaslo->GetText(); }, [this] { EdHaslo->SetEnabled(FPolaczenie != ""); }},
//     });
//
// The controls are in vcl/Labels.h, Edits.h, Lists.h, Buttons.h, Panels.h and Grid.h. A dialog is opened by
//
//     New<TFmHaslo>(nullptr)->PokazWZapamietanymMiejscu("Okna\\Haslo");
//
// because that first shows the window's data by its rules: ShowModal alone opens it with empty fields.
//
// What does not fit such a rule overrides one of the virtual operations below, and calls its base for all other
// controls: that follows the rules and asks the embedded windows.
class TFmSLVDBBase : public TForm {
    RTL_CLASS(TFmSLVDBBase, TForm)
    using TForm::TForm;

    virtual bool CzySkalowac() { return true; }    // may the font size of the user's settings enlarge it?
    virtual void OdswiezPrzyciski();
    // Raises with the focus on the control that was refused; also when a rule has destroyed the window.
    virtual void AkceptujWszystkieKontrolki();
    virtual void DostosujWszystkieKontrolki();    // as the window opened: what is typed and not yet accepted is gone
    // The text of a value editor: the one that is shown, or the one that is edited.
    virtual void PodajTekstKontrolki(AnsiString& tekst, TWinControl* kontrolka, bool doPokazania);
    virtual void AkceptujUstawienieKontrolki(TWinControl* kontrolka);    // takes its value; raises to refuse it
    virtual void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl);    // dalej: on to the next control
    virtual void DostosujKontrolke(TWinControl* kontrolka);    // by its rule, else nothing
    // State and texts of the buttons. What is typed counts once its field is left: a button that waits for a change
    // would not answer F2 behind the typing.
    virtual void ModyfikujPrzyciski(TMStatusButtonBar* pasek);
    // Both flags are false while the focused control needs the keys itself; then nothing may be done. True: done.
    virtual bool ObsluzPrzycisk(TMStatusButton* przycisk, bool flaga, bool wykonaj);

    void SkalujFormularz(int m, int d) { ChangeScale(m, d); }
    bool CzySkalowanieWToku() const { return FSkalowanieWToku; }
    void PokazKontrolke(TWinControl* kontrolka);    // focuses it, behind whatever tab it is; null is ignored
    void NastepnaKontrolka(bool naprzod) { SelectNext(GetActiveControl(), naprzod); }
    TWinControl* AktywnaKontrolka() const { return GetActiveControl(); }
    TFmSLVDBBase* FormularzKontrolki(const TControl* kontrolka) const;    // the embedded window that it is in, or null
    static void KliknijPrzyciskAnimowany(TSLVSpeedButton* przycisk);      // so that the user sees what a key has done
    static void UstawSzerokoscListy(TCustomComboBox* lista);              // no entry is cut

    // For events of controls; DodajKontrolki binds them. A handler of the program's own that takes the place of OnExit
    // or OnChange calls ZmianaKontrolki too: else the rules run only when the window is saved.
    void ZmianaKontrolki(TObject* nadawca);
    void MEditorAcceptText(TObject* nadawca, int, int, const AnsiString& tekst);
    void MEditorGetEditText(TObject* nadawca, int, int, AnsiString& tekst);
    void MEditorGetText(TObject* nadawca, int, int, AnsiString& tekst);

    void Dispatch(TMessage& komunikat) override;
    void SetParent(TWinControl* rodzic) override;
    void ChangeScale(int m, int d) override;

protected:
    // The size is that inside the frame, with the bar of buttons.
    void OpiszOkno(const char* sekcjaTekstow, const char* tytul, int szerokosc, int wysokosc);
    // In the order of the Tab key. On the form itself unless another parent is given. The text in the row before a
    // field is its name for screen readers.
    void DodajKontrolki(std::initializer_list<TOpisKontrolki> opisy, TWinControl* rodzic = nullptr);
    void DodajReguly(std::initializer_list<TRegulaKontrolki> reguly);
    AnsiString Tekst(const AnsiString& klucz, const char* domyslny) const;    // of the form's section
    static AnsiString KluczTekstu(const char* nazwa, const char* wlasciwosc);

    bool GetBaseFont(int& wielkosc, int& domyslna) override;
    bool MayScale() override { return CzySkalowac(); }
    void Look() override;
    void AfterConstruction() override;
    void Resize() override;
    void ActiveChanged() override { OdswiezPrzyciski(); }

    bool FIgnorujZmiany = true;    // the form itself is changing its controls, as it does until it is built
    bool FAkceptacjaWToku = false;
    bool FSkalowanieWToku = false;
    const char* FSekcjaTekstow = "";

private:
    TFmSLVDBBase* InnyFormularzNadrzedny() const;    // the outermost one, null when it is this one
    std::vector<TWinControl*> KontrolkiWKolejnosci() const;
    void DlaKazdejKontrolki(const std::function<void(TWinControl& kontrolka)>& zrob);
    std::vector<TFmSLVDBBase*> OsadzoneFormularze() const;
    void PodlaczZdarzenia(TControl& kontrolka, TPrzyjecie przyjecie);
    void AkceptujKontrolke(TWinControl& kontrolka);
    void PokazOdrzucona(TWinControl& kontrolka);
    void PrzyjmijZmiane(TWinControl& kontrolka, const std::function<void()>& przyjecie);
    TFmSLVDBBase* Zastosuj(std::function<void()> TRegulaKontrolki::*czesc, const TWinControl& kontrolka) const;

    std::vector<TRegulaKontrolki> FReguly;
};
