#include "USlvSt73.h"

#include <utility>
#include <vector>

#include "polecenie_sql.h"
#include "silniki.h"
#include "tollib/TxTools.h"

namespace {

struct TTyp {
    const char* szukany;      // with an open parenthesis at its end it goes on to the closed one
    const char* wTabeli;      // replaces the whole type of a new table's column
    const char* wKolumnie;    // replaces only what was found, in an added column
};

// Everything in which the engines differ here.
struct TJezyk {
    const char* przedNazwa = "";
    const char* poNazwie = "";
    const char* schematTabeli = "";
    const char* typIdentity = nullptr;    // null: the engine knows the word
    const char* atrybutyIdentity = nullptr;
    std::vector<TTyp> typy;    // the first that fits decides
    const char* koniecKluczaObcego = "";
    const char* indeks;    // 0 index, 1 table, 2 columns
    bool grupyPlikow = false;
    bool podobneTeksty = false;    // texts that look alike are equal, unless their column is binary
};

constexpr char indeksWSysindex[] =
    R"(if not exists (select 1 from sysindex where index_name = '{0}')
create index {0} on {1} ({2}))";
constexpr char indeksWSysindexes[] =
    R"(if not exists (select 1 from sysindexes where name = '{0}')
create index {0} on {1} ({2}))";
constexpr char indeksWPgClass[] = R"(DO $$
BEGIN
IF NOT EXISTS (
SELECT 1
FROM   pg_class c
JOIN   pg_namespace n ON n.oid = c.relnamespace
WHERE  c.relname ilike '{0}'
AND    n.nspname = 'public'
) THEN create index {0} on {1} ({2});
END IF;
END$$)";

const TJezyk& JezykBazy(TSLVRodzajBazyDanych rodzaj)
{
    static const TJezyk sqlAnywhere{.indeks = indeksWSysindex};
    static const TJezyk sqlServer{
        .przedNazwa = "[",
        .poNazwie = "]",
        .schematTabeli = "dbo.",
        .indeks = indeksWSysindexes,
        .grupyPlikow = true,
    };
    static const TJezyk postgres{
        .typIdentity = "SERIAL",
        .atrybutyIdentity = "UNIQUE",
        // clang-format off
        .typy = {{"numeric(9)",     "integer",   "integer"},
                 {"datetime",       "timestamp", "timestamp"},
                 {"varbinary(",     "BYTEA",     "BYTEA"},
                 {"varbinary",      "BYTEA",     "BYTEA"},
                 {"varchar(max)",   "VARCHAR",   "VARCHAR"}},
        // clang-format on
        .koniecKluczaObcego = "\r\non delete restrict on update restrict",
        .indeks = indeksWPgClass,
    };
    static const TJezyk mariaDB{
        .przedNazwa = "`",
        .poNazwie = "`",
        .typIdentity = "int",
        .atrybutyIdentity = "not null auto_increment",
        // clang-format off
        .typy = {{"numeric(9)",     "int",            "int"},
                 {"varbinary(max)", "LONGBLOB",       "LONGBLOB"},
                 {"varchar(max)",   "VARCHAR(21844)", "LONGTEXT"}},
        // clang-format on
        .indeks = "create index if not exists {0} on {1} ({2})",
        .podobneTeksty = true,
    };
    static const TJezyk nieznany{.indeks = indeksWSysindexes};

    switch (rodzaj) {
    case SYBASESQLANY:
    case SYBASEASEANY:
    case SYBASE_ASE:
        return sqlAnywhere;
    case MSSQLSERVER:
        return sqlServer;
    case POSTGRESQL_8_0:
        return postgres;
    case MYSQL:
        return mariaDB;
    }
    return nieznany;
}

AnsiString Nazwa(const TJezyk& jezyk, const AnsiString& nazwa) { return jezyk.przedNazwa + nazwa + jezyk.poNazwie; }

AnsiString GrupaPlikow(const TJezyk& jezyk, const AnsiString& grupa)
{
    return jezyk.grupyPlikow && !grupa.IsEmpty() ? "\r\nON " + grupa : AnsiString();
}

// Takes a text apart from its beginning to its end.
class TCzytnik {
public:
    explicit TCzytnik(const AnsiString& tekst) : FTekst(tekst), FDlugosc(tekst.Length()) {}

    bool CzyKoniec() const { return FMiejsce == FDlugosc; }
    void Pomin(const char* znaki) { FMiejsce = LubKoniec(FTekst.FindAnyOtherChar(znaki, FMiejsce)); }
    AnsiString WezDo(const char* znaki)
    {
        const int od = std::exchange(FMiejsce, LubKoniec(FTekst.FindAnyChar(znaki, FMiejsce)));
        return FTekst.ExtractFrom(od, FMiejsce - od);
    }

private:
    int LubKoniec(int miejsce) const { return miejsce < 0 ? FDlugosc : miejsce; }

    const TxTools FTekst;
    const int FDlugosc;
    int FMiejsce = 0;
};

const char blanki[] = " \t";
const char odstepy[] = " \t,";

AnsiString Kolumna(const TJezyk& jezyk, const AnsiString& nazwa, AnsiString typ, AnsiString atrybuty)
{
    if (jezyk.typIdentity && FindText(atrybuty, "identity") >= 0) {
        typ = jezyk.typIdentity;
        atrybuty = jezyk.atrybutyIdentity;
    } else {
        for (const TTyp& zamiana : jezyk.typy)
            if (FindText(typ, zamiana.szukany) >= 0) {
                typ = zamiana.wTabeli;
                break;
            }
    }
    if (!jezyk.podobneTeksty && FindText(typ, "varchar") >= 0)    // "long binary" is a type
        atrybuty = ReplaceFirst(atrybuty, "binary ", "");
    return "  " + Nazwa(jezyk, nazwa) + " " + typ + " " + atrybuty;
}

// A comma inside a type, as in decimal(15,4), belongs to it; the next one ends the column.
AnsiString Kolumny(const TJezyk& jezyk, const AnsiString& tekst)
{
    AnsiString wynik;
    TCzytnik czytnik(Replace(Replace(tekst, "\r", " "), "\n", " "));
    czytnik.Pomin(odstepy);
    while (!czytnik.CzyKoniec()) {
        const AnsiString nazwa = czytnik.WezDo(blanki);
        czytnik.Pomin(blanki);
        const AnsiString typ = czytnik.WezDo(blanki);
        czytnik.Pomin(blanki);
        const AnsiString atrybuty = czytnik.WezDo(",");
        czytnik.Pomin(odstepy);
        wynik += Kolumna(jezyk, nazwa, typ, atrybuty) + (czytnik.CzyKoniec() ? "" : ",\r\n");
    }
    return wynik;
}

AnsiString KolumnyKlucza(const TJezyk& jezyk, const AnsiString& tekst)
{
    AnsiString wynik;
    TCzytnik czytnik(tekst);
    for (czytnik.Pomin(odstepy); !czytnik.CzyKoniec(); czytnik.Pomin(odstepy))
        wynik += (wynik.IsEmpty() ? "" : ", ") + Nazwa(jezyk, czytnik.WezDo(odstepy));
    return wynik;
}

AnsiString Definicja(const TJezyk& jezyk, const AnsiString& definicja)
{
    if (jezyk.typIdentity && FindText(definicja, "identity") >= 0)
        return AnsiString(jezyk.typIdentity) + " " + jezyk.atrybutyIdentity;
    for (const TTyp& zamiana : jezyk.typy)
        if (const int od = FindText(definicja, zamiana.szukany); od >= 0) {
            const AnsiString szukany = zamiana.szukany, reszta = definicja.Substring(od + szukany.Length());
            const bool zDlugoscia = szukany[szukany.Length() - 1] == '(';
            return definicja.Substring(0, od) + zamiana.wKolumnie +
                   (zDlugoscia ? reszta.Substring(reszta.Find(")") + 1) : reszta);
        }
    return definicja;
}

}    // namespace

AnsiString TStruktura::UtworzTabeleSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& kolumny,
                                       const AnsiString& klucz, const AnsiString& kolumnyKlucza,
                                       const AnsiString& grupaPlikow)
{
    const TJezyk& jezyk = JezykBazy(rodzaj);
    AnsiString sql = AnsiString("create table ") + jezyk.schematTabeli + Nazwa(jezyk, tabela) + "\r\n(\r\n" +
                     Kolumny(jezyk, kolumny);
    if (!klucz.IsEmpty())
        sql += ",\r\n  constraint " + klucz + " primary key (" + KolumnyKlucza(jezyk, kolumnyKlucza) + ")";
    return sql + "\r\n)" + GrupaPlikow(jezyk, grupaPlikow);
}

AnsiString TStruktura::AlterTableSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& kolumna,
                                     const AnsiString& definicja)
{
    const TJezyk& jezyk = JezykBazy(rodzaj);
    return "alter table " + Nazwa(jezyk, tabela) + " add " + Nazwa(jezyk, Trim(kolumna)) + " " +
           Definicja(jezyk, definicja);
}

AnsiString TStruktura::UtworzFKSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& klucz,
                                   const AnsiString& kolumny, const AnsiString& tabelaObca,
                                   const AnsiString& kolumnyObce)
{
    const TJezyk& jezyk = JezykBazy(rodzaj);
    return "alter table " + Nazwa(jezyk, tabela) + "\r\n add constraint " + klucz + " foreign key (" + kolumny +
           ")\r\n   references " + tabelaObca + " (" + kolumnyObce + ")" + jezyk.koniecKluczaObcego;
}

AnsiString TStruktura::UtworzIndexSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& indeks, const AnsiString& tabela,
                                      const AnsiString& kolumny, const AnsiString& grupaPlikow)
{
    const TJezyk& jezyk = JezykBazy(rodzaj);
    const AnsiString sql = WstawDoSQL(jezyk.indeks, {indeks, tabela, kolumny});
    return Replace(sql, "\n", "\r\n") + GrupaPlikow(jezyk, grupaPlikow);
}
