#pragma once
#include <functional>

class TMCustomDBLink;

inline namespace slvdb {

// Short work that has no part in the link's open transaction: nobody waits for that one's end, and it takes nothing
// back. The work is given the link to use: a second connection, or the link itself where no transaction is open, where
// no second connection can be had, and where the transaction keeps in use what the work needs. It may be called again
// after a failure.
using TPracaObok = std::function<void(TMCustomDBLink& link)>;
void ObokTransakcji(TMCustomDBLink& link, int rodzajBazy, const TPracaObok& praca);

}    // namespace slvdb
