#pragma once
#include "FSLVDBDg.h"
#include "vcl/Labels.h"
#include "vcl/Panels.h"
#include "vcl/Printing.h"

// Shows what a program has prepared for printing, prints it or makes a PDF file of it.
class TFmSLVPrintPreview : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVPrintPreview, TFmSLVDBDlgBase)
    // True when closed with the Ok button, which is there only for the export of liabilities.
    static bool Execute(TMPrinter* drukarka);

    TFmSLVPrintPreview(TComponent* wlasciciel, TMPrinter* drukarka) : TFmSLVDBDlgBase(wlasciciel), FDrukarka(drukarka)
    {
    }
    void Rebuild(bool keep);    // true: the document stays where it is still good
    bool CzyEksportDoPlikuDostepny() const;

    void Dispatch(TMessage& komunikat) override;
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

    TMPrintPreview* FPodglad = nullptr;
    TSLVPanel *PanTools = nullptr, *PanPage = nullptr, *PanZoom = nullptr;
    TSLVSpeedButton *SbExport = nullptr, *SbPrint = nullptr, *SbConfig = nullptr, *SbExit = nullptr;
    TLabel* LblZoom = nullptr;
    TSLVComboBox* CbZoom = nullptr;

protected:
    void Design() override;

private:
    void DodajNarzedzia();
    void DodajPodglad();
    void DodajPowiekszenie();
    void PokazStrony(int polozenie);
    void PokazPowiekszenie();
    void UstawSzerokoscStrony();
    void NastepnePowiekszenie(bool wieksze);
    int WpisanePowiekszenie() const;    // -1: none
    void CbZoomChange();
    void CbZoomExit();
    void CbZoomKeyDown(TShortCut& klawisz);

    TMPrinter* const FDrukarka;
    TMPicList FObrazki{nullptr};
};
