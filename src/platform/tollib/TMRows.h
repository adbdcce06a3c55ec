#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "tollib/TMParams.h"

inline namespace tollib {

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
    int64_t GetInteger(size_t row) const { return FLong.empty() ? At(FShort, row) : At(FLong, row); }
    double GetFloat(size_t row) const { return At(FFloat, row); }
    std::string_view GetText(size_t row) const
    {
        const size_t begin = row ? End(row - 1) : 0;
        return {FTexts.data() + begin, End(row) - begin};
    }

    // The value in another form, as fields show it.
    AnsiString AsString(size_t row) const;
    int AsInteger(size_t row) const;                    // fractions are cut, values beyond 32 bits end at the limit
    double AsExtended(size_t row) const;
    TDateTime AsDateTime(size_t row) const;             // 0 when unreadable

    void SetRoom(size_t rows);                          // for that many more of average size; other room goes
    void ShrinkToFit() { SetRoom(0); }

    // Rows of this column as one of that name and type. A whole column of the same type is taken over, not copied.
    TMColumn As(const AnsiString& name, TMFieldType type) &&;
    TMColumn Pick(const std::vector<uint32_t>& rows) const;                 // in that order
    void AddFrom(const TMColumn& other, size_t row);    // of the same type
    void TrimEnds();                                    // takes the blanks behind its texts away

private:
    // What stands behind the last value that is not 0 or empty takes no place: many columns hold little or nothing.
    template <class T>
    static T At(const std::vector<T>& values, size_t row) { return row < values.size() ? values[row] : T(); }
    template <class T>
    void Put(std::vector<T>& values, T value);
    template <class TWork>
    void ForEachStore(const TWork& work);
    size_t End(size_t row) const { return row < FEnds.size() ? FEnds[row] : FTexts.size(); }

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

}    // namespace tollib
