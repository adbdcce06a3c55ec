#pragma once
#include <optional>

#include "FSLVDBDg.h"
#include "FSlvCHas.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"

enum TSLVKontekstZmianyHasla {
    kontekstWlasneHaslo = 0,
    kontekstNowyUzytkownik = 1,
    kontekstAwaryjny = 2,
    kontekstPrePaid = 3,
    kontekstKodKarty = 4,
};

// Asks twice for a new password or card code, and shows how strong it is. For the user's own also asks for the present
// one, which the new one must differ from.
class TFmSLVDBZmianaHasla : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVDBZmianaHasla, TFmSLVDBDlgBase)
    // The new text, as typed; the caller stores it. False when the user gave up; raises after three wrong present ones.
    static bool PobierzHaslo(TSLVBazaDanych* baza, const AnsiString& identyfikator, AnsiString& haslo,
                             TSLVKontekstZmianyHasla kontekst, int);

    TFmSLVDBZmianaHasla(TComponent* wlasciciel, TSLVBazaDanych* baza, const AnsiString& identyfikator,
                        TSLVKontekstZmianyHasla kontekst, int)
        : TFmSLVDBDlgBase(wlasciciel), FBaza(baza), FIdentyfikator(identyfikator), FKontekst(kontekst)
    {
    }
    void EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl) override;
    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    void Design() override;

private:
    bool CzyWlasne() const { return FKontekst < kontekstNowyUzytkownik || FKontekst > kontekstPrePaid; }
    bool CzyKodKarty() const { return FKontekst == kontekstKodKarty; }
    void DodajMiernik();
    void DostosujDoKontekstu();

    const TSLVUserPwdCfg& GetUsrPwdCfg();
    bool CzyWymaganeSilne();
    int ObliczSileHasla();
    void DostosujWskaznikSilyHasla();

    bool CzyZgodneNoweHasla() const;
    bool CzyObecne(const AnsiString& tekst);
    bool CzyChcePuste() const;
    void Zatwierdz();
    void Odrzuc(const AnsiString& powod, const AnsiString& tytul, TSLVEdit& odNowa);

    TSLVBazaDanych* const FBaza;
    const AnsiString FIdentyfikator;
    const TSLVKontekstZmianyHasla FKontekst;
    int FPozostaleProby = 3;    // to give the present one
    std::optional<TSLVUserPwdCfg> FUserPwdCfg;

    TLabel *LblTytul = nullptr, *LblStareHaslo = nullptr, *LblNoweHaslo = nullptr, *LblPowtorzHaslo = nullptr;
    TLabel* LblCaseSensitive = nullptr;
    TSLVEdit *EdStareHaslo = nullptr, *EdNoweHaslo = nullptr, *EdPowtorzHaslo = nullptr;
    TShape *ShpPrgr1 = nullptr, *ShpPrgr2 = nullptr;
};
