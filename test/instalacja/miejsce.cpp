// Programs read the settings of the machine; this one those of its test.
#include <cstdlib>

#include "rtl/Seams.h"

static const bool wTescie = [] {
    const char* const folder = std::getenv("FOLDER_KOMPUTERA");
    Seams::MachineFolder = folder ? folder : "";
    return folder != nullptr;
}();
