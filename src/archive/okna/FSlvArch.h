#pragma once
#include "FSLVDBDg.h"

inline namespace slvdb {

// Lets a person choose one of the archive scripts by its description.
class TFmSLVArchiwizacja : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVArchiwizacja, TFmSLVDBDlgBase)
    using TFmSLVDBDlgBase::TFmSLVDBDlgBase;
    static bool Pokaz(AnsiString& sciezka);    // false: there is none, which a message says, or none was chosen

    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    void Design() override;

private:
    void Wybierz();

    TSLVComboBox* CbOpis = nullptr;
};

}    // namespace slvdb
