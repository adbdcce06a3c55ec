#include "FSLVDBRd.h"

#include "USLVDB.h"
#include "klucz_ustawien.h"
#include "obrazki.h"
#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "skladanie_kodow.h"
#include "vcl/Application.h"
#include "vcl/Labels.h"

namespace {

constexpr int najwiecejKodow = 100;
constexpr TDateTime czasNaOtwarcie = Seconds(5);    // after the first question

struct TKod {
    AnsiString Kod;
    TDateTime Czas;    // of its last character
    const void* Okno;    // that was in front then
    uint32_t Chwila;    // the same time, as keys are timed
};

void* OknoZPrzodu() { return Seams::ForegroundWindow ? Seams::ForegroundWindow() : nullptr; }

// Of the machine, and yet kept where a program keeps its windows' settings.
TKluczUstawien KluczCzytnika() { return {HKEY_LOCAL_MACHINE, KluczMaszyny("Czytnik").Sciezka, false}; }

// Both ports have the same settings, without their state.
void Przepisz(TMSerialPort& cel, const TMSerialPort& zrodlo)
{
    cel.PortName = zrodlo.PortName;
    cel.BaudRate = zrodlo.BaudRate;
    cel.Parity = zrodlo.Parity;
    cel.StopBits = zrodlo.StopBits;
    cel.ByteSize = zrodlo.ByteSize;
}

void Odczytaj(TMSerialPort& cel)
{
    TMSerialPort port;
    OdczytajZKlucza(KluczCzytnika(), [&](TSLVKonfigReg& klucz) {
        const auto tekst = [&](const char* nazwa) {
            return klucz.ValueExists(nazwa) && klucz.GetDataType(nazwa) == rdString ? klucz.ReadString(nazwa) : "";
        };
        port.PortName = tekst("PortName");
        port.BaudRate = TMSerialPort::String2BaudRate(tekst("BaudRate"), port.BaudRate);
        port.Parity = TMSerialPort::String2Parity(tekst("Parity"), port.Parity);
        port.StopBits = TMSerialPort::String2StopBits(tekst("StopBits"), port.StopBits);
        port.ByteSize = TMSerialPort::String2ByteSize(tekst("ByteSize"), port.ByteSize);
    });
    Przepisz(cel, port);
}

}    // namespace

// ---- Reading

void TFmSLVDBCzytnik::Construct()
{
    TFmSLVDBDlgBase::Construct();
    FPort.RxConstantTimeout = 10;
    FPort.TxConstantTimeout = 3000;
    FKody.OnDeleteData = [](void* kod) { delete static_cast<TKod*>(kod); };
    FWatek.OnProcedure = [this](TMThread*) { CzytajPort(); };
    OdczytajUstawienia();
}

TFmSLVDBCzytnik::~TFmSLVDBCzytnik() { AktywujPort(false, false); }

void TFmSLVDBCzytnik::AktywujPort(bool otworz, bool zglosBledy)
{
    if (!otworz || FKonfiguracjaOtwarta) {
        FWatek.SetAlive(false);
        FWatek.Join();
        FKody.ClearAll();
        FPort.SetActive(false);
        return;
    }
    if (!FPort.GetActive() && CzyZainstalowany())
        try {
            FPort.SetActive(true);
        } catch (const Exception&) {
            if (zglosBledy)
                throw;
        }
    if (FPort.GetActive() && !FWatek.GetAlive()) {
        FKody.ClearAll();
        FPort.PurgeInputBuffer();    // what came while nobody read
        FObslugiwany = true;
        FWatek.SetAlive(true);
    }
}

void TFmSLVDBCzytnik::CzytajPort()
{
    TSkladanieKodow kody([this](const AnsiString& kod) {
        if (!FOdczytano)
            FOdczytano = Ticks();
        FKody.Put(new TKod{kod, Now(), OknoZPrzodu(), Ticks()});
        while (FKody.CountAll() > najwiecejKodow)
            if (void* najstarszy = FKody.GetAny())
                FKody.OnDeleteData(najstarszy);
    });
    try {
        kody.ZacznijWSrodku(Ticks());
        while (!FWatek.GetShouldEnd()) {
            char znaki[100];
            const uint32_t przed = Ticks();    // so long nothing has come, when nothing has
            FPort.Receive(znaki, sizeof znaki);
            kody.Dodaj({znaki, static_cast<size_t>(FPort.GetReceived())}, FPort.GetReceived() ? Ticks() : przed);
            if (FPort.GetReceived() == 0)
                Pause(10);
        }
    } catch (const Exception&) {
        // The reader was unplugged. The program learns it from CzyObslugiwany.
    }
    FObslugiwany = false;
}

void TFmSLVDBCzytnik::AplikacjaJestTerazAktywna(bool aktywna)
{
    if (aktywna && !FAplikacjaAktywna)
        FPierwszePytanie = 0;
    FAplikacjaAktywna = aktywna;
    if (!aktywna)
        AktywujPort(false, false);
}

bool TFmSLVDBCzytnik::PodajKodDlaOknaWTimerze(void* okno, AnsiString& kod, TDateTime najstarszy, bool tylkoPierwszy)
{
    kod = "";
    const TForm* const gorne = Application.GetActiveForm();
    const bool praca = gorne && gorne->ShowsWork;
    if (!praca)
        Application.CodeAwaited = FOdczytano = 0;    // a window takes it now, or none will
    else if (!Application.CodeAwaited)
        Application.CodeAwaited = FOdczytano;
    if (!FObslugiwany && FPort.GetActive())    // a dead port: it is opened anew, not read again
        AktywujPort(false, false);
    if (!FAplikacjaAktywna) {
        if (FObslugiwany)
            AktywujPort(false, false);
        return false;
    }
    void* const zPrzodu = Application.GetDropsInput() ? nullptr : OknoZPrzodu();
    const bool odNowa = !FPierwszePytanie || (FNieodczytane && Now() > FPierwszePytanie + czasNaOtwarcie);
    if (odNowa && okno && zPrzodu == okno) {
        FPierwszePytanie = Now();
        if (!FPort.GetActive())
            OdczytajUstawienia();
    }
    if (!CzyZainstalowany())
        return false;
    if (!FObslugiwany) {
        if (Now() <= FPierwszePytanie + czasNaOtwarcie)
            AktywujPort(true, false);
        return false;
    }

    if (praca)
        return false;    // the codes wait for its end, too
    if (std::exchange(FOknoOstatnie, zPrzodu) != zPrzodu)
        for (int ile = FKody.CountAll(); ile > 0; ile--)    // those for the window that was in front are nobody's
            if (auto* const odczytany = static_cast<TKod*>(FKody.GetAny()))
                odczytany->Okno == zPrzodu ? FKody.Put(odczytany) : FKody.OnDeleteData(odczytany);
    if (!okno || zPrzodu != okno)
        return false;
    while (const std::unique_ptr<TKod> odczytany{static_cast<TKod*>(FKody.GetAny())})
        if (odczytany->Okno == okno && Now() <= odczytany->Czas + najstarszy) {
            kod = odczytany->Kod;
            if (tylkoPierwszy)
                break;
        }
    if (kod.IsEmpty())
        return false;
    Application.CountAsInput();    // a quantity may be typed at once
    // What was typed behind the next code waits for that, such as the key that ends a receipt.
    FKody.SeeOldest([](const void* nastepny) { Application.CodeAwaited = static_cast<const TKod*>(nastepny)->Chwila; });
    return true;
}

// ---- Settings

// They may lie in the database: it can't be reached before the login, and while a progress window is in front it
// belongs to the work behind. So a program that can't read them yet goes on, and they are read again at the first
// question; when that came before the login, every five seconds.
void TFmSLVDBCzytnik::OdczytajUstawienia()
{
    FNieodczytane = false;
    try {
        if (!FNiezapisane)
            Odczytaj(FPort);
    } catch (const Exception&) {
        FNieodczytane = true;
    }
}

void TFmSLVDBCzytnik::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVDBRd", "Konfiguracja czytnika kodów kreskowych", 353, 156);
    TImage* Image = nullptr;
    DodajKontrolki({
        {"Image", Image, {8, 8, 32, 32}},
        {"LblPort", NowaKontrolka<TLabel>(), {48, 12, 80, 16}, "Port:"},
        {"CbPort", CbPort, {136, 8, 209, 24}},
        {"LblBaudRate", NowaKontrolka<TLabel>(), {48, 36, 80, 16}, "Prędkość:"},
        {"CbBaudRate", CbBaudRate, {136, 32, 209, 24}},
        {"LblParity", NowaKontrolka<TLabel>(), {48, 60, 80, 16}, "Parzystość"},
        {"CbParity", CbParity, {136, 56, 209, 24}},
        {"LblStopBits", NowaKontrolka<TLabel>(), {48, 84, 80, 16}, "Bity stopu:"},
        {"CbStopBits", CbStopBits, {136, 80, 209, 24}},
        {"LblByteSize", NowaKontrolka<TLabel>(), {48, 108, 80, 16}, "Rozmiar bajtu:"},
        {"CbByteSize", CbByteSize, {136, 104, 209, 24}},
    });
    Image->SetPicture(Obrazek("przyciski", "Serial"));
    const auto lista = [this](TSLVComboBox* pole, void (*pozycje)(TStringList&), auto TMSerialPort::* ustawienie, auto zTekstu) {
        pozycje(pole->GetItems());
        DodajReguly({{pole, [=, this] { FUstawienia.*ustawienie = zTekstu(pole->GetText(), FUstawienia.*ustawienie); },
                      [=, this] { pole->SetItemIndex(FUstawienia.*ustawienie); }}});
    };
    lista(CbBaudRate, TMSerialPort::BaudRateStrings, &TMSerialPort::BaudRate, TMSerialPort::String2BaudRate);
    lista(CbParity, TMSerialPort::ParityStrings, &TMSerialPort::Parity, TMSerialPort::String2Parity);
    lista(CbStopBits, TMSerialPort::StopBitStrings, &TMSerialPort::StopBits, TMSerialPort::String2StopBits);
    lista(CbByteSize, TMSerialPort::ByteSizeStrings, &TMSerialPort::ByteSize, TMSerialPort::String2ByteSize);
    CbPort->SetStyle(csDropDown);
    DodajReguly({{CbPort, [this] { FUstawienia.PortName = CbPort->GetItemIndex() == 0 ? "" : Trim(CbPort->GetText()); },
                  [this] { PokazPorty(); }}});
    DodajPrzyciski({
        {"OK", "Wyjście z zapisem", vkF2, Zamknij(mrOk), true, "StatBarButtons1Text_00001"},
        {"Anuluj", "Wyjście bez zapisu", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00002"},
    });
}

// A port that was typed, or is unplugged at the moment, joins the list and stays chosen.
void TFmSLVDBCzytnik::PokazPorty()
{
    TStringList porty, wlasneNazwy;
    porty.SetText(Tekst("CbPortItems",
                        "<brak czytnika>\r\nCOM1\r\nCOM2\r\nCOM3\r\nCOM4\r\nCOM5\r\nCOM6\r\nCOM7\r\nCOM8"));
    TMSerialPort::PortNames(wlasneNazwy);
    for (const AnsiString& nazwa : wlasneNazwy)
        porty.Add(nazwa);
    const AnsiString port = Trim(FUstawienia.PortName);
    int ktory = port.IsEmpty() ? 0 : porty.IndexOf(port);
    if (ktory < 0)
        ktory = porty.Add(port);
    CbPort->GetItems() = porty;
    CbPort->SetItemIndex(ktory);
}

void TFmSLVDBCzytnik::Skaluj()
{
    int wielkosc = 0, domyslna = 0;
    TSLVBazaDanych::CzySkalowanieOkien(wielkosc, domyslna);
    const int obecna = std::exchange(FWielkoscCzcionki, wielkosc);
    if (wielkosc != (obecna ? obecna : domyslna))
        SkalujFormularz(wielkosc, obecna ? obecna : domyslna);
}

// The settings hold from now on, also when they can't be stored.
bool TFmSLVDBCzytnik::Konfiguruj()
{
    const TSubstitute otwarta(FKonfiguracjaOtwarta, true);
    AktywujPort(false, false);
    Skaluj();
    OdczytajUstawienia();
    Przepisz(FUstawienia, FPort);
    if (PokazWZapamietanymMiejscu("Formularze\\Czytnik") != mrOk)
        return false;
    Przepisz(FPort, FUstawienia);
    FNiezapisane = true;
    TSLVBazaDanych::TestPrzedZapisemLocalMachine(true);
    ZapiszPola(KluczCzytnika(), {{"PortName", FPort.PortName},
                                 {"BaudRate", TMSerialPort::BaudRate2String(FPort.BaudRate)},
                                 {"Parity", TMSerialPort::Parity2String(FPort.Parity)},
                                 {"StopBits", TMSerialPort::StopBits2String(FPort.StopBits)},
                                 {"ByteSize", TMSerialPort::ByteSize2String(FPort.ByteSize)}});
    FNiezapisane = false;
    return true;
}

void TFmSLVDBCzytnik::PokazKonfiguracje(bool otworzPonownie)
{
    if (FKonfiguracjaOtwarta)
        return;
    const bool zmieniona = Konfiguruj();
    if (otworzPonownie && CzyZainstalowany())
        AktywujPort(true, zmieniona);
}

// ---- Of the database object

TFmSLVDBCzytnik* TSLVBazaDanych::GetCzytnik()
{
    if (!FCzytnik)
        FCzytnik = New<TFmSLVDBCzytnik>(nullptr);
    return FCzytnik.get();
}

bool TSLVBazaDanych::GetCzytnikZainstalowany() { return GetCzytnik()->CzyZainstalowany(); }

bool TSLVBazaDanych::GetCzytnikObslugiwany() { return GetCzytnik()->CzyObslugiwany(); }

void TSLVBazaDanych::PokazKonfiguracjeCzytnika(bool otworzPonownie) { GetCzytnik()->PokazKonfiguracje(otworzPonownie); }

void TSLVBazaDanych::AplikacjaJestTerazAktywna(bool aktywna) { GetCzytnik()->AplikacjaJestTerazAktywna(aktywna); }

bool TSLVBazaDanych::PodajKodDlaOknaWTimerze(void* okno, AnsiString& kod, TDateTime najstarszy, bool tylkoPierwszy)
{
    return GetCzytnik()->PodajKodDlaOknaWTimerze(okno, kod, najstarszy, tylkoPierwszy);
}
