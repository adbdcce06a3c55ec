#include "krok.h"

#include <algorithm>

#include "USlvSt73.h"
#include "transakcja.h"

namespace {

// Up to this step the upgrade was written for SQL Server's words alone, with the owner in front of a new table.
constexpr int ostatniKrokSlowamiSQLServera = 1218;

bool JestKolumna(TSLVBazaDanych& baza, const char* tabela, const char* kolumna)
{
    return baza.SprawdzCzyJestKolumnaONazwieWTabeliONazwie(kolumna, tabela, "1 = 0");
}

std::vector<AnsiString> Slowa(const AnsiString& tekst)
{
    std::vector<AnsiString> slowa;
    TStringList lista;
    lista.SetDelimiter(',');
    lista.SetDelimitedText(tekst);
    for (int i = 0; i < lista.GetCount(); ++i)
        if (!lista[i].IsEmpty())
            slowa.push_back(lista[i]);
    return slowa;
}

bool Zawiera(const AnsiString& lista, const AnsiString& slowo)
{
    const std::vector<AnsiString> slowa = Slowa(lista);
    return std::ranges::find(slowa, slowo) != slowa.end();
}

bool ZawieraWszystkie(const AnsiString& lista, const AnsiString& szukane)
{
    return std::ranges::all_of(Slowa(szukane), [&](const AnsiString& slowo) { return Zawiera(lista, slowo); });
}

// The rows of `tabela` whose columns equal those of the current row of `inna`.
AnsiString TeSame(const AnsiString& tabela, const AnsiString& kolumny, const AnsiString& inna, const AnsiString& inne)
{
    AnsiString sql = "select * from " + tabela + " where ";
    const std::vector<AnsiString> lewe = Slowa(kolumny), prawe = Slowa(inne);
    for (size_t i = 0; i < lewe.size(); ++i)
        sql += (i ? " and " : "") + lewe[i] + " = " + inna + "." + prawe[i];
    return sql;
}

// Copies the rows whose key is not there yet.
AnsiString Kopiowanie(const Przebudowa& p, const AnsiString& z, const AnsiString& dokad)
{
    return "insert into " + dokad + " (" + p.kolumny + ")\r\nselect " + p.kolumny + "\r\nfrom " + z +
           "\r\nwhere not exists (" + TeSame(dokad, p.kolumnyKlucza, z, p.kolumnyKlucza) + ")\r\n";
}

// The columns of the holding table: those of the new table that both layouts share, without their defaults.
AnsiString KolumnySchowka(const Przebudowa& p)
{
    AnsiString wynik;
    TStringList linie;
    linie.SetText(p.nowa.kolumny);
    for (int i = 0; i < linie.GetCount(); ++i) {
        const std::vector<AnsiString> slowa = Slowa(linie[i]);
        if (slowa.empty() || !Zawiera(p.kolumny, slowa[0]))
            continue;
        const int domyslna = linie[i].Find(" default ");
        wynik += (domyslna < 0 ? linie[i] : linie[i].Substring(0, domyslna)) + ",";
    }
    return wynik;
}

const char* KolumnyObce(const KluczObcy& k) { return k.doKolumn ? k.doKolumn : k.kolumny; }

class TWykonanie {
public:
    TWykonanie(TSLVBazaDanych& baza, int modId)
        : FBaza(baza), FDoslownie(modId <= ostatniKrokSlowamiSQLServera && ZnaSlowaSQLServera(baza)),
          FRodzaj(FDoslownie ? SYBASESQLANY : baza.FRodzajBazyDanych)
    {
    }

    void Wykonaj(const Czynnosci& czynnosci)
    {
        for (const Czynnosc& czynnosc : czynnosci)
            std::visit([this](const auto& c) { Wykonaj(c); }, czynnosc);
    }

private:
    void Wykonaj(const Tabela& t)
    {
        if (!FBaza.SprawdzCzyJestTabelaONazwie(t.nazwa))
            Utworz(t);
    }

    void Utworz(const Tabela& t)
    {
        FBaza.ExecSQL(TStruktura::UtworzTabeleSQL(FRodzaj, (FDoslownie ? "dbo." : "") + AnsiString(t.nazwa), t.kolumny,
                                                  t.klucz, t.kolumnyKlucza, FGrupaPlikow));
        WykonajNa(t.nazwa, t.dalej);
    }

    void Wykonaj(const Kolumna& k)
    {
        if (JestKolumna(FBaza, k.tabela, k.kolumna))
            return;
        FBaza.ExecSQL(TStruktura::AlterTableSQL(FRodzaj, k.tabela, k.kolumna, k.definicja));
        WykonajNa(k.tabela, k.dalej);
    }

    void WykonajNa(const char* tabela, const Czynnosci& dalej)
    {
        const char* const otaczajaca = std::exchange(FTabela, tabela);
        Wykonaj(dalej);
        FTabela = otaczajaca;
    }

    void Wykonaj(const KluczObcy& k)
    {
        FBaza.ExecSQL(TStruktura::UtworzFKSQL(FRodzaj, FTabela, k.nazwa, k.kolumny, k.doTabeli, KolumnyObce(k)));
    }

    void Wykonaj(const Indeks& i)
    {
        if (i.tabela || !FDoslownie)
            FBaza.ExecSQL(TStruktura::UtworzIndexSQL(FBaza.FRodzajBazyDanych, i.nazwa, i.tabela ? i.tabela : FTabela,
                                                     i.kolumny, FGrupaPlikow));
        else
            FBaza.ExecSQL(AnsiString("create index ") + i.nazwa + " on " + FTabela + " (" + i.kolumny + ")");
    }

    void Wykonaj(const Sql& s)
    {
        const char* wlasny = FBaza.FRodzajBazyDanych == POSTGRESQL_8_0 ? s.postgres
                             : FBaza.FRodzajBazyDanych == MYSQL        ? s.maria
                                                                       : nullptr;
        FBaza.ExecSQL(wlasny ? wlasny : s.tekst);
    }

    void Wykonaj(const Szerokosc& s)
    {
        TStruktura::ZmienRozmiarKolumnyVarchar(FBaza.FLinkGlowny.get(), FBaza.FRodzajBazyDanych, s.kolumna, s.tabela,
                                               s.znaki, s.notNull);
    }

    void Wykonaj(const Przebudowa& p)
    {
        const bool jest = FBaza.SprawdzCzyJestTabelaONazwie(p.nowa.nazwa);
        const bool stara = jest && CzyStaraPostac(p);
        if (stara)
            Schowaj(p);
        if (!jest || stara)
            Utworz(p.nowa);
        Przywroc(p);
    }

    bool CzyStaraPostac(const Przebudowa& p)
    {
        return p.staryTyp ? FBaza.SprawdzCzyTypPolaKolumnyWTabeliSieZgadza(p.kolumna, p.nowa.nazwa, p.staryTyp)
                          : !JestKolumna(FBaza, p.nowa.nazwa, p.kolumna);
    }

    void Schowaj(const Przebudowa& p)
    {
        const std::string kolumny = KolumnySchowka(p).Utf8();
        Wykonaj(Tabela(p.schowek, kolumny.c_str(), p.klucz, p.kolumnyKlucza));
        FBaza.ExecSQL(Kopiowanie(p, p.nowa.nazwa, p.schowek));
        Usun(p.nowa.nazwa);
    }

    // Rows whose document, receipt or rule is gone stay behind: they would break the new table's keys.
    void Przywroc(const Przebudowa& p)
    {
        if (!FBaza.SprawdzCzyJestTabelaONazwie(p.schowek))
            return;
        AnsiString sql = Kopiowanie(p, p.schowek, p.nowa.nazwa);
        for (const Czynnosc& czynnosc : p.nowa.dalej)
            if (const auto* k = std::get_if<KluczObcy>(&czynnosc);
                k && ZawieraWszystkie(p.nowa.kolumnyKlucza, k->kolumny))
                sql += "and exists (" + TeSame(k->doTabeli, KolumnyObce(*k), p.schowek, k->kolumny) + ")\r\n";
        FBaza.ExecSQL(sql);
        Usun(p.schowek);
    }

    void Usun(const AnsiString& tabela)
    {
        FBaza.ExecSQL("delete from " + tabela);
        FBaza.ExecSQL("drop table " + tabela);
    }

    void Wykonaj(const Gdy& g)
    {
        if (g.warunek(FBaza))
            Wykonaj(g.dalej);
    }

    void Wykonaj(const WTransakcji& t)
    {
        TTransakcja transakcja(FBaza, TTransakcja::WlasnaAlboOtwarta);
        Wykonaj(t.dalej);
        transakcja.Koniec();
    }

    void Wykonaj(const WGrupiePlikow& g)
    {
        FGrupaPlikow = g.grupa;
        Wykonaj(g.dalej);
        FGrupaPlikow = "";
    }

    void Wykonaj(const Funkcja& f) { f.funkcja(FBaza); }

    TSLVBazaDanych& FBaza;
    const bool FDoslownie;
    const TSLVRodzajBazyDanych FRodzaj;    // whose words a new table or column is written in
    const char* FTabela = "";              // on which keys and indexes are made
    const char* FGrupaPlikow = "";
};

}    // namespace

std::function<bool(TSLVBazaDanych&)> kroki::BrakKolumny(const char* tabela, const char* kolumna)
{
    return [=](TSLVBazaDanych& baza) { return !JestKolumna(baza, tabela, kolumna); };
}

bool kroki::ZnaSlowaSQLServera(const TSLVBazaDanych& baza)
{
    return baza.FRodzajBazyDanych != POSTGRESQL_8_0 && baza.FRodzajBazyDanych != MYSQL;
}

void WykonajKrok(TSLVBazaDanych& baza, const Krok& krok) { TWykonanie(baza, krok.modId).Wykonaj(krok.czynnosci); }
