#pragma once
#include <cstdint>
#include <functional>

// The time of tests with windows. It stands while anything can happen, and then goes straight to the next timer or
// sleeping thread: seconds of a progress window take milliseconds and always end at the same tick.
namespace TVirtualClock {
void Start();                                       // before any thread
extern std::function<bool()> OnStep;                // the test's next step; false when there is none now
void StopAt(uint32_t ticks);                        // not further in one go
}
