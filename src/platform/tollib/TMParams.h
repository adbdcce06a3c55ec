#pragma once
#include <memory>
#include <vector>

#include "rtl/Classes.h"
#include "rtl/Dates.h"

enum TMFieldType { ftText = 0, ftInteger = 1, ftFloat = 2, ftExtended = 3, ftDateTime = 4 };

class TMParam {
public:
    explicit TMParam(const AnsiString& name) : FName(name) {}
    int GetKind() const { return FKind; }           // 1 input, 3 input and output
    TMFieldType GetType() const { return FType; }
    const AnsiString& GetName() const { return FName; }
    bool GetIsNull() const { return FNull; }
    AnsiString GetText() const;

    void SetNull(TMFieldType type) { Set(type, true); }
    void SetAsInteger(int value) { Set(ftInteger).FInteger = value; }
    void SetAsString(const AnsiString& value) { Set(ftText).FString = value; }
    void SetAsFloat(double value) { Set(ftFloat).FFloat = value; }
    void SetAsDateTime(TDateTime value) { Set(ftDateTime).FFloat = value; }
    void SetAsPointer(const void* record) { FPointer = record; }   // the address of a record, for links over memory
    const void* GetAsPointer() const { return FPointer; }
    void SetOption(int) {}                          // no effect

    const AnsiString& GetString() const { return FString; }    // each only as the type says
    int GetInteger() const { return FInteger; }
    double GetFloat() const { return FFloat; }      // also a date

private:
    TMParam& Set(TMFieldType type, bool null = false)
    {
        FType = type;
        FNull = null;
        return *this;
    }

    AnsiString FName, FString;
    int FKind = 1;
    TMFieldType FType = ftText;
    bool FNull = true;
    int FInteger = 0;
    double FFloat = 0;
    const void* FPointer = nullptr;
};

// Parameters of a statement, written ":Name" in it.
class TMParams {
public:
    int GetCount() const { return static_cast<int>(FParams.size()); }
    TMParam* GetParams(int i) const;
    TMParam* Add(const AnsiString& name);           // one that is there already is given as it stands
    TMParam* Find(const AnsiString& name) const;    // null when missing
    TMParam* ByName(const AnsiString& name) const;  // raises when missing
    void Clear() { FParams.clear(); }

private:
    std::vector<std::unique_ptr<TMParam>> FParams;
};
