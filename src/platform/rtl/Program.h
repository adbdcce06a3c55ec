#pragma once
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "rtl/AnsiString.h"

inline namespace rtl {

// This process and its command line.
namespace Program {
// The whole line, words joined by one blank; words that hold a blank, ";" or "=" and connection lists stand in double quotes.
AnsiString CommandLine();
// Is there a word "-name" or "/name"? The value is the next word, empty when that begins with "-" or "/".
bool HasSwitch(const AnsiString& name, AnsiString& value);
bool HasSwitch(const AnsiString& name);
void SetWords(const std::vector<AnsiString>& words);   // for tests and hosts; the program comes first
const std::vector<AnsiString>& Words();

AnsiString Path();
AnsiString Folder();                                // ends with "\"
uint32_t Id();
uint32_t ThreadId();
bool IsRunning(uint32_t id);                        // any process or thread of this machine
bool HasThread(uint32_t id);                        // a running one of this program
void UseProcessors(uint32_t mask);                  // raises when refused
AnsiString NewGuid();                               // 36 characters, upper case, without braces
}

// Another program that was started. An ended one leaves nothing behind, also when nobody asks.
class Process {
public:
    // A list of words, never a shell line; the program comes first. What cannot be started raises EMWin32LastError.
    static Process Start(const std::vector<AnsiString>& words);
    // Hands an http or https address to the desktop; ignores other texts.
    static void OpenAddress(const AnsiString& address);

    bool Running() const;
    int ExitCode() const;                           // valid once it has ended; 128 and the signal's number when killed
    bool Killed() const;                            // it crashed, or someone ended it
    uint32_t Id() const;

private:
    struct TState;
    explicit Process(std::shared_ptr<TState> state) : FState(std::move(state)) {}
    std::shared_ptr<TState> FState;
};

}    // namespace rtl
