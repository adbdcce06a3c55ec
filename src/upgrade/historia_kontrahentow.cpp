#include <climits>

#include "kroki_danych.h"
#include "silniki.h"
#include "tollib/TdtTools.h"
#include "ustawienia_w_bazie.h"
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

KodSQL RodzajPodmiotuSQL(const AnsiString& tekst)    // kept as a text, but the history wants a number
{
    const int rodzaj = ToInt(tekst, -1);
    return {rodzaj == -1 || rodzaj < SHRT_MIN || rodzaj > SHRT_MAX ? "null" : ToText(rodzaj)};
}

// Valid from the beginning of all dates. The texts stand in the order of the columns, each with a comma before it, and
// are copied inside the database: the program doesn't know all letters.
void DodajDoHistorii(TSLVBazaDanych& baza, const TWartoscSQL& kontrId, const KodSQL& rodzajPodmiotu,
                     const AnsiString& teksty, const char* skad = "")
{
    AnsiString nazwy;
    for (const auto& kolumna : kolumny)
        nazwy += AnsiString(", ") + kolumna.kolumna;
    WykonajSQL(
        baza, R"(
        insert into HistoriaKontrahenta (KontrId, RodzajPodmiotu, WazneOd, Zmiana{0})
        select {1}, {2}, {3}, getdate(){4}{5})",
        {KodSQL{nazwy}, kontrId, rodzajPodmiotu, KodSQL{TdtTools(0).ToDBField(10)}, KodSQL{teksty}, KodSQL{skad}});
}

AnsiString UstawienieFirmySQL(const TSLVBazaDanych& baza, const char* nazwa)
{
    return ZlozSQL(*baza.FLinkGlowny,
                   "(select max(ParWartosc) from Konfig where ParGrupa = 'Firma' and ParNazwa = {0})", {nazwa});
}

// An empty text when the company has not set it.
AnsiString DanaFirmySQL(TSLVBazaDanych& baza, const AnsiString& ustawienie)
{
    const auto odczytaj = [&](const char* nazwa) { return OdczytajUstawienie(baza, {"Firma", nazwa}).value_or(""); };
    if (ustawienie == "Nazwa1" && !odczytaj("Nazwa2").IsEmpty())
        return PolaczTeksty(baza.Silnik(), {"coalesce(" + UstawienieFirmySQL(baza, "Nazwa1") + ", '')", "' '",
                                            UstawienieFirmySQL(baza, "Nazwa2")});
    if (ustawienie == "Kraj") {    // the name itself in older databases: not a country of the list yet
        const int krajId = ToInt(odczytaj("Kraj"), -1);
        return TZapytanie(baza, "select Nazwa from Kraj where KrajId = {0}", {krajId}).GetEnd()
                   ? AnsiString()
                   : "(select Nazwa from Kraj where KrajId = " + ToText(krajId) + ")";
    }
    const std::string nazwa = ustawienie.Bytes();
    return odczytaj(nazwa.c_str()).IsEmpty() ? AnsiString() : UstawienieFirmySQL(baza, nazwa.c_str());
}

AnsiString Skrocony(const AnsiString& tekstSQL, int szerokosc)
{
    return "substring(" + tekstSQL + ", 1, " + ToText(szerokosc) + ")";
}

void DodajFirme(TSLVBazaDanych& baza)
{
    AnsiString teksty;
    for (const auto& kolumna : kolumny) {
        const AnsiString dana = DanaFirmySQL(baza, kolumna.ustawienieFirmy);
        teksty += ", " + (dana.IsEmpty() ? "null" : Skrocony(dana, kolumna.szerokosc));
    }
    const AnsiString rodzaj = OdczytajUstawienie(baza, {"Firma", "RodzajPodmiotu"}).value_or("");
    DodajDoHistorii(baza, {}, RodzajPodmiotuSQL(rodzaj), teksty);
}

void DodajSklepy(TSLVBazaDanych& baza)
{
    AnsiString teksty;
    for (const auto& kolumna : kolumny)
        teksty += ", " + Skrocony(kolumna.kolumnaKontrahenta ? kolumna.kolumnaKontrahenta
                                                             : WstawDoSQL(opis, {ToText(kolumna.opisKontrahenta)}),
                                  kolumna.szerokosc);
    TZapytanie sklepy(baza, R"(
        select K.KontrId, {0} as RodzajPodmiotu
        from Sklep S join Kontrahent K on K.KontrId = S.SklepId
        where not exists (select H.HKId from HistoriaKontrahenta H where H.KontrId = K.KontrId)
        order by K.KontrId)",
                      {KodSQL{WstawDoSQL(opis, {"146"})}});
    for (; !sklepy.GetEnd(); sklepy.Next()) {
        const int kontrId = sklepy.GetFields(0)->GetAsInteger();
        const std::string skad = "\n        from Kontrahent K left join Kraj R on R.KrajId = K.KontrKrajId\n"
                                 "        where K.KontrId = " +
                                 std::to_string(kontrId);
        DodajDoHistorii(baza, kontrId, RodzajPodmiotuSQL(sklepy.GetFields(1)->GetAsString()), teksty, skad.c_str());
    }
}

}    // namespace

void slvdb::UtworzHistorieKontrahentow(TSLVBazaDanych& baza)
{
    if (TZapytanie(baza, "select HKId from HistoriaKontrahenta where KontrId is null").GetEnd())
        DodajFirme(baza);
    DodajSklepy(baza);
}
