// The goods buffer and its lists with 100,000 goods, each beside the same work done by plain means.
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <sqlite3.h>

#include <chrono>
#include <map>

#include "USlvTRes.h"
#include "odbc_wprost.h"
#include "pamiec_towarow.h"
#include "tollib/TdtTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"
#include "zapytanie.h"

namespace {

// A letter for the group, then its words. A word's place, counted from 0, becomes its Nr, and the
// insert into Towar picks it by a remainder: 64 for S, 33 for P, 20 for F, 17 for M. A group needs
// at least that many words, because the inner joins would otherwise drop goods. "Mleko" stands at
// 0 and "wiejski" at 2, so h = 128 gives both: 128 mod 64 = 0 and 128 / 64 = 2. The list
// benchmarks look for these two words, so they have to stay.
const char* const slowa[][2] = {
    {"S",
     "Mleko Masło Ser Jogurt Kefir Śmietana Twaróg Chleb Bułka Rogal Drożdżówka Sok Woda Napój Lemoniada Herbata Kawa "
     "Kakao Czekolada Cukierki Baton Ciastka Wafle Makaron Ryż Kasza Mąka Cukier Sól Olej Oliwa Ocet Ketchup Musztarda "
     "Majonez Szynka Kiełbasa Parówki Pasztet Śledź Łosoś Tuńczyk Pstrąg Jabłka Gruszki Śliwki Ziemniaki Marchew "
     "Cebula "
     "Czosnek Papryka Pomidor Ogórek Kapusta Sałata Proszek Płyn Mydło Szampon Żel Pasta Krem Papier Świeca Piwo"},
    {"P",
     "świeży naturalny wiejski domowy tradycyjny łagodny ostry słodki gorzki żytni pszenny razowy owocowy waniliowy "
     "truskawkowy jabłkowy miętowy cytrynowy wędzony pieczony gotowany krojony mrożony suszony ekologiczny light maxi "
     "mini premium górski królewski babuni pełnoziarnisty bezglutenowy"},
    {"F", "Łąka Dolina Zdrój Młyn Piekarz Ogród Sad Brzeg Wzgórze Źródło Ćma Żuraw Bocian Sokół Dąb Jesion Klon "
          "Wierzba Świt Zorza"},
    {"M", "100g 150g 200g 250g 400g 500g 1kg 0,33l 0,5l 1l 1,5l 2l 10szt. 6x1,5l 50% 2% 3,2%"},
};

// h scatters the goods' values; the words make up their names.
const char* const dane[] = {
    "insert into Kontrahent (KontrId, Nazwa, Skrot, EMail, Bank, Rezerwa1) select n, concat('Producent ', n, ' sp. z "
    "o.o.'), concat('Prod. ', n), '', '', '' from Liczby where n <= 3000",
    "insert into Artykul (ArtId, ArtNazwa) select n, concat('Artykuł ', h) from Liczby where n <= 31000",
    "insert into Asort (AsId, Nazwa) select n, concat('Asortyment ', h) from Liczby where n <= 1150",
    "insert into Kategoria (KatId, Nazwa) select n, concat('Kategoria ', h) from Liczby where n <= 1300",
    R"(insert into Towar (TowId, AsId, ArtId, JMId, KatId, Producent, Nazwa, Skrot, Kod, TypTowaru, SledzPartii, Stawka, Aktywny,
        CenaEw, CenaDet, CenaHurt, CenaNoc, CenaDod, CenaOtwarta, PoziomCen, Marza, OpcjaMarzy, HurtRabat, OpcjaRabatu, NocNarzut, OpcjaNarzutu,
        BlokCenyZak, BlokCenSp, BlokZmian, BlokDostawcow, IleWZgrzewce, IleWCalosci, TermWazn, PrefPLU, NrDrukarki,
        Indeks1, Indeks2, CKU, Opis1, Opis4, Rezerwa2, Zmiana, KodCN, UkrycNaKasie, StatusZam)
    select L.n, 1001 + mod(h, 150), case when mod(h, 10) < 7 then 1001 + mod(h, 30000) end, 1 + mod(h, 3),
        case when mod(h, 10) < 9 then 1001 + mod(h, 300) end, 1001 + mod(h, 2000),
        concat(S.Tekst, ' ', P.Tekst, ' ', F.Tekst, ' ', M.Tekst), concat(S.Tekst, ' ', P.Tekst), concat('590', 1000000000 + L.n),
        case when mod(h, 33) = 0 then 1 + mod(h, 6) else 0 end, 0, 500 + 1800 * mod(h, 2), case when mod(h, 20) < 17 then 1 else 0 end,
        mod(h, 1000) / 50.0, mod(h, 1000) / 40.0, mod(h, 1000) / 45.0, 0, 0, 0, 0, mod(h, 100) / 100.0, 0, 0.1, 0, 0, 0,
        0, 0, 0, 0, 1 + mod(h, 24), mod(h, 2000) / 1000.0, mod(h, 365), mod(h, 99999), 1,
        concat('10.', mod(h, 99), '.', mod(h, 97)), concat('10.', mod(h, 89)), case when mod(h, 20) = 0 then concat('CKU', L.n) end,
        case when mod(h, 3) = 0 then concat('Opis ', P.Tekst) end, case when mod(h, 5) = 0 then concat('półka ', mod(h, 300)) end,
        '0;5;10;20', '2024-05-06 07:08:09', concat('0', 1000000 + mod(h, 9999)), 0, 0
    from Liczby L join Slowa S on S.Rodzaj = 'S' and S.Nr = mod(h, 64) join Slowa P on P.Rodzaj = 'P' and P.Nr = mod(cast(floor(h / 64) as decimal(9)), 33)
        join Slowa F on F.Rodzaj = 'F' and F.Nr = mod(L.n, 20) join Slowa M on M.Rodzaj = 'M' and M.Nr = mod(L.n, 17))",
    "insert into Notatki (TowId, Kolejnosc, Tekst, KoniecLinii) select n, 142, concat('Regał ', mod(h, 50)), '0' from "
    "Liczby",
    "insert into Notatki (TowId, Kolejnosc, Tekst, KoniecLinii) select n, 154, concat(mod(h, 100), '.5;', mod(h, 90), "
    "';0;0'), '0' from Liczby where mod(h, 2) = 0",
    "insert into Notatki (TowId, Kolejnosc, Tekst, KoniecLinii) select n, 2, concat(mod(h, 100), '.99 2023-11-11'), "
    "'0' from Liczby where mod(h, 3) = 0",
    "insert into Notatki (TowId, Kolejnosc, Tekst, KoniecLinii) select n, 138, '1', '0' from Liczby where mod(h, 5) = "
    "0",
    "insert into TowIntParam (TowId, Znaczenie, Param) select n, 13, mod(h, 50000) from Liczby",
    "insert into TowIntParam (TowId, Znaczenie, Param) select n, 10, 1 from Liczby where mod(h, 11) = 0",
    "insert into Istw (TowId, MagId, StanMag, BlokadaMag) select n, 1, mod(h, 50), 0 from Liczby where mod(h, 10) < 7",
    "insert into Istw (TowId, MagId, StanMag, BlokadaMag) select n, 2, mod(h, 100) / 3.0, 1 from Liczby where mod(h, "
    "10) > 3",
    "insert into KodDod (TowId, Kolejnosc, Kod, Skrot) select n, 0, concat('210', 1000000000 + n), '' from Liczby "
    "where mod(h, 2) = 0",
    "insert into KodDod (TowId, Kolejnosc, Kod, Skrot) select n, 1, concat('211', 1000000000 + n), '' from Liczby "
    "where mod(h, 6) = 0",
};

// A database filled with 100,000 goods, together with its connection and one buffer that several
// benchmarks share.
class TDuzySklep {
public:
    // Builds everything from Liczby: n runs from 1001 to 101000 and serves as TowId, while h
    // drives the values. Nothing is random, so both engines get the same goods. Only Liczby and
    // Slowa are created here; the other tables must exist before the statements of dane run.
    explicit TDuzySklep(TSLVRodzajBazyDanych rodzaj) : Sklep(rodzaj)
    {
        Sklep.ZapiszPolaczenie(Sklep.Nazwa);
        Polacz(Slv, Sklep.Nazwa);
        Slv.WewnUpgradeDowngrade("", nullptr);
        Slv.ExecSQL("create table Liczby (n int primary key, h int)");
        // The multiplier and the prime modulus give each n a different h, and the largest product,
        // 101000 * 7919 = 799,819,000, still fits an int. For n = 1001 the product is 7,926,919
        // and h is 26682. That picks S 58, P 20, F 1 and M 15, so the goods are called "Szampon
        // gotowany Dolina 2%". MariaDB takes the numbers from its sequence tables, PostgreSQL from
        // generate_series.
        Slv.ExecSQL(rodzaj == MYSQL
                        ? "insert into Liczby select seq, mod(seq * 7919, 100003) from seq_1001_to_101000"
                        : "insert into Liczby select i, mod(i * 7919, 100003) from generate_series(1001, 101000) i");
        Slv.ExecSQL("create table Slowa (Rodzaj char(1), Nr int, Tekst varchar(30), primary key (Rodzaj, Nr))");
        // The words go in before dane, whose insert into Towar joins them.
        for (const auto& [grupa, teksty] : slowa) {
            TStringList lista;
            lista.SetDelimiter(' ');
            lista.SetDelimitedText(teksty);
            // Nr starts at 0, as the remainders do.
            for (int i = 0; i < lista.GetCount(); i++)
                WykonajSQL(Slv, "insert into Slowa values ({0}, {1}, {2})", {grupa, i, lista[i]});
        }
        // The ranges in dane fit each other. Producent is 1001 + mod(h, 2000), so 1001 to 3000,
        // just the rows that "n <= 3000" puts into Kontrahent. ArtId, AsId and KatId follow the
        // same pattern with 30000, 150 and 300. Changing a remainder means changing the limit of
        // its table too.
        for (const char* sql : dane)
            Slv.ExecSQL(sql);
        // Gives the planner fresh statistics after the mass inserts; without them the server might
        // choose poor plans for the statements measured later. PostgreSQL refuses vacuum inside a
        // transaction, so this has to run on its own.
        Slv.ExecSQL(rodzaj == MYSQL ? "analyze table Towar, Notatki, Istw, KodDod, TowIntParam, Kontrahent"
                                    : "vacuum analyze");
    }
    // Returns the shop for the engine given as the benchmark's first argument. It is built at the
    // first request and kept until the program ends, so the long filling happens once for each
    // engine, and before the timed loop of whoever asks first.
    static TDuzySklep& Dla(benchmark::State& stan)
    {
        // Constructed before sklepy and so destroyed after it: the shops never outlive these
        // settings.
        static const TWlasneUstawienia ustawienia;
        static std::map<int64_t, std::unique_ptr<TDuzySklep>> sklepy;
        // A new key gets an empty pointer, which the next line takes as "not built yet".
        auto& sklep = sklepy[stan.range(0)];
        if (!sklep)
            sklep = std::make_unique<TDuzySklep>(static_cast<TSLVRodzajBazyDanych>(stan.range(0)));
        return *sklep;
    }
    // Loads the shared buffer at the first call and returns the same one afterwards. Callers ask
    // for it before their loop, so that the loading is not timed.
    TSLVBuforTowarow& Zaladowany()
    {
        if (!FBufor) {
            FBufor = std::make_unique<TSLVBuforTowarow>(nullptr, &Slv);
            FBufor->WczytajWszystko({}, {}, nullptr);
        }
        return *FBufor;
    }

    // The order of the members matters: they are destroyed from the last to the first, so the
    // buffer goes before the connection it points to, and the connection before the database.
    const TProbnaBaza Sklep;
    TSLVBazaDanych Slv{typZaplecze, "7.9.1.0", 0};

private:
    std::unique_ptr<TSLVBuforTowarow> FBufor;
};

// Runs a statement with bound columns and arrays of rows. Nothing is kept.
class TWprost : public TOdbc {
public:
    using TOdbc::TOdbc;
    // Fetches the whole result and returns the number of rows. A statement without a result set,
    // such as "set jit = off", returns 0.
    size_t Czytaj(const std::string& sql)
    {
        const SQLHSTMT polecenie = Polecenie();
        Sprawdz(SQLExecDirect(polecenie, Znaki(sql.c_str()), SQL_NTS));
        SQLSMALLINT kolumn = 0;
        SQLNumResultCols(polecenie, &kolumn);
        // Rows fetched by one call.
        constexpr size_t blok = 100;
        // ODBC keeps the addresses given to SQLBindCol until the last fetch. Growing this outer
        // vector moves the inner ones but not their bytes, so columns bound earlier stay valid.
        std::vector<std::vector<char>> miejsca;
        // One stretch of blok lengths for each column, column i starting at i * blok. It gets its
        // full size at once, because reallocation would spoil the bound addresses.
        std::vector<SQLLEN> dlugosci(blok * static_cast<size_t>(kolumn));
        for (SQLUSMALLINT i = 0; i < kolumn; i++) {
            SQLLEN typ = 0, dlugosc = 0;
            SQLColAttribute(polecenie, i + 1, SQL_DESC_TYPE, nullptr, 0, nullptr, &typ);
            SQLColAttribute(polecenie, i + 1, SQL_DESC_LENGTH, nullptr, 0, nullptr, &dlugosc);
            // SQL_DESC_TYPE gives the general SQL_DATETIME for dates and times alike, hence the
            // comparison with it below. Whatever is neither text nor date is read as a double.
            const bool tekst = typ == SQL_VARCHAR || typ == SQL_CHAR || typ == SQL_LONGVARCHAR || typ == SQL_WVARCHAR ||
                               typ == SQL_WCHAR || typ == SQL_WLONGVARCHAR;
            const SQLSMALLINT jako = tekst ? SQL_C_CHAR : typ == SQL_DATETIME ? SQL_C_TYPE_TIMESTAMP : SQL_C_DOUBLE;
            // Two bytes for each declared character, since Polish letters take two in UTF-8, and
            // one for the closing zero: varchar(40) gets 81. The limits make 513 the widest place,
            // where longer text is cut, and keep a column that declares length 0 at 2 bytes. A
            // timestamp structure fills the 16 bytes; a double needs 8 of them.
            const size_t szerokosc = tekst ? static_cast<size_t>(std::clamp<SQLLEN>(dlugosc * 2, 1, 512)) + 1 : 16;
            miejsca.emplace_back(szerokosc * blok);
            SQLBindCol(polecenie, i + 1, jako, miejsca.back().data(), static_cast<SQLLEN>(szerokosc),
                       &dlugosci[i * blok]);
        }
        // The driver writes here at every fetch, so it must live as long as the fetching does.
        SQLULEN ile = 0;
        size_t razem = 0;
        SQLSetStmtAttr(polecenie, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<SQLPOINTER>(blok), 0);
        SQLSetStmtAttr(polecenie, SQL_ATTR_ROWS_FETCHED_PTR, &ile, 0);
        // The last block may be partly filled, so the driver's count is added and not blok.
        // 100,000 rows take 1000 full fetches and one more that reports no data. Without columns
        // there is no cursor to fetch from.
        while (kolumn > 0 && SQL_SUCCEEDED(SQLFetch(polecenie)))
            razem += ile;
        SQLFreeHandle(SQL_HANDLE_STMT, polecenie);
        return razem;
    }
};

// Each round loads a new buffer, and its destruction at the end of the round is timed as well.
void PelneLadowanie(benchmark::State& stan)
{
    TDuzySklep& sklep = TDuzySklep::Dla(stan);
    for (auto _ : stan) {
        TSLVBuforTowarow bufor(nullptr, &sklep.Slv);
        bufor.WczytajWszystko({}, {}, nullptr);
        if (bufor.IleJestTowarow() < 100'000)
            stan.SkipWithError("missing goods");
    }
}

// The server and driver part of PelneLadowanie: the text is the buffer's own statement, so the
// difference between the two is what the library adds.
void TenSamSelectWprost(benchmark::State& stan)
{
    TDuzySklep& sklep = TDuzySklep::Dla(stan);
    TWprost odbc(sklep.Sklep);
    if (stan.range(0) == POSTGRESQL_8_0)
        odbc.Czytaj("set jit = off");    // as the buffer does
    // Taken once, before the loop, so neither loading the shared buffer nor composing the text is
    // timed.
    const std::string sql = sklep.Zaladowany().TekstSQLTowarow(TSLVBuforTowarow::sqlWszystkie, -1).Utf8();
    for (auto _ : stan)
        if (odbc.Czytaj(sql) < 100'000)
            stan.SkipWithError("missing goods");
}

// Raises the price of exactly 100 goods, a different hundred at each call until 900 calls have
// gone by. TowId from 2000 to 91999 makes 90,000 numbers, and each remainder of 900 occurs 100
// times among them: the first call takes 2701, 3601 and so on to 91801. Zmiana comes from the
// server's clock, so the change carries the server's time and not this machine's.
void ZmienSto(TSLVBazaDanych& slv)
{
    static int ktory = 0;
    slv.ExecSQL("update Towar set CenaDet = CenaDet + 1, Zmiana = " + TdtTools(slv.PobierzCzasSerwera()).ToDBField(10) +
                " where TowId >= 2000 and mod(TowId, 900) = " + ToText(++ktory % 900) + " and TowId < 92000");
}

// After a hundred changes: a first buffer tells the statements, plain calls repeat them, then a second one refreshes.
void Odswiezenie(benchmark::State& stan)
{
    TDuzySklep& sklep = TDuzySklep::Dla(stan);
    TSLVBuforTowarow& bufor = sklep.Zaladowany();
    TWprost odbc(sklep.Sklep);
    // Created before slv connects, so that it can note the statements of pierwszy. The shared
    // buffer works on a connection made earlier.
    TSterownik sterownik;
    TSLVBazaDanych slv(typZaplecze, "7.9.1.0", 0);
    Polacz(slv, sklep.Sklep.Nazwa);
    TSLVBuforTowarow pierwszy(nullptr, &slv);
    pierwszy.WczytajWszystko({}, {}, nullptr);
    // Returns seconds, the unit SetIterationTime expects.
    const auto czas = [](const std::function<void()>& praca) {
        const auto od = std::chrono::steady_clock::now();
        praca();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - od).count();
    };
    double wprost = 0, biblioteka = 0;
    for (auto _ : stan) {
        // Both buffers catch up first, so the refresh measured below covers only the hundred
        // changes of this round.
        pierwszy.WczytajZmiany({}, nullptr);
        bufor.WczytajZmiany({}, nullptr);
        // Time passes between catching up and the change, so the new Zmiana is later than the last
        // refresh. With manual timing the wait is not counted.
        Pause(1100);
        ZmienSto(sklep.Slv);
        // Clears the notes, so that Teksty gives only the statements of the refresh that follows.
        sterownik.Zapomnij();
        pierwszy.WczytajZmiany({}, nullptr);
        // pierwszy has just run the same statements, so neither of the two measured readings is
        // the first to ask the server for these rows.
        wprost += czas([&] {
            for (const AnsiString& sql : sterownik.Teksty())
                odbc.Czytaj(sql.Utf8());
        });
        const double jedno = czas([&] { bufor.WczytajZmiany({}, nullptr); });
        biblioteka += jedno;
        stan.SetIterationTime(jedno);
    }
    // A ratio of the summed times: 0.3 s in the library against 0.2 s of plain calls gives 1.5.
    stan.counters["library/plain"] = biblioteka / wprost;
}

// The question: active foreign goods in stock from 5 zł on whose name holds both words, by category and name.
TSLVWarunkiListyTowarow Pytanie(TList& filtry)
{
    // The result points to filtry, so the caller must keep that list until the last query is done
    // and then empty it with WyczyscFiltry. ListaSerwera and ListaSQLite ask the same in SQL; a
    // change here has to be repeated in both.
    TSLVWarunkiListyTowarow warunki;
    warunki.RodzajeTowarow.fill(true);
    warunki.PokazObce = warunki.Rosnaco = true;
    warunki.TylkoArtId = warunki.WarunekPodlegaMPP = warunki.WarunekMobilnegoMagazyniera = warunki.WarunekCenaOtwarta =
        warunki.WarunekZywnosc = -1;
    warunki.RodzajListy = 1;
    warunki.SposobSortowania = sposobKategoria;
    TSLVFiltrKontekstowy* const tekst = TSLVFiltrKontekstowy::DodajFiltr(&filtry, nullptr, nullptr, nullptr);
    tekst->PolaTekstowe.DodajDostepne("Nazwa", true, "", "");
    // Two fragments parted by a space, matching the two "like" conditions of the SQL versions.
    tekst->FiltrowanieTekstu.UstawSekwencje("mleko wiejsk", false);
    TSLVFiltrKontekstowy* const cena = TSLVFiltrKontekstowy::DodajFiltr(&filtry, nullptr, nullptr, nullptr);
    cena->Typ = filtrLiczb;
    cena->PolaLiczbowe.DodajDostepne("CenaDet", true, "", "");
    cena->FiltrowanieLiczb.Warunek1 = warunekWiekszeRowne;
    // Prices are filled in as mod(h, 1000) / 40, so 5 is reached from a remainder of 200 and about
    // four fifths of the goods pass.
    cena->FiltrowanieLiczb.Wartosc1 = 5;
    warunki.FiltryKontekstowe = &filtry;
    return warunki;
}

// Times opening the list from the loaded buffer and reading its first 50 rows, about what a screen
// shows.
void Lista(benchmark::State& stan)
{
    TSLVBuforTowarow& bufor = TDuzySklep::Dla(stan).Zaladowany();
    TList filtry;
    const TSLVWarunkiListyTowarow warunki = Pytanie(filtry);
    int ile = 0;
    for (auto _ : stan) {
        TKMQuery lista;
        // The buffer itself serves as the query's link, so the list is made from its goods and not
        // by a statement written here.
        lista.SetLink(&bufor);
        // Only the address is handed over, so warunki must stay alive while the query is open.
        lista.GetParams().Add("Warunki")->SetAsPointer(&warunki);
        lista.Open();
        for (int i = 0; i < 50 && !lista.GetEnd(); i++, lista.Next())
            for (const char* pole : {"TowId", "Nazwa", "Kod", "CenaDet"})
                benchmark::DoNotOptimize(lista.FieldByName(pole)->GetAsString());
        // The length of the whole list, not of the 50 rows read.
        ile = lista.GetCount();
    }
    stan.counters["rows"] = ile;
    // Only after the loop, as each query reaches these filters through warunki.
    TSLVFiltrKontekstowy::WyczyscFiltry(&filtry);
}

// The same question put to the server, with all the rows fetched and not only the first 50.
void ListaSerwera(benchmark::State& stan)
{
    TWprost odbc(TDuzySklep::Dla(stan).Sklep);
    // PostgreSQL's like tells upper from lower case, so it needs ilike for "mleko" to find
    // "Mleko".
    const std::string like = stan.range(0) == MYSQL ? "like" : "ilike";
    // Types 2 and 3 pass without stock. For the others the sum over no rows is null, and null > 0
    // is not true, so goods without any row in Istw would drop out. Parameter 10 with a value
    // other than 0 excludes goods; the filling sets it where mod(h, 11) = 0.
    const std::string sql = "select T.TowId, T.Nazwa, T.Kod, T.CenaDet from Towar T left join Kategoria K on K.KatId = "
                            "T.KatId where T.Aktywny <> 0 "
                            "and (T.TypTowaru in (2, 3) or (select sum(StanMag - BlokadaMag) from Istw where TowId = "
                            "T.TowId) > 0) and T.CenaDet >= 5 "
                            "and not exists (select 1 from TowIntParam where TowId = T.TowId and Znaczenie = 10 and "
                            "Param <> 0) and T.Nazwa " +
                            like + " '%mleko%' and T.Nazwa " + like + " '%wiejsk%' order by K.Nazwa, T.Nazwa";
    size_t ile = 0;
    for (auto _ : stan)
        ile = odbc.Czytaj(sql);
    stan.counters["rows"] = static_cast<double>(ile);
}

// The same question put to SQLite in memory. The table is copied from the shared buffer before the
// loop, so only the query is timed.
void ListaSQLite(benchmark::State& stan)
{
    TDuzySklep& sklep = TDuzySklep::Dla(stan);
    sqlite3* baza = nullptr;
    sqlite3_open(":memory:", &baza);
    // The closing "begin" puts all the inserts into one transaction, committed after the copying.
    sqlite3_exec(baza,
                 "create table T (TowId integer primary key, Kategoria text, Nazwa text, Kod text, Aktywny int, Typ "
                 "int, CenaDet real, Stan real, Wlasny int); begin",
                 nullptr, nullptr, nullptr);
    sqlite3_stmt* polecenie = nullptr;
    sqlite3_prepare_v2(baza, "insert into T values (?, ?, ?, ?, ?, ?, ?, ?, ?)", -1, &polecenie, nullptr);
    TSLVBuforTowarow& bufor = sklep.Zaladowany();
    // Each successful call locks the buffer on one of the goods and sets towId; the fields are
    // read under that lock, and Odblokuj at the end of the body releases it. The loop ends when
    // there are no more goods.
    for (int i = 0, towId = 0; bufor.ZablokujNaKolejnymTowarze(i, towId); i++) {
        const auto tekst = [&](int nr, const TMField* pole) {
            // SQLITE_TRANSIENT makes SQLite copy the text at once, which is needed because the
            // string from Utf8() is gone after this statement.
            sqlite3_bind_text(polecenie, nr, pole->GetAsString().Utf8().c_str(), -1, SQLITE_TRANSIENT);
        };
        const auto pole = [&](const char* nazwa) { return bufor.FUQTowary->FieldByName(nazwa); };
        sqlite3_bind_int(polecenie, 1, towId);
        tekst(2, bufor.QKategoria->FieldByName("Kategoria"));
        tekst(3, pole("Nazwa"));
        tekst(4, pole("Kod"));
        sqlite3_bind_int(polecenie, 5, pole("Aktywny")->GetAsInteger());
        sqlite3_bind_int(polecenie, 6, pole("TypTowaru")->GetAsInteger());
        sqlite3_bind_double(polecenie, 7, pole("CenaDet")->GetAsFloat());
        sqlite3_bind_double(polecenie, 8, pole("IloscZBlokada")->GetAsFloat());
        sqlite3_bind_int(polecenie, 9, pole("Wlasny")->GetAsInteger());
        sqlite3_step(polecenie);
        // A statement that has been stepped must be reset before it accepts the values of the next
        // goods.
        sqlite3_reset(polecenie);
        bufor.Odblokuj();
    }
    // The pointer is used again for the query below, so the insert has to be finalized first.
    sqlite3_finalize(polecenie);
    sqlite3_exec(baza, "commit; analyze", nullptr, nullptr, nullptr);
    sqlite3_prepare_v2(baza,
                       "select TowId, Nazwa, Kod, CenaDet from T where Aktywny <> 0 and (Typ in (2, 3) or Stan > 0) "
                       "and Wlasny = 0 and CenaDet >= 5 "
                       "and Nazwa like '%mleko%' and Nazwa like '%wiejsk%' order by Kategoria, Nazwa",
                       -1, &polecenie, nullptr);
    int ile = 0;
    for (auto _ : stan) {
        ile = 0;
        // No index gives this order, so SQLite filters and sorts everything before the first row;
        // stopping at 50 spares only the reading of the rest.
        while (ile < 50 && sqlite3_step(polecenie) == SQLITE_ROW)
            for (int i = (ile++, 0); i < 4; i++)
                benchmark::DoNotOptimize(sqlite3_column_text(polecenie, i));
        // Rewinds the query, so that the next round runs it from the beginning.
        sqlite3_reset(polecenie);
    }
    stan.counters["rows read"] = ile;
    sqlite3_finalize(polecenie);
    sqlite3_close(baza);
}

// Four bytes for an integer, eight for a number or date, one for each character; of the goods and of their codes.
void Pamiec(benchmark::State& stan)
{
    TDuzySklep& sklep = TDuzySklep::Dla(stan);
    // An earlier loading keeps allocations made only once out of the difference measured below.
    sklep.Zaladowany();
    // Bytes in use on the heap plus the large blocks that malloc maps separately.
    const auto zajete = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    size_t pamiec = 0, wartosci = 0;
    for (auto _ : stan) {
        malloc_trim(0);
        const size_t przed = zajete();
        TSLVBuforTowarow bufor(nullptr, &sklep.Slv);
        bufor.WczytajWszystko({}, {}, nullptr);
        pamiec = zajete() - przed;
        // wartosci adds up over the rounds while pamiec keeps the last one, so the ratio holds for
        // the single iteration this benchmark is registered with.
        for (const TMColumn& kolumna : *bufor.FUQTowary->GetRows())
            for (size_t i = 0; i < kolumna.GetCount(); i++)
                wartosci += kolumna.GetType() == ftText      ? kolumna.GetText(i).size()
                            : kolumna.GetType() == ftInteger ? 4
                                                             : 8;
        // Four bytes stand for the goods' number beside each additional code.
        for (TZapytanie kody(sklep.Slv, "select Kod from KodDod"); !kody.GetEnd(); kody.Next())
            wartosci += 4 + static_cast<size_t>(kody.GetFields(0)->GetAsString().Length());
    }
    stan.counters["held/values"] = static_cast<double>(pamiec) / static_cast<double>(wartosci);
    stan.counters["bytes a goods"] = static_cast<double>(pamiec) / 100'000;
}

// Registers a benchmark for both engines; the argument is what TDuzySklep::Dla reads with
// range(0). The number of rounds is fixed, because a single one can be long.
void Mierz(const char* nazwa, void (*praca)(benchmark::State&), int powtorzen)
{
    benchmark::RegisterBenchmark(nazwa, praca)
        ->Arg(POSTGRESQL_8_0)
        ->Arg(MYSQL)
        ->Iterations(powtorzen)
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime();
}

// The variable exists only for its initializer, which registers the benchmarks before main starts.
const int zarejestrowane = [] {
    Mierz("PelneLadowanie", PelneLadowanie, 5);
    Mierz("TenSamSelectWprost", TenSamSelectWprost, 5);
    // Registered apart from the others, because it reports its own time and needs UseManualTime.
    benchmark::RegisterBenchmark("Odswiezenie", Odswiezenie)
        ->Arg(POSTGRESQL_8_0)
        ->Arg(MYSQL)
        ->Iterations(15)
        ->Unit(benchmark::kMillisecond)
        ->UseManualTime();
    Mierz("Lista", Lista, 100);
    Mierz("ListaSQLite", ListaSQLite, 30);
    Mierz("ListaSerwera", ListaSerwera, 10);
    Mierz("Pamiec", Pamiec, 1);
    return 0;
}();

}    // namespace

BENCHMARK_MAIN();
