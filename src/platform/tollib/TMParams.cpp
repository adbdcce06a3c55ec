#include "tollib/TMParams.h"

#include "rtl/Exceptions.h"
#include "tollib/TMRows.h"

AnsiString TMParam::GetText() const
{
    TMColumn column(FName, FType);
    column.Add(*this);
    return column.AsString(0);
}

TMParam* TMParams::GetParams(int i) const
{
    if (i < 0 || i >= GetCount())
        throw EIndex(AnsiString("Brak parametru zapytania nr ") + ToText(i));
    return FParams[static_cast<size_t>(i)].get();
}

TMParam* TMParams::Add(const AnsiString& name)
{
    if (TMParam* param = Find(name))
        return param;
    FParams.push_back(std::make_unique<TMParam>(name));
    return FParams.back().get();
}

TMParam* TMParams::Find(const AnsiString& name) const
{
    for (const auto& param : FParams)
        if (AnsiCompareText(param->GetName(), name) == 0)
            return param.get();
    return nullptr;
}

TMParam* TMParams::ByName(const AnsiString& name) const
{
    if (TMParam* param = Find(name))
        return param;
    throw Exception(AnsiString("Brak parametru zapytania: ") + name);
}
