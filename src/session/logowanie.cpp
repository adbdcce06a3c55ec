#include "logowanie.h"

#include "USLVDBEr.h"
#include "zapytanie.h"

namespace {

constexpr TSLVUprawnienie logowanieDoProgramow{60}, narzedzieSQL{41};

// Letter case does not matter, unless two users differ in nothing else. -1: nobody.
int ZnajdzUzytkownika(TSLVBazaDanych& baza, const AnsiString& identyfikator, bool takzeNieaktywny)
{
    int uzId = -1;
    for (TZapytanie uzytkownik(baza, "select UzId, Identyfikator, Aktywny from Uzytkownik order by UzId");
         !uzytkownik.GetEnd(); uzytkownik.Next()) {
        const AnsiString zapisany = Trim(uzytkownik.FieldByName("Identyfikator")->GetAsString());
        if ((!takzeNieaktywny && uzytkownik.FieldByName("Aktywny")->GetAsInteger() == 0) ||
            AnsiCompareText(zapisany, identyfikator) != 0)
            continue;
        if (uzId < 0 || zapisany == identyfikator)
            uzId = uzytkownik.FieldByName("UzId")->GetAsInteger();
        if (zapisany == identyfikator)
            break;
    }
    return uzId;
}

void SprawdzUprawnienia(TSLVBazaDanych& baza, int uzId)
{
    TSLVUprawnienia uprawnienia;
    baza.WczytajUprawnieniaUzytkownika(uprawnienia, -1, uzId, false);
    LogiczniePoprawUprawnienia(uprawnienia, nullptr);
    if (!uprawnienia.Contains(logowanieDoProgramow))
        throw ESLVDBError(bladBrakPrawaLogowania, "", nullptr);
    if (baza.Aplikacja.pytaOHasloSerwisowe && !uprawnienia.Contains(narzedzieSQL))
        throw ESLVDBError(bladBrakUprawnien, "", nullptr);
}

}    // namespace

inline namespace logowanie {

TLogujacySie SprawdzLogowanie(TSLVBazaDanych& baza, const AnsiString& identyfikator, const AnsiString& haslo,
                              bool takzeNieaktywny)
{
    const int uzId = ZnajdzUzytkownika(baza, Trim(identyfikator), takzeNieaktywny);
    const TZapytanie uzytkownik(baza, "select * from Uzytkownik where UzId = {0}", {uzId});
    if (uzId < 0 || uzytkownik.GetEnd())
        throw ESLVDBError(bladBrakIdentyfikatora, "", nullptr);
    const AnsiString zapisany = Trim(uzytkownik.FieldByName("Identyfikator")->GetAsString());
    if (!baza.CzyZgadzaSieHasloUzytkownika(zapisany, haslo, uzytkownik.FieldByName("Haslo")->GetAsString()))
        throw ESLVDBError(bladZleHaslo, "", nullptr);
    SprawdzUprawnienia(baza, uzId);
    const TMField* jezyk = uzytkownik.FindField("Jezyk");    // missing in older databases
    return {uzId, jezyk ? Trim(jezyk->GetAsString()) : ""};
}

bool CzyHasloZalogowanego(TSLVBazaDanych& baza, const AnsiString& haslo, int& pozostaleProby)
{
    AnsiString zapisane;
    try {
        zapisane = baza.ZakodowaneHasloBiezacegoUzytkownika();
    } catch (const ESLVDBError& blad) {
        if (blad.GetKod() == bladBrakUzytkownika)
            pozostaleProby = 0;
        throw;
    }
    const bool zgodne = baza.CzyZgadzaSieHasloUzytkownika(baza.FIdentyfikatorUzytkownika, haslo, zapisane);
    pozostaleProby -= zgodne ? 0 : 1;
    return zgodne;
}

std::exception_ptr BladDlaCzlowieka(TSLVBazaDanych& baza, const std::exception_ptr& blad)
{
    if (baza.FLinkGlowny->GetConnected())
        return blad;
    try {
        std::rethrow_exception(blad);
    } catch (const EAbort&) {
        return blad;
    } catch (const Exception& przyczyna) {
        return std::make_exception_ptr(ESLVDBError(bladBrakPolaczenia, "", &przyczyna));
    } catch (...) {
        return blad;
    }
}

}    // namespace logowanie
