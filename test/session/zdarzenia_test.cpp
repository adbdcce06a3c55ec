#include <thread>

#include "USlvSt73.h"
#include "rtl/Exceptions.h"
#include "wsparcie/baza.h"

namespace {

constexpr TSLVTabela towary{5};

class Zdarzenia : public TPrzezBaze {
protected:
    Zdarzenia() { Nowe(); }

    // The entries since the last question.
    AnsiString Nowe()
    {
        const AnsiString wpisy = Wynik("select Akcja, Tekst, Tabela, SklepId, TabId, Opis from Zmiana Z\r\n"
                                       "left join Komentarz K on K.ZmId = Z.ZmId where Z.ZmId > " +
                                       ToText(FOstatni) + " order by Z.ZmId");
        FOstatni = ToInt(Wynik("select max(ZmId) from Zmiana"), 0);
        return wpisy;
    }
    void Loguj(const AnsiString& tekst) { Slv.RejestrujZmiane(3, tekst, bezTabeli, -1, -1, ""); }
    AnsiString Monitoring(const AnsiString& nazwa)
    {
        return Wynik("select ParWartosc from Konfig where ParGrupa = 'Monitoring' and ParNazwa = '" + nazwa + "'");
    }

private:
    int FOstatni = 0;
};
NA_SERWERACH(Zdarzenia);

}    // namespace

TEST_P(Zdarzenia, RekordSklepIKomentarz)
{
    const int id = Slv.RejestrujZmiane(200, " Chleb żytni ", towary, 17, 2, "nowa cena");
    EXPECT_EQ(Wynik("select SesjaId, Akcja from Zmiana where ZmId = " + ToText(id)), "-1,200");
    Slv.RejestrujZmianeSzybko(201, "bez sklepu", towary, 17, -1);
    Slv.RejestrujZmianeSzybko(202, "bez rekordu", towary, -1, 2);
    Slv.RejestrujZmianeSzybko(203, "bez tabeli", bezTabeli, 17, 2);
    EXPECT_EQ(Nowe(),
              "200,Chleb żytni,5,2,17,nowa cena|201,bez sklepu,5,,17,|202,bez rekordu,5,,,|203,bez tabeli,0,,,");
}

TEST_P(Zdarzenia, KazdyWatekMaSwojeKomentarze)
{
    const auto loguj = [this](const char* tekst) {
        try {
            for (int i = 0; i < 20; ++i)
                Slv.RejestrujZmiane(200, tekst, bezTabeli, -1, -1, tekst);
        } catch (const Exception& blad) {
            ADD_FAILURE() << blad.what();
        }
    };
    std::thread watek(loguj, "drugi");
    loguj("pierwszy");
    watek.join();
    EXPECT_EQ("40", Wynik("select count(*) from Zmiana Z join Komentarz K on K.ZmId = Z.ZmId where Opis = Tekst"));
}

TEST_P(Zdarzenia, StarszyUklad)
{
    Slv.UsunWykryteUpgrade();
    Slv.FWczytanoUpgradeyWpisow = true;    // as if the shop had none
    Slv.RejestrujZmianeSzybko(200, "rekord", towary, 17, 2);
    EXPECT_EQ(Wynik("select Id from ZmianaTabeli where ZmId = (select max(ZmId) from Zmiana)"), "17");
    Slv.RejestrujZmianeSzybko(201, "bez rekordu", towary, -1, 2);
    EXPECT_EQ(Wynik("select Id from ZmianaTabeli where ZmId = (select max(ZmId) from Zmiana)"), "");
    EXPECT_EQ(Nowe(), "200,rekord,5,,,|201,bez rekordu,5,,,");
}

// An older shop's column holds less.
TEST_P(Zdarzenia, DlugiTekst)
{
    const AnsiString dawny = AnsiString::FromBytes(std::string(120, 'b'));
    Slv.RejestrujZmianeSzybko(200, dawny + "b", bezTabeli, -1, -1);
    EXPECT_EQ(Nowe(), "200," + dawny + ",0,,,");

    TStruktura::ZmienRozmiarKolumnyVarchar(Slv.FLinkGlowny.get(), GetParam(), "Tekst", "Zmiana", 255, true);
    const AnsiString tekst = AnsiString::FromBytes(std::string(253, 'a'));
    Slv.RejestrujZmianeSzybko(200, "  " + tekst + "  reszta", bezTabeli, -1, -1);
    EXPECT_EQ(Nowe(), "200," + tekst + ",0,,,");
}

TEST_P(Zdarzenia, WTransakcjiWywolujacegoINaPolaczeniuDoOdczytu)
{
    Slv.StartTransakcji();
    Loguj("wycofany");
    Slv.RejestrujZmianeSzybko(4, "wycofany", bezTabeli, -1, -1);
    Slv.WycofTransakcji();
    EXPECT_EQ(Nowe(), "");

    Slv.FTylkoDoOdczytu = true;
    Loguj("zapisany");
    EXPECT_EQ(Nowe(), "3,zapisany,0,,,");
    EXPECT_EQ(KodBledu([&] { Slv.ExecSQL("delete from Zmiana"); }), 1014);

    Slv.Odlacz();
    EXPECT_EQ(KodBledu([&] { Loguj(""); }), 1002);
    EXPECT_EQ(KodBledu([&] { Slv.RejestrujZmianeSzybko(4, "", bezTabeli, -1, -1); }), 1002);
}

TEST_P(Zdarzenia, ZegarSerweraSprawdzanyCoMinute)
{
    uint32_t teraz = 0xffffff00;    // wraps during the test
    const TSubstitute zegar(Seams::Ticks, [&] { return teraz; });
    const auto cofnijZegar = [&] {
        Slv.ExecSQL("update Konfig set ParWartosc = '29991231235959' where ParNazwa = 'OstatniWpis'");
    };

    Loguj("pierwszy");
    cofnijZegar();
    teraz += 59999;
    Loguj("w tej samej minucie");
    teraz += 1;
    Loguj("po minucie");
    EXPECT_EQ(Nowe(), "3,pierwszy,0,,,|3,w tej samej minucie,0,,,|0,29991231235959,0,,,|3,po minucie,0,,,");
    EXPECT_EQ(Monitoring("OstatniWpis").Length(), 14);
    EXPECT_LT(Monitoring("OstatniWpis"), "2999");

    Slv.ExecSQL("update Konfig set ParWartosc = 'kiedyś' where ParNazwa = 'OstatniWpis'");
    teraz += 60000;
    Loguj("nieczytelny");
    EXPECT_EQ(Nowe(), "3,nieczytelny,0,,,");
}

// The row with the time is everybody's: it is changed when the transaction has ended, and only when it is free.
TEST_P(Zdarzenia, OtwartaTransakcjaNieZatrzymujeInnych)
{
    Loguj("pierwszy");
    Slv.ExecSQL("update Konfig set ParWartosc = '29991231235959' where ParNazwa = 'OstatniWpis'");
    TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);
    Polacz(druga, "Sklep");
    Nowe();
    const auto wTransakcji = [&](const char* tekst) {
        Slv.FTickSprawdzeniaZegara = 0;
        Slv.StartTransakcji();
        Loguj(tekst);
    };

    wTransakcji("wycofany");
    Slv.WycofTransakcji();
    wTransakcji("w transakcji");
    Slv.KoniecTransakcji();
    EXPECT_EQ(Nowe(), "3,w transakcji,0,,,|0,29991231235959,0,,,");
    EXPECT_LT(Monitoring("OstatniWpis"), "2999");

    for (const char* zajecie : {"update Konfig set ParWartosc = '' where ParNazwa = 'OstatniWpis'",
                                "delete from Konfig where ParNazwa = 'OstatniWpis'"}) {
        druga.StartTransakcji();
        druga.ExecSQL(zajecie);
        const uint32_t poczatek = Ticks();
        wTransakcji("mimo to");
        Slv.KoniecTransakcji();
        Slv.FTickSprawdzeniaZegara = 0;
        Loguj("poza nią");
        EXPECT_LT(Ticks() - poczatek, 30'000u) << zajecie;
        EXPECT_EQ(Nowe(), "3,mimo to,0,,,|3,poza nią,0,,,");
        druga.KoniecTransakcji();
    }
}

TEST_P(Zdarzenia, DwaStanowiskaNaraz)
{
    const auto loguj = [](TSLVBazaDanych& baza, int& bledy) {
        for (int i = 0; i < 20; ++i) {
            baza.FTickSprawdzeniaZegara = 0;
            try {
                baza.RejestrujZmiane(3, "naraz", bezTabeli, -1, -1, "");
            } catch (const Exception&) {
                ++bledy;
            }
        }
    };
    TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);
    Polacz(druga, "Sklep");
    int bledy = 0, bledyDrugiej = 0;
    std::thread watek([&] { loguj(druga, bledyDrugiej); });
    loguj(Slv, bledy);
    watek.join();
    EXPECT_EQ(bledy + bledyDrugiej, 0);
}

// While another program changes the tables, MariaDB may end an entry's short transaction in its favour. Who only wanted
// to log something has no use for that error.
TEST_P(Zdarzenia, PowtorzonyPoKolizji)
{
    Slv.FUzId = 1;
    int kolizje = 0;
    const TSubstitute zKolizja(Slv.FLinkGlowny->OnQuery,
                               [&, dalej = Slv.FLinkGlowny->OnQuery](auto* link, AnsiString& sql, auto&&... reszta) {
                                   if (kolizje > 0 && sql.Find("insert into Zmiana") >= 0) {
                                       --kolizje;
                                       EMException kolizja(nullptr, "Deadlock");
                                       kolizja.AddTopic("MODBCDRV/1213", "", "[40001] Deadlock");
                                       throw kolizja;
                                   }
                                   dalej(link, sql, reszta...);
                               });
    Nowe();
    kolizje = 1;
    Loguj("sam");
    kolizje = 1;
    Slv.KolejnaSesja();
    EXPECT_EQ(Nowe(), "3,sam,0,,,|2,,0,,,|1,,0,,,");

    std::unique_lock wpisInnegoWatku(Slv.FLinkGlowny->InUse);
    Slv.FLinkGlowny->StartTransaction();
    kolizje = 1;
    std::thread watek([&] { EXPECT_NO_THROW(Loguj("obok")); });
    Pause(50);
    Slv.FLinkGlowny->Commit();
    wpisInnegoWatku.unlock();
    watek.join();

    Slv.StartTransakcji();    // there all before it is lost, too
    kolizje = 1;
    EXPECT_THROW(Loguj("w transakcji"), EMException);
    Slv.WycofTransakcji();
}

TEST_P(Zdarzenia, NajwczesniejszaDataDokumentu)
{
    const TDateTime dzis = FromParts({2024, 3, 10, 12});
    const struct {
        const char* zapisana;
        int dni;
        const char* oczekiwana;
    } przypadki[] = {
        {"", 0, ""},
        {"", -1, "20240309"},
        {"kiedyś", -1, "20240309"},
        {"20240308", -1, "20240308"},
        {"20240308", -2, "20240308"},
        {"20240308", -3, "20240307"},
    };
    for (const auto& p : przypadki) {
        Slv.ExecSQL("update Konfig set ParWartosc = " + Slv.Literal(p.zapisana) +
                    " where ParNazwa = 'PoprzedniaDataDok'");
        Slv.EwentualnieZapiszWczesniejszaDateDokWTransakcji(dzis + p.dni - 0.25, dzis);
        EXPECT_EQ(Monitoring("PoprzedniaDataDok"), p.oczekiwana) << p.zapisana << " " << p.dni;
    }

    // Another workstation stores an earlier one just before us.
    const auto przekaz = Slv.FLinkGlowny->OnQuery;
    Slv.FLinkGlowny->OnQuery = [&](auto* link, AnsiString& sql, auto* parametry, auto kontekst, auto* blad) {
        if (kontekst == qcBeforeExecSQL)
            Link().ExecSQL("update Konfig set ParWartosc = '20240101' where ParNazwa = 'PoprzedniaDataDok'");
        przekaz(link, sql, parametry, kontekst, blad);
    };
    Slv.EwentualnieZapiszWczesniejszaDateDokWTransakcji(dzis - 5, dzis);
    EXPECT_EQ(Monitoring("PoprzedniaDataDok"), "20240101");
    Slv.FLinkGlowny->OnQuery = przekaz;

    // A shop that doesn't watch these dates is asked once for each connection.
    Slv.ExecSQL("update Konfig set ParNazwa = 'Inna' where ParNazwa = 'PoprzedniaDataDok'");
    Slv.EwentualnieZapiszWczesniejszaDateDokWTransakcji(dzis - 1, dzis);
    Slv.ExecSQL("update Konfig set ParNazwa = 'PoprzedniaDataDok', ParWartosc = '' where ParNazwa = 'Inna'");
    Slv.EwentualnieZapiszWczesniejszaDateDokWTransakcji(dzis - 1, dzis);
    EXPECT_EQ(Monitoring("PoprzedniaDataDok"), "");
}
