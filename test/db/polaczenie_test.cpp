/*
 * Follows a database connection from its parameters to its loss. The ParametryPolaczenia tests
 * work on objects that are not connected: they feed in a TMConfig or a command line and look at
 * the fields and the main link. The Polaczenie tests use a live server to check opening, closing,
 * recognition of a shop database and a connection ended from outside.
 */
#include "USLVDBEr.h"
#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "tollib/TMConfig.h"
#include "wsparcie/baza.h"

namespace {

// Fills the caller's object and returns that same object, so its address may be passed on while
// zbior lives. The DSN has blanks around it on purpose: the link must get "sklep".
TMConfig& Parametry(TMConfig& zbior, std::initializer_list<std::pair<const char*, const char*>> wartosci)
{
    zbior.Param("OdbcDsn").SetValue(" sklep ");
    zbior.Param("UserId").SetValue("kasa");
    for (const auto& [nazwa, wartosc] : wartosci)
        zbior.Param(nazwa).SetValue(wartosc);
    return zbior;
}

class Polaczenie : public TPrzezBaze {};
NA_SERWERACH(Polaczenie);

}    // namespace

TEST(ParametryPolaczenia, Zastosowane)
{
    const TWlasneUstawienia ustawienia;
    TSLVBazaDanych baza(typZaplecze, " 7.9.1.0 ", 0);
    EXPECT_EQ(baza.FWersjaProgramu, "7.9.1.0");

    // The word "false" locks the database as well: it is not among the values below that leave it
    // open for writing.
    for (const char* blokada : {"T", "1", "Tak", "false"}) {
        TMConfig zbior;
        baza.DostosujDoParametrowPolaczenia(&Parametry(zbior, {{"Blokada", blokada}}), "Sklep");
        EXPECT_TRUE(baza.FTylkoDoOdczytu) << blokada;
    }
    for (const char* blokada : {"0", "N", "nie", " n", ""}) {
        TMConfig zbior;
        baza.DostosujDoParametrowPolaczenia(&Parametry(zbior, {{"Blokada", blokada}}), "Sklep");
        EXPECT_FALSE(baza.FTylkoDoOdczytu) << blokada;
    }

    TMConfig zbior;
    baza.DostosujDoParametrowPolaczenia(
        &Parametry(zbior, {{"RodzajBazyDanych", " MySQL "}, {"StrategiaLadowania", "-2"}, {"CTO", "0"}}), " Sklep ");
    EXPECT_EQ(baza.FNazwaPolaczenia, "Sklep");
    EXPECT_EQ(baza.FRodzajBazyDanych, MYSQL);
    // A negative strategy becomes 0. A CTO of 0 is kept as it is, and the query timeout, which was
    // not given, comes out as 60.
    EXPECT_EQ(baza.FStrategiaLadowania, 0);
    EXPECT_EQ(baza.FLinkGlowny->GetDataSourceName(), "sklep");
    EXPECT_EQ(baza.FLinkGlowny->GetConnectionTimeout(), 0);
    EXPECT_EQ(baza.FLinkGlowny->GetQueryTimeout(), 60);

    zbior.Param("CTO").SetValue("abc");
    try {
        baza.DostosujDoParametrowPolaczenia(&zbior, "Sklep");
        ADD_FAILURE();
    } catch (const ESLVDBError& blad) {
        const Exception* przyczyna = &blad;
        // Walks down the chain of causes to the innermost one, which names the bad parameter. The
        // cast gives null for a null pointer too, so the loop also ends when a cause is missing,
        // and the assertion below catches that.
        while (const auto* dalej = dynamic_cast<const EMException*>(przyczyna))
            przyczyna = dalej->GetCause();
        ASSERT_TRUE(przyczyna);
        EXPECT_EQ(przyczyna->GetMessage(), "Parametr \"CTO\": \"abc\" nie jest liczbą całkowitą");
    }

    const TMConfig pusty;
    EXPECT_EQ(KodBledu([&] { baza.DostosujDoParametrowPolaczenia(const_cast<TMConfig*>(&pusty), "Inny"); }), 1001);
    // The name is taken over even though the parameters were refused with code 1001.
    EXPECT_EQ(baza.FNazwaPolaczenia, "Inny");
}

TEST(ParametryPolaczenia, PaczkiWgSilnikaILiniiPolecen)
{
    const TWlasneUstawienia ustawienia;
    const std::vector<AnsiString> slowa = Program::Words();
    // Without switches the batch is 20, but 1 for SYBASE_ASE and for type 6. UpdateFetch sets it
    // to 50, while "x" is ignored and leaves 20. Multifetch with "1" turns many rows on, and
    // without a value turns it off. Dash or slash and letter case make no difference.
    const struct {
        int typAplikacji;
        TSLVRodzajBazyDanych rodzaj;
        std::vector<AnsiString> linia;
        int paczka;
        bool wieleWierszy;
    } przypadki[] = {
        {3, POSTGRESQL_8_0, {"program"}, 20, true},
        {3, SYBASE_ASE, {"program"}, 1, true},
        {3, MYSQL, {"program"}, 20, false},
        {6, MYSQL, {"program"}, 1, false},
        {6, MYSQL, {"program", "-multifetch", "1", "/UpdateFetch", "50"}, 50, true},
        {3, POSTGRESQL_8_0, {"program", "-updatefetch", "x", "-multifetch"}, 20, false},
    };
    for (const auto& p : przypadki) {
        Program::SetWords(p.linia);
        TSLVBazaDanych baza(p.typAplikacji, "7.9.1.0", 0);
        // The engine is set by hand, so the link can be prepared without any server.
        baza.FRodzajBazyDanych = p.rodzaj;
        baza.PrzygotujLinkPrzedPolaczeniem(baza.FLinkGlowny.get());
        EXPECT_EQ(baza.FLinkGlowny->GetBulkParArrayLen(), p.paczka) << p.rodzaj;
        EXPECT_EQ(baza.FLinkGlowny->MultiRowFetch, p.wieleWierszy) << p.rodzaj;
    }
    Program::SetWords(slowa);
}

TEST(ParametryPolaczenia, NazwyAplikacji)
{
    EXPECT_EQ(TSLVBazaDanych::TypAplikacji2ConnectString(6), "SLV7_Replikacja");
    // Types without a name of their own get a number of at least two digits.
    EXPECT_EQ(TSLVBazaDanych::TypAplikacji2ConnectString(9), "SLV7_Program09");
    EXPECT_EQ(TSLVBazaDanych::TypAplikacji2ConnectString(100), "SLV7_Program100");
    EXPECT_EQ(TSLVBazaDanych::NazwaRodzajuBazyDanych(6), "???");
}

TEST_P(Polaczenie, OtwarteIZamkniete)
{
    EXPECT_EQ(Slv.FWersjaBazy, "7.2");
    EXPECT_TRUE(Slv.SprawdzCzyPolaczenieAktywne());
    EXPECT_EQ(Slv.ParametryPolaczenia(), "dsn=" + Baza().Nazwa + ";uid=slv;pwd=slv");
    // Connecting again while connected is refused with code 1015; Odlacz has to come first.
    EXPECT_EQ(KodBledu([&] { Slv.WewnPolacz(); }), 1015);

    Slv.Odlacz();
    EXPECT_FALSE(Slv.SprawdzCzyPolaczenieAktywne());
    // Joining the three fields checks at once that each of them was emptied.
    EXPECT_EQ(Slv.FWersjaBazy + Slv.FNazwaPolaczenia + Slv.FUzytkownikBazy, "");
    EXPECT_EQ(KodBledu([&] { Slv.ParametryPolaczenia(); }), 1002);
    Polacz(Slv, "Sklep");
    EXPECT_TRUE(Slv.GetPolaczenieAktywne());
}

TEST_P(Polaczenie, InnaBazaNieJestSklepem)
{
    const TProbnaBaza pusta(GetParam(), TProbnaBaza::pusta);
    pusta.ZapiszPolaczenie("Pusta");
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    // A database without a version table is refused with code 1000. Once Wersja_7_0 exists, the
    // same object connects and takes "7.0" from the table's name, although the table has no rows.
    EXPECT_EQ(KodBledu([&] { Polacz(baza, "Pusta"); }), 1000);
    baza.Odlacz();
    pusta.Polacz()->ExecSQL("create table Wersja_7_0 (Upgrade int)");
    Polacz(baza, "Pusta");
    EXPECT_EQ(baza.FWersjaBazy, "7.0");
}

// People who look after the server see which program each connection belongs to.
TEST_P(Polaczenie, NazwaProgramuNaLiscieSerwera)
{
    if (GetParam() == MYSQL)
        GTEST_SKIP() << "its list has no such column";
    // The borrowed link is a second connection under the same program name, hence the expected
    // count of 2.
    TMOdbcLink* const link = Slv.WypozyczSklonowanyLink();
    EXPECT_EQ(Wynik("select count(*) from pg_stat_activity where application_name = 'SLV7_Zaplecze' and "
                    "datname = current_database()"),
              "2");
    Slv.ZwrotSklonowanegoLinku(link, false);
}

// The server ends the connection: the next question finds a clean, disconnected object.
TEST_P(Polaczenie, ZerwanePrzezSerwer)
{
    // Values other than -1, so that the reset checked at the end is visible.
    Slv.FSesjaId = 5;
    Slv.FUzId = 2;
    const AnsiString id = Wynik(GetParam() == MYSQL ? "select connection_id()" : "select pg_backend_pid()");
    TSLVBazaDanych inna(typZaplecze, "7.9.1.0", 0);
    Polacz(inna, "Sklep");
    // The end has to come from another connection. Slv learns of it when its next statement fails,
    // and that failure clears the session and user numbers.
    inna.ExecSQL(GetParam() == MYSQL ? "kill " + id : "select pg_terminate_backend(" + id + ")");
    EXPECT_THROW(Slv.ExecSQL("update Towar set Zmiana = Zmiana where TowId = -1"), EMException);
    EXPECT_FALSE(Slv.GetPolaczenieAktywne());
    EXPECT_EQ(Slv.FSesjaId, -1);
    EXPECT_EQ(Slv.FUzId, -1);
}
