/*
 * Reads and writes files through plain descriptors and turns failures into EFile with the path and
 * the system's reason. TMFile reads lines through a buffer, so the descriptor may stand further on
 * than the caller has read; operations that depend on the place call ForgetReadAhead first.
 * TMLogfile only appends, and holds a lock on its file while it is open.
 */
#include "tollib/TMFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>

#include "rtl/Dates.h"
#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "tollib/TdtTools.h"

TMCustomFile::~TMCustomFile() { Close(); }

void TMCustomFile::SetPath(const AnsiString& path)
{
    Close();
    FPath = path;
}

void TMCustomFile::Close()
{
    if (GetIsOpen())
        close(FHandle);
    FHandle = -1;
}

void TMCustomFile::OpenHandle(int flags)
{
    Close();
    try {
        FHandle = open(Files::Native(FPath).c_str(), flags | O_CLOEXEC, 0666);
    } catch (const EMWin32LastError& error) {       // a path with a drive letter
        throw EFile(error.GetMessage());
    }
    if (!GetIsOpen())
        Fail("Nie można otworzyć pliku");
}

void TMCustomFile::Write(const AnsiString& text)
{
    const std::string& bytes = text.Bytes();
    // write may take only part of the bytes, so it goes on from where the last call stopped.
    for (size_t done = 0; done < bytes.size();) {
        const ssize_t count = write(FHandle, bytes.data() + done, bytes.size() - done);
        if (count < 0)
            Fail("Błąd zapisu do pliku");
        done += static_cast<size_t>(count);
    }
}

void TMCustomFile::Fail(const char* what) const
{
    // Fetched first, before building the message can change errno.
    const AnsiString reason(std::string_view(std::strerror(errno)));
    throw EFile(AnsiString(what) + " \"" + FPath + "\": " + reason);
}

void TMFile::Open()
{
    OpenHandle(FReadOnly ? O_RDONLY : O_RDWR | O_CREAT);
    FBuffer.clear();
    FBufferPlace = 0;
}

long long TMFile::GetSize() const
{
    struct stat state;
    if (fstat(FHandle, &state) != 0)
        Fail("Nie można odczytać wielkości pliku");
    return state.st_size;
}

void TMFile::SetPointer(long long place)
{
    ForgetReadAhead();
    if (lseek(FHandle, place, SEEK_SET) < 0)
        Fail("Nie można ustawić się w pliku");
}

void TMFile::Truncate()
{
    ForgetReadAhead();
    if (ftruncate(FHandle, lseek(FHandle, 0, SEEK_CUR)) != 0)
        Fail("Nie można skrócić pliku");
}

void TMFile::Flush()
{
    if (fdatasync(FHandle) != 0)
        Fail("Błąd zapisu do pliku");
}

bool TMFile::ReadAhead()
{
    std::array<char, 65536> piece;
    const ssize_t count = read(FHandle, piece.data(), piece.size());
    if (count < 0)
        Fail("Błąd odczytu pliku");
    // Drops the lines already handed out and keeps the start of an unfinished one, which the new
    // piece completes.
    FBuffer.erase(0, FBufferPlace);
    FBufferPlace = 0;
    FBuffer.append(piece.data(), static_cast<size_t>(count));
    return count > 0;
}

void TMFile::ForgetReadAhead()
{
    // Goes back over what was read but not handed out: after 1000 bytes read and 100 used, by 900.
    if (FBufferPlace < FBuffer.size())
        lseek(FHandle, -static_cast<off_t>(FBuffer.size() - FBufferPlace), SEEK_CUR);
    FBuffer.clear();
    FBufferPlace = 0;
}

bool TMFile::ReadLine(AnsiString& line, const char*)
{
    size_t end;
    while ((end = FBuffer.find('\n', FBufferPlace)) == std::string::npos && ReadAhead())
        ;
    // Nothing is left and the file has ended. A last line without a line end still comes out,
    // since substr stops at the end of the buffer.
    if (FBufferPlace == FBuffer.size())
        return false;
    line = AnsiString::FromBytes(FBuffer.substr(FBufferPlace, end - FBufferPlace));
    FBufferPlace = end == std::string::npos ? FBuffer.size() : end + 1;
    if (end != std::string::npos && line[line.Length() - 1] == '\r')
        line.Delete(line.Length() - 1);
    return true;
}

void TMFile::WriteLine(const AnsiString& line)
{
    // Without this the line would land behind the bytes read ahead, not behind the last line read.
    ForgetReadAhead();
    Write(line + "\r\n");
}

void TMLogfile::Open()
{
    constexpr uint32_t patience = 500;
    if (FPath.IsEmpty())
        return;
    OpenHandle(O_WRONLY | O_CREAT | O_APPEND);
    for (const uint32_t start = Ticks(); flock(FHandle, LOCK_EX | LOCK_NB) != 0; Pause(10)) {
        // The unsigned difference stays right when Ticks wraps round: from 0xFFFFFFF0 to 0x10 it
        // is 32.
        if (Ticks() - start < patience)
            continue;
        Close();
        throw EFile(AnsiString("Plik \"") + FPath + "\" jest zajęty przez inny program");
    }
}

void TMLogfile::Log(const AnsiString& text)
{
    // An empty path turns logging off, here as in Open.
    if (!FPath.IsEmpty())
        Write(TdtTools(Now()).ToString(FForm) + " " + text + "\r\n");
}
