#include "FSlvCHas.h"
#include "USLVDBEr.h"
#include "USLVHAS.h"
#include "rtl/System.h"

namespace {

constexpr int maksDlugosc = 16;

AnsiString Klucz() { return Secrets::Get("HasloKlucz"); }

}    // namespace

AnsiString TSLVBazaDanych::KodujHasloUzytkownika(const AnsiString& identyfikator, const AnsiString& haslo)
{
    return ZaszyfrujHaslo(identyfikator, haslo, Klucz(), TSLVUserPwdCfg::ReadIfCaseSensitive(this), maksDlugosc);
}

// Whether letter case counted when the password was stored is not known, so both forms are good.
bool TSLVBazaDanych::CzyZgadzaSieHasloUzytkownika(const AnsiString& identyfikator, const AnsiString& haslo,
                                                  const AnsiString& zakodowane) const
{
    const auto pasuje = [&](bool wielkoscLiter) {
        return ZaszyfrujHaslo(identyfikator, haslo, Klucz(), wielkoscLiter, maksDlugosc) == Trim(zakodowane);
    };
    return pasuje(true) || pasuje(false);
}

AnsiString TSLVBazaDanych::RekodujHasloUzytkownikaPoZmianieIdentyfikatora(const AnsiString& stary,
                                                                          const AnsiString& nowy,
                                                                          const AnsiString& zakodowane) const
{
    bool powodzenie = true;
    const AnsiString haslo = OdszyfrujHaslo(stary, zakodowane, Klucz(), powodzenie);
    if (!powodzenie)
        throw ESLVDBError(bladZleHaslo, "", nullptr);
    return ZaszyfrujHaslo(nowy, haslo, Klucz(), true, maksDlugosc);
}

AnsiString TSLVBazaDanych::DekodujHasloUzytkownika(const AnsiString& identyfikator, const AnsiString& zakodowane) const
{
    bool powodzenie = true;
    const AnsiString haslo = OdszyfrujHaslo(identyfikator, zakodowane, Klucz(), powodzenie);
    return powodzenie ? haslo : identyfikator;
}

AnsiString TSLVBazaDanych::HasloDealera() const
{
    return WyliczHaslo(Secrets::Get("Instalacja"), Klucz(), Secrets::Get("SerwisKlucz"));
}
