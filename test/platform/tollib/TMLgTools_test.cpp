#include "tollib/TMLgTools.h"

#include <fstream>

#include "rtl/Seams.h"
#include "wsparcie/wsparcie.h"

namespace {

class TMLgToolsTest : public testing::Test {
protected:
    // The error code of loading a file with this content.
    int Load(const std::string& content)
    {
        std::ofstream(path, std::ios::binary) << content;
        tool.SetFilePath(path.c_str());
        int error = -1;
        const bool loaded = tool.LoadStringsFromFile(true, true, &error);
        EXPECT_EQ(loaded, error == 0);
        return error;
    }

    AnsiString Get(const char* key) { return TMLgTools::GetString("Okno", key, 0, "domyślny"); }

    std::string path = testing::TempDir() + "SlvWinEN." + std::to_string(getpid()) + ".mlg";
    TMLgTools tool;
    TSubstitute<TMLgTools*> inUse{TMLgTools::LgDB, &tool};

    void TearDown() override { std::remove(path.c_str()); }
};

const std::string head = "language=EN\nproduct=SlvWin\n";

}

TEST_F(TMLgToolsTest, ReadsTextsBySectionAndKey)
{
    ASSERT_EQ(0, Load("\xEF\xBB\xBF; goods\r\n" + head + R"(
        [Okno]
        Tytul = "Article \"żółty\"\r\n\tC:\\Kasy = 1"
        Pusty=""
        [Inne]
        Tylko="other")"));
    EXPECT_EQ(AnsiString("EN/SlvWin"), tool.GetLanguage() + "/" + tool.GetProduct());
    EXPECT_EQ(AnsiString("Article \"żółty\"\r\n\tC:\\Kasy = 1"), Get("Tytul"));
    EXPECT_EQ(AnsiString(""), Get("Pusty"));
    EXPECT_EQ(AnsiString("domyślny"), Get("Tylko"));

    TMLgTools::LgDBPrintDocOnly = true;
    EXPECT_EQ(AnsiString("domyślny"), Get("Pusty"));
    TMLgTools::IsPrintingDocInLg = true;
    EXPECT_EQ(AnsiString(""), Get("Pusty"));
    TMLgTools::LgDBPrintDocOnly = TMLgTools::IsPrintingDocInLg = false;

    TMLgTools::LgDB = nullptr;
    EXPECT_EQ(AnsiString("domyślny"), Get("Pusty"));
}

TEST_F(TMLgToolsTest, FailedLoadChangesNothing)
{
    ASSERT_EQ(0, Load(head + "[Okno]\nA=\"old\"\n"));
    const struct { std::string content; int error; } cases[] = {
        {"", 2}, {"language=EN\n[Okno]\nA=\"x\"", 2}, {head + "A=\"x\"", 3}, {head + "[Okno]\nA", 3}, {head + "[Okno", 3},
        {head + "[Okno]\nA=x", 3}, {head + "[Okno]\nA=\"", 3}, {head + "[Okno]\nA=\"x\\\"", 3}, {head + "[Okno]\nA=\"\\q\"", 3},
        {head + "[Okno]\nA=\"x\"y\"", 3},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.error, Load(c.content)) << c.content;

    int error = 0;
    tool.SetFilePath("/nie/ma/takiego.mlg");
    EXPECT_FALSE(tool.LoadStringsFromFile(true, true, &error));
    EXPECT_EQ(1, error);
    EXPECT_EQ(AnsiString("old"), Get("A"));
    tool.ClearStrings();
    EXPECT_EQ(AnsiString("domyślny"), Get("A"));
}
