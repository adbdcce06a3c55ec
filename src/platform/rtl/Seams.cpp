#include "rtl/Seams.h"

inline namespace rtl {
namespace Seams {
std::function<TDateTime()> Now;
std::function<uint32_t()> Ticks;
std::function<void(int)> Pause;
std::function<void(bool)> ThreadChanged;

std::string MachineFolder;
std::string UserFolder;
std::string AutostartFolder;
bool MachineReadOnly = false;

std::function<AnsiString()> ProgramPath;
std::function<void(int&, int&)> ScreenSize;
std::function<void*()> ForegroundWindow;
std::function<void(uint32_t)> BringToFront;
std::function<void(bool)> BusyCursor;
std::function<void()> DropInput;

std::function<int(const AnsiString&)> ServiceState;
std::function<void(TStringList&)> ServiceNames;
std::function<bool()> IsAdministrator;
std::function<AnsiString(const AnsiString&)> Secret;
std::function<AnsiString(const AnsiString&)> Protect, Unprotect;

std::function<bool(const Exception&)> ShowException;
}
}
