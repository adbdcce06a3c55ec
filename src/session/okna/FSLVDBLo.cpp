#include "FSLVDBLo.h"

#include <algorithm>

#include "DSlvDbGE.h"
#include "FSlvDBPg.h"
#include "Fslvdeal.h"
#include "USLVDBEr.h"
#include "logowanie.h"
#include "obrazki.h"
#include "rtl/Program.h"
#include "rtl/Seams.h"
#include "tollib/TMConfig.h"
#include "tollib/TMLgTools.h"
#include "vcl/Labels.h"

namespace {

bool CzyToSamo(const AnsiString& a, const AnsiString& b) { return AnsiCompareText(Trim(a), Trim(b)) == 0; }

void PokazBlad(const std::exception_ptr& blad)
{
    try {
        std::rethrow_exception(blad);
    } catch (const Exception&) {
        if (TFmSLVDBLogin::UkryjBledyCpar)
            return;
    } catch (...) {    // nobody expects these
    }
    EMException::ShowExceptionNow(blad);
}

// A change of user that fails half-way leaves everything to the former one, unless the connection is lost: then nobody
// is logged in.
class TPoprzedniUzytkownik {
public:
    explicit TPoprzedniUzytkownik(TSLVBazaDanych& baza) : FBaza(baza), FUzytkownik(baza.Uzytkownik()) {}
    void Przywroc()
    {
        if (FBaza.GetPolaczenieAktywne())
            FBaza.Uzytkownik() = FUzytkownik;
        TSLVBazaDanych::LangUse(FJezyk);
    }

private:
    TSLVBazaDanych& FBaza;
    const TSLVUzytkownik FUzytkownik;
    const AnsiString FJezyk = TSLVBazaDanych::LangUsed();
};

// Above windows of a user who was logged out nothing else takes keys.
void ZapytajNastepnego(const std::function<void()>& pokaz)
{
    Application.GetLock() == TApplication::lkClosing ? Application.Ask(pokaz) : pokaz();
}

// The next login ends the lock. So does one that came to nothing, unless windows are still to be closed: the program
// has no connection then, and must not stay dead.
struct TKoniecBlokady {
    const TSLVBazaDanych& Baza;
    ~TKoniecBlokady()
    {
        if (Baza.FUzId >= 0 && Application.GetLock() == TApplication::lkClosing)
            TDmSLVDBGraphEnvResources::OnUserChanged(&Baza);
        else if (!TDmSLVDBGraphEnvResources::AutoLogoutModalFormsCount())
            Application.EndClosing();
    }
};

// That the server can't be reached is told like a lost connection. A missing data source has a sentence of its own.
void PolaczZSerwerem(TSLVBazaDanych& baza)
{
    try {
        baza.WewnPolacz();
    } catch (const ESLVDBError&) {
        throw;
    } catch (const EMException& blad) {
        if (blad.GetCause())
            throw;
        throw ESLVDBError(bladBrakPolaczenia, "", &blad);
    }
}

}    // namespace

TFmSLVDBLogin::TFmSLVDBLogin(TComponent* wlasciciel, TSLVBazaDanych* baza, int liczbaProb, bool trybLogowania,
                             bool trybZmianyUzytkownika, bool moznaZmienicPolaczenie)
    : TFmSLVDBDlgBase(wlasciciel), FBaza(baza), FPozostaleProby(std::max(liczbaProb, 1)), FTrybLogowania(trybLogowania),
      FTrybZmianyUzytkownika(trybZmianyUzytkownika), FMoznaZmienicPolaczenie(moznaZmienicPolaczenie)
{
}

void TFmSLVDBLogin::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVDBLo", "Weryfikacja hasła użytkownika", 379, 111);
    SetText(FTrybLogowania           ? Tekst("FmCaption", "Identyfikacja użytkownika")
            : FTrybZmianyUzytkownika ? Tekst("FmCaption_00002", "Zmiana użytkownika")
                                     : Tekst("FmCaption_00001", "Weryfikacja hasła użytkownika"));
    TImage* obrazek;
    DodajKontrolki({
        {"Image1", obrazek, {4, 8, 32, 32}},
        {"LblPolaczenie", NowaKontrolka<TLabel>(), {44, 12, 80, 16}, "Połączenie:"},
        {"CbPolaczenie", CbPolaczenie, {130, 8, 240, 23}},
        {"LblIdentyfikator", NowaKontrolka<TLabel>(), {44, 38, 80, 16}, "Identyfikator:"},
        {"EdIdentyfikator", EdIdentyfikator, {130, 34, 240, 23}},
        {"LblHaslo", NowaKontrolka<TLabel>(), {44, 64, 80, 16}, "Hasło:"},
        {"EdHaslo", EdHaslo, {130, 60, 240, 23}},
    });
    obrazek->SetPicture(Obrazek("okna", "KLUCZ"));
    CbPolaczenie->SetDropDownCount(20);
    CbPolaczenie->OnDropDown = [this](TObject*) { UstawSzerokoscListy(CbPolaczenie); };
    EdHaslo->SetPassword(true);
    EdIdentyfikator->OnChange = [this](TObject*) { OdswiezPrzyciski(); };
    DodajReguly({
        {CbPolaczenie, [this] { PrzyjmijPolaczenie(); },
         [this] {
             WybierzPolaczenie(FBaza->GetPolaczenieAktywne() ? FBaza->FNazwaPolaczenia : AnsiString());
             CbPolaczenie->SetEnabled(CzyWybiera());
             CbPolaczenie->SetHint(CbPolaczenie->GetText());    // long names are cut
         }},
        {EdIdentyfikator, nullptr,
         [this] {
             EdIdentyfikator->SetEnabled(FBaza->GetPolaczenieAktywne() && (FTrybLogowania || FTrybZmianyUzytkownika));
         }},
        {EdHaslo, nullptr,
         [this] {
             CbPolaczenie->SetEnabled(CzyWybiera());    // first, so that the focus has somewhere to go
             EdHaslo->SetEnabled(FBaza->GetPolaczenieAktywne());
             if (!EdHaslo->GetEnabled())
                 EdHaslo->SetText("");
         }},
    });
    DodajPrzyciski({{"OK", "OK", vkF2, [this] { Zatwierdz(); }, true, "StatBarButtons1Text_00001"}});
    if (FTrybLogowania)
        DodajPrzyciski({{"Anuluj", "Rezygnacja i wyjście z programu", vkEscape, Zamknij(mrCancel), true,
                         "StatBarButtons1Text_00002"}});
    else    // the program goes on
        DodajPrzyciski({{"Anuluj", "Anuluj", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00007"}});
}

// ---- Shown

void TFmSLVDBLogin::PokazLogowanie(TSLVBazaDanych* baza, const AnsiString& nazwaPolaczenia, int liczbaProb,
                                   const AnsiString& identyfikator, const AnsiString& haslo,
                                   bool moznaZmienicPolaczenie)
{
    baza->Odlacz();
    try {
        const auto okno = New<TFmSLVDBLogin>(nullptr, baza, liczbaProb, true, false, moznaZmienicPolaczenie);
        if (haslo.IsEmpty() && Application.GetLock() == TApplication::lkClosing)
            okno->PoczekajNaPrzywrocenie();
        okno->WczytajPolaczenia();
        okno->PolaczNaPoczatku(nazwaPolaczenia);
        if (baza->GetPolaczenieAktywne() && !Trim(identyfikator).IsEmpty()) {
            okno->EdIdentyfikator->SetText(Trim(identyfikator));
            okno->PokazKontrolke(okno->EdHaslo);
            if (!haslo.IsEmpty()) {
                okno->EdHaslo->SetText(Trim(haslo));
                okno->Zaloguj();
                okno->EdHaslo->SelectAll();
            }
        }
        if (!okno->FPowodzenie && okno->FPozostaleProby > 0)
            okno->PokazWZapamietanymMiejscu("Okna\\Login");
        if (!okno->FPowodzenie)
            baza->Odlacz();
    } catch (...) {
        baza->Odlacz();
        throw;
    }
}

// The next user comes when the program is restored. Until then it is not locked again, as under the open window.
void TFmSLVDBLogin::PoczekajNaPrzywrocenie()
{
    TDmSLVDBGraphEnvResources::OnModalFormShow(
        this, [](bool& mozna) { mozna = false; }, nullptr, [](bool&, bool&) {}, nullptr);
    TDmSLVDBGraphEnvResources::WaitForAppRestoreBeforeShowingModalForm(nullptr, nullptr);
    TDmSLVDBGraphEnvResources::OnModalFormHide(this);
}

bool TFmSLVDBLogin::PokazNaPolaczeniu(TSLVBazaDanych* baza, int liczbaProb, bool zmianaUzytkownika)
{
    if (!baza->GetPolaczenieAktywne())
        return false;
    const auto okno = New<TFmSLVDBLogin>(nullptr, baza, liczbaProb, false, zmianaUzytkownika, false);
    okno->WczytajPolaczenia();
    okno->EdIdentyfikator->SetText(baza->FIdentyfikatorUzytkownika);
    if (zmianaUzytkownika)
        ZapytajNastepnego([&] { okno->PokazWZapamietanymMiejscu("Okna\\ZmianaUzytkownika"); });
    else
        okno->PokazWZapamietanymMiejscu("Okna\\WeryfikacjaHasla");
    return okno->FPowodzenie;
}

bool TFmSLVDBLogin::PokazWeryfikacjeHasla(TSLVBazaDanych* baza, int liczbaProb)
{
    return PokazNaPolaczeniu(baza, liczbaProb, false);
}

bool TFmSLVDBLogin::PokazZmianeUzytkownika(TSLVBazaDanych* baza, int liczbaProb)
{
    return PokazNaPolaczeniu(baza, liczbaProb, true);
}

// The silence of a login from the command line ends where a person takes over.
void TFmSLVDBLogin::DostosujWszystkieKontrolki()
{
    UkryjBledyCpar = false;
    TFmSLVDBDlgBase::DostosujWszystkieKontrolki();
}

void TFmSLVDBLogin::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    TMStatusButton& ok = pasek->ButtonByName("OK");
    ok.SetEnabled(EdHaslo->GetEnabled() && !Trim(EdIdentyfikator->GetText()).IsEmpty());
    ok.SetKeyText(GetActiveControl() == EdHaslo ? "F2, Enter" : "");
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

void TFmSLVDBLogin::EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl)
{
    if (kontrolka != EdHaslo || ctrl)
        return TFmSLVDBDlgBase::EnterNaKontrolce(kontrolka, dalej, ctrl);
    dalej = false;
    if (!StatBar->ButtonByName("OK").DoClick())
        PokazKontrolke(EdIdentyfikator);
}

// ---- The choice of a connection

// Where the host has chosen the connection, it may be any saved one.
void TFmSLVDBLogin::WczytajPolaczenia()
{
    TSLVBazaDanych::WczytajPolaczenia(&CbPolaczenie->GetItems(), false, FTrybLogowania && !FMoznaZmienicPolaczenie);
    CbPolaczenie->SetItemIndex(-1);
}

void TFmSLVDBLogin::WybierzPolaczenie(const AnsiString& nazwa)
{
    const TStringList& nazwy = CbPolaczenie->GetItems();
    int i = nazwy.GetCount() - 1;
    while (i >= 0 && (Trim(nazwa).IsEmpty() || !CzyToSamo(nazwy[i], nazwa)))
        --i;
    CbPolaczenie->SetItemIndex(i);
}

void TFmSLVDBLogin::PolaczNaPoczatku(const AnsiString& nazwa)
{
    WybierzPolaczenie(nazwa);
    try {
        if (CbPolaczenie->GetItemIndex() >= 0)
            AkceptujUstawienieKontrolki(CbPolaczenie);
    } catch (...) {
        if (!FMoznaZmienicPolaczenie)
            throw;
        PokazBlad(std::current_exception());
        CbPolaczenie->SetItemIndex(-1);
    }
}

bool TFmSLVDBLogin::CzyWybiera() const
{
    return FTrybLogowania && (FMoznaZmienicPolaczenie || !FBaza->GetPolaczenieAktywne());
}

void TFmSLVDBLogin::PrzyjmijPolaczenie()
{
    if (!CzyWybiera())
        return;
    const int wybrane = CbPolaczenie->GetItemIndex();
    if (wybrane < 0)
        return OdlaczIWyczysc();
    const AnsiString nazwa = Trim(CbPolaczenie->GetItems()[wybrane]);
    if (!FBaza->GetPolaczenieAktywne() || !CzyToSamo(FBaza->FNazwaPolaczenia, nazwa))
        Polacz(nazwa);
}

void TFmSLVDBLogin::Polacz(const AnsiString& nazwa)
{
    const TBusyCursor klepsydra;
    try {
        if (FBaza->GetPolaczenieAktywne()) {
            OdlaczIWyczysc();
            Pause(2000);
        }
        TMConfig parametry;
        TSLVBazaDanych::WczytajParametryPolaczenia(&parametry, nazwa);
        FBaza->DostosujDoParametrowPolaczenia(&parametry, nazwa);
        PolaczZSerwerem(*FBaza);
    } catch (...) {
        OdlaczIWyczysc();
        throw;
    }
    DostosujKontrolke(EdIdentyfikator);
    DostosujKontrolke(EdHaslo);
    if (!CzyToSamo(std::exchange(FSklep, nazwa), nazwa)) {    // else it was lost while somebody typed
        FWlasniePolaczono = true;
        EdIdentyfikator->SetText(FBaza->FIdentyfikatorUzytkownika);    // who logged in last
        EdHaslo->SetText("");
    }
    PokazKontrolke(EdIdentyfikator->GetText().IsEmpty() ? EdIdentyfikator : EdHaslo);
}

void TFmSLVDBLogin::OdlaczIWyczysc()
{
    FBaza->Odlacz();
    FSklep = "";
    DostosujKontrolke(EdIdentyfikator);
    DostosujKontrolke(EdHaslo);
    EdIdentyfikator->SetText("");
}

// ---- The steps

void TFmSLVDBLogin::Zatwierdz()
{
    const TBusyCursor klepsydra;
    FWlasniePolaczono = false;
    // The window may have stood open while the server was restarted, which is noticed only by asking. Accepting the
    // list connects again.
    if (FTrybLogowania)
        FBaza->SprawdzCzyPolaczenieAktywne();
    AkceptujWszystkieKontrolki();
    // After a change of connection the person first sees whose password is asked for.
    if (FWlasniePolaczono || Trim(EdIdentyfikator->GetText()).IsEmpty())
        return;
    if (FTrybLogowania)
        Zaloguj();
    else if (FTrybZmianyUzytkownika)
        ZmienUzytkownika();
    else
        SprawdzHaslo();

    const bool polaczona = FBaza->GetPolaczenieAktywne();
    if (FPowodzenie || FPozostaleProby < 1 || (!polaczona && !FTrybLogowania))
        return SetModalResult(FPowodzenie ? mrOk : mrCancel);
    if (!polaczona)    // the person may choose it again
        DostosujWszystkieKontrolki();
    PokazKontrolke(EdHaslo);
    EdHaslo->SelectAll();
}

void TFmSLVDBLogin::Sprobuj(const std::function<void()>& krok)
{
    FPowodzenie = false;
    if (!FBaza->GetPolaczenieAktywne() || FPozostaleProby < 1)
        return;
    const int poNieudanej = FPozostaleProby - 1;
    try {
        krok();
        FPowodzenie = true;
    } catch (...) {
        FPozostaleProby = std::min(FPozostaleProby, poNieudanej);
        PokazBlad(BladDlaCzlowieka(*FBaza, std::current_exception()));
    }
}

void TFmSLVDBLogin::Zaloguj()
{
    Sprobuj([this] {
        const TBusyCursor klepsydra;
        const TLogujacySie nowy = SprawdzLogowanie(*FBaza, EdIdentyfikator->GetText(), EdHaslo->GetText(),
                                                   FBaza->Aplikacja.wpuszczaNieaktywnych);
        TSLVBazaDanych::LangUse(nowy.Jezyk);
        SprawdzStrukture("PokazProgresK");
        FBaza->JesliTrzebaPokazKomunikatPoZalogowaniu();
        PrzejmijUzytkownika(*FBaza, nowy.UzId);
    });
}

void TFmSLVDBLogin::ZmienUzytkownika()
{
    Sprobuj([this] {
        const TBusyCursor klepsydra;
        const TLogujacySie nowy = SprawdzLogowanie(*FBaza, EdIdentyfikator->GetText(), EdHaslo->GetText(), false);
        TPoprzedniUzytkownik poprzedni(*FBaza);
        try {
            TSLVBazaDanych::LangUse(nowy.Jezyk);
            SprawdzStrukture("PokazProgresK_00001");
            PrzejmijUzytkownika(*FBaza, nowy.UzId);
            FBaza->KolejnaSesja();
            TDmSLVDBGraphEnvResources::OnUserChanged(FBaza);
        } catch (...) {
            poprzedni.Przywroc();
            throw;
        }
    });
}

void TFmSLVDBLogin::SprawdzHaslo()
{
    Sprobuj([this] {
        if (!CzyHasloZalogowanego(*FBaza, EdHaslo->GetText(), FPozostaleProby))
            throw ESLVDBError(bladZleHaslo, "", nullptr);
    });
}

// An older database is brought up to date meanwhile.
void TFmSLVDBLogin::SprawdzStrukture(const char* kluczTekstu)
{
    const AnsiString identyfikator = Trim(EdIdentyfikator->GetText());
    if (!TFmSLVDBProgress::Wykonaj(
            [&](TFmSLVDBProgress* postep) {
                DlaCzlowieka(*FBaza, [&] { FBaza->WewnUpgradeDowngrade(identyfikator, postep); });
            },
            Tekst(kluczTekstu, "Trwa automatyczny upgrade struktury bazy danych."), false))
        Abort();    // its failure has been shown
}

// ---- What programs call

namespace {

// Bringing the shop's data along may take minutes. Without a session the caller gets the failure, not only the person.
void RozpocznijSesje(TSLVBazaDanych& baza)
{
    std::exception_ptr blad;
    TFmSLVDBProgress::Wykonaj(
        [&](TFmSLVDBProgress*) {
            try {
                baza.WewnRozpocznijSesje();
            } catch (const EAbort&) {    // the person gave up waiting for another workstation: disconnected, as by Esc
            } catch (...) {
                blad = BladDlaCzlowieka(baza, std::current_exception());
            }
        },
        TMLgTools::GetString("SlvDB_FSLVDBLo", "PokazProgresDanych", 0, "Trwa automatyczny upgrade danych."), false);
    if (blad)
        std::rethrow_exception(blad);
}

}    // namespace

void TSLVBazaDanych::Polacz(const AnsiString& nazwaPolaczenia, int liczbaProb, const AnsiString& identyfikator,
                            const AnsiString& haslo, bool moznaZmienicPolaczenie)
{
    const TKoniecBlokady koniec{*this};
    ZapytajNastepnego([&] {
        {
            const bool ukryj = Aplikacja.logujeZLiniiPolecen && Program::HasSwitch("NoCparErr") &&
                               !Trim(nazwaPolaczenia).IsEmpty() && !Trim(identyfikator).IsEmpty();
            const TSubstitute bledy(TFmSLVDBLogin::UkryjBledyCpar, ukryj);
            TFmSLVDBLogin::PokazLogowanie(this, nazwaPolaczenia, liczbaProb, identyfikator, haslo,
                                          moznaZmienicPolaczenie);
        }
        if (!GetPolaczenieAktywne())
            return;
        if (Aplikacja.pytaOHasloSerwisowe && !TFmSLVHasloDealera::Pokaz(this, liczbaProb)) {
            Odlacz();
            Abort();
        }
        RozpocznijSesje(*this);
    });
}

void TSLVBazaDanych::WeryfikacjaHasla(int liczbaProb)
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (!TFmSLVDBLogin::PokazWeryfikacjeHasla(this, liczbaProb) || TDmSLVDBGraphEnvResources::AutoLogoutInProgress())
        Abort();
}

void TSLVBazaDanych::ZmianaUzytkownika()
{
    if (GetPolaczenieAktywne() && GetCzyWTransakcji())
        throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);
    constexpr int proby = 3;
    if (!TFmSLVDBLogin::PokazZmianeUzytkownika(this, proby))
        Abort();
}
