#include <utility>
#include <vector>

#include "USLVUpgr.h"
#include "kroki_danych.h"
#include "nadawanie.h"
#include "ustawienia_w_bazie.h"

// The steps that only grant permissions, named after the first kind that they bring.
// clang-format off
namespace {

void DodajUprawnienia_26(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {26}); }
void DodajUprawnienia_42(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {42}, Posiada("in (1, 2)")); }
void DodajUprawnienia_43(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {43}, Posiada(1)); }
void DodajUprawnienia_46(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {46}, Posiada(21)); }
void DodajUprawnienia_47(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {47}, Posiada(5)); }
void DodajUprawnienia_48(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {48}, Posiada(6)); }
void DodajUprawnienia_54(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {54}, Posiada(40)); }
void DodajUprawnienia_55(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {55}, Posiada(1)); }

// For all who are more than cashiers at a till.
void DodajUprawnienia_60(TSLVBazaDanych& baza)
{
    AnsiString kasowe = "-1";
    for (int rodzaj = 0; rodzaj < liczbaUprawnien; ++rodzaj)
        if (CzyToJestUprawnienieKasowe(TSLVUprawnienie{rodzaj}))
            kasowe += ", " + ToText(rodzaj);
    NadajUprawnienia(baza, {uprawnienieLogowanie}, Posiada("not in (" + kasowe + ")"));
    baza.ExecSQL("update Uzytkownik set NrKasjera = 1 where NrKasjera is null or NrKasjera < 1");
}

void DodajUprawnienia_64(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {64}, Posiada(18)); }
void DodajUprawnienia_66(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {66}, Posiada(10)); }
void DodajUprawnienia_67(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {67}, Posiada(11)); }
void DodajUprawnienia_78(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {78}, Posiada(12)); }
void DodajUprawnienia_87(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {87, 88}, Posiada(67)); }
void DodajUprawnienia_89(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {89, 94}, Posiada(11)); }

void DodajUprawnienia_127(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {127}, Posiada(56));
    NadajUprawnienia(baza, {126}, Posiada(103));
    NadajUprawnienia(baza, {116}, Posiada(102));
}

void DodajUprawnienia_97(TSLVBazaDanych& baza)  { NadajUprawnienia(baza, {{97, 100}}); }
void DodajUprawnienia_140(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {140, 141}, Posiada(0)); }
void DodajUprawnienia_142(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {142}, Posiada(11)); }
void DodajUprawnienia_145(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{145, 148}}); }
void DodajUprawnienia_151(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {151}, Posiada(14)); }
void DodajUprawnienia_209(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {209}); }
void DodajUprawnienia_152(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{152, 157}}); }
void DodajUprawnienia_160(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{160, 190}, {192, 208}}); }

void DodajUprawnienia_210(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {210}, Posiada(19));
    NadajUprawnienia(baza, {217, 218}, Posiada(21));
    NadajUprawnienia(baza, {219}, Posiada(30));
    NadajUprawnienia(baza, {220}, Posiada(36));
    NadajUprawnienia(baza, {211}, Posiada(20));
    NadajUprawnienia(baza, {212}, Posiada(22));
    NadajUprawnienia(baza, {213}, Posiada(23));
    NadajUprawnienia(baza, {214}, Posiada(39));
    NadajUprawnienia(baza, {215}, Posiada(70));
    NadajUprawnienia(baza, {216}, Posiada(33));
}

void DodajUprawnienia_222(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {{222, 227}});
    NadajUprawnienia(baza, {221}, Posiada(0));
}

void DodajUprawnienia_244(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {244}, Posiada(29));
    NadajUprawnienia(baza, {245}, Posiada(30));
    NadajUprawnienia(baza, {246}, Posiada(31));
    NadajUprawnienia(baza, {247}, Posiada(219));
    NadajUprawnienia(baza, {248}, Posiada(28));
    NadajUprawnienia(baza, {249}, Posiada(32));
    NadajUprawnienia(baza, {250}, Posiada(40));
    NadajUprawnienia(baza, {251}, Posiada(49));
    NadajUprawnienia(baza, {253}, Posiada(69));
    NadajUprawnienia(baza, {254}, Posiada(27));
    NadajUprawnienia(baza, {255}, Posiada(61));
}

void DodajUprawnienia_256(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {256, 257}); }

// 231 to 236 show purchase prices, which the head office may keep to itself.
void DodajUprawnienia_237(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {{237, 242}});
    if (OdczytajLiczbe(baza, {"Inne", "DowartosciowanieDostawWCentrali"}, 0) != 1)
        NadajUprawnienia(baza, {{231, 236}});
}

void DodajUprawnienia_228(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {228}); }

void DodajUprawnienia_259(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {259});
    NadajUprawnienia(baza, {149}, Posiada(0));
}

void DodajUprawnienia_269(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {269}, Posiada(11));
    NadajUprawnienia(baza, {270});
}

void DodajUprawnienia_272(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {272}, Posiada(11)); }
void DodajUprawnienia_273(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {273}, Posiada(18)); }
void DodajUprawnienia_274(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{274, 277}}); }
void DodajUprawnienia_282(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {282}); }
void DodajUprawnienia_283(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {283}); }
void DodajUprawnienia_287(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {287}); }

// The only kind that is ever taken away: changing the tax rate of goods (94) from those who may not change goods (11).
void OdbierzUprawnienieBezWymaganego(TSLVBazaDanych& baza)
{
    // MySQL refuses to look into the table that it deletes from, unless a table of its own stands between.
    baza.ExecSQL(R"(
        delete from Uprawnienie
        where Rodzaj = 94 and UzId not in (select P.UzId from (select UzId from Uprawnienie where Rodzaj = 11) P))");
}

void DodajUprawnienia_289(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {289}); }
void DodajUprawnienia_292(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {292}, Posiada(0)); }
void DodajUprawnienia_293(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {293}); }

void DodajUprawnienia_294(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {294, 295}, Posiada(14));
    NadajUprawnienia(baza, {296, 297}, Posiada(11));
}

void DodajUprawnienia_300(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{300, 304}}, Posiada(35)); }
void DodajUprawnienia_307(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {307}); }

void DodajUprawnienia_309(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {309}, Posiada(60) + " and U.Identyfikator = 'ADMIN' and U.Rola = 4");
}

void DodajUprawnienia_310(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {310}); }
void DodajUprawnienia_311(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {311, 312}, Posiada(8)); }
void DodajUprawnienia_313(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {313}, Posiada(5)); }
void DodajUprawnienia_315(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {315}, Posiada(237)); }

void DodajUprawnienia_316(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {316, 317}, Posiada(220));
    NadajUprawnienia(baza, {318, 319}, Posiada(217));
}

void DodajUprawnienia_348(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {348, 349}, Posiada(309)); }
void DodajUprawnienia_320(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{320, 343}}); }
void DodajUprawnienia_344(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {344, 345}); }
void DodajUprawnienia_347(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {347}, Posiada(4)); }
void DodajUprawnienia_350(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{350, 352}}, Posiada(68)); }
void DodajUprawnienia_353(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{353, 356}}); }

// Kinds for each sort of document, to those who held them for a wider family of documents.
void DodajUprawnienia_357(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {357, 362},                Posiada(71));
    NadajUprawnienia(baza, {358, 363},                Posiada(70));
    NadajUprawnienia(baza, {359, 364},                Posiada(69));
    NadajUprawnienia(baza, {360, 365},                Posiada(233));
    NadajUprawnienia(baza, {361, 366},                Posiada(253));
    NadajUprawnienia(baza, {367, 372, 378, 384, 389}, Posiada(35));
    NadajUprawnienia(baza, {368, 373, 379, 385, 390}, Posiada(20));
    NadajUprawnienia(baza, {369, 375, 381, 386, 391}, Posiada(29));
    NadajUprawnienia(baza, {374, 380},                Posiada(211));
    NadajUprawnienia(baza, {370, 376, 382, 387, 392}, Posiada(233));
    NadajUprawnienia(baza, {371, 377, 383, 388, 393}, Posiada(244));
    NadajUprawnienia(baza, {394},                     Posiada(220));
    NadajUprawnienia(baza, {395},                     Posiada(217));
    NadajUprawnienia(baza, {396},                     Posiada(218));
    NadajUprawnienia(baza, {397},                     Posiada(219));
    NadajUprawnienia(baza, {398},                     Posiada(232));
    NadajUprawnienia(baza, {399},                     Posiada(247));
}

void DodajUprawnienia_400(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {{400, 403}, {405, 410}}, Posiada(237));
    NadajUprawnienia(baza, {404}, Posiada(315));
}

void DodajUprawnienia_411(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {411}, Posiada(137)); }
void DodajUprawnienia_412(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{412, 429}}); }
void DodajUprawnienia_430(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {430}, Posiada(309)); }

void DodajUprawnienia_431(TSLVBazaDanych& baza)
{
    // Changes of all four prices, or of sales prices altogether.
    NadajUprawnienia(baza, {431}, "(" + Posiada(90) + " and " + Posiada(91) + " and " + Posiada(92) + " and " + Posiada(93) +
                                      " or " + Posiada(68) + ")");
    NadajUprawnienia(baza, {432, 433}, Posiada(5));
    NadajUprawnienia(baza, {434, 435}, Posiada(157));
}

void DodajUprawnienia_440(TSLVBazaDanych& baza)
{
    NadajUprawnienia(baza, {440, 441}, Posiada(65));
    NadajUprawnienia(baza, {438, 439}, Posiada(296));
}

void DodajUprawnienia_462(TSLVBazaDanych& baza) { NadajUprawnienia(baza, {{462, 464}}); }

// From here on the head office's users for the shops count too.
void DodajUprawnienia_442(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {{442, 447}}); }
void DodajUprawnienia_451(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {451, 66, 452, 453}); }
void DodajUprawnienia_461(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {461}); }
void DodajUprawnienia_454(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {454}); }
void DodajUprawnienia_455(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {{455, 459}}, 0); }
void DodajUprawnienia_465(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {{465, 511}}); }
void DodajUprawnienia_514(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {{514, 523}}); }

// Filters of lists: configuring them has the even kinds, changing their values the odd ones.
void DodajUprawnienia_524(TSLVBazaDanych& baza, bool narzucac)
{
    DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {524, 526, 528, 530, 532, 534, 536, 538, 540, 542, 544, 546,
                                                          548, 550, 552, 554, 556, 558, 560, 562, 564, 566, 568, 570}, 514);
    DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {525, 527, 529, 531, 533, 535, 537, 539, 541, 543, 545, 547,
                                                          549, 551, 553, 555, 557, 559, 561, 563, 565, 567, 569, 571}, 515);
}

void DodajUprawnienia_512(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {512, 513}); }
void DodajUprawnienia_573(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {573, 574}, 523); }
void DodajUprawnienia_577(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {577}); }
void DodajUprawnienia_576(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {576, {578, 581}}); }
void DodajUprawnienia_587(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {{587, 591}}); }
void DodajUprawnienia_592(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {{592, 621}}); }
void DodajUprawnienia_622(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {622}); }
void DodajUprawnienia_626(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {{626, 639}}); }
void DodajUprawnienia_642(TSLVBazaDanych& baza, bool narzucac) { DodajUprawnienieUzytkownikomISklepom(baza, narzucac, {642, 643}); }
// clang-format on

class TKrok {
public:
    TKrok(void (*krok)(TSLVBazaDanych&)) : FKrok(krok) {}
    TKrok(void (*krok)(TSLVBazaDanych&, bool narzucac)) : FKrokZeSklepami(krok) {}
    void Wykonaj(TSLVBazaDanych& baza, bool narzucac) const
    {
        if (FKrok)
            FKrok(baza);
        else
            FKrokZeSklepami(baza, narzucac);
    }

private:
    void (*FKrok)(TSLVBazaDanych&) = nullptr;
    void (*FKrokZeSklepami)(TSLVBazaDanych&, bool) = nullptr;
};

constexpr int kazda = -1;    // any build of the version

// The steps by the version that brought them, in the order in which they run: later ones rely on earlier ones, and the
// versions are not always in order.
// clang-format off
const struct {
    int wersja, preWersja;
    std::vector<TKrok> kroki;
} progi[] = {
    { 40, kazda, {DodajUprawnienia_26}},
    { 52, kazda, {DodajUprawnienia_42}},
    { 59, kazda, {KopiujPrzecenyPodatekOdBrutto}},
    { 65, kazda, {DodajUprawnienia_43}},
    { 68, kazda, {DodajUprawnienia_46}},
    { 70, kazda, {DodajUprawnienia_47}},
    { 72, kazda, {DodajUprawnienia_48}},
    { 73, kazda, {ZerujPoziomCenTowarow}},
    { 77, kazda, {KopiujZakupyVatDetalicznyOdBrutto}},
    { 90, kazda, {DodajUprawnienia_54}},
    { 95, kazda, {DodajUprawnienia_55}},
    { 98, kazda, {DodajUprawnienia_60}},
    {103, kazda, {DodajUprawnienia_64}},
    {104, kazda, {DodajUprawnienia_66}},
    {109, kazda, {DodajUprawnienia_67}},
    {112, kazda, {UtworzIndeksSklepFlagi}},
    {113, kazda, {UtworzIndeksSklepFlagi}},
    {115, kazda, {DodajUprawnienia_78}},
    {116, kazda, {DodajUprawnienia_87}},
    {117, kazda, {DodajUprawnienia_89}},
    {120, kazda, {DodajUprawnienia_127}},
    {121, kazda, {DodajUprawnienia_97}},
    {122, kazda, {DodajUprawnienia_140}},
    {121, 191,   {KopiujBlokadeCenyZakupuNaDostawieMP, KopiujBlokadeDostawcowNaDostawieMP}},
    {122, 138,   {UjednolicNazwyWojewodztw}},
    {122, 141,   {DodajUprawnienia_142}},
    {122, 237,   {DodajOpisyOdbiorcowIDostawcow}},
    {122, 239,   {DodajUprawnienia_145}},
    {122, 252,   {UstawFPlatPrzelewOd15k}},
    {122, 262,   {RozdzielBlokadeReplikacjiKontrahentow}},
    {122, 277,   {DodajUprawnienia_151}},
    {122, 294,   {RozdzielKonfiguracjeEmailNaUzytkownikow}},
    {122, 305,   {DodajUprawnienia_209}},
    {123, 0,     {DodajUprawnienia_152, DodajUprawnienia_160, DodajUprawnienia_210, DodajPanelAktualnosci,
                  DodajOpisyKlientowLojalnosciowych}},
    {123, 128,   {DodajUprawnienia_222}},
    {123, 154,   {DodajUprawnienia_244, DodajUprawnienia_256, UsunEksportJpkCDATAWPolachTxt}},
    {123, 159,   {DodajUprawnienia_237}},
    {123, 161,   {DodajUprawnienia_228}},
    {123, 167,   {OznaczPaneleJakoZmienione}},
    {123, 187,   {DodajUprawnienia_259}},
    {123, 188,   {UstawGlowneTowaryArtykulow}},
    {123, 192,   {DodajUprawnienia_269}},
    {123, 208,   {DodajUprawnienia_272}},
    {124, kazda, {KopiujUstawieniaKoduWlasnegoGKT}},
    {124, 133,   {DodajUprawnienia_273}},
    {124, 136,   {DodajUprawnienia_274}},
    {124, 200,   {DodajUprawnienia_282}},
    {124, 204,   {DodajUprawnienia_283}},
    {124, 223,   {DodajUprawnienia_287, OdbierzUprawnienieBezWymaganego}},
    {124, 250,   {DodajUprawnienia_289, DodajUprawnienia_292, PrzeniesFaktOdbZobowNaleznNaWydruku}},
    {124, 268,   {DodajUprawnienia_293, DodajUprawnienia_294}},
    {124, 278,   {KopiujWydaniaWDrodze}},
    {126, kazda, {DodajUprawnienia_300}},
    {126, 137,   {DodajUprawnienia_307}},
    {126, 140,   {DodajUprawnienia_309}},
    {126, 142,   {DodajUprawnienia_310, DodajUprawnienia_311}},
    {126, 153,   {DodajUprawnienia_313}},
    {126, 156,   {DodajUprawnienia_315}},
    {126, 161,   {PrzeniesUstawieniaImportuZArkusza}},
    {126, 194,   {PrzeniesKontaBankoweKontrahentow}},
    {126, 216,   {KopiujSlvEDIDostawyWDrodze}},
    {127, kazda, {DodajUprawnienia_316}},
    {127, 132,   {DodajPoziomyRabatowKasowych}},
    {127, 133,   {KopiujOpisKontrahentow109}},
    {127, 139,   {DodajNotatkiTowarowSklepuInternetowego}},
    {127, 145,   {DodajUprawnienia_348, DodajUprawnienia_320}},
    {127, 147,   {DodajUprawnienia_344, PrzeniesKonfiguracjeEmail, DodajUprawnienia_347}},
    {127, 165,   {DodajUprawnienia_350, DodajUprawnienia_353, DodajUprawnienia_357}},
    {127, 175,   {DodajUprawnienia_400, DodajUprawnienia_411, DodajUprawnienia_412, DodajUprawnienia_430,
                  DodajUprawnienia_431}},
    {127, 186,   {DodajUprawnienia_440}},
    {128, 0,     {DodajUprawnienia_442, DodajTekstyTytuluPrzelewu}},
    {128, 128,   {DodajUprawnienia_451}},
    {128, 145,   {DodajUprawnienia_461}},
    {128, 129,   {DodajUprawnienia_454, DodajUprawnienia_455}},
    {129, 130,   {UtworzHistorieKontrahentow}},
    {129, 133,   {UstawKrajFirmy}},
    {129, 135,   {DodajUprawnienia_462}},
    {129, 148,   {DodajUprawnienia_465}},
    {129, 151,   {DodajUprawnienia_514}},
    {129, 178,   {DodajUprawnienia_524}},
    {130, 128,   {DodajUprawnienia_512, PrzeklasyfikujWzorce, KopiujAnalizeTowWyprzedazowych}},
    {130, 129,   {DodajUprawnienia_573, UstawSlvEDIAnalizaKontrNaDost, KopiujAnalizeKontraktow,
                  KopiujUstawieniaDostawPaliwa, DodajUprawnienia_577}},
    {130, 134,   {ZmienNazwyKategoriiZewnBazy}},
    {130, 139,   {DodajUprawnienia_576}},
    {130, 143,   {DodajUprawnienia_587}},
    {130, 145,   {DodajUprawnienia_592}},
    {130, 146,   {DodajDomyslneReguly}},
    {130, 157,   {UstawOpcje2Dokumentow146}},
    {130, 158,   {OznaczOpakowaniaDRSJakoWlasne}},
    {131, 128,   {DodajUprawnienia_622, DodajUprawnienia_626}},
    {131, 129,   {DodajUprawnienia_642}},
};
// clang-format on

// Does the head office lay down the users of its shops?
bool CzyNarzucacUzytkownikowNaSklepy(TSLVBazaDanych& baza)
{
    return OdczytajLiczbe(baza, {"PoleceniaZCentrali", "NarzucacUzytkownikowNaSklepy"}, 0) == 1;
}

}    // namespace

bool slvdb::CzyWykonacKrokUpgrade(const TWersjeUpgradeDanych& wersje, int ProgWersji, int ProgPreWersji)
{
    if (ProgPreWersji < 0)
        return wersje.PoprzWersja < ProgWersji && ProgWersji <= wersje.NowaWersja;
    const std::pair prog(ProgWersji, ProgPreWersji);
    return std::pair(wersje.PoprzWersja, wersje.PoprzPreWersja) < prog &&
           prog <= std::pair(wersje.NowaWersja, wersje.NowaPreWersja);
}

void slvdb::UpgradeDanych(TSLVBazaDanych& baza, const TWersjeUpgradeDanych& wersje)
{
    const bool narzucac = CzyNarzucacUzytkownikowNaSklepy(baza);
    for (const auto& prog : progi)
        if (CzyWykonacKrokUpgrade(wersje, prog.wersja, prog.preWersja))
            for (const TKrok& krok : prog.kroki)
                krok.Wykonaj(baza, narzucac);
}
