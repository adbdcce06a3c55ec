#pragma once
#include <functional>

#include "vcl/Controls.h"

inline namespace slvdb {

// Rows from which a window is designed: see TFmSLVDBBase.

// A control to be made: a field of the form, which then points to it, or NowaKontrolka<TLabel>() where none is needed.
class TNowaKontrolka {
public:
    using TTworzenie = std::function<TControl*(TComponent* wlasciciel, TWinControl* rodzic)>;
    template <class T>
    TNowaKontrolka(T*& pole)
        : Utworz([&pole](TComponent* wlasciciel, TWinControl* rodzic) { return pole = new T(wlasciciel, rodzic); })
    {
    }
    explicit TNowaKontrolka(TTworzenie utworz) : Utworz(std::move(utworz)) {}

    const TTworzenie Utworz;
};

template <class T>
TNowaKontrolka NowaKontrolka()
{
    return TNowaKontrolka([](TComponent* wlasciciel, TWinControl* rodzic) { return new T(wlasciciel, rodzic); });
}

struct TMiejsce {
    int Lewo, Gora, Szerokosc, Wysokosc;    // pixels at the base font of 13
};

// How a text stands out. clParent: in the colour of the window's texts.
struct TStylNapisu {
    TColor Kolor = clParent;
    bool Pogrubiony = false, Podkreslony = false;
    TAlignment Wyrownanie = taLeftJustify;
};

// When the window takes what was entered: usually a box at its click, a field and a list once they are left.
enum TPrzyjecie { przyjmijPoWyjsciu, przyjmijPrzyKazdejZmianie };

// Texts are looked up in the form's section, its title as "Caption". Without a key of its own a control has the first
// eight letters of its name and "Caption", a button "StatBarButtons", the same letters and "Text". With an empty key
// the text is never translated.
struct TOpisKontrolki {
    const char* Nazwa;
    TNowaKontrolka Kontrolka;
    TMiejsce Miejsce;
    const char* Tekst = "";
    const char* Klucz = nullptr;
    TStylNapisu Styl = {};
    TPrzyjecie Przyjecie = przyjmijPoWyjsciu;
};

// What happens when the control is left or changed, and how it shows the window's data: as the window opens, and once
// the control's own value was taken. So a rule that changes what others show calls DostosujKontrolke for them. A
// TMEditor shows its text anew by Refresh. Either part may be missing. Saving takes untouched controls, too: a rule
// that fills in other fields first asks whether its own value is new.
struct TRegulaKontrolki {
    const TWinControl* Kontrolka;
    std::function<void()> Przyjmij;    // refuses a value by TxTools::MsgBox, which says why, and Abort()
    std::function<void()> Dostosuj;
};

// A text with "&" shows its letter underlined, and no name of a key. A hidden button works by its key.
struct TOpisPrzycisku {
    const char *Nazwa, *Tekst;
    TShortCut Klawisz;
    std::function<void()> Akcja = nullptr;
    bool Widoczny = true;
    const char* Klucz = nullptr;
};

}    // namespace slvdb
