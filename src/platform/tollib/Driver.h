#pragma once
#include <functional>
#include <memory>

#include "tollib/SqlScanner.h"
#include "tollib/TMRows.h"

inline namespace tollib {

// What TMOdbcLink needs of a database driver. The real one speaks ODBC; a script of answers can stand in its place.
// Every call raises an EMException with one topic for each message of the driver.

// A statement that ran. It is freed with this object.
class TMDriverResult {
public:
    virtual ~TMDriverResult() = default;
    // Reads the first result that has columns into the rows (null: drops it) and all others to their end.
    virtual void Read(TMRows* rows) = 0;
};

class TMDriverConnection {
public:
    TMDriverConnection() = default;
    virtual ~TMDriverConnection() = default;        // rolls back and disconnects
    TMDriverConnection(const TMDriverConnection&) = delete;
    TMDriverConnection& operator=(const TMDriverConnection&) = delete;
    virtual AnsiString EngineName() const = 0;      // as the engine reports itself
    virtual bool IsDead() = 0;                      // asked after a failure

    virtual void BeginTransaction() = 0;
    virtual void EndTransaction(bool commit) = 0;   // ends it in any case; a failed commit rolls back and raises

    // Without parameters the text reaches the engine character for character. Only PostgreSQL's driver takes "?" in code for
    // a parameter and refuses the statement: functions, such as jsonb_exists, do the work of such operators.
    // The timeout counts in seconds, 0 none; MariaDB's driver has none.
    virtual std::unique_ptr<TMDriverResult> Execute(const AnsiString& text, const TMParams* params, int timeout) = 0;
    // Runs a statement once for each row; the columns are its parameters. When one row is refused, none is stored.
    virtual void ExecuteRows(const AnsiString& text, const TMRows& rows, int timeout) = 0;
};

// A mark inside a transaction, to which refused work goes back, in the words of the engine that calls itself so.
struct TSavepoint {
    TSavepoint(const AnsiString& engineName, const AnsiString& name);
    AnsiString Set, GoBack, Release;                // empty: it needs no release
};

TSqlSyntax SyntaxOf(const AnsiString& engineName);

// Connects through unixODBC.
std::unique_ptr<TMDriverConnection> ConnectOdbc(const AnsiString& connectText, int timeout);

}    // namespace tollib

inline namespace rtl {
namespace Seams {
// Makes a connection from a connect text; empty: ConnectOdbc.
extern std::function<std::unique_ptr<TMDriverConnection>(const AnsiString& connectText, int timeout)> DatabaseDriver;
}
}
