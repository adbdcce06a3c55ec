#pragma once
#include "USLVDB.h"

// Rules for the passwords of a database's users, kept there as the settings group UserPWDCfg.
class TSLVUserPwdCfg {
public:
    bool CaseSensitive = false;     // letter case counts in new passwords
    bool StrongPWD = false;         // new passwords must be strong; needs CaseSensitive
    bool GlobalOverride = false;    // the rules bind all shops of the network

    TSLVUserPwdCfg& CopyFrom(const TSLVUserPwdCfg& inne) { return *this = inne; }

    // Without the flag GlobalOverride is neither read nor kept in the database.
    void ReadCfg(TSLVBazaDanych* baza, bool zSiecia);
    void WriteCfg(TSLVBazaDanych* baza, bool zSiecia) const;
    void SetOneParam(const AnsiString& nazwa, const AnsiString& wartosc, bool zSiecia);
    static bool ReadIfCaseSensitive(TSLVBazaDanych* baza);
};
