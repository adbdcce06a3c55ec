#pragma once
#include "rtl/AnsiString.h"

// The right to write settings of the machine, and the window that says it is missing.
class TFmSLVDBNoUserPrivileges {
public:
    static void Pokaz(bool autostart);    // true: about programs that start with the system
    static bool IsRunAsAdmin();
    // Writes a value, reads it back and deletes it. Takes a fifth of a second.
    static bool CzyJestDostepDoLocalMachineSoftwareTolvar();
};
