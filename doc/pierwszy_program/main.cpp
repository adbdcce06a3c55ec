#include <iostream>

#include "transakcja.h"
#include "zapytanie.h"

int main(int ile, char** slowa)
try {
    TSLVBazaDanych baza(typOdczytDanych, "7.9.1.0", 0);    // one that upgrades nothing; its version; all processors
    baza.PolaczBezOkna(ile > 1 ? slowa[1] : "Sklep", "ADMIN", true);

    TTransakcja transakcja(baza);    // undone unless Koniec is reached
    // The stamp tells other workstations, whose goods lists else keep the old price.
    WykonajSQL(baza, "update Towar set CenaDet = {0}, Zmiana = getdate() where Nazwa = {1}", {"3.49", "Mleko 2% 1 l"});
    transakcja.Koniec();

    for (TZapytanie mleko(baza, "select Nazwa, CenaDet from Towar where Nazwa like {0} order by Nazwa", {"mleko%"});
         !mleko.GetEnd(); mleko.Next())
        std::cout << mleko.FieldByName("Nazwa")->GetAsString().Utf8() << ": "
                  << mleko.FieldByName("CenaDet")->GetAsString().Utf8() << " zł\n";
    return 0;
} catch (const Exception& blad) {
    EMException::ShowExceptionNow(&blad);    // code, message and causes, on the error stream
    return 1;
}
