/*
 * Answers a query's questions about names, types and values from columns held in memory, so going
 * to a row only sets an index. Each value is converted by its column when asked for, at the row
 * set last.
 */
#pragma once
#include "tollib/TKMQuery.h"
#include "tollib/TMRows.h"

inline namespace tollib {

// Rows that a query holds in memory, column by column.
class TMColumnRows : public TMCustomResultSet {
    RTL_CLASS(TMColumnRows, TMCustomResultSet)
    using TMCustomResultSet::TMCustomResultSet;

    int GetFieldCount() override { return static_cast<int>(FRows.size()); }
    int GetPosition() override { return static_cast<int>(FRow); }
    // Not checked here: the row has to exist, as TKMQuery::SetPosition makes sure before it calls.
    void SetPosition(int row) override { FRow = static_cast<size_t>(row); }
    int GetCount() override { return static_cast<int>(RowCount(FRows)); }
    bool GetCountKnown() override { return true; }
    bool GetIsEmpty() override { return GetCount() == 0; }
    AnsiString GetFieldNames(int i) override { return Column(i).GetName(); }
    TMFieldType GetFieldTypes(int i) override { return Column(i).GetType(); }
    // Runs nothing; FRows has to be filled by a derived class or through GetRows.
    void DoOpen(const AnsiString&, TMParams*) override {}
    bool IsValueNull(int i) override { return Column(i).IsNull(FRow); }
    AnsiString GetStringValue(int i) override { return Column(i).AsString(FRow); }
    int GetIntegerValue(int i) override { return Column(i).AsInteger(FRow); }
    double GetFloatValue(int i) override { return Column(i).AsExtended(FRow); }
    double GetExtendedValue(int i) override { return Column(i).AsExtended(FRow); }
    TDateTime GetDateTimeValue(int i) override { return Column(i).AsDateTime(FRow); }
    // Points into this object, so it is good only until the query frees its result set.
    TMRows* GetRows() override { return &FRows; }

protected:
    const TMColumn& Column(int i) const { return FRows[static_cast<size_t>(i)]; }

    TMRows FRows;
    size_t FRow = 0;
};

}    // namespace tollib
