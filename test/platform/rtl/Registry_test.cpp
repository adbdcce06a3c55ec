#include "rtl/Registry.h"

#include <fcntl.h>
#include <future>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "rtl/Descriptor.h"
#include "rtl/Exceptions.h"
#include "rtl/System.h"
#include "wsparcie/ustawienia.h"
#include "wsparcie/wsparcie.h"

namespace {

constexpr char sklep[] = "SOFTWARE\\TOLVAR\\SLVWin\\Bazy\\Sklep";

class Registry : public testing::Test {
protected:
    TWlasneUstawienia ustawienia;
    TRegistry user;

    static AnsiString Joined(const TStringList& list)
    {
        AnsiString text;
        for (const AnsiString& name : list)
            text += name + "|";
        return text;
    }
    static AnsiString Refusal(const std::function<void()>& work)
    {
        try {
            work();
            return "";
        } catch (const ERegistry& refusal) {
            return refusal.GetMessage();
        }
    }
    AnsiString Keys() const
    {
        TStringList list;
        user.GetKeyNames(list);
        return Joined(list);
    }
    AnsiString Values() const
    {
        TStringList list;
        user.GetValueNames(list);
        return Joined(list);
    }
};

TEST_F(Registry, KeepsValuesOfEveryType)
{
    ASSERT_TRUE(user.OpenKey(sklep, true));
    user.WriteString("OdbcDsn", "sklep");
    user.WriteExpandString("Folder", "%HOME%\\Kasy\\");
    user.WriteInteger("Limit", -60);
    user.WriteBool("TylkoOdczyt", true);
    user.WriteFloat("Kurs", 4.2512);
    user.WriteString("", "");

    TRegistry other;
    ASSERT_TRUE(other.OpenKeyReadOnly("\\software\\tolvar\\slvwin\\bazy\\SKLEP\\"));
    EXPECT_EQ(other.ReadString("odbcdsn"), "sklep");
    EXPECT_EQ(other.ReadString("Folder"), "%HOME%\\Kasy\\");
    EXPECT_EQ(other.ReadInteger("Limit"), -60);
    EXPECT_TRUE(other.ReadBool("TylkoOdczyt"));
    EXPECT_EQ(other.ReadFloat("Kurs"), 4.2512);
    EXPECT_EQ(other.ReadString(""), "");
    EXPECT_EQ(other.GetDataType("Folder"), rdExpandString);
    EXPECT_EQ(other.GetDataType("Brak"), rdUnknown);
    EXPECT_TRUE(other.ValueExists(""));
    EXPECT_THROW(other.ReadString("Brak"), ERegistry);
    EXPECT_THROW(other.ReadString("Limit"), ERegistry);
    EXPECT_THROW(other.ReadInteger("OdbcDsn"), ERegistry);
    EXPECT_THROW(other.WriteInteger("Limit", 1), ERegistry);

    user.WriteString("Limit", "brak");    // a value changes its type in one write
    EXPECT_EQ(other.ReadString("LIMIT"), "brak");
    EXPECT_EQ(Values(), "|Folder|Kurs|Limit|OdbcDsn|TylkoOdczyt|");
}

TEST_F(Registry, KeysComeAndGo)
{
    EXPECT_FALSE(user.OpenKey("Okna\\Logowanie", false));
    EXPECT_THROW(user.WriteInteger("Lewy", 1), ERegistry);
    ASSERT_TRUE(user.OpenKey("Okna\\Logowanie\\Siatka", true));
    user.WriteInteger("Kolumna", 7);
    ASSERT_TRUE(user.OpenKey("Okna\\śruby", true));
    ASSERT_TRUE(user.OpenKey("Okna\\Sruby", true));
    ASSERT_TRUE(user.OpenKey("OknaInne", true));
    ASSERT_TRUE(user.OpenKey("okna", false));
    EXPECT_EQ(Keys(), "Logowanie|Sruby|śruby|");
    TRegKeyInfo info;
    ASSERT_TRUE(user.GetKeyInfo(info));
    EXPECT_EQ(info.NumSubKeys, 3);
    EXPECT_EQ(info.MaxSubKeyLen, 9);
    EXPECT_EQ(info.NumValues, 0);

    EXPECT_TRUE(user.DeleteKey("Okna\\Logowanie"));
    EXPECT_FALSE(user.DeleteKey("Okna\\Logowanie"));
    EXPECT_FALSE(user.KeyExists("Okna\\Logowanie\\Siatka"));
    EXPECT_TRUE(user.DeleteKey("Okna\\śruby"));
    EXPECT_TRUE(user.DeleteKey("Okna\\Sruby"));
    EXPECT_TRUE(user.KeyExists("Okna"));    // outlives its last subkey
    EXPECT_TRUE(user.DeleteKey("Okna"));
    EXPECT_TRUE(user.KeyExists("OknaInne"));
    EXPECT_THROW(user.WriteInteger("Lewy", 1), ERegistry);    // another program took the open key away
    EXPECT_THROW(user.DeleteKey("\\"), ERegistry);
    user.CloseKey();
    EXPECT_EQ(user.GetCurrentKey(), nullptr);
}

TEST_F(Registry, NamesAndTextsHoldAnyCharacter)
{
    const AnsiString names[] = {"a]b",
                                "[x]",
                                "\"",
                                "a\"=text:\"b",
                                "a=b",
                                "; uwaga",
                                "wiersz 1\r\nwiersz 2",
                                " blanki ",
                                "ścieżka €",
                                AnsiString::FromBytes(std::string("\0\x1F\x7F\x81\xA0", 5)),
                                "%0A",
                                "\t"};
    for (const AnsiString& name : names) {
        ASSERT_TRUE(user.OpenKey(AnsiString("Bazy\\") + name, true)) << name.Utf8();
        user.WriteString(name, name);
    }
    for (const AnsiString& name : names) {
        ASSERT_TRUE(user.OpenKeyReadOnly(AnsiString("Bazy\\") + name)) << name.Utf8();
        EXPECT_EQ(user.ReadString(name), name);
    }
    ASSERT_TRUE(user.OpenKey("Bazy", false));
    user.WriteString("C:\\Kasy\\", "C:\\Kasy\\");
    EXPECT_EQ(user.ReadString("C:\\Kasy\\"), "C:\\Kasy\\");
}

TEST_F(Registry, FileWrittenByHand)
{
    ustawienia.Folder.Zapisz("uzytkownik/registry.txt", "; Sklep Kraków\r\n"
                                                        "[Bazy\\Sklep]\r\n"
                                                        "\"Limit\"=int:60\r\n"
                                                        "\"Opis\"=text:\"\"\"Żabka\"\" Ж\"\n"
                                                        "\"Zly\"=int:9999999999\n"
                                                        "\"Zly\"=text:\"bez końca\n"
                                                        "\"Zly\"=hex:ABC\n"
                                                        "\n"
                                                        "[Bazy\\Urwany\n"
                                                        "\"Limit\"=int:1\n"
                                                        "[bazy\\SKLEP]\n"
                                                        "\"Dalej\"=int:2");
    ASSERT_TRUE(user.OpenKey("Bazy\\Sklep", false));
    EXPECT_EQ(Values(), "Dalej|Limit|Opis|");
    EXPECT_EQ(user.ReadInteger("Limit"), 60);
    EXPECT_EQ(user.ReadString("Opis"), "\"Żabka\" ?");

    user.WriteInteger("Limit", 61);
    user.WriteString("Nowy", "x");
    EXPECT_TRUE(user.DeleteValue("Dalej"));
    EXPECT_FALSE(user.DeleteValue("Zly"));
    EXPECT_EQ(ustawienia.Folder.Odczytaj("uzytkownik/registry.txt"), "; Sklep Kraków\r\n"
                                                                     "[Bazy\\Sklep]\r\n"
                                                                     "\"Limit\"=int:61\n"
                                                                     "\"Opis\"=text:\"\"\"Żabka\"\" Ж\"\n"
                                                                     "\"Zly\"=int:9999999999\n"
                                                                     "\"Zly\"=text:\"bez końca\n"
                                                                     "\"Zly\"=hex:ABC\n"
                                                                     "\n"
                                                                     "\"Nowy\"=text:\"x\"\n"
                                                                     "[Bazy\\Urwany\n"
                                                                     "\"Limit\"=int:1\n");
}

TEST_F(Registry, EditorsPutAMarkInFront)
{
    ustawienia.Folder.Zapisz("uzytkownik/registry.txt", "\xEF\xBB\xBF[Bazy]\r\n\"Baza\"=text:\"Sklep\"\r\n");
    ASSERT_TRUE(user.OpenKey("Bazy", false));
    EXPECT_EQ(user.ReadString("Baza"), "Sklep");
    ustawienia.Folder.Zapisz("komputer/secrets.txt", "\xEF\xBB\xBF\"Klucz\"=text:\"tajny\"\n");
    EXPECT_EQ(Secrets::Get("Klucz"), "tajny");
}

// The first one to save may be an administrator whose files are his own.
TEST_F(Registry, MachineSettingsAreOpenToAllAccounts)
{
    const TSubstitute folder(Seams::MachineFolder, ustawienia.Folder.Natywna("nowy/komputer"));
    const mode_t old = umask(077);
    TRegistry machine;
    machine.RootKey = HKEY_LOCAL_MACHINE;
    EXPECT_TRUE(machine.OpenKey(sklep, true));
    umask(old);
    for (const char* const name : {"nowy", "nowy/komputer", "nowy/komputer/registry.lock", "nowy/komputer/registry.txt"}) {
        struct stat state;
        ASSERT_EQ(stat(ustawienia.Folder.Natywna(name).c_str(), &state), 0) << name;
        EXPECT_EQ(state.st_mode & 0444, 0444u) << name;
    }
}

TEST_F(Registry, MachineSettingsNeedTheRight)
{
    TRegistry machine;
    machine.RootKey = HKEY_LOCAL_MACHINE;
    EXPECT_TRUE(machine.KeyExists("SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Run"));
    ASSERT_TRUE(machine.OpenKey(sklep, true));
    machine.WriteString("OdbcDsn", "sklep");
    EXPECT_TRUE(machine.KeyExists("SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Run"));
    EXPECT_FALSE(user.KeyExists(sklep));

    const TSubstitute readOnly(Seams::MachineReadOnly, true);
    EXPECT_FALSE(machine.OpenKey(sklep, false));
    EXPECT_EQ(machine.GetCurrentKey(), nullptr);
    EXPECT_FALSE(machine.OpenKey("Nowy", true));
    EXPECT_THROW(machine.DeleteKey(sklep), ERegistry);
    machine.Access = 0x20219;
    ASSERT_TRUE(machine.OpenKey(sklep, false));
    EXPECT_EQ(machine.ReadString("OdbcDsn"), "sklep");
    EXPECT_THROW(machine.WriteString("OdbcDsn", "inny"), ERegistry);
    EXPECT_THROW(machine.DeleteValue("OdbcDsn"), ERegistry);
    EXPECT_TRUE(user.OpenKey(sklep, true));    // the user's own are not concerned
}

// An unreadable file must never be taken for an empty one and replaced.
TEST_F(Registry, UnreadableFileStaysAsItIs)
{
    ustawienia.Folder.Zapisz("uzytkownik/registry.txt/plik", "zawartość");
    EXPECT_FALSE(user.OpenKeyReadOnly("Bazy"));
    EXPECT_THROW(user.OpenKey("Bazy", true), ERegistry);
    EXPECT_EQ(ustawienia.Folder.Odczytaj("uzytkownik/registry.txt/plik"), "zawartość");

    TRegistry machine;    // without its settings no program works
    machine.RootKey = HKEY_LOCAL_MACHINE;
    ustawienia.Folder.Zapisz("komputer/registry.txt/plik", "zawartość");
    EXPECT_GE(Refusal([&] { machine.OpenKeyReadOnly("Bazy"); }).Find("komputer/registry.txt: "), 0);
}

TEST_F(Registry, ARefusedFolderIsNamed)
{
    const TSubstitute folder(Seams::UserFolder, "/dev/null/tolvar");
    EXPECT_FALSE(user.OpenKey("Bazy", true));
    EXPECT_GE(Refusal([&] { user.WriteInteger("Limit", 1); }).Find("w pliku /dev/null/tolvar/registry.txt: "), 0);
}

TEST_F(Registry, ATransactionIsSeenWholeOrNotAtAll)
{
    const auto seenByOthers = [] {
        return std::async(std::launch::async, [] {
                   TRegistry other;
                   return other.OpenKeyReadOnly(sklep) ? other.ReadString("OdbcDsn") + other.ReadString("UserId")
                                                       : AnsiString("-");
               }).get();
    };
    const auto change = [&](const char* text) {
        user.OpenKey(sklep, true);
        user.WriteString("OdbcDsn", text);
        EXPECT_THROW(
            {
                const TRegistryTransaction part;
                user.WriteString("OdbcDsn", "x");
                throw ERegistry("");
            },
            ERegistry);
        user.WriteString("UserId", text);
    };
    {
        TRegistryTransaction saved;
        change("a");
        EXPECT_EQ(seenByOthers(), "-");
        EXPECT_EQ(user.ReadString("OdbcDsn"), "a");
        saved.Commit();
        EXPECT_EQ(seenByOthers(), "aa");
    }
    {
        const TRegistryTransaction undone;
        change("b");
    }
    EXPECT_EQ(seenByOthers(), "aa");

    const TRegistrySnapshot before;
    EXPECT_EQ(user.ReadString("OdbcDsn"), "a");
    std::async(std::launch::async, [&] {
        TRegistry other;
        other.OpenKey(sklep, false);
        other.WriteString("UserId", "c");
    }).get();
    EXPECT_EQ(user.ReadString("UserId"), "a");
    EXPECT_EQ(seenByOthers(), "ac");
}

TEST_F(Registry, ALockThatIsKeptTooLongIsNamed)
{
    ASSERT_TRUE(user.OpenKey("Bazy", true));
    const TDescriptor lock(open(ustawienia.Folder.Natywna("uzytkownik/registry.lock").c_str(), O_RDONLY));
    ASSERT_EQ(flock(lock, LOCK_EX), 0);
    uint32_t now = 0;
    const TSubstitute ticks(Seams::Ticks, [&] { return now; });
    const TSubstitute pause(Seams::Pause, [&](int) { now += 1000; });
    EXPECT_GE(Refusal([&] { user.WriteInteger("Limit", 1); }).Find("uzytkownik/registry.lock"), 0);
    EXPECT_EQ(now, 10'000u);
}

// Whoever may write in the folder could else lead an administrator's change to any file.
TEST_F(Registry, ChangesFollowNoLinks)
{
    TRegistry machine;
    machine.RootKey = HKEY_LOCAL_MACHINE;
    ustawienia.Folder.Zapisz("tajny", "hasło");
    const std::string secret = ustawienia.Folder.Natywna("tajny");
    chmod(secret.c_str(), 0600);
    ustawienia.Folder.Zapisz("komputer/inny", "");
    for (const char* const name : {"komputer/registry.lock", "komputer/registry.txt"}) {
        const std::string link = ustawienia.Folder.Natywna(name);
        unlink(link.c_str());
        ASSERT_EQ(symlink(secret.c_str(), link.c_str()), 0);
        EXPECT_GE(Refusal([&] { machine.OpenKey("Nowy", true); }).Find(AnsiString(name)), 0);
        struct stat state;
        ASSERT_EQ(lstat(link.c_str(), &state), 0);
        EXPECT_TRUE(S_ISLNK(state.st_mode));
        ASSERT_EQ(stat(secret.c_str(), &state), 0);
        EXPECT_EQ(state.st_mode & 0777, 0600u);
        unlink(link.c_str());
    }
}

TEST_F(Registry, ProcessesWritingAtOnceLoseNothing)
{
    const TSubstitute ticks(Seams::Ticks, [] { return 0u; });    // nobody gives up, however slow the machine
    constexpr int processes = 4, writes = 50;
    ASSERT_TRUE(user.OpenKey("Liczniki", true));
    for (int process = 0; process < processes; process++)
        if (fork() == 0) {
            for (int i = 0; i < writes; i++)
                user.WriteInteger(ToText(process) + "/" + ToText(i), i);
            _exit(0);
        }
    for (int process = 0; process < processes; process++) {
        int status = -1;
        wait(&status);
        EXPECT_EQ(status, 0);
    }
    TRegKeyInfo info;
    user.GetKeyInfo(info);
    EXPECT_EQ(info.NumValues, processes * writes);
}

}
