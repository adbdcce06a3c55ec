#pragma once
#include <functional>

#include "rtl/AnsiString.h"

inline namespace slvdb {

// The right to write settings of the machine.
struct TPrawoZapisu {
    // Writes a value, reads it back and deletes it. Takes a fifth of a second.
    static bool Sprawdz();
    // Says that it is missing; true: about programs that start with the system.
    static void ZglosBrak(bool autostart);
    static std::function<void(const AnsiString& tytul)> OnBrak;    // the window that says so; empty: a plain message
};

}    // namespace slvdb
