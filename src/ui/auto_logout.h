#pragma once
#include "rtl/AnsiString.h"

class TSLVBazaDanych;

// When a program that nobody uses is locked and its user logged out. The shop's settings, group "AutoLogout"; seconds,
// in steps of 30.
class TSLVAutoLogoutParams {
public:
    int ToLock = 0;                 // without activity; 0: never
    int FromLockToLogout = 0;       // for the password, after an automatic lock
    int FromPauseToLogout = 0;      // the same after the user's own
    bool GlobalOverride = false;    // the head office decides for all shops

    static int ValidateOne(int sekundy);
    void Validate();
    void CopyFrom(const TSLVAutoLogoutParams& inne);
    // GlobalOverride is read and kept only with "zNadrzednym"; writing without it removes the stored one.
    void SetOneParam(const AnsiString& nazwa, const AnsiString& wartosc, bool zNadrzednym);
    void ReadCfg(TSLVBazaDanych* baza, bool zNadrzednym);
    void WriteCfg(TSLVBazaDanych* baza, bool zNadrzednym);
};
