#pragma once

class TSLVBazaDanych;

inline namespace slvdb {

// The currency marked as the home one, else the zloty, else the first; -1 when there is none.
int WalutaKrajowa(TSLVBazaDanych& baza);

}    // namespace slvdb
