#include "prawo_zapisu.h"

#include "klucz_ustawien.h"
#include "rtl/Dates.h"
#include "rtl/Exceptions.h"
#include "rtl/HiveFile.h"
#include "rtl/Program.h"
#include "tollib/TMLgTools.h"
#include "tollib/TdtTools.h"
#include "tollib/TxTools.h"

std::function<void(const AnsiString&)> TPrawoZapisu::OnBrak;

namespace {

const char poczatekProby[] = "Test_";    // the number of the testing thread follows; older programs write "Test" alone

// What a killed program left behind.
bool CzyPorzucona(const AnsiString& nazwa)
{
    if (AnsiCompareText(nazwa, "Test") == 0)
        return true;
    const int poczatek = AnsiString(poczatekProby).Length();
    const int watek =
        AnsiCompareText(nazwa.Substring(0, poczatek), poczatekProby) == 0 ? ToInt(nazwa.Substring(poczatek), 0) : 0;
    return watek > 0 && !Program::IsRunning(static_cast<uint32_t>(watek));
}

void UsunPorzucone(TSLVKonfigReg& klucz)
{
    TStringList nazwy;
    klucz.GetValueNames(&nazwy);
    for (const AnsiString& nazwa : nazwy)
        if (CzyPorzucona(nazwa))
            klucz.DeleteValue(nazwa);
}

// A value that is gone again at the end. Its name is its own: several programs may test at a time.
class TProba {
public:
    TProba()
    {
        ZapiszWKluczu(KluczMaszyny("Instalacja"), [this](TSLVKonfigReg& klucz) {
            UsunPorzucone(klucz);
            klucz.WriteString(FNazwa, FTekst);
        });
    }
    ~TProba()
    {
        try {
            ZapiszWKluczu(KluczMaszyny("Instalacja"), [this](TSLVKonfigReg& klucz) { klucz.DeleteValue(FNazwa); });
        } catch (const std::exception&) {    // then the next test removes it
        }
    }
    TProba(const TProba&) = delete;
    TProba& operator=(const TProba&) = delete;

    bool CzyZapisana() const { return OdczytajTekst(KluczMaszyny("Instalacja"), FNazwa) == FTekst; }

private:
    const AnsiString FNazwa = poczatekProby + ToText(Program::ThreadId());
    const AnsiString FTekst = TdtTools(Now()).ToString(10);
};

}    // namespace

bool TPrawoZapisu::Sprawdz()
{
    if (HiveFile::IsChanging(HKEY_LOCAL_MACHINE))    // so it may, and other programs are waiting
        return true;
    try {
        const TProba proba;
        Pause(200);    // a write that is taken back shows after a moment
        return proba.CzyZapisana();
    } catch (const ERegistryRight&) {
        return false;
    }
}

void TPrawoZapisu::ZglosBrak(bool autostart)
{
    const AnsiString tytul = autostart ? TMLgTools::GetString("SlvDB_FSlvDBAc", "FmCaption", 0,
                                                              "Brak uprawnień do zmiany autostartu programów")
                                       : AnsiString("Brak uprawnień w systemie do zapisu konfiguracji");
    if (OnBrak)
        OnBrak(tytul);
    else
        TxTools::MsgBox("Program potrzebuje uprawnień administratora.", tytul, MB_OK | MB_ICONEXCLAMATION);
}
