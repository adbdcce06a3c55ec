#include "kolumny_listy.h"

#include <algorithm>

namespace {

constexpr TKolumnaListy Pole(TPoleTowaru pole) { return {polaTowaru[pole].Nazwa, polaTowaru[pole].Typ, zPola, pole}; }

struct TWybieranaKolumna {
    TKolumnaListy Kolumna;
    int Zada[4] = {-1, -1, -1, -1};    // any of these brings it; none: every list has it

    constexpr TWybieranaKolumna(TKolumnaListy kolumna, std::initializer_list<int> zada) : Kolumna(kolumna)
    {
        std::copy(zada.begin(), zada.end(), Zada);
    }
};

// clang-format off
constexpr TWybieranaKolumna kolumny[] = {
    {Pole(poleTowId),                         {}},
    {Pole(poleAsId),                          {}},
    {Pole(poleArtId),                         {}},
    {Pole(poleJMId),                          {}},
    {Pole(poleJMIdCenyJednostkowej),          {}},
    {Pole(poleNazwa),                         {}},
    {Pole(poleKod),                           {}},
    {Pole(poleTypTowaru),                     {}},
    {Pole(poleSledzPartii),                   {}},
    {Pole(poleObslugaPartii),                 {}},
    {Pole(poleStawka),                        {}},
    {Pole(poleAktywny),                       {}},
    {Pole(polePoziomCen),                     {}},
    {Pole(poleStareCeny),                     {}},
    {Pole(poleKrajIdPochodzenia),             {}},
    {Pole(poleSkrot),                         {kolumnaSkrot}},
    {Pole(poleIndeks1),                       {kolumnaIndeks1}},
    {Pole(poleIndeks2),                       {kolumnaIndeks2}},
    {Pole(poleCKU),                           {kolumnaCKU}},
    {Pole(poleMarza),                         {kolumnaMarza}},
    {Pole(poleHurtRabat),                     {kolumnaHurtRabat}},
    {Pole(poleNocNarzut),                     {kolumnaNocNarzut}},
    {Pole(poleOpcjaMarzy),                    {kolumnaMarza, kolumnaHurtRabat, kolumnaNocNarzut}},
    {Pole(poleOpcjaRabatu),                   {kolumnaHurtRabat}},
    {Pole(poleOpcjaNarzutu),                  {kolumnaNocNarzut}},
    {Pole(poleMarzaEf),                       {kolumnaMarzaEf}},
    {Pole(poleHurtRabatEf),                   {kolumnaHurtRabatEf}},
    {Pole(poleNocNarzutEf),                   {kolumnaNocNarzutEf}},
    {Pole(poleCenaEw),                        {kolumnaCenaEw, kolumnaMarzaEf, kolumnaHurtRabatEf, kolumnaNocNarzutEf}},
    {Pole(poleCenaDet),                       {kolumnaCenaDet, kolumnaMarzaEf, kolumnaHurtRabatEf, kolumnaNocNarzutEf}},
    {Pole(poleCenaHurt),                      {kolumnaCenaHurt, kolumnaHurtRabatEf}},
    {Pole(poleCenaNoc),                       {kolumnaCenaNoc, kolumnaNocNarzutEf}},
    {Pole(poleCenaDod),                       {kolumnaCenaDod}},
    {Pole(poleMinCenaSp),                     {kolumnaMinCenaSp}},
    {Pole(poleZmiana),                        {kolumnaZmiana}},
    {Pole(poleIlosc),                         {kolumnaIlosc}},
    {Pole(poleIloscZBlokada),                 {kolumnaIloscZBlokada}},
    {{"JM", ftText, zeSlownika, slownikJM}, {kolumnaJM}},
    {{"Precyzja", ftInteger, zeSlownika, slownikJM}, {kolumnaJM}},
    {{"JMCenyJednostkowej", ftText, zeSlownika, slownikJMCenyJednostkowej}, {kolumnaJMCenyJednostkowej}},
    {Pole(polePrefPLU),                       {kolumnaPrefPLU}},
    {Pole(poleIleKodowDod),                   {kolumnaIleKodowDod}},
    {{"Kategoria", ftText, zeSlownika, slownikKategoria}, {kolumnaKategoria}},
    {{"Asortyment", ftText, zeSlownika, slownikAsort}, {kolumnaAsortyment}},
    {Pole(poleOpis1),                         {kolumnaOpis1}},
    {Pole(poleOpis2),                         {kolumnaOpis2}},
    {Pole(poleOpis3),                         {kolumnaOpis3}},
    {Pole(poleOpis4),                         {kolumnaOpis4}},
    {Pole(poleNazwaProducenta),               {kolumnaNazwaProducenta}},
    {Pole(poleNazwaProducentaSkrot),          {kolumnaNazwaProducentaSkrot}},
    {Pole(poleArtNazwa),                      {kolumnaArtNazwa}},
    {{"DodRabatNaKasach", ftExtended, zRabatow, 1},{kolumnaDodRabatNaKasach}},
    {{"MinRabatZReki", ftExtended, zRabatow, 2},{kolumnaRabatZReki}},
    {{"MaxRabatZReki", ftExtended, zRabatow, 3},{kolumnaRabatZReki}},
    {Pole(poleNrDrukarki),                    {kolumnaNrDrukarki}},
    {Pole(poleUkrycNaKasie),                  {kolumnaUkrycNaKasie}},
    {Pole(poleCenaOtwarta),                   {kolumnaCenaOtwarta}},
    {Pole(poleStatusZam),                     {kolumnaStatusZam}},
    {Pole(polePodlegaMPP),                    {kolumnaPodlegaMPP}},
    {Pole(poleTowarZMobilnegoMagazyniera),    {kolumnaTowarZMobilnegoMagazyniera}},
    {{"CzyNowosc", ftInteger, zNowosci, 0},   {kolumnaCzyNowosc}},
    {Pole(poleNowoscPrzez),                   {kolumnaCzyNowosc}},
    {Pole(poleIleWCalosci),                   {kolumnaIleWCalosci}},
    {Pole(poleIleWZgrzewce),                  {kolumnaIleWZgrzewce}},
    {Pole(poleWysylacNaSklepInternetowy),     {kolumnaWysylacNaSklepInternetowy}},
    {Pole(poleAktywnyWSI),                    {kolumnaAktywnyWSI}},
    {Pole(poleNazwaWSI),                      {kolumnaNazwaWSI}},
    {{"WartParam1", ftInteger, zParametru, 0},{kolumnaWartParam1}},
    {{"WartParam2", ftInteger, zParametru, 1},{kolumnaWartParam2}},
    {{"WartParam3", ftInteger, zParametru, 2},{kolumnaWartParam3}},
    {{"WartParam4", ftInteger, zParametru, 3},{kolumnaWartParam4}},
    {{"WartParam5", ftInteger, zParametru, 4},{kolumnaWartParam5}},
    {Pole(poleBlokDostawcow),                 {kolumnaBlokDostawcow}},
    {Pole(poleBlokCenyZak),                   {kolumnaBlokCenyZak}},
    {Pole(poleBlokCenSp),                     {kolumnaBlokCenSp}},
    {Pole(poleBlokZmian),                     {kolumnaBlokZmian}},
    {Pole(poleKodCN),                         {kolumnaKodCN}},
    {Pole(poleGrupaGTU),                      {kolumnaGrupaGTU}},
    {Pole(poleAkcyzowy),                      {kolumnaAkcyzowy}},
    {{"Kraj", ftText, zeSlownika, slownikKraj}, {kolumnaKraj}},
    {Pole(poleKodSklepu),                     {kolumnaKodSklepu}},
    {Pole(poleZywnosc),                       {kolumnaZywnosc}},
    {Pole(poleStanWMagCentr),                 {kolumnaStanWMagCentr}},
    {Pole(poleStanMinWMagCentr),              {kolumnaStanMinWMagCentr}},
    {Pole(poleIloscZdjec),                    {kolumnaIloscZdjec}},
    {Pole(poleNajnizszeCenySp),               {kolumnaNajnizszeCenySp}},
    {Pole(poleLokalizacja),                   {kolumnaLokalizacja}},
};
// clang-format on

}    // namespace

std::vector<TKolumnaListy> slvdb::WybierzKolumny(const TSLVWarunkiListyTowarow& warunki)
{
    // What people search by, they also see.
    const bool filtrCeny = warunki.FiltryKontekstowe &&
                           TSLVFiltrKontekstowy::CzyJestFiltrowaniePoTakimPolu(warunki.FiltryKontekstowe, "CenaDet");
    std::vector<TKolumnaListy> wybrane;
    for (const auto& [kolumna, zada] : kolumny) {
        const bool zadana = zada[0] < 0 || std::ranges::any_of(zada, [&](int element) {
                                return element >= 0 && warunki.Kolumny[static_cast<size_t>(element)];
                            });
        const bool pole = kolumna.Zrodlo == zPola;
        if (zadana || (pole && kolumna.Ktore == poleCenaDet && filtrCeny) ||
            (pole && kolumna.Ktore == poleArtNazwa && warunki.GrupujPoArtykulach))
            wybrane.push_back(kolumna);
    }
    return wybrane;
}
