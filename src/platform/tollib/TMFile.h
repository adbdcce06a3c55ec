#pragma once
#include "rtl/Classes.h"

// A file of bytes, Windows-1250 where it is text. A refused open raises EFile.
class TMCustomFile : public TComponent {
    RTL_CLASS(TMCustomFile, TComponent)
    explicit TMCustomFile(TComponent* owner = nullptr) : TComponent(owner) {}
    ~TMCustomFile() override;
    void SetPath(const AnsiString& path);           // closes an open file
    const AnsiString& GetPath() const { return FPath; }
    bool GetIsOpen() const { return FHandle >= 0; }
    virtual void Open() = 0;
    void Close();

protected:
    void OpenHandle(int flags);                     // flags of the system's open
    void Write(const AnsiString& text);
    [[noreturn]] void Fail(const char* what) const; // EFile with the path and the system's reason

    AnsiString FPath;
    int FHandle = -1;
};

class TMFile : public TMCustomFile {
    RTL_CLASS(TMFile, TMCustomFile)
    using TMCustomFile::TMCustomFile;
    void SetReadOnly(bool readOnly) { FReadOnly = readOnly; }
    void Open() override;                           // stands at the start; makes a missing file unless read-only
    long long GetSize() const;
    void SetPointer(long long place);
    void Truncate();                                // at the pointer
    void Flush();
    bool ReadLine(AnsiString& line, const char* = "\r\n");   // LF or CR LF; false at the end of the file
    void WriteLine(const AnsiString& line);         // adds CR LF

private:
    bool ReadAhead();
    void ForgetReadAhead();                         // the pointer is again where the caller believes it to be

    bool FReadOnly = false;
    std::string FBuffer;                            // read ahead by ReadLine
    size_t FBufferPlace = 0;
};

// Stamped entries, always at the end of the file. Open takes the file for itself until Close.
class TMLogfile : public TMCustomFile {
    RTL_CLASS(TMLogfile, TMCustomFile)
    using TMCustomFile::TMCustomFile;
    void SetDTFormat(int form) { FForm = form; }    // of the stamp, as in TdtTools
    void Open() override;                           // an empty path means no log; waits half a second for another writer
    void Log(const AnsiString& text);

private:
    int FForm = 7;
};
