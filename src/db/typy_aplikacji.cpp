#include "typy_aplikacji.h"

#include <algorithm>
#include <iterator>

#include "USLVDB.h"

namespace {

// Backups, tools and services: they take every structure as it is.
constexpr TSLVPrawaStruktury kazda{
    .tworzyRejestr = false, .wymagaPoziomu = false, .robiZmiany = false, .sprawdzaUpgrade = false};
constexpr TSLVPrawaStruktury bezUpgrade{.tworzyRejestr = false, .sprawdzaUpgrade = false};
constexpr TSLVPrawaStruktury bezZmian{.tworzyRejestr = false, .robiZmiany = false, .sprawdzaUpgrade = false};
constexpr TSLVPrawaStruktury gotowa{.tworzyRejestr = false, .oddajeZmiany = true};

// clang-format off
constexpr TSLVAplikacja aplikacje[] = {
    {.typ = 0,                                                 .struktura = bezUpgrade},
    {.typ = typInstalator,       .nazwa = "Instalator",        .struktura = kazda},
    {.typ = typKopia,            .nazwa = "Kopia",             .struktura = kazda},
    {.typ = typZaplecze,         .nazwa = "Zaplecze",
     .robiUpgradeDanych = true, .pamietaUzytkownika = true, .ostrzegaPoLogowaniu = true, .logujeZLiniiPolecen = true},
    {.typ = typPomocnik,         .nazwa = "Pomocnik"},
    {.typ = typKupiec,           .nazwa = "Kupiec",
     .robiUpgradeDanych = true, .pamietaUzytkownika = true, .ostrzegaPoLogowaniu = true, .logujeZLiniiPolecen = true,
     .dlaCentrali = true},
    {.typ = typReplikacja,       .nazwa = "Replikacja",
     .robiUpgradeDanych = true, .wpuszczaNieaktywnych = true, .wczytujeMniejTowarow = true, .wysylaPoJednym = true},
    {.typ = typSerwerKasowy,     .nazwa = "SerwerKasowy",      .struktura = gotowa,
     .bezLudzi = true, .robiUpgradeDanych = true, .wpuszczaNieaktywnych = true, .wczytujeMniejTowarow = true},
    {.typ = typNarzedzieSQL,     .nazwa = "NarzedzieSQL",      .struktura = kazda, .pytaOHasloSerwisowe = true},
    {.typ = typNarzedzieUpgrade,                               .struktura = bezUpgrade, .piszeWpisyUpgrade = true},
    {.typ = typPrzegladarka,     .nazwa = "Przegladarka",      .struktura = kazda, .wpuszczaNieaktywnych = true},
    {.typ = typHandlowiec,       .nazwa = "Handlowiec",
     .robiUpgradeDanych = true, .pamietaUzytkownika = true},
    {.typ = typAgent,            .nazwa = "Agent",             .struktura = gotowa,
     .bezLudzi = true, .robiUpgradeDanych = true, .wpuszczaNieaktywnych = true, .wczytujeMniejTowarow = true},
    {.typ = typEDI,              .nazwa = "EDI"},
    {.typ = 16,                                                .struktura = kazda},
    {.typ = typAnalizy,          .nazwa = "Analizy"},
    {.typ = typAdministratorSQL, .nazwa = "AdministratorSQL",  .struktura = kazda},
    {.typ = typArchiwizator,     .nazwa = "Archiwizator",      .struktura = kazda},
    {.typ = typCenyFIFO,         .nazwa = "CenyFIFO",          .wpuszczaNieaktywnych = true},
    {.typ = typSklepInternetowy, .nazwa = "SklepInternetowy",  .wpuszczaNieaktywnych = true},
    {.typ = typUslugaIntegracji, .nazwa = "UslugaIntegracji",  .bezLudzi = true},
    {.typ = typZamykanieDnia,    .nazwa = "ZamykanieDnia",     .wpuszczaNieaktywnych = true},
    {.typ = typUsluga,           .nazwa = "Usluga",            .struktura = kazda},
    {.typ = typImportEksport,    .nazwa = "ImportEksport",
     .robiUpgradeDanych = true, .pamietaUzytkownika = true},
    {.typ = typUslugaERP,        .nazwa = "UslugaERP",         .struktura = kazda, .bezLudzi = true, .wpuszczaNieaktywnych = true},
    {.typ = typKonfigurator,     .nazwa = "Konfigurator",      .struktura = kazda},
    {.typ = typMonitor,          .nazwa = "Monitor",           .struktura = kazda, .bezLudzi = true, .wpuszczaNieaktywnych = true},
    {.typ = typKopia2,           .nazwa = "Kopia2",            .struktura = bezZmian},
    {.typ = typOdczytDanych,     .nazwa = "OdczytDanych",      .struktura = kazda},
    {.typ = typPanele,           .nazwa = "Panele"},
    {.typ = typGastronomia,      .nazwa = "Gastronomia"},
    {.typ = typRaporty,          .nazwa = "Raporty"},
    {.typ = typUslugaUrzadzen,   .nazwa = "UslugaUrzadzen",    .struktura = kazda},
    {.typ = typRaportyKupca,     .nazwa = "RaportyKupca"},
    {.typ = typSerwis,           .nazwa = "Serwis",            .struktura = kazda},
    {.typ = typHarmonogram,      .nazwa = "Harmonogram",       .struktura = kazda},
    {.typ = typPlatformaSklepow, .nazwa = "PlatformaSklepow",  .struktura = kazda},
    {.typ = typZamowienia,       .nazwa = "Zamowienia",        .struktura = kazda},
    {.typ = typKaucje,           .nazwa = "Kaucje",            .struktura = kazda},
    {.typ = typEFaktury,         .nazwa = "EFaktury",          .struktura = kazda},
};
// clang-format on

}    // namespace

const TSLVAplikacja& TSLVAplikacja::Typu(int typ)
{
    static constexpr TSLVAplikacja zwykla{};
    const auto* aplikacja = std::ranges::find(aplikacje, typ, &TSLVAplikacja::typ);
    return aplikacja == std::end(aplikacje) ? zwykla : *aplikacja;
}

AnsiString TSLVBazaDanych::TypAplikacji2ConnectString(int typAplikacji)
{
    const char* nazwa = TSLVAplikacja::Typu(typAplikacji).nazwa;
    return AnsiString("SLV7_") + (nazwa ? nazwa : "Program" + ToText(typAplikacji, 2));
}
