#pragma once
#include "transakcja.h"

inline namespace slvdb {

struct TSilnik;

// Whether others at work were in the way: the error itself says so, or one of its causes.
bool CzyZajete(const Exception& blad, const TSilnik& silnik);

// Programs that find the same old database take turns at bringing it up to date; the next one then sees what is done.
// For another program they wait as long as it takes, in short tries, and tell TPowiadomieniaUpgrade::Czekanie. Their
// own statements have no limit, since changing a large table may take long.
//
// Where the engine has no lock for this, they don't wait.
class TWylacznyUpgrade {
public:
    explicit TWylacznyUpgrade(TSLVBazaDanych& baza);    // aborts silently when the person gives up waiting
    ~TWylacznyUpgrade();
    TWylacznyUpgrade(const TWylacznyUpgrade&) = delete;
    TWylacznyUpgrade& operator=(const TWylacznyUpgrade&) = delete;

    // A transaction that begins with a statement by which older programs keep each other out. It waits for them too.
    std::unique_ptr<TTransakcjaLinku> RozpocznijTransakcje(const AnsiString& sql);

    // Work that may begin anew. For what others use it waits only briefly, since the whole shop stands in the queue
    // behind it. It tells TPowiadomieniaUpgrade::Czekanie and tries again until the connection's limit has passed since
    // the first refusal.
    void Powtarzaj(const std::function<void()>& praca);

    // Work that leaves no transaction open when it fails. Where a table stayed in use, the error names it.
    void Wykonaj(const std::function<void()>& praca);

private:
    TWylacznyUpgrade(TSLVBazaDanych& baza, const TSilnik& silnik);
    void CzekajNaInnyProgram(const std::function<bool()>& sprobuj);
    void Czekaj(const AnsiString& naCo, int przerwa, const std::function<bool()>& sprobuj);
    void OgraniczCzekanie(int ms);
    bool CzyZajeta(const AnsiString& tabela, const char* proba);
    AnsiString ZajetaTabela();

    TSLVBazaDanych& FBaza;
    const TSilnik& FSilnik;
    const int FLimit;    // of the connection, seconds; 0 none
    const TBezLimituCzasu FBezLimitu;
    const decltype(TMOdbcLink::OnQuery) FOnQuery;
    AnsiString FNieudane;    // the last statement that failed
    int FCzekanie = 0;       // for tables and rows in use, ms
    bool FZajety = false;
};

}    // namespace slvdb
