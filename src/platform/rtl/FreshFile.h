#pragma once
#include <string>
#include <string_view>

#include "rtl/Descriptor.h"

inline namespace rtl {

// A new file that is written beside an old one and takes its place by a rename when it is complete. So a full disk or a
// crash harms nothing, and programs keep the old file that they have open. What was not renamed is removed: by the
// destructor, or, when the program was killed, by the next one that writes the same file, after a day by any in the folder.
struct TFreshFile {
    explicit TFreshFile(const std::string& old);    // the owner stays the same
    ~TFreshFile();                                  // leaves errno alone
    TFreshFile(const TFreshFile&) = delete;
    TFreshFile& operator=(const TFreshFile&) = delete;

    std::string Path;
    TDescriptor Descriptor;     // -1 when refused; errno tells why
};

bool WriteAll(int descriptor, std::string_view bytes);      // false, and errno, when refused
// Makes sure that a file renamed into this one's place survives a power cut. False when the disk failed.
bool FlushFolderOf(const std::string& file);

}    // namespace rtl
