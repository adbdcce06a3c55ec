#include "FSlvDBUZ.h"

#include <algorithm>

#include "USLVDB.h"
#include "klucz_ustawien.h"
#include "pola_ustawien.h"
#include "rtl/Exceptions.h"
#include "sterowanie_uslugami.h"
#include "tollib/TxTools.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"

static constexpr char bezNumeru[] = "0";

TFmSLVDBUstawieniaUslugiZamk::TFmSLVDBUstawieniaUslugiZamk(TSLVBazaDanych* baza)
    : TFmSLVDBUstawieniaUslugi(baza, uslugaZamykaniaDnia, 3000)
{
}

bool TFmSLVDBUstawieniaUslugiZamk::Pokaz(TSLVBazaDanych* baza)
{
    return New<TFmSLVDBUstawieniaUslugiZamk>(baza)->PokazWZapamietanymMiejscu("Okna\\UslugaZamykaniaDnia") == mrOk;
}

bool TSLVBazaDanych::KonfigurujUstawieniaUslugiZamykaniaDnia() { return TFmSLVDBUstawieniaUslugiZamk::Pokaz(this); }

void TFmSLVDBUstawieniaUslugiZamk::Design()
{
    TFmSLVDBUstawieniaUslugi::Design();
    OpiszOkno("SlvDB_FSlvDBUZ", "Konfiguracja połączenia z bazą dla usługi \"Zamykanie dnia\"", 770, 178);    // all buttons fit
    const auto napis = NowaKontrolka<TLabel>();
    DodajKontrolki({
        // clang-format off
        {"LblBaza",      napis,        {8, 32, 200, 16},   "Usługa łączy się z bazą:"},
        {"CbBaza",       CbBaza,       {216, 28, 281, 24}},
        {"LblUzytkownik", napis,       {8, 56, 200, 16},   "...jako użytkownik:",              "LblUzytkCaption"},
        {"EdUzytkownik", EdUzytkownik, {216, 52, 169, 24}},
        {"LblOdczekac1", napis,        {8, 82, 200, 16},   "Po uruchomieniu usługi odczekać",  "LblOdczeCaption"},
        {"MEdOdczekac",  MEdOdczekac,  {216, 80, 57, 24}},
        {"LblOdczekac2", napis,        {280, 82, 300, 16}, "sekund przed pierwszym łączeniem", "LblOdczeCaption_00001"},
        {"LblProby1",    napis,        {8, 106, 200, 16},  "Ponowne próby łączenia co",        "LblProbyCaption"},
        {"MEdProby",     MEdProby,     {216, 104, 57, 24}},
        {"LblProby2",    napis,        {280, 106, 300, 16}, "sekund po niepowodzeniu",         "LblProbyCaption_00001"},
        {"LblKontrola1", napis,        {8, 130, 200, 16},  "Kontrolne połączenie co",          "LblKontrCaption"},
        {"MEdKontrola",  MEdKontrola,  {216, 128, 57, 24}},
        {"LblKontrola2", napis,        {280, 130, 300, 16}, "minut",                           "LblKontrCaption_00001"},
        {"LblNrUslugi",  napis,        {8, 8, 200, 16},    "Numer usługi:",                    "LblNrUslCaption_00001"},
        {"EdNrUslugi",   EdNrUslugi,   {216, 4, 121, 24}},
        // clang-format on
    });
    DodajPrzyciskiUslugi("Zapis ustawień lokalnych dla tego stanowiska");

    int start, ponowienie, przerwa;
    TSLVBazaDanych::DomyslneUstawieniaUslugiZamykaniaDnia(start, ponowienie, przerwa);
    const auto zakres = [](int domyslna) { return TZakresLiczby{domyslna, 1, 999, true}; };
    DodajReguly({
        {EdNrUslugi, [this] { PrzyjmijNumer(); }, [this] { EdNrUslugi->SetText(FUsluga.NrUslugi); }},
        {CbBaza, [this] { PrzyjmijPolaczenie(); }, [this] { WybierzZListy(*CbBaza, FUsluga.NazwaPolaczenia); }},
        {EdUzytkownik,
         [this] {
             if (!FUsluga.NazwaPolaczenia.IsEmpty())
                 FUsluga.Uzytkownik = Trim(EdUzytkownik->GetText());
         },
         [this] { PokazTekst(*EdUzytkownik, FUsluga.Uzytkownik, !FUsluga.NazwaPolaczenia.IsEmpty()); }},
        PoleLiczby(*MEdOdczekac, FUsluga.SekundOdczekacStart, zakres(start)),
        PoleLiczby(*MEdProby, FUsluga.SekundOdczekacPoBledzie, zakres(ponowienie)),
        PoleLiczby(*MEdKontrola, FUsluga.MinutPrzerwy, zakres(przerwa)),
    });
}

void TFmSLVDBUstawieniaUslugiZamk::Construct()
{
    WypelnijListe(*CbBaza, Tekst("CbBazaItemsInsert", "<usługa nie używana>"));
    WczytajUslugi();
    OdswiezStatusUslugi();
}

// ---- The services of this workstation

static AnsiString NumerWUstawieniach(const AnsiString& numer) { return numer == bezNumeru ? AnsiString() : numer; }

// False when it isn't in use.
static bool Odczytaj(TSLVUslugaZamykaniaDnia& u)
{
    return TSLVBazaDanych::OdczytajUstawieniaUslugiZamykaniaDnia(u.NazwaPolaczenia, u.Uzytkownik, u.SekundOdczekacStart,
                                                                 u.SekundOdczekacPoBledzie, u.MinutPrzerwy,
                                                                 NumerWUstawieniach(u.NrUslugi));
}

std::vector<TSLVUslugaZamykaniaDnia> TFmSLVDBUstawieniaUslugiZamk::Zapisane()
{
    const TRegistrySnapshot stan;
    TStringList numery = WczytajListeUslug();
    numery.Insert(0, bezNumeru);
    std::vector<TSLVUslugaZamykaniaDnia> uslugi;
    for (const AnsiString& numer : numery)
        if (TSLVUslugaZamykaniaDnia usluga{.NrUslugi = numer}; !numer.IsEmpty() && Odczytaj(usluga))
            uslugi.push_back(usluga);
    return uslugi;
}

TStringList TFmSLVDBUstawieniaUslugiZamk::WczytajListeUslug()
{
    AnsiString zapisana;
    TSLVBazaDanych::OdczytajListeUslugZamykaniaDnia(zapisana);
    TStringList lista;
    lista.SetDelimiter(';');
    lista.SetDelimitedText(zapisana);
    lista.Sort();
    return lista;
}

void TFmSLVDBUstawieniaUslugiZamk::WczytajUslugi()
{
    FUslugi = Zapisane();
    FUsluga = {.NrUslugi = bezNumeru};
    Odczytaj(FUsluga);    // its times are a start for new ones
    if (const auto* usluga = Znajdz(&TSLVUslugaZamykaniaDnia::NazwaPolaczenia, FBazaDanych->FNazwaPolaczenia)) {
        FUsluga = *usluga;
        return;
    }
    FUsluga.NazwaPolaczenia = FUsluga.Uzytkownik = "";
    FUsluga.NrUslugi = NastepnyNumerUslugi();
}

// One above the highest; behind what is no number it puts a 1.
AnsiString TFmSLVDBUstawieniaUslugiZamk::NastepnyNumerUslugi()
{
    const TStringList lista = WczytajListeUslug();
    const auto wartosc = [](const AnsiString& numer) { return ToInt(numer, -1); };
    const auto ostatni = std::ranges::max_element(lista, {}, wartosc);
    if (ostatni == lista.end())
        return "1";
    return wartosc(*ostatni) >= 0 ? ToText(wartosc(*ostatni) + 1LL) : *ostatni + "1";
}

TSLVUslugaZamykaniaDnia* TFmSLVDBUstawieniaUslugiZamk::Znajdz(AnsiString TSLVUslugaZamykaniaDnia::*pole,
                                                              const AnsiString& tekst)
{
    const auto usluga =
        std::ranges::find_if(FUslugi, [&](const auto& u) { return AnsiCompareText(u.*pole, tekst) == 0; });
    return usluga != FUslugi.end() && !tekst.IsEmpty() ? &*usluga : nullptr;
}

void TFmSLVDBUstawieniaUslugiZamk::PokazUsluge(const TSLVUslugaZamykaniaDnia& usluga)
{
    FUsluga = usluga;
    DostosujWszystkieKontrolki();
    OdswiezStatusUslugi();
}

// ---- Number and connection

// What stands in the box as a number that may be used; the current one when it cannot.
AnsiString TFmSLVDBUstawieniaUslugiZamk::SprawdzonyNumer()
{
    TxTools numer(Trim(EdNrUslugi->GetText()));
    if (numer.GetText() == FUsluga.NrUslugi)
        return FUsluga.NrUslugi;
    if (numer.ContainsAnyOtherChar("0123456789")) {
        TxTools::MsgBox(Tekst("MDBDostosujTxToolsMsgBox_00002", "Proszę podać wyłącznie cyfry."),
                        Tekst("MDBDostosujTxToolsMsgBox_00003", "Uwaga"), MB_OK | MB_ICONEXCLAMATION);
        numer.DelAnyOtherChar("0123456789");
    }
    const AnsiString tekst = numer.GetText();
    const bool brak = tekst.IsEmpty() || (tekst == bezNumeru && !Znajdz(&TSLVUslugaZamykaniaDnia::NrUslugi, tekst));
    return brak ? FUsluga.NrUslugi : tekst;
}

void TFmSLVDBUstawieniaUslugiZamk::PrzyjmijNumer()
{
    const AnsiString numer = SprawdzonyNumer();
    if (numer == FUsluga.NrUslugi)
        return;
    TSLVUslugaZamykaniaDnia nowa = FUsluga;
    nowa.NrUslugi = numer;
    nowa.NazwaPolaczenia = nowa.Uzytkownik = "";
    const auto* zapisana = Znajdz(&TSLVUslugaZamykaniaDnia::NrUslugi, numer);
    PokazUsluge(zapisana ? *zapisana : nowa);
}

// A number that was typed just before saving gets the values that are shown, but only a new one: another service's
// values, or a corrected number, are to be seen first.
void TFmSLVDBUstawieniaUslugiZamk::AkceptujWszystkieKontrolki()
{
    const AnsiString wpisany = Trim(EdNrUslugi->GetText()), numer = SprawdzonyNumer();
    const bool inny = !(numer == FUsluga.NrUslugi);
    if (const auto* usluga = Znajdz(&TSLVUslugaZamykaniaDnia::NrUslugi, numer); usluga && inny) {
        PokazUsluge(*usluga);
        Abort();
    }
    FUsluga.NrUslugi = numer;
    if (inny)
        OdswiezStatusUslugi();
    if (!(numer == wpisany)) {
        DostosujKontrolke(EdNrUslugi);
        Abort();
    }
    TFmSLVDBUstawieniaUslugi::AkceptujWszystkieKontrolki();
}

void TFmSLVDBUstawieniaUslugiZamk::PrzyjmijPolaczenie()
{
    const AnsiString nazwa = WybranaZListy(*CbBaza);
    if (AnsiCompareText(nazwa, FUsluga.NazwaPolaczenia) == 0)
        return;
    if (const auto* usluga = Znajdz(&TSLVUslugaZamykaniaDnia::NazwaPolaczenia, nazwa))
        return PokazUsluge(*usluga);
    FUsluga.NazwaPolaczenia = nazwa;
    FUsluga.Uzytkownik = "";
    if (!nazwa.IsEmpty())
        FUsluga.NrUslugi = NastepnyNumerUslugi();
    DostosujKontrolke(EdNrUslugi);
    DostosujKontrolke(EdUzytkownik);
    OdswiezStatusUslugi();
}

// ---- Saved and carried out

// clang-format off
static constexpr struct {
    const char *brakUzytkownika, *niekompletna, *polaczenie, *zdefiniowane, *konfiguracja;
} kluczeZapisu[] = {
    {"MDBObsluzPrTxToolsMsgBox_00002", "MDBObsluzPrTxToolsMsgBox_00003", "TFmSLVDBObsluzPrstr_00006", "TFmSLVDBObsluzPrstr_00007", "ObsluzPrTxToolsMsgBoxstr_00003"},
    {"MsgBox",                         "MsgBox_00001",                   "TFmSLVDBObsluzPrstr_00004", "TFmSLVDBObsluzPrstr_00005", "ObsluzPrTxToolsMsgBoxstr_00002"},
};
// clang-format on

void TFmSLVDBUstawieniaUslugiZamk::SprawdzPrzedZapisem(bool wyjscie)
{
    const auto& klucze = kluczeZapisu[wyjscie];
    if (!FUsluga.NazwaPolaczenia.IsEmpty() && FUsluga.Uzytkownik.IsEmpty()) {
        PokazKontrolke(EdUzytkownik);
        TxTools::MsgBox(Tekst(klucze.brakUzytkownika, "Nie wpisano nazwy użytkownika"),
                        Tekst(klucze.niekompletna, "Niekompletna konfiguracja"), MB_OK | MB_ICONEXCLAMATION);
        Abort();
    }
    const auto* inna = Znajdz(&TSLVUslugaZamykaniaDnia::NazwaPolaczenia, FUsluga.NazwaPolaczenia);
    if (inna && !Znajdz(&TSLVUslugaZamykaniaDnia::NrUslugi, FUsluga.NrUslugi)) {
        TxTools::MsgBox(Tekst(klucze.polaczenie, "Połączenie ") + FUsluga.NazwaPolaczenia +
                            Tekst(klucze.zdefiniowane, " jest już zdefiniowane dla uslugi o numerze ") + inna->NrUslugi,
                        Tekst(klucze.konfiguracja, "Konfiguracja"), MB_OK | MB_ICONEXCLAMATION);
        Abort();
    }
}

void TFmSLVDBUstawieniaUslugiZamk::Zapisz(bool wyjscie)
{
    do {
        UwzglednijInneProgramy();
        SprawdzPrzedZapisem(wyjscie);
        TSLVBazaDanych::TestPrzedZapisemLocalMachine(true);
    } while (!ZapiszGdyBezZmian());
}

// Another program may have set up services since this window opened. When one of them has got this one's number, this
// one takes the next; a service that is only to be taken out of use is shown as it is now.
void TFmSLVDBUstawieniaUslugiZamk::UwzglednijInneProgramy()
{
    const auto polaczenie = [this] {
        const auto* usluga = Znajdz(&TSLVUslugaZamykaniaDnia::NrUslugi, FUsluga.NrUslugi);
        return usluga ? usluga->NazwaPolaczenia : AnsiString();
    };
    const AnsiString znane = polaczenie();
    FUslugi = Zapisane();
    const AnsiString obecne = polaczenie();
    if (obecne.IsEmpty() || AnsiCompareText(obecne, znane) == 0)
        return;
    if (FUsluga.NazwaPolaczenia.IsEmpty()) {
        PokazUsluge(*Znajdz(&TSLVUslugaZamykaniaDnia::NrUslugi, FUsluga.NrUslugi));
        Abort();
    }
    FUsluga.NrUslugi = NastepnyNumerUslugi();
    DostosujKontrolke(EdNrUslugi);
    OdswiezStatusUslugi();
}

// False when other programs have changed a service meanwhile. They wait while this one looks and saves.
bool TFmSLVDBUstawieniaUslugiZamk::ZapiszGdyBezZmian()
{
    bool bezZmian = false;
    ZapiszWKluczu(KluczMaszyny("UslugaZamk"), [&](TSLVKonfigReg&) {
        bezZmian = Zapisane() == FUslugi;
        if (!bezZmian)
            return;
        const AnsiString numer = NumerWUstawieniach(FUsluga.NrUslugi);
        TSLVBazaDanych::ZapiszUstawieniaUslugiZamykaniaDnia(
            FUsluga.NazwaPolaczenia, FUsluga.Uzytkownik, FUsluga.SekundOdczekacStart, FUsluga.SekundOdczekacPoBledzie,
            FUsluga.MinutPrzerwy, numer);
        if (!numer.IsEmpty())
            DopiszDoListy(numer);
    });
    if (!bezZmian)
        return false;
    if (auto* zapisana = Znajdz(&TSLVUslugaZamykaniaDnia::NrUslugi, FUsluga.NrUslugi))
        *zapisana = FUsluga;
    else
        FUslugi.push_back(FUsluga);
    return true;
}

void TFmSLVDBUstawieniaUslugiZamk::DopiszDoListy(const AnsiString& numer)
{
    TStringList lista = WczytajListeUslug();
    if (lista.IndexOf(numer) >= 0)
        return;
    lista.Add(numer);
    lista.Sort();
    TSLVBazaDanych::ZapiszListeUslugZamykaniaDnia(lista.GetDelimitedText());
}

void TFmSLVDBUstawieniaUslugiZamk::WykonajPolecenie(const AnsiString& polecenie)
{
    if (Znajdz(&TSLVUslugaZamykaniaDnia::NrUslugi, FUsluga.NrUslugi))
        return TFmSLVDBUstawieniaUslugi::WykonajPolecenie(polecenie);
    TxTools::MsgBox(Tekst("TFmSLVDBUruchomIstr_00002", "Konfiguracja usługi o numerze ") + FUsluga.NrUslugi +
                        Tekst("TFmSLVDBUruchomIstr_00003", " nie została zapisana"),
                    Tekst("omITxToolsMsgBoxstrc_str_00001", "Uwaga"), MB_OK | MB_ICONEXCLAMATION);
}
