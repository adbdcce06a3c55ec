#include <atomic>
#include <thread>

#include "rtl/Exceptions.h"
#include "tollib/TKMQuery.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

// Watched through a connection of its own. The program is a service, whose session starts without the data upgrade.
class Sesje : public TPrzezBaze {
protected:
    Sesje()
    {
        Polacz(Program, "Sklep");
        Historia();
    }

    void Zaloguj(int uzId)
    {
        Program.FUzId = uzId;
        Program.WewnRozpocznijSesje();
    }

    // What sessions have written since the last question: user and action, and the entry's text.
    AnsiString Historia()
    {
        const AnsiString wpisy =
            Wynik("select S.UzId, Akcja, Tekst from Zmiana Z join Sesja S on S.SesjaId = Z.SesjaId\r\n"
                  "where ZmId > " +
                  ToText(FOstatni) + " order by ZmId");
        FOstatni = ToInt(Wynik("select max(ZmId) from Zmiana"), 0);
        return wpisy;
    }

    TSLVBazaDanych Program{typZamykanieDnia, "7.9.131.139", 0};

private:
    int FOstatni = 0;
};
NA_SERWERACH(Sesje);

}    // namespace

TEST_P(Sesje, OdZalogowaniaDoRozlaczenia)
{
    Zaloguj(1);
    const int sesjaId = Program.FSesjaId;
    Program.ExecSQL("insert into SesjaAktywna (SesjaId, Aktywnosc) values (" + ToText(sesjaId) + ", getdate())");
    Program.FUzId = 2;
    Program.KolejnaSesja();
    EXPECT_NE(Program.FSesjaId, sesjaId);
    Program.Odlacz();
    EXPECT_EQ(Program.FSesjaId, -1);
    EXPECT_EQ(Historia(), "1,1,|1,2,|2,1,|2,2,");
    EXPECT_EQ(Wynik("select SesjaId from SesjaAktywna"), "");
    Program.KolejnaSesja();    // harmless when disconnected
}

TEST_P(Sesje, RozlaczenieWTransakcjiTezKonczySesje)
{
    Zaloguj(1);
    Program.StartTransakcji();
    Program.ExecSQL("update Towar set Nazwa = 'x' where TowId = 1");
    Program.Odlacz();
    EXPECT_EQ(Historia(), "1,1,|1,2,");
    EXPECT_EQ(Wynik("select Nazwa from Towar where TowId = 1"), "Chleb żytni 500 g");
}

TEST_P(Sesje, Szczegoly)
{
    Program.ZmienNazweStanowiska("KASA1");
    Program.OdswiezNazweStanowiska();
    Zaloguj(2);
    int uzId = 0, typAplikacji = 0;
    AnsiString identyfikator, stanowisko, wersja;
    TDateTime pierwszy = 0, ostatni = 0;
    const auto wczytaj = [&](int sesjaId) {
        return Program.WczytajSzczegolySesji(sesjaId, uzId, identyfikator, stanowisko, typAplikacji, wersja, pierwszy,
                                             ostatni);
    };
    EXPECT_TRUE(wczytaj(Program.FSesjaId));
    EXPECT_EQ(ToText(uzId) + "," + identyfikator + "," + stanowisko + "," + ToText(typAplikacji) + "," + wersja,
              "2,KASJER,KASA1,24,7.9.131.139");
    EXPECT_EQ(pierwszy, ostatni);
    EXPECT_LT(SecondsBetween(pierwszy, Program.PobierzCzasSerwera()), 60);

    EXPECT_FALSE(wczytaj(999999));
    EXPECT_EQ(ToText(uzId) + "," + identyfikator + "," + ToText(typAplikacji), "-1,,-1");
    EXPECT_EQ(pierwszy, 0);
}

TEST_P(Sesje, PrzejetaKonczySieUWlasciciela)
{
    Zaloguj(1);
    TSLVBazaDanych druga(typZamykanieDnia, "7.9.131.139", 0);
    Polacz(druga, "Sklep");
    druga.OdziedziczSesjeZTegoPolaczenia(&Program);
    druga.RejestrujZmianeSzybko(5, "z drugiego", bezTabeli, -1, -1);
    druga.Odlacz();
    EXPECT_EQ(Historia(), "1,1,|1,5,z drugiego");

    // Later sessions of the same object end as usual.
    Polacz(druga, "Sklep");
    druga.FUzId = 2;
    druga.WewnRozpocznijSesje();
    druga.Odlacz();
    EXPECT_EQ(Historia(), "2,1,|2,2,");

    // A change of user ends even the session that was taken over.
    Polacz(druga, "Sklep");
    druga.OdziedziczSesjeZTegoPolaczenia(&Program);
    druga.FUzId = 2;
    druga.KolejnaSesja();
    druga.Odlacz();
    EXPECT_EQ(Historia(), "1,2,|2,1,|2,2,");
}

TEST_P(Sesje, WpisBezZalogowania)
{
    Slv.ExecSQL(
        "insert into Uzytkownik (UzId, Identyfikator, Haslo, Nazwisko, Aktywny) values (3, 'ANNA', '', 'Anna', 1)");
    const struct {
        const char *aktywni, *administratorzy, *wybrany;
    } przypadki[] = {
        {"1, 2, 3", "2, 3", "2"},
        {"2, 3", "1, 3", "3"},
        {"1, 2", "3", "2"},
        {"-1", "1", "3"},
    };
    for (const auto& [aktywni, administratorzy, wybrany] : przypadki) {
        const AnsiString lista = AnsiString(" (") + administratorzy + ")";
        Slv.ExecSQL(AnsiString("update Uzytkownik set Aktywny = case when UzId in (") + aktywni +
                    ") then 1 else 0 end");
        Slv.ExecSQL("delete from Uprawnienie where Rodzaj = 0");
        Slv.ExecSQL("insert into Uprawnienie (UzId, Rodzaj) select UzId, 0 from Uzytkownik where UzId in" + lista);
        Program.RejestrujZmianeBezSesji(628, "7.9", bezTabeli, -1, -1);
        EXPECT_EQ(Historia(), Replace("X,1,|X,628,7.9|X,2,", "X", wybrany)) << aktywni << "; " << administratorzy;
        EXPECT_EQ(Program.FSesjaId, -1);
        EXPECT_EQ(Program.FUzId, -1);
    }

    Zaloguj(1);
    Program.RejestrujZmianeBezSesji(628, "w sesji", bezTabeli, -1, -1);
    EXPECT_EQ(Historia(), "1,1,|1,628,w sesji");
}

TEST_P(Sesje, NieudanyPoczatekNieZostawiaNic)
{
    TSterownik sterownik;
    TSLVBazaDanych baza(typZamykanieDnia, "7.9.131.139", 0);
    Polacz(baza, "Sklep");
    const AnsiString sesje = Wynik("select count(*) from Sesja");
    sterownik.Odmawiaj("insert into Zmiana", 1, "[HY000] Brak miejsca");
    baza.FUzId = 1;
    EXPECT_THROW(baza.WewnRozpocznijSesje(), Exception);
    EXPECT_FALSE(baza.FLinkGlowny->GetConnected());
    EXPECT_EQ(baza.FSesjaId, -1);
    EXPECT_EQ(Wynik("select count(*) from Sesja"), sesje);

    Polacz(baza, "Sklep");
    sterownik.Odmawiaj("insert into Zmiana", 1, "[HY000] Brak miejsca");
    EXPECT_THROW(baza.RejestrujZmianeBezSesji(628, "", bezTabeli, -1, -1), Exception);
    EXPECT_FALSE(baza.FLinkGlowny->GetConnected());
}

TEST_P(Sesje, NieudanaZmianaUzytkownikaZostawiaStaraSesje)
{
    TSterownik sterownik;
    TSLVBazaDanych baza(typZamykanieDnia, "7.9.131.139", 0);
    Polacz(baza, "Sklep");
    baza.FUzId = 1;
    baza.WewnRozpocznijSesje();
    const int sesjaId = baza.FSesjaId;
    sterownik.OdmowPrzy(6);    // the start of the new session: its transaction and the end of the old one come first
    EXPECT_THROW(baza.KolejnaSesja(), Exception);
    EXPECT_EQ(baza.FSesjaId, sesjaId);
    EXPECT_EQ(Historia(), "1,1,");
}

TEST_P(Sesje, ZmianaUzytkownikaObokWpisow)
{
    Zaloguj(1);
    std::atomic<bool> koniec = false;
    std::thread watek([&] {
        while (!koniec)
            Program.RejestrujZmianeSzybko(5, "obok", bezTabeli, -1, -1);
    });
    for (int i = 0; i < 20; ++i)
        EXPECT_NO_THROW(Program.KolejnaSesja());
    koniec = true;
    watek.join();
    EXPECT_EQ(Wynik(R"(
        select count(*) from Zmiana W join Zmiana K on K.SesjaId = W.SesjaId and K.Akcja = 2 and K.ZmId < W.ZmId
        where W.Tekst = 'obok')"),
              "0");
}

TEST_P(Sesje, ZmianaUzytkownikaNieCzekaNaPolecenieTransakcji)
{
    Zaloguj(1);
    std::atomic<bool> pracuje = false;
    std::thread watek([&] {
        Program.StartTransakcji();
        const std::scoped_lock polecenie(Program.FLinkGlowny->InUse);
        pracuje = true;
        pracuje.notify_one();
        Pause(300);
        pracuje = false;
    });
    pracuje.wait(false);
    EXPECT_EQ(KodBledu([&] { Program.KolejnaSesja(); }), 1005);
    EXPECT_TRUE(pracuje);
    watek.join();
    Program.WycofTransakcji();
}

// Its rollback would take the new session away.
TEST_P(Sesje, UzytkownikNieZmieniaSieWTransakcjiLinku)
{
    Zaloguj(1);
    Program.FLinkGlowny->StartTransaction();
    EXPECT_EQ(KodBledu([&] { Program.KolejnaSesja(); }), 1005);
    Program.FLinkGlowny->Rollback();
}

TEST_P(Sesje, ZapytaniaModulu)
{
    TComponent modul(nullptr);
    TKMQuery pierwsze(&modul), drugie(&modul);
    const TComponent przycisk(&modul);
    Program.PowiazModul(&modul);
    Program.PowiazModul(nullptr);
    EXPECT_EQ(pierwsze.GetLink(), Program.FLinkGlowny.get());
    EXPECT_EQ(drugie.GetLink(), Program.FLinkGlowny.get());
}
