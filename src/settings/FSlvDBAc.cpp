#include "FSlvDBAc.h"

#include "obrazki.h"
#include "prawo_zapisu.h"
#include "rtl/Exceptions.h"
#include "rtl/System.h"
#include "vcl/Labels.h"

void TFmSLVDBNoUserPrivileges::Pokaz(bool autostart) { TPrawoZapisu::ZglosBrak(autostart); }

void TFmSLVDBNoUserPrivileges::PokazOkno(const AnsiString& tytul)
{
    const auto okno = New<TFmSLVDBNoUserPrivileges>(nullptr);
    okno->SetText(tytul);
    okno->PokazWZapamietanymMiejscu("Okna\\BrakUprawnienDoRejestru");
}

void TFmSLVDBNoUserPrivileges::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvDBAc", "", 575, 428);
    TImage* ilustracja;
    const auto napis = NowaKontrolka<TLabel>();
    DodajKontrolki({
        // clang-format off
        {"Lbl1",   napis,      {8, 8, 559, 16},     "W systemie operacyjnym jest włączona Kontrola Konta Użytkownika (UAC)."},
        {"Label1", napis,      {8, 30, 559, 16},    "Program próbuje zapisać na stanowisku ustawienia, które wolno zmieniać tylko użytkownikowi"},
        {"Lbl3",   napis,      {8, 46, 559, 16},    "o uprawnieniach administratora. Jeśli takie ustawienia mają być zapisywane, należy uruchomić"},
        {"Lbl4",   napis,      {8, 62, 559, 16},    "aplikację w trybie administratora (menu prawego przycisku, opcja \"uruchom jako administrator\")..."},
        {"Img1",   ilustracja, {62, 90, 451, 267}},
        {"Lbl5",   napis,      {8, 369, 559, 16},   "i w oknie, które się pojawi, zezwolić na wprowadzanie zmian przez program na tym komputerze."},
        // clang-format on
    });
    ilustracja->SetStretch(true);
    ilustracja->SetPicture(Obrazek("inne", "Administrator"));
    DodajPrzyciski({{"Anuluj", "Powrót", vkEscape, Zamknij(mrCancel)}});
}

bool TFmSLVDBNoUserPrivileges::IsRunAsAdmin() { return Rights::IsAdministrator(); }

bool TFmSLVDBNoUserPrivileges::CzyJestDostepDoLocalMachineSoftwareTolvar()
{
    try {
        return TPrawoZapisu::Sprawdz();
    } catch (const Exception&) {
        return false;
    }
}
