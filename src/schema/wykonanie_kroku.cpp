#include "krok.h"

#include <algorithm>
#include <optional>

#include "USLVERR.h"
#include "USlvSt73.h"
#include "silniki.h"
#include "transakcja.h"
#include "ustawienia_w_bazie.h"
#include "zapytanie.h"

namespace {

// Up to this step the upgrade was written for SQL Server's words alone, with the owner in front of a new table.
constexpr int ostatniKrokSlowamiSQLServera = 1218;

// What is noted here, a stopped run still owes to a table or column that it has made.
constexpr const char* grupaDlugow = "UpgradeStruktury";

AnsiString DlugKolumny(const AnsiString& tabela, const AnsiString& kolumna) { return tabela + "." + kolumna; }

bool JestDlug(TSLVBazaDanych& baza, const AnsiString& dlug)
{
    return OdczytajUstawienie(baza, {grupaDlugow, dlug.Bytes().c_str()}).has_value();
}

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

// SQLSTATE 23: a row breaks the key.
bool CzyWierszeLamiaKlucz(const EMException& blad) { return TematyBledu(blad).Find("[23") >= 0; }

// A table and those that refer to it, kept for a change where MariaDB needs it. Its changes wait in vain for a sale
// that has stored lines and then wants their document, and refuse lines while a document's table gives way to its
// changed copy.
class TZajeteTabele {
public:
    TZajeteTabele(TSLVBazaDanych& baza, const AnsiString& tabela) : FBaza(baza)
    {
        if (const char* zajmij = baza.Silnik().zajmijTabele)
            baza.ExecSQL(TZapytanie(baza, zajmij, {tabela}).FieldByName("Polecenie")->GetAsString());
    }
    ~TZajeteTabele()
    {
        try {
            if (const char* zwolnij = FBaza.Silnik().zwolnijTabele)
                FBaza.ExecSQL(zwolnij);
        } catch (const std::exception&) {    // a lost connection has given them back already
        }
    }
    TZajeteTabele(const TZajeteTabele&) = delete;
    TZajeteTabele& operator=(const TZajeteTabele&) = delete;

private:
    TSLVBazaDanych& FBaza;
};

class TWykonanie {
public:
    TWykonanie(TSLVBazaDanych& baza, int modId, bool dokoncz)
        : FBaza(baza), FSilnik(baza.Silnik()),
          FDoslownie(modId <= ostatniKrokSlowamiSQLServera && FSilnik.slowaSQLServera),
          FRodzaj(FDoslownie ? SYBASESQLANY : baza.FRodzajBazyDanych), FDokoncz(dokoncz)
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
        const bool jest = FBaza.SprawdzCzyJestTabelaONazwie(t.nazwa);
        if (jest) {
            Uzupelnij(t.nazwa, t.dalej);
        } else {
            ZapiszDlug(t.nazwa, t.wypelnienie);
            Utworz(t);
        }
        SplacDlug(t.nazwa, t.wypelnienie, !jest);
    }

    void Utworz(const Tabela& t)
    {
        FBaza.ExecSQL(TStruktura::UtworzTabeleSQL(FRodzaj, (FDoslownie ? "dbo." : "") + AnsiString(t.nazwa), t.kolumny,
                                                  t.klucz, t.kolumnyKlucza, FGrupaPlikow));
        WykonajNa(t.nazwa, t.dalej);
    }

    void Wykonaj(const Kolumna& k)
    {
        const AnsiString dlug = DlugKolumny(k.tabela, k.kolumna);
        const bool jest = JestKolumna(FBaza, k.tabela, k.kolumna);
        if (jest) {
            Uzupelnij(k.tabela, k.dalej);
        } else {
            ZapiszDlug(dlug, k.wypelnienie);
            const TZajeteTabele zajete(FBaza, k.tabela);
            FBaza.ExecSQL(TStruktura::AlterTableSQL(FRodzaj, k.tabela, k.kolumna, k.definicja));
            WykonajNa(k.tabela, k.dalej);
        }
        SplacDlug(dlug, k.wypelnienie, !jest);
    }

    void ZapiszDlug(const AnsiString& dlug, const Czynnosci& wypelnienie)
    {
        if (!wypelnienie.empty())
            ZapiszUstawienie(FBaza, {grupaDlugow, dlug.Bytes().c_str()}, "1");
    }

    void SplacDlug(const AnsiString& dlug, const Czynnosci& wypelnienie, bool nowy)
    {
        if (wypelnienie.empty() || (!nowy && !JestDlug(FBaza, dlug)))
            return;
        TTransakcjaLinku transakcja(*FBaza.FLinkGlowny);    // twice, it would fill what people have emptied since
        Wykonaj(wypelnienie);
        UsunUstawienie(FBaza, {grupaDlugow, dlug.Bytes().c_str()});
        transakcja.Koniec();
    }

    // Keys and indexes that a stopped run left out. What the shop has taken away since stays away in all other steps.
    void Uzupelnij(const char* tabela, const Czynnosci& dalej)
    {
        if (!FDokoncz || dalej.empty())
            return;
        const TZajeteTabele zajete(FBaza, tabela);
        const char* const otaczajaca = std::exchange(FTabela, tabela);
        for (const Czynnosc& czynnosc : dalej)
            if (const auto* klucz = std::get_if<KluczObcy>(&czynnosc))
                Uzupelnij(*klucz);
            else if (const auto* indeks = std::get_if<Indeks>(&czynnosc))
                UtworzBrakujacy(*indeks);
        FTabela = otaczajaca;
    }

    void Uzupelnij(const KluczObcy& k)
    {
        if (!TZapytanie(FBaza, FSilnik.kluczObcy, {FTabela, k.nazwa}).GetEnd())
            return;
        try {
            Utworz(k, "");
        } catch (const EMException& blad) {
            if (!CzyWierszeLamiaKlucz(blad))
                throw;
            FBaza.LogujKomunikat(AnsiString("Pominięto klucz ") + k.nazwa + " tabeli " + FTabela +
                                 ": jej wiersze na niego nie pozwalają.");
        }
    }

    void WykonajNa(const char* tabela, const Czynnosci& dalej)
    {
        const char* const otaczajaca = std::exchange(FTabela, tabela);
        Wykonaj(dalej);
        FTabela = otaczajaca;
    }

    // Its table or column was made just now: no row can break it.
    void Wykonaj(const KluczObcy& k) { Utworz(k, FSilnik.bezSprawdzania); }

    void Utworz(const KluczObcy& k, const AnsiString& przedSql)
    {
        FBaza.ExecSQL(przedSql +
                      TStruktura::UtworzFKSQL(FRodzaj, FTabela, k.nazwa, k.kolumny, k.doTabeli, KolumnyObce(k)));
    }

    void Wykonaj(const Indeks& i)
    {
        if (i.tabela) {
            const TZajeteTabele zajete(FBaza, i.tabela);
            UtworzBrakujacy(i);
        } else if (!FDoslownie)
            UtworzBrakujacy(i);
        else
            FBaza.ExecSQL(Rodzaj(i, AnsiString("create index ") + i.nazwa + " on " + FTabela + " (" + i.kolumny + ")"));
    }

    void UtworzBrakujacy(const Indeks& i)
    {
        FBaza.ExecSQL(Rodzaj(i, TStruktura::UtworzIndexSQL(FBaza.FRodzajBazyDanych, i.nazwa,
                                                           i.tabela ? i.tabela : FTabela, i.kolumny, FGrupaPlikow)));
    }

    static AnsiString Rodzaj(const Indeks& i, const AnsiString& sql)
    {
        return i.unikatowy ? Replace(sql, "create index", "create unique index") : sql;
    }

    template <class TCzynnosc>
    const char* TekstSilnika(const TCzynnosc& c) const
    {
        return FBaza.FRodzajBazyDanych == POSTGRESQL_8_0 ? c.postgres
               : FBaza.FRodzajBazyDanych == MYSQL        ? c.maria
                                                         : nullptr;
    }

    void Wykonaj(const Sql& s)
    {
        const char* wlasny = TekstSilnika(s);
        FBaza.ExecSQL(wlasny ? wlasny : s.tekst);
    }

    void Wykonaj(const Szerokosc& s)
    {
        if (TStruktura::SprawdzRozmiarKolumnyVarchar(FBaza.FLinkGlowny.get(), FBaza.FRodzajBazyDanych, s.kolumna,
                                                     s.tabela) >= s.znaki)
            return;
        const TZajeteTabele zajete(FBaza, s.tabela);
        TStruktura::ZmienRozmiarKolumnyVarchar(FBaza.FLinkGlowny.get(), FBaza.FRodzajBazyDanych, s.kolumna, s.tabela,
                                               s.znaki, s.notNull);
    }

    void Wykonaj(const Przebudowa& p)
    {
        if (!FBaza.SprawdzCzyJestTabelaONazwie(p.nowa.nazwa))
            Utworz(p.nowa);
        else if (!CzyStaraPostac(p))
            Uzupelnij(p.nowa.nazwa, p.nowa.dalej);
        else if (const char* wMiejscu = TekstSilnika(p)) {
            const TZajeteTabele zajete(FBaza, p.nowa.nazwa);
            FBaza.ExecSQL(wMiejscu);
        } else
            return Przebuduj(p);
        Przywroc(p);
    }

    // What others store between the copy and the end of the old table would be lost with it. So they wait, where the
    // engine can change tables within a transaction.
    void Przebuduj(const Przebudowa& p)
    {
        std::optional<TTransakcjaLinku> transakcja;
        if (FSilnik.wstrzymajUzycie) {
            transakcja.emplace(*FBaza.FLinkGlowny);
            Wstrzymaj(p.nowa);
        }
        Schowaj(p);
        Utworz(p.nowa);
        Przywroc(p);
        if (transakcja)
            transakcja->Koniec();
    }

    // First the tables that its keys lead to, as most sales take them: else the two would wait for each other.
    void Wstrzymaj(const Tabela& t)
    {
        for (const Czynnosc& czynnosc : t.dalej)
            if (const auto* klucz = std::get_if<KluczObcy>(&czynnosc))
                WykonajSQL(FBaza, FSilnik.wstrzymajZmiany, {KodSQL{klucz->doTabeli}});
        WykonajSQL(FBaza, FSilnik.wstrzymajUzycie, {KodSQL{t.nazwa}});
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
    const TSilnik& FSilnik;
    const bool FDoslownie;
    const TSLVRodzajBazyDanych FRodzaj;    // whose words a new table or column is written in
    const bool FDokoncz;
    const char* FTabela = "";    // on which keys and indexes are made
    const char* FGrupaPlikow = "";
};

}    // namespace

std::function<bool(TSLVBazaDanych&)> slvdb::BrakKolumny(const char* tabela, const char* kolumna)
{
    return [=](TSLVBazaDanych& baza) { return !JestKolumna(baza, tabela, kolumna); };
}

std::function<bool(TSLVBazaDanych&)> slvdb::BrakWypelnionej(const char* tabela, const char* kolumna)
{
    return [=](TSLVBazaDanych& baza) {
        return !JestKolumna(baza, tabela, kolumna) || JestDlug(baza, DlugKolumny(tabela, kolumna));
    };
}

void slvdb::WykonajKrok(TSLVBazaDanych& baza, const Krok& krok, bool dokoncz)
{
    TWykonanie(baza, krok.modId, dokoncz).Wykonaj(krok.czynnosci);
}
