#include <climits>

#include "USlvSt73.h"
#include "silniki.h"
#include "zapytanie.h"

int TStruktura::SprawdzRozmiarKolumnyVarchar(TMOdbcLink* link, TSLVRodzajBazyDanych rodzaj, const AnsiString& kolumna,
                                             const AnsiString& tabela)
{
    const TZapytanie rozmiar(
        *link, WstawDoSQL(ZnajdzSilnik(rodzaj)->szerokoscKolumny, {link->Literal(tabela), link->Literal(kolumna)}));
    if (rozmiar.GetEnd())
        return 0;
    const TMField* pole = rozmiar.FieldByName("Rozmiar");
    return pole->GetIsNull() || pole->GetAsInteger() < 0 ? INT_MAX : pole->GetAsInteger();
}

void TStruktura::ZmienRozmiarKolumnyVarchar(TMOdbcLink* link, TSLVRodzajBazyDanych rodzaj, const AnsiString& kolumna,
                                            const AnsiString& tabela, int rozmiar, bool notNull)
{
    if (SprawdzRozmiarKolumnyVarchar(link, rodzaj, kolumna, tabela) < rozmiar)
        link->ExecSQL(WstawDoSQL(ZnajdzSilnik(rodzaj)->zmianaSzerokosci,
                                 {tabela, kolumna, ToText(rozmiar), notNull ? "not null" : "null"}));
}
