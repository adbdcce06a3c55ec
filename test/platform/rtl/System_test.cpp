#include "rtl/System.h"

#include <cstdlib>
#include <filesystem>

#include "rtl/Exceptions.h"
#include "wsparcie/ustawienia.h"
#include "wsparcie/wsparcie.h"

namespace {

// Answers as the system's service manager does.
class ServicesTest : public testing::Test {
protected:
    TTymczasowyFolder folder;
    const std::string path = getenv("PATH");
    const TSubstitute<std::function<uint32_t()>> patient{Seams::Ticks, [] { return 0u; }};   // however slow the machine

    ServicesTest() { setenv("PATH", (folder.Natywna() + ":" + path).c_str(), 1); }
    ~ServicesTest() override { setenv("PATH", path.c_str(), 1); }

    void Manager(const std::string& script) const
    {
        folder.Zapisz("systemctl", "#!/bin/sh\n" + script + "\n");
        std::filesystem::permissions(folder.Natywna("systemctl"), std::filesystem::perms(0755));
    }
};

TEST_F(ServicesTest, States)
{
    Manager(R"(for unit; do :; done
case "$unit" in
    'Serwis\x20kas.service') echo LoadState=loaded; echo ActiveState=active;;
    z\\xc5\\x82y.service)    echo LoadState=loaded; echo ActiveState=failed;;
    start-1.service)         echo LoadState=loaded; echo ActiveState=activating;;
    pada.service)            echo LoadState=loaded; echo ActiveState=activating; echo SubState=auto-restart;;
    stop@1.service)          echo LoadState=loaded; echo ActiveState=deactivating;;
    stoi.service)            echo LoadState=loaded; echo ActiveState=inactive;;
    *)                       echo LoadState=not-found; echo ActiveState=inactive;;
esac)");
    const struct {
        const char* name;
        int state;
    } cases[] = {{"Serwis kas", 4}, {"zły", 1}, {"start-1", 2}, {"pada", 1},
                 {"stop@1", 3},     {"stoi", 1}, {"brak", 0},    {"", 0}};
    for (const auto& c : cases)
        EXPECT_EQ(Services::State(c.name), c.state) << c.name;
    Manager("echo 'Failed to connect to bus' >&2; exit 1");
    EXPECT_EQ(Services::State("stoi"), 0);
}

TEST_F(ServicesTest, SilentManagerIsGivenUp)
{
    Manager("echo ActiveState=active; exec sleep 60");
    uint32_t ticks = 0;
    const TSubstitute clock(Seams::Ticks, [&] { return ticks += 1500; });
    EXPECT_EQ(Services::State("stoi"), 0);
}

TEST_F(ServicesTest, Installed)
{
    Manager(R"(echo 'mariadb.service            enabled  enabled'
echo 'Serwis\x20kas\x20\xc5\x82.service  disabled enabled'
echo 'postgresql@.service        indirect enabled'
echo 'postgresql@15-main.service enabled  enabled')");
    TStringList names;
    Services::Names(names);
    EXPECT_EQ(names.GetText(), "mariadb\r\nSerwis kas ł\r\npostgresql@15-main\r\n");
}

TEST(SecretsTest, ComeFromTheMachinesFile)
{
    const TWlasneUstawienia ustawienia;
    EXPECT_EQ(Secrets::Get("HasloKlucz"), "klucz haseł");
    EXPECT_EQ(Secrets::Get("Ochrona").Length(), 32);
    EXPECT_THROW(Secrets::Get("Inny"), EFile);
    ustawienia.Folder.Zapisz("komputer/secrets.txt", "\"HasloKlucz\"=text:\"\"\n");
    EXPECT_THROW(Secrets::Get("HasloKlucz"), EFile);
    EXPECT_THROW(Secrets::Protect("x"), EFile);
    std::filesystem::remove(ustawienia.Folder.Natywna("komputer/secrets.txt"));
    EXPECT_THROW(Secrets::Get("HasloKlucz"), EFile);
}

TEST(SecretsTest, ProtectedTexts)
{
    const TWlasneUstawienia ustawienia;
    const AnsiString plain = "hasło\\'\"", coded = Secrets::Protect(plain);
    EXPECT_EQ(coded.Find(plain), -1);
    EXPECT_FALSE(coded == Secrets::Protect(plain));
    EXPECT_EQ(Secrets::Unprotect(coded), plain);
    EXPECT_EQ(Secrets::Protect(""), "");
    EXPECT_EQ(Secrets::Unprotect(""), "");
    EXPECT_EQ(Secrets::Unprotect(plain), plain);

    AnsiString changed = coded;
    changed.SetChar(changed.Length() - 1, changed[changed.Length() - 1] == '0' ? '1' : '0');
    const AnsiString broken[] = {changed, coded.Substring(0, coded.Length() - 1), coded.Substring(0, 20), coded + "00"};
    for (const AnsiString& text : broken)
        EXPECT_EQ(Secrets::Unprotect(text), "") << text.Utf8();
    ustawienia.Folder.Zapisz("komputer/secrets.txt", "\"Ochrona\"=hex:" + std::string(64, 'A'));
    EXPECT_EQ(Secrets::Unprotect(coded), "");
}

}
