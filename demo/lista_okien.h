// A list from which each window is opened: by F2, Enter or a double click. An example of how a window is written.
#pragma once
#include "FSLVDBDg.h"

class TFmListaOkien : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmListaOkien, TFmSLVDBDlgBase)
    struct TPozycja {
        const char* Nazwa;
        std::function<void()> Otworz;
    };
    TFmListaOkien(const char* tytul, std::vector<TPozycja> pozycje)
        : TFmSLVDBDlgBase(nullptr), FTytul(tytul), FPozycje(std::move(pozycje))
    {
    }

protected:
    void Design() override
    {
        TFmSLVDBDlgBase::Design();
        OpiszOkno("", FTytul, 360, 235);
        DodajKontrolki({{"Lista", FLista, {10, 10, 340, 195}}});
        TStringList nazwy;
        for (const TPozycja& pozycja : FPozycje)
            nazwy.Add(pozycja.Nazwa);
        FLista->SetItems(nazwy);
        FLista->SetItemIndex(0);
        FLista->OnDblClick = [this](TObject*) { StatBar->ButtonByName("Otworz").DoClick(); };
        DodajPrzyciski({
            {"Otworz", "Otwórz", vkF2, [this] { FPozycje[static_cast<size_t>(FLista->GetItemIndex())].Otworz(); }},
            {"Anuluj", "Koniec", vkEscape, Zamknij(mrCancel)},
        });
    }
    void EnterNaKontrolce(TWinControl*, bool& dalej, bool) override
    {
        dalej = false;
        StatBar->ButtonByName("Otworz").DoClick();
    }

private:
    const char* const FTytul;
    const std::vector<TPozycja> FPozycje;
    TListBox* FLista = nullptr;
};
