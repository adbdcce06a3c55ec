#include "tollib/TdesTools.h"

#include "wsparcie/wsparcie.h"

TEST(TdesTools, CodesAndDecodes)
{
    const TdesTools tool(true, "klucz sklepu", "anna");
    const struct { const char* text; int digits; const char* back; } cases[] = {
        {"", 24, ""}, {"1234567", 24, "1234567"}, {"12345678", 24, "12345678"}, {"Zażółć9!", 24, "Zażółć9!"},
        {"123456789", 48, "123456789"}, {"ABCDEFGHIJKLMNOP", 48, "ABCDEFGHIJKLMNOP"}, {" a  ", 24, " a"},
    };
    for (const auto& c : cases) {
        const AnsiString coded = tool.EncryptToStr(c.text, false);
        bool ok = false;
        EXPECT_EQ(c.digits, coded.Length()) << c.text;
        EXPECT_EQ(coded, tool.EncryptToStr(c.text, false));
        EXPECT_NE(coded, TdesTools(true, "klucz sklepu", "adam").EncryptToStr(c.text, false));
        EXPECT_EQ(AnsiString(c.back), tool.DecryptFromStr(coded, ok));
        EXPECT_TRUE(ok) << c.text;
    }
}

TEST(TdesTools, KeepsToTheStoredForm)
{
    // Computed with the openssl command; stored passwords must stay readable.
    EXPECT_EQ(AnsiString("218062114037174086054084"), TdesTools(true, "a", "b").EncryptToStr("HASLO", false));
}

TEST(TdesTools, RefusesWhatIsNotCoded)
{
    const TdesTools tool(true, "a", "b");
    for (const char* text : {"", "123", "12345678901234567890123x", "999999999999999999999999", "000000000000000000000000"}) {
        bool ok = true;
        EXPECT_EQ(AnsiString(), tool.DecryptFromStr(text, ok)) << text;
        EXPECT_FALSE(ok) << text;
    }
}
