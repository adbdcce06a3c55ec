#include "USLVDB.h"
#include "kroki.h"
#include "silniki.h"

// clang-format off
namespace {

// The engines that took the words of the first steps as they stood got a number with decimals.
bool MialaKolejnoscNumeric(TSLVBazaDanych& baza) { return baza.Silnik().slowaSQLServera; }

// The rules applied to documents and receipts, as 1210 makes them. 1219 makes them anew where Kolejnosc is still numeric.
const Tabela regulaDok{"RegulaDok", R"(
        DokId      numeric(9)     not null,
        RegulaId   numeric(9)     not null,
        Kolejnosc  int            not null default 0,
        Wartosc    decimal(15,4)  null,
        Tekst      varchar(255)   null,
        TypReguly  smallint       null,
        Opcja      smallint       null,
        KontoId    numeric(9)     null)",
        "PK_REGULADOK", "DokId, RegulaId, Kolejnosc", {
        KluczObcy("Ref_RegDokDok", "DokId", "Dok"),
        KluczObcy("Ref_RegDokReg", "RegulaId", "Regula"),
        KluczObcy("Ref_RegDokKonto", "KontoId", "KontoLoj")}};
const Tabela sklepRegulaDok{"SklepRegulaDok", R"(
        SklepId        numeric(9)     not null,
        SklepDokId     numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
        Kolejnosc      int            not null default 0,
        CentrRegulaId  numeric(9)     null,
        Wartosc        decimal(15,4)  null,
        Tekst          varchar(255)   null,
        TypReguly      smallint       null,
        Opcja          smallint       null,
        SklepKontoId   numeric(9)     null,
        KontoId        numeric(9)     null)",
        "PK_SKLEPREGULADOK", "SklepId, SklepDokId, SklepRegulaId, Kolejnosc", {
        KluczObcy("Ref_SkRegDokDok", "SklepId, SklepDokId", "SklepDok"),
        KluczObcy("Ref_SkRegDokKonto", "KontoId", "KontoLoj")}};
const Tabela regulaPar{"RegulaPar", R"(
        ParId      numeric(9)     not null,
        RegulaId   numeric(9)     not null,
        Kolejnosc  int            not null default 0,
        Wartosc    decimal(15,4)  null,
        Tekst      varchar(255)   null,
        TypReguly  smallint       null,
        Opcja      smallint       null,
        KontoId    numeric(9)     null)",
        "PK_REGULAPAR", "ParId, RegulaId, Kolejnosc", {
        KluczObcy("Ref_RegParPar", "ParId", "Paragon"),
        KluczObcy("Ref_RegParReg", "RegulaId", "Regula"),
        KluczObcy("Ref_RegParKonto", "KontoId", "KontoLoj")}};
const Tabela sklepRegulaPar{"SklepRegulaPar", R"(
        SklepId        numeric(9)     not null,
        SklepParId     numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
        Kolejnosc      int            not null default 0,
        CentrRegulaId  numeric(9)     null,
        Wartosc        decimal(15,4)  null,
        Tekst          varchar(255)   null,
        TypReguly      smallint       null,
        Opcja          smallint       null,
        SklepKontoId   numeric(9)     null,
        KontoId        numeric(9)     null)",
        "PK_SKLEPREGULAPAR", "SklepId, SklepParId, SklepRegulaId, Kolejnosc", {
        KluczObcy("Ref_SkRegParPar", "SklepId, SklepParId", "SklepParagon"),
        KluczObcy("Ref_SkRegParKonto", "KontoId", "KontoLoj")}};

}    // namespace

std::vector<Krok> slvdb::Kroki1210()
{
    return {
{1210, {
    Przebudowa(regulaDok, "Opcja", nullptr,
        "Upgr1210", "PK_UPGR1210", "DokId, RegulaId, Kolejnosc",
        "DokId, RegulaId, Kolejnosc, Wartosc, Tekst", R"(
        alter table RegulaDok
            alter Kolejnosc type integer,
            add TypReguly smallint null,
            add Opcja smallint null,
            add KontoId integer null,
            add constraint Ref_RegDokKonto foreign key (KontoId) references KontoLoj (KontoId)
                on delete restrict on update restrict)", R"(
        alter table RegulaDok
            modify Kolejnosc int not null default 0,
            add TypReguly smallint null,
            add Opcja smallint null,
            add KontoId int null,
            add constraint Ref_RegDokKonto foreign key (KontoId) references KontoLoj (KontoId))"),
    Przebudowa(sklepRegulaDok, "Opcja", nullptr,
        "SklepUpgr1210", "PK_SKLEPUPGR1210", "SklepId, SklepDokId, SklepRegulaId, Kolejnosc",
        "SklepId, SklepDokId, SklepRegulaId, Kolejnosc, CentrRegulaId, Wartosc, Tekst", R"(
        alter table SklepRegulaDok
            alter Kolejnosc type integer,
            add TypReguly smallint null,
            add Opcja smallint null,
            add SklepKontoId integer null,
            add KontoId integer null,
            add constraint Ref_SkRegDokKonto foreign key (KontoId) references KontoLoj (KontoId)
                on delete restrict on update restrict)", R"(
        alter table SklepRegulaDok
            modify Kolejnosc int not null default 0,
            add TypReguly smallint null,
            add Opcja smallint null,
            add SklepKontoId int null,
            add KontoId int null,
            add constraint Ref_SkRegDokKonto foreign key (KontoId) references KontoLoj (KontoId))"),
    Kolumna("Regula", "Utworzono", "datetime null"),
    Kolumna("Regula", "Usunieto", "datetime null"),
    Kolumna("Dok", "ZmianaPkt", "datetime null"),
    Kolumna("Paragon", "ZmianaPkt", "datetime null"),
    Kolumna("KontoLoj", "CentrKontoId", "numeric(9) null"),
    Kolumna("KartaLoj", "CentrKartaId", "numeric(9) null"),
    Tabela("SklepRegula", R"(
        SklepId        numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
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
        CentrRegulaId  numeric(9)     null,
        Utworzono      datetime       null,
        Usunieto       datetime       null)",
        "PK_SKLEPREGULA", "SklepId, SklepRegulaId", {
        KluczObcy("FK_SKLEPREGULA_REFERENCE_SKLEP", "SklepId", "Sklep")}),
    Tabela("SklepRegulaAsort", R"(
        SklepId        numeric(9)   not null,
        SklepRegulaId  numeric(9)   not null,
        SklepAsId      numeric(9)   not null,
        Znaczenie      smallint     not null,
        SklepAsNazwa   varchar(40)  not null)",
        "PK_SKLEPREGULAASORT", "SklepId, SklepRegulaId, SklepAsId, Znaczenie", {
        KluczObcy("FK_SKLEPREGULAAS_REFERENCE_SKLEPREGULA", "SklepId, SklepRegulaId", "SklepRegula")}),
    Tabela("SklepRegulaTowar", R"(
        SklepId        numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
        SklepTowId     numeric(9)     not null,
        Znaczenie      smallint       not null,
        Ilosc          numeric(16,4)  null,
        Cena           numeric(16,4)  null,
        Parametr       int            null)",
        "PK_SKLEPREGULATOWAR", "SklepId, SklepRegulaId, SklepTowId, Znaczenie", {
        KluczObcy("FK_SKLEPREGULATO_REFERENCE_SKLEPREGULA", "SklepId, SklepRegulaId", "SklepRegula"),
        KluczObcy("FK_SKLEPREGULATO_REFERENCE_SKLEPTOWAR", "SklepId, SklepTowId", "SklepTowar")}),
    Tabela("SklepRegulaParam", R"(
        SklepId        numeric(9)    not null,
        SklepRegulaId  numeric(9)    not null,
        Znaczenie      smallint      not null,
        Param1         int           null,
        Param2         varchar(255)  null)",
        "PK_SKLEPREGULAPARAM", "SklepId, SklepRegulaId, Znaczenie", {
        KluczObcy("FK_SKLEPREGULAPA_REFERENCE_SKLEPREGULA", "SklepId, SklepRegulaId", "SklepRegula"),
        KluczObcy("FK_SKLEPREGULAPA_REFERENCE_SKLEP", "SklepId", "Sklep")}),
    Tabela("RegulaAsort", R"(
        RegulaId   numeric(9)  not null,
        AsId       numeric(9)  not null,
        Znaczenie  smallint    not null)",
        "PK_REGULAASORT", "RegulaId, AsId, Znaczenie", {
        KluczObcy("FK_REGULAAS_REFERENCE_REGULA", "RegulaId", "Regula"),
        KluczObcy("FK_REGULAAS_REFERENCE_ASORT", "AsId", "Asort")}),
    regulaPar,
    Tabela("RegulaPozPar", R"(
        ParId      numeric(9)     not null,
        Kolejnosc  int            not null,
        RegulaId   numeric(9)     not null,
        Typ        smallint       not null,
        Wartosc    decimal(15,4)  null,
        Tekst      varchar(255)   null)",
        "PK_REGULAPOZPAR", "ParId, Kolejnosc, RegulaId, Typ", {
        KluczObcy("Ref_RegPozParPar", "ParId, Kolejnosc", "PozPar"),
        KluczObcy("Ref_RegPozParReg", "RegulaId", "Regula")}),
    sklepRegulaPar,
    Tabela("SklepRegulaPozPar", R"(
        SklepId        numeric(9)     not null,
        SklepParId     numeric(9)     not null,
        Kolejnosc      int            not null,
        SklepRegulaId  numeric(9)     not null,
        Typ            smallint       not null,
        CentrRegulaId  numeric(9)     null,
        Wartosc        decimal(15,4)  null,
        Tekst          varchar(255)   null)",
        "PK_SKLEPREGULAPOZPAR", "SklepId, SklepParId, Kolejnosc, SklepRegulaId, Typ", {
        KluczObcy("Ref_SkRegPozPar", "SklepId, SklepParId, Kolejnosc", "SklepPozPar")}),
}},
{1211, {
    Kolumna("SklepKontoLoj", "KontoId", "numeric(9) null", {
        Indeks("idx_SKLoj_KLoj", "KontoId ASC"),
        KluczObcy("Ref_SKLoj_KLoj", "KontoId", "KontoLoj")}),
}},
{1212, {
    Tabela("UzNaSklep", R"(
        UzNSId            numeric(9)   identity,
        SklepId           numeric(9)   null,
        SklepUzId         numeric(9)   null,
        Identyfikator     varchar(60)  not null,
        Haslo             varchar(50)  not null,
        Nazwisko          varchar(60)  not null,
        Aktywny           smallint     not null,
        NrKasjera         smallint     not null,
        Rola              smallint     null,
        KodKasjera        varchar(20)  null,
        NrSzuflady        smallint     null,
        Jezyk             varchar(10)  null,
        IdentPrePaid      varchar(60)  null,
        HasloPrepaid      varchar(50)  null,
        Zmiana            datetime     null,
        WymusZmianeHasla  datetime     null)",
        "PK_UZNASKLEP", "UzNSId", {
        Indeks("idx_UzNaSklelp_SIdSUzId", "SklepId ASC, SklepUzId ASC"),
        Indeks("idx_UzNaSklelp_Ident", "Identyfikator ASC"),
        KluczObcy("Ref_UzNaSklepSklep", "SklepId", "Sklep"),
        KluczObcy("Ref_UzNaSklepSklepUz", "SklepId, SklepUzId", "SklepUzytkownik")}),
    Tabela("UprawnienieNaSklep", R"(
        UzNSId  numeric(9)  not null,
        Rodzaj  smallint    not null,
        Jest    smallint    null)",
        "PK_UPRAWNIENIENASKLEP", "UzNSId, Rodzaj", {
        KluczObcy("Ref_UprNaSklepUzNaSklep", "UzNSId", "UzNaSklep")}),
    Tabela("PowiazanieUzNaSklep", R"(
        UzNSId     numeric(9)  not null,
        RodzajPow  smallint    not null,
        Id         numeric(9)  not null)",
        "PK_POWIAZANIEUZNASKLEP", "UzNSId, RodzajPow, Id", {
        KluczObcy("Ref_PowUzNaSklepUzNaSklep", "UzNSId", "UzNaSklep")}),
    Tabela("SklepZasob", R"(
        SklepId  numeric(9)    not null,
        Tabela   smallint      not null,
        Id       numeric(9)    not null,
        Typ      varchar(40)   not null,
        Sciezka  varchar(255)  not null)",
        "PK_SKLEPZASOB", "SklepId, Tabela, Id, Typ", {
        KluczObcy("Ref_SklepZasobSklep", "SklepId", "Sklep")}),
    Kolumna("Uzytkownik", "CentrUzNSId", "numeric(9) null"),
    Kolumna("Uzytkownik", "Zmiana", "datetime null"),
    Kolumna("Uzytkownik", "OstZmianaHasla", "datetime null"),
    Kolumna("Uzytkownik", "WymusZmianeHasla", "datetime null"),
    Kolumna("SklepUzytkownik", "Zmiana", "datetime null"),
    Kolumna("SklepUzytkownik", "OstZmianaHasla", "datetime null"),
}},
{1213, {
    Tabela("PowKontLoj", R"(
        NoweKontoId   numeric(9)  not null,
        RodzajPow     smallint    not null,
        StareKontoId  numeric(9)  not null)",
        "PK_POWKONTLOJ", "NoweKontoId, RodzajPow", {
        Indeks("idx_PowStareKLoj", "StareKontoId ASC"),
        KluczObcy("Ref_NoweKonto", "NoweKontoId", "KontoLoj", "KontoId"),
        KluczObcy("Ref_StareKonto", "StareKontoId", "KontoLoj", "KontoId")}),
    Tabela("NrRej", R"(
        KontrId    numeric(9)   not null,
        NrFormat   varchar(60)  not null,
        NrWpisany  varchar(60)  not null,
        WyborKart  smallint     not null)",
        "PK_NRREJ", "KontrId, NrFormat", {
        Indeks("idx_NumerRej", "NrFormat ASC, KontrId ASC"),
        KluczObcy("Ref_NrRejKth", "KontrId", "Kontrahent")}),
    Tabela("NrRejKarta", R"(
        KontrId   numeric(9)   not null,
        NrFormat  varchar(60)  not null,
        KartaId   numeric(9)   not null)",
        "PK_NRREJKARTA", "KontrId, NrFormat, KartaId", {
        Indeks("idx_NrRejKartaId", "KartaId ASC, KontrId ASC, NrFormat ASC"),
        KluczObcy("Ref_NrRejKarta", "KontrId, NrFormat", "NrRej"),
        KluczObcy("Ref_KartaNrRej", "KartaId", "KartaLoj")}),
    Tabela("SklepPowKontLoj", R"(
        SklepId            numeric(9)  not null,
        SklepNoweKontoId   numeric(9)  not null,
        RodzajPow          smallint    not null,
        SklepStareKontoId  numeric(9)  not null)",
        "PK_SKLEPPOWKONTLOJ", "SklepId, SklepNoweKontoId, RodzajPow", {
        Indeks("idx_PowStareSKLoj", "SklepStareKontoId ASC"),
        KluczObcy("Ref_SklepNoweKonto", "SklepId, SklepNoweKontoId", "SklepKontoLoj", "SklepId, SklepKontoId"),
        KluczObcy("Ref_SklepStareKonto", "SklepId, SklepStareKontoId", "SklepKontoLoj", "SklepId, SklepKontoId")}),
    Tabela("SklepNrRej", R"(
        SklepId       numeric(9)   not null,
        SklepKontrId  numeric(9)   not null,
        NrFormat      varchar(60)  not null,
        NrWpisany     varchar(60)  not null,
        WyborKart     smallint     not null)",
        "PK_SKLEPNRREJ", "SklepId, SklepKontrId, NrFormat", {
        Indeks("idx_SkNumerRej", "NrFormat ASC, SklepId ASC, SklepKontrId ASC"),
        KluczObcy("Ref_SkNrRejKth", "SklepId, SklepKontrId", "SklepKontr")}),
    Tabela("SklepNrRejKarta", R"(
        SklepId       numeric(9)   not null,
        SklepKontrId  numeric(9)   not null,
        NrFormat      varchar(60)  not null,
        SklepKartaId  numeric(9)   not null)",
        "PK_SKLEPNRREJKARTA", "SklepId, SklepKontrId, NrFormat, SklepKartaId", {
        Indeks("idx_SkNrRejKartaId", "SklepId, SklepKartaId ASC, SklepKontrId ASC, NrFormat ASC"),
        KluczObcy("Ref_SkNrRejKarta", "SklepId, SklepKontrId, NrFormat", "SklepNrRej"),
        KluczObcy("Ref_SkKartaNrRej", "SklepId, SklepKartaId", "SklepKartaLoj")}),
}},
{1214, {
    Kolumna("KontoLoj", "CentrKontoId", "numeric(9) null", {
        Indeks("idx_CentrKontoId", "CentrKontoId asc")}),
    Kolumna("SklepKontoLoj", "CentrKontoId", "numeric(9) null", {
        Indeks("idx_SCentrKontoId", "CentrKontoId asc")}),
    Kolumna("KartaLoj", "CentrKartaId", "numeric(9) null", {
        Indeks("idx_CentrKartaId", "CentrKartaId asc")}),
}},
{1215, {
    Tabela("ZdarzLoj", R"(
        ZdarzLojId      numeric(9)     identity,
        KontoId         numeric(9)     null,
        KartaId         numeric(9)     null,
        KodKarty        varchar(40)    null,
        DataCzas        datetime       not null,
        DataCzasZapisu  datetime       not null,
        TypZdarz        smallint       not null,
        RegulaId        numeric(9)     null,
        StanPrzed       decimal(15,4)  null,
        StanPo          decimal(15,4)  null,
        Kwota           decimal(15,4)  null,
        Opis            varchar(64)    null,
        TransUUID       varchar(64)    null,
        ShopNo          varchar(32)    null,
        PosNo           varchar(32)    null,
        SklepId         numeric(9)     null,
        DokId           numeric(9)     null)",
        "PK_ZDARZLOJ", "ZdarzLojId", {
        Indeks("IxZdarzLoj_KontoId", "KontoId"),
        Indeks("IxZdarzLoj_KodKarty", "KodKarty"),
        Indeks("IxZdarzLoj_DataCzas", "DataCzas"),
        KluczObcy("Ref_ZdarzKonto", "KontoId", "KontoLoj"),
        KluczObcy("Ref_ZdarzKarta", "KartaId", "KartaLoj")}),
    Tabela("OpisZdarzLoj", R"(
        ZdarzLojId  numeric(9)     not null,
        Znaczenie   smallint       not null,
        Kolejnosc   int            not null,
        ParamI1     int            null,
        ParamI2     int            null,
        ParamN1     decimal(15,4)  null,
        ParamN2     decimal(15,4)  null,
        ParamS1     varchar(64)    null)",
        "PK_OPISZDARZLOJ", "ZdarzLojId, Znaczenie, Kolejnosc", {
        KluczObcy("Ref_OpisZdarzLojZdarzLoj", "ZdarzLojId", "ZdarzLoj")}),
    Tabela("Powiadomienie", R"(
        PowiadomienieId  numeric(9)     identity,
        ShopNo           varchar(32)    null,
        PosNo            varchar(32)    null,
        Adresat          varchar(64)    null,
        Nadawca          varchar(64)    null,
        Naglowek         varchar(128)   null,
        Tresc            varchar(2048)  null,
        Typ              smallint       not null,
        Status           smallint       not null,
        Kategoria        smallint       not null,
        Utworzono        datetime       not null,
        Zmiana           datetime       not null,
        Aktywny          smallint       not null)",
        "PK_POWIADOMIENIE", "PowiadomienieId", {
        Indeks("IxPowiadomienie_Status", "Status"),
        Indeks("IxPowiadomienie_ShopNoPosNo", "ShopNo, PosNo")}),
    Tabela("PowiadomienieParam", R"(
        PowiadomienieId  numeric(9)    not null,
        Znaczenie        smallint      not null,
        Kolejnosc        int           not null,
        Param1           int           null,
        Param2           varchar(255)  null)",
        "PK_POWIADOMIENIEPARAM", "PowiadomienieId, Znaczenie, Kolejnosc", {
        KluczObcy("Ref_PowiadomienieParamPowiadomienie", "PowiadomienieId", "Powiadomienie")}),
}},
{1216, {
    Kolumna("Uzytkownik", "RolaKasjera", "smallint null"),
    Kolumna("SklepUzytkownik", "RolaKasjera", "smallint null"),
    Kolumna("SklepUzytkownik", "Haslo", "varchar(50) null"),
    Kolumna("UzNaSklep", "RolaKasjera", "smallint null"),
    Tabela("Rola", R"(
        RolaId       smallint      not null,
        Typ          smallint      not null,
        Aktywna      smallint      not null,
        Nazwa        varchar(255)  not null,
        Zmiana       datetime      not null,
        Domyslna     smallint      null,
        CentrRolaId  smallint      null)",
        "PK_ROLA", "RolaId"),
    Tabela("SklepRola", R"(
        SklepId      numeric(9)    not null,
        SklepRolaId  smallint      not null,
        Typ          smallint      not null,
        Aktywna      smallint      not null,
        Nazwa        varchar(255)  not null,
        Domyslna     smallint      null,
        CentrRolaId  smallint      null,
        Zmiana       datetime      not null)",
        "PK_SKLEPROLA", "SklepId, SklepRolaId", {
        KluczObcy("Ref_SklepRolaRola", "CentrRolaId", "Rola", "RolaId"),
        KluczObcy("Ref_SklepRolaSklep", "SklepId", "Sklep")}),
}},
{1217, {
    Szerokosc("Towar", "Skrot", 120, true),
    Szerokosc("SklepTowar", "Nazwa", 255, true),
    Szerokosc("Towar", "Nazwa", 255, true),
}},
{1218, {
    Kolumna("PrtMag", "Rezerwacja", "decimal(15,4) null"),
    Kolumna("SklepPrtMag", "Rezerwacja", "decimal(15,4) null"),
}},
{1219, {
    Gdy(MialaKolejnoscNumeric, {
        Przebudowa(regulaDok, "Kolejnosc", "numeric",
            "Upgr1219", "PK_UPGR1219", "DokId, RegulaId, Kolejnosc",
            "DokId, RegulaId, Kolejnosc, Wartosc, Tekst, TypReguly, Opcja, KontoId"),
        Przebudowa(sklepRegulaDok, "Kolejnosc", "numeric",
            "SklepUpgr1219", "PK_SKLEPUPGR1219", "SklepId, SklepDokId, SklepRegulaId, Kolejnosc",
            "SklepId, SklepDokId, SklepRegulaId, Kolejnosc, CentrRegulaId, Wartosc, Tekst, TypReguly, Opcja, SklepKontoId, KontoId"),
        Przebudowa(regulaPar, "Kolejnosc", "numeric",
            "Upgr1219Par", "PK_UPGR1219P", "ParId, RegulaId, Kolejnosc",
            "ParId, RegulaId, Kolejnosc, Wartosc, Tekst, TypReguly, Opcja, KontoId"),
        Przebudowa(sklepRegulaPar, "Kolejnosc", "numeric",
            "SklepUpgr1219Par", "PK_SKLEPUPGR1219P", "SklepId, SklepParId, SklepRegulaId, Kolejnosc",
            "SklepId, SklepParId, SklepRegulaId, Kolejnosc, CentrRegulaId, Wartosc, Tekst, TypReguly, Opcja, SklepKontoId, KontoId")}),
}},
{1220, {
    Kolumna("SklepDok", "CentrDokId", "numeric(9) null"),
}},
{1221, {
    Kolumna("Kontrahent", "KontrKrajId", "numeric(9) null", {
        KluczObcy("FK_Ref_KontrahentKraj", "KontrKrajId", "Kraj", "KrajId")}),
    Kolumna("SklepKontr", "KodKraju", "varchar(10) null"),
    Kolumna("Kontrahent", "Poczta", "varchar(40) null"),
    Kolumna("SklepKontr", "Poczta", "varchar(40) null"),
    Kolumna("Kontrahent", "NrDomu", "varchar(9) null"),
    Kolumna("SklepKontr", "NrDomu", "varchar(9) null"),
    Kolumna("Kontrahent", "NrLokalu", "varchar(9) null"),
    Kolumna("SklepKontr", "NrLokalu", "varchar(9) null"),
}},
{1222, {
    Kolumna("Towar", "KodGlownyCentralny", "smallint null"),
    Kolumna("KodDod", "KodCentralny", "smallint null"),
    Kolumna("SklepTowKod", "KodCentralny", "smallint null"),
}},
{1223, {
    Kolumna("Towar", "NowoscOd", "datetime null"),
    Kolumna("Towar", "NowoscPrzez", "smallint null"),
    Kolumna("SklepTowar", "NowoscOd", "datetime null"),
    Kolumna("SklepTowar", "NowoscPrzez", "smallint null"),
}},
{1224, {}},    // gave documents a contractor, but never at a login
{1225, {
    Indeks("idx_DokZmianaPkt", "ZmianaPkt ASC", "Dok"),
    Indeks("idx_ParZmianaPkt", "ZmianaPkt ASC", "Paragon"),
}},
{1226, {
    Kolumna("TowarSkladnika", "CenaZKartyTow", "smallint null"),
}},
{1227, {
    Kolumna("SklepSkladnikWzorca", "SkWzId", "numeric (9) null"),    // with the blank no engine makes an integer of it
    Kolumna("SklepSkladnikWzorca", "WyborWielu", "smallint null"),
    Kolumna("SklepSkladnikWzorca", "CzyDodatek", "smallint null"),
    Kolumna("SklepSkladnikWzorca", "RozneCeny", "smallint null"),
    Kolumna("SklepTowarSkladnika", "Cena", "decimal(15,4) null"),
    Kolumna("SklepTowarSkladnika", "Ilosc", "decimal(15,4) null"),
    Kolumna("SklepTowarSkladnika", "CenaZKartyTow", "smallint null"),
}},
{1228, {
    Kolumna("SklepDok", "SklepPlatnikId", "numeric(9) null", {
        KluczObcy("FK_SKLEPDOK_REF_OBROT_SKLEPPLAT", "SklepId, SklepPlatnikId", "SklepKontr", "SklepId, SklepKontrId")}, {
        Sql(R"(
        update SklepDok set SklepPlatnikId = K.SklepKontrId
        from SklepDok inner join SklepDokDodKth K on (SklepDok.SklepId = K.SklepId and SklepDok.SklepDokId = K.SklepDokId)
        where K.Znaczenie = 1 and SklepPlatnikId is null
        and exists (select * from SklepKontr S where S.SklepId = K.SklepId and S.SklepKontrId = K.SklepKontrId))",
        R"(
        update SklepDok set SklepPlatnikId = K.SklepKontrId
        from SklepDokDodKth K
        where SklepDok.SklepId = K.SklepId and SklepDok.SklepDokId = K.SklepDokId
        and K.Znaczenie = 1 and SklepPlatnikId is null
        and exists (select * from SklepKontr S where S.SklepId = K.SklepId and S.SklepKontrId = K.SklepKontrId))",
        R"(
        update SklepDok
        inner join SklepDokDodKth K on (SklepDok.SklepId = K.SklepId and SklepDok.SklepDokId = K.SklepDokId)
        set SklepPlatnikId = K.SklepKontrId
        where K.Znaczenie = 1 and SklepPlatnikId is null
        and exists (select * from SklepKontr S where S.SklepId = K.SklepId and S.SklepKontrId = K.SklepKontrId))"),
        Sql("update SklepDok set SklepPlatnikId = SklepKontrId where SklepPlatnikId is null and SklepKontrId is not null"
            " and exists (select * from SklepKontr S where S.SklepId = SklepDok.SklepId and S.SklepKontrId = SklepDok.SklepKontrId)")}),
    Indeks("idx_SkDokPlatKth", "SklepId, SklepPlatnikId", "SklepDok"),
}},
{1229, {
    Kolumna("Towar", "WysylacNaSklepInternetowy", "smallint null"),
    Kolumna("SklepTowar", "WysylacNaSklepInternetowy", "smallint null"),
}},
{1230, {
    Tabela("Panel", R"(
        PanelId       numeric(9)    identity,
        Aktywny       smallint      not null,
        Rodzaj        smallint      not null,
        UzId          numeric(9)    null,
        UzNSId        numeric(9)    null,
        Param1        int           null,
        Nazwa         varchar(255)  not null,
        T             smallint      null,
        L             smallint      null,
        H             smallint      null,
        W             smallint      null,
        Zmiana        datetime      not null,
        CentrPanelId  numeric(9)    null)",
        "PK_PANEL", "PanelId", {
        KluczObcy("FK_PANEL_REFERENCE_UZYTKOWNIK", "UzId", "Uzytkownik"),
        KluczObcy("FK_PANEL_REFERENCE_UZNASKLEP", "UzNSId", "UzNaSklep")}),
    Tabela("PanelParam", R"(
        PanelId     numeric(9)    not null,
        ParNazwa    varchar(40)   not null,
        ParWartosc  varchar(255)  not null)",
        "PK_PANELPARAM", "PanelId, ParNazwa", {
        KluczObcy("FK_PANELPARAM_REFERENCE_PANEL", "PanelId", "Panel")}),
    Tabela("SklepPanel", R"(
        SklepId       numeric(9)    not null,
        SklepPanelId  numeric(9)    not null,
        Aktywny       smallint      not null,
        Rodzaj        smallint      not null,
        SklepUzId     numeric(9)    null,
        Param1        int           null,
        Nazwa         varchar(255)  not null,
        T             smallint      null,
        L             smallint      null,
        H             smallint      null,
        W             smallint      null,
        Zmiana        datetime      not null,
        PanelId       numeric(9)    null)",
        "PK_SKLEP_PANEL", "SklepId, SklepPanelId", {
        KluczObcy("FK_SKLEPPANEL_REFERENCE_SKLEPUZYTKOWNIK", "SklepId, SklepUzId", "SklepUzytkownik"),
        KluczObcy("FK_SKLEPPANEL_REFERENCE_PANEL", "PanelId", "Panel")}),
    Tabela("SklepPanelParam", R"(
        SklepId       numeric(9)    not null,
        SklepPanelId  numeric(9)    not null,
        ParNazwa      varchar(40)   not null,
        ParWartosc    varchar(255)  not null)",
        "PK_SKLEP_PANEL_PARAM", "SklepId, SklepPanelId, ParNazwa", {
        KluczObcy("FK_SKLEPPANELPARAM_REFERENCE_SKLEPPANEL", "SklepId, SklepPanelId", "SklepPanel")}),
}},
};
}
