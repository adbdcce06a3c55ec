#include "rtl/Program.h"

#include <array>
#include <cerrno>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <sched.h>
#include <unistd.h>

#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "rtl/Seams.h"

namespace {

std::vector<AnsiString> SystemWords()
{
    std::ifstream file("/proc/self/cmdline", std::ios::binary);
    std::vector<AnsiString> words;
    for (std::string word; std::getline(file, word, '\0');)
        words.push_back(words.empty() ? Program::Path() : AnsiString(std::string_view(word)));
    return words;
}

std::vector<AnsiString>& CurrentWords()
{
    static std::vector<AnsiString> words = SystemWords();
    return words;
}

bool IsSwitch(const AnsiString& word) { return word[0] == '-' || word[0] == '/'; }

// The connections of the command line are read from between two quotes, which the shell has taken away.
bool IsBeforeConnections(const AnsiString& word)
{
    return AnsiCompareText(word, "-cpar") == 0 || AnsiCompareText(word, "-zewnBazySLV") == 0;
}

}

inline namespace rtl {
namespace Program {

AnsiString CommandLine()
{
    const std::vector<AnsiString>& words = Words();
    AnsiString line;
    for (size_t i = 0; i < words.size(); i++) {
        const std::string& word = words[i].Bytes();
        const bool quoted =
            i == 0 || IsBeforeConnections(words[i - 1]) || word.find_first_of(" ;=") != std::string::npos;
        const AnsiString quote = quoted && word.find('"') == std::string::npos ? "\"" : "";
        line += AnsiString(i == 0 ? "" : " ") + quote + words[i] + quote;
    }
    return line;
}

bool HasSwitch(const AnsiString& name, AnsiString& value)
{
    const std::vector<AnsiString>& words = Words();
    for (size_t i = 1; i < words.size(); i++)
        if (IsSwitch(words[i]) && AnsiCompareText(words[i].Substring(1), name) == 0) {
            value = i + 1 < words.size() && !IsSwitch(words[i + 1]) ? words[i + 1] : AnsiString();
            return true;
        }
    return false;
}

bool HasSwitch(const AnsiString& name)
{
    AnsiString value;
    return HasSwitch(name, value);
}

void SetWords(const std::vector<AnsiString>& words) { CurrentWords() = words; }

const std::vector<AnsiString>& Words() { return CurrentWords(); }

AnsiString Path()
{
    if (Seams::ProgramPath)
        return Seams::ProgramPath();
    std::error_code error;
    std::string path = std::filesystem::read_symlink("/proc/self/exe", error);
    constexpr std::string_view replaced = " (deleted)";    // by an upgrade while the program runs
    if (path.ends_with(replaced) && !std::filesystem::exists(path, error))
        path.resize(path.size() - replaced.size());
    return Files::FromNative(path);
}

AnsiString Folder()
{
    const AnsiString path = Path();
    return path.Substring(0, static_cast<int>(path.Bytes().rfind('\\')) + 1);
}

uint32_t Id() { return static_cast<uint32_t>(getpid()); }

uint32_t ThreadId() { return static_cast<uint32_t>(gettid()); }

bool IsRunning(uint32_t id) { return kill(static_cast<pid_t>(id), 0) == 0 || errno == EPERM; }

bool HasThread(uint32_t id) { return tgkill(getpid(), static_cast<pid_t>(id), 0) == 0; }

void UseProcessors(uint32_t mask)
{
    cpu_set_t processors;
    CPU_ZERO(&processors);
    for (int i = 0; i < 32; i++)
        if (mask >> i & 1)
            CPU_SET(i, &processors);
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        const int id = std::stoi(thread.path().filename());
        if (sched_setaffinity(id, sizeof processors, &processors) != 0 && errno != ESRCH)
            EMWin32LastError::Generate("SetProcessAffinityMask");
    }
}

AnsiString NewGuid()
{
    std::array<unsigned char, 16> bytes;
    if (getentropy(bytes.data(), bytes.size()) != 0)
        EMWin32LastError::Generate("CoCreateGuid");
    bytes[6] = (bytes[6] & 0x0F) | 0x40;    // a random one, as RFC 4122 marks it
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    AnsiString guid = ToHex(AnsiString::FromBytes(bytes.data(), bytes.size()));
    for (const int place : {20, 16, 12, 8})
        guid.Insert(place, "-");
    return guid;
}

}
}
