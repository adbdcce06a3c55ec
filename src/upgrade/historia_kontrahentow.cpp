#include <climits>

#include "kroki_danych.h"
#include "tollib/TdtTools.h"
#include "ustawienia_upgrade.h"
#include "wykonaj_sql.h"
#include "zapytanie.h"

namespace {

// clang-format off
constexpr struct {
    const char* kolumna;
    int szerokosc;
    const char* ustawienieFirmy;
    const char* kolumnaKontrahenta;         // K contractor, R his country
    int opisKontrahenta;                    // or the number of his further text
} kolumny[] = {
    {"Nazwa",       255, "Nazwa1",             "K.Nazwa"},
    {"Imie",        255, "Imie",               nullptr,      148},
    {"Nazwisko",    255, "Nazwisko",           nullptr,      149},
    {"Ulica",        60, "Ulica",              "K.Ulica"},
    {"NrDomu",       29, "NrDomu",             "K.NrDomu"},
    {"NrLokalu",      9, "NrLokalu",           "K.NrLokalu"},
    {"Kod",          10, "Kod",                "K.Kod"},
    {"Poczta",       40, "Poczta",             "K.Poczta"},
    {"Miasto",       40, "Miasto",             "K.Miasto"},
    {"Gmina",        40, "Gmina",              nullptr,      117},
    {"Powiat",       40, "Powiat",             nullptr,      116},
    {"Wojewodztwo",  40, "Wojewodztwo",        nullptr,      115},
    {"KodKraju",     10, "KodKraju",           "R.Kod"},
    {"NazwaKraju",   60, "Kraj",               "R.Nazwa"},
    {"EMail",       120, "EMail",              "K.EMail"},
    {"Telefon",      60, "Telefon",            "K.Telefon"},
    {"Fax",          60, "Fax",                "K.Fax"},
    {"Bank",        255, "Bank",               "K.Bank"},
    {"Konto",        60, "Konto",              "K.Konto"},
    {"NIP",          40, "NIP",                "K.NIP"},
    {"NumerBDO",      9, "NumerRejestrowyBDO", nullptr,      169},
    {"NumerEORI",    20, "NumerEORI",          nullptr,      167},
    {"GLN",          13, "GLN",                nullptr,      168},
};
// clang-format on

constexpr const char* opis = "(select max(O.Tekst) from KontrOpis O where O.KontrId = K.KontrId and O.Znaczenie = {0})";

AnsiString RodzajPodmiotuSQL(const AnsiString& tekst)    // kept as a text, but the history wants a number
{
    const int rodzaj = ToInt(tekst, -1);
    return rodzaj == -1 || rodzaj < SHRT_MIN || rodzaj > SHRT_MAX ? "null" : ToText(rodzaj);
}

// Valid from the beginning of all dates. The values stand in the order of the columns, each with a comma before it.
void DodajDoHistorii(TSLVBazaDanych& baza, const AnsiString& kontrId, const AnsiString& rodzajPodmiotu,
                     const AnsiString& wartosci)
{
    AnsiString nazwy;
    for (const auto& kolumna : kolumny)
        nazwy += AnsiString(", ") + kolumna.kolumna;
    WykonajZKawalkow(baza, R"(
        insert into HistoriaKontrahenta (KontrId, RodzajPodmiotu, WazneOd, Zmiana{0})
        values ({1}, {2}, {3}, getdate(){4}))",
               {nazwy, kontrId, rodzajPodmiotu, TdtTools(0).ToDBField(10), wartosci});
}

AnsiString DanaFirmy(TSLVBazaDanych& baza, const AnsiString& ustawienie)
{
    const auto odczytaj = [&](const char* nazwa) { return OdczytajUstawienie(baza, {"Firma", nazwa}).value_or(""); };
    if (ustawienie == "Nazwa1") {
        const AnsiString ciagDalszy = odczytaj("Nazwa2");
        return odczytaj("Nazwa1") + (ciagDalszy.IsEmpty() ? "" : " " + ciagDalszy);
    }
    if (ustawienie == "Kraj") {    // the name itself in older databases: not a country of the list yet
        TZapytanie kraj(baza,
                        AnsiString("select Nazwa from Kraj where KrajId = ") + ToText(ToInt(odczytaj("Kraj"), -1)));
        return kraj.GetEnd() ? "" : kraj.GetFields(0)->GetAsString();
    }
    return odczytaj(ustawienie.Bytes().c_str());
}

void DodajFirme(TSLVBazaDanych& baza)
{
    AnsiString wartosci;
    for (const auto& kolumna : kolumny) {
        const AnsiString dana = DanaFirmy(baza, kolumna.ustawienieFirmy);
        wartosci += ", " + (dana.IsEmpty() ? "null" : baza.Literal(dana, kolumna.szerokosc));
    }
    DodajDoHistorii(baza, "null", RodzajPodmiotuSQL(DanaFirmy(baza, "RodzajPodmiotu")), wartosci);
}

void DodajSklepy(TSLVBazaDanych& baza)
{
    AnsiString dane;
    for (const auto& kolumna : kolumny)
        dane += ", " + (kolumna.kolumnaKontrahenta ? kolumna.kolumnaKontrahenta
                                                   : WstawDoSQL(opis, {ToText(kolumna.opisKontrahenta)}));
    TZapytanie sklepy(baza, WstawDoSQL(R"(
        select K.KontrId, {0} as RodzajPodmiotu{1}
        from Sklep S join Kontrahent K on K.KontrId = S.SklepId left join Kraj R on R.KrajId = K.KontrKrajId
        where not exists (select H.HKId from HistoriaKontrahenta H where H.KontrId = K.KontrId)
        order by K.KontrId)",
                                       {WstawDoSQL(opis, {"146"}), dane}));
    for (; !sklepy.GetEnd(); sklepy.Next()) {
        AnsiString wartosci;
        for (int i = 0; i < std::ssize(kolumny); ++i)
            wartosci += ", " + sklepy.GetFields(i + 2)->ToStringSQL(kolumny[i].szerokosc);
        DodajDoHistorii(baza, sklepy.GetFields(0)->GetAsString(), RodzajPodmiotuSQL(sklepy.GetFields(1)->GetAsString()),
                        wartosci);
    }
}

}    // namespace

void UtworzHistorieKontrahentow(TSLVBazaDanych& baza)
{
    if (TZapytanie(baza, "select HKId from HistoriaKontrahenta where KontrId is null").GetEnd())
        DodajFirme(baza);
    DodajSklepy(baza);
}
