// The back office as its user meets it: he logs in to a shop that an older version left behind, and finds the windows
// about users, passwords and older upgrades in a list, with one of the program's own. It also shows what a program does
// for the automatic logout.
#include <iostream>

#include "DSlvDbGE.h"
#include "FSlvCHasOkno.h"
#include "FSlvNoUp.h"
#include "FSlvUnUp.h"
#include "Fslvdeal.h"
#include "USLVDBEr.h"
#include "braki.h"
#include "lista_okien.h"
#include "tollib/TxTools.h"

namespace {

void ZasadyHasel(TSLVBazaDanych& baza)
{
    baza.PolaczPonownie();
    TSLVUserPwdCfg zasady;
    zasady.ReadCfg(&baza, true);
    const bool mozeZmieniac = baza.GetUprawnienia().Contains(uprawnienieAdministracja);
    bool zapisane = false;    // until then the window comes back with what was typed
    while (!zapisane && TFmSLVUstawieniaHaselUz::PokazUstawienia(&zasady, mozeZmieniac, true, false))
        Application.Guard([&] {
            baza.PolaczPonownie();
            zasady.WriteCfg(&baza, true);
            zapisane = true;
        });
}

void ZmianaUzytkownika(TSLVBazaDanych& baza)
{
    baza.PolaczPonownie();
    baza.ZmianaUzytkownika();
    TxTools::MsgBox("Teraz pracuje " + baza.FNazwiskoUzytkownika + ".", "Zmiana użytkownika",
                    MB_OK | MB_ICONINFORMATION);
}

void Pracuj(TSLVBazaDanych& baza)
{
    const auto okno = New<TFmListaOkien>(
        "Okna użytkownika",
        std::vector<TFmListaOkien::TPozycja>{
            {"Zmiana użytkownika", [&] { ZmianaUzytkownika(baza); }},
            {"Weryfikacja hasła", [&] { baza.PolaczPonownie(), baza.WeryfikacjaHasla(3); }},
            {"Przerwa w pracy", [&] { TDmSLVDBGraphEnvResources::UserLogout(&baza, false); }},
            {"Automatyczne wylogowanie",
             [&] {
                 baza.PolaczPonownie();
                 TDmSLVDBGraphEnvResources::ShowAutoLogoutParams(&baza, false, false, false);
             }},
            {"Zmiana hasła", [&] { baza.PolaczPonownie(), baza.ZmianaHasla(0); }},
            {"Zmiana kodu karty", [&] { baza.PolaczPonownie(), baza.ZmienKodKarty(0); }},
            {"Zasady haseł", [&] { ZasadyHasel(baza); }},
            {"Braki na półkach", [&] { New<TFmBraki>(baza)->PokazWZapamietanymMiejscu("Okna\\Braki"); }},
            {"Operacja serwisowa",
             [&] { baza.PolaczPonownie(), baza.WeryfikacjaHaslaPrzedOperacjaSerwisowa(3, false); }},
            {"Hasło serwisowe", [&] { TFmSLVHasloDealera::Pokaz(&baza, 3); }},
            {"Brak upgrade", [&] { TFmSLVBrakUpgrade::Pokaz(95, "przykład", baza.FNazwaPolaczenia, false, nullptr); }},
            {"Nieznany upgrade",
             [&] { TFmSLVNieznanyUpgrade::Pokaz(999, "przykład", baza.FNazwaPolaczenia, nullptr); }},
        });

    bool wylogowany = false;
    TTimer zegar(nullptr);
    zegar.OnTimer = [&](TObject*) {
        if (!TDmSLVDBGraphEnvResources::AutoLogoutInProgress())
            TDmSLVDBGraphEnvResources::CheckAutoLogout(&baza, false);
        else
            TDmSLVDBGraphEnvResources::ContinueAutoLogout(wylogowany);
    };
    TDmSLVDBGraphEnvResources::BeginAutoLogout(&baza, false);
    zegar.SetEnabled(true);
    okno->ShowModal();
    TDmSLVDBGraphEnvResources::ContinueAutoLogout(wylogowany);    // says no: a logout is over with the last window
    TDmSLVDBGraphEnvResources::EndAutoLogout();
}

}    // namespace

int main()
try {
    TDmSLVDBGraphEnvResources::CreateGlobalResources();
    TSLVBazaDanych::LangInit();
    TSLVBazaDanych::OdswiezKonfiguracjeElementowInterfejsu();
    {
        TSLVBazaDanych baza(typZaplecze, "7.9.131.139", 0);
        std::cout << "Users: ADMIN, password admin; KASJER, password kasjer. Service password: "
                  << baza.HasloDealera().Utf8() << std::endl;
        // Whoever is logged out, or has logged out, may log in again, and leaves by the login window.
        for (bool dalej = true; dalej;)
            try {
                baza.Polacz(TSLVBazaDanych::WczytajDomyslnePolaczenie(), 3, "", "", true);
                dalej = baza.GetPolaczenieAktywne();
                if (dalej) {
                    // A full disk doesn't keep him from working.
                    Application.Guard([&] { TSLVBazaDanych::ZapiszDomyslnePolaczenie(baza.FNazwaPolaczenia); });
                    Pracuj(baza);
                }
            } catch (const ESLVDBError& blad) {    // such as a server that went just behind the login window
                EMException::ShowExceptionNow(&blad);
            }
    }
    TDmSLVDBGraphEnvResources::DestroyGlobalResources();
    Application.Stop();
    return 0;
} catch (const Exception& blad) {
    EMException::ShowExceptionNow(&blad);    // such as: there is no screen
    return 1;
}
