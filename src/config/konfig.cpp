#include <algorithm>
#include <map>
#include <set>

#include "USLVDB.h"
#include "USLVDBEr.h"
#include "tollib/TMConfig.h"
#include "zapytanie.h"
#include "zmiana_kluczy.h"

namespace {

// The statements on settings that have a row each: {0} name, {1} value, from {2} on what all rows of a set share.
struct TTeksty {
    const char *odczyt, *usun, *zmien, *dodaj;
};
constexpr TTeksty grupaKonfig = {
    .odczyt = "select ParNazwa, ParWartosc from Konfig where ParGrupa = {2}",
    .usun = "delete from Konfig\r\n"
            "where ParGrupa = {2}\r\n"
            "and   ParNazwa = {0}\r\n",
    .zmien = "update Konfig set ParWartosc = {1}\r\n"
             "where ParGrupa = {2}\r\n"
             "and   ParNazwa = {0}\r\n",
    .dodaj = "insert into Konfig (ParGrupa, ParNazwa, ParWartosc)\r\n"
             "values ({2}, {0}, {1})",
};
// The settings of one record of the shop database; {5} to {7} name the shop, in tables that have one.
constexpr TTeksty zasobRekordu = {
    .odczyt = "select Typ, Sciezka from {2} where Tabela = {3} and Id = {4}\r\n"
              "{5}",
    .usun = "delete from {2}\r\n"
            "where Tabela = {3}\r\n"
            "and   Id = {4}\r\n"
            "and   Typ = {0}\r\n"
            "{5}",
    .zmien = "update {2} set Sciezka = {1}\r\n"
             "where Tabela = {3}\r\n"
             "and   Id = {4}\r\n"
             "and   Typ = {0}\r\n"
             "{5}",
    .dodaj = "insert into {2} (Tabela, Id, Typ, Sciezka{6})\r\n"
             "values ({3}, {4}, {0}, {1}{7})",
};

struct TZbior {
    const TTeksty& Teksty;
    TWartoscSQL Wspolne[6];
    AnsiString Grupa;    // in a table that has no key to say which letters are equal; else empty

    AnsiString SQL(const TSLVBazaDanych& baza, const char* TTeksty::*tekst, const AnsiString& nazwa = "",
                   const AnsiString& wartosc = "") const
    {
        const TMCustomDBLink& link = *baza.FLinkGlowny;
        AnsiString sql =
            ZlozSQL(link, Teksty.*tekst,
                    {nazwa, wartosc, Wspolne[0], Wspolne[1], Wspolne[2], Wspolne[3], Wspolne[4], Wspolne[5]});
        if (Grupa.IsEmpty() || tekst == &TTeksty::dodaj)
            return sql;
        sql += TeSameLitery(link, baza.FRodzajBazyDanych, "ParGrupa", Grupa);
        if (tekst == &TTeksty::odczyt || !baza.Silnik().teSameLitery)
            return sql;
        // A set may hold "Limit" and "LIMIT", which are equal to such an engine as well.
        return sql + ZlozSQL(link, " and convert(ParNazwa using cp1250) collate cp1250_bin = {0}", {nazwa});
    }
};

TZbior Grupa(const AnsiString& grupa) { return {grupaKonfig, {Trim(grupa)}, Trim(grupa)}; }

TZbior Zasob(const AnsiString& tabela, int kodTabeli, int id, int sklepId)
{
    const AnsiString sklep = ToText(sklepId);
    if (sklepId > 0)
        return {zasobRekordu,
                {KodSQL{tabela}, kodTabeli, id, KodSQL{" and SklepId = " + sklep}, KodSQL{", SklepId"},
                 KodSQL{", " + sklep}}};
    return {zasobRekordu, {KodSQL{tabela}, kodTabeli, id, KodSQL{}, KodSQL{}, KodSQL{}}};
}

void WymagajPolaczenia(TSLVBazaDanych& baza)
{
    if (!baza.GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
}

void WymagajGrupy(const AnsiString& grupa)
{
    if (Trim(grupa).IsEmpty())
        throw ESLVDBError(bladGrupaKonfiguracji, "", nullptr);
}

AnsiString Tekst(TKMQuery& wiersz, int kolumna) { return Trim(wiersz.GetFields(kolumna)->GetAsString()); }

// Hands over every stored parameter that has a name.
template <class TUzycie>
void Odczytaj(TSLVBazaDanych& baza, const TZbior& zbior, const AnsiString& komentarz, TUzycie uzycie)
{
    for (TZapytanie wiersz(baza, komentarz + zbior.SQL(baza, &TTeksty::odczyt)); !wiersz.GetEnd(); wiersz.Next())
        if (const AnsiString nazwa = Tekst(wiersz, 0); !nazwa.IsEmpty())
            uzycie(nazwa, Tekst(wiersz, 1));
}

// Raises when the engine has cut a name, a value or the group's name.
void SprawdzZapisane(TSLVBazaDanych& baza, const TMConfig& parametry, const TZbior& zbior, const AnsiString& komentarz)
{
    constexpr int zawszeSieMiesci = 40;    // characters of the narrowest column
    std::vector<std::pair<AnsiString, int>> dlugie;
    for (int i = 0; i < parametry.Params.GetCount(); i++) {
        const AnsiString nazwa = Trim(parametry.Params.GetParams(i)->GetName());
        const int dlugosc = Trim(parametry.Params.GetParams(i)->GetValue()).Length();
        if (!nazwa.IsEmpty() && std::max({nazwa.Length(), dlugosc, zbior.Grupa.Length()}) > zawszeSieMiesci)
            dlugie.emplace_back(nazwa, dlugosc);
    }
    if (dlugie.empty())
        return;
    Odczytaj(baza, zbior, komentarz, [&](const AnsiString& nazwa, const AnsiString& wartosc) {
        std::erase_if(dlugie, [&](const auto& dlugi) {
            return AnsiCompareText(dlugi.first, nazwa) == 0 && dlugi.second == wartosc.Length();
        });
    });
    if (!dlugie.empty())
        ZglosZaDlugieUstawienie(dlugie.front().first);
}

struct TRoznice {
    std::vector<AnsiString> Usuniecia;
    // By name: programs that change the same rows in one order don't lock each other out.
    std::map<AnsiString, AnsiString> Zmiany;
    std::vector<AnsiString> Nowe;

    bool Sa() const { return !Usuniecia.empty() || !Zmiany.empty() || !Nowe.empty(); }
};

TRoznice Porownaj(TSLVBazaDanych& baza, const TMConfig& parametry, const TZbior& zbior, const AnsiString& komentarz)
{
    TRoznice roznice;
    std::set<const TMCfgParam*> obecne;
    for (TZapytanie wiersze(baza, komentarz + zbior.SQL(baza, &TTeksty::odczyt)); !wiersze.GetEnd(); wiersze.Next()) {
        const AnsiString nazwa = wiersze.GetFields(0)->GetAsString();    // as stored, blanks and all
        const TMCfgParam* parametr = Tekst(wiersze, 0).IsEmpty() ? nullptr : parametry.FindParam(Tekst(wiersze, 0));
        if (!parametr || !obecne.insert(parametr).second)
            roznice.Usuniecia.push_back(zbior.SQL(baza, &TTeksty::usun, nazwa));
        else if (const AnsiString wartosc = Trim(parametr->GetValue()); wartosc != Tekst(wiersze, 1))
            roznice.Zmiany[nazwa] = zbior.SQL(baza, &TTeksty::zmien, nazwa, wartosc);
    }
    for (int i = 0; i < parametry.Params.GetCount(); i++) {
        const TMCfgParam* parametr = parametry.Params.GetParams(i);
        const AnsiString nazwa = Trim(parametr->GetName());
        if (!nazwa.IsEmpty() && !obecne.contains(parametr))
            roznice.Nowe.push_back(zbior.SQL(baza, &TTeksty::dodaj, nazwa, Trim(parametr->GetValue())));
    }
    return roznice;
}

// Compares again after each change: a host's transaction may have stored other rows while ours waited for its end.
void ZapiszRoznice(TSLVBazaDanych& baza, const TMConfig& parametry, const TZbior& zbior, const AnsiString& komentarz)
{
    for (int proba = 0; proba < 4; proba++) {
        const TRoznice roznice = Porownaj(baza, parametry, zbior, komentarz);
        if (!roznice.Sa())
            return;
        for (const AnsiString& sql : roznice.Usuniecia)
            baza.ExecSQL(sql);
        for (const auto& [nazwa, sql] : roznice.Zmiany)
            baza.ExecSQL(sql);
        for (const AnsiString& sql : roznice.Nowe)
            baza.ExecSQL(sql);
        if (!roznice.Zmiany.empty() || !roznice.Nowe.empty())
            SprawdzZapisane(baza, parametry, zbior, komentarz);
    }
}

// Makes the stored rows equal to the named parameters of the set; rows that hold the same are not touched. Programs
// that change the same set take turns, so that it is never half one program's, half another's.
void Uzgodnij(TSLVBazaDanych& baza, const TMConfig& parametry, const TZbior& zbior, const AnsiString& komentarz)
{
    PowtarzajPoKolizji(*baza.FLinkGlowny, [&] {
        if (!Porownaj(baza, parametry, zbior, komentarz).Sa())
            return;
        if (baza.Silnik().zajmijKlucz) {
            TZmianaKluczy zmiana(*baza.FLinkGlowny, baza.FRodzajBazyDanych);
            zmiana.Zajmij(zbior.SQL(baza, &TTeksty::odczyt));
            ZapiszRoznice(baza, parametry, zbior, komentarz);
            zmiana.Koniec();
        } else {    // the isolation of the transaction keeps others from what it has read
            TTransakcja transakcja(baza, TTransakcja::WlasnaAlboOtwarta);
            ZapiszRoznice(baza, parametry, zbior, komentarz);
            transakcja.Koniec();
        }
    });
}

}    // namespace

void TSLVBazaDanych::WczytajKonfiguracje(TMConfig* zbior, const AnsiString& grupa, bool komentarz)
{
    WymagajPolaczenia(*this);
    WymagajGrupy(grupa);
    zbior->Forget();
    const AnsiString opis = komentarz ? "/* Odczyt parametrow konfiguracji */\r\n" : "";
    std::vector<std::pair<AnsiString, AnsiString>> wiersze;
    Odczytaj(*this, Grupa(grupa), opis,
             [&](const AnsiString& nazwa, const AnsiString& wartosc) { wiersze.emplace_back(nazwa, wartosc); });
    // A parameter of the set takes the row of its very name before one in other letter case.
    std::ranges::stable_partition(wiersze, [&](const auto& wiersz) {
        const TMCfgParam* parametr = zbior->FindParam(wiersz.first);
        return parametr && parametr->GetName() == wiersz.first;
    });
    for (const auto& [nazwa, wartosc] : wiersze) {
        TMCfgParam* parametr = zbior->FindParam(nazwa);
        if (!parametr || (parametr->ReadState == 0 && !(parametr->GetName() == nazwa))) {    // another row's
            parametr = zbior->Params.Add();
            parametr->SetName(nazwa);
        }
        parametr->SetValue(wartosc);
        parametr->ReadState = 0;
    }
}

void TSLVBazaDanych::ZapiszKonfiguracje(TMConfig* zbior, const AnsiString& grupa)
{
    WymagajPolaczenia(*this);
    WymagajGrupy(grupa);
    if (Trim(grupa).Length() > 255)    // else it would join another group, within the caller's transaction for good
        ZglosZaDlugieUstawienie(Trim(grupa));
    Uzgodnij(*this, *zbior, Grupa(grupa), "/* Odczyt porownawczy przed zapisem parametrow konfiguracji */\r\n");
    WczytajKonfiguracje(zbior, grupa, true);
}

void TSLVBazaDanych::SzybkoOdswiezKonfiguracje(TMConfig* zbior, const AnsiString& grupa)
{
    WymagajPolaczenia(*this);
    if (Trim(grupa).IsEmpty())
        return;
    const AnsiString opis = "/* Odswiezanie parametrow konfiguracji */\r\n";
    Odczytaj(*this, Grupa(grupa), opis, [&](const AnsiString& nazwa, const AnsiString& wartosc) {
        if (TMCfgParam* parametr = zbior->FindParam(nazwa))
            parametr->SetValue(wartosc);
    });
}

void TSLVBazaDanych::WczytajGrupyKonfiguracji(TStringList* lista)
{
    lista->Clear();
    WymagajPolaczenia(*this);
    // An engine that takes "ą" and "a" for equal does so in "distinct", too.
    const bool rowneLitery = Silnik().teSameLitery;
    const char* const sql =
        rowneLitery ? "select min(ParGrupa) as ParGrupa from Konfig group by binary ParGrupa order by ParGrupa"
                    : "select distinct ParGrupa from Konfig order by ParGrupa";
    for (TZapytanie wiersz(*this, sql); !wiersz.GetEnd(); wiersz.Next())
        if (const AnsiString grupa = Tekst(wiersz, 0); !grupa.IsEmpty() && !(rowneLitery && lista->IndexOf(grupa) >= 0))
            lista->Add(grupa);
}

void TSLVBazaDanych::WczytajKonfiguracjeZZasob(TMConfig* zbior, int kodTabeli, int id)
{
    WczytajKonfiguracjeJakZZasob(zbior, kodTabeli, id, "Zasob", -1);
}

void TSLVBazaDanych::ZapiszKonfiguracjeDoZasob(TMConfig* zbior, int kodTabeli, int id)
{
    ZapiszKonfiguracjeJakDoZasob(zbior, kodTabeli, id, "Zasob", -1);
}

void TSLVBazaDanych::WczytajKonfiguracjeJakZZasob(TMConfig* zbior, int kodTabeli, int id, const AnsiString& tabela,
                                                  int sklepId)
{
    WymagajPolaczenia(*this);
    const AnsiString opis = "/* Odczyt parametrow z tabeli " + tabela + " */\r\n";
    Odczytaj(*this, Zasob(tabela, kodTabeli, id, sklepId), opis,
             [&](const AnsiString& nazwa, const AnsiString& wartosc) { zbior->Param(nazwa).SetValue(wartosc); });
}

void TSLVBazaDanych::ZapiszKonfiguracjeJakDoZasob(TMConfig* zbior, int kodTabeli, int id, const AnsiString& tabela,
                                                  int sklepId)
{
    WymagajPolaczenia(*this);
    Uzgodnij(*this, *zbior, Zasob(tabela, kodTabeli, id, sklepId),
             "/* Odczyt porownawczy przed zapisem parametrow do tabeli " + tabela + " */\r\n");
}
