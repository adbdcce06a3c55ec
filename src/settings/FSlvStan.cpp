/*
 * Edits the settings a workstation keeps for itself, stores them and passes them on to the till
 * server. Design creates the controls and ties them to fields through rules, where one function
 * takes what the user entered and another shows the field again. Construct then loads the fields,
 * so it needs the controls to exist already. Later code works on the fields and calls
 * DostosujKontrolke when a control has to follow a change. Zapisz ends the path: it takes what is
 * still in the controls, writes everything, and only then notifies a running till server over DDE
 * or starts one.
 */
#include "FSlvStan.h"

#include "USLVDB.h"
#include "pola_ustawien.h"
#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "tollib/TxTools.h"
#include "typy_aplikacji.h"
#include "uslugi_rodziny.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"

// Shown in place of a token that is already held, with the same eight stars whatever its length.
// The rule for EdToken relies on the star to tell this mask from typed text.
static constexpr char ukrytyToken[] = "********";

// A null token pointer only switches the KSeF part off; the text itself is copied, so the caller's
// string stays untouched until Pokaz writes it back. Each TProgram gets its own function for
// reading the user of a connection, which lets both share the same rules.
TFmSLVNazwaStanowiska::TFmSLVNazwaStanowiska(TSLVBazaDanych* baza, const AnsiString* token, const AnsiString& pomoc,
                                             TSLVObslugaKSeF ksef)
    : TFmSLVDBDlgBase(nullptr), FBaza(baza), FObslugaTokenu(token), FTokenPomoc(pomoc), FKSeF(std::move(ksef)),
      FToken(token ? *token : AnsiString()), FSerwer{TSLVBazaDanych::OdczytajUzytkownikaSerKas},
      FAgent{TSLVBazaDanych::OdczytajUzytkownikaAgenta}
{
    // Only names the conversation. PolaczZSerwerem opens it whenever somebody needs to know
    // whether a till server is running.
    DDEClient.SetService("SERWER_KASOWY");
    DDEClient.SetTopic("KONTROLA_SERWERA");
}

// Runs the window modally. The token is copied back before the result is judged, so the caller
// must look at the returned value, not at a changed token, to learn whether the settings were
// saved.
bool TFmSLVNazwaStanowiska::Pokaz(TSLVBazaDanych* baza, AnsiString* token, const AnsiString& pomoc,
                                  const TSLVObslugaKSeF& ksef)
{
    const auto okno = New<TFmSLVNazwaStanowiska>(baza, token, pomoc, ksef);
    const int wynik = okno->PokazWZapamietanymMiejscu("Okna\\Stanowisko");
    if (token)
        *token = okno->FToken;
    return wynik == mrOk;
}

// Packs the four callbacks into TSLVObslugaKSeF by position. generujTokeny and czyJestCertyfikat
// have the same type, so swapping them would still compile; keep the order of the structure's
// fields.
bool TSLVBazaDanych::KonfigurujNazweStanowiska(
    AnsiString* token, const AnsiString& pomocTokenu, std::function<bool(AnsiString& komunikat)> generujTokeny,
    std::function<void(const AnsiString& stanowisko, bool poZapisie)> konfigurujCertyfikaty,
    std::function<bool(AnsiString& opis)> czyJestCertyfikat,
    std::function<bool(AnsiString& konfiguracja, AnsiString& pochodzenie, AnsiString& data)> podajTokenDostepowy)
{
    return TFmSLVNazwaStanowiska::Pokaz(this, token, pomocTokenu,
                                        {std::move(generujTokeny), std::move(konfigurujCertyfikaty),
                                         std::move(czyJestCertyfikat), std::move(podajTokenDostepowy)});
}

// Decides whose folder is edited, whether a server may be started from here and whether one is
// notified after saving.
bool TFmSLVNazwaStanowiska::CzySerwerKasowy() const { return FBaza->TypAplikacji == typSerwerKasowy; }

// ---- Design, in the order of the Tab key

void TFmSLVNazwaStanowiska::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvStan", "Lokalna konfiguracja stanowiska", 624, 539);
    FoldDlg.Title = Tekst("FoldDlgCaption", "Wskaż katalog roboczy urządzeń");
    ProjektujStanowisko();
    ProjektujSerwer();
    ProjektujAgenta();
    // Created last, although its coordinates put it between the workstation name and the till
    // server: it takes the heights from 153 to 230, and the server's part begins with the line at
    // 235.
    ProjektujToken();
    // The last two entries give the KSeF speed buttons their shortcuts by clicking them. The
    // captions of those buttons spell out Ctrl+D and Ctrl+T, so a changed key has to be changed
    // there too.
    DodajPrzyciski({
        // clang-format off
        {"OK",           "Zapisz",                         vkF2,         [this] { Zapisz(false); }, true, "StatBarButtons1Text_00005"},
        {"Uruchom",      "Zapisz i uruchom Serwer Kasowy", vkF3,         [this] { Zapisz(true); },  true, "StatBarButtons1Text_00006"},
        {"Anuluj",       "Wyjście bez zapisu",             vkEscape,     Zamknij(mrCancel),         true, "StatBarButtons1Text_00007"},
        {"GenTokenAuth", "GenTokenAuth",                   'D' | scCtrl, [this] { KliknijPrzyciskAnimowany(SbGenerowanieTokenowAuth); }, false},
        {"CertKSeF",     "CertKSeF",                       'T' | scCtrl, [this] { KliknijPrzyciskAnimowany(SbCertyfikatKSeF); },         false},
        // clang-format on
    });
}

void TFmSLVNazwaStanowiska::ProjektujStanowisko()
{
    const auto napis = NowaKontrolka<TLabel>();
    const TStylNapisu ogolna{.Kolor = clPurple, .Wyrownanie = taCenter}, uwaga{.Kolor = clNavy};
    DodajKontrolki({
        // clang-format off
        {"LblUwagaOgolna1", napis,        {8, 0, 609, 16},    "Te parametry są zapamiętywane w rejestrze systemu operacyjnego, a nie w bazie danych.", "LblUwagaCaption_00001", ogolna},
        {"LblUwagaOgolna2", napis,        {8, 16, 609, 16},   "Powinny zostać poprawnie ustawione na każdym stanowisku.", "LblUwagaCaption", ogolna},
        {"Bevel1",          NowaKontrolka<TBevel>(), {8, 36, 609, 2}},
        {"LblStanowisko",   napis,        {8, 44, 141, 16},   "Nazwa tego stanowiska:"},
        {"EdStanowisko",    EdStanowisko, {240, 40, 201, 24}},
        {"LblStan1",        napis,        {8, 66, 604, 16},   "Nazwa stanowiska pozwala rozróżnić pomiędzy sobą komputery łączące się do tej samej sieciowej bazy", "LblStan1Caption", uwaga},
        {"LblStan2",        napis,        {8, 82, 381, 16},   "danych. Na każdym stanowisku powinna być wpisana inna nazwa!", "LblStan2Caption", uwaga},
        {"LblStan4",        napis,        {8, 102, 606, 16},  "Programy Selvane i Serwer Kasowy uruchamiane na tym stanowisku komunikują się tylko z tymi urzą-", "LblStan4Caption", uwaga},
        {"LblStan5",        napis,        {8, 118, 604, 16},  "dzeniami (drukarki i kasy fiskalne, wagi metkujące, sprawdzarki cen), które w swoich ustawieniach mają", "LblStan5Caption", uwaga},
        {"LblStan6",        napis,        {8, 134, 283, 16},  "wpisaną nazwę tego stanowiska komputerowego.", "LblStan6Caption", uwaga},
        // clang-format on
    });
    // The typed name goes through FiltrujNazweStanowiska in the field itself, so what is shown
    // again and later saved is the filtered name, not the raw text.
    DodajReguly({{EdStanowisko,
                  [this] {
                      FStanowisko = EdStanowisko->GetText();
                      TSLVBazaDanych::FiltrujNazweStanowiska(FStanowisko);
                  },
                  [this] { EdStanowisko->SetText(FStanowisko); }}});
}

void TFmSLVNazwaStanowiska::ProjektujSerwer()
{
    const auto napis = NowaKontrolka<TLabel>(), linia = NowaKontrolka<TBevel>();
    const TStylNapisu ostrzezenie{.Kolor = clMaroon};
    // These local pointers have no value until DodajKontrolki has filled them in, so they may be
    // copied to the members only after that call.
    TStaticText* baza;
    TLabel* uwagi[3];
    DodajKontrolki({
        // clang-format off
        {"Bevel2",           linia,                 {8, 235, 609, 2}},
        {"LblSKBaza",        napis,                 {8, 241, 200, 16},   "Serwer Kasowy łączy się do bazy:"},
        {"CbSKBaza",         FSerwer.CbBaza,        {240, 239, 201, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
        {"LblSKUzytkownik",  napis,                 {448, 243, 28, 16},  "jako:"},
        {"EdSKUzytkownik",   FSerwer.EdUzytkownik,  {480, 239, 137, 24}},
        {"CbSKAutoStart",    FSerwer.CbAutoStart,   {8, 262, 608, 17},   "Automatycznie uruchamiać Serwer przy starcie systemu operacyjnego"},
        {"LblSKPonawianie1", napis,                 {8, 283, 226, 16},   "Ponawianie prób łączenia z bazą przez"},
        {"MEdSKPonawianie",  FSerwer.MEdPonawianie, {240, 281, 57, 24}},
        {"LblSKPonawianie2", napis,                 {304, 283, 222, 16}, "sekund po starcie Serwera Kasowego.", "LblSKPonCaption_00001"},
        {"Bevel3",           linia,                 {8, 307, 609, 2}},
        {"CbSKKolejkowanie", CbSKKolejkowanie,      {8, 311, 608, 17},   "Kolejkowanie operacji (uniemożliwia równoległą komunikację z kilkoma urządzeniami)"},
        {"StBaza",           baza,                  {240, 328, 201, 20}},
        {"LblKatalog",       napis,                 {8, 329, 202, 16},   "Katalog wymiany dla bazy danych:"},
        {"EdKatalog",        EdKatalog,             {8, 349, 585, 24}},
        {"SbKatalog",        SbKatalog,             {593, 349, 25, 24}},
        {"LblUwaga1",        uwagi[0],              {8, 373, 607, 16},   "UWAGA: Serwer Kasowy na tym stanowisku łączy się do innej bazy danych. Każde połączenie ma swoją", "LblUwagaCaption_00002", ostrzezenie},
        {"LblUwaga2",        uwagi[1],              {8, 389, 602, 16},   "własną ścieżkę katalogu komunikacyjnego. Aby ustawić ścieżkę dla Serwera Kasowego, należy wyjść z", "LblUwagaCaption_00003", ostrzezenie},
        {"LblUwaga3",        uwagi[2],              {8, 405, 605, 16},   "tego okna, przełączyć program na bazę Serwera Kasowego i ponownie wejść do konfiguracji stanowiska.", "LblUwagaCaption_00004", ostrzezenie},
        // clang-format on
    });
    StBaza = baza;
    // Kept as a group because the three labels are one sentence broken into lines; the folder rule
    // shows or hides them together.
    FUwagi.assign(std::begin(uwagi), std::end(uwagi));
    SbKatalog->SetPictureName("Dots");
    SbKatalog->OnClick = [this](TObject*) { WskazKatalog(); };
    DodajRegulyProgramu(FSerwer);
    DodajRegulyKatalogu();
    DodajReguly({{CbSKKolejkowanie, [this] { FKolejkowanie = CbSKKolejkowanie->GetChecked(); },
                  [this] { CbSKKolejkowanie->SetChecked(FKolejkowanie); }}});
}

void TFmSLVNazwaStanowiska::ProjektujAgenta()
{
    const auto napis = NowaKontrolka<TLabel>();
    DodajKontrolki({
        // clang-format off
        {"Bevel4",           NowaKontrolka<TBevel>(), {7, 423, 609, 2}},
        {"LblAgBaza",        napis,                   {8, 429, 144, 16},   "Agent łączy się do bazy:"},
        {"CbAgBaza",         FAgent.CbBaza,           {240, 427, 201, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
        {"LblAgUzytkownik",  napis,                   {448, 431, 28, 16},  "jako:"},
        {"EdAgUzytkownik",   FAgent.EdUzytkownik,     {479, 427, 137, 24}},
        {"CbAgAutoStart",    FAgent.CbAutoStart,      {8, 450, 608, 17},   "Automatycznie uruchamiać Agenta przy starcie systemu operacyjnego"},
        {"LblAgPrzerwa1",    napis,                   {8, 471, 229, 16},   "Okresowe przerwy w połączeniu z bazą"},
        {"MEdAgPrzerwa",     MEdAgPrzerwa,            {240, 468, 57, 24}},
        {"LblAgPrzerwa2",    napis,                   {304, 471, 242, 16}, "minut, jeśli Agent nie ma nic do zrobienia.", "LblAgPrzCaption_00001"},
        {"LblAgPonawianie1", napis,                   {8, 493, 226, 16},   "Ponawianie prób łączenia z bazą przez"},
        {"MEdAgPonawianie",  FAgent.MEdPonawianie,    {240, 491, 57, 24}},
        {"LblAgPonawianie2", napis,                   {304, 493, 315, 16}, "sekund po starcie Agenta lub po zakończeniu przerwy.", "LblAgPonCaption_00001"},
        // clang-format on
    });
    DodajRegulyProgramu(FAgent);
    // The pause counts only while the Agent has a connection, which is what the last function
    // tells. The range is 0 to 999 minutes, with 10 as the default.
    DodajReguly({PoleLiczby(*MEdAgPrzerwa, FPrzerwa, {.Domyslna = 10, .Od = 0, .Do = 999, .PustePozaUzyciem = true},
                            [this] { return !FAgent.Baza.IsEmpty(); })});
}

void TFmSLVNazwaStanowiska::ProjektujToken()
{
    TLabel* napisy[5];
    DodajKontrolki({
        // clang-format off
        {"LblToken",                 napisy[0],                {9, 156, 75, 16},    "Token KSeF:"},
        {"EdToken",                  EdToken,                  {88, 153, 203, 24}},
        {"CbKonfigCertyfikatKSeF",   CbKonfigCertyfikatKSeF,   {296, 156, 266, 17}, "Konfiguracja certyfikatów KSeF po zapisie:"},
        {"SbCertyfikatKSeF",         SbCertyfikatKSeF,         {563, 153, 53, 24},  "Ctrl+T"},
        {"LblTokenAuthInfo",         napisy[1],                {8, 183, 266, 16},   "Generowanie tokenów dostępowych do KSeF:", ""},
        {"SbGenerowanieTokenowAuth", SbGenerowanieTokenowAuth, {280, 179, 53, 24},  "Ctrl+D"},
        {"SbToken",                  SbToken,                  {334, 179, 24, 24},  "?"},
        {"LblTokenAuthKonfig",       napisy[2],                {8, 209, 75, 16},    "Konfiguracja:", ""},
        {"EdTokenAuthKonfig",        EdTokenAuthKonfig,        {87, 206, 88, 24}},
        {"LblTokenAuthPochodzenie",  napisy[3],                {181, 209, 79, 16},  "Pochodzenie:", ""},
        {"EdTokenAuthPochodzenie",   EdTokenAuthPochodzenie,   {264, 206, 72, 24}},
        {"LblTokenAuthData",         napisy[4],                {346, 209, 89, 16},  "Data ważności:", ""},
        {"EdTokenAuthData",          EdTokenAuthData,          {440, 206, 176, 24}},
        // clang-format on
    });
    // Everything that belongs to KSeF has to get into this list, labels included. A control left
    // out would stay visible when the window is opened without a token.
    FKontrolkiTokenu = {EdToken, CbKonfigCertyfikatKSeF, SbCertyfikatKSeF, SbGenerowanieTokenowAuth, SbToken};
    FKontrolkiTokenu.insert(FKontrolkiTokenu.end(), std::begin(napisy), std::end(napisy));
    // These three only display what PodajTokenDostepowy reports, so they are disabled and
    // read-only, and their rules have no function for taking a value.
    for (TSLVEdit* pole : {EdTokenAuthKonfig, EdTokenAuthPochodzenie, EdTokenAuthData}) {
        pole->SetEnabled(false);
        pole->SetReadOnly(true);
        pole->SetColor(clBtnFace);
        FKontrolkiTokenu.push_back(pole);
    }
    EdTokenAuthData->SetAlignment(taRightJustify);
    EdToken->SetPassword(true);
    for (TControl* kontrolka : FKontrolkiTokenu)
        kontrolka->SetVisible(FObslugaTokenu);
    // The font is changed on a copy and has to be set back, or the button would keep the old one.
    for (TSLVSpeedButton* przycisk : {SbCertyfikatKSeF, SbGenerowanieTokenowAuth, SbToken}) {
        TFont czcionka = przycisk->GetFont();
        czcionka.Bold = true;
        przycisk->SetFont(czcionka);
    }
    DodajRegulyTokenu();
}

// ---- How the values are taken and shown

void TFmSLVNazwaStanowiska::DodajRegulyProgramu(TProgram& program)
{
    const auto wUzyciu = [&program] { return !program.Baza.IsEmpty(); };
    DodajReguly({
        {program.CbBaza, [this, &program] { PrzyjmijPolaczenie(program); },
         [&program] { WybierzZListy(*program.CbBaza, program.Baza); }},
        {program.EdUzytkownik,
         [&program, wUzyciu] {
             // Without a connection the controls do not show the stored values, so nothing is
             // taken from them. AutoStart set to true, for example, shows as unticked once the
             // connection is cleared, yet stays true, and the tick returns when a connection is
             // chosen again.
             if (wUzyciu())
                 program.Uzytkownik = Trim(program.EdUzytkownik->GetText());
         },
         [&program, wUzyciu] { PokazTekst(*program.EdUzytkownik, program.Uzytkownik, wUzyciu()); }},
        {program.CbAutoStart,
         [&program, wUzyciu] {
             if (wUzyciu())
                 program.AutoStart = program.CbAutoStart->GetChecked();
         },
         [&program, wUzyciu] {
             program.CbAutoStart->SetChecked(wUzyciu() && program.AutoStart);
             program.CbAutoStart->SetEnabled(wUzyciu());
         }},
        PoleLiczby(*program.MEdPonawianie, program.Ponawianie,
                   {.Domyslna = 60, .Od = 0, .Do = 999, .PustePozaUzyciem = true}, wUzyciu),
    });
}

// Moves a program to another connection and reloads what is kept per connection. Choosing none
// empties the user, which marks the program as not in use together with the empty Baza.
void TFmSLVNazwaStanowiska::PrzyjmijPolaczenie(TProgram& program)
{
    const AnsiString nazwa = WybranaZListy(*program.CbBaza);
    // Taking the same connection again must change nothing, or a user name typed by hand would be
    // replaced by the stored one. Case does not count: "Sklep" and "SKLEP" are the same
    // connection.
    if (AnsiCompareText(nazwa, program.Baza) == 0)
        return;
    program.Baza = nazwa;
    program.Uzytkownik = nazwa.IsEmpty() ? AnsiString() : Trim(program.OdczytajUzytkownika(nazwa));
    // With no connection of this program's own, the folder shown is that of the till server's
    // connection and has to follow it. Otherwise it belongs to FBiezacaBaza and stays as it is.
    if (&program == &FSerwer && FBiezacaBaza.IsEmpty())
        FKatalog = nazwa.IsEmpty() ? AnsiString() : TSLVBazaDanych::OdczytajKatalogUrzadzen(nazwa);
    // EdKatalog is refreshed even if the folder did not change, because its rule also updates the
    // connection name above it and the warnings, which depend on the server's connection.
    for (TWinControl* kontrolka : std::initializer_list<TWinControl*>{program.EdUzytkownik, program.CbAutoStart,
                                                                      program.MEdPonawianie, MEdAgPrzerwa, EdKatalog})
        DostosujKontrolke(kontrolka);
}

void TFmSLVNazwaStanowiska::DodajRegulyKatalogu()
{
    DodajReguly({{EdKatalog,
                  [this] {
                      // A folder is stored per connection, so with neither this program's nor the
                      // server's connection there is nothing to attach it to, and the text is
                      // ignored.
                      if (CzyKatalog())
                          FKatalog = Trim(EdKatalog->GetText());
                  },
                  [this] {
                      StBaza->SetText(FBiezacaBaza.IsEmpty() ? FSerwer.Baza : FBiezacaBaza);
                      PokazTekst(*EdKatalog, FKatalog, CzyKatalog());
                      SbKatalog->SetEnabled(CzyKatalog());
                      // The warning is for a folder that is not the one the till server uses: with
                      // "SKLEP" here and "MAGAZYN" there it appears, with "Sklep" and "SKLEP" it
                      // does not. When FBiezacaBaza is empty, the folder is the server's own and
                      // no warning is needed.
                      const bool innaBaza =
                          !FBiezacaBaza.IsEmpty() && AnsiCompareText(FBiezacaBaza, Trim(FSerwer.Baza)) != 0;
                      for (TControl* uwaga : FUwagi)
                          uwaga->SetVisible(innaBaza);
                  }}});
}

void TFmSLVNazwaStanowiska::DodajRegulyTokenu()
{
    // Makes a display-only rule. The text is held by reference so that later changes show up,
    // which means only members may be passed here, not temporaries.
    const auto pokaz = [](TSLVEdit* pole, const AnsiString& tekst) {
        return TRegulaKontrolki{pole, nullptr, [pole, &tekst] { pole->SetText(tekst); }};
    };
    DodajReguly({
        {EdToken,
         [this] {
             TxTools wpisany(EdToken->GetText());
             // Has to be checked before the stars are removed, because afterwards an untouched
             // mask looks just as empty as a cleared field. With a token held, "********" leaves
             // it alone, "****XYZ****" gives "XYZ", and an empty field deletes it. With no token
             // held, stars are ordinary characters.
             const bool usuniety = wpisany.GetText().IsEmpty();
             if (!FToken.IsEmpty())
                 wpisany.DelChars('*');    // a new token may be pasted between the stars of the old one
             if (usuniety || !wpisany.GetText().IsEmpty())
                 FToken = wpisany.GetText();
         },
         [this] { EdToken->SetText(FToken.IsEmpty() ? "" : ukrytyToken); }},
        pokaz(EdTokenAuthKonfig, FTokenKonfig),
        pokaz(EdTokenAuthPochodzenie, FTokenPochodzenie),
        pokaz(EdTokenAuthData, FTokenData),
    });
    SbToken->OnClick = [this](TObject*) { TxTools::MsgBox(FTokenPomoc, "", MB_OK | MB_ICONINFORMATION); };
    SbGenerowanieTokenowAuth->OnClick = [this](TObject*) { GenerujTokenyDostepowe(); };
    // Uses the name held by FBaza, not the one being typed, since nothing has been saved yet;
    // false says so. Zapisz makes the same call with true.
    SbCertyfikatKSeF->OnClick = [this](TObject*) {
        if (FKSeF.KonfigurujCertyfikaty)
            FKSeF.KonfigurujCertyfikaty(FBaza->FNazwaStanowiska, false);
    };
}

void TFmSLVNazwaStanowiska::Construct()
{
    // The name is refreshed before it is copied, so that editing starts from the current one.
    FBaza->OdswiezNazweStanowiska();
    FStanowisko = FBaza->FNazwaStanowiska;
    TSLVBazaDanych::OdczytajUstawieniaSerKas(FSerwer.Baza, FSerwer.AutoStart, FSerwer.Ponawianie, FKolejkowanie);
    TSLVBazaDanych::OdczytajUstawieniaAgenta(FAgent.Baza, FAgent.AutoStart, FAgent.Ponawianie, FPrzerwa);
    // The user depends on the connection, so it can be read only after the settings above have
    // supplied Baza. The additional list entry stands for no connection at all.
    for (TProgram* program : {&FSerwer, &FAgent}) {
        if (!program->Baza.IsEmpty())
            program->Uzytkownik = Trim(program->OdczytajUzytkownika(program->Baza));
        WypelnijPolaczeniami(*program->CbBaza, Tekst("CbSKBazaItemsInsert", "<nie używany>"));
    }
    // Stays empty in the till server. The folder rule, PrzyjmijPolaczenie and CzyKatalog take that
    // as a sign that the folder goes with FSerwer.Baza.
    if (!CzySerwerKasowy())
        FBiezacaBaza = Trim(FBaza->FNazwaPolaczenia);
    // Needs both connection names, so it comes after they have been read.
    FKatalog = TSLVBazaDanych::OdczytajKatalogUrzadzen(CzySerwerKasowy() ? FSerwer.Baza : FBiezacaBaza);
    OdswiezTokenDostepowy();
}

// ---- Buttons

void TFmSLVNazwaStanowiska::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    pasek->ButtonByName("Uruchom").SetVisible(!CzySerwerKasowy());
    // Starting the server makes sense only when it has a connection, so the button goes grey as
    // soon as none is chosen.
    pasek->ButtonByName("Uruchom").SetEnabled(!CzySerwerKasowy() && !FSerwer.Baza.IsEmpty());
    for (const char* nazwa : {"GenTokenAuth", "CertKSeF"})
        pasek->ButtonByName(nazwa).SetEnabled(FObslugaTokenu);
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

void TFmSLVNazwaStanowiska::EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl)
{
    // Enter in the folder field opens the folder dialog instead of moving on. Without any
    // connection the field is out of use and Enter works as in the base class.
    if (kontrolka == EdKatalog && CzyKatalog()) {
        dalej = false;
        return KliknijPrzyciskAnimowany(SbKatalog);
    }
    TFmSLVDBDlgBase::EnterNaKontrolce(kontrolka, dalej, ctrl);
}

void TFmSLVNazwaStanowiska::WskazKatalog()
{
    // The dialog opens at the current folder. Cancelling leaves the field alone; a chosen folder
    // goes to FKatalog first and is then shown by the rule.
    FoldDlg.Folder = FKatalog;
    if (!FoldDlg.Execute())
        return;
    FKatalog = FoldDlg.Folder;
    DostosujKontrolke(EdKatalog);
}

void TFmSLVNazwaStanowiska::OdswiezTokenDostepowy()
{
    // The callback fills the three fields directly. They are shown again whatever it answers, and
    // stay empty when there is no callback.
    if (FKSeF.PodajTokenDostepowy)
        FKSeF.PodajTokenDostepowy(FTokenKonfig, FTokenPochodzenie, FTokenData);
    for (TSLVEdit* pole : {EdTokenAuthKonfig, EdTokenAuthPochodzenie, EdTokenAuthData})
        DostosujKontrolke(pole);
}

void TFmSLVNazwaStanowiska::GenerujTokenyDostepowe()
{
    if (!FKSeF.GenerujTokenyDostepowe)
        return;
    const char tytul[] = "Tworzenie tokenów dostępowych do KSeF";
    // A speed button or a shortcut can run this while the cursor is still in EdToken. Without
    // leaving the field, a token typed a moment ago would not be in FToken yet and the check below
    // would refuse it.
    if (AktywnaKontrolka() == EdToken)
        NastepnaKontrolka(true);    // which takes what was typed
    AnsiString opis;
    // Either a token or a certificate is enough. A missing callback counts as no certificate.
    const bool certyfikat = FKSeF.CzyJestCertyfikat && FKSeF.CzyJestCertyfikat(opis);
    if (FToken.IsEmpty() && !certyfikat) {
        TxTools::MsgBox("Tokeny autoryzacyjne do serwisu KSeF nie mogą zostać utworzone z powodu\r\n"
                        "braku podania Tokenu KSeF lub certyfikatu KSeF.",
                        tytul, MB_OK | MB_ICONINFORMATION);
        return;
    }
    AnsiString komunikat;
    const bool utworzone = FKSeF.GenerujTokenyDostepowe(komunikat);
    // Refreshed before the message and also after a failure, so the window behind the message
    // already shows the current state.
    OdswiezTokenDostepowy();
    TxTools::MsgBox(komunikat, tytul, MB_OK | (utworzone ? MB_ICONINFORMATION : MB_ICONEXCLAMATION));
}

// ---- Saved, and the till server told about it

bool TFmSLVNazwaStanowiska::PolaczZSerwerem()
{
    DDEClient.Disconnect();
    try {
        DDEClient.Connect();
    } catch (const Exception&) {    // no till server runs here
    }
    return DDEClient.GetIsOpen();
}

void TFmSLVNazwaStanowiska::Zapisz(bool uruchom)
{
    // Takes the control still being edited as well; F2 pressed in the middle of typing would
    // otherwise save the previous value.
    AkceptujWszystkieKontrolki();
    const bool zSerwerem = !CzySerwerKasowy();
    // The till server does not start or notify itself, so there F3 would come down to a plain
    // save.
    uruchom = uruchom && zSerwerem;
    // The user asked to start a server that already runs, so only saving is left to offer. No is
    // the default answer, and Abort leaves by an exception before anything is written, with the
    // window still open.
    if (uruchom && PolaczZSerwerem()) {
        DDEClient.Disconnect();
        uruchom = false;
        if (TxTools::MsgBox(Tekst("ifmrYesMsgBox", "Serwer Kasowy jest już uruchomiony na tym stanowisku.\r\n"
                                                   "Czy zapisać ustawienia?"),
                            Tekst("ifmrYesMsgBox_00001", "Wykryto obecność Serwera Kasowego"),
                            MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != IDYES)
            Abort();
    }
    // Comes before the certificates and the DDE message, since both are meant to work with the
    // settings already stored.
    ZapiszUstawienia();
    if (CbKonfigCertyfikatKSeF->GetChecked() && FKSeF.KonfigurujCertyfikaty)
        FKSeF.KonfigurujCertyfikaty(FBaza->FNazwaStanowiska, true);
    // Asked again because a plain save skips the first check and a server may have started
    // meanwhile. One that answers is told to reload and no second one is started. F3 with a
    // running server and the answer Yes thus ends in a save, one message and a closed window.
    if (zSerwerem && PolaczZSerwerem()) {
        DDEClient.Execute("ZmianaKonfiguracji");
        DDEClient.Disconnect();
        uruchom = false;
    }
    // After a failed start the window stays open, although the settings are already stored.
    if (!uruchom || UruchomSerwer())
        SetModalResult(mrOk);
}

// Writes the fields as they are, without looking at the controls, so the caller must have taken
// them first. Users are stored under their connection, separately from the other settings of each
// program.
void TFmSLVNazwaStanowiska::ZapiszUstawienia()
{
    FBaza->ZmienNazweStanowiska(FStanowisko);
    TSLVBazaDanych::ZapiszUstawieniaSerKas(FSerwer.Baza, FSerwer.AutoStart, FSerwer.Ponawianie, FKolejkowanie);
    TSLVBazaDanych::ZapiszUzytkownikaSerKas(FSerwer.Baza, FSerwer.Uzytkownik);
    // In the till server FBiezacaBaza is empty, so the folder has to be saved under the server's
    // own connection here.
    if (CzySerwerKasowy())
        TSLVBazaDanych::ZapiszKatalogUrzadzen(FSerwer.Baza, FKatalog);
    TSLVBazaDanych::ZapiszUstawieniaAgenta(FAgent.Baza, FAgent.AutoStart, FAgent.Ponawianie, FPrzerwa);
    TSLVBazaDanych::ZapiszUzytkownikaAgenta(FAgent.Baza, FAgent.Uzytkownik);
    TSLVBazaDanych::ZapiszKatalogUrzadzen(FBiezacaBaza, FKatalog);
}

// Tries to start the program and answers whether the system accepted it, not whether it kept
// running. Only a Win32 error becomes false, which lets the caller try another path; other
// exceptions pass through.
static bool CzyUruchomiony(const AnsiString& program)
{
    try {
        Process::Start({program});
        return true;
    } catch (const EMWin32LastError&) {
        return false;
    }
}

bool TFmSLVNazwaStanowiska::UruchomSerwer()
{
    const AnsiString program = AnsiString(uslugaSerweraKasowego.program) + ".exe";
    const AnsiString pierwszy = TSLVBazaDanych::OkreslSciezkeDoSterownikow() + program;
    const AnsiString drugi = TSLVBazaDanych::WczytajSciezkeDoBinariow() + program;
    // Both folders may be the same. Then the program is tried once and the message names one path
    // instead of repeating it.
    const bool rozne = AnsiCompareText(pierwszy, drugi) != 0;
    // The drivers folder has priority; the second path is tried only if the first start failed.
    if (CzyUruchomiony(pierwszy) || (rozne && CzyUruchomiony(drugi)))
        return true;
    AnsiString blad = Tekst("str", "Nie można uruchomić programu:\r\n") + pierwszy;
    if (rozne)
        blad += Tekst("str_00001", "\r\nNie powiodła się również próba uruchomienia:\r\n") + drugi;
    // Zapisz calls this after writing, so the message adds that the configuration was saved, and
    // the false below keeps the window open.
    TxTools::MsgBox(blad + Tekst("str_00002", "\r\n(natomiast konfiguracja została zapisana)"),
                    Tekst("MsgBoxstrc_str", "Błąd uruchamiania Serwera Kasowego"), MB_OK | MB_ICONEXCLAMATION);
    return false;
}
