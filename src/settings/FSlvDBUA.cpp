#include "FSlvDBUA.h"

#include <algorithm>

#include "USLVDB.h"
#include "pola_ustawien.h"
#include "sterowanie_uslugami.h"
#include "tollib/TxTools.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"
#include "vcl/Panels.h"

TFmSLVDBUstawieniaUslugiAgent::TFmSLVDBUstawieniaUslugiAgent(TSLVBazaDanych* baza, const TStringList* serweryWydruku,
                                                             bool buforEtykiet, bool zAkcjamiQN,
                                                             TSLVPytaniaAgenta pytania)
    : TFmSLVDBUstawieniaUslugi(baza, uslugaAgenta, 2000), FSerweryWydruku(serweryWydruku),
      FBuforEtykietDostepny(buforEtykiet), FPytania(std::move(pytania))
{
    FKonfiguracja.ZAkcjamiQN = zAkcjamiQN;
}

bool TFmSLVDBUstawieniaUslugiAgent::Pokaz(TSLVBazaDanych* baza, const TStringList* serweryWydruku, bool buforEtykiet,
                                          bool zAkcjamiQN, const TSLVPytaniaAgenta& pytania)
{
    const auto okno = New<TFmSLVDBUstawieniaUslugiAgent>(baza, serweryWydruku, buforEtykiet, zAkcjamiQN, pytania);
    return okno->PokazWZapamietanymMiejscu("Okna\\UslugaAgent") == mrOk;
}

bool TSLVBazaDanych::PokazKonfiguracjeUslugiAgenta(
    TStringList* serweryWydruku, bool buforEtykiet, bool zAkcjamiQN,
    std::function<bool(const AnsiString& serwer, bool& juzWybrany, int& gdzie)> sprawdzSerwer,
    std::function<void()> konfigurujDrukarkiQN)
{
    return TFmSLVDBUstawieniaUslugiAgent::Pokaz(this, serweryWydruku, buforEtykiet, zAkcjamiQN,
                                                {std::move(sprawdzSerwer), std::move(konfigurujDrukarkiQN)});
}

// ---- Design

void TFmSLVDBUstawieniaUslugiAgent::Design()
{
    TFmSLVDBUstawieniaUslugi::Design();
    OpiszOkno("", "Konfiguracja usługi \"Agent\"", 645, 392);
    ProjektujPolaczenie();
    ProjektujAkcje();
    ProjektujParametry();
    DodajPrzyciskiUslugi("Zapisz i zamknij");
}

void TFmSLVDBUstawieniaUslugiAgent::ProjektujPolaczenie()
{
    TSLVPanel* panel;
    DodajKontrolki({{"PanBaza", panel, {0, 0, 645, 115}}});
    panel->SetAlign(alTop);
    const auto napis = NowaKontrolka<TLabel>();
    DodajKontrolki(
        {
            // clang-format off
            {"LblBaza",          napis,           {8, 8, 150, 16},    "Usługa łączy się z bazą:"},
            {"CbBaza",           CbBaza,          {211, 4, 281, 24}},
            {"LblUzytkownik",    napis,           {8, 33, 150, 16},   "...jako użytkownik:"},
            {"EdUzytkownik",     EdUzytkownik,    {211, 29, 169, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
            {"LblAgPrzerwa1",    napis,           {8, 62, 230, 16},   "Okresowe przerwy w połączeniu z bazą"},
            {"MEdAgPrzerwa",     MEdAgPrzerwa,    {240, 58, 57, 24}},
            {"LblAgPrzerwa2",    napis,           {300, 62, 330, 16}, "minut, jeśli Agent nie ma nic do zrobienia."},
            {"LblAgPonawianie1", napis,           {8, 90, 230, 16},   "Ponawianie prób łączenia z bazą przez"},
            {"MEdAgPonawianie",  MEdAgPonawianie, {240, 86, 57, 24}},
            {"LblAgPonawianie2", napis,           {300, 90, 330, 16}, "sekund po starcie Agenta lub po zakończeniu przerwy."},
            // clang-format on
        },
        panel);
    const auto polaczenie = [this] { return CzyPolaczenie(); };
    DodajReguly({
        {EdUzytkownik,
         [this] {
             if (CzyPolaczenie())
                 FKonfiguracja.Uzytkownik = Trim(EdUzytkownik->GetText());
         },
         [this] { PokazTekst(*EdUzytkownik, FKonfiguracja.Uzytkownik, CzyPolaczenie()); }},
        PoleLiczby(*MEdAgPrzerwa, FKonfiguracja.Przerwa, {.Domyslna = 10, .Od = 0, .Do = 999}, polaczenie),
        PoleLiczby(*MEdAgPonawianie, FKonfiguracja.Ponawianie, {.Domyslna = 60, .Od = 0, .Do = 999}, polaczenie),
    });
}

void TFmSLVDBUstawieniaUslugiAgent::ProjektujParametry()
{
    TSLVPanel *parametry, *drukarki;
    DodajKontrolki({{"PanParametry", parametry, {0, 318, 645, 74}}, {"PanKonfigDrukQN", drukarki, {0, 291, 645, 27}}});
    parametry->SetAlign(alBottom);
    drukarki->SetAlign(alBottom);
    const auto napis = NowaKontrolka<TLabel>();
    DodajKontrolki(
        {
            // clang-format off
            {"CbNieDrukujEtykietyBezStanu", CbNieDrukujEtykietyBezStanu, {8, 4, 250, 17},   "Nie drukuj etykiety bez stanu"},
            {"CbNieDrukujEtykietyBezCeny",  CbNieDrukujEtykietyBezCeny,  {8, 24, 250, 17},  "Nie drukuj etykiety bez ceny"},
            {"CbDrukPrzecen",               CbDrukPrzecen,               {300, 4, 250, 17}, "Drukować Przeceny"},
            {"LblDodawacDoBuforaEtykiet",   napis,                       {8, 50, 230, 16},  "Dodawać etykietę do bufora etykiet:"},
            {"CbDodawacDoBuforaEtykiet",    CbDodawacDoBuforaEtykiet,    {240, 46, 70, 22}},
            // clang-format on
        },
        parametry);
    for (const char* pozycja : {"nie", "tak"})
        CbDodawacDoBuforaEtykiet->GetItems().Add(pozycja);
    TSLVSpeedButton* przycisk;
    DodajKontrolki(
        {
            {"LblDrukarkiEtykietQN", napis, {8, 6, 330, 16}, "Quenlo - konfiguracja drukarek etykiet dla typów reguł:"},
            {"SBKonfigDrukQN", przycisk, {340, 2, 25, 24}},
        },
        drukarki);
    przycisk->SetPictureName("Dots");
    przycisk->OnClick = [this](TObject*) { FPytania.KonfigurujDrukarkiQN(); };
    drukarki->SetVisible(FKonfiguracja.ZAkcjamiQN && FPytania.KonfigurujDrukarkiQN);
    DodajReguly({
        PoleWyboru(CbNieDrukujEtykietyBezStanu, FKonfiguracja.NieDrukEtykBezStanu),
        PoleWyboru(CbNieDrukujEtykietyBezCeny, FKonfiguracja.NieDrukEtykBezCeny),
        PoleWyboru(CbDrukPrzecen, FKonfiguracja.DrukPrzeceny),
        {CbDodawacDoBuforaEtykiet,
         [this] { FKonfiguracja.DodacDoBufEtykiet = CbDodawacDoBuforaEtykiet->GetItemIndex(); },
         [this] {
             CbDodawacDoBuforaEtykiet->SetItemIndex(FKonfiguracja.DodacDoBufEtykiet);
             CbDodawacDoBuforaEtykiet->SetEnabled(CzyPolaczenie() && FBuforEtykietDostepny);
         }},
    });
}

TRegulaKontrolki TFmSLVDBUstawieniaUslugiAgent::PoleWyboru(TSLVCheckBox*& pole, bool& wartosc)
{
    return {pole, [&pole, &wartosc] { wartosc = pole->GetChecked(); },
            [this, &pole, &wartosc] {
                pole->SetChecked(wartosc);
                pole->SetEnabled(CzyPolaczenie());
            }};
}

// ---- What labels are printed for

enum { kolumnaOpis, kolumnaSerwer, kolumnaIle };

void TFmSLVDBUstawieniaUslugiAgent::ProjektujAkcje()
{
    TSLVPanel* panel;
    DodajKontrolki({{"PanDMS", panel, {0, 115, 645, 176}}});
    panel->SetAlign(alClient);
    DodajKontrolki({{"HdSterowniki", HdSterowniki, {0, 0, 645, 20}}, {"GrSterowniki", GrSterowniki, {0, 20, 645, 156}}},
                   panel);
    HdSterowniki->SetAlign(alTop);
    GrSterowniki->SetAlign(alClient);
    HdSterowniki->Add("Opis", "Opis", 350);
    HdSterowniki->Add("Serwer", "Serwer wydruku", 180);
    HdSterowniki->Add("Ile", "Ile etykiet", 80);
    GrSterowniki->SetHeader(HdSterowniki);

    GrSterowniki->OnGetText = [this](TObject*, int kolumna, int wiersz, AnsiString& tekst) {
        if (const auto* akcja = Akcja(wiersz))
            tekst = kolumna == kolumnaOpis           ? OpisAkcjiEtykiety(akcja->Kod)
                    : kolumna == kolumnaIle          ? ToText(akcja->IloscEtykiet)
                    : kolumna != kolumnaSerwer       ? AnsiString()
                    : akcja->SerwerWydruku.IsEmpty() ? BrakSerwera()
                                                     : akcja->SerwerWydruku;
    };
    GrSterowniki->OnGetEditStyle = [](TObject*, int kolumna, int, TMEditStyle& styl, bool& wolno) {
        styl = kolumna == kolumnaSerwer ? mesDrop : kolumna == kolumnaIle ? mesUpDown : mesStatic;
        wolno = kolumna == kolumnaIle;
    };
    GrSterowniki->OnGetDropList = [this](TObject*, int, int, TStringList& lista, int&) {
        lista.Assign(*FSerweryWydruku);
    };
    GrSterowniki->OnButtonClick = [this](TObject*, int kolumna, int wiersz, bool& wDol) {
        if (auto* akcja = Akcja(wiersz); akcja && kolumna == kolumnaIle)
            akcja->IloscEtykiet = std::clamp(akcja->IloscEtykiet + (wDol ? -1 : 1), 0, 999);
    };
    GrSterowniki->OnAcceptText = [this](TObject*, int kolumna, int wiersz, const AnsiString& tekst, int wybrany) {
        auto* akcja = Akcja(wiersz);
        if (akcja && kolumna == kolumnaSerwer)
            WybierzSerwer(*akcja, tekst, wybrany);
        else if (akcja && kolumna == kolumnaIle)
            akcja->IloscEtykiet = std::clamp(ToInt(tekst, 1), 0, 999);
    };
    DodajReguly({{GrSterowniki, nullptr, [this] {
                      GrSterowniki->SetRowCount(FKonfiguracja.GetIloscAkcjiEtykiet());
                      GrSterowniki->SetEnabled(CzyPolaczenie());
                      GrSterowniki->Refresh();
                  }}});
}

AnsiString TFmSLVDBUstawieniaUslugiAgent::BrakSerwera() const
{
    return FSerweryWydruku->GetCount() > 0 ? (*FSerweryWydruku)[0] : AnsiString();
}

TSLVAgentAkcjaEtykiety* TFmSLVDBUstawieniaUslugiAgent::Akcja(int wiersz) const
{
    return FKonfiguracja.PobierzAkcjeEtykiety(KodAkcjiEtykiety(wiersz));
}

void TFmSLVDBUstawieniaUslugiAgent::WybierzSerwer(TSLVAgentAkcjaEtykiety& akcja, const AnsiString& serwer, int miejsce)
{
    bool juzWybrany = false;
    int gdzie = 0;
    if (miejsce == 0 || !FPytania.SprawdzSerwerWydruku || !FPytania.SprawdzSerwerWydruku(serwer, juzWybrany, gdzie)) {
        akcja.SerwerWydruku = miejsce == 0 ? AnsiString() : serwer;
        return;
    }
    AnsiString powod = " nie ma ustawionego trybu pracy na TCP/IP.\r\nNie można ustawić wybranego serwera wydruku.";
    if (juzWybrany)
        powod = AnsiString(" jest już wybrany w konfiguracji wydruku etykiet ") +
                (gdzie == 1 ? "reguł Quenlo" : "Selvane") +
                ".\r\nNie może zostać ponownie ustawiony dla wydruku etykiet przez usługę \"Agent\".";
    TxTools::MsgBox("Serwer wydruku \"" + serwer + "\"" + powod, "Ustawienie serwera wydruku",
                    MB_OK | MB_ICONINFORMATION);
}

// ---- Read and saved

void TFmSLVDBUstawieniaUslugiAgent::Construct()
{
    FPolaczenie = WypelnijListe(*CbBaza, "<usługa nie używana>");
    WybierzZListy(*CbBaza, FPolaczenie);
    CbBaza->SetEnabled(false);    // it is always the program's own connection
    Wczytaj();
    OdswiezStatusUslugi();
}

void TFmSLVDBUstawieniaUslugiAgent::Wczytaj()
{
    TSLVKonfiguracjaAgenta& k = FKonfiguracja;
    k.PrzygotujDomyslneAkcjeEtykiet();
    TSLVKonfiguracjaAgenta::OdczytUstawienZRejestru(FPolaczenie, k.Uzytkownik, k.Przerwa, k.Ponawianie,
                                                    k.NieDrukEtykBezCeny, k.NieDrukEtykBezStanu, k.DrukPrzeceny,
                                                    k.DodacDoBufEtykiet, &k.AkcjeEtykiet);
}

void TFmSLVDBUstawieniaUslugiAgent::Zapisz(bool) { FKonfiguracja.ZapisUstawienDoRejestru(FPolaczenie); }
