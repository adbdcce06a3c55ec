#include <thread>

#include "USLVDBEr.h"
#include "tollib/TMConfig.h"
#include "transakcja.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

struct TPodgladany {
    TSterownik Sterownik;
};

class Konfig : protected TPodgladany, public TPrzezBaze {
protected:
    Konfig()
    {
        Slv.ExecSQL("delete from Konfig");
        Slv.ExecSQL("delete from Zasob");
    }
    ~Konfig() override { Slv.WycofTransakcji(); }

    void Dodaj(const char* grupa, const char* nazwa, const char* wartosc)
    {
        Slv.ExecSQL(AnsiString("insert into Konfig values ('") + grupa + "', '" + nazwa + "', '" + wartosc + "')");
    }
    AnsiString Tabela()
    {
        return Wynik("select ParGrupa, ParNazwa, ParWartosc from Konfig order by ParGrupa, ParNazwa");
    }

    static void Ustaw(TMConfig& zbior, const AnsiString& nazwa, const AnsiString& wartosc)
    {
        TMCfgParam* parametr = zbior.FindParam(nazwa);
        if (!parametr)
            parametr = zbior.Params.Add();
        parametr->SetName(nazwa);
        parametr->SetValue(wartosc);
    }
    static AnsiString Stan(const TMConfig& zbior)
    {
        AnsiString stan;
        for (int i = 0; i < zbior.Params.GetCount(); ++i) {
            const TMCfgParam& parametr = *zbior.Params.GetParams(i);
            stan += (i ? " " : "") + parametr.GetName() + "=" + parametr.GetValue() + "/" + ToText(parametr.ReadState);
        }
        return stan;
    }

    TMConfig Zbior;
};
NA_SERWERACH(Konfig);

}    // namespace

TEST_P(Konfig, ZapisZmieniaTylkoRoznice)
{
    Dodaj("Kasa", "Limit", " 5 ");
    Dodaj("Kasa", "  ROZMIAR", "duży");
    Dodaj("Kasa", "Zbędny", "1");
    Dodaj("Kasa", " ", "bez nazwy");
    Dodaj("Biuro", "Limit", "7");
    Ustaw(Zbior, "Limit", "5");
    Ustaw(Zbior, "Rozmiar", "Duży");
    Ustaw(Zbior, "Folder", " C:\\Kasy\\O'Neil\\ ");
    Zbior.Params.Add()->SetValue("bez nazwy");
    Slv.ZapiszKonfiguracje(&Zbior, " Kasa ");
    EXPECT_EQ(Tabela(), "Biuro,Limit,7|Kasa,  ROZMIAR,Duży|Kasa,Folder,C:\\Kasy\\O'Neil\\|Kasa,Limit, 5 ");
    EXPECT_EQ(Stan(Zbior), "Limit=5/0 Rozmiar=Duży/0 Folder=C:\\Kasy\\O'Neil\\/0 =/-1");

    Sterownik.Zapomnij();
    Slv.FTylkoDoOdczytu = true;
    Slv.ZapiszKonfiguracje(&Zbior, "Kasa");
    EXPECT_EQ(Sterownik.Ile("update") + Sterownik.Ile("insert") + Sterownik.Ile("delete"), 0);
    Ustaw(Zbior, "Limit", "6");
    EXPECT_EQ(KodBledu([&] { Slv.ZapiszKonfiguracje(&Zbior, "Kasa"); }), bladTylkoDoOdczytu);
}

TEST_P(Konfig, OdczytOdswiezanieIGrupy)
{
    Dodaj("Kasa", " Limit ", " 5 ");
    Dodaj("Biuro", "Limit", "7");
    Ustaw(Zbior, "Inny", "stary");
    Slv.WczytajKonfiguracje(&Zbior, "Nieznana", true);
    EXPECT_EQ(Stan(Zbior), "Inny=/-1");
    Slv.WczytajKonfiguracje(&Zbior, "Kasa ", true);
    EXPECT_EQ(Stan(Zbior), "Inny=/-1 Limit=5/0");

    Ustaw(Zbior, "Inny", "nowy");
    Dodaj("Kasa", "Trzeci", "3");
    Dodaj("Kasa", " ", "bez nazwy");
    Zbior.Params.Add();
    Slv.ExecSQL("update Konfig set ParWartosc = '6' where ParWartosc = ' 5 '");
    Slv.SzybkoOdswiezKonfiguracje(&Zbior, "Kasa");
    Slv.SzybkoOdswiezKonfiguracje(&Zbior, " ");
    EXPECT_EQ(Stan(Zbior), "Inny=nowy/-1 Limit=6/0 =/0");

    TStringList grupy;
    grupy.Add("poprzednia");
    Slv.WczytajGrupyKonfiguracji(&grupy);
    EXPECT_EQ(grupy.GetDelimitedText(), "Biuro,Kasa");
    EXPECT_EQ(KodBledu([&] { Slv.WczytajKonfiguracje(&Zbior, " ", true); }), bladGrupaKonfiguracji);
    EXPECT_EQ(KodBledu([&] { Slv.ZapiszKonfiguracje(&Zbior, ""); }), bladGrupaKonfiguracji);
    Slv.Odlacz();
    EXPECT_EQ(KodBledu([&] { Slv.WczytajGrupyKonfiguracji(&grupy); }), bladBrakPolaczenia);
    EXPECT_EQ(grupy.GetCount(), 0);
}

TEST_P(Konfig, PrzerwanyZapisZostawiaGrupe)
{
    Dodaj("Kasa", "A", "1");
    Dodaj("Kasa", "B", "1");
    const AnsiString przed = Tabela();
    Ustaw(Zbior, "B", "2");
    Ustaw(Zbior, "C", "2");
    Sterownik.Odmawiaj("insert into Konfig", 1, "[HY000] Odmowa");
    EXPECT_THROW(Slv.ZapiszKonfiguracje(&Zbior, "Kasa"), EMException);
    EXPECT_FALSE(Slv.GetCzyWTransakcji());
    EXPECT_EQ(Tabela(), przed);

    Slv.StartTransakcji();
    Ustaw(Zbior, "C", "");
    Zbior.Params.Delete(1);
    Slv.ZapiszKonfiguracje(&Zbior, "Kasa");
    EXPECT_EQ(Tabela(), "Kasa,B,2");
    EXPECT_TRUE(Slv.GetCzyWTransakcji());
    Slv.WycofTransakcji();
    EXPECT_EQ(Tabela(), przed);
}

TEST_P(Konfig, CzegoKolumnaNieMiesciTegoNieMaWCale)
{
    const AnsiString zaDlugi = AnsiString::OfChar('a', 256), najdluzszy = AnsiString::OfChar('a', 255);
    const auto zapis = [&] { Slv.ZapiszKonfiguracje(&Zbior, "Kasa"); };
    Dodaj("Kasa", "Limit", "5");
    Ustaw(Zbior, "Limit", "6");
    Ustaw(Zbior, "Folder", zaDlugi);
    EXPECT_THROW(zapis(), Exception);
    EXPECT_FALSE(Slv.GetCzyWTransakcji());
    Ustaw(Zbior, "Folder", "");
    Zbior.Params.GetParams(1)->SetName(zaDlugi);
    EXPECT_THROW(zapis(), Exception);
    EXPECT_EQ(Tabela(), "Kasa,Limit,5");
    Zbior.Params.GetParams(1)->SetName("Folder");
    Zbior.Params.GetParams(1)->SetValue(najdluzszy);
    EXPECT_NO_THROW(zapis());

    const AnsiString grupy = Tabela();
    Slv.StartTransakcji();
    EXPECT_THROW(Slv.ZapiszKonfiguracje(&Zbior, zaDlugi), Exception);
    Slv.KoniecTransakcji();
    EXPECT_EQ(Tabela(), grupy);

    EXPECT_NO_THROW(Slv.ZapiszKonfiguracjeDoZasob(&Zbior, 3, 7));
    Ustaw(Zbior, AnsiString::OfChar('a', 41), "1");
    EXPECT_THROW(Slv.ZapiszKonfiguracjeDoZasob(&Zbior, 3, 7), Exception);
    EXPECT_EQ(Wynik("select count(*) from Zasob"), "2");
}

TEST_P(Konfig, ProgramyZapisujaceNarazNiczegoNieDubluja)
{
    std::vector<std::thread> programy;
    for (const char* program : {"A", "B", "C"})
        programy.emplace_back([program] {
            TSLVBazaDanych inny(typZaplecze, "7.9.1.0", 0);
            ::Polacz(inny, "Sklep");
            for (int i = 0; i < 15; i++) {
                TMConfig zbior;
                Ustaw(zbior, "Nazwa", program);
                inny.ZapiszKonfiguracje(&zbior, "Kasa" + ToText(i));
            }
        });
    for (std::thread& program : programy)
        program.join();
    EXPECT_EQ(Wynik("select count(*) from Konfig"), "15");
}

// A program that stands still while it saves keeps its own set, and no other.
TEST_P(Konfig, ZapisObokTrwajacegoNieCzeka)
{
    for (const char* grupa : {"Biuro", "Kasa", "Magazyn"})
        Dodaj(grupa, "Limit", "5");
    Slv.ExecSQL(GetParam() == MYSQL ? "set innodb_lock_wait_timeout = 30" : "set lock_timeout to '30s'");
    TSLVBazaDanych inny(typZaplecze, "7.9.1.0", 0);
    ::Polacz(inny, "Sklep");
    inny.FLinkGlowny->OnQuery = [&, dalej = inny.FLinkGlowny->OnQuery](auto link, AnsiString& sql, auto parametry,
                                                                       TMQueryContext kontekst, auto blad) {
        dalej(link, sql, parametry, kontekst, blad);
        if (kontekst != qcAfterExecSQL || sql.Find("insert into Konfig") != 0)
            return;
        for (const char* grupa : {"Biuro", "Drukarki", "Kasy", "Magazyn"}) {
            TMConfig obok;
            Ustaw(obok, "Nowy", "1");
            EXPECT_NO_THROW(Slv.ZapiszKonfiguracje(&obok, grupa)) << grupa;
        }
    };
    Ustaw(Zbior, "Limit", "6");
    Ustaw(Zbior, "Nowy", "2");
    inny.ZapiszKonfiguracje(&Zbior, "Kasa");
    EXPECT_EQ(Tabela(), "Biuro,Nowy,1|Drukarki,Nowy,1|Kasa,Limit,6|Kasa,Nowy,2|Kasy,Nowy,1|Magazyn,Nowy,1");
}

// Each changes another row. If the second didn't wait, the set would be half one's, half the other's.
TEST_P(Konfig, ZapisTegoSamegoZbioruCzeka)
{
    Dodaj("Poczta", "Login", "A");
    Dodaj("Poczta", "Serwer", "B");
    TSLVBazaDanych inny(typZaplecze, "7.9.1.0", 0);
    ::Polacz(inny, "Sklep");
    const auto zapisz = [](TSLVBazaDanych& baza, const AnsiString& wartosc) {
        TMConfig zbior;
        Ustaw(zbior, "Login", wartosc);
        Ustaw(zbior, "Serwer", wartosc);
        baza.ZapiszKonfiguracje(&zbior, "Poczta");
    };
    inny.FLinkGlowny->OnQuery = [&, dalej = inny.FLinkGlowny->OnQuery](auto link, AnsiString& sql, auto parametry,
                                                                       TMQueryContext kontekst, auto blad) {
        dalej(link, sql, parametry, kontekst, blad);
        if (kontekst == qcAfterExecSQL && sql.Find("update Konfig") == 0) {
            Slv.FLinkGlowny->SetQueryTimeout(1);
            EXPECT_THROW(zapisz(Slv, "B"), Exception);
        }
    };
    zapisz(inny, "A");
    EXPECT_EQ(Tabela(), "Poczta,Login,A|Poczta,Serwer,A");
}

TEST_P(Konfig, RozneLiteryToRozneNazwy)
{
    Dodaj("Laka", "Laka", "1");
    Ustaw(Zbior, "Łąka", "2");
    Ustaw(Zbior, "Laka", "3");
    Slv.ZapiszKonfiguracje(&Zbior, "Łąka");
    Ustaw(Zbior, "Łąka", "4");
    Slv.ZapiszKonfiguracje(&Zbior, "Łąka");
    Zbior.Params.Delete(1);
    Slv.ZapiszKonfiguracje(&Zbior, "Łąka");
    EXPECT_EQ(Wynik("select ParGrupa, ParNazwa, ParWartosc from Konfig order by ParWartosc"),
              "Laka,Laka,1|Łąka,Łąka,4");
    TStringList grupy;
    Slv.WczytajGrupyKonfiguracji(&grupy);
    grupy.Sort();
    EXPECT_EQ(grupy.GetDelimitedText(), "Laka,Łąka");
}

TEST_P(Konfig, NazwaDwaRazyWZbiorze)
{
    for (const auto& [limit, duzymi] : {std::pair("1", "2"), {"1", "2"}, {"3", "2"}, {"4", "5"}, {"5", "4"}}) {
        TMConfig zbior;
        for (const auto& [nazwa, wartosc] : {std::pair("Limit", limit), {"LIMIT", duzymi}}) {
            TMCfgParam* parametr = zbior.Params.Add();
            parametr->SetName(nazwa);
            parametr->SetValue(wartosc);
        }
        Slv.ZapiszKonfiguracje(&zbior, "Kasa");
        const AnsiString zapisane = Wynik("select ParNazwa, ParWartosc from Konfig");
        const AnsiString pierwszy = AnsiString("Limit,") + limit, drugi = AnsiString("LIMIT,") + duzymi;
        EXPECT_TRUE(zapisane == pierwszy + "|" + drugi || zapisane == drugi + "|" + pierwszy) << zapisane.Utf8();
        TMConfig puste, male, duze;    // what a program has in its set before it reads
        Ustaw(male, "Limit", "");
        Ustaw(duze, "LIMIT", "");
        for (TMConfig* z : {&puste, &male, &duze})
            Slv.WczytajKonfiguracje(z, "Kasa", false);
        for (const TMConfig* z : {&zbior, &puste, &male, &duze})
            EXPECT_EQ(z->GetValue("Limit") + z->GetValue("LIMIT"), AnsiString(limit) + duzymi);
    }
}

TEST_P(Konfig, UstawieniaRekorduWTabeliZasobow)
{
    Slv.ExecSQL("insert into Zasob values (3, 8, 'Kolor', 'inny rekord')");
    Slv.ExecSQL("insert into Zasob values (3, 7, ' kolor', 'biały')");
    Slv.ExecSQL("insert into Zasob values (3, 7, 'Zbędny', '1')");
    Ustaw(Zbior, "Kolor", " żółty ");
    Ustaw(Zbior, "Rozmiar", "L");
    Slv.ZapiszKonfiguracjeDoZasob(&Zbior, 3, 7);
    EXPECT_EQ(Stan(Zbior), "Kolor= żółty /0 Rozmiar=L/0");
    EXPECT_EQ(Wynik("select Id, Typ, Sciezka from Zasob order by Id, Typ"),
              "7, kolor,żółty|7,Rozmiar,L|8,Kolor,inny rekord");

    TMConfig odczytany;
    Ustaw(odczytany, "Rozmiar", "XL");
    Ustaw(odczytany, "Inny", "zostaje");
    Slv.WczytajKonfiguracjeZZasob(&odczytany, 3, 7);
    EXPECT_EQ(Stan(odczytany), "Rozmiar=L/0 Inny=zostaje/0 kolor=żółty/0");
}

TEST_P(Konfig, ZasobySklepuMajaJegoNumer)
{
    Slv.ExecSQL("create table SklepZasob (SklepId int not null, Tabela smallint not null, Id int not null, Typ "
                "varchar(40) not null, "
                "Sciezka varchar(255) not null, primary key (SklepId, Tabela, Id, Typ))");
    Ustaw(Zbior, "Kolor", "biały");
    Slv.ZapiszKonfiguracjeJakDoZasob(&Zbior, 3, 7, "SklepZasob", 1);
    Slv.ZapiszKonfiguracjeJakDoZasob(&Zbior, 3, 7, "SklepZasob", 2);
    Ustaw(Zbior, "Kolor", "czarny");
    Slv.ZapiszKonfiguracjeJakDoZasob(&Zbior, 3, 7, "SklepZasob", 2);
    EXPECT_EQ(Wynik("select SklepId, Sciezka from SklepZasob order by SklepId"), "1,biały|2,czarny");
    Slv.WczytajKonfiguracjeJakZZasob(&Zbior, 3, 7, "SklepZasob", 1);
    EXPECT_EQ(Stan(Zbior), "Kolor=biały/0");
    Zbior.Params.Clear();
    Slv.ZapiszKonfiguracjeJakDoZasob(&Zbior, 3, 7, "SklepZasob", 1);
    EXPECT_EQ(Wynik("select SklepId, Sciezka from SklepZasob order by SklepId"), "2,czarny");
    Slv.ExecSQL("drop table SklepZasob");
}
