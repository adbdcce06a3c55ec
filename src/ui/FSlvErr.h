#pragma once
#include "FSLVDBDg.h"
#include "vcl/Dialogs.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"

inline namespace slvdb {

// An error: its message or, at the user's wish, the details too, and then the earlier errors of this program.
class TFmSLVErrorDetails : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVErrorDetails, TFmSLVDBDlgBase)
    static void Pokaz(TMExceptionDialog* nadawca, int* x, int* y, const EMException*);    // round that point

    // As TMExceptionDialog::ShowSingleError.
    using TPobierzBlad =
        std::function<void(int& numer, AnsiString& tytul, AnsiString& komunikat, AnsiString& szczegoly, int& flagi)>;
    TFmSLVErrorDetails(TComponent* wlasciciel, TPobierzBlad pobierzBlad)
        : TFmSLVDBDlgBase(wlasciciel), FPobierzBlad(std::move(pobierzBlad))
    {
    }
    void WypelnijOkno();

    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;
    void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl) override;
    void MemKeyDown(TObject* nadawca, TShortCut& klawisz);

    TImage* ImgIcon = nullptr;
    TSLVMemo *MemMessage = nullptr, *MemDetails = nullptr;

protected:
    void Design() override;

private:
    void UstawKroki(int flagi);
    void OdswiezKroki();    // another error has joined those that it shows
    void PokazIkonke(int flagi);
    void PrzelaczSzczegoly();
    bool PokazInny(bool wczesniejszy);    // false when there is none

    const TPobierzBlad FPobierzBlad;
    TMPicList FObrazkiPrzyciskow{nullptr};
    bool FSzczegoly = false;
    int FNumerBledu = 0;    // 0: the one that is being reported; higher numbers are earlier ones, lower ones later
    bool FJestPoprzedni = false, FJestNastepny = false;
};

}    // namespace slvdb
