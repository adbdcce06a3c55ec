#include <climits>

#include "USlvSt73.h"
#include "silniki.h"
#include "zapytanie.h"

namespace {

struct TSzerokosc {
    int Rozmiar = 0;
    AnsiString Cechy;    // what the column would lose: its default and the order of its letters
};

TSzerokosc Odczytaj(TMOdbcLink& link, const TSilnik& silnik, const AnsiString& kolumna, const AnsiString& tabela)
{
    const TZapytanie opis(link, silnik.szerokoscKolumny, {tabela, kolumna});
    if (opis.GetEnd())
        return {};
    const TMField *rozmiar = opis.FieldByName("Rozmiar"), *cechy = opis.FindField("Cechy");
    return {rozmiar->GetIsNull() || rozmiar->GetAsInteger() < 0 ? INT_MAX : rozmiar->GetAsInteger(),
            cechy ? cechy->GetAsString() : AnsiString()};
}

}    // namespace

int TStruktura::SprawdzRozmiarKolumnyVarchar(TMOdbcLink* link, TSLVRodzajBazyDanych rodzaj, const AnsiString& kolumna,
                                             const AnsiString& tabela)
{
    return Odczytaj(*link, *ZnajdzSilnik(rodzaj), kolumna, tabela).Rozmiar;
}

void TStruktura::ZmienRozmiarKolumnyVarchar(TMOdbcLink* link, TSLVRodzajBazyDanych rodzaj, const AnsiString& kolumna,
                                            const AnsiString& tabela, int rozmiar, bool notNull)
{
    const TSilnik& silnik = *ZnajdzSilnik(rodzaj);
    const TSzerokosc obecna = Odczytaj(*link, silnik, kolumna, tabela);
    if (obecna.Rozmiar < rozmiar)
        WykonajSQL(
            *link, silnik.zmianaSzerokosci,
            {KodSQL{tabela}, KodSQL{kolumna}, rozmiar, KodSQL{notNull ? "not null" : "null"}, KodSQL{obecna.Cechy}});
}
