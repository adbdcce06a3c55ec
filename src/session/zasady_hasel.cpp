#include "FSlvCHas.h"

#include "logowanie.h"
#include "tollib/TMConfig.h"
#include "ustawienia_w_bazie.h"
#include "zapytanie.h"

void TSLVUserPwdCfg::ReadCfg(TSLVBazaDanych* baza, bool zSiecia)
{
    TMConfig zapisane;
    DlaCzlowieka(*baza, [&] { baza->WczytajKonfiguracje(&zapisane, "UserPWDCfg", true); });
    *this = {};
    for (int i = 0; i < zapisane.Params.GetCount(); i++) {
        const TMCfgParam& parametr = *zapisane.Params.GetParams(i);
        SetOneParam(parametr.GetName(), parametr.GetValue(), zSiecia);
    }
}

void TSLVUserPwdCfg::WriteCfg(TSLVBazaDanych* baza, bool zSiecia) const
{
    TMConfig zapisywane;
    zapisywane.Param("CaseSensitive").SetAsInteger(CaseSensitive);
    zapisywane.Param("StrongPWD").SetAsInteger(CaseSensitive && StrongPWD);
    if (zSiecia)
        zapisywane.Param("GlobalOverride").SetAsInteger(GlobalOverride);
    DlaCzlowieka(*baza, [&] { baza->ZapiszKonfiguracje(&zapisywane, "UserPWDCfg"); });
}

void TSLVUserPwdCfg::SetOneParam(const AnsiString& nazwa, const AnsiString& wartosc, bool zSiecia)
{
    const bool wlaczone = ToInt(wartosc, 0) != 0;
    if (Trim(nazwa) == "CaseSensitive")
        CaseSensitive = wlaczone;
    else if (Trim(nazwa) == "StrongPWD")
        StrongPWD = wlaczone;
    else if (Trim(nazwa) == "GlobalOverride" && zSiecia)
        GlobalOverride = wlaczone;
}

bool TSLVUserPwdCfg::ReadIfCaseSensitive(TSLVBazaDanych* baza)
{
    return OdczytajLiczbe(*baza, {"UserPWDCfg", "CaseSensitive"}, 0) != 0;
}
