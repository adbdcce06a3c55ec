#include "tollib/TMThread.h"

#include <algorithm>

#include "rtl/Dates.h"
#include "rtl/Seams.h"

static void Tell(bool running)
{
    if (Seams::ThreadChanged)
        Seams::ThreadChanged(running);
}

TMThread::~TMThread()
{
    SetAlive(false);
    Join();
}

void TMThread::SetAlive(bool alive)
{
    if (!alive) {
        FShouldEnd = true;
        return;
    }
    if (FAlive)
        return;
    Join();
    FError = nullptr;
    FShouldEnd = false;
    FAlive = true;
    Tell(true);
    try {
        FThread = std::thread(&TMThread::Run, this);
    } catch (...) {
        FAlive = false;
        Tell(false);
        throw;
    }
}

void TMThread::Run()
{
    try {
        if (OnProcedure)
            OnProcedure(this);
    } catch (...) {
        FError = std::current_exception();
    }
    FAlive = false;
    Tell(false);
}

void TMThread::Join()
{
    while (FAlive && Seams::Pause)                  // the clock of a test moves only while somebody sleeps
        Pause(10);
    if (FThread.joinable())
        FThread.join();
}

bool TMThread::ShowError(bool)
{
    const std::exception_ptr error = GetError();
    if (!error)
        return false;
    FError = nullptr;
    EMException::ShowExceptionNow(error);
    return true;
}

std::exception_ptr TMThread::GetError() const { return FAlive ? nullptr : FError; }

TMQueue::~TMQueue() { ClearAll(); }

void TMQueue::Put(void* item, int)
{
    const std::lock_guard lock(FMutex);
    FItems.push_back(item);
}

void* TMQueue::GetAny()
{
    const std::lock_guard lock(FMutex);
    if (FItems.empty())
        return nullptr;
    void* const item = FItems.front();
    FItems.pop_front();
    return item;
}

void TMQueue::SeeOldest(const std::function<void(const void*)>& see) const
{
    const std::lock_guard lock(FMutex);
    if (!FItems.empty())
        see(FItems.front());
}

bool TMQueue::Withdraw(void* item)
{
    const std::lock_guard lock(FMutex);
    const auto place = std::find(FItems.begin(), FItems.end(), item);
    if (place == FItems.end())
        return false;
    FItems.erase(place);
    return true;
}

int TMQueue::CountAll() const
{
    const std::lock_guard lock(FMutex);
    return static_cast<int>(FItems.size());
}

void TMQueue::ClearAll()
{
    std::deque<void*> items;
    {
        const std::lock_guard lock(FMutex);
        items.swap(FItems);
    }
    if (OnDeleteData)
        std::for_each(items.begin(), items.end(), OnDeleteData);
}
