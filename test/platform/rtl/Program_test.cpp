#include "rtl/Program.h"

#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <sched.h>
#include <unistd.h>

#include "rtl/Dates.h"
#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "wsparcie/ustawienia.h"
#include "wsparcie/wsparcie.h"

namespace {

class ProgramTest : public testing::Test {
protected:
    TTymczasowyFolder folder;
    const std::vector<AnsiString> before = Program::Words();

    ~ProgramTest() override { Program::SetWords(before); }

    // A program for these tests; "$OUT" in its text is a file in the folder.
    AnsiString Script(const std::string& name, const std::string& text) const
    {
        folder.Zapisz(name, "#!/bin/sh\nOUT='" + folder.Natywna("wynik") + "'\n" + text + "\n");
        std::filesystem::permissions(folder.Natywna(name), std::filesystem::perms(0755));
        return folder.Sciezka(AnsiString(name));
    }
    static int Finish(const Process& process)
    {
        while (process.Running())
            Pause(1);
        return process.ExitCode();
    }
};

TEST_F(ProgramTest, CommandLineIsOneText)
{
    Program::SetWords(
        {"/opt/kasa", "-cpar", "Sklep", "-x", "a b", "a;b", "a=b", "\"c d\"", "-zewnBazySLV", "A", "/y", "z"});
    EXPECT_EQ(Program::CommandLine(),
              "\"/opt/kasa\" -cpar \"Sklep\" -x \"a b\" \"a;b\" \"a=b\" \"c d\" -zewnBazySLV \"A\" /y z");
}

TEST_F(ProgramTest, Switches)
{
    Program::SetWords({"-program", "-procesor", "3", "/CLOUD", "-autorun", "", "-licz", "-3", "xcloud2", "--dwa"});
    const struct {
        const char* name;
        bool found;
        const char* value;
    } cases[] = {
        {"Procesor", true, "3"}, {"cloud", true, ""},    {"autorun", true, ""}, {"licz", true, ""},
        {"program", false, "?"}, {"cloud2", false, "?"}, {"dwa", false, "?"},   {"3", true, "xcloud2"},
    };
    for (const auto& c : cases) {
        AnsiString value = "?";
        EXPECT_EQ(Program::HasSwitch(c.name, value), c.found) << c.name;
        EXPECT_EQ(value, c.value) << c.name;
    }
}

TEST_F(ProgramTest, ThisProcess)
{
    EXPECT_EQ(Program::Words().front(), Program::Path());
    EXPECT_TRUE(Files::Exists(Program::Path()));
    EXPECT_EQ(Program::Path().Find(Program::Folder()), 0);
    EXPECT_EQ(Program::Folder()[Program::Folder().Length() - 1], '\\');
    EXPECT_EQ(Program::Id(), static_cast<uint32_t>(getpid()));

    const AnsiString guid = Program::NewGuid();
    EXPECT_EQ(guid.Length(), 36);
    EXPECT_EQ(guid, AnsiUpperCase(guid));
    for (const int place : {8, 13, 18, 23})
        EXPECT_EQ(guid[place], '-');
    EXPECT_EQ(guid[14], '4');
    EXPECT_FALSE(guid == Program::NewGuid());

    EXPECT_THROW(Program::UseProcessors(0), EMWin32LastError);
    cpu_set_t allowed, now;
    sched_getaffinity(0, sizeof allowed, &allowed);
    int first = 0;
    while (!CPU_ISSET(first, &allowed))
        first++;
    if (first < 32) {
        Program::UseProcessors(1u << first);
        sched_getaffinity(0, sizeof now, &now);
        EXPECT_EQ(CPU_COUNT(&now), 1);
        sched_setaffinity(0, sizeof allowed, &allowed);
    }
}

TEST_F(ProgramTest, RunsFromAFolderWithPolishLetters)
{
    const AnsiString copy = folder.Sciezka("żółta kasa.exe");
    Files::Copy(Program::Path(), copy);
    EXPECT_EQ(Finish(Process::Start({copy, "--gtest_brief=1", "--gtest_filter=ProgramTest.ThisProcess"})), 0);
}

TEST_F(ProgramTest, WordsReachAStartedProgramUnchanged)
{
    const int inherited = open("/dev/null", O_RDONLY);    // a handle of the host that anyone would pass on
    const AnsiString program = Script("żółta kasa.exe", R"sh(printf '[%s]' "$@" "$ZMIENNA" "$(pwd)" > "$OUT"
ls /proc/$$/fd >> "$OUT"
exit 7)sh");
    setenv("ZMIENNA", "własna", 1);
    const Process process =
        Process::Start({program, "a b", "", "\"x\"", "'", "$HOME;*", "-haslo=\\", "łąka €", "wiersz 1\n2"});
    EXPECT_EQ(Finish(process), 7);
    EXPECT_FALSE(std::filesystem::exists("/proc/" + std::to_string(process.Id())));    // no zombie
    const std::string output = folder.Odczytaj("wynik");
    const std::string words = "[a b][][\"x\"]['][$HOME;*][-haslo=\\][łąka €][wiersz 1\n2][własna][" +
                              std::filesystem::current_path().string() + "]";
    EXPECT_EQ(output.substr(0, words.size()), words);
    EXPECT_EQ(output.substr(words.size()).find("\n" + std::to_string(inherited) + "\n"), std::string::npos) << output;
    close(inherited);
}

TEST_F(ProgramTest, WhatCannotBeStartedRaises)
{
    folder.Zapisz("dane.txt", "echo");
    const AnsiString programs[] = {"",
                                   "nie-ma-takiego",
                                   folder.Sciezka("brak"),
                                   folder.Sciezka("dane.txt"),
                                   folder.Sciezka(),
                                   "C:\\Kasy\\kasa.exe"};
    for (const AnsiString& program : programs)
        try {
            Process::Start({program});
            ADD_FAILURE() << program.Utf8();
        } catch (const EMWin32LastError& error) {
            EXPECT_EQ(error.GetMessage().Find("CreateProcess: "), 0) << error.what();
        }
    EXPECT_THROW(Process::Start({}), EMWin32LastError);
    const Process killed = Process::Start({"sh", "-c", "kill -9 $$"}), ended = Process::Start({"sh", "-c", "exit 137"});
    EXPECT_EQ(Finish(killed), 128 + 9);
    EXPECT_EQ(Finish(ended), 128 + 9);
    EXPECT_TRUE(killed.Killed() && !ended.Killed());
    // Ctrl+C in the terminal of this program is not meant for it: it leads a session of its own.
    EXPECT_EQ(Finish(Process::Start({"sh", "-c", "test $(cut -d' ' -f6 /proc/$$/stat) = $$"})), 0);
}

TEST_F(ProgramTest, OnlyWebAddressesAreOpened)
{
    Script("xdg-open", R"(printf '[%s]' "$@" >> "$OUT")");
    const std::string path = getenv("PATH");
    setenv("PATH", (folder.Natywna() + ":" + path).c_str(), 1);
    for (const char* address :
         {"file:///etc/passwd", "--version", "/bin/sh", "", "httpx://a", "HTTPS://sklep.pl/?a=1&b=2"})
        Process::OpenAddress(address);
    setenv("PATH", path.c_str(), 1);
    for (int i = 0; i < 60'000 && folder.Odczytaj("wynik").empty(); i++)
        Pause(1);
    EXPECT_EQ(folder.Odczytaj("wynik"), "[HTTPS://sklep.pl/?a=1&b=2]");
}

}
