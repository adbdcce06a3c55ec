#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <sstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "rtl/Program.h"
#include "rtl/Spawn.h"

namespace {

constexpr char call[] = "CreateProcess";

bool IsProgram(const std::string& file)
{
    std::error_code error;
    return std::filesystem::is_regular_file(file, error) && access(file.c_str(), X_OK) == 0;
}

std::string FindProgram(const AnsiString& name)
{
    const std::string native = Files::Native(name, call);
    if (native.find('/') != std::string::npos)
        return native;
    const std::string own = Files::Native(Program::Folder()) + native;
    if (IsProgram(own))
        return own;
    const char* const path = std::getenv("PATH");
    std::istringstream folders(std::string(path ? path : "") + ":.");
    for (std::string folder; std::getline(folders, folder, ':');)
        if (const std::string file = folder + "/" + native; !folder.empty() && IsProgram(file))
            return file;
    errno = ENOENT;
    EMWin32LastError::Generate(call);
}

}

pid_t rtl::Spawn(const std::vector<AnsiString>& words, int output)
{
    const std::string program = FindProgram(words.empty() ? AnsiString() : words.front());
    std::vector<std::string> texts{program};
    for (size_t i = 1; i < words.size(); i++)
        texts.push_back(words[i].Utf8());
    std::vector<char*> arguments;
    for (std::string& text : texts)
        arguments.push_back(text.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    if (output >= 0) {
        posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
        posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    }
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    posix_spawnattr_t session;                      // its own: Ctrl+C in our terminal is not meant for it
    posix_spawnattr_init(&session);
    posix_spawnattr_setflags(&session, POSIX_SPAWN_SETSID);
    pid_t process = 0;
    const int error = posix_spawn(&process, program.c_str(), &actions, &session, arguments.data(), environ);
    posix_spawnattr_destroy(&session);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0) {
        errno = error;
        EMWin32LastError::Generate(call);
    }
    return process;
}

int rtl::WaitFor(pid_t process, bool* killed)
{
    int status = 0;
    while (waitpid(process, &status, 0) < 0)
        if (errno != EINTR)
            return -1;    // the host has its ended processes thrown away
    if (killed)
        *killed = WIFSIGNALED(status);
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

struct Process::TState {
    explicit TState(pid_t id) : Id(id) {}

    const pid_t Id;
    std::atomic<bool> Running = true;
    int ExitCode = 0;    // this and the next are set before Running ends
    bool Killed = false;
};

Process Process::Start(const std::vector<AnsiString>& words)
{
    const auto state = std::make_shared<TState>(Spawn(words));
    // Until someone has waited for it, an ended process stays in the system's table.
    std::thread([state] {
        state->ExitCode = WaitFor(state->Id, &state->Killed);
        state->Running = false;
    }).detach();
    return Process(state);
}

void Process::OpenAddress(const AnsiString& address)
{
    const AnsiString start = AnsiLowerCase(address.Substring(0, 8));
    if (start.Find("http://") != 0 && start.Find("https://") != 0)
        return;
    try {
        Start({"xdg-open", address});
    } catch (const EMWin32LastError&) {
        // A machine without a desktop: the address is a convenience.
    }
}

bool Process::Running() const { return FState->Running; }

int Process::ExitCode() const { return FState->ExitCode; }

bool Process::Killed() const { return FState->Killed; }

uint32_t Process::Id() const { return static_cast<uint32_t>(FState->Id); }
