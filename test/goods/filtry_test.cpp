#include "filtr_kontekstowy.h"
#include "klucz_ustawien.h"
#include "tollib/TxTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"

namespace {

// Each text of a search: its characters, mask and flags.
AnsiString Teksty(const AnsiString& szukane, bool doslownie = false)
{
    TSLVFiltrowanieTekstu filtr;
    filtr.UstawSekwencje(szukane, doslownie);
    AnsiString opis;
    for (int i = 0; i < filtr.IleTekstow(); i++) {
        bool orowany, wykluczony;
        filtr.KolejneFlagi(i, orowany, wykluczony);
        opis += (i ? "; " : "") + filtr.KolejnyTekst(i) + " " + filtr.KolejnaMaska(i) + " " +
                ToText(filtr.DekodujFiltr_ZakodujFlagi(orowany, wykluczony));
    }
    return opis;
}

// Asked both ways that lists know.
bool Przechodzi(const TSLVFiltrowanieTekstu& filtr, const std::vector<AnsiString>& wartosci)
{
    bool wynik = filtr.IleTekstow() == 0;
    const auto pasuje = std::make_unique<bool[]>(static_cast<size_t>(filtr.IleTekstow()));
    for (int grupa = 0, od, doTekstu; !wynik && filtr.ZnajdzGrupeOrowana(od, doTekstu, grupa); grupa++) {
        for (const AnsiString& wartosc : wartosci)
            filtr.DopasujTekstyDoWartosciTekstowej(wartosc, pasuje.get(), od, doTekstu);
        wynik = filtr.CzyDopasowanieTekstowOkDlaGrupyOrowanej(pasuje.get(), od, doTekstu);
    }
    EXPECT_EQ(wynik, filtr.CzyPrzechodzi([&](const auto& jest) {
        return std::any_of(wartosci.begin(), wartosci.end(), [&](const AnsiString& w) { return jest(w.Bytes()); });
    })) << filtr.Sekwencja.Utf8();
    return wynik;
}

bool Przechodzi(const char* szukane, const std::vector<AnsiString>& wartosci, bool doslownie = false)
{
    TSLVFiltrowanieTekstu filtr;
    filtr.UstawSekwencje(szukane, doslownie);
    return Przechodzi(filtr, wartosci);
}

TSLVPolaFiltrowane Pola(const std::vector<const char*>& nazwy, int ileWybranych = 100)
{
    TSLVPolaFiltrowane pola;
    for (const char* nazwa : nazwy)
        pola.DodajDostepne(nazwa, ileWybranych-- > 0, "", "");
    return pola;
}

}    // namespace

TEST(FiltrTekstu, CzytaWyszukiwanie)
{
    const struct {
        const char *szukane, *teksty;
    } przypadki[] = {
        {"  ", ""},
        {"abc", "*abc* *___* 0"},
        {"^abc^", "abc ___ 0"},
        {"-^abc", "abc* ___* 2"},
        {"ab**cd", "*ab*cd* *__*__* 0"},
        {"a\tb", "*a* *_* 0; *b* *_* 0"},
        {"\"a b\"c", "*a bc* *____* 0"},
        {"a  OR  -b", "*a* *_* 0; *b* *_* 3"},
        {"a or b", "*a* *_* 0; *or* *__* 0; *b* *_* 0"},
        {"OR a", "*OR* *__* 0; *a* *_* 0"},
        {"a OR", "*a* *_* 0; *OR* *__* 0"},
        {"a OR OR b", "*a* *_* 0; *OR* *__* 1; *b* *_* 0"},
        {"a ORb", "*a* *_* 0; *ORb* *___* 0"},
        {"--a", "*-a* *__* 2"},
        {"- a", "*a* *_* 0"},
        {"\\-a", "*-a* *__* 0"},
        {"\\*", "*** *_* 0"},
        {"*", "*? *? 0"},
        {"^*^", "*? *? 0"},
        {"a?c", "*a?c* *___* 0"},
        {"\"abc^\"", "*abc^* *____* 0"},
        {"abc\\^", "*abc^* *____* 0"},
        {"abc\\", "*abc\\* *____* 0"},
        {"\"otwarty do konca", "*otwarty do konca* *________________* 0"},
    };
    for (const auto& p : przypadki)
        EXPECT_EQ(Teksty(p.szukane), p.teksty) << p.szukane;
    EXPECT_EQ(Teksty("  a*b ", true), "a*b * ____* 0");
}

TEST(FiltrTekstu, WPamieci)
{
    const AnsiString dlugi = "Mleko świeże 3,2% z Łąki, butelka szklana, skrzynka 12 sztuk ŻÓŁTA";
    const struct {
        const char* szukane;
        std::vector<AnsiString> wartosci;
        bool przechodzi;
    } przypadki[] = {
        {"MLEKO żółta", {dlugi}, true},
        {"sztuk mleko skrzynka łąki", {dlugi}, true},
        {"^mleko*%*żółta^", {dlugi}, true},
        {"^świeże", {dlugi}, false},
        {"sztuk^", {dlugi}, false},
        {"skrzynki", {dlugi}, false},
        {"ab*b", {"ab"}, false},
        {"ab*b", {"abb"}, true},
        {"^ab*bc^", {"abc"}, false},
        {"^abc^", {"abcabc"}, false},
        {"^5\\*7^", {"5*7"}, true},
        {"^5\\*7^", {"5x7"}, false},
        {"*", {""}, false},
        {"*", {"", " "}, true},
        {"a b", {"xa", "bx"}, true},    // each in another field
        {"a -b", {"xa", "bx"}, false},
        {"-b", {""}, true},
        {"x OR a b", {"ab"}, true},
        {"x OR a -b", {"ab"}, false},
    };
    for (const auto& p : przypadki)
        EXPECT_EQ(Przechodzi(p.szukane, p.wartosci), p.przechodzi) << p.szukane;
    EXPECT_TRUE(Przechodzi(" \"*", {"\"*a"}, true));
    EXPECT_FALSE(Przechodzi(" \"*", {"x\"*a"}, true));
    EXPECT_FALSE(TSLVFiltrowanieTekstu::CzyWartoscTekstowaPasujeDoTekstu("MLEKO", "mle*", "___*"));
    EXPECT_TRUE(TSLVFiltrowanieTekstu::CzyWartoscTekstowaPasujeDoTekstu("MLEKO", "M?*o", "_?*?"));
}

// Whatever the length of the value, the place, and the letter of the code page.
TEST(FiltrTekstu, KazdeMiejsceIKazdaLitera)
{
    TSLVFiltrowanieTekstu filtr;
    for (int dlugosc = 3; dlugosc < 50; dlugosc++)
        for (int miejsce = 0; miejsce + 3 <= dlugosc; miejsce++) {
            AnsiString wartosc = AnsiString::OfChar('a', dlugosc);
            wartosc.SetChar(miejsce + 1, 'b');
            filtr.UstawSekwencje("ABA", false);
            EXPECT_TRUE(Przechodzi(filtr, {wartosc})) << dlugosc << " " << miejsce;
            filtr.UstawSekwencje("BB", false);
            EXPECT_FALSE(Przechodzi(filtr, {wartosc}));
        }
    for (int znak = 33; znak < 256; znak++) {
        const AnsiString tekst = AnsiString::OfChar(static_cast<unsigned char>(znak));
        filtr.UstawSekwencje("\\" + AnsiLowerCase(tekst), false);
        EXPECT_TRUE(Przechodzi(filtr, {"x" + AnsiUpperCase(tekst)})) << znak;
        filtr.UstawSekwencje("\\" + AnsiUpperCase(tekst), false);
        EXPECT_TRUE(Przechodzi(filtr, {"x" + AnsiLowerCase(tekst)})) << znak;
    }
}

TEST(FiltrLiczb, WPamieci)
{
    const struct {
        TSLVFiltrowanieLiczb filtr;
        double wartosc;
        int precyzja, stawka;
        double mnoznik;
        bool przechodzi;
    } przypadki[] = {
        {{}, 5, 2, 0, 1, true},
        {{warunekWiekszeRowne, 10, false, warunekMniejszeRowne, 20}, 20, 2, 0, 1, true},
        {{warunekWiekszeRowne, 10, false, warunekMniejszeRowne, 20}, 9.99, 2, 0, 1, false},
        {{warunekMniejsze, 5, true, warunekWieksze, 7}, 8, 2, 0, 1, true},
        {{warunekMniejsze, 5, true, warunekWieksze, 7}, 4, 2, 0, 1, true},
        {{warunekMniejsze, 5, true, warunekWieksze, 7}, 6, 2, 0, 1, false},
        {{warunekBrak, 0, false, warunekRozne, 5}, 5, 2, 0, 1, false},
        {{warunekRowne, 10}, 10.004, 2, 0, 1, true},
        {{warunekRowne, 10}, 10.004, 7, 0, 1, false},
        {{warunekRowne, 10.0000004}, 10, 4, 0, 1, true},
        {{TSLVWarunekPorownaniaLiczb{9}, 10}, 10, 2, 0, 1, true},
        {{warunekWieksze, 120}, 100, 2, 2300, 1, true},
        {{warunekWieksze, 120}, 100, 2, 10001, 1, false},
        {{warunekRowne, 23}, 2300, 2, 0, 0.01, true},
        {{warunekRowne, 1.005}, 1.005, 2, 0, 1, false},    // a half goes up
        {{warunekRowne, 1.01}, 1.005, 2, 0, 1, true},
    };
    for (size_t i = 0; i < std::size(przypadki); i++) {
        const auto& p = przypadki[i];
        EXPECT_EQ(p.filtr.CzyWartoscLiczbowaPasujeDoZakresu(p.wartosc, p.precyzja, p.stawka, true, p.mnoznik),
                  p.przechodzi)
            << i;
    }
}

TEST(FiltrKontekstowy, SkrotyIWarunkiSQL)
{
    TList lista;
    AnsiString sql;
    EXPECT_EQ(TSLVFiltrKontekstowy::DodajWarunkiSQL(&lista, sql, true, nullptr, 0, 0), 0);
    const TSLVPolaFiltrowane teksty = Pola({"Nazwa", "Skrot"}), liczby = Pola({"CenaDet", "CenaHurt"}, 1);
    TSLVFiltrKontekstowy* tekst = TSLVFiltrKontekstowy::DodajFiltr(&lista, &teksty, &liczby, nullptr);
    TSLVFiltrKontekstowy* liczba = TSLVFiltrKontekstowy::DodajFiltr(&lista, &teksty, &liczby, nullptr);
    TSLVFiltrKontekstowy::DodajFiltr(&lista, &teksty, &liczby, nullptr);    // without a search it counts for nothing
    tekst->FiltrowanieTekstu.UstawSekwencje("abc -def", false);
    liczba->Typ = filtrLiczb;
    liczba->FiltrowanieLiczb = {warunekWiekszeRowne, 10, false, warunekMniejsze, 20.5};

    EXPECT_EQ(tekst->SkrotUstawien(), "abc -def");
    EXPECT_EQ(liczba->SkrotUstawien(), "10..20,5");
    EXPECT_TRUE(TSLVFiltrKontekstowy::CzyJestFiltrowaniePoTakimPolu(&lista, "cenadet"));
    EXPECT_FALSE(TSLVFiltrKontekstowy::CzyJestFiltrowaniePoTakimPolu(&lista, "CenaHurt"));
    EXPECT_EQ(TSLVFiltrKontekstowy::DodajWarunkiSQL(&lista, sql, true, nullptr, 0, 0), 2);
    EXPECT_EQ(sql, "where (Nazwa like '%abc%' or\r\n"
                   "       Skrot like '%abc%') and\r\n"
                   "      (Nazwa not like '%def%' and\r\n"
                   "       Skrot not like '%def%')\r\n\r\n"
                   "and         (CenaDet >= 10 and CenaDet < 20.5)\r\n");

    // The program may change each condition.
    tekst->FiltrowanieTekstu.UstawSekwencje("a OR b", false);
    tekst->PolaTekstowe.WybierzTakiePole("Skrot", false);
    liczba->PolaLiczbowe.WybierzTakiePole("CenaHurt", true);
    liczba->FiltrowanieLiczb = {warunekRowne, 5, true, warunekRowne, 7};
    EXPECT_EQ(liczba->SkrotUstawien(), "= 5 | = 7");
    sql = "";
    const auto popraw = [](AnsiString& wyrazenie, AnsiString& przyrostek, AnsiString& wzorzec, bool& zaprzeczenie,
                           const AnsiString& pole, int param1, int param2) {
        wyrazenie = "T." + wyrazenie;
        przyrostek = " /*" + pole + ToText(param1 + param2) + "*/";
        zaprzeczenie = wzorzec == "%b%";
    };
    TSLVFiltrKontekstowy::DodajWarunkiSQL(&lista, sql, false, popraw, 3, 4);
    EXPECT_EQ(sql, "and   ((T.Nazwa like '%a%' /*Nazwa7*/) or\r\n"
                   "      (T.Nazwa not like '%b%' /*Nazwa7*/))\r\n\r\n"
                   "and         ((T.CenaDet = 5 /*CenaDet7*/ or T.CenaDet = 7 /*CenaDet7*/) or\r\n"
                   "       (T.CenaHurt = 5 /*CenaHurt7*/ or T.CenaHurt = 7 /*CenaHurt7*/))\r\n");

    // New fields, the old search: the selection goes along by name where it can.
    const TSLVPolaFiltrowane inne = Pola({"Kod", "nazwa"}), obce = Pola({"Opis1", "Opis2"}, 1);
    const TSLVFiltrKontekstowy* kopia = TSLVFiltrKontekstowy::DodajFiltr(&lista, &inne, &obce, tekst);
    EXPECT_EQ(kopia->SkrotUstawien() + ": " + kopia->PolaTekstowe.SpiszWybrane(false) + ": " +
                  kopia->PolaLiczbowe.SpiszWybrane(false),
              "a OR b: nazwa: Opis1");
    TSLVFiltrKontekstowy::UsunFiltr(&lista, 4);
    TSLVFiltrKontekstowy::UsunFiltr(&lista, -1);
    EXPECT_EQ(TSLVFiltrKontekstowy::IleFiltrow(&lista), 4);
    TSLVFiltrKontekstowy::WyczyscFiltry(&lista);
    EXPECT_EQ(TSLVFiltrKontekstowy::KolejnyFiltr(&lista, 0), nullptr);
}

TEST(PolaFiltrowane, Wybor)
{
    TSLVPolaFiltrowane pola = Pola({"Nazwa", "Kod", "Skrot"}, 2);
    pola.DodajDostepne(" KOD ", true, "Kod towaru", "T.Kod");
    pola.DodajDostepne("", true, "nic", "nic");
    EXPECT_EQ(pola.GetIleDostepnych(), 3);
    EXPECT_EQ(pola.SpiszWybrane(true) + "; " + pola.GetWybraneWSQL(1), "Nazwa, Kod towaru; T.Kod");
    EXPECT_EQ(pola.GetKolejneWybrane(2) + pola.GetKolejneWybrane(-1) + pola.GetOpisDostepnego(3), "");

    // The sorted column goes again, unless the user had selected it.
    pola.UwzglednijKolumneSortowana("kod");
    pola.UwzglednijKolumneSortowana("skrot");
    EXPECT_EQ(pola.SpiszWybrane(false), "Nazwa, Kod, Skrot");
    pola.OduwzglednijKolumneSortowana();
    EXPECT_EQ(pola.SpiszWybrane(false), "Nazwa, Kod");

    const TSLVPolaFiltrowane obce = Pola({"Opis"}), inne = Pola({"skrot"});
    pola.Kopiuj(&pola, &obce);
    EXPECT_EQ(pola.SpiszWybrane(false), "Nazwa, Kod");
    pola.Kopiuj(&pola, &inne);
    EXPECT_EQ(pola.SpiszWybrane(false), "Skrot");
    TSLVPolaFiltrowane nowe = Pola({"Opis", "SKROT"}, 1);
    nowe.Kopiuj(&pola, &nowe);    // the selection is read before the fields go
    EXPECT_EQ(nowe.SpiszWybrane(false) + ToText(nowe.GetIleDostepnych()), "Skrot3");
    pola.Kopiuj(nullptr, &obce);
    EXPECT_EQ(pola.GetIleWybranych(), 0);
}

class PolaWRejestrze : public TStanowisko {};

TEST_F(PolaWRejestrze, WyborWraca)
{
    const AnsiString klucz = AnsiString(kluczProduktu) + "\\Okna\\Towary";
    TSLVPolaFiltrowane pola = Pola({"Nazwa", "Kod", "Skrot"});
    bool sortowana = true, poczatkowa = false;
    pola.ZapiszWybraneDoRejestru(klucz, &sortowana, &poczatkowa);
    pola.WybierzTakiePole("Kod", false);
    pola.ZapiszWybraneDoRejestru(klucz, nullptr, nullptr);
    EXPECT_EQ(Uzytkownik("Okna\\Towary"),
              "SearchCol0=\"Nazwa\" SearchCol1=\"Skrot\" SearchColCount=2 SearchSortedCol=1 "
              "StartingSequence=0");

    TSLVPolaFiltrowane nowe = Pola({"Kod", "skrot"}, 1);
    sortowana = false, poczatkowa = true;
    nowe.OdczytajWybraneZRejestru(klucz, &sortowana, &poczatkowa);
    EXPECT_EQ(nowe.SpiszWybrane(false), "skrot");
    EXPECT_TRUE(sortowana && !poczatkowa);

    nowe.WyczyscWybraneWRejestrze(klucz);
    EXPECT_EQ(Uzytkownik("Okna\\Towary"), "");
    nowe.OdczytajWybraneZRejestru(klucz, &sortowana, nullptr);    // nothing stored: the selection stays
    EXPECT_EQ(nowe.SpiszWybrane(false), "skrot");
    EXPECT_FALSE(sortowana);
    nowe.OdczytajWybraneZRejestru(klucz + "\\Brak", nullptr, &poczatkowa);
    EXPECT_FALSE(poczatkowa);
}

// The same goods are found in memory and through the statement.
class FiltrNaSerwerze : public TPrzezBaze {
protected:
    const std::vector<const char*> Nazwy = {
        "Mleko 2%",   "Mleko 25 g",     "a_b",    "aXb",        "[x]", "x",
        "O'Neil",     "C:\\Kasy",       "C:Kasy", "5\" rura",   "a*b", "\\' or 1 = 1 -- ",
        "100\\% sok", "sok like top 5", "?",      "{0} :Nazwa", ""};

    FiltrNaSerwerze()
    {
        Slv.TempTabCreate("Nazwy", "Nr int not null, Nazwa varchar(50) not null", "Nr", nullptr);
        for (size_t i = 0; i < Nazwy.size(); i++)
            Slv.ExecSQL("insert into " + Slv.TempTabName("Nazwy") + " values (" + ToText(static_cast<int>(i)) + ", " +
                        Slv.Literal(Nazwy[i]) + ")");
    }
    AnsiString ZSerwera(const TSLVFiltrowanieTekstu& filtr)
    {
        AnsiString warunek;
        const TSLVPolaFiltrowane pola = Pola({"Nazwa"});
        filtr.CzyDodacWarunekSQLDlaWybranychPol(warunek, &pola, nullptr, 0, 0);
        return Wynik("select Nr from " + Slv.TempTabName("Nazwy") + " where " + warunek + " order by Nr");
    }
    AnsiString ZPamieci(const TSLVFiltrowanieTekstu& filtr)
    {
        AnsiString wynik;
        for (size_t i = 0; i < Nazwy.size(); i++)
            if (Przechodzi(filtr, {Nazwy[i]}))
                wynik += (wynik.IsEmpty() ? "" : "|") + ToText(static_cast<int>(i));
        return wynik;
    }
};
NA_SERWERACH(FiltrNaSerwerze);

TEST_P(FiltrNaSerwerze, DwieDrogiJednaOdpowiedz)
{
    const TSLVBazaDanych druga(typZaplecze, "7.9.1.0", 0);    // one more object changes nothing for the first
    const struct {
        const char *szukane, *znalezione;
    } przypadki[] = {
        {"2%", "0"},
        {"%", "0|12"},
        {"_", "2"},
        {"a*b", "2|3|10"},
        {"a\\*b", "10"},
        {"[", "4"},
        {"]", "4"},
        {"[x]", "4"},
        {"'", "6|11"},
        {"o'neil", "6"},
        {"\\\"", "9"},
        {"\\\\", "7|11|12"},
        {"c:\\\\kasy", "7"},
        {"\\\\%", "12"},
        {"\\\\'", "11"},
        {"\"\\\\' or 1 = 1 -- \"", "11"},
        {"' or '1' = '1", ""},
        {"%' or 1=1 --", ""},
        {"\\\\'; drop table Towar; --", ""},
        {"like top", "13"},
        {"\"top 5\"", "13"},
        {"?", "14"},
        {"\"{0} :Nazwa\"", "15"},
        {"*", "0|1|2|3|4|5|6|7|8|9|10|11|12|13|14|15"},
        {"^x^ OR ^mleko -\"25 g\"", "0|5"},
        {"-o -a -x", "14|16"},
    };
    TSLVFiltrowanieTekstu filtr;
    for (const auto& p : przypadki) {
        filtr.UstawSekwencje(p.szukane, false);
        EXPECT_EQ(ZPamieci(filtr), p.znalezione) << p.szukane;
        EXPECT_EQ(ZSerwera(filtr), p.znalezione) << p.szukane;
    }
    // As it is typed, from the start of the value.
    for (const char* nazwa : Nazwy) {
        filtr.UstawSekwencje(nazwa, true);
        if (filtr.IleTekstow()) {
            EXPECT_EQ(ZSerwera(filtr), ZPamieci(filtr)) << nazwa;
        }
    }
}

// The answer is right once the same engine can be reached again, and no engine takes what was searched for as SQL.
TEST_P(FiltrNaSerwerze, ZbudowanyBezPolaczenia)
{
    TSLVFiltrowanieTekstu filtr;
    const auto warunek = [&](const char* szukane) {
        filtr.UstawSekwencje(szukane, false);
        AnsiString sql;
        const TSLVPolaFiltrowane pola = Pola({"Nazwa"});
        filtr.CzyDodacWarunekSQLDlaWybranychPol(sql, &pola, nullptr, 0, 0);
        return sql;
    };
    Slv.Odlacz();
    const AnsiString kasy = warunek("c:\\\\kasy");
    std::vector<AnsiString> obce;
    const int styl = TxTools::DBLiterals;
    for (TxTools::DBLiterals = 1; TxTools::DBLiterals <= 3; TxTools::DBLiterals++)
        obce.push_back(warunek("\"\\\\' or 1 = 1 -- \""));
    TxTools::DBLiterals = styl;
    Polacz(Slv, "Sklep");
    const AnsiString ile = "select count(*) from (select " + Slv.Literal("C:\\Kasy") + " as Nazwa) T where ";
    EXPECT_EQ("1", Wynik(ile + kasy));
    for (const AnsiString& sql : obce)
        EXPECT_EQ("0", Wynik(ile + sql)) << sql.Utf8();
}
