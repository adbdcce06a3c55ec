#pragma once
#include <exception>

#include "USLVDB.h"

inline namespace logowanie {

// Who may log in is decided on data of its own: the connection keeps its user until the caller puts another one there.
struct TLogujacySie {
    int UzId;
    AnsiString Jezyk;
};
// Raises when there is no such user, the password is wrong, or he may not use this program.
TLogujacySie SprawdzLogowanie(TSLVBazaDanych& baza, const AnsiString& identyfikator, const AnsiString& haslo,
                              bool takzeNieaktywny);

// Is it still the logged-in user? A wrong password takes one attempt, a failure of the server none. Raises when he was
// deleted or is not active any more: no attempt is left then.
bool CzyHasloZalogowanego(TSLVBazaDanych& baza, const AnsiString& haslo, int& pozostaleProby);

// What to tell a person: that the connection is gone, with the driver's own words as the cause; else the failure
// itself.
std::exception_ptr BladDlaCzlowieka(TSLVBazaDanych& baza, const std::exception_ptr& blad);

}    // namespace logowanie
