#pragma once
#include <string>

#include "rtl/Classes.h"
#include "rtl/Dates.h"

// Files and folders. Paths may use "\" or "/"; what these functions hand out uses "\".
// Failures raise EMWin32LastError with CopyFile, MoveFile, DeleteFile or SetCurrentDirectory.
inline namespace rtl {
namespace Files {
// For the system and for other programs: UTF-8 with "/". Raises for a drive letter, in the name of the failed operation.
std::string Native(const AnsiString& path, const AnsiString& call = "GetFullPathName");
AnsiString FromNative(std::string_view path);       // back, with "\"
bool Exists(const AnsiString& path);                // a file, not a folder; this and the next three never raise
bool FolderExists(const AnsiString& path);
TDateTime Time(const AnsiString& path);             // last change in local time, 0 when unknown
bool MayWrite(const AnsiString& folder);
bool IsLocked(const AnsiString& path);              // another program has taken it for itself, as TMLogfile does
void Find(const AnsiString& pattern, TStringList& paths);   // "*" and "?" in the last part, any letter case; sorted
void Copy(const AnsiString& from, const AnsiString& to);    // replaces the target
void Move(const AnsiString& from, const AnsiString& to);    // never replaces
void Remove(const AnsiString& path);
void ClearReadOnly(const AnsiString& path);
void SetCurrentFolder(const AnsiString& path);
}
}
