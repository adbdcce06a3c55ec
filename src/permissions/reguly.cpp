#include "USLVUpr.h"
#include "zakres_uprawnien.h"

namespace {

struct TPoprawka {
    TSLVUprawnienia& zbior;
    const TSLVUprawnienia* poprzedni;    // before the change that is being corrected, or null
    TSLVUprawnienia rozstrzygniete;      // the kinds whose state the rules decided

    bool Ma(int rodzaj) const { return zbior.Contains(TSLVUprawnienie{rodzaj}); }
    void Dodaj(int rodzaj)
    {
        zbior << TSLVUprawnienie{rodzaj};
        Odnotuj(rodzaj);
    }
    void Usun(int rodzaj)
    {
        zbior >> TSLVUprawnienie{rodzaj};
        Odnotuj(rodzaj);
    }
    void Odnotuj(int rodzaj) { rozstrzygniete << TSLVUprawnienie{rodzaj}; }
};

enum TWarunek { zawsze, ma, brak };

struct TRegula {
    TWarunek warunek;
    int rodzaj;    // what the condition asks for
    void (*skutek)(TPoprawka&, const TRegula&);
    TZakresUprawnien rodzaje[13];    // what the effect touches

    template <class TCzynnosc>
    void DlaRodzajow(TCzynnosc czynnosc) const
    {
        for (const TZakresUprawnien& zakres : rodzaje)
            for (int i = zakres.pierwszy; i <= zakres.ostatni; ++i)
                czynnosc(i);
    }
};

void Dodaj(TPoprawka& p, const TRegula& regula)
{
    regula.DlaRodzajow([&](int rodzaj) { p.Dodaj(rodzaj); });
}

void Usun(TPoprawka& p, const TRegula& regula)
{
    regula.DlaRodzajow([&](int rodzaj) { p.Usun(rodzaj); });
}

void Odnotuj(TPoprawka& p, const TRegula& regula)
{
    regula.DlaRodzajow([&](int rodzaj) { p.Odnotuj(rodzaj); });
}

// The kind gives way to its parts. Nobody is told, since the parts go through their own rules.
void Zastap(TPoprawka& p, const TRegula& regula)
{
    regula.DlaRodzajow([&](int rodzaj) { p.zbior << TSLVUprawnienie{rodzaj}; });
    p.zbior >> TSLVUprawnienie{regula.rodzaj};
}

// Whoever adds trading partners may add companies (266), private persons (267) or both.
void PoprawFirmyIOsoby(TPoprawka& p, const TRegula&)
{
    const bool firmy = CzySaUprawnieniaDoDodawaniaPotencjalnieFirmy(p.zbior);
    if (!CzySaUprawnieniaDoDodawaniaPotencjalnieOsoby(p.zbior)) {
        firmy ? p.Dodaj(266) : p.Usun(266);
        p.Usun(267);
        return;
    }
    if (!p.Ma(266) && !p.Ma(267))
        p.zbior << TSLVUprawnienie{266};
    if (!p.Ma(266))
        p.Odnotuj(267);    // the only one left can't be taken away
    if (!p.Ma(267))
        p.Odnotuj(266);
}

// Changing prices on sales documents (46) comes with the right to issue them (21), but may be taken away later.
void PoprawZmianeCeny(TPoprawka& p, const TRegula&)
{
    if (!p.Ma(21))
        p.Usun(46);
    else if (p.poprzedni && !p.poprzedni->Contains(TSLVUprawnienie{21}))
        p.zbior << TSLVUprawnienie{46};
}

// Applied once, from top to bottom: each rule sees what those above it have done.
// clang-format off
constexpr TRegula reguly[] = {
    // Settings, administration
    {ma,     79,  Dodaj,   {2}},
    {brak,   2,   Odnotuj, {79}},
    {ma,     0,   Dodaj,   {101}},
    {brak,   0,   Usun,    {455, 456, 458}},
    {ma,     1,   Dodaj,   {42, {640, 642}}},
    {brak,   641, Usun,    {640, 642}},
    // Reports: a broad kind brings the single reports; without its report the right to change its parameters goes
    {ma,     10,  Dodaj,   {56, {102, 115}, 138, 192, 194, 196, 274}},
    {ma,     9,   Dodaj,   {{116, 129}, 139, 198, 275}},
    {brak,   56,  Usun,    {160}},
    {brak,   102, Usun,    {161}},
    {brak,   103, Usun,    {162}},
    {brak,   104, Usun,    {163}},
    {brak,   274, Usun,    {276}},
    {brak,   105, Usun,    {164}},
    {brak,   106, Usun,    {165}},
    {brak,   107, Usun,    {166}},
    {brak,   108, Usun,    {167}},
    {brak,   109, Usun,    {168}},
    {brak,   110, Usun,    {169}},
    {brak,   111, Usun,    {170}},
    {brak,   112, Usun,    {171}},
    {brak,   113, Usun,    {172}},
    {brak,   114, Usun,    {173}},
    {brak,   115, Usun,    {174}},
    {brak,   138, Usun,    {175}},
    {brak,   192, Usun,    {193}},
    {brak,   194, Usun,    {195}},
    {brak,   196, Usun,    {197}},
    {brak,   127, Usun,    {176}},
    {brak,   126, Usun,    {177}},
    {brak,   116, Usun,    {178}},
    {brak,   117, Usun,    {179}},
    {brak,   275, Usun,    {277}},
    {brak,   118, Usun,    {180}},
    {brak,   119, Usun,    {181}},
    {brak,   120, Usun,    {182}},
    {brak,   121, Usun,    {183}},
    {brak,   122, Usun,    {184}},
    {brak,   123, Usun,    {185}},
    {brak,   125, Usun,    {186}},
    {brak,   128, Usun,    {187}},
    {brak,   129, Usun,    {188}},
    {brak,   124, Usun,    {189}},
    {brak,   139, Usun,    {190}},
    {brak,   198, Usun,    {199}},
    // Goods, companies and persons
    {ma,     89,  Dodaj,   {229}},
    {ma,     11,  Dodaj,   {12, 78, 272, 296, 297, 513}},
    {ma,     68,  Dodaj,   {{90, 93}}},
    {ma,     7,   Dodaj,   {{133, 135}}},
    {ma,     67,  Dodaj,   {13}},
    {ma,     12,  Dodaj,   {26}},
    {ma,     269, Dodaj,   {270, {284, 286}, 305}},
    {ma,     586, Odnotuj, {411}},
    {brak,   411, Usun,    {586}},
    {ma,     14,  Dodaj,   {15, {266, 268}, 294, 295, 342, 343, 512, 577}},
    {ma,     15,  Dodaj,   {{81, 86}, 278}},
    {zawsze, 0,   PoprawFirmyIOsoby},
    {ma,     267, Dodaj,   {268}},
    // Documents: correcting brings issuing, issuing brings viewing
    {ma,     17,  Zastap,  {{33, 39}, 220}},
    {ma,     16,  Dodaj,   {{33, 39}, 46, 51, 63, 71, 80, 132, 144, 220, 288, 465, 576, {578, 580}}},
    {ma,     16,  Usun,    {96}},
    {ma,     16,  Odnotuj, {{145, 148}}},
    {brak,   63,  Usun,    {80}},
    {ma,     71,  Dodaj,   {357, 362, 367, 372, 378, 384, 389, 394}},
    {ma,     357, Dodaj,   {358}},
    {ma,     362, Dodaj,   {363}},
    {ma,     367, Dodaj,   {368}},
    {ma,     372, Dodaj,   {373}},
    {ma,     378, Dodaj,   {379}},
    {ma,     384, Dodaj,   {385}},
    {ma,     389, Dodaj,   {390}},
    {ma,     394, Dodaj,   {395}},
    {ma,     70,  Dodaj,   {69}},
    {ma,     358, Dodaj,   {359}},
    {ma,     363, Dodaj,   {364}},
    {ma,     368, Dodaj,   {369}},
    {ma,     373, Dodaj,   {375}},
    {ma,     379, Dodaj,   {381}},
    {ma,     385, Dodaj,   {386}},
    {ma,     390, Dodaj,   {391}},
    {ma,     395, Dodaj,   {397}},
    {ma,     63,  Dodaj,   {62, 74}},
    {ma,     62,  Dodaj,   {61}},
    {ma,     51,  Dodaj,   {50}},
    {ma,     50,  Dodaj,   {49}},
    {ma,     132, Dodaj,   {131}},
    {ma,     131, Dodaj,   {130}},
    {ma,     33,  Dodaj,   {27}},
    {ma,     34,  Dodaj,   {19}},
    {ma,     220, Dodaj,   {217}},
    {ma,     220, Usun,    {291}},
    {ma,     35,  Dodaj,   {20, {300, 304}, {616, 618}}},
    {ma,     35,  Usun,    {290}},
    {brak,   35,  Odnotuj, {146, 148}},
    {ma,     36,  Dodaj,   {21}},
    {brak,   36,  Odnotuj, {145, 147}},
    {ma,     37,  Dodaj,   {22, {619, 621}}},
    {ma,     38,  Dodaj,   {23}},
    {ma,     19,  Dodaj,   {28}},
    {ma,     217, Dodaj,   {219}},
    {ma,     20,  Dodaj,   {29}},
    {ma,     21,  Dodaj,   {30}},
    {brak,   16,  PoprawZmianeCeny},
    {ma,     22,  Dodaj,   {31}},
    {ma,     23,  Dodaj,   {32}},
    {ma,     39,  Dodaj,   {40}},
    {brak,   18,  Odnotuj, {64}},
    // Tools, prices, devices, and what is worth nothing without another kind
    {brak,   140, Usun,    {141, 258}},
    {ma,     280, Dodaj,   {279}},
    {ma,     200, Dodaj,   {201, 202}},
    {ma,     203, Dodaj,   {204, 205}},
    {ma,     206, Dodaj,   {207, 208}},
    {brak,   19,  Usun,    {210}},
    {brak,   217, Usun,    {218}},
    {brak,   20,  Usun,    {211, 442, 443}},
    {brak,   21,  Usun,    {{444, 446}}},
    {brak,   22,  Usun,    {212}},
    {brak,   23,  Usun,    {213}},
    {brak,   39,  Usun,    {214}},
    {brak,   70,  Usun,    {215}},
    {brak,   373, Usun,    {374}},
    {brak,   379, Usun,    {380}},
    {brak,   395, Usun,    {396}},
    {brak,   33,  Usun,    {216}},
    {brak,   22,  Usun,    {271}},
    {ma,     5,   Dodaj,   {281}},
    {brak,   282, Usun,    {209}},
    {ma,     311, Dodaj,   {312}},
    {brak,   350, Usun,    {351, 352}},
    {ma,     237, Dodaj,   {315, {400, 410}}},
    {ma,     436, Dodaj,   {437}},
    {brak,   65,  Usun,    {440, 441}},
    {brak,   451, Usun,    {66, 452, 453}},
    // Labels, documents of the bank module
    {ma,     462, Dodaj,   {463, 464}},
    {ma,     465, Dodaj,   {466, 472, 477, 483, 488, 493, 498}},
    {ma,     466, Dodaj,   {467, 470}},
    {ma,     467, Dodaj,   {468}},
    {ma,     472, Dodaj,   {473}},
    {ma,     473, Dodaj,   {474}},
    {ma,     477, Dodaj,   {478}},
    {ma,     478, Dodaj,   {479}},
    {ma,     483, Dodaj,   {484}},
    {ma,     484, Dodaj,   {485}},
    {ma,     488, Dodaj,   {489}},
    {ma,     489, Dodaj,   {490}},
    {ma,     493, Dodaj,   {494}},
    {ma,     494, Dodaj,   {495}},
    {ma,     498, Dodaj,   {499}},
    {ma,     499, Dodaj,   {500}},
    {ma,     503, Dodaj,   {{504, 510}}},
    // Filters of lists: configuring them brings changing their values
    {ma,     524, Dodaj,   {525}},
    {ma,     526, Dodaj,   {527}},
    {ma,     528, Dodaj,   {529}},
    {ma,     530, Dodaj,   {531}},
    {ma,     532, Dodaj,   {533}},
    {ma,     534, Dodaj,   {535}},
    {ma,     536, Dodaj,   {537}},
    {ma,     538, Dodaj,   {539}},
    {ma,     540, Dodaj,   {541}},
    {ma,     542, Dodaj,   {543}},
    {ma,     544, Dodaj,   {545}},
    {ma,     546, Dodaj,   {547}},
    {ma,     548, Dodaj,   {549}},
    {ma,     550, Dodaj,   {551}},
    {ma,     552, Dodaj,   {553}},
    {ma,     554, Dodaj,   {555}},
    {ma,     556, Dodaj,   {557}},
    {ma,     558, Dodaj,   {559}},
    {ma,     560, Dodaj,   {561}},
    {ma,     562, Dodaj,   {563}},
    {ma,     564, Dodaj,   {565}},
    {ma,     566, Dodaj,   {567}},
    {ma,     568, Dodaj,   {569}},
    {ma,     570, Dodaj,   {571}},
    {ma,     516, Dodaj,   {517}},
    {ma,     518, Dodaj,   {519}},
    {ma,     520, Dodaj,   {521}},
    {ma,     573, Dodaj,   {574}},
    // Tabs of the shop panels, KSeF
    {ma,     622, Dodaj,   {{623, 625}}},
    {ma,     626, Dodaj,   {{627, 631}, 639, 643}},
    {brak,   639, Usun,    {643}},
    {ma,     632, Dodaj,   {{633, 638}}},
};
// clang-format on

bool CzySaUprawnieniaPozaKasowymi(const TSLVUprawnienia& zbior)
{
    for (int i = 0; i < liczbaUprawnien; ++i)
        if (zbior.Contains(TSLVUprawnienie{i}) && !CzyToJestUprawnienieKasowe(TSLVUprawnienie{i}))
            return true;
    return false;
}

}    // namespace

TSLVUprawnienia slvdb::LogiczniePoprawUprawnienia(TSLVUprawnienia& zbior, const TSLVUprawnienia* poprzedni)
{
    if (CzySaUprawnieniaPozaKasowymi(zbior))
        zbior << uprawnienieLogowanie;
    TPoprawka poprawka{zbior, poprzedni, {}};
    for (const TRegula& regula : reguly)
        if (regula.warunek == zawsze || (regula.warunek == ma) == poprawka.Ma(regula.rodzaj))
            regula.skutek(poprawka, regula);
    return poprawka.rozstrzygniete;
}
