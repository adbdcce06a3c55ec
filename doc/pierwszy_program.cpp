// Connects by the saved connection named on the command line, makes milk dearer and shows the dearest goods.
#include <iostream>

#include "tollib/TMConfig.h"
#include "transakcja.h"
#include "zapytanie.h"

int main(int, char** argv)
{
    TSLVBazaDanych baza(32, "7.9.1.0", 0);    // type and version of this program, all processors
    TMConfig parametry;
    TSLVBazaDanych::WczytajParametryPolaczenia(&parametry, argv[1]);
    baza.DostosujDoParametrowPolaczenia(&parametry, argv[1]);
    baza.WewnPolacz();

    TTransakcja transakcja(baza);
    baza.ExecSQL("update Towar set CenaDet = CenaDet + 100 where Nazwa like 'mleko%'");
    transakcja.Koniec();

    for (TZapytanie towary(baza, "select top 3 Nazwa from Towar order by CenaDet desc, TowId"); !towary.GetEnd();
         towary.Next())
        std::cout << towary.FieldByName("Nazwa")->GetAsString().Utf8() << '\n';
    return 0;
}
