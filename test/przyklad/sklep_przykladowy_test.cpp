#include "sklep_przykladowy.h"

#include "tollib/TKMQuery.h"
#include "wsparcie/serwery.h"

class SklepPrzykladowyTest : public TNaSerwerach {
protected:
    AnsiString Odczytaj(const AnsiString& sql)
    {
        TKMQuery zapytanie;
        zapytanie.SetLink(&Link());
        zapytanie.SetSQL(sql);
        zapytanie.Open();
        return zapytanie.GetFields(0)->GetAsString();
    }
};
NA_SERWERACH(SklepPrzykladowyTest);

TEST_P(SklepPrzykladowyTest, MaTowaryINadajeNoweIdentyfikatory)
{
    EXPECT_EQ("20", Odczytaj("select count(*) from Towar"));
    EXPECT_EQ("Chleb żytni", Odczytaj("select Skrot from Towar where TowId = 1"));
    EXPECT_EQ("0;5;10;20", Odczytaj("select Rezerwa2 from Towar where TowId = 20"));
    Link().ExecSQL("insert into Waluta (Kod) values ('CZK')");
    EXPECT_EQ("3", Odczytaj("select WalId from Waluta where Kod = 'CZK'"));
}
