#include "vcl/Grid.h"

#include <QAbstractTableModel>
#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTableView>
#include <cmath>

#include "rtl/Exceptions.h"
#include "vcl/CellField.h"
#include "vcl/Toolkit.h"

inline namespace vcl {

// Reads the cells from the grid's events whenever they are drawn.
class TGridModel : public QAbstractTableModel {
public:
    explicit TGridModel(TMTextGrid& grid) : FGrid(grid) {}

    void Resize(int columns, int rows)
    {
        beginResetModel();
        FColumns = columns;
        FRows = rows;
        endResetModel();
        FGuard.Reset();
    }
    int rowCount(const QModelIndex& = {}) const override { return FRows; }
    int columnCount(const QModelIndex& = {}) const override { return FColumns; }

    QVariant data(const QModelIndex& cell, int role) const override
    {
        QVariant answer;
        FGuard.Run([&] {
            if (role == Qt::DisplayRole)
                answer = ToQt(FGrid.TextOf(cell.column(), cell.row()));
            if ((role == Qt::FontRole || role == Qt::ForegroundRole) && FGrid.OnChangeFont) {
                TFont font = FGrid.GetFont();
                FGrid.OnChangeFont(&FGrid, cell.column(), cell.row(), font);
                if (role == Qt::FontRole)
                    answer = ToQt(font);
                else if (font.Color != FGrid.GetFont().Color)
                    answer = ToQt(font.Color);
            }
        });
        return answer;
    }

private:
    TMTextGrid& FGrid;
    int FColumns = 1, FRows = 0;
    mutable TDrawingGuard FGuard;
};

class TGridCells : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& cell) const override
    {
        QStyledItemDelegate::initStyleOption(option, cell);
        option->palette.setBrush(QPalette::HighlightedText, option->palette.text());   // the current row keeps its colours
    }
};

class TGridView : public QTableView {
public:
    explicit TGridView(TMTextGrid& grid) : FGrid(grid) {}

protected:
    void keyPressEvent(QKeyEvent* event) override   // typing begins an edit, should there be none
    {
        const bool left = FGrid.FEditRow >= 0;      // an open editor had no use for this key
        if (!left && !event->text().isEmpty())
            Application.Guard([this] { FGrid.OpenEditor(); });
        if (!left && FGrid.FEditRow >= 0)
            QApplication::sendEvent(&FGrid.FField->GetEditWidget(), event);
        else
            QTableView::keyPressEvent(event);
    }

    // Not every key that the editor ignores leaves the cell: Shift is the beginning of a capital letter.
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override
    {
        return Accepted() ? QTableView::moveCursor(action, modifiers) : currentIndex();
    }

    // Not among cells that can be edited: the next keys would change the one that was found.
    void keyboardSearch(const QString& text) override
    {
        const QModelIndex from = currentIndex();
        QTableView::keyboardSearch(text);
        if (FGrid.FEditRow >= 0)
            setCurrentIndex(from);
    }

    void mousePressEvent(QMouseEvent* event) override
    {
        if (Accepted())
            QTableView::mousePressEvent(event);
    }

    void mouseDoubleClickEvent(QMouseEvent* event) override { mousePressEvent(event); }

    // The last row stays at the lower edge, also when that moves.
    void updateGeometries() override
    {
        QTableView::updateGeometries();
        if (model())                                // else the grid is still being made
            FGrid.PlaceEditor();
    }

    // A click on the scroll bar or beside the cells: what is typed still belongs to the open one.
    void focusInEvent(QFocusEvent* event) override
    {
        QTableView::focusInEvent(event);
        if (FGrid.FEditRow < 0)
            return;
        FGrid.FField->GetEditWidget().setFocus();
        if (!FGrid.FField->GetTyped())
            FGrid.FField->GetLine().selectAll();
    }

private:
    // Before another cell is chosen. When the typed text is refused, its cell keeps the focus.
    bool Accepted()
    {
        const TAlive alive(FGrid);
        bool accepted = false;
        Application.Guard([&] {
            FGrid.AcceptTyped();
            accepted = true;
        });
        if (!accepted && alive)
            FGrid.OpenEditor();
        return accepted;
    }

    TMTextGrid& FGrid;
};

}

static QTableView& View(QWidget* widget) { return *static_cast<QTableView*>(widget); }

TMTextGrid::TMTextGrid(TComponent* owner, TWinControl* parent)
    : TMCustomGrid(owner, parent, new TGridView(*this)), FModel(new TGridModel(*this)),
      FField(new TCellField(View(W).viewport()))
{
    TabStop = true;
    QTableView& view = View(W);
    view.setBackgroundRole(QPalette::Base);
    SetColor(clWindow);
    view.setModel(FModel);
    view.horizontalHeader()->hide();
    view.verticalHeader()->hide();
    view.verticalHeader()->setMinimumSectionSize(1);
    view.setSelectionBehavior(QAbstractItemView::SelectRows);
    view.setSelectionMode(QAbstractItemView::SingleSelection);
    view.setEditTriggers(QAbstractItemView::NoEditTriggers);
    view.setTabKeyNavigation(false);
    view.setWordWrap(false);
    view.setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
    view.setItemDelegate(new TGridCells(&view));
    QPalette palette = view.palette();
    palette.setColor(QPalette::Highlight, QColor(0xD6E6F5));
    palette.setColor(QPalette::HighlightedText, QColor(0x202020));     // of the field over a cell, which inherits both
    view.setPalette(palette);
    SetRowHeight(20);

    FField->hide();
    FField->OnSpin = [this](bool down) { Spin(down); };
    FField->OnFirstSeen = [this] { Refresh(); };
    const auto show = [this, &view] {               // a cell wider than the grid stays where it was scrolled to
        if (FField->visibleRegion().boundingRect().height() < FField->height())
            view.scrollTo(view.currentIndex());
    };
    FField->OnGetList = [this, show](TStringList& list, int& rows) {
        show();
        if (const auto event = OnGetDropList)
            event(this, FEditColumn, FEditRow, list, rows);
    };
    FField->OnChoose = [this](const QString& text, int index) {
        Refresh();                                  // a refused choice must not stay in sight
        if (FEditRow >= 0)                          // else a handler has closed the cell below its list
            Accept(FromQt(text), index);
    };
    QObject::connect(view.selectionModel(), &QItemSelectionModel::currentChanged,
                     [this] { Application.Guard([this] { Moved(); }); });
    QObject::connect(&FField->GetLine(), &QLineEdit::textEdited, show);
    QObject::connect(&view, &QTableView::pressed, [this] { Application.Guard([this] { OpenEditor(); }); });
    QObject::connect(view.horizontalScrollBar(), &QScrollBar::valueChanged, [this](int offset) {
        if (FHeader)
            static_cast<QHeaderView*>(FHeader->GetWidget())->setOffset(offset);
    });
}

TMTextGrid::~TMTextGrid()
{
    SetHeader(nullptr);
    View(W).setModel(nullptr);
    delete FModel;
}

// ---- Cells

AnsiString TMTextGrid::TextOf(int column, int row)
{
    AnsiString text;
    if (OnGetText)
        OnGetText(this, column, row, text);
    return text;
}

AnsiString TMTextGrid::TextOf(int row) const
{
    AnsiString texts;
    for (int column = 0; column < FModel->columnCount(); column++)
        if (!View(W).isColumnHidden(column))
            texts += FromQt(FModel->index(row, column).data().toString()) + "\n";
    return texts;
}

int TMTextGrid::GetRowCount() const { return FModel->rowCount(); }

void TMTextGrid::SetRowCount(int count)
{
    if (count == GetRowCount())
        return;
    const bool fewer = count < GetRowCount();
    if (fewer)
        FAdrift = FEditRow >= 0 && W->isVisible() && !FField->GetListOpen() && !answersInput;
    const int column = std::max(FAdrift ? FEditColumn : GetColumn(), 0);
    const int row = std::max(FAdrift ? FEditRow : GetRow(), 0);
    if (fewer && !FAdrift) {
        FField->SetText({});                        // nothing of it may reach the row that stands there now
        if (FEditRow >= count || FField->GetListOpen())
            CloseEditor();
    }
    FModel->Resize(FModel->columnCount(), count);
    TakeColumns();
    View(W).setCurrentIndex(FModel->index(std::min(row, count - 1), column));
    // Its cell is shown anew later: the program may tell the number of its rows before it fills them.
    const auto showAnew = [this, fewer] {
        if (FAdrift)
            FindEdited();
        if (fewer && !FField->GetTyped()) {
            CloseEditor();
            Moved();
        }
        Refresh();
    };
    QMetaObject::invokeMethod(W, [showAnew] { Application.Guard(showAnew); }, Qt::QueuedConnection);
}

// Whoever types, or is about to, doesn't see rows go by themselves. He goes on in his own one, which has moved up.
void TMTextGrid::FindEdited()
{
    const int last = std::min(FEditRow, GetRowCount() - 1);
    for (int row = last; FAdrift && row > std::max(last - 200, -1); row--)     // each text may cost the program time
        if (TextOf(row) == FEdited) {
            FAdrift = false;
            FEditRow = row;
            View(W).setCurrentIndex(FModel->index(row, FEditColumn));
        }
    PlaceEditor();
}

int TMTextGrid::GetRow() const { return View(W).currentIndex().row(); }

int TMTextGrid::GetColumn() const { return View(W).currentIndex().column(); }

void TMTextGrid::SetCell(int column, int row)
{
    AcceptTyped();
    View(W).setCurrentIndex(FModel->index(row, column));
}

void TMTextGrid::SetRowHeight(int height)
{
    QTableView& view = View(W);
    if (height == view.verticalHeader()->defaultSectionSize())
        return;
    FRowHeight = height;
    view.verticalHeader()->setDefaultSectionSize(height);
    view.doItemsLayout();
    const auto show = [&view] { view.scrollTo(view.currentIndex()); };
    QMetaObject::invokeMethod(&view, show, Qt::QueuedConnection);      // the scroll bars come and go first
}

void TMTextGrid::Refresh()
{
    TMCustomGrid::Refresh();
    View(W).viewport()->update();
    if (FEditRow >= 0 && !FAdrift && !FField->GetTyped()) {
        FEdited = TextOf(FEditRow);
        FField->SetText(ToQt(TextOf(FEditColumn, FEditRow)));
    }
}

void TMTextGrid::Scale(double factor)
{
    FRowHeight *= factor;
    View(W).verticalHeader()->setDefaultSectionSize(static_cast<int>(std::lround(FRowHeight)));
    TMCustomGrid::Scale(factor);
}

// ---- Columns

void TMTextGrid::SetHeader(TMHeader* header)
{
    if (FHeader)
        FHeader->FGrid = nullptr;
    FHeader = header;
    if (!header)
        return;
    header->FGrid = this;
    TakeColumns();
}

void TMTextGrid::TakeColumns()
{
    if (!FHeader)
        return;
    if (FModel->columnCount() != FHeader->GetSectionCount())
        FModel->Resize(FHeader->GetSectionCount(), GetRowCount());
    QHeaderView& columns = *View(W).horizontalHeader();
    for (int i = 0; i < FHeader->GetSectionCount(); i++) {
        const TMHeaderSection& section = FHeader->GetSections(i);
        columns.moveSection(columns.visualIndex(section.FColumn), i);
        columns.setSectionHidden(section.FColumn, !section.GetActive());
        if (section.GetActive())
            columns.resizeSection(section.FColumn, section.GetWidth());
    }
    PlaceEditor();
}

// ---- Editing in place

bool TMTextGrid::CanEdit(int column, int row, TMEditStyle& style, bool& typing)
{
    style = mesStatic;
    typing = false;
    if (row >= 0 && OnGetEditStyle)
        OnGetEditStyle(this, column, row, style, typing);
    return style != mesStatic;
}

bool TMTextGrid::KeepsKey(TShortCut key) const
{
    return TMCustomGrid::KeepsKey(key) && FEditRow >= 0 && !FField->GetLine().isReadOnly();
}

int TMTextGrid::PreferredColumn(int column, int row)
{
    TMEditStyle style;
    bool typing;
    if (FMode != mgmPreferEdit || CanEdit(column, row, style, typing))
        return column;
    for (int other = 0; other < FModel->columnCount(); other++)
        if (CanEdit(other, row, style, typing))
            return other;
    return column;
}

void TMTextGrid::OpenEditor()
{
    if (FEditRow >= 0) {                            // a click on the grid has taken its focus
        FField->GetEditWidget().setFocus();
        FField->GetLine().selectAll();
        return;
    }
    const int column = GetColumn(), row = GetRow();
    TMEditStyle style;
    bool typing;
    if (!GetFocused() || !GetEnabled() || !CanEdit(column, row, style, typing))
        return;
    FEditColumn = column;
    FEditRow = row;
    FField->SetStyle(style, typing);
    FField->Discard();                              // what was lost with another row
    PlaceEditor();
    FField->show();                                 // takes the text
    FField->GetLine().selectAll();
    FField->GetEditWidget().setFocus();
}

void TMTextGrid::PlaceEditor()
{
    if (FEditRow >= 0)
        FField->setGeometry(FAdrift ? QRect() : View(W).visualRect(FModel->index(FEditRow, FEditColumn)));
}

void TMTextGrid::CloseEditor()
{
    if (FEditRow < 0)
        return;
    const bool focused = W->window()->focusWidget() == &FField->GetEditWidget();      // also behind another window
    FEditRow = FEditColumn = -1;
    if (std::exchange(FAdrift, false) && FField->GetTyped())       // lost with its row
        Application.Beep();
    if (focused)
        W->setFocus();                              // before the field goes, else Qt looks for another control
    FField->hide();
}

// Whoever had more to do with a grid that its handler has destroyed is given up.
void TMTextGrid::Accept(const AnsiString& value, int chosen)
{
    const TAlive alive(*this);
    if (const auto event = OnAcceptText)
        event(this, FEditColumn, FEditRow, value, chosen);
    if (!alive)
        Abort();
    Refresh();
}

void TMTextGrid::AcceptTyped()
{
    if (FAdrift && (answersInput || !FField->GetTyped())) {
        FindEdited();
        if (FAdrift)
            CloseEditor();
    }
    if (FEditRow >= 0 && !FAdrift)
        FField->Accept([this](const AnsiString& text) { Accept(text, -1); });
}

void TMTextGrid::HideEditorNoMove()
{
    AcceptTyped();
    CloseEditor();
}

void TMTextGrid::DiscardEditor()
{
    FAdrift ? CloseEditor() : FField->Discard();
    Refresh();
    FField->GetLine().selectAll();
}

bool TMTextGrid::GetExtendedEdition() const { return FField->GetListOpen(); }

void TMTextGrid::Spin(bool down)
{
    const int row = FEditRow, rows = GetRowCount();
    AcceptTyped();
    const TAlive alive(*this);
    const bool same = FEditRow == row && GetRowCount() >= rows;        // the typed number may have removed its row
    if (const auto event = same ? OnButtonClick : nullptr)
        event(this, FEditColumn, FEditRow, down);
    if (alive)
        Refresh();
}

void TMTextGrid::Moved()
{
    if (FAdrift || (FEditRow >= 0 && GetRow() == FEditRow && GetColumn() == FEditColumn))
        return PlaceEditor();                       // only the number of rows has changed
    HideEditorNoMove();
    if (const int column = PreferredColumn(GetColumn(), GetRow()); column != GetColumn())
        SetCell(column, GetRow());
    else
        OpenEditor();
}

void TMTextGrid::DoEnter()
{
    if (FEditRow < 0 && GetRowCount() > 0) {        // else it is back at a refused cell
        const int row = std::max(GetRow(), 0);
        SetCell(PreferredColumn(std::max(GetColumn(), 0), row), row);
    }
    OpenEditor();
    TMCustomGrid::DoEnter();
}
