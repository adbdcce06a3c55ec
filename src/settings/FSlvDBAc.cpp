#include "FSlvDBAc.h"

#include "klucz_ustawien.h"
#include "rtl/Dates.h"
#include "rtl/Exceptions.h"
#include "rtl/System.h"
#include "tollib/TMLgTools.h"
#include "tollib/TdtTools.h"
#include "tollib/TxTools.h"

void TFmSLVDBNoUserPrivileges::Pokaz(bool autostart)
{
    const AnsiString tytul = autostart ? TMLgTools::GetString("SlvDB_FSlvDBAc", "FmCaption", 0,
                                                              "Brak uprawnień do zmiany autostartu programów")
                                       : AnsiString("Brak uprawnień w systemie do zapisu konfiguracji");
    TxTools::MsgBox("Program próbuje zapisać na stanowisku ustawienia, które wolno zmieniać tylko użytkownikowi "
                    "o uprawnieniach administratora. Jeśli takie ustawienia mają być zapisywane, należy uruchomić "
                    "aplikację w trybie administratora.",
                    tytul, MB_OK | MB_ICONEXCLAMATION);
}

bool TFmSLVDBNoUserPrivileges::IsRunAsAdmin() { return Rights::IsAdministrator(); }

bool TFmSLVDBNoUserPrivileges::CzyJestDostepDoLocalMachineSoftwareTolvar()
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
