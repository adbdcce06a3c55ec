#pragma once
#include <functional>

#include "FSLVDBBs.h"

class TEdit;

inline namespace slvdb {

// Fields that several settings dialogs have.

// A list whose first entry means "none". Connections follow it; a device's ports can do so as well.
void WypelnijPolaczeniami(TCustomComboBox& lista, const AnsiString& brak, bool tylkoZewnetrzne = false);
// In any letter case; the empty name is the first entry. A name that the list lacks joins it: what is stored must
// survive that somebody only looked at the window.
void WybierzZListy(TCustomComboBox& lista, const AnsiString& nazwa);
AnsiString WybranaZListy(TCustomComboBox& lista);    // also one that was typed; empty: none

// A number in an editor with arrows. An empty text gives the default.
struct TZakresLiczby {
    int Domyslna, Od, Do;
    bool PoprawBledna = false;    // an unreadable or negative text gives the smallest number, else it changes nothing
    bool PustePozaUzyciem = false;
};
// The rule for DodajReguly. Where the field isn't in use, it shows the default or nothing.
TRegulaKontrolki PoleLiczby(TMEditor& edytor, int& liczba, TZakresLiczby zakres,
                            std::function<bool()> wUzyciu = nullptr);

// Grey and empty when it isn't in use.
void PokazTekst(TEdit& pole, const AnsiString& tekst, bool wUzyciu);

}    // namespace slvdb
