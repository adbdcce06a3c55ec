#pragma once
#include <functional>
#include <thread>

#include "rtl/Classes.h"
#include "rtl/Descriptor.h"

// Commands between programs of one user on one machine. A service and a topic name the conversation.

class TMDDEClient : public TComponent {
    RTL_CLASS(TMDDEClient, TComponent)
    explicit TMDDEClient(TComponent* owner = nullptr) : TComponent(owner) {}
    void SetService(const AnsiString& service) { FService = service; }
    void SetTopic(const AnsiString& topic) { FTopic = topic; }

    // These two raise EFile, after five seconds when the other program doesn't answer.
    void Connect();
    void Execute(const AnsiString& command);        // returns when the other program has done it
    void Disconnect();                              // harmless when closed
    bool GetIsOpen() const { return FConversation >= 0; }

private:
    AnsiString FService, FTopic;
    TDescriptor FConversation;
};

class TMDDEServer : public TComponent {
    RTL_CLASS(TMDDEServer, TComponent)
    explicit TMDDEServer(TComponent* owner = nullptr) : TComponent(owner) {}
    ~TMDDEServer() override { SetActive(false); }
    void SetService(const AnsiString& service) { FService = service; }
    void SetTopic(const AnsiString& topic) { FTopic = topic; }
    std::function<void(const AnsiString& command)> OnExecute;   // on a thread of the server; an exception refuses the command

    bool GetActive() const { return FThread.joinable(); }
    void SetActive(bool active);                    // raises EFile when another program answers for the service

private:
    void Serve(int calls, int end) const;

    AnsiString FService, FTopic;
    std::thread FThread;
    TDescriptor FEnd;                               // closing it ends the thread
};
