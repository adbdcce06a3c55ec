#include <algorithm>
#include <tuple>

#include "USLVDB.h"
#include "USLVDBEr.h"
#include "klucz_ustawien.h"
#include "prawo_zapisu.h"
#include "rtl/Autostart.h"
#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "rtl/System.h"
#include "tollib/TdtTools.h"
#include "uslugi_rodziny.h"

namespace {

const char kluczAutostartu[] = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Run";

[[noreturn]] void BrakAdministratora()
{
    TPrawoZapisu::ZglosBrak(true);
    Abort();
}

void ZapiszPolaMaszyny(const AnsiString& podklucz, const std::vector<TPoleZapisu>& pola, bool utworz = true)
{
    TSLVBazaDanych::TestPrzedZapisemLocalMachine(true);
    ZapiszPola(KluczMaszyny(podklucz), pola, utworz);
}

bool OdczytajUsluge(const TUslugaRodziny& usluga, AnsiString& polaczenie, bool& autostart, int& sekundyPonowienia,
                    const TPoleOdczytu& wlasne)
{
    sekundyPonowienia = 60;
    const TRegistrySnapshot stan;
    OdczytajPola(KluczMaszyny(usluga.klucz), {{"Ponawianie", &sekundyPonowienia, 0, 999}, wlasne});
    return OdczytajPraceBezUslugi(usluga, polaczenie, autostart);
}

// Empty: the service does not start with the system.
AnsiString PolecenieAutostartu(const TUslugaRodziny& usluga, const AnsiString& polaczenie)
{
    const AnsiString folder = TSLVBazaDanych::WczytajSciezkeDoBinariow();
    if (Trim(polaczenie).IsEmpty() || Trim(folder).IsEmpty())
        return "";
    const AnsiString program = folder + usluga.program + ".exe";
    if (!Files::Exists(program))
        throw ESLVDBError(usluga.bladBrakuProgramu, "", nullptr);
    return program;
}

void ZapiszUsluge(const TUslugaRodziny& usluga, const AnsiString& polaczenie, bool autostart, int sekundyPonowienia,
                  const TPoleZapisu& wlasne)
{
    const TKluczUstawien klucz = {HKEY_LOCAL_MACHINE, kluczAutostartu};
    const AnsiString nowe = autostart ? PolecenieAutostartu(usluga, polaczenie) : "";
    TSLVBazaDanych::TestPrzedZapisemLocalMachine(true);
    const AnsiString obecne = OdczytajTekst(klucz, usluga.autostart).value_or("");
    bool zmiana = AnsiCompareText(nowe, obecne) != 0;
    if (zmiana && !Rights::IsAdministrator()) {
        if (nowe.IsEmpty() || obecne.IsEmpty())
            BrakAdministratora();
        zmiana = false;    // it goes on starting from the old folder
    }
    TRegistryTransaction zapis;
    ZapiszPola(KluczMaszyny(usluga.klucz),
               {{"Baza", Trim(polaczenie), true}, {"Ponawianie", sekundyPonowienia}, wlasne});
    // The desktop reads only its own entries, so the one of an older version's set-up is made up for, too.
    if (Rights::IsAdministrator())
        Autostart::Set(usluga.program, usluga.autostart, nowe);
    if (zmiana)
        ZapiszPola(klucz, {{usluga.autostart, nowe, true}});
    zapis.Commit();
}

AnsiString KluczUzytkownikow(const TUslugaRodziny& usluga) { return AnsiString(usluga.klucz) + "\\Uzytkownik"; }

AnsiString OdczytajUzytkownika(const TUslugaRodziny& usluga, const AnsiString& polaczenie)
{
    return OdczytajTekst(KluczMaszyny(KluczUzytkownikow(usluga)), Trim(polaczenie)).value_or("");
}

void ZapiszUzytkownika(const TUslugaRodziny& usluga, const AnsiString& polaczenie, const AnsiString& uzytkownik)
{
    if (!Trim(polaczenie).IsEmpty())
        ZapiszPolaMaszyny(KluczUzytkownikow(usluga), {{Trim(polaczenie), Trim(uzytkownik)}});
}

AnsiString KluczZamykaniaDnia(const AnsiString& numer)
{
    const AnsiString klucz = uslugaZamykaniaDnia.klucz;
    return Trim(numer).IsEmpty() ? klucz : klucz + "\\N_" + numer;
}

TDateTime PoraDnia(const AnsiString& tekst)
{
    try {
        TdtTools pora;
        pora.FromString(tekst, 4);
        return TimeOf(pora.Value());
    } catch (const EConvert&) {
        return 0;
    }
}

}    // namespace

bool slvdb::OdczytajPraceBezUslugi(const TUslugaRodziny& usluga, AnsiString& polaczenie, bool& autostart)
{
    polaczenie = "";
    autostart = false;
    if (!usluga.autostart)
        return false;
    const TRegistrySnapshot stan;
    OdczytajPola(KluczMaszyny(usluga.klucz), {{"Baza", &polaczenie}});
    autostart = !polaczenie.IsEmpty() && OdczytajTekst({HKEY_LOCAL_MACHINE, kluczAutostartu}, usluga.autostart);
    return !polaczenie.IsEmpty();
}

bool TSLVBazaDanych::OdczytajUstawieniaSerKas(AnsiString& polaczenie, bool& autostart, int& sekundyPonowienia,
                                              bool& kolejkowanie)
{
    kolejkowanie = true;
    return OdczytajUsluge(uslugaSerweraKasowego, polaczenie, autostart, sekundyPonowienia,
                          {"Kolejkowanie", &kolejkowanie});
}

void TSLVBazaDanych::ZapiszUstawieniaSerKas(const AnsiString& polaczenie, bool autostart, int sekundyPonowienia,
                                            bool kolejkowanie)
{
    ZapiszUsluge(uslugaSerweraKasowego, polaczenie, autostart, sekundyPonowienia, {"Kolejkowanie", kolejkowanie});
}

AnsiString TSLVBazaDanych::OdczytajUzytkownikaSerKas(const AnsiString& polaczenie)
{
    return OdczytajUzytkownika(uslugaSerweraKasowego, polaczenie);
}

void TSLVBazaDanych::ZapiszUzytkownikaSerKas(const AnsiString& polaczenie, const AnsiString& uzytkownik)
{
    ZapiszUzytkownika(uslugaSerweraKasowego, polaczenie, uzytkownik);
}

bool TSLVBazaDanych::OdczytajUstawieniaAgenta(AnsiString& polaczenie, bool& autostart, int& sekundyPonowienia,
                                              int& minutyPrzerwy)
{
    minutyPrzerwy = 0;
    return OdczytajUsluge(uslugaAgenta, polaczenie, autostart, sekundyPonowienia, {"Przerwa", &minutyPrzerwy, 0, 999});
}

void TSLVBazaDanych::ZapiszUstawieniaAgenta(const AnsiString& polaczenie, bool autostart, int sekundyPonowienia,
                                            int minutyPrzerwy)
{
    ZapiszUsluge(uslugaAgenta, polaczenie, autostart, sekundyPonowienia, {"Przerwa", minutyPrzerwy});
}

AnsiString TSLVBazaDanych::OdczytajUzytkownikaAgenta(const AnsiString& polaczenie)
{
    return OdczytajUzytkownika(uslugaAgenta, polaczenie);
}

void TSLVBazaDanych::ZapiszUzytkownikaAgenta(const AnsiString& polaczenie, const AnsiString& uzytkownik)
{
    ZapiszUzytkownika(uslugaAgenta, polaczenie, uzytkownik);
}

bool TSLVBazaDanych::DomyslneUstawieniaUslugiZamykaniaDnia(int& sekundyStartu, int& sekundyPonowienia,
                                                           int& minutyPrzerwy)
{
    sekundyStartu = 5;
    sekundyPonowienia = 5;
    minutyPrzerwy = 15;
    return PoprawUstawieniaUslugiZamykaniaDnia(sekundyStartu, sekundyPonowienia, minutyPrzerwy);
}

bool TSLVBazaDanych::PoprawUstawieniaUslugiZamykaniaDnia(int& sekundyStartu, int& sekundyPonowienia, int& minutyPrzerwy)
{
    bool poprawione = false;
    for (int* liczba : {&sekundyStartu, &sekundyPonowienia, &minutyPrzerwy}) {
        const int dozwolona = std::clamp(*liczba, 1, 999);
        poprawione |= dozwolona != *liczba;
        *liczba = dozwolona;
    }
    return poprawione;
}

bool TSLVBazaDanych::OdczytajUstawieniaUslugiZamykaniaDnia(AnsiString& polaczenie, AnsiString& uzytkownik,
                                                           int& sekundyStartu, int& sekundyPonowienia,
                                                           int& minutyPrzerwy, const AnsiString& numer)
{
    polaczenie = uzytkownik = "";
    DomyslneUstawieniaUslugiZamykaniaDnia(sekundyStartu, sekundyPonowienia, minutyPrzerwy);
    // clang-format off
    OdczytajPola(KluczMaszyny(KluczZamykaniaDnia(numer)), {
        {"NazwaPolaczenia",         &polaczenie},
        {"Uzytkownik",              &uzytkownik},
        {"SekundOdczekacStart",     &sekundyStartu},
        {"SekundOdczekacPoBledzie", &sekundyPonowienia},
        {"MinutPrzerwy",            &minutyPrzerwy},
    });
    // clang-format on
    PoprawUstawieniaUslugiZamykaniaDnia(sekundyStartu, sekundyPonowienia, minutyPrzerwy);
    return !polaczenie.IsEmpty() && !uzytkownik.IsEmpty();
}

void TSLVBazaDanych::ZapiszUstawieniaUslugiZamykaniaDnia(const AnsiString& polaczenie, const AnsiString& uzytkownik,
                                                         int sekundyStartu, int sekundyPonowienia, int minutyPrzerwy,
                                                         const AnsiString& numer)
{
    PoprawUstawieniaUslugiZamykaniaDnia(sekundyStartu, sekundyPonowienia, minutyPrzerwy);
    // clang-format off
    std::vector<TPoleZapisu> pola = {
        {"NazwaPolaczenia",         Trim(polaczenie)},
        {"Uzytkownik",              Trim(uzytkownik)},
        {"SekundOdczekacStart",     sekundyStartu},
        {"SekundOdczekacPoBledzie", sekundyPonowienia},
        {"MinutPrzerwy",            minutyPrzerwy},
    };
    // clang-format on
    if (!Trim(numer).IsEmpty())
        pola.push_back({"NrUslugi", Trim(numer)});
    ZapiszPolaMaszyny(KluczZamykaniaDnia(numer), pola);
}

void TSLVBazaDanych::OdczytajListeUslugZamykaniaDnia(AnsiString& lista)
{
    lista = OdczytajTekst(KluczMaszyny(uslugaZamykaniaDnia.klucz), "ListaUslug").value_or("");
}

void TSLVBazaDanych::ZapiszListeUslugZamykaniaDnia(const AnsiString& lista)
{
    ZapiszPolaMaszyny(uslugaZamykaniaDnia.klucz, {{"ListaUslug", Trim(lista)}});
}

bool TSLVBazaDanych::OdczytajUstawieniaUslugiREVU(AnsiString& polaczenie, AnsiString& uzytkownik, int& minutyStartu,
                                                  int& sekundyWymiany, int& poziomLogowania, AnsiString& bazaREVU,
                                                  AnsiString& uzytkownikREVU, AnsiString& hasloREVU,
                                                  AnsiString& typyPlatnosci, TDateTime& poraEksportu)
{
    polaczenie = typyPlatnosci = "";
    minutyStartu = 10;
    sekundyWymiany = 600;
    poziomLogowania = -1;
    AnsiString pora, chronioneHaslo;
    // clang-format off
    const bool jestKlucz = OdczytajPola(KluczMaszyny("ServiceREVU"), {
        {"Baza",                            &polaczenie},
        {"Uzytkownik",                      &uzytkownik},
        {"IleMinutOczekiwaniaPrzedStartem", &minutyStartu, 0, 2000},
        {"CoIleSekundWymianaDanych",        &sekundyWymiany, 0, 99999},
        {"PoziomLogowania",                 &poziomLogowania},
        {"BazaREVU",                        &bazaREVU},
        {"UzytkownikREVU",                  &uzytkownikREVU},
        {"HasloREVU",                       &chronioneHaslo},
        {"TypyPlatnosci",                   &typyPlatnosci},
        {"CzasEkspZam",                     &pora},
    });
    // clang-format on
    if (!chronioneHaslo.IsEmpty())
        hasloREVU = Trim(Secrets::Unprotect(chronioneHaslo));
    if (jestKlucz)
        poraEksportu = PoraDnia(pora);
    return !polaczenie.IsEmpty();
}

void TSLVBazaDanych::ZapiszUstawieniaUslugiREVU(const AnsiString& polaczenie, const AnsiString& uzytkownik,
                                                int minutyStartu, int sekundyWymiany, int poziomLogowania,
                                                const AnsiString& bazaREVU, const AnsiString& uzytkownikREVU,
                                                const AnsiString& hasloREVU, const AnsiString& typyPlatnosci,
                                                TDateTime poraEksportu)
{
    // clang-format off
    ZapiszPolaMaszyny("ServiceREVU", {
        {"Baza",                            Trim(polaczenie), true},
        {"Uzytkownik",                      Trim(uzytkownik), true},
        {"IleMinutOczekiwaniaPrzedStartem", minutyStartu},
        {"CoIleSekundWymianaDanych",        sekundyWymiany},
        {"PoziomLogowania",                 poziomLogowania},
        {"BazaREVU",                        Trim(bazaREVU), true},
        {"UzytkownikREVU",                  Trim(uzytkownikREVU), true},
        {"HasloREVU",                       Secrets::Protect(Trim(hasloREVU)), true},
        {"TypyPlatnosci",                   Trim(typyPlatnosci), true},
        {"CzasEkspZam",                     TdtTools(poraEksportu).ToString(4)},
    });
    // clang-format on
}

bool TSLVBazaDanych::OdczytajImportWszystkiegoUslugiREVU()
{
    int wszystko = 0;
    OdczytajPola(KluczMaszyny("ServiceREVU"), {{"ImportWszystkiego", &wszystko}});
    return wszystko == 1;
}

void TSLVBazaDanych::ZapiszImportWszystkiegoUslugiREVU(bool wszystko)
{
    TestPrzedZapisemLocalMachine(false);    // nobody sits in front of the service that calls this
    ZapiszPola(KluczMaszyny("ServiceREVU"), {{"ImportWszystkiego", wszystko}});
}

void TSLVBazaDanych::WczytajUstawieniaCzynnyPodatnik(const AnsiString& polaczenie, AnsiString& uzytkownik,
                                                     int& sekundyPonowienia, int& cyklicznaWeryfikacja,
                                                     int& importDanych, bool& kontaBankowe, int& priorytetAdresu,
                                                     bool& dataTylkoKontrahentow, bool& zmiana)
{
    // clang-format off
    OdczytajPola(KluczMaszyny("CzynnyPodatnik\\" + polaczenie), {
        {"Uzytkownik",           &uzytkownik},
        {"SekPonawiania",        &sekundyPonowienia},
        {"CyklicznaWeryfikacja", &cyklicznaWeryfikacja},
        {"ImpDanychKontr",       &importDanych},
        {"WeryfBankKonto",       &kontaBankowe},
        {"PrioDaneAdres",        &priorytetAdresu},
        {"AktDateZmTylkoKth",    &dataTylkoKontrahentow},
        {"Zmiana",               &zmiana},
    });
    // clang-format on
}

void TSLVBazaDanych::ZapiszUstawieniaCzynnyPodatnik(const AnsiString& polaczenie, const AnsiString& uzytkownik,
                                                    int sekundyPonowienia, int cyklicznaWeryfikacja, int importDanych,
                                                    bool kontaBankowe, int priorytetAdresu, bool dataTylkoKontrahentow,
                                                    bool oznaczZmiane)
{
    AnsiString obecnyUzytkownik;
    int ponowienie = 0, cykliczna = -1, import = 0, priorytet = 0;
    bool konta = false, data = false, zmiana = false;
    WczytajUstawieniaCzynnyPodatnik(polaczenie, obecnyUzytkownik, ponowienie, cykliczna, import, konta, priorytet, data,
                                    zmiana);
    if (std::tie(obecnyUzytkownik, ponowienie, cykliczna, import, konta, priorytet, data) ==
        std::tie(uzytkownik, sekundyPonowienia, cyklicznaWeryfikacja, importDanych, kontaBankowe, priorytetAdresu,
                 dataTylkoKontrahentow))
        return;

    TestPrzedZapisemLocalMachine(true);
    if (!Rights::IsAdministrator())
        BrakAdministratora();
    // clang-format off
    std::vector<TPoleZapisu> pola = {
        {"Uzytkownik",           uzytkownik},
        {"SekPonawiania",        sekundyPonowienia},
        {"CyklicznaWeryfikacja", cyklicznaWeryfikacja},
        {"ImpDanychKontr",       importDanych},
        {"WeryfBankKonto",       kontaBankowe},
        {"PrioDaneAdres",        priorytetAdresu},
        {"AktDateZmTylkoKth",    dataTylkoKontrahentow},
    };
    // clang-format on
    if (oznaczZmiane)
        pola.push_back({"Zmiana", 1});
    ZapiszPola(KluczMaszyny("CzynnyPodatnik\\" + polaczenie), pola);
}

AnsiString TSLVBazaDanych::OdczytajKatalogUrzadzen(const AnsiString& polaczenie)
{
    return OdczytajTekst(KluczMaszyny("Bazy\\" + Trim(polaczenie)), "KartotekaKas").value_or("c:\\SlvWin\\Kasy");
}

void TSLVBazaDanych::ZapiszKatalogUrzadzen(const AnsiString& polaczenie, const AnsiString& katalog)
{
    if (!Trim(polaczenie).IsEmpty())
        ZapiszPolaMaszyny("Bazy\\" + Trim(polaczenie), {{"KartotekaKas", Trim(katalog)}}, false);
}
