#include <sys/prctl.h>
#include <sys/wait.h>

#include <csignal>
#include <filesystem>

#include "platform/vcl/example.h"
#include "rtl/Registry.h"
#include "vcl/Printing.h"
#include "wsparcie/ustawienia.h"

// Its printers are off: what they have taken stays in the folder. The program talks to the first system that it meets,
// so this is a test of its own.
static pid_t StartPrintSystem(const TTymczasowyFolder& folder)
{
    const std::string place = folder.Natywna();
    std::string places = "ErrorLog " + place + "/log\nAccessLog " + place + "/log\nPrintcap " + place + "/printcap\n";
    for (const char* name : {"ServerRoot ", "CacheDir ", "StateDir ", "RequestRoot "})
        places += name + place + "\n";
    folder.Zapisz("places", places);
    // Else it writes a job's options down half a minute later.
    folder.Zapisz("conf", "Listen " + place + "/socket\nDirtyCleanInterval 0\n");
    folder.Zapisz("printers.conf",
                  "<DefaultPrinter Biuro>\nDeviceURI file:/dev/null\nState Stopped\n</DefaultPrinter>\n"
                  "<Printer Magazyn>\nDeviceURI file:/dev/null\nAccepting No\n</Printer>\n");
    folder.Zapisz("ppd/Biuro.ppd", "*PPD-Adobe: \"4.3\"\n*LanguageEncoding: ISOLatin1\n*OpenUI *PageSize: PickOne\n"
                                   "*DefaultPageSize: A4\n*PageSize Card/Card A4: \"\"\n"
                                   "*PageSize A4/A4 (210 x 297 mm): \"\"\n*CloseUI: *PageSize\n"
                                   "*PaperDimension Card: \"595 842\"\n*PaperDimension A4: \"595 842\"\n"
                                   "*cupsFilter: \"application/pdf 0 -\"\n");
    const pid_t server = fork();
    if (server == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        execl("/usr/sbin/cupsd", "cupsd", "-f", "-c", (place + "/conf").c_str(), "-s", (place + "/places").c_str(),
              nullptr);
        _exit(127);
    }
    while (!std::filesystem::exists(place + "/socket"))
        if (waitpid(server, nullptr, WNOHANG) != 0)
            throw Exception("cupsd nie działa");
    setenv("CUPS_SERVER", (place + "/socket").c_str(), 1);
    return server;
}

TEST(PrintSystem, GetsTheDocumentsPaperAndMayRefuse)
{
    const TWlasneUstawienia settings;
    const TTymczasowyFolder folder;
    const pid_t server = StartPrintSystem(folder);
    TMPrinter printer(nullptr);
    printer.ConfigKey = "\\Software\\Wydruk";
    printer.Graphic.AddPage([](TPageCanvas&) {});
    const auto print = [&](int width, int height) {
        printer.Graphic.PageWidth = width;
        printer.Graphic.PageHeight = height;
        return printer.Print();
    };
    TDriver d;
    const auto form = New<TFmPerson>();
    d.Then([&](TForm&) {
         EXPECT_TRUE(print(2970, 2100));
         EXPECT_TRUE(print(500, 300));
         TRegistry registry;
         registry.OpenKey(printer.ConfigKey, true);
         registry.WriteString("Printer", "Magazyn");                // chosen before
         printer.ReadConfig();
         EXPECT_THROW(print(500, 300), EFile);
         folder.Zapisz("cennik.pdf", "wczorajszy");
         setenv("HOME", folder.Natywna().c_str(), 1);
         EXPECT_FALSE(print(2970, 2100));
         form->SetModalResult(mrOk);
     })
        .InDialog([&] { d.Key(vkReturn); })
        .InDialog([&] { d.Key('W' | scAlt); })      // its properties, confirmed as they are
        .InDialog([&] { d.Key(vkReturn); })
        .InDialog([&] { d.Key(vkReturn); })
        .InDialog([&] { d.Key(vkReturn); })
        .InDialog([&] {
            d.Keys({vkEnd, vkTab, vkTab});          // into a file
            d.Type("cennik.pdf");
            d.Key(vkReturn);
        })
        .InDialog([&] { d.Key(vkEscape); })         // it isn't to be replaced
        .InDialog([&] { d.Key(vkEscape); });
    form->ShowModal();
    EXPECT_NE(folder.Odczytaj("d00001-001").find("/MediaBox [0 0 842."), std::string::npos);
    EXPECT_NE(folder.Odczytaj("d00002-001").find("/MediaBox [0 0 142."), std::string::npos);
    EXPECT_NE(folder.Odczytaj("c00001").find(std::string("media\0\2A4", 9)), std::string::npos);    // not the card
    EXPECT_EQ(folder.Odczytaj("cennik.pdf"), "wczorajszy");
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
    kill(server, SIGKILL);
    waitpid(server, nullptr, 0);
}
