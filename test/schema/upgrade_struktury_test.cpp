#include "zmiany_struktury.h"

#include <list>
#include <regex>
#include <thread>

#include "USLVDBEr.h"
#include "kroki.h"
#include "silniki.h"
#include "starsze_upgrade.h"
#include "wsparcie/sterownik.h"
#include "wsparcie/struktura.h"
#include "wylaczny_upgrade.h"

namespace {

AnsiString IleKrokow() { return ToText(static_cast<int>(KrokiStruktury().size())); }

struct TProgram : TSLVBazaDanych {
    explicit TProgram(int typAplikacji = typZaplecze) : TSLVBazaDanych(typAplikacji, "7.9.1.0", 0) {}
    int Polacz()    // the number of the error, 0 when connected
    {
        return KodBledu([this] { PolaczBezSesji("Sklep"); });
    }
    void Wykonaj(std::initializer_list<const char*> polecenia)
    {
        for (const char* sql : polecenia)
            ExecSQL(sql);
    }
};

// A shop of its own for each test, at structure 7.2, reached by the saved connection "Sklep".
class UpgradeStruktury : public TNaSerwerach {
protected:
    UpgradeStruktury()
    {
        Sklep.ZapiszPolaczenie("Sklep");
        Polacz(Program, "Sklep");
    }

    // What steps correct in rows that were there before.
    void DodajDoPoprawienia()
    {
        Program.Wykonaj({
            // Documents of type 73 may have no contractor of their own. They stay so.
            "insert into Dok (DokId, TypDok) values (1, 1), (2, 73), (3, 1)",
            "insert into DokKontr (DokId, KontrId) values (1, 3), (3, 3)",
            "insert into Zaleznosc (DokId, PoprzedniDokId) values (2, 1), (2, 3)",
            R"(insert into SklepKontr (SklepId, SklepKontrId, Nazwa, EMail, Bank, Rezerwa1)
               values (1, 7, '', '', '', ''), (1, 8, '', '', '', ''))",
            R"(insert into SklepDok (SklepId, SklepDokId, TypDok, SklepKontrId)
               values (1, 1, 1, 8), (1, 2, 1, 7), (1, 3, 73, null))",
            R"(insert into SklepZaleznosc (SklepId, SklepDokId, PoprzedniSklepId, PoprzedniSklepDokId)
               values (1, 3, 1, 1), (1, 3, 1, 2))",
            // The payer of the first one is another contractor.
            R"(insert into SklepDokDodKth (SklepId, SklepDokId, Znaczenie, SklepKontrId)
               values (1, 1, 1, 7), (1, 2, 2, 8))",
            // Templates that a program made for single pieces, and one of a person.
            R"(insert into Wzorzec (WzId, TypWzorca, Nazwa)
               select TowId, 0, concat(Nazwa, ' x 1 szt.') from Towar where TowId in (1, 2))",
            "insert into PozWz (WzId, Kolejnosc, TowId, IloscPlus) values (1, 1, 1, 1), (2, 1, 2, 1), (2, 2, 1, 3)",
            // Both contractors of a document are gone, as in a shop that was restored with its keys switched off.
            GetParam() == MYSQL ? "set foreign_key_checks = 0" : "set session_replication_role = replica",
            "insert into SklepDok (SklepId, SklepDokId, TypDok, SklepKontrId) values (1, 4, 1, 98)",
            "insert into SklepDokDodKth (SklepId, SklepDokId, Znaczenie, SklepKontrId) values (1, 4, 1, 99)",
            GetParam() == MYSQL ? "set foreign_key_checks = 1" : "set session_replication_role = origin",
        });
    }
    void OczekujPoprawionych()
    {
        EXPECT_EQ(Wiersze(Program, "select DokId, KontrId from DokKontr order by DokId"), "1,3|3,3");
        EXPECT_EQ(Wiersze(Program, "select SklepDokId, SklepKontrId, SklepPlatnikId from SklepDok order by SklepDokId"),
                  "1,8,7|2,7,7|3,,|4,98,");
        EXPECT_EQ(Wiersze(Program, "select WzId, Automatyczny from Wzorzec order by WzId"), "1,1|2,");
        EXPECT_EQ(Wiersze(Program, "select distinct Przeznaczenie from Towar"), "3");
        EXPECT_EQ(Wiersze(Program, "select Ident from ZefUser"), "admin");
        EXPECT_EQ(Wiersze(Program, "select * from Konfig where ParGrupa = 'UpgradeStruktury' and ParNazwa <> 'Trwa'"),
                  "");
    }

    // As long as it takes, unless the person gives up.
    void OczekujCzekania(const std::function<void()>& zwolnij)
    {
        std::vector<AnsiString> teksty;
        const TSubstitute<decltype(TPowiadomieniaUpgrade::Czekanie)> czekanie(TPowiadomieniaUpgrade::Czekanie,
                                                                              [&](const AnsiString& naCo) {
                                                                                  teksty.push_back(naCo);
                                                                                  if (teksty.size() == 2)
                                                                                      zwolnij();
                                                                                  return teksty.size() > 1;
                                                                              });
        TProgram program;
        EXPECT_THROW(program.PolaczBezSesji("Sklep"), EAbort);
        EXPECT_FALSE(program.GetPolaczenieAktywne());
        EXPECT_EQ(teksty.size(), 1u);
        EXPECT_EQ(program.Polacz(), 0);
        EXPECT_EQ(teksty.back(), "");
    }

    const TWlasneUstawienia Ustawienia;
    const TProbnaBaza Sklep{GetParam()};
    TProgram Program;
};
NA_SERWERACH(UpgradeStruktury);

// Ends a program in front of a change that it has not met yet: of every one, or of one in so many.
class TPrzerwania {
public:
    explicit TPrzerwania(int co) : FCo(co) {}
    void Pilnuj(TSLVBazaDanych& baza)
    {
        baza.FLinkGlowny->OnQuery = [this, &baza, dalej = baza.FLinkGlowny->OnQuery](
                                        auto* link, AnsiString& sql, auto* parametry, auto kontekst, auto* blad) {
            if (kontekst == qcBeforeExecSQL && CzyNowe(baza, sql.Utf8()))
                throw Exception("Koniec programu");
            dalej(link, sql, parametry, kontekst, blad);
        };
    }
    int Ile = 0;

private:
    // Ids of sessions and events differ from run to run.
    bool CzyNowe(const TSLVBazaDanych& baza, const std::string& sql)
    {
        static const std::regex liczby("[0-9]+");
        const int krok = baza.FWykonaneZmianyStruktury.GetCount();
        const bool nowe = FWidziane.emplace(krok, std::regex_replace(sql, liczby, "0")).second;
        static const std::regex wazne("RegulaDok|^\\s*update ");    // rows are at stake
        const bool przerwij = nowe && (static_cast<int>(FWidziane.size()) % FCo == 0 || std::regex_search(sql, wazne));
        Ile += przerwij;
        return przerwij;
    }

    const int FCo;
    std::set<std::pair<int, std::string>> FWidziane;
};

// Sells until its end: a document with its line, then a further line of an older document before that document itself.
// A collision is repeated, as programs do.
class TKasa {
public:
    TKasa(const TProbnaBaza& sklep, int numer) : FNumer(numer), FLink(sklep.Polacz())
    {
        FLink->ExecSQL("insert into Dok (DokId, TypDok) values (" + ToText(numer) + ", 1)");
        FWatek = std::jthread([this](const std::stop_token& koniec) { Sprzedawaj(koniec); });
    }
    void Koniec()
    {
        FWatek.request_stop();
        FWatek.join();
    }
    AnsiString ZapytanieOZapisane() const    // documents, lines
    {
        const AnsiString moje =
            "DokId = " + ToText(FNumer) + " or DokId between " + ToText(DokId(1)) + " and " + ToText(DokId(0) + 999999);
        return "select (select count(*) from Dok where " + moje + "), (select count(*) from PozDok where " + moje + ")";
    }
    int Dokumenty = 1, Pozycje = 0;
    AnsiString Blad;

private:
    int DokId(int sprzedaz) const { return FNumer * 1000000 + sprzedaz; }
    void Sprzedawaj(const std::stop_token& koniec)
    {
        try {
            for (int i = 1; !koniec.stop_requested(); ++i) {
                const AnsiString nowy = ToText(DokId(i)), stary = ToText(FNumer), pozycja = ToText(i);
                Zapisz("insert into Dok (DokId, TypDok) values (" + nowy + ", 1)",
                       "insert into PozDok (DokId, Kolejnosc) values (" + nowy + ", 1)");
                ++Dokumenty;
                Zapisz("insert into PozDok (DokId, Kolejnosc) values (" + stary + ", " + pozycja + ")",
                       "update Dok set TypDok = " + ToText(i % 100) + " where DokId = " + stary);
                Pozycje += 2;
            }
        } catch (const std::exception& blad) {
            Blad = blad.what();
        }
    }
    void Zapisz(const AnsiString& najpierw, const AnsiString& potem)
    {
        for (int proba = 1;; ++proba)
            try {
                TTransakcjaLinku transakcja(*FLink);
                FLink->ExecSQL(najpierw);
                FLink->ExecSQL(potem);
                return transakcja.Koniec();
            } catch (const Exception& blad) {
                if (!CzyKolizja(blad))
                    throw;
                PoczekajPoKolizji(proba);
            }
    }

    const int FNumer;
    const std::unique_ptr<TMOdbcLink> FLink;
    std::jthread FWatek;
};

}    // namespace

TEST_P(UpgradeStruktury, RazAPotemTylkoOdczyty)
{
    const TWierszeTabel wiersze = WierszeTabel(Program);
    DodajDoPoprawienia();
    ASSERT_EQ(Program.Polacz(), 0);
    EXPECT_EQ(ZgubioneWiersze(Program, wiersze), "");
    OczekujPoprawionych();
    EXPECT_EQ(Program.FWersjaBazy, "7.3");
    const std::vector<Krok>& kroki = KrokiStruktury();
    EXPECT_TRUE(Program.CzyBylUpgradeStruktury_7_3(kroki.back().modId));
    EXPECT_EQ(
        Wiersze(Program, "select count(*), min(ModId), max(ModId), min(TypAplikacji), min(Wersja) from Struktura_7_3"),
        IleKrokow() + "," + ToText(kroki.front().modId) + "," + ToText(kroki.back().modId) + ",3,7.9.1.0");
    EXPECT_EQ(Wiersze(Program, "select count(*) from Zmiana where Akcja = 628"), IleKrokow());

    TSterownik polecenia;
    ASSERT_EQ(Program.Polacz(), 0);
    std::string zmiany;
    for (const AnsiString& sql : polecenia.Teksty())
        if (FindText(Trim(sql), "select") != 0 && FindText(sql, "set ") != 0)
            zmiany += sql.Utf8() + "\n";
    EXPECT_EQ(zmiany, "");
    EXPECT_LE(polecenia.Teksty().size(), GetParam() == MYSQL ? 17u : 12u);
}

// Each attempt is made by a new program, which finds what the last one left. PRZERWIJ_CO=1 stops in front of every
// change.
TEST_P(UpgradeStruktury, PrzerwanyKonczySieZaNastepnymRazem)
{
    const char* const co = std::getenv("PRZERWIJ_CO");
    TPrzerwania przerwania(co ? std::atoi(co) : 97);
    const TWierszeTabel wiersze = WierszeTabel(Program);
    DodajDoPoprawienia();

    bool gotowe = false, saReguly = false;
    for (int i = 0; i < 5000 && !gotowe; ++i) {
        TProgram program;
        Polacz(program, "Sklep");
        if (!saReguly && program.SprawdzCzyJestTabelaONazwie("SklepRegulaDok")) {    // as they are before 1185 and 1210
            program.Wykonaj({
                "insert into Regula (Typ, Priorytet, Zmiana, Aktywny) values (1, 1, getdate(), 1)",
                R"(insert into RegulaDok (DokId, RegulaId, Wartosc, Tekst)
                   select DokId, RegulaId, 2.5, 'Rabat' from Dok, Regula)",
                "insert into SklepRegulaDok (SklepId, SklepDokId, SklepRegulaId, Tekst) values (1, 1, 9, 'Kupon')",
            });
            saReguly = true;
        }
        przerwania.Pilnuj(program);
        try {
            program.WewnUpgradeDowngrade("", nullptr);
            gotowe = true;
        } catch (const Exception&) {
        }
    }
    EXPECT_TRUE(gotowe);
    EXPECT_GT(przerwania.Ile, 20);
    RecordProperty("przerwan", przerwania.Ile);
    EXPECT_EQ(ZgubioneWiersze(Program, wiersze), "");
    OczekujPoprawionych();
    {
        const TProbnaBaza sklep(GetParam());
        sklep.ZapiszPolaczenie("Bez przerw");
        TProgram bezPrzerw;
        bezPrzerw.PolaczBezSesji("Bez przerw");
        EXPECT_EQ(Roznice(TObrazStruktury(Program), TObrazStruktury(bezPrzerw)), "");
    }
    EXPECT_EQ(Wiersze(Program, "select DokId, RegulaId, Kolejnosc, Wartosc, Tekst from RegulaDok order by DokId"),
              "1,1,0,2.5,Rabat|2,1,0,2.5,Rabat|3,1,0,2.5,Rabat");
    EXPECT_EQ(Wiersze(Program, "select SklepDokId, SklepRegulaId, Kolejnosc, Tekst from SklepRegulaDok"),
              "1,9,0,Kupon");
}

// The steps run again on a copy of the tables alone. What people have emptied or taken away since stays so.
TEST_P(UpgradeStruktury, PowtorzoneKrokiZostawiajaDaneLudzi)
{
    DodajDoPoprawienia();
    ASSERT_EQ(Program.Polacz(), 0);
    Program.Wykonaj({
        "update Towar set Przeznaczenie = null",
        "update Wzorzec set Automatyczny = null",
        "update SklepDok set SklepPlatnikId = null",
        "insert into FormaPlatnVnt7 (Nazwa, Typ, Reszta, Aktywny, Zmiana) values ('Bon', 1, 0, 1, getdate())",
        "delete from ZefUser",
        "drop function SetNumberOnly",
    });
    const TWierszeTabel wiersze = WierszeTabel(Program);
    ASSERT_EQ(Program.Polacz(), 0);
    const TWierszeTabel teraz = WierszeTabel(Program);
    const std::regex dotyczy(" from (towar|wzorzec|sklepdok|formaplatnvnt7|zefuser) t$");
    for (const auto& [sql, przed] : wiersze)
        if (std::regex_search(sql, dotyczy)) {
            EXPECT_EQ(teraz.at(sql), przed) << sql;
        }
}

// The rows that came meanwhile may break a key that the stopped step still owes.
TEST_P(UpgradeStruktury, KluczKtoryZlamalyWierszeZostajePominiety)
{
    {
        TProgram program;
        Polacz(program, "Sklep");
        program.FLinkGlowny->OnQuery = [dalej = program.FLinkGlowny->OnQuery](
                                           auto* link, AnsiString& sql, auto* parametry, auto kontekst, auto* blad) {
            if (kontekst == qcBeforeExecSQL && sql.Find("FK_TOWARSKLADNIKA_REFERENCE_SKLADNIKWZORCA") >= 0)
                throw Exception("Koniec programu");
            dalej(link, sql, parametry, kontekst, blad);
        };
        EXPECT_EQ(KodBledu([&] { program.WewnUpgradeDowngrade("", nullptr); }), bladUpgradeStruktury);
    }
    Program.ExecSQL("insert into TowarSkladnika (SkWzId, TowId, Kolejnosc) values (77, 1, 1)");
    ASSERT_EQ(Program.Polacz(), 0);
    const TOpisStruktury klucze = Klucze(Program);
    EXPECT_FALSE(klucze.contains("towarskladnika(skwzid)"));
    EXPECT_TRUE(klucze.contains("towarskladnika(towid)"));
}

TEST_P(UpgradeStruktury, DwaProgramyNaraz)
{
    TProgram drugi;
    int bladDrugiego = -1;
    std::thread watek([&] { bladDrugiego = drugi.Polacz(); });
    const int blad = Program.Polacz();
    watek.join();
    EXPECT_EQ(blad, 0);
    EXPECT_EQ(bladDrugiego, 0);
    EXPECT_EQ(Wiersze(Program, "select count(*) from Zmiana where Akcja = 628"), IleKrokow());    // each step once
}

TEST_P(UpgradeStruktury, PrawaProgramow)
{
    const auto polacz = [](int typAplikacji) { return TProgram(typAplikacji).Polacz(); };

    // An old database: backups take it as it is, tills and services wait for the shop's programs.
    EXPECT_EQ(polacz(1), 0);
    for (const int typ : {0, 7, 10, 14, 30})
        EXPECT_EQ(polacz(typ), bladWersjaBazy) << typ;
    EXPECT_FALSE(Program.SprawdzCzyJestTabelaONazwie("Struktura_7_3"));

    EXPECT_EQ(polacz(3), 0);
    for (const int typ : {0, 1, 7, 10, 14, 30})
        EXPECT_EQ(polacz(typ), 0) << typ;

    Program.ExecSQL("delete from Struktura_7_3 where ModId = 1300");
    EXPECT_EQ(polacz(30), 0);
    EXPECT_EQ(polacz(7), bladBrakUpgradeStruktury);
    EXPECT_EQ(polacz(3), 0);
    EXPECT_EQ(polacz(7), 0);

    // A copy of the tables alone: every step runs again.
    Program.ExecSQL("drop function SetNumberOnly");
    EXPECT_EQ(polacz(13), 0);
    EXPECT_EQ(Wiersze(Program, "select count(*), min(TypAplikacji) from Struktura_7_3"), IleKrokow() + ",13");
}

TEST_P(UpgradeStruktury, NieudanyKrokNieJestZapisany)
{
    Program.ExecSQL("create table SkladnikWzorca (SkWzId int)");    // 1153 finds it, then misses its key
    EXPECT_EQ(Program.Polacz(), bladUpgradeStruktury);
    Polacz(Program, "Sklep");
    EXPECT_EQ(Wiersze(Program, "select max(ModId) from Struktura_7_3"), "1152");
}

TEST_P(UpgradeStruktury, NieCzekaBezKoncaNaZajetaTabele)
{
    const struct {
        const char *tabela, *praca;
    } zajete[] = {
        // The run notes there that it has begun.
        {"Konfig", GetParam() == MYSQL ? "update Konfig set ParWartosc = ParWartosc" : "lock table Konfig"},
        {"Towar", "select * from Towar"},
    };
    Program.FLinkGlowny->SetQueryTimeout(2);
    for (const auto& [tabela, praca] : zajete) {
        const auto kasa = Sklep.Polacz();
        kasa->StartTransaction();
        kasa->ExecSQL(praca);
        try {
            Program.WewnUpgradeDowngrade("", nullptr);
            ADD_FAILURE() << tabela;
        } catch (const ESLVDBError& blad) {
            EXPECT_EQ(blad.GetKod(), bladUpgradeStruktury);
            EXPECT_EQ(blad.MacDescription(), AnsiString("Na innym stanowisku używana jest tabela ") + tabela +
                                                 ". Zakończ tam pracę z programem i spróbuj ponownie.");
        }
    }
    EXPECT_EQ(Program.FLinkGlowny->GetQueryTimeout(), 2);
    EXPECT_EQ(Wiersze(Program, GetParam() == MYSQL ? "select @@wait_timeout = @@global.wait_timeout"
                                                   : "select count(*) from pg_settings "
                                                     "where name like 'idle%session_timeout' and setting = reset_val"),
              GetParam() == MYSQL ? "1" : "2");    // a person may think for longer than an upgrade
}

TEST_P(UpgradeStruktury, KasySprzedajaMimoUpgrade)
{
    std::list<TKasa> kasy;
    for (int numer = 1; numer <= 4; ++numer)
        kasy.emplace_back(Sklep, numer);
    EXPECT_EQ(Program.Polacz(), 0);
    for (TKasa& kasa : kasy) {
        kasa.Koniec();
        EXPECT_EQ(kasa.Blad, "");
        EXPECT_EQ(Wiersze(Program, kasa.ZapytanieOZapisane()), ToText(kasa.Dokumenty) + "," + ToText(kasa.Pozycje));
    }
}

TEST_P(UpgradeStruktury, CzekaNaInnyProgram)
{
    auto inny = std::make_unique<TWylacznyUpgrade>(Program);
    OczekujCzekania([&] { inny.reset(); });
}

// A program may hang at any statement; the next one gets on when the server ends its connection.
TEST_P(UpgradeStruktury, NigdyNieMaKolejkiBezLimituPostoju)
{
    const char* bezLimitu =
        GetParam() == MYSQL
            ? "select is_used_lock(concat(database(), '.Struktura_7_3')) <=> connection_id() and @@wait_timeout > 60"
            : "select count(*) from pg_locks where locktype = 'advisory' and pid = pg_backend_pid() "
              "and current_setting('idle_session_timeout') <> '1min'";
    bool pytam = false;
    std::set<std::string> odpowiedzi;
    Program.FLinkGlowny->OnQuery = [&](auto*, auto&, auto*, auto, auto*) {
        if (!std::exchange(pytam, true)) {
            odpowiedzi.insert(Wiersze(Program, bezLimitu).Utf8());
            pytam = false;
        }
    };
    TWylacznyUpgrade{Program};
    EXPECT_EQ(odpowiedzi, std::set<std::string>{"0"});

    // Whoever gives up waiting may go on as the former user, and take a break.
    auto inny = Sklep.Polacz();
    inny->ExecSQL(Program.Silnik().zajmijUpgrade);
    const TSubstitute<decltype(TPowiadomieniaUpgrade::Czekanie)> rezygnacja(TPowiadomieniaUpgrade::Czekanie,
                                                                            [](auto&) { return false; });
    EXPECT_THROW(TWylacznyUpgrade{Program}, EAbort);
    EXPECT_EQ("1",
              Wiersze(Program, GetParam() == MYSQL ? "select @@wait_timeout > 60"
                                                   : "select count(*) from pg_settings "
                                                     "where name = 'idle_session_timeout' and setting <> '60000'"));
}

TEST_P(UpgradeStruktury, CzekaNaSprzedaz)
{
    auto kasa = Sklep.Polacz();
    kasa->StartTransaction();
    kasa->ExecSQL("select * from Towar");
    OczekujCzekania([&] { kasa.reset(); });
}

// A backup keeps all tables for some seconds, also from the first statement of all.
TEST_P(UpgradeStruktury, CzekaNaKopieBazy)
{
    int proby = 0;
    Program.FLinkGlowny->OnQuery = [&, dalej = Program.FLinkGlowny->OnQuery](
                                       auto* link, AnsiString& sql, auto* parametry, auto kontekst, auto* blad) {
        if (kontekst == qcBeforeExecSQL && sql.Find("PK_STRUKTURA_7_3") >= 0 && ++proby < 3) {
            EMException zajete(nullptr, "");
            zajete.AddTopic("MODBCDRV/1205", "Błąd ODBC", "[55P03]");
            throw zajete;
        }
        dalej(link, sql, parametry, kontekst, blad);
    };
    Program.UpgradeujStruktureBazyZ_7_2_Do_7_3();
    EXPECT_EQ(proby, 3);
    EXPECT_EQ(Program.FWersjaBazy, "7.3");
}

// The log entry of a change needs the sessions.
TEST_P(UpgradeStruktury, CzekaNaKopieSesji)
{
    auto kopia = Sklep.Polacz();
    kopia->StartTransaction();
    kopia->ExecSQL(GetParam() == MYSQL ? "lock tables Sesja read" : "lock table Sesja in share mode");
    OczekujCzekania([&] { kopia.reset(); });
}

TEST_P(UpgradeStruktury, ObiektySklepu)
{
    if (GetParam() == MYSQL)
        Program.ExecSQL(
            "create table `z``a` (Id int primary key, DokId int, foreign key (DokId) references Dok (DokId))");
    // A column that will be widened need not be filled everywhere.
    Program.ExecSQL(GetParam() == MYSQL ? "alter table Towar modify Skrot varchar(40) null"
                                        : "alter table Towar alter Skrot drop not null");
    Program.ExecSQL("update Towar set Skrot = null where TowId = 1");
    Program.ExecSQL("create view Spis as select Nazwa from Towar");
    if (GetParam() == POSTGRESQL_8_0) {    // can't widen the column
        Program.ExecSQL("create rule Puste as on update to Towar where new.Nazwa = '' do instead nothing");
        try {
            Program.WewnUpgradeDowngrade("", nullptr);
            ADD_FAILURE();
        } catch (const ESLVDBError& blad) {
            EXPECT_EQ(
                blad.MacDescription(),
                "Nie można poszerzyć kolumny Towar.Nazwa, dopóki korzystają z niej obiekty: public.spis, rule puste on "
                "public.towar. Usuń je z bazy danych i spróbuj ponownie, a po aktualizacji utwórz je na nowo.");
        }
        Program.ExecSQL("drop rule Puste on Towar");
        Program.ExecSQL("drop view Spis");
    }
    EXPECT_EQ(Program.Polacz(), 0);
}

TEST(UpgradeNaMySQL, MowiZeTrzebaMariaDB)
{
    TSterownik sterownik("MySQL");
    TProgram program;
    program.FRodzajBazyDanych = MYSQL;
    program.FLinkGlowny->Open();
    EXPECT_EQ(KodBledu([&] { program.WykonajOdpowiednieUpgradeStrukturyBazy_7_3(false); }), bladUpgradeStruktury);
    EXPECT_EQ(sterownik.Ile("alter table"), 0);
}

// What the program rolls back would else count as made.
TEST_P(UpgradeStruktury, NieWTransakcjiProgramu)
{
    Program.UpgradeujStruktureBazyZ_7_2_Do_7_3();
    Program.StartTransakcji();
    EXPECT_EQ(KodBledu([&] { Program.WykonajOdpowiednieUpgradeStrukturyBazy_7_3(false); }), bladTransakcjaOtwarta);
    EXPECT_EQ(Program.FWykonaneZmianyStruktury.GetCount(), 0);
}
