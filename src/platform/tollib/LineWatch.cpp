#include "tollib/LineWatch.h"

#include <netinet/in.h>
#include <netinet/ip.h>
#include <netinet/tcp.h>
#include <odbcinst.h>
#include <strings.h>
#include <sys/socket.h>

#include <cstdlib>
#include <filesystem>
#include <regex>

namespace {

struct TLimit {
    int Option, Value;
    const char* Name;          // for PostgreSQL's library
    const char* DriverName;    // null: the driver has no option of its own for it
};
constexpr TLimit limits[] = {
    {TCP_KEEPIDLE, 20, "keepalives_idle", "KeepaliveTime"},
    {TCP_KEEPINTVL, 5, "keepalives_interval", "KeepaliveInterval"},
    {TCP_KEEPCNT, 4, "keepalives_count", nullptr},
    {TCP_USER_TIMEOUT, 40'000, "tcp_user_timeout", nullptr},    // milliseconds, for what was sent and not confirmed
};

// Without the braces round it. Of several ones the drivers take the last.
std::string ValueIn(const std::string& connectText, const char* name)
{
    // Never freed: a connection may still be made while the program ends.
    static const std::regex& setting = *new std::regex(R"(\s*([^=;]*?)\s*=\s*(?:\{((?:[^}]|\}\})*)\}|([^;]*)))");
    std::string value;
    for (std::sregex_iterator i(connectText.begin(), connectText.end(), setting), end; i != end; ++i)
        if (strcasecmp(i->str(1).c_str(), name) == 0)
            value = i->str(2) + i->str(3);
    return value;
}

bool IsMariaDBs(int socket)
{
    int service = 0;
    socklen_t size = sizeof service;
    return getsockopt(socket, IPPROTO_IP, IP_TOS, &service, &size) == 0 &&
           IPTOS_DSCP(service) == IPTOS_THROUGHPUT;    // beside it, the system may tell of congestion
}

}

std::string tollib::Setting(const std::string& connectText, const char* name)
{
    const std::string value = ValueIn(connectText, name);
    if (!value.empty())
        return value;
    char buffer[1024] = "";
    SQLGetPrivateProfileString(ValueIn(connectText, "DSN").c_str(), name, "", buffer, sizeof buffer, "odbc.ini");
    return std::regex_replace(buffer, std::regex("\\}"), "}}");
}

int tollib::NumberIn(const std::string& connectText, const char* name)
{
    return std::atoi(Setting(connectText, name).c_str());
}

TLineWatch::TLineWatch(const std::string& connectText) : FOptions(";pqopt={")
{
    for (const TLimit& limit : limits)
        if (!limit.DriverName || NumberIn(connectText, limit.DriverName) <= 0)    // it refuses to be told twice
            FOptions.append(limit.Name).append("=").append(std::to_string(limit.Value)).append(" ");
    FOptions += Setting(connectText, "pqopt") + "}";    // behind ours, so that it counts
}

void TLineWatch::Begin() const
{
    std::error_code error;
    for (std::filesystem::directory_iterator entry("/proc/self/fd", error), end; !error && entry != end;
         entry.increment(error)) {
        const int socket = std::atoi(entry->path().filename().c_str());
        if (IsMariaDBs(socket))
            for (const TLimit& limit : limits)
                setsockopt(socket, IPPROTO_TCP, limit.Option, &limit.Value, sizeof limit.Value);
    }
}
