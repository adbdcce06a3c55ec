/*
 * Builds an ordered list of numbered schema changes, from 1268 to 1307, each pairing a number with
 * the steps that add columns, widen them, or create tables, keys and indexes. Most of it is plain
 * data, and the one direct call on a database sits in a lambda that runs only when it is handed
 * one. Order matters within and between entries, because later steps refer to tables and a file
 * group set up by earlier ones. Where column types differ between database engines, a small
 * predicate factory picks the variant and a shared helper supplies the rest of the definition.
 */
#include "kroki.h"

#include <set>

#include "USLVDB.h"
#include "USlvSt73.h"

namespace {

// The same constant names the group when 1296 creates it and when 1296 and 1307 place steps in it,
// so the three uses can't drift apart. Changing the text affects databases that have taken 1296
// but not yet 1307: their group would still carry the old name. Being at namespace scope, it has
// static storage, so the capture-less lambda in 1296 can use it even when it runs long after the
// list was built.
constexpr char zasoby[] = "ZASOBY";    // the file group of long resources

// Turns a list of engine kinds into a condition for Gdy, to be asked later about an actual
// database. For example, Silnik({SYBASESQLANY, SYBASEASEANY}) gives true for either of those two
// kinds and false for MYSQL. An empty list would give a condition that is false for every
// database, and a kind listed twice counts once.
auto Silnik(std::initializer_list<TSLVRodzajBazyDanych> rodzaje)
{
    // The init-capture copies the kinds into a set owned by the closure. This copy is needed
    // because the array behind an initializer_list lives only until the end of the caller's full
    // expression, while the condition is called later; capturing the list itself would leave it
    // pointing at dead storage. The element type of the set is deduced from the list. The database
    // is only read here, through its kind field, so asking the condition changes nothing.
    return [rodzaje = std::set(rodzaje)](TSLVBazaDanych& baza) { return rodzaje.contains(baza.FRodzajBazyDanych); };
}

// What a long resource holds, in numbered portions of bytes or of text.
Czynnosci PorcjeZasobow(const char* kolumnyBin, const char* kolumnyTxt)
{
    // Both column lists must declare ZasobId and Porcja, since the primary keys and foreign keys
    // here name them; in the calls below only the type of Dane varies. DlugiZasob has to exist
    // first, as both tables refer to it. The key allows one row per resource and portion in each
    // table: resource 7 can have portions 1 and 2, but not portion 1 twice in the same table.
    // Table and constraint names are fixed, so the conditions around the calls must not overlap:
    // two variants applied to one database would collide. An engine named in no condition gets
    // neither table.
    return {
        Tabela("DlugiZasobBin", kolumnyBin, "PK_DlugiZasobBin", "ZasobId, Porcja",
               {KluczObcy("FK_DlugiZasobBin_ZasobId", "ZasobId", "DlugiZasob")}),
        Tabela("DlugiZasobTxt", kolumnyTxt, "PK_DlugiZasobTxt", "ZasobId, Porcja",
               {KluczObcy("FK_DlugiZasobTxt_ZasobId", "ZasobId", "DlugiZasob")}),
    };
}

}    // namespace

// clang-format off

std::vector<Krok> slvdb::Kroki1268()
{
    // Numbers ascend but may skip, as from 1291 to 1293, so don't treat them as positions. Put a
    // referenced table before its dependants: VntShop, VntPos, VntReceipt, then the receipt's
    // items. In 1296 the file group comes before the steps placed in it. Columns added to existing
    // tables are nullable, since rows already there have no value for them. KluczObcy takes a
    // fourth argument when column names differ, as TEDId pointing to TEId. Indeks names its table
    // when it stands alone, but not inside a Tabela or Kolumna. A new engine needs its own portion
    // variant in 1296.
    return {
{1268, {
    Kolumna("Kasa", "NrUnikatowy", "varchar(30) null"),
    Kolumna("SklepKasa", "NrUnikatowy", "varchar(30) null"),
}},
{1269, {
    Tabela("DokWBufPowiazanie", R"(
        DokId     numeric(9)    not null,
        JakiePow  smallint      not null,
        KtorePow  smallint      not null,
        Id        numeric(9)    null,
        Param     varchar(255)  null)",
        "PK_DOKWBUFPOWIAZANIE", "DokId, JakiePow, KtorePow", {
        KluczObcy("FK_DokWBufPow", "DokId", "Dok"),
        Indeks("idx_DokWBufId", "Id asc")}),
    Tabela("PozDokWBufPowiazanie", R"(
        DokId      numeric(9)    not null,
        Kolejnosc  int           not null,
        JakiePow   smallint      not null,
        KtorePow   smallint      not null,
        Id         numeric(9)    null,
        Param      varchar(255)  null)",
        "PK_POZDOKWBUFPOWIAZANIE", "DokId, Kolejnosc, JakiePow, KtorePow", {
        KluczObcy("FK_PozDokWBufPow", "DokId, Kolejnosc", "PozDok"),
        Indeks("idx_PozDokWBufId", "Id asc")}),
}},
{1270, {
    Kolumna("Towar", "Zywnosc", "smallint null"),
    Kolumna("SklepTowar", "Zywnosc", "smallint null"),
}},
{1271, {
    Tabela("TowIntParam", R"(
        TowId      numeric(9)  not null,
        Znaczenie  smallint    not null,
        Param      int         not null)",
        "PK_TOWIntPARAM", "TowId, Znaczenie", {
        KluczObcy("FK_TowIntParamTowar", "TowId", "Towar")}),
    Tabela("SklepTowIntParam", R"(
        SklepId     numeric(9)  not null,
        SklepTowId  numeric(9)  not null,
        Znaczenie   smallint    not null,
        Param       int         not null)",
        "PK_SKLEPTOWINTPARAM", "SklepId, SklepTowId, Znaczenie", {
        KluczObcy("FK_SkTowIntParamSkTowar", "SklepId, SklepTowId", "SklepTowar")}),
}},
{1272, {
    Kolumna("ZefUser", "Flags", "varchar(64) null"),
    Tabela("VntShop", R"(
        VntShopId           int          identity,
        ShopNo              smallint     null,
        ShopName            varchar(64)  not null,
        ShopNameOnReceipt0  varchar(64)  not null,
        ShopNameOnReceipt1  varchar(64)  null,
        ShopNameOnReceipt2  varchar(64)  null,
        ShopNameOnReceipt3  varchar(64)  null,
        ShopAddrOnReceipt0  varchar(64)  not null,
        ShopAddrOnReceipt1  varchar(64)  null,
        ShopAddrOnReceipt2  varchar(64)  null,
        ShopAddrOnReceipt3  varchar(64)  null,
        ShopNip             varchar(16)  not null,
        Active              smallint     not null,
        Created             datetime     not null,
        Updated             datetime     not null)",
        "PK_VntShop", "VntShopId"),
    Tabela("VntPos", R"(
        VntPosId           int          identity,
        VntShopId          int          not null,
        PosCode            varchar(64)  null,
        PosNo              smallint     not null,
        PosName            varchar(64)  null,
        FiscalUniqueNoDfl  varchar(64)  null,
        Active             smallint     not null,
        Created            datetime     not null,
        Updated            datetime     not null)",
        "PK_VntPos", "VntPosId", {
        KluczObcy("FK_Pos_Shop", "VntShopId", "VntShop")}),
    Tabela("VntReceipt", R"(
        VntReceiptId       numeric(9)     identity,
        KontrId            numeric(9)     null,
        CustomerCode       varchar(64)    null,
        CustomerNip        varchar(16)    null,
        VntPosId           int            not null,
        PosCode            varchar(64)    null,
        ShopNo             smallint       null,
        PosNo              smallint       null,
        TransUUID          varchar(64)    null,
        FiscalUniqueNo     varchar(64)    null,
        ReceiptSysNo       varchar(32)    not null,
        PrinterNumber      int            null,
        DocNo              varchar(64)    null,
        Cashier            varchar(64)    null,
        OperationDateTime  datetime       not null,
        TotalBrutto        decimal(14,2)  not null,
        TotalNetto         decimal(14,2)  null,
        TotalDiscount      decimal(14,2)  null,
        Created            datetime       not null,
        Updated            datetime       not null)",
        "PK_VntReceipt", "VntReceiptId", {
        KluczObcy("FK_Receipt_Customer", "KontrId", "Kontrahent"),
        KluczObcy("FK_Receipt_Pos", "VntPosId", "VntPos")}),
    Tabela("VntReceiptItem", R"(
        VntReceiptItemId  numeric(9)     identity,
        VntReceiptId      numeric(9)     not null,
        Barcode           varchar(64)    null,
        ProductName       varchar(128)   not null,
        ProductType       smallint       not null,
        IsReturn          smallint       not null,
        Price             decimal(14,2)  not null,
        Quantity          decimal(14,4)  not null,
        TotalBrutto       decimal(14,2)  not null,
        TotalNetto        decimal(14,2)  null,
        VatRate           decimal(6,2)   null,
        VatChar           varchar(1)     null,
        DiscountType      smallint       not null,
        DiscountValue     decimal(14,2)  not null,
        TotalDiscount     decimal(14,2)  not null)",
        "PK_VntReceiptItem", "VntReceiptItemId", {
        KluczObcy("FK_ReceiptItem_Receipt", "VntReceiptId", "VntReceipt")}),
    Tabela("VntReceiptPayment", R"(
        VntReceiptPaymentId  numeric(9)     identity,
        VntReceiptId         numeric(9)     not null,
        PaymentForm          smallint       not null,
        Currency             varchar(8)     not null,
        ValueRef             decimal(14,2)  not null,
        ValueInCurrency      decimal(14,4)  not null,
        ChangeRef            decimal(14,2)  not null,
        ChangeInCurrency     decimal(14,4)  not null)",
        "PK_VntReceiptPayment", "VntReceiptPaymentId", {
        KluczObcy("FK_ReceiptPayment_Receipt", "VntReceiptId", "VntReceipt")}),
    Tabela("RegulaSklepAuth", R"(
        RegulaId             numeric(9)  not null,
        SklepId              numeric(9)  not null,
        DataCzasAutoryzacji  datetime    not null,
        ZefUserId            int         not null,
        Aktywny              smallint    not null,
        Zmiana               datetime    not null)",
        "PK_RegulaSklepAuth", "RegulaId, SklepId", {
        KluczObcy("FK_RegulaSklepAuth_Regula", "RegulaId", "Regula"),
        KluczObcy("FK_RegulaSklepAuth_Sklep", "SklepId", "Sklep"),
        KluczObcy("FK_RegulaSklepAuth_ZefUser", "ZefUserId", "ZefUser")}),
    Tabela("ZefUserSklep", R"(
        ZefUserId  int           not null,
        SklepId    numeric(9)    not null,
        Znaczenie  smallint      not null,
        Parametr   varchar(255)  null)",
        "PK_ZefUserSklepZnaczenie", "ZefUserId, SklepId, Znaczenie", {
        KluczObcy("FK_ZefUser", "ZefUserId", "ZefUser"),
        KluczObcy("FK_Sklep", "SklepId", "Sklep")}),
    Tabela("VntReceiptVat", R"(
        VntReceiptVatId  numeric(9)     identity,
        VntReceiptId     numeric(9)     not null,
        VatRate          decimal(6,2)   not null,
        VatChar          varchar(1)     not null,
        TotalBrutto      decimal(14,2)  not null,
        TotalVat         decimal(14,2)  not null)",
        "PK_VntReceiptVat", "VntReceiptVatId", {
        KluczObcy("FK_ReceiptVat_Receipt", "VntReceiptId", "VntReceipt")}),
    Indeks("IxVntReceiptCustomerCode", "CustomerCode", "VntReceipt"),
    Indeks("IxVntReceiptKontrId", "KontrId", "VntReceipt"),
    Indeks("IxVntReceiptVntPosId", "VntPosId", "VntReceipt"),
    Indeks("IxVntReceiptItemVntReceiptId", "VntReceiptId", "VntReceiptItem"),
    Indeks("IxVntReceiptPaymentVntReceiptId", "VntReceiptId", "VntReceiptPayment"),
    Indeks("IxVntPosVntShopId", "VntShopId", "VntPos"),
    Indeks("IxZdarzLoj_TransUUID", "TransUUID", "ZdarzLoj"),
    Indeks("idx_CentrKartaId", "CentrKartaId", "KartaLoj"),
    Indeks("idx_CentrKontoId", "CentrKontoId", "KontoLoj"),
}},
{1273, {
    Tabela("PozCennikDok", R"(
        DokId      numeric(9)  not null,
        TowId      numeric(9)  not null,
        SklepId    numeric(9)  not null,
        Przydzial  smallint    null,
        Rodzaj     smallint    null)",
        "PK_POZCENNIKDOK", "DokId, TowId, SklepId", {
        KluczObcy("FK_PozCennikDokTowar", "TowId", "Towar"),
        KluczObcy("FK_PozCennikDokSklep", "SklepId", "Sklep")}),
}},
{1274, {
    Kolumna("KthParam", "CentrKthParId", "numeric(9) null"),
    Kolumna("KthParWartosc", "CentrKPWId", "numeric(9) null"),
}},
{1275, {
    Szerokosc("Kontrahent", "Rezerwa1", 80, true),
    Szerokosc("SklepKontr", "Rezerwa1", 80, true),
}},
{1276, {
    Kolumna("PrtMag", "CenaSpDet", "decimal(15,4) null"),
    Kolumna("SklepPrtMag", "CenaSpDet", "decimal(15,4) null"),
}},
{1277, {
    Szerokosc("Kontrahent", "Nazwa", 255, true),
    Szerokosc("SklepKontr", "Nazwa", 255, true),
}},
{1278, {
    Szerokosc("Kontrahent", "EMail", 120, true),
    Szerokosc("SklepKontr", "EMail", 120, true),
}},
{1279, {
    Kolumna("Towar", "KodSklepu", "varchar(30) null"),
    Kolumna("SklepTowar", "KodSklepu", "varchar(30) null"),
    Kolumna("Dostawca", "Kod", "varchar(30) null"),
    Kolumna("SklepDost", "Kod", "varchar(30) null"),
    Kolumna("Dostawca", "IleWZgrzewce", "decimal(15,4) null"),
    Kolumna("SklepDost", "IleWZgrzewce", "decimal(15,4) null"),
}},
{1280, {
    Kolumna("RozbicieDok", "NettoMag", "decimal(15,4) null"),
    Kolumna("RozbicieDok", "PodatekMag", "decimal(15,4) null"),
    Kolumna("SklepRozbicieDok", "NettoMag", "decimal(15,4) null"),
    Kolumna("SklepRozbicieDok", "PodatekMag", "decimal(15,4) null"),
    Tabela("RozbicieDodDok", R"(
        DokId       numeric(9)     not null,
        Znaczenie   smallint       not null,
        Stawka      smallint       not null,
        Netto       decimal(15,4)  not null,
        Podatek     decimal(15,4)  not null,
        NettoDet    decimal(15,4)  not null,
        PodatekDet  decimal(15,4)  not null,
        NettoMag    decimal(15,4)  not null,
        PodatekMag  decimal(15,4)  not null)",
        "PK_ROZBDODDOK", "DokId, Znaczenie, Stawka", {
        KluczObcy("FK_RozbDodDokDok", "DokId", "Dok")}),
    Tabela("SklepRozbicieDodDok", R"(
        SklepId     numeric(9)     not null,
        SklepDokId  numeric(9)     not null,
        Znaczenie   smallint       not null,
        Stawka      smallint       not null,
        Netto       decimal(15,4)  not null,
        Podatek     decimal(15,4)  not null,
        NettoDet    decimal(15,4)  not null,
        PodatekDet  decimal(15,4)  not null,
        NettoMag    decimal(15,4)  not null,
        PodatekMag  decimal(15,4)  not null)",
        "PK_SKLROZBDODDOK", "SklepId, SklepDokId, Znaczenie, Stawka", {
        KluczObcy("FK_SklepRozbDodDokDok", "SklepId, SklepDokId", "SklepDok")}),
}},
{1281, {
    Kolumna("DokDodKth", "Kwota", "decimal(15,4) null"),
    Kolumna("SklepDokDodKth", "Kwota", "decimal(15,4) null"),
}},
{1282, {
    Kolumna("DokWaluta", "WalNetto", "decimal(15,4) null"),
    Kolumna("DokWaluta", "WalPodatek", "decimal(15,4) null"),
    Kolumna("SklepDokWaluta", "WalNetto", "decimal(15,4) null"),
    Kolumna("SklepDokWaluta", "WalPodatek", "decimal(15,4) null"),
    Kolumna("DokWaluta", "WalNettoDet", "decimal(15,4) null"),
    Kolumna("DokWaluta", "WalPodatekDet", "decimal(15,4) null"),
    Kolumna("SklepDokWaluta", "WalNettoDet", "decimal(15,4) null"),
    Kolumna("SklepDokWaluta", "WalPodatekDet", "decimal(15,4) null"),
}},
{1283, {
    Tabela("Zamiennik", R"(
        ZmId       numeric(9)  identity,
        CentrZmId  numeric(9)  null,
        Zmiana     datetime    not null)",
        "PK_ZAMIENNIK", "ZmId"),
    Tabela("TowZamiennik", R"(
        TowId  numeric(9)  not null,
        ZmId   numeric(9)  not null)",
        "PK_TOWZAMIENNIK", "TowId", {
        KluczObcy("FK_TowZamiennik_Zam", "ZmId", "Zamiennik"),
        KluczObcy("FK_TowZamiennik_Tow", "TowId", "Towar")}),
    Tabela("SklepZamiennik", R"(
        SklepId    numeric(9)  not null,
        SklepZmId  numeric(9)  not null,
        ZmId       numeric(9)  null,
        Zmiana     datetime    not null)",
        "PK_SKLEPZAMIENNIK", "SklepId, SklepZmId"),
    Tabela("SklepTowZamiennik", R"(
        SklepId     numeric(9)  not null,
        SklepTowId  numeric(9)  not null,
        SklepZmId   numeric(9)  not null)",
        "PK_SKLEPTOWZAMIENNIK", "SklepId, SklepTowId", {
        KluczObcy("FK_SklepTowZamiennik_Zam", "SklepId, SklepZmId", "SklepZamiennik"),
        KluczObcy("FK_SklepTowZamiennik_Tow", "SklepId, SklepTowId", "SklepTowar")}),
}},
{1284, {
    Tabela("TrescEmail", R"(
        TEId     numeric(9)   identity,
        UzId     numeric(9)   null,
        Nazwa    varchar(60)  not null,
        Aktywny  smallint     not null,
        Zmiana   datetime     not null)",
        "PK_TrescEmail", "TEId", {
        KluczObcy("FK_TrescEmail_Uz", "UzId", "Uzytkownik")}),
    Tabela("TrescEmailTekst", R"(
        TEId       numeric(9)    not null,
        Kolejnosc  smallint      not null,
        Znaczenie  smallint      not null,
        Tresc      varchar(255)  not null)",
        "PK_TrescEmailTekst", "TEId, Kolejnosc, Znaczenie", {
        KluczObcy("FK_TrescEmail_Pe", "TEId", "TrescEmail")}),
    Tabela("Email", R"(
        EmId        numeric(9)    identity,
        UzId        numeric(9)    null,
        TEDId       numeric(9)    null,
        TERId       numeric(9)    null,
        TEWId       numeric(9)    null,
        Nazwa       varchar(60)   not null,
        Login       varchar(255)  not null,
        Haslo       varchar(255)  not null,
        Host        varchar(120)  not null,
        Port        varchar(5)    not null,
        Auth        smallint      not null,
        TLS         smallint      not null,
        TLSVer      smallint      not null,
        Nadawca     varchar(120)  not null,
        Kopia       smallint      not null,
        KopiaEmail  varchar(255)  null,
        Aktywny     smallint      not null,
        Zmiana      datetime      not null)",
        "PK_Email", "EmId", {
        KluczObcy("FK_Email_TED", "TEDId", "TrescEmail", "TEId"),
        KluczObcy("FK_Email_TER", "TERId", "TrescEmail", "TEId"),
        KluczObcy("FK_Email_TEW", "TEWId", "TrescEmail", "TEId"),
        KluczObcy("FK_Email_Uz", "UzId", "Uzytkownik")}),
    Tabela("SklepTrescEmail", R"(
        SklepId    numeric(9)   not null,
        SklepTEId  numeric(9)   not null,
        SklepUzId  numeric(9)   null,
        Nazwa      varchar(60)  not null,
        Aktywny    smallint     not null,
        Zmiana     datetime     not null)",
        "PK_SklepTrescEmail", "SklepId, SklepTEId", {
        KluczObcy("FK_SklepTrescEmail_Uz", "SklepId, SklepUzId", "SklepUzytkownik")}),
    Tabela("SklepTrescEmailTekst", R"(
        SklepId    numeric(9)    not null,
        SklepTEId  numeric(9)    not null,
        Kolejnosc  smallint      not null,
        Znaczenie  smallint      not null,
        Tresc      varchar(255)  not null)",
        "PK_SklepTrescEmailTekst", "SklepId, SklepTEId, Kolejnosc, Znaczenie", {
        KluczObcy("FK_SklepTrescEmail_Pe", "SklepId, SklepTEId", "SklepTrescEmail")}),
    Tabela("SklepEmail", R"(
        SklepId     numeric(9)    not null,
        SklepEmId   numeric(9)    not null,
        SklepUzId   numeric(9)    null,
        SklepTEDId  numeric(9)    null,
        SklepTERId  numeric(9)    null,
        SklepTEWId  numeric(9)    null,
        Nazwa       varchar(60)   not null,
        Login       varchar(255)  not null,
        Haslo       varchar(255)  not null,
        Host        varchar(120)  not null,
        Port        varchar(5)    not null,
        Auth        smallint      not null,
        TLS         smallint      not null,
        TLSVer      smallint      not null,
        Nadawca     varchar(120)  not null,
        Kopia       smallint      not null,
        KopiaEmail  varchar(255)  null,
        Aktywny     smallint      not null,
        Zmiana      datetime      not null)",
        "PK_SklepEmail", "SklepId, SklepEmId", {
        KluczObcy("FK_SklepEmail_TED", "SklepId, SklepTEDId", "SklepTrescEmail", "SklepId, SklepTEId"),
        KluczObcy("FK_SklepEmail_TER", "SklepId, SklepTERId", "SklepTrescEmail", "SklepId, SklepTEId"),
        KluczObcy("FK_SklepEmail_TEW", "SklepId, SklepTEWId", "SklepTrescEmail", "SklepId, SklepTEId"),
        KluczObcy("FK_SklepEmail_Uz", "SklepId, SklepUzId", "SklepUzytkownik")}),
}},
{1285, {
    Indeks("idx_TekstPoz_Znaczenie", "Znaczenie", "TekstPoz"),
}},
{1286, {
    Kolumna("SklepFlagi", "StatusZam", "smallint null"),
    Kolumna("SklepFlagi", "DoKiedyPrzyjecie", "datetime null"),
    Kolumna("PozCennikDok", "StatusZam", "smallint null"),
    Kolumna("PozCennikDok", "DoKiedyPrzyjecie", "datetime null"),
}},
{1287, {
    Kolumna("PozCennikDok", "ZmPrzydzial", "smallint null"),
    Kolumna("PozCennikDok", "ZmStatusZam", "smallint null"),
    Kolumna("PozCennikDok", "ZmDoKiedyPrzyjecie", "smallint null"),
}},
{1288, {
    Kolumna("Email", "TEZIId", "numeric(9) null"),
    Kolumna("SklepEmail", "SklepTEZIId", "numeric(9) null"),
}},
{1289, {
    Tabela("Miasto", R"(
        MId       numeric(9)    identity,
        Nazwa     varchar(255)  not null,
        Domyslne  smallint      not null,
        Aktywny   smallint      not null,
        Zmiana    datetime      not null)",
        "PK_Miasto", "MId"),
    Tabela("Ulica", R"(
        UlId     numeric(9)    identity,
        MId      numeric(9)    not null,
        Nazwa    varchar(255)  not null,
        Aktywny  smallint      not null,
        Zmiana   datetime      not null)",
        "PK_Ulica", "UlId", {
        KluczObcy("FK_Ulica_MId", "MId", "Miasto")}),
}},
{1290, {
    Kolumna("Dok", "WalIdPlatnosci", "numeric(9) null", {
        KluczObcy("FK_Ref_DokWalIdPlatnosci", "WalIdPlatnosci", "Waluta", "WalId")}),
    Kolumna("SklepDok", "SklepWalIdPlatnosci", "numeric(9) null"),
}},
{1291, {
    Kolumna("Bank", "SWIFT", "varchar(11) null"),
    Kolumna("SklepBank", "SWIFT", "varchar(11) null"),
}},
{1293, {
    Kolumna("KontoBankowe", "KBIdOplat", "numeric(9) null"),
    Kolumna("SklepKontoBankowe", "SklepKBIdOplat", "numeric(9) null"),
}},
{1294, {
    Szerokosc("TowKraj", "Nazwa", 255, false),
    Szerokosc("TowKraj", "Skrot", 120, false),
    Szerokosc("KodDod", "Skrot", 120, true),
    Szerokosc("SklepTowKod", "Skrot", 120, false),
}},
{1295, {
    Kolumna("HarmCeny", "Cena7", "decimal(15,4) null"),
    Kolumna("HarmCeny", "Cena8", "decimal(15,4) null"),
}},
{1296, {
    Funkcja([](TSLVBazaDanych& baza) { TStruktura::UtworzGrupePlikow(&baza, zasoby); }),
    WGrupiePlikow(zasoby, {
        Tabela("DlugiZasob", R"(
            ZasobId       numeric(9)    identity,
            Zastosowanie  varchar(40)   not null,
            Opcje         varchar(40)   not null,
            Nazwa         varchar(255)  not null,
            Sciezka       varchar(255)  not null,
            Aktywny       smallint      not null,
            Zmiana        datetime      not null,
            TypDanych     varchar(20)   not null,
            Skrot1        varchar(255)  null,
            Skrot2        varchar(255)  null,
            Skrot3        varchar(255)  null,
            Skrot4        varchar(255)  null,
            Wersja        varchar(40)   not null,
            CentrZasobId  numeric(9)    null,
            CentrWersja   varchar(40)   null)",
            "PK_DlugiZasob", "ZasobId", {
            Indeks("IxDlugiZasob_CentrZasobId", "CentrZasobId"),
            Indeks("IxDlugiZasob_Zmiana", "Zmiana")}),
        // A varchar(max) in UTF-8 would leave no room for other columns in a row of MariaDB.
        Gdy(Silnik({POSTGRESQL_8_0, MSSQLSERVER}), PorcjeZasobow(
            "ZasobId numeric(9) not null, Porcja smallint not null, Dane varbinary(max) not null",
            "ZasobId numeric(9) not null, Porcja smallint not null, Dane varchar(max) not null")),
        Gdy(Silnik({MYSQL}), PorcjeZasobow(
            "ZasobId numeric(9) not null, Porcja smallint not null, Dane varbinary(max) not null",
            "ZasobId numeric(9) not null, Porcja smallint not null, Dane longtext not null")),
        Gdy(Silnik({SYBASESQLANY, SYBASEASEANY}), PorcjeZasobow(
            "ZasobId numeric(9) not null, Porcja smallint not null, Dane long binary not null",
            "ZasobId numeric(9) not null, Porcja smallint not null, Dane long varchar not null")),
        Gdy(Silnik({SYBASE_ASE}), PorcjeZasobow(
            "ZasobId numeric(9) not null, Porcja smallint not null, Dane image not null",
            "ZasobId numeric(9) not null, Porcja smallint not null, Dane text not null")),
        Tabela("SklepDlugiZasob", R"(
            ZasobId       numeric(9)   not null,
            SklepId       numeric(9)   not null,
            SklepZasobId  numeric(9)   not null,
            SklepWersja   varchar(40)  not null)",
            "PK_SklepDlugiZasob", "ZasobId, SklepId", {
            KluczObcy("FK_SklepDlugiZasob_ZasobId", "ZasobId", "DlugiZasob"),
            Indeks("IxSklepDlugiZasob_SklepIdent", "SklepId asc, SklepZasobId asc")})}),
}},
{1297, {
    Szerokosc("Parametr", "Nazwa", 255, true),
}},
{1298, {
    Tabela("TowZdjecia", R"(
        TowId      numeric(9)  not null,
        Kolejnosc  smallint    not null,
        ZasobId    numeric(9)  not null)",
        "PK_TowZdjecia", "TowId, Kolejnosc", {
        KluczObcy("FK_TowZdjecia_TowId", "TowId", "Towar"),
        Indeks("idx_TowZdjecia_ZasobId", "ZasobId asc")}),
}},
{1300, {
    Tabela("HarmRap", R"(
        HRId                numeric(9)    identity,
        Nazwa               varchar(255)  not null,
        DataOd              datetime      not null,
        DataDo              datetime      null,
        Typ                 smallint      not null,
        RodzajCyklicznosci  smallint      not null,
        RodzajEksportu      smallint      null,
        WysylajEmail        smallint      null,
        Aktywny             smallint      not null,
        Zmiana              datetime      not null)",
        "PK_HarmRap", "HRId"),
    Tabela("HarmRapZlecenie", R"(
        HRId       numeric(9)    not null,
        DataCzas   datetime      not null,
        Status     smallint      not null,
        Komentarz  varchar(255)  null,
        Zmiana     datetime      not null)",
        "PK_HarmRapZlecenie", "HRId, DataCzas", {
        KluczObcy("FK_HarmRapZlecenie_HRId", "HRId", "HarmRap"),
        Indeks("idx_HarmRapZlecenieDataCzas", "DataCzas asc")}),
    Tabela("HarmRapParam", R"(
        HRId        numeric(9)    not null,
        ParNazwa    varchar(40)   not null,
        ParWartosc  varchar(255)  not null)",
        "PK_HarmRapParam", "HRId, ParNazwa", {
        KluczObcy("FK_HarmRapParam_HRId", "HRId", "HarmRap")}),
    Tabela("HarmRapCykl", R"(
        HRId     numeric(9)  not null,
        Dzien    smallint    not null,
        Godzina  smallint    not null,
        Minuta   smallint    not null)",
        "PK_HarmRapCykl", "HRId, Dzien, Godzina, Minuta", {
        KluczObcy("FK_HarmRapCykl_HRId", "HRId", "HarmRap")}),
}},
{1301, {
    Kolumna("Email", "TEHRId", "numeric(9) null"),
    Kolumna("SklepEmail", "SklepTEHRId", "numeric(9) null"),
}},
{1302, {
    Tabela("SklepTowZdjecia", R"(
        SklepId       numeric(9)  not null,
        SklepTowId    numeric(9)  not null,
        Kolejnosc     smallint    not null,
        SklepZasobId  numeric(9)  not null)",
        "PK_SklepTowZdjecia", "SklepId, SklepTowId, Kolejnosc", {
        KluczObcy("FK_SkTowZdjecia_SkTow", "SklepId, SklepTowId", "SklepTowar")}),
}},
{1303, {
    Tabela("RegulaTekst", R"(
        RegulaId   numeric(9)    not null,
        Znaczenie  smallint      not null,
        Tekst      varchar(255)  not null)",
        "PK_RegulaTekst", "RegulaId, Znaczenie", {
        KluczObcy("FK_RegulaTekst_Regula", "RegulaId", "Regula")}),
    Tabela("SklepRegulaTekst", R"(
        SklepId        numeric(9)    not null,
        SklepRegulaId  numeric(9)    not null,
        Znaczenie      smallint      not null,
        Tekst          varchar(255)  not null)",
        "PK_SklepRegulaTekst", "SklepId, SklepRegulaId, Znaczenie", {
        KluczObcy("FK_SkRegulaTekst_SkRegula", "SklepId, SklepRegulaId", "SklepRegula")}),
    Tabela("GrupaPromocji", R"(
        GrupaId       numeric(9)    identity,
        Typ           smallint      not null,
        Nazwa         varchar(255)  not null,
        Opis          varchar(255)  not null,
        Aktywna       smallint      not null,
        CentrGrupaId  numeric(9)    null,
        Zmiana        datetime      not null)",
        "PK_GrupaPromocji", "GrupaId"),
    Tabela("SklepGrupaPromocji", R"(
        SklepId       numeric(9)    not null,
        SklepGrupaId  numeric(9)    not null,
        Typ           smallint      not null,
        Nazwa         varchar(255)  not null,
        Opis          varchar(255)  not null,
        Aktywna       smallint      not null,
        GrupaId       numeric(9)    null,
        Zmiana        datetime      not null)",
        "PK_SklepGrupaPromocji", "SklepId, SklepGrupaId"),
    Tabela("SklepRegulaKod", R"(
        SklepId        numeric(9)     not null,
        SklepRegulaId  numeric(9)     not null,
        Kod            varchar(40)    not null,
        Znaczenie      smallint       not null,
        Ilosc          numeric(16,4)  null,
        Cena           numeric(16,4)  null,
        Parametr       int            null,
        NazwaTowaru    varchar(255)   null,
        Informacja     varchar(40)    null)",
        "PK_SklepRegulaKod", "SklepId, SklepRegulaId, Kod, Znaczenie", {
        KluczObcy("FK_SKL_REGULAKOD_REGULA", "SklepId, SklepRegulaId", "SklepRegula")}),
    Tabela("PowiazanieProm", R"(
        PromId   numeric(9)  not null,
        GrupaId  numeric(9)  not null,
        Rodzaj   smallint    not null)",
        "PK_PowiazanieProm", "PromId, GrupaId, Rodzaj", {
        KluczObcy("FK_PowiazanieProm_GrupaPromocji", "GrupaId", "GrupaPromocji")}),
    Tabela("SklepPowiazanieProm", R"(
        SklepId       numeric(9)  not null,
        SklepPromId   numeric(9)  not null,
        SklepGrupaId  numeric(9)  not null,
        Rodzaj        smallint    not null)",
        "PK_SklPowiazanieProm", "SklepId, SklepPromId, SklepGrupaId, Rodzaj", {
        KluczObcy("FK_SklPowProm_SklGrupaPromocji", "SklepId, SklepGrupaId", "SklepGrupaPromocji")}),
    Kolumna("RegulaKod", "NazwaTowaru", "varchar(255) null"),
    Kolumna("RegulaKod", "Informacja", "varchar(40) null"),
    Kolumna("SklepRegulaKod", "Informacja", "varchar(40) null"),
}},
{1304, {
    Kolumna("Asort", "Autoryzacja", "smallint null"),
}},
{1305, {
    Kolumna("Rola", "Priorytet", "smallint null"),
    Kolumna("SklepRola", "Priorytet", "smallint null"),
}},
{1306, {
    Tabela("ParNorvex", R"(
        ParId       numeric(9)    identity,
        KodGrupy    varchar(255)  not null,
        Nazwa       varchar(255)  not null,
        Opcje       varchar(255)  not null,
        KolWGrupie  smallint      null)",
        "PK_ParNorvex", "ParId", {
        Indeks("idx_ParNX_GrupaINazwa", "KodGrupy asc, Nazwa asc")}),
    Tabela("TowParNorvex", R"(
        TowId    numeric(9)    not null,
        ParId    numeric(9)    not null,
        Tekst    varchar(255)  null,
        ZasobId  numeric(9)    null)",
        "PK_TowParNorvex", "TowId, ParId", {
        KluczObcy("FK_TowParNX_TowId", "TowId", "Towar"),
        KluczObcy("FK_TowParNX_ParId", "ParId", "ParNorvex"),
        Indeks("idx_TowParNX_ParId", "ParId asc"),
        Indeks("idx_TowParNX_ZasobId", "ZasobId asc")}),
    Tabela("SklepTowParNorvex", R"(
        SklepId       numeric(9)    not null,
        SklepTowId    numeric(9)    not null,
        ParId         numeric(9)    not null,
        Tekst         varchar(255)  null,
        SklepZasobId  numeric(9)    null)",
        "PK_SklepTowParNorvex", "SklepId, SklepTowId, ParId", {
        KluczObcy("FK_SklepTowParNX_SklepTowId", "SklepId, SklepTowId", "SklepTowar"),
        KluczObcy("FK_SklepTowParNX_ParId", "ParId", "ParNorvex"),
        Indeks("idx_SklepTowParNX_ParId", "ParId")}),
}},
{1307, {
    WGrupiePlikow(zasoby, {
        Kolumna("DlugiZasob", "GUID", "varchar(120) null", {
            Indeks("IxDlugiZasob_GUID", "GUID")})}),
}},
};
}
