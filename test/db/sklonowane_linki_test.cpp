#include <algorithm>
#include <atomic>
#include <mutex>
#include <set>
#include <thread>

#include "USLVDBEr.h"
#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "tollib/Driver.h"
#include "tollib/TMConfig.h"
#include "transakcja.h"
#include "wsparcie/baza.h"
#include "zapytanie.h"

namespace {

class SklonowaneLinki : public TPrzezBaze {
protected:
    // Each connection counts its own work; a link lent again goes on where it was.
    static int Polaczenie(TMOdbcLink& link)
    {
        return TZapytanie(link, GetParam() == MYSQL ? "select connection_id()" : "select pg_backend_pid()")
            .GetFields(0)
            ->GetAsInteger();
    }
    void Zerwij(int polaczenie)
    {
        Slv.ExecSQL((GetParam() == MYSQL ? "kill " : "select pg_terminate_backend(") + ToText(polaczenie) +
                    (GetParam() == MYSQL ? "" : ")"));
    }
};
NA_SERWERACH(SklonowaneLinki);

}    // namespace

// MariaDB's links are never lent twice. Of the others two wait: the last one given back, and the newest before it.
TEST_P(SklonowaneLinki, ZwroconeCzekajaNaNastepnego)
{
    const bool pula = GetParam() != MYSQL;
    TMOdbcLink* linki[] = {Slv.WypozyczSklonowanyLink(), Slv.WypozyczSklonowanyLink(), Slv.WypozyczSklonowanyLink()};
    const int polaczenia[] = {Polaczenie(*linki[0]), Polaczenie(*linki[1]), Polaczenie(*linki[2])};
    EXPECT_NE(polaczenia[0], polaczenia[1]);
    for (TMOdbcLink* link : linki)
        Slv.ZwrotSklonowanegoLinku(link, true);

    TMOdbcLink* const ostatni = Slv.WypozyczSklonowanyLink();
    EXPECT_EQ(Polaczenie(*ostatni) == polaczenia[2], pula);
    Slv.ZwrotSklonowanegoLinku(ostatni, false);
    TMOdbcLink* const wczesniejszy = Slv.WypozyczSklonowanyLink();
    EXPECT_EQ(Polaczenie(*wczesniejszy) == polaczenia[1], pula);
    Slv.ZwrotSklonowanegoLinku(wczesniejszy, true);
    Slv.ZwrotSklonowanegoLinku(nullptr, true);

    if (pula) {
        Zerwij(polaczenia[1]);    // the dead one is passed over
        TMOdbcLink* const nowy = Slv.WypozyczSklonowanyLink();
        EXPECT_NE(Polaczenie(*nowy), polaczenia[1]);
        Slv.ZwrotSklonowanegoLinku(nowy, false);
    }
    Slv.Odlacz();
    EXPECT_EQ(KodBledu([&] { Slv.WypozyczSklonowanyLink(); }), 1002);
}

// That thread may be reading what it knows of its user at this moment.
TEST_P(SklonowaneLinki, ZerwanePolaczenieSprzataTylkoWatekGlowny)
{
    const int wlasne = Polaczenie(*Slv.FLinkGlowny);
    EXPECT_THROW(Zerwij(wlasne), Exception);
    std::thread([&] { EXPECT_EQ(KodBledu([&] { Slv.WypozyczSklonowanyLink(); }), 1002); }).join();
    EXPECT_EQ(Slv.FNazwaPolaczenia, "Sklep");
    EXPECT_EQ(KodBledu([&] { Slv.WypozyczSklonowanyLink(); }), 1002);
    EXPECT_EQ(Slv.FNazwaPolaczenia, "");
}

// The session's end is still written then, over a connection that no longer knows its account.
TEST_P(SklonowaneLinki, OdPoczatkuRozlaczaniaNicDoPozyczenia)
{
    std::vector<int> bledy;
    const auto przekaz = Slv.FLinkGlowny->OnQuery;
    Slv.FLinkGlowny->OnQuery = [&](auto* link, AnsiString& sql, auto* parametry, auto kontekst, auto* blad) {
        przekaz(link, sql, parametry, kontekst, blad);
        std::thread([&] { bledy.push_back(KodBledu([&] { Slv.WypozyczSklonowanyLink(); })); }).join();
    };
    Slv.FSesjaId = 5;
    Slv.Odlacz();
    EXPECT_FALSE(bledy.empty());
    EXPECT_EQ(std::ranges::count(bledy, 1002), std::ssize(bledy));
}

// None may log in with what the main connection has half cleared away.
TEST_P(SklonowaneLinki, PozyczajacyGdyGlownySieRozlacza)
{
    std::atomic<bool> koniec = false;
    std::vector<std::thread> watki;
    for (int i = 0; i < 3; ++i)
        watki.emplace_back([&] {
            while (!koniec) {
                TMOdbcLink* link = nullptr;
                try {
                    link = Slv.WypozyczSklonowanyLink();
                } catch (const ESLVDBError& blad) {
                    EXPECT_EQ(blad.GetKod(), bladBrakPolaczenia);
                } catch (const Exception& blad) {
                    ADD_FAILURE() << blad.what();
                }
                Slv.ZwrotSklonowanegoLinku(link, false);
            }
        });
    for (int i = 0; i < 25; ++i) {
        Slv.Odlacz();
        Polacz(Slv, "Sklep");
    }
    koniec = true;
    for (std::thread& watek : watki)
        watek.join();
}

TEST_P(SklonowaneLinki, ZwrotWTransakcjiOddajeBlokady)
{
    Slv.ExecSQL("create table Proba (Id int)");
    const std::function<void(TMOdbcLink&)> sposoby[] = {[](TMOdbcLink& link) { link.StartTransaction(); },
                                                        [](TMOdbcLink& link) { link.ExecSQL("begin"); }};
    for (const auto& zacznij : sposoby) {
        TMOdbcLink* const link = Slv.WypozyczSklonowanyLink();
        EXPECT_EQ(LiczbaSQL(*link, "select count(*) from Proba"), 0);
        zacznij(*link);
        link->ExecSQL("insert into Proba values (1)");
        Slv.ZwrotSklonowanegoLinku(link, true);
    }
    EXPECT_EQ(Wynik("select count(*) from Proba"), "0");
    Slv.ExecSQL("drop table Proba");    // would wait for the lock
}

// The main link waits for a lock that the worker gives back only after it has seen the main link wait.
TEST_P(SklonowaneLinki, WatekPracujeGdyGlownyZajety)
{
    const bool maria = GetParam() == MYSQL;
    TMOdbcLink* const link = Slv.WypozyczSklonowanyLink();
    TZapytanie(*link, maria ? "select get_lock(database(), 10)" : "select pg_advisory_lock(1)");

    int towary = 0;
    std::thread watek([&] {
        const AnsiString czekajacy =
            maria ? "select 1 from information_schema.processlist where db = database() and state = 'User lock'"
                  : "select 1 from pg_locks join pg_database d on d.oid = database "
                    "where locktype = 'advisory' and not granted and datname = current_database()";
        while (TZapytanie(*link, czekajacy).GetEnd())
            std::this_thread::yield();
        towary = TZapytanie(*link, "select top 1 TowId from Towar where Nazwa like 'MLEKO%' order by TowId")
                     .GetFields(0)
                     ->GetAsInteger();
        TZapytanie(*link, maria ? "select release_lock(database())" : "select pg_advisory_unlock(1)");
    });
    TZapytanie(Slv, maria ? "select get_lock(database(), 10)" : "select pg_advisory_lock(1)");
    watek.join();
    EXPECT_EQ(towary, 4);
    Slv.ZwrotSklonowanegoLinku(link, true);
}

namespace {

// A program whose main connection goes round between three shops, the last one read-only.
class TrzySklepy : public testing::Test {
protected:
    TrzySklepy()
    {
        for (const TProbnaBaza& sklep : Sklepy) {
            const auto link = sklep.Polacz();
            link->ExecSQL("create table Wersja_7_2 (Upgrade int)");
            link->ExecSQL("create table Wpis (Id int not null primary key, Sklep varchar(40))");
            sklep.ZapiszPolaczenie(sklep.Nazwa);
        }
        Slv.OnDostosujParametryPolaczenia = [&](auto, TMConfig* parametry, const AnsiString& nazwa) {
            parametry->Param("Blokada").SetValue(nazwa == DoOdczytu.Nazwa ? "T" : "N");
        };
    }
    void PrzejdzDo(const TProbnaBaza& sklep)
    {
        Slv.Odlacz();
        Polacz(Slv, sklep.Nazwa);
    }
    static void Wpisz(TMOdbcLink& link, int id, const AnsiString& sklep)
    {
        WykonajSQL(link, "insert into Wpis values ({0}, {1})", {id, sklep});
    }

    const TWlasneUstawienia Ustawienia;
    const TProbnaBaza Sklepy[3] = {TProbnaBaza(POSTGRESQL_8_0, TProbnaBaza::pusta),
                                   TProbnaBaza(MYSQL, TProbnaBaza::pusta),
                                   TProbnaBaza(POSTGRESQL_8_0, TProbnaBaza::pusta)};
    const TProbnaBaza &Postgres = Sklepy[0], &Maria = Sklepy[1], &DoOdczytu = Sklepy[2];
    TSLVBazaDanych Slv{typZaplecze, "7.9.1.0", 0};
};

}    // namespace

TEST_F(TrzySklepy, PozyczonyLinkZostajeWSwoimSklepie)
{
    PrzejdzDo(Postgres);
    TMOdbcLink* const link = Slv.WypozyczSklonowanyLink();
    PrzejdzDo(Maria);
    Wpisz(*link, 1, "Postgres");
    Slv.TempTabCreate("Ceny", "Id numeric(9) unique", "", link);
    EXPECT_EQ(LiczbaSQL(*link, "select top 1 Id from Wpis where Sklep like 'post%'"), 1);
    PrzejdzDo(DoOdczytu);
    Slv.ZwrotSklonowanegoLinku(link, true);

    TMOdbcLink* const tylkoOdczyt = Slv.WypozyczSklonowanyLink();
    EXPECT_EQ(LiczbaSQL(*tylkoOdczyt, "select count(*) from Wpis"), 0);
    const auto wpisz = [&] { Wpisz(*tylkoOdczyt, 2, "do odczytu"); };
    {
        const TBezOchronyOdczytu tylkoDlaTegoWatku(Slv);
        std::thread([&] { EXPECT_EQ(KodBledu(wpisz), 1014); }).join();
    }
    PrzejdzDo(Postgres);
    EXPECT_EQ(KodBledu(wpisz), 1014);
    const TBezOchronyOdczytu bezOchrony(Slv);
    EXPECT_EQ(KodBledu(wpisz), 0);
    Slv.ZwrotSklonowanegoLinku(tylkoOdczyt, true);
}

// The main link is in another shop, under a connection that bears its account's name, before the borrowed one has
// connected. It must leave the functions of its own shop alone: tills are calling them.
TEST_F(TrzySklepy, PozyczanyGdyGlownyZmieniaSklep)
{
    PrzejdzDo(Maria);
    const auto link = Maria.Polacz();
    link->ExecSQL("drop function getdate");
    link->ExecSQL("create definer = dawny@`%` function getdate() returns int return 1");
    Postgres.ZapiszPolaczenie("slv");

    bool przeszedl = false;
    const TSubstitute sterownik(Seams::DatabaseDriver, [&](const AnsiString& tekst, int limit) {
        if (!std::exchange(przeszedl, true)) {
            Slv.Odlacz();
            Polacz(Slv, "slv");
        }
        return ConnectOdbc(tekst, limit);
    });
    TMOdbcLink* const pozyczony = Slv.WypozyczSklonowanyLink();
    Wpisz(*pozyczony, 1, "Maria");
    EXPECT_EQ(LiczbaSQL(*link, "select count(*) from Wpis"), 1);
    EXPECT_EQ(LiczbaSQL(*link, "select count(*) from information_schema.routines "
                               "where routine_schema = database() and definer = 'dawny@%'"),
              1);
    Slv.ZwrotSklonowanegoLinku(pozyczony, true);
}

// A worker writes through borrowed links and the program through its main one, while it changes shops and the servers
// end connections at random, one each time that the program has stored something: a slow machine gets on as well. (A
// refused row can be there all the same, when the server died before it could answer.)
TEST_F(TrzySklepy, ZrywanePolaczeniaNiczegoNieMieszaja)
{
    using TZapisane = std::map<AnsiString, std::set<int>>;    // rows reported as stored, by shop
    std::mutex dostep;                                        // to the database object
    std::atomic<int> numer = 0, odrzucone = 0;
    std::atomic<bool> zapisal = false;
    const auto zapisz = [&](std::set<int>& zapisane, auto&& praca) {
        const int id = ++numer;
        try {
            praca(id);
            zapisane.insert(id);
        } catch (const Exception&) {
            ++odrzucone;
        }
    };

    std::jthread niszczyciel([&](const std::stop_token& koniec) {
        const auto postgres = Postgres.Polacz(), maria = Maria.Polacz();
        while (!koniec.stop_requested()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            if (!zapisal.exchange(false))
                continue;
            try {
                TZapytanie(*postgres, R"(
                    select pg_terminate_backend(pid) from pg_stat_activity
                    where pid <> pg_backend_pid() and datname in ({0}, {1}) order by random() limit 1)",
                           {Postgres.Nazwa, DoOdczytu.Nazwa});
                WykonajSQL(*maria, "kill {0}", {LiczbaSQL(*maria, R"(
                    select id from information_schema.processlist
                    where db = database() and id <> connection_id() order by rand() limit 1)")});
            } catch (const Exception&) {    // it has ended by itself
            }
        }
    });
    TZapisane pracownika, glowne;
    std::jthread pracownik([&](const std::stop_token& koniec) {
        while (!koniec.stop_requested())
            try {
                std::unique_lock blokada(dostep);
                TMOdbcLink* const link = Slv.WypozyczSklonowanyLink();
                const AnsiString sklep = Slv.FNazwaPolaczenia;
                blokada.unlock();
                for (int i = 0; i < 20; ++i)
                    zapisz(pracownika[sklep], [&](int id) { Wpisz(*link, id, sklep); });
                blokada.lock();
                Slv.ZwrotSklonowanegoLinku(link, true);
            } catch (const Exception&) {    // there is no connection just now
            }
    });
    for (int i = 0; glowne[Postgres.Nazwa].size() < 10 || glowne[Maria.Nazwa].size() < 10 || odrzucone < 10; ++i) {
        const TProbnaBaza& sklep = Sklepy[i % 3];
        const std::scoped_lock blokada(dostep);
        try {
            PrzejdzDo(sklep);
        } catch (const Exception&) {
            continue;
        }
        for (int j = 0; j < 10; ++j)
            zapisz(glowne[sklep.Nazwa], [&](int id) {
                TTransakcja transakcja(Slv);
                Wpisz(*Slv.FLinkGlowny, id, sklep.Nazwa);
                transakcja.Koniec();
                zapisal = true;
            });
    }
    for (std::jthread* watek : {&pracownik, &niszczyciel}) {
        watek->request_stop();
        watek->join();
    }

    for (const TProbnaBaza& sklep : Sklepy) {
        std::set<int> zapisane = std::move(glowne[sklep.Nazwa]), wBazie;
        zapisane.merge(pracownika[sklep.Nazwa]);
        const auto link = sklep.Polacz();
        for (TZapytanie wpis(*link, "select Id, Sklep from Wpis"); !wpis.GetEnd(); wpis.Next()) {
            EXPECT_EQ(wpis.GetFields(1)->GetAsString(), sklep.Nazwa);
            wBazie.insert(wpis.GetFields(0)->GetAsInteger());
        }
        EXPECT_TRUE(std::ranges::includes(wBazie, zapisane));
        EXPECT_EQ(wBazie.empty(), &sklep == &DoOdczytu);
    }
}
