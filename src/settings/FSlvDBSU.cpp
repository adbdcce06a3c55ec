#include "FSlvDBSU.h"

#include "USLVDB.h"
#include "pola_ustawien.h"
#include "sterowanie_uslugami.h"
#include "tollib/TxTools.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"

TFmSLVDBUstawieniaUslugiSerKas::TFmSLVDBUstawieniaUslugiSerKas(TSLVBazaDanych* baza)
    : TFmSLVDBUstawieniaUslugi(baza, uslugaSerweraKasowego, 3000)
{
}

bool TFmSLVDBUstawieniaUslugiSerKas::Pokaz(TSLVBazaDanych* baza)
{
    return New<TFmSLVDBUstawieniaUslugiSerKas>(baza)->PokazWZapamietanymMiejscu("Okna\\UslugaSerKas") == mrOk;
}

bool TSLVBazaDanych::PokazKonfiguracjeUslugiSerwerKasowy() { return TFmSLVDBUstawieniaUslugiSerKas::Pokaz(this); }

void TFmSLVDBUstawieniaUslugiSerKas::Design()
{
    TFmSLVDBUstawieniaUslugi::Design();
    OpiszOkno("", "Konfiguracja usługi \"Serwer Kasowy\"", 655, 193);
    const auto napis = NowaKontrolka<TLabel>();
    DodajKontrolki({
        // clang-format off
        {"LblBaza",          napis,          {8, 8, 150, 16},    "Usługa łączy się z bazą:"},
        {"CbBaza",           CbBaza,         {211, 4, 281, 24}},
        {"LblUzytkownik",    napis,          {8, 33, 150, 16},   "...jako użytkownik:"},
        {"EdUzytkownik",     EdUzytkownik,   {211, 29, 169, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
        {"LblAgPonawianie1", napis,          {8, 68, 230, 16},   "Ponawianie prób łączenia z bazą przez"},
        {"MEdPonawianie",    MEdPonawianie,  {240, 64, 57, 24}},
        {"LblAgPonawianie2", napis,          {300, 68, 330, 16}, "sekund po starcie Agenta lub po zakończeniu przerwy."},
        {"CbKolejkowanie",   CbKolejkowanie, {8, 90, 513, 17},
            "Kolejkowanie operacji (uniemożliwia równoległą komunikację z kilkoma urządzeniami)"},
        {"LblKatalog",       napis,          {8, 112, 150, 16},  "Katalog wymiany:"},
        {"EdKatalog",        EdKatalog,      {8, 134, 585, 24}},
        {"SbKatalog",        SbKatalog,      {594, 134, 25, 24}},
        // clang-format on
    });
    EdKatalog->OnExit = nullptr;    // taken only when the settings are saved
    SbKatalog->SetPictureName("Dots");
    SbKatalog->OnClick = [this](TObject*) { WskazKatalog(); };
    FoldDlg.Title = "Wskaż katalog roboczy urządzeń";
    DodajPrzyciskiUslugi("Zapisz i zamknij");

    const auto polaczenie = [this] { return CzyPolaczenie(); };
    DodajReguly({
        {CbBaza, [this] { PrzyjmijPolaczenie(); }, [this] { WybierzZListy(*CbBaza, FNazwaPolaczenia); }},
        {EdUzytkownik,
         [this] {
             if (CzyPolaczenie())
                 FKonfiguracja.Uzytkownik = Trim(EdUzytkownik->GetText());
         },
         [this] { PokazTekst(*EdUzytkownik, FKonfiguracja.Uzytkownik, CzyPolaczenie()); }},
        PoleLiczby(*MEdPonawianie, FKonfiguracja.Ponawianie, {.Domyslna = 60, .Od = 0, .Do = 999}, polaczenie),
        {CbKolejkowanie, [this] { FKonfiguracja.Kolejkowanie = CbKolejkowanie->GetChecked(); },
         [this] {
             CbKolejkowanie->SetChecked(FKonfiguracja.Kolejkowanie);
             CbKolejkowanie->SetEnabled(CzyPolaczenie());
         }},
        {EdKatalog,
         [this] {
             if (CzyPolaczenie())
                 FKonfiguracja.Katalog = EdKatalog->GetText();
         },
         [this] {
             PokazTekst(*EdKatalog, FKonfiguracja.Katalog, CzyPolaczenie());
             SbKatalog->SetEnabled(CzyPolaczenie());
         }},
    });
}

void TFmSLVDBUstawieniaUslugiSerKas::Construct()
{
    if (!WybierzPolaczenie(WypelnijListe(*CbBaza, "<usługa nie używana>")))
        FNazwaPolaczenia = "";
    OdswiezStatusUslugi();
}

bool TFmSLVDBUstawieniaUslugiSerKas::WybierzPolaczenie(const AnsiString& nazwa)
{
    auto zapisana = FKonfiguracje.find(nazwa);
    bool sa = zapisana != FKonfiguracje.end();
    if (!sa) {
        TSLVKonfiguracjaSerKas k;
        sa = k.OdczytUstawienZRejestru(nazwa, k.Uzytkownik, k.Ponawianie, k.Kolejkowanie, k.Katalog);
        zapisana = FKonfiguracje.emplace(nazwa, k).first;
    }
    FKonfiguracja = zapisana->second;
    FNazwaPolaczenia = nazwa;
    return sa;
}

void TFmSLVDBUstawieniaUslugiSerKas::PrzyjmijPolaczenie()
{
    const AnsiString nazwa = WybranaZListy(*CbBaza);
    if (AnsiCompareText(nazwa, FNazwaPolaczenia) == 0)
        return;
    if (nazwa.IsEmpty()) {
        FNazwaPolaczenia = FKonfiguracja.Uzytkownik = "";
        FKonfiguracja.Ponawianie = 60;
    } else {
        WybierzPolaczenie(nazwa);
    }
    for (TWinControl* kontrolka :
         std::initializer_list<TWinControl*>{EdUzytkownik, MEdPonawianie, CbKolejkowanie, EdKatalog})
        DostosujKontrolke(kontrolka);
    OdswiezStatusUslugi();
}

void TFmSLVDBUstawieniaUslugiSerKas::WskazKatalog()
{
    FoldDlg.Folder = FKonfiguracja.Katalog;
    if (!FoldDlg.Execute())
        return;
    FKonfiguracja.Katalog = FoldDlg.Folder;
    DostosujKontrolke(EdKatalog);
}

void TFmSLVDBUstawieniaUslugiSerKas::Zapisz(bool)
{
    FKonfiguracja.ZapisUstawienDoRejestru(FNazwaPolaczenia);
    FKonfiguracje[FNazwaPolaczenia] = FKonfiguracja;
}

void TFmSLVDBUstawieniaUslugiSerKas::WykonajPolecenie(const AnsiString& polecenie)
{
    if (Trim(FKonfiguracja.Katalog).IsEmpty())
        TxTools::MsgBox("Katalog wymiany dla serwera kasowego nie został wskazany.", "Uwaga",
                        MB_OK | MB_ICONEXCLAMATION);
    else
        TFmSLVDBUstawieniaUslugi::WykonajPolecenie(polecenie);
}
