#pragma once
#include "USlvKoRe.h"
#include "tollib/Integers.h"
#include "vcl/Forms.h"

inline namespace slvdb {

// Windows open where the user left them, each with a key of its own such as "Okna\MsgBox". Settings that can't be
// reached never keep a window from opening: it then gets its usual place. The list, when there is one, is kept with the
// place.
bool OdczytajZRejestruPolozenieOkna(TForm* okno, const AnsiString& klucz, TMacListOfIntegers* lista = nullptr);
void ZapiszDoRejestruPolozenieOkna(TForm* okno, const AnsiString& klucz, const TMacListOfIntegers* lista = nullptr);

// For an open key, to which the screen's size belongs too: on another screen places and widths are converted.
// False when no place is stored; the numbers then stay as they are.
bool KonfigRegUstawParametryOknaWgEkranu(TSLVKonfigReg* klucz, TFormBorderStyle ramka, int& lewo, int& gora,
                                         int& szerokosc, int& wysokosc);
void KonfigRegZapiszUstawieniaEkranu(TSLVKonfigReg* klucz, bool szerokosc, bool wysokosc);
int KonfigRegUstawSzerokoscKolumny(TSLVKonfigReg* klucz, int domyslna);

}    // namespace slvdb
