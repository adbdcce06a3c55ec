#include "USLVRc.h"

#include <algorithm>

#include "klucz_ustawien.h"
#include "tollib/TMLgTools.h"

namespace {

struct TOpisElementu {
    const char *kod, *klucz, *nazwa;
    int najmniejsza, najwieksza;    // the smallest size is the default one
};
// clang-format off
constexpr TOpisElementu elementy[] = {
    {"SKAL", "NazwaElereturn_00005", "Czcionka podstawowa (skalowanie okien)",   13, 20},
    {"MMNU", "NazwaElereturn",       "Okno główne - menu programu",              13, 20},
    {"TBAR", "NazwaElereturn_00001", "Okno główne - przyciski paska narzędzi",   12, 20},
    {"ZANP", "NazwaElereturn_00002", "Zakładka narzędzi - przyciski",            11, 20},
    {"ZANS", "NazwaElereturn_00003", "Zakładka narzędzi - sekcje",               13, 40},
};
// clang-format on
static_assert(std::size(elementy) == liczbaElementowInterfejsu);

const TOpisElementu& Opis(TSLVElementInterfejsu element)
{
    static constexpr TOpisElementu nieznany = {"", "", "", 12, 12};
    return element >= 0 && element < liczbaElementowInterfejsu ? elementy[element] : nieznany;
}

AnsiString NazwaWartosci(const TSLVWlasnosciInterfejsu& pozycja)
{
    return KodElementuInterfejsu(pozycja.Element) + "_FontSize";
}

}    // namespace

AnsiString slvdb::NazwaElementuInterfejsu(TSLVElementInterfejsu element)
{
    return TMLgTools::GetString("SlvDB_USLVRc", Opis(element).klucz, 0, Opis(element).nazwa);
}

AnsiString slvdb::KodElementuInterfejsu(TSLVElementInterfejsu element) { return Opis(element).kod; }
int slvdb::DomyslnaWielkoscCzcionki(TSLVElementInterfejsu element) { return Opis(element).najmniejsza; }
int slvdb::MinimalnaWielkoscCzcionki(TSLVElementInterfejsu element) { return Opis(element).najmniejsza; }
int slvdb::MaksymalnaWielkoscCzcionki(TSLVElementInterfejsu element) { return Opis(element).najwieksza; }

TSLVWlasnosciInterfejsu::TSLVWlasnosciInterfejsu(TSLVElementInterfejsu element)
    : Element(element), WielkoscCzcionki(DomyslnaWielkoscCzcionki(element))
{
}

void TSLVWlasnosciInterfejsu::UstawWielkoscCzcionki(int wielkosc)
{
    WielkoscCzcionki = std::clamp(wielkosc, MinimalnaWielkoscCzcionki(Element), MaksymalnaWielkoscCzcionki(Element));
}

TSLVKonfiguracjaWlasnosciInterfejsu::TSLVKonfiguracjaWlasnosciInterfejsu()
{
    for (int i = 0; i < liczbaElementowInterfejsu; i++)
        Lista.emplace_back(TSLVElementInterfejsu(i));
}

TSLVWlasnosciInterfejsu* TSLVKonfiguracjaWlasnosciInterfejsu::Pozycja(int i)
{
    return i >= 0 && i < Ilosc() ? &Lista[static_cast<size_t>(i)] : nullptr;
}

TSLVWlasnosciInterfejsu* TSLVKonfiguracjaWlasnosciInterfejsu::Znajdz(TSLVElementInterfejsu element)
{
    return Pozycja(element);
}

void TSLVKonfiguracjaWlasnosciInterfejsu::UstawDomyslne()
{
    for (TSLVWlasnosciInterfejsu& pozycja : Lista)
        pozycja.UstawWielkoscCzcionki(DomyslnaWielkoscCzcionki(pozycja.Element));
}

void TSLVKonfiguracjaWlasnosciInterfejsu::KopiujRozmiary(const TSLVKonfiguracjaWlasnosciInterfejsu* zrodlo)
{
    for (size_t i = 0; i < Lista.size(); i++)
        Lista[i].UstawWielkoscCzcionki(zrodlo->Lista[i].WielkoscCzcionki);
}

void TSLVKonfiguracjaWlasnosciInterfejsu::WczytajRozmiaryCzcionekZRejestru()
{
    OdczytajZKlucza(KluczOkien("KonfiguracjaElementowInterfejsu"), [this](TSLVKonfigReg& klucz) {
        for (TSLVWlasnosciInterfejsu& pozycja : Lista)
            if (const AnsiString nazwa = NazwaWartosci(pozycja);
                klucz.ValueExists(nazwa) && klucz.GetDataType(nazwa) == rdInteger)
                pozycja.UstawWielkoscCzcionki(klucz.ReadInteger(nazwa));
    });
}

void TSLVKonfiguracjaWlasnosciInterfejsu::ZapiszRozmiaryCzcionekDoRejestru()
{
    ZapiszWKluczu(KluczOkien("KonfiguracjaElementowInterfejsu"), [this](TSLVKonfigReg& klucz) {
        for (const TSLVWlasnosciInterfejsu& pozycja : Lista) {
            klucz.DeleteValue(NazwaWartosci(pozycja));
            if (pozycja.WielkoscCzcionki != DomyslnaWielkoscCzcionki(pozycja.Element))
                klucz.WriteInteger(NazwaWartosci(pozycja), pozycja.WielkoscCzcionki);
        }
    });
}

// ---- The programs' own list

TSLVKonfiguracjaWlasnosciInterfejsu TSLVBazaDanych::FKonfiguracjaWlasnosciInterfejsu;

void TSLVBazaDanych::OdswiezKonfiguracjeElementowInterfejsu()
{
    FKonfiguracjaWlasnosciInterfejsu.WczytajRozmiaryCzcionekZRejestru();
}

TSLVWlasnosciInterfejsu* TSLVBazaDanych::KonfiguracjaElementuInterfejsu(TSLVElementInterfejsu element)
{
    return FKonfiguracjaWlasnosciInterfejsu.Znajdz(element);
}

bool TSLVBazaDanych::CzySkalowanieOkien(int& wielkosc, int& domyslna)
{
    wielkosc = KonfiguracjaElementuInterfejsu(elementCzcionkaPodstawowa)->WielkoscCzcionki;
    domyslna = DomyslnaWielkoscCzcionki(elementCzcionkaPodstawowa);
    return wielkosc != domyslna;
}

int TSLVBazaDanych::SkalujOdleglosc(int odleglosc)
{
    int wielkosc, domyslna;
    return CzySkalowanieOkien(wielkosc, domyslna) ? odleglosc * wielkosc / domyslna : odleglosc;
}
