#pragma once
#include <sys/types.h>
#include <vector>

#include "rtl/AnsiString.h"

inline namespace rtl {

// Starts a program as Process::Start does; the caller then waits for it. With an output descriptor its output goes
// there and its error messages nowhere.
pid_t Spawn(const std::vector<AnsiString>& words, int output = -1);
int WaitFor(pid_t process, bool* killed = nullptr);    // the exit code as Process gives it

}    // namespace rtl
