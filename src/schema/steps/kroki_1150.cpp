#include "USLVDB.h"
#include "kroki.h"
#include "silniki.h"

// clang-format off
namespace {

// Made in 1164, and once more in 1174 for databases whose 1164 made only some of them.
const Czynnosci regulyDokumentow = {
    Tabela("RegulaParam", R"(
        RegulaId   numeric(9)    not null,
        Znaczenie  smallint      not null,
        Param1     integer       null,
        Param2     varchar(255)  null)",
        "PK_REGULAPARAM", "RegulaId, Znaczenie", {
        KluczObcy("Ref_RegPar", "RegulaId", "Regula")}),
    Tabela("RegulaDok", R"(
        DokId     numeric(9)     not null,
        RegulaId  numeric(9)     not null,
        Wartosc   decimal(15,4)  null,
        Tekst     varchar(255)   null)",
        "PK_REGULADOK", "DokId, RegulaId", {
        KluczObcy("Ref_RegDokDok", "DokId", "Dok"),
        KluczObcy("Ref_RegDokReg", "RegulaId", "Regula")}),
    Tabela("RegulaPozDok", R"(
        DokId      numeric(9)     not null,
        Kolejnosc  int            not null,
        RegulaId   numeric(9)     not null,
        Typ        smallint       not null,
        Wartosc    decimal(15,4)  null,
        Tekst      varchar(255)   null)",
        "PK_REGULAPOZDOK", "DokId, Kolejnosc, RegulaId, Typ", {
        KluczObcy("Ref_RegPozPoz", "DokId, Kolejnosc", "PozDok"),
        KluczObcy("Ref_RegPozReg", "RegulaId", "Regula")}),
    Tabela("SklepRegulaDok", R"(
        SklepId        numeric(9)     not null,
        SklepDokId     numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
        CentrRegulaId  numeric(9)     null,
        Wartosc        decimal(15,4)  null,
        Tekst          varchar(255)   null)",
        "PK_SKLEPREGULADOK", "SklepId, SklepDokId, SklepRegulaId", {
        KluczObcy("Ref_SkRegDokDok", "SklepId, SklepDokId", "SklepDok")}),
    Tabela("SklepRegulaPozDok", R"(
        SklepId        numeric(9)     not null,
        SklepDokId     numeric(9)     not null,
        Kolejnosc      int            not null,
        SklepRegulaId  numeric(9)     not null,
        Typ            smallint       not null,
        CentrRegulaId  numeric(9)     null,
        Wartosc        decimal(15,4)  null,
        Tekst          varchar(255)   null)",
        "PK_SKLEPREGULAPOZDOK", "SklepId, SklepDokId, Kolejnosc, SklepRegulaId, Typ", {
        KluczObcy("Ref_SkRegPozPoz", "SklepId, SklepDokId, Kolejnosc", "SklepPozDok")}),
};

void UtworzFunkcjeSQL(TSLVBazaDanych& baza)
{
    for (const TFunkcjaSQL& funkcja : baza.Silnik().funkcje)
        if (funkcja.robiUpgrade && !baza.SprawdzCzyJestFunkcjaONazwie(funkcja.nazwa))
            baza.ExecSQL(funkcja.tekst);
}

}    // namespace

std::vector<Krok> slvdb::Kroki1150()
{
    return {
{1150, {
    Kolumna("Towar", "ZmianaIstotna", "datetime null"),
    Tabela("Regula", R"(
        RegulaId       numeric(9)     identity,
        Nazwa          varchar(40)    null,
        Typ            smallint       not null,
        TypKarty       smallint       null,
        DataCzasOd     datetime       null,
        DataCzasDo     datetime       null,
        Priorytet      smallint       not null,
        Number1        numeric(16,4)  null,
        Number2        numeric(16,4)  null,
        Number3        numeric(16,4)  null,
        Number4        numeric(16,4)  null,
        Int1           int            null,
        Int2           int            null,
        Int3           int            null,
        Int4           int            null,
        Str1           varchar(128)   null,
        Str2           varchar(128)   null,
        Zmiana         datetime       not null,
        Aktywny        smallint       not null,
        CentrRegulaId  numeric(9)     null)",
        "PK_REGULA", "RegulaId"),
    Kolumna("Regula", "CentrRegulaId", "numeric(9) null"),
    Tabela("RegulaTowar", R"(
        RegulaId   numeric(9)     not null,
        TowId      numeric(9)     not null,
        Znaczenie  smallint       not null,
        Ilosc      numeric(16,4)  null,
        Cena       numeric(16,4)  null,
        Parametr   int            null)",
        "PK_REGULATOWAR", "RegulaId, TowId, Znaczenie", {
        KluczObcy("FK_REGULATO_REFERENCE_REGULA", "RegulaId", "Regula"),
        KluczObcy("FK_REGULATO_REFERENCE_TOWAR", "TowId", "Towar")}),
    Tabela("PowiazanieSklep", R"(
        SklepId  numeric(9)  not null,
        Id       numeric(9)  not null,
        Typ      smallint    not null,
        Aktywny  smallint    null,
        Zmiana   datetime    null)",
        "PK_POWIAZANIE_SKLEP", "SklepId, Id, Typ", {
        KluczObcy("FK_POWIAZANIESKLEP_REFERENCE_SKLEP", "SklepId", "Sklep"),
        Indeks("PowiazanieSklepTyp", "Typ ASC")}),
    Tabela("Profil", R"(
        ProfilId   numeric(9)   identity,
        Typ        smallint     not null,
        Nazwa      varchar(40)  not null,
        Aktywny    smallint     null,
        Zmiana     datetime     null,
        Utworzony  datetime     null)",
        "PK_PROFIL", "ProfilId"),
    Tabela("ProfilKonfig", R"(
        ProfilId   numeric(9)    not null,
        ParGrupa   varChar(255)  not null,
        ParNazwa   varChar(255)  not null,
        Kolejny    smallint      not null,
        Wartosc    varChar(255)  null,
        Zmiana     datetime      null,
        Utworzony  datetime      null)",
        "PK_PROFIL_KONFIG", "ProfilId, ParGrupa, ParNazwa, Kolejny", {
        KluczObcy("FK_PROFILKONFIG_REFERENCE_PROFIL", "ProfilId", "Profil")}),
    Kolumna("Uzytkownik", "ProfilId", "numeric(9) null", {
        KluczObcy("FK_UZYTKOWINK_REFERENCE_PROFIL", "ProfilId", "Profil")}),
    Tabela("SklepProfil", R"(
        SklepId        numeric(9)   not null,
        SklepProfilId  numeric(9)   not null,
        ProfilId       numeric(9)   null,
        Typ            smallint     not null,
        Nazwa          varchar(40)  not null,
        Aktywny        smallint     null,
        Zmiana         datetime     null,
        Utworzony      datetime     null)",
        "PK_SKLEPPROFIL", "SklepId, SklepProfilId", {
        KluczObcy("FK_SKLEPPROFIL_REFERENCE_SKLEP", "SklepId", "Sklep"),
        KluczObcy("FK_SKLEPPROFIL_REFERENCE_PROFIL", "ProfilId", "Profil")}),
    Tabela("SklepProfilKonfig", R"(
        SklepId        numeric(9)    not null,
        SklepProfilId  numeric(9)    not null,
        ParGrupa       varChar(255)  not null,
        ParNazwa       varChar(255)  not null,
        Kolejny        smallint      not null,
        Wartosc        varChar(255)  null,
        Zmiana         datetime      null,
        Utworzony      datetime      null)",
        "PK_SKLEPPROFIL_KONFIG", "SklepId, SklepProfilId, ParGrupa, ParNazwa, Kolejny", {
        KluczObcy("FK_SKLEPPROFILKONFIG_REFERENCE_SKLEPPROFIL", "SklepId, SklepProfilId", "SklepProfil")}),
    Kolumna("SklepUzytkownik", "SklepProfilId", "numeric(9) null", {
        KluczObcy("FK_SKLEPUZYTKOWINK_REFERENCE_SKLEPPROFIL", "SklepId, SklepProfilId", "SklepProfil")}),
    Kolumna("SklepUzytkownik", "UzId", "numeric(9) null", {
        KluczObcy("FK_SKLEPUZYTKOWINK_REFERENCE_UZYTKOWNIK", "UzId", "Uzytkownik")}),
    Tabela("Czas", R"(
        CzasID         numeric(9)  not null,
        DzienTygodnia  numeric(9)  null,
        DzienMiesiaca  numeric(9)  null,
        Dzien          numeric(9)  null,
        TydzienRoku    numeric(9)  null,
        Tydzien        numeric(9)  null,
        MiesiacRoku    numeric(9)  null,
        Miesiac        numeric(9)  null,
        Weekend        numeric(9)  null,
        Rok            numeric(9)  null,
        Data           datetime    null)",
        "PK_CZAS", "CzasID"),
    Tabela("Sprzedaz", R"(
        TowID                        numeric(9)     not null,
        SklepID                      numeric(9)     not null,
        CzasID                       numeric(9)     not null,
        SklepTowID                   numeric(9)     not null,
        CenaZakupuNetto              decimal(14,3)  null,
        IlZakupiona                  decimal(14,3)  null,
        IlSprzedana                  decimal(14,3)  null,
        WartoscSprzedazyNetto        decimal(14,3)  null,
        CenaSprzedazyNetto           decimal(14,3)  null,
        CenaSprzedazyBrutto          decimal(14,3)  null,
        WartoscSprzedazyBrutto       decimal(14,3)  null,
        WartoscSprzedazWCenieZakupu  decimal(14,3)  null,
        StanTowaru                   decimal(14,3)  null,
        IlTowPar                     decimal(14,3)  null,
        IlTowFakt                    decimal(14,3)  null,
        IlSztTowPar                  decimal(14,3)  null,
        IlSztTowFakt                 decimal(14,3)  null,
        WartZakNetPar                decimal(14,3)  null,
        WartZakNetFakt               decimal(14,3)  null,
        WartZakBrtPar                decimal(14,3)  null,
        WartZakBrtFakt               decimal(14,3)  null,
        WartSprzNetPar               decimal(14,3)  null,
        WartSprzNetFakt              decimal(14,3)  null,
        WartSprzBrtPar               decimal(14,3)  null,
        WartSprzBrtFakt              decimal(14,3)  null,
        WartNetZapas                 decimal(14,3)  null,
        IlSztTowHurt                 decimal(14,3)  null default 0.0,
        IlSztTowPrzes                decimal(14,3)  null default 0.0,
        IlSztTowRozchody             decimal(14,3)  null default 0.0,
        WartZakNetHurt               decimal(14,3)  null default 0.0,
        WartZakNetPrzes              decimal(14,3)  null default 0.0,
        WartZakNetRozchody           decimal(14,3)  null default 0.0,
        WartZakBrtHurt               decimal(14,3)  null default 0.0,
        WartZakBrtPrzes              decimal(14,3)  null default 0.0,
        WartZakBrtRozchody           decimal(14,3)  null default 0.0,
        WartSprzNetHurt              decimal(14,3)  null default 0.0,
        WartSprzNetPrzes             decimal(14,3)  null default 0.0,
        WartSprzNetRozchody          decimal(14,3)  null default 0.0,
        WartSprzBrtHurt              decimal(14,3)  null default 0.0,
        WartSprzBrtPrzes             decimal(14,3)  null default 0.0,
        WartSprzBrtRozchody          decimal(14,3)  null default 0.0,
        IlZakZakupy                  decimal(14,3)  null default 0.0,
        IlZakPrzes                   decimal(14,3)  null default 0.0,
        IlZakInne                    decimal(14,3)  null default 0.0,
        CenaZakZakupy                decimal(14,3)  null default 0.0,
        CenaZakPrzes                 decimal(14,3)  null default 0.0,
        CenaZakInne                  decimal(14,3)  null default 0.0,
        WartZakZakupy                decimal(14,3)  null default 0.0,
        WartZakPrzes                 decimal(14,3)  null default 0.0,
        WartZakInne                  decimal(14,3)  null default 0.0,
        Version                      varchar(60) )",
        "PK_SPRZEDAZ", "TowID, SklepID, CzasID, SklepTowID", {
        Indeks("idx_Sprzedaz_TowId", "TowID"),
        Indeks("idx_Sprzedaz_SklepId", "SklepID"),
        Indeks("Sprzedaz_Czas_Sklep_Towar", "CzasId, SklepID, TowID"),
        Indeks("Sprzedaz_Czas_Towar_Sklep", "CzasId, TowID, SklepID"),
        Indeks("Sprzedaz_Towar_Sklep", "TowID, SklepID"),
        Indeks("Sprzedaz_Sklep_Towar", "SklepID, TowID")}),
    Tabela("RapWartPocz", R"(
        RWPId     numeric(9)    identity,
        TypRap    smallint      not null,
        Data      datetime      not null,
        Aktywny   smallint      not null,
        Param1    smallint      null,
        Param2    smallint      null,
        Param3    smallint      null,
        ParamTxt  varchar(120)  null,
        Wykonano  datetime      not null,
        Zmiana    datetime      not null,
        Wersja    smallint      null)",
        "PK_RAPWARTPOCZ", "RWPId", {
        Indeks("idx_RWP_TypRapData", "TypRap, Data")}),
    Tabela("SklepRapWartPocz", R"(
        SklepId     numeric(9)    not null,
        SklepRWPId  numeric(9)    not null,
        TypRap      smallint      not null,
        Data        datetime      not null,
        Aktywny     smallint      not null,
        Param1      smallint      null,
        Param2      smallint      null,
        Param3      smallint      null,
        ParamTxt    varchar(120)  null,
        Wykonano    datetime      not null,
        Zmiana      datetime      not null,
        Wersja      smallint      null)",
        "PK_SKLEPRAPWARTPOCZ", "SklepId, SklepRWPId", {
        KluczObcy("FK_SKLEPRAPWARTPOCZ_REFERENCE_SKLEP", "SklepId", "Sklep"),
        Indeks("idx_SRWP_TypRapData", "SklepId, TypRap, Data")}),
    Tabela("RapWartPoczDane", R"(
        RWPId    numeric(9)     not null,
        MagId    numeric(9)     not null,
        Typ      numeric(9)     not null,
        Numer    smallint       not null,
        Wartosc  decimal(15,4)  not null)",
        "PK_RAPWARTPOCZDANE", "RWPId, MagId, Typ, Numer", {
        KluczObcy("FK_RAPWARTPOCZDANE_REFERENCE_RAPWARTPOCZ", "RWPId", "RapWartPocz"),
        KluczObcy("FK_RAPWARTPOCZDANE_REFERENCE_MAGAZYN", "MagId", "Magazyn")}),
    Tabela("SklepRapWartPoczDane", R"(
        SklepId     numeric(9)     not null,
        SklepRWPId  numeric(9)     not null,
        SklepMagId  numeric(9)     not null,
        Typ         numeric(9)     not null,
        Numer       smallint       not null,
        Wartosc     decimal(15,4)  not null)",
        "PK_SKLEPRAPWARTPOCZDANE", "SklepId, SklepRWPId, SklepMagId, Typ, Numer", {
        KluczObcy("FK_SKLEPRAPWARTPOCZDANE_REFERENCE_SKLEPRAPWARTPOCZ", "SklepId, SklepRWPId", "SklepRapWartPocz"),
        KluczObcy("FK_SKLEPRAPWARTPOCZDANE_REFERENCE_SKLEPMAG", "SklepId, SklepMagId", "SklepMagazyn")}),
    Tabela("Kraj", R"(
        KrajId  numeric(9)   identity,
        WalId   numeric(9)   not null,
        Kod     varchar(10)  not null,
        Nazwa   varchar(60)  not null)",
        "PK_KRAJ", "KrajId", {
        KluczObcy("FK_Ref_KrajWal", "WalId", "Waluta")}),
    Tabela("KrajStawka", R"(
        KrajId      numeric(9)  not null,
        Stawka      smallint    not null,
        Podstawowa  smallint )",
        "PK_KRAJSTAWKA", "KrajId, Stawka", {
        KluczObcy("FK_Ref_KrajVat", "KrajId", "Kraj")}),
    Tabela("TowKraj", R"(
        TowId     numeric(9)     not null,
        KrajId    numeric(9)     not null,
        Zmiana    datetime       not null,
        Stawka    smallint ,
        CenaZak   decimal(15,4) ,
        CenaDet   decimal(15,4) ,
        CenaHurt  decimal(15,4) ,
        CenaDod   decimal(15,4) ,
        CenaNoc   decimal(15,4) ,
        Nazwa     varchar(120) ,
        Skrot     varchar(40) ,
        Indeks1   varchar(40) ,
        Indeks2   varchar(40) ,
        Opis1     varchar(60) ,
        Opis2     varchar(60) ,
        Opis3     varchar(60) ,
        Opis4     varchar(60) )",
        "PK_TOWKRAJ", "TowId, KrajId", {
        KluczObcy("FK_Ref_TowKraj", "TowId", "Towar"),
        KluczObcy("FK_Ref_KrajTow", "KrajId", "Kraj"),
        Indeks("idx_KrajTow", "KrajId asc, TowId asc")}),
    Kolumna("HarmWpis", "KrajId", "numeric(9) null", {
        KluczObcy("FK_Ref_HarmKraj", "KrajId", "Kraj"),
        Indeks("idx_HarmKraj", "KrajId asc, HarmId asc")}),
    Kolumna("Sklep", "KrajId", "numeric(9) null", {
        KluczObcy("FK_Ref_KrajSklep", "KrajId", "Kraj")}),
    Tabela("LiniaLotnicza", R"(
        LiniaId  numeric(9)    identity,
        Kod      varchar(16)   not null,
        Aktywny  smallint      not null,
        Zmiana   datetime      not null,
        Nazwa    varchar(255) )",
        "PK_LINIALOTN", "LiniaId", {
        Indeks("idx_LinLotKod", "Kod asc"),
        Indeks("idx_LinLotZmiana", "Zmiana desc")}),
    Tabela("Lotnisko", R"(
        LotnId    numeric(9)    identity,
        Kod       varchar(16)   not null,
        Aktywny   smallint      not null,
        Zmiana    datetime      not null,
        DutyFree  smallint      not null,
        Nazwa     varchar(255) ,
        Kraj      varchar(120) )",
        "PK_LOTNISKO", "LotnId", {
        Indeks("idx_LotnKod", "Kod asc"),
        Indeks("idx_LotnZmiana", "Zmiana desc")}),
}},
{1151, {
    Kolumna("Towar", "ZmianaTylkoCen", "datetime null"),
    Kolumna("SklepFlagi", "ZmianaIstotna", "datetime null", {
        Indeks("idx_SFZmianaIstotna", "SklepId asc, ZmianaIstotna desc")}),
    Kolumna("SklepFlagi", "ZmianaTylkoCen", "datetime null", {
        Indeks("idx_SFZmianaTylkoCen", "SklepId asc, ZmianaTylkoCen desc")}),
}},
{1152, {
    Tabela("ZefUser", R"(
        ZefUserId             int          identity,
        ZefPStationId         numeric(9)   null,
        ZefCustomerId         numeric(9)   null,
        ZefLoyaltyCustomerId  numeric(9)   null,
        Ident                 varchar(32)  not null,
        PasswordHash          varchar(32)  null,
        FirstName             varchar(32)  null,
        LastName              varchar(64)  null,
        AccessProfile         int          not null,
        ValidFrom             datetime     null,
        ValidTo               datetime     null,
        EMail                 varchar(64)  null,
        Blocked               smallint     not null,
        Active                smallint     not null)",
        "PK_ZEFUSER", "ZefUserId", {
        Indeks("IxIdent", "Ident asc", nullptr, true),
        KluczObcy("FK_ZEFUSER_REFERENCE_KONTRS", "ZefPStationId", "Kontrahent", "KontrId"),
        KluczObcy("FK_ZEFUSER_REFERENCE_KONTRC", "ZefCustomerId", "Kontrahent", "KontrId"),
        KluczObcy("FK_ZEFUSER_REFERENCE_KONTRL", "ZefLoyaltyCustomerId", "Kontrahent", "KontrId")}, {
        Sql("insert into ZefUser (Ident, AccessProfile, Blocked, Active) values ('admin', 0, 0, 1)")}),
}},
{1153, {
    Tabela("SkladnikWzorca", R"(
        SkWzId       numeric(9)     identity,
        TowIdWzorca  numeric(9)     null,
        Nazwa        varchar(60)    not null,
        Kolejnosc    smallint       not null,
        Ilosc        decimal(15,4)  not null,
        Cena         decimal(15,4)  not null,
        Obowiazkowy  smallint       not null,
        Aktywny      smallint       not null,
        Zmiana       datetime       not null)",
        "PK_SKLADNIKWZORCA", "SkWzId", {
        KluczObcy("FK_SKLADNIKWZORCA_REFERENCE_TOWAR", "TowIdWzorca", "Towar", "TowId"),
        Indeks("idx_SkladnikWzorca_TowIdWzorca", "TowIdWzorca asc, Kolejnosc asc")}),
    Tabela("TowarSkladnika", R"(
        SkWzId     numeric(9)  not null,
        TowId      numeric(9)  not null,
        Kolejnosc  smallint    not null)",
        "PK_TOWARSKLADNIKA", "SkWzId, TowId", {
        KluczObcy("FK_TOWARSKLADNIKA_REFERENCE_SKLADNIKWZORCA", "SkWzId", "SkladnikWzorca"),
        KluczObcy("FK_TOWARSKLADNIKA_REFERENCE_TOWAR", "TowId", "Towar"),
        Indeks("idx_TowarSkladniaka", "SkWzId asc")}),
}},
{1160, {
    Kolumna("Waluta", "Spread", "decimal(15,4) null"),
    Kolumna("Waluta", "SpreadZak", "decimal(15,4) null"),
    Kolumna("Waluta", "KursZak", "decimal(15,4) null"),
    Sql("update Waluta set KursZak = Kurs where KursZak is null"),
    Tabela("KursWaluty", R"(
        WalId      numeric(9)     not null,
        Data       datetime       not null,
        KursZr     decimal(15,4)  null,
        Spread     decimal(15,4)  null,
        Kurs       decimal(15,4)  null,
        KursZakZr  decimal(15,4)  null,
        SpreadZak  decimal(15,4)  null,
        KursZak    decimal(15,4)  null)",
        "PK_KURSWALUTY", "WalId, Data", {
        KluczObcy("FK_KURSWAL_REFERENCE_WAL", "WalId", "Waluta")}),
}},
{1161, {
    Kolumna("KursWaluty", "NrTabeli", "varchar(60) null"),
    Kolumna("KursWaluty", "NrTabeliZak", "varchar(60) null"),
}},
{1162, {
    Kolumna("Towar", "Przeznaczenie", "smallint null default 3", {}, {
        Sql("update Towar set Przeznaczenie = 3 where Przeznaczenie is null")}),
    Kolumna("SklepTowar", "Przeznaczenie", "smallint null"),
}},
{1163, {
    Tabela("DokKurs", R"(
        DokId      numeric(9)     not null,
        Znaczenie  smallint       not null,
        WalId      numeric(9)     not null,
        Kurs       decimal(15,4)  null,
        Data       datetime       null,
        NrTabeli   varchar(60)    null)",
        "PK_DOKKURS", "DokId, Znaczenie", {
        KluczObcy("FK_DOKKURS_DOK", "DokId", "Dok"),
        KluczObcy("FK_DOKKURS_WAL", "WalId", "Waluta"),
        Indeks("idx_DokKursWal", "WalId asc")}),
    Tabela("SklepDokKurs", R"(
        SklepId     numeric(9)     not null,
        SklepDokId  numeric(9)     not null,
        Znaczenie   smallint       not null,
        SklepWalId  numeric(9)     not null,
        Kurs        decimal(15,4)  null,
        Data        datetime       null,
        NrTabeli    varchar(60)    null)",
        "PK_SKLEPDOKKURS", "SklepId, SklepDokId, Znaczenie", {
        KluczObcy("FK_SKLDOKKURS_SKLEPDOK", "SklepId, SklepDokId", "SklepDok"),
        KluczObcy("FK_SKLDOKKURS_WAL", "SklepId, SklepWalId", "SklepWaluta"),
        Indeks("idx_SklDokKursWal", "SklepId asc, SklepWalId asc")}),
}},
{1164, regulyDokumentow},
{1170, {
    Tabela("PrtMag", R"(
        TowId         numeric(9)     not null,
        PMId          numeric(9)     not null,
        MagId         numeric(9)     not null,
        Status        smallint       not null,
        Data          datetime       null,
        KolejnyWDniu  int            null,
        NrDostawy     varchar(60)    null,
        NrPartii      varchar(60)    null,
        DataWazn      datetime       null,
        CenaZak       decimal(15,4)  not null,
        Stawka        smallint       not null,
        Dostarczono   decimal(15,4)  null,
        Pozostalo     decimal(15,4)  not null,
        Zmiana        datetime       not null)",
        "PK_PRTMAG", "TowId, PMId", {
        KluczObcy("Ref_PrtMagTowar", "TowId", "Towar"),
        KluczObcy("Ref_PrtMagMagazyn", "MagId", "Magazyn"),
        Indeks("idx_PrtMagFifo", "TowId asc, MagId asc, Data asc, KolejnyWDniu asc, PMId asc"),
        Indeks("idx_PrtMagZmn", "Zmiana asc"),
        Indeks("idx_PrtMagNrPrt", "NrPartii asc, TowId asc, PMId asc")}),
    Tabela("RozPrtMag", R"(
        TowId      numeric(9)     not null,
        PMId       numeric(9)     not null,
        Znaczenie  smallint       not null,
        DokId      numeric(9)     not null,
        Kolejnosc  int            not null,
        IloscPrt   decimal(15,4)  null,
        Dzien      datetime       null)",
        "PK_ROZPRTMAG", "TowId, PMId, Znaczenie, DokId, Kolejnosc", {
        KluczObcy("Ref_RozPrtMagPrt", "TowId, PMId", "PrtMag"),
        KluczObcy("Ref_RozPrtMagPoz", "DokId, Kolejnosc", "PozDok"),
        Indeks("idx_RozPrtMagPoz", "DokId asc, Kolejnosc asc, Znaczenie asc, PMId asc"),
        Indeks("idx_RozPrtMagDzien", "Dzien asc")}),
    Tabela("SklepPrtMag", R"(
        SklepId       numeric(9)     not null,
        SklepTowId    numeric(9)     not null,
        PMId          numeric(9)     not null,
        SklepMagId    numeric(9)     not null,
        Status        smallint       not null,
        Data          datetime       null,
        KolejnyWDniu  int            null,
        NrDostawy     varchar(60)    null,
        NrPartii      varchar(60)    null,
        DataWazn      datetime       null,
        CenaZak       decimal(15,4)  not null,
        Stawka        smallint       not null,
        Dostarczono   decimal(15,4)  null,
        Pozostalo     decimal(15,4)  not null,
        Zmiana        datetime       not null)",
        "PK_SKLEPPRTMAG", "SklepId, SklepTowId, PMId", {
        KluczObcy("Ref_SkPrtMagTowar", "SklepId, SklepTowId", "SklepTowar"),
        KluczObcy("Ref_SkPrtMagMagazyn", "SklepId, SklepMagId", "SklepMagazyn"),
        Indeks("idx_SkPrtMagFifo", "SklepId asc, SklepTowId asc, SklepMagId asc, Data asc, KolejnyWDniu asc, PMId asc"),
        Indeks("idx_SkPrtMagZmn", "Zmiana asc"),
        Indeks("idx_SkPrtMagNrPrt", "NrPartii asc, SklepId, SklepTowId asc, PMId asc")}),
    Tabela("SklepRozPrtMag", R"(
        SklepId     numeric(9)     not null,
        SklepTowId  numeric(9)     not null,
        PMId        numeric(9)     not null,
        Znaczenie   smallint       not null,
        SklepDokId  numeric(9)     not null,
        Kolejnosc   int            not null,
        IloscPrt    decimal(15,4)  null,
        Dzien       datetime       null)",
        "PK_SKLEPROZPRTMAG", "SklepId, SklepTowId, PMId, Znaczenie, SklepDokId, Kolejnosc", {
        KluczObcy("Ref_SkRozPrtMagPrt", "SklepId, SklepTowId, PMId", "SklepPrtMag"),
        KluczObcy("Ref_SkRozPrtMagPoz", "SklepId, SklepDokId, Kolejnosc", "SklepPozDok"),
        Indeks("idx_SkRozPrtMagPoz", "SklepId asc, SklepDokId asc, Kolejnosc asc, Znaczenie asc, PMId asc")}),
}},
{1171, {
    Kolumna("Towar", "ObslugaPartii", "smallint null"),
    Kolumna("SklepTowar", "ObslugaPartii", "smallint null"),
}},
{1172, {
    Kolumna("PrtMag", "KontrId", "numeric(9) null"),
    Kolumna("PrtMag", "NrPozycji", "int null"),
    Kolumna("SklepPrtMag", "SklepKontrId", "numeric(9) null"),
    Kolumna("SklepPrtMag", "NrPozycji", "int null"),
    Tabela("SzczegPrtMag", R"(
        TowId      numeric(9)    not null,
        PMId       numeric(9)    not null,
        TypDanych  smallint      not null,
        Tekst      varchar(255)  not null)",
        "PK_SZCZEGPRTMAG", "TowId, PMId, TypDanych", {
        KluczObcy("Ref_SzczegPrtMag", "TowId, PMId", "PrtMag")}),
    Tabela("SklepSzczegPrtMag", R"(
        SklepId     numeric(9)    not null,
        SklepTowId  numeric(9)    not null,
        PMId        numeric(9)    not null,
        TypDanych   smallint      not null,
        Tekst       varchar(255)  not null)",
        "PK_SKLEPSZCZEGPRTMAG", "SklepId, SklepTowId, PMId, TypDanych", {
        KluczObcy("Ref_SklepSzczegPrtMag", "SklepId, SklepTowId, PMId", "SklepPrtMag")}),
}},
{1173, {
    Tabela("TekstPoz", R"(
        DokId      numeric(9)    not null,
        Kolejnosc  int           not null,
        Znaczenie  smallint      not null,
        Tekst      varchar(255)  not null)",
        "PK_TEKSTPOZ", "DokId, Kolejnosc, Znaczenie", {
        KluczObcy("Ref_TekstPoz", "DokId, Kolejnosc", "PozDok")}),
    Tabela("SklepTekstPoz", R"(
        SklepId     numeric(9)    not null,
        SklepDokId  numeric(9)    not null,
        Kolejnosc   int           not null,
        Znaczenie   smallint      not null,
        Tekst       varchar(255)  not null)",
        "PK_SKLEPTEKSTPOZ", "SklepId, SklepDokId, Kolejnosc, Znaczenie", {
        KluczObcy("Ref_SklepTekstPoz", "SklepId, SklepDokId, Kolejnosc", "SklepPozDok")}),
}},
{1174, regulyDokumentow},
{1175, {
    Kolumna("Asort", "CentrAsId", "numeric(9) null", {
        Indeks("idx_CentrAsId", "CentrAsId asc")}),
    Kolumna("JM", "CentrJMId", "numeric(9) null", {
        Indeks("idx_CentrJMId", "CentrJMId asc")}),
    Kolumna("Waluta", "CentrWalId", "numeric(9) null", {
        Indeks("idx_CentrWalId", "CentrWalId asc")}),
    Kolumna("KodWazony", "CentrKWId", "numeric(9) null", {
        Indeks("idx_CentrKWId", "CentrKWId asc")}),
    Kolumna("Parametr", "CentrParId", "numeric(9) null", {
        Indeks("idx_CentrParId", "CentrParId asc")}),
    Kolumna("Kategoria", "CentrKatId", "numeric(9) null", {
        Indeks("idx_CentrKatId", "CentrKatId asc")}),
    Kolumna("Artykul", "CentrArtId", "numeric(9) null", {
        Indeks("idx_CentrArtId", "CentrArtId asc")}),
    Kolumna("Uzytkownik", "CentrUzId", "numeric(9) null", {
        Indeks("idx_CentrUzId", "CentrUzId asc")}),
    Kolumna("Polityka", "CentrPolId", "numeric(9) null", {
        Indeks("idx_CentrPolId", "CentrPolId asc")}),
    Kolumna("Wzorzec", "CentrWzId", "numeric(9) null", {
        Indeks("idx_CentrWzId", "CentrWzId asc")}),
}},
{1176, {
    Tabela("DzienRozl", R"(
        Dzien   datetime  not null,
        Status  smallint  not null,
        Zmiana  datetime  not null)",
        "PK_DZIENROZL", "Dzien", {
        Indeks("idx_DzienZmiana", "Zmiana asc")}),
    Tabela("DzienRozlParam", R"(
        Dzien      datetime      not null,
        Znaczenie  smallint      not null,
        Wartosc    varchar(255)  not null)",
        "PK_DZIENROZLPARAM", "Dzien, Znaczenie", {
        KluczObcy("Ref_DzienRozlPar", "Dzien", "DzienRozl")}),
    Tabela("StanPrtMag", R"(
        Dzien    datetime       not null,
        TowId    numeric(9)     not null,
        PMId     numeric(9)     not null,
        StanPrt  decimal(15,4)  not null)",
        "PK_STANPRTMAG", "Dzien, TowId, PMId", {
        Indeks("idx_StanPrt", "TowId asc, PMId asc, Dzien asc"),
        KluczObcy("Ref_StanPrtDzien", "Dzien", "DzienRozl"),
        KluczObcy("Ref_StanPrtMag", "TowId, PMId", "PrtMag")}),
    Tabela("SklepDzienRozl", R"(
        SklepId  numeric(9)  not null,
        Dzien    datetime    not null,
        Status   smallint    not null,
        Zmiana   datetime    not null)",
        "PK_SKLEPDZIENROZL", "SklepId, Dzien", {
        Indeks("idx_SkDzienZmiana", "Zmiana asc"),
        KluczObcy("Ref_SkDzienRozl", "SklepId", "Sklep")}),
    Tabela("SklepDzienRozlParam", R"(
        SklepId    numeric(9)    not null,
        Dzien      datetime      not null,
        Znaczenie  smallint      not null,
        Wartosc    varchar(255)  not null)",
        "PK_SKLEPDZIENROZLPARAM", "SklepId, Dzien, Znaczenie", {
        KluczObcy("Ref_SkDzienRozlPar", "SklepId, Dzien", "SklepDzienRozl")}),
    Tabela("SklepStanPrtMag", R"(
        SklepId     numeric(9)     not null,
        Dzien       datetime       not null,
        SklepTowId  numeric(9)     not null,
        PMId        numeric(9)     not null,
        StanPrt     decimal(15,4)  not null)",
        "PK_SKLEPSTANPRTMAG", "SklepId, Dzien, SklepTowId, PMId", {
        Indeks("idx_SkStanPrt", "SklepId asc, SklepTowId asc, PMId asc, Dzien asc"),
        KluczObcy("Ref_SkStanPrtDzien", "SklepId, Dzien", "SklepDzienRozl"),
        KluczObcy("Ref_SkStanPrtMag", "SklepId, SklepTowId, PMId", "SklepPrtMag")}),
    Kolumna("Dok", "CentrDokId", "decimal(15,4) null", {
        Indeks("idx_DokCentrDokId", "CentrDokId asc")}),
    Kolumna("Wzorzec", "Automatyczny", "smallint null", {}, {
        // Templates that hold one piece of one article, such as "Kawa x 1".
        Sql(R"(
        update Wzorzec set Automatyczny = 1
        where TypWzorca = 0 and Automatyczny is null
        and exists (
            select * from PozWz PW1
            where WzId = Wzorzec.WzId and Kolejnosc = 1 and IloscPlus = 1
            and not exists (select * from PozWz PW2 where WzId = PW1.WzId and Kolejnosc <> 1 and IloscPlus > 0)
            and Wzorzec.Nazwa like (select top 1 Nazwa from Towar where TowId = PW1.TowId) + ' x 1%'))",
        R"(
        update Wzorzec set Automatyczny = 1
        where TypWzorca = 0 and Automatyczny is null
        and exists (
            select * from PozWz PW1
            where WzId = Wzorzec.WzId and Kolejnosc = 1 and IloscPlus = 1
            and not exists (select * from PozWz PW2 where WzId = PW1.WzId and Kolejnosc <> 1 and IloscPlus > 0)
            and Wzorzec.Nazwa like (select Nazwa from Towar where TowId = PW1.TowId) || ' x 1%'))",
        R"(
        update Wzorzec set Automatyczny = 1
        where TypWzorca = 0 and Automatyczny is null
        and exists (
            select * from PozWz PW1
            where WzId = Wzorzec.WzId and Kolejnosc = 1 and IloscPlus = 1
            and not exists (select * from PozWz PW2 where WzId = PW1.WzId and Kolejnosc <> 1 and IloscPlus > 0)
            and Wzorzec.Nazwa like concat((select Nazwa from Towar where TowId = PW1.TowId), ' x 1%')))")}),
    Kolumna("PrtMag", "ZmianaIstotna", "datetime null"),
    Kolumna("RozPrtMag", "Zmiana", "datetime null"),
}},
{1177, {
    Kolumna("TowarSkladnika", "Domyslny", "smallint null"),
    Kolumna("Towar", "UkrycNaKasie", "smallint null"),
    Kolumna("SklepTowar", "UkrycNaKasie", "smallint null"),
}},
{1178, {
    Kolumna("SkladnikWzorca", "CentrSkWzId", "numeric(9) null", {
        Indeks("idx_CentrSkWzId", "CentrSkWzId asc")}),
    Tabela("DostProd", R"(
        DostId     numeric(9)     not null,
        ProdId     numeric(9)     not null,
        RabatProd  decimal(10,4)  not null)",
        "PK_DOSTPROD", "DostId, ProdId", {
        KluczObcy("Ref_DostPrKth", "DostId", "Kontrahent", "KontrId"),
        KluczObcy("Ref_PrDostKth", "ProdId", "Kontrahent", "KontrId")}),
}},
{1179, {
    WTransakcji({
        Kolumna("Wzorzec", "Param1", "decimal(10,4) null"),
        Szerokosc("Wzorzec", "Nazwa", 120, true)}),
    Kolumna("Wzorzec", "Param2", "decimal(10,4) null"),
}},
{1180, {
    Kolumna("Towar", "KodCN", "varchar(20) null"),
    Tabela("GrupaAkcyzowa", R"(
        GrAkcId       numeric(9)    identity,
        Kod           varchar(20)   not null,
        Nazwa         varchar(120)  not null,
        AkcJM         varchar(20)   not null,
        OpcjeWzoru    varchar(40)   not null,
        PrefiksyCN    varchar(255)  null,
        Opis          varchar(255)  null,
        CentrGrAkcId  numeric(9)    null,
        Zmiana        datetime      not null)",
        "PK_GRUPAAKCYZOWA", "GrAkcId"),
    Tabela("TabelaAkcyzowa", R"(
        GrAkcId       numeric(9)     not null,
        OdDaty        datetime       not null,
        StawkaAkc     decimal(15,4)  null,
        ProcCenyMax   decimal(10,4)  null,
        MinStawkaAkc  decimal(15,4)  null)",
        "PK_TABELAAKCYZOWA", "GrAkcId, OdDaty", {
        KluczObcy("Ref_TabAkc", "GrAkcId", "GrupaAkcyzowa")}),
    Tabela("TowAkcyza", R"(
        TowId      numeric(9)     not null,
        Kolejnosc  smallint       not null,
        GrAkcId    numeric(9)     not null,
        KodCN      varchar(20)    null,
        IleAkcJM   decimal(15,4)  null,
        Sklad      decimal(15,4)  null,
        CenaMax    decimal(15,4)  null)",
        "PK_TOWAKCYZA", "TowId, Kolejnosc", {
        KluczObcy("Ref_TowAkc", "TowId", "Towar"),
        KluczObcy("Ref_AkcTow", "GrAkcId", "GrupaAkcyzowa"),
        Indeks("idx_TowAkcGr", "GrAkcId asc")}),
    Tabela("PozAkcyza", R"(
        DokId      numeric(9)     not null,
        Kolejnosc  int            not null,
        GrAkcId    numeric(9)     not null,
        Wartosc    decimal(15,4)  not null)",
        "PK_POZAKCYZA", "DokId, Kolejnosc, GrAkcId", {
        KluczObcy("Ref_PozAkc", "DokId, Kolejnosc", "PozDok"),
        KluczObcy("Ref_AkcPoz", "GrAkcId", "GrupaAkcyzowa"),
        Indeks("idx_PozAkcGr", "GrAkcId asc")}),
    Kolumna("SklepTowar", "KodCN", "varchar(20) null"),
    Tabela("SklepGrupaAkcyzowa", R"(
        SklepId       numeric(9)   not null,
        SklepGrAkcId  numeric(9)   not null,
        Kod           varchar(20)  not null,
        CentrGrAkcId  numeric(9)   null)",
        "PK_SKLEPGRUPAAKCYZOWA", "SklepId, SklepGrAkcId", {
        KluczObcy("Ref_SkGrAkc", "SklepId", "Sklep")}),
    Tabela("SklepTowAkcyza", R"(
        SklepId       numeric(9)     not null,
        SklepTowId    numeric(9)     not null,
        Kolejnosc     smallint       not null,
        SklepGrAkcId  numeric(9)     not null,
        KodCN         varchar(20)    null,
        IleAkcJM      decimal(15,4)  null,
        Sklad         decimal(15,4)  null,
        CenaMax       decimal(15,4)  null)",
        "PK_SKLEPTOWAKCYZA", "SklepId, SklepTowId, Kolejnosc", {
        KluczObcy("Ref_SkTowAkc", "SklepId, SklepTowId", "SklepTowar"),
        KluczObcy("Ref_SkAkcTow", "SklepId, SklepGrAkcId", "SklepGrupaAkcyzowa"),
        Indeks("idx_SkTowAkcGr", "SklepId asc, SklepGrAkcId asc")}),
    Tabela("SklepPozAkcyza", R"(
        SklepId       numeric(9)     not null,
        SklepDokId    numeric(9)     not null,
        Kolejnosc     int            not null,
        SklepGrAkcId  numeric(9)     not null,
        Wartosc       decimal(15,4)  not null)",
        "PK_SKLEPPOZAKCYZA", "SklepId, SklepDokId, Kolejnosc, SklepGrAkcId", {
        KluczObcy("Ref_SkPozAkc", "SklepId, SklepDokId, Kolejnosc", "SklepPozDok"),
        KluczObcy("Ref_SkAkcPoz", "SklepId, SklepGrAkcId", "SklepGrupaAkcyzowa"),
        Indeks("idx_SkPozAkcGr", "SklepId asc, SklepGrAkcId asc")}),
}},
{1181, {
    Kolumna("SklepFlagi", "Aktywny", "smallint null"),
}},
{1182, {
    Kolumna("GrupaAkcyzowa", "DodJM", "varchar(20) null"),
    Kolumna("GrupaAkcyzowa", "IleDodJMWAkcJM", "decimal(15,4) null"),
}},
{1183, {
    Tabela("TowDodatek", R"(
        TowId        numeric(9)     not null,
        Kolejnosc    smallint       not null,
        DodTowId     numeric(9)     not null,
        Ilosc        decimal(15,4)  not null,
        Cena         decimal(15,4)  not null,
        Domyslny     smallint       not null,
        Obowiazkowy  smallint       not null,
        Param1       smallint       null)",
        "PK_TOWDODATEK", "TowId, Kolejnosc", {
        KluczObcy("Ref_TowDod", "TowId", "Towar"),
        KluczObcy("Ref_DodTow", "DodTowId", "Towar", "TowId")}),
    Tabela("SklepTowDodatek", R"(
        SklepId        numeric(9)     not null,
        SklepTowId     numeric(9)     not null,
        Kolejnosc      smallint       not null,
        DodSklepTowId  numeric(9)     not null,
        Ilosc          decimal(15,4)  not null,
        Cena           decimal(15,4)  not null,
        Domyslny       smallint       not null,
        Obowiazkowy    smallint       not null,
        Param1         smallint       null)",
        "PK_SKLEPTOWDODATEK", "SklepId, SklepTowId, Kolejnosc", {
        KluczObcy("Ref_SkTowDod", "SklepId, SklepTowId", "SklepTowar"),
        KluczObcy("Ref_SkDodTow", "SklepId, DodSklepTowId", "SklepTowar", "SklepId, SklepTowId")}),
    Tabela("SklepSkladnikWzorca", R"(
        SklepId           numeric(9)     not null,
        SklepSkWzId       numeric(9)     not null,
        SklepTowIdWzorca  numeric(9)     null,
        Nazwa             varchar(60)    not null,
        Kolejnosc         smallint       not null,
        Ilosc             decimal(15,4)  not null,
        Cena              decimal(15,4)  not null,
        Obowiazkowy       smallint       not null,
        Aktywny           smallint       not null,
        Zmiana            datetime       not null)",
        "PK_SKLEPSKLADNIKWZORCA", "SklepId, SklepSkWzId", {
        KluczObcy("FK_SKSKLADNIKWZORCA_REFERENCE_SKTOWAR", "SklepId, SklepTowIdWzorca", "SklepTowar", "SklepId, SklepTowId"),
        Indeks("idx_SkSkladnikWzorca_SkTowIdWzorca", "SklepTowIdWzorca asc, Kolejnosc asc")}),
    Tabela("SklepTowarSkladnika", R"(
        SklepId      numeric(9)  not null,
        SklepSkWzId  numeric(9)  not null,
        SklepTowId   numeric(9)  not null,
        Kolejnosc    smallint    not null,
        Domyslny     smallint    null)",
        "PK_SKLEPTOWARSKLADNIKA", "SklepId, SklepSkWzId, SklepTowId", {
        KluczObcy("FK_SKTOWARSKLADNIKA_REFERENCE_SKSKLADNIKWZORCA", "SklepId, SklepSkWzId", "SklepSkladnikWzorca"),
        KluczObcy("FK_SKTOWARSKLADNIKA_REFERENCE_SKTOWAR", "SklepId, SklepTowId", "SklepTowar")}),
}},
{1184, {
    Kolumna("Dok", "Opcja5", "smallint null"),
    Kolumna("Dok", "Opcja6", "smallint null"),
    Kolumna("Dok", "Opcja7", "smallint null"),
    Kolumna("Dok", "Opcja8", "smallint null"),
    Kolumna("SklepDok", "Opcja5", "smallint null"),
    Kolumna("SklepDok", "Opcja6", "smallint null"),
    Kolumna("SklepDok", "Opcja7", "smallint null"),
    Kolumna("SklepDok", "Opcja8", "smallint null"),
}},
{1185, {
    Przebudowa(Tabela("RegulaDok", R"(
        DokId      numeric(9)     not null,
        RegulaId   numeric(9)     not null,
        Kolejnosc  smallint       not null default 0,
        Wartosc    decimal(15,4)  null,
        Tekst      varchar(255)   null)",
        "PK_REGULADOK", "DokId, RegulaId, Kolejnosc", {
        KluczObcy("Ref_RegDokDok", "DokId", "Dok"),
        KluczObcy("Ref_RegDokReg", "RegulaId", "Regula")}),
        "Kolejnosc", nullptr, "Upgr1185", "PK_UPGR1185", "DokId, RegulaId",
        "DokId, RegulaId, Wartosc, Tekst", R"(
        do $$ begin
            alter table RegulaDok
                add Kolejnosc smallint not null default 0, add Wartosc1185 decimal(15,4), add Tekst1185 varchar(255);
            alter table RegulaDok
                alter Wartosc1185 type decimal(15,4) using Wartosc, alter Tekst1185 type varchar(255) using Tekst;
            alter table RegulaDok
                drop Wartosc, drop Tekst, drop constraint if exists PK_REGULADOK,
                add constraint PK_REGULADOK primary key (DokId, RegulaId, Kolejnosc);
            alter table RegulaDok rename Wartosc1185 to Wartosc;
            alter table RegulaDok rename Tekst1185 to Tekst;
        end $$)", R"(
        alter table RegulaDok
            add Kolejnosc smallint not null default 0 after RegulaId,
            drop primary key, add primary key (DokId, RegulaId, Kolejnosc))"),
    Przebudowa(Tabela("SklepRegulaDok", R"(
        SklepId        numeric(9)     not null,
        SklepDokId     numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
        Kolejnosc      smallint       not null default 0,
        CentrRegulaId  numeric(9)     null,
        Wartosc        decimal(15,4)  null,
        Tekst          varchar(255)   null)",
        "PK_SKLEPREGULADOK", "SklepId, SklepDokId, SklepRegulaId, Kolejnosc", {
        KluczObcy("Ref_SkRegDokDok", "SklepId, SklepDokId", "SklepDok")}),
        "Kolejnosc", nullptr, "SklepUpgr1185", "PK_SKLEPUPGR1185", "SklepId, SklepDokId, SklepRegulaId",
        "SklepId, SklepDokId, SklepRegulaId, CentrRegulaId, Wartosc, Tekst", R"(
        do $$ begin
            alter table SklepRegulaDok
                add Kolejnosc smallint not null default 0,
                add CentrRegulaId1185 integer, add Wartosc1185 decimal(15,4), add Tekst1185 varchar(255);
            alter table SklepRegulaDok
                alter CentrRegulaId1185 type integer using CentrRegulaId,
                alter Wartosc1185 type decimal(15,4) using Wartosc, alter Tekst1185 type varchar(255) using Tekst;
            alter table SklepRegulaDok
                drop CentrRegulaId, drop Wartosc, drop Tekst, drop constraint if exists PK_SKLEPREGULADOK,
                add constraint PK_SKLEPREGULADOK primary key (SklepId, SklepDokId, SklepRegulaId, Kolejnosc);
            alter table SklepRegulaDok rename CentrRegulaId1185 to CentrRegulaId;
            alter table SklepRegulaDok rename Wartosc1185 to Wartosc;
            alter table SklepRegulaDok rename Tekst1185 to Tekst;
        end $$)", R"(
        alter table SklepRegulaDok
            add Kolejnosc smallint not null default 0 after SklepRegulaId,
            drop primary key, add primary key (SklepId, SklepDokId, SklepRegulaId, Kolejnosc))"),
}},
{1186, {
    Tabela("RegulaSklep", R"(
        RegulaId  numeric(9)  not null,
        SklepId   numeric(9)  not null,
        Aktywny   smallint    not null,
        Zmiana    datetime    not null)",
        "PK_REGULASKLEP", "RegulaId, SklepId", {
        KluczObcy("FK_RegulaSklep_Regula", "RegulaId", "Regula"),
        KluczObcy("FK_RegulaSklep_Sklep", "SklepId", "Sklep")}),
}},
{1187, {
    Kolumna("TowarSkladnika", "Cena", "decimal(15,4) null"),
    Kolumna("TowarSkladnika", "Ilosc", "decimal(15,4) null default 1"),
    Kolumna("SkladnikWzorca", "WyborWielu", "smallint null"),
    Kolumna("SkladnikWzorca", "CzyDodatek", "smallint null"),
    Kolumna("SkladnikWzorca", "RozneCeny", "smallint null"),
}},
{1188, {
    Indeks("DokTypDok", "TypDok asc, Data asc, KolejnyWDniu asc", "Dok"),
}},
{1190, {
    Kolumna("Asort", "UkrytyNaPanelach", "smallint null default 0"),
    Kolumna("Towar", "MinCenaSp", "decimal(15,4) null"),
    Kolumna("SklepTowar", "MinCenaSp", "decimal(15,4) null"),
}},
{1191, {
    Tabela("ProfilKasa", R"(
        ProfilId  numeric(9)  not null,
        KasaId    numeric(9)  not null)",
        "PK_PROFKAS", "ProfilId", {
        KluczObcy("FK_PROFKAS_REFERENCE_KASA", "KasaId", "Kasa"),
        KluczObcy("FK_PROFKAS_REFERENCE_PROF", "ProfilId", "Profil")}),
}},
{1192, {
    Tabela("RegulaProg", R"(
        RegulaId   numeric(9)      not null,
        Kolejnosc  smallint        not null,
        ProgOd     numeric(16, 4)  null,
        ProgDo     numeric(16, 4)  null,
        Wartosc1   numeric(16, 4)  null,
        Wartosc2   numeric(16, 4)  null)",
        "PK_REGULAPROG", "RegulaId, Kolejnosc", {
        KluczObcy("FK_REGULAPROG_REFERENCE_REGULA", "RegulaId", "Regula")}),
}},
{1193, {
    Indeks("idx_TekstDokTekstZnaczenie", "Tekst asc, Znaczenie asc", "TekstDok"),
}},
{1194, {
    Kolumna("PozPar", "Kod", "varchar(20) null"),
    Kolumna("SklepPozPar", "Kod", "varchar(20) null"),
}},
{1195, {
    Kolumna("Asort", "UkrytyNaBonowniku", "smallint null default 0"),
}},
{1196, {
    Kolumna("Uzytkownik", "Opiekun", "smallint null"),
    Kolumna("SklepUzytkownik", "Opiekun", "smallint null"),
    Kolumna("Asort", "BezAutoEtykiet", "smallint null"),
    Kolumna("Asort", "Param1", "decimal(15,4) null"),
}},
{1197, {
    Tabela("Subsys", R"(
        KodSubsys     varchar(40)     not null,
        TowId         numeric(9)      null,
        Domyslny      smallint        not null,
        DataDok       datetime        null,
        NrDok         varchar(60)     null,
        KodZgrzewki   varchar(40)     null,
        IleWZgrzewce  decimal(15, 4)  null,
        Zmiana        datetime        not null)",
        "PK_SUBSYS", "KodSubsys", {
        KluczObcy("FK_SUBSYS_TOW", "TowId", "Towar"),
        Indeks("idx_SubsysTow", "TowId asc, KodSubsys asc"),
        Indeks("idx_SubsysZmiana", "Zmiana desc")}),
}},
{1198, {
    Tabela("TowStraty", R"(
        TowId         numeric(9)      not null,
        IdxRodzStrat  smallint        not null,
        Odliczanie    smallint        not null,
        NormaStrat    decimal(10, 4)  null)",
        "PK_TOWSTRATY", "TowId, IdxRodzStrat", {
        KluczObcy("FK_TWSTR_TOW", "TowId", "Towar"),
        Indeks("idx_TwStrRS", "IdxRodzStrat asc")}),
    Tabela("TowStratyDlaSklepu", R"(
        TowId         numeric(9)      not null,
        IdxRodzStrat  smallint        not null,
        SklepId       numeric(9)      not null,
        NormaStrat    decimal(10, 4)  null)",
        "PK_TOWSTRATYDLASKLEPU", "TowId, IdxRodzStrat, SklepId", {
        KluczObcy("FK_TWSTRSKL_TWSTR", "TowId, IdxRodzStrat", "TowStraty"),
        KluczObcy("FK_TWSTRSKL_SKL", "SklepId", "Sklep"),
        Indeks("idx_TwStrSk", "SklepId asc")}),
    Tabela("SklepTowStraty", R"(
        SklepId       numeric(9)      not null,
        SklepTowId    numeric(9)      not null,
        IdxRodzStrat  smallint        not null,
        NormaStrat    decimal(10, 4)  null,
        Odliczanie    smallint        null)",
        "PK_SKLEPTOWSTRATY", "SklepId, SklepTowId, IdxRodzStrat", {
        KluczObcy("FK_SKTWSTR_TOW", "SklepId, SklepTowId", "SklepTowar")}),
}},
{1199, {
    Kolumna("Uzytkownik", "OstZmianaHasla", "datetime null"),
    Kolumna("SklepUzytkownik", "OstZmianaHasla", "datetime null"),
}},
{1200, {
    Kolumna("Waluta", "Skrot1", "varchar(10) null"),
    Kolumna("Waluta", "Skrot100", "varchar(10) null"),
    Kolumna("Uzytkownik", "Jezyk", "varchar(10) null"),
    Kolumna("SklepWaluta", "Skrot1", "varchar(10) null"),
    Kolumna("SklepWaluta", "Skrot100", "varchar(10) null"),
    Kolumna("SklepUzytkownik", "Jezyk", "varchar(10) null"),
}},
{1201, {
    Tabela("KontoLoj", R"(
        KontoId      numeric(9)     identity,
        KontrId      numeric(9)     not null,
        TypKonta     smallint       not null,
        Aktywne      smallint       not null,
        Nazwa        varchar(40)    null,
        StanPocz     decimal(15,4)  not null,
        Stan         decimal(15,4)  not null,
        ZmianaStanu  datetime       not null,
        Zmiana       datetime       not null)",
        "PK_KONTOLOJ", "KontoId", {
        Indeks("idx_KLoj_KontrId", "KontrId asc"),
        Indeks("idx_KLoj_ZmStanu", "ZmianaStanu asc"),
        Indeks("idx_KLoj_Zmiana", "Zmiana asc"),
        KluczObcy("Ref_KontoKth", "KontrId", "Kontrahent")}),
    Tabela("KartaLoj", R"(
        KartaId       numeric(9)   identity,
        KontoId       numeric(9)   not null,
        TypKarty      smallint     not null,
        KodKarty      varchar(40)  null,
        WaznaOd       datetime     null,
        WaznaDo       datetime     null,
        Uniewazniono  datetime     null,
        Posiadacz     varchar(40)  null,
        Opis1         varchar(40)  null,
        Opis2         varchar(40)  null)",
        "PK_KARTALOJ", "KartaId", {
        Indeks("idx_KLoj_Konto", "KontoId asc"),
        Indeks("idx_KLoj_KodKarty", "KodKarty asc"),
        KluczObcy("Ref_KartaKonto", "KontoId", "KontoLoj")}),
    Tabela("SklepKontoLoj", R"(
        SklepId       numeric(9)     not null,
        SklepKontoId  numeric(9)     not null,
        SklepKontrId  numeric(9)     not null,
        TypKonta      smallint       not null,
        Aktywne       smallint       not null,
        Nazwa         varchar(40)    null,
        StanPocz      decimal(15,4)  not null,
        Stan          decimal(15,4)  not null,
        ZmianaStanu   datetime       not null,
        Zmiana        datetime       not null)",
        "PK_SKLEPKONTOLOJ", "SklepId, SklepKontoId", {
        Indeks("idx_SKLoj_SKontrId", "SklepId asc, SklepKontrId asc"),
        Indeks("idx_SKLoj_ZmStanu", "ZmianaStanu asc"),
        Indeks("idx_SKLoj_Zmiana", "Zmiana asc"),
        KluczObcy("Ref_SKntLoj_Sklep", "SklepId", "Sklep"),
        KluczObcy("Ref_SKLoj_SKth", "SklepId, SklepKontrId", "SklepKontr")}),
    Tabela("SklepKartaLoj", R"(
        SklepId       numeric(9)   not null,
        SklepKartaId  numeric(9)   not null,
        SklepKontoId  numeric(9)   not null,
        TypKarty      smallint     not null,
        KodKarty      varchar(40)  null,
        WaznaOd       datetime     null,
        WaznaDo       datetime     null,
        Uniewazniono  datetime     null,
        Posiadacz     varchar(40)  null,
        Opis1         varchar(40)  null,
        Opis2         varchar(40)  null)",
        "PK_SKLEPKARTALOJ", "SklepId, SklepKartaId", {
        Indeks("idx_SKLoj_SKonto", "SklepId asc, SklepKontoId asc"),
        Indeks("idx_SKLoj_KodKarty", "KodKarty asc"),
        KluczObcy("Ref_SKrtLoj_Sklep", "SklepId", "Sklep"),
        KluczObcy("Ref_SKartaKonto", "SklepId, SklepKontoId", "SklepKontoLoj")}),
}},
{1202, {
    Kolumna("Waluta", "UkrycNaKasie", "smallint null"),
    Kolumna("SklepWaluta", "UkrycNaKasie", "smallint null"),
    Kolumna("Uzytkownik", "IdentPrepaid", "varchar(60) null"),
    Kolumna("SklepUzytkownik", "IdentPrepaid", "varchar(60) null"),
    Kolumna("Uzytkownik", "HasloPrepaid", "varchar(100) null"),
    Kolumna("SklepUzytkownik", "HasloPrepaid", "varchar(100) null"),
}},
{1203, {
    Kolumna("Sklep", "OkrZamkniety", "datetime null"),
    Kolumna("KodWazony", "JMId", "numeric(9) null", {
        KluczObcy("Ref_KodWazony", "JMId", "JM")}),
}},
{1204, {
    Kolumna("Towar", "SubsysKoduGlownego", "varchar(40) null"),
    Kolumna("KodDod", "SubsysKoduDod", "varchar(40) null"),
}},
{1205, {
    Funkcja(UtworzFunkcjeSQL),                  // SetNumberOnly
}},
{1206, {
    Kolumna("Towar", "StatusZam", "smallint null"),
    Kolumna("SklepTowar", "StatusZam", "smallint null"),
    Tabela("TowPowiazanie", R"(
        TowId      numeric(9)  not null,
        Znaczenie  smallint    not null,
        PowTowId   numeric(9)  not null)",
        "PK_TOWPOWIAZANIE", "TowId, Znaczenie", {
        KluczObcy("Ref_TowPow_Tow", "TowId", "Towar"),
        KluczObcy("Ref_PowTowPow_Tow", "PowTowId", "Towar", "TowId")}),
    Tabela("SklepTowPowiazanie", R"(
        SklepId        numeric(9)  not null,
        SklepTowId     numeric(9)  not null,
        Znaczenie      smallint    not null,
        PowSklepTowId  numeric(9)  not null)",
        "PK_SKLEPTOWPOWIAZANIE", "SklepId, SklepTowId, Znaczenie", {
        KluczObcy("Ref_SkTowPow_SkTow", "SklepId, SklepTowId", "SklepTowar"),
        KluczObcy("Ref_SkPowTowPow_SkTow", "SklepId, PowSklepTowId", "SklepTowar", "SklepId, SklepTowId")}),
}},
};
}
