#include "USLVDB.h"

// Sessions are not recorded yet, so there is nothing to end.
void TSLVBazaDanych::WewnZarejestrujKoniecSesji(int) {}
