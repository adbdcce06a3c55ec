#include "kroki_danych.h"

#include "USLVUpgr.h"
#include "tollib/TxTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

class KrokiDanych : public TPoUpgrade {
protected:
    // The settings of a group, "name=value;name=value", in order of their names.
    void Wpisz(const AnsiString& grupa, const AnsiString& ustawienia)
    {
        TStringList lista;
        TxTools(ustawienia).ParseLineFields(lista, ';');
        Slv.ExecSQL("delete from Konfig where ParGrupa = '" + grupa + "'");
        for (int i = 0; i < lista.GetCount(); ++i)
            Slv.ExecSQL("insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ('" + grupa + "', '" +
                        lista.GetName(i) + "', " + Slv.Literal(lista.GetValue(i)) + ")");
    }
    AnsiString Konfig(const AnsiString& grupa)
    {
        return Replace(Replace(Wynik("select ParNazwa, '=', ParWartosc from Konfig where ParGrupa = '" + grupa +
                                     "' order by lower(ParNazwa)"),
                               ",=,", "="),
                       "|", ";");
    }
    AnsiString Uprawnienia(int uzId, int od, int ostatni)
    {
        return Wynik("select Rodzaj from Uprawnienie where UzId = " + ToText(uzId) + " and Rodzaj between " +
                     ToText(od) + " and " + ToText(ostatni) + " order by Rodzaj");
    }
    // The steps that came with one version.
    void Krok(int wersja, int preWersja) { UpgradeDanych(Slv, {wersja, wersja, preWersja - 1, preWersja}); }
};
NA_SERWERACH(KrokiDanych);

}    // namespace

TEST_P(KrokiDanych, UprawnieniaDlaPosiadajacychInne)
{
    Slv.ExecSQL("delete from Uprawnienie where UzId = 2");
    Slv.ExecSQL("insert into Uprawnienie (UzId, Rodzaj) values (2, 57), (2, 30)");
    UpgradeDanych(Slv, {123, 123, -1, 154});
    EXPECT_EQ(Uprawnienia(2, 210, 220), "219");
    EXPECT_EQ(Uprawnienia(2, 221, 255), "222|223|224|225|226|227|245|247");
    Krok(123, 154);
    EXPECT_EQ(Wynik("select count(*) from Uprawnienie where UzId = 2 and Rodzaj = 247"), "1");

    Wpisz("Inne", "DowartosciowanieDostawWCentrali=1");
    Krok(123, 159);
    EXPECT_EQ(Uprawnienia(2, 231, 242), "237|238|239|240|241|242");

    Slv.ExecSQL("insert into Uprawnienie (UzId, Rodzaj) values (2, 94)");
    Krok(124, 223);    // 94 goes with 11 only
    EXPECT_EQ(Uprawnienia(1, 94, 94) + Uprawnienia(2, 94, 94), "");
    Slv.ExecSQL("insert into Uprawnienie (UzId, Rodzaj) values (1, 94)");
    Krok(124, 223);
    EXPECT_EQ(Uprawnienia(1, 94, 94), "94");
}

TEST_P(KrokiDanych, UprawnieniaTakzeDlaSklepow)
{
    Slv.ExecSQL(R"(
        insert into UzNaSklep (UzNSId, Identyfikator, Haslo, Nazwisko, Aktywny, NrKasjera)
        values (5, 'A', '', '', 1, 1), (6, 'B', '', '', 1, 1))");
    Slv.ExecSQL("insert into UprawnienieNaSklep (UzNSId, Rodzaj) values (5, 0)");
    Slv.ExecSQL("update Uzytkownik set CentrUzNSId = 5 where UzId = 1");
    const auto maja = [&](const char* rodzaj) {
        return Wynik(AnsiString("select UzNSId from UprawnienieNaSklep where Rodzaj = ") + rodzaj +
                     " order by UzNSId") +
               " i " + Wynik(AnsiString("select UzId from Uprawnienie where Rodzaj = ") + rodzaj + " order by UzId");
    };
    Krok(128, 129);
    EXPECT_EQ(maja("454"), "5|6 i 1|2");
    EXPECT_EQ(maja("455"), "5 i 1");    // for holders of 0
    Wpisz("PoleceniaZCentrali", "NarzucacUzytkownikowNaSklepy=1");
    Krok(128, 145);
    EXPECT_EQ(maja("461"), "5|6 i 2");    // 1 came from the head office

    Slv.ExecSQL("insert into UprawnienieNaSklep (UzNSId, Rodzaj) values (5, 512), (5, 513), (6, 512)");
    Slv.ExecSQL("update UzNaSklep set Zmiana = null");
    Krok(130, 128);
    EXPECT_EQ(Wynik("select UzNSId from UzNaSklep where Zmiana is not null"), "6");    // the only one with news
}

TEST_P(KrokiDanych, NoweUstawieniaZDawnych)
{
    // clang-format off
    const struct {
        int wersja, preWersja;
        const char *grupa, *przed, *po;
    } kroki[] = {
        {121, 191, "Zakupy",       "BlokadaCenyZakupuNaDostawach=O'Neil",
                                   "BlokadaCenyZakupuNaDostawach=O'Neil;BlokadaCenyZakupuNaDostawieMP=O'Neil"},
        {121, 191, "Zakupy",       "BlokadaDostawcowNaDostawach=1;BlokadaDostawcowNaDostawieMP=",
                                   "BlokadaDostawcowNaDostawach=1;BlokadaDostawcowNaDostawieMP="},
        {122, 252, "Sprzedaz",     "SprzedazFPlatPrzelewOd15k=1;SprzedazWarunkiPlatnosciZPlatnika=0",
                                   "SprzedazFPlatPrzelewOd15k=0;SprzedazWarunkiPlatnosciZPlatnika=0"},
        {122, 252, "Sprzedaz",     "SprzedazWarunkiPlatnosciZPlatnika=2", "SprzedazWarunkiPlatnosciZPlatnika=2"},
        {122, 262, "Centrala",     "BlokadaReplikacjiKth= 3 ", "BlokadaReplikacjiKth=2;KlienciBezDanychOs=1"},
        {122, 262, "Centrala",     "BlokadaReplikacjiKth=3;KlienciBezDanychOs=", "BlokadaReplikacjiKth=3;KlienciBezDanychOs="},
        {126, 216, "Zakupy",       "SlvEDIDostawyWDrodze=", "SlvEDIDostawyWDrodze="},
        {126, 216, "Zakupy",       "SlvEDIDostawyWDrodze=1;SlvEDIDostawyWDrodzeMP=0",
                                   "SlvEDIDostawyWDrodze=1;SlvEDIDostawyWDrodzeMP=0;SlvEDIDostawyWDrodzePW=1"},
        {127, 132, "RabatyKasowe", "Poziom0=7;Poziom1=7;Poziom2=7;Poziom3=7;Poziom4=7;Poziom5=7;Poziom6=7;Poziom7=7",
                                   "Poziom0=7;Poziom1=7;Poziom2=7;Poziom3=7;Poziom4=7;Poziom5=7;Poziom6=7;Poziom7=7;"
                                   "Poziom8=0,4;Poziom9=0,45"},
        {130, 129, "Zakupy",       "SlvEDIAnalizaKontrNaDost=0;SlvEDIGenRozbZDostKontrakt=1",
                                   "SlvEDIAnalizaKontrNaDost=2;SlvEDIAnalizaKontrNaDostMP=2;SlvEDIGenRozbZDostKontrakt=1"},
    };
    // clang-format on
    for (const auto& k : kroki) {
        Wpisz(k.grupa, k.przed);
        Krok(k.wersja, k.preWersja);
        EXPECT_EQ(Konfig(k.grupa), k.po) << k.wersja << "/" << k.preWersja;
    }
    Wpisz("Inne", "FaktOdbZobowNaleznNaWydruku=1");
    Wpisz("Sprzedaz", "");
    PrzeniesFaktOdbZobowNaleznNaWydruku(Slv);
    EXPECT_EQ(Konfig("Inne") + " i " + Konfig("Sprzedaz"), " i FaktOdbZobowNaleznNaWydruku=1");
}

TEST_P(KrokiDanych, WojewodztwaWJednejPisowni)
{
    Slv.ExecSQL("delete from KontrOpis");
    Slv.ExecSQL(R"(
        insert into KontrOpis (KontrId, Znaczenie, Tekst)
        values (1, 115, 'Śląskie'), (2, 115, 'ŁÓDZKIE '), (3, 115, 'slaskie'),
            (3, 61, '2'), (3, 8009, 'MAZOWIECKIE'), (3, 8029, 'Opolskie'), (3, 8049, 'LUBUSKIE'), (4, 8009, 'LUBUSKIE'))");
    Slv.ExecSQL(R"(
        insert into SklepKontr (SklepId, SklepKontrId, Nazwa, EMail, Bank, Rezerwa1)
        values (1, 7, '', '', '', ''), (2, 7, '', '', '', ''))");
    Slv.ExecSQL(R"(
        insert into SklepKontrOpis (SklepId, SklepKontrId, Znaczenie, Tekst)
        values (1, 7, 115, 'OPOLSKIE'), (1, 7, 61, '1'), (1, 7, 8009, 'ŚLĄSKIE'),
            (2, 7, 115, 'Lubuskie'), (2, 7, 61, '1'), (2, 7, 8009, 'PODLASKIE'))");
    Krok(122, 138);
    EXPECT_EQ(Wynik("select KontrId, Znaczenie, Tekst from KontrOpis order by KontrId, Znaczenie"),
              "1,115,śląskie|2,115,ŁÓDZKIE |3,61,2|3,115,slaskie|3,8009,mazowieckie|3,8029,opolskie|"
              "3,8049,LUBUSKIE|4,8009,LUBUSKIE");
    EXPECT_EQ(Wynik("select SklepId, Tekst from SklepKontrOpis where Znaczenie <> 61 order by SklepId, Znaczenie"),
              "1,opolskie|1,śląskie|2,lubuskie|2,podlaskie");
    EXPECT_EQ(Wynik("select ParWartosc from Konfig where ParNazwa = 'Wojewodztwo'"), "mazowieckie");
}

TEST_P(KrokiDanych, KontaBankoweKontrahentow)
{
    Slv.ExecSQL(R"(
        insert into Bank (Nazwa, Adres, Aktywny, Zmiana, NrRozliBank)
        values ('Bank Rolny SA', '', 1, getdate(), '10200001'))");
    Slv.ExecSQL("update Kontrahent set Konto = '', Bank = ''");
    Slv.ExecSQL(
        "update Kontrahent set Konto = 'PL 12 1020 0001 0000 0000 0000 0001', Bank = 'Rolny' where KontrId = 1");
    Slv.ExecSQL("update Kontrahent set Konto = '33-4444', Bank = 'O''Neil Bank' where KontrId = 2");
    Slv.ExecSQL("update Kontrahent set Konto = '33 5555', Bank = 'o''neil bank' where KontrId = 3");
    Slv.ExecSQL(
        "update Kontrahent set Konto = '1 2 3 4 5 6 7 8 9 0 1 2 3 4 5 6 7 8 9 0 1 2 3 4 5 6' where KontrId = 4");
    Slv.ExecSQL(R"(
        update Kontrahent set Konto = '1234567890123456789012345678901234567890123', Bank = 'Inny'
        where KontrId = 5)");
    const auto konta = [&] {
        return Wynik(R"(
        select K.KontrId, K.Numer, B.Nazwa, K.WalId, K.Domyslne
        from KontoBankoweKontr K left join Bank B on B.BankId = K.BankId
        order by K.KontrId)");
    };
    const char* przeniesione = "1,PL 12 1020 0001 0000 0000 0000 0001,Bank Rolny SA,1,1|2,33-4444,O'Neil Bank,1,1|"
                               "3,33 5555,O'Neil Bank,1,1|4,12345678901234567890123456,,1,1";
    Krok(126, 194);
    EXPECT_EQ(konta(), przeniesione);
    EXPECT_EQ(Wynik("select Bank from Kontrahent order by KontrId"), "Bank Rolny SA|O'Neil Bank|O'Neil Bank||Inny");
    Krok(126, 194);
    EXPECT_EQ(konta(), przeniesione);
}

TEST_P(KrokiDanych, KrajFirmy)
{
    const auto kraj = [&](const AnsiString& dawny, const AnsiString& nip) {
        Wpisz("Firma", "Kraj=" + dawny + ";NIP=" + nip);
        Krok(129, 133);
        return Konfig("Firma");
    };
    Slv.ExecSQL("delete from DokWaluta");
    Slv.ExecSQL("update Waluta set Znaczenie = 0");
    const AnsiString polska =
        "KodKraju=PL;Kraj=" + (kraj("Polska", "1234567890"), Wynik("select KrajId from Kraj")) + ";NIP=";
    EXPECT_EQ(Wynik("select Kod, Nazwa, WalId from Kraj"), "PL,Polska,1");    // no home currency marked: the zloty
    EXPECT_EQ(kraj("Polska", "PL123"), polska + "PL123");
    EXPECT_EQ(kraj("", ""), polska);
    EXPECT_EQ(kraj("Niemcy", "DE123"), "Kraj=Niemcy;NIP=DE123");
    EXPECT_EQ(kraj("7", "123"), "Kraj=7;NIP=123");
    EXPECT_EQ(Wynik("select count(*) from Kraj"), "1");

    Slv.ExecSQL("delete from Kraj");
    Slv.ExecSQL("delete from Waluta");
    EXPECT_EQ(kraj("Polska", ""), "Kraj=Polska;NIP=");
}

TEST_P(KrokiDanych, HistoriaKontrahentow)
{
    Wpisz("Firma",
          "Nazwa1=Sklepy O'Neil;Nazwa2=sp. z o.o.;NumerRejestrowyBDO=0001234567;RodzajPodmiotu=dwa;Kraj=Polska");
    Slv.ExecSQL(R"(
        insert into KontrOpis (KontrId, Znaczenie, Tekst)
        values (1, 146, '2'), (2, 146, 'x'), (2, 168, '12345678901234567'))");
    Slv.ExecSQL("update Kontrahent set Fax = '' where KontrId = 1");
    const auto historia = [&] {
        return Wynik(R"(
        select KontrId, Nazwa, RodzajPodmiotu, NumerBDO, GLN, NazwaKraju, WazneOd
        from HistoriaKontrahenta
        order by Nazwa)");
    };
    const char* wiersze = "1,Sklep nr 1,2,,,,1899-12-30 00:00:00|2,Sklep nr 2,,,1234567890123,,1899-12-30 00:00:00|"
                          ",Sklepy O'Neil sp. z o.o.,,000123456,,,1899-12-30 00:00:00";
    Krok(129, 130);
    EXPECT_EQ(historia(), wiersze);
    Krok(129, 130);
    EXPECT_EQ(historia(), wiersze);

    Wpisz("Firma", "Nazwa2=O'Neil");
    Slv.ExecSQL("delete from HistoriaKontrahenta where KontrId is null");
    Krok(129, 130);
    EXPECT_EQ(Wynik("select Nazwa from HistoriaKontrahenta where KontrId is null"), " O'Neil");
}

TEST_P(KrokiDanych, SzablonyImportuZArkusza)
{
    Slv.ExecSQL("delete from Zasob");
    Slv.ExecSQL(R"(
        insert into Zasob (Tabela, Id, Typ, Sciezka) values
            (1093, 0, 'Ile', '5'),
            (1093, 1, 'Typ', 'Towar'), (1093, 1, 'Nazwa', 'O''Neil'), (1093, 1, 'ERow', '5'), (1093, 1, 'CbWeryfiTow', '3'),
            (1093, 1, 'ChBCenaZakBrutto', '1'), (1093, 1, 'ECenaZak', ''), (1093, 1, 'ENIPKontr', 'B'), (1093, 1, 'Domyslny', '5'),
            (1093, 2, 'Typ', 'Kontr'), (1093, 2, 'ENIPKontr', 'B'), (1093, 2, 'ECenaZak', 'C'), (1093, 2, 'Domyslny', '1'),
            (1093, 3, 'Nazwa', 'bez rodzaju'),
            (1093, 5, 'Typ', 'Kontr'), (1093, 5, 'Domyslny', '2'),
            (1139, 1, 'Nazwa', 'nowy'))");
    Krok(126, 161);
    EXPECT_EQ(Wynik("select Tabela, Id, Typ, Sciezka from Zasob where Tabela = 1093 order by Id, Typ"),
              "1093,1,Arkusz,|1093,1,CenaZakBrt,1|1093,1,Domyslny,1|1093,1,KodowanieImp,0|1093,1,Nazwa,O'Neil|"
              "1093,1,PierWiersz,5|1093,1,Werfikacja,4|1093,3,Nazwa,bez rodzaju");
    EXPECT_EQ(Wynik("select Id, Typ, Sciezka from Zasob where Tabela = 1139 order by Id, lower(Typ)"),
              "1,Nazwa,nowy|2,Arkusz,|2,Nazwa,|2,NIPKontrKolumna,B|2,Werfikacja,0|3,Arkusz,|3,Domyslny,2|3,Nazwa,|"
              "3,Werfikacja,0");
}

// Letters that the programs' code page lacks stay in the database while texts move. The sample shop on MariaDB has
// none.
TEST_P(KrokiDanych, LiterySpozaStronyKodowej)
{
    const AnsiString zhe = GetParam() == MYSQL ? "'Ż'" : "chr(1046)", yu = GetParam() == MYSQL ? "'Ó'" : "chr(1070)";
    const auto ile = [&](const AnsiString& tabela, const AnsiString& kolumna, const AnsiString& litera) {
        return Wynik("select count(*) from " + tabela + " where " + kolumna + " = concat('O''Neil ', " + litera + ")");
    };
    const auto wpisz = [&](const AnsiString& grupa, const AnsiString& nazwa, const AnsiString& litera) {
        Slv.ExecSQL("insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ('" + grupa + "', '" + nazwa +
                    "', concat('O''Neil ', " + litera + "))");
    };
    for (const auto& [kontrId, litera] : {std::pair(1, zhe), {2, yu}, {3, yu}})
        Slv.ExecSQL("update Kontrahent set Konto = '33-44', Bank = concat('O''Neil ', " + litera +
                    ") where KontrId = " + ToText(kontrId));
    Krok(126, 194);
    EXPECT_EQ(ile("Bank", "Nazwa", zhe) + ile("Bank", "Nazwa", yu), "11");
    EXPECT_EQ(ile("Kontrahent", "Bank", zhe) + ile("Kontrahent", "Bank", yu), "12");

    Wpisz("Firma", "Nazwa2=");
    wpisz("Firma", "Nazwa1", zhe);
    Krok(129, 130);
    EXPECT_EQ(ile("HistoriaKontrahenta", "Nazwa", zhe) + ile("HistoriaKontrahenta", "Bank", yu), "11");

    for (const char* grupa : {"KonfigEmail", "EmailPodpis"})
        Wpisz(grupa, "");
    wpisz("KonfigEmail", "Nadawca", zhe);
    wpisz("EmailPodpis", "Tytul_1", zhe);
    wpisz("EmailPodpis", "Tresc_1_0", yu);
    Krok(127, 147);
    EXPECT_EQ(ile("Email", "Nadawca", zhe) + ile("TrescEmail", "Nazwa", zhe) + ile("TrescEmailTekst", "Tresc", yu),
              "111");

    Slv.ExecSQL("delete from Zasob");
    Slv.ExecSQL("insert into Zasob (Tabela, Id, Typ, Sciezka) values (1093, 0, 'Ile', '1'), (1093, 1, 'Typ', 'Kontr'), "
                "(1093, 1, 'Nazwa', concat('O''Neil ', " +
                zhe + "))");
    Krok(126, 161);
    EXPECT_EQ(ile("Zasob", "Tabela = 1139 and Sciezka", zhe), "1");
}

TEST_P(KrokiDanych, WzorceWgPozycji)
{
    Slv.ExecSQL("update Towar set SledzPartii = 3 where TowId = 1");
    Slv.ExecSQL(R"(
        insert into Wzorzec (WzId, TypWzorca, Nazwa, CentrWzId) values (1, 0, 'pasuje', null), (2, 0, 'jedna pozycja', null),
            (3, 0, 'od dwojki', null), (4, 0, 'cala sztuka', null), (5, 0, 'ten sam towar', null), (6, 0, 'z centrali', 9),
            (7, 0, 'bez partii', null), (8, 0, 'przybywa', null))");
    Slv.ExecSQL(R"(
        insert into PozWz (WzId, Kolejnosc, TowId, IloscPlus, IloscMinus) values (1, 1, 1, 0.5, 1), (1, 2, 2, 5, 0.99), (2, 1, 1, 0, 1),
            (3, 2, 1, 0, 0), (3, 3, 2, 0, 0), (4, 1, 1, 0, 1), (4, 2, 2, 0, 1), (5, 1, 1, 0, 1), (5, 2, 1, 0, 0),
            (6, 1, 1, 0, 1), (6, 2, 2, 0, 0), (7, 1, 2, 0, 1), (7, 2, 1, 0, 0), (8, 1, 1, 1, 0), (8, 2, 2, 0, 0))");
    Krok(130, 128);
    EXPECT_EQ(Wynik("select Nazwa from Wzorzec where TypWzorca = 4"), "pasuje");
}

TEST_P(KrokiDanych, TowaryIKategorie)
{
    Slv.ExecSQL("insert into Kategoria (Nazwa) values ('Norvex'), ('Tamrix')");
    Slv.ExecSQL("update Towar set WysylacNaSklepInternetowy = 1 where TowId in (4, 8)");
    Slv.ExecSQL("update Artykul set GlownyTowId = 2 where ArtId = 1");
    Slv.ExecSQL("insert into TowOpak (TowId, Znaczenie, Kolejnosc, OpakId) values (8, 1, 1, 20), (9, 0, 1, 19)");
    Krok(123, 188);
    EXPECT_EQ(Wynik("select ArtId, GlownyTowId from Artykul order by ArtId"), "1,2|2,4|3,8|4,");
    EXPECT_EQ(Wynik("select TowId from Notatki where Kolejnosc = 138 order by TowId"), "4|8");
    Krok(130, 134);
    EXPECT_EQ(Wynik("select Nazwa from Kategoria where KatId > 2 order by KatId"), "Tamrix|TamrixOld");
    Krok(130, 158);
    EXPECT_EQ(Wynik("select TowId, Param from TowIntParam where Znaczenie = 10"), "20,1");
}

namespace {

struct TPodgladany {
    TSterownik Sterownik;
};

class KrokiEmail : protected TPodgladany, public KrokiDanych {
protected:
    KrokiEmail()
    {
        Wpisz("KonfigEmail", "");
        Wpisz("EmailPodpis", "");
    }
    // A failed statement stands in the connection log, so none may hold a password.
    void Krok(int wersja, int preWersja)
    {
        Sterownik.Zapomnij();
        KrokiDanych::Krok(wersja, preWersja);
        EXPECT_EQ(Sterownik.Ile("Tajne"), 0);
    }
    AnsiString Konta()
    {
        return Wynik("select UzId, Login, Haslo, Host, Port, Auth, TLS, TLSVer, Kopia from Email order by Login");
    }
    // Links of the first kinds of account and signature, by login and name.
    AnsiString Powiazania()
    {
        return Wynik(R"(
            select P.UzId, E.Login, T.Nazwa
            from PowiazanieUz P left join Email E on P.RodzajPow = 4000 and E.EmId = P.Id
                left join TrescEmail T on P.RodzajPow = 4004 and T.TEId = P.Id
            where P.RodzajPow in (4000, 4004)
            order by P.UzId, P.RodzajPow)");
    }
};
NA_SERWERACH(KrokiEmail);

}    // namespace

TEST_P(KrokiEmail, OdWspolnegoKontaDoKontUzytkownikow)
{
    Wpisz("KonfigEmail", "Login=sklep;Haslo=Tajne'1;Uwierzytelnienia=0;TLS=x;Inne=1");
    Wpisz("EmailPodpis", "Tytul_1=Sklep;Tresc_1_0=Pozdrawiamy");
    Wpisz("KonfigEmail_UsId_2", "Login=dawny");
    Krok(122, 294);
    EXPECT_EQ(Konfig("KonfigEmail_UsId_2"), "Haslo=Tajne'1;Host=;Login=sklep;Port=0;TLS=0;Uwierzytelnienia=1");
    EXPECT_EQ(Konfig("EmailPodpis_UsId_1"), "Tresc_1_0=Pozdrawiamy;Tytul_1=Sklep");
    EXPECT_EQ(Konfig("KonfigEmail") + Konfig("EmailPodpis"), "");

    Krok(127, 147);
    EXPECT_EQ(Konta(), "1,sklep,Tajne'1,,0,1,0,0,0|2,sklep,Tajne'1,,0,1,0,0,0");
    EXPECT_EQ(Powiazania(), "1,sklep,|2,sklep,");
    EXPECT_EQ(Wynik(R"(
        select T.UzId, T.Nazwa, X.Znaczenie, X.Tresc
        from TrescEmail T, TrescEmailTekst X
        where X.TEId = T.TEId and T.UzId = 2
        order by X.Znaczenie)"),
              "2,Sklep,0,%TematDomyslny|2,Sklep,1,%TrescDomyslna|2,Sklep,2,Pozdrawiamy");
}

TEST_P(KrokiEmail, UstawieniaKtorychNieDaSiePrzeniesc)
{
    const AnsiString dlugi = AnsiString::OfChar('d', 250);
    Wpisz("KonfigEmail", "Login=wspolny;Haslo=Tajne;TLSWersja=4;WysylacKopieNaEmail=1");
    Wpisz("KonfigEmail_UsId_1", "Login=szef;Port=123456");    // wider than its column
    Wpisz("KonfigEmail_UsId_2", "Login=kasjer;KonfigGlobal=1");
    Wpisz("KonfigEmail_UsId_99", "Login=zwolniony");
    Wpisz("KonfigEmail_UsId_x", "Login=nikt");
    Wpisz("EmailPodpis", "Tytul_1=Wspolny;Tytul_x=?");
    Wpisz("EmailPodpis_UsId_1", "Domyslny=7;Tytul_3=Szefa;WyborPodp=1");    // there is no 7
    Wpisz("EmailPodpis_UsId_2",
          "Domyslny=1;KonfigGlobal=1;Tytul_5=Kasjera;Tresc_5_10=koniec;Tresc_5_2=" + dlugi + ";Tresc_5_0=start");
    Krok(127, 147);
    EXPECT_EQ(Konta(), "2,kasjer,,,,0,0,0,0|,wspolny,Tajne,,,0,0,1,1");
    EXPECT_EQ(Powiazania(), "1,,|2,wspolny,|2,,Wspolny");
    EXPECT_EQ(Wynik(R"(
        select length(Tresc), Kolejnosc
        from TrescEmailTekst X, TrescEmail T
        where X.TEId = T.TEId and T.Nazwa = 'Kasjera' and Znaczenie = 2
        order by Kolejnosc)"),
              "255,1|6,2");
    EXPECT_EQ(Wynik("select UzId from Uprawnienie where Rodzaj = 346"), "1");
}

TEST_P(KrokiEmail, NieudanePrzeniesienieNieZatrzymujeUpgradu)
{
    Wpisz("KonfigEmail", "Login=sklep;Haslo=Tajne");
    Wpisz("EmailPodpis", "Tytul_1=Sklep");
    Sterownik.Odmawiaj("insert into TrescEmailTekst", 1, "[HY000] dysk pełny");
    Krok(127, 147);
    EXPECT_EQ(Konta() + Wynik("select TEId from TrescEmail"), "");
    EXPECT_EQ(Uprawnienia(1, 344, 347), "344|345|347");
}

TEST(KrokiNaSQLServer, ZnosiBrakIndeksuIPoczty)
{
    const TWlasneUstawienia ustawienia;
    TSterownik sterownik(MSSQLSERVER);
    TSLVBazaDanych baza(typZaplecze, "7.9.131.200", 0);
    baza.FRodzajBazyDanych = MSSQLSERVER;
    baza.FLinkGlowny->Open();
    sterownik.Odmawiaj("create index idx_SklFlgTowSklep", 1105, "[42000] disk full");
    sterownik.Odmawiaj("from Email", 208, "[42S02] Invalid object name 'Email'");
    UtworzIndeksSklepFlagi(baza);
    PrzeniesKonfiguracjeEmail(baza);
    EXPECT_EQ(sterownik.Ile("save transaction PrzedEmail"), 1);
    EXPECT_EQ(sterownik.Teksty().back(), "rollback transaction PrzedEmail");
}
