#include <map>
#include <optional>

#include "kroki_danych.h"
#include "zapytanie.h"

// Templates of spreadsheet imports used to stand in one numbered list, their number under id 0. Now each kind of
// template has a kind of resource of its own, and the settings have new names.

namespace {

enum TSzablon { towar = 1, kontr = 2, wykTow = 4 };    // kinds of template

constexpr struct {
    TSzablon szablon;
    const char* nazwa;
    int tabela;
} szablony[] = {
    {towar, "Towar", 1093},
    {kontr, "Kontr", 1139},
    {wykTow, "WykTow", 1140},
};

enum TZapis {
    zawsze,    // the text, also an empty one
    niepusty,
    nieujemna,    // a number from 0 on; a missing one is 0
    dodatnia,
    znacznik,        // 1 for any number above 0
    oJedenWiecej,    // the number and 1; a missing one is -1
    domyslny,        // as the mark; other kinds of template keep the number, from 2 on
};

// clang-format off
constexpr struct {
    const char *nowa, *dawna;
    TZapis zapis;
    int szablony;
} ustawienia[] = {
    {"Nazwa",             "Nazwa",                    zawsze,       towar | kontr | wykTow},
    {"Arkusz",            "CbArkusz",                 zawsze,       towar | kontr | wykTow},
    {"KatalogImp",        "KatalogImp",               niepusty,     towar | kontr | wykTow},
    {"KodowanieImp",      "KodowanieImp",             nieujemna,    towar},
    {"Werfikacja",        "CbWeryfiTow",              oJedenWiecej, towar | kontr | wykTow},
    {"PierWiersz",        "ERow",                     dodatnia,     towar | kontr | wykTow},
    {"OstWiersz",         "ERowStop",                 dodatnia,     towar | kontr | wykTow},
    {"Domyslny",          "Domyslny",                 domyslny,     towar | kontr | wykTow},
    {"CenaZak",           "ECenaZak",                 niepusty,     towar},
    {"CenaSp",            "ECenaSp",                  niepusty,     towar},
    {"CenaSpPrzedRab",    "ECenaSpPrzedRab",          niepusty,     towar},
    {"CenaHurt",          "ECenaHurt",                niepusty,     towar},
    {"CenaDod",           "ECenaDod",                 niepusty,     towar},
    {"CenaNoc",           "ECenaNoc",                 niepusty,     towar},
    {"Wartosc",           "EWartosc",                 niepusty,     towar},
    {"CenaZakBrt",        "ChBCenaZakBrutto",         znacznik,     towar},
    {"CenaSpBrt",         "ChBCenaSpBrutto",          znacznik,     towar},
    {"CenaSpPrzedRabBrt", "ChbCenaSpPrzedRabBrutto",  znacznik,     towar},
    {"CenaHurtBrt",       "ChBCenaHurtBrutto",        znacznik,     towar},
    {"CenaDodBrt",        "ChBCenaDodBrutto",         znacznik,     towar},
    {"CenaNocBrt",        "ChBCenaNocBrutto",         znacznik,     towar},
    {"WartoscBrt",        "ChBWartoscBrutto",         znacznik,     towar},
    {"NazwaTowaru",       "ENazwaTow",                niepusty,     towar},
    {"Ilosc",             "EIlosc",                   niepusty,     towar},
    {"IloscWZgrzewce",    "EIleWZgrzewce",            niepusty,     towar},
    {"Asortyment",        "EAsort",                   niepusty,     towar},
    {"StanPoczatkowy",    "EStanPocz",                niepusty,     towar},
    {"Komentarz1",        "EKomentarz1",              niepusty,     towar},
    {"Komentarz2",        "EKomentarz2",              niepusty,     towar},
    {"Opis1",             "EOpis1",                   niepusty,     towar},
    {"Opis2",             "EOpis2",                   niepusty,     towar},
    {"Opis3",             "EOpis3",                   niepusty,     towar},
    {"Opis4",             "EOpis4",                   niepusty,     towar},
    {"Kod",               "EKodEAN",                  niepusty,     towar | wykTow},
    {"SWW",               "ESWW",                     niepusty,     towar | wykTow},
    {"PKWiU",             "EPkwiu",                   niepusty,     towar | wykTow},
    {"KodCN",             "EKodCN",                   niepusty,     towar | wykTow},
    {"Jm",                "EJm",                      niepusty,     towar},
    {"GTU",               "EGrupaGTU",                niepusty,     towar},
    {"NrSklepu",          "ENrSklep",                 niepusty,     towar},
    {"VAT",               "EVat",                     niepusty,     towar},
    {"NIPwPozycji",       "ENIPPoz",                  niepusty,     towar},
    {"CenaRetro",         "ECenaRetro",               niepusty,     towar},
    {"NarzSklepy",        "ENarzSklepy",              niepusty,     towar},
    {"DataOdZak",         "EDataDod",                 niepusty,     towar},
    {"DataDoZak",         "EDataPom",                 niepusty,     towar},
    {"PromocjaOdSp",      "EPromOd",                  niepusty,     towar},
    {"PromocjaDoSp",      "EPromDo",                  niepusty,     towar},
    {"BlokadaCen",        "EBlokCen",                 niepusty,     towar},
    {"FiltrKodyDod",      "CbSzukajTezKodyDod",       znacznik,     towar},
    {"NIPKontrKolumna",   "ENIPKontr",                niepusty,     kontr},
    {"NIPKontrKomorka",   "ECellKontr",               niepusty,     kontr},
};
// clang-format on

// None: not written.
std::optional<AnsiString> NowaWartosc(const AnsiString& dawna, TZapis zapis, TSzablon szablon)
{
    const int liczba = ToInt(dawna, zapis == oJedenWiecej ? -1 : 0);
    const auto gdy = [](bool zapisac, const AnsiString& wartosc) {
        return zapisac ? std::optional(wartosc) : std::nullopt;
    };
    switch (zapis) {
    case zawsze:
        return dawna;
    case niepusty:
        return gdy(!dawna.IsEmpty(), dawna);
    case nieujemna:
        return gdy(liczba >= 0, ToText(liczba));
    case dodatnia:
        return gdy(liczba > 0, ToText(liczba));
    case znacznik:
        return gdy(liczba > 0, "1");
    case oJedenWiecej:
        return ToText(liczba + 1LL);
    case domyslny:
        return szablon == towar ? gdy(liczba > 0, "1") : gdy(liczba > 1, ToText(liczba));
    }
    return std::nullopt;
}

void UsunDawnySzablon(TSLVBazaDanych& baza, int id)
{
    WykonajSQL(baza, "delete from Zasob where Tabela = 1093 and Id = {0}", {id});
}

// A text is copied inside the database, which keeps letters that the program doesn't know.
void DodajZasob(TSLVBazaDanych& baza, int tabela, int id, const char* typ, const AnsiString& wartosc)
{
    WykonajSQL(baza, "insert into Zasob (Tabela, Id, Typ, Sciezka) values ({0}, {1}, {2}, {3})",
               {tabela, id, typ, wartosc});
}
void KopiujZasob(TSLVBazaDanych& baza, int tabela, int id, const char* typ, int dawneId, const char* dawnyTyp)
{
    WykonajSQL(baza, R"(
        insert into Zasob (Tabela, Id, Typ, Sciezka)
        select {0}, {1}, {2}, Sciezka
        from Zasob
        where Tabela = 1093 and Id = {3} and Typ = {4})",
               {tabela, id, typ, dawneId, dawnyTyp});
}

int KolejneId(TSLVBazaDanych& baza, int tabela)
{
    return LiczbaSQL(baza, "select max(Id) from Zasob where Tabela = {0}", {tabela}) + 1;
}

void PrzeniesSzablon(TSLVBazaDanych& baza, int dawneId)
{
    std::map<AnsiString, AnsiString> dawne;
    for (TZapytanie zasob(baza, "select Typ, Sciezka from Zasob where Tabela = 1093 and Id = {0}", {dawneId});
         !zasob.GetEnd(); zasob.Next())
        dawne[zasob.GetFields(0)->GetAsString()] = zasob.GetFields(1)->GetAsString();

    for (const auto& szablon : szablony) {
        if (AnsiCompareText(dawne["Typ"], szablon.nazwa) != 0)
            continue;
        const int odlozone = -dawneId;    // out of the way of the new one
        WykonajSQL(baza, "update Zasob set Id = {0} where Tabela = 1093 and Id = {1}", {odlozone, dawneId});
        const int id = szablon.szablon == towar ? dawneId : KolejneId(baza, szablon.tabela);
        for (const auto& ustawienie : ustawienia)
            if (ustawienie.szablony & szablon.szablon)
                if (const auto wartosc = NowaWartosc(dawne[ustawienie.dawna], ustawienie.zapis, szablon.szablon)) {
                    if (ustawienie.zapis <= niepusty && !wartosc->IsEmpty())
                        KopiujZasob(baza, szablon.tabela, id, ustawienie.nowa, odlozone, ustawienie.dawna);
                    else
                        DodajZasob(baza, szablon.tabela, id, ustawienie.nowa, *wartosc);
                }
        UsunDawnySzablon(baza, odlozone);
    }
}

}    // namespace

void slvdb::PrzeniesUstawieniaImportuZArkusza(TSLVBazaDanych& baza)
{
    TZapytanie lista(baza, "select Sciezka from Zasob where Tabela = 1093 and Id = 0");
    const int ile = lista.GetEnd() ? 0 : ToInt(lista.GetFields(0)->GetAsString(), 0);
    if (ile <= 0)
        return;
    for (TZapytanie szablon(baza, R"(
            select distinct Id
            from Zasob
            where Tabela = 1093 and Id between 1 and {0}
            order by Id)",
                            {ile});
         !szablon.GetEnd(); szablon.Next())
        PrzeniesSzablon(baza, szablon.GetFields(0)->GetAsInteger());
    UsunDawnySzablon(baza, 0);
}
