#pragma once
#include "rtl/Exceptions.h"

// Base of the family's exceptions: a number and an area give the code text, such as SLV/DB/1014.
// Texts are looked up at each call, so they follow the language in use.
class ESLVExceptionBase : public EMException {
public:
    ESLVExceptionBase(int kod, const Exception* przyczyna);

    int GetKod() const { return FKod; }
    AnsiString MacCode() const override;
    AnsiString MacMessage() const override;
    AnsiString MacDescription() const override;
    void Assign(const EMException* zrodlo) override;

    virtual AnsiString GetSLVCodePrefix() const = 0;
    // Leaves both texts as they are when the code is unknown.
    virtual void GetSLVAttributes(AnsiString& komunikat, AnsiString& opis) const = 0;

private:
    int FKod;
};

inline namespace slvdb {

// The exception's topics as logs show them. Drivers put the engine's own number and state there.
AnsiString TematyBledu(const EMException& blad);

}    // namespace slvdb
