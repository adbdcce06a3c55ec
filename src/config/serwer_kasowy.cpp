#include "serwer_kasowy.h"

#include "ustawienia_uslugi.h"

bool TSLVKonfiguracjaSerKas::OdczytUstawienZRejestru(const AnsiString& polaczenie, AnsiString& uzytkownik,
                                                     int& ponawianie, bool& kolejkowanie, AnsiString& katalog)
{
    const TSLVKonfiguracjaSerKas domyslna;
    uzytkownik = domyslna.Uzytkownik;
    ponawianie = domyslna.Ponawianie;
    kolejkowanie = domyslna.Kolejkowanie;
    katalog = domyslna.Katalog;
    return OdczytajUstawieniaUslugi(uslugaSerweraKasowego, polaczenie,
                                    {{.Nazwa = "Uzytkownik", .Cel = &uzytkownik, .JakZapisany = true},
                                     {"Ponawianie", &ponawianie, 0, 999},
                                     {"Kolejkowanie", &kolejkowanie},
                                     {.Nazwa = "Katalog", .Cel = &katalog, .JakZapisany = true}});
}

void TSLVKonfiguracjaSerKas::ZapisUstawienDoRejestru(const AnsiString& polaczenie) const
{
    ZapiszUstawieniaUslugi(
        uslugaSerweraKasowego, polaczenie,
        {{"Uzytkownik", Uzytkownik}, {"Ponawianie", Ponawianie}, {"Kolejkowanie", Kolejkowanie}, {"Katalog", Katalog}});
}
