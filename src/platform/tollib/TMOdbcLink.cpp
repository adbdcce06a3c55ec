#include "tollib/TMOdbcLink.h"

#include <clocale>
#include <utility>

#include "rtl/Exceptions.h"
#include "tollib/Driver.h"
#include "tollib/TMColumnRows.h"
#include "tollib/TxTools.h"

void TMCustomDBLink::SetConnected(bool connected)
{
    if (connected && !GetConnected()) {
        OpenAndKeep();
    } else if (!connected && FConnected) {
        FConnected = false;
        DoDisconnect();
    }
}

std::unique_lock<TTurnLock> TMCustomDBLink::OpenAndKeep()
{
    SetConnected(false);            // what a dead connection left
    AnsiString user, password;
    if (OnBeforeConnect)
        OnBeforeConnect(this, user, password);
    DoConnect(user, password);
    std::unique_lock turn(InUse);
    FConnected = true;
    return turn;
}

bool TMCustomDBLink::GetConnected() const { return FConnected && IsReallyConnected(); }

void TMCustomDBLink::ExecSQL(const AnsiString& text, TMParams* params)
{
    Report(qcBeforeExecSQL, text, params, [&](const AnsiString& sql) { DoExecSQL(sql, params); });
}

void TMCustomDBLink::StartTransaction()
{
    const std::scoped_lock turn(InUse);             // else another thread begins one in between
    if (GetInTransaction())
        throw EMException(nullptr, "Transakcja jest już otwarta");
    DoStartTransaction();
}

void TMCustomDBLink::Commit()
{
    if (!GetInTransaction())
        throw EMException(nullptr, "Nie ma otwartej transakcji");
    DoCommit();
}

void TMCustomDBLink::Rollback()
{
    if (GetInTransaction())
        DoRollback();
}

AnsiString TMCustomDBLink::Literal(const AnsiString& text, int limit) const { return TxTools(text).ToDBField(limit); }

void TMCustomDBLink::Report(TMQueryContext before, AnsiString text, TMParams* params,
                            const std::function<void(const AnsiString& text)>& operation)
{
    const std::scoped_lock turn(InUse);             // whoever holds it may put another OnQuery in its place
    const auto call = [&](int phase, const Exception* exception) {
        if (OnQuery)
            OnQuery(this, text, params, static_cast<TMQueryContext>(before + phase), exception);
    };
    call(0, nullptr);
    try {
        operation(text);
    } catch (const Exception& exception) {
        call(2, &exception);
        throw;
    }
    call(1, nullptr);
}

namespace {

// The rows of a statement, read whole.
class TMLoadedRows : public TMColumnRows {
public:
    TMLoadedRows(TMOdbcLink& link, TKMQuery* query) : TMColumnRows(&link, query), FOdbcLink(link) {}
    void DoOpen(const AnsiString& text, TMParams* params) override;

private:
    TMOdbcLink& FOdbcLink;
};

void TMLoadedRows::DoOpen(const AnsiString& text, TMParams* params)
{
    if (Trim(text).IsEmpty())
        return;
    const std::scoped_lock turn(FOdbcLink.InUse);    // rows that wait to be read are in the way of other statements
    std::unique_ptr<TMDriverResult> result;
    AnsiString sent;
    FOdbcLink.Report(qcBeforeOpen, text, params, [&](const AnsiString& sql) {
        sent = sql;
        FOdbcLink.Drive([&](TMDriverConnection& connection) {
            result = connection.Execute(sql, params, FOdbcLink.GetQueryTimeout());
        });
    });
    FOdbcLink.Report(qcBeforeFetch, sent, params, [&](const AnsiString&) {
        FOdbcLink.Drive([&](TMDriverConnection&) { result->Read(&FRows); });
    });
}

// Drivers read decimals through the C library. In a program with a Polish locale it expects a comma, and MariaDB's prices
// would end at the point.
class TPlainLocale {
public:
    TPlainLocale() : FBefore(uselocale(Plain())) {}
    ~TPlainLocale() { uselocale(FBefore); }
    TPlainLocale(const TPlainLocale&) = delete;
    TPlainLocale& operator=(const TPlainLocale&) = delete;

private:
    static locale_t Plain()
    {
        static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
        return plain;
    }

    const locale_t FBefore;                         // of this thread
};

}

TMOdbcLink::TMOdbcLink(TComponent* owner) : TMCustomDBLink(owner) {}

TMOdbcLink::~TMOdbcLink() = default;

void TMOdbcLink::ConnectLike(const TMOdbcLink& link)
{
    FDataSourceName = link.FDataSourceName;
    FConnectionTimeout = link.FConnectionTimeout;
    FQueryTimeout = link.FQueryTimeout;
    OnBeforeConnect = link.OnBeforeConnect;
    OnGetConnectString = link.OnGetConnectString;
}

AnsiString TMOdbcLink::Literal(const AnsiString& text, int limit) const
{
    return FLiteralStyle ? TxTools(text).ToDBField(limit, FLiteralStyle) : TMCustomDBLink::Literal(text, limit);
}

TMCustomResultSet* TMOdbcLink::CreateResultSet(TKMQuery* query) { return new TMLoadedRows(*this, query); }

void TMOdbcLink::DoConnect(const AnsiString& user, const AnsiString& password)
{
    const AnsiString source = AnsiString("DSN=") + ConnectUser(FDataSourceName) + ";";
    AnsiString text = source + "UID=" + ConnectUser(user) + ";PWD=" + ConnectValue(password);
    int option = 0;
    void* window = nullptr;
    if (OnGetConnectString)
        OnGetConnectString(this, text, FDataSourceName, user, password, option, window);
    try {
        FConnection = Seams::DatabaseDriver ? Seams::DatabaseDriver(text, FConnectionTimeout)
                                            : ConnectOdbc(text, FConnectionTimeout);
    } catch (const EMException& error) {
        // The driver manager doesn't say which data source it looked for. A host's own text may name another.
        if (error.GetMessage().Find("[IM002]") != 0 || text.Find(source) != 0)
            throw;
        throw EMException(&error, "Brak źródła danych ODBC \"" + FDataSourceName + "\" albo jego sterownika");
    }
    FDead = FInTransaction = false;

    const AnsiString engine = FConnection->EngineName();
    FLiteralStyle = engine.Find("PostgreSQL") == 0 ? 3 : engine.Find("MariaDB") == 0 || engine.Find("MySQL") == 0 ? 2 : 1;
}

void TMOdbcLink::DoDisconnect()
{
    const std::scoped_lock turn(InUse);
    ChangeBeside();
    FConnection.reset();
}

bool TMOdbcLink::GetInTransaction() const { return FInTransaction && GetConnected(); }

int TMOdbcLink::GetTakenBack()
{
    const std::scoped_lock turn(InUse);
    return FTakenBack;
}

void TMOdbcLink::DoStartTransaction()
{
    const std::scoped_lock turn(InUse);
    Drive([](TMDriverConnection& connection) { connection.BeginTransaction(); });
    FCollision.reset();
    FTransactionThread = Program::ThreadId();
    FInTransaction = true;
    ChangeBeside(std::make_shared<TMBesideLink>());
}

void TMOdbcLink::DoCommit()
{
    const std::scoped_lock turn(InUse);
    if (FCollision) {
        DoRollback();
        throw EMException(*FCollision);
    }
    FTakenBack++;                                   // unless it succeeds
    FInTransaction = false;
    const auto closedAtLast = ChangeBeside();
    Drive([](TMDriverConnection& connection) { connection.EndTransaction(true); });
    FTakenBack--;
}

void TMOdbcLink::DoRollback()
{
    const std::scoped_lock turn(InUse);
    FTakenBack++;
    FInTransaction = false;
    const auto closedAtLast = ChangeBeside();
    Drive([](TMDriverConnection& connection) { connection.EndTransaction(false); });
}

void TMOdbcLink::DoExecSQL(const AnsiString& text, TMParams* params)
{
    Drive([&](TMDriverConnection& connection) { connection.Execute(text, params, FQueryTimeout)->Read(nullptr); });
}

bool TMOdbcLink::IsReallyConnected() const { return FConnection && !FDead; }

std::shared_ptr<TMBesideLink> TMOdbcLink::GetBeside() const
{
    const std::scoped_lock guard(FBesideGuard);
    return FBeside;
}

std::shared_ptr<TMBesideLink> TMOdbcLink::ChangeBeside(std::shared_ptr<TMBesideLink> beside)
{
    const std::scoped_lock guard(FBesideGuard);
    return std::exchange(FBeside, std::move(beside));
}

void TMOdbcLink::SetTransactionLost(const EMException& reason)
{
    FCollision = std::make_unique<EMException>(reason);
    FInTransaction = true;
    ChangeBeside(std::make_shared<TMBesideLink>());
}

AnsiString TMOdbcLink::GetEngineName() const { return FConnection ? FConnection->EngineName() : AnsiString(); }

namespace {

AnsiString InBraces(const AnsiString& value, const char* special)
{
    if (!TxTools(value).ContainsAnyChar(special))
        return value;
    return AnsiString("{") + Replace(value, "}", "}}") + "}";
}

}

AnsiString TMOdbcLink::ConnectValue(const AnsiString& value) { return InBraces(value, "[]{}(),;?*=!@%+ '\"\\"); }

AnsiString TMOdbcLink::ConnectUser(const AnsiString& user) { return InBraces(user, "{};"); }

// PostgreSQL's driver goes back by the refused statement alone. But an error of syntax makes it begin a new transaction
// without a word, and some statements, such as "vacuum", leave one that takes nothing more.
bool TMOdbcLink::HasLostTransaction(const EMException& failure)
{
    if (failure.GetTopicCount() == 0)
        return false;
    const EMException::TTopic& first = failure.GetTopics(0);
    const AnsiString& code = first.GetCode();
    const char* question = "select 1 where now() = statement_timestamp()";    // has it begun just now?
    if (GetEngineName().Find("PostgreSQL") != 0) {
        // MariaDB: a row has changed since it was read; no room for more locks.
        if (first.GetDescription().Find("[40") == 0 || code == "MODBCDRV/1020" || code == "MODBCDRV/1206")
            return true;
        if (!(code == "MODBCDRV/1205"))
            return false;
        question = "select 1 from dual where @@innodb_rollback_on_timeout";    // MariaDB: a lock did not come in time
    }
    try {
        TMRows yes;
        FConnection->Execute(question, nullptr, FQueryTimeout)->Read(&yes);
        return FHasWorked && RowCount(yes) > 0;
    } catch (const EMException&) {
        return true;
    }
}

void TMOdbcLink::Drive(const std::function<void(TMDriverConnection& connection)>& work, bool withoutTables)
{
    const std::scoped_lock turn(InUse);
    if (!GetConnected())
        throw EMException(nullptr, "Brak połączenia z bazą danych");
    if (FInTransaction && FCollision && !withoutTables)  // else the engine would begin another one
        throw EMException(*FCollision);
    const TPlainLocale locale;
    try {
        work(*FConnection);
        FHasWorked = FInTransaction;
    } catch (const EMException& failure) {
        // PostgreSQL's driver does not notice every loss, but tells of it: the server was stopped, or does not answer.
        FDead = FConnection->IsDead() || failure.GetMessage().Find("[57P0") == 0 ||
                failure.GetMessage().Find("[08S01]") == 0;
        if (FDead) {                                // the transaction has ended, too
            FTakenBack += FInTransaction;
            ChangeBeside();
        }
        if (FInTransaction && !FDead && HasLostTransaction(failure))
            FCollision = std::make_unique<EMException>(failure);
        throw;
    }
}
