/*
 * Keeps settings as text under names and converts them when they are read as numbers or dates.
 * Names are cleaned on the way in and again when searched for, so stored and wanted names can be
 * compared directly. Lookups in TMConfig all go through FindParam and differ in what they do when
 * nothing is found.
 */
#include "tollib/TMConfig.h"

#include "rtl/Exceptions.h"
#include "tollib/TdtTools.h"

void TMCfgParam::SetName(const AnsiString& name)
{
    // Checked before it is stored, so a refused name leaves the old one in place.
    const AnsiString valid = ValidateName(name);
    if (valid.IsEmpty())
        throw Exception("Parametr musi mieć nazwę");
    FName = valid;
}

int TMCfgParam::GetAsInteger() const
{
    try {
        return ToInt(FValue);
    } catch (const EConvert& error) {
        throw EConvert("Parametr \"" + FName + "\": " + error.GetMessage());
    }
}

void TMCfgParam::SetAsInteger(int value) { FValue = ToText(value); }

TDateTime TMCfgParam::GetAsDateTime() const
{
    if (Trim(FValue).IsEmpty())
        return 0;
    TdtTools date;
    date.FromString(FValue, 13);
    return date.Value();
}

AnsiString TMCfgParam::ValidateName(const AnsiString& name)
{
    std::string bytes = name.Bytes();
    // The cast matters where char is signed: bytes from 0x80 up would be negative there and
    // letters beyond ASCII would be lost.
    std::erase_if(bytes, [](char c) { return static_cast<unsigned char>(c) < ' '; });
    return Trim(AnsiString::FromBytes(std::move(bytes)));
}

bool TMCfgParam::IsTheSameName(const AnsiString& a, const AnsiString& b)
{
    return AnsiCompareText(ValidateName(a), ValidateName(b)) == 0;
}

TMCfgParam* TMCfgParams::GetParams(int i) const
{
    if (i < 0 || i >= GetCount())
        throw EIndex(AnsiString("Brak parametru o numerze ") + ToText(i));
    return FParams[static_cast<size_t>(i)].get();
}

TMCfgParam* TMCfgParams::Add() { return FParams.emplace_back(std::make_unique<TMCfgParam>()).get(); }

void TMCfgParams::Delete(int i)
{
    GetParams(i);       // raises for a bad index
    FParams.erase(FParams.begin() + i);
}

// An exact match ends the search, while the first similar one is only kept in reserve. With "PORT"
// and "port" stored, "port" finds the second and "Port" the first.
TMCfgParam* TMConfig::FindParam(const AnsiString& name) const
{
    const AnsiString valid = TMCfgParam::ValidateName(name);
    TMCfgParam* similar = nullptr;
    for (int i = 0; i < Params.GetCount(); i++) {
        TMCfgParam* const param = Params.GetParams(i);
        if (param->GetName() == valid)
            return param;
        if (!similar && AnsiCompareText(param->GetName(), valid) == 0)
            similar = param;
    }
    return similar;
}

TMCfgParam* TMConfig::ParamByName(const AnsiString& name) const
{
    TMCfgParam* const param = FindParam(name);
    if (!param)
        throw Exception(AnsiString("Brak parametru \"") + name + "\"");
    return param;
}

TMCfgParam& TMConfig::Param(const AnsiString& name)
{
    TMCfgParam* param = FindParam(name);
    if (!param) {
        param = Params.Add();
        param->SetName(name);
    }
    return *param;
}

AnsiString TMConfig::GetValue(const AnsiString& name) const
{
    const TMCfgParam* const param = FindParam(name);
    return param ? param->GetValue() : AnsiString();
}

void TMConfig::Forget()
{
    for (int i = 0; i < Params.GetCount(); i++) {
        // The parameters stay in the list, so pointers to them remain good.
        Params.GetParams(i)->SetValue("");
        Params.GetParams(i)->ReadState = -1;
    }
}
