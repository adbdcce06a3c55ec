#pragma once
#include <exception>

#include "USLVDB.h"

inline namespace slvdb {

// Who may log in is decided on data of its own: the connection keeps its user until the caller puts another one there.
struct TLogujacySie {
    int UzId;
    AnsiString Jezyk;
};
// Raises when there is no such user, the password is wrong, or he may not use this program.
TLogujacySie SprawdzLogowanie(TSLVBazaDanych& baza, const AnsiString& identyfikator, const AnsiString& haslo,
                              bool takzeNieaktywny);

// Makes him the connection's user. Raises when he was switched off since he was checked; then nobody is logged in.
void PrzejmijUzytkownika(TSLVBazaDanych& baza, int uzId);

// The logged-in user as he is stored now. A coded password fits only the identifier that stands beside it, and he may
// have been renamed while he works. Raises when he was deleted or is not active any more.
struct TZapisanyUzytkownik {
    AnsiString Identyfikator, Haslo, KodKarty;
};
TZapisanyUzytkownik ZapisanyUzytkownik(TSLVBazaDanych& baza);
TZapisanyUzytkownik ZapisanyUzytkownik(TMOdbcLink& link, int uzId);
bool CzyZgodneHaslo(const TSLVBazaDanych& baza, const AnsiString& haslo, const TZapisanyUzytkownik& uzytkownik);

// Is it still the logged-in user? A wrong password takes one attempt, a failure of the server none. Raises when he was
// deleted or is not active any more: no attempt is left then.
bool CzyHasloZalogowanego(TSLVBazaDanych& baza, const AnsiString& haslo, int& pozostaleProby);

// What to tell a person: that the connection is gone, with the driver's own words as the cause; else the failure
// itself.
std::exception_ptr BladDlaCzlowieka(const TSLVBazaDanych& baza, const std::exception_ptr& blad);

// Work whose failure a person will see. Nobody is logged in any more when the connection was lost.
template <class TPraca>
auto DlaCzlowieka(TSLVBazaDanych& baza, TPraca praca)
{
    try {
        return praca();
    } catch (...) {
        const std::exception_ptr blad = BladDlaCzlowieka(baza, std::current_exception());
        baza.GetPolaczenieAktywne();    // tidies up
        std::rethrow_exception(blad);
    }
}

}    // namespace slvdb
