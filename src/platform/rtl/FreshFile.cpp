#include "rtl/FreshFile.h"

#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>

TFreshFile::TFreshFile(const std::string& old)
    : Path(std::filesystem::path(old).replace_filename(".new-XXXXXX")), Descriptor(mkostemp(Path.data(), O_CLOEXEC))
{
    // Without it, an administrator's change would lock the owner out. Others are refused, and own the new file.
    struct stat state;
    if (Descriptor >= 0 && stat(old.c_str(), &state) == 0)
        [[maybe_unused]] const int refused = fchown(Descriptor, state.st_uid, state.st_gid);
}

TFreshFile::~TFreshFile()
{
    const int error = errno;
    unlink(Path.c_str());
    errno = error;
}
