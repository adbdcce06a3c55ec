// Programs read the settings of the machine; this one those of its test.
#include <cstdlib>

#include "rtl/Seams.h"

#undef main
int PierwszyProgram(int ile, char** slowa);

int main(int ile, char** slowa)
{
    Seams::MachineFolder = std::getenv("FOLDER_KOMPUTERA");
    return PierwszyProgram(ile, slowa);
}
