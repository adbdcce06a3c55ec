/*
 * Describes database schema changes as data, a list of entries that each pair a step number from
 * 1231 to 1267 with a braced group of operations. The operations are mostly new columns, tables,
 * indexes and foreign keys, and later entries build on earlier ones: 1241 defines Zgoda and 1242
 * adds DaneOs to it. Many changes come in twos, a plain table and a Sklep-prefixed counterpart
 * whose key starts with SklepId, so a change to one usually has a match in the other. KluczObcy
 * takes a fourth argument where the referenced column is named differently, as with PoprzHarmId
 * pointing at HarmId in HarmWpis.
 */
#include "kroki.h"

// clang-format off

std::vector<Krok> slvdb::Kroki1231()
{
    // Order matters within and between entries, because a foreign key needs its target table
    // first: Bank precedes KontoBankowe in 1247, which Oplata in 1249 references. Numbers ascend
    // but skip 1239, so position cannot stand in for the step number. In 1244 the index on DataDec
    // is nested in the column that it needs. Step 1265 also fills data: its update touches only
    // rows where Kolejnosc is null, so a row with FormaId 7 gets Kolejnosc 7 and a new Zmiana,
    // while values already set survive a repeat. There the column and its update share one
    // WTransakcji, under a Gdy condition.
    return {
{1231, {
    Kolumna("Wzorzec", "GrupGen", "smallint null"),
}},
{1232, {
    Kolumna("Kraj", "Aktywny", "smallint not null default 1"),
}},
{1233, {
    Kolumna("Panel", "TypAplikacji", "smallint not null default 3"),
    Kolumna("SklepPanel", "TypAplikacji", "smallint not null default 3"),
}},
{1234, {
    Kolumna("Wzorzec", "Opis", "varchar(255) null"),
}},
{1235, {
    Kolumna("Artykul", "GlownyTowId", "numeric(9) null", {
        KluczObcy("FK_ARTGLOWNYTOWID", "GlownyTowId", "Towar", "TowId")}),
    Kolumna("SklepArtykul", "GlownySklepTowId", "numeric(9) null", {
        KluczObcy("FK_SKLARTGLOWNYSKLEPTOWID", "SklepId, GlownySklepTowId", "SklepTowar", "SklepId, SklepTowId")}),
}},
{1236, {
    Tabela("RegulaPozDokSzczeg", R"(
        DokId               numeric(9)     not null,
        Kolejnosc           int            not null,
        RegulaId            numeric(9)     not null,
        Typ                 smallint       not null,
        KolejnoscRegulaDok  int            not null,
        Wartosc1            decimal(15,4)  null,
        Wartosc2            decimal(15,4)  null,
        Wartosc3            decimal(15,4)  null,
        Wartosc4            decimal(15,4)  null,
        Tekst               varchar(255)   null,
        Opcja1              smallint       null,
        Opcja2              smallint       null)",
        "PK_REGPOZDOKSZ", "DokId, Kolejnosc, RegulaId, Typ, KolejnoscRegulaDok", {
        KluczObcy("Ref_RegPozSzPoz", "DokId, Kolejnosc", "PozDok"),
        KluczObcy("Ref_RegPozSzReg", "RegulaId", "Regula")}),
    Tabela("RegulaPozParSzczeg", R"(
        ParId               numeric(9)     not null,
        Kolejnosc           int            not null,
        RegulaId            numeric(9)     not null,
        Typ                 smallint       not null,
        KolejnoscRegulaPar  int            not null,
        Wartosc1            decimal(15,4)  null,
        Wartosc2            decimal(15,4)  null,
        Wartosc3            decimal(15,4)  null,
        Wartosc4            decimal(15,4)  null,
        Tekst               varchar(255)   null,
        Opcja1              smallint       null,
        Opcja2              smallint       null)",
        "PK_REGPOZPARSZ", "ParId, Kolejnosc, RegulaId, Typ, KolejnoscRegulaPar", {
        KluczObcy("Ref_RegPozPSzPoz", "ParId, Kolejnosc", "PozPar"),
        KluczObcy("Ref_RegPozPSzReg", "RegulaId", "Regula")}),
    Tabela("SklepRegulaPozDokSzczeg", R"(
        SklepId             numeric(9)     not null,
        SklepDokId          numeric(9)     not null,
        Kolejnosc           int            not null,
        SklepRegulaId       numeric(9)     not null,
        Typ                 smallint       not null,
        KolejnoscRegulaDok  int            not null,
        Wartosc1            decimal(15,4)  null,
        Wartosc2            decimal(15,4)  null,
        Wartosc3            decimal(15,4)  null,
        Wartosc4            decimal(15,4)  null,
        Tekst               varchar(255)   null,
        Opcja1              smallint       null,
        Opcja2              smallint       null,
        CentrRegulaId       numeric(9)     null)",
        "PK_SKLREGPOZDOKSZ", "SklepId, SklepDokId, Kolejnosc, SklepRegulaId, Typ, KolejnoscRegulaDok", {
        KluczObcy("Ref_SkRegPozSzPoz", "SklepId, SklepDokId, Kolejnosc", "SklepPozDok")}),
    Tabela("SklepRegulaPozParSzczeg", R"(
        SklepId             numeric(9)     not null,
        SklepParId          numeric(9)     not null,
        Kolejnosc           int            not null,
        SklepRegulaId       numeric(9)     not null,
        Typ                 smallint       not null,
        KolejnoscRegulaPar  int            not null,
        Wartosc1            decimal(15,4)  null,
        Wartosc2            decimal(15,4)  null,
        Wartosc3            decimal(15,4)  null,
        Wartosc4            decimal(15,4)  null,
        Tekst               varchar(255)   null,
        Opcja1              smallint       null,
        Opcja2              smallint       null,
        CentrRegulaId       numeric(9)     null)",
        "PK_SKLREGPOZPARSZ", "SklepId, SklepParId, Kolejnosc, SklepRegulaId, Typ, KolejnoscRegulaPar", {
        KluczObcy("Ref_SkRegPozPSzPoz", "SklepId, SklepParId, Kolejnosc", "SklepPozPar")}),
}},
{1237, {
    Kolumna("RegulaDok", "Opcja2", "smallint null"),
    Kolumna("RegulaPar", "Opcja2", "smallint null"),
    Kolumna("SklepRegulaDok", "Opcja2", "smallint null"),
    Kolumna("SklepRegulaPar", "Opcja2", "smallint null"),
    Kolumna("RegulaDok", "Wartosc2", "decimal(15,4) null"),
    Kolumna("RegulaPar", "Wartosc2", "decimal(15,4) null"),
    Kolumna("SklepRegulaDok", "Wartosc2", "decimal(15,4) null"),
    Kolumna("SklepRegulaPar", "Wartosc2", "decimal(15,4) null"),
    Kolumna("RegulaDok", "Wartosc3", "decimal(15,4) null"),
    Kolumna("RegulaPar", "Wartosc3", "decimal(15,4) null"),
    Kolumna("SklepRegulaDok", "Wartosc3", "decimal(15,4) null"),
    Kolumna("SklepRegulaPar", "Wartosc3", "decimal(15,4) null"),
}},
{1238, {
    Indeks("idx_SkDokTypDokDataKolejnyWDniu", "TypDok asc, Data asc, KolejnyWDniu asc", "SklepDok"),
}},
{1240, {
    Kolumna("Kontrahent", "Osoba", "smallint null"),
    Kolumna("SklepKontr", "Osoba", "smallint null"),
}},
{1241, {
    Tabela("Zgoda", R"(
        ZgId          numeric(9)    identity,
        Nazwa         varchar(60)   not null,
        Aktywna       smallint      not null,
        Zmiana        datetime      not null,
        Wersja        varchar(20)   null,
        Zastosowania  varchar(120)  null,
        Komentarz     varchar(255)  null,
        CentrZgId     numeric(9)    null)",
        "PK_ZGODA", "ZgId", {
        Indeks("idx_ZG_ZMIANA", "Zmiana asc")}),
    Tabela("TekstZgody", R"(
        ZgId       numeric(9)    not null,
        Wersja     varchar(20)   not null,
        Kolejnosc  int           not null,
        Tekst      varchar(255)  not null,
        Zmiana     datetime      not null)",
        "PK_TEKSTZGODY", "ZgId, Wersja, Kolejnosc", {
        KluczObcy("FK_TXTZG_ZGODA", "ZgId", "Zgoda"),
        Indeks("idx_TXTZG_ZMIANA", "Zmiana asc")}),
    Tabela("TypOs", R"(
        TypOsId       numeric(9)    identity,
        Nazwa         varchar(60)   not null,
        Aktywny       smallint      not null,
        Zmiana        datetime      not null,
        Komentarz     varchar(255)  null,
        Narzucac      smallint      null,
        CentrTypOsId  numeric(9)    null)",
        "PK_TYPOS", "TypOsId", {
        Indeks("idx_TYPOS_ZMIANA", "Zmiana asc")}),
    Tabela("FormZgod", R"(
        TypOsId    numeric(9)  not null,
        ZgId       numeric(9)  not null,
        Kolejnosc  smallint    not null,
        Wymagana   smallint    null)",
        "PK_FORMZGOD", "TypOsId, ZgId", {
        KluczObcy("FK_FMZG_TYPOS", "TypOsId", "TypOs"),
        KluczObcy("FK_FMZG_ZGODA", "ZgId", "Zgoda"),
        Indeks("idx_FMZG_ZGODA", "ZgId asc")}),
    Tabela("KthTypOs", R"(
        KontrId  numeric(9)  not null,
        TypOsId  numeric(9)  not null)",
        "PK_KTHTYPOS", "KontrId, TypOsId", {
        KluczObcy("FK_KTHTYPOS_KTH", "KontrId", "Kontrahent"),
        KluczObcy("FK_KTHTYPOS_TYPOS", "TypOsId", "TypOs"),
        Indeks("idx_KTHTYPOS_TYPOS", "TypOsId asc")}),
    Tabela("SklepZgoda", R"(
        SklepId       numeric(9)    not null,
        SklepZgId     numeric(9)    not null,
        ZgId          numeric(9)    null,
        Nazwa         varchar(60)   not null,
        Aktywna       smallint      not null,
        Wersja        varchar(20)   null,
        Zastosowania  varchar(120)  null,
        Komentarz     varchar(255)  null,
        CentrZgId     numeric(9)    null)",
        "PK_SKLEPZGODA", "SklepId, SklepZgId", {
        KluczObcy("FK_SKZG_SKLEP", "SklepId", "Sklep"),
        KluczObcy("FK_SKZG_ZGODA", "ZgId", "Zgoda"),
        Indeks("idx_SKZG_ZGODA", "ZgId asc")}),
    Tabela("SklepTekstZgody", R"(
        SklepId    numeric(9)    not null,
        SklepZgId  numeric(9)    not null,
        Wersja     varchar(20)   not null,
        Kolejnosc  int           not null,
        Tekst      varchar(255)  not null)",
        "PK_SKLEPTEKSTZGODY", "SklepId, SklepZgId, Wersja, Kolejnosc", {
        KluczObcy("FK_SKTXTZG_SKZGODA", "SklepId, SklepZgId", "SklepZgoda")}),
    Tabela("SklepTypOs", R"(
        SklepId       numeric(9)    not null,
        SklepTypOsId  numeric(9)    not null,
        TypOsId       numeric(9)    null,
        Nazwa         varchar(60)   not null,
        Aktywny       smallint      not null,
        Komentarz     varchar(255)  null,
        CentrTypOsId  numeric(9)    null)",
        "PK_SKLEPTYPOS", "SklepId, SklepTypOsId", {
        KluczObcy("FK_SKTYPOS_SKLEP", "SklepId", "Sklep"),
        KluczObcy("FK_SKTYPOS_TYPOS", "TypOsId", "TypOs"),
        Indeks("idx_SKTYPOS_TYPOS", "TypOsId asc")}),
    Tabela("SklepFormZgod", R"(
        SklepId       numeric(9)  not null,
        SklepTypOsId  numeric(9)  not null,
        SklepZgId     numeric(9)  not null,
        Kolejnosc     smallint    not null,
        Wymagana      smallint    null)",
        "PK_SKLEPFORMZGOD", "SklepId, SklepTypOsId, SklepZgId", {
        KluczObcy("FK_SKFMZG_SKTYPOS", "SklepId, SklepTypOsId", "SklepTypOs"),
        KluczObcy("FK_SKFMZG_SKZGODA", "SklepId, SklepZgId", "SklepZgoda"),
        Indeks("idx_SKFMZG_SKZGODA", "SklepId asc, SklepZgId asc")}),
    Tabela("SklepKthTypOs", R"(
        SklepId       numeric(9)  not null,
        SklepKontrId  numeric(9)  not null,
        SklepTypOsId  numeric(9)  not null)",
        "PK_SKLEPKTHTYPOS", "SklepId, SklepKontrId, SklepTypOsId", {
        KluczObcy("FK_SKKTHTYPOS_SKKTH", "SklepId, SklepKontrId", "SklepKontr"),
        KluczObcy("FK_SKKTHTYPOS_SKTYPOS", "SklepId, SklepTypOsId", "SklepTypOs"),
        Indeks("idx_SKKTHTYPOS_SKTYPOS", "SklepId asc, SklepTypOsId asc")}),
    Tabela("ZdarzOs", R"(
        KontrId     numeric(9)   not null,
        Kiedy       varchar(20)  not null,
        Akcja       smallint     not null,
        TypOsId     numeric(9)   null,
        ZgId        numeric(9)   null,
        NowyStatus  smallint     null,
        Wersja      varchar(20)  null,
        Zmiana      datetime     not null)",
        "PK_ZDARZOS", "KontrId, Kiedy", {
        KluczObcy("FK_ZDOS_KTH", "KontrId", "Kontrahent"),
        KluczObcy("FK_ZDOS_TPOS", "TypOsId", "TypOs"),
        Indeks("idx_ZDOS_TPOS", "TypOsId asc"),
        KluczObcy("FK_ZDOS_ZG", "ZgId", "Zgoda"),
        Indeks("idx_ZDOS_ZG", "ZgId asc"),
        Indeks("idx_ZDOS_OSTZGODA", "KontrId asc, ZgId asc, Kiedy asc"),
        Indeks("idx_ZDOS_ZMIANA", "Zmiana asc")}),
    Tabela("SklepZdarzOs", R"(
        SklepId       numeric(9)   not null,
        SklepKontrId  numeric(9)   not null,
        Kiedy         varchar(20)  not null,
        Akcja         smallint     not null,
        SklepTypOsId  numeric(9)   null,
        SklepZgId     numeric(9)   null,
        NowyStatus    smallint     null,
        Wersja        varchar(20)  null)",
        "PK_SKLEPZDARZOS", "SklepId, SklepKontrId, Kiedy", {
        KluczObcy("FK_SKZDOS_SKKTH", "SklepId, SklepKontrId", "SklepKontr"),
        KluczObcy("FK_SKZDOS_SKTPOS", "SklepId, SklepTypOsId", "SklepTypOs"),
        Indeks("idx_SKZDOS_SKTPOS", "SklepId asc, SklepTypOsId asc"),
        KluczObcy("FK_SKZDOS_SKZG", "SklepId, SklepZgId", "SklepZgoda"),
        Indeks("idx_SKZDOS_SKZG", "SklepId asc, SklepZgId asc"),
        Indeks("idx_SKZDOS_OSTZGODA", "SklepId asc, SklepKontrId asc, SklepZgId asc, Kiedy asc")}),
    Tabela("StanZgody", R"(
        KontrId  numeric(9)   not null,
        ZgId     numeric(9)   not null,
        Status   smallint     not null,
        Kiedy    varchar(20)  not null,
        Wersja   varchar(20)  null,
        Zmiana   datetime     not null)",
        "PK_STANZGODY", "KontrId, ZgId", {
        KluczObcy("FK_STZG_KTH", "KontrId", "Kontrahent"),
        KluczObcy("FK_STZG_ZG", "ZgId", "Zgoda"),
        Indeks("idx_STZG_ZG", "ZgId asc"),
        Indeks("idx_STZG_ZMIANA", "Zmiana asc")}),
    Tabela("CentrStanZgody", R"(
        KontrId  numeric(9)   not null,
        ZgId     numeric(9)   not null,
        Status   smallint     not null,
        Kiedy    varchar(20)  not null,
        Wersja   varchar(20)  null)",
        "PK_CENTRSTANZGODY", "KontrId, ZgId", {
        KluczObcy("FK_CESTZG_KTH", "KontrId", "Kontrahent"),
        KluczObcy("FK_CESTZG_ZG", "ZgId", "Zgoda"),
        Indeks("idx_CESTZG_ZG", "ZgId asc")}),
}},
{1242, {
    Kolumna("Zgoda", "DaneOs", "varchar(120) null"),
    Kolumna("SklepZgoda", "DaneOs", "varchar(120) null"),
    Kolumna("ZdarzOs", "DodPar", "varchar(120) null"),
    Kolumna("SklepZdarzOs", "DodPar", "varchar(120) null"),
}},
{1243, {
    Kolumna("Paragon", "NIP", "varchar(40) null"),
    Kolumna("SklepParagon", "NIP", "varchar(40) null"),
    Kolumna("ZdarzOs", "UzId", "numeric(9) null", {
        KluczObcy("FK_ZDOSUZ", "UzId", "Uzytkownik"),
        Indeks("idx_ZDOSUZKIEDY", "UzId asc, Kiedy asc")}),
    Kolumna("SklepZdarzOs", "SklepUzId", "numeric(9) null", {
        KluczObcy("FK_SKZDOSUZ", "SklepId, SklepUzId", "SklepUzytkownik"),
        Indeks("idx_SKZDOSUZKIEDY", "SklepId asc, SklepUzId asc, Kiedy asc")}),
    Tabela("ZdarzOsOpis", R"(
        KontrId    numeric(9)    not null,
        Kiedy      varchar(20)   not null,
        Znaczenie  smallint      not null,
        Tekst      varchar(255)  not null)",
        "PK_ZDARZOSOPIS", "KontrId, Kiedy, Znaczenie", {
        KluczObcy("FK_ZDOSOPIS", "KontrId, Kiedy", "ZdarzOs")}),
    Tabela("SklepZdarzOsOpis", R"(
        SklepId       numeric(9)    not null,
        SklepKontrId  numeric(9)    not null,
        Kiedy         varchar(20)   not null,
        Znaczenie     smallint      not null,
        Tekst         varchar(255)  not null)",
        "PK_SKZDARZOSOPIS", "SklepId, SklepKontrId, Kiedy, Znaczenie", {
        KluczObcy("FK_SKZDOSOPIS", "SklepId, SklepKontrId, Kiedy", "SklepZdarzOs")}),
}},
{1244, {
    Kolumna("ZdarzOs", "FormaDec", "smallint null"),
    Kolumna("ZdarzOs", "DataDec", "datetime null", {
        Indeks("idx_ZDOS_OSTDEC", "KontrId asc, ZgId asc, DataDec asc")}),
    Kolumna("SklepZdarzOs", "FormaDec", "smallint null"),
    Kolumna("SklepZdarzOs", "DataDec", "datetime null", {
        Indeks("idx_SKZDOS_OSTDEC", "SklepId asc, SklepKontrId asc, SklepZgId asc, DataDec asc")}),
    Kolumna("StanZgody", "FormaDec", "smallint null"),
    Kolumna("StanZgody", "DataDec", "datetime null"),
    Kolumna("CentrStanZgody", "FormaDec", "smallint null"),
    Kolumna("CentrStanZgody", "DataDec", "datetime null"),
}},
{1245, {
    Tabela("RegulaKod", R"(
        RegulaId   numeric(9)     not null,
        Kod        varchar(40)    not null,
        Znaczenie  smallint       not null,
        Ilosc      numeric(16,4)  null,
        Cena       numeric(16,4)  null,
        Parametr   int            null)",
        "PK_RegulaKod", "RegulaId, Kod, Znaczenie", {
        KluczObcy("FK_REGULAKOD_REGULA", "RegulaId", "Regula")}),
}},
{1246, {
    Kolumna("ZdarzLoj", "Cecha", "varchar(64) null", {
        Indeks("IxZdarzLoj_Cecha", "Cecha asc")}),
}},
{1247, {
    Tabela("Bank", R"(
        BankId   numeric(9)    identity,
        Nazwa    varchar(255)  not null,
        Adres    varchar(255)  not null,
        Aktywny  smallint      not null,
        Zmiana   datetime      not null)",
        "PK_Bank", "BankId"),
    Tabela("KontoBankowe", R"(
        KBId      numeric(9)    identity,
        Nazwa     varchar(120)  not null,
        Numer     varchar(40)   not null,
        Domyslne  smallint      not null,
        Typ       smallint      not null,
        Sufix     varchar(10)   not null,
        BankId    numeric(9)    not null,
        WalId     numeric(9)    not null,
        PowKBId   numeric(9)    null,
        MagId     numeric(9)    null,
        Aktywne   smallint      not null,
        Zmiana    datetime      not null)",
        "PK_KontoBankowe", "KBId", {
        KluczObcy("FK_KONTOBANK_BANK", "BankId", "Bank"),
        KluczObcy("FK_KONTOBANK_WALUTA", "WalId", "Waluta"),
        KluczObcy("FK_KONTOBANK_MAGAZYN", "MagId", "Magazyn")}),
    Tabela("SklepBank", R"(
        SklepId      numeric(9)    not null,
        SklepBankId  numeric(9)    not null,
        Nazwa        varchar(255)  not null,
        Adres        varchar(255)  not null,
        Aktywny      smallint      not null,
        Zmiana       datetime      not null)",
        "PK_SklepBank", "SklepId, SklepBankId"),
    Tabela("SklepKontoBankowe", R"(
        SklepId       numeric(9)    not null,
        SklepKBId     numeric(9)    not null,
        Nazwa         varchar(120)  not null,
        Numer         varchar(40)   not null,
        Domyslne      smallint      not null,
        Typ           smallint      not null,
        Sufix         varchar(10)   not null,
        SklepBankId   numeric(9)    not null,
        SklepWalId    numeric(9)    not null,
        PowSklepKBId  numeric(9)    null,
        SklepMagId    numeric(9)    null,
        Aktywne       smallint      not null,
        Zmiana        datetime      not null)",
        "PK_SklepKontoBankowe", "SklepId, SklepKBId", {
        KluczObcy("FK_SKLEPKONTOBANK_SKLEPBANK", "SklepId, SklepBankId", "SklepBank"),
        KluczObcy("FK_SKLEPKONTOBANK_SKLEPWALUTA", "SklepId, SklepWalId", "SklepWaluta")}),
    Tabela("FormaPlatnVnt7", R"(
        FormaId          numeric(9)   identity,
        Nazwa            varchar(60)  not null,
        Typ              smallint     not null,
        Reszta           smallint     not null,
        Autoryzacja      smallint     null,
        SerwisPlatniczy  varchar(40)  null,
        Aktywny          smallint     not null,
        Zmiana           datetime     not null,
        CentrFormaId     numeric(9)   null)",
        "PK_FormaPlatnVnt7", "FormaId"),
    Tabela("KasaFormaPlatn", R"(
        FormaId  numeric(9)  not null,
        KasaId   numeric(9)  not null,
        Aktywny  smallint    not null)",
        "PK_KasaFormaPlatn", "FormaId, KasaId", {
        KluczObcy("FK_KASAFORMAPLATN_FPP7", "FormaId", "FormaPlatnVnt7"),
        KluczObcy("FK_KASAFORMAPLATN_KASA", "KasaId", "Kasa")}),
    Tabela("SklepFormaPlatnVnt7", R"(
        SklepId          numeric(9)   not null,
        SklepFormaId     numeric(9)   not null,
        Nazwa            varchar(60)  not null,
        Typ              smallint     not null,
        Reszta           smallint     not null,
        Autoryzacja      smallint     null,
        SerwisPlatniczy  varchar(40)  null,
        Aktywny          smallint     not null,
        Zmiana           datetime     not null,
        FormaId          numeric(9)   null)",
        "PK_SklepFormaPlatnVnt7", "SklepId, SklepFormaId", {
        KluczObcy("FK_SKFPP7_SKLEP", "SklepId", "Sklep")}),
    Tabela("SklepKasaFormaPlatn", R"(
        SklepId       numeric(9)  not null,
        SklepFormaId  numeric(9)  not null,
        SklepKasaId   numeric(9)  not null,
        Aktywny       smallint    not null)",
        "PK_SklepKasaFormaPlatn", "SklepId, SklepFormaId, SklepKasaId", {
        KluczObcy("FK_SKKASAFORMAPLATN_SKFPP7", "SklepId, SklepFormaId", "SklepFormaPlatnVnt7"),
        KluczObcy("FK_SKKASAFORMAPLATN_SKKASA", "SklepId, SklepKasaId", "SklepKasa")}),
}},
{1248, {
    Tabela("DokKontoBankowe", R"(
        DokId  numeric(9)  not null,
        KBId   numeric(9)  not null)",
        "PK_DokKontoBankowe", "DokId, KBId", {
        KluczObcy("FK_DOKKONTOBANK_DOK", "DokId", "Dok"),
        KluczObcy("FK_DOKKONTOBANK_KONTOBANK", "KBId", "KontoBankowe")}),
    Kolumna("SklepDok", "SklepKBId", "numeric(9) null"),
}},
{1249, {
    Tabela("Oplata", R"(
        OplataId       numeric(9)     identity,
        Nazwa          varchar(120)   not null,
        Typ            smallint       not null,
        Rodzaj         smallint       not null,
        Aktywny        smallint       not null,
        Zmiana         datetime       not null,
        KBId           numeric(9)     null,
        CentrOplataId  numeric(9)     null,
        DataOd         datetime       null,
        DataDo         datetime       null,
        StawkaProc     decimal(15,4)  null,
        Kwota          decimal(15,4)  null,
        Komentarz      varchar(255)   null)",
        "PK_Oplata", "OplataId", {
        Indeks("IxOplata_DataOd", "DataOd asc, DataDo asc"),
        Indeks("IxOplata_Zmiana", "Zmiana asc"),
        KluczObcy("FK_Oplata_KontoBank", "KBId", "KontoBankowe")}),
    Tabela("SklepOplata", R"(
        SklepId        numeric(9)     not null,
        SklepOplataId  numeric(9)     not null,
        Nazwa          varchar(120)   not null,
        Typ            smallint       not null,
        Rodzaj         smallint       not null,
        Aktywny        smallint       not null,
        Zmiana         datetime       not null,
        DataOd         datetime       null,
        DataDo         datetime       null,
        StawkaProc     decimal(15,4)  null,
        Kwota          decimal(15,4)  null,
        Komentarz      varchar(255)   null,
        SklepKBId      numeric(9)     null,
        OplataId       numeric(9)     null)",
        "PK_SklepOplata", "SklepId, SklepOplataId", {
        KluczObcy("FK_SKOPLATA_SKLEP", "SklepId", "Sklep")}),
    Kolumna("KontoBankowe", "CentrKBId", "numeric(9) null"),
    Kolumna("SklepKontoBankowe", "KBId", "numeric(9) null"),
}},
{1250, {
    Kolumna("Bank", "CentrBankId", "numeric(9) null"),
    Kolumna("SklepBank", "BankId", "numeric(9) null"),
}},
{1251, {
    Tabela("HarmCykl", R"(
        HarmId  numeric(9)  not null,
        OdDnia  smallint    not null,
        OdGodz  smallint    not null,
        OdMin   smallint    not null,
        DoDnia  smallint    null,
        DoGodz  smallint    null,
        DoMin   smallint    null)",
        "PK_HARMCYKL", "HarmId, OdDnia, OdGodz, OdMin", {
        KluczObcy("FK_HARMCYKL", "HarmId", "HarmWpis")}),
    Tabela("HarmHarm", R"(
        HarmId       numeric(9)  not null,
        Znaczenie    smallint    not null,
        PoprzHarmId  numeric(9)  not null)",
        "PK_HARMHARM", "HarmId, Znaczenie", {
        KluczObcy("FK_HARMHARM", "HarmId", "HarmWpis"),
        KluczObcy("FK_HARMPOPRZHARM", "PoprzHarmId", "HarmWpis", "HarmId")}),
}},
{1252, {
    Tabela("DefinicjaKodu", R"(
        DKId       numeric(9)    identity,
        Typ        smallint      not null,
        Nazwa      varchar(120)  not null,
        DataOd     datetime      null,
        DataDo     datetime      null,
        Aktywny    smallint      not null,
        Zmiana     datetime      not null,
        CentrDKId  numeric(9)    null)",
        "PK_DEFKODU", "DKId"),
    Tabela("SkladnikDefinicjiKodu", R"(
        DKId       numeric(9)   not null,
        Kolejnosc  smallint     not null,
        Rodzaj     smallint     not null,
        Dlugosc    smallint     not null,
        Tekst      varchar(40)  null)",
        "PK_SKLDEFKODU", "DKId, Kolejnosc", {
        KluczObcy("FK_SKLDEFKODU", "DKId", "DefinicjaKodu")}),
    Tabela("SklepDefinicjaKodu", R"(
        SklepId    numeric(9)    not null,
        SklepDKId  numeric(9)    not null,
        Typ        smallint      not null,
        Nazwa      varchar(120)  not null,
        DataOd     datetime      null,
        DataDo     datetime      null,
        Aktywny    smallint      not null,
        Zmiana     datetime      not null,
        DKId       numeric(9)    null)",
        "PK_SKDEFKODU", "SklepId, SklepDKId", {
        KluczObcy("FK_SKDEFKODUSKLEP", "SklepId", "Sklep")}),
    Tabela("SklepSkladnikDefinicjiKodu", R"(
        SklepId    numeric(9)   not null,
        SklepDKId  numeric(9)   not null,
        Kolejnosc  smallint     not null,
        Rodzaj     smallint     not null,
        Dlugosc    smallint     not null,
        Tekst      varchar(40)  null)",
        "PK_SKSKLDEFKODU", "SklepId, SklepDKId, Kolejnosc", {
        KluczObcy("FK_SKSKLDEFKODUDEFDOKU", "SklepId, SklepDKId", "SklepDefinicjaKodu")}),
}},
{1253, {
    Tabela("KontoBankoweKontr", R"(
        KBKId       numeric(9)    identity,
        Numer       varchar(40)   not null,
        KontrId     numeric(9)    not null,
        Nazwa       varchar(120)  not null,
        Typ         smallint      not null,
        Domyslne    smallint      not null,
        Aktywne     smallint      not null,
        WykazVat    smallint      not null,
        PowKBKId    numeric(9)    null,
        BankId      numeric(9)    null,
        WalId       numeric(9)    not null,
        CentrKBKId  numeric(9)    null)",
        "PK_KontoBankoweKontr", "KBKId", {
        KluczObcy("FK_KONTOBANKKONTR_KONTR", "KontrId", "Kontrahent"),
        KluczObcy("FK_KONTOBANKKONTR_BANK", "BankId", "Bank"),
        KluczObcy("FK_KONTOBANKKONTR_WALUTA", "WalId", "Waluta")}),
    Tabela("SklepKontoBankoweKontr", R"(
        SklepId        numeric(9)    not null,
        SklepKBKId     numeric(9)    not null,
        KBKId          numeric(9)    null,
        Numer          varchar(40)   not null,
        SklepKontrId   numeric(9)    not null,
        Nazwa          varchar(120)  not null,
        Typ            smallint      not null,
        Domyslne       smallint      not null,
        Aktywne        smallint      not null,
        WykazVat       smallint      not null,
        PowSklepKBKId  numeric(9)    null,
        SklepBankId    numeric(9)    null,
        SklepWalId     numeric(9)    not null)",
        "PK_SklepKontoBankoweKontr", "SklepId, SklepKBKId", {
        KluczObcy("FK_SKLEPKONTOBANKKONTR_SKLEPKONTR", "SklepId, SklepKontrId", "SklepKontr"),
        KluczObcy("FK_SKLEPKONTOBANKKONTR_SKLEPBANK", "SklepId, SklepBankId", "SklepBank"),
        KluczObcy("FK_SKLEPKONTOBANKKONTR_SKLEPWALUTA", "SklepId, SklepWalId", "SklepWaluta")}),
}},
{1254, {
    Kolumna("SklepDok", "ZaplaconoPodatek", "decimal(15,4) null"),
    Kolumna("Dok", "ZaplaconoPodatek", "decimal(15,4) null"),
    Kolumna("Rozlicza", "RozliczeniePodatku", "decimal(15,4) null"),
    Kolumna("SklepRozlicza", "RozliczeniePodatku", "decimal(15,4) null"),
}},
{1255, {
    Kolumna("Bank", "NrRozliBank", "varchar(8)"),
    Kolumna("SklepBank", "NrRozliBank", "varchar(8)"),
    Szerokosc("Kontrahent", "Bank", 255, true),
    Szerokosc("SklepKontr", "Bank", 255, true),
}},
{1256, {
    Tabela("RegulaDokSzczeg", R"(
        DokId      numeric(9)     not null,
        RegulaId   numeric(9)     not null,
        Kolejnosc  int            not null,
        Znaczenie  smallint       not null,
        Param1     int            not null,
        Param2     decimal(15,4)  not null,
        Param3     varchar(255)   not null)",
        "PK_REGULADOKSZCZEG", "DokId, RegulaId, Kolejnosc, Znaczenie", {
        KluczObcy("FK_RgDokSzczegRgDok", "DokId, RegulaId, Kolejnosc", "RegulaDok")}),
    Tabela("RegulaParSzczeg", R"(
        ParId      numeric(9)     not null,
        RegulaId   numeric(9)     not null,
        Kolejnosc  int            not null,
        Znaczenie  smallint       not null,
        Param1     int            not null,
        Param2     decimal(15,4)  not null,
        Param3     varchar(255)   not null)",
        "PK_REGULAPARSZCZEG", "ParId, RegulaId, Kolejnosc, Znaczenie", {
        KluczObcy("FK_RgParSzczegRgPar", "ParId, RegulaId, Kolejnosc", "RegulaPar")}),
    Tabela("SklepRegulaDokSzczeg", R"(
        SklepId        numeric(9)     not null,
        SklepDokId     numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
        Kolejnosc      int            not null,
        Znaczenie      smallint       not null,
        Param1         int            not null,
        Param2         decimal(15,4)  not null,
        Param3         varchar(255)   not null)",
        "PK_SKLREGULADOKSZCZEG", "SklepId, SklepDokId, SklepRegulaId, Kolejnosc, Znaczenie", {
        KluczObcy("FK_SklRgDokSzczegSklRgDok", "SklepId, SklepDokId, SklepRegulaId, Kolejnosc", "SklepRegulaDok")}),
    Tabela("SklepRegulaParSzczeg", R"(
        SklepId        numeric(9)     not null,
        SklepParId     numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
        Kolejnosc      int            not null,
        Znaczenie      smallint       not null,
        Param1         int            not null,
        Param2         decimal(15,4)  not null,
        Param3         varchar(255)   not null)",
        "PK_SKLREGULAPARSZCZEG", "SklepId, SklepParId, SklepRegulaId, Kolejnosc, Znaczenie", {
        KluczObcy("FK_SklRgParSzczegSklRPar", "SklepId, SklepParId, SklepRegulaId, Kolejnosc", "SklepRegulaPar")}),
}},
{1257, {
    Kolumna("Dok", "ZaplaconoWKasie", "decimal(15,4) null"),
    Kolumna("SklepDok", "ZaplaconoWKasie", "decimal(15,4) null"),
}},
{1258, {
    Kolumna("SkladnikWzorca", "WyliczenieCeny", "smallint null"),
    Kolumna("SklepSkladnikWzorca", "WyliczenieCeny", "smallint null"),
}},
{1259, {
    Tabela("LogOperation", R"(
        OperationId      numeric(9)    identity,
        PosId            numeric(9)    not null,
        OperatorId       numeric(9)    null,
        AppTypeId        numeric(9)    not null,
        ModuleTypeId     numeric(9)    not null,
        OperationTypeId  numeric(9)    not null,
        OperationTime    datetime      not null,
        AdditionalDesc   varchar(255)  null,
        ModItemId        varchar(30)   null,
        ModTableTypeId   numeric(9)    null,
        LastUpdate       datetime      null)",
        "PK_LOGOPERATION", "OperationId"),
    Tabela("LogTypeDef", R"(
        TypeId        numeric(9)    not null,
        TypeCategory  varchar(50)   null,
        Type          integer       not null,
        TypeValue     varchar(255)  not null,
        LastUpdate    datetime      null)",
        "PK_LOGTYPEDEF", "TypeId"),
    Tabela("LogValChangeNum", R"(
        ValChangeId      numeric(9)     identity,
        OperationId      numeric(9)     not null,
        ValChangeTypeId  numeric(9)     not null,
        ValueBefore      decimal(15,4)  not null,
        ValueAfter       decimal(15,4)  not null,
        LastUpdate       datetime       null)",
        "PK_LOGVALCHANGENUM", "ValChangeId", {
        KluczObcy("FK_LOGVALCH_REFERENCE_LOGOPERB", "OperationId", "LogOperation")}),
    Tabela("LogValChangeTxt", R"(
        ValChangeId      numeric(9)    identity,
        OperationId      numeric(9)    not null,
        ValChangeTypeId  numeric(9)    not null,
        ValueBefore      varchar(255)  not null,
        ValueAfter       varchar(255)  not null,
        LastUpdate       datetime      null)",
        "PK_LOGVALCHANGETXT", "ValChangeId", {
        KluczObcy("FK_LOGVALCH_REFERENCE_LOGOPERA", "OperationId", "LogOperation")}),
}},
{1260, {
    Kolumna("Towar", "GrupaGTU", "varchar(3) null"),
    Kolumna("SklepTowar", "GrupaGTU", "varchar(3) null"),
}},
{1261, {
    Kolumna("Paragon", "GrupyGTU", "varchar(255) null"),
    Kolumna("SklepParagon", "GrupyGTU", "varchar(255) null"),
}},
{1262, {
    Kolumna("HarmWpis", "CenyBrutto", "smallint null"),
    Kolumna("HarmCeny", "Stawka", "smallint null"),
}},
{1263, {
    Tabela("SklepKontrSklep", R"(
        SklepId         numeric(9)   not null,
        SklepKontrId    numeric(9)   not null,
        SklepMagId      numeric(9)   null,
        NrSklepu        smallint     not null,
        OstImport       datetime     null,
        WymImport       datetime     null,
        DataBO          datetime     null,
        KolejnyWDniuBO  int          null,
        PelnyImport     smallint     null,
        OstEksport      datetime     null,
        PotwEksport     datetime     null,
        KodKraju        varchar(10)  null,
        Rola            smallint     null,
        OkrZamkniety    datetime     null)",
        "PK_SKLKONTRSKL", "SklepId, SklepKontrId", {
        KluczObcy("FK_SklKontrSklKontr", "SklepId", "Kontrahent", "KontrId")}),
}},
{1264, {
    Kolumna("Towar", "KrajIdPochodzenia", "numeric(9) null", {
        KluczObcy("FK_Ref_TowarKrajPochodzenia", "KrajIdPochodzenia", "Kraj", "KrajId")}),
    Kolumna("SklepTowar", "KodKrajuPochodzenia", "varchar(10) null"),
    Kolumna("Kraj", "ZdjecieFlagi", "varchar(100) null"),
}},
{1265, {
    Gdy(BrakWypelnionej("FormaPlatnVnt7", "Kolejnosc"), {WTransakcji({
        Kolumna("FormaPlatnVnt7", "Kolejnosc", "numeric(9) null", {}, {
            Sql("update FormaPlatnVnt7 set Kolejnosc = FormaId, Zmiana = getDate() where Kolejnosc is null")})})}),
    Gdy(BrakWypelnionej("SklepFormaPlatnVnt7", "Kolejnosc"), {WTransakcji({
        Kolumna("SklepFormaPlatnVnt7", "Kolejnosc", "numeric(9) null", {}, {
            Sql("update SklepFormaPlatnVnt7 set Kolejnosc = SklepFormaId, Zmiana = getDate() where Kolejnosc is null")})})}),
}},
{1266, {
    Kolumna("Rola", "UprawnieniaZRoli", "smallint null"),
    Kolumna("SklepRola", "UprawnieniaZRoli", "smallint null"),
    Tabela("RolaUprawnienie", R"(
        RolaId  smallint  not null,
        Rodzaj  smallint  not null,
        Jest    smallint  null)",
        "PK_ROLAUPR", "RolaId, Rodzaj", {
        KluczObcy("FK_RolaUprRola", "RolaId", "Rola")}),
    Tabela("SklepRolaUprawnienie", R"(
        SklepId      numeric(9)  not null,
        SklepRolaId  smallint    not null,
        Rodzaj       smallint    not null,
        Jest         smallint    null)",
        "PK_SKLROLAUPR", "SklepId, SklepRolaId, Rodzaj", {
        KluczObcy("FK_SklRolaUprSklRola", "SklepId, SklepRolaId", "SklepRola")}),
}},
{1267, {
    Kolumna("PozPar", "GrupaGTU", "varchar(4) null"),
    Kolumna("SklepPozPar", "GrupaGTU", "varchar(4) null"),
    Kolumna("Paragon", "PodmiotPowiazany", "smallint null"),
    Kolumna("SklepParagon", "PodmiotPowiazany", "smallint null"),
}},
};
}
