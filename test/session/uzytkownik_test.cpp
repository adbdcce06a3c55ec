#include "wsparcie/baza.h"

namespace {

class Uzytkownik : public TPrzezBaze {
protected:
    AnsiString Odswiez(TSLVBazaDanych& baza, int uzId)
    {
        baza.FUzId = uzId;
        baza.OdswiezDaneUzytkownika(false);
        return baza.FIdentyfikatorUzytkownika + ", rola " + ToText(baza.FRola);
    }
    void Zmien(const AnsiString& pola) { Slv.ExecSQL("update Uzytkownik set " + pola + " where UzId = 2"); }
};
NA_SERWERACH(Uzytkownik);

}    // namespace

TEST_P(Uzytkownik, DaneIZakresPracy)
{
    EXPECT_EQ(Odswiez(Slv, 1), "ADMIN, rola 4");
    EXPECT_EQ(Slv.FNazwiskoUzytkownika, "Administrator");
    EXPECT_TRUE(Slv.GetUprawnienia().Contains(TSLVUprawnienie{0}));
    EXPECT_TRUE(Slv.GetDostepneUprawnienia().Contains(TSLVUprawnienie{57}));
    EXPECT_EQ(Slv.GetIleMagazynowUzytkownika(), 2);
    EXPECT_EQ(Slv.GetIleSklepowOpiekuna(), 2);

    EXPECT_EQ(Odswiez(Slv, 2), "KASJER, rola 1");
    EXPECT_EQ(Slv.FNrKasjera, 1);
    EXPECT_FALSE(Slv.GetUprawnienia().Contains(TSLVUprawnienie{0}));
    EXPECT_TRUE(Slv.GetDostepneUprawnienia().Empty());
    EXPECT_EQ(Slv.GetIleMagazynowUzytkownika(), 1);
    EXPECT_EQ(Slv.GetIleSklepowOpiekuna(), 0);
}

TEST_P(Uzytkownik, RolaZapisanaAlboZUprawnien)
{
    Zmien("Rola = 3");
    EXPECT_EQ(Odswiez(Slv, 2), "KASJER, rola 3");
    Zmien("Rola = 0");
    Slv.ExecSQL("insert into Uprawnienie (UzId, Rodzaj) values (2, 72), (2, 73)");
    EXPECT_EQ(Odswiez(Slv, 2), "KASJER, rola 4");
    Slv.ExecSQL("delete from Uprawnienie where UzId = 2 and Rodzaj in (72, 73)");
    Zmien("Rola = null");
}

TEST_P(Uzytkownik, NieaktywnyWystarczyProgramomBezLudzi)
{
    TSLVBazaDanych serwerKasowy(typSerwerKasowy, "7.9.1.0", 0);
    Polacz(serwerKasowy, "Sklep");
    Odswiez(Slv, 1);
    Zmien("Aktywny = 0");
    EXPECT_EQ(Odswiez(serwerKasowy, 2), "KASJER, rola 1");
    EXPECT_EQ(Odswiez(Slv, 2), "ADMIN, rola 1");    // the name stays, the permissions don't
    EXPECT_FALSE(Slv.GetUprawnienia().Contains(TSLVUprawnienie{0}));
    Zmien("Aktywny = 1");
}

TEST_P(Uzytkownik, Jezyk)
{
    const AnsiString poprzedni = TSLVBazaDanych::LangUsed();
    Odswiez(Slv, 1);
    EXPECT_EQ(TSLVBazaDanych::LangUsed(), poprzedni);
    Slv.OdswiezDaneUzytkownika(true);    // the user has none
    EXPECT_EQ(TSLVBazaDanych::LangUsed(), TSLVBazaDanych::DefaultLang());
}
