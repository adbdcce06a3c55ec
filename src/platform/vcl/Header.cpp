#include <QHeaderView>
#include <QStandardItemModel>
#include <cmath>

#include "rtl/Exceptions.h"
#include "vcl/Grid.h"
#include "vcl/Toolkit.h"

static QHeaderView& View(const TMHeader& header) { return *static_cast<QHeaderView*>(header.GetWidget()); }

void TMHeaderSection::SetText(const AnsiString& text)
{
    FText = text;
    View(FHeader).model()->setHeaderData(FColumn, Qt::Horizontal, ToQt(text));
}

int TMHeaderSection::GetWidth() const { return static_cast<int>(std::lround(FWidth)); }

void TMHeaderSection::SetWidth(int width)
{
    if (width != GetWidth())
        FWidth = std::max<double>(width, FMinWidth);
    FHeader.ShowColumns();
}

bool TMHeaderSection::GetActive() const { return !View(FHeader).isSectionHidden(FColumn); }

void TMHeaderSection::SetActive(bool active)
{
    View(FHeader).setSectionHidden(FColumn, !active);
    FHeader.ShowColumns();
}

int TMHeaderSection::GetIndex() const { return View(FHeader).visualIndex(FColumn); }

void TMHeaderSection::SetIndex(int index)
{
    View(FHeader).moveSection(GetIndex(), std::clamp(index, 0, FHeader.GetSectionCount() - 1));
    FHeader.ShowColumns();
}

static QHeaderView* NewView()
{
    auto* view = new QHeaderView(Qt::Horizontal);
    view->setModel(new QStandardItemModel(view));
    view->setSectionsMovable(true);
    view->setHighlightSections(false);
    view->setMinimumSectionSize(1);
    view->setDefaultAlignment(Qt::AlignCenter);
    view->setFocusPolicy(Qt::NoFocus);
    return view;
}

TMHeader::TMHeader(TComponent* owner, TWinControl* parent) : TWinControl(owner, parent, NewView())
{
    QObject::connect(&View(*this), &QHeaderView::sectionResized, [this](int column, int, int width) {
        if (width > 0 && column < GetSectionCount())
            FSections[static_cast<size_t>(column)]->SetWidth(width);
    });
    QObject::connect(&View(*this), &QHeaderView::sectionMoved, [this] { ShowColumns(); });
}

TMHeader::~TMHeader()
{
    if (FGrid)
        FGrid->SetHeader(nullptr);
}

TMHeaderSection& TMHeader::Add(const AnsiString& name, const AnsiString& text, int width, int minWidth)
{
    const int column = GetSectionCount();
    auto& section = *FSections.emplace_back(new TMHeaderSection(*this, column, name, minWidth));
    View(*this).model()->insertColumn(column);
    section.SetText(text);
    section.SetWidth(width);
    return section;
}

TMHeaderSection& TMHeader::GetSections(int index) const
{
    if (index < 0 || index >= GetSectionCount())
        throw EIndex(AnsiString("Brak kolumny numer ") + ToText(index));
    return *FSections[static_cast<size_t>(View(*this).logicalIndex(index))];
}

TMHeaderSection* TMHeader::FindSection(const AnsiString& name) const
{
    for (const auto& section : FSections)
        if (AnsiCompareText(section->GetName(), name) == 0)
            return section.get();
    return nullptr;
}

// The widths on the screen, and the columns of the grid below.
void TMHeader::ShowColumns()
{
    {
        const QSignalBlocker quiet(&View(*this));
        for (const auto& section : FSections)
            if (section->GetActive())
                View(*this).resizeSection(section->FColumn, section->GetWidth());
    }
    View(*this).viewport()->update();
    if (FGrid)
        FGrid->TakeColumns();
}

void TMHeader::SetSectionBorderColor(TColor color)
{
    QPalette palette = W->palette();
    palette.setColor(QPalette::Mid, ToQt(color));
    W->setPalette(palette);
}

void TMHeader::Scale(double factor)
{
    for (const auto& section : FSections) {
        section->FWidth *= factor;
        section->FMinWidth *= factor;
    }
    TWinControl::Scale(factor);
    ShowColumns();
}
