#include "vcl/Timers.h"

#include <QTimer>
#include <algorithm>
#include <map>

#include "rtl/Dates.h"
#include "rtl/Seams.h"
#include "vcl/Application.h"
#include "vcl/Toolkit.h"

namespace {

std::map<const TTimer*, uint32_t>& Running()        // when each is due
{
    static std::map<const TTimer*, uint32_t> timers;
    return timers;
}
QTimer* clockAlarm = nullptr;

int Left(uint32_t due) { return static_cast<int>(due - Ticks()); }      // the counter wraps

auto Next()
{
    return std::min_element(Running().begin(), Running().end(),
                            [](const auto& a, const auto& b) { return static_cast<int>(a.second - b.second) < 0; });
}

// A clock that was put in place of the system's says itself when a timer is due.
void SetAlarm()
{
    if (clockAlarm && !Running().empty() && !Seams::Ticks)
        clockAlarm->start(std::max(Left(Next()->second), 0));
}

}

void Timers::Start(QObject* program)
{
    clockAlarm = new QTimer(program);
    clockAlarm->setSingleShot(true);
    QObject::connect(clockAlarm, &QTimer::timeout, TTimer::FireDue);
    SetAlarm();
}

void Timers::Stop() { clockAlarm = nullptr; }

bool TTimer::GetEnabled() const { return Running().contains(this); }

void TTimer::SetEnabled(bool enabled)
{
    FAnswers = enabled && answersInput;
    if (enabled)
        Running()[this] = Ticks() + static_cast<uint32_t>(std::max(FInterval, 1));
    else
        Running().erase(this);
    SetAlarm();
}

void TTimer::SetInterval(int milliseconds)
{
    FInterval = milliseconds;
    if (GetEnabled())
        SetEnabled(true);
}

bool TTimer::GetNextDue(uint32_t& ticks)
{
    const auto next = Next();
    if (next == Running().end())
        return false;
    ticks = next->second;
    return true;
}

// The earliest first. Its handler may open a window, in which the timers go on, and may remove any timer.
void TTimer::FireDue()
{
    const uint32_t now = Ticks();
    for (auto next = Next(); next != Running().end() && static_cast<int>(next->second - now) <= 0; next = Next()) {
        auto* timer = const_cast<TTimer*>(next->first);
        next->second = now + static_cast<uint32_t>(std::max(timer->FInterval, 1));
        SetAlarm();
        const auto call = [timer, call = timer->OnTimer] {
            if (call)
                call(timer);
        };
        const TSubstitute answers(answersLater, std::exchange(timer->FAnswers, false));
        const auto mayAsk = Application.BeginEvent(dynamic_cast<TControl*>(timer->GetOwner()));
        Application.Guard(call);
    }
    SetAlarm();
}
