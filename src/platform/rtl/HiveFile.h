#pragma once
#include <functional>
#include <memory>
#include <string>

#include "rtl/Hive.h"

// The registry's files. Any process reads and writes them at any time.
inline namespace rtl {
namespace HiveFile {
std::string Folder(TRegistryRoot root);    // UTF-8

// As the file stands now, a fresh hive when there is none yet. Null when it cannot be read.
std::shared_ptr<const THive> Load(TRegistryRoot root);

bool MayChange(TRegistryRoot root);
// Changes the hive while no other process does, and replaces its file whole. ERegistry when that fails.
void Change(TRegistryRoot root, const std::function<void(THive&)>& change);

// Any other file of the same form; null when it is missing or cannot be read.
std::shared_ptr<const THive> Read(const std::string& file);
}
}
