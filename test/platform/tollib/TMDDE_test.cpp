#include "tollib/TMDDE.h"

#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "wsparcie/wsparcie.h"

TEST(TMDDE, CommandsReachTheOtherProgram)
{
    const AnsiString service = AnsiString("Próba ") + ToText(Program::Id());
    TMDDEServer server;
    TMDDEClient client;
    server.SetService(service);
    client.SetService(AnsiLowerCase(service));
    server.SetTopic("KASA");
    client.SetTopic("KASA");
    EXPECT_THROW(client.Connect(), EFile);
    client.Disconnect();

    AnsiString received;
    server.OnExecute = [&](const AnsiString& command) {
        if (command == "źle")
            throw Exception("nie");
        received += command + "|";
    };
    for (int round = 0; round < 2; round++) {       // the name is free again at once
        server.SetActive(true);
        TMDDEServer second;
        second.SetService(service);
        second.SetTopic("KASA");
        EXPECT_THROW(second.SetActive(true), EFile);
        client.Connect();
        client.Execute("Zmiana\r\nkonfiguracji");
        EXPECT_THROW(client.Execute("źle"), EFile);
        EXPECT_THROW(client.Execute(AnsiString::OfChar('x', 100'000)), EFile);
        client.Execute("ąę");
        server.SetActive(false);
        EXPECT_THROW(client.Execute("x"), EFile);
        EXPECT_THROW(client.Connect(), EFile);
        EXPECT_FALSE(client.GetIsOpen());
    }
    EXPECT_EQ(received, "Zmiana\r\nkonfiguracji|ąę|Zmiana\r\nkonfiguracji|ąę|");
}
