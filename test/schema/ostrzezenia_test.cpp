#include "rtl/Program.h"
#include "tollib/TxTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"
#include "wsparcie/sterownik.h"

namespace {

// The free edition of Microsoft SQL Server, by a recording driver.
class Ostrzezenia : public TStanowisko {
protected:
    Ostrzezenia()
    {
        Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep",
              {{"RodzajBazyDanych", "MSSQLSERVER"}, {"OdbcDsn", "sklep"}, {"UserId", "slv"}});
        Sterownik.Odpowiedz("sysobjects", {"Jest"}, {{1}});
        Serwer(4, 9216);
    }
    void Serwer(int wydanie, int megabajty)
    {
        Sterownik.Odpowiedz("EngineEdition", {"EngineEdition"}, {{wydanie}});
        Sterownik.Odpowiedz("database_files", {"RozmiarMB"}, {{megabajty}});
    }
    // The messages after a login to a program of this type.
    AnsiString PoZalogowaniu(int typ = typZaplecze)
    {
        TSLVBazaDanych baza(typ, "7.9.131.139", 0);
        Polacz(baza, "Sklep");
        Sterownik.Zapomnij();
        baza.JesliTrzebaPokazKomunikatPoZalogowaniu();
        return Komunikaty();
    }

    TSterownik Sterownik{MSSQLSERVER};
};

}    // namespace

TEST_F(Ostrzezenia, PrzedPelnaBaza)
{
    EXPECT_NE("", PoZalogowaniu());
    EXPECT_NE("", PoZalogowaniu(typKupiec));
    EXPECT_EQ("", PoZalogowaniu(typHandlowiec));
    EXPECT_TRUE(Sterownik.Teksty().empty());

    Serwer(4, 9215);
    EXPECT_EQ("", PoZalogowaniu());
    Serwer(2, 20000);
    EXPECT_EQ("", PoZalogowaniu());
    EXPECT_EQ(0, Sterownik.Ile("database_files"));

    Serwer(4, 20000);
    const std::vector<AnsiString> slowa = Program::Words();
    Program::SetWords({"program", "/PominOstrzezenia"});
    EXPECT_EQ("", PoZalogowaniu());
    Program::SetWords(slowa);

    Sterownik.Odmawiaj("database_files", 229, "Brak uprawnienia SELECT");
    EXPECT_EQ("", PoZalogowaniu());    // and the login goes on
}
