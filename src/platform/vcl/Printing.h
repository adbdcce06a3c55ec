#pragma once
#include "vcl/Controls.h"

inline namespace vcl {
class TPreviewWidget;
}

class QPainter;
class QPrinter;

// One page being drawn, on the screen, a printer or in a PDF file alike. All lengths are tenths of a millimetre,
// from its upper left corner.
class TPageCanvas {
public:
    explicit TPageCanvas(QPainter& painter) : FPainter(painter) {}
    void SetFont(const TFont& font);                // first on each page; a height of 35 is ten points
    void Text(int left, int top, const AnsiString& text);
    void Text(int left, int top, int width, int height, TAlignment alignment, const AnsiString& text);   // at mid-height, cut outside
    int TextWidth(const AnsiString& text) const;
    void Line(int fromX, int fromY, int toX, int toY, int thickness = 2);
    void Frame(int left, int top, int width, int height, int thickness = 2);
    void Picture(int left, int top, int width, int height, const TPicture& picture);

private:
    QPainter& FPainter;
};

// Pages that can be drawn at any time, in any order.
class TMPrintDocument : public TObject {
    RTL_CLASS(TMPrintDocument, TObject)
    int PageWidth = 2100, PageHeight = 2970;        // tenths of a millimetre
    bool NeedsRebuilding = true;                    // to be set again for another document
    void Rebuild();                                 // by OnBuild; without one the pages stay that were added

    virtual void Clear() = 0;
    virtual int GetPageCount() const = 0;
    virtual void Paint(TPageCanvas& canvas, int page) const = 0;    // pages from 0

protected:
    virtual void Build() = 0;
};

class TMGraphicDocument : public TMPrintDocument {
    RTL_CLASS(TMGraphicDocument, TMPrintDocument)
    using TPage = std::function<void(TPageCanvas& canvas)>;
    std::function<void(TMGraphicDocument& document)> OnBuild;      // fills the empty document
    void AddPage(TPage page) { FPages.push_back(std::move(page)); }
    void Clear() override { FPages.clear(); }
    int GetPageCount() const override { return static_cast<int>(FPages.size()); }
    void Paint(TPageCanvas& canvas, int page) const override;

private:
    void Build() override;
    std::vector<TPage> FPages;
};

// Lines of equally wide letters. A form feed (12) begins a new page.
class TMTextDocument : public TMPrintDocument {
    RTL_CLASS(TMTextDocument, TMPrintDocument)
    int LineHeight = 42, Margin = 100;              // tenths of a millimetre
    std::function<void(TMTextDocument& document)> OnBuild;         // fills the empty document
    void AddLine(const AnsiString& line);
    void Clear() override { FPages.clear(); }
    int GetPageCount() const override { return static_cast<int>(FPages.size()); }
    void Paint(TPageCanvas& canvas, int page) const override;

private:
    void Build() override;
    std::vector<TStringList> FPages;
};

enum TMDocumentKind { mdkGraphic, mdkText, mdkAutomatic };

// What a program prepares for printing: two forms of its document, of which one is printed.
class TMPrinter : public TComponent {
    RTL_CLASS(TMPrinter, TComponent)
    explicit TMPrinter(TComponent* owner) : TComponent(owner) {}
    AnsiString Title;
    TMDocumentKind Kind = mdkGraphic;
    bool TextMode = false;                          // decides when the kind is automatic
    bool ExportOfLiabilities = false;               // the preview asks whether to export them
    bool MayConfigure = true;
    int LineStep = 40;                              // pixels by which the preview scrolls
    TMGraphicDocument Graphic;
    TMTextDocument Text;
    bool GetUsesText() const { return Kind == mdkText || (Kind == mdkAutomatic && TextMode); }
    TMPrintDocument& GetDocument();
    TMPrintDocument& GetBuiltDocument();            // the same with its pages, as it is shown, printed and saved

    // One flag for each kind of export that the program offers.
    std::function<void(TObject* sender, bool& first, bool& second, bool& third, bool& fourth)> OnExportAvailable;

    AnsiString ConfigKey;                           // whole key in the user's registry, for paper and printer; empty: none
    void ReadConfig();
    bool Configure();                               // asks for paper and orientation; true when confirmed
    bool Print();                                   // asks for the printer and pages; false when the user gave up
    bool Export();                                  // asks for the name of a PDF file
    void SavePdf(const AnsiString& path);           // whole or, when that raises, as it was before

private:
    void SetPaper(int width, int height);
    AnsiString FChosen;                             // printer, by name
    int FOwnWidth = 0, FOwnHeight = 0;              // as the program has set it, once another one was chosen
    int FSetWidth = 0, FSetHeight = 0;              // that other one; any size beside it is again the program's
};

// Something larger than its window, with scroll bars. Positions are pixels.
class TMAutoScrollingControl : public TWinControl {
    RTL_CLASS(TMAutoScrollingControl, TWinControl)
    int GetPosition() const;                        // from the top
    void SetPosition(int position);
    bool GetScrollBarVisible() const;               // the vertical one
    void SetLineStep(int pixels);
    std::function<void(TObject* sender, int x, int y)> OnTrackPosition, OnUpdatePosition;   // while dragged; afterwards

protected:
    using TWinControl::TWinControl;
};

// Shows the pages of a document one below the other. PgUp, PgDn (with Ctrl: first, last) and the keys of the number pad
// (* page width, / whole page, + and -) are its own.
class TMPrintPreview : public TMAutoScrollingControl {
    RTL_CLASS(TMPrintPreview, TMAutoScrollingControl)
    TMPrintPreview(TComponent* owner, TWinControl* parent);
    TMPrintDocument* GetDocument() const { return FDocument; }
    void SetDocument(TMPrintDocument* document);    // not owned; null: none
    int GetZoom() const { return FZoom; }
    void SetZoom(int percent);                      // 10 to 1000; 100 is the real size
    int GetZoomForWidth(int width) const;           // at which a page is that wide
    int GetZoomForHeight(int height) const;
    void ShowWholePage();                           // the one in view
    void GoToPage(int page);
    void MovePages(int count);
    void GetPagesInView(int position, int& first, int& last) const;

    std::function<void(TObject* sender, bool larger)> OnSetNextZoom;
    TNotifyEvent OnZoomChange;

private:
    friend TPreviewWidget;
    int PagePixels(int length) const;               // of tenths of a millimetre
    int PageStep() const;                           // from the top of one page to that of the next
    void AdjustBars();
    void Moved();

    TMPrintDocument* FDocument = nullptr;
    int FZoom = 100;
};
