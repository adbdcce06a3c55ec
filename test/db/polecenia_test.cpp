#include <atomic>
#include <thread>

#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "tollib/TMConfig.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"
#include "zapytanie.h"

namespace {

class Polecenia : public TPrzezBaze {
protected:
    // What the log has received since the last question, without stamps and engine names.
    std::string Log()
    {
        const std::string wszystko = AnsiString::FromBytes(Ustawienia.Folder.Odczytaj("log.txt")).Utf8();
        return wszystko.substr(std::exchange(FPrzeczytane, wszystko.size()));
    }
    void WlaczLog()
    {
        Slv.Odlacz();
        TMConfig parametry;
        TSLVBazaDanych::WczytajParametryPolaczenia(&parametry, "Sklep");
        parametry.Param("Log").SetValue(Ustawienia.Folder.Sciezka("log.txt"));
        Slv.DostosujDoParametrowPolaczenia(&parametry, "Sklep");
        Slv.WewnPolacz();
    }
    static int Ile(const std::string& tekst, const std::string& fragment)
    {
        int ile = 0;
        for (size_t i = 0; (i = tekst.find(fragment, i)) != std::string::npos; ++i)
            ++ile;
        return ile;
    }

private:
    size_t FPrzeczytane = 0;
};
NA_SERWERACH(Polecenia);

}    // namespace

TEST_P(Polecenia, TylkoDoOdczytu)
{
    Slv.FTylkoDoOdczytu = true;
    const AnsiString zmiana = "update Towar set Zmiana = Zmiana where TowId = -1";
    EXPECT_EQ(KodBledu([&] { Slv.ExecSQL(zmiana); }), 1014);
    EXPECT_EQ(Wynik("select Nazwa from Towar where TowId = 4"), "Mleko 2% 1 l");
    {
        const TBezOchronyOdczytu bezOchrony(Slv);
        Slv.ExecSQL(zmiana);
    }
    Slv.StartTransakcji();
    EXPECT_EQ(KodBledu([&] { Slv.ExecSQL(zmiana); }), 1014);
    Slv.KoniecTransakcji();
}

// The session of a borrowed link begins with statements that would be refused.
TEST_P(Polecenia, TylkoDoOdczytuGdyInnyWatekPozyczaLinki)
{
    Slv.FTylkoDoOdczytu = true;
    std::atomic<bool> koniec = false;
    std::thread pozyczajacy([&] {
        for (int i = 0; i < 20; ++i)
            Slv.ZwrotSklonowanegoLinku(Slv.WypozyczSklonowanyLink(), false);
        koniec = true;
    });
    int zapisane = 0;
    while (!koniec)
        zapisane += KodBledu([&] { Slv.ExecSQL("update Towar set Zmiana = Zmiana where TowId = -1"); }) != 1014;
    pozyczajacy.join();
    EXPECT_EQ(zapisane, 0);
}

TEST_P(Polecenia, BledyTrafiajaDoLogu)
{
    WlaczLog();
    const auto zle = [&](const AnsiString& sql) { EXPECT_THROW(Slv.ExecSQL(sql), EMException); };
    zle("insert into Brakujaca values (1)");
    zle("insert into Brakujaca values (2)");
    std::string log = Log();
    EXPECT_EQ(Ile(log, "**** LOGINFO **** APP:3/7.9.1.0;DB:ON/"), 1) << log;
    EXPECT_EQ(Ile(log, "Błąd polecenia SQL:\r\ninsert into Brakujaca values"), 2) << log;
    EXPECT_EQ(Ile(log, "[MODBCDRV/"), 2) << log;

    std::thread([&] { Slv.LogujKomunikat("z wątku"); }).join();
    Slv.LogujKomunikat("z głównego");
    EXPECT_EQ(Ile(Log(), "LOGINFO"), 2);

    {
        const TBezLogu bezLogu(Slv);
        zle("insert into Brakujaca values (3)");
    }
    Slv.FSesjaId = 7;
    Slv.LogujKomunikat("w sesji");
    log = Log();
    EXPECT_EQ(Ile(log, ";SES:7/"), 1);
    EXPECT_EQ(Ile(log, "Brakujaca"), 0);
    Slv.FSesjaId = -1;

    Slv.FLinkGlowny->Close();
    zle("select 1");
    EXPECT_EQ(Ile(Log(), "select 1\r\nBrak połączenia z bazą danych"), 1);
}

TEST_P(Polecenia, HaslaNieTrafiajaNigdzie)
{
    WlaczLog();
    const char* const bledne[] = {
        "insert into Uzytkownik (Identyfikator, Haslo, Nazwisko, Aktywny) values ('x', 'tajne', null, 1)",
        "select 'tajne' as Haslo from Brakujaca",
        "alter user kasa identified by 'tajne' 'tajne'",
        "update Uzytkownik set \"Tom's\" = 1, KodKasjera = 'tajne'",
        "update Uzytkownik set KodKasjera = 998877 where Brak = 1",
        "select Haslo from Uzytkownik order by 998877",
        // The server may answer with the whole row.
        GetParam() == MYSQL ? "insert into Uzytkownik (Nazwisko) values (null)"
                            : "update Uzytkownik set Nazwisko = null",
    };
    Slv.StartTransakcji();
    Slv.ExecSQL("update Uzytkownik set Haslo = 'tajne'");
    for (const char* sql : bledne)
        EXPECT_THROW(Slv.ExecSQL(sql), EMException) << sql;
    Slv.WycofTransakcji();
    TMParams parametry;    // the name of a setting, then its value
    parametry.Add("Nazwa")->SetAsString("Token_000");
    parametry.Add("Wartosc")->SetAsString("tajne");
    EXPECT_THROW(Slv.FLinkGlowny->ExecSQL("insert into Brakujaca values (:Nazwa, :Wartosc)", &parametry), EMException);
    EXPECT_THROW(Slv.FLinkGlowny->ExecSQL("insert into Brakujaca values (:Nazwa, 998877)", &parametry), EMException);
    const std::string log = Log();
    EXPECT_EQ(Ile(log, "Błąd polecenia SQL:"), 9) << log;
    AnsiString kontekst;
    for (const std::string& tekst : {log, Slv.KontekstDump(kontekst).Utf8()})
        EXPECT_EQ(Ile(tekst, "tajne") + Ile(tekst, "998877"), 0) << tekst;
}

TEST(Diagnostyka, StanOperacji)
{
    const TWlasneUstawienia ustawienia;
    TSterownik sterownik(MSSQLSERVER);
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    AnsiString kontekst;
    EXPECT_EQ(baza.KontekstDump(kontekst),
              "Kontekst: \r\n[T0]\r\n[X0]\r\n\r\n[O0]\r\n\r\n[F0]\r\n\r\n[B0]\r\n\r\n[P0]\r\n\r\n[U0]\r\n\r\n");

    baza.FRodzajBazyDanych = MSSQLSERVER;
    baza.PrzygotujLinkPrzedPolaczeniem(baza.FLinkGlowny.get());
    baza.FLinkGlowny->Open();
    baza.UstawOstatniKontekst(" zapis faktury ");
    sterownik.Odmawiaj("Faktura", 208, "[42S02] brak");
    baza.StartTransakcji();
    EXPECT_THROW(baza.ExecSQL("-- nowa\r\ninsert into Faktura values (1)"), EMException);
    EXPECT_EQ(baza.KontekstDump(kontekst),
              "Kontekst: zapis faktury\r\n[T1]\r\n[X0E]\r\nset DATEFORMAT ymd\r\n-- nowa\r\n"
              "insert into Faktura values (1)\r\n[O0]\r\n\r\n[F0]\r\n\r\n[B0]\r\n\r\n[P0]\r\n\r\n[U0]\r\n\r\n");
    EXPECT_EQ(kontekst, "zapis faktury");
    baza.WycofTransakcji();
    EXPECT_NE(baza.KontekstDump(kontekst).Find("[T0E]\r\n[X0]\r\nset transaction isolation"), -1);

    sterownik.Odmawiaj("<commit>", 3960, "[40001] konflikt");
    baza.StartTransakcji();
    EXPECT_THROW(baza.KoniecTransakcji(), EMException);
    EXPECT_NE(baza.KontekstDump(kontekst).Find("[T0E]"), -1);
}

// The server is busy with rows of another query: the log tells which statements could be the ones.
TEST(Diagnostyka, OstatniePoleceniaPrzyZajetymPolaczeniu)
{
    const TWlasneUstawienia ustawienia;
    const std::vector<AnsiString> slowa = Program::Words();
    Program::SetWords({"program", "-LastSQLs"});
    TDateTime teraz = 46000.5;
    const TSubstitute zegar(Seams::Now, [&] { return teraz; });
    TSterownik sterownik(MSSQLSERVER);
    sterownik.Odmawiaj("from Dokument", 0, "[HY000] Connection is busy with results for another hstmt");
    TMConfig parametry;
    parametry.Param("RodzajBazyDanych").SetValue("MSSQLSERVER");
    parametry.Param("OdbcDsn").SetValue("sklep");
    parametry.Param("UserId").SetValue("kasa");
    parametry.Param("Log").SetValue(ustawienia.Folder.Sciezka("log.txt"));
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    baza.DostosujDoParametrowPolaczenia(&parametry, "Sklep");
    baza.PrzygotujLinkPrzedPolaczeniem(baza.FLinkGlowny.get());
    baza.FLinkGlowny->Open();
    Program::SetWords(slowa);

    TZapytanie(baza, "-- stary\r\nselect 1");
    baza.ExecSQL("update Towar set Cena = 1");
    baza.ExecSQL("update Towar set Cena = 2");
    teraz += Minutes(2);
    EXPECT_THROW(TZapytanie(baza, "select * from Dokument"), EMException);

    const AnsiString log = AnsiString::FromBytes(ustawienia.Folder.Odczytaj("log.txt"));
    EXPECT_EQ(log.Find("[Last batch select"), -1);
    EXPECT_NE(log.Find("[Last batch execute 120251209120000]\r\nupdate Towar set Cena = 1\r\n"), -1) << log.Utf8();
    EXPECT_NE(log.Find("[Last batch execute 220251209120000]\r\nupdate Towar set Cena = 2\r\n"), -1) << log.Utf8();
    EXPECT_NE(log.Find("/2025-12-09 12:00:00/ExecSQL]:\r\nupdate Towar set Cena = 2\r\n"), -1) << log.Utf8();
    EXPECT_NE(log.Find("/2025-12-09 12:02:00/Open]:\r\nselect * from Dokument\r\n"), -1) << log.Utf8();
}
