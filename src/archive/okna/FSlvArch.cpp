#include "FSlvArch.h"

#include "USLVDB.h"
#include "USlvArch.h"
#include "rtl/Exceptions.h"
#include "tollib/TxTools.h"
#include "vcl/Application.h"
#include "vcl/Labels.h"

bool TFmSLVArchiwizacja::Pokaz(AnsiString& sciezka)
{
    TStringList sciezki, opisy;
    const auto okno = New<TFmSLVArchiwizacja>(nullptr);
    if (TSLVSkrypt::DostepnePliki(&sciezki, &opisy) == 0) {
        TxTools::MsgBox(okno->Tekst("MsgBox", "Brak konfiguracji archiwizatora"),
                        okno->Tekst("MsgBox_00001", "Archiwizacja"), MB_OK | MB_ICONEXCLAMATION);
        return false;
    }
    okno->CbOpis->GetItems() = opisy;
    okno->CbOpis->SetItemIndex(opisy.GetCount() == 1 ? 0 : -1);
    const bool wybrano = okno->PokazWZapamietanymMiejscu("Okna\\Archiwizacja") == mrOk;
    const int ktory = okno->CbOpis->GetItemIndex();
    if (!wybrano || ktory < 0)
        return false;
    sciezka = sciezki[ktory];
    return true;
}

void TFmSLVArchiwizacja::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvArch", "Archiwizacja - wybierz opcję", 393, 61);
    DodajKontrolki({
        {"LblOpis", NowaKontrolka<TLabel>(), {8, 12, 36, 16}, "Opis:"},
        {"CbOpis", CbOpis, {48, 8, 337, 22}},
    });
    CbOpis->OnChange = [this](TObject*) { OdswiezPrzyciski(); };
    DodajPrzyciski({
        {"OK", "OK", vkF2, [this] { Wybierz(); }, true, "StatBarButtons1Text_00005"},
        {"Anuluj", "Anuluj", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00006"},
    });
}

void TFmSLVArchiwizacja::Wybierz()
{
    AkceptujWszystkieKontrolki();
    if (CbOpis->GetItemIndex() >= 0)
        SetModalResult(mrOk);
}

void TFmSLVArchiwizacja::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    pasek->ButtonByName("OK").SetEnabled(CbOpis->GetItemIndex() >= 0);
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

void TSLVSkrypt::Wypytaj()
{
    AnsiString sciezka;
    if (!TFmSLVArchiwizacja::Pokaz(sciezka))
        Abort();
    SetPath(sciezka);
}

void TSLVSkrypt::WykonajWszystko(TSLVBazaDanych* baza, TZdarzenie onRozlacz, TZdarzenie onPolacz,
                                 std::function<void(TSLVSkrypt*, TSLVSkryptMakro, AnsiString&)> onMakro)
{
    TSLVSkrypt skrypt;
    skrypt.Baza = baza;
    if (baza)
        skrypt.NazwaPolaczenia = baza->FNazwaPolaczenia;
    skrypt.OnRozlacz = std::move(onRozlacz);
    skrypt.OnPolacz = std::move(onPolacz);
    skrypt.OnMakro = std::move(onMakro);
    try {
        skrypt.Wypytaj();
    } catch (...) {
        EMException::ShowExceptionNow(std::current_exception());
        return;
    }
    Application.Redraw();
    skrypt.WykonajPlik();
}
