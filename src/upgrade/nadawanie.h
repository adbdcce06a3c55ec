#pragma once
#include <initializer_list>

#include "USLVDB.h"
#include "zakres_uprawnien.h"

inline namespace slvdb {

// Kinds of permission for the users already there. Each kind goes out by itself, in the order given, so one given first
// counts as held for the next.
using TRodzajeUprawnien = std::initializer_list<TZakresUprawnien>;

// Conditions on a user U: holds the kind, or one of those that the SQL condition allows, such as "in (1, 2)".
AnsiString Posiada(int rodzaj);
AnsiString Posiada(const AnsiString& warunek);

// To all who lack the kind, or only to those of them who meet the condition.
void NadajUprawnienia(TSLVBazaDanych& baza, TRodzajeUprawnien rodzaje, const AnsiString& komu = "");

// The same also for the users that the head office keeps for its shops: to all, or to the holders of another kind.
// When the head office imposes its users on the shops (narzucac), users that came from there are left to it.
void DodajUprawnienieUzytkownikomISklepom(TSLVBazaDanych& baza, bool narzucac, TRodzajeUprawnien rodzaje,
                                          int wymagany = -1);

}    // namespace slvdb
