#pragma once
#include "vcl/Forms.h"
#include "vcl/Lists.h"
#include "vcl/StatusBar.h"

inline namespace vcl {

// Asks for the size and direction of the paper.
class TFmPaper : public TForm {
    RTL_CLASS(TFmPaper, TForm)
    TFmPaper() : TForm(nullptr) {}
    // Tenths of a millimetre; true when the user confirmed them. The program's own size, such as a label's, is offered
    // beside the usual ones.
    static bool Ask(int& width, int& height, int ownWidth, int ownHeight);

    TSLVComboBox *Size = nullptr, *Direction = nullptr;

protected:
    void Design() override;
    bool GetBaseFont(int& size, int& designed) override;   // that of the window below
};

}    // namespace vcl
