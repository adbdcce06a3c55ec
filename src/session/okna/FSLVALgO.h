#pragma once
#include <optional>

#include "FSLVDBDg.h"
#include "USLVDB.h"
#include "powrot.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"

inline namespace slvdb {

// Stands in front of a working session until its user has typed the password again. Gives up after some wrong ones, and
// after so many seconds when there is a limit: the session is then to be ended. While the server can't be reached it
// says so, counts nothing, and goes on with the session once the server is back.
class TFmSLVAutoLogoutPWD : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVAutoLogoutPWD, TFmSLVDBDlgBase)
    static bool Pokaz(TSLVBazaDanych* baza, bool automatyczna, int liczbaProb, int sekundy);

    TFmSLVAutoLogoutPWD(TComponent* wlasciciel, TSLVBazaDanych* baza, bool automatyczna, int liczbaProb, int sekundy)
        : TFmSLVDBDlgBase(wlasciciel), FBaza(baza), FAutomatyczna(automatyczna), FPozostaleProby(liczbaProb),
          FSekundy(sekundy)
    {
    }
    bool CzyMoznaZablokowac() override { return FHasloPoprawne; }    // a window that waited for it may still keep it
    bool CzyCzekacNaPrzywrocenie() override;

protected:
    void Design() override;
    void Construct() override;
    void DoShow() override;
    void DoClose() override;

private:
    void Kontynuuj();
    void Zapytaj();
    void OdbierzOdpowiedz();
    TZapisanyUzytkownik Odpowiedz(const TPytanieOUzytkownika& pytanie, bool jestHaslo);
    void SprawdzHaslo(const AnsiString& haslo, const TZapisanyUzytkownik& uzytkownik);
    void ZakonczProby();
    void ZglosBlad(const AnsiString& tekst);
    void ZapomnijWpisane();
    void TimerAutoCloseTimer();
    void PokazUwage();
    void PokazBladAlboHaslo();
    void PokazOdliczanie();
    int PozostaleSekundy() const;

    TSLVBazaDanych* const FBaza;
    const bool FAutomatyczna;
    int FPozostaleProby;
    int FSekundy;    // of the countdown; 0 none
    bool FHasloPoprawne = false, FZamykanie = false;
    // The clock of the machine, which also counts while it sleeps.
    uint32_t FTickStartu = Ticks(), FTickZegara = Ticks();
    uint32_t FTickPoprzedni = Ticks();    // what is read now was typed later
    bool FPoCzasie = false;               // the countdown was over at the latest call
    uint32_t FTickBledu = 0;
    bool FBlad = false;    // is shown in place of the password

    std::unique_ptr<TPytanieOUzytkownika> FPytanie;    // null: nothing is asked
    uint32_t FTickPytania = 0;
    std::optional<AnsiString> FHaslo;              // waits for the answer
    uint32_t FTickHasla = 0, FTickWpisania = 0;    // when it was read, and typed at the earliest
    bool FBrakSerwera = false;

    TLabel *LblUwaga2 = nullptr, *LblHaslo = nullptr, *LblErr = nullptr, *LblAutoClose = nullptr;
    TSLVEdit* EdHaslo = nullptr;
    TTimer TimerAutoClose{this};
};

}    // namespace slvdb
