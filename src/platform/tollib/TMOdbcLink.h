#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "rtl/Classes.h"
#include "rtl/Program.h"
#include "tollib/TMParams.h"

inline namespace rtl { class Exception; }
class EMException;
class TKMQuery;
class TMCustomResultSet;
class TMUpdate;
inline namespace tollib {
class TMDriverConnection;
struct TMBesideLink;

// A lock that threads get in turn, where a plain one may go back to the same thread for seconds. Its holder may take it
// again.
class TTurnLock {
public:
    void lock()
    {
        if (FHolder != std::this_thread::get_id()) {
            const std::scoped_lock next(FNext);
            FInUse.lock();
            FHolder = std::this_thread::get_id();
        }
        FDepth++;
    }
    void unlock()
    {
        if (--FDepth > 0)
            return;
        FHolder = std::thread::id();
        FInUse.unlock();
    }

private:
    std::mutex FNext, FInUse;                       // whoever waits for the second keeps the others at the first
    std::atomic<std::thread::id> FHolder{};
    int FDepth = 0;
};
}

// What a link is doing when it calls OnQuery: before, succeeded and failed for each of six operations.
enum TMQueryContext {
    qcBeforeExecSQL, qcAfterExecSQL, qcErrorExecSQL,
    qcBeforeOpen, qcAfterOpen, qcErrorOpen,
    qcBeforeFetch, qcAfterFetch, qcErrorFetch,
    qcBeforeBeginUpdate, qcAfterBeginUpdate, qcErrorBeginUpdate,
    qcBeforePrepareUpdate, qcAfterPrepareUpdate, qcErrorPrepareUpdate,
    qcBeforeSendUpdate, qcAfterSendUpdate, qcErrorSendUpdate,
};

// A source of rows for queries.
class TMCustomDBLink : public TComponent {
    RTL_CLASS(TMCustomDBLink, TComponent)
    explicit TMCustomDBLink(TComponent* owner = nullptr) : TComponent(owner) {}

    void Open() { SetConnected(true); }
    std::unique_lock<TTurnLock> OpenAndKeep();      // other threads wait until the lock goes
    void Close() { SetConnected(false); }
    void SetConnected(bool connected);              // harmless when already so; disconnecting rolls back
    bool GetConnected() const;

    void ExecSQL(const AnsiString& text, TMParams* params = nullptr);   // one statement; no row hit is success
    // Where a refused statement took all earlier work with it, as after a deadlock, the rest and commit raise its error.
    void StartTransaction();                        // raises when one is open
    void Commit();                                  // raises when none is open; a failed one rolls back
    void Rollback();                                // harmless when none is open

    // SQL text literal in the connection's own style, also once it is lost; -1 no limit. Before, as TxTools::DBLiterals says.
    virtual AnsiString Literal(const AnsiString& text, int limit = -1) const;

    std::function<void(TMCustomDBLink* link, AnsiString& user, AnsiString& password)> OnBeforeConnect;
    // What a before-call leaves in the text is what runs; its exception stops the operation. A failed-call gets the exception.
    std::function<void(TMCustomDBLink* link, AnsiString& text, TMParams* params, TMQueryContext context, const Exception* exception)> OnQuery;

    // Runs one operation between its calls of OnQuery, with the text that the before-call left.
    void Report(TMQueryContext before, AnsiString text, TMParams* params,
                const std::function<void(const AnsiString& text)>& operation);

    virtual TMCustomResultSet* CreateResultSet(TKMQuery* query) = 0;   // the query's from then on
    virtual void* CreateSQLUpdate(TMUpdate*, int) { return nullptr; }
    virtual void DoConnect(const AnsiString& user, const AnsiString& password) = 0;
    virtual void DoDisconnect() = 0;
    virtual bool GetInTransaction() const = 0;
    virtual void DoStartTransaction() = 0;
    virtual void DoCommit() = 0;
    virtual void DoRollback() = 0;
    virtual void DoExecSQL(const AnsiString& text, TMParams* params) = 0;
    virtual bool IsReallyConnected() const { return FConnected; }

    TTurnLock InUse;                                // held by the thread that works with it, also while it calls OnQuery

protected:
    std::atomic<bool> FConnected = false;
};

// A database reached through ODBC. Threads may share it: a statement waits until that of another thread has ended, and
// belongs to the transaction that is open then.
class TMOdbcLink : public TMCustomDBLink {
    RTL_CLASS(TMOdbcLink, TMCustomDBLink)
    explicit TMOdbcLink(TComponent* owner = nullptr);
    ~TMOdbcLink() override;

    void ConnectLike(const TMOdbcLink& link);       // to the same place with the same account and limits
    void SetDataSourceName(const AnsiString& name) { FDataSourceName = name; }
    const AnsiString& GetDataSourceName() const { return FDataSourceName; }
    void SetConnectionTimeout(int seconds) { FConnectionTimeout = seconds; }
    int GetConnectionTimeout() const { return FConnectionTimeout; }
    void SetQueryTimeout(int seconds) { FQueryTimeout = seconds; }   // 0 none
    int GetQueryTimeout() const { return FQueryTimeout; }
    void SetBulkParArrayLen(int rows) { FBulkParArrayLen = rows; }   // rows that a batch sends at a time
    int GetBulkParArrayLen() const { return FBulkParArrayLen; }
    int Dialect = 1;                                // these three change nothing
    bool MultiRowFetch = true;
    bool ExtraFlag = false;

    // The text comes in with data source, user and password; the link connects with it as the handler leaves it.
    std::function<void(TMOdbcLink* link, AnsiString& text, const AnsiString& dsn, const AnsiString& user, const AnsiString& password, int& option, void*& window)> OnGetConnectString;

    AnsiString Literal(const AnsiString& text, int limit = -1) const override;
    TMCustomResultSet* CreateResultSet(TKMQuery* query) override;   // holds all rows in memory
    void DoConnect(const AnsiString& user, const AnsiString& password) override;
    void DoDisconnect() override;
    bool GetInTransaction() const override;
    uint32_t GetTransactionThread() const { return FTransactionThread; }    // that began the last one
    bool GetInOthersTransaction() const { return GetInTransaction() && FTransactionThread != Program::ThreadId(); }
    int GetTakenBack();                             // how many transactions were; waits for a commit under way
    void DoStartTransaction() override;
    void DoCommit() override;
    void DoRollback() override;
    void DoExecSQL(const AnsiString& text, TMParams* params) override;
    bool IsReallyConnected() const override;
    AnsiString GetEngineName() const;               // as the engine calls itself; empty while not connected
    bool GetLost() const { return FDead; }          // the last connection broke, it was not closed
    std::shared_ptr<TMBesideLink> GetBeside() const;   // null while no transaction is open; for any thread
    // For a connection in place of a broken one: every statement raises this until the transaction is rolled back.
    void SetTransactionLost(const EMException& reason);

    // One value of a connect text; special characters put it in braces. PostgreSQL's driver takes those around the name of
    // an account or a data source as part of it, but a password without them is changed at "%" and "+".
    static AnsiString ConnectValue(const AnsiString& value);
    static AnsiString ConnectUser(const AnsiString& user);

    // Lets the driver do something. After a failure it is asked whether the connection is dead. What neither reads nor
    // writes tables may go on where the engine has taken the open transaction back.
    void Drive(const std::function<void(TMDriverConnection& connection)>& work, bool withoutTables = false);

private:
    std::shared_ptr<TMBesideLink> ChangeBeside(std::shared_ptr<TMBesideLink> beside = nullptr);   // gives the last one
    bool HasLostTransaction(const EMException& failure);

    AnsiString FDataSourceName;
    int FConnectionTimeout = 0, FQueryTimeout = 0, FBulkParArrayLen = 1000;
    std::atomic<bool> FInTransaction = false, FDead = false;
    std::atomic<uint32_t> FTransactionThread = 0;
    int FTakenBack = 0;
    bool FHasWorked = false;                        // a statement has run in the open transaction
    std::atomic<int> FLiteralStyle = 0;             // none yet
    std::unique_ptr<EMException> FCollision;        // by which the engine ended the open transaction
    std::unique_ptr<TMDriverConnection> FConnection;
    mutable std::mutex FBesideGuard;
    std::shared_ptr<TMBesideLink> FBeside;
};

inline namespace tollib {

// A second connection beside an open transaction, for short work that has no part in it. It closes when the transaction
// ends, or when whoever uses it then has finished.
struct TMBesideLink {
    std::mutex InUse;                               // held by the one thread that works with the rest
    std::unique_ptr<TMOdbcLink> Link;               // null until it is needed
    bool Refused = false;                           // the transaction's own link does such work until the end
};

}    // namespace tollib
