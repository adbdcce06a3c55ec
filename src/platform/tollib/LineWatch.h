#pragma once
#include <map>

inline namespace tollib {

// Tells a dead line from a long statement: a server that can't be reached for 40 seconds counts as lost, however long a
// statement may run. Else the system takes 15 minutes to notice it while it sends, and two hours while it waits.
//
// The drivers don't show their sockets. So this object, made before connecting, finds the one that is new afterwards.
class TLineWatch {
public:
    TLineWatch();
    void Begin() const;    // harmless on a local socket; a data source's own values stay

private:
    const std::map<unsigned long, int> FBefore;    // sockets by their numbers in the system
};

}    // namespace tollib
