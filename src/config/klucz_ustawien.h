#pragma once
#include <climits>
#include <functional>
#include <optional>
#include <variant>
#include <vector>

#include "USlvKoRe.h"

inline namespace slvdb {

// Settings of the family by key: each call opens its own store, uses one key and closes it. What one call reads in the
// registry was saved together, and what it writes is saved together; TRegistrySnapshot and TRegistryTransaction do the
// same for several calls.

struct TKluczUstawien {
    TRegistryRoot Korzen;
    AnsiString Sciezka;
    bool Instalacji = true;    // as for TSLVKonfigReg::KonfigReg
};
// Keys below the product key, such as "Bazy\Sklep".
TKluczUstawien KluczMaszyny(const AnsiString& podklucz);
TKluczUstawien KluczUzytkownika(const AnsiString& podklucz);
TKluczUstawien KluczOkien(const AnsiString& podklucz);    // the user's too, for what concerns windows and lists

using TUzycieKlucza = std::function<void(TSLVKonfigReg& klucz)>;

// False when there is no such key.
bool OdczytajZKlucza(const TKluczUstawien& klucz, const TUzycieKlucza& uzycie);
// What may not be written raises. Makes a missing key; without "utworz" the answer is then false.
bool ZapiszWKluczu(const TKluczUstawien& klucz, const TUzycieKlucza& uzycie, bool utworz = true);
bool UsunKlucz(const TKluczUstawien& klucz);

// A value and the variable it is read into, which stays as it is when there is no such value of its type.
// Texts lose the blanks around them, unless they are wanted as they are stored; numbers end at the limits, flags are
// integers other than 0.
struct TPoleOdczytu {
    AnsiString Nazwa;
    std::variant<AnsiString*, int*, bool*> Cel;
    int Od = INT_MIN, Do = INT_MAX;
    bool JakZapisany = false;
};
bool OdczytajPola(const TKluczUstawien& klucz, const std::vector<TPoleOdczytu>& pola);
std::optional<AnsiString> OdczytajTekst(const TKluczUstawien& klucz, const AnsiString& nazwa);

// A value to be written; flags become 1 and 0.
struct TPoleZapisu {
    AnsiString Nazwa;
    std::variant<AnsiString, int> Wartosc;
    bool PusteUsun = false;    // an empty text removes the value
};
bool ZapiszPola(const TKluczUstawien& klucz, const std::vector<TPoleZapisu>& pola, bool utworz = true);

}    // namespace slvdb
