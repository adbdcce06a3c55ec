#include <thread>

#include "tollib/Driver.h"
#include "transakcja.h"
#include "wsparcie/baza.h"
#include "zapytanie.h"

namespace {

// A program at work, whose connection the server ends.
class Powrot : public TPrzezBaze {
protected:
    Powrot() { Program.PolaczBezOkna("Sklep", "ADMIN", true); }

    void Zabij()
    {
        const bool maria = GetParam() == MYSQL;
        const AnsiString id = Wiersze(Program, maria ? "select connection_id()" : "select pg_backend_pid()");
        Slv.ExecSQL(maria ? "kill " + id : "select pg_terminate_backend(" + id + ", 5000)");
    }
    void Zerwij(bool programWie = true)
    {
        Zabij();
        while (programWie && Program.SprawdzCzyPolaczenieAktywne())
            Pause(10);
        EXPECT_NE(programWie, Program.GetPolaczenieAktywne());
    }

    TSLVBazaDanych Program{typZaplecze, "7.9.131.139", 0};
};
NA_SERWERACH(Powrot);

}    // namespace

TEST_P(Powrot, DoTejSamejSesji)
{
    const int sesjaId = Program.FSesjaId, struktura = Program.FWykonaneZmianyStruktury.GetCount();
    Zerwij();
    Slv.ExecSQL("insert into Struktura_7_3 (ModId) values (1)");    // somebody has brought it up to date
    EXPECT_EQ(-1, Program.FUzId);
    EXPECT_TRUE(Program.PolaczPonownie());
    EXPECT_TRUE(Program.PolaczPonownie());
    EXPECT_EQ(1, Program.FUzId);
    EXPECT_EQ(sesjaId, Program.FSesjaId);
    EXPECT_EQ(struktura, Program.FWykonaneZmianyStruktury.GetCount());
    Slv.ExecSQL("delete from Struktura_7_3 where ModId = 1");
    Program.Odlacz();
    EXPECT_FALSE(Program.PolaczPonownie());    // whoever has left has to log in
    EXPECT_EQ("1|2", Wynik("select Akcja from Zmiana where SesjaId = " + ToText(sesjaId) + " order by ZmId"));
}

// Its second half must not be stored alone.
TEST_P(Powrot, BezPrzerwanejTransakcji)
{
    const auto zmien = [this](int towId) {
        WykonajSQL(Program, "update Towar set Skrot = 'polowa' where TowId = {0}", {towId});
    };
    const auto ile = [this] { return Wynik("select count(*) from Towar where Skrot = 'polowa'"); };
    {
        TTransakcja transakcja(Program);
        zmien(1);
        Zerwij();
        EXPECT_TRUE(Program.PolaczPonownie());
        EXPECT_THROW(zmien(2), EMException);
        EXPECT_THROW(transakcja.Koniec(), EMException);
    }
    EXPECT_EQ("0", ile());
    zmien(2);
    EXPECT_EQ("1", ile());
    Program.ExecSQL("update Towar set Skrot = '' where TowId = 2");

    try {
        TTransakcja transakcja(Program);
        Zerwij();
        zmien(1);
        ADD_FAILURE();
    } catch (const Exception&) {    // it has ended before anybody came back
    }
    EXPECT_TRUE(Program.PolaczPonownie());
    EXPECT_FALSE(Program.GetCzyWTransakcji());

    {
        const TTransakcja transakcja(Program);
        zmien(1);
        Zerwij(false);
    }
    EXPECT_TRUE(Program.PolaczPonownie());
    zmien(2);
    EXPECT_EQ("1", ile());
}

// On a timer, while long work stores one document after the other.
TEST_P(Powrot, ObokDlugiejPracy)
{
    std::atomic<bool> koniec = false;
    std::atomic<int> zapisane = 0, bezSesji = 0;
    std::thread praca([&] {
        for (; !koniec; Pause(1))
            try {
                TTransakcja transakcja(Program);
                const bool bez = Program.FSesjaId < 0;
                for (const int towId : {1, 2})
                    WykonajSQL(Program, "update Towar set Skrot = {0} where TowId = {1}", {ToText(zapisane), towId});
                transakcja.Koniec();
                ++zapisane;
                bezSesji += bez;
            } catch (const Exception&) {
            }
    });
    for (int i = 0; i < 10; i++) {
        const int przedtem = zapisane;
        Zabij();
        for (int proby = 0; proby < 1000 && zapisane < przedtem + 10; proby++, Pause(5))
            try {
                EXPECT_TRUE(Program.PolaczPonownie());
            } catch (const Exception&) {    // the work doesn't know yet
            }
        EXPECT_GE(zapisane, przedtem + 10);
    }
    koniec = true;
    praca.join();
    EXPECT_EQ(0, bezSesji);
    EXPECT_EQ("1", Wynik("select count(distinct Skrot) from Towar where TowId in (1, 2)"));
    Slv.ExecSQL("update Towar set Skrot = ''");
}

TEST_P(Powrot, PoPracyKtoraNieWycofalaTransakcji)
{
    for (const bool wrocila : {false, true}) {
        std::thread([&] {
            Program.StartTransakcji();
            Zabij();
            if (wrocila) {
                EXPECT_TRUE(Program.PolaczPonownie());
            }
        }).join();
        for (int i = 0; i < 2; i++) {
            EXPECT_TRUE(Program.PolaczPonownie());
            EXPECT_NO_THROW(TTransakcja(Program).Koniec());
            Zabij();
        }
        EXPECT_TRUE(Program.PolaczPonownie());
    }
}

// Other threads, while the server keeps the connection waiting.
TEST_P(Powrot, ObokPytanIRozlaczenia)
{
    std::function<void()> wtedy = [this] { EXPECT_FALSE(Program.GetPolaczenieAktywne()); };
    const TSubstitute sterownik(Seams::DatabaseDriver, [&wtedy](const AnsiString& tekst, int limit) {
        std::thread(wtedy).join();
        return ConnectOdbc(tekst, limit);
    });
    Program.Odlacz();
    Program.PolaczBezOkna("Sklep", "ADMIN", true);
    EXPECT_EQ("Sklep", Program.FNazwaPolaczenia);
    Zerwij();
    wtedy = [this] { Program.Odlacz(); };
    EXPECT_FALSE(Program.PolaczPonownie());
}

TEST_P(Powrot, NieDoInnejBazyAniZakonczonejSesji)
{
    static constexpr struct {
        const char *zmiana, *cofniecie;
    } przypadki[] = {
        {"insert into Zmiana (SesjaId, Czas, Akcja, Tabela, Tekst) values ({0}, getdate(), 2, 0, '')",
         "delete from Zmiana where SesjaId = {0} and Akcja = 2"},
        {"update Sesja set UzId = 2 where SesjaId = {0}", "update Sesja set UzId = 1 where SesjaId = {0}"},
        {"update Sesja set Stanowisko = 'inne' where SesjaId = {0}", nullptr},
        {"update Struktura_7_3 set ModId = 1 where ModId = 1150",
         "update Struktura_7_3 set ModId = 1150 where ModId = 1"},
    };
    for (const auto& [zmiana, cofniecie] : przypadki) {
        Program.PolaczBezOkna("Sklep", "ADMIN", true);
        const int sesjaId = Program.FSesjaId;
        Zerwij();
        WykonajSQL(Slv, zmiana, {sesjaId});
        EXPECT_FALSE(Program.PolaczPonownie()) << zmiana;
        EXPECT_FALSE(Program.GetPolaczenieAktywne()) << zmiana;
        if (cofniecie)
            WykonajSQL(Slv, cofniecie, {sesjaId});
    }
}

// Nothing of the transaction is stored, not even what the other thread does while the session ends.
TEST_P(Powrot, RozlaczenieWSrodkuTransakcjiInnegoWatku)
{
    std::atomic<int> zmian = 0;
    std::thread praca([&] {
        try {
            TTransakcja transakcja(Program);
            for (;; ++zmian)
                WykonajSQL(Program, "update Towar set Skrot = 'polowa' where TowId = {0}", {zmian % 10 + 1});
        } catch (const Exception&) {    // the connection has gone
        }
    });
    while (zmian < 10)
        Pause(1);
    Program.Odlacz();
    praca.join();
    EXPECT_EQ("0", Wynik("select count(*) from Towar where Skrot = 'polowa'"));
    Slv.ExecSQL("update Towar set Skrot = '' where Skrot = 'polowa'");
}

// One thread still connects again while another logs in anew.
TEST_P(Powrot, ObokNowegoLogowania)
{
    std::thread logowanie;
    const auto watek = std::this_thread::get_id();
    Zerwij();
    const TSubstitute sterownik(Seams::DatabaseDriver, [&](const AnsiString& tekst, int limit) {
        if (std::this_thread::get_id() == watek && !logowanie.joinable()) {
            logowanie = std::thread([this] {
                Program.Odlacz();
                Program.PolaczBezOkna("Sklep", "ADMIN", true);
            });
            Pause(50);
        }
        return ConnectOdbc(tekst, limit);
    });
    EXPECT_FALSE(Program.PolaczPonownie());
    logowanie.join();
    EXPECT_TRUE(Program.SprawdzCzyPolaczenieAktywne());
    EXPECT_EQ(1, Program.FUzId);
}
