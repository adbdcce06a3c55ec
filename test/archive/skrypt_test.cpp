#include <filesystem>

#include "USlvArch.h"
#include "linia_skryptu.h"
#include "rtl/Exceptions.h"
#include "rtl/Registry.h"
#include "tollib/TxTools.h"
#include "transakcja.h"
#include "wsparcie/baza.h"
#include "zapytanie.h"

namespace {

AnsiString Polacz(const TStringList& lista)
{
    AnsiString tekst;
    for (const AnsiString& linia : lista)
        tekst += (tekst.IsEmpty() ? "" : "|") + linia;
    return tekst;
}

TEST(LiniaSkryptu, SlowoKluczoweIParametry)
{
    const struct {
        const char* linia;
        int kod;
        const char* parametry;
    } przypadki[] = {
        {" \t ", lsPusta, ""},
        {"; KOPIUJ a b", lsPusta, ""},
        {"KOPIUJ \"a b;c\" d ; komentarz", lsKopiuj, "a b;c|d"},
        {"przenieś\ta  b", lsPrzenies, "a|b"},
        {"Usuń", lsUsun, ""},
        {"\"\" KOPIUJ", lsNieznana, "KOPIUJ"},
        {"Uwaga: nie ruszać", lsNieznana, "nie|ruszać"},
        {"WYKONAJ a\"\"b \"x \"\"y\"\"\" \"bez końca", lsWykonaj, "a||b|x \"y\"|bez końca"},
        {"OPIS \"", lsOpis, ""},
    };
    TStringList parametry;
    for (const auto& p : przypadki) {
        EXPECT_EQ(p.kod, TSLVSkrypt::ParsujLinie(&parametry, p.linia)) << p.linia;
        EXPECT_EQ(p.parametry, Polacz(parametry)) << p.linia;
    }
}

TEST(LiniaSkryptu, CzytaneSaTylkoPolecenia)
{
    const struct {
        const char* linia;
        bool zmienia;
    } przypadki[] = {
        {"select Deleted, CenaDet from Towar", false},
        {"-- DeLeTe", true},
        {"select Do_delete from T", true},
        {"/*!50000delete*/ from Towar", true},
        {"/*M!100100delete*/ from Towar", true},
        {"select 50000delete", false},
        {"truncate table Towar", true},
        {"select truncate(CenaDet, 1), truncate (1.5, 0)", false},
        {"merge into Towar", true},
        {"merge join_towar as T", true},
        {"from A inner merge join B option (merge union)", false},
        {"backup database transaction log truncate", false},
        {"begin transaction log truncate table Towar", true},
        {"backup log sklep with truncate_only", false},
    };
    for (const auto& p : przypadki)
        EXPECT_EQ(p.zmienia, CzyZmieniaDane(p.linia)) << p.linia;
    EXPECT_TRUE(CzyZmieniaDane(AnsiString::FromBytes("delete\xA0" "from Towar")));
    EXPECT_TRUE(TSLVSkrypt::CzyLiniaZaczynaSieOdSlowa(" go; dalej", "GO"));
    EXPECT_FALSE(TSLVSkrypt::CzyLiniaZaczynaSieOdSlowa("GOTOWKA", "GO"));
}

// Runs scripts as a person at the shop would, and keeps what was said.
template <class TPodstawa>
class TZeSkryptem : public TPodstawa {
protected:
    TZeSkryptem()
    {
        std::filesystem::permissions(Folder.Natywna(), std::filesystem::perms::all);    // for the database server too
        TRegistry rejestr;
        rejestr.RootKey = HKEY_LOCAL_MACHINE;
        rejestr.OpenKey("SOFTWARE\\TOLVAR\\SLVWin\\Instalacja", true);
        rejestr.WriteString("Binaria", Folder.Sciezka());
        std::filesystem::current_path(Folder.Natywna());
        Skrypt.SetPath(Folder.Sciezka("kopia.arh"));
    }
    ~TZeSkryptem() override { std::filesystem::current_path(FKatalog); }

    // Errors with their causes' first words, then the message after the run.
    std::string Wykonaj(const std::string& skrypt)
    {
        FPowiedziano.clear();
        Folder.Zapisz("kopia.arh", skrypt);
        const bool dobrze = Skrypt.WykonajPlik();
        EXPECT_EQ(FPowiedziano.empty(), dobrze) << skrypt;
        return FPowiedziano;
    }
    void Program(const std::string& nazwa, const std::string& tresc)
    {
        Folder.Zapisz(nazwa, "#!/bin/sh\n" + tresc + "\n");
        std::filesystem::permissions(Folder.Natywna(nazwa), std::filesystem::perms::all);
    }
    std::string Pliki() const
    {
        std::set<std::string> nazwy;
        for (const auto& plik : std::filesystem::recursive_directory_iterator(Folder.Natywna()))
            if (plik.is_regular_file() && plik.path().filename() != "kopia.arh")
                nazwy.insert(std::filesystem::relative(plik, Folder.Natywna()).string());
        std::string wynik;
        for (const std::string& nazwa : nazwy)
            wynik += (wynik.empty() ? "" : "|") + nazwa;
        return wynik;
    }

    const TTymczasowyFolder Folder;
    TSLVSkrypt Skrypt;

private:
    void Powiedz(const AnsiString& tekst) { FPowiedziano += (FPowiedziano.empty() ? "" : "\n") + tekst.Utf8(); }

    const std::filesystem::path FKatalog = std::filesystem::current_path();
    std::string FPowiedziano;
    TSubstitute<std::function<TDateTime()>> FTeraz{    // Wednesday, 23 December 2026, 18:00
        Seams::Now, [] { return 46379.75; }};
    TSubstitute<std::function<bool(const Exception&)>> FBledy{
        Seams::ShowException, [this](const Exception& blad) {
            const auto* opisany = dynamic_cast<const EMException*>(&blad);
            Powiedz((opisany ? opisany->MacCode() + " " : "") + blad.GetMessage() +
                    (opisany ? " (" + opisany->MacDescription() + ")" : ""));
            return true;
        }};
    TSubstitute<std::function<void(int&, const AnsiString&, const AnsiString&, int)>> FOkna{
        TxTools::OnMsgBox,
        [this](int&, const AnsiString& tekst, const AnsiString& tytul, int) { Powiedz(tytul + ": " + tekst); }};
};

struct TBezBazy : testing::Test {
    const TWlasneUstawienia Ustawienia;
};
using Skrypty = TZeSkryptem<TBezBazy>;

TEST_F(Skrypty, ZleSkryptyMowiaCoIGdzie)
{
    Folder.Zapisz("jest", "1");
    const struct {
        const char *skrypt, *powiedziano;
    } przypadki[] = {
        {"KOPIUJ jest", "SLV/DB/1101 Za mało parametrów (Skrypt kopia.arh: wiersz 1)"},
        {"\n; uwaga\nKOPIUJ brak x\nUSUN jest", "SLV/DB/1102 Nie można skopiować pliku (Skrypt kopia.arh: wiersz 3)"},
        {"PRZENIES jest jest", "SLV/DB/1103 Nie można przenieść pliku (Skrypt kopia.arh: wiersz 1)"},
        {"WYKONAJ brak", "SLV/DB/1105 Nie można uruchomić aplikacji (Skrypt kopia.arh: wiersz 1)"},
        {"WYKONAJ \"\" ./program", "SLV/DB/1105 Nie można uruchomić aplikacji (Skrypt kopia.arh: wiersz 1)"},
        {"PRZEJDZ \"\"", "SLV/DB/1108 Nie można zmienić katalogu (Skrypt kopia.arh: wiersz 1)"},
        {"ROZLACZ", "SLV/DB/1106 Brak połączenia z bazą danych (Skrypt kopia.arh: wiersz 1)"},
        {"SQLSTART\n\nselect 1\n, 2\nGO", "SLV/DB/1106 Brak połączenia z bazą danych (Skrypt kopia.arh: wiersz 3)"},
        {"SQLSTART\nselect 1\ndrop table Towar\nSQLSTOP",
         "SLV/DB/1109 Nie wolno przy pomocy skryptu zmieniać danych w bazie (W kodzie SQL użyto któregoś z zabronionych "
         "poleceń: insert, update, delete, create, drop, truncate, merge.\r\nSkrypt kopia.arh: wiersz 3)"},
        {"OPIS x\nSQLSTART\nselect 1\nUSUN jest",
         "Archiwizacja: wiersz 2: brak SQLSTOP, dalszych wierszy nie wykonano"},
        {"SQLSTART\nGO\n\n", ""},
        {"USUN brak\nUSUN \"\"\nSQLSTOP\nnieznane słowo", ""},
    };
    for (const auto& p : przypadki) {
        EXPECT_EQ(p.powiedziano, Wykonaj(p.skrypt)) << p.skrypt;
        EXPECT_EQ("jest", Pliki());
    }
}

TEST_F(Skrypty, ProgramDostajeSlowaLiteraWLitere)
{
    Program("bin/zapisz.exe", "printf '%s\\n' \"$@\" >slowa");
    Skrypt.NazwaPolaczenia = R"( Sklep "U Zosi" D'Or )";
    Skrypt.OnMakro = [](TSLVSkrypt*, TSLVSkryptMakro, AnsiString& wartosc) { wartosc = R"("a b"; $(rm -r x) \ '<BAZA>)"; };
    EXPECT_EQ("", Wykonaj("WYKONAJ bin\\zapisz <PARAMETRY_BAZY> \"\"\"<BAZA>\"\"\" \" \" \"\"\"x y\"\"\" \"<BINARIA>\\a\\b\" C:\\d "
                          "<DATA>-<CZAS> <DZIEN_TYG> <MIESIAC>"));
    EXPECT_EQ(R"("a b"; $(rm -r x) \ 'Sklep "U Zosi" D'Or)"
              "\n" R"(Sklep "U Zosi" D'Or)" "\nx y\n" + Folder.Natywna("a/b") +
                  "\nC:\\d\n20261223-1800\nSRODA\nGRUDZIEN\n",
              Folder.Odczytaj("slowa"));
}

TEST_F(Skrypty, NieudanyProgramNieUchodziZaDobry)
{
    Program("zly", "exit 3");
    Program("zabity", "echo pol >nowa; kill -9 $$");
    Folder.Zapisz("kopia", "poprzednia");
    EXPECT_EQ("Archiwizacja: wiersz 1: program zly zakończył się kodem 3", Wykonaj("WYKONAJ ./zly\nUSUN zly"));
    EXPECT_EQ("SLV/DB/1105 Nie można uruchomić aplikacji (Skrypt kopia.arh: wiersz 1)",
              Wykonaj("WYKONAJ ./zabity\nKOPIUJ nowa kopia"));
    EXPECT_EQ("poprzednia", Folder.Odczytaj("kopia"));
    EXPECT_EQ("kopia|nowa|zabity", Pliki());
}

TEST_F(Skrypty, KatalogProgramowDajeSkryptyZOpisem)
{
    Folder.Zapisz("a.arh", "OPIS Pierwszy opis\nOPIS \" <BAZA> na dysk \"\nOPIS\n");
    Folder.Zapisz("B.ARH", "\xEF\xBB\xBFOPIS Żółty\r\n");
    Folder.Zapisz("c.arh", AnsiString("opis Żółty").Bytes());
    Folder.Zapisz("d.arh", "OPIS RÓŻE   ; → kwiaty");                    // an arrow is in UTF-8 alone
    Folder.Zapisz("e.arh", AnsiString("OPIS \"RÓŻE zawężą\"").Bytes());    // would be valid UTF-8 too
    Folder.Zapisz("pusty.arh", "KOPIUJ a b\nOPIS a\nOPIS \"\"");
    Folder.Zapisz("katalog.arh/x", "");
    TStringList sciezki, opisy;
    EXPECT_EQ(5, TSLVSkrypt::DostepnePliki(&sciezki, &opisy));
    EXPECT_EQ("<BAZA> na dysk|Żółty|Żółty|RÓŻE|RÓŻE zawężą", Polacz(opisy));
    EXPECT_EQ(Folder.Sciezka("a.arh") + "|" + Folder.Sciezka("B.ARH"), sciezki[0] + "|" + sciezki[1]);
}

class SkryptyNaBazie : public TZeSkryptem<TPrzezBaze> {
protected:
    SkryptyNaBazie()
    {
        Skrypt.Baza = &Slv;
        Skrypt.NazwaPolaczenia = R"(Sklep "U Zosi" D'Or, Łódź)";
        Skrypt.OnRozlacz = [this](TSLVSkrypt* skrypt) {
            Slv.Odlacz();
            skrypt->Baza = nullptr;
        };
        Skrypt.OnPolacz = [this](TSLVSkrypt* skrypt) {
            if (Anulowano)
                Abort();
            ::Polacz(Slv, "Sklep");
            skrypt->Baza = &Slv;
        };
    }
    bool Anulowano = false;
};
NA_SERWERACH(SkryptyNaBazie);

TEST_P(SkryptyNaBazie, WieczornaKopiaSklepu)
{
    const std::string zapis = GetParam() == MYSQL
                                  ? R"(select Nazwa from Towar order by TowId
into outfile '<BINARIA>\Kopie sklepu\<BAZA> towary.csv')"
                                  : R"(copy (select Nazwa from Towar order by TowId)
to '<BINARIA>\Kopie sklepu\<BAZA> towary.csv')";
    const std::string skrypt = R"(; co wieczór po zamknięciu
OPIS "Kopia sklepu na dysk zewnętrzny"
PRZEJDŹ "<BINARIA>\Kopie sklepu"
USUŃ "<BAZA> towary.csv"
SQLSTART
-- kopia: <BAZA>
)" + zapis + R"(
go
select '<BAZA> /*
<BAZA>' from Towar
SQLSTOP
rozłącz
WYKONAJ cp "<BAZA> towary.csv" nowa.sql
KOPIUJ nowa.sql "<DZIEN_TYG>.sql"    ; na dysk
USUŃ nowa.sql
POŁĄCZ
)";
    std::filesystem::create_directory(Folder.Natywna("Kopie sklepu"));
    std::filesystem::permissions(Folder.Natywna("Kopie sklepu"), std::filesystem::perms::all);
    const AnsiString pierwszy = Wynik("select Nazwa from Towar where TowId = (select min(TowId) from Towar)");
    for (const bool utf8 : {true, false}) {
        Skrypt.NazwaPolaczenia = R"(Sklep "U Zosi" D'Or, Łódź)";
        std::filesystem::current_path(Folder.Natywna());
        const std::string powiedziano = Wykonaj(utf8 ? skrypt : AnsiString(skrypt.c_str()).Bytes());
        EXPECT_EQ(R"(Kopie sklepu/SRODA.sql|Kopie sklepu/Sklep "U Zosi" D'Or, Łódź towary.csv)", Pliki()) << powiedziano;
        EXPECT_EQ(0u, Folder.Odczytaj("Kopie sklepu/SRODA.sql").find(pierwszy.Utf8().substr(0, 3)));
        EXPECT_EQ("Sklep", Skrypt.NazwaPolaczenia);
    }
}

TEST_P(SkryptyNaBazie, CudzyslowNazwyNieKonczyTekstu)
{
    Skrypt.NazwaPolaczenia = "x' union select 'y";
    std::string powiedziano = Wykonaj("SQLSTART\nselect 1 from Towar where Nazwa = 'a\nb <BAZA>'\nSQLSTOP");
    EXPECT_EQ("", powiedziano);
    if (GetParam() == POSTGRESQL_8_0) {
        EXPECT_EQ("", Wykonaj("SQLSTART\nselect $$it's <BAZA>$$\ngo\n"
                              "do $x$ begin perform 1 where 'a\n<BAZA>' = ''; end $x$\nSQLSTOP"));
    }
    powiedziano = Wykonaj("SQLSTART\nselect 1 from Brak\nSQLSTOP\nUSUN kopia.arh");
    EXPECT_NE(std::string::npos, powiedziano.find("Skrypt kopia.arh: wiersz 2")) << powiedziano;
    EXPECT_TRUE(std::filesystem::exists("kopia.arh"));
}

// The program goes on as if there had been no script, and others can work.
TEST_P(SkryptyNaBazie, NiczegoNieZostawiaProgramowi)
{
    std::vector<const char*> skrypty = {"begin", "begin\ngo\nselect brak"};
    if (GetParam() == MYSQL)
        skrypty.insert(skrypty.end(),
                       {"flush tables with read lock", "backup stage start\ngo\nbackup stage block_commit",
                        "backup lock Towar", "use information_schema", "set tx_read_only = 1",
                        "set sql_mode = 'NO_BACKSLASH_ESCAPES'"});
    else
        skrypty.insert(skrypty.end(), {"begin\ngo\nlock table Towar", "set client_encoding to 'WIN1250'",
                                       "set search_path to pg_catalog", "set default_transaction_read_only to on"});
    const auto kasa = Baza().Polacz();
    kasa->ExecSQL(GetParam() == MYSQL ? "set lock_wait_timeout = 30" : "set lock_timeout to '30s'");
    for (const char* polecenia : skrypty) {
        Wykonaj("SQLSTART\n" + std::string(polecenia) + "\nSQLSTOP");
        WykonajSQL(Slv, "update Towar set Nazwa = {0}", {R"(Żółty \ ser)"});
        EXPECT_EQ(R"(Żółty \ ser)", TZapytanie(*kasa, "select max(Nazwa) from Towar").GetFields(0)->GetAsString())
            << polecenia;
        EXPECT_NO_THROW(kasa->ExecSQL("update Towar set Nazwa = ''")) << polecenia;
    }

    Slv.ExecSQL("begin");
    Slv.ExecSQL("update Towar set Nazwa = 'Ser'");
    EXPECT_EQ("", Wykonaj("SQLSTART\nselect 1\nSQLSTOP"));
    Slv.ExecSQL("commit");
    EXPECT_EQ("Ser", Wynik("select max(Nazwa) from Towar"));
}

TEST_P(SkryptyNaBazie, CzytaTabeleProgramu)
{
    const std::string skrypt = "SQLSTART\nselect 1 from key_column_usage\nSQLSTOP";
    Slv.ExecSQL(GetParam() == MYSQL ? "use information_schema" : "set search_path to information_schema");
    EXPECT_EQ("", Wykonaj(skrypt));
    Slv.FLinkGlowny->OnBeforeConnect = [](auto*, AnsiString& konto, AnsiString&) { konto = "nikt"; };
    EXPECT_EQ(0u, Wykonaj(skrypt).find("SLV/DB/1106 Brak połączenia z bazą danych"));
}

// A dump takes its time; what the host gives for it may hold a password.
TEST_P(SkryptyNaBazie, PoleceniaBezLimituIBezHaselWLogu)
{
    TRegistry rejestr;
    rejestr.RootKey = HKEY_LOCAL_MACHINE;
    rejestr.OpenKey("SOFTWARE\\TOLVAR\\SLVWin\\Bazy\\Sklep", true);
    rejestr.WriteString("Log", Folder.Sciezka("log"));
    Slv.Odlacz();
    ::Polacz(Slv, "Sklep");
    Skrypt.OnMakro = [](TSLVSkrypt*, TSLVSkryptMakro, AnsiString& wartosc) { wartosc = "tajne"; };
    EXPECT_EQ("", Wykonaj("SQLSTART\nselect top 1 Nazwa from Towar where Nazwa <> '<PARAMETRY_BAZY>'\nSQLSTOP"));
    if (GetParam() == POSTGRESQL_8_0) {    // MariaDB's driver knows no limit
        EXPECT_EQ("", Wykonaj("SQLSTART\nselect 1 / cast(current_setting('statement_timeout') = '0' as int)\nSQLSTOP"));
    }
    EXPECT_NE("", Wykonaj("SQLSTART\nselect '<BAZA>', <PARAMETRY_BAZY> <PARAMETRY_BAZY> <PARAMETRY_BAZY>\nSQLSTOP"));
    const std::string log = Folder.Odczytaj("log");
    EXPECT_NE(std::string::npos, log.find("select '<BAZA>', <PARAMETRY_BAZY> <PARAMETRY_BAZY>")) << log;
    EXPECT_EQ(std::string::npos, log.find("tajne")) << log;
}

TEST_P(SkryptyNaBazie, KoniecPrzedCzasemJestPowiedziany)
{
    Anulowano = true;
    EXPECT_EQ("Archiwizacja: wiersz 2: nie połączono z bazą danych, dalszych wierszy nie wykonano",
              Wykonaj("ROZLACZ\nPOLACZ\nUSUN kopia.arh"));
    EXPECT_TRUE(std::filesystem::exists("kopia.arh"));
    EXPECT_EQ(nullptr, Skrypt.Baza);
    EXPECT_EQ("SLV/DB/1106 Brak połączenia z bazą danych (Skrypt kopia.arh: wiersz 1)", Wykonaj("ROZLACZ"));
    Anulowano = false;
    EXPECT_EQ("SLV/DB/1107 Nie rozłączono z bazą danych (Skrypt kopia.arh: wiersz 2)", Wykonaj("POLACZ\nPOLACZ"));
}

}    // namespace
