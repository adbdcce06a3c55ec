#include <thread>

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
        Slv.ZwrotSklonowanegoLinku(nowy, false);
    }
    Slv.Odlacz();
    EXPECT_EQ(KodBledu([&] { Slv.WypozyczSklonowanyLink(); }), 1002);
}

TEST_P(SklonowaneLinki, ZwrotWTransakcjiOddajeBlokady)
{
    Slv.ExecSQL("create table Proba (Id int)");
    TMOdbcLink* const link = Slv.WypozyczSklonowanyLink();
    link->StartTransaction();
    link->ExecSQL("insert into Proba values (1)");
    Slv.ZwrotSklonowanegoLinku(link, true);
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
