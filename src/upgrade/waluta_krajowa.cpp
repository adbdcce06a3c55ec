#include "waluta_krajowa.h"

#include "zapytanie.h"

int slvdb::WalutaKrajowa(TSLVBazaDanych& baza)
{
    int zapasowa = -1;
    for (TZapytanie waluty(baza, "select WalId, Kod, Znaczenie from Waluta order by WalId"); !waluty.GetEnd();
         waluty.Next()) {
        const int walId = waluty.GetFields(0)->GetAsInteger();
        if (waluty.GetFields(2)->GetAsInteger() & 1)
            return walId;
        if (zapasowa < 0 || AnsiCompareText(Trim(waluty.GetFields(1)->GetAsString()), "PLN") == 0)
            zapasowa = walId;
    }
    return zapasowa;
}
