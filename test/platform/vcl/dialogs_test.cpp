#include "vcl/Dialogs.h"

#include <filesystem>
#include <fstream>

#include "platform/vcl/example.h"
#include "rtl/Files.h"
#include "vcl/Printing.h"
#include "wsparcie/ustawienia.h"

TEST(Dialogs, FilesAndFoldersAreHandedOutWithBackslashes)
{
    const auto folder = std::filesystem::temp_directory_path() / "tapety żółte";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "tło.bmp") << "x";
    const AnsiString path = Files::FromNative(folder.string());
    TDriver d;
    const auto form = New<TFmPerson>();
    TOpenDialog open(form.get());
    open.Filter = "Bitmapy (*.BMP)|*.bmp|Wszystkie|*.*";
    TMFolderDialog folders(form.get());
    d.Then([&](TForm&) {
         EXPECT_TRUE(open.Execute());
         EXPECT_EQ(open.FileName, path + "\\tło.bmp");
         EXPECT_FALSE(open.Execute());
         EXPECT_EQ(open.FileName, path + "\\tło.bmp");
         EXPECT_TRUE(folders.Execute());
         EXPECT_EQ(folders.Folder, path);
         d.Key(vkF2);
     })
        .Choose(path + "\\tło.bmp")
        .Choose("")
        .Choose(path);
    EXPECT_EQ(form->ShowModal(), mrOk);
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
    std::filesystem::remove_all(folder);
}

// The list of suggestions is no window of ours.
TEST(Dialogs, AFileIsTypedPastItsSuggestions)
{
    const auto folder = std::filesystem::temp_directory_path() / "podpowiedzi";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "cennik.txt") << "x";
    TDriver d;
    const auto form = New<TFmPerson>();
    TOpenDialog open(form.get());
    d.Then([&](TForm&) {
         d.Key(vkF5);                               // the last key that a window of ours has used
         d.TypeAhead((folder / "c").c_str());
         EXPECT_TRUE(open.Execute());
         EXPECT_EQ(open.FileName, Files::FromNative((folder / "cennik.txt").string()));
         d.Key(vkF2);
     })
        .InDialog([&] { d.Type("en"); })
        .InDialog([&] {
            d.Type("nik.txt");
            d.Key(vkReturn);
        });
    EXPECT_EQ(form->ShowModal(), mrOk);
    std::filesystem::remove_all(folder);
}

// As the automatic logout does, when nobody is there to choose, nor to answer what the dialog asks by itself: that must
// not replace a file.
TEST(Dialogs, AClosedWindowTakesItsDialogAlong)
{
    const TTymczasowyFolder folder;
    folder.Zapisz("spis.pdf", "x");
    TDriver d;
    const auto form = New<TFmPerson>();
    TOpenDialog open(form.get());
    TMPrinter printer(form.get());
    printer.Graphic.AddPage([](TPageCanvas&) {});
    TTimer logout(form.get());
    logout.OnTimer = [&](TObject*) { form->SetModalResult(mrCancel); };
    logout.SetEnabled(true);
    for (const bool prints : {false, true}) {
        d.Then([&](TForm&) { EXPECT_FALSE(prints ? printer.Print() : open.Execute()); });
        d.Choose(prints ? folder.Sciezka("spis.pdf") : "nie ma takiego");
        EXPECT_EQ(form->ShowModal(), mrCancel);
    }
    EXPECT_EQ(folder.Odczytaj("spis.pdf"), "x");
}

TEST(Dialogs, TheExceptionDialogRemembersErrorsWithTheirCauses)
{
    TMExceptionDialog dialog(nullptr);
    dialog.SetUsed(true);
    int shown = 0;
    dialog.OnDlgShow = [&](TObject*, int& x, int& y, const EMException*, bool& show) {
        EXPECT_EQ(x, 960);
        EXPECT_EQ(y, 540);
        shown++;
        show = false;
    };
    const EFile cause("dysk pełny");
    EMException error(&cause, "Nie zapisano ustawień");
    error.AddTopic("SLV/1", "Zapis", "plik tylko do odczytu");
    EMException::ShowExceptionNow(&cause);
    EMException::ShowExceptionNow(&error);
    const EAbort silent;
    EMException::ShowExceptionNow(&silent);
    EXPECT_EQ(shown, 2);

    AnsiString caption, message, details;
    int position = 0, flags = 0;
    dialog.ShowSingleError(position, caption, message, details, flags);
    EXPECT_EQ(message, "Nie zapisano ustawień");
    EXPECT_EQ(details, "SLV/1 Zapis: plik tylko do odczytu\r\nPrzyczyna: dysk pełny");
    EXPECT_EQ(flags, TMExceptionDialog::HasEarlier);
    position = 5;
    dialog.ShowSingleError(position, caption, message, details, flags);
    EXPECT_EQ(position, 1);
    EXPECT_EQ(message, "dysk pełny");
    EXPECT_EQ(flags, TMExceptionDialog::HasLater);
}
