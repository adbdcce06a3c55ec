#include "tollib/TMSerialPort.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <termios.h>

#include <cerrno>
#include <cstring>

#include "rtl/Exceptions.h"
#include "rtl/Files.h"

namespace {

struct TSetting {
    const char* Text;
    tcflag_t Flags;         // of the line
};
constexpr TSetting baudRates[] = {{"1200", B1200},   {"2400", B2400},   {"4800", B4800},   {"9600", B9600},
                                  {"19200", B19200}, {"38400", B38400}, {"57600", B57600}, {"115200", B115200}};
constexpr TSetting parities[] = {{"brak", 0}, {"parzysta", PARENB}, {"nieparzysta", PARENB | PARODD}};
constexpr TSetting stopBits[] = {{"1", 0}, {"2", CSTOPB}};
constexpr TSetting byteSizes[] = {{"7", CS7}, {"8", CS8}};

template <class T, size_t N>
T ValueOf(const TSetting (&settings)[N], const AnsiString& text, T fallback)
{
    for (size_t i = 0; i < N; i++)
        if (AnsiCompareText(Trim(text), settings[i].Text) == 0)
            return static_cast<T>(i);
    return fallback;
}

template <size_t N>
void List(const TSetting (&settings)[N], TStringList& list)
{
    list.Clear();
    for (const TSetting& setting : settings)
        list.Add(setting.Text);
}

std::string DeviceOf(const AnsiString& name)
{
    const AnsiString port = AnsiUpperCase(Trim(name));
    const int number = port.Length() == 4 && port.Find("COM") == 0 ? port[3] - '0' : 0;
    return number >= 1 && number <= 8 ? "/dev/ttyS" + std::to_string(number - 1) : Files::Native(Trim(name));
}

}

void TMSerialPort::Fail(const char* what) const
{
    const AnsiString reason(std::string_view(std::strerror(errno)));
    throw EFile(AnsiString(what) + " \"" + PortName + "\": " + reason);
}

// Bytes as they come, and no waiting for a carrier.
bool TMSerialPort::SetLine()
{
    termios line{};
    if (tcgetattr(FHandle, &line) != 0)
        return false;
    cfmakeraw(&line);
    line.c_cflag &= ~static_cast<tcflag_t>(CSIZE | CSTOPB | PARENB | PARODD | CRTSCTS);
    line.c_cflag |= CLOCAL | CREAD | parities[Parity].Flags | stopBits[StopBits].Flags | byteSizes[ByteSize].Flags;
    cfsetspeed(&line, baudRates[BaudRate].Flags);
    return tcsetattr(FHandle, TCSANOW, &line) == 0;
}

void TMSerialPort::SetActive(bool active)
{
    if (active == GetActive())
        return;
    if (!active) {
        ioctl(FHandle, TIOCNXCL);
        FHandle = TDescriptor();
        return;
    }
    FHandle = TDescriptor(open(DeviceOf(PortName).c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC));
    // The lock keeps out an administrator's programs too, which may open what another has for itself.
    if (FHandle >= 0 && flock(FHandle, LOCK_EX | LOCK_NB) == 0 && ioctl(FHandle, TIOCEXCL) == 0 && SetLine())
        return;
    const int error = errno;
    FHandle = TDescriptor();
    errno = error == EWOULDBLOCK ? EBUSY : error;
    Fail("Nie można otworzyć portu");
}

void TMSerialPort::PurgeInputBuffer() { tcflush(FHandle, TCIFLUSH); }

void TMSerialPort::Receive(void* buffer, int max)
{
    FReceived = 0;
    pollfd line{FHandle, POLLIN, 0};
    if (poll(&line, 1, RxConstantTimeout) <= 0)
        return;
    const ssize_t count = read(FHandle, buffer, static_cast<size_t>(max));
    if (count < 0 && (errno == EAGAIN || errno == EINTR))
        return;
    if (count <= 0) {       // a silent line doesn't answer at all
        errno = count < 0 ? errno : EIO;
        Fail("Błąd odczytu z portu");
    }
    FReceived = static_cast<int>(count);
}

void TMSerialPort::PortNames(TStringList& names)
{
    Files::Find("/dev/serial/by-id/*", names);
    for (int i = 0; i < names.GetCount(); i++)
        names[i] = Replace(names[i], "\\", "/");
}

TMBaudRate TMSerialPort::String2BaudRate(const AnsiString& text, TMBaudRate fallback) { return ValueOf(baudRates, text, fallback); }
TMParity TMSerialPort::String2Parity(const AnsiString& text, TMParity fallback) { return ValueOf(parities, text, fallback); }
TMStopBits TMSerialPort::String2StopBits(const AnsiString& text, TMStopBits fallback) { return ValueOf(stopBits, text, fallback); }
TMByteSize TMSerialPort::String2ByteSize(const AnsiString& text, TMByteSize fallback) { return ValueOf(byteSizes, text, fallback); }

AnsiString TMSerialPort::BaudRate2String(TMBaudRate value) { return baudRates[value].Text; }
AnsiString TMSerialPort::Parity2String(TMParity value) { return parities[value].Text; }
AnsiString TMSerialPort::StopBits2String(TMStopBits value) { return stopBits[value].Text; }
AnsiString TMSerialPort::ByteSize2String(TMByteSize value) { return byteSizes[value].Text; }

void TMSerialPort::BaudRateStrings(TStringList& list) { List(baudRates, list); }
void TMSerialPort::ParityStrings(TStringList& list) { List(parities, list); }
void TMSerialPort::StopBitStrings(TStringList& list) { List(stopBits, list); }
void TMSerialPort::ByteSizeStrings(TStringList& list) { List(byteSizes, list); }
