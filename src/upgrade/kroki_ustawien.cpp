#include "kroki_danych.h"
#include "nadawanie.h"
#include "tollib/TMConfig.h"
#include "tollib/TMLgTools.h"
#include "ustawienia_w_bazie.h"
#include "zapytanie.h"

// clang-format off
void slvdb::KopiujPrzecenyPodatekOdBrutto(TSLVBazaDanych& baza)
{
    KopiujUstawienia(baza, {{{"Sprzedaz", "SprzedazPodatekOdBrutto"}, {"Zakupy", "PrzecenyPodatekOdBrutto"}}});
}

void slvdb::KopiujZakupyVatDetalicznyOdBrutto(TSLVBazaDanych& baza)
{
    KopiujUstawienia(baza, {{{"Sprzedaz", "SprzedazPodatekOdBrutto"}, {"Zakupy", "ZakupyVatDetalicznyOdBrutto"}}});
}

void slvdb::KopiujBlokadeCenyZakupuNaDostawieMP(TSLVBazaDanych& baza)
{
    KopiujUstawienia(baza, {{{"Zakupy", "BlokadaCenyZakupuNaDostawach"}, {"Zakupy", "BlokadaCenyZakupuNaDostawieMP"}}});
}

void slvdb::KopiujBlokadeDostawcowNaDostawieMP(TSLVBazaDanych& baza)
{
    KopiujUstawienia(baza, {{{"Zakupy", "BlokadaDostawcowNaDostawach"}, {"Zakupy", "BlokadaDostawcowNaDostawieMP"}}});
}

void slvdb::KopiujUstawieniaKoduWlasnegoGKT(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {260}, Posiada(0) + " and " + Posiada(1));
    KopiujUstawienia(baza, {
        {{"Wykazy", "JakTworzycKodWlasny"}, {"Wykazy", "GKTJakTworzycKodWlasny"}},
        {{"Wykazy", "PrefixKoduWlasnego"},  {"Wykazy", "GKTPrefixKoduWlasnego"}},
        {{"Wykazy", "GPierwszyKodWlasny"},  {"Wykazy", "GKTPierwszyKodWlasny"}},
    });
}

void slvdb::PrzeniesFaktOdbZobowNaleznNaWydruku(TSLVBazaDanych& baza)
{
    constexpr TUstawienie dawne = {"Inne", "FaktOdbZobowNaleznNaWydruku"};
    KopiujUstawienia(baza, {{dawne, {"Sprzedaz", dawne.nazwa}}});
    UsunUstawienie(baza, dawne);
}

void slvdb::KopiujWydaniaWDrodze(TSLVBazaDanych& baza)
{
    KopiujUstawienia(baza, {
        {{"Zakupy", "DostawyWDrodze"},       {"Sprzedaz", "SprzedazWydaniaWDrodze"}},
        {{"Zakupy", "SlvEDIDostawyWDrodze"}, {"Sprzedaz", "SprzedazSlvEDIWydaniaWDrodze"}},
    });
}

void slvdb::KopiujSlvEDIDostawyWDrodze(TSLVBazaDanych& baza)
{
    constexpr TUstawienie wspolne = {"Zakupy", "SlvEDIDostawyWDrodze"};
    if (OdczytajUstawienie(baza, wspolne).value_or("").Length())
        KopiujUstawienia(baza, {
            {wspolne, {"Zakupy", "SlvEDIDostawyWDrodzeMP"}},
            {wspolne, {"Zakupy", "SlvEDIDostawyWDrodzePW"}},
        });
}

void slvdb::KopiujAnalizeTowWyprzedazowych(TSLVBazaDanych& baza)
{
    constexpr TUstawienie wspolne = {"Zakupy", "ZakupyAnalizaTowWyprzedazowy"};
    KopiujUstawienia(baza, {
        {wspolne, {"Zakupy", "ZakupyAnalizaTowWyprzedazowyMP"}},
        {wspolne, {"Zakupy", "SlvEDIAnalizaTowWyprzedazowy"}},
        {wspolne, {"Zakupy", "SlvEDIAnalizaTowWyprzedazowyMP"}},
    });
}

void slvdb::UstawSlvEDIAnalizaKontrNaDost(TSLVBazaDanych& baza)
{
    constexpr TUstawienie analiza = {"Zakupy", "SlvEDIAnalizaKontrNaDost"};
    if (OdczytajLiczbe(baza, {"Zakupy", "SlvEDIGenRozbZDostKontrakt"}, -1) > 0)
        ZapiszUstawienie(baza, analiza, "2");
    KopiujUstawienia(baza, {{analiza, {"Zakupy", "SlvEDIAnalizaKontrNaDostMP"}}});
}

void slvdb::KopiujAnalizeKontraktow(TSLVBazaDanych& baza)
{
    constexpr TUstawienie analiza = {"Zakupy", "ZakupyAnalizaKontraktow"};
    constexpr TUstawienie cenaSp = {"Zakupy", "ZakupyAnlizaKontrakowCenaSp"};       // spelt so in every program
    KopiujUstawienia(baza, {
        {analiza, {"Zakupy", "ZakupyAnalizaKontraktowMP"}},
        {analiza, {"Zakupy", "ZakupyAnalizaKontraktowDostPal"}},
        {cenaSp,  {"Zakupy", "ZakupyAnlizaKontrakowCenaSpMP"}},
        {cenaSp,  {"Zakupy", "ZakupyAnlizaKontrakowCenaSpKartaTow"}},
        {cenaSp,  {"Zakupy", "ZakupyAnlizaKontrakowCenaSpDostPal"}},
    });
}

void slvdb::KopiujUstawieniaDostawPaliwa(TSLVBazaDanych& baza)
{
    KopiujUstawienia(baza, {
        {{"Zakupy", "BlokadaDostawcowNaDostawach"},  {"Zakupy", "BlokadaDostawcowNaDostawachPaliwa"}},
        {{"Zakupy", "BlokadaCenyZakupuNaDostawach"}, {"Zakupy", "BlokadaCenyZakupuNaDostawachPaliwa"}},
        {{"Zakupy", "ZakupyAnalizaTowWyprzedazowy"}, {"Zakupy", "ZakupyAnalizaTowWyprzedazowyPaliwa"}},
        {{"Zakupy", "ZakupyAnalizaHZCZakPZMP"},      {"Zakupy", "ZakupyAnalizaHZCZakMP"}},
        {{"Zakupy", "ZakupyAnalizaHZCZakPZMP"},      {"Zakupy", "ZakupyAnalizaHZCZakPaliwa"}},
        {{"Zakupy", "SlvEDIAnalizaHZCZakNaDokPZMP"}, {"Zakupy", "SlvEDIAnalizaHZCZakNaDokMP"}},
    });
}
// clang-format on

void slvdb::UstawFPlatPrzelewOd15k(TSLVBazaDanych& baza)
{
    constexpr TKopiaUstawienia grupy[] = {
        {{"Sprzedaz", "SprzedazWarunkiPlatnosciZPlatnika"}, {"Sprzedaz", "SprzedazFPlatPrzelewOd15k"}},
        {{"Zakupy", "ZakupyWarunkiPlatnosciZPlatnika"}, {"Zakupy", "ZakupyFPlatPrzelewOd15k"}},
    };
    for (const auto& [warunkiZPlatnika, przelewOd15k] : grupy)
        if (OdczytajLiczbe(baza, warunkiZPlatnika, -1) == 0)
            ZapiszUstawienie(baza, przelewOd15k, "0");
}

// Value 3 of the block used to stand for both settings.
void slvdb::RozdzielBlokadeReplikacjiKontrahentow(TSLVBazaDanych& baza)
{
    constexpr TUstawienie blokada = {"Centrala", "BlokadaReplikacjiKth"};
    constexpr TUstawienie bezDanych = {"Centrala", "KlienciBezDanychOs"};
    if (OdczytajLiczbe(baza, blokada, -1) == 3 && !OdczytajUstawienie(baza, bezDanych)) {
        ZapiszUstawienie(baza, blokada, "2");
        ZapiszUstawienie(baza, bezDanych, "1");
    }
}

void slvdb::UsunEksportJpkCDATAWPolachTxt(TSLVBazaDanych& baza)
{
    UsunUstawienie(baza, {"Inne", "EksportJpkCDATAWPolachTxt"});
}

void slvdb::DodajPoziomyRabatowKasowych(TSLVBazaDanych& baza)
{
    constexpr const char* poziomy[] = {"0", "0,05", "0,1", "0,15", "0,2", "0,25", "0,3", "0,35", "0,4", "0,45"};

    TZapytanie zapisane(baza,
                        "select ParNazwa from Konfig where ParGrupa = 'RabatyKasowe' and ParNazwa like 'Poziom%'");
    if (zapisane.GetCount() == std::ssize(poziomy))
        return;
    for (int i = 0; i < std::ssize(poziomy); ++i) {
        const std::string nazwa = "Poziom" + std::to_string(i);
        const TUstawienie poziom = {"RabatyKasowe", nazwa.c_str()};
        if (!OdczytajUstawienie(baza, poziom))
            ZapiszUstawienie(baza, poziom, poziomy[i]);
    }
}

// Phrases for the titles of bank transfers, kept as one text.
void slvdb::DodajTekstyTytuluPrzelewu(TSLVBazaDanych& baza)
{
    // clang-format off
    constexpr struct { const char *klucz, *tekst; } zwroty[] = {
        {"SLVWINUptekstyAdd",       "PRO FORMA NR"},
        {"SLVWINUptekstyAdd_00001", "nr"},
        {"SLVWINUptekstyAdd_00002", "faktura"},
        {"SLVWINUptekstyAdd_00003", "faktury"},
        {"SLVWINUptekstyAdd_00004", "faktura nr"},
        {"SLVWINUptekstyAdd_00005", "zapłata"},
        {"SLVWINUptekstyAdd_00006", "zapłata za"},
        {"SLVWINUptekstyAdd_00007", "zapłata za FV"},
        {"SLVWINUptekstyAdd_00008", "zapłata za FV nr"},
        {"SLVWINUptekstyAdd_00009", "zapł."},
        {"SLVWINUptekstyAdd_00010", "zap."},
        {"SLVWINUptekstyAdd_00011", "tytułem"},
        {"SLVWINUptekstyAdd_00012", "tyt."},
        {"SLVWINUptekstyAdd_00013", "za"},
        {"SLVWINUptekstyAdd_00014", "proforma"},
        {"SLVWINUptekstyAdd_00015", "fv"},
        {"SLVWINUptekstyAdd_00016", "fv nr"},
        {"SLVWINUptekstyAdd_00017", "fv vat"},
        {"SLVWINUptekstyAdd_00018", "przelew za"},
        {"SLVWINUptekstyAdd_00019", "zamówienie"},
        {"SLVWINUptekstyAdd_00020", "zamówienie nr"},
    };
    // clang-format on
    AnsiString tekst;
    for (const auto& zwrot : zwroty)
        tekst += AnsiString(tekst.IsEmpty() ? "" : ";") +
                 TMLgTools::GetString("SlvDB_USLVUpgr", zwrot.klucz, 0, zwrot.tekst);

    TMConfig zapisywane;
    constexpr int miesciSie = 255;    // characters in one setting
    for (int od = 0; od < tekst.Length(); od += miesciSie)
        zapisywane.Param("TYT_PRZELEW_" + ToText(od / miesciSie)).SetValue(tekst.Substring(od, miesciSie));
    baza.ZapiszKonfiguracje(&zapisywane, "TXT_POM_TYT_PRZELEW");
}
