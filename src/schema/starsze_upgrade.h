#pragma once
#include "USLVDB.h"

inline namespace slvdb {

// What an upgrade has to say. Programs with windows set it. Others get an error in place of the notices about older
// upgrades; of a wait the connection log tells in any case.
struct TPowiadomieniaUpgrade {
    using TPokaz = std::function<bool(int numer, const AnsiString& nazwa, const AnsiString& polaczenie,
                                      bool tylkoInformacja, TFmSLVDBProgress* postep)>;
    static TPokaz BrakUpgrade, NieznanyUpgrade;    // true: a program was run, look again

    // Called every few seconds or sooner, on the thread that waits for another program's upgrade or for sales to end,
    // with a text that tells so; at the end once with none. False: the person gave up, and the login counts as
    // cancelled.
    static std::function<bool(const AnsiString& naCo)> Czekanie;
};

// The records as they were last read: none may be unknown to this program, none that it needs may be missing.
void SprawdzStarszeUpgrade(TSLVBazaDanych& baza, const AnsiString& dodatkowyParametr, TFmSLVDBProgress* postep);

}    // namespace slvdb
