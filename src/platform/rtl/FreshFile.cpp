#include "rtl/FreshFile.h"

#include <cerrno>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>

#include "rtl/Dates.h"

namespace {

// Of all unfinished files for one target. The name itself could make theirs too long.
std::string Prefix(const std::string& name)
{
    uint32_t sum = 2166136261;
    for (const unsigned char c : name)
        sum = (sum ^ c) * 16777619;
    char text[16];
    std::snprintf(text, sizeof text, ".new-%08x-", sum);
    return text;
}

bool IsUnfinished(const std::string& name)
{
    static const size_t length = Prefix("").size() + 6;
    return name.size() == length && name.starts_with(".new-") && name[length - 7] == '-';
}

bool IsDayOld(int descriptor)
{
    struct stat state;
    return fstat(descriptor, &state) == 0 && S_ISREG(state.st_mode) && LocalTime(state.st_ctim) < Now() - 1;
}

bool IsGone(int descriptor)
{
    struct stat state;
    return fstat(descriptor, &state) == 0 && state.st_nlink == 0;
}

// Whoever writes such a file holds its lock, so a free one belongs to a program that was killed. Those for other targets
// must be a day old besides: some network volumes tell nothing of locks.
void RemoveAbandoned(const std::filesystem::path& folder, const std::string& prefix)
{
    std::error_code error;
    std::filesystem::directory_iterator entry(folder.empty() ? "." : folder, error);
    for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error)) {
        const std::filesystem::path& path = entry->path();
        const std::string name = path.filename().string();
        const bool same = name.starts_with(prefix);
        if (!same && !IsUnfinished(name))
            continue;
        constexpr int flags = O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC;
        TDescriptor file(open(path.c_str(), O_RDWR | flags));    // locking on network volumes needs the right to write
        if (file < 0 && errno == EACCES)
            file = TDescriptor(open(path.c_str(), O_RDONLY | flags));    // a copy has the rights of what it was made of
        if (file >= 0 && (same || IsDayOld(file)) && flock(file, LOCK_EX | LOCK_NB) == 0)
            unlink(path.c_str());
    }
}

}

TFreshFile::TFreshFile(const std::string& old)
{
    const std::filesystem::path target(old);
    const std::string prefix = Prefix(target.filename().string());
    RemoveAbandoned(target.parent_path(), prefix);
    do {    // between making and locking it, another program may take it for abandoned
        Path = target.parent_path() / (prefix + "XXXXXX");
        Descriptor = TDescriptor(mkostemp(Path.data(), O_CLOEXEC));
    } while (Descriptor >= 0 && flock(Descriptor, LOCK_EX) == 0 && IsGone(Descriptor));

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

bool rtl::WriteAll(int descriptor, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t count = write(descriptor, bytes.data(), bytes.size());
        if (count < 0 && errno != EINTR)
            return false;
        bytes.remove_prefix(count < 0 ? 0 : static_cast<size_t>(count));
    }
    return true;
}

bool rtl::FlushFolderOf(const std::string& file)
{
    const std::filesystem::path folder = std::filesystem::path(file).parent_path();
    const TDescriptor descriptor(open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    return descriptor < 0 || fsync(descriptor) == 0 || (errno != EIO && errno != ENOSPC);    // some volumes can't
}
