#include "prawo_zapisu.h"

#include "klucz_ustawien.h"
#include "rtl/Dates.h"
#include "rtl/Exceptions.h"
#include "tollib/TMLgTools.h"
#include "tollib/TdtTools.h"
#include "tollib/TxTools.h"

std::function<void(const AnsiString&)> TPrawoZapisu::OnBrak;

bool TPrawoZapisu::Sprawdz()
{
    bool zapisane = false;
    try {
        ZapiszWKluczu(KluczMaszyny("Instalacja"), [&](TSLVKonfigReg& klucz) {
            const AnsiString teraz = TdtTools(Now()).ToString(10);
            klucz.WriteString("Test", teraz);
            Pause(200);    // a write that is taken back shows after a moment
            zapisane = klucz.ReadString("Test") == teraz;
            klucz.DeleteValue("Test");
        });
    } catch (const Exception&) {
        return false;
    }
    return zapisane;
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
