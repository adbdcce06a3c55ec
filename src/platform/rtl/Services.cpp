#include <algorithm>
#include <csignal>
#include <fcntl.h>
#include <poll.h>

#include "rtl/Descriptor.h"
#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "rtl/Spawn.h"
#include "rtl/System.h"

namespace {

constexpr int patience = 2000;    // milliseconds

constexpr struct {
    const char* Answer;
    Services::TState State;
} states[] = {
    {"SubState=auto-restart", Services::Stopped},    // crashed; "activating" until the next try
    {"ActiveState=active\n", Services::Running},      {"ActiveState=reloading\n", Services::Running},
    {"ActiveState=activating\n", Services::Starting}, {"ActiveState=deactivating\n", Services::Stopping},
    {"ActiveState=inactive\n", Services::Stopped},    {"ActiveState=failed\n", Services::Stopped},
};

// What the program prints; empty when it cannot be started or takes too long.
AnsiString OutputOf(const std::vector<AnsiString>& words)
{
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        return {};
    const TDescriptor from(ends[0]);
    TDescriptor to(ends[1]);
    pid_t process = 0;
    try {
        process = Spawn(words, to);
    } catch (const EMWin32LastError&) {
        return {};
    }
    to = TDescriptor();

    const uint32_t start = Ticks();
    std::string output;
    bool complete = false;
    for (int left = patience; left > 0 && !complete; left = patience - static_cast<int>(Ticks() - start)) {
        pollfd ready{from, POLLIN, 0};
        if (poll(&ready, 1, left) <= 0)
            continue;
        char block[4096];
        const ssize_t count = read(from, block, sizeof block);
        output.append(block, static_cast<size_t>(std::max<ssize_t>(count, 0)));
        complete = count == 0;
    }
    if (!complete)
        kill(process, SIGKILL);
    WaitFor(process);
    return complete ? AnsiString(output) : AnsiString();
}

constexpr std::string_view suffix = ".service";
constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789:_.-@";

// What a unit's name may hold stands as it is, every other byte as \x and two digits.
std::string UnitOf(const AnsiString& service)
{
    std::string unit;
    for (const char c : service.Utf8())
        if (plain.find(c) != std::string_view::npos)
            unit += c;
        else
            unit += "\\x" + AnsiLowerCase(ToHex(static_cast<unsigned char>(c), 2)).Utf8();
    return unit.append(suffix);
}

AnsiString ServiceOf(std::string_view unit)
{
    std::string service;
    for (size_t i = 0; i < unit.size(); i++) {
        AnsiString byte;
        if (unit.substr(i, 2) == "\\x" && FromHex(AnsiString(unit.substr(i + 2, 2)), byte) && !byte.IsEmpty()) {
            service += byte.Bytes();
            i += 3;
        } else {
            service += unit[i];
        }
    }
    return AnsiString(service);
}

}

int Services::State(const AnsiString& name)
{
    if (Seams::ServiceState)
        return Seams::ServiceState(name);
    const AnsiString answer =
        OutputOf({"systemctl", "show", "--property=LoadState,ActiveState,SubState", "--", AnsiString(UnitOf(name))});
    for (const auto& state : states)
        if (answer.Find(state.Answer) >= 0)
            return state.State == Stopped && answer.Find("LoadState=not-found\n") >= 0 ? Missing : state.State;
    return Missing;
}

void Services::Names(TStringList& list)
{
    list.Clear();
    if (Seams::ServiceNames)
        return Seams::ServiceNames(list);
    TStringList lines;
    lines.SetText(OutputOf({"systemctl", "list-unit-files", "--type=service", "--full", "--no-legend", "--no-pager"}));
    for (const AnsiString& line : lines) {
        const std::string unit = line.Substring(0, line.Find(" ")).Utf8();
        if (unit.ends_with(suffix) && !unit.ends_with("@.service"))    // that one is a pattern for services
            list.Add(ServiceOf(std::string_view(unit).substr(0, unit.size() - suffix.size())));
    }
}
