#pragma once
#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "rtl/Classes.h"
#include "rtl/Exceptions.h"

// Runs OnProcedure once on a thread of its own; can be started again. Destroying it asks it to end, then waits.
class TMThread : public TObject {
    RTL_CLASS(TMThread, TObject)
    ~TMThread() override;
    std::function<void(TMThread* thread)> OnProcedure;
    void SetAlive(bool alive);                      // true starts, false asks to end
    bool GetAlive() const { return FAlive; }
    bool GetShouldEnd() const { return FShouldEnd; }
    void Join();
    bool ShowError(bool);                           // shows and forgets the exception that ended the procedure; was there one?
    std::exception_ptr GetError() const;            // null when none, and while the procedure runs

private:
    void Run();

    std::thread FThread;
    std::atomic<bool> FAlive{false}, FShouldEnd{false};
    std::exception_ptr FError;
};

// A queue of pointers for several threads. Taking and withdrawing an item never both succeed.
class TMQueue : public TObject {
    RTL_CLASS(TMQueue, TObject)
    ~TMQueue() override;
    std::function<void(void* item)> OnDeleteData;   // for items thrown away
    void Put(void* item, int = 0);
    void* GetAny();                                 // the oldest, or null
    void SeeOldest(const std::function<void(const void* item)>& see) const;    // it stays; not called when there is none
    bool Withdraw(void* item);                      // true when it was still waiting
    int CountAll() const;
    void ClearAll();

private:
    mutable std::mutex FMutex;
    std::deque<void*> FItems;
};
