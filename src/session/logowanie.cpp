#include "logowanie.h"

#include "USLVDBEr.h"
#include "zapytanie.h"

namespace {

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
    if (!uprawnienia.Contains(uprawnienieLogowanie))
        throw ESLVDBError(bladBrakPrawaLogowania, "", nullptr);
    if (baza.Aplikacja.pytaOHasloSerwisowe && !uprawnienia.Contains(uprawnienieNarzedzieSQL))
        throw ESLVDBError(bladBrakUprawnien, "", nullptr);
}

}    // namespace

TLogujacySie slvdb::SprawdzLogowanie(TSLVBazaDanych& baza, const AnsiString& identyfikator, const AnsiString& haslo,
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

void slvdb::PrzejmijUzytkownika(TSLVBazaDanych& baza, int uzId)
{
    baza.Uzytkownik() = {.FUzId = uzId};
    try {
        baza.OdswiezDaneUzytkownika(true);
        if (baza.FIdentyfikatorUzytkownika.IsEmpty())    // his row wasn't found
            throw ESLVDBError(bladBrakIdentyfikatora, "", nullptr);
    } catch (...) {
        baza.Uzytkownik() = {};
        throw;
    }
}

TZapisanyUzytkownik slvdb::ZapisanyUzytkownik(TSLVBazaDanych& baza)
{
    if (!baza.GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    return DlaCzlowieka(baza, [&] { return ZapisanyUzytkownik(*baza.FLinkGlowny, baza.FUzId); });
}

TZapisanyUzytkownik slvdb::ZapisanyUzytkownik(TMOdbcLink& link, int uzId)
{
    const TZapytanie zapisany(
        link, "select Identyfikator, Haslo, KodKasjera from Uzytkownik where UzId = {0} and Aktywny <> 0", {uzId});
    if (zapisany.GetEnd())
        throw ESLVDBError(bladBrakUzytkownika, "", nullptr);
    const auto kolumna = [&](const char* nazwa) { return Trim(zapisany.FieldByName(nazwa)->GetAsString()); };
    return {kolumna("Identyfikator"), kolumna("Haslo"), kolumna("KodKasjera")};
}

bool slvdb::CzyZgodneHaslo(const TSLVBazaDanych& baza, const AnsiString& haslo, const TZapisanyUzytkownik& uzytkownik)
{
    return baza.CzyZgadzaSieHasloUzytkownika(uzytkownik.Identyfikator, haslo, uzytkownik.Haslo);
}

bool slvdb::CzyHasloZalogowanego(TSLVBazaDanych& baza, const AnsiString& haslo, int& pozostaleProby)
{
    try {
        const bool zgodne = CzyZgodneHaslo(baza, haslo, ZapisanyUzytkownik(baza));
        pozostaleProby -= zgodne ? 0 : 1;
        return zgodne;
    } catch (const ESLVDBError& blad) {
        if (blad.GetKod() == bladBrakUzytkownika)
            pozostaleProby = 0;
        throw;
    }
}

std::exception_ptr slvdb::BladDlaCzlowieka(const TSLVBazaDanych& baza, const std::exception_ptr& blad)
{
    if (!baza.FLinkGlowny->GetLost())
        return blad;
    try {
        std::rethrow_exception(blad);
    } catch (const EAbort&) {
        return blad;
    } catch (const Exception& przyczyna) {
        const auto* wlasny = dynamic_cast<const ESLVDBError*>(&przyczyna);
        if (wlasny && wlasny->GetKod() == bladBrakPolaczenia)    // says it already
            return blad;
        return std::make_exception_ptr(ESLVDBError(bladBrakPolaczenia, "", &przyczyna));
    } catch (...) {
        return blad;
    }
}
