#include "kroki_danych.h"
#include "ustawienia_w_bazie.h"
#include "zapytanie.h"

// From one account for all users to settings of their own. The password is copied inside the database, since a
// statement that fails is written to the connection log.
void slvdb::RozdzielKonfiguracjeEmailNaUzytkownikow(TSLVBazaDanych& baza)
{
    constexpr TUstawienie login = {"KonfigEmail", "Login"}, haslo = {"KonfigEmail", "Haslo"},
                          host = {"KonfigEmail", "Host"}, port = {"KonfigEmail", "Port"},
                          uwierzytelnienia = {"KonfigEmail", "Uwierzytelnienia"}, tls = {"KonfigEmail", "TLS"};
    const KodSQL klucze{"('Login', 'Haslo', 'Host', 'Port', 'Uwierzytelnienia', 'TLS')"};

    TZapytanie uzytkownicy(baza, "select UzId from Uzytkownik order by UzId");
    TZapytanie zapisane(
        baza,
        "select ParNazwa from Konfig where ParGrupa = 'KonfigEmail' and ParNazwa in {0} and ParWartosc is not null",
        {klucze});
    if (uzytkownicy.GetEnd() || zapisane.GetEnd())
        return;

    // The common group becomes the pattern: all six settings and no other.
    WykonajSQL(baza, "delete from Konfig where ParGrupa = 'KonfigEmail' and ParNazwa not in {0}", {klucze});
    for (const TUstawienie& tekst : {login, haslo, host})
        if (!OdczytajUstawienie(baza, tekst))
            ZapiszUstawienie(baza, tekst, "");
    for (const TUstawienie& liczba : {port, tls})
        ZapiszUstawienie(baza, liczba, ToText(OdczytajLiczbe(baza, liczba, 0)));
    const int dawne = OdczytajLiczbe(baza, uwierzytelnienia, 0);    // 0 and 1 have changed places since
    ZapiszUstawienie(baza, uwierzytelnienia, ToText(dawne == 0 || dawne == 1 ? 1 - dawne : dawne));

    for (; !uzytkownicy.GetEnd(); uzytkownicy.Next()) {
        const int uzId = uzytkownicy.GetFields(0)->GetAsInteger();
        WykonajSQL(baza, "delete from Konfig where ParGrupa = 'KonfigEmail_UsId_{0}'", {uzId});
        WykonajSQL(baza, R"(
            insert into Konfig (ParGrupa, ParNazwa, ParWartosc)
            select 'KonfigEmail_UsId_{0}', ParNazwa, max(ParWartosc)
            from Konfig
            where ParGrupa = 'KonfigEmail'
            group by ParNazwa)",
                   {uzId});
        WykonajSQL(baza, R"(
            insert into Konfig (ParGrupa, ParNazwa, ParWartosc)
            select 'EmailPodpis_UsId_{0}', ParNazwa, ParWartosc
            from Konfig
            where ParGrupa = 'EmailPodpis')",
                   {uzId});
    }
    baza.ExecSQL("delete from Konfig where ParGrupa in ('KonfigEmail', 'EmailPodpis')");
}
