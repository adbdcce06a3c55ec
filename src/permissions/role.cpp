#include "USLVUpr.h"

#include <algorithm>
#include <iterator>

namespace {

struct TRola {
    TSLVUprawnienie mniejZnaczacy, bardziejZnaczacy;
};
constexpr TRola kasjer = {TSLVUprawnienie{58}, TSLVUprawnienie{59}};
constexpr TRola uzytkownik = {TSLVUprawnienie{72}, TSLVUprawnienie{73}};

int Dekoduj(const TSLVUprawnienia& zbior, const TRola& rola)
{
    return 1 + zbior.Contains(rola.mniejZnaczacy) + 2 * zbior.Contains(rola.bardziejZnaczacy);
}

void Zakoduj(TSLVUprawnienia& zbior, const TRola& rola, int numer)
{
    const int bity = std::clamp(numer, 1, 4) - 1;
    zbior >> rola.mniejZnaczacy >> rola.bardziejZnaczacy;
    if (bity & 1)
        zbior << rola.mniejZnaczacy;
    if (bity & 2)
        zbior << rola.bardziejZnaczacy;
}

constexpr int kasowe[] = {57, 58, 59, 265, 449};
constexpr int dodawanieOsob[] = {15, 81, 82, 83, 84, 86, 278};
constexpr TSLVUprawnienie dodawanieSklepow = TSLVUprawnienie{85};

}    // namespace

int slvdb::DekodujRoleKasjeraZUprawnien(TSLVUprawnienia zbior) { return Dekoduj(zbior, kasjer); }
void slvdb::ZakodujRoleKasjeraDoUprawnien(TSLVUprawnienia& zbior, int rola) { Zakoduj(zbior, kasjer, rola); }
int slvdb::DekodujRoleUzytkownikaZUprawnien(TSLVUprawnienia zbior) { return Dekoduj(zbior, uzytkownik); }
void slvdb::ZakodujRoleUzytkownikaDoUprawnien(TSLVUprawnienia& zbior, int rola) { Zakoduj(zbior, uzytkownik, rola); }

bool slvdb::CzyToJestUprawnienieKasowe(TSLVUprawnienie rodzaj)
{
    return std::find(std::begin(kasowe), std::end(kasowe), rodzaj) != std::end(kasowe);
}

bool slvdb::CzySaUprawnieniaDoDodawaniaPotencjalnieFirmy(const TSLVUprawnienia& zbior)
{
    return CzySaUprawnieniaDoDodawaniaPotencjalnieOsoby(zbior) || zbior.Contains(dodawanieSklepow);
}

bool slvdb::CzySaUprawnieniaDoDodawaniaPotencjalnieOsoby(const TSLVUprawnienia& zbior)
{
    return std::any_of(std::begin(dodawanieOsob), std::end(dodawanieOsob),
                       [&](int rodzaj) { return zbior.Contains(TSLVUprawnienie{rodzaj}); });
}
