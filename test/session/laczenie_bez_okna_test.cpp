#include <filesystem>

#include "wsparcie/baza.h"

namespace {

// The first connection brings the shared shop up to date.
class BezOkna : public TNaSerwerach {
protected:
    BezOkna() { Baza().ZapiszPolaczenie("Sklep"); }

    int Polacz(const AnsiString& identyfikator, bool dokladnie)
    {
        return KodBledu([&] { Program.PolaczBezOkna("Sklep", identyfikator, dokladnie); });
    }

    const TWlasneUstawienia Ustawienia;
    TSLVBazaDanych Program{typImportEksport, "7.9.131.139", 0};
};
NA_SERWERACH(BezOkna);

}    // namespace

TEST_P(BezOkna, WybranyUzytkownik)
{
    const struct {
        const char* identyfikator;
        bool dokladnie;
        const char* wybrany;    // null: error 1017
    } przypadki[] = {
        {"kasjer ", true, "KASJER"}, {"kasjer", false, "KASJER"}, {"nikt", false, "ADMIN"},
        {"", false, "ADMIN"},        {"nikt", true, nullptr},     {"", true, nullptr},
    };
    for (const auto& [identyfikator, dokladnie, wybrany] : przypadki) {
        EXPECT_EQ(Polacz(identyfikator, dokladnie), wybrany ? 0 : 1017) << identyfikator << dokladnie;
        EXPECT_EQ(Program.FLinkGlowny->GetConnected(), wybrany != nullptr);
        EXPECT_EQ(Program.FSesjaId >= 0, wybrany != nullptr);
        EXPECT_EQ(Program.FIdentyfikatorUzytkownika, wybrany ? wybrany : "");
    }
}

// The program remembers who logged in, but works without it too.
TEST_P(BezOkna, UstawieniaUzytkownikaNieDoZapisu)
{
    std::filesystem::remove_all(Ustawienia.Folder.Natywna("uzytkownik"));
    Ustawienia.Folder.Zapisz("uzytkownik", "a file where the folder should be");
    EXPECT_NO_THROW(Program.PolaczBezOkna("Sklep", "ADMIN", true));
    EXPECT_GE(Program.FSesjaId, 0);
}

TEST_P(BezOkna, BezPrawaLogowania)
{
    Program.PolaczBezSesji("Sklep");
    EXPECT_EQ(Program.FWersjaBazy, "7.3");
    EXPECT_EQ(Program.FSesjaId, -1);
    const AnsiString sesje = Wiersze(Program, "select count(*) from Sesja");
    Program.ExecSQL("delete from Uprawnienie where UzId = 2 and Rodzaj <> 57");    // the till is all that is left
    EXPECT_EQ(Polacz("KASJER", true), 1029);
    EXPECT_FALSE(Program.FLinkGlowny->GetConnected());

    Program.PolaczBezSesji("Sklep");
    EXPECT_EQ(Wiersze(Program, "select count(*) from Sesja"), sesje);
    Program.ExecSQL("insert into Uprawnienie (UzId, Rodzaj) values (2, 60)");
}

// The till server starts before any program that may bring the structure up to date.
TEST_P(BezOkna, SerwisPrzedUpgrademStruktury)
{
    const TProbnaBaza stary(GetParam());
    stary.ZapiszPolaczenie("Sklep");
    TSLVBazaDanych serwerKasowy(typSerwerKasowy, "7.9.131.139", 0);
    const auto polacz = [&] { serwerKasowy.PolaczBezOknaSerwis("Sklep"); };
    EXPECT_EQ(KodBledu(polacz), 1000);
    EXPECT_FALSE(serwerKasowy.FLinkGlowny->GetConnected());
    stary.Polacz()->ExecSQL(
        "create table Struktura_7_3 (ModId smallint, TypAplikacji smallint, Wersja varchar(40), Kiedy date)");
    EXPECT_EQ(KodBledu(polacz), 1057);

    Program.PolaczBezSesji("Sklep");
    EXPECT_EQ(KodBledu(polacz), 0);
}

// At the first session of a newer program, and only then, the data are brought along.
TEST_P(BezOkna, UpgradeDanych)
{
    const auto wersja = [&](TSLVBazaDanych& baza) {
        return Wiersze(baza,
                       "select ParWartosc from Konfig where ParGrupa = 'Upgrade' and ParNazwa like '%WersjaProgramu'"
                       " order by ParWartosc");
    };
    ASSERT_EQ(Polacz("ADMIN", true), 0);
    EXPECT_EQ(wersja(Program), "0|0|131|139");
    EXPECT_TRUE(Program.GetUprawnienia().Contains(TSLVUprawnienie{643}));

    TSLVBazaDanych starszy(typImportEksport, "7.9.130.200", 0), serwis(typZamykanieDnia, "7.9.132.0", 0);
    starszy.PolaczBezOkna("Sklep", "ADMIN", true);
    EXPECT_EQ(wersja(starszy), "0|0|131|139");
    serwis.PolaczBezOknaSerwis("Sklep");
    EXPECT_EQ(wersja(serwis), "0|0|131|139");

    // A service may do it too, with a user who is switched off, although somebody else has logged in here before.
    Program.ExecSQL("delete from Konfig where ParGrupa = 'Upgrade'");
    Program.ExecSQL("update Uzytkownik set Aktywny = 0 where UzId = 1");
    EXPECT_EQ(KodBledu([&] { Program.PolaczBezOknaSerwis("Sklep"); }), 0);
    EXPECT_EQ(Program.FUzId, 1);
    Program.ExecSQL("update Uzytkownik set Aktywny = 1 where UzId = 1");
}

TEST_P(BezOkna, SerwisBierzeKazdegoUzytkownika)
{
    const TProbnaBaza sklep(GetParam());
    sklep.ZapiszPolaczenie("Sklep");
    const auto link = sklep.Polacz();
    TSLVBazaDanych serwis(typZamykanieDnia, "7.9.131.139", 0);
    const auto wybrany = [&] {
        serwis.PolaczBezOknaSerwis("Sklep");
        const int uzId = serwis.FUzId;
        serwis.Odlacz();
        return uzId;
    };
    EXPECT_EQ(wybrany(), 1);
    link->ExecSQL("delete from Uprawnienie where Rodzaj = 0");
    link->ExecSQL("update Uzytkownik set Aktywny = 0 where UzId = 1");
    EXPECT_EQ(wybrany(), 2);
    link->ExecSQL("update Uzytkownik set Aktywny = 0");
    link->ExecSQL("delete from Uprawnienie");
    EXPECT_EQ(wybrany(), 1);
    link->ExecSQL("delete from Uzytkownik");
    EXPECT_EQ(KodBledu([&] { serwis.PolaczBezOknaSerwis("Sklep"); }), 1017);
}
