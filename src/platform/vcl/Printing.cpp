#include "vcl/Printing.h"

#include <QBuffer>
#include <QChildEvent>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QDir>
#include <QFileDialog>
#include <QLibrary>
#include <QLineEdit>
#include <QPainter>
#include <QPdfWriter>
#include <QPrintDialog>
#include <QPrinter>
#include <QPrinterInfo>
#include <QPushButton>
#include <QSaveFile>

#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "rtl/Registry.h"
#include "vcl/PaperDialog.h"
#include "vcl/Toolkit.h"

// ---- One page

void TPageCanvas::SetFont(const TFont& font)
{
    FPainter.setFont(ToQt(font));
    FPainter.setPen(ToQt(font.Color == clWindowText ? TColor(clBlack) : font.Color));
}

void TPageCanvas::Text(int left, int top, const AnsiString& text)
{
    FPainter.drawText(left, top + FPainter.fontMetrics().ascent(), ToQt(text));
}

void TPageCanvas::Text(int left, int top, int width, int height, TAlignment alignment, const AnsiString& text)
{
    FPainter.save();
    FPainter.setClipRect(left, top, width, height, Qt::IntersectClip);
    FPainter.drawText(QRect(left, top, width, height), ToQt(alignment) | Qt::AlignVCenter, ToQt(text));
    FPainter.restore();
}

int TPageCanvas::TextWidth(const AnsiString& text) const
{
    return FPainter.fontMetrics().horizontalAdvance(ToQt(text));
}

void TPageCanvas::Line(int fromX, int fromY, int toX, int toY, int thickness)
{
    FPainter.setPen(QPen(Qt::black, thickness));
    FPainter.drawLine(fromX, fromY, toX, toY);
}

void TPageCanvas::Frame(int left, int top, int width, int height, int thickness)
{
    FPainter.setPen(QPen(Qt::black, thickness));
    FPainter.setBrush(Qt::NoBrush);
    FPainter.drawRect(left, top, width, height);
}

void TPageCanvas::Picture(int left, int top, int width, int height, const TPicture& picture)
{
    if (!picture.IsEmpty())
        FPainter.drawImage(QRect(left, top, width, height), picture.GetImage());
}

// ---- Documents

void TMPrintDocument::Rebuild()
{
    Build();
    NeedsRebuilding = false;
}

template <class T>
static void BuildBy(const std::function<void(T& document)>& event, T& document)
{
    if (!event)
        return;
    document.Clear();
    event(document);
}

void TMGraphicDocument::Build() { BuildBy(OnBuild, *this); }

void TMTextDocument::Build() { BuildBy(OnBuild, *this); }

void TMGraphicDocument::Paint(TPageCanvas& canvas, int page) const { FPages.at(static_cast<size_t>(page))(canvas); }

void TMTextDocument::AddLine(const AnsiString& line)
{
    constexpr unsigned char formFeed = 12;
    const bool feed = line[0] == formFeed;
    const int linesOnPage = std::max((PageHeight - 2 * Margin) / LineHeight, 1);
    if (feed || FPages.empty() || FPages.back().GetCount() >= linesOnPage)
        FPages.emplace_back();
    if (!feed || line.Length() > 1)
        FPages.back().Add(line.Substring(feed));
}

void TMTextDocument::Paint(TPageCanvas& canvas, int page) const
{
    TFont font;
    font.Name = "Courier New";
    font.Height = LineHeight * 0.85;
    canvas.SetFont(font);
    int top = Margin;
    for (const AnsiString& line : FPages.at(static_cast<size_t>(page))) {
        canvas.Text(Margin, top, line);
        top += LineHeight;
    }
}

// ---- TMPrinter

TMPrintDocument& TMPrinter::GetDocument()
{
    if (GetUsesText())
        return Text;
    return Graphic;
}

TMPrintDocument& TMPrinter::GetBuiltDocument()
{
    TMPrintDocument& document = GetDocument();
    if (document.NeedsRebuilding || document.GetPageCount() == 0)
        document.Rebuild();
    return document;
}

void TMPrinter::SetPaper(int width, int height)
{
    if (GetDocument().PageWidth != FSetWidth || GetDocument().PageHeight != FSetHeight) {
        FOwnWidth = GetDocument().PageWidth;
        FOwnHeight = GetDocument().PageHeight;
    }
    FSetWidth = width;
    FSetHeight = height;
    for (TMPrintDocument* document : {static_cast<TMPrintDocument*>(&Graphic), static_cast<TMPrintDocument*>(&Text)}) {
        document->NeedsRebuilding =
            document->NeedsRebuilding || document->PageWidth != width || document->PageHeight != height;
        document->PageWidth = width;
        document->PageHeight = height;
    }
}

void TMPrinter::ReadConfig()
{
    const TRegistrySnapshot state;
    TRegistry registry;
    if (ConfigKey.IsEmpty() || !registry.OpenKeyReadOnly(ConfigKey))
        return;
    if (registry.ValueExists("PageWidth") && registry.ValueExists("PageHeight"))
        SetPaper(registry.ReadInteger("PageWidth"), registry.ReadInteger("PageHeight"));
    if (registry.ValueExists("Printer"))
        FChosen = registry.ReadString("Printer");
}

static QPageLayout LayoutOf(const TMPrintDocument& document)
{
    const QSizeF size(document.PageWidth / 10.0, document.PageHeight / 10.0);
    const QPageSize turned(size.transposed(), QPageSize::Millimeter);
    // A sheet; a label isn't turned, though some are as large as a small one.
    if (size.width() > size.height() && size.height() > 100 && turned.id() != QPageSize::Custom)
        return {turned, QPageLayout::Landscape, {}};
    return {QPageSize(size, QPageSize::Millimeter), QPageLayout::Portrait, {}};
}

// A printer may know several sheets of one size, such as index cards. Its usual one is the right one then, unless its
// size was typed: the toolkit passes on only that.
static bool Serves(const QPageSize& usual, const QPageSize& own)
{
    const QSize difference = usual.sizePoints() - own.sizePoints();
    return usual.key() != "Custom" && std::abs(difference.width()) < 2 && std::abs(difference.height()) < 2;
}

static void PaintPages(QPagedPaintDevice& device, const TMPrintDocument& document, int first, int last)
{
    QPainter painter;
    if (!painter.begin(&device))
        throw EFile("Nie można rozpocząć wydruku");
    for (int page = first; page <= last; page++) {
        if (page > first && !device.newPage())
            throw EFile("Wydruk został przerwany");
        painter.save();
        const QSize size(document.PageWidth, document.PageHeight);
        painter.setViewport({{}, size.scaled(painter.viewport().size(), Qt::KeepAspectRatio)});
        painter.setWindow({{}, size});
        TPageCanvas canvas(painter);
        document.Paint(canvas, page);
        painter.restore();
    }
}

// The file is whole or, when this raises, as it was before.
static void WritePdf(const TMPrintDocument& document, const QPageLayout& layout, int first, int last,
                     const AnsiString& title, const QString& path)
{
    QBuffer pdf;
    pdf.open(QIODevice::WriteOnly);
    QPdfWriter writer(&pdf);
    writer.setPageLayout(layout);
    writer.setTitle(ToQt(title));
    PaintPages(writer, document, first, last);
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly | QIODevice::Unbuffered) || file.write(pdf.data()) != pdf.size() ||
        !file.commit())
        throw EFile(AnsiString("Nie można zapisać pliku ") + Files::FromNative(path.toStdString()));
}

void TMPrinter::SavePdf(const AnsiString& path)
{
    Application.Start();
    const TMPrintDocument& document = GetBuiltDocument();
    WritePdf(document, LayoutOf(document), 0, document.GetPageCount() - 1, Title,
             QString::fromStdString(Files::Native(path)));
}

// The toolkit keeps to itself whether the print system took the document. That one's library, which it loads, tells.
static void CheckPrinted()
{
    const auto status = reinterpret_cast<int (*)()>(QLibrary::resolve("cups", 2, "cupsLastError"));
    const auto reason = reinterpret_cast<const char* (*)()>(QLibrary::resolve("cups", 2, "cupsLastErrorString"));
    if (status && reason && status() >= 0x400)
        throw EFile(AnsiString("Drukarka nie przyjęła wydruku: ") + reason());
}

// A full disk is told, and keeps nobody from printing.
static void Keep(const AnsiString& key, const std::function<void(TRegistry& registry)>& write)
{
    if (!key.IsEmpty())
        Application.Guard([&] {
            TRegistryTransaction change;
            TRegistry registry;
            registry.OpenKey(key, true);
            write(registry);
            change.Commit();
        });
}

bool TMPrinter::Configure()
{
    int width = GetDocument().PageWidth, height = GetDocument().PageHeight;
    if (!TFmPaper::Ask(width, height, FOwnWidth ? FOwnWidth : width, FOwnHeight ? FOwnHeight : height))
        return false;
    SetPaper(width, height);
    Keep(ConfigKey, [this](TRegistry& registry) {
        registry.WriteInteger("PageWidth", Graphic.PageWidth);
        registry.WriteInteger("PageHeight", Graphic.PageHeight);
    });
    return true;
}

// With "/" it would lie in a folder, and the dialog takes quotes for the edges of several names.
static QString PdfName(const AnsiString& title)
{
    return title.IsEmpty() ? QString() : ToQt(title).replace('/', '-').replace('\\', '-').replace('"', '\'') + ".pdf";
}

namespace {

// Its properties show the document's size until somebody confirms another, instead of the printer's usual one.
class TPrintDialog : public QPrintDialog {
    void childEvent(QChildEvent* event) override
    {
        auto* properties = event->polished() ? qobject_cast<QDialog*>(event->child()) : nullptr;
        auto* size = properties ? properties->findChild<QComboBox*>("pageSizeCombo") : nullptr;
        if (!size)
            return;
        const auto begin = [size, usual = size->currentIndex(), own = printer()->pageLayout().pageSize()] {
            if (Serves(size->itemData(usual).value<QPageSize>(), own))
                return size->setCurrentIndex(usual);
            if (size->findText(own.name()) < 0)
                size->addItem(own.name(), QVariant::fromValue(own));
            size->setCurrentText(own.name());
        };
        begin();
        const auto again = connect(properties, &QDialog::rejected, begin);
        connect(properties, &QDialog::accepted, [again] { disconnect(again); });
    }

public:
    // A name without a folder goes to the home one, but the toolkit would look into another whether it exists.
    explicit TPrintDialog(QPrinter* printer) : QPrintDialog(printer)
    {
        auto* name = findChild<QLineEdit*>("filename");
        connect(findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Ok), &QPushButton::pressed, [name] {
            if (!name->text().isEmpty())
                name->setText(QDir::home().filePath(name->text()));
        });
    }
};

}

bool TMPrinter::Print()
{
    Application.Start();
    const TMPrintDocument& document = GetBuiltDocument();
    QPrinter printer(QPrinter::HighResolution);
    if (!FChosen.IsEmpty())
        printer.setPrinterName(ToQt(FChosen));      // stays the usual one when it is gone
    printer.setDocName(PdfName(Title));             // the dialog proposes a file
    printer.setFullPage(true);
    const QPageLayout paper = LayoutOf(document);   // as a whole a printer refuses it, for its own margins
    printer.setPageSize(paper.pageSize());
    printer.setPageOrientation(paper.orientation());
    TPrintDialog dialog(&printer);
    dialog.setMinMax(1, document.GetPageCount());
    if (!RunDialog(dialog))
        return false;
    // The dialog puts in the printer's usual size when nobody has opened its properties, and drops the one chosen there
    // when its margins are too narrow for the printer.
    const auto* size = dialog.findChild<QComboBox*>("pageSizeCombo");
    const bool seen = size && size->window()->windowHandle();
    const QPageSize usual = QPrinterInfo(printer).defaultPageSize();
    printer.setPageSize(seen                              ? size->currentData().value<QPageSize>()
                        : Serves(usual, paper.pageSize()) ? usual
                                                          : paper.pageSize());
    printer.setDocName(ToQt(Title));

    const int first = printer.fromPage() ? printer.fromPage() - 1 : 0;
    const int last = printer.toPage() ? printer.toPage() - 1 : document.GetPageCount() - 1;
    if (printer.outputFormat() == QPrinter::PdfFormat) {
        WritePdf(document, printer.pageLayout(), first, last, Title, printer.outputFileName());
    } else {
        PaintPages(printer, document, first, last);
        CheckPrinted();
        // Empty for the usual one: who prints there follows when that changes.
        const AnsiString chosen = QPrinterInfo(printer).isDefault() ? AnsiString() : FromQt(printer.printerName());
        if (chosen != std::exchange(FChosen, chosen))
            Keep(ConfigKey, [&](TRegistry& registry) { registry.WriteString("Printer", chosen); });
    }
    return true;
}

namespace {

// A date in the name is no ending. It gets its own before the dialog asks whether to replace a file.
class TPdfDialog : public QFileDialog {
protected:
    void accept() override
    {
        const QString path = selectedFiles().value(0);
        auto* name = findChild<QLineEdit*>();
        if (!path.endsWith(".pdf", Qt::CaseInsensitive) && !QFileInfo(path).isDir() && !name->text().isEmpty())
            name->setText(name->text() + ".pdf");
        QFileDialog::accept();
    }
};

}

bool TMPrinter::Export()
{
    Application.Start();
    TPdfDialog dialog;
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setNameFilter("PDF (*.pdf)");
    dialog.selectFile(PdfName(Title));
    if (!RunDialog(dialog))
        return false;
    SavePdf(Files::FromNative(dialog.selectedFiles().first().toStdString()));
    return true;
}
