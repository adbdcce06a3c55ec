#include <climits>

#include "USLVDBEr.h"
#include "USlvSt73.h"
#include "silniki.h"
#include "teksty.h"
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

// PostgreSQL widens no column under a view or trigger of the shop's own. Its people can make it anew, we might miss
// part of it.
void SprawdzZalezne(TMOdbcLink& link, const TSilnik& silnik, const AnsiString& kolumna, const AnsiString& tabela)
{
    if (!silnik.zalezneOdKolumny)
        return;
    const AnsiString nazwy = TZapytanie(link, silnik.zalezneOdKolumny, {tabela, kolumna}).GetFields(0)->GetAsString();
    if (!nazwy.IsEmpty())
        throw ESLVDBError(bladUpgradeStruktury,
                          TekstBazy("ZalezneOdKolumny", "Nie można poszerzyć kolumny ") + tabela + "." + kolumna +
                              TekstBazy("ZalezneOdKolumny_00001", ", dopóki korzystają z niej obiekty: ") + nazwy +
                              TekstBazy("ZalezneOdKolumny_00002", ". Usuń je z bazy danych i spróbuj ponownie, a po "
                                                                  "aktualizacji utwórz je na nowo."),
                          nullptr);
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
    if (obecna.Rozmiar >= rozmiar)
        return;
    SprawdzZalezne(*link, silnik, kolumna, tabela);
    WykonajSQL(*link, silnik.zmianaSzerokosci,
               {KodSQL{tabela}, KodSQL{kolumna}, rozmiar, KodSQL{notNull ? "not null" : "null"}, KodSQL{obecna.Cechy}});
}
