#pragma once
#include <functional>
#include <memory>

#include "rtl/Classes.h"
#include "rtl/Dates.h"

enum TRegistryRoot { HKEY_CURRENT_USER, HKEY_LOCAL_MACHINE };

enum TRegDataType { rdUnknown = 0, rdString = 1, rdExpandString = 2, rdInteger = 3, rdBinary = 4 };

inline namespace rtl {
class THive;
struct TRegValue;
}

struct TRegKeyInfo {
    int NumSubKeys = 0, MaxSubKeyLen = 0;
    int NumValues = 0, MaxValueLen = 0;
};

inline namespace rtl {

// For one scope this thread reads each file as it stood at its first look, whatever other programs save meanwhile.
class TRegistrySnapshot {
public:
    TRegistrySnapshot();
    ~TRegistrySnapshot();
    TRegistrySnapshot(const TRegistrySnapshot&) = delete;
    TRegistrySnapshot& operator=(const TRegistrySnapshot&) = delete;

    struct THives;

private:
    std::unique_ptr<THives> FHives;                 // null inside another one, to which it then belongs
};

// What this thread changes in one scope belongs together: other programs see all of it or nothing, even when this one is
// killed. From the first key that is opened for writing they wait with their own changes, so whatever the new values
// depend on is read behind it. Inside another transaction it is a part of that.
class TRegistryTransaction {
public:
    TRegistryTransaction();
    ~TRegistryTransaction();                        // undone unless Commit was reached
    TRegistryTransaction(const TRegistryTransaction&) = delete;
    TRegistryTransaction& operator=(const TRegistryTransaction&) = delete;
    void Commit();                                  // ERegistry when a file cannot be written

    struct TFiles;

private:
    std::unique_ptr<TFiles> FFiles;                 // null inside another one
    std::shared_ptr<const THive> FBefore[2];        // what that one had changed so far
    bool FCommitted = false;
};

}    // namespace rtl

// Settings of the machine and of the user, each in one readable file that any process may write at any time.
// Paths use "\". Names are found in any letter case and keep the case in which they were made.
class TRegistry : public TObject {
    RTL_CLASS(TRegistry, TObject)
    TRegistryRoot RootKey = HKEY_CURRENT_USER;
    unsigned Access = 0xF003F;                      // bits 2 or 4 ask for writing

    bool OpenKey(const AnsiString& path, bool create);   // false when missing or not to be written
    bool OpenKeyReadOnly(const AnsiString& path);
    void CloseKey();
    bool KeyExists(const AnsiString& path) const;
    bool DeleteKey(const AnsiString& path);         // with its subkeys; true when it was there

    void GetKeyNames(TStringList& list) const;      // direct subkeys in the order of AnsiCompareText
    void GetValueNames(TStringList& list) const;
    bool ValueExists(const AnsiString& name) const;
    bool DeleteValue(const AnsiString& name);
    TRegDataType GetDataType(const AnsiString& name) const;
    bool GetKeyInfo(TRegKeyInfo& info) const;
    const void* GetCurrentKey() const;              // not null while a key is open

    // Missing, or of another type: ERegistry.
    AnsiString ReadString(const AnsiString& name) const;
    int ReadInteger(const AnsiString& name) const;
    bool ReadBool(const AnsiString& name) const;
    double ReadFloat(const AnsiString& name) const;

    // One write replaces value and type. No key open, or no right: ERegistry.
    void WriteString(const AnsiString& name, const AnsiString& value);
    void WriteExpandString(const AnsiString& name, const AnsiString& value);
    void WriteInteger(const AnsiString& name, int value);
    void WriteBool(const AnsiString& name, bool value);
    void WriteFloat(const AnsiString& name, double value);

private:
    TRegValue Value(const AnsiString& name) const;
    AnsiString Read(const AnsiString& name, bool (*fits)(TRegDataType type)) const;
    void Change(const std::function<void(THive&)>& change);
    void Write(const AnsiString& name, TRegDataType type, const AnsiString& data);

    AnsiString FPath;                               // of the open key, without a leading "\"
    TRegistryRoot FRoot = HKEY_CURRENT_USER;
    bool FOpen = false, FMayWrite = false;
};
