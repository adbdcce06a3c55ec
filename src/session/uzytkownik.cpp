#include "USLVDBEr.h"
#include "logowanie.h"
#include "zapytanie.h"

namespace {

int LiczbaAlbo(const TKMQuery& wiersz, const char* kolumna, int gdyBrakKolumny)
{
    const TMField* pole = wiersz.FindField(kolumna);
    return pole ? pole->GetAsInteger() : gdyBrakKolumny;
}

}    // namespace

void TSLVBazaDanych::OdswiezDaneUzytkownika(bool zmienJezyk)
{
    if (!GetPolaczenieAktywne())
        return;
    // A failure on the way leaves a user who may do nothing.
    Uzytkownik() = {.FUzId = FUzId,
                    .FIdentyfikatorUzytkownika = FIdentyfikatorUzytkownika,
                    .FNazwiskoUzytkownika = FNazwiskoUzytkownika,
                    .FKonfigRegTypZapisu = FKonfigRegTypZapisu,
                    .FNrKasjera = FNrKasjera};

    AnsiString jezyk;
    TZapytanie uzytkownik(*this, "select * from Uzytkownik where UzId = {0}{1}",
                          {FUzId, KodSQL{Aplikacja.wpuszczaNieaktywnych ? "" : " and Aktywny <> 0"}});
    if (!uzytkownik.GetEnd()) {
        FIdentyfikatorUzytkownika = Trim(uzytkownik.FieldByName("Identyfikator")->GetAsString());
        FNazwiskoUzytkownika = Trim(uzytkownik.FieldByName("Nazwisko")->GetAsString());
        FKonfigRegTypZapisu = LiczbaAlbo(uzytkownik, "KonfigRegTypZapisu", FKonfigRegTypZapisu);
        FNrKasjera = uzytkownik.FieldByName("NrKasjera")->GetAsInteger();
        FOpiekun = LiczbaAlbo(uzytkownik, "Opiekun", 0) != 0;
        FRola = LiczbaAlbo(uzytkownik, "Rola", 0);
        if (const TMField* pole = uzytkownik.FindField("Jezyk"))
            jezyk = Trim(pole->GetAsString());
    }

    WczytajUprawnieniaUzytkownika(FUprawnienia, -1, FUzId, false);
    WczytajDostepneUprawnieniaUzytkownika(FDostepneUprawnienia, FUzId);
    LogiczniePoprawUprawnienia(FUprawnienia, nullptr);
    if (FRola < 1)
        FRola = DekodujRoleUzytkownikaZUprawnien(FUprawnienia);
    WczytajPrzydzialUzytkownikaDoMagazynow(FMagazynyUzytkownika, -1, FUzId);
    WczytajSklepyOpiekuna(FSklepyOpiekuna, -1, FUzId);
    if (zmienJezyk)
        LangUse(jezyk);
}

AnsiString TSLVBazaDanych::ZakodowaneHasloBiezacegoUzytkownika() { return ZapisanyUzytkownik(*this).Haslo; }

AnsiString TSLVBazaDanych::KodKartyBiezacegoUzytkownika() { return ZapisanyUzytkownik(*this).KodKarty; }
