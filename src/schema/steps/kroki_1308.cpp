#include "kroki.h"

#include <algorithm>

#include "USLVDB.h"
#include "USLVDBEr.h"

namespace {

using Kolumny = std::vector<const char*>;

bool JestKazda(TSLVBazaDanych& baza, const char* tabela, const Kolumny& kolumny)
{
    return std::ranges::none_of(kolumny, [&](const char* kolumna) { return BrakKolumny(tabela, kolumna)(baza); });
}

// The tables of settings had other columns once.
bool JestDawnyKonfigReg(TSLVBazaDanych& baza)
{
    return baza.SprawdzCzyJestTabelaONazwie("KonfigReg") &&
           !JestKazda(baza, "KonfigReg", {"RegId", "UzId", "Prefix", "Stanowisko", "Lokalizacja", "Sciezka", "Zmiana"});
}

// Its rows belong to those of KonfigReg and go with them.
bool JestDawnyKonfigRegParam(TSLVBazaDanych& baza)
{
    return baza.SprawdzCzyJestTabelaONazwie("KonfigRegParam") &&
           (!JestKazda(baza, "KonfigRegParam", {"RegId", "Nazwa", "Kolejnosc", "Typ", "Dane"}) ||
            JestDawnyKonfigReg(baza));
}

void SprawdzRejestrUpgrade(TSLVBazaDanych& baza)
{
    if (!JestKazda(baza, "Wersja_7_2", {"SpokoSLV", "SpokoJSLVRepl", "SpokoVantor"}))
        throw ESLVDBError(bladWeryfikacjiStruktury, "1342", nullptr);
}

}    // namespace

// clang-format off

std::vector<Krok> slvdb::Kroki1308()
{
    return {
{1308, {
    Kolumna("Dok", "DataWystKSeF", "datetime null"),
    Kolumna("SklepDok", "DataWystKSeF", "datetime null"),
}},
{1309, {
    Kolumna("Regula", "ZmianaEtykiet", "datetime null"),
    Kolumna("Regula", "StatusEtykiet", "smallint null"),
    Tabela("RegulaEtykiety", R"(
        RegulaId  numeric(9)  not null,
        Parametr  smallint    not null)",
        "PK_RegulaEtykiety", "RegulaId, Parametr", {
        KluczObcy("FK_RegulaEtykiety_Regula", "RegulaId", "Regula")}),
    Tabela("RegulaDomyslneEtykiety", R"(
        Typ       smallint  not null,
        Parametr  smallint  not null)",
        "PK_RegulaDomyslneEtykiety", "Typ, Parametr"),
}},
{1310, {
    Kolumna("HarmWpis", "Opis", "varchar(255) null"),
}},
{1311, {
    Tabela("HistoriaKontrahenta", R"(
        HKId            numeric(9)    identity,
        KontrId         numeric(9)    null,
        Nazwa           varchar(255)  null,
        Imie            varchar(255)  null,
        Nazwisko        varchar(255)  null,
        Ulica           varchar(60)   null,
        NrDomu          varchar(29)   null,
        NrLokalu        varchar(9)    null,
        Kod             varchar(10)   null,
        Poczta          varchar(40)   null,
        Miasto          varchar(40)   null,
        Gmina           varchar(40)   null,
        Powiat          varchar(40)   null,
        Wojewodztwo     varchar(40)   null,
        KodKraju        varchar(10)   null,
        NazwaKraju      varchar(60)   null,
        EMail           varchar(120)  null,
        Telefon         varchar(60)   null,
        Fax             varchar(60)   null,
        Bank            varchar(255)  null,
        Konto           varchar(60)   null,
        NIP             varchar(40)   null,
        NumerBDO        varchar(9)    null,
        NumerEORI       varchar(20)   null,
        GLN             varchar(13)   null,
        RodzajPodmiotu  smallint      null,
        WazneOd         datetime      not null,
        Zmiana          datetime      not null)",
        "PK_HistoriaKontrahenta", "HKId", {
        KluczObcy("FK_HistoriaKontrahenta_KontrId", "KontrId", "Kontrahent"),
        Indeks("idx_HistKontr_KontrIdWazneOd", "KontrId, WazneOd"),
        Indeks("idx_HistKontr_KontrIdZmiana", "Zmiana")}),
    Tabela("SklepHistoriaKontrahenta", R"(
        SklepId         numeric(9)    not null,
        SklepHKId       numeric(9)    not null,
        SklepKontrId    numeric(9)    null,
        Nazwa           varchar(255)  null,
        Imie            varchar(255)  null,
        Nazwisko        varchar(255)  null,
        Ulica           varchar(60)   null,
        NrDomu          varchar(29)   null,
        NrLokalu        varchar(9)    null,
        Kod             varchar(10)   null,
        Poczta          varchar(40)   null,
        Miasto          varchar(40)   null,
        Gmina           varchar(40)   null,
        Powiat          varchar(40)   null,
        Wojewodztwo     varchar(40)   null,
        KodKraju        varchar(10)   null,
        NazwaKraju      varchar(60)   null,
        EMail           varchar(120)  null,
        Telefon         varchar(60)   null,
        Fax             varchar(60)   null,
        Bank            varchar(255)  null,
        Konto           varchar(60)   null,
        NIP             varchar(40)   null,
        NumerBDO        varchar(9)    null,
        NumerEORI       varchar(20)   null,
        GLN             varchar(13)   null,
        RodzajPodmiotu  smallint      null,
        WazneOd         datetime      not null,
        Zmiana          datetime      not null)",
        "PK_SklepHistoriaKontrahenta", "SklepId, SklepHKId", {
        KluczObcy("FK_SklepHistoriaKontrahenta_SklepId", "SklepId", "Sklep")}),
    Kolumna("Dok", "DaneWystId", "numeric(9) null", {
        KluczObcy("FK_Dok_DaneWystId", "DaneWystId", "HistoriaKontrahenta", "HKId")}),
    Kolumna("SklepDok", "SklepDaneWystId", "numeric(9) null", {
        KluczObcy("FK_SklepDok_SklepDaneWystId", "SklepId, SklepDaneWystId", "SklepHistoriaKontrahenta",
                  "SklepId, SklepHKId")}),
}},
{1312, {
    Kolumna("FormaPlatnVnt7", "KSeFFormaId", "numeric(9) null"),
    Kolumna("SklepFormaPlatnVnt7", "KSeFFormaId", "numeric(9) null"),
}},
{1313, {
    Kolumna("Odbiorca", "Kod", "varchar(30) null"),
}},
{1314, {
    Tabela("TowOpak", R"(
        TowId        numeric(9)     not null,
        Znaczenie    smallint       not null,
        Kolejnosc    smallint       not null,
        OpakId       numeric(9)     not null,
        Opcja1       smallint       null,
        Opcja2       smallint       null,
        Opcja3       smallint       null,
        Przelicznik  decimal(15,4)  null,
        MinIlosc     decimal(15,4)  null,
        MaxIlosc     decimal(15,4)  null)",
        "PK_TOWOPAK", "TowId, Znaczenie, Kolejnosc", {
        KluczObcy("Ref_TowOpakTow", "TowId", "Towar"),
        KluczObcy("Ref_TowOpakOpak", "OpakId", "Towar", "TowId"),
        Indeks("idx_TowOpakOpak", "OpakId asc")}),
    Tabela("SklepTowOpak", R"(
        SklepId      numeric(9)     not null,
        SklepTowId   numeric(9)     not null,
        Znaczenie    smallint       not null,
        Kolejnosc    smallint       not null,
        SklepOpakId  numeric(9)     not null,
        Opcja1       smallint       null,
        Opcja2       smallint       null,
        Opcja3       smallint       null,
        Przelicznik  decimal(15,4)  null,
        MinIlosc     decimal(15,4)  null,
        MaxIlosc     decimal(15,4)  null)",
        "PK_SKTOWOPAK", "SklepId, SklepTowId, Znaczenie, Kolejnosc", {
        KluczObcy("Ref_SkTowOpakTow", "SklepId, SklepTowId", "SklepTowar"),
        KluczObcy("Ref_SkTowOpakOpak", "SklepId, SklepOpakId", "SklepTowar", "SklepId, SklepTowId"),
        Indeks("idx_SkTowOpakOpak", "SklepId asc, SklepOpakId asc")}),
}},
{1315, {
    Kolumna("Rozlicza", "DodRozliczenie", "decimal(15,4) null"),
    Kolumna("SklepRozlicza", "DodRozliczenie", "decimal(15,4) null"),
}},
{1316, {
    Kolumna("Dok", "Opcja9", "smallint null"),
    Kolumna("Dok", "Opcja10", "smallint null"),
    Kolumna("Dok", "Opcja11", "smallint null"),
    Kolumna("Dok", "Opcja12", "smallint null"),
    Kolumna("SklepDok", "Opcja9", "smallint null"),
    Kolumna("SklepDok", "Opcja10", "smallint null"),
    Kolumna("SklepDok", "Opcja11", "smallint null"),
    Kolumna("SklepDok", "Opcja12", "smallint null"),
}},
{1317, {
    Kolumna("RegulaDomyslneEtykiety", "Nazwa", "varchar(255) null"),
    Kolumna("RegulaDomyslneEtykiety", "Opcja", "smallint not null default 0"),
    Kolumna("RegulaDomyslneEtykiety", "PoleDyn", "smallint not null default 0"),
    Kolumna("RegulaEtykiety", "Nazwa", "varchar(255) null"),
    Kolumna("RegulaEtykiety", "Opcja", "smallint not null default 0"),
    Kolumna("RegulaEtykiety", "PoleDyn", "smallint not null default 0"),
}},
{1318, {
    Kolumna("HarmRap", "EmId", "numeric(9) null", {
        KluczObcy("FK_HarmRap_EmId", "EmId", "Email")}),
}},
{1319, {
    Kolumna("DokKurs", "WalKwota", "decimal(15,4) null"),
    Kolumna("SklepDokKurs", "WalKwota", "decimal(15,4) null"),
}},
{1320, {
    Kolumna("Asort", "DMSerwer", "varchar(10) null"),
}},
{1321, {
    Tabela("DokBon", R"(
        DokId           numeric(9)     not null,
        KolejnoscBonu   smallint       not null,
        KodBonu         varchar(40)    null,
        NazwaSerwisu    varchar(25)    null,
        IdTransakcji    varchar(40)    null,
        TypBonu         smallint       null,
        WartoscBonu     numeric(16,4)  null,
        CzasTransakcji  datetime       null,
        WalId           numeric(9)     null,
        FormPlatnId     numeric(9)     null)",
        "PK_DOKBON", "DokId, KolejnoscBonu", {
        KluczObcy("Ref_DokBonDok", "DokId", "Dok"),
        KluczObcy("Ref_DokBonWaluta", "WalId", "Waluta"),
        KluczObcy("Ref_DokBonFromaPlatnVnt7", "FormPlatnId", "FormaPlatnVnt7", "FormaId")}),
    Tabela("SklepDokBon", R"(
        SklepId           numeric(9)     not null,
        SklepDokId        numeric(9)     not null,
        KolejnoscBonu     smallint       not null,
        KodBonu           varchar(40)    null,
        NazwaSerwisu      varchar(25)    null,
        IdTransakcji      varchar(40)    null,
        TypBonu           smallint       null,
        WartoscBonu       numeric(16,4)  null,
        CzasTransakcji    datetime       null,
        SklepWalId        numeric(9)     null,
        SklepFormPlatnId  numeric(9)     null)",
        "PK_SKDOKBON", "SklepId, SklepDokId, KolejnoscBonu", {
        KluczObcy("Ref_SkDokBonDok", "SklepId, SklepDokId", "SklepDok"),
        KluczObcy("Ref_SkDokBonWaluta", "SklepId, SklepWalId", "SklepWaluta")}),
}},
{1322, {
    Szerokosc("Zmiana", "Tekst", 255, true),
}},
{1324, {
    Kolumna("Rozlicza", "PomRozliczenie", "decimal(15,4) null"),
    Kolumna("SklepRozlicza", "PomRozliczenie", "decimal(15,4) null"),
}},
{1325, {
    Kolumna("Kontrahent", "FormaPrawna", "smallint null"),
}},
{1326, {
    Kolumna("PozDok", "SledzPartii", "smallint null"),
    Kolumna("SklepPozDok", "SledzPartii", "smallint null"),
}},
{1327, {
    Kolumna("SklepKontr", "FormaPrawna", "smallint null"),
}},
{1328, {
    Gdy(JestDawnyKonfigRegParam, {
        Sql("delete from KonfigRegParam"),
        Sql("drop table KonfigRegParam")}),
    Gdy(JestDawnyKonfigReg, {
        Sql("delete from KonfigReg"),
        Sql("drop table KonfigReg")}),
    Tabela("KonfigReg", R"(
        RegId        numeric(9)    identity,
        UzId         numeric(9)    null,
        Prefix       smallint      not null,
        Stanowisko   varchar(255)  null,
        Lokalizacja  smallint      not null,
        Sciezka      varchar(255)  not null,
        Zmiana       datetime      not null)",
        "PK_KonfigReg", "RegId", {
        Indeks("idx_KonfigReg", "Sciezka")}),
    Tabela("KonfigRegParam", R"(
        RegId      numeric(9)    not null,
        Nazwa      varchar(255)  binary not null,
        Kolejnosc  smallint      not null,
        Typ        smallint      not null,
        Dane       varchar(255)  not null)",
        "PK_KonfigRegParam", "RegId, Nazwa, Kolejnosc", {
        KluczObcy("FK_KonfRegParReg", "RegId", "KonfigReg")}),
    Kolumna("Uzytkownik", "KonfigRegTypZapisu", "smallint null"),
    Kolumna("Rola", "KonfigRegZRoli", "smallint null"),
    Kolumna("Rola", "KonfigRegTypZapisu", "smallint null"),
}},
{1329, {
    Tabela("FrakcjaDRS", R"(
        FrakId       numeric(9)     identity,
        Nazwa        varchar(255)   not null,
        Kod          varchar(40)    not null,
        Grupa        varchar(120)   not null,
        Aktywny      smallint       not null,
        Zmiana       datetime       not null,
        CentrFrakId  numeric(9)     null,
        CenaZak      decimal(15,4)  null,
        CenaDet      decimal(15,4)  null,
        ExtOperator  varchar(40)    null,
        ExtId        varchar(40)    null,
        ExtAktywny   smallint       null)",
        "PK_FrakcjaDRS", "FrakId"),
    Kolumna("Towar", "FrakId", "numeric(9) null", {
        Indeks("idx_TowarFrakId", "FrakId asc")}),
}},
{1330, {
    Tabela("OpakDRS", R"(
        OpakId       numeric(9)     identity,
        Nazwa        varchar(255)   not null,
        EAN          varchar(120)   not null,
        Aktywny      smallint       not null,
        Zmiana       datetime       not null,
        CenaKaucji   decimal(15,4)  null,
        TowId        numeric(9)     null,
        ExtOperator  varchar(40)    null,
        ExtOpakId    varchar(120)   null,
        ExtFrakId    varchar(40)    null)",
        "PK_OpakDRS", "OpakId", {
        Indeks("idx_OpakDRSEAN", "EAN asc"),
        Indeks("idx_OpakDRSZmiana", "Zmiana asc"),
        Indeks("idx_OpakDRSTowId", "TowId asc"),
        Indeks("idx_OpakDRSExtOpakId", "ExtOperator asc, ExtOpakId asc"),
        Indeks("idx_OpakDRSExtFrakId", "ExtOperator asc, ExtFrakId asc")}),
    Tabela("DaneOpakDRS", R"(
        OpakId     numeric(9)    not null,
        Znaczenie  smallint      not null,
        Kolejnosc  smallint      not null,
        Wartosc    varchar(255)  not null)",
        "PK_DaneOpakDRS", "OpakId, Znaczenie, Kolejnosc", {
        KluczObcy("FK_DaneOpakDRS", "OpakId", "OpakDRS")}),
}},
{1331, {
    Kolumna("Dostawca", "MinLogistyczne", "decimal(15,4) null"),
    Kolumna("SklepDost", "MinLogistyczne", "decimal(15,4) null"),
}},
{1332, {
    Kolumna("Dok", "Kwota13", "decimal(15,4) null"),
    Kolumna("SklepDok", "Kwota13", "decimal(15,4) null"),
    Kolumna("Dok", "Kwota14", "decimal(15,4) null"),
    Kolumna("SklepDok", "Kwota14", "decimal(15,4) null"),
    Kolumna("Dok", "Kwota15", "decimal(15,4) null"),
    Kolumna("SklepDok", "Kwota15", "decimal(15,4) null"),
    Kolumna("Dok", "Kwota16", "decimal(15,4) null"),
    Kolumna("SklepDok", "Kwota16", "decimal(15,4) null"),
}},
{1333, {
    Kolumna("SklepFlagi", "DoKiedyZamowienie", "datetime null"),
    Kolumna("PozCennikDok", "DoKiedyZamowienie", "datetime null"),
    Kolumna("PozCennikDok", "ZmDoKiedyZamowienie", "smallint null"),
}},
{1334, {
    Szerokosc("Kasa", "NrUnikatowy", 255, false),
    Szerokosc("SklepKasa", "NrUnikatowy", 255, false),
}},
{1335, {
    Kolumna("HarmRap", "EksportDynamiczny", "smallint null"),
}},
{1336, {
    Tabela("BuforEtykiet", R"(
        EtykId      numeric(9)    identity,
        UzId        numeric(9)    not null,
        Stanowisko  varchar(255)  not null,
        Drukarka    varchar(255)  not null,
        Sterownik   varchar(40)   not null,
        IleEtykiet  smallint      not null,
        ZasobId     numeric(9)    not null,
        Zmiana      datetime      not null,
        Naglowek    varchar(255)  not null)",
        "PK_BuforEtykiet", "EtykId", {
        KluczObcy("FK_BuforEtykUzId", "UzId", "Uzytkownik")}),
}},
{1338, {
    Kolumna("StanPrtMag", "Zmiana", "datetime null", {
        Indeks("idx_StanPrtZmiana", "Zmiana desc")}),
}},
{1339, {
    Tabela("HistImp", R"(
        ImpId      numeric(9)  identity,
        Kiedy      datetime    not null,
        TypDanych  smallint    not null,
        Aktywny    smallint    not null,
        Zmiana     datetime    not null)",
        "PK_HistImp", "ImpId", {
        Indeks("idx_HistImpTypKiedy", "TypDanych asc, Kiedy asc"),
        Indeks("idx_HistImpZmiana", "Zmiana desc")}),
    Tabela("HistImpWart", R"(
        ImpId  numeric(9)     not null,
        TabId  numeric(9)     not null,
        Przed  decimal(15,4)  null,
        Po     decimal(15,4)  null)",
        "PK_HistImpWart", "ImpId, TabId", {
        Indeks("idx_HistImpWartTabId", "TabId asc"),
        KluczObcy("FK_HistImpWart", "ImpId", "HistImp")}),
    Tabela("SklepHistImp", R"(
        SklepId     numeric(9)  not null,
        SklepImpId  numeric(9)  not null,
        Kiedy       datetime    not null,
        TypDanych   smallint    not null,
        Aktywny     smallint    not null,
        Zmiana      datetime    not null)",
        "PK_SkHistImp", "SklepId, SklepImpId", {
        Indeks("idx_SkHistImpSklepTypKiedy", "SklepId asc, TypDanych asc, Kiedy asc")}),
    Tabela("SklepHistImpWart", R"(
        SklepId     numeric(9)     not null,
        SklepImpId  numeric(9)     not null,
        SklepTabId  numeric(9)     not null,
        Przed       decimal(15,4)  null,
        Po          decimal(15,4)  null)",
        "PK_SkHistImpWart", "SklepId, SklepImpId, SklepTabId", {
        Indeks("idx_SkHistImpWartTab", "SklepId asc, SklepTabId asc"),
        KluczObcy("FK_SkHistImpWart", "SklepId, SklepImpId", "SklepHistImp")}),
}},
{1340, {
    Kolumna("Uzytkownik", "OstZmianaKoduKarty", "datetime null"),
    Kolumna("SklepUzytkownik", "OstZmianaKoduKarty", "datetime null"),
    Kolumna("Uzytkownik", "WymusZmianeKoduKarty", "datetime null"),
    Kolumna("UzNaSklep", "WymusZmianeKoduKarty", "datetime null"),
}},
{1341, {
    Kolumna("Dostawca", "Aktywny", "smallint null"),
    Kolumna("Dostawca", "Zmiana", "datetime null"),
}},
{1342, {
    Gdy(BrakKolumny("Wersja_7_2", "SpokoSLV"), {Sql("alter table Wersja_7_2 add SpokoSLV smallint null")}),
    Gdy(BrakKolumny("Wersja_7_2", "SpokoJSLVRepl"), {Sql("alter table Wersja_7_2 add SpokoJSLVRepl smallint null")}),
    Gdy(BrakKolumny("Wersja_7_2", "SpokoVantor"), {Sql("alter table Wersja_7_2 add SpokoVantor smallint null")}),
    Funkcja(SprawdzRejestrUpgrade),
}},
{1343, {
    Kolumna("FormaPlatnVnt7", "WymSerwis", "smallint null"),
    Kolumna("SklepFormaPlatnVnt7", "WymSerwis", "smallint null"),
}},
{1344, {
    Kolumna("SklepUzytkownik", "KonfigRegTypZapisu", "smallint null"),
    Kolumna("UzNaSklep", "KonfigRegTypZapisu", "smallint null"),
}},
{1345, {
    Kolumna("Asort", "MarzaMin", "decimal(10,4) null"),
    Kolumna("Asort", "OpcjaMarzyMin", "smallint null"),
}},
{1346, {
    Tabela("SklepFrakcjaDRS", R"(
        SklepId      numeric(9)     not null,
        SklepFrakId  numeric(9)     not null,
        FrakId       numeric(9)     null,
        Nazwa        varchar(255)   not null,
        Kod          varchar(40)    not null,
        Grupa        varchar(120)   not null,
        Aktywny      smallint       not null,
        Zmiana       datetime       not null,
        CenaZak      decimal(15,4)  null,
        CenaDet      decimal(15,4)  null,
        ExtOperator  varchar(40)    null,
        ExtId        varchar(40)    null,
        ExtAktywny   smallint       null)",
        "PK_SkFrakcjaDRS", "SklepId, SklepFrakId", {
        KluczObcy("Ref_SkFrDRS_FrakId", "FrakId", "FrakcjaDRS"),
        Indeks("idx_SkFrDRS_FrakId", "FrakId asc")}),
    Kolumna("SklepTowar", "SklepFrakId", "numeric(9) null"),
}},
{1347, {
    Tabela("HistZmCen", R"(
        HiZmId     numeric(9)  identity,
        PoziomCen  smallint    not null,
        MagId      numeric(9)  not null,
        Kiedy      datetime    not null,
        Zdarzenie  smallint    not null,
        ElemId     numeric(9)  null,
        Aktywny    smallint    not null,
        Zmiana     datetime    not null)",
        "PK_HistZmCen", "HiZmId", {
        Indeks("idx_HiZmCenKtoraKiedy", "PoziomCen asc, MagId asc, Kiedy desc"),
        Indeks("idx_HiZmCenZmiana", "Zmiana desc")}),
    Tabela("HistZmCenTowaru", R"(
        HiZmId       numeric(9)     not null,
        TowId        numeric(9)     not null,
        PoprzCena    decimal(15,4)  null,
        NowaCena     decimal(15,4)  null,
        PoprzStawka  smallint       null,
        NowaStawka   smallint       null)",
        "PK_HistZmCenTowaru", "HiZmId, TowId", {
        KluczObcy("Ref_HiZmCenTowaru", "HiZmId", "HistZmCen"),
        Indeks("idx_HiZmCenTowTowId", "TowId asc")}),
    Tabela("OstZmCenTowaru", R"(
        TowId      numeric(9)  not null,
        PoziomCen  smallint    not null,
        MagId      numeric(9)  not null,
        Promocja   smallint    not null,
        HiZmId     numeric(9)  not null,
        Status     smallint    not null,
        Zmiana     datetime    not null)",
        "PK_OstZmCenTowaru", "TowId, PoziomCen, MagId, Promocja", {
        KluczObcy("Ref_OstZmCenTowaru", "HiZmId", "HistZmCen"),
        Indeks("idx_OstZmCenTowaru", "HiZmId asc"),
        Indeks("idx_OstZmCenTowZmiana", "Zmiana desc")}),
    Tabela("SklepHistZmCen", R"(
        SklepId      numeric(9)  not null,
        SklepHiZmId  numeric(9)  not null,
        PoziomCen    smallint    not null,
        SklepMagId   numeric(9)  not null,
        Kiedy        datetime    not null,
        Zdarzenie    smallint    not null,
        SklepElemId  numeric(9)  null,
        Aktywny      smallint    not null,
        Zmiana       datetime    not null)",
        "PK_SklepHistZmCen", "SklepId, SklepHiZmId", {
        Indeks("idx_SkHiZmCenKiedy", "PoziomCen asc, SklepId asc, SklepMagId asc, Kiedy desc"),
        Indeks("idx_SkHiZmCenZmiana", "Zmiana desc")}),
    Tabela("SklepHistZmCenTowaru", R"(
        SklepId      numeric(9)     not null,
        SklepHiZmId  numeric(9)     not null,
        SklepTowId   numeric(9)     not null,
        PoprzCena    decimal(15,4)  null,
        NowaCena     decimal(15,4)  null,
        PoprzStawka  smallint       null,
        NowaStawka   smallint       null)",
        "PK_SklepHistZmCenTowaru", "SklepId, SklepHiZmId, SklepTowId", {
        KluczObcy("Ref_SkHiZmCenTowaru", "SklepId, SklepHiZmId", "SklepHistZmCen"),
        Indeks("idx_SkHiZmCenTowSklepTow", "SklepId asc, SklepTowId asc")}),
}},
{1348, {
    Tabela("ZakladkaPanelu", R"(
        ZakladkaId  numeric(9)    identity,
        UzId        numeric(9)    null,
        Nazwa       varchar(255)  null,
        Aktywny     smallint      not null,
        Domyslna    smallint      not null,
        Zmiana      datetime      not null)",
        "PK_ZaklPan", "ZakladkaId", {
        KluczObcy("FK_ZakladkaPanelu_UzId", "UzId", "Uzytkownik")}),
    Kolumna("Panel", "ZakladkaId", "numeric(9) null", {
        KluczObcy("FK_Panel_ZakladkaId", "ZakladkaId", "ZakladkaPanelu")}),
    Tabela("SklepZakladkaPanelu", R"(
        SklepId          numeric(9)    not null,
        SklepZakladkaId  numeric(9)    not null,
        SklepUzId        numeric(9)    null,
        Nazwa            varchar(255)  null,
        Aktywny          smallint      not null,
        Domyslna         smallint      not null,
        Zmiana           datetime      not null)",
        "PK_SklepZaklPan", "SklepId, SklepZakladkaId", {
        KluczObcy("FK_SklepZakladkaPanelu_SklepUzId", "SklepId, SklepUzId", "SklepUzytkownik")}),
    Kolumna("SklepPanel", "SklepZakladkaId", "numeric(9) null", {
        KluczObcy("FK_SklepPanel_SklepZakladkaId", "SklepId, SklepZakladkaId", "SklepZakladkaPanelu")}),
}},
{1349, {
    Kolumna("BuforEtykiet", "NazwaTowaru", "varchar(255) null"),
}},
{1350, {
    Tabela("KuponDRS", R"(
        KuponId          numeric(9)    identity,
        Kod              varchar(120)  not null,
        Status           smallint      not null,
        DataPrzydzialu   datetime      null,
        PrzydzialKasaId  numeric(9)    null,
        DataEmisji       datetime      null,
        EmisjaKasaId     numeric(9)    null,
        DataSpalenia     datetime      null,
        SpalenieKasaId   numeric(9)    null,
        DataUtworzenia   datetime      not null,
        Zmiana           datetime      not null,
        ExtOperator      varchar(40)   null)",
        "PK_KuponDRS", "KuponId", {
        Indeks("idx_KuponDRSKod", "Kod asc"),
        Indeks("idx_KuponDRSStatusKuponId", "Status asc, KuponId asc")}),
}},
{1351, {
    Kolumna("Dok", "UUID", "varchar(60) null", {
        Indeks("idx_DokUUID", "UUID asc")}),
    Tabela("PowDok", R"(
        DokId        numeric(9)   not null,
        TypWiazania  smallint     not null,
        Indeks       int          not null,
        UUID         varchar(60)  not null)",
        "PK_PowDok", "DokId, TypWiazania, Indeks", {
        KluczObcy("Ref_PowDokDok", "DokId", "Dok"),
        Indeks("idx_PowDokUUID", "UUID asc")}),
    Kolumna("PozDok", "UUID", "varchar(60) null", {
        Indeks("idx_PozDokUUID", "UUID asc")}),
    Tabela("PowPoz", R"(
        DokId        numeric(9)     not null,
        Kolejnosc    int            not null,
        TypWiazania  smallint       not null,
        Indeks       int            not null,
        UUID         varchar(60)    not null,
        Ilosc        decimal(15,4)  null)",
        "PK_PowPoz", "DokId, Kolejnosc, TypWiazania, Indeks", {
        KluczObcy("Ref_PowPozPozDok", "DokId, Kolejnosc", "PozDok"),
        Indeks("idx_PowPozUUID", "UUID asc")}),
    Kolumna("SklepDok", "UUID", "varchar(60) null", {
        Indeks("idx_SklepDokUUID", "UUID asc")}),
    Tabela("SklepPowDok", R"(
        SklepId      numeric(9)   not null,
        SklepDokId   numeric(9)   not null,
        TypWiazania  smallint     not null,
        Indeks       int          not null,
        UUID         varchar(60)  not null)",
        "PK_SklepPowDok", "SklepId, SklepDokId, TypWiazania, Indeks", {
        KluczObcy("Ref_SklepPowDokDok", "SklepId, SklepDokId", "SklepDok"),
        Indeks("idx_SklepPowDokUUID", "UUID asc")}),
    Kolumna("SklepPozDok", "UUID", "varchar(60) null", {
        Indeks("idx_SklepPozDokUUID", "UUID asc")}),
    Tabela("SklepPowPoz", R"(
        SklepId      numeric(9)     not null,
        SklepDokId   numeric(9)     not null,
        Kolejnosc    int            not null,
        TypWiazania  smallint       not null,
        Indeks       int            not null,
        UUID         varchar(60)    not null,
        Ilosc        decimal(15,4)  null)",
        "PK_SklepPowPoz", "SklepId, SklepDokId, Kolejnosc, TypWiazania, Indeks", {
        KluczObcy("Ref_SklepPowPozSklepPozDok", "SklepId, SklepDokId, Kolejnosc", "SklepPozDok"),
        Indeks("idx_SklepPowPozUUID", "UUID asc")}),
}},
{1352, {
    Tabela("DokDlugiZasob", R"(
        DokId      numeric(9)  not null,
        Znaczenie  int         not null,
        ZasobId    numeric(9)  not null)",
        "PK_DokDlugiZasob", "DokId, Znaczenie", {
        KluczObcy("Ref_DokDlugiZasobDok", "DokId", "Dok")}),
    Tabela("SklepDokDlugiZasob", R"(
        SklepId       numeric(9)  not null,
        SklepDokId    numeric(9)  not null,
        Znaczenie     int         not null,
        ZasobSklepId  numeric(9)  not null,
        SklepZasobId  numeric(9)  not null)",
        "PK_SklepDokDlugiZasob", "SklepId, SklepDokId, Znaczenie", {
        KluczObcy("Ref_SklepDokDlugiZasobSklepDok", "SklepId, SklepDokId", "SklepDok")}),
}},
{1353, {
    Kolumna("Wzorzec", "PrzejecieZwr", "smallint null"),
    Kolumna("Wzorzec", "PrzejecieDRS", "smallint null"),
}},
{1354, {
    Tabela("UzDlugiZasob", R"(
        UzId       numeric(9)  not null,
        Znaczenie  int         not null,
        Kolejnosc  int         not null,
        ZasobId    numeric(9)  not null)",
        "PK_UzDlugiZasob", "UzId, Znaczenie, Kolejnosc", {
        KluczObcy("Ref_UzDlugiZasobUzytkownik", "UzId", "Uzytkownik")}),
    Tabela("UzNaSklepDlugiZasob", R"(
        UzNSId     numeric(9)  not null,
        Znaczenie  int         not null,
        Kolejnosc  int         not null,
        ZasobId    numeric(9)  not null)",
        "PK_UzNaSklepDlugiZasob", "UzNSId, Znaczenie, Kolejnosc", {
        KluczObcy("Ref_UzNaSklepDlugiZasobUzNaSklep", "UzNSId", "UzNaSklep")}),
    Tabela("KontrDlugiZasob", R"(
        KontrId    numeric(9)  not null,
        Znaczenie  int         not null,
        Kolejnosc  int         not null,
        ZasobId    numeric(9)  not null)",
        "PK_KontrDlugiZasob", "KontrId, Znaczenie, Kolejnosc", {
        KluczObcy("Ref_KontrDlugiZasobKontrahent", "KontrId", "Kontrahent")}),
    Tabela("StanowiskoDlugiZasob", R"(
        Stanowisko   varchar(255)  not null,
        CzyGlobalny  smallint      not null,
        Znaczenie    int           not null,
        Kolejnosc    int           not null,
        ZasobId      numeric(9)    not null)",
        "PK_StanowiskoDlugiZasob", "Stanowisko, CzyGlobalny, Znaczenie, Kolejnosc"),
}},
};
}
