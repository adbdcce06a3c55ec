#include "FSlvCHasOkno.h"

#include "wyglad_opisow.h"

bool TFmSLVUstawieniaHaselUz::PokazUstawienia(TSLVUserPwdCfg* zasady, bool mozeZmieniac, bool ustawiaSiec,
                                              bool narzucone)
{
    const auto okno = New<TFmSLVUstawieniaHaselUz>(nullptr, zasady, mozeZmieniac, ustawiaSiec, narzucone);
    return okno->PokazWZapamietanymMiejscu("Okna\\UserPWDCfg") == mrOk && okno->CzyMoznaZmieniac();
}

void TFmSLVUstawieniaHaselUz::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvCHas", "Ustawienia dla haseł użytkowników", 460, 303);
    const auto wiersz = [](int gora) { return TMiejsce{8, gora, 444, 16}; };
    const auto napis = NowaKontrolka<TLabel>();
    DodajKontrolki({
        // clang-format off
        {"LblOpis11",        napis,            wiersz(8),         "Wielkość liter", "LblOpis1Caption", naglowek},
        {"LblOpis12",        napis,            wiersz(28),        "Uwaga: włączenie tego parametru powoduje że w starszych", "LblOpis1Caption_00001", opis},
        {"LblOpis13",        napis,            wiersz(44),        "wersjach programu użytkownicy mogą się nie zalogować", "LblOpis1Caption_00002", opis},
        {"LblOpis14",        napis,            wiersz(60),        "na hasło, które sobie ustawili w nowej wersji.", "LblOpis1Caption_00003", opis},
        {"CbWielkoscLiter",  CbWielkoscLiter,  {8, 84, 444, 17},  "Rozróżnianie wielkości liter w hasłach użytkownika"},
        {"LblOpis21",        napis,            wiersz(120),       "Siła hasła", "LblOpis2Caption", naglowek},
        {"LblOpis22",        napis,            wiersz(140),       "Hasło silne ma długość przynajmniej 8 znaków i zawiera zarówno", "LblOpis2Caption_00001", opis},
        {"LblOpis23",        napis,            wiersz(156),       "małe jak wielkie litery, przynajmniej jedną cyfrę i dowolny znak specjalny.", "LblOpis2Caption_00002", opis},
        {"CbSilneHasla",     CbSilneHasla,     {8, 180, 444, 17}, "Wymuszanie silnego hasła kiedy użytkownik zmienia hasło"},
        {"CbCalaSiec",       CbCalaSiec,       {8, 222, 444, 17}, "Te ustawienia obowiązują w całej sieci sklepów*"},
        {"LblUwagaCalaSiec", LblUwagaCalaSiec, wiersz(248),       "*) należy się upewnić że w całej sieci działa odpowiednia wersja programu", nullptr, opis},
        // clang-format on
    });
    CbCalaSiec->TabOrder = 0;    // it decides about the others
    DodajRegulyZasad();
    DodajPrzyciski({
        {"OK", "Zapis i wyjście", vkF2, Zamknij(mrOk)},
        {"Anuluj", "Wyjście bez zapisu", vkEscape, Zamknij(mrCancel)},
    });
}

// Strong passwords need letter case; what was chosen for them comes back together with it.
void TFmSLVUstawieniaHaselUz::DodajRegulyZasad()
{
    DodajReguly({
        {CbWielkoscLiter,
         [this] {
             FZasady.CaseSensitive = CbWielkoscLiter->GetChecked();
             DostosujKontrolke(CbSilneHasla);
         },
         [this] {
             CbWielkoscLiter->SetEnabled(CzyMoznaZmieniac());
             CbWielkoscLiter->SetChecked(FZasady.CaseSensitive);
         }},
        {CbSilneHasla,
         [this] {
             if (FZasady.CaseSensitive)
                 FZasady.StrongPWD = CbSilneHasla->GetChecked();
         },
         [this] {
             CbSilneHasla->SetEnabled(CzyMoznaZmieniac() && FZasady.CaseSensitive);
             CbSilneHasla->SetChecked(FZasady.StrongPWD && FZasady.CaseSensitive);
         }},
        {CbCalaSiec,
         [this] {
             if (CzyMoznaZmieniacCalaSiec())
                 FZasady.GlobalOverride = CbCalaSiec->GetChecked();
         },
         [this] {
             CbCalaSiec->SetVisible(CzyPokazacCalaSiec());
             LblUwagaCalaSiec->SetVisible(CzyPokazacCalaSiec());
             CbCalaSiec->SetEnabled(CzyMoznaZmieniacCalaSiec());
             CbCalaSiec->SetChecked(FZasady.GlobalOverride);
         }},
    });
}

void TFmSLVUstawieniaHaselUz::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    TMStatusButton& ok = pasek->ButtonByName("OK");
    ok.SetEnabled(CzyMoznaZmieniac());
    ok.SetVisible(CzyMoznaZmieniac());
    pasek->ButtonByName("Anuluj").SetText(CzyMoznaZmieniac() ? Tekst("TFmSLVUsModyfikuBText", "Wyjście bez zapisu")
                                                             : Tekst("TFmSLVUsModyfikuBText_00001", "Powrót"));
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}
