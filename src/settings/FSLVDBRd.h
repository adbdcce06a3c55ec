#pragma once
#include <atomic>

#include "FSLVDBDg.h"
#include "tollib/TMSerialPort.h"
#include "tollib/TMThread.h"

// The bar-code reader on a serial port of this workstation, and the window of its settings. Each database object has
// one; programs reach it through TSLVBazaDanych::GetCzytnik and the members beside it.
//
// From a timer the program reports whether it is active, as its window's GetForeground tells, and asks for a code for
// its window in front. So the port is read only while the program is used, and another program may have it meanwhile.
// Let the timer ask twenty times a second, also while work goes on: else a quantity that is typed right behind the code
// begins in the window before.
class TFmSLVDBCzytnik : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVDBCzytnik, TFmSLVDBDlgBase)
    using TFmSLVDBDlgBase::TFmSLVDBDlgBase;
    ~TFmSLVDBCzytnik() override;

    bool CzyZainstalowany() const { return !Trim(FPort.PortName).IsEmpty(); }
    bool CzyObslugiwany() const { return FObslugiwany; }    // is the port being read?
    void AktywujPort(bool otworz, bool zglosBledy);
    void AplikacjaJestTerazAktywna(bool aktywna);
    // The newest code, or the first of those that are waiting, not older than the given part of a day. The window is
    // named by its GetHandle(). It gets what was read while it was in front, but nothing from before another one was.
    bool PodajKodDlaOknaWTimerze(void* okno, AnsiString& kod, TDateTime najstarszy, bool tylkoPierwszy);
    void PokazKonfiguracje(bool otworzPonownie);

    bool CzySkalowac() override { return false; }    // it lives long: scaled anew each time it is shown

protected:
    void Design() override;
    void Construct() override;

private:
    void CzytajPort();    // the thread
    void OdczytajUstawienia();
    bool Konfiguruj();    // true: there are new settings
    void Skaluj();
    void PokazPorty();

    TMSerialPort FPort;
    TMSerialPort FUstawienia;    // never opened: as the window edits them
    TMQueue FKody;
    TMThread FWatek;
    std::atomic<bool> FObslugiwany{false};
    std::atomic<uint32_t> FOdczytano{0};    // when the first code was that the program hasn't asked for yet; 0: none

    bool FKonfiguracjaOtwarta = false;
    bool FNiezapisane = false;    // the settings were accepted but can't be stored: they hold until the program ends
    bool FNieodczytane = false;    // they couldn't be reached
    bool FAplikacjaAktywna = false;
    TDateTime FPierwszePytanie = 0;    // by a window in front, since the program became active; 0: none yet
    void* FOknoOstatnie = nullptr;
    int FWielkoscCzcionki = 0;    // for which the window is scaled; 0: as it was designed

    TSLVComboBox *CbPort = nullptr, *CbBaudRate = nullptr, *CbParity = nullptr, *CbStopBits = nullptr,
                 *CbByteSize = nullptr;
};
