#include "rtl/Exceptions.h"

#include <cerrno>
#include <cstdio>
#include <cstring>

#include "rtl/Seams.h"

Exception::Exception(const AnsiString& message) : FMessage(message), FWhat(message.Utf8()) {}

const char* Exception::what() const noexcept
{
    try {
        std::string text = GetMessage().Utf8();
        if (text != FWhat)              // a pointer given out before stays good
            FWhat = std::move(text);
    } catch (...) {
        // The text of the last call is still there.
    }
    return FWhat.c_str();
}

void rtl::Abort() { throw EAbort(); }

void EMWin32LastError::Generate(const AnsiString& call)
{
    const int error = errno;
    throw EMWin32LastError(call + ": " + AnsiString(std::string_view(std::strerror(error))) + " (" + ToText(error) + ")",
                           error);
}

EMException::TTopic::TTopic(AnsiString code, AnsiString title, AnsiString description)
    : FCode(std::move(code)), FTitle(std::move(title)), FDescription(std::move(description))
{
}

int EMException::Language = 0;

EMException::EMException(const Exception* cause, const AnsiString& message)
    : Exception(message), FCause(cause ? cause->Copy() : nullptr)
{
}

EMException::EMException(const EMException& other)
    : Exception(other), FTopics(other.FTopics), FCause(other.FCause ? other.FCause->Copy() : nullptr)
{
}

EMException& EMException::operator=(const EMException& other)
{
    if (this != &other) {
        Exception::operator=(other);
        FTopics = other.FTopics;
        FCause = other.FCause ? other.FCause->Copy() : nullptr;
    }
    return *this;
}

int EMException::MacIcon() const { return 0; }

AnsiString EMException::MacTitle() const { return "Błąd"; }

AnsiString EMException::MacCode() const { return {}; }

AnsiString EMException::MacMessage() const { return Exception::GetMessage(); }

AnsiString EMException::MacDescription() const
{
    AnsiString text;
    for (const TTopic& topic : FTopics) {
        if (!text.IsEmpty())
            text += "\r\n";
        text += topic.GetCode() + " " + topic.GetTitle() + ": " + topic.GetDescription();
    }
    return text;
}

EMException* EMException::Clone() const { return new EMException(nullptr, ""); }

void EMException::Assign(const EMException* source)
{
    if (source)
        EMException::operator=(*source);
}

std::unique_ptr<Exception> EMException::Copy() const
{
    std::unique_ptr<EMException> copy(Clone());
    copy->Assign(this);
    return copy;
}

void EMException::AddTopic(const AnsiString& code, const AnsiString& title, const AnsiString& description)
{
    FTopics.emplace_back(code, title, description);
}

const EMException::TTopic& EMException::GetTopics(int i) const
{
    if (i < 0 || i >= GetTopicCount())
        throw EIndex(AnsiString("Brak pozycji opisu błędu: ") + ToText(i));
    return FTopics[static_cast<size_t>(i)];
}

// Code, message and description, then what led to it.
static std::string WithCauses(const Exception& exception)
{
    std::string text;
    for (const Exception* next = &exception; next;) {
        const auto* const known = dynamic_cast<const EMException*>(next);
        const AnsiString code = known ? known->MacCode() : "";
        const AnsiString line = (code.IsEmpty() ? "" : "[" + code + "] ") + next->GetMessage();
        text += Trim(Replace(Replace(line, "\r", ""), "\n", " ")).Utf8() + "\n";
        if (!code.IsEmpty() && !known->MacDescription().IsEmpty())     // without a code it only repeats the message
            text += Trim(Replace(known->MacDescription(), "\r", "")).Utf8() + "\n";
        next = known ? known->GetCause() : nullptr;
    }
    return text;
}

void EMException::ShowExceptionNow(const Exception* exception)
{
    if (dynamic_cast<const EAbort*>(exception))
        return;
    const Exception unknown("Wystąpił nieznany błąd");
    if (!exception)
        exception = &unknown;
    if (!Seams::ShowException || !Seams::ShowException(*exception))
        std::fputs(WithCauses(*exception).c_str(), stderr);
}

void EMException::ShowExceptionNow(const std::exception_ptr& error)
{
    try {
        std::rethrow_exception(error);
    } catch (const Exception& known) {
        ShowExceptionNow(&known);
    } catch (...) {
        ShowExceptionNow(nullptr);
    }
}
