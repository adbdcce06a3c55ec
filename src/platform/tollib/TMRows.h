#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "tollib/TMParams.h"

// One column of rows held in memory: numbers as numbers, texts end to end. Null reads as 0 and as the empty text.
class TMColumn {
public:
    explicit TMColumn(const AnsiString& name = {}, TMFieldType type = ftText) : FName(name), FType(type) {}
    const AnsiString& GetName() const { return FName; }
    TMFieldType GetType() const { return FType; }
    size_t GetCount() const { return FNulls.size(); }

    // One of these for each row, as the type asks.
    void AddNull();
    void AddInteger(int64_t value);
    void AddFloat(double value);                        // also a date
    void AddText(std::string_view text);                // Windows-1250
    void Add(const TMParam& value);
    bool Takes(TMFieldType type);                       // a column without values yet takes any

    bool IsNull(size_t row) const { return FNulls[row]; }
    int64_t GetInteger(size_t row) const { return FLong.empty() ? FShort[row] : FLong[row]; }
    double GetFloat(size_t row) const { return FFloat[row]; }
    std::string_view GetText(size_t row) const;

    // The value in another form, as fields show it.
    AnsiString AsString(size_t row) const;
    int AsInteger(size_t row) const;                    // fractions are cut, values beyond 32 bits end at the limit
    double AsExtended(size_t row) const;
    TDateTime AsDateTime(size_t row) const;             // 0 when unreadable

    void ShrinkToFit();

private:
    AnsiString FName;
    TMFieldType FType;
    std::vector<bool> FNulls;
    std::vector<int32_t> FShort;                        // integers, until one needs more
    std::vector<int64_t> FLong;
    std::vector<double> FFloat;
    std::vector<uint32_t> FEnds;                        // of the texts in FTexts
    std::vector<char> FTexts;
};

// Rows held in memory, column by column.
using TMRows = std::vector<TMColumn>;

inline size_t RowCount(const TMRows& rows) { return rows.empty() ? 0 : rows.front().GetCount(); }

// Adds the parameters' values as a row, one column for each. False, and no row, when a value is of another type than
// those before it.
bool AddRow(TMRows& rows, const TMParams& params);
