#pragma once
#include <string>

inline namespace tollib {

// What the connect text sets, else its data source; empty and 0 when neither does. As a connect text has it in braces.
std::string Setting(const std::string& connectText, const char* name);
int NumberIn(const std::string& connectText, const char* name);

// Tells a dead line from a long statement: a server that can't be reached for 40 seconds counts as lost, however long a
// statement may run. Else the system takes 15 minutes to notice it while it sends, and two hours while it waits.
//
// PostgreSQL's driver is told so in the connect text. MariaDB's can't be told and doesn't show its socket: that is one
// that asks the network for throughput, as hardly any other does.
class TLineWatch {
public:
    explicit TLineWatch(const std::string& connectText);
    const std::string& GetOptions() const { return FOptions; }    // for the end of the connect text
    void Begin() const;                                           // once connected; harmless on a local socket

private:
    std::string FOptions;
};

}    // namespace tollib
