#include <pthread.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <iostream>
#include <mutex>
#include <new>
#include <optional>
#include <thread>

#include "USLVDBEr.h"
#include "tollib/TdtTools.h"
#include "transakcja.h"
#include "wsparcie/baza.h"
#include "zapytanie.h"

namespace {

class RozliczanieOkresu : public TPrzezBaze {
protected:
    RozliczanieOkresu() { Slv.ExecSQL("delete from Konfig where ParGrupa = 'OchronaRozlDnia'"); }

    static void Zaloguj(TSLVBazaDanych& baza)
    {
        if (!baza.GetPolaczenieAktywne())
            Polacz(baza, "Sklep");
        baza.FUzId = 1;
        baza.FSesjaId = baza.WewnZarejestrujPoczatekSesji();
    }
    int Czyje(TSLVBazaDanych& baza)
    {
        int zmiana = 0, sesjaId = 0;
        TDateTime nowaData = 0, start = 0, podtrzymanie = 0, teraz = 0;
        baza.CzyTrwaRozliczanieOkresu(zmiana, nowaData, sesjaId, start, podtrzymanie, teraz);
        return sesjaId;
    }
    AnsiString Wpisy()
    {
        return Wynik("select ParNazwa, ParWartosc from Konfig where ParGrupa = 'OchronaRozlDnia' order by ParNazwa");
    }
    int Poczatek(TSLVBazaDanych& baza)
    {
        return KodBledu(
            [&] { baza.PoczatekRozliczaniaOkresu(3, FromParts({.Year = 2026, .Month = 3, .Day = 31, .Hour = 7})); });
    }
};
NA_SERWERACH(RozliczanieOkresu);

// What the workstations share, each a process with a connection of its own.
struct TWspolne {
    static constexpr int stanowisk = 6;
    pthread_barrier_t Razem;
    int Wynik[stanowisk];

    TWspolne()
    {
        pthread_barrierattr_t atrybuty;
        pthread_barrierattr_init(&atrybuty);
        pthread_barrierattr_setpshared(&atrybuty, PTHREAD_PROCESS_SHARED);
        pthread_barrier_init(&Razem, &atrybuty, stanowisk);
    }
    void Czekaj() { pthread_barrier_wait(&Razem); }
    auto Ile(int kod) const { return std::ranges::count(Wynik, kod); }
};

}    // namespace

// Taken for the caller's, it would end before the rows are stored, and another workstation could begin as well.
TEST_P(RozliczanieOkresu, WpisInnegoWatkuNieJestTransakcja)
{
    Zaloguj(Slv);
    int wTransakcji = 0;
    const TSubstitute zapytania(Slv.FLinkGlowny->OnQuery, [&, dalej = Slv.FLinkGlowny->OnQuery](
                                                              TMCustomDBLink* link, AnsiString& sql, auto&&... reszta) {
        wTransakcji += sql.Find("TerazSesja") >= 0 && sql.Find("insert") >= 0 && link->GetInTransaction();
        dalej(link, sql, reszta...);
    });
    std::unique_lock wpis(Slv.FLinkGlowny->InUse);
    Slv.FLinkGlowny->StartTransaction();
    std::thread watek([&] { EXPECT_EQ(Poczatek(Slv), 0); });
    Pause(50);
    Slv.FLinkGlowny->Commit();
    wpis.unlock();
    watek.join();
    EXPECT_GT(wTransakcji, 0);
}

TEST_P(RozliczanieOkresu, OdPoczatkuDoKonca)
{
    EXPECT_EQ(Poczatek(Slv), bladBrakPolaczenia);    // nobody has logged in
    Zaloguj(Slv);
    TSLVBazaDanych inne(typZaplecze, "7.9.1.0", 0);
    Zaloguj(inne);
    Slv.ExecSQL("insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ('OchronaRozlDnia', 'TerazSesja', 'x')");

    EXPECT_EQ(Czyje(inne), -1);
    EXPECT_EQ(Poczatek(Slv), 0);
    int zmiana = 0, sesjaId = 0;
    TDateTime nowaData = 0, start = 0, podtrzymanie = 0, teraz = 0;
    EXPECT_TRUE(inne.CzyTrwaRozliczanieOkresu(zmiana, nowaData, sesjaId, start, podtrzymanie, teraz));
    EXPECT_EQ(ToText(zmiana) + " " + TdtTools(nowaData).ToString(7), "3 2026-03-31 00:00:00");
    EXPECT_EQ(sesjaId, Slv.FSesjaId);
    EXPECT_EQ(start, podtrzymanie);
    EXPECT_LE(SecondsBetween(start, teraz), 5);

    const AnsiString wpisy = Wpisy();
    EXPECT_EQ(Poczatek(Slv), bladTrwaRozliczanie);    // his own counts too
    EXPECT_EQ(Poczatek(inne), bladTrwaRozliczanie);
    EXPECT_EQ(KodBledu([&] { inne.PodtrzymanieRozliczaniaOkresu(); }), bladPrzerwaneRozliczanie);
    inne.KoniecRozliczaniaOkresu();
    EXPECT_EQ(Wpisy(), wpisy);

    Slv.ExecSQL(
        "update Konfig set ParWartosc = '20200101000000' where ParNazwa in ('TerazStart', 'TerazPodtrzymanie')");
    Slv.PodtrzymanieRozliczaniaOkresu();
    inne.CzyTrwaRozliczanieOkresu(zmiana, nowaData, sesjaId, start, podtrzymanie, teraz);
    EXPECT_EQ(TdtTools(start).ToString(13), "20200101000000");
    EXPECT_LE(SecondsBetween(podtrzymanie, teraz), 5);

    inne.AwaryjnieUbijRozliczanieOkresu();
    EXPECT_EQ(KodBledu([&] { Slv.PodtrzymanieRozliczaniaOkresu(); }), bladPrzerwaneRozliczanie);
    Slv.KoniecRozliczaniaOkresu();
    EXPECT_EQ(Poczatek(inne), 0);
    inne.KoniecRozliczaniaOkresu();
    EXPECT_EQ(Wpisy(), "");

    Slv.StartTransakcji();    // the caller's transaction stays his
    EXPECT_EQ(Poczatek(Slv), 0);
    EXPECT_EQ(Poczatek(Slv), bladTrwaRozliczanie);
    EXPECT_TRUE(Slv.GetCzyWTransakcji());
    EXPECT_FALSE(inne.CzyJestBlokadaAutomatycznegoRozliczaniaOkresu(start));    // a question doesn't wait for its end
    Slv.WycofTransakcji();
    EXPECT_EQ(Wpisy(), "");

    Slv.FTylkoDoOdczytu = true;
    EXPECT_EQ(Poczatek(Slv), bladTylkoDoOdczytu);
}

TEST_P(RozliczanieOkresu, BlokadaAutomatycznego)
{
    TDateTime doKiedy = 1;
    const auto blokada = [&] {
        return Slv.CzyJestBlokadaAutomatycznegoRozliczaniaOkresu(doKiedy) ? TdtTools(doKiedy).ToString(7) : "brak";
    };
    EXPECT_EQ(blokada(), "brak");
    Slv.UstawBlokadeAutomatycznegoRozliczaniaOkresu(0);
    EXPECT_EQ(Wpisy(), "");
    for (const int rok : {2098, 2099}) {
        Slv.UstawBlokadeAutomatycznegoRozliczaniaOkresu(FromParts({.Year = rok, .Month = 5, .Day = 1, .Hour = 6}));
        EXPECT_EQ(blokada(), ToText(rok) + "-05-01 06:00:00");
    }
    Slv.AwaryjnieUbijRozliczanieOkresu();
    EXPECT_EQ(Wpisy(), "BlokadaDo,20990501060000");
    Slv.UstawBlokadeAutomatycznegoRozliczaniaOkresu(0);
    EXPECT_EQ(Wpisy(), "");

    Slv.UstawBlokadeAutomatycznegoRozliczaniaOkresu(Slv.PobierzCzasSerwera() - Minutes(1));
    Slv.FTylkoDoOdczytu = true;
    EXPECT_EQ(blokada(), "brak");
    EXPECT_NE(Wpisy(), "");
    Slv.FTylkoDoOdczytu = false;
    EXPECT_EQ(blokada(), "brak");
    EXPECT_EQ(Wpisy(), "");
}

// A program that stands still after it has changed settings of other groups.
TEST_P(RozliczanieOkresu, NieCzekaNaSasiednieUstawienia)
{
    Zaloguj(Slv);
    Slv.ExecSQL(GetParam() == MYSQL ? "set innodb_lock_wait_timeout = 30" : "set lock_timeout to '30s'");
    const char* const dodaj = "insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ({0}, 'Obok', '1')";
    TMOdbcLink& stojacy = Link();
    stojacy.StartTransaction();
    for (const char* grupa : {"Monitoring", "OchronaRozlDni", "OchronaRozlDnia2", "Sesja"})
        WykonajSQL(stojacy, dodaj, {grupa});

    EXPECT_EQ(Poczatek(Slv), 0);
    EXPECT_NO_THROW(Slv.PodtrzymanieRozliczaniaOkresu());
    EXPECT_NO_THROW(Slv.KoniecRozliczaniaOkresu());
    EXPECT_EQ(Wpisy(), "");
    stojacy.Rollback();
}

// A host starts it within a transaction of its own; the other one does so too, or leaves that to the library.
TEST_P(RozliczanieOkresu, DwaStanowiskaWSwoichTransakcjach)
{
    const TSubstitute zegar(Seams::Ticks, [teraz = Ticks()] { return teraz; });
    TSLVBazaDanych inne(typZaplecze, "7.9.1.0", 0);
    Zaloguj(Slv);
    Zaloguj(inne);
    const auto rozpocznij = [&](TSLVBazaDanych& baza, AnsiString& wynik, bool wSwojej) {
        try {
            std::optional<TTransakcja> transakcja;
            if (wSwojej)
                transakcja.emplace(baza);
            const int kod = Poczatek(baza);
            if (transakcja)
                transakcja->Koniec();
            wynik = ToText(kod);
        } catch (const Exception& blad) {
            wynik = blad.GetMessage();
        }
    };
    for (int runda = 0; runda < 20; ++runda) {
        AnsiString pierwsze, drugie;
        std::thread watek([&] { rozpocznij(inne, drugie, runda % 2); });
        rozpocznij(Slv, pierwsze, true);
        watek.join();
        EXPECT_EQ(std::max(pierwsze, drugie) + std::min(pierwsze, drugie), ToText(bladTrwaRozliczanie) + "0");
        Slv.AwaryjnieUbijRozliczanieOkresu();
    }
}

TEST_P(RozliczanieOkresu, SzescStanowiskNaraz)
{
    constexpr int rundy = 15;
    void* pamiec = mmap(nullptr, sizeof(TWspolne), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    TWspolne& wspolne = *new (pamiec) TWspolne;
    const auto stanowisko = [&](int ja) {
        TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
        Zaloguj(baza);
        for (int runda = 1;; ++runda) {
            if (ja == 0)
                baza.UstawBlokadeAutomatycznegoRozliczaniaOkresu(baza.PobierzCzasSerwera() - 1);
            wspolne.Czekaj();
            TDateTime doKiedy = 0;
            if (baza.CzyJestBlokadaAutomatycznegoRozliczaniaOkresu(doKiedy))
                throw Exception("Minęła, a trwa");
            wspolne.Czekaj();
            wspolne.Wynik[ja] = Poczatek(baza);
            wspolne.Czekaj();
            if (wspolne.Ile(0) != 1 || wspolne.Ile(bladTrwaRozliczanie) != TWspolne::stanowisk - 1)
                throw Exception("Kod " + ToText(wspolne.Wynik[ja]));
            if (runda == rundy)
                return wspolne.Wynik[ja] == 0 ? raise(SIGKILL) : 0;
            baza.KoniecRozliczaniaOkresu();
            wspolne.Czekaj();
        }
    };

    pid_t procesy[TWspolne::stanowisk];
    for (int i = 0; i < TWspolne::stanowisk; ++i)
        if (procesy[i] = fork(); procesy[i] == 0) {
            alarm(60);    // should the others wait for one that has failed
            try {
                _exit(stanowisko(i));
            } catch (const Exception& blad) {
                std::cerr << "Stanowisko " << i << ": " << blad.GetMessage().Utf8() << '\n';
            }
            _exit(1);
        }
    int udane = 0, zabite = 0;
    for (const pid_t proces : procesy) {
        int stan = 0;
        waitpid(proces, &stan, 0);
        udane += WIFEXITED(stan) && WEXITSTATUS(stan) == 0;
        zabite += WIFSIGNALED(stan) && WTERMSIG(stan) == SIGKILL;
    }
    munmap(pamiec, sizeof(TWspolne));
    EXPECT_EQ(udane, TWspolne::stanowisk - 1);
    EXPECT_EQ(zabite, 1);

    // The killed one still counts until somebody removes it.
    Zaloguj(Slv);
    EXPECT_EQ(Poczatek(Slv), bladTrwaRozliczanie);
    Slv.AwaryjnieUbijRozliczanieOkresu();
    EXPECT_EQ(Poczatek(Slv), 0);
}
