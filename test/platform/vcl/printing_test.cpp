#include "vcl/Printing.h"

#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <set>

#include "platform/vcl/example.h"
#include "vcl/PaperDialog.h"

class TFmPreview : public TFmExample {
    RTL_CLASS(TFmPreview, TFmExample)
    TMPrintPreview* Preview = nullptr;

protected:
    void Design() override
    {
        SetClientSize(806, 560);
        Preview = new TMPrintPreview(this, this);
        Preview->SetAlign(alClient);
    }
};

static void BuildReport(TMGraphicDocument& document)
{
    for (int page = 0; page < 7; page++)
        document.AddPage([page](TPageCanvas& canvas) {
            TFont font;
            font.Height = 45;
            font.Bold = true;
            canvas.SetFont(font);
            canvas.Text(200, 180, AnsiString("Zestawienie sprzedaży, strona ") + ToText(page + 1));
            canvas.Line(200, 240, 1900, 240);
            font.Height = 32;
            font.Bold = false;
            canvas.SetFont(font);
            for (int i = 0; i < 55; i++) {
                canvas.Text(200, 260 + i * 45, AnsiString("Towar łódzki nr ") + ToText(page * 55 + i));
                canvas.Text(1500, 260 + i * 45, 400, 40, taRightJustify, ToText(i * 3) + ",50");
            }
        });
}

TEST(Printing, ThePreviewKnowsItsPagesAndZoom)
{
    TMPrinter printer(nullptr);
    printer.Graphic.OnBuild = BuildReport;
    printer.Graphic.Rebuild();
    TDriver d;
    const auto form = New<TFmPreview>();
    TMPrintPreview& preview = *form->Preview;
    const auto pages = [&] {
        int first, last;
        preview.GetPagesInView(preview.GetPosition(), first, last);
        return AnsiString(ToText(first + 1)) + ".." + ToText(last + 1);
    };
    AnsiString zooms;
    preview.OnSetNextZoom = [&](TObject*, bool larger) { zooms += larger ? "+" : "-"; };
    d.Then([&](TForm&) {
        EXPECT_EQ(pages(), "1..1");                 // nothing attached yet
        preview.SetDocument(&printer.GetDocument());
        preview.SetZoom(preview.GetZoomForWidth(preview.GetWidth()));
        EXPECT_EQ(preview.GetZoom(), 97);
    }).Then([&](TForm&) {
        EXPECT_TRUE(preview.GetScrollBarVisible());
        d.Key(vkNext);
        EXPECT_EQ(pages(), "2..2");
        d.Key(vkNext | scCtrl);
        EXPECT_EQ(pages(), "7..7");
        d.Key(vkDivide);
        EXPECT_EQ(preview.GetZoom(), 47);
        d.Key(vkPrior | scCtrl);
        EXPECT_EQ(pages(), "1..1");
        preview.SetZoom(25);
        EXPECT_EQ(pages(), "1..2");
        preview.SetZoom(0);
        EXPECT_EQ(preview.GetZoom(), 10);
        d.Key(vkAdd);
        d.Key(vkSubtract);
        EXPECT_EQ(zooms, "+-");
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Printing, APageIsFittedIntoEachSizeOfTheWindow)
{
    TMPrinter printer(nullptr);
    printer.Graphic.OnBuild = BuildReport;
    printer.Graphic.Rebuild();
    TDriver d;
    const auto form = New<TFmPreview>();
    TMPrintPreview& preview = *form->Preview;
    preview.SetDocument(&printer.GetDocument());
    int right = 0;
    preview.OnUpdatePosition = [&](TObject*, int x, int) { right = std::max(right, x); };
    d.Then([&](TForm&) {
        for (int more = 0; more < 12; more++) {
            form->SetClientSize(806 + more, 560 + more);
            d.Key(vkMultiply);
            preview.GoToPage(2);
            d.Key(vkRight);                         // would scroll, if there were anything to scroll
            preview.SetPosition(preview.GetPosition() + 300);
            d.Key(vkDivide);
            int first, last;
            preview.GetPagesInView(preview.GetPosition(), first, last);
            EXPECT_EQ(first, 2) << more;
            EXPECT_EQ(last, 2) << more;
        }
        form->SetModalResult(mrOk);
    });
    form->ShowModal();
    EXPECT_EQ(right, 0);
}

// Nothing longer than some bytes can be written.
class TFullDisk {
public:
    TFullDisk()
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &FOld);
        const rlimit full{100, FOld.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~TFullDisk() { setrlimit(RLIMIT_FSIZE, &FOld); }

private:
    rlimit FOld;
};

TEST(Printing, APdfHasThePagesOfTheChosenDocument)
{
    const auto path = std::filesystem::temp_directory_path() / "slvdb wydruk.pdf";
    TMPrinter printer(nullptr);
    printer.Title = "Zestawienie";
    printer.Kind = mdkAutomatic;
    printer.TextMode = true;
    printer.Text.OnBuild = [](TMTextDocument& text) {
        for (int i = 0; i < 100; i++)               // 65 on a page
            text.AddLine("Żółty ser   12,50");
        text.AddLine("\fNowa strona");
    };
    EXPECT_EQ(printer.GetBuiltDocument().GetPageCount(), 3);
    TDriver d;
    const auto form = New<TFmPreview>();
    d.Then([&](TForm&) {
         EXPECT_FALSE(printer.Print());
         EXPECT_TRUE(printer.Configure());
         EXPECT_FALSE(printer.Text.NeedsRebuilding);                // the paper is as it was
         EXPECT_TRUE(printer.Configure());
         EXPECT_TRUE(printer.Text.NeedsRebuilding);
         EXPECT_EQ(printer.Text.PageWidth, 2970);
         EXPECT_TRUE(printer.Export());
         form->SetModalResult(mrOk);
     })
        .Choose("")
        .Then([&](TForm&) { d.Key(vkF2); }, "TFmPaper")
        .Then([&](TForm& paper) {
            static_cast<TFmPaper&>(paper).Direction->SetItemIndex(1);
            d.Key(vkF2);
        }, "TFmPaper")
        .Choose(AnsiString(path.string()));
    form->ShowModal();
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
    std::ifstream file(path, std::ios::binary);
    const std::string pdf((std::istreambuf_iterator<char>(file)), {});
    EXPECT_EQ(pdf.substr(0, 4), "%PDF");
    EXPECT_NE(pdf.find("/Count 4"), std::string::npos);             // a sheet lies on its side now
    EXPECT_THROW(printer.SavePdf("\\nie\\ma\\takiego.pdf"), EFile);
    {
        const TFullDisk full;
        EXPECT_THROW(printer.SavePdf(AnsiString(path.string())), EFile);
    }
    EXPECT_EQ(std::filesystem::file_size(path), pdf.size());       // the old one is still whole
    std::filesystem::remove(path);
}

TEST(Printing, ALabelCanGoBackToItsOwnSize)
{
    TMPrinter printer(nullptr);
    printer.Graphic.PageWidth = 500;
    printer.Graphic.PageHeight = 300;
    AnsiString sizes;
    TDriver d;
    const auto form = New<TFmPreview>();
    d.Then([&](TForm&) {
        for (int i = 0; i < 5; i++) {
            if (i == 3) {                           // another label
                printer.Graphic.PageWidth = 700;
                printer.Graphic.PageHeight = 400;
            }
            EXPECT_TRUE(printer.Configure());
            sizes += ToText(printer.Graphic.PageWidth) + "x" + ToText(printer.Graphic.PageHeight) + " ";
        }
        form->SetModalResult(mrOk);
    });
    for (const AnsiString name : {"", "A4", "50 x 30 mm", "A4", "70 x 40 mm"})
        d.Then([&d, name](TForm& paper) {
            TSLVComboBox& size = *static_cast<TFmPaper&>(paper).Size;
            if (!name.IsEmpty())
                size.SetText(name);
            d.Key(vkF2);
        }, "TFmPaper");
    form->ShowModal();
    EXPECT_EQ(sizes, "500x300 2970x2100 500x300 2970x2100 700x400 ");
    EXPECT_EQ(d.Errors, std::vector<AnsiString>{});
}

TEST(Printing, APdfIsNamedAfterItsTitleAndKeepsItsEnding)
{
    const auto folder = std::filesystem::temp_directory_path() / "wydruki";
    std::filesystem::create_directories(folder);
    TMPrinter printer(nullptr);
    printer.Title = "Faktura \"FV\" 12/12\\2026";
    printer.Graphic.AddPage([](TPageCanvas&) {});
    TDriver d;
    const auto form = New<TFmPreview>();
    d.Then([&](TForm&) {
         EXPECT_TRUE(printer.Export());
         EXPECT_TRUE(printer.Export());
         form->SetModalResult(mrOk);
     })
        .InDialog([&] {
            d.Key(vkHome);                          // before the name that it proposes
            d.Type((folder / "").c_str());
            d.Key(vkReturn);
        })
        .Choose(AnsiString((folder / "Cennik 23.12.2026").string()));
    form->ShowModal();
    std::set<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        names.insert(file.path().filename());
    EXPECT_EQ(names, (std::set<std::string>{"Cennik 23.12.2026.pdf", "Faktura 'FV' 12-12-2026.pdf"}));
    std::filesystem::remove_all(folder);
}
