// What every test includes: the test framework and texts shown readably.
#pragma once
#include <gtest/gtest.h>

#include <ostream>

#include "rtl/AnsiString.h"

inline void PrintTo(const AnsiString& text, std::ostream* out) { *out << '"' << text.Utf8() << '"'; }
