#include "ustawienia_w_bazie.h"

#include "zapytanie.h"

std::optional<AnsiString> slvdb::OdczytajUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie)
{
    TZapytanie zapytanie(baza, "select ParWartosc from Konfig where ParGrupa = {0} and ParNazwa = {1}",
                         {ustawienie.grupa, ustawienie.nazwa});
    if (zapytanie.GetEnd())
        return std::nullopt;
    return zapytanie.GetFields(0)->GetAsString();
}

int slvdb::OdczytajLiczbe(TSLVBazaDanych& baza, const TUstawienie& ustawienie, int domyslna)
{
    return ToInt(OdczytajUstawienie(baza, ustawienie).value_or(""), domyslna);
}

void slvdb::ZapiszUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie, const AnsiString& wartosc)
{
    UsunUstawienie(baza, ustawienie);
    DodajUstawienie(baza, ustawienie, wartosc);
}

void slvdb::DodajUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie, const AnsiString& wartosc)
{
    WykonajSQL(baza, "insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ({0}, {1}, {2})",
               {ustawienie.grupa, ustawienie.nazwa, wartosc});
}

void slvdb::ZmienUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie, const AnsiString& wartosc)
{
    WykonajSQL(baza, "update Konfig set ParWartosc = {2} where ParGrupa = {0} and ParNazwa = {1}",
               {ustawienie.grupa, ustawienie.nazwa, wartosc});
}

void slvdb::UsunUstawienie(TSLVBazaDanych& baza, const TUstawienie& ustawienie)
{
    WykonajSQL(baza, "delete from Konfig where ParGrupa = {0} and ParNazwa = {1}",
               {ustawienie.grupa, ustawienie.nazwa});
}

void slvdb::KopiujUstawienia(TSLVBazaDanych& baza, std::initializer_list<TKopiaUstawienia> kopie)
{
    for (const TKopiaUstawienia& kopia : kopie)
        WykonajSQL(baza, R"(
            insert into Konfig (ParGrupa, ParNazwa, ParWartosc)
            select {2}, {3}, K.ParWartosc
            from Konfig K
            where K.ParGrupa = {0} and K.ParNazwa = {1}
              and not exists (select N.ParNazwa from Konfig N where N.ParGrupa = {2} and N.ParNazwa = {3}))",
                   {kopia.skad.grupa, kopia.skad.nazwa, kopia.dokad.grupa, kopia.dokad.nazwa});
}
