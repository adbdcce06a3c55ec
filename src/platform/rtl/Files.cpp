#include "rtl/Files.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <vector>

#include "rtl/Exceptions.h"
#include "rtl/FreshFile.h"

namespace {

// False for a path with a drive letter. Taken as it stands, it would name a file in the current folder.
bool Convert(const AnsiString& path, std::string& native)
{
    native = path.Utf8();
    std::replace(native.begin(), native.end(), '\\', '/');
    const unsigned char letter = AnsiUpperCase(path)[0];
    return path[1] != ':' || letter < 'A' || letter > 'Z';
}

bool GetState(const AnsiString& path, struct stat& state)
{
    std::string native;
    return Convert(path, native) && stat(native.c_str(), &state) == 0;
}

// Capitals on both sides.
bool Fits(const AnsiString& name, const AnsiString& pattern)
{
    int n = 0, p = 0, star = -1, tried = 0;
    while (n < name.Length()) {
        if (pattern[p] == '*') {
            star = p++;
            tried = n;
        } else if (p < pattern.Length() && (pattern[p] == '?' || pattern[p] == name[n])) {
            n++;
            p++;
        } else if (star >= 0) {
            p = star + 1;    // the last star takes one character more
            n = ++tried;
        } else {
            return false;
        }
    }
    while (pattern[p] == '*')
        p++;
    return p == pattern.Length();
}

// Broken pipes answer with an error instead of ending the program.
class TNoBrokenPipe {
public:
    TNoBrokenPipe()
    {
        sigemptyset(&FPipe);
        sigaddset(&FPipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &FPipe, &FBefore);
    }
    ~TNoBrokenPipe()
    {
        const int error = errno;
        constexpr timespec now{};
        while (!sigismember(&FBefore, SIGPIPE) && sigtimedwait(&FPipe, nullptr, &now) > 0)
            ;
        pthread_sigmask(SIG_SETMASK, &FBefore, nullptr);
        errno = error;
    }
    TNoBrokenPipe(const TNoBrokenPipe&) = delete;
    TNoBrokenPipe& operator=(const TNoBrokenPipe&) = delete;

private:
    sigset_t FPipe, FBefore;
};

bool CopyBytes(int from, int to)
{
    std::vector<char> block(1 << 20);
    for (;;) {
        const ssize_t count = read(from, block.data(), block.size());
        if (count <= 0 && !(count < 0 && errno == EINTR))
            return count == 0;
        if (count > 0 && !WriteAll(to, {block.data(), static_cast<size_t>(count)}))
            return false;
    }
}

TDescriptor OpenSource(const std::string& from, struct stat& state)
{
    TDescriptor source(open(from.c_str(), O_RDONLY | O_CLOEXEC));
    if (source >= 0 && fstat(source, &state) == 0 && !S_ISDIR(state.st_mode))
        return source;
    if (source >= 0)
        errno = EISDIR;
    return TDescriptor();
}

// With the time of change, and safely on the disk. An old file of that name leaves its rights to the new one, else the
// source gives them. False, and errno, when it fails.
bool CopyInto(const TFreshFile& copy, const std::string& from, const std::string& to)
{
    struct stat state, old;
    if (copy.Descriptor < 0)
        return false;
    const TDescriptor source = OpenSource(from, state);
    if (source < 0 || !CopyBytes(source, copy.Descriptor))
        return false;
    const timespec times[] = {state.st_atim, state.st_mtim};
    const mode_t rights = stat(to.c_str(), &old) == 0 ? old.st_mode : state.st_mode;
    fchmod(copy.Descriptor, rights & 0777);           // some volumes know neither rights nor times
    futimens(copy.Descriptor, times);
    return fsync(copy.Descriptor) == 0;
}

// A printer port, a pipe, /dev/null: they take bytes, and no file may stand in their place.
bool IsDevice(const std::string& path)
{
    struct stat state;
    return stat(path.c_str(), &state) == 0 && !S_ISREG(state.st_mode) && !S_ISDIR(state.st_mode);
}

void CopyToDevice(const std::string& from, const std::string& device, const AnsiString& call)
{
    const TNoBrokenPipe noBrokenPipe;
    struct stat state;
    const TDescriptor source = OpenSource(from, state);
    const TDescriptor target(source < 0 ? -1 : open(device.c_str(), O_WRONLY | O_NOCTTY | O_CLOEXEC));
    if (target < 0 || !CopyBytes(source, target))
        EMWin32LastError::Generate(call);
}

bool RenameToNew(const std::string& from, const std::string& to)
{
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0)
        return true;
    if (errno != EINVAL)
        return false;
    // Some network volumes cannot look and rename in one step.
    if (faccessat(AT_FDCWD, to.c_str(), F_OK, AT_SYMLINK_NOFOLLOW) == 0) {
        errno = EEXIST;
        return false;
    }
    return rename(from.c_str(), to.c_str()) == 0;
}

}

inline namespace rtl {
namespace Files {

std::string Native(const AnsiString& path, const AnsiString& call)
{
    std::string native;
    if (!Convert(path, native)) {
        errno = ENODEV;
        EMWin32LastError::Generate(call);
    }
    return native;
}

AnsiString FromNative(std::string_view path) { return Replace(AnsiString(path), "/", "\\"); }

bool Exists(const AnsiString& path)
{
    struct stat state;
    return GetState(path, state) && !S_ISDIR(state.st_mode);
}

bool FolderExists(const AnsiString& path)
{
    struct stat state;
    return GetState(path, state) && S_ISDIR(state.st_mode);
}

TDateTime Time(const AnsiString& path)
{
    struct stat state;
    return GetState(path, state) ? LocalTime(state.st_mtim) : 0;
}

bool MayWrite(const AnsiString& folder)
{
    return FolderExists(folder) && faccessat(AT_FDCWD, Native(folder).c_str(), W_OK | X_OK, AT_EACCESS) == 0;
}

bool IsLocked(const AnsiString& path)
{
    const TDescriptor file(Exists(path) ? open(Native(path).c_str(), O_RDONLY | O_CLOEXEC) : -1);
    return file >= 0 && flock(file, LOCK_SH | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

void Find(const AnsiString& pattern, TStringList& paths)
{
    paths.Clear();
    std::string native;
    if (!Convert(pattern, native))
        return;
    std::error_code error;
    const std::filesystem::path whole = std::filesystem::absolute(native, error);
    const AnsiString wanted = AnsiUpperCase(AnsiString(whole.filename().string()));
    std::filesystem::directory_iterator entry(whole.parent_path(), error);
    for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error))
        if (Fits(AnsiUpperCase(AnsiString(entry->path().filename().string())), wanted))
            paths.Add(FromNative(entry->path().string()));
    paths.Sort();
}

void Copy(const AnsiString& from, const AnsiString& to)
{
    const AnsiString call = "CopyFile";
    const std::string source = Native(from, call);
    if (const std::string device = Native(to, call); IsDevice(device)) {
        CopyToDevice(source, device, call);
        return;
    }
    std::error_code error, missing;
    const std::string target = std::filesystem::weakly_canonical(Native(to, call), error);    // a link stays a link
    if (error || std::filesystem::equivalent(source, target, missing)) {
        errno = error ? error.value() : EEXIST;
        EMWin32LastError::Generate(call);
    }
    const TFreshFile copy(target);
    if (!CopyInto(copy, source, target) || rename(copy.Path.c_str(), target.c_str()) != 0 || !FlushFolderOf(target))
        EMWin32LastError::Generate(call);
}

void Move(const AnsiString& from, const AnsiString& to)
{
    const AnsiString call = "MoveFile";
    const std::string source = Native(from, call), target = Native(to, call);
    if (RenameToNew(source, target))
        return;
    if (errno != EXDEV)
        EMWin32LastError::Generate(call);
    const TFreshFile copy(target);    // onto another volume
    if (!CopyInto(copy, source, target) || !RenameToNew(copy.Path, target))
        EMWin32LastError::Generate(call);
    if (!FlushFolderOf(target) || unlink(source.c_str()) != 0) {
        const int error = errno;
        unlink(target.c_str());
        errno = error;
        EMWin32LastError::Generate(call);
    }
}

void Remove(const AnsiString& path)
{
    if (unlink(Native(path, "DeleteFile").c_str()) != 0)
        EMWin32LastError::Generate("DeleteFile");
}

void ClearReadOnly(const AnsiString& path)
{
    struct stat state;
    if (GetState(path, state))
        chmod(Native(path).c_str(), state.st_mode | S_IWUSR);
}

void SetCurrentFolder(const AnsiString& path)
{
    if (chdir(Native(path, "SetCurrentDirectory").c_str()) != 0)
        EMWin32LastError::Generate("SetCurrentDirectory");
}

}
}
