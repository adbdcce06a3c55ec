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

constexpr TRegistryRoot roots[] = {HKEY_CURRENT_USER, HKEY_LOCAL_MACHINE};

// This thread's. Plain pointers: programs save settings until their very end.
thread_local TRegistrySnapshot::THives* snapshot = nullptr;
thread_local TRegistryTransaction::TFiles* transaction = nullptr;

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
TSnapshot Take(const std::string& file, int flags = 0)
{
    TSnapshot taken{file, TDescriptor(open(file.c_str(), O_RDONLY | O_CLOEXEC | flags))};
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

std::shared_ptr<const THive> Fresh(TRegistryRoot root)
{
    return std::make_shared<THive>(root == HKEY_LOCAL_MACHINE ? freshMachine : std::string_view());
}

std::string FileOf(TRegistryRoot root) { return HiveFile::Folder(root) + "/registry.txt"; }
std::string LockOf(TRegistryRoot root) { return HiveFile::Folder(root) + "/registry.lock"; }

template <class TError = ERegistry>
[[noreturn]] void Fail(const std::string& file, const char* doing = "zapisać ustawień w pliku ")
{
    const char* const reason = std::strerror(errno);
    throw TError(AnsiString("Nie można ") + doing + AnsiString(file) + ": " + reason);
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
    std::error_code ignored;
    if (folder.empty() || std::filesystem::exists(folder, ignored))
        return;
    MakeFolder(folder.parent_path(), root);
    if (mkdir(folder.c_str(), 0777) == 0) {
        if (root == HKEY_LOCAL_MACHINE)
            chmod(folder.c_str(), 0755);
    } else if (errno != EEXIST) {    // another program may be as fast
        Fail(folder);
    }
}

// Links are not followed: whoever may write in the folder could lead an administrator's change to any other file.
TDescriptor OpenLock(const std::string& file, TRegistryRoot root)
{
    constexpr int flags = O_NOFOLLOW | O_CLOEXEC;
    TDescriptor lock(open(file.c_str(), O_RDWR | O_CREAT | flags, 0644));    // network volumes lock nothing less
    if (lock < 0 && errno == EACCES)
        lock = TDescriptor(open(file.c_str(), O_RDONLY | flags));
    if (lock < 0)
        Fail(file);
    struct stat state;
    if (root == HKEY_LOCAL_MACHINE && fstat(lock, &state) == 0 && (state.st_mode & 0444) != 0444)
        [[maybe_unused]] const int refused = fchmod(lock, state.st_mode | 0444);    // to all but its owner
    return lock;
}

// A change takes milliseconds, but any account may hold the lock, and a program may hang.
void Lock(const TDescriptor& lock, TRegistryRoot root)
{
    constexpr uint32_t patience = 10'000;
    const uint32_t start = Ticks();
    while (flock(lock, LOCK_EX | LOCK_NB) != 0) {
        if (errno != EWOULDBLOCK && errno != EINTR)
            Fail(LockOf(root));
        if (Ticks() - start >= patience)
            throw ERegistry(AnsiString("Nie można zapisać ustawień w pliku ") + AnsiString(FileOf(root)) +
                            ": od 10 sekund inny program blokuje plik " + AnsiString(LockOf(root)));
        Pause(2);
    }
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

// As the file stands now.
std::shared_ptr<const THive> Latest(TRegistryRoot root)
{
    // Never destroyed: programs save settings until their very end.
    static std::mutex& mutex = *new std::mutex;
    static TSnapshot* const latest = new TSnapshot[2];

    const std::lock_guard guard(mutex);
    const std::string file = FileOf(root);
    TSnapshot& known = latest[root];
    struct stat now;
    if (stat(file.c_str(), &now) != 0)
        return errno == ENOENT ? Fresh(root) : nullptr;
    if (!known.Hive || !known.IsCurrent(file, now))
        known = Take(file);
    return known.Hive;
}

}

struct TRegistrySnapshot::THives {
    std::shared_ptr<const THive> Of[2];
};

struct TRegistryTransaction::TFiles {
    struct TFile {
        TDescriptor Lock;
        std::shared_ptr<const THive> Stored, Hive = Stored;    // null until the first change

        void Write(TRegistryRoot root) const
        {
            if (Hive == Stored || Hive->Utf8() == Stored->Utf8())
                return;
            ReplaceFile(FileOf(root), Hive->Utf8(), root == HKEY_LOCAL_MACHINE ? 0644 : 0600);
            if (snapshot)
                snapshot->Of[root] = Hive;
        }
    };
    TFile Of[2];
};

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
    if (IsChanging(root))
        return transaction->Of[root].Hive;
    std::shared_ptr<const THive> hive = snapshot ? snapshot->Of[root] : nullptr;
    if (!hive)
        hive = Latest(root);
    if (!hive && root == HKEY_LOCAL_MACHINE)
        Fail(FileOf(root), "odczytać ustawień z pliku ");
    if (snapshot)
        snapshot->Of[root] = hive;
    return hive;
}

bool MayChange(TRegistryRoot root)
{
    if (root == HKEY_LOCAL_MACHINE && Seams::MachineReadOnly) {
        errno = EACCES;
        return false;
    }
    std::filesystem::path folder = Folder(root);
    while (access(folder.c_str(), F_OK) != 0 && folder.has_relative_path())
        folder = folder.parent_path();    // missing folders are made by the first change
    return faccessat(AT_FDCWD, folder.c_str(), W_OK | X_OK, AT_EACCESS) == 0;
}

void RequireChange(TRegistryRoot root)
{
    if (MayChange(root))
        return;
    if (errno == EACCES || errno == EPERM)
        Fail<ERegistryRight>(FileOf(root));
    Fail(FileOf(root));
}

bool IsChanging(TRegistryRoot root) { return transaction && transaction->Of[root].Hive; }

void BeginChange(TRegistryRoot root)
{
    if (!transaction || IsChanging(root))
        return;
    MakeFolder(Folder(root), root);
    TDescriptor lock = OpenLock(LockOf(root), root);
    Lock(lock, root);
    const TSnapshot stored = Take(FileOf(root), O_NOFOLLOW);    // it is replaced by a file that others may read
    if (!stored.Hive && errno != ENOENT)
        Fail(FileOf(root));
    transaction->Of[root] = {std::move(lock), stored.Hive ? stored.Hive : Fresh(root)};
}

void Change(TRegistryRoot root, const std::function<void(THive&)>& change)
{
    TRegistryTransaction own;
    BeginChange(root);
    const auto hive = std::make_shared<THive>(*transaction->Of[root].Hive);
    change(*hive);
    transaction->Of[root].Hive = hive;
    own.Commit();
}

}
}

TRegistrySnapshot::TRegistrySnapshot()
{
    if (snapshot)
        return;
    FHives = std::make_unique<THives>();
    snapshot = FHives.get();
}

TRegistrySnapshot::~TRegistrySnapshot()
{
    if (FHives)
        snapshot = nullptr;
}

TRegistryTransaction::TRegistryTransaction()
{
    if (!transaction) {
        FFiles = std::make_unique<TFiles>();
        transaction = FFiles.get();
    }
    for (const TRegistryRoot root : roots)
        FBefore[root] = transaction->Of[root].Hive;
}

TRegistryTransaction::~TRegistryTransaction()
{
    if (FCommitted)
        return;
    if (FFiles)
        transaction = nullptr;
    else
        for (const TRegistryRoot root : roots)
            transaction->Of[root].Hive = FBefore[root] ? FBefore[root] : transaction->Of[root].Stored;
}

void TRegistryTransaction::Commit()
{
    if (FFiles) {
        for (const TRegistryRoot root : roots)
            FFiles->Of[root].Write(root);
        transaction = nullptr;
        FFiles.reset();
    }
    FCommitted = true;
}
