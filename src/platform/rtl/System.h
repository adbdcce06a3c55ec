#pragma once
#include "rtl/Classes.h"

inline namespace rtl {

namespace Services {
enum TState { Missing = 0, Stopped = 1, Starting = 2, Stopping = 3, Running = 4 };
int State(const AnsiString& name);                  // never raises, gives up after 2 seconds
void Names(TStringList& list);                      // the installed services
}

namespace Rights {
bool IsAdministrator();
}

// Passwords and keys that the set-up writes into secrets.txt beside the machine's registry; nothing is built in.
// The file has the registry's form without keys (doc/settings-files.md).
namespace Secrets {
AnsiString Get(const AnsiString& name);             // EFile when missing, empty or unreadable
AnsiString Protect(const AnsiString& text);         // a mark and hexadecimal digits; the empty text stays empty
AnsiString Unprotect(const AnsiString& text);       // a text without the mark comes back unchanged; unreadable: empty
}

}    // namespace rtl
