#include <utility>

#include "DSlvDbGE.h"
#include "FSLVALgO.h"
#include "FSlvCLgo.h"
#include "FSlvDBAc.h"
#include "FSlvDBPg.h"
#include "FSlvNoUp.h"
#include "FSlvUnUp.h"
#include "prawo_zapisu.h"
#include "starsze_upgrade.h"

// Where the library without windows has something to ask or to say, it calls these.
void TDmSLVDBGraphEnvResources::CreateGlobalResources()
{
    if (DmSLVDBGraphEnvResources)
        return;
    DmSLVDBGraphEnvResources = new TDmSLVDBGraphEnvResources(nullptr);
    TPrawoZapisu::OnBrak = TFmSLVDBNoUserPrivileges::PokazOkno;
    TPowiadomieniaUpgrade::Czekanie = TFmSLVDBProgress::Czekanie;
    TPowiadomieniaUpgrade::BrakUpgrade = TFmSLVBrakUpgrade::Pokaz;
    TPowiadomieniaUpgrade::NieznanyUpgrade = [](int numer, const AnsiString& nazwa, const AnsiString& polaczenie, bool,
                                                TFmSLVDBProgress* postep) {
        return TFmSLVNieznanyUpgrade::Pokaz(numer, nazwa, polaczenie, postep);
    };
    TDmSLVDBGraphEnvResources::OnEkranBlokady = TFmSLVAutoLogoutPWD::Pokaz;
    TDmSLVDBGraphEnvResources::OnUstawieniaAutoLogout = TFmSLVAutoLogoutCFG::Pokaz;
}

void TDmSLVDBGraphEnvResources::DestroyGlobalResources()
{
    TPowiadomieniaUpgrade::Czekanie = nullptr;
    TPrawoZapisu::OnBrak = nullptr;
    TPowiadomieniaUpgrade::BrakUpgrade = TPowiadomieniaUpgrade::NieznanyUpgrade = nullptr;
    TDmSLVDBGraphEnvResources::OnEkranBlokady = nullptr;
    TDmSLVDBGraphEnvResources::OnUstawieniaAutoLogout = nullptr;
    delete std::exchange(DmSLVDBGraphEnvResources, nullptr);
}
