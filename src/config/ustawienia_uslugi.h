#pragma once
#include "klucz_ustawien.h"

inline namespace slvdb {

// Settings of a background service that lie in a key of their own for each saved connection.
struct TUstawieniaUslugi {
    const char *Klucz, *Program;    // the program in the family's folder, without which nothing is stored
    int BladBrakuProgramu;
};
extern const TUstawieniaUslugi ustawieniaSerweraKasowego, ustawieniaAgenta;

// False when the connection has no settings. Without a name nothing is read or written.
bool OdczytajUstawieniaUslugi(const TUstawieniaUslugi& usluga, const AnsiString& polaczenie,
                              const std::vector<TPoleOdczytu>& pola);
void ZapiszUstawieniaUslugi(const TUstawieniaUslugi& usluga, const AnsiString& polaczenie,
                            const std::vector<TPoleZapisu>& pola);

}    // namespace slvdb
