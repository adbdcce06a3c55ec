#pragma once
#include <functional>
#include <memory>
#include <string>

#include "rtl/Hive.h"

// The registry's files. Any process reads and writes them at any time.
inline namespace rtl {
namespace HiveFile {
std::string Folder(TRegistryRoot root);    // UTF-8

// As the file stands now, or as this thread's transaction or snapshot has it; a fresh hive when there is none yet.
// A user's file that cannot be read gives null, for programs work without it. Without the machine's they don't: ERegistry.
std::shared_ptr<const THive> Load(TRegistryRoot root);

bool MayChange(TRegistryRoot root);        // errno tells why not
void RequireChange(TRegistryRoot root);    // ERegistry with the reason
// In a transaction: no other process changes the hive until its end. ERegistry when another one keeps it too long.
void BeginChange(TRegistryRoot root);
bool IsChanging(TRegistryRoot root);       // has this thread's transaction begun to?
void Change(TRegistryRoot root, const std::function<void(THive&)>& change);    // a transaction, or part of the open one

// Any other file of the same form; null when it is missing or cannot be read.
std::shared_ptr<const THive> Read(const std::string& file);
}
}
