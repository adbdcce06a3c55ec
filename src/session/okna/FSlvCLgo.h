#pragma once
#include "FSLVDBDg.h"
#include "auto_logout.h"
#include "vcl/Buttons.h"

inline namespace slvdb {

// When a program that nobody uses is locked, and when its user is then logged out. Typed in minutes, in steps of half a
// minute; an empty field switches a time off.
class TFmSLVAutoLogoutCFG : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVAutoLogoutCFG, TFmSLVDBDlgBase)
    // Changes the settings in place; true when they are to be stored. With an imposed override that is on, nobody may.
    static bool Pokaz(TSLVAutoLogoutParams* parametry, bool administrator, bool obslugaNadpisywania,
                      bool nadpisywanieNarzucone);

    TFmSLVAutoLogoutCFG(TComponent* wlasciciel, TSLVAutoLogoutParams* parametry, bool administrator,
                        bool obslugaNadpisywania, bool nadpisywanieNarzucone)
        : TFmSLVDBDlgBase(wlasciciel), FParametry(parametry), FAdministrator(administrator),
          FObslugaNadpisywania(obslugaNadpisywania), FNadpisywanieNarzucone(nadpisywanieNarzucone)
    {
    }
    void PodajTekstKontrolki(AnsiString& tekst, TWinControl* kontrolka, bool doPokazania) override;
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    void Design() override;

private:
    bool CzyMoznaEdytowac() const;
    bool CzyPokazacNadpisywanie() const { return FObslugaNadpisywania || FNadpisywanieNarzucone; }
    bool CzyMoznaZmienicNadpisywanie() const { return CzyMoznaEdytowac() && FObslugaNadpisywania; }
    AnsiString ShowSeconds(int sekundy, bool edycja) const;
    int AcceptSeconds(const AnsiString& tekst) const;
    void DostosujCzas(TMEditor& edytor);
    bool CzyZgodaNaZmianeSieciowa() const;
    void Zapisz();

    TSLVAutoLogoutParams* const FParametry;
    const bool FAdministrator, FObslugaNadpisywania, FNadpisywanieNarzucone;
    const bool FNadpisywaniePoczatkowe = FParametry->GlobalOverride;

    struct TCzas {
        TMEditor* Edytor;
        int TSLVAutoLogoutParams::*Pole;
    };
    TCzas FCzasy[3] = {{nullptr, &TSLVAutoLogoutParams::ToLock},
                       {nullptr, &TSLVAutoLogoutParams::FromLockToLogout},
                       {nullptr, &TSLVAutoLogoutParams::FromPauseToLogout}};
    TSLVCheckBox* CbCalaSiec = nullptr;
};

}    // namespace slvdb
