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

template <class T>
void TMColumn::Put(std::vector<T>& values, T value)
{
    if (value != T()) {
        values.resize(GetCount());
        values.push_back(value);
    }
    FNulls.push_back(false);
}

void TMColumn::AddInteger(int64_t value)
{
    const bool fits = value == static_cast<int32_t>(value);
    if (!fits && FLong.empty()) {
        FLong.assign(FShort.begin(), FShort.end());
        FShort = {};
    }
    if (fits && FLong.empty())
        Put(FShort, static_cast<int32_t>(value));
    else
        Put(FLong, value);
}

void TMColumn::AddFloat(double value) { Put(FFloat, value); }

void TMColumn::AddText(std::string_view text)
{
    if (FTexts.size() + text.size() > std::numeric_limits<uint32_t>::max())
        throw Exception(AnsiString("Za dużo danych w kolumnie ") + FName);
    if (!text.empty()) {
        FEnds.resize(GetCount(), static_cast<uint32_t>(FTexts.size()));
        FTexts.insert(FTexts.end(), text.begin(), text.end());
        FEnds.push_back(static_cast<uint32_t>(FTexts.size()));
    }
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

template <class TWork>
void TMColumn::ForEachStore(const TWork& work)
{
    work(FNulls);
    work(FShort);
    work(FLong);
    work(FFloat);
    work(FEnds);
    work(FTexts);
}

void TMColumn::SetRoom(size_t rows)
{
    const size_t count = std::max<size_t>(GetCount(), 1);
    ForEachStore([&](auto& values) {
        std::decay_t<decltype(values)> roomy;
        if (!values.empty())
            roomy.reserve(values.size() + rows * (values.size() / count + 1));
        roomy.insert(roomy.end(), values.begin(), values.end());
        values = std::move(roomy);
    });
}

TMColumn TMColumn::As(const AnsiString& name, TMFieldType type) &&
{
    TMColumn result(name, type);
    if (Takes(type)) {
        result = std::move(*this);
        result.FName = name;
        return result;
    }
    for (size_t row = 0; row < GetCount(); row++) {
        if (IsNull(row))
            result.AddNull();
        else if (type == ftText)
            result.AddText(AsString(row).Bytes());
        else if (type == ftInteger)
            result.AddInteger(AsInteger(row));
        else
            result.AddFloat(type == ftDateTime ? AsDateTime(row) : AsExtended(row));
    }
    return result;
}

void TMColumn::AddFrom(const TMColumn& other, size_t row)
{
    if (other.IsNull(row))
        AddNull();
    else if (FType == ftText)
        AddText(other.GetText(row));
    else if (FType == ftInteger)
        AddInteger(other.GetInteger(row));
    else
        AddFloat(other.GetFloat(row));
}

void TMColumn::TrimEnds()
{
    const auto trimmed = [&](size_t row) {
        const std::string_view text = GetText(row);
        return text.substr(0, text.find_last_not_of(' ') + 1);
    };
    size_t row = 0;
    while (row < GetCount() && trimmed(row).size() == GetText(row).size())
        row++;
    if (row == GetCount())
        return;
    TMColumn result(FName, FType);
    for (row = 0; row < GetCount(); row++)
        IsNull(row) ? result.AddNull() : result.AddText(trimmed(row));
    *this = std::move(result);
}

TMColumn TMColumn::Pick(const std::vector<uint32_t>& rows) const
{
    TMColumn result(FName, FType);
    for (const uint32_t row : rows)
        result.AddFrom(*this, row);
    return result;
}

bool tollib::AddRow(TMRows& rows, const TMParams& params)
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
