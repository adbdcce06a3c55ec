/*
 * Runs a statement over a link and lets its rows be walked, sorted and searched through fields
 * that hold no values of their own. Open closes first, runs the statement, binds fields to columns
 * and stands on the first row. A field then reads its column from the result set, which has to
 * stand on the current row. Positions go through FOrder to the result set's row numbers, so
 * sorting moves no data. Close drops the rows, their order and the fields that came with the
 * columns.
 */
#include "tollib/TKMQuery.h"

#include <algorithm>
#include <numeric>

#include "rtl/Exceptions.h"
#include "tollib/TMConfig.h"
#include "tollib/TxTools.h"

void TMField::SetName(const AnsiString& name) { FName = ValidateName(name); }

bool TMField::HasName(const AnsiString& name) const { return IsTheSameName(FName, name); }

AnsiString TMField::ValidateName(const AnsiString& name) { return TMCfgParam::ValidateName(name); }

bool TMField::IsTheSameName(const AnsiString& a, const AnsiString& b) { return TMCfgParam::IsTheSameName(a, b); }

// Null without a column or without a current row. The getters turn that into null, 0 or empty
// text, so a field from Add can be read while the query is closed.
TMCustomResultSet* TMField::Row() const { return FColumn < 0 ? nullptr : FDataSet.CurrentRow(); }

bool TMField::GetIsNull() const
{
    TMCustomResultSet* const row = Row();
    return !row || row->IsValueNull(FColumn);
}

AnsiString TMField::GetAsString() const
{
    TMCustomResultSet* const row = Row();
    return row ? row->GetStringValue(FColumn) : AnsiString();
}

int TMField::GetAsInteger() const
{
    TMCustomResultSet* const row = Row();
    return row ? row->GetIntegerValue(FColumn) : 0;
}

double TMField::GetAsExtended() const
{
    TMCustomResultSet* const row = Row();
    return row ? row->GetExtendedValue(FColumn) : 0;
}

TDateTime TMField::GetAsDateTime() const
{
    TMCustomResultSet* const row = Row();
    return row ? row->GetDateTimeValue(FColumn) : 0;
}

AnsiString TMField::ToStringSQL(int limit) const
{
    return GetIsNull() ? "null" : FDataSet.Literal(GetAsString(), limit);
}

// Null is asked for first, since GetAsInteger gives 0 for it.
AnsiString TMField::ToIntegerSQL() const { return GetIsNull() ? "null" : ToText(GetAsInteger()); }

static auto HasName(const AnsiString& name)
{
    // Validated once for the whole search; the fields' own names went through ValidateName in
    // SetName.
    return [valid = TMField::ValidateName(name)](const std::unique_ptr<TMField>& field) {
        return AnsiCompareText(field->GetName(), valid) == 0;
    };
}

TMField* TMFields::GetFields(int i) const
{
    if (i < 0 || i >= GetCount())
        throw EIndex(AnsiString("Zapytanie nie ma pola o numerze ") + ToText(i));
    return FFields[static_cast<size_t>(i)].get();
}

TMField* TMFields::Add()
{
    TMField* const field = FFields.emplace_back(std::make_unique<TMField>(FDataSet)).get();
    field->FLasting = true;
    return field;
}

TMField* TMFields::Find(const AnsiString& name) const
{
    const auto found = std::find_if(FFields.begin(), FFields.end(), HasName(name));
    return found == FFields.end() ? nullptr : found->get();
}

// Goes in the order of the columns, so that FFields[i] is column i. Columns ID and NAME with added
// fields "name" and "extra" give a new ID (0), "name" (1) and then "extra", still at -1. A field
// once taken waits no longer, so a second column of the same name gets a field of its own, and
// Find returns the first.
void TMFields::TakeColumns(TMCustomResultSet& rows)
{
    std::vector<std::unique_ptr<TMField>> waiting = std::move(FFields);
    FFields.clear();
    for (int i = 0; i < rows.GetFieldCount(); i++) {
        const AnsiString name = rows.GetFieldNames(i);
        const auto taker = std::find_if(waiting.begin(), waiting.end(), HasName(name));
        if (taker != waiting.end()) {
            FFields.push_back(std::move(*taker));
            waiting.erase(taker);
        } else {
            TMField& field = *FFields.emplace_back(std::make_unique<TMField>(FDataSet));
            field.SetName(name);
            field.FType = rows.GetFieldTypes(i);
        }
        FFields.back()->FColumn = i;
    }
    std::move(waiting.begin(), waiting.end(), std::back_inserter(FFields));
}

void TMFields::DropColumns()
{
    // Pointers to these fields die here, and so with each Open too; those from Add stay good.
    std::erase_if(FFields, [](const auto& field) { return !field->FLasting; });
    for (const auto& field : FFields)
        field->FColumn = -1;
}

TMField* TMCustomDataSet::FindField(const AnsiString& name) const { return FFields.Find(name); }

TMField* TMCustomDataSet::FieldByName(const AnsiString& name) const
{
    if (TMField* const field = FindField(name))
        return field;
    throw Exception(AnsiString("Zapytanie nie ma pola \"") + name + "\"");
}

TKMQuery::TKMQuery(TComponent* owner) : TMCustomDataSet(owner) {}

TKMQuery::~TKMQuery() = default;

void TKMQuery::SetLink(TMCustomDBLink* link)
{
    Close();
    FLink = link;
}

void TKMQuery::Open()
{
    // If the statement raises, the query is left closed.
    Close();
    SetRows(RunStatement());
}

std::unique_ptr<TMCustomResultSet> TKMQuery::RunStatement()
{
    // Comes before the check of the link, as opening empty needs none.
    if (FOpenEmpty)
        return nullptr;
    if (!FLink)
        throw Exception("Zapytanie nie ma połączenia");
    std::unique_ptr<TMCustomResultSet> rows(FLink->CreateResultSet(this));
    rows->DoOpen(FSQL, &FParams);
    return rows;
}

void TKMQuery::SetRows(std::unique_ptr<TMCustomResultSet> rows)
{
    if (rows)
        FFields.TakeColumns(*rows);
    FRows = std::move(rows);
    FActive = true;
    First();
}

void TKMQuery::TakeRows(TKMQuery& other)
{
    // Taken out before Close, which would free the rows and clear the order.
    std::unique_ptr<TMCustomResultSet> rows = std::move(other.FRows);
    std::vector<int> order = std::move(other.FOrder);
    other.Close();
    Close();
    SetRows(std::move(rows));
    FOrder = std::move(order);
    // SetRows stood on row 0 as the rows came; in the new order position 0 may be another row.
    First();
}

void TKMQuery::Close()
{
    FFields.DropColumns();
    FRows.reset();
    FOrder = {};
    FPosition = -1;
    FActive = false;
    FEnd = true;
}

void TKMQuery::First()
{
    FEnd = GetCount() == 0;
    SetPosition(0);
}

void TKMQuery::Next()
{
    // On the last row the position stays and only FEnd changes, so the fields still read that row.
    if (FPosition + 1 < GetCount())
        SetPosition(FPosition + 1);
    else
        FEnd = true;
}

bool TKMQuery::GetEnd() const { return FEnd; }

int TKMQuery::GetCount() const { return FRows ? FRows->GetCount() : 0; }

int TKMQuery::GetPosition() const { return FPosition; }

void TKMQuery::SetPosition(int row)
{
    if (row < 0 || row >= GetCount())
        return;
    FPosition = row;
    FEnd = false;
    FRows->SetPosition(RowAt(row));
}

int TKMQuery::RowAt(int position) const
{
    // With FOrder {2, 0, 1} position 0 is row 2.
    return FOrder.empty() ? position : FOrder[static_cast<size_t>(position)];
}

TMCustomResultSet* TKMQuery::CurrentRow() const { return FPosition < 0 ? nullptr : FRows.get(); }

AnsiString TKMQuery::Literal(const AnsiString& text, int limit) const
{
    return FLink ? FLink->Literal(text, limit) : TxTools(text).ToDBField(limit);
}

// Moves the result set but not FPosition, so the caller has to bring the two together again.
TMDSCompareResult TKMQuery::CompareRow(int row)
{
    TMDSCompareResult result = crEqual;
    FRows->SetPosition(row);
    if (OnCompareCurrentValue)
        OnCompareCurrentValue(this, result);
    return result;
}

void TKMQuery::QuickSort()
{
    std::vector<int> order(static_cast<size_t>(GetCount()));
    std::iota(order.begin(), order.end(), 0);
    int remembered = -1;
    std::stable_sort(order.begin(), order.end(), [&](int row, int other) {
        // The key is remembered anew only when the right-hand row changes, which spares calls
        // while many rows meet the same one.
        if (remembered != other) {
            FRows->SetPosition(remembered = other);
            if (OnCacheCurrentValue)
                OnCacheCurrentValue(this);
        }
        return CompareRow(row) == crLess;
    });
    FOrder = std::move(order);
    First();
}

// Needs rows sorted by the same comparison, and finds the first that is not less than the key. For
// keys 10, 20, 20, 30 and 20 remembered, middle is 2, 1, 0 and low ends at 1. For 40 low ends at
// 4, so it stands on the last row and returns 1.
int TKMQuery::QuickFind()
{
    int low = 0;
    for (int high = GetCount(); low < high;) {
        const int middle = low + (high - low) / 2;
        if (CompareRow(RowAt(middle)) == crLess)
            low = middle + 1;
        else
            high = middle;
    }
    SetPosition(std::min(low, GetCount() - 1));
    return low < GetCount() && CompareRow(RowAt(low)) == crEqual ? 0 : 1;
}
