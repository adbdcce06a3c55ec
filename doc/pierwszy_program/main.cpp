// Works in the shop whose saved connection the command line names: makes milk dearer and shows the dearest goods.
#include <iostream>

#include "transakcja.h"
#include "zapytanie.h"

int main(int ile, char** slowa)
try {
    TSLVBazaDanych baza(typOdczytDanych, "7.9.1.0", 0);    // kind and version of this program, all processors
    baza.PolaczBezOkna(ile > 1 ? slowa[1] : "Sklep", "ADMIN", true);

    TTransakcja transakcja(baza);    // undone unless Koniec is reached
    WykonajSQL(baza, "update Towar set CenaDet = CenaDet + {0} where Nazwa like {1}", {100, "mleko%"});
    transakcja.Koniec();

    for (TZapytanie towary(baza, "select top 3 Nazwa, CenaDet from Towar order by CenaDet desc, TowId");
         !towary.GetEnd(); towary.Next())
        std::cout << towary.FieldByName("Nazwa")->GetAsString().Utf8() << ": "
                  << towary.FieldByName("CenaDet")->GetAsString().Utf8() << '\n';
    return 0;
} catch (const Exception& blad) {
    EMException::ShowExceptionNow(&blad);    // code, message and causes, on the error stream
    return 1;
}
