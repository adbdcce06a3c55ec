#include "USLVHAS.h"

#include <algorithm>

#include "tollib/TdesTools.h"
#include "tollib/TxTools.h"

namespace {

constexpr char wielkie[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr char male[] = "abcdefghijklmnopqrstuvwxyz";
constexpr char cyfry[] = "0123456789";

AnsiString BezPolskichLiter(const AnsiString& tekst) { return Trim(TxTools(tekst).NoPl()); }

TdesTools SzyfrKluczy(const AnsiString& klucz1, const AnsiString& klucz2)
{
    return {true, BezPolskichLiter(klucz1), BezPolskichLiter(klucz2)};
}

TdesTools Szyfr(const AnsiString& identyfikator, const AnsiString& klucz)
{
    return SzyfrKluczy(klucz, AnsiUpperCase(identyfikator));
}

}    // namespace

int slvdb::NormalizujHaslo(AnsiString& haslo, bool wielkoscLiter, int maksDlugosc)
{
    haslo = BezPolskichLiter(haslo);
    if (!wielkoscLiter)
        haslo = AnsiUpperCase(haslo);
    haslo = Trim(haslo.Substring(0, std::max(maksDlugosc, 8)));

    const TxTools znaki(haslo);
    return znaki.ContainsAnyChar(wielkie) + znaki.ContainsAnyChar(male) + znaki.ContainsAnyChar(cyfry) +
           znaki.ContainsAnyOtherChar(AnsiString(wielkie) + male + cyfry) + (haslo.Length() >= 8);
}

AnsiString slvdb::ZaszyfrujHaslo(const AnsiString& identyfikator, AnsiString haslo, const AnsiString& klucz,
                                 bool wielkoscLiter, int maksDlugosc)
{
    NormalizujHaslo(haslo, wielkoscLiter, maksDlugosc);
    return Szyfr(identyfikator, klucz).EncryptToStr(haslo, false);
}

AnsiString slvdb::OdszyfrujHaslo(const AnsiString& identyfikator, const AnsiString& zakodowane, const AnsiString& klucz,
                                 bool& powodzenie)
{
    powodzenie = true;
    return Trim(Szyfr(identyfikator, klucz).DecryptFromStr(Trim(zakodowane), powodzenie));
}

AnsiString slvdb::ZaszyfrujTekst(const AnsiString& tekst, const AnsiString& klucz1, const AnsiString& klucz2)
{
    return SzyfrKluczy(klucz1, klucz2).EncryptToStr(Trim(tekst), false);
}

AnsiString slvdb::OdszyfrujTekst(const AnsiString& zakodowany, const AnsiString& klucz1, const AnsiString& klucz2)
{
    bool powodzenie = true;
    const AnsiString tekst = Trim(SzyfrKluczy(klucz1, klucz2).DecryptFromStr(Trim(zakodowany), powodzenie));
    return powodzenie ? tekst : "";
}

AnsiString slvdb::WyliczHaslo(const AnsiString& dane, const AnsiString& klucz1, const AnsiString& klucz2)
{
    TxTools zakodowane(SzyfrKluczy(klucz1, klucz2).EncryptToStr(AnsiUpperCase(BezPolskichLiter(dane)), false));
    zakodowane.PadRight('0', 48);

    const AnsiString cyfryDanych = zakodowane.GetText();
    AnsiString haslo;
    for (int litera = 0; litera < 8; litera++) {
        int liczba = 0;
        for (int i = litera; i < cyfryDanych.Length(); i += 8)    // every digit counts for one letter
            liczba = (liczba * 10 + cyfryDanych[i] - '0') % 26;
        haslo += AnsiString(wielkie).Substring(liczba, 1);
    }
    return haslo;
}
