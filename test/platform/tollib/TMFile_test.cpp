#include "tollib/TMFile.h"

#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <sstream>

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "wsparcie/wsparcie.h"

namespace {

class Files : public testing::Test {
protected:
    std::string Content()
    {
        std::stringstream content;
        content << std::ifstream(path, std::ios::binary).rdbuf();
        return content.str();
    }
    void TearDown() override { std::remove(path.c_str()); }

    std::string path = testing::TempDir() + "sklep" + std::to_string(getpid()) + ".log";
};

// A clock that only moves when somebody waits.
struct TWaitingClock {
    uint32_t ticks = UINT32_MAX - 100;              // wraps on the way
    TSubstitute<std::function<uint32_t()>> asked{Seams::Ticks, [this] { return ticks; }};
    TSubstitute<std::function<void(int)>> waited{Seams::Pause, [this](int milliseconds) { ticks += static_cast<uint32_t>(milliseconds); }};
};

}

TEST_F(Files, ReadsLinesAndWritesAtThePointer)
{
    std::ofstream(path, std::ios::binary) << "jeden\r\ndwa\n\ntrzy";
    TMFile file;
    file.SetPath(path.c_str());
    file.Open();
    AnsiString line, all;
    while (file.ReadLine(line, "\r\n"))
        all += line + "|";
    EXPECT_EQ(AnsiString("jeden|dwa||trzy|"), all);

    file.SetPointer(0);
    file.ReadLine(line);
    file.WriteLine("ŻÓŁW");                         // behind the line just read
    file.Truncate();
    EXPECT_EQ(13, file.GetSize());
    file.Close();
    EXPECT_EQ("jeden\r\n\xAF\xD3\xA3W\r\n", Content());
}

TEST_F(Files, MakesAMissingFileUnlessReadOnly)
{
    TMFile file;
    file.SetPath(path.c_str());
    file.SetReadOnly(true);
    EXPECT_THROW(file.Open(), EFile);
    EXPECT_FALSE(file.GetIsOpen());
    EXPECT_THROW(file.WriteLine("x"), EFile);
    file.SetReadOnly(false);
    file.Open();
    EXPECT_EQ(0, file.GetSize());
}

TEST_F(Files, WritersTakeTurnsInOneLog)
{
    TSubstitute now(Seams::Now, [] { return FromParts({2024, 2, 29, 8, 30}); });
    TSubstitute ticks(Seams::Ticks, [] { return 0u; });         // nobody gives up, however slow the machine
    constexpr int writers = 4, entries = 50;
    for (int writer = 0; writer < writers; writer++)
        if (fork() == 0) {
            TMLogfile log;
            log.SetPath(path.c_str());
            for (int i = 0; i < entries; i++) {
                log.Open();
                log.Log("pierwszy");
                log.Log("drugi");
                log.Close();
            }
            _exit(0);
        }
    for (int status, i = 0; i < writers; i++) {
        wait(&status);
        EXPECT_EQ(0, status);
    }
    std::string expected;
    for (int i = 0; i < writers * entries; i++)
        expected += "2024-02-29 08:30:00 pierwszy\r\n2024-02-29 08:30:00 drugi\r\n";
    EXPECT_EQ(expected, Content());
}

TEST_F(Files, LogHeldByAnotherIsRefusedAfterHalfASecond)
{
    TWaitingClock clock;
    const uint32_t start = clock.ticks;
    TMLogfile holder, other;
    holder.SetPath(path.c_str());
    other.SetPath(path.c_str());
    holder.Open();
    EXPECT_THROW(other.Open(), EFile);
    EXPECT_FALSE(other.GetIsOpen());
    EXPECT_EQ(500u, clock.ticks - start);
    holder.Close();
    other.Open();
    EXPECT_TRUE(other.GetIsOpen());

    TMLogfile none;                                 // without a path there is no log
    none.Open();
    none.Log("x");
    EXPECT_FALSE(none.GetIsOpen());
}
