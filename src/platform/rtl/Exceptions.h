#pragma once
#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "rtl/AnsiString.h"

inline namespace rtl {

// Base of all that the layer and the library raise. Thrown by value, caught by const reference.
class Exception : public std::exception {
public:
    explicit Exception(const AnsiString& message);

    virtual AnsiString GetMessage() const { return FMessage; }
    virtual std::unique_ptr<Exception> Copy() const { return std::make_unique<Exception>(*this); }
    const char* what() const noexcept override;     // the message in UTF-8

private:
    AnsiString FMessage;
    mutable std::string FWhat;
};

}    // namespace rtl

// Declares a plain exception class with its own copy.
#define RTL_EXCEPTION(Name, Parent)                                                                  \
    class Name : public Parent {                                                                     \
    public:                                                                                          \
        using Parent::Parent;                                                                        \
        std::unique_ptr<Exception> Copy() const override { return std::make_unique<Name>(*this); }   \
    }

RTL_EXCEPTION(EConvert, Exception);     // unreadable text
RTL_EXCEPTION(EIndex, Exception);       // bad index
RTL_EXCEPTION(EFile, Exception);
RTL_EXCEPTION(ERegistry, Exception);
RTL_EXCEPTION(ERegistryRight, ERegistry);   // this account may not write there

// Silent end: the user knows or has cancelled. Nobody shows it.
class EAbort : public Exception {
public:
    EAbort() : Exception("") {}
    std::unique_ptr<Exception> Copy() const override { return std::make_unique<EAbort>(*this); }
};
inline namespace rtl {
[[noreturn]] void Abort();
}

class EMWin32LastError : public Exception {
public:
    explicit EMWin32LastError(const AnsiString& message, int code = 0) : Exception(message), Code(code) {}
    std::unique_ptr<Exception> Copy() const override { return std::make_unique<EMWin32LastError>(*this); }

    // Raises with the name of the failed operation, such as "CopyFile", and the system's reason (errno).
    [[noreturn]] static void Generate(const AnsiString& call);

    int Code;                                       // the system's number, such as ENOENT
};

// Base of the library's own exceptions: a code, a description of topics and a cause.
class EMException : public Exception {
public:
    class TTopic {
    public:
        TTopic(AnsiString code, AnsiString title, AnsiString description);
        const AnsiString& GetCode() const { return FCode; }
        const AnsiString& GetTitle() const { return FTitle; }
        const AnsiString& GetDescription() const { return FDescription; }

    private:
        AnsiString FCode, FTitle, FDescription;
    };

    EMException(const Exception* cause, const AnsiString& message);   // the cause is copied at once; may be null
    EMException(const EMException& other);
    EMException& operator=(const EMException& other);

    virtual int MacIcon() const;                    // 0 stop, 1 exclamation, 16 question, 17 information
    virtual AnsiString MacTitle() const;
    virtual AnsiString MacCode() const;
    virtual AnsiString MacMessage() const;
    virtual AnsiString MacDescription() const;      // the topics, one a line
    virtual EMException* Clone() const;             // the caller's; right class, without the state that Assign copies
    virtual void Assign(const EMException* source); // message, topics and cause

    AnsiString GetMessage() const override { return MacMessage(); }
    std::unique_ptr<Exception> Copy() const override;   // Clone, then Assign

    void AddTopic(const AnsiString& code, const AnsiString& title, const AnsiString& description);
    int GetTopicCount() const { return static_cast<int>(FTopics.size()); }
    const TTopic& GetTopics(int i) const;           // EIndex outside the range
    const Exception* GetCause() const { return FCause.get(); }

    static int Language;                            // 0 while Polish texts are in use, else 1

    // Nothing for EAbort, a general text for null, all else in the program's window or, without windows, with code and
    // causes on the error stream.
    static void ShowExceptionNow(const Exception* exception);
    static void ShowExceptionNow(const std::exception_ptr& error);   // of any kind, such as one from another thread

private:
    std::vector<TTopic> FTopics;
    std::unique_ptr<Exception> FCause;
};
