// Fills an empty database with the sample shop, as an older version of the programs left it.
//   demo_zaloz_sklep postgres|maria     data source of that name, user and password slv
#include "rtl/Exceptions.h"
#include "sklep_przykladowy.h"
#include "tollib/TMOdbcLink.h"

int main(int, char** argv)
try {
    const AnsiString serwer = argv[1];
    const TSLVRodzajBazyDanych rodzaj = serwer == "maria" ? MYSQL : POSTGRESQL_8_0;
    TMOdbcLink link;
    link.SetDataSourceName(serwer);
    link.OnBeforeConnect = [](TMCustomDBLink*, AnsiString& uzytkownik, AnsiString& haslo) {
        uzytkownik = haslo = "slv";
    };
    link.Open();
    for (const auto& polecenia : {SklepPrzykladowy::Tabele(rodzaj), SklepPrzykladowy::Wiersze(rodzaj)})
        for (const AnsiString& sql : polecenia)
            link.ExecSQL(sql);
    return 0;
} catch (const Exception& blad) {
    EMException::ShowExceptionNow(&blad);
    return 1;
}
