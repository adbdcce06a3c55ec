#include "sklep_przykladowy.h"

#include <algorithm>
#include <fstream>
#include <string>

#include "USlvSt73.h"
#include "rtl/Exceptions.h"
#include "tollib/TxTools.h"

namespace {

struct TLinia {
    AnsiString tekst;
    bool czyNaglowek;    // begins at the margin
};

// Without comments and empty lines.
std::vector<TLinia> Linie(const char* plik)
{
    std::ifstream strumien(std::string(FOLDER_DANYCH "/") + plik);
    if (!strumien)
        throw EFile(AnsiString("Brak pliku ") + plik);
    std::vector<TLinia> linie;
    for (std::string linia; std::getline(strumien, linia);) {
        const AnsiString tekst = Trim(AnsiString(linia));
        if (!tekst.IsEmpty() && tekst[0] != '#')
            linie.push_back({tekst, linia[0] != ' '});
    }
    return linie;
}

struct TKluczObcy {
    AnsiString kolumny, tabela;
};

struct TTabela {
    AnsiString nazwa, kolumny, klucz;
    std::vector<TKluczObcy> kluczeObce;
    std::vector<AnsiString> indeksy;

    void Dodaj(const AnsiString& linia);
};

void TTabela::Dodaj(const AnsiString& linia)
{
    const AnsiString slowo = TxTools(linia).SelectWord(0, ' ');
    const AnsiString reszta = Trim(linia.Substring(slowo.Length()));
    if (slowo == "key") {
        klucz = reszta;
    } else if (slowo == "index") {
        indeksy.push_back(reszta);
    } else if (slowo == "refers") {
        const int to = reszta.Find(" to ");
        kluczeObce.push_back({reszta.Substring(0, to), reszta.Substring(to + 4)});
    } else {
        kolumny += linia + ",";
    }
}

std::vector<TTabela> WczytajTabele()
{
    std::vector<TTabela> tabele;
    for (const TLinia& linia : Linie("tabele.txt"))
        if (linia.czyNaglowek)
            tabele.push_back({.nazwa = linia.tekst});
        else
            tabele.back().Dodaj(linia.tekst);
    return tabele;
}

const TTabela& Znajdz(const std::vector<TTabela>& tabele, const AnsiString& nazwa)
{
    return *std::find_if(tabele.begin(), tabele.end(), [&](const TTabela& t) { return t.nazwa == nazwa; });
}

// Rows of one table: "Table (columns; column = value of all rows, ...)", then the rows.
class TBlok {
public:
    explicit TBlok(const AnsiString& naglowek);
    void Dodaj(const AnsiString& linia);

    AnsiString Tabela;
    AnsiString Insert() const { return "insert into " + Tabela + " (" + FKolumny + ") values\r\n" + FWiersze; }

private:
    AnsiString FKolumny, FStaleWartosci, FWiersze;
};

TBlok::TBlok(const AnsiString& naglowek)
{
    const int nawias = naglowek.Find("("), koniec = naglowek.Length() - 1;
    const int srednik = naglowek.Find(";");
    const int koniecKolumn = srednik < 0 ? koniec : srednik;
    Tabela = Trim(naglowek.Substring(0, nawias));
    FKolumny = naglowek.Substring(nawias + 1, koniecKolumn - nawias - 1);

    TStringList stale;
    TxTools(naglowek.Substring(koniecKolumn + 1, koniec - koniecKolumn - 1)).ParseLineFields(stale, ',');
    for (int i = 0; i < stale.GetCount(); i++) {
        FKolumny += ", " + Trim(stale.GetName(i));
        FStaleWartosci += ", " + Trim(stale.GetValue(i));
    }
}

void TBlok::Dodaj(const AnsiString& linia)
{
    TStringList wiersze;
    TxTools(linia).ParseLineFields(wiersze, '|');
    for (const AnsiString& wiersz : wiersze)
        FWiersze += (FWiersze.IsEmpty() ? "(" : ",\r\n(") + Trim(wiersz) + FStaleWartosci + ")";
}

// Ids given from outside do not move the sequences that give the next ones.
constexpr char sekwencjePostgres[] = R"(do $$
declare k record;
begin
    for k in select table_name, column_name from information_schema.columns where column_default like 'nextval%' loop
        execute format('select setval(pg_get_serial_sequence(%1$L, %2$L), max(%2$I)) from %1$I', k.table_name, k.column_name);
    end loop;
end$$)";

std::vector<AnsiString> PoleceniaWierszy(TSLVRodzajBazyDanych rodzaj, const char* plik)
{
    std::vector<TBlok> bloki;
    for (const TLinia& linia : Linie(plik))
        if (linia.czyNaglowek)
            bloki.emplace_back(linia.tekst);
        else
            bloki.back().Dodaj(linia.tekst);

    std::vector<AnsiString> polecenia;
    for (const TBlok& blok : bloki)
        polecenia.push_back(blok.Insert());
    if (rodzaj == POSTGRESQL_8_0)
        polecenia.push_back(sekwencjePostgres);
    return polecenia;
}

}    // namespace

std::vector<AnsiString> SklepPrzykladowy::Tabele(TSLVRodzajBazyDanych rodzaj)
{
    const std::vector<TTabela> tabele = WczytajTabele();
    std::vector<AnsiString> polecenia;
    if (rodzaj == MYSQL)
        polecenia.push_back("set foreign_key_checks = 0");    // else each foreign key copies its table
    for (const TTabela& t : tabele) {
        polecenia.push_back(TStruktura::UtworzTabeleSQL(rodzaj, t.nazwa, t.kolumny,
                                                        t.klucz.IsEmpty() ? "" : "PK_" + t.nazwa, t.klucz, ""));
        int numer = 0;
        for (const TKluczObcy& k : t.kluczeObce)
            polecenia.push_back(TStruktura::UtworzFKSQL(rodzaj, t.nazwa, "Ref_" + t.nazwa + "_" + ToText(++numer),
                                                        k.kolumny, k.tabela, Znajdz(tabele, k.tabela).klucz));
        numer = 0;
        for (const AnsiString& kolumny : t.indeksy)
            polecenia.push_back(
                TStruktura::UtworzIndexSQL(rodzaj, "idx_" + t.nazwa + "_" + ToText(++numer), t.nazwa, kolumny, ""));
    }
    return polecenia;
}

std::vector<AnsiString> SklepPrzykladowy::Wiersze(TSLVRodzajBazyDanych rodzaj)
{
    return PoleceniaWierszy(rodzaj, "wiersze.txt");
}

std::vector<AnsiString> SklepPrzykladowy::WierszePoUpgradzie(TSLVRodzajBazyDanych rodzaj)
{
    return PoleceniaWierszy(rodzaj, "wiersze_po_upgradzie.txt");
}
