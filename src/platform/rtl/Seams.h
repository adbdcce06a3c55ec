#pragma once
#include <atomic>
#include <functional>
#include <string>
#include <utility>

#include "rtl/Classes.h"
#include "rtl/Dates.h"

inline namespace rtl { class Exception; }

// Where the layer meets the world. An empty function means the system's own way; the windows layer and tests set others.
// They are set while no other thread uses them. The command line has Program::SetWords.
inline namespace rtl {
namespace Seams {
extern std::function<TDateTime()> Now;
extern std::function<uint32_t()> Ticks;
extern std::function<void(int milliseconds)> Pause;
extern std::function<void(bool running)> ThreadChanged;   // a TMThread is about to start, or has ended: a clock of tests waits for it

extern std::string MachineFolder;                   // UTF-8 folder of the machine's registry; empty: as built
extern std::string UserFolder;
extern std::string AutostartFolder;                 // of entries for programs that start with the desktop
extern bool MachineReadOnly;                        // declares the machine's registry unwritable

extern std::function<AnsiString()> ProgramPath;     // own executable, with "\"
extern std::function<void(int& width, int& height)> ScreenSize;   // 1920 x 1080
extern std::function<void*()> ForegroundWindow;     // null
extern std::function<void(uint32_t process)> BringToFront;   // while a window of ours is the active one
extern std::function<void(bool busy)> BusyCursor;   // safe from any thread
extern std::function<void()> DropInput;             // forgets keys and clicks that wait for the windows

extern std::function<int(const AnsiString& service)> ServiceState;
extern std::function<void(TStringList& names)> ServiceNames;
extern std::function<bool()> IsAdministrator;
extern std::function<AnsiString(const AnsiString& name)> Secret;
extern std::function<AnsiString(const AnsiString& text)> Protect, Unprotect;

extern std::function<bool(const Exception& exception)> ShowException;   // false, as without one: error stream
}

// Shows the busy cursor until the last scope ends that asks for it, on whatever thread.
class TBusyCursor {
public:
    TBusyCursor() { Set(true); }
    ~TBusyCursor() { Set(false); }
    TBusyCursor(const TBusyCursor&) = delete;
    TBusyCursor& operator=(const TBusyCursor&) = delete;

private:
    static void Set(bool busy)
    {
        const bool changes = busy ? FScopes++ == 0 : --FScopes == 0;
        if (changes && Seams::BusyCursor)
            Seams::BusyCursor(busy);
    }

    static inline std::atomic<int> FScopes{0};
};

// Puts a value into a seam for one scope.
template <class T>
class TSubstitute {
public:
    template <class V>
    TSubstitute(T& seam, V&& value) : FSeam(seam), FOld(std::exchange(seam, T(std::forward<V>(value)))) {}
    ~TSubstitute() { FSeam = std::move(FOld); }
    TSubstitute(const TSubstitute&) = delete;
    TSubstitute& operator=(const TSubstitute&) = delete;

private:
    T& FSeam;
    T FOld;
};
template <class T, class V>
TSubstitute(T&, V&&) -> TSubstitute<T>;

}    // namespace rtl
