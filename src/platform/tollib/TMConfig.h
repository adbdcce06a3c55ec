#pragma once
#include <memory>
#include <vector>

#include "rtl/Classes.h"
#include "rtl/Dates.h"

class TMCfgParam {
public:
    const AnsiString& GetName() const { return FName; }
    void SetName(const AnsiString& name);           // raises for an empty name
    const AnsiString& GetValue() const { return FValue; }
    void SetValue(const AnsiString& value) { FValue = value; }
    AnsiString GetAsString() const { return FValue; }
    void SetAsString(const AnsiString& value) { FValue = value; }
    int GetAsInteger() const;                       // raises when it is no number
    void SetAsInteger(int value);
    TDateTime GetAsDateTime() const;

    int ReadState = 0;                              // its readers write -1 for "nothing stored", 0 for "read"

    static AnsiString ValidateName(const AnsiString& name);   // without blanks around and control characters
    static bool IsTheSameName(const AnsiString& a, const AnsiString& b);

private:
    AnsiString FName, FValue;
};

class TMCfgParams {                                 // a parameter keeps its address until it is deleted
public:
    int GetCount() const { return static_cast<int>(FParams.size()); }
    TMCfgParam* GetParams(int i) const;
    TMCfgParam* Add();                              // last, with empty name and value
    void Delete(int i);
    void Clear() { FParams.clear(); }

private:
    std::vector<std::unique_ptr<TMCfgParam>> FParams;
};

// A named set of text parameters. One of the very name that is asked for goes before one in other letter case.
class TMConfig : public TComponent {
    RTL_CLASS(TMConfig, TComponent)
    explicit TMConfig(TComponent* owner = nullptr) : TComponent(owner) {}
    TMCfgParams Params;
    TMCfgParam* FindParam(const AnsiString& name) const;     // null when missing
    TMCfgParam* ParamByName(const AnsiString& name) const;   // raises when missing
    TMCfgParam& Param(const AnsiString& name);               // added at the end when missing
    AnsiString GetValue(const AnsiString& name) const;       // empty when missing
    void Forget();                                           // the values, not the parameters
};
