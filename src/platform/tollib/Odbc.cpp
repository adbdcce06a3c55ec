#include <openssl/crypto.h>
#include <sql.h>
#include <sqlext.h>

#include <algorithm>
#include <array>
#include <span>
#include <string>

#include "rtl/Exceptions.h"
#include "tollib/Driver.h"
#include "tollib/LineWatch.h"

namespace {

// Database objects may live until the very end of a program, when OpenSSL would already have cleaned up. PostgreSQL's
// driver still needs it then, and crashes.
[[maybe_unused]] const int keepOpenSsl = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

// The driver forbids "set names".
constexpr const char* polishSession[] = {
    "set session character_set_client = cp1250",
    "set session character_set_results = cp1250",
    "set session character_set_connection = cp1250",
    // Else a file that the server writes has a name which no program finds. Windows has names of its own.
    "set session character_set_filesystem = if(@@version_compile_os like 'Win%', @@character_set_filesystem, 'utf8mb4')",
};
// With WIN1250 one foreign letter in one row would make the whole select fail.
constexpr const char* unicodeSession[] = {
    "set client_encoding to 'UTF8'",
    "set standard_conforming_strings to on",
};

struct TEngine {
    const char* Name;                   // how the name begins by which it reports itself
    bool Utf8;                          // texts travel in UTF-8, else in Windows-1250
    bool RereadsRows;                   // the driver holds a result until the end, so a row can be fetched again
    bool ReadsAnyRow;                   // in pieces, not only one that was fetched by itself
    std::span<const char* const> Settings;   // sent before anybody's statement
    bool SavesTransactions;             // its word for a savepoint
    bool HidesAnswers;                  // the driver leaves rows unread that it did not expect, and misreads errors
    bool CutsAtNul;                     // texts end at a character with the code 0, parameters too
    TSqlSyntax Syntax;
};
// A connection may still be in the making while the program ends: nothing of this is freed before.
constexpr TEngine engines[] = {
    // clang-format off
    {"PostgreSQL",                 true,  true,  true,  unicodeSession, false, false, true,  postgresSyntax},
    {"MariaDB",                    false, true,  false, polishSession,  false, true,  false, mariaSyntax},
    {"MySQL",                      false, true,  false, polishSession,  false, false, false, mariaSyntax},
    {"Microsoft SQL Server",       false, false, false, {},             true,  false, false, {}},
    {"Adaptive Server Enterprise", false, false, false, {},             true,  false, false, {}},
    {"",                           false, false, false, {},             false, false, false, {}},
    // clang-format on
};

const TEngine& EngineOf(const std::string& name)
{
    return *std::find_if(std::begin(engines), std::end(engines),
                         [&](const TEngine& engine) { return name.rfind(engine.Name, 0) == 0; });
}

// Takes the first word off the front, in small letters, with the blanks before it.
std::string TakeWord(std::string_view& sql)
{
    sql.remove_prefix(std::min(sql.find_first_not_of(" \t\r\n\f\v"), sql.size()));
    std::string word;
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
    for (; !sql.empty() && isLetter(sql[0]); sql.remove_prefix(1))
        word += static_cast<char>(sql[0] < '_' ? sql[0] + 32 : sql[0]);
    return word;
}

bool Begins(const AnsiString& text, std::string_view word)
{
    const std::string code = CodeOf(text.Bytes(), mariaSyntax);    // without the remarks in front
    std::string_view sql = code;
    return TakeWord(sql) == word;
}

// MariaDB's driver leaves rows unread that it did not expect: they go to the next statement, or crash the program. With
// these words in front it takes any statement for a block, which may answer with rows. The server skips them: such a
// comment may hold another.
constexpr char mayAnswer[] = "/*!999999 /**/ begin not */ ";

// Frequent statements, of which the driver knows whether they answer; the words would double their time.
bool AnswersAsExpected(const AnsiString& text)
{
    static constexpr std::string_view frequent[] = {"select", "insert", "replace",   "update", "delete",
                                                    "call",   "start",  "savepoint", "release"};
    std::string_view sql = text.Bytes();
    if (sql.starts_with("/* "))                     // a remark
        sql.remove_prefix(std::min(sql.find("*/", 3), sql.size() - 2) + 2);
    if (sql.starts_with('{'))                       // the server knows no such brackets, the driver takes them off
        sql.remove_prefix(1);
    const std::string word = TakeWord(sql);
    if (word == "set" || word == "load") {    // the driver refuses "set names", and sends files only for a first "load"
        const std::string second = TakeWord(sql);
        return second == "session" || second == "transaction" || second == "names" || second == "data" ||
               second == "xml";
    }
    return std::ranges::find(frequent, word) != std::end(frequent) &&
           FindText(text, "returning") < 0;         // it overlooks some of these
}

[[noreturn]] void Refuse(const AnsiString& reason)
{
    EMException exception(nullptr, reason);
    exception.AddTopic("MODBCDRV/0", "Błąd ODBC", reason);
    throw exception;
}

// Drivers take it for the end of the text, and would store or run what stands before it.
void RefuseNul(std::string_view text)
{
    if (text.find('\0') != std::string_view::npos)
        Refuse("[22021] Baza danych nie przyjmuje tekstu ze znakiem o kodzie 0");
}

// PostgreSQL's driver would wait for ever for the end of data that goes through the connection. The server takes "stdin"
// and "stdout" for the same.
void RefuseCopyingThroughConnection(const AnsiString& text)
{
    if (FindText(text, "copy") < 0)
        return;
    const std::string code = CodeOf(text.Bytes(), postgresSyntax);
    std::string_view sql = code;
    bool begins = true, copies = false;
    for (std::string word, previous; !sql.empty(); previous = word) {
        word = TakeWord(sql);
        copies = begins ? word == "copy" : copies;
        if (copies && (previous == "to" || previous == "from") && (word == "stdout" || word == "stdin"))
            Refuse("[0A000] COPY działa tylko z plikiem na serwerze");
        begins = word.empty() && sql.starts_with(';');
        if (word.empty())
            sql.remove_prefix(std::min<size_t>(sql.size(), 1));
    }
}

SQLCHAR* Chars(const std::string& text) { return reinterpret_cast<SQLCHAR*>(const_cast<char*>(text.c_str())); }

SQLPOINTER Number(size_t value) { return reinterpret_cast<SQLPOINTER>(value); }

AnsiString FromDriver(std::string_view text, bool utf8)
{
    return utf8 ? AnsiString(text) : AnsiString::FromBytes(std::string(text));
}

// With these states PostgreSQL shows the whole refused row, a password in it, behind the first line.
AnsiString WithoutRow(const AnsiString& state, const AnsiString& message)
{
    const bool hasRow = state == "23502" || state == "23514" || state == "44000";
    const int lineEnd = message.Find("\n");
    return hasRow && lineEnd >= 0 ? message.Substring(0, lineEnd) : message;
}

[[noreturn]] void Raise(SQLSMALLINT type, SQLHANDLE handle, bool utf8)
{
    std::vector<EMException::TTopic> topics;
    const auto text = [&](SQLSMALLINT record, SQLSMALLINT field) {
        char buffer[4096] = "";
        SQLSMALLINT length = 0;
        SQLGetDiagField(type, handle, record, field, buffer, sizeof buffer, &length);
        return FromDriver(buffer, utf8);
    };
    // Field by field: the manager loses a whole record when its message holds a Polish letter in Windows-1250.
    SQLINTEGER number = 0;
    for (SQLSMALLINT i = 1; SQL_SUCCEEDED(SQLGetDiagField(type, handle, i, SQL_DIAG_NATIVE, &number, 0, nullptr)); i++) {
        const AnsiString state = text(i, SQL_DIAG_SQLSTATE);
        topics.emplace_back(AnsiString("MODBCDRV/") + ToText(number), "Błąd ODBC",
                            AnsiString("[") + state + "] " + WithoutRow(state, text(i, SQL_DIAG_MESSAGE_TEXT)));
    }
    if (topics.empty())
        topics.emplace_back("MODBCDRV/0", "Błąd ODBC", "[HY000] Sterownik nie podał przyczyny");

    EMException exception(nullptr, topics.front().GetDescription());
    for (const auto& topic : topics)
        exception.AddTopic(topic.GetCode(), topic.GetTitle(), topic.GetDescription());
    throw exception;
}

// Notices and refused time-outs are success. False when there is no data, or no more.
bool Check(SQLRETURN result, SQLSMALLINT type, SQLHANDLE handle, bool utf8)
{
    if (!SQL_SUCCEEDED(result) && result != SQL_NO_DATA)
        Raise(type, handle, utf8);
    return result != SQL_NO_DATA;
}

bool IsPlain(std::string_view text)
{
    return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) >= 0; });
}

SQLHENV Environment()
{
    // Lives as long as the program: drivers dislike being unloaded.
    static const SQLHENV environment = [] {
        SQLHENV handle = nullptr;
        SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &handle);
        SQLSetEnvAttr(handle, SQL_ATTR_ODBC_VERSION, Number(SQL_OV_ODBC3), 0);
        return handle;
    }();
    return environment;
}

TDateTime FromTimestamp(const SQL_TIMESTAMP_STRUCT& t)
{
    try {
        return FromParts({t.year, t.month, t.day, t.hour, t.minute, t.second, static_cast<int>(t.fraction / 1'000'000)});
    } catch (const EConvert&) {
        return 0;       // "infinity", years before Christ
    }
}

SQL_TIMESTAMP_STRUCT ToTimestamp(TDateTime date)
{
    const TDateParts p = PartsOf(date);
    const auto part = [](int value) { return static_cast<SQLUSMALLINT>(value); };
    return {static_cast<SQLSMALLINT>(p.Year), part(p.Month), part(p.Day), part(p.Hour), part(p.Minute), part(p.Second),
            static_cast<SQLUINTEGER>(p.Millisecond) * 1'000'000};
}

// How values of a driver's type come to us. What the table lacks comes as text.
struct TKind {
    SQLSMALLINT SqlType;
    TMFieldType FieldType;
    SQLSMALLINT Type;
};
constexpr TKind kinds[] = {
    // clang-format off
    {SQL_BIT,            ftInteger,  SQL_C_SBIGINT},
    {SQL_TINYINT,        ftInteger,  SQL_C_SBIGINT},
    {SQL_SMALLINT,       ftInteger,  SQL_C_SBIGINT},
    {SQL_INTEGER,        ftInteger,  SQL_C_SBIGINT},
    {SQL_BIGINT,         ftInteger,  SQL_C_SBIGINT},
    {SQL_NUMERIC,        ftExtended, SQL_C_DOUBLE},
    {SQL_DECIMAL,        ftExtended, SQL_C_DOUBLE},
    {SQL_REAL,           ftExtended, SQL_C_DOUBLE},
    {SQL_FLOAT,          ftExtended, SQL_C_DOUBLE},
    {SQL_DOUBLE,         ftExtended, SQL_C_DOUBLE},
    {SQL_TYPE_DATE,      ftDateTime, SQL_C_TYPE_TIMESTAMP},
    {SQL_TYPE_TIMESTAMP, ftDateTime, SQL_C_TYPE_TIMESTAMP},
    {SQL_BINARY,         ftText,     SQL_C_BINARY},
    {SQL_VARBINARY,      ftText,     SQL_C_BINARY},
    {SQL_LONGVARBINARY,  ftText,     SQL_C_BINARY},
    // clang-format on
};

TKind KindOf(SQLSMALLINT sqlType, SQLLEN digits, SQLLEN decimals)
{
    const bool wholeDecimal = (sqlType == SQL_NUMERIC || sqlType == SQL_DECIMAL) && decimals == 0 && digits <= 18;
    if (wholeDecimal)
        sqlType = SQL_BIGINT;
    for (const TKind& kind : kinds)
        if (kind.SqlType == sqlType)
            return kind;
    return {sqlType, ftText, SQL_C_CHAR};
}

// Places for the values of one column or parameter, one for each row that travels at a time.
class TPlaces {
public:
    TPlaces(SQLSMALLINT type, size_t textWidth)
        : FType(type), FWidth(IsText() ? textWidth : type == SQL_C_TYPE_TIMESTAMP ? sizeof(SQL_TIMESTAMP_STRUCT) : 8)
    {
    }
    void Resize(size_t rows)
    {
        FValues.resize(FWidth * rows);
        FLengths.resize(rows);
    }
    SQLSMALLINT GetType() const { return FType; }
    SQLLEN GetWidth() const { return static_cast<SQLLEN>(FWidth); }
    char* Values() { return FValues.data(); }
    SQLLEN* Lengths() { return FLengths.data(); }
    bool IsText() const { return FType == SQL_C_CHAR || FType == SQL_C_BINARY; }

    template <class T>
    T& At(size_t row) { return *reinterpret_cast<T*>(&FValues[FWidth * row]); }
    SQLLEN& Length(size_t row) { return FLengths[row]; }
    bool Fit(size_t rows) const
    {
        for (size_t row = 0; IsText() && row < rows; row++)
            if (!Fits(row))
                return false;
        return true;
    }
    // False for a text that is longer than its place.
    bool Fits(size_t row) const
    {
        const SQLLEN length = FLengths[row], terminator = FType == SQL_C_CHAR;
        return length == SQL_NULL_DATA || (length >= 0 && length + terminator <= GetWidth());
    }

private:
    SQLSMALLINT FType;
    size_t FWidth;
    std::vector<char> FValues;
    std::vector<SQLLEN> FLengths;
};

// The driver wants a place as wide as the longest text for every row, so rows with long texts travel a few at a time.
size_t RowsAtATime(const std::vector<const TMColumn*>& parameters)
{
    constexpr size_t most = 4 * 1024 * 1024;        // bytes
    size_t rowSize = 1;
    for (const TMColumn* column : parameters) {
        size_t longest = sizeof(SQL_TIMESTAMP_STRUCT);
        for (size_t row = 0; column->GetType() == ftText && row < column->GetCount(); row++)
            longest = std::max(longest, column->GetText(row).size());
        rowSize += longest;
    }
    return std::max<size_t>(most / rowSize, 1);
}

class TStatement : public TMDriverResult {
public:
    TStatement(SQLHDBC connection, const TEngine& engine, int timeout);
    ~TStatement() override { SQLFreeHandle(SQL_HANDLE_STMT, FHandle); }
    TStatement(const TStatement&) = delete;
    TStatement& operator=(const TStatement&) = delete;

    void Run(const AnsiString& text)
    {
        const std::string sql = Encoded(text);
        RefuseNul(sql);
        if (FEngine.Utf8)
            RefuseCopyingThroughConnection(text);
        const bool surprises = FEngine.HidesAnswers && !FInsertsArray && !AnswersAsExpected(text);
        if (!surprises) {
            SQLRETURN result = Send(sql);
            // A table has got another column between the driver's two questions. That only selects can hit.
            for (int i = 0; i < 10 && FEngine.HidesAnswers && !SQL_SUCCEEDED(result) && ErrorNumber() == 2057; i++)
                result = Send(sql);
            FReadable = Check(result);
            return;
        }
        SQLRETURN result = SQLPrepare(FHandle, Chars(mayAnswer + sql), SQL_NTS);
        if (SQL_SUCCEEDED(result))
            result = SQLExecute(FHandle);
        else if (ErrorNumber() == 1295 && !Begins(text, "set"))    // "set statement ... for execute" would crash
            result = Send(sql);    // nothing has run yet, and "prepare" the server takes only as it stands
        Check(result);
    }
    void Run(const AnsiString& text, const TMRows& parameters);
    void Read(TMRows* rows) override;

private:
    // MariaDB's driver sends a statement at once, but then reads what the server says of a faulty one as printf would:
    // near "like '%napój%'" ends the program. A prepared one is told as it stands, and so are refused rows of an array.
    SQLRETURN Send(const std::string& sql)
    {
        if (FInsertsArray || (FEngine.HidesAnswers && sql.find('%') != std::string::npos)) {
            const SQLRETURN result = SQLPrepare(FHandle, Chars(sql), SQL_NTS);
            if (SQL_SUCCEEDED(result))
                return SQLExecute(FHandle);
            if (ErrorNumber() != 1295)              // else the server takes it only as it stands
                return result;
        }
        return SQLExecDirect(FHandle, Chars(sql), SQL_NTS);
    }
    SQLINTEGER ErrorNumber() const
    {
        SQLINTEGER number = 0;
        SQLGetDiagField(SQL_HANDLE_STMT, FHandle, 1, SQL_DIAG_NATIVE, &number, 0, nullptr);
        return number;
    }
    void Set(SQLINTEGER attribute, size_t value) { SQLSetStmtAttr(FHandle, attribute, Number(value), 0); }
    bool Check(SQLRETURN result) const { return ::Check(result, SQL_HANDLE_STMT, FHandle, FEngine.Utf8); }
    std::string Encoded(const AnsiString& text) const { return FEngine.Utf8 ? text.Utf8() : text.Bytes(); }

    void BindParameter(const TMColumn& values, size_t from, size_t count);
    SQLLEN Attribute(size_t i, SQLUSMALLINT attribute);
    SQLSMALLINT TypeOf(size_t i);
    void DescribeColumns(TMRows& rows);
    size_t BindColumns();
    void ReadRows(TMRows& rows);
    void Store(size_t i, TMColumn& column);
    void StoreText(size_t i, size_t row, TMColumn& column);
    std::string ReadInPieces(size_t i, size_t row);

    const TEngine& FEngine;
    SQLHSTMT FHandle = nullptr;
    std::vector<TPlaces> FPlaces;                       // of the parameters, then of the columns
    std::vector<bool> FFixedLength;                     // columns that lose trailing blanks
    SQLULEN FFetched = 0;                               // rows in the places
    bool FInsertsArray = false;                         // sends MariaDB several rows at once
    bool FReadable = true;                              // not a "returning" that hit no row: the manager shows no columns
};

TStatement::TStatement(SQLHDBC connection, const TEngine& engine, int timeout) : FEngine(engine)
{
    ::Check(SQLAllocHandle(SQL_HANDLE_STMT, connection, &FHandle), SQL_HANDLE_DBC, connection, engine.Utf8);
    Set(SQL_ATTR_NOSCAN, SQL_NOSCAN_ON);
    if (engine.RereadsRows)
        Set(SQL_ATTR_CURSOR_TYPE, SQL_CURSOR_STATIC);
    if (timeout > 0)
        Set(SQL_ATTR_QUERY_TIMEOUT, static_cast<size_t>(timeout));
}

void TStatement::Run(const AnsiString& text, const TMRows& parameters)
{
    AnsiString statement;
    std::vector<const TMColumn*> used;
    int done = 0;
    for (const TMParamPlace& place : FindParams(text, FEngine.Syntax)) {
        const auto values = std::find_if(parameters.begin(), parameters.end(), [&](const TMColumn& column) {
            return AnsiCompareText(column.GetName(), place.Name) == 0;
        });
        if (values == parameters.end())
            continue;
        used.push_back(&*values);
        statement += text.Substring(done, place.From - done) + "?";
        done = place.From + 1 + place.Name.Length();
    }
    statement += text.Substring(done) + "\n";    // else PostgreSQL's driver hides the next row behind a remark "-- ..."

    // Of an array MariaDB's drivers tell refused rows only for plain inserts. For others the rows go one by one.
    const size_t count = RowCount(parameters);
    FInsertsArray = FEngine.HidesAnswers && count > 1 && Begins(text, "insert") && FindText(text, "select") < 0 &&
                    FindText(text, "returning") < 0;
    const size_t part = FEngine.HidesAnswers && !FInsertsArray ? 1 : RowsAtATime(used);
    if (count > 1)
        Set(SQL_ATTR_CURSOR_TYPE, SQL_CURSOR_FORWARD_ONLY);     // else PostgreSQL's driver sends the rows one by one
    for (size_t from = 0; from < count; from += part) {
        if (from > 0)
            Read(nullptr);
        FPlaces.clear();
        const size_t rows = std::min(part, count - from);
        Set(SQL_ATTR_PARAMSET_SIZE, rows);
        for (const TMColumn* values : used)
            BindParameter(*values, from, rows);
        Run(statement);
    }
}

void TStatement::BindParameter(const TMColumn& values, size_t from, size_t count)
{
    struct TParameterKind {
        SQLSMALLINT Type, SqlType;
        SQLULEN Size;
        SQLSMALLINT Decimals;
    };
    static constexpr TParameterKind parameterKinds[] = {    // by TMFieldType
        {SQL_C_CHAR, SQL_VARCHAR, 1, 0},
        {SQL_C_SBIGINT, SQL_BIGINT, 19, 0},
        {SQL_C_DOUBLE, SQL_DOUBLE, 15, 0},
        {SQL_C_DOUBLE, SQL_DOUBLE, 15, 0},
        {SQL_C_TYPE_TIMESTAMP, SQL_TYPE_TIMESTAMP, 23, 3},
    };
    TParameterKind kind = parameterKinds[values.GetType()];
    std::vector<std::string> texts(kind.Type == SQL_C_CHAR ? count : 0);
    for (size_t row = 0; row < texts.size(); row++) {
        texts[row] = Encoded(values.AsString(from + row));
        if (FEngine.CutsAtNul)
            RefuseNul(texts[row]);
        kind.Size = std::max(kind.Size, texts[row].size());
    }

    TPlaces& places = FPlaces.emplace_back(kind.Type, kind.Size);
    places.Resize(count);
    for (size_t i = 0; i < count; i++) {
        const size_t row = from + i;
        places.Length(i) = values.IsNull(row) ? SQL_NULL_DATA : places.GetWidth();
        if (values.IsNull(row))
            continue;
        switch (kind.Type) {
        case SQL_C_CHAR:
            places.Length(i) = static_cast<SQLLEN>(texts[i].copy(&places.At<char>(i), texts[i].size()));
            break;
        case SQL_C_SBIGINT: places.At<int64_t>(i) = values.GetInteger(row); break;
        case SQL_C_DOUBLE: places.At<double>(i) = values.GetFloat(row); break;
        default: places.At<SQL_TIMESTAMP_STRUCT>(i) = ToTimestamp(values.GetFloat(row));
        }
    }
    Check(SQLBindParameter(FHandle, static_cast<SQLUSMALLINT>(FPlaces.size()), SQL_PARAM_INPUT, kind.Type, kind.SqlType,
                           kind.Size, kind.Decimals, places.Values(), places.GetWidth(), places.Lengths()));
}

void TStatement::Read(TMRows* rows)
{
    if (FInsertsArray)              // it answers with nothing; MariaDB's driver 3.2.9 would tell of results without end
        return;
    do {
        SQLSMALLINT columns = 0;
        Check(SQLNumResultCols(FHandle, &columns));
        if (columns > 0 && rows) {
            if (FReadable) {
                rows->resize(static_cast<size_t>(columns));
                ReadRows(*rows);
            }
            rows = nullptr;
        }
        FReadable = Check(SQLMoreResults(FHandle));
    } while (FReadable);
}

SQLLEN TStatement::Attribute(size_t i, SQLUSMALLINT attribute)
{
    SQLLEN value = 0;
    Check(SQLColAttribute(FHandle, static_cast<SQLUSMALLINT>(i + 1), attribute, nullptr, 0, nullptr, &value));
    return value;
}

// Asked for the exact type, as SQLDescribeCol does, PostgreSQL's driver looks every table up in the catalogue.
SQLSMALLINT TStatement::TypeOf(size_t i)
{
    constexpr SQLLEN timeWidth = 8;         // of "12:30:00"; dates are wider
    const auto type = static_cast<SQLSMALLINT>(Attribute(i, SQL_DESC_TYPE));
    if (type != SQL_DATETIME)
        return type;
    return Attribute(i, SQL_DESC_LENGTH) > timeWidth ? SQL_TYPE_TIMESTAMP : SQL_TYPE_TIME;
}

void TStatement::DescribeColumns(TMRows& rows)
{
    constexpr size_t usualText = 512;       // bytes; longer ones are read in pieces
    FPlaces.clear();
    for (size_t i = 0; i < rows.size(); i++) {
        SQLCHAR name[256];
        Check(SQLColAttribute(FHandle, static_cast<SQLUSMALLINT>(i + 1), SQL_DESC_NAME, name, sizeof name, nullptr, nullptr));
        const SQLSMALLINT type = TypeOf(i);
        const TKind kind = KindOf(type, Attribute(i, SQL_DESC_PRECISION), Attribute(i, SQL_DESC_SCALE));
        rows[i] = TMColumn(FromDriver(reinterpret_cast<char*>(name), FEngine.Utf8), kind.FieldType);
        const auto width = static_cast<size_t>(Attribute(i, SQL_DESC_LENGTH));
        FPlaces.emplace_back(kind.Type, std::min<size_t>(usualText, width * (FEngine.Utf8 ? 2 : 1)) + 1);
        FFixedLength.push_back(type == SQL_CHAR || type == SQL_WCHAR);
    }
}

// Binds places for as many rows as fit the processor's cache, and returns their number.
size_t TStatement::BindColumns()
{
    constexpr size_t blockSize = 256 * 1024;
    size_t rowSize = 0;
    for (const TPlaces& places : FPlaces)
        rowSize += static_cast<size_t>(places.GetWidth()) + sizeof(SQLLEN);
    SQLLEN expected = 0;
    SQLRowCount(FHandle, &expected);        // some drivers know it, others say -1
    const size_t most = expected > 0 ? std::min<size_t>(static_cast<size_t>(expected), 1000) : 1000;
    const size_t block = FEngine.RereadsRows ? std::clamp<size_t>(blockSize / rowSize, 1, most) : 1;
    for (size_t i = 0; i < FPlaces.size(); i++) {
        TPlaces& places = FPlaces[i];
        places.Resize(block);
        Check(SQLBindCol(FHandle, static_cast<SQLUSMALLINT>(i + 1), places.GetType(), places.Values(), places.GetWidth(),
                         places.Lengths()));
    }
    return block;
}

void TStatement::ReadRows(TMRows& rows)
{
    DescribeColumns(rows);
    size_t block = BindColumns();
    Set(SQL_ATTR_ROW_ARRAY_SIZE, block);
    SQLSetStmtAttr(FHandle, SQL_ATTR_ROWS_FETCHED_PTR, &FFetched, 0);

    const auto fits = [&](const TPlaces& places) { return places.Fit(FFetched); };
    while (Check(SQLFetch(FHandle))) {
        if (block > 1 && !FEngine.ReadsAnyRow && !std::all_of(FPlaces.begin(), FPlaces.end(), fits)) {
            // Only a row fetched by itself can be read in pieces, so it goes on row by row from the start of this block.
            block = 1;
            Set(SQL_ATTR_ROW_ARRAY_SIZE, block);
            Check(SQLFetchScroll(FHandle, SQL_FETCH_ABSOLUTE, static_cast<SQLLEN>(RowCount(rows) + 1)));
        }
        for (size_t i = 0; i < rows.size(); i++)
            Store(i, rows[i]);
    }
    for (TMColumn& column : rows)
        column.ShrinkToFit();
    SQLFreeStmt(FHandle, SQL_UNBIND);
}

void TStatement::Store(size_t i, TMColumn& column)
{
    TPlaces& places = FPlaces[i];
    for (size_t row = 0; row < FFetched; row++) {
        if (places.Length(row) == SQL_NULL_DATA) {
            column.AddNull();
            continue;
        }
        switch (places.GetType()) {
        case SQL_C_SBIGINT: column.AddInteger(places.At<int64_t>(row)); break;
        case SQL_C_DOUBLE: column.AddFloat(places.At<double>(row)); break;
        case SQL_C_TYPE_TIMESTAMP: column.AddFloat(FromTimestamp(places.At<SQL_TIMESTAMP_STRUCT>(row))); break;
        default: StoreText(i, row, column);
        }
    }
}

void TStatement::StoreText(size_t i, size_t row, TMColumn& column)
{
    TPlaces& places = FPlaces[i];
    std::string pieces;
    std::string_view text(&places.At<char>(row), 0);
    if (places.Fits(row))
        text = {text.data(), static_cast<size_t>(places.Length(row))};
    else
        text = pieces = ReadInPieces(i, row);
    if (FFixedLength[i])
        text = text.substr(0, text.find_last_not_of(' ') + 1);
    if (FEngine.Utf8 && places.GetType() == SQL_C_CHAR && !IsPlain(text))
        column.AddText(AnsiString(text).Bytes());
    else
        column.AddText(text);
}

std::string TStatement::ReadInPieces(size_t i, size_t row)
{
    if (FEngine.ReadsAnyRow)
        Check(SQLSetPos(FHandle, row + 1, SQL_POSITION, SQL_LOCK_NO_CHANGE));
    const SQLSMALLINT type = FPlaces[i].GetType();
    const size_t terminator = type == SQL_C_CHAR;
    const SQLLEN known = FPlaces[i].Length(row);
    std::string text;
    for (size_t done = 0, piece = known > 0 ? static_cast<size_t>(known) + terminator : 64 * 1024;; piece *= 2) {
        text.resize(done + piece);
        SQLLEN left = 0;
        if (!Check(SQLGetData(FHandle, static_cast<SQLUSMALLINT>(i + 1), type, &text[done],
                              static_cast<SQLLEN>(piece), &left)))
            return text.substr(0, done);
        const bool last = left >= 0 && static_cast<size_t>(left) + terminator <= piece;
        done += last ? static_cast<size_t>(left) : piece - terminator;
        if (last)
            return text.substr(0, done);
    }
}

class TConnection : public TMDriverConnection {
public:
    TConnection(const AnsiString& connectText, int timeout)
    {
        Check(SQLAllocHandle(SQL_HANDLE_DBC, Environment(), &FHandle));
        try {
            Connect(connectText, timeout);
        } catch (...) {
            Free();
            throw;
        }
    }
    ~TConnection() override
    {
        SQLEndTran(SQL_HANDLE_DBC, FHandle, SQL_ROLLBACK);
        Free();
    }
    TConnection(const TConnection&) = delete;
    TConnection& operator=(const TConnection&) = delete;

    AnsiString EngineName() const override { return AnsiString::FromBytes(FEngineName); }
    bool IsDead() override;
    void BeginTransaction() override;
    void EndTransaction(bool commit) override;
    std::unique_ptr<TMDriverResult> Execute(const AnsiString& text, const TMParams* params, int timeout) override;
    void ExecuteRows(const AnsiString& text, const TMRows& rows, int timeout) override;

private:
    void Check(SQLRETURN result) const { ::Check(result, SQL_HANDLE_DBC, FHandle, FEngine->Utf8); }
    void Connect(const AnsiString& connectText, int timeout);
    void Free();
    bool SetAutocommit(size_t value)
    {
        return SQL_SUCCEEDED(SQLSetConnectAttr(FHandle, SQL_ATTR_AUTOCOMMIT, Number(value), 0));
    }
    void FinishEndOfTransaction();
    void Run(const AnsiString& text);                       // empty: nothing

    SQLHDBC FHandle = nullptr;
    std::string FEngineName;
    const TEngine* FEngine = &EngineOf("PostgreSQL");       // until it has told its name; messages come in UTF-8
    bool FInTransaction = false;
    bool FAutocommitDue = false;                            // the end of a transaction could not switch it on
};

// These hold whatever the data source says. Drivers pass over the words of others.
constexpr const char ownOptions[] =
    ";FORWARDONLY=0"        // MariaDB: else no row can be fetched again, and long texts fail
    ";PSCACHESIZE=0"        // MariaDB, driver 3.2: else statements that it knows fail after a table's change, or crash
    ";AUTO_RECONNECT=0"     // MariaDB: else it goes on without the transaction's first half, and in other letters
    ";LFConversion=0"       // PostgreSQL: else line ends come back other than they were stored
    ";UseDeclareFetch=0"    // else some statements with parameters fail
    ";Protocol=7.4-2";      // else a failed statement silently throws away the transaction's earlier work

// MariaDB's data sources may allow several statements in one text. Behind a call the driver leaves some of them out, and
// tells the failure of a later one without its reason. It stays allowed where they begin with several themselves.
std::string OneStatementAtATime(const std::string& connectText)
{
    const std::string first = Setting(connectText, "INITSTMT");
    if (first.find(';') < first.find_last_not_of("; "))
        return "";
    constexpr int severalStatements = 1 << 26;
    std::string text;
    for (const std::string name : {"OPTION", "OPTIONS"})
        if (const int options = NumberIn(connectText, name.c_str()); options & severalStatements)
            text += ";" + name + "=" + std::to_string(options & ~severalStatements);
    return text;
}

void TConnection::Connect(const AnsiString& connectText, int timeout)
{
    std::string text = connectText.Utf8();
    if (timeout > 0) {
        SQLSetConnectAttr(FHandle, SQL_ATTR_LOGIN_TIMEOUT, Number(static_cast<size_t>(timeout)), 0);
        text += ";CONN_TIMEOUT=" + std::to_string(timeout);   // MariaDB's driver: else a silent server is waited for forever
    }
    text += OneStatementAtATime(text) + ownOptions;
    RefuseNul(text);
    const TLineWatch watch(text);
    text += watch.GetOptions();
    Check(SQLDriverConnect(FHandle, nullptr, Chars(text), SQL_NTS, nullptr, 0, nullptr,
                           SQL_DRIVER_NOPROMPT));
    watch.Begin();
    char name[128] = "";
    Check(SQLGetInfo(FHandle, SQL_DBMS_NAME, name, sizeof name, nullptr));
    FEngineName = name;
    FEngine = &EngineOf(FEngineName);
    for (const char* setting : FEngine->Settings)
        Run(setting);
}

void TConnection::Free()
{
    SQLDisconnect(FHandle);
    SQLFreeHandle(SQL_HANDLE_DBC, FHandle);
}

bool TConnection::IsDead()
{
    SQLUINTEGER dead = SQL_CD_FALSE;
    return SQL_SUCCEEDED(SQLGetConnectAttr(FHandle, SQL_ATTR_CONNECTION_DEAD, &dead, 0, nullptr)) && dead == SQL_CD_TRUE;
}

void TConnection::Run(const AnsiString& text)
{
    if (!text.IsEmpty())
        TStatement(FHandle, *FEngine, 0).Run(text);
}

void TConnection::BeginTransaction()
{
    FinishEndOfTransaction();
    if (!SetAutocommit(SQL_AUTOCOMMIT_OFF))
        Raise(SQL_HANDLE_DBC, FHandle, FEngine->Utf8);
    FInTransaction = true;
}

// MariaDB's driver asks the server to switch autocommit on again. When the connection dies at that moment, the work is
// stored all the same; the next statement tells that the connection is gone.
void TConnection::EndTransaction(bool commit)
{
    FInTransaction = false;
    try {
        Check(SQLEndTran(SQL_HANDLE_DBC, FHandle, commit ? SQL_COMMIT : SQL_ROLLBACK));
    } catch (const Exception&) {
        SQLEndTran(SQL_HANDLE_DBC, FHandle, SQL_ROLLBACK);
        FAutocommitDue = !SetAutocommit(SQL_AUTOCOMMIT_ON);
        throw;
    }
    FAutocommitDue = !SetAutocommit(SQL_AUTOCOMMIT_ON);
}

// Else the next statements would wait for a commit that never comes.
void TConnection::FinishEndOfTransaction()
{
    if (FAutocommitDue && !SetAutocommit(SQL_AUTOCOMMIT_ON))
        Raise(SQL_HANDLE_DBC, FHandle, FEngine->Utf8);
    FAutocommitDue = false;
}

std::unique_ptr<TMDriverResult> TConnection::Execute(const AnsiString& text, const TMParams* params, int timeout)
{
    FinishEndOfTransaction();
    auto statement = std::make_unique<TStatement>(FHandle, *FEngine, timeout);
    if (params && params->GetCount() > 0) {
        TMRows values;
        AddRow(values, *params);
        statement->Run(text, values);
    } else {
        statement->Run(text);
    }
    return statement;
}

void TConnection::ExecuteRows(const AnsiString& text, const TMRows& rows, int timeout)
{
    // Some drivers send an array in several parts and keep the earlier ones when a later one is refused.
    const bool inside = FInTransaction;
    const TSavepoint savepoint(EngineName(), "PrzedPaczka");
    inside ? Run(savepoint.Set) : BeginTransaction();
    try {
        TStatement statement(FHandle, *FEngine, timeout);
        statement.Run(text, rows);
        statement.Read(nullptr);
        if (!inside && FEngine->HidesAnswers)
            Run("select 1");        // else MariaDB's driver 3.2.9 sends no commit behind an array, and tells no failure
    } catch (const Exception&) {
        try {
            inside ? Run(savepoint.GoBack) : EndTransaction(false);
        } catch (const Exception&) {
            // The savepoint is gone: PostgreSQL's driver takes back a transaction that had no other statement yet. Or the
            // connection is, and the batch with it. The first failure says why.
            SQLEndTran(SQL_HANDLE_DBC, FHandle, SQL_ROLLBACK);
        }
        throw;
    }
    inside ? Run(savepoint.Release) : EndTransaction(true);
}

}

TSavepoint::TSavepoint(const AnsiString& engineName, const AnsiString& name)
    : Set("savepoint " + name), GoBack("rollback to savepoint " + name), Release("release savepoint " + name)
{
    if (!EngineOf(engineName.Bytes()).SavesTransactions)
        return;
    // The transaction itself begins with the first statement that reads a table.
    Set = "declare @jest int select @jest = count(*) from sysobjects where id = 1 save transaction " + name;
    GoBack = "rollback transaction " + name;
    Release = "";
}

TSqlSyntax tollib::SyntaxOf(const AnsiString& engineName) { return EngineOf(engineName.Bytes()).Syntax; }

std::unique_ptr<TMDriverConnection> tollib::ConnectOdbc(const AnsiString& connectText, int timeout)
{
    return std::make_unique<TConnection>(connectText, timeout);
}
