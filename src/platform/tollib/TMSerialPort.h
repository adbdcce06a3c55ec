#pragma once
#include "rtl/Classes.h"
#include "rtl/Descriptor.h"

enum TMBaudRate { br1200, br2400, br4800, br9600, br19200, br38400, br57600, br115200 };
enum TMParity { paNone, paEven, paOdd };
enum TMStopBits { sb1, sb2 };
enum TMByteSize { bs7, bs8 };

// A device on a serial line. COM1 to COM8 are the ports built in, /dev/ttyS0 to /dev/ttyS7; any device's path will do.
// Opening and reading raise EFile.
class TMSerialPort : public TComponent {
    RTL_CLASS(TMSerialPort, TComponent)
    explicit TMSerialPort(TComponent* owner = nullptr) : TComponent(owner) {}
    ~TMSerialPort() override { SetActive(false); }

    // Taken over when the port is opened.
    AnsiString PortName;
    TMBaudRate BaudRate = br9600;
    TMParity Parity = paNone;
    TMStopBits StopBits = sb1;
    TMByteSize ByteSize = bs8;
    int RxConstantTimeout = 0, TxConstantTimeout = 0;   // milliseconds

    bool GetActive() const { return FHandle >= 0; }
    void SetActive(bool active);                    // the port then belongs to this object alone
    void PurgeInputBuffer();
    // Waits for the first bytes, as long as the time-out says. Raises when the line is unplugged.
    void Receive(void* buffer, int max);
    int GetReceived() const { return FReceived; }

    // Ports with a name of their own, which they keep when a plug moves.
    static void PortNames(TStringList& names);

    // Texts of the values, in the order of their enumerations. An unknown text gives the fallback.
    static TMBaudRate String2BaudRate(const AnsiString& text, TMBaudRate fallback);
    static TMParity String2Parity(const AnsiString& text, TMParity fallback);
    static TMStopBits String2StopBits(const AnsiString& text, TMStopBits fallback);
    static TMByteSize String2ByteSize(const AnsiString& text, TMByteSize fallback);
    static AnsiString BaudRate2String(TMBaudRate value);
    static AnsiString Parity2String(TMParity value);
    static AnsiString StopBits2String(TMStopBits value);
    static AnsiString ByteSize2String(TMByteSize value);
    static void BaudRateStrings(TStringList& list);
    static void ParityStrings(TStringList& list);
    static void StopBitStrings(TStringList& list);
    static void ByteSizeStrings(TStringList& list);

private:
    bool SetLine();
    [[noreturn]] void Fail(const char* what) const;

    TDescriptor FHandle;
    int FReceived = 0;
};
