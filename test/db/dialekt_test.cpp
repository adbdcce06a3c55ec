// Catalogue, temporary tables and everyday statements on the engines that we can reach.
#include "rtl/Exceptions.h"
#include "wsparcie/baza.h"

namespace {

class Dialekt : public TPrzezBaze {};
NA_SERWERACH(Dialekt);

}    // namespace

TEST_P(Dialekt, CoJestWBazie)
{
    EXPECT_TRUE(Slv.SprawdzCzyJestTabelaONazwie("Towar"));
    // In a LIKE pattern the underscore matches any character, so an unescaped "Towa_" would find
    // Towar.
    EXPECT_FALSE(Slv.SprawdzCzyJestTabelaONazwie("Towa_"));
    EXPECT_TRUE(Slv.SprawdzCzyJestKolumnaONazwieWTabeliONazwie("nazwa", "Towar", "TowId = -1"));
    EXPECT_FALSE(Slv.SprawdzCzyJestKolumnaONazwieWTabeliONazwie("Brak", "Towar", " "));
    // A missing table raises an error, whereas a missing column merely gives false.
    EXPECT_THROW(Slv.SprawdzCzyJestKolumnaONazwieWTabeliONazwie("Nazwa", "Brak", ""), EMException);
    EXPECT_TRUE(Slv.SprawdzCzyTypPolaKolumnyWTabeliSieZgadza("Upgrade", "Wersja_7_2", "int"));
    EXPECT_FALSE(Slv.SprawdzCzyTypPolaKolumnyWTabeliSieZgadza("Nazwa", "Wersja_7_2", "int"));
    EXPECT_FALSE(Slv.CzySybase5(true) || Slv.CzySybaseRuntime(true));

    TStringList tabele;
    tabele.Add("pierwsza");
    Slv.PobierzListeTabel(&tabele);
    // The list is added to and not cleared, so the entry put in beforehand stays first. The table
    // names come in lower case.
    EXPECT_EQ(tabele[0], "pierwsza");
    EXPECT_GE(tabele.IndexOf("towar"), 1);
}

TEST_P(Dialekt, TabeleTymczasowe)
{
    TMacSetOfIntegers idsy;
    for (int id = 4; id <= 60; ++id)
        idsy.Add(id);
    // Nothing has been created yet: removing a table that is not there must pass quietly.
    Slv.UsunTabeleTempIdsy("Ids");
    Slv.PrzygotujTabeleTempIdsy("Ids");
    Slv.ZaladujTempIdsy("Ids", idsy);
    // Numbers 4 to 60 make 57 rows.
    EXPECT_EQ(Wynik("select count(*) from Ids"), "57");
    EXPECT_EQ(Wynik("select min(TowId) from Towar where TowId in (" + Slv.UtworzSelectSQLZTabeliTemp("Ids") + ")"),
              "4");
    // Preparing an existing table empties it, so callers can use the same name again without
    // dropping it first.
    Slv.PrzygotujTabeleTempIdsy("Ids");
    EXPECT_EQ(Wynik("select count(*) from Ids"), "0");
    Slv.ZaladujTempIdsy("Ids", TMacSetOfIntegers());
    Slv.UsunTabeleTempIdsy("Ids");

    // A temporary table belongs to the connection that made it. Ceny is therefore created, filled
    // and dropped on the borrowed link, before that link is given back.
    TMOdbcLink* const link = Slv.WypozyczSklonowanyLink();
    Slv.TempTabCreate("Ceny", "TowId int not null, Cena int", "TowId", link);
    link->ExecSQL("insert into Ceny values (1, 2)");
    // The third argument of TempTabCreate became the key, so a second row with TowId 1 is refused.
    EXPECT_THROW(link->ExecSQL("insert into Ceny values (1, 3)"), EMException);
    EXPECT_THROW(Wynik("select * from Ceny"), EMException);    // another link's
    Slv.TempTabDrop("Ceny", link);
    Slv.ZwrotSklonowanegoLinku(link, false);
}

TEST_P(Dialekt, DniINumery)
{
    const bool maria = GetParam() == MYSQL;
    const AnsiString data =
        maria ? "cast('2026-03-01 10:00:00' as datetime)" : "cast('2026-03-01 10:00:00' as timestamp)";
    // With true the time of day is cut off: 1 March 10:00 less one day gives 28 February 00:00.
    // With false, as in the next line, 10:00 stays.
    EXPECT_EQ(Wynik("select " + Slv.DateAdd(data, "-1", true)), "2026-02-28 00:00:00");
    EXPECT_EQ(Wynik("select " + Slv.DateAdd(data, " 2", false)), "2026-03-03 10:00:00");
    // Minus minus one adds a day. Pasted in as it stands, "--" would begin an SQL comment and
    // swallow the rest of the statement.
    EXPECT_EQ(Wynik("select " + Slv.DateAdd(data, "--1", true)), "2026-03-02 00:00:00");
    // The expression counts as a whole: -1+7 is 6, so 1 March becomes 7 March. Taking the minus
    // out in front would give -(1+7).
    EXPECT_EQ(Wynik("select " + Slv.DateAdd("'2026-03-01'", "-1+7", true)), "2026-03-07 00:00:00");
    EXPECT_EQ(Wynik("select " + Slv.DateAdd("('2026-03-01')", "1-7", true)), "2026-02-23 00:00:00");
    if (!maria) {
        // A blank number of days becomes 0. A lone leading minus moves into the operator, but a
        // sum keeps its sign inside the brackets.
        EXPECT_EQ(Slv.DateAdd("D", " ", false), "(D + ( 0  * interval '1 day'))");
        EXPECT_EQ(Slv.DateAdd("D.Data", "-T.Dni", false), "(D.Data - (T.Dni * interval '1 day'))");
        EXPECT_EQ(Slv.DateAdd("D.Data", "-1+7", false), "(D.Data + ((-1+7) * interval '1 day'))");
    }

    Slv.ExecSQL(maria ? "create table Numery (Id int auto_increment primary key, X int)"
                      : "create table Numery (Id serial, X int)");
    Slv.ExecSQL("insert into Numery (X) values (5)");
    EXPECT_EQ(Slv.PobierzAutoId(), 1);
    if (!maria) {
        // On PostgreSQL an Id given outright does not move the sequence, so the next number would
        // still be 2. UstawIncrementDlaPostgreSQL lifts it past the highest Id, to 501.
        Slv.ExecSQL("insert into Numery (Id, X) values (500, 1)");
        Slv.ExecSQL("create table Puste (Id serial)");
        Slv.UstawIncrementDlaPostgreSQL();
        EXPECT_EQ(Wynik("select nextval('numery_id_seq'), nextval('puste_id_seq')"), "501,2");
        Slv.ExecSQL("insert into Numery (Id, X) values (70000, 1)");
        Slv.ExecSQL("select setval('puste_id_seq', 5000)");    // numbers that others have drawn and not yet stored
        Slv.UstawIncrementDlaPostgreSQL();
        // The sequence of Numery is raised to follow 70000, while that of the empty table stays at
        // 5000: the method moves sequences forward and must not turn them back.
        EXPECT_EQ(Wynik("select nextval('numery_id_seq'), nextval('puste_id_seq')"), "70001,5001");
        Slv.ExecSQL("drop table Puste");
    }
    Slv.ExecSQL("drop table Numery");
}

TEST(Struktura, ZmianyStruktury)
{
    const TWlasneUstawienia ustawienia;
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    baza.FWersjaBazy = "7.2";
    // Recorded changes do not count while the version is 7.2; the same two numbers are accepted
    // once it is 7.3.
    for (const int numer : {1170, 1171})
        baza.FWykonaneZmianyStruktury.Add(numer);
    EXPECT_FALSE(baza.SprawdzCzyJestUpgradeStruktury(1170, false) || baza.SprawdzCzySaZmianyDlaPartiiMag(false));
    baza.FWersjaBazy = "7.3";
    EXPECT_TRUE(baza.SprawdzCzyJestUpgradeStruktury(1170, true) && baza.SprawdzCzySaZmianyDlaPartiiMag(true));
    try {
        // With true as the second argument a missing change raises an error naming its number,
        // instead of returning false.
        baza.SprawdzCzyJestUpgradeStruktury(1205, true);
        FAIL();
    } catch (const Exception& blad) {
        EXPECT_EQ(blad.GetMessage(), "Brak wymaganego upgrade'u struktury bazy. Nr upgrade'u: 1205");
    }
}

TEST(Struktura, UUID)
{
    const AnsiString uuid = TSLVBazaDanych::WygenerujUUID(false), zPrefiksem = TSLVBazaDanych::WygenerujUUID(true);
    EXPECT_EQ(uuid.Length(), 36);
    // The prefix takes 5 characters in front of the usual 36.
    EXPECT_EQ(zPrefiksem.Length(), 41);
    EXPECT_EQ(zPrefiksem.Substring(0, 5), "M701-");
    EXPECT_NE(uuid, zPrefiksem.Substring(5));
}
