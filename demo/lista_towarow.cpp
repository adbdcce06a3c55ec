// Lists the goods that a search finds, by category. Its arguments: a saved connection and the search.
#include <iostream>

#include "USLVDB.h"
#include "USlvTRes.h"

int main(int, char** argv)
try {
    TSLVBazaDanych baza(typZaplecze, "7.9.131.139", 0);    // type and version of this program, all processors
    baza.PolaczBezOkna(argv[1], "ADMIN", false);
    TSLVBuforTowarow bufor(nullptr, &baza);
    bufor.WczytajWszystko({}, {}, nullptr);

    TList filtry;
    TSLVFiltrKontekstowy filtr;
    filtr.PolaTekstowe.DodajDostepne("Nazwa", true, "", "");
    filtr.FiltrowanieTekstu.UstawSekwencje(argv[2], false);
    filtry.Add(&filtr);

    TSLVWarunkiListyTowarow warunki;
    warunki.RodzajeTowarow.fill(true);
    warunki.PokazWlasne = warunki.PokazObce = warunki.Rosnaco = true;
    warunki.TylkoArtId = warunki.WarunekPodlegaMPP = warunki.WarunekMobilnegoMagazyniera = warunki.WarunekCenaOtwarta =
        warunki.WarunekZywnosc = -1;
    warunki.Kolumny.set(kolumnaKategoria).set(kolumnaCenaDet);
    warunki.FiltryKontekstowe = &filtry;
    warunki.SposobSortowania = sposobKategoria;

    TKMQuery lista;
    lista.SetLink(&bufor);
    lista.GetParams().Add("Warunki")->SetAsPointer(&warunki);
    for (lista.Open(); !lista.GetEnd(); lista.Next()) {
        for (const char* pole : {"Kategoria", "Nazwa", "Kod", "CenaDet"})
            std::cout << lista.FieldByName(pole)->GetAsString().Utf8() << "  ";
        std::cout << '\n';
    }
    return 0;
} catch (const Exception& blad) {
    EMException::ShowExceptionNow(&blad);
    return 1;
}
