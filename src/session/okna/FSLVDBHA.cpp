#include "FSLVDBHA.h"

#include "USLVDBEr.h"
#include "logowanie.h"
#include "obrazki.h"
#include "polozenie_okna.h"
#include "vcl/Labels.h"

bool TFmSLVPrzedOperacjaSerwisowa::Pokaz(TSLVBazaDanych* baza, int liczbaProb, bool naWierzchu)
{
    const auto okno = New<TFmSLVPrzedOperacjaSerwisowa>(nullptr, baza, liczbaProb);
    okno->SetStayOnTop(naWierzchu);
    return okno->PokazObokPostepu("Okna\\PrzedOperacjaSerwisowa") == mrOk && okno->FHasloPoprawne;
}

void TFmSLVPrzedOperacjaSerwisowa::Design()
{
    constexpr TStylNapisu uwaga{.Kolor = clMaroon};
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVDBHA", "Weryfikacja hasła użytkownika", 383, 178);
    TImage* obrazek;
    const auto wiersz = [](int gora) { return TMiejsce{84, gora, 292, 16}; };
    DodajKontrolki({
        {"ImgUwaga", obrazek, {8, 28, 65, 64}},
        {"LblUwaga1",
         NowaKontrolka<TLabel>(),
         {16, 8, 360, 16},
         "UWAGA: Operacje serwisowe są potencjalnie niebezpieczne",
         "LblUwagaCaption",
         uwaga},
        {"LblUwaga2", NowaKontrolka<TLabel>(), wiersz(28), "dla danych do tej pory zgromadzonych w bazie.",
         "LblUwagaCaption_00001", uwaga},
        {"LblUwaga3", NowaKontrolka<TLabel>(), wiersz(44), "Dokonanych zmian nie da się już cofnąć, dlatego",
         "LblUwagaCaption_00002", uwaga},
        {"LblUwaga4", NowaKontrolka<TLabel>(), wiersz(60), "ważne jest żeby były one dokładnie przemyślane.",
         "LblUwagaCaption_00003", uwaga},
        {"LblUwaga5", NowaKontrolka<TLabel>(), wiersz(76), "Zaleca się wcześniejszą archiwizację bazy.",
         "LblUwagaCaption_00004", uwaga},
        {"LblUwaga6", NowaKontrolka<TLabel>(), wiersz(102), "Jeżeli jesteś pewien że należy kontynuować,",
         "LblUwagaCaption_00005"},
        {"LblHaslo", NowaKontrolka<TLabel>(), {84, 126, 150, 16}, "to wprowadź swoje hasło:"},
        {"EdHaslo", EdHaslo, {240, 122, 135, 24}},
    });
    obrazek->SetPicture(Obrazek("komunikaty", "EXCLAMATION"));
    EdHaslo->SetPassword(true);
    DodajPrzyciski({
        {"OK", "Wiem co robię", vkF2, [this] { Zatwierdz(); }, true, "StatBarButtons1Text_00005"},
        {"Anuluj", "Rezygnuję", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00006"},
    });
}

void TFmSLVPrzedOperacjaSerwisowa::SprawdzHaslo()
{
    try {
        FHasloPoprawne = CzyHasloZalogowanego(*FBaza, EdHaslo->GetText(), FPozostaleProby);
        if (!FHasloPoprawne)
            throw ESLVDBError(bladZleHaslo, "", nullptr);
    } catch (...) {
        EMException::ShowExceptionNow(std::current_exception());
        EdHaslo->SetText("");
    }
}

void TFmSLVPrzedOperacjaSerwisowa::Zatwierdz()
{
    AkceptujWszystkieKontrolki();
    SprawdzHaslo();
    if (FHasloPoprawne || FPozostaleProby < 1)
        SetModalResult(FHasloPoprawne ? mrOk : mrCancel);
    else
        PokazKontrolke(EdHaslo);
}

bool TSLVBazaDanych::WeryfikacjaHaslaPrzedOperacjaSerwisowa(int liczbaProb, bool naWierzchu)
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (!TFmSLVPrzedOperacjaSerwisowa::Pokaz(this, liczbaProb, naWierzchu))
        Abort();
    return true;
}
