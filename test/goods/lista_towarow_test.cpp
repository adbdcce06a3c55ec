#include "USlvTRes.h"

#include <climits>

#include "tollib/TdtTools.h"
#include "towary_sklepu.h"

class ListaTowarow : public TTowarySklepu {};
NA_SERWERACH(ListaTowarow);

namespace {

using TZmiana = std::function<void(TSLVWarunkiListyTowarow&)>;

// A filter that searches the given fields.
struct TFiltry {
    ~TFiltry() { TSLVFiltrKontekstowy::WyczyscFiltry(&Lista); }
    TSLVFiltrKontekstowy& Dodaj(TSLVTypFiltraKontekstowego typ, const AnsiString& pola)
    {
        TSLVFiltrKontekstowy& filtr = *TSLVFiltrKontekstowy::DodajFiltr(&Lista, nullptr, nullptr, nullptr);
        filtr.Typ = typ;
        AnsiString pole;
        for (int i = 0; !(pole = TxTools(pola).SelectWord(i, ' ')).IsEmpty(); i++)
            (typ == filtrTekstu ? filtr.PolaTekstowe : filtr.PolaLiczbowe).DodajDostepne(pole, true, "", "");
        return filtr;
    }
    TList* Szukaj(const AnsiString& tekst, const AnsiString& pola)
    {
        Dodaj(filtrTekstu, pola).FiltrowanieTekstu.UstawSekwencje(tekst, false);
        return &Lista;
    }
    TList* Od(double wartosc, const AnsiString& pola)
    {
        TSLVFiltrowanieLiczb& liczby = Dodaj(filtrLiczb, pola).FiltrowanieLiczb;
        liczby.Warunek1 = warunekWiekszeRowne;
        liczby.Wartosc1 = wartosc;
        return &Lista;
    }
    TList Lista;
};

}    // namespace

TEST_P(ListaTowarow, Warunki)
{
    Slv.ExecSQL("update Towar set CKU = 'x', UkrycNaKasie = 1, StatusZam = 4 where TowId = 16");
    Slv.ExecSQL("update Towar set GrupaGTU = 'G01', UkrycNaKasie = 2, StatusZam = 4, CenaOtwarta = 1 where TowId = 3");
    WykonajSQL(Slv, "update Towar set NowoscOd = {0}, NowoscPrzez = 1, WysylacNaSklepInternetowy = 1 where TowId = 5",
               {TdtTools(Date()).ToString(1)});
    WykonajSQL(Slv, "update Towar set NowoscOd = {0}, NowoscPrzez = 1 where TowId = 6",
               {TdtTools(Date() - 1).ToString(1)});
    const auto zbior = [](std::initializer_list<int> numery) {
        TMacSetOfIntegers wynik;
        for (const int id : numery)
            wynik.Add(id);
        return wynik;
    };
    const TMacSetOfIntegers kilka = zbior({1, 2, 3, 16}), bezKategorii = zbior({-7}), kategorie = zbior({-1, 2});
    const struct {
        const char* Nazwa;
        TZmiana Zmiana;
        const char* Towary;
    } warunki[] = {
        // clang-format off
        {"plain", [](auto&) {}, "1|2|3|4|5|6|7|8|9|10|11|12|13|14|15|17|18|19|20"},
        {"new record", [](auto& w) { w = {}; }, ""},
        {"in stock", [](auto& w) { w.RodzajListy = 1; }, "1|2|3|4|5|6|7|8|9|10|12"},
        {"no stock", [](auto& w) { w.RodzajListy = 2; }, "11|14|15|17|18|19|20"},
        {"below 0", [](auto& w) { w.RodzajListy = 3; }, "13"},
        {"any stock", [](auto& w) { w.RodzajListy = 4; }, "1|2|3|4|5|6|7|8|9|10|12|13"},
        {"extra values", [](auto& w) { w.RodzajListy = 5; w.DodWartosci.DodajLubNadpisz(2, true, 1); }, "2"},
        {"inactive, but hidden", [](auto& w) { w.RodzajListy = 15; }, ""},
        {"inactive with code", [](auto& w) { w.RodzajListy = 15; w.PokazNieaktywne = true; }, ""},
        {"inactive", [](auto& w) { w.RodzajListy = 15; w.PokazNieaktywne = w.PokazNieaktywneZCKU = true; }, "16"},
        {"only these", [&](auto& w) { w.Towary2 = &kilka; }, "1|2|3"},
        {"not these", [&](auto& w) { w.PominTowary1 = &kilka; w.Towary1 = &kategorie; }, ""},
        {"assortment", [&](auto& w) { w.FiltrujAsortymenty = true; w.Asortymenty = zbior({4}); }, "12|13|14"},
        {"no assortment", [&](auto& w) { w.FiltrujAsortymenty = true; }, ""},
        {"category", [&](auto& w) { w.Kategorie = &kategorie; }, "8|9|10|11|14|15|17|18|19|20"},
        {"no category", [&](auto& w) { w.Kategorie = &bezKategorii; }, "14|15"},
        {"producer", [&](auto& w) { w.Producenci = zbior({3}); }, "1|2|3"},
        {"kinds", [](auto& w) { w.RodzajeTowarow.fill(false); w.RodzajeTowarow[7] = w.RodzajeTowarow[12] = true; }, "17|20"},
        {"VAT", [](auto& w) { w.FiltrujStawke = true; w.WymaganaStawka = -1; }, "15|20"},
        {"article", [](auto& w) { w.TylkoArtId = 2; }, "4|5"},
        {"changed since", [](auto& w) { w.ZmienioneOd = FromParts({2024, 3, 1, 8, 0, 0, 1}); }, ""},
        {"changed since, then", [](auto& w) { w.ZmienioneOd = FromParts({2024, 3, 1, 8}); w.TylkoArtId = 1; }, "1|2"},
        {"till", [](auto& w) { w.WarunekUkrycNaKasie = 3; }, "3"},
        {"order status", [&](auto& w) { w.StatusyZam = zbior({4}); }, "3"},
        {"open price", [](auto& w) { w.WarunekCenaOtwarta = 1; }, "3"},
        {"novelties", [](auto& w) { w.TylkoNowosci = true; }, "5"},
        {"online", [](auto& w) { w.TylkoWysylaneDoSklepuInternetowego = true; }, "5"},
        {"active online", [](auto& w) { w.WarunekAktywnyWSI = 1; }, "8"},
        {"GTU", [](auto& w) { w.WarunekGrupaGTU = "G01"; }, "3"},
        {"no GTU", [](auto& w) { w.WarunekGrupaGTU = "NULL"; w.TylkoArtId = 1; }, "1|2"},
        {"own", [](auto& w) { w.PokazObce = false; }, "1"},
        {"unit", [&](auto& w) { w.JednostkiMiary = zbior({2}); }, "7|12|13|14"},
        {"central warehouse", [](auto& w) { w.WarunekStanWMagCentr = 1; }, "1"},
        {"packaging", [](auto& w) { w.WarunekOpakowania = 1; }, "9"},
        {"single-use", [](auto& w) { w.WarunekOpakowania = 2; }, "11"},
        {"deposit", [](auto& w) { w.WarunekOpakowania = 4; }, "8"},
        // clang-format on
    };
    for (const auto& w : warunki) {
        TZwyklaLista lista(sposobTowId);
        w.Zmiana(lista);
        EXPECT_EQ(w.Towary, Lista(lista)) << w.Nazwa;
    }
}

TEST_P(ListaTowarow, Filtry)
{
    Slv.ExecSQL("update Towar set JMId = 99 where TowId = 3");
    const struct {
        const char* Nazwa;
        std::function<TList*(TFiltry&)> Filtr;
        const char* Towary;
    } filtry[] = {
        {"words", [](auto& f) { return f.Szukaj("chleb -żytni OR mleko", "Nazwa"); }, "2|4|5"},
        {"extra code", [](auto& f) { return f.Szukaj("2100000000021", "Kod"); }, "1"},
        {"over several fields", [](auto& f) { return f.Szukaj("CHLEB 002", "Nazwa Kod"); }, "1|2"},
        {"names by id", [](auto& f) { return f.Szukaj("warzywa kg", "Asortyment JM"); }, "12|13|14"},
        {"unknown unit", [](auto& f) { return f.Szukaj("-szt", "JM"); }, "3|7|12|13|14"},
        {"null is empty", [](auto& f) { return f.Szukaj("^^ -zzz", "Opis1"); },
         "1|2|3|4|5|6|7|8|9|10|11|12|13|14|15|17|18|19|20"},
        {"price", [](auto& f) { return f.Od(6.99, "CenaDet"); }, "6|7|17"},
        {"rate", [](auto& f) { return f.Od(0.2, "Stawka"); }, "8|9|11|17|18|19"},
        {"computed", [](auto& f) { return f.Od(50, "MarzaEf"); }, "13|14|18|19"},
        {"two filters",
         [](auto& f) {
             f.Od(3, "CenaDet");
             return f.Szukaj("mleko", "Nazwa");
         },
         "5"},
        {"no field of this list",
         [](auto& f) {
             f.Szukaj("mleko", "ArtNazwa");
             return f.Od(1000, "Skrot");
         },
         "1|2|3|4|5|6|7|8|9|10|11|12|13|14|15|17|18|19|20"},
    };
    for (const auto& f : filtry) {
        TFiltry utworzone;
        TZwyklaLista lista(sposobTowId);
        lista.ObliczMarzeEf = [](TMField* cenaEw, TMField* cenaDet, AnsiString&, double& marza) {
            marza = 1 - cenaEw->GetAsFloat() / cenaDet->GetAsFloat();
        };
        lista.FiltryKontekstowe = f.Filtr(utworzone);
        EXPECT_EQ(f.Towary, Lista(lista)) << f.Nazwa;
    }
    TFiltry zPodatkiem;
    TZwyklaLista lista(sposobTowId);
    lista.CenyBrutto = true;
    lista.FiltryKontekstowe = zPodatkiem.Od(7.33, "CenaDet");
    EXPECT_EQ("6 6.99|7 27.9|17 10", Lista(lista, "TowId CenaDet"));    // a filter on the price shows it
}

// A list shows the goods that the statement of the same filter finds.
TEST_P(ListaTowarow, DwieDrogiJednaOdpowiedz)
{
    const char* const nazwy[] = {"50% taniej", "50 g",     "a_b",          "[x]",
                                 "O'Neil",     "C:\\Kasy", "\"rura\" 5*6", "\\' or 1 = 1 -- "};
    for (int i = 0; i < 8; i++)
        WykonajSQL(Slv, "update Towar set Nazwa = {0} where TowId = {1}", {nazwy[i], i + 1});
    Slv.ExecSQL("update Towar set Opis1 = ''");    // in a statement null is not an empty text
    for (const char* szukane :
         {"%", "_", "[", "'", "\\\"", "\\*", "\\\\", "50%", "-%", "\\' or 1 = 1", "a*b OR 3%", "woda OR \"or 1\""}) {
        TFiltry filtry;
        TZwyklaLista lista(sposobTowId);
        lista.FiltryKontekstowe = filtry.Szukaj(szukane, "Nazwa Opis1");
        AnsiString sql = "select TowId from Towar where Aktywny <> 0\r\n";
        TSLVFiltrKontekstowy::DodajWarunkiSQL(&filtry.Lista, sql, false, nullptr, 0, 0);
        EXPECT_EQ(Wynik(sql + "order by TowId"), Lista(lista)) << szukane;
    }
}

TEST_P(ListaTowarow, Kolejnosc)
{
    Slv.ExecSQL("insert into KodDod (TowId, Kolejnosc, Kod, Skrot) values (5, 1, '2000000000046', '')");
    Slv.ExecSQL("update Towar set Kod = '' where TowId = 1");
    const struct {
        int Sposob;
        const char *Pola, *Poczatek;
    } kolejnosci[] = {
        {sposobNazwa, "Nazwa", "Bułka|Butelka z kaucją|Chleb pszenny 500 g|Chleb żytni 500 g|Jabłka|Kubek"},
        {sposobCenaDet, "TowId", "18|19|20|3|8|9|13|11|14|4|5|2|12|15|1|10"},
        {sposobKategoria, "TowId", "14|15|3|2|1|12|6|4|5|7|13|20|18"},    // no category, fresh, lasting
        // Each code of a goods is a row; the same code by name.
        {sposobKod, "TowId Kod KtoryKod",
         "2 2000000000022 -1|3 2000000000039 -1|4 2000000000046 -1|5 2000000000046 0|5 2000000000053 -1"},
    };
    for (const auto& k : kolejnosci) {
        const AnsiString lista = Lista(TZwyklaLista(k.Sposob), k.Pola);
        EXPECT_EQ(k.Poczatek, lista.Substring(0, AnsiString(k.Poczatek).Length())) << k.Sposob;
    }
    TZwyklaLista wstecz;
    wstecz.Rosnaco = false;
    wstecz.IdBiezacego = 3;
    EXPECT_EQ(0, Lista(wstecz, "Nazwa").Find("Znaczki pocztowe|Ziemniaki|Woda 1,5 l|"));
    EXPECT_EQ(18, wstecz.IndeksBiezacego);
    wstecz.IdBiezacego = 16;
    Lista(wstecz);
    EXPECT_EQ(-1, wstecz.IndeksBiezacego);
}

TEST_P(ListaTowarow, Artykuly)
{
    TZwyklaLista warunki(sposobArtNazwa);
    warunki.GrupujPoArtykulach = true;
    warunki.IdBiezacego = 2;
    EXPECT_EQ("1 Chleb 1|2 Mleko 4|4 Sok -|3 Woda 8", Lista(warunki, "ArtId ArtNazwa TowId"));
    EXPECT_EQ(1, warunki.IndeksBiezacego);
    warunki.SposobSortowania = sposobCenaDet;
    warunki.Rosnaco = false;
    EXPECT_EQ("1|2|3|4", Lista(warunki, "ArtId"));    // by price; without goods it is 0
    TFiltry filtry;
    filtry.Szukaj("mleko", "Kod");
    warunki.FiltryKontekstowe = filtry.Szukaj("-o", "ArtNazwa");
    EXPECT_EQ("Chleb", Lista(warunki, "ArtNazwa"));
}

TEST_P(ListaTowarow, KolumnyIWartosci)
{
    Slv.ExecSQL("update Towar set Rezerwa2 = '0;99999999999' where TowId = 2");
    WykonajSQL(Slv, "update Towar set NowoscOd = {0}, NowoscPrzez = 1 where TowId = 1", {TdtTools(Date()).ToString(1)});
    TZwyklaLista warunki(sposobTowId);
    warunki.TylkoArtId = 1;
    {
        TLista lista(Bufor(), warunki);
        EXPECT_EQ(15, lista.GetFields().GetCount());
        EXPECT_EQ("KrajIdPochodzenia", lista.GetFields(14)->GetName());
    }
    warunki.Kolumny.set();
    warunki.SposobSortowania = sposobKod;
    TLista lista(Bufor(), warunki);
    EXPECT_EQ(88, lista.GetFields().GetCount());
    EXPECT_EQ("KtoryKod", lista.GetFields(87)->GetName());
    EXPECT_EQ("Chleb żytni 500 g szt. 0 Pieczywo Świeże - 0;5;10;20 0;5;10;20 0;5;10;20 1 - 24",
              TLista::Wiersz(lista,
                             "Nazwa JM Precyzja Asortyment Kategoria Kraj DodRabatNaKasach MinRabatZReki MaxRabatZReki "
                             "CzyNowosc WartParam1 IloscZBlokada"));
    const auto rabat = [&](const char* pole) { return lista.FieldByName(pole)->GetAsInteger(); };
    EXPECT_EQ(35, rabat("DodRabatNaKasach") + rabat("MinRabatZReki") + rabat("MaxRabatZReki"));
    EXPECT_EQ(10.0, lista.FieldByName("MinRabatZReki")->GetAsFloat());
    lista.SetPosition(1);
    EXPECT_EQ(INT_MAX, rabat("DodRabatNaKasach"));

    // Element by element: what belongs together comes together.
    TZwyklaLista marze(sposobTowId);
    marze.Kolumny.set(kolumnaHurtRabatEf);
    TLista kilka(Bufor(), marze);
    AnsiString nazwy;
    for (int i = 15; i < kilka.GetFields().GetCount(); i++)
        nazwy += kilka.GetFields(i)->GetName() + " ";
    EXPECT_EQ("HurtRabatEf CenaEw CenaDet CenaHurt ", nazwy);

    TKMQuery bezWarunkow;
    bezWarunkow.SetLink(&Bufor());
    EXPECT_THROW(bezWarunkow.Open(), Exception);
    bezWarunkow.GetParams().Add("Warunki");
    EXPECT_THROW(bezWarunkow.Open(), Exception);
}

TEST(PolaFiltrow, CalaTabela)
{
    TSLVTypFiltraKontekstowego typ{};
    AnsiString nazwa, opis;
    bool wyrozniony = false;
    const auto pole = [&](bool artykuly, int i) {
        return TSLVWynikListyTowarow::WyliczDostepnePolaFiltrowaniaKontekstowego(artykuly, i, typ, nazwa, opis,
                                                                                 wyrozniony);
    };
    int ile = 0, teksty = 0;
    for (; pole(false, ile); ile++)
        teksty += typ == filtrTekstu;
    EXPECT_EQ(38, ile);
    EXPECT_EQ(21, teksty);
    EXPECT_EQ("Producent skrót", opis);
    EXPECT_FALSE(pole(false, -1));
    EXPECT_TRUE(pole(true, 0));
    EXPECT_EQ("ArtNazwa", nazwa);
    EXPECT_FALSE(pole(true, 1));
}

TEST_P(ListaTowarow, BezBuforaIBezTowarow)
{
    TLista lista(Bufor(), TZwyklaLista()), wgKodow(Bufor(), TZwyklaLista(sposobKod));
    FBufor.reset();
    EXPECT_EQ("- -", TLista::Wiersz(lista, "TowId Nazwa"));
    EXPECT_EQ("", wgKodow.FieldByName("Kod")->GetAsString());
    EXPECT_EQ(0, wgKodow.FieldByName("Stawka")->GetAsExtended());

    TSLVBuforTowarow pusty(nullptr, &Slv);
    double liczba = 1;
    AnsiString tekst = "x", nazwa = "x";
    int id = 0;
    pusty.UstawBiezaceWartosciDlaSortowania(liczba, tekst, id, nazwa, 7, sposobNazwa, false);
    EXPECT_EQ("0  7", ToText(static_cast<int>(liczba)) + " " + tekst + nazwa + " " + ToText(id));
}
