#include "ustawienia_bufora.h"

#include "klucz_ustawien.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"
#include "zapytanie.h"

namespace {

AnsiString Spis(const TMacSetOfIntegers& zbior)
{
    AnsiString spis;
    for (const int id : zbior)
        spis += ToText(id) + " ";
    return Trim(spis);
}

TMacSetOfIntegers Zbior(std::initializer_list<int> numery)
{
    TMacSetOfIntegers zbior;
    for (const int id : numery)
        zbior.Add(id);
    return zbior;
}

}    // namespace

// The shop has warehouses 1 to 5.
class UstawieniaBufora : public TPrzezBaze {
protected:
    UstawieniaBufora()
    {
        Slv.StartTransakcji();
        for (int id = 1; id <= 5; id++)
            if (LiczbaSQL(Slv, "select count(*) from Magazyn where MagId = {0}", {id}) == 0)
                WykonajSQL(Slv, "insert into Magazyn (MagId) values ({0})", {id});
    }
    ~UstawieniaBufora() override { Slv.WycofTransakcji(); }

    AnsiString Wartosci() { return TStanowisko::Uzytkownik("Bazy\\Sklep"); }
    const TKluczUstawien Klucz = KluczOkien("Bazy\\Sklep");
};
NA_SERWERACH(UstawieniaBufora);

TEST_P(UstawieniaBufora, Magazyny)
{
    TUstawieniaBufora ustawienia(Slv);
    EXPECT_EQ(Spis(ustawienia.WybraneMagazyny), "");
    EXPECT_TRUE(ustawienia.ZmienMagazyny(Zbior({4, 2, 3, 77}), nullptr));
    ustawienia.ZapiszMagazyny();
    EXPECT_FALSE(ustawienia.ZmienMagazyny(Zbior({2, 3, 4}), nullptr));
    EXPECT_EQ(Wartosci(), "StanyZMagId=2 StanyZMagId0=2 StanyZMagId1=3 StanyZMagId2=4 StanyZMagIle=3");
    EXPECT_EQ(Spis(TUstawieniaBufora(Slv).SumowaneMagazyny), "2 3 4");

    // Within what the user may see; nothing of it chosen means all of it.
    const TMacSetOfIntegers widoczne = Zbior({1, 4}), wszystkie = Zbior({1, 2, 3, 4, 5});
    EXPECT_TRUE(ustawienia.ZmienMagazyny(Zbior({3, 4}), &widoczne));
    EXPECT_EQ(Spis(ustawienia.WybraneMagazyny) + "; " + Spis(ustawienia.SumowaneMagazyny), "4; 4");
    EXPECT_TRUE(ustawienia.ZmienMagazyny(Zbior({3}), &widoczne));
    EXPECT_EQ(Spis(ustawienia.WybraneMagazyny) + "; " + Spis(ustawienia.SumowaneMagazyny), "; 1 4");
    EXPECT_TRUE(ustawienia.ZmienMagazyny(wszystkie, &wszystkie));
    EXPECT_EQ(Spis(ustawienia.WybraneMagazyny) + "; " + Spis(ustawienia.SumowaneMagazyny), "; ");
    ustawienia.ZapiszMagazyny();
    EXPECT_EQ(Wartosci(), "StanyZMagId=-1 StanyZMagIle=0");
}

TEST_P(UstawieniaBufora, StareIZepsuteWartosci)
{
    ZapiszPola(Klucz,
               {{"StanyZMagId", 3}, {"StanyZMagId0", 2}, {"Parametr1", 12}, {"Parametr2", "13"}, {"Magazyn2", 4}});
    const TUstawieniaBufora jeden(Slv);
    EXPECT_EQ(Spis(jeden.WybraneMagazyny), "3");
    EXPECT_EQ(jeden.Parametry, (std::array{-1, 12, -1, -1, -1}));
    EXPECT_EQ(jeden.MagazynyWKolumnach, (std::array{-1, -1, 4}));

    ZapiszPola(Klucz, {{"StanyZMagIle", 5000}, {"StanyZMagId999", 5}, {"StanyZMagId1000", 1}});
    EXPECT_EQ(Spis(TUstawieniaBufora(Slv).WybraneMagazyny), "2 5");
}

TEST_P(UstawieniaBufora, Kolumny)
{
    TUstawieniaBufora ustawienia(Slv);
    EXPECT_FALSE(ustawienia.ZmienParametr(2, -5));
    EXPECT_FALSE(ustawienia.ZmienParametr(5, 1));
    EXPECT_TRUE(ustawienia.ZmienParametr(2, 8));
    EXPECT_TRUE(ustawienia.ZmienMagazynWKolumnie(0, 3));
    ustawienia.ZapiszParametry();
    ustawienia.ZapiszMagazynyWKolumnach();
    EXPECT_EQ(Wartosci(), "Magazyn0=3 Magazyn1=-1 Magazyn2=-1 Parametr0=-1 Parametr1=-1 Parametr2=8 Parametr3=-1 "
                          "Parametr4=-1");
}
