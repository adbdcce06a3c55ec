// The yardstick of benchmarks: ODBC without the library.
#pragma once
#include <sql.h>
#include <sqlext.h>

#include <stdexcept>
#include <string>

#include "wsparcie/serwery.h"

// The plain calls: one connection, one statement at a time.
class TOdbc {
public:
    // Connects to the data source named after the database. The ODBC version must be set before a
    // connection handle can be allocated, and without a prompt a bad name ends in an exception,
    // not a dialog.
    explicit TOdbc(const TProbnaBaza& baza)
    {
        SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &FSrodowisko);
        SQLSetEnvAttr(FSrodowisko, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
        SQLAllocHandle(SQL_HANDLE_DBC, FSrodowisko, &FPolaczenie);
        const std::string tekst = "DSN=" + baza.Nazwa.Utf8() + ";UID=slv;PWD=slv";
        Sprawdz(SQLDriverConnect(FPolaczenie, nullptr, Znaki(tekst.c_str()), SQL_NTS, nullptr, 0, nullptr,
                                 SQL_DRIVER_NOPROMPT));
    }
    // Handles are released in the reverse order, the connection before its environment.
    ~TOdbc()
    {
        SQLDisconnect(FPolaczenie);
        SQLFreeHandle(SQL_HANDLE_DBC, FPolaczenie);
        SQLFreeHandle(SQL_HANDLE_ENV, FSrodowisko);
    }
    // The caller frees the handle.
    SQLHSTMT Polecenie()
    {
        SQLHSTMT polecenie = nullptr;
        SQLAllocHandle(SQL_HANDLE_STMT, FPolaczenie, &polecenie);
        return polecenie;
    }
    void Wykonaj(const char* sql)
    {
        const SQLHSTMT polecenie = Polecenie();
        Sprawdz(SQLExecDirect(polecenie, Znaki(sql), SQL_NTS));
        SQLFreeHandle(SQL_HANDLE_STMT, polecenie);
    }
    // Commits what is open, then switches the mode: false begins a manual transaction and a later
    // true commits it.
    void Autocommit(bool tak)
    {
        SQLEndTran(SQL_HANDLE_DBC, FPolaczenie, SQL_COMMIT);
        SQLSetConnectAttr(FPolaczenie, SQL_ATTR_AUTOCOMMIT, reinterpret_cast<SQLPOINTER>(tak ? 1L : 0L), 0);
    }
    // ODBC declares its input texts without const.
    static SQLCHAR* Znaki(const char* tekst) { return reinterpret_cast<SQLCHAR*>(const_cast<char*>(tekst)); }
    // SQL_NO_DATA passes, because a delete that finds no rows may return it.
    static void Sprawdz(SQLRETURN wynik)
    {
        if (!SQL_SUCCEEDED(wynik) && wynik != SQL_NO_DATA)
            throw std::runtime_error("ODBC failed");
    }

private:
    SQLHENV FSrodowisko = nullptr;
    SQLHDBC FPolaczenie = nullptr;
};
