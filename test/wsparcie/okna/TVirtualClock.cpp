#include "wsparcie/okna/TVirtualClock.h"

#include <unistd.h>

#include <algorithm>
#include <condition_variable>
#include <mutex>

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "vcl/Application.h"

std::function<bool()> TVirtualClock::OnStep;

namespace {

struct TSleeper {
    int64_t Wake;
    bool Up = false;
};

std::mutex mutex;
std::condition_variable changed;
int64_t now = 1'000'000;
int64_t lastStep = now;
int64_t stop = INT64_MAX;
int running = 0;                                    // threads that neither sleep nor have ended
std::vector<TSleeper*> sleepers;

using TLock = std::unique_lock<std::mutex>;

int64_t FromTicks(uint32_t ticks) { return now + static_cast<int32_t>(ticks - static_cast<uint32_t>(now)); }

// A thread may upgrade a whole database, which takes minutes on a busy machine.
void Settle(TLock& lock)
{
    if (!changed.wait_for(lock, std::chrono::minutes(15), [] { return running <= 0; }))
        throw Exception("A thread neither sleeps nor ends");
}

int64_t NextSleeper()
{
    int64_t next = INT64_MAX;
    for (const TSleeper* sleeper : sleepers)
        next = std::min(next, sleeper->Wake);
    return next;
}

void WakeDue()
{
    std::erase_if(sleepers, [](TSleeper* sleeper) {
        if (sleeper->Wake > now)
            return false;
        sleeper->Up = true;
        running++;
        return true;
    });
    changed.notify_all();
}

void Sleep(int milliseconds)
{
    TLock lock(mutex);
    const int64_t until = now + milliseconds;
    if (getpid() != gettid()) {
        TSleeper own{until};
        sleepers.push_back(&own);
        running--;
        changed.notify_all();
        changed.wait(lock, [&] { return own.Up; });
        return;
    }
    for (Settle(lock); NextSleeper() <= until; Settle(lock)) {
        now = std::max(now, NextSleeper());
        WakeDue();
    }
    now = until;
}

void ThreadChanged(bool starts)
{
    const TLock lock(mutex);
    running += starts ? 1 : -1;
    changed.notify_all();
}

// Nothing to do at this moment: threads first, then the test, then time.
void Idle()
{
    TLock lock(mutex);
    if (running > 0) {
        Settle(lock);
        return;
    }
    lock.unlock();
    if (TVirtualClock::OnStep && TVirtualClock::OnStep()) {
        lastStep = now;
        return;
    }
    lock.lock();
    uint32_t timer;
    int64_t next = std::min(NextSleeper(), stop);
    if (TTimer::GetNextDue(timer))
        next = std::min(next, FromTicks(timer));
    if (next == INT64_MAX || next > lastStep + 86'400'000)
        throw Exception("Nothing can happen any more, yet a window waits");
    now = std::max(now, next);
    if (stop <= now)
        stop = INT64_MAX;
    if (NextSleeper() <= now) {
        WakeDue();
        return;
    }
    lock.unlock();
    TTimer::FireDue();
}

}

void TVirtualClock::Start()
{
    Seams::Ticks = [] {
        const TLock lock(mutex);
        return static_cast<uint32_t>(now);
    };
    Seams::Now = [] {
        const TLock lock(mutex);
        return FromParts({2025, 3, 3, 8, 0, 0, 0}) + static_cast<double>(now - 1'000'000) / 86'400'000;
    };
    Seams::Pause = Sleep;
    Seams::ThreadChanged = ThreadChanged;
    Application.OnIdle = Idle;
}

void TVirtualClock::StopAt(uint32_t ticks)
{
    const TLock lock(mutex);
    stop = FromTicks(ticks);
}
