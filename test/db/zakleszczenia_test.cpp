#include "USLVDB.h"
#include "rtl/Exceptions.h"
#include "transakcja.h"
#include "wsparcie/wsparcie.h"

TEST(Zakleszczenia, CzyPowtorzyc)
{
    const auto czyPowtorzyc = [](const char* kod, const char* opis) {
        EMException blad(nullptr, "deadlock");
        if (kod)
            blad.AddTopic(kod, "Błąd ODBC", opis);
        return TSLVBazaDanych::CzyPowtorzycPoDeadlocku(&blad);
    };
    EXPECT_TRUE(czyPowtorzyc("MODBCDRV/1205", "[40001] Transaction was chosen as the victim"));
    EXPECT_TRUE(czyPowtorzyc("MODBCDRV/-306", ""));
    EXPECT_TRUE(czyPowtorzyc("MODBCDRV/1213", ""));
    EXPECT_TRUE(czyPowtorzyc("MODBCDRV/1020", "[HY000] Record has changed since last read"));
    EXPECT_TRUE(czyPowtorzyc("MODBCDRV/1412", "[HY000] Table definition has changed, please retry transaction"));
    EXPECT_TRUE(czyPowtorzyc("MODBCDRV/7", "[40P01] ERROR"));
    EXPECT_TRUE(czyPowtorzyc("MODBCDRV/1", "Deadlock found when trying to get lock"));
    EXPECT_FALSE(czyPowtorzyc("MODBCDRV/5009", "[HY000] disk full"));
    EXPECT_FALSE(czyPowtorzyc(nullptr, nullptr));    // only topics count, never the message

    const Exception zwykly("deadlock");
    const EAbort rezygnacja;
    EXPECT_FALSE(TSLVBazaDanych::CzyPowtorzycPoDeadlocku(&zwykly));
    EXPECT_FALSE(TSLVBazaDanych::CzyPowtorzycPoDeadlocku(&rezygnacja));
    EXPECT_FALSE(TSLVBazaDanych::CzyPowtorzycPoDeadlocku(nullptr));
}

TEST(Zakleszczenia, OdrzuconyWierszNieJestKolizja)
{
    const auto czyKolizja = [](const char* opis) {
        EMException blad(nullptr, opis);
        blad.AddTopic("MODBCDRV/7", "Błąd ODBC", opis);
        return CzyKolizja(blad);
    };
    EXPECT_TRUE(czyKolizja("[40P01] ERROR: deadlock detected"));
    EXPECT_FALSE(czyKolizja("[23505] ERROR: Key (Nazwa)=(Deadlock) already exists"));
}
