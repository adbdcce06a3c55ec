#pragma once
#include "klucz_ustawien.h"
#include "uslugi_rodziny.h"

inline namespace slvdb {

// Settings of a background service for one saved connection. They are stored only where the service's program is.

// False when the connection has no settings. Without a name nothing is read or written.
bool OdczytajUstawieniaUslugi(const TUslugaRodziny& usluga, const AnsiString& polaczenie,
                              const std::vector<TPoleOdczytu>& pola);
void ZapiszUstawieniaUslugi(const TUslugaRodziny& usluga, const AnsiString& polaczenie,
                            const std::vector<TPoleZapisu>& pola);

}    // namespace slvdb
