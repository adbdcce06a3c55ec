#include "obrazki.h"

#include <span>

#include "rtl/Exceptions.h"

namespace {
struct TPlikObrazka {
    const char* Sciezka;
    std::span<const unsigned char> Dane;
};
#include "pliki_obrazkow.inc"    // the table "pliki", which CMake makes of the folder
}    // namespace

TPicture slvdb::Obrazek(const AnsiString& folder, const AnsiString& nazwa)
{
    const AnsiString sciezka = folder + "/" + nazwa;
    for (const TPlikObrazka& plik : pliki)
        if (sciezka == plik.Sciezka)
            return TPicture::FromData(plik.Dane.data(), plik.Dane.size(), folder == "inne" ? 2 : 3);
    throw Exception(AnsiString("Nie ma obrazka ") + sciezka);
}

void slvdb::WczytajObrazki(TMPicList& lista, const char* folder, std::initializer_list<const char*> nazwy)
{
    for (const char* nazwa : nazwy)
        lista.Add(nazwa, Obrazek(folder, nazwa));
}
