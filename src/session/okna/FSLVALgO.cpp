#include "FSLVALgO.h"

#include <algorithm>

#include "USLVDBEr.h"
#include "obrazki.h"
#include "vcl/Application.h"
#include "wyglad_opisow.h"

namespace {

constexpr int sekundyBledu = 2;
constexpr uint32_t cierpliwosc = 3000, przerwaPytan = 5000;    // milliseconds: for an answer, between questions
constexpr uint32_t przerwaPisania = 300;                       // then he has stopped typing
constexpr uint32_t waznoscHasla = 30'000;                      // then whoever typed it may have gone

// Questions to a server that hung when the screen closed: nobody waits for them, nor does the end of the program.
auto& porzucone = *new std::vector<std::unique_ptr<TPytanieOUzytkownika>>;

}    // namespace

bool TFmSLVAutoLogoutPWD::Pokaz(TSLVBazaDanych* baza, bool automatyczna, int liczbaProb, int sekundy)
{
    const auto okno = New<TFmSLVAutoLogoutPWD>(nullptr, baza, automatyczna, liczbaProb, sekundy);
    return okno->PokazWZapamietanymMiejscu("Okna\\AutoLogoutPWD") == mrOk && okno->FHasloPoprawne;
}

void TFmSLVAutoLogoutPWD::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVALGO", "Blokada sesji", 432, 138);
    TLabel* powod;
    TImage* obrazek;
    DodajKontrolki({
        // clang-format off
        {"LblUwaga1",    powod,                   {8, 8, 416, 16},   "", nullptr, naglowek},
        {"LblUwaga2",    LblUwaga2,               {8, 26, 416, 16},  "", nullptr, naglowek},
        {"ImgPWD",       obrazek,                 {16, 50, 32, 32}},
        {"LblHaslo",     LblHaslo,                {80, 58, 40, 16},  "Hasło:"},
        {"EdHaslo",      EdHaslo,                 {130, 54, 200, 24}},
        {"LblErr",       LblErr,                  {80, 58, 340, 16}, "", nullptr, {.Kolor = clRed, .Pogrubiony = true}},
        {"LblAutoClose", LblAutoClose,            {80, 90, 340, 16}, "", nullptr, {.Kolor = niebieski}},
        // clang-format on
    });
    powod->SetText(FAutomatyczna
                       ? Tekst("TFmSLVAuLblUwagaCaption", "Automatyczna blokada po braku aktywności użytkownika.")
                       : Tekst("TFmSLVAuLblUwagaCaption_00001", "Blokada - przerwa w pracy."));
    obrazek->SetPicture(Obrazek("okna", "KLUCZ"));
    EdHaslo->SetPassword(true);
    PokazUwage();
    LblErr->SetVisible(false);
    LblAutoClose->SetVisible(false);
    DodajPrzyciski({
        {"OK", "Kontynuacja", vkF2, [this] { Kontynuuj(); }},
        {"Anuluj", "Zamknięcie sesji", vkF10,
         [this] {
             FZamykanie = !FHasloPoprawne;    // else it is meant for the window below
             if (FZamykanie)
                 SetModalResult(mrCancel);
         }},
    });
}

void TFmSLVAutoLogoutPWD::Construct()
{
    TimerAutoClose.SetInterval(100);
    TimerAutoClose.OnTimer = [this](TObject*) { TimerAutoCloseTimer(); };
    OnCloseQuery = [this](TObject*, bool& mozna) { mozna = FZamykanie; };
}

void TFmSLVAutoLogoutPWD::DoShow()
{
    TFmSLVDBDlgBase::DoShow();
    FTickZegara = FTickPoprzedni = Ticks();    // it may have waited for a minimised program
    TimerAutoClose.SetEnabled(true);
}

void TFmSLVAutoLogoutPWD::DoClose()
{
    TimerAutoClose.SetEnabled(false);
    std::erase_if(porzucone, [](const auto& pytanie) { return !pytanie->GetTrwa(); });
    if (FPytanie)
        porzucone.push_back(std::move(FPytanie));
    TFmSLVDBDlgBase::DoClose();
}

// A minimised program is logged out without the screen ever being seen.
bool TFmSLVAutoLogoutPWD::CzyCzekacNaPrzywrocenie()
{
    return (FSekundy <= 0 || PozostaleSekundy() > 0) && TFmSLVDBDlgBase::CzyCzekacNaPrzywrocenie();
}

// ---- The password

// What is typed from now on is the next try.
void TFmSLVAutoLogoutPWD::Kontynuuj()
{
    if (FHasloPoprawne || FPozostaleProby < 1 || ((FHaslo || FBlad) && EdHaslo->GetText().IsEmpty()))
        return;
    AkceptujWszystkieKontrolki();
    FBlad = false;
    FHaslo = EdHaslo->GetText();
    FTickHasla = Ticks();
    FTickWpisania = FTickPoprzedni;
    EdHaslo->SetText("");
    Zapytaj();
}

void TFmSLVAutoLogoutPWD::Zapytaj()
{
    if (FPytanie)
        return;
    FPytanie = std::make_unique<TPytanieOUzytkownika>(*FBaza);
    FTickPytania = Ticks();
}

// While the server is away it is asked again and again, so that the person sees when it is back. A password doesn't
// wait for that, nor for a server that hangs or for long work.
void TFmSLVAutoLogoutPWD::OdbierzOdpowiedz()
{
    if (FHaslo && Ticks() - FTickWpisania > waznoscHasla)
        FHaslo.reset();
    if (!FPytanie || FPytanie->GetTrwa()) {
        if (!FPytanie && FBrakSerwera && Ticks() - FTickPytania > przerwaPytan)
            Zapytaj();
        FBrakSerwera = FBrakSerwera || (FPytanie && Ticks() - FTickPytania > cierpliwosc);
        return;
    }
    if (Application.GetActiveForm() != this)    // work that covers the screen has the main connection for itself
        return;
    if (FHaslo && Ticks() - FTickBledu <= sekundyBledu * 1000)    // typing on at once doesn't make guessing faster
        return;
    const auto pytanie = std::move(FPytanie);
    const auto haslo = std::exchange(FHaslo, std::nullopt);
    try {
        const TZapisanyUzytkownik uzytkownik = Odpowiedz(*pytanie, haslo.has_value());
        if (haslo && Ticks() - FTickWpisania <= waznoscHasla)    // the main connection may have hung
            SprawdzHaslo(*haslo, uzytkownik);
        FBrakSerwera = false;
    } catch (const ESLVDBError& blad) {
        FBrakSerwera = blad.GetKod() != bladBrakUzytkownika;
        if (haslo && !FBrakSerwera)
            ZakonczProby();
    } catch (const std::exception&) {
        FBrakSerwera = true;
    }
}

// An account may be limited to one connection, and a server full: it then refuses at once, and the main one serves.
TZapisanyUzytkownik TFmSLVAutoLogoutPWD::Odpowiedz(const TPytanieOUzytkownika& pytanie, bool jestHaslo)
{
    try {
        return pytanie.Odpowiedz();
    } catch (const ESLVDBError&) {
        throw;
    } catch (const std::exception&) {
        if (!jestHaslo || Ticks() - FTickPytania > cierpliwosc)
            throw;
    }
    return ZapisanyUzytkownik(*FBaza);
}

void TFmSLVAutoLogoutPWD::SprawdzHaslo(const AnsiString& haslo, const TZapisanyUzytkownik& uzytkownik)
{
    if (!CzyZgodneHaslo(*FBaza, haslo, uzytkownik)) {
        FPozostaleProby--;
        ZglosBlad(Tekst("MAuTimerAutLblErrCaption_00001", "Nieprawidłowe hasło."));
    } else if (FBaza->PolaczPonownie()) {
        FHasloPoprawne = Ticks() - FTickWpisania <= waznoscHasla;    // that may have taken long
    } else {
        ZakonczProby();
    }
}

// The user or his session is no more.
void TFmSLVAutoLogoutPWD::ZakonczProby()
{
    FPozostaleProby = 0;
    ZglosBlad(Tekst("MAuTimerAutLblErrCaption", "Wystąpił błąd podczas weryfikacji hasła."));
}

// Nobody may be there to close a message box: what went wrong stands in the window for a while.
void TFmSLVAutoLogoutPWD::ZglosBlad(const AnsiString& tekst)
{
    LblErr->SetText(tekst);
    FTickBledu = Ticks();
    FBlad = true;
}

// The program stood still for long: whoever has typed meanwhile may have gone.
void TFmSLVAutoLogoutPWD::ZapomnijWpisane()
{
    Application.DropInput();
    FHaslo.reset();
    FHasloPoprawne = false;
    EdHaslo->SetText("");
}

// ---- Time

int TFmSLVAutoLogoutPWD::PozostaleSekundy() const { return std::max(FSekundy - SecondsSince(FTickStartu), 0); }

void TFmSLVAutoLogoutPWD::TimerAutoCloseTimer()
{
    const uint32_t poprzedni = std::exchange(FTickZegara, Ticks()), odPoprzedniego = FTickZegara - poprzedni;
    if (Application.GetActiveForm() == this)    // else keys wait below work that covers the screen
        FTickPoprzedni = poprzedni;
    TimerAutoClose.SetEnabled(true);      // doesn't make up for a late call: keys are read before the next one
    if (odPoprzedniego > waznoscHasla)    // other work hung
        ZapomnijWpisane();
    if (FBrakSerwera)
        FTickStartu += odPoprzedniego;    // nobody could come back
    if (!FHasloPoprawne && !FZamykanie)
        OdbierzOdpowiedz();
    const uint32_t zawieszenie = Ticks() - std::exchange(FTickZegara, Ticks());
    FTickStartu += zawieszenie;    // a connection that hung: nobody could type
    if (zawieszenie > waznoscHasla)
        ZapomnijWpisane();
    if (!FHasloPoprawne && !FZamykanie) {
        PokazUwage();
        FBlad = FBlad && Ticks() - FTickBledu <= sekundyBledu * 1000;
        PokazBladAlboHaslo();
        PokazOdliczanie();
        // A password that was typed in time is still looked at. The program has read it by the next call.
        const bool odczytane = std::exchange(FPoCzasie, FSekundy > 0 && PozostaleSekundy() == 0);
        FZamykanie = !FBlad && (FPozostaleProby < 1 || (!FHaslo && FPoCzasie && odczytane));
    }
    if (FZamykanie)
        return SetModalResult(mrCancel);
    // Who has typed on since, such as his password once more, hasn't seen that it was right: it must not get into his
    // document.
    const bool pisze =
        static_cast<int>(Application.KeyPressed - FTickHasla) > 0 && Ticks() - Application.KeyPressed < przerwaPisania;
    if (FHasloPoprawne && !pisze) {
        TimerAutoClose.SetEnabled(false);    // kept open by a window above, it would end the next lock
        Application.SetLock(TApplication::lkOpen);
        SetModalResult(mrOk);
    }
}

void TFmSLVAutoLogoutPWD::PokazUwage()
{
    LblUwaga2->SetText(FPozostaleProby < 1 ? Tekst("LblUwagaKoniecProb", "Sesja zostanie zamknięta.")
                       : FBrakSerwera
                           ? Tekst("LblUwagaBrakSerwera", "Serwer bazy danych nie odpowiada. Poczekaj chwilę.")
                       : FHaslo ? Tekst("LblUwagaSprawdzanie", "Trwa sprawdzanie hasła.")
                                : Tekst("LblUwagaCaption_00001", "Aby kontynuować pracę, należy wpisać hasło."));
}

// The time in which nothing can be typed is added to the countdown.
void TFmSLVAutoLogoutPWD::PokazBladAlboHaslo()
{
    if (FBlad == LblErr->GetVisible())
        return;
    LblErr->SetVisible(FBlad);
    LblHaslo->SetVisible(!FBlad);
    EdHaslo->SetVisible(!FBlad);
    if (!FBlad)
        PokazKontrolke(EdHaslo);
    else if (FSekundy > 0)
        FSekundy += sekundyBledu;
    EdHaslo->Select(EdHaslo->GetText().Length(), 0);    // typing goes on meanwhile
}

void TFmSLVAutoLogoutPWD::PokazOdliczanie()
{
    LblAutoClose->SetVisible(FSekundy > 0 && !FBlad);
    const int sekundy = PozostaleSekundy();
    AnsiString tekst = Tekst("TFmSLVAuTimerAutstr", "Automatyczne zamknięcie okna za: ");
    if (sekundy >= 60)
        tekst += ToText(sekundy / 60) + Tekst("TFmSLVAuTimerAutstr_00001", " min ");
    LblAutoClose->SetText(tekst + ToText(sekundy % 60) + Tekst("TFmSLVAuTimerAutstr_00002", " s"));
}
