#pragma once
#include "rtl/Program.h"

inline namespace slvdb {

// Starts another program and waits for its end. While this one is active, the other's window comes to the front.
Process UruchomIZaczekaj(const std::vector<AnsiString>& slowa);

}    // namespace slvdb
