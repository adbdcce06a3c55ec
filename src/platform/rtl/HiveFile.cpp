#include "rtl/HiveFile.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>

#include "rtl/Exceptions.h"
#include "rtl/FreshFile.h"
#include "rtl/Seams.h"

namespace {

// Programs that start with the system enter themselves here and expect the key.
constexpr std::string_view freshMachine = "[SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Run]\n";

struct TSnapshot {
    std::string File;
    TDescriptor Descriptor;    // stays open, so that no later file can get its number and pass for it
    struct stat State = {};
    std::shared_ptr<const THive> Hive;

    bool IsCurrent(const std::string& file, const struct stat& now) const
    {
        return File == file && now.st_dev == State.st_dev && now.st_ino == State.st_ino &&
               now.st_size == State.st_size && now.st_mtim.tv_sec == State.st_mtim.tv_sec &&
               now.st_mtim.tv_nsec == State.st_mtim.tv_nsec;
    }
};

// The hive is null when the file cannot be read; errno tells why.
TSnapshot Take(const std::string& file)
{
    TSnapshot taken{file, TDescriptor(open(file.c_str(), O_RDONLY | O_CLOEXEC))};
    if (taken.Descriptor < 0 || fstat(taken.Descriptor, &taken.State) != 0)
        return taken;
    std::string text;
    char block[65536];
    ssize_t count = 0;
    while ((count = read(taken.Descriptor, block, sizeof block)) > 0)
        text.append(block, static_cast<size_t>(count));
    if (count == 0)
        taken.Hive = std::make_shared<THive>(text);
    return taken;
}

std::string FileOf(TRegistryRoot root) { return HiveFile::Folder(root) + "/registry.txt"; }

[[noreturn]] void Fail(const std::string& file)
{
    const char* const reason = std::strerror(errno);
    throw ERegistry(AnsiString("Nie można zapisać ustawień w pliku ") + AnsiString(file) + ": " + reason);
}

void ReplaceFile(const std::string& file, const std::string& text, mode_t mode)
{
    const TFreshFile fresh(file);
    if (fresh.Descriptor < 0 || fchmod(fresh.Descriptor, mode) != 0 || !WriteAll(fresh.Descriptor, text) ||
        fsync(fresh.Descriptor) != 0 || rename(fresh.Path.c_str(), file.c_str()) != 0)
        Fail(file);
}

// Whoever may change the machine's settings needs its folder and lock file, whatever the umask of the account that made
// them.
void MakeFolder(const std::filesystem::path& folder, TRegistryRoot root)
{
    std::error_code ignored;    // the lock file then tells the reason
    if (folder.empty() || std::filesystem::exists(folder, ignored))
        return;
    MakeFolder(folder.parent_path(), root);
    if (std::filesystem::create_directory(folder, ignored) && root == HKEY_LOCAL_MACHINE)
        chmod(folder.c_str(), 0755);
}

TDescriptor OpenLock(const std::string& file, TRegistryRoot root)
{
    TDescriptor lock(open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644));    // network volumes lock nothing less
    if (lock < 0 && errno == EACCES)
        lock = TDescriptor(open(file.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat state;
    if (root == HKEY_LOCAL_MACHINE && lock >= 0 && fstat(lock, &state) == 0 && (state.st_mode & 0444) != 0444)
        [[maybe_unused]] const int refused = fchmod(lock, state.st_mode | 0444);    // to all but its owner
    return lock;
}

std::string HomeFolder()
{
    if (const char* const home = std::getenv("HOME"); home && *home)
        return home;
    char texts[4096];    // services may lack the variable
    passwd user, *found = nullptr;
    getpwuid_r(geteuid(), &user, texts, sizeof texts, &found);
    return found ? found->pw_dir : "";
}

}

inline namespace rtl {
namespace HiveFile {

std::string Folder(TRegistryRoot root)
{
    if (root == HKEY_LOCAL_MACHINE)
        return Seams::MachineFolder.empty() ? TOLVAR_MACHINE_FOLDER : Seams::MachineFolder;
    if (!Seams::UserFolder.empty())
        return Seams::UserFolder;
    const char* const settings = std::getenv("XDG_CONFIG_HOME");
    return (settings && *settings == '/' ? std::string(settings) : HomeFolder() + "/.config") + "/tolvar";
}

std::shared_ptr<const THive> Read(const std::string& file) { return Take(file).Hive; }

std::shared_ptr<const THive> Load(TRegistryRoot root)
{
    // Never destroyed: programs save settings until their very end.
    static std::mutex& mutex = *new std::mutex;
    static TSnapshot* const latest = new TSnapshot[2];

    const std::lock_guard guard(mutex);
    const std::string file = FileOf(root);
    TSnapshot& snapshot = latest[root];
    struct stat now;
    if (stat(file.c_str(), &now) == 0) {
        if (!snapshot.Hive || !snapshot.IsCurrent(file, now))
            snapshot = Take(file);
        return snapshot.Hive;
    }
    if (errno != ENOENT)
        return nullptr;
    return std::make_shared<THive>(root == HKEY_LOCAL_MACHINE ? freshMachine : std::string_view());
}

bool MayChange(TRegistryRoot root)
{
    if (root == HKEY_LOCAL_MACHINE && Seams::MachineReadOnly)
        return false;
    std::filesystem::path folder = Folder(root);
    while (access(folder.c_str(), F_OK) != 0 && folder.has_relative_path())
        folder = folder.parent_path();    // missing folders are made by the first change
    return faccessat(AT_FDCWD, folder.c_str(), W_OK | X_OK, AT_EACCESS) == 0;
}

void Change(TRegistryRoot root, const std::function<void(THive&)>& change)
{
    const std::string file = FileOf(root), lockFile = Folder(root) + "/registry.lock";
    MakeFolder(Folder(root), root);
    const TDescriptor lock = OpenLock(lockFile, root);
    if (lock < 0)
        Fail(lockFile);
    while (flock(lock, LOCK_EX) != 0)
        if (errno != EINTR)
            Fail(lockFile);

    const std::shared_ptr<const THive> old = Load(root);
    if (!old)
        Fail(file);
    THive hive = *old;
    change(hive);
    const std::string text = hive.Utf8();
    if (text != old->Utf8())
        ReplaceFile(file, text, root == HKEY_LOCAL_MACHINE ? 0644 : 0600);
}

}
}
