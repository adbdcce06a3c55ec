#pragma once
#include "tollib/TMFile.h"

inline namespace slvdb {

// What a line of a script asks for. The numbers are those that TSLVSkrypt::ParsujLinie gives.
enum TSLVLiniaSkryptu {
    lsNieznana = 0,    // skipped, as a remark
    lsPusta = 1,
    lsOpis = 2,
    lsKopiuj = 3,
    lsPrzenies = 4,
    lsUsun = 5,
    lsWykonaj = 6,
    lsPolacz = 7,
    lsRozlacz = 8,
    lsPrzejdz = 9,
    lsSQLStart = 10,
    lsSQLStop = 11,
};

// Editors write UTF-8 or Windows-1250: each line is taken as what it is. False at the end of the file.
bool CzytajLinieSkryptu(TMFile& plik, AnsiString& linia);

// Does a line of SQL hold a word that changes data?
bool CzyZmieniaDane(const AnsiString& linia);

AnsiString NazwaPliku(const AnsiString& sciezka);    // without its folders

}    // namespace slvdb
