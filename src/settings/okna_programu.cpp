#include <utility>

#include "DSlvDbGE.h"
#include "FSlvDBAc.h"
#include "prawo_zapisu.h"

// Where the library without windows has something to ask or to say, it calls these.
void TDmSLVDBGraphEnvResources::CreateGlobalResources()
{
    if (DmSLVDBGraphEnvResources)
        return;
    DmSLVDBGraphEnvResources = new TDmSLVDBGraphEnvResources(nullptr);
    TPrawoZapisu::OnBrak = TFmSLVDBNoUserPrivileges::PokazOkno;
}

void TDmSLVDBGraphEnvResources::DestroyGlobalResources()
{
    TPrawoZapisu::OnBrak = nullptr;
    delete std::exchange(DmSLVDBGraphEnvResources, nullptr);
}
