#include "Fslvdeal.h"

#include "USLVDBEr.h"
#include "obrazki.h"
#include "vcl/Labels.h"

bool TFmSLVHasloDealera::Pokaz(TSLVBazaDanych* baza, int liczbaProb)
{
    const auto okno = New<TFmSLVHasloDealera>(nullptr, baza, liczbaProb);
    return okno->PokazWZapamietanymMiejscu("Okna\\HasloDealera") == mrOk && okno->FHasloPoprawne;
}

void TFmSLVHasloDealera::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_Fslvdeal", "Weryfikacja hasła serwisowego", 362, 69);
    TImage* obrazek;
    DodajKontrolki({
        {"Image1", obrazek, {8, 8, 32, 32}},
        {"LblHaslo", NowaKontrolka<TLabel>(), {48, 16, 160, 16}, "Wprowadź hasło serwisowe:"},
        {"EdHaslo", EdHaslo, {216, 12, 138, 24}},
    });
    obrazek->SetPicture(Obrazek("okna", "KLUCZ"));
    EdHaslo->SetPassword(true);
    DodajPrzyciski({
        {"OK", "OK", vkF2, [this] { Zatwierdz(); }, true, "StatBarButtons1Text_00005"},
        {"Anuluj", "Anuluj", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00006"},
    });
    StatBar->ButtonByName("OK").SetKeyText("F2, Enter");
}

void TFmSLVHasloDealera::EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl)
{
    if (kontrolka != EdHaslo || ctrl)
        return TFmSLVDBDlgBase::EnterNaKontrolce(kontrolka, dalej, ctrl);
    dalej = false;
    StatBar->ButtonByName("OK").DoClick();
}

void TFmSLVHasloDealera::SprawdzHaslo()
{
    const auto doPorownania = [](const AnsiString& haslo) { return AnsiUpperCase(Trim(haslo)); };
    try {
        FHasloPoprawne = doPorownania(EdHaslo->GetText()) == doPorownania(FBaza->HasloDealera());
        if (!FHasloPoprawne) {
            --FPozostaleProby;
            throw ESLVDBError(bladHasloSerwisowe, "", nullptr);
        }
    } catch (...) {
        EMException::ShowExceptionNow(std::current_exception());
    }
}

void TFmSLVHasloDealera::Zatwierdz()
{
    AkceptujWszystkieKontrolki();
    SprawdzHaslo();
    if (FHasloPoprawne || FPozostaleProby < 1)
        SetModalResult(FHasloPoprawne ? mrOk : mrCancel);
    else
        EdHaslo->SelectAll();
}
