#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "rtl/Exceptions.h"
#include "tollib/TMParams.h"

// What TMOdbcLink needs of a database driver. The real one speaks ODBC; a script of answers can stand in its place.

struct TMDriverColumn {
    AnsiString Name;
    TMFieldType Type = ftText;
};

// Takes the rows of a result as the driver reads them: columns once, then a value for each column of each row.
class TMDriverSink {
public:
    virtual ~TMDriverSink() = default;
    virtual void Columns(const std::vector<TMDriverColumn>& columns) = 0;
    virtual void Null(int column) = 0;
    virtual void Text(int column, const char* bytes, size_t count) = 0;   // Windows-1250
    virtual void Integer(int column, int value) = 0;
    virtual void Float(int column, double value) = 0;                     // also dates
    virtual void EndRow() = 0;
};

class TMDriverConnection {
public:
    virtual ~TMDriverConnection() = default;        // disconnects
    virtual AnsiString EngineName() const = 0;      // as the engine reports itself
    virtual bool IsDead() = 0;                      // asked after a failure
    virtual void SetAutocommit(bool on) = 0;
    virtual void EndTransaction(bool commit) = 0;
    // Runs one text to the end of its results. The rows of the first result with columns go to the sink; null: dropped.
    virtual void Execute(const AnsiString& text, const TMParams* params, int timeout, TMDriverSink* sink) = 0;
    // Runs a statement once for each row of values.
    virtual void ExecuteRows(const AnsiString& text, const std::vector<TMParams>& rows, int timeout) = 0;
};

namespace Seams {
// Makes a connection from a connect text; empty: unixODBC.
extern std::function<std::unique_ptr<TMDriverConnection>(const AnsiString& connectText, int timeout)> DatabaseDriver;
}
