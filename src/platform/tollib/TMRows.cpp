#include "tollib/TMRows.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "rtl/Exceptions.h"
#include "tollib/TdtTools.h"
#include "tollib/TxfTools.h"

void TMColumn::AddNull()
{
    switch (FType) {
    case ftText: AddText({}); break;
    case ftInteger: AddInteger(0); break;
    default: AddFloat(0);
    }
    FNulls.back() = true;
}

void TMColumn::AddInteger(int64_t value)
{
    const bool fits = value == static_cast<int32_t>(value);
    if (!fits && FLong.empty()) {
        FLong.assign(FShort.begin(), FShort.end());
        FShort = {};
        FLong.push_back(value);
    } else if (!FLong.empty()) {
        FLong.push_back(value);
    } else {
        FShort.push_back(static_cast<int32_t>(value));
    }
    FNulls.push_back(false);
}

void TMColumn::AddFloat(double value)
{
    FFloat.push_back(value);
    FNulls.push_back(false);
}

void TMColumn::AddText(std::string_view text)
{
    if (FTexts.size() + text.size() > std::numeric_limits<uint32_t>::max())
        throw Exception(AnsiString("Za dużo danych w kolumnie ") + FName);
    FTexts.insert(FTexts.end(), text.begin(), text.end());
    FEnds.push_back(static_cast<uint32_t>(FTexts.size()));
    FNulls.push_back(false);
}

void TMColumn::Add(const TMParam& value)
{
    if (value.GetIsNull())
        AddNull();
    else if (FType == ftText)
        AddText(value.GetString().Bytes());
    else if (FType == ftInteger)
        AddInteger(value.GetInteger());
    else
        AddFloat(value.GetFloat());
}

bool TMColumn::Takes(TMFieldType type)
{
    if (type == FType)
        return true;
    if (std::find(FNulls.begin(), FNulls.end(), false) != FNulls.end())
        return false;
    TMColumn other(FName, type);
    for (size_t row = 0; row < GetCount(); row++)
        other.AddNull();
    *this = std::move(other);
    return true;
}

std::string_view TMColumn::GetText(size_t row) const
{
    const size_t begin = row ? FEnds[row - 1] : 0;
    return {FTexts.data() + begin, FEnds[row] - begin};
}

AnsiString TMColumn::AsString(size_t row) const
{
    if (IsNull(row))
        return {};
    switch (FType) {
    case ftText: return AnsiString::FromBytes(std::string(GetText(row)));
    case ftInteger: return ToText(GetInteger(row));
    case ftDateTime: return TdtTools(GetFloat(row)).ToString(7);
    default: return TxfTools(GetFloat(row)).ToString(1, 10);
    }
}

int TMColumn::AsInteger(size_t row) const
{
    constexpr double low = std::numeric_limits<int>::min(), high = std::numeric_limits<int>::max();
    const double value = AsExtended(row);
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp(value, low, high));
}

double TMColumn::AsExtended(size_t row) const
{
    if (FType == ftInteger)
        return static_cast<double>(GetInteger(row));
    if (FType != ftText)
        return GetFloat(row);
    TxfTools number;
    number.FromDBField(AsString(row));
    return number.Value();
}

TDateTime TMColumn::AsDateTime(size_t row) const
{
    if (FType != ftText)
        return AsExtended(row);
    try {
        TdtTools date;
        date.FromString(AsString(row), 7);
        return date.Value();
    } catch (const EConvert&) {
        return 0;
    }
}

void TMColumn::ShrinkToFit()
{
    FNulls.shrink_to_fit();
    FShort.shrink_to_fit();
    FLong.shrink_to_fit();
    FFloat.shrink_to_fit();
    FEnds.shrink_to_fit();
    FTexts.shrink_to_fit();
}

bool AddRow(TMRows& rows, const TMParams& params)
{
    const size_t count = static_cast<size_t>(params.GetCount());
    for (size_t i = 0; i < count; i++) {
        const TMParam& param = *params.GetParams(static_cast<int>(i));
        if (rows.size() == i)
            rows.emplace_back(param.GetName(), param.GetType());
        if (!param.GetIsNull() && !rows[i].Takes(param.GetType()))
            return false;
    }
    for (size_t i = 0; i < count; i++)
        rows[i].Add(*params.GetParams(static_cast<int>(i)));
    return true;
}
