#include "pola_filtrowane.h"

#include <algorithm>

#include "klucz_ustawien.h"
#include "tollib/TKMQuery.h"

namespace {

constexpr char ileWybranych[] = "SearchColCount", wybrane[] = "SearchCol", sortowana[] = "SearchSortedCol",
               poczatkowa[] = "StartingSequence";

// The user's, and of lists rather than of the installation.
TKluczUstawien KluczPol(const AnsiString& sciezka) { return {HKEY_CURRENT_USER, sciezka, false}; }

}    // namespace

int TSLVPolaFiltrowane::Znajdz(const AnsiString& nazwa) const
{
    const AnsiString szukana = TMField::ValidateName(nazwa);
    if (szukana.IsEmpty())
        return -1;
    const auto pole = std::find_if(FPola.begin(), FPola.end(),
                                   [&](const TPole& p) { return AnsiCompareText(p.Nazwa, szukana) == 0; });
    return pole == FPola.end() ? -1 : static_cast<int>(pole - FPola.begin());
}

const TSLVPolaFiltrowane::TPole& TSLVPolaFiltrowane::Dostepne(int i) const
{
    static const TPole zadne;
    return i < 0 || i >= GetIleDostepnych() ? zadne : FPola[static_cast<size_t>(i)];
}

const TSLVPolaFiltrowane::TPole& TSLVPolaFiltrowane::Wybrane(int i) const
{
    for (const TPole& pole : FPola)
        if (pole.Wybrane && i-- == 0)
            return pole;
    return Dostepne(-1);
}

void TSLVPolaFiltrowane::DodajDostepne(const AnsiString& nazwa, bool wybrane, const AnsiString& opis,
                                       const AnsiString& wSQL)
{
    const AnsiString poprawna = TMField::ValidateName(nazwa);
    if (poprawna.IsEmpty())
        return;
    int i = Znajdz(poprawna);
    if (i < 0) {
        i = GetIleDostepnych();
        FPola.push_back({.Nazwa = poprawna});
    }
    TPole& pole = FPola[static_cast<size_t>(i)];
    const auto lubNazwa = [&](const AnsiString& tekst) { return tekst.IsEmpty() ? poprawna : tekst; };
    pole.Opis = lubNazwa(Trim(opis));
    pole.WSQL = lubNazwa(Trim(wSQL));
    pole.Wybrane = wybrane;
}

void TSLVPolaFiltrowane::SetCzyDostepneJestWybrane(int i, bool wybrane)
{
    if (i >= 0 && i < GetIleDostepnych())
        FPola[static_cast<size_t>(i)].Wybrane = wybrane;
}

void TSLVPolaFiltrowane::Wyczysc()
{
    FPola.clear();
    FKolumnaSortowana = "";
}

int TSLVPolaFiltrowane::GetIleWybranych() const
{
    return static_cast<int>(std::count_if(FPola.begin(), FPola.end(), [](const TPole& pole) { return pole.Wybrane; }));
}

bool TSLVPolaFiltrowane::WybierzTakiePole(const AnsiString& nazwa, bool wybierz)
{
    const int i = Znajdz(nazwa);
    SetCzyDostepneJestWybrane(i, wybierz);
    return i >= 0;
}

AnsiString TSLVPolaFiltrowane::SpiszWybrane(bool opisy) const
{
    AnsiString spis;
    for (const TPole& pole : FPola)
        if (pole.Wybrane)
            spis += (spis.IsEmpty() ? "" : ", ") + (opisy ? pole.Opis : pole.Nazwa);
    return spis;
}

void TSLVPolaFiltrowane::WyczyscWybrane()
{
    for (TPole& pole : FPola)
        pole.Wybrane = false;
    FKolumnaSortowana = "";
}

void TSLVPolaFiltrowane::Kopiuj(const TSLVPolaFiltrowane* zrodlo, const TSLVPolaFiltrowane* wybor)
{
    const bool wgWyboru = wybor && wybor != zrodlo;
    const TSLVPolaFiltrowane wybrane = wgWyboru ? *wybor : TSLVPolaFiltrowane();    // before this set changes
    const auto wybraneTam = [&](const TPole& pole) { return wybrane.CzyTakiePoleJestWybrane(pole.Nazwa); };
    if (zrodlo) {
        FPola = zrodlo->FPola;
        FKolumnaSortowana = "";
    }
    if (wgWyboru && (!zrodlo || std::any_of(FPola.begin(), FPola.end(), wybraneTam)))
        for (TPole& pole : FPola)
            pole.Wybrane = wybraneTam(pole);
}

void TSLVPolaFiltrowane::UwzglednijKolumneSortowana(const AnsiString& nazwa)
{
    OduwzglednijKolumneSortowana();
    const int i = Znajdz(nazwa);
    if (i < 0 || GetCzyDostepneJestWybrane(i))
        return;
    SetCzyDostepneJestWybrane(i, true);
    FKolumnaSortowana = GetKolejneDostepne(i);
}

void TSLVPolaFiltrowane::OduwzglednijKolumneSortowana()
{
    WybierzTakiePole(FKolumnaSortowana, false);
    FKolumnaSortowana = "";
}

void TSLVPolaFiltrowane::ZapiszWybraneDoRejestru(const AnsiString& klucz, const bool* kolumnaSortowana,
                                                 const bool* sekwencjaPoczatkowa) const
{
    ZapiszWKluczu(KluczPol(klucz), [&](TSLVKonfigReg& k) {
        const int ile = GetIleWybranych();
        k.WriteInteger(ileWybranych, ile);
        for (int i = 0; i < ile; i++)
            k.WriteString(wybrane + ToText(i), GetKolejneWybrane(i));
        for (int i = ile; i < 2 * GetIleDostepnych(); i++)    // of an earlier, longer selection
            k.DeleteValue(wybrane + ToText(i));
        if (kolumnaSortowana)
            k.WriteInteger(sortowana, *kolumnaSortowana);
        if (sekwencjaPoczatkowa)
            k.WriteInteger(poczatkowa, *sekwencjaPoczatkowa);
    });
}

void TSLVPolaFiltrowane::OdczytajWybraneZRejestru(const AnsiString& klucz, bool* kolumnaSortowana,
                                                  bool* sekwencjaPoczatkowa)
{
    int ile = -1;
    bool opcjaSortowana = false, opcjaPoczatkowa = false;
    std::vector<AnsiString> nazwy(2 * FPola.size());
    std::vector<TPoleOdczytu> pola = {
        {ileWybranych, &ile}, {sortowana, &opcjaSortowana}, {poczatkowa, &opcjaPoczatkowa}};
    for (size_t i = 0; i < nazwy.size(); i++)
        pola.push_back({wybrane + ToText(static_cast<int>(i)), &nazwy[i]});
    if (!OdczytajPola(KluczPol(klucz), pola))
        return;
    if (ile >= 0)
        WyczyscWybrane();
    for (size_t i = 0; i < nazwy.size() && static_cast<int>(i) < ile; i++)
        WybierzTakiePole(nazwy[i], true);
    if (kolumnaSortowana)
        *kolumnaSortowana = opcjaSortowana;
    if (sekwencjaPoczatkowa)
        *sekwencjaPoczatkowa = opcjaPoczatkowa;
}

void TSLVPolaFiltrowane::WyczyscWybraneWRejestrze(const AnsiString& klucz) const
{
    const auto usun = [&](TSLVKonfigReg& k) {
        for (const char* nazwa : {ileWybranych, sortowana, poczatkowa})
            k.DeleteValue(nazwa);
        for (int i = 0; i < 2 * GetIleDostepnych(); i++)
            k.DeleteValue(wybrane + ToText(i));
    };
    ZapiszWKluczu(KluczPol(klucz), usun, false);
}
