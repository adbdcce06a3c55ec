#pragma once
#include <string>

#include "rtl/Descriptor.h"

// A new file that is written beside an old one and takes its place by a rename when it is complete. So a full disk or a
// crash harms nothing, and programs keep the old file that they have open. What was not renamed is removed.
struct TFreshFile {
    explicit TFreshFile(const std::string& old);    // the owner stays the same
    ~TFreshFile();                                  // leaves errno alone
    TFreshFile(const TFreshFile&) = delete;
    TFreshFile& operator=(const TFreshFile&) = delete;

    std::string Path;
    TDescriptor Descriptor;     // -1 when refused; errno tells why
};
