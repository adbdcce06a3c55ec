#include "wsparcie/serwery.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>

#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "rtl/Registry.h"
#include "sklep_przykladowy.h"
#include "tollib/TKMQuery.h"

namespace {

struct TSerwer {
    const char* kod;              // in saved connections
    const char* zrodloDanych;     // of the server itself, for creating and dropping databases
    const char* sterownik;        // of an ODBC data source
    const char* gniazdo;          // the driver's word for the server's place
    const char* plikGniazda;      // in the servers' folder
    const char* usun;
};

const TSerwer& Serwer(TSLVRodzajBazyDanych rodzaj)
{
    // clang-format off
    static const TSerwer postgres{"POSTGRESQL_8_0", "postgres", "PostgreSQL ANSI", "Servername", "",            " with (force)"};
    static const TSerwer maria{   "MYSQL",          "maria",    "MariaDB Unicode", "Socket",     "/maria.sock", ""};
    // clang-format on
    return rodzaj == MYSQL ? maria : postgres;
}

// The data sources that this program adds, in a file beside the servers.
class TZrodlaDanych {
public:
    TZrodlaDanych()
    {
        const auto budowa = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
        if (!std::filesystem::exists(budowa / "serwery/env"))
            throw Exception("Serwery nie działają: narzedzia/serwery start");
        FFolder = std::filesystem::canonical(budowa / "serwery").string();
        FPlik = FFolder + "/odbc-" + ToText(Program::Id()).Utf8() + ".ini";
        setenv("ODBCSYSINI", FFolder.c_str(), 1);    // there the servers themselves are data sources
        setenv("ODBCINI", FPlik.c_str(), 1);
    }
    ~TZrodlaDanych() { std::filesystem::remove(FPlik); }

    void Dodaj(TSLVRodzajBazyDanych rodzaj, const AnsiString& baza)
    {
        const TSerwer& serwer = Serwer(rodzaj);
        // An administrator may have set any of these. They must not matter.
        const char* opcje =
            "FORWARDONLY = 1\nAUTO_RECONNECT = 1\nOPTION = 67108864\n"    // several statements in one text
            "LFConversion = 1\nUseDeclareFetch = 1\nProtocol = 7.4-1\n";
        std::ofstream(FPlik, std::ios::app)
            << "[" << baza.Utf8() << "]\nDriver = " << serwer.sterownik << "\n"
            << serwer.gniazdo << " = " << FFolder << serwer.plikGniazda << "\nDatabase = " << baza.Utf8() << "\n"
            << opcje;
    }

private:
    std::string FFolder, FPlik;
};

TZrodlaDanych& ZrodlaDanych()
{
    static TZrodlaDanych zrodla;
    return zrodla;
}

std::unique_ptr<TMOdbcLink> Polaczenie(const AnsiString& baza)
{
    auto link = std::make_unique<TMOdbcLink>();
    link->SetDataSourceName(baza);
    link->OnBeforeConnect = [](TMCustomDBLink*, AnsiString& uzytkownik, AnsiString& haslo) {
        uzytkownik = TProbnaBaza::Uzytkownik;
        haslo = TProbnaBaza::Haslo;
    };
    link->Open();
    return link;
}

std::vector<AnsiString> PoleceniaSklepu(TSLVRodzajBazyDanych rodzaj)
{
    std::vector<AnsiString> polecenia = SklepPrzykladowy::Tabele(rodzaj);
    for (const AnsiString& sql : SklepPrzykladowy::Wiersze(rodzaj))
        polecenia.push_back(sql);
    return polecenia;
}

void Utworz(TMOdbcLink& serwer, TSLVRodzajBazyDanych rodzaj, const AnsiString& baza,
            const std::vector<AnsiString>& polecenia)
{
    serwer.ExecSQL("create database " + baza);
    ZrodlaDanych().Dodaj(rodzaj, baza);
    const auto link = Polaczenie(baza);
    for (const AnsiString& sql : polecenia)
        link->ExecSQL(sql);
}

// PostgreSQL copies a shop far faster than it makes one. The first program makes the one that all copy.
AnsiString WzorSklepu(TMOdbcLink& serwer)
{
    const std::vector<AnsiString> polecenia = PoleceniaSklepu(POSTGRESQL_8_0);
    size_t skrot = 0;
    for (const AnsiString& sql : polecenia)
        skrot = skrot * 31 + std::hash<AnsiString>()(sql);
    const AnsiString wzor = AnsiLowerCase("wzor_" + ToHex(skrot, 16));

    serwer.ExecSQL("select pg_advisory_lock(1)");    // until this connection closes
    TKMQuery istnieje;
    istnieje.SetLink(&serwer);
    istnieje.SetSQL("select 1 from pg_database where datname = " + serwer.Literal(wzor));
    istnieje.Open();
    if (istnieje.GetEnd()) {
        serwer.ExecSQL("drop database if exists wzor_w_budowie");
        Utworz(serwer, POSTGRESQL_8_0, "wzor_w_budowie", polecenia);
        serwer.ExecSQL("alter database wzor_w_budowie rename to " + wzor);
    }
    return wzor;
}

AnsiString NowaNazwa()
{
    static int numer = 0;
    return "test_" + ToText(Program::Id()) + "_" + ToText(++numer);
}

std::map<TSLVRodzajBazyDanych, std::unique_ptr<TProbnaBaza>> wspolneBazy;

class TUsuwanieWspolnychBaz : public testing::Environment {
    void TearDown() override { wspolneBazy.clear(); }
};
[[maybe_unused]] const auto* const usuwanie = testing::AddGlobalTestEnvironment(new TUsuwanieWspolnychBaz);

}    // namespace

TProbnaBaza::TProbnaBaza(TSLVRodzajBazyDanych rodzaj, TZawartosc zawartosc) : Rodzaj(rodzaj), Nazwa(NowaNazwa())
{
    ZrodlaDanych();
    const auto serwer = Polaczenie(Serwer(rodzaj).zrodloDanych);
    if (zawartosc == pusta) {
        Utworz(*serwer, rodzaj, Nazwa, {});
    } else if (rodzaj == MYSQL) {
        Utworz(*serwer, rodzaj, Nazwa, PoleceniaSklepu(rodzaj));
    } else {
        serwer->ExecSQL("create database " + Nazwa + " template " + WzorSklepu(*serwer));
        ZrodlaDanych().Dodaj(rodzaj, Nazwa);
    }
}

TProbnaBaza::~TProbnaBaza()
{
    try {
        Polaczenie(Serwer(Rodzaj).zrodloDanych)->ExecSQL("drop database " + Nazwa + Serwer(Rodzaj).usun);
    } catch (const Exception& blad) {
        ADD_FAILURE() << blad.what();
    }
}

std::unique_ptr<TMOdbcLink> TProbnaBaza::Polacz() const { return Polaczenie(Nazwa); }

void TProbnaBaza::ZapiszPolaczenie(const AnsiString& nazwa) const
{
    TRegistry rejestr;
    rejestr.RootKey = HKEY_LOCAL_MACHINE;
    rejestr.OpenKey("SOFTWARE\\TOLVAR\\SLVWin\\Bazy\\" + nazwa, true);
    rejestr.WriteString("RodzajBazyDanych", Serwer(Rodzaj).kod);
    rejestr.WriteString("OdbcDsn", Nazwa);
    rejestr.WriteString("UserId", Uzytkownik);
}

TProbnaBaza& TNaSerwerach::Baza()
{
    auto& baza = wspolneBazy[GetParam()];
    if (!baza)
        baza = std::make_unique<TProbnaBaza>(GetParam());
    return *baza;
}

TMOdbcLink& TNaSerwerach::Link()
{
    if (!FLink)
        FLink = Baza().Polacz();
    return *FLink;
}
