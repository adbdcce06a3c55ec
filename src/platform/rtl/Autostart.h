#pragma once
#include "rtl/AnsiString.h"

inline namespace rtl {

// Programs that start with the desktop of every user of this machine.
namespace Autostart {
// Enters the program, or removes it when the path is empty. The name is that of the entry's file. Raises
// EMWin32LastError when that is refused.
void Set(const AnsiString& name, const AnsiString& title, const AnsiString& program);
}

}    // namespace rtl
