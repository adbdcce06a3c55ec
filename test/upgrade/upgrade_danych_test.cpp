#include "USLVUpgr.h"

#include <algorithm>
#include <future>
#include <iterator>

#include "USLVDBEr.h"
#include "rtl/Exceptions.h"
#include "starsze_upgrade.h"
#include "wsparcie/sterownik.h"
#include "wsparcie/struktura.h"

TEST(ProgiUpgrade, KtoreKrokiSaMiedzyWersjami)
{
    const struct {
        TWersjeUpgradeDanych wersje;
        int prog, preProg;
        bool wykonac;
    } progi[] = {
        {{0, 131, 0, 139}, 40, -1, true},
        {{122, 123, 400, 0}, 123, 0, true},    // the new version itself counts
        {{123, 123, 0, 50}, 123, 0, false},    // the old one doesn't
        {{121, 121, 100, 200}, 121, 191, true},
        {{121, 121, 100, 200}, 121, -1, false},    // any build: only with a new version
        {{120, 122, 500, 0}, 121, -1, true},
        {{128, 128, 140, 150}, 128, 129, false},
        {{128, 128, 140, 150}, 128, 145, true},
        {{122, 122, 250, 300}, 122, 305, false},
        {{122, 123, 250, 0}, 122, 305, true},
    };
    for (const auto& p : progi)
        EXPECT_EQ(CzyWykonacKrokUpgrade(p.wersje, p.prog, p.preProg), p.wykonac) << p.prog << "/" << p.preProg;
}

namespace {

// A sample shop with the structure of this program and a clock that stands.
class TSklep {
public:
    explicit TSklep(TSLVRodzajBazyDanych rodzaj) : FBaza(rodzaj)
    {
        const auto program = Program("7.9.1.0");
        program->ExecSQL(rodzaj == MYSQL ? R"(
            create or replace function getdate() returns datetime(6) deterministic return '2026-03-01 08:00:00')"
                                         : R"(
            create or replace function getdate() returns timestamp with time zone
                language sql as $$ select timestamp with time zone '2026-03-01 08:00:00' $$)");
        program->WewnUpgradeDowngrade("", nullptr);
    }
    std::unique_ptr<TSLVBazaDanych> Program(const AnsiString& wersja) const
    {
        FBaza.ZapiszPolaczenie("Sklep");
        auto program = std::make_unique<TSLVBazaDanych>(typZaplecze, wersja, 0);
        Polacz(*program, "Sklep");
        return program;
    }
    bool Upgrade(const AnsiString& wersja) const { return PrzeprowadzUpgradeDanych(*Program(wersja)); }
    TWierszeTabel Wiersze() const { return WierszeTabel(*Program("7.9.1.0")); }

private:
    const TProbnaBaza FBaza;
};

// What stands in one of the two only.
std::string Roznice(const TWierszeTabel& jedne, const TWierszeTabel& drugie)
{
    std::string roznice;
    for (const auto& [sql, wiersze] : jedne)
        if (const auto& inne = drugie.at(sql); inne != wiersze) {
            std::vector<std::string> roznica;
            std::ranges::set_symmetric_difference(wiersze, inne, std::back_inserter(roznica));
            for (const std::string& wiersz : roznica)
                roznice +=
                    (inne.contains(wiersz) ? "+ " : "- ") + sql.substr(sql.find(" from ")) + ": " + wiersz + "\n";
        }
    return roznice;
}

struct TZatrzymanyZegar {
    const TWlasneUstawienia Ustawienia;
    const TSubstitute<std::function<TDateTime()>> Zegar{Seams::Now, [] { return TDateTime(46000); }};
};

class UpgradeDanychRazem : public testing::Test, TZatrzymanyZegar {};

class UpgradeDanychOsobno : public TNaSerwerach, TZatrzymanyZegar {
protected:
    const TSklep Sklep{GetParam()};
};
NA_SERWERACH(UpgradeDanychOsobno);

constexpr const char* najnowsza = "7.9.131.200";

}    // namespace

TEST_F(UpgradeDanychRazem, TeSameWierszeNaObuSerwerachIWEtapach)
{
    const TSklep postgres(POSTGRESQL_8_0), maria(MYSQL), odRazu(POSTGRESQL_8_0);
    for (const char* wersja : {"7.9.122.250", "7.9.126.100", "7.9.129.140", najnowsza}) {
        EXPECT_TRUE(postgres.Upgrade(wersja));
        EXPECT_TRUE(maria.Upgrade(wersja));
        EXPECT_EQ(Roznice(postgres.Wiersze(), maria.Wiersze()), "") << wersja;
    }
    EXPECT_TRUE(odRazu.Upgrade(najnowsza));
    for (const TSklep* sklep : {&postgres, &odRazu})
        sklep->Program(najnowsza)->ExecSQL("delete from Konfig where ParGrupa = 'Upgrade'");
    EXPECT_EQ(Roznice(postgres.Wiersze(), odRazu.Wiersze()), "");
}

// A shop that was restored with its keys switched off may hold them. PostgreSQL lets a transaction change each once.
TEST_P(UpgradeDanychOsobno, WierszeKontrahentaISklepuKtorychNieMa)
{
    const auto program = Sklep.Program(najnowsza);
    program->ExecSQL(GetParam() == MYSQL ? "set foreign_key_checks = 0" : "set session_replication_role = replica");
    program->ExecSQL(R"(
        insert into KontrOpis (KontrId, Znaczenie, Tekst)
        values (99, 109, '1'), (99, 115, 'OPOLSKIE'), (99, 115, 'Opolskie'),
               (99, 61, '1'), (99, 8009, 'OPOLSKIE'), (99, 8009, 'Opolskie'))");
    program->ExecSQL(R"(
        insert into UzNaSklep (SklepId, Identyfikator, Haslo, Nazwisko, Aktywny, NrKasjera)
        values (99, 'KASJER', '', '', 1, 1))");
    EXPECT_TRUE(Sklep.Upgrade(najnowsza));
}

TEST_P(UpgradeDanychOsobno, PowtorzonyNicNieZmienia)
{
    EXPECT_TRUE(Sklep.Upgrade(najnowsza));
    const TWierszeTabel raz = Sklep.Wiersze();
    EXPECT_FALSE(Sklep.Upgrade(najnowsza));
    EXPECT_FALSE(Sklep.Upgrade("7.9.130.999"));
    EXPECT_EQ(Roznice(raz, Sklep.Wiersze()), "");

    Sklep.Program(najnowsza)->ExecSQL("delete from Konfig where ParGrupa = 'Upgrade'");
    EXPECT_TRUE(Sklep.Upgrade(najnowsza));
    EXPECT_EQ(Roznice(raz, Sklep.Wiersze()), "");
}

// Even where a failure would otherwise be passed over, as with the e-mail settings: what came before is lost too.
TEST_P(UpgradeDanychOsobno, PoZakleszczeniuZaczynaOdNowa)
{
    const auto program = Sklep.Program(najnowsza);
    int proby = 0;
    program->FLinkGlowny->OnQuery = [&, dalej = program->FLinkGlowny->OnQuery](
                                        auto* link, AnsiString& sql, auto* parametry, auto kontekst, auto* blad) {
        if (kontekst == qcBeforeExecSQL && sql.Find("delete from PowiazanieUz") >= 0 && ++proby < 3) {
            EMException zakleszczenie(nullptr, "");
            zakleszczenie.AddTopic("MODBCDRV/1213", "Błąd ODBC", "[40001] Deadlock found");
            throw zakleszczenie;
        }
        dalej(link, sql, parametry, kontekst, blad);
    };
    EXPECT_TRUE(PrzeprowadzUpgradeDanych(*program));
    EXPECT_EQ(proby, 3);
    EXPECT_FALSE(Sklep.Upgrade(najnowsza));
}

TEST_P(UpgradeDanychOsobno, NieudanyZostawiaBazeBezZmian)
{
    const TWierszeTabel przed = Sklep.Wiersze();
    {
        const auto program = Sklep.Program(najnowsza), stanowisko = Sklep.Program(najnowsza);
        program->FLinkGlowny->SetQueryTimeout(2);
        stanowisko->StartTransakcji();
        stanowisko->ExecSQL("update Uzytkownik set NrKasjera = 1");
        try {
            PrzeprowadzUpgradeDanych(*program);
            ADD_FAILURE();
        } catch (const ESLVDBError& blad) {
            EXPECT_GE(blad.MacDescription().Find("tabela Uzytkownik."), 0) << blad.MacDescription().Utf8();
        }
        stanowisko->WycofTransakcji();
    }
    {
        TSterownik sterownik;
        sterownik.Odmawiaj("update Dok set Opcja2", 1, "[HY000] dysk pełny");    // one of the last steps
        EXPECT_THROW(Sklep.Upgrade(najnowsza), EMException);
        EXPECT_GT(sterownik.Ile("insert into Uprawnienie"), 500);
    }
    EXPECT_EQ(Roznice(przed, Sklep.Wiersze()), "");

    // E-mail alone may fail, also when it is the server that refuses.
    const auto program = Sklep.Program(najnowsza);
    program->ExecSQL("alter table TrescEmailTekst add constraint Zadne check (TEId < 0)");
    EXPECT_TRUE(Sklep.Upgrade(najnowsza));
    EXPECT_EQ(Wiersze(*program, "select count(*) from Email"), "0");
    EXPECT_EQ(Wiersze(*program, "select count(*) from Uprawnienie where UzId = 1 and Rodzaj in (345, 347)"), "2");
}

// By then it has locked what sales need. The e-mail settings, which may fail, aren't passed over for that.
TEST_P(UpgradeDanychOsobno, UstepujeSprzedazy)
{
    const auto program = Sklep.Program(najnowsza), kasa = Sklep.Program(najnowsza);
    kasa->StartTransakcji();
    kasa->ExecSQL(GetParam() == MYSQL ? "select * from TrescEmailTekst for update" : "lock table TrescEmailTekst");
    const TSubstitute<decltype(TPowiadomieniaUpgrade::Czekanie)> czekanie(TPowiadomieniaUpgrade::Czekanie,
                                                                          [&](const AnsiString&) {
                                                                              if (kasa->GetCzyWTransakcji())
                                                                                  kasa->KoniecTransakcji();
                                                                              return true;
                                                                          });
    EXPECT_TRUE(PrzeprowadzUpgradeDanych(*program));
    EXPECT_NE(Wiersze(*program, "select count(*) from Email"), "0");
}

// The tables of a head office take longer than the connection's limit.
TEST_P(UpgradeDanychOsobno, DwaStanowiskaNarazRobiaGoRaz)
{
    TSterownik sterownik;
    const auto pierwsze = Sklep.Program(najnowsza), drugie = Sklep.Program(najnowsza);
    if (GetParam() == POSTGRESQL_8_0)
        pierwsze->ExecSQL(R"(
            create function Wolno() returns trigger language plpgsql as
                $$ begin perform pg_sleep(3.2); return new; end $$)");
    pierwsze->ExecSQL(GetParam() == MYSQL
                          ? "create trigger Wolno before update on Panel for each row set @wolno = sleep(3.2)"
                          : "create trigger Wolno before update on Panel for each row execute function Wolno()");
    for (const auto* program : {&pierwsze, &drugie})
        (*program)->FLinkGlowny->SetQueryTimeout(3);
    auto wTle = std::async(std::launch::async, [&] { return PrzeprowadzUpgradeDanych(*drugie); });
    EXPECT_TRUE(PrzeprowadzUpgradeDanych(*pierwsze));
    EXPECT_TRUE(wTle.get());    // it has to read the user's permissions again too
    EXPECT_EQ(sterownik.Ile("update Panel set Zmiana"), 1);
    EXPECT_EQ(sterownik.Ile("serializable"), 0);    // it would lock what other programs only read
}
