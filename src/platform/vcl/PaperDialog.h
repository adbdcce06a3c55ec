#pragma once
#include "vcl/Forms.h"
#include "vcl/Lists.h"
#include "vcl/StatusBar.h"

inline namespace vcl {

// Asks for the size and direction of the paper.
class TFmPaper : public TForm {
    RTL_CLASS(TFmPaper, TForm)
    TFmPaper() : TForm(nullptr) {}
    // Tenths of a millimetre; true when the user confirmed them. An unusual size stays unless another one is chosen.
    static bool Ask(int& width, int& height);

    TSLVComboBox *Size = nullptr, *Direction = nullptr;

protected:
    void Design() override;
    bool GetBaseFont(int& size, int& designed) override;   // that of the window below
};

}    // namespace vcl
