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
    constexpr TStylNapisu uwaga{.Kolor = clMaroon}, srodek{.Kolor = clMaroon, .Wyrownanie = taCenter};
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVDBHA", "Weryfikacja hasła użytkownika", 383, 178);
    TImage* obrazek;
    const auto napis = NowaKontrolka<TLabel>();
    const auto wiersz = [](int gora) { return TMiejsce{8, gora, 367, 16}; };
    const auto obok = [](int gora) { return TMiejsce{82, gora, 297, 16}; };    // of the picture
    DodajKontrolki({
        // clang-format off
        {"LblUwaga1", napis,   wiersz(8),          "UWAGA: Operacje serwisowe są potencjalnie niebezpieczne", nullptr, srodek},
        {"LblUwaga2", napis,   wiersz(24),         "dla danych do tej pory zgromadzonych w bazie.", "LblUwagaCaption_00001", srodek},
        {"ImgUwaga",  obrazek, {8, 42, 65, 64}},
        {"LblUwaga3", napis,   obok(48),           "Dokonanych zmian nie da się już cofnąć, dlatego", "LblUwagaCaption_00002", uwaga},
        {"LblUwaga4", napis,   obok(64),           "ważne jest żeby były one dokładnie przemyślane.", "LblUwagaCaption_00003", uwaga},
        {"LblUwaga5", napis,   obok(80),           "Zaleca się wcześniejszą archiwizację bazy.", "LblUwagaCaption_00004", uwaga},
        {"LblUwaga6", napis,   {16, 109, 359, 16}, "Jeżeli jesteś pewien że należy kontynuować,", "LblUwagaCaption_00005"},
        {"LblHaslo",  napis,   {16, 130, 160, 16}, "to wprowadź swoje hasło:"},
        {"EdHaslo",   EdHaslo, {180, 127, 195, 23}},
        // clang-format on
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
