#include "FSlvCLgo.h"

#include "rtl/Exceptions.h"
#include "tollib/TxTools.h"
#include "tollib/TxfTools.h"
#include "vcl/Labels.h"
#include "wyglad_opisow.h"

bool TFmSLVAutoLogoutCFG::Pokaz(TSLVAutoLogoutParams* parametry, bool administrator, bool obslugaNadpisywania,
                                bool nadpisywanieNarzucone)
{
    const auto okno =
        New<TFmSLVAutoLogoutCFG>(nullptr, parametry, administrator, obslugaNadpisywania, nadpisywanieNarzucone);
    return okno->PokazWZapamietanymMiejscu("Okna\\AutoLogoutCFG") == mrOk && okno->CzyMoznaEdytowac();
}

void TFmSLVAutoLogoutCFG::Design()
{
    constexpr TStylNapisu przypadek{.Kolor = niebieski};
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvCLgo", "Konfiguracja automatycznego wylogowania", 435, 302);
    const auto napis = NowaKontrolka<TLabel>();
    DodajKontrolki({
        // clang-format off
        {"LblOpis11",                         napis,            {8, 8, 419, 16},   "Po jakim czasie od ostatniej aktywności użytkownika", "LblOpis1Caption", opis},
        {"LblOpis12",                         napis,            {8, 24, 419, 16},  "program automatycznie wyświetla okno blokady", "LblOpis1Caption_00001", opis},
        {"LblCzasDoAutoBlokady",              napis,            {8, 50, 200, 16},  "Ile minut do blokady:"},
        {"MEdCzasDoAutoBlokady",              FCzasy[0].Edytor, {222, 46, 108, 24}},
        {"LblOpis21",                         napis,            {8, 84, 419, 16},  "Po jakim czasie okno blokady zostaje automatycznie zamknięte", "LblOpis2Caption", opis},
        {"LblOpis22",                         napis,            {8, 100, 419, 16}, "i następuje zamknięcie sesji użytkownika...", "LblOpis2Caption_00001", opis},
        {"Label1",                            napis,            {8, 124, 419, 16}, "- jeżeli okno blokady zostało otwarte automatycznie:", nullptr, przypadek},
        {"LblCzasDoZamknieciaAutoBlokady",    napis,            {8, 148, 200, 16}, "Ile minut na wpisanie hasła:", "LblCzasDCaption_00001"},
        {"MEdCzasDoZamknieciaAutoBlokady",    FCzasy[1].Edytor, {222, 144, 108, 24}},
        {"Label2",                            napis,            {8, 180, 419, 16}, "- jeżeli okno blokady zostało otwarte przez użytkownika:", nullptr, przypadek},
        {"LblCzasDoZamknieciaZwyklejBlokady", napis,            {8, 204, 200, 16}, "Ile minut na wpisanie hasła:", "LblCzasDCaption_00002"},
        {"MEdCzasDoZamknieciaZwyklejBlokady", FCzasy[2].Edytor, {222, 200, 108, 24}},
        {"CbCalaSiec",                        CbCalaSiec,       {8, 240, 322, 17}, "Te ustawienia obowiązują w całej sieci sklepów"},
        // clang-format on
    });
    CbCalaSiec->SetAlignment(taLeftJustify);
    for (const TCzas& czas : FCzasy) {
        TMEditor& edytor = *czas.Edytor;
        int& sekundy = FParametry->*czas.Pole;
        edytor.SetEditStyle(mesUpDown);
        edytor.SetAlignment(taRightJustify);
        edytor.OnButtonClick = [this, &sekundy](TObject*, int, int, bool& wDol) {
            if (CzyMoznaEdytowac())
                sekundy = TSLVAutoLogoutParams::ValidateOne(sekundy + (wDol ? -30 : 30));
        };
        DodajReguly({{&edytor,
                      [this, &edytor, &sekundy] {
                          if (CzyMoznaEdytowac())
                              sekundy = AcceptSeconds(edytor.GetText());
                      },
                      [this, &edytor] { DostosujCzas(edytor); }}});
    }
    DodajReguly({{CbCalaSiec,
                  [this] {
                      if (CzyMoznaZmienicNadpisywanie())
                          FParametry->GlobalOverride = CbCalaSiec->GetChecked();
                  },
                  [this] {
                      CbCalaSiec->SetVisible(CzyPokazacNadpisywanie());
                      CbCalaSiec->SetEnabled(CzyMoznaZmienicNadpisywanie());
                      CbCalaSiec->SetChecked(FParametry->GlobalOverride);
                  }}});
    DodajPrzyciski({
        {"OK", "Zapis i wyjście", vkF2, [this] { Zapisz(); }},
        {"Anuluj", "Wyjście bez zapisu", vkEscape, Zamknij(mrCancel)},
    });
}

// As the settings came: a tick here doesn't shut out who has made it.
bool TFmSLVAutoLogoutCFG::CzyMoznaEdytowac() const
{
    return FAdministrator && !(FNadpisywanieNarzucone && FNadpisywaniePoczatkowe);
}

void TFmSLVAutoLogoutCFG::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    TMStatusButton& ok = pasek->ButtonByName("OK");
    ok.SetEnabled(CzyMoznaEdytowac());
    ok.SetVisible(CzyMoznaEdytowac());
    pasek->ButtonByName("Anuluj").SetText(CzyMoznaEdytowac() ? Tekst("TFmSLVAuModyfikuBText", "Wyjście bez zapisu")
                                                             : Tekst("TFmSLVAuModyfikuBText_00001", "Powrót"));
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

// ---- Times

void TFmSLVAutoLogoutCFG::PodajTekstKontrolki(AnsiString& tekst, TWinControl* kontrolka, bool doPokazania)
{
    for (const TCzas& czas : FCzasy)
        if (czas.Edytor == kontrolka)
            tekst = ShowSeconds(FParametry->*czas.Pole, !doPokazania);
    TFmSLVDBDlgBase::PodajTekstKontrolki(tekst, kontrolka, doPokazania);
}

void TFmSLVAutoLogoutCFG::DostosujCzas(TMEditor& edytor)
{
    TFont czcionka = GetFont();
    if (!CzyMoznaEdytowac())
        czcionka.Color = clGrayText;
    edytor.SetFont(czcionka);
    edytor.SetEnabled(CzyMoznaEdytowac());
    edytor.Refresh();
}

AnsiString TFmSLVAutoLogoutCFG::ShowSeconds(int sekundy, bool edycja) const
{
    const int polowki = TSLVAutoLogoutParams::ValidateOne(sekundy) / 30;
    if (polowki > 0)
        return TfTools(polowki / 2.0).ToString(0, 1);
    return edycja ? "" : Tekst("TFmSLVAuShowSecoreturn", "<wyłączone>");
}

int TFmSLVAutoLogoutCFG::AcceptSeconds(const AnsiString& tekst) const
{
    constexpr int najwiecejMinut = 1000;
    if (Trim(tekst).IsEmpty())
        return 0;
    TfTools minuty(0);
    if (minuty.FromString(tekst, 10, false) && minuty.Value() >= 0 && minuty.Value() <= najwiecejMinut)
        return TSLVAutoLogoutParams::ValidateOne(static_cast<int>(TfTools(minuty.Value() * 2).Round(0) + 0.1) * 30);
    TxTools::MsgBox(Tekst("MAuAcceptSeTxToolsMsgBox",
                          "Należy podać liczbę minut z zakresu 0,5-1000 albo pusty tekst żeby wyłączyć"),
                    Tekst("MAuAcceptSeTxToolsMsgBox_00001", "Błąd wprowadzania czasu w minutach"),
                    MB_OK | MB_ICONEXCLAMATION);
    Abort();
}

// ---- Saved

bool TFmSLVAutoLogoutCFG::CzyZgodaNaZmianeSieciowa() const
{
    if (!CzyMoznaZmienicNadpisywanie() || FParametry->GlobalOverride == FNadpisywaniePoczatkowe)
        return true;
    const AnsiString uwaga =
        FParametry->GlobalOverride
            ? Tekst("TFmSLVAuObsluzPrstr", "Uwaga, włączane jest nadpisywanie dla całej sieci!\r\n") +
                  Tekst("TFmSLVAuObsluzPrstr_00001", "Konfiguracja automatycznego wylogowania w centrali będzie "
                                                     "obowiązywała również we wszystkich sklepach sieci. ") +
                  Tekst("TFmSLVAuObsluzPrstr_00002", "W sklepach zostanie zablokowana możliwość zmiany ustawień.")
            : Tekst("TFmSLVAuObsluzPrstr_00003", "Uwaga, wyłączane jest nadpisywanie dla całej sieci!\r\n") +
                  Tekst("TFmSLVAuObsluzPrstr_00004",
                        "Konfiguracja automatycznego wylogowania zostanie w sklepach odblokowana.");
    return TxTools::MsgBox(uwaga, Tekst("rifTxToolsMsgBoxstrc_str", "Zmiana parametru sieciowego"),
                           MB_OKCANCEL | MB_ICONINFORMATION | MB_DEFBUTTON2) == IDOK;
}

void TFmSLVAutoLogoutCFG::Zapisz()
{
    AkceptujWszystkieKontrolki();
    if (CzyZgodaNaZmianeSieciowa())
        SetModalResult(mrOk);
}
