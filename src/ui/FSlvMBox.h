#pragma once
#include "FSLVDBDg.h"
#include "vcl/Labels.h"

// The family's message box. Flags and answers are those of TxTools::MsgBox.
class TFmSLVMessageBox : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVMessageBox, TFmSLVDBDlgBase)
    // With a flag of the caller's, two more buttons answer all further questions of a series and set it. An empty
    // caption leaves the usual one.
    static int Pokaz(const AnsiString& tekst, const AnsiString& tytul, int flagi, bool* dlaWszystkich = nullptr,
                     bool wszystkieTak = false, bool wszystkieNie = false, const AnsiString& opisTak = "",
                     const AnsiString& opisNie = "");

    explicit TFmSLVMessageBox(TComponent* wlasciciel, bool* dlaWszystkich)
        : TFmSLVDBDlgBase(wlasciciel), FCzyDlaWszystkich(dlaWszystkich)
    {
    }
    int WewnPokaz(const AnsiString& tekst, const AnsiString& tytul, int flagi, bool wszystkieTak, bool wszystkieNie,
                  const AnsiString& opisTak, const AnsiString& opisNie);

    // The steps of the show. Each tells the size that its part needs.
    static AnsiString NazwaIkonki(int flagi);    // empty: none
    void DostosujIkonke(int flagi, int& szerokosc, int& wysokosc);
    static int ComputeTextLength(const TFont& czcionka, const AnsiString& tekst) { return TextWidth(czcionka, tekst); }
    void DostosujTytul(const AnsiString& tytul, int& szerokosc);
    void DostosujKlawisze(int flagi, int& szerokosc, bool wszystkieTak, bool wszystkieNie, const AnsiString& opisTak,
                          const AnsiString& opisNie);
    void DostosujTekst(const AnsiString& tekst, int& szerokosc, int& wysokosc, int lewo, int gora, int maxSzerokosc);

    // The default button is the one that Enter presses. It is counted among the buttons that are shown.
    static int DekodujDomyslnyKlawisz(int flagi) { return (flagi & 0x300) >> 8; }
    int PoliczKlawisze() const { return static_cast<int>(Widoczne().size()); }
    TMStatusButton* GetDomyslnyKlawisz(int& numer) const;    // null and -1: none
    void SetDomyslnyKlawisz(int numer);
    void PrzesunDomyslny(int kierunek);    // round the ends

    void Dispatch(TMessage& komunikat) override;
    void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl) override;
    bool ObsluzPrzycisk(TMStatusButton* przycisk, bool flaga, bool wykonaj) override;

    TImage* ImgIcon = nullptr;
    TLabel* Lbl0 = nullptr;

protected:
    void Design() override;

private:
    std::vector<TMStatusButton*> Widoczne() const;
    void PokazDlaWszystkich(const char* nazwa, bool pokaz, int odpowiedz, const AnsiString& opis);
    void ZmiescNaEkranie();
    int Odpowiedz(int wynik) const;

    TMPicList FObrazkiPrzyciskow{nullptr};
    AnsiString FKlawiszEscape;    // the button that Esc presses
    bool* const FCzyDlaWszystkich;
    uint32_t FTickOtwarcia = 0;
    uint32_t FTickKlawisza = 0;    // of the last one that answered nothing
};
