#include "rtl/Registry.h"

#include <algorithm>
#include <cstring>

#include "rtl/Exceptions.h"
#include "rtl/HiveFile.h"

namespace {

constexpr unsigned writingBits = 2 | 4;

// Callers join the parts of a path themselves, so a "\" may stand at either end or twice.
AnsiString Normal(const AnsiString& path)
{
    std::string normal;
    for (const char c : path.Bytes())
        if (c != '\\' || (!normal.empty() && normal.back() != '\\'))
            normal += c;
    if (normal.ends_with('\\'))
        normal.pop_back();
    return AnsiString::FromBytes(std::move(normal));
}

bool IsText(TRegDataType type) { return type == rdString || type == rdExpandString; }
bool IsInteger(TRegDataType type) { return type == rdInteger; }
bool IsBinary(TRegDataType type) { return type == rdBinary; }

int LongestOf(const TStringList& names)
{
    int longest = 0;
    for (const AnsiString& name : names)
        longest = std::max(longest, name.Length());
    return longest;
}

}

bool TRegistry::OpenKey(const AnsiString& path, bool create)
{
    const bool writing = Access & writingBits;
    if (writing && !HiveFile::MayChange(RootKey)) {
        CloseKey();
        return false;
    }
    if (writing)
        HiveFile::BeginChange(RootKey);
    if (create && !KeyExists(path) && HiveFile::MayChange(RootKey))
        HiveFile::Change(RootKey, [&](THive& hive) { hive.Make(Normal(path)); });
    FMayWrite = OpenKeyReadOnly(path) && writing;
    return FOpen;
}

bool TRegistry::OpenKeyReadOnly(const AnsiString& path)
{
    FRoot = RootKey;
    FPath = Normal(path);
    FMayWrite = false;
    FOpen = KeyExists(path);
    return FOpen;
}

void TRegistry::CloseKey() { FOpen = FMayWrite = false; }

bool TRegistry::KeyExists(const AnsiString& path) const
{
    const auto hive = HiveFile::Load(RootKey);
    return hive && hive->Contains(Normal(path));
}

bool TRegistry::DeleteKey(const AnsiString& path)
{
    if (Normal(path).IsEmpty())
        throw ERegistry("Nie można usunąć głównego klucza ustawień");
    if (!KeyExists(path))
        return false;
    HiveFile::RequireChange(RootKey);
    bool deleted = false;
    HiveFile::Change(RootKey, [&](THive& hive) { deleted = hive.Delete(Normal(path)); });
    return deleted;
}

void TRegistry::GetKeyNames(TStringList& list) const
{
    list.Clear();
    if (const auto hive = HiveFile::Load(FRoot); FOpen && hive)
        hive->GetKeyNames(FPath, list);
}

void TRegistry::GetValueNames(TStringList& list) const
{
    list.Clear();
    if (const auto hive = HiveFile::Load(FRoot); FOpen && hive)
        hive->GetValueNames(FPath, list);
}

bool TRegistry::ValueExists(const AnsiString& name) const { return GetDataType(name) != rdUnknown; }

bool TRegistry::DeleteValue(const AnsiString& name)
{
    bool deleted = false;
    Change([&](THive& hive) { deleted = hive.DeleteValue(FPath, name); });
    return deleted;
}

TRegDataType TRegistry::GetDataType(const AnsiString& name) const { return Value(name).Type; }

bool TRegistry::GetKeyInfo(TRegKeyInfo& info) const
{
    TStringList keys, values;
    GetKeyNames(keys);
    GetValueNames(values);
    if (FOpen)
        info = {keys.GetCount(), LongestOf(keys), values.GetCount(), LongestOf(values)};
    return FOpen;
}

const void* TRegistry::GetCurrentKey() const { return FOpen ? this : nullptr; }

TRegValue TRegistry::Value(const AnsiString& name) const
{
    const auto hive = HiveFile::Load(FRoot);
    return FOpen && hive ? hive->Value(FPath, name) : TRegValue();
}

AnsiString TRegistry::Read(const AnsiString& name, bool (*fits)(TRegDataType)) const
{
    const TRegValue value = Value(name);
    if (!fits(value.Type))
        throw ERegistry(AnsiString(value.Type == rdUnknown ? "Brak wartości \"" : "Inny typ wartości \"") + name +
                        "\" w kluczu ustawień " + FPath);
    return value.Data;
}

AnsiString TRegistry::ReadString(const AnsiString& name) const { return Read(name, IsText); }

int TRegistry::ReadInteger(const AnsiString& name) const { return ToInt(Read(name, IsInteger)); }

bool TRegistry::ReadBool(const AnsiString& name) const { return ReadInteger(name) != 0; }

double TRegistry::ReadFloat(const AnsiString& name) const
{
    const AnsiString bytes = Read(name, IsBinary);
    double value = 0;
    if (bytes.Length() != sizeof value)
        throw ERegistry(AnsiString("Wartość \"") + name + "\" w kluczu ustawień " + FPath + " nie jest liczbą");
    std::memcpy(&value, bytes.Bytes().data(), sizeof value);
    return value;
}

void TRegistry::Change(const std::function<void(THive&)>& change)
{
    if (!FOpen)
        HiveFile::RequireChange(RootKey);    // the likely reason why it is not
    if (!FOpen || !FMayWrite)
        throw ERegistry(FOpen ? AnsiString("Brak prawa zapisu w kluczu ustawień ") + FPath
                              : AnsiString("Żaden klucz ustawień nie jest otwarty"));
    HiveFile::Change(FRoot, [&](THive& hive) {
        if (!hive.Contains(FPath))
            throw ERegistry(AnsiString("Klucz ustawień został usunięty: ") + FPath);
        change(hive);
    });
}

void TRegistry::Write(const AnsiString& name, TRegDataType type, const AnsiString& data)
{
    Change([&](THive& hive) { hive.SetValue(FPath, name, {type, data}); });
}

void TRegistry::WriteString(const AnsiString& name, const AnsiString& value) { Write(name, rdString, value); }

void TRegistry::WriteExpandString(const AnsiString& name, const AnsiString& value)
{
    Write(name, rdExpandString, value);
}

void TRegistry::WriteInteger(const AnsiString& name, int value) { Write(name, rdInteger, ToText(value)); }

void TRegistry::WriteBool(const AnsiString& name, bool value) { WriteInteger(name, value); }

void TRegistry::WriteFloat(const AnsiString& name, double value)
{
    Write(name, rdBinary, AnsiString::FromBytes(&value, sizeof value));
}
