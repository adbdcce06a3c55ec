#pragma once
#include "USLVDB.h"

// Notices about the older upgrades. Programs with windows set them; others get an error in their place.
struct TPowiadomieniaUpgrade {
    using TPokaz = std::function<bool(int numer, const AnsiString& nazwa, const AnsiString& polaczenie,
                                      bool tylkoInformacja, TFmSLVDBProgress* postep)>;
    static TPokaz BrakUpgrade, NieznanyUpgrade;    // true: a program was run, look again
};

// The records as they were last read: none may be unknown to this program, none that it needs may be missing.
void SprawdzStarszeUpgrade(TSLVBazaDanych& baza, const AnsiString& dodatkowyParametr, TFmSLVDBProgress* postep);
