#include "transakcja.h"

#include <barrier>
#include <optional>
#include <thread>

#include "polecenie_sql.h"
#include "rtl/Exceptions.h"
#include "tollib/TMUpdate.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

class Transakcje : public TPrzezBaze {
protected:
    Transakcje() { Slv.ExecSQL("create table Proba (Id int not null primary key, Ile int)"); }
    ~Transakcje() override
    {
        Slv.WycofTransakcji();
        Slv.ExecSQL("drop table Proba");
    }
    void Dodaj(int id) { Slv.ExecSQL("insert into Proba values (" + ToText(id) + ", 0)"); }
    AnsiString Wiersze() { return Wynik("select Id from Proba order by Id"); }
};
NA_SERWERACH(Transakcje);

}    // namespace

TEST_P(Transakcje, ZatwierdzenieIWycofanie)
{
    Slv.StartTransakcji();
    EXPECT_TRUE(Slv.GetCzyWTransakcji());
    EXPECT_EQ(KodBledu([&] { Slv.StartTransakcji(); }), 1005);
    Dodaj(1);
    Slv.KoniecTransakcji();
    EXPECT_EQ(KodBledu([&] { Slv.KoniecTransakcji(); }), 1007);

    Slv.StartTransakcji();
    Dodaj(2);
    Slv.WycofTransakcji();
    EXPECT_EQ(KodBledu([&] { Slv.KoniecTransakcji(); }), 1007);
    Dodaj(3);    // outside of any transaction: stays
    EXPECT_EQ(Wiersze(), "1|3");
}

TEST_P(Transakcje, WycofanaGdyPracaPrzerwana)
{
    try {
        TTransakcja transakcja(Slv);
        Dodaj(1);
        {
            TTransakcja wewnetrzna(Slv, TTransakcja::WlasnaAlboOtwarta);
            Dodaj(2);
            wewnetrzna.Koniec();
        }
        EXPECT_TRUE(Slv.GetCzyWTransakcji());
        Dodaj(2);
        FAIL();
    } catch (const EMException&) {
    }
    EXPECT_FALSE(Slv.GetCzyWTransakcji());
    EXPECT_EQ(Wiersze(), "");
}

// A timer's short ones, while long work takes back all of its own.
TEST_P(Transakcje, DwochWatkow)
{
    std::atomic<bool> koniec = false;
    std::thread zegar([&] {
        for (; !koniec; Pause(1)) {
            TTransakcjaLinku krotka(*Slv.FLinkGlowny);
            Pause(1);
            EXPECT_NO_THROW(krotka.Koniec());
        }
    });
    for (int i = 0; i < 50; i++)
        EXPECT_NO_THROW({
            const TTransakcja dluga(Slv);
            Dodaj(i);
        });
    koniec = true;
    zegar.join();
    EXPECT_EQ(Wiersze(), "");
}

// Who could not store his own, or not begin it, takes it back: while another thread is in the middle of the next one.
TEST_P(Transakcje, CudzaZostaje)
{
    for (const int kod : {1007, 1005}) {
        TTransakcja(Slv).Koniec();    // what failed before doesn't count any more
        if (kod == 1007) {
            EXPECT_EQ(KodBledu([&] { Slv.KoniecTransakcji(); }), kod);
        }
        std::barrier spotkanie(2);
        std::thread sprzedaz([&] {
            TTransakcja dokument(Slv);
            Dodaj(kod);
            spotkanie.arrive_and_wait();
            spotkanie.arrive_and_wait();
            Dodaj(-kod);
            EXPECT_NO_THROW(dokument.Koniec());
        });
        spotkanie.arrive_and_wait();
        if (kod == 1005) {
            EXPECT_EQ(KodBledu([&] { Slv.StartTransakcji(); }), kod);
        }
        Slv.WycofTransakcji();
        spotkanie.arrive_and_wait();
        sprzedaz.join();
    }
    EXPECT_EQ(Wiersze(), "-1007|-1005|1005|1007");
}

// Long work takes back what the program began, and the program what a thread left that has ended.
TEST_P(Transakcje, InnegoWatkuTezMoznaWycofac)
{
    Slv.StartTransakcji();
    std::thread([&] { Slv.WycofTransakcji(); }).join();
    EXPECT_FALSE(Slv.GetCzyWTransakcji());

    std::thread([&] { Slv.StartTransakcji(); }).join();
    EXPECT_EQ(KodBledu([&] { Slv.StartTransakcji(); }), 1005);
    Slv.WycofTransakcji();
    EXPECT_FALSE(Slv.GetCzyWTransakcji());

    for (int i = 0; i < 1000 && !HasFailure(); i++) {    // also one that has ended just now
        std::thread([&] { Slv.StartTransakcji(); }).join();
        Slv.WycofTransakcji();
        EXPECT_FALSE(Slv.GetCzyWTransakcji());
    }
}

TEST_P(Transakcje, NieudanyStartNieZostawiaOtwartej)
{
    TSterownik sterownik;
    TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);
    Polacz(druga, "Sklep");
    sterownik.OdmowPrzy(3);    // the link's own start, behind the engine's
    EXPECT_THROW(druga.StartTransakcji(), EMException);
    druga.ExecSQL("insert into Proba values (1, 0)");
    EXPECT_EQ(Wiersze(), "1");
    druga.StartTransakcji();
    druga.KoniecTransakcji();
}

// The server ends the connection right after the commit: the work is stored, and the host must not do it again.
TEST_P(Transakcje, ZerwanieTuzPoZatwierdzeniu)
{
    TSterownik sterownik;
    TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);
    Polacz(druga, "Sklep");
    druga.StartTransakcji();
    druga.ExecSQL("insert into Proba values (1, 0)");
    sterownik.OdmowPrzy(2, true);
    druga.KoniecTransakcji();
    EXPECT_EQ(Wiersze(), "1");
    EXPECT_EQ(KodBledu([&] { druga.StartTransakcji(); }), 1002);
}

// Two tills change the same two rows in opposite order: the engine stops one of them.
TEST_P(Transakcje, ZakleszczenieRozpoznane)
{
    Dodaj(1);
    Dodaj(2);
    TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);
    Polacz(druga, "Sklep");

    const auto zwieksz = [](TSLVBazaDanych& baza, int id) {
        baza.ExecSQL("update Proba set Ile = Ile + 1 where Id = " + ToText(id));
    };
    const auto dokoncz = [&](TSLVBazaDanych& baza, int id) -> std::optional<bool> {
        try {
            zwieksz(baza, id);
            baza.KoniecTransakcji();
            return std::nullopt;
        } catch (const Exception& blad) {
            baza.WycofTransakcji();
            return TSLVBazaDanych::CzyPowtorzycPoDeadlocku(&blad);
        }
    };
    Slv.StartTransakcji();
    druga.StartTransakcji();
    zwieksz(Slv, 1);
    zwieksz(druga, 2);
    std::optional<bool> powtorzycDruga;
    std::thread watek([&] { powtorzycDruga = dokoncz(druga, 1); });
    const std::optional<bool> powtorzyc = dokoncz(Slv, 2);
    watek.join();

    ASSERT_NE(powtorzyc.has_value(), powtorzycDruga.has_value());    // one of them got through
    EXPECT_TRUE(powtorzyc.value_or(true) && powtorzycDruga.value_or(true));
    EXPECT_EQ(Wynik("select Ile from Proba"), "1|1");
}

// The same, but the program passes over the error and goes on. It is told at the end when its earlier work is gone.
TEST_P(Transakcje, PrzemilczaneZakleszczenie)
{
    Dodaj(1);
    Dodaj(2);
    TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);
    Polacz(druga, "Sklep");
    std::barrier spotkanie(2);
    const auto sprzedaj = [&](TSLVBazaDanych& baza, int pierwszy, int drugi) {
        const auto wykonaj = [&](const char* sql, int id) {
            try {
                WykonajSQL(baza, sql, {id});
            } catch (const EMException&) {
            }
        };
        baza.StartTransakcji();
        wykonaj("insert into Proba values ({0}, 0)", 10 * pierwszy);
        wykonaj("update Proba set Ile = Ile + 1 where Id = {0}", pierwszy);
        spotkanie.arrive_and_wait();
        wykonaj("update Proba set Ile = Ile + 1 where Id = {0}", drugi);
        wykonaj("insert into Proba values ({0}, 0)", 10 * pierwszy + 1);
        try {
            baza.KoniecTransakcji();
            return true;
        } catch (const Exception& blad) {
            EXPECT_TRUE(TSLVBazaDanych::CzyPowtorzycPoDeadlocku(&blad));
            return false;
        }
    };
    bool drugaZapisana = false;
    std::thread watek([&] { drugaZapisana = sprzedaj(druga, 2, 1); });
    const bool zapisana = sprzedaj(Slv, 1, 2);
    watek.join();
    EXPECT_EQ(Wiersze(), AnsiString("1|2") + (zapisana ? "|10|11" : "") + (drugaZapisana ? "|20|21" : ""));
    EXPECT_EQ(zapisana && drugaZapisana, GetParam() != MYSQL);    // PostgreSQL goes back by one statement only
}

// What the program was told is stored is there whole, whatever it passed over.
TEST_P(Transakcje, PrzemilczanaOdmowa)
{
    const auto paczka = [&] {
        TMUpdate wiersze;
        wiersze.SetLink(Slv.FLinkGlowny.get());
        wiersze.SetSQL("insert into Proba values (:Id, 0)");
        wiersze.BeginUpdate();
        for (const int id : {20, 1}) {
            wiersze.ParamByName("Id")->SetAsInteger(id);
            wiersze.ExecSQL();
        }
        wiersze.Fetch();
    };
    const struct {
        const char* opis;
        std::function<void()> praca;
        bool mozeKonczycTransakcje;    // PostgreSQL's newer driver keeps it
    } odmowy[] = {
        {"powtórzony klucz", [&] { Dodaj(1); }, false},
        {"paczka", paczka, false},
        {"składnia", [&] { Slv.ExecSQL("insert into Proba valuess (20, 0)"); }, GetParam() != MYSQL},
    };
    Dodaj(1);
    for (const auto& o : odmowy)
        for (const bool pierwsza : {true, false}) {
            Slv.StartTransakcji();
            if (!pierwsza)
                Dodaj(10);
            EXPECT_THROW(o.praca(), EMException) << o.opis;
            bool zapisana = false;
            try {
                Dodaj(11);
                Slv.KoniecTransakcji();
                zapisana = true;
            } catch (const EMException&) {
                EXPECT_THROW(Slv.KoniecTransakcji(), EMException);
            }
            EXPECT_TRUE(zapisana || (!pierwsza && o.mozeKonczycTransakcje)) << o.opis;
            EXPECT_EQ(Wiersze(), !zapisana ? "1" : pierwsza ? "1|11" : "1|10|11") << o.opis;
            Slv.ExecSQL("delete from Proba where Id > 1");
        }
}

// Work that collides is done again: both changes of both are there. Who waited too long for a lock doesn't wait again.
TEST_P(Transakcje, PowtorzonePoZakleszczeniu)
{
    Dodaj(1);
    Dodaj(2);
    std::barrier spotkanie(2);
    const auto zmien = [&](TSLVBazaDanych& baza, int pierwszy, int drugi) {
        int proba = 0;
        PowtarzajPoKolizji(*baza.FLinkGlowny, [&] {
            TTransakcja transakcja(baza);
            WykonajSQL(baza, "update Proba set Ile = Ile + 1 where Id = {0}", {pierwszy});
            if (proba++ == 0)
                spotkanie.arrive_and_wait();
            WykonajSQL(baza, "update Proba set Ile = Ile + 1 where Id = {0}", {drugi});
            transakcja.Koniec();
        });
    };
    TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);
    Polacz(druga, "Sklep");
    std::thread watek([&] { zmien(druga, 2, 1); });
    zmien(Slv, 1, 2);
    watek.join();
    EXPECT_EQ(Wynik("select Ile from Proba"), "2|2");

    druga.ExecSQL(GetParam() == MYSQL ? "set innodb_lock_wait_timeout = 1" : "set lock_timeout = 1000");
    const TTransakcja zajete(Slv);
    Slv.ExecSQL("update Proba set Ile = 0 where Id = 1");
    int proby = 0;
    EXPECT_THROW(PowtarzajPoKolizji(*druga.FLinkGlowny,
                                    [&] {
                                        ++proby;
                                        druga.ExecSQL("update Proba set Ile = 1 where Id = 1");
                                    }),
                 EMException);
    EXPECT_EQ(proby, 1);
}

TEST_P(Transakcje, NumerPartii)
{
    Slv.ExecSQL("create table PrtMag (TowId int, PMId int)");
    const struct {
        const char* partie;
        int nastepna;
    } przypadki[] = {{"(8, 90)", 1}, {"(7, -5)", 1}, {"(7, 1), (7, 7), (7, 2)", 8}};
    for (const auto& p : przypadki) {
        bool gotowe = false;
        Slv.ExecSQL(AnsiString("insert into PrtMag values ") + p.partie);
        EXPECT_EQ(Slv.GenerujPMIdWTransakcji(gotowe, 7), p.nastepna) << p.partie;
        EXPECT_TRUE(gotowe);
    }
    Slv.ExecSQL("drop table PrtMag");
}
