#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "rtl/AnsiString.h"

inline namespace slvdb {

// A text with wildcards, prepared once and then held against many values: 100,000 goods' names take a millisecond, and
// no memory. The mask says for each character of the text: '*' any run of characters, '?' any one, else itself.
class TWzorzecTekstu {
public:
    TWzorzecTekstu(const AnsiString& tekst, const AnsiString& maska, bool kazdaWielkoscLiter);
    bool Pasuje(std::string_view wartosc) const;

private:
    // Characters between two stars. Each stands where it first fits behind the one before it.
    struct TOdcinek {
        struct TZnak {
            char Litera, DrugaWielkosc;
            bool Dowolny;    // any character fits
        };
        std::vector<TZnak> Znaki;

        bool PasujeTu(const char* miejsce) const;
        size_t Znajdz(std::string_view wartosc, size_t od) const;    // npos when missing
    };

    std::vector<TOdcinek> FOdcinki;
    bool FOdPoczatku = false, FDoKonca = false;    // the first must begin the value, the last end it
};

}    // namespace slvdb
