#pragma once
#include "uslugi_rodziny.h"

inline namespace slvdb {

// The family's background services are units of the system. The library asks for their states; to install, start and
// stop them it runs another program (doc/services.md). Each works for one saved connection, the day closing for the
// number that it was given; "czyja" is that connection or number.

AnsiString NazwaUslugi(const TUslugaRodziny& usluga, const AnsiString& czyja);

// The order is "install", "uninstall", "start" or "stop". What stands in its way is told in a message; nobody waits for
// the program that carries it out.
void WykonajPolecenieUslugi(const TUslugaRodziny& usluga, const AnsiString& polecenie, const AnsiString& czyja);

}    // namespace slvdb
