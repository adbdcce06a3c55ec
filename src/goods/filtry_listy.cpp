#include "filtry_listy.h"

#include <iterator>

#include "USlvTRes.h"
#include "tollib/TMLgTools.h"

namespace {

using TWarunki = TSLVWarunkiListyTowarow;

// clang-format off
#define KLUCZ "TSLVWyniWyliczDoAOpisPol"
constexpr TPoleFiltru polaTowarow[] = {
    {filtrTekstu, "Nazwa",                KLUCZ "_00023",  "Nazwa",                   true,  {.Pole = poleNazwa}},
    {filtrTekstu, "Skrot",                KLUCZ "_00024",  "Nazwa skrócona",          true,  {.Pole = poleSkrot}},
    {filtrTekstu, "Indeks1",              KLUCZ "_00025",  "SWW",                     false, {.Pole = poleIndeks1}},
    {filtrTekstu, "Indeks2",              KLUCZ "_00026",  "PKWiU",                   false, {.Pole = poleIndeks2}},
    {filtrTekstu, "CKU",                  KLUCZ "_00027",  "CKU",                     false, {.Pole = poleCKU}},
    {filtrTekstu, "Kod",                  KLUCZ "_00028",  "Kod",                     false, {.Pole = poleKod}},
    {filtrTekstu, "Kategoria",            KLUCZ "_00029",  "Kategoria",               false, {.Slownik = slownikKategoria}},
    {filtrTekstu, "Asortyment",           KLUCZ "_00030",  "Asortyment",              false, {.Slownik = slownikAsort}},
    {filtrTekstu, "Opis1",                KLUCZ "_00031",  "Opis 1",                  false, {.Pole = poleOpis1}},
    {filtrTekstu, "Opis2",                KLUCZ "_00032",  "Opis 2",                  false, {.Pole = poleOpis2}},
    {filtrTekstu, "Opis3",                KLUCZ "_00033",  "Opis 3",                  false, {.Pole = poleOpis3}},
    {filtrTekstu, "Opis4",                KLUCZ "_00034",  "Opis 4",                  false, {.Pole = poleOpis4}},
    {filtrTekstu, "NazwaProducenta",      KLUCZ "_00035",  "Producent",               false, {.Pole = poleNazwaProducenta}},
    {filtrLiczb,  "TowId",                KLUCZ "_00036",  "Id towaru",               false, {.Pole = poleTowId}},
    {filtrLiczb,  "CenaEw",               KLUCZ "_00037",  "Cena ewidencyjna",        false, {.Pole = poleCenaEw, .Precyzja = 2}},
    {filtrLiczb,  "CenaDet",              KLUCZ "_00038",  "Cena detaliczna",         true,  {.Pole = poleCenaDet, .Precyzja = 2, .ZPodatkiem = true}},
    {filtrLiczb,  "CenaHurt",             KLUCZ "_00039",  "Cena hurtowa",            true,  {.Pole = poleCenaHurt, .Precyzja = 2, .ZPodatkiem = true}},
    {filtrLiczb,  "CenaNoc",              KLUCZ "_00040",  "Cena nocna",              true,  {.Pole = poleCenaNoc, .Precyzja = 2, .ZPodatkiem = true}},
    {filtrLiczb,  "CenaDod",              KLUCZ "_00041",  "Cena dodatkowa",          true,  {.Pole = poleCenaDod, .Precyzja = 2, .ZPodatkiem = true}},
    {filtrLiczb,  "Stawka",               KLUCZ "_00042",  "Stawka VAT",              false, {.Pole = poleStawka, .Precyzja = 2, .Mnoznik = 0.0001}},
    {filtrLiczb,  "IloscZBlokada",        KLUCZ "_00043",  "Ilość dostępna",          false, {.Pole = poleIloscZBlokada, .Precyzja = 4}},
    {filtrTekstu, "KodCN",                KLUCZ,           "Kod CN",                  false, {.Pole = poleKodCN}},
    {filtrTekstu, "GrupaGTU",             KLUCZ "_00001",  "Grupa GTU",               false, {.Pole = poleGrupaGTU}},
    {filtrTekstu, "KodSklepu",            KLUCZ "_00002",  "Kod sklepu",              false, {.Pole = poleKodSklepu}},
    {filtrLiczb,  "Marza",                KLUCZ "_00015",  "Marża zał.%",             false,
     {.Precyzja = 2, .ZDwoch = &TWarunki::ObliczMarze, .Skladniki = {poleMarza, poleOpcjaMarzy}}},
    {filtrLiczb,  "MarzaEf",              KLUCZ "_00016",  "Marża rz.%",              false,
     {.Precyzja = 2, .ZDwoch = &TWarunki::ObliczMarzeEf, .Skladniki = {poleCenaEw, poleCenaDet}}},
    {filtrLiczb,  "HurtRabat",            KLUCZ "_00017",  "Rab hurt zał.",           false,
     {.Precyzja = 2, .ZTrzech = &TWarunki::ObliczHurtRabat, .Skladniki = {poleHurtRabat, poleOpcjaMarzy, poleOpcjaRabatu}}},
    {filtrLiczb,  "HurtRabatEf",          KLUCZ "_00018",  "Rab hurt rz.",            false,
     {.Precyzja = 2, .ZTrzech = &TWarunki::ObliczHurtRabatEf, .Skladniki = {poleCenaEw, poleCenaHurt, poleCenaDet}}},
    {filtrLiczb,  "NocNarzut",            KLUCZ "_00019",  "Narz noc zał.",           false,
     {.Precyzja = 2, .ZTrzech = &TWarunki::ObliczNocNarzut, .Skladniki = {poleNocNarzut, poleOpcjaMarzy, poleOpcjaNarzutu}}},
    {filtrLiczb,  "NocNarzutEf",          KLUCZ "_00020",  "Narz noc rz.",            false,
     {.Precyzja = 2, .ZTrzech = &TWarunki::ObliczNocNarzutEf, .Skladniki = {poleCenaEw, poleCenaNoc, poleCenaDet}}},
    {filtrLiczb,  "IleWCalosci",          KLUCZ "_00021",  "Ile kg/litr",             false, {.Pole = poleIleWCalosci, .Precyzja = 4}},
    {filtrLiczb,  "IleWZgrzewce",         KLUCZ "_00044",  "Ilość w opak. zbiorczym", false, {.Pole = poleIleWZgrzewce, .Precyzja = 4}},
    {filtrLiczb,  "PrefPLU",              KLUCZ "_00045",  "Pref. nr na kasie",       false, {.Pole = polePrefPLU}},
    {filtrTekstu, "Kraj",                 KLUCZ "_00046",  "Kraj pochodzenia",        false, {.Slownik = slownikKraj}},
    {filtrTekstu, "JM",                   KLUCZ "_00047",  "JM",                      false, {.Slownik = slownikJM}},
    {filtrTekstu, "JMCenyJednostkowej",   KLUCZ "_00048",  "JM ile kg/litrów",        false, {.Slownik = slownikJMCenyJednostkowej}},
    {filtrTekstu, "Lokalizacja",          nullptr,         "Lokalizacja",             false, {.Pole = poleLokalizacja}},
    {filtrTekstu, "NazwaProducentaSkrot", nullptr,         "Producent skrót",         false, {.Pole = poleNazwaProducentaSkrot}},
};
constexpr TPoleFiltru polaArtykulow[] = {
    {filtrTekstu, "ArtNazwa", KLUCZ "_00022", "Nazwa artykułu", true, {.Pole = poleArtNazwa}},
};
#undef KLUCZ
// clang-format on

}    // namespace

const TPoleFiltru* slvdb::PoleFiltru(bool artykuly, int i)
{
    const int ile = static_cast<int>(artykuly ? std::size(polaArtykulow) : std::size(polaTowarow));
    if (i < 0 || i >= ile)
        return nullptr;
    return artykuly ? &polaArtykulow[i] : &polaTowarow[i];
}

bool TSLVWynikListyTowarow::WyliczDostepnePolaFiltrowaniaKontekstowego(bool artykuly, int i,
                                                                       TSLVTypFiltraKontekstowego& typ,
                                                                       AnsiString& nazwa, AnsiString& opis,
                                                                       bool& wyrozniony)
{
    const TPoleFiltru* const pole = PoleFiltru(artykuly, i);
    if (!pole)
        return false;
    typ = pole->Typ;
    nazwa = pole->Nazwa;
    opis = pole->Klucz ? TMLgTools::GetString("SlvDB_USlvTRes", pole->Klucz, 0, pole->Opis) : pole->Opis;
    wyrozniony = pole->Wyrozniony;
    return true;
}
