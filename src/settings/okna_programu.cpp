#include <utility>

#include "DSlvDbGE.h"
#include "FSlvDBAc.h"
#include "FSlvDBPg.h"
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
}

void TDmSLVDBGraphEnvResources::DestroyGlobalResources()
{
    TPowiadomieniaUpgrade::Czekanie = nullptr;
    TPrawoZapisu::OnBrak = nullptr;
    delete std::exchange(DmSLVDBGraphEnvResources, nullptr);
}
