#pragma once
#include "rtl/AnsiString.h"

inline namespace slvdb {

// What an event-log entry says to a person: the name of its action or, as the caption, its own text (wpis) with a few
// words before it; many actions have no caption. A code that is not known has an empty caption, and the name
// "Nieznany kod operacji" or, on request, an empty one.
AnsiString SLVOpisAkcji(int kod, AnsiString wpis, bool podpis, bool pustyGdyBrak);

}    // namespace slvdb
