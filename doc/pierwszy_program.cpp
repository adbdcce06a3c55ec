// Connects by the saved connection named on the command line, changes a price and shows the five dearest goods.
#include <iostream>

#include "tollib/TMConfig.h"
#include "transakcja.h"
#include "zapytanie.h"

int main(int, char** argv)
{
    try {
        TSLVBazaDanych baza(32, "7.9.1.0", 0);
        TMConfig parametry;
        TSLVBazaDanych::WczytajParametryPolaczenia(&parametry, argv[1]);
        baza.DostosujDoParametrowPolaczenia(&parametry, argv[1]);
        baza.WewnPolacz();

        TTransakcja transakcja(baza);
        baza.ExecSQL("update Towar set CenaDet = CenaDet + 1 where Nazwa like 'mleko%'");
        transakcja.Koniec();

        for (TZapytanie towary(baza, "select top 5 Nazwa, CenaDet from Towar order by CenaDet desc"); !towary.GetEnd();
             towary.Next())
            std::cout << towary.FieldByName("Nazwa")->GetAsString().Utf8() << ' '
                      << towary.FieldByName("CenaDet")->GetAsFloat() << '\n';
    } catch (const Exception& blad) {
        std::cerr << blad.what() << '\n';
        return 1;
    }
}
