#include <cstdlib>
#include <filesystem>

#include "wsparcie/ustawienia.h"
#include "wsparcie/wsparcie.h"

// Runs at the same time, or of another account, never meet in the temporary folder or at home.
int main(int argc, char** argv)
{
    const TTymczasowyFolder folder;
    std::filesystem::permissions(folder.Natywna(), std::filesystem::perms{0711});    // a database server writes inside
    for (const char* const miejsce : {"TMPDIR", "HOME", "XDG_CONFIG_HOME"})
        setenv(miejsce, folder.Natywna().c_str(), 1);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
