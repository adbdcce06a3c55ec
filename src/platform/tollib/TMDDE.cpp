/*
 * Carries commands between programs over a local socket whose name is made of user, service and
 * topic. The client sends a command as one packet and waits for one byte that says done or
 * refused. The server has a single thread that polls a pipe for the end, the listening socket and
 * all open conversations, and runs OnExecute there, one command at a time. Both sides check the
 * other's user before a command passes.
 */
#include "tollib/TMDDE.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>

#include <cerrno>
#include <cstddef>
#include <cstring>
#include <vector>

#include "rtl/Exceptions.h"
#include "rtl/Seams.h"

namespace {

constexpr timeval patience{5, 0};
constexpr size_t longestCommand = 65536;
constexpr char done = '1', refused = '0';

// A name that needs no file, so a killed server leaves nothing behind. Any user may take it: both sides look who is there.
socklen_t Address(const AnsiString& service, const AnsiString& topic, sockaddr_un& address)
{
    // Upper case makes service and topic match in any letter case.
    std::string name = "tolvar/" + std::to_string(geteuid()) + "/" + AnsiUpperCase(service + "/" + topic).Utf8();
    if (!Seams::MachineFolder.empty())              // another machine's, as far as its settings go: a test's own
        name.append("/").append(std::to_string(std::hash<std::string>()(Seams::MachineFolder)));
    address = {};
    address.sun_family = AF_UNIX;
    // One byte is needed for the leading zero, so a name that fills sun_path is already too long.
    if (name.size() >= sizeof address.sun_path)
        throw EFile("Nazwa usługi jest za długa");
    // The zero left in front puts the name in Linux's abstract namespace. Such a name has no end
    // mark, so the size returned has to count its bytes exactly.
    std::memcpy(address.sun_path + 1, name.data(), name.size());
    return static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + 1 + name.size());
}

bool IsSameUser(int conversation)
{
    ucred peer{};
    socklen_t size = sizeof peer;
    return getsockopt(conversation, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == geteuid();
}

TDescriptor NewSocket(int flags = 0)
{
    // SOCK_SEQPACKET keeps packets apart: one send is one recv, and commands need no length or end
    // mark.
    TDescriptor conversation(socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC | flags, 0));
    for (const int direction : {SO_RCVTIMEO, SO_SNDTIMEO})
        setsockopt(conversation, SOL_SOCKET, direction, &patience, sizeof patience);
    return conversation;
}

[[noreturn]] void Fail(const char* what, const AnsiString& service)
{
    // A timeout on a socket is reported as EAGAIN, whose text would tell the user nothing about
    // waiting.
    const int error = errno == EAGAIN ? ETIMEDOUT : errno;
    throw EFile(AnsiString(what) + " \"" + service + "\": " + AnsiString(std::string_view(std::strerror(error))));
}

}

void TMDDEClient::Connect()
{
    Disconnect();
    sockaddr_un address;
    const socklen_t size = Address(FService, FTopic, address);
    TDescriptor conversation = NewSocket();
    if (conversation < 0 || connect(conversation, reinterpret_cast<sockaddr*>(&address), size) != 0)
        Fail("Brak połączenia z programem", FService);
    if (!IsSameUser(conversation)) {
        errno = EPERM;
        Fail("Brak połączenia z programem", FService);
    }
    FConversation = std::move(conversation);
}

void TMDDEClient::Execute(const AnsiString& command)
{
    const std::string& bytes = command.Bytes();
    // If the server closes without an answer, recv gives 0 and leaves this as it is, so the
    // command counts as refused.
    char answer = refused;
    if (send(FConversation, bytes.data(), bytes.size(), MSG_NOSIGNAL) < 0 || recv(FConversation, &answer, 1, 0) < 0) {
        const int error = errno;
        Disconnect();                               // a late answer would pass for that to the next command
        errno = error;
        Fail("Brak odpowiedzi programu", FService);
    }
    if (answer != done) {
        errno = ECONNREFUSED;
        Fail("Polecenie odrzucone przez program", FService);
    }
}

void TMDDEClient::Disconnect() { FConversation = TDescriptor(); }

void TMDDEServer::SetActive(bool active)
{
    if (active == GetActive())
        return;
    if (!active) {
        // Closing the writing end wakes poll in Serve, which then returns. A command under way is
        // finished first, and OnExecute itself must not stop the server, since the thread would
        // join itself.
        FEnd = TDescriptor();
        FThread.join();
        return;
    }
    sockaddr_un address;
    const socklen_t size = Address(FService, FTopic, address);
    // Accepting must not block the thread when a caller has gone between poll and accept4.
    TDescriptor calls = NewSocket(SOCK_NONBLOCK);
    int ends[2];
    if (calls < 0 || bind(calls, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(calls, 8) != 0 ||
        pipe2(ends, O_CLOEXEC) != 0)
        Fail("Nie można uruchomić usługi", FService);
    FEnd = TDescriptor(ends[1]);
    FThread = std::thread([this, calls = std::move(calls), end = TDescriptor(ends[0])] { Serve(calls, end); });
}

void TMDDEServer::Serve(int calls, int end) const
{
    std::vector<TDescriptor> conversations;
    std::vector<char> bytes(longestCommand);
    for (;;) {
        std::vector<pollfd> waiting{{end, POLLIN, 0}, {calls, POLLIN, 0}};
        for (const TDescriptor& conversation : conversations)
            waiting.push_back({conversation, POLLIN, 0});
        if (poll(waiting.data(), waiting.size(), -1) < 0)
            continue;
        if (waiting[0].revents)
            return;
        // Backwards, because erase shifts only the conversations behind, which are done with. New
        // ones are added after this loop, so i - 2 fits throughout.
        for (size_t i = waiting.size(); i-- > 2;) {
            if (!waiting[i].revents)
                continue;
            const auto conversation = conversations.begin() + static_cast<long>(i - 2);
            // MSG_TRUNC gives the packet's full length even when the buffer is shorter: one of
            // 70000 bytes returns 70000 and is refused below instead of being run cut off.
            const ssize_t count = recv(*conversation, bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_TRUNC);
            if (count <= 0) {
                conversations.erase(conversation);
                continue;
            }
            char answer = done;
            try {
                if (static_cast<size_t>(count) > bytes.size())
                    answer = refused;               // the rest is lost
                else if (OnExecute)
                    OnExecute(AnsiString::FromBytes(bytes.data(), static_cast<size_t>(count)));
            } catch (const std::exception&) {
                // An exception that left the thread would end the whole program.
                answer = refused;
            }
            // Doesn't wait, so a client that reads no answers can't hold up the others.
            send(*conversation, &answer, 1, MSG_NOSIGNAL | MSG_DONTWAIT);
        }
        if (waiting[1].revents)
            if (TDescriptor conversation(accept4(calls, nullptr, nullptr, SOCK_CLOEXEC)); conversation >= 0 && IsSameUser(conversation))
                conversations.push_back(std::move(conversation));
    }
}
