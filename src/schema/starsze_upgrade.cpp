#include "USLVDB.h"

void TSLVBazaDanych::UsunWykryteUpgrade()
{
    FWykryteUpgrade.clear();
    FWykryteUpgradeOznaczone.Clear();
}
