#include "USLVDBEr.h"
#include "tollib/TdtTools.h"
#include "tollib/TxfTools.h"
#include "wsparcie/baza.h"
#include "zapytanie.h"

namespace {

class PolecenieSQL : public TPrzezBaze {};
NA_SERWERACH(PolecenieSQL);

TEST_P(PolecenieSQL, WartosciWracajaZBazyLiteraWLitere)
{
    const AnsiString teksty[] = {"O'Neil", R"(C:\Kasy\)", "{1} ?:a", R"(\' or 1 = 1 -- )", "Zażółć"};
    for (const AnsiString& tekst : teksty) {
        WykonajSQL(Slv, "delete from Konfig where ParGrupa = {0}", {"próba"});
        WykonajSQL(Slv, "insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ({0}, {2}, {1})", {"próba", tekst, 7});
        EXPECT_EQ(7, LiczbaSQL(Slv, "select ParNazwa from Konfig where ParWartosc = {0}", {tekst}, -1)) << tekst.Utf8();
    }
    EXPECT_EQ(-1, LiczbaSQL(Slv, "select 5 from Konfig where ParGrupa = {0}", {"próba' or 'a' = 'a"}, -1));
}

TEST_P(PolecenieSQL, CenyIDatyWchodzaJakoTeksty)
{
    const TDateTime chwila = Slv.PobierzCzasSerwera();
    for (const AnsiString& cena : {AnsiString("12.49"), TxfTools(12.49).ToString(1, 2)})
        WykonajSQL(Slv, "update Towar set CenaDet = {0}, Zmiana = {1} where Nazwa = {2}",
                   {cena, TdtTools(chwila).ToString(7), "Masło 200 g"});
    EXPECT_EQ("12.49", Wynik("select CenaDet from Towar where Nazwa = 'Masło 200 g'"));
    WykonajSQL(Slv, "update Towar set CenaDet = CenaDet + {0} where Zmiana = {1}",
               {"0.5", TdtTools(chwila).ToString(7)});
    EXPECT_EQ("12.99", Wynik("select CenaDet from Towar where Nazwa = 'Masło 200 g'"));
}

TEST_P(PolecenieSQL, BrakWartosciToBlad)
{
    const AnsiString polecenie = "update Towar set CenaDet = {0} where Nazwa = {1}";
    const auto blad = [&](TWartosciSQL wartosci) {
        try {
            WykonajSQL(Slv, polecenie, wartosci);
        } catch (const ESLVDBError& brak) {
            EXPECT_EQ(brak.GetKod(), bladBrakParametru);
            EXPECT_EQ(brak.GetCause()->GetMessage(), polecenie);
            return brak.MacDescription();
        }
        return AnsiString();
    };
    EXPECT_EQ(blad({"12.49"}), "Brak danych dla parametru: {1}");
    EXPECT_EQ(blad({}), "Brak danych dla parametru: {0}");
    EXPECT_EQ(LiczbaSQL(Slv, "select 5 from Towar where Nazwa <> '{0}'"), 5);    // is no template
}

TEST_P(PolecenieSQL, KazdyRodzajWartosciMaSwojZapis)
{
    const KodSQL warunek{"Typ = 1"};
    EXPECT_EQ("'Dłu', 5, null, Typ = 1, '', {9}, 'k', {x}",
              ZlozSQL(*Slv.FLinkGlowny, "{0}, {1}, {2}, {3}, {4}, {9}, {10}, {x}",
                      {{"Długi", 3}, int64_t{5}, {}, warunek, "", "e", "f", "g", "h", KodSQL{"{9}"}, "k"}));
}

}    // namespace
