#include "rtl/Files.h"

#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "rtl/Exceptions.h"
#include "wsparcie/ustawienia.h"
#include "wsparcie/wsparcie.h"

namespace {

class FilesTest : public testing::Test {
protected:
    TTymczasowyFolder folder;

    AnsiString Found(const AnsiString& pattern) const
    {
        TStringList paths;
        Files::Find(folder.Sciezka(pattern), paths);
        AnsiString names;
        for (const AnsiString& path : paths) {
            EXPECT_EQ(path.Find(folder.Sciezka() + "\\"), 0) << path.Utf8();
            names += path.Substring(folder.Sciezka().Length() + 1) + "|";
        }
        return names;
    }

    // The message of the failed call up to its reason.
    template <class F>
    static AnsiString Failure(F call)
    {
        const AnsiString reason = Reason(call);
        return reason.Substring(0, reason.Find(":") < 0 ? reason.Length() : reason.Find(":"));
    }
    template <class F>
    static AnsiString Reason(F call)
    {
        try {
            call();
        } catch (const EMWin32LastError& error) {
            return error.GetMessage();
        }
        return "done";
    }
    // What is said when no file may grow beyond that size, as on a full disk.
    template <class F>
    static AnsiString Failing(rlim_t size, F call)
    {
        rlimit before{};
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{size, before.rlim_max};
        const auto handler = signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &small);
        const AnsiString reason = Reason(call);
        setrlimit(RLIMIT_FSIZE, &before);
        signal(SIGXFSZ, handler);
        return reason;
    }
};

TEST_F(FilesTest, Questions)
{
    folder.Zapisz("Zdjęcia/żaba.png", "x");
    std::filesystem::create_symlink(folder.Natywna("Zdjęcia"), folder.Natywna("link"));
    std::filesystem::create_symlink("nigdzie", folder.Natywna("urwany"));
    const struct {
        const char* name;
        bool file, folder;
    } cases[] = {
        {"Zdjęcia\\żaba.png", true, false}, {"link/żaba.png", true, false},
        {"Zdjęcia\\", false, true},         {"link", false, true},
        {"urwany", false, false},           {"Zdjęcia\\brak", false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Files::Exists(folder.Sciezka(c.name)), c.file) << c.name;
        EXPECT_EQ(Files::FolderExists(folder.Sciezka(c.name)), c.folder) << c.name;
        EXPECT_EQ(Files::MayWrite(folder.Sciezka(c.name)), c.folder) << c.name;
    }
    EXPECT_LE(SecondsBetween(Files::Time(folder.Sciezka("link\\żaba.png")), Now()), 60);
    EXPECT_EQ(Files::Time(folder.Sciezka("brak")), 0);
    EXPECT_EQ(Files::FromNative(Files::Native(folder.Sciezka("Zdjęcia"))), folder.Sciezka("Zdjęcia"));
}

TEST_F(FilesTest, Patterns)
{
    for (const char* name : {"Żaba.PNG", "łoś.png", "lis.png", "lis.jpg", "a[b].png", "podfolder.png/plik"})
        folder.Zapisz(name, "");
    const struct {
        const char *pattern, *found;
    } cases[] = {
        {"*.png", "a[b].png|lis.png|łoś.png|podfolder.png|Żaba.PNG|"},
        {"żABA.*", "Żaba.PNG|"},
        {"lis.???", "lis.jpg|lis.png|"},
        {"l*s*g", "lis.jpg|lis.png|"},
        {"?o?.png", "łoś.png|"},
        {"a[b].png", "a[b].png|"},
        {"lis", ""},
        {"brak\\*", ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Found(c.pattern), c.found) << c.pattern;
}

TEST_F(FilesTest, Copying)
{
    folder.Zapisz("kasa.exe", "nowa");
    folder.Zapisz("cel/kasa.exe", "stara");
    std::filesystem::permissions(folder.Natywna("kasa.exe"), std::filesystem::perms(0755));
    std::filesystem::create_hard_link(folder.Natywna("kasa.exe"), folder.Natywna("drugie imię"));
    std::filesystem::create_symlink(folder.Natywna("cel/kasa.exe"), folder.Natywna("link"));
    const AnsiString source = folder.Sciezka("kasa.exe");
    const auto owner = [&] {
        struct stat state;
        return stat(folder.Natywna("cel/kasa.exe").c_str(), &state) == 0 ? state.st_uid : 0;
    };
    std::filesystem::permissions(folder.Natywna("cel/kasa.exe"), std::filesystem::perms(0600));    // a backup's
    [[maybe_unused]] const int refused = chown(folder.Natywna("cel/kasa.exe").c_str(), 65534, 65534);
    const uid_t before = owner();

    Files::Copy(source, folder.Sciezka("link"));
    EXPECT_EQ(owner(), before);
    EXPECT_EQ(folder.Odczytaj("cel/kasa.exe"), "nowa");
    EXPECT_TRUE(std::filesystem::is_symlink(folder.Natywna("link")));
    EXPECT_EQ(std::filesystem::status(folder.Natywna("cel/kasa.exe")).permissions(), std::filesystem::perms(0600));
    EXPECT_EQ(Files::Time(folder.Sciezka("cel\\kasa.exe")), Files::Time(source));

    EXPECT_EQ(Failure([&] { Files::Copy(source, source); }), "CopyFile");
    EXPECT_EQ(Failure([&] { Files::Copy(source, folder.Sciezka("drugie imię")); }), "CopyFile");
    EXPECT_EQ(Failure([&] { Files::Copy(source, folder.Sciezka("cel")); }), "CopyFile");
    EXPECT_EQ(Failure([&] { Files::Copy(folder.Sciezka("brak"), folder.Sciezka("cel\\kasa.exe")); }), "CopyFile");
    EXPECT_EQ(Failure([&] { Files::Copy(folder.Sciezka("cel"), folder.Sciezka("cel\\kasa.exe")); }), "CopyFile");
    EXPECT_EQ(folder.Odczytaj("kasa.exe") + folder.Odczytaj("cel/kasa.exe"), "nowanowa");
    EXPECT_EQ(Found("*") + Found("cel\\*"), "cel|drugie imię|kasa.exe|link|cel\\kasa.exe|");
}

TEST_F(FilesTest, DevicesTakeTheBytesAndStayDevices)
{
    folder.Zapisz("etykieta", "^XA^XZ");
    ASSERT_EQ(mkfifo(folder.Natywna("drukarka").c_str(), 0600), 0);
    const int reader = open(folder.Natywna("drukarka").c_str(), O_RDONLY | O_NONBLOCK);
    Files::Copy(folder.Sciezka("etykieta"), folder.Sciezka("drukarka"));
    char text[16] = "";
    EXPECT_EQ(read(reader, text, sizeof text), 6);
    EXPECT_STREQ(text, "^XA^XZ");
    EXPECT_TRUE(std::filesystem::is_fifo(folder.Natywna("drukarka")));
    close(reader);

    EXPECT_NE(Reason([&] { Files::Copy(folder.Sciezka("etykieta"), "/dev/full"); }).Find("No space left"), -1);
    EXPECT_TRUE(std::filesystem::is_character_file("/dev/full"));
}

// A program of its own, which is killed in the middle or may write only so much.
TEST_F(FilesTest, StoppedCopiesHarmNothingAndLeaveNothing)
{
    folder.Zapisz("kopia", "poprzednia");
    folder.Zapisz("nowa", std::string(3'000'000, 'x'));
    const AnsiString source = folder.Sciezka("nowa"), target = folder.Sciezka("kopia");
    ASSERT_EQ(mkfifo(folder.Natywna("wolna").c_str(), 0600), 0);
    const pid_t copying = fork();
    if (copying == 0) {
        Files::Copy(folder.Sciezka("wolna"), target);    // waits for bytes that never come
        _exit(0);
    }
    const int writer = open(folder.Natywna("wolna").c_str(), O_WRONLY);
    for (int i = 0; i < 6000 && Found(".new*").IsEmpty(); i++)
        usleep(10'000);
    ASSERT_FALSE(Found(".new*").IsEmpty());

    EXPECT_EQ(Failing(1'000'000, [&] { Files::Copy(source, target); }), "CopyFile: File too large (27)");
    EXPECT_EQ(folder.Odczytaj("kopia"), "poprzednia");
    EXPECT_FALSE(Found(".new*").IsEmpty()) << "a copy that is still being written";

    kill(copying, SIGKILL);
    waitpid(copying, nullptr, 0);
    close(writer);
    const AnsiString rest = Found(".new*");    // as it is left of a read-only file
    chmod(folder.Natywna(rest.Substring(0, rest.Length() - 1).Utf8()).c_str(), 0444);
    EXPECT_EQ(folder.Odczytaj("kopia"), "poprzednia");
    Files::Copy(source, folder.Sciezka("inna"));
    EXPECT_EQ(Found(".new*"), rest);
    folder.Zapisz(".new-y", "a person's own");
    const TSubstitute<std::function<TDateTime()>> pojutrze(Seams::Now, [now = Now()] { return now + 2; });
    Files::Copy(source, folder.Sciezka("inna"));
    EXPECT_EQ(Found(".new*"), ".new-y|");
    Files::Copy(source, target);
    EXPECT_EQ(folder.Odczytaj("kopia").size(), 3'000'000u);
}

TEST_F(FilesTest, MovingNeverReplaces)
{
    folder.Zapisz("a", "1");
    folder.Zapisz("b", "2");
    EXPECT_EQ(Failure([&] { Files::Move(folder.Sciezka("a"), folder.Sciezka("b")); }), "MoveFile");
    EXPECT_EQ(folder.Odczytaj("a") + folder.Odczytaj("b"), "12");
    Files::Move(folder.Sciezka("a"), folder.Sciezka("c"));
    EXPECT_EQ(Found("*"), "b|c|");

    struct stat here, there;
    if (stat("/dev/shm", &there) != 0 || access("/dev/shm", W_OK) != 0 ||
        (stat(folder.Natywna().c_str(), &here), here.st_dev == there.st_dev))
        GTEST_SKIP() << "no second volume";
    const AnsiString other = AnsiString("/dev/shm/slv-") + ToText(getpid());
    Files::Move(folder.Sciezka("c"), other);
    EXPECT_EQ(Failure([&] { Files::Move(folder.Sciezka("b"), other); }), "MoveFile");
    Files::Move(other, folder.Sciezka("d"));
    EXPECT_FALSE(Files::Exists(other));
    EXPECT_EQ(folder.Odczytaj("b") + folder.Odczytaj("d"), "21");
    EXPECT_EQ(Found("*"), "b|d|");
}

TEST_F(FilesTest, RemovingOneFile)
{
    folder.Zapisz("a/b", "1");
    Files::Remove(folder.Sciezka("a\\b"));
    EXPECT_EQ(Failure([&] { Files::Remove(folder.Sciezka("a\\b")); }), "DeleteFile");
    EXPECT_EQ(Failure([&] { Files::Remove(folder.Sciezka("a")); }), "DeleteFile");
    EXPECT_TRUE(Files::FolderExists(folder.Sciezka("a")));

    folder.Zapisz("c", "1");
    std::filesystem::permissions(folder.Natywna("c"), std::filesystem::perms(0444));
    Files::ClearReadOnly(folder.Sciezka("c"));
    Files::ClearReadOnly(folder.Sciezka("brak"));
    EXPECT_EQ(std::filesystem::status(folder.Natywna("c")).permissions(), std::filesystem::perms(0644));
}

// Taken for a plain name, such a path would put a file into the current folder.
TEST_F(FilesTest, DriveLettersExistNowhere)
{
    const std::filesystem::path before = std::filesystem::current_path();
    Files::SetCurrentFolder(folder.Sciezka());
    folder.Zapisz("C:/Kasy/a.txt", "x");
    const AnsiString path = "C:\\Kasy\\a.txt";
    EXPECT_FALSE(Files::Exists(path));
    EXPECT_FALSE(Files::FolderExists("c:"));
    EXPECT_FALSE(Files::MayWrite("C:\\Kasy"));
    EXPECT_EQ(Files::Time(path), 0);
    TStringList found;
    Files::Find("C:\\Kasy\\*", found);
    EXPECT_EQ(found.GetCount(), 0);
    EXPECT_EQ(Failure([&] { Files::Native(path); }), "GetFullPathName");
    EXPECT_EQ(Failure([&] { Files::Copy(path, "b"); }), "CopyFile");
    EXPECT_EQ(Failure([&] { Files::Move("b", path); }), "MoveFile");
    EXPECT_EQ(Failure([&] { Files::Remove(path); }), "DeleteFile");
    EXPECT_EQ(Failure([&] { Files::SetCurrentFolder("C:\\Kasy"); }), "SetCurrentDirectory");
    EXPECT_EQ(Found("*"), "C:|");
    std::filesystem::current_path(before);
}

}
