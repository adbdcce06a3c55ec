#include "rtl/Files.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>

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

// With rights and time of change. False, and errno, when that fails.
bool CopyInto(const TFreshFile& copy, const std::string& from)
{
    struct stat source;
    if (copy.Descriptor < 0 || stat(from.c_str(), &source) != 0)
        return false;
    std::error_code error;
    std::filesystem::copy_file(from, copy.Path, std::filesystem::copy_options::overwrite_existing, error);
    const timespec times[] = {source.st_atim, source.st_mtim};
    futimens(copy.Descriptor, times);
    errno = error.value();
    return !error;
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
    std::error_code error, missing;
    const std::string target = std::filesystem::weakly_canonical(Native(to, call), error);    // a link stays a link
    if (error || std::filesystem::equivalent(source, target, missing)) {
        errno = error ? error.value() : EEXIST;
        EMWin32LastError::Generate(call);
    }
    const TFreshFile copy(target);
    if (!CopyInto(copy, source) || rename(copy.Path.c_str(), target.c_str()) != 0)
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
    if (!CopyInto(copy, source) || !RenameToNew(copy.Path, target))
        EMWin32LastError::Generate(call);
    if (unlink(source.c_str()) != 0) {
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
