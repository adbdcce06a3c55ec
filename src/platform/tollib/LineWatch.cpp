#include "tollib/LineWatch.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

namespace {

struct TOption {
    int Level, Name, Value;
};
constexpr TOption watching[] = {
    {IPPROTO_TCP, TCP_KEEPIDLE, 20},
    {IPPROTO_TCP, TCP_KEEPINTVL, 5},
    {IPPROTO_TCP, TCP_KEEPCNT, 4},
    {IPPROTO_TCP, TCP_USER_TIMEOUT, 40'000},    // milliseconds, for what was sent and not confirmed
};

// -1 for what is no socket.
int OptionOf(int socket, int level, int name)
{
    int value = -1;
    socklen_t size = sizeof value;
    return getsockopt(socket, level, name, &value, &size) == 0 ? value : -1;
}

// By the number that tells a socket from an earlier one in the same place. The drivers switch keep-alives on in each socket
// that goes over a network, unless the data source forbids it.
std::map<unsigned long, int> NetworkSockets()
{
    std::map<unsigned long, int> sockets;
    std::error_code error;
    for (std::filesystem::directory_iterator entry("/proc/self/fd", error), end; !error && entry != end;
         entry.increment(error)) {
        const int socket = std::atoi(entry->path().filename().c_str());
        const int domain = OptionOf(socket, SOL_SOCKET, SO_DOMAIN);
        struct stat file;
        if ((domain == AF_INET || domain == AF_INET6) && OptionOf(socket, SOL_SOCKET, SO_KEEPALIVE) > 0 &&
            fstat(socket, &file) == 0)
            sockets[file.st_ino] = socket;
    }
    return sockets;
}

}

TLineWatch::TLineWatch() : FBefore(NetworkSockets()) {}

void TLineWatch::Begin() const
{
    const int fresh = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const auto isUntouched = [&](int line) {
        return std::ranges::all_of(watching, [&](const TOption& option) {
            return OptionOf(line, option.Level, option.Name) == OptionOf(fresh, option.Level, option.Name);
        });
    };
    for (const auto& [number, line] : NetworkSockets())
        if (!FBefore.contains(number) && isUntouched(line))
            for (const TOption& option : watching)
                setsockopt(line, option.Level, option.Name, &option.Value, sizeof option.Value);
    close(fresh);
}
