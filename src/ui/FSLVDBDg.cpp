#include "FSLVDBDg.h"

#include "DSlvDbGE.h"
#include "USLVDB.h"
#include "tollib/TMLgTools.h"
#include "vcl/Application.h"
#include "vcl/Edits.h"

// ---- Design

static constexpr const char* przyciskiNawigacji[] = {"PrevCtrl", "NextCtrl", "Enter", "CtrlEnter"};

void TFmSLVDBDlgBase::Design()
{
    TFmSLVDBBase::Design();
    StatBar = new TMStatusButtonBar(this, this);
    StatBar->SetName("StatBar");
    StatBar->OnButtonClick = [this](TObject* nadawca, TMStatusButton* przycisk, bool& obsluzony) {
        StatBarButtonClick(nadawca, przycisk, obsluzony);
    };
    FSekcjaTekstow = "SlvDB_FSLVDBDg";
    DodajPrzyciski({
        {"PrevCtrl", "Poprz. pole", vkUp, nullptr, false, "StatBarButtons1Text_00001"},
        {"NextCtrl", "Nast. pole", vkDown, nullptr, false, "StatBarButtons1Text_00002"},
        {"Enter", "Zatw. pole", vkReturn, nullptr, false, "StatBarButtons1Text_00003"},
        {"CtrlEnter", "Zatw. pole", vkReturn | scCtrl, nullptr, false, "StatBarButtons1Text_00004"},
    });
    for (const char* nazwa : {"PrevCtrl", "NextCtrl", "Enter"})
        StatBar->ButtonByName(nazwa).SetRepeats(true);
}

TMStatusButtonBar& TFmSLVDBDlgBase::Pasek() const
{
    if (!StatBar)
        throw Exception(AnsiString("Okno ") + ClassInfo().Name +
                        " nie ma paska przycisków: jego Design wywołuje najpierw Design klasy bazowej");
    return *StatBar;
}

void TFmSLVDBDlgBase::DodajPrzyciski(std::initializer_list<TOpisPrzycisku> opisy)
{
    for (const TOpisPrzycisku& opis : opisy) {
        const AnsiString klucz =
            opis.Klucz ? opis.Klucz : AnsiString("StatBarButtons") + KluczTekstu(opis.Nazwa, "Text");
        TMStatusButton& przycisk = Pasek().Add(opis.Nazwa, Tekst(klucz, opis.Tekst), opis.Klawisz, opis.Widoczny);
        const bool litera = AnsiString(opis.Tekst).Find("&") >= 0;
        przycisk.SetShowAmp(litera);
        przycisk.SetShowShortCut(!litera);
        FAkcje[opis.Nazwa] = opis.Akcja;
    }
}

std::function<void()> TFmSLVDBDlgBase::Zamknij(int wynik)
{
    return [this, wynik] {
        if (wynik == mrOk)
            AkceptujWszystkieKontrolki();
        SetModalResult(wynik);
    };
}

void TFmSLVDBDlgBase::OdswiezPrzyciski()
{
    const TMStatusButtonBar::TUpdate zmiana(Pasek());
    for (const char* nazwa : przyciskiNawigacji)
        if (TMStatusButton* przycisk = StatBar->FindButton(nazwa)) {
            przycisk->SetEnabled(true);
            przycisk->SetVisible(false);    // only their keys work
        }
    ModyfikujPrzyciski(StatBar);
}

// ---- Buttons and keys

namespace {

// Does the control need the keys itself, as an open list does?
bool CzyZajetaKlawiszami(TWinControl* kontrolka)
{
    if (const auto* lista = dynamic_cast<TCustomComboBox*>(kontrolka))
        return lista->GetDroppedDown();
    if (const auto* data = dynamic_cast<TDateTimePicker*>(kontrolka))
        return data->GetDroppedDown();
    if (const auto* siatka = dynamic_cast<TMCustomGrid*>(kontrolka))
        return siatka->GetExtendedEdition();
    return IsNameOfObjectParentClass(kontrolka, "TSLVMenu", true);
}

// Up and Down move between the rows of a grid, and leave it at its ends.
bool CzyOpuszcza(TWinControl* kontrolka, bool naprzod)
{
    const auto* siatka = dynamic_cast<TMCustomGrid*>(kontrolka);
    return !siatka || siatka->GetRowCount() <= 0 || siatka->GetRow() == (naprzod ? siatka->GetRowCount() - 1 : 0);
}

void ZamknijEdycje(TWinControl* kontrolka)
{
    if (auto* siatka = dynamic_cast<TMCustomGrid*>(kontrolka))
        siatka->HideEditorNoMove();
}

}    // namespace

void TFmSLVDBDlgBase::StatBarButtonClick(TObject*, TMStatusButton* przycisk, bool& obsluzony)
{
    TWinControl* aktywna = GetActiveControl();
    const bool wolno = !CzyZajetaKlawiszami(aktywna);
    const bool naprzod = przycisk->HasName("NextCtrl"), ctrl = przycisk->HasName("CtrlEnter");
    if (naprzod || przycisk->HasName("PrevCtrl")) {
        obsluzony = wolno && CzyOpuszcza(aktywna, naprzod);
        if (obsluzony) {
            ZamknijEdycje(aktywna);
            SelectNext(aktywna, naprzod);
        }
    } else if (ctrl || przycisk->HasName("Enter")) {
        obsluzony = wolno;
        // While it is held, Enter goes on from control to control. It confirms nothing, nor in a window opened since.
        // Where it breaks lines, Ctrl+Enter goes on.
        const bool przesuwa = !ctrl || (aktywna && aktywna->KeepsKey(vkReturn));
        bool dalej = wolno && przesuwa && (!StatBar->GetRepeated() || FEnterPrzesuwa);
        const TAlive jest(*this);
        if (wolno && !StatBar->GetRepeated())
            EnterNaKontrolce(aktywna ? aktywna : this, dalej, ctrl);
        if (!jest)
            return;
        FEnterPrzesuwa = dalej;
        if (dalej) {
            ZamknijEdycje(GetActiveControl());
            SelectNext(GetActiveControl(), true);
        }
    } else {
        obsluzony = ObsluzPrzycisk(przycisk, wolno, wolno);
    }
}

bool TFmSLVDBDlgBase::ObsluzPrzycisk(TMStatusButton* przycisk, bool flaga, bool wykonaj)
{
    const auto akcja = FAkcje.find(przycisk->GetName());
    if (akcja == FAkcje.end() || !akcja->second)
        return TFmSLVDBBase::ObsluzPrzycisk(przycisk, flaga, wykonaj);
    if (wykonaj)
        std::function(akcja->second)();    // a copy: it may destroy the window
    return wykonaj;
}

// ---- Shown and closed

int TFmSLVDBDlgBase::PokazWZapamietanymMiejscu(const AnsiString& klucz)
{
    OdczytajZRejestruPolozenieOkna(this, klucz);
    return PokazIZapamietaj(klucz);
}

int TFmSLVDBDlgBase::PokazObokPostepu(const AnsiString& klucz)
{
    OdczytajZRejestruPolozenieOkna(this, "Okna\\ProgressDB");
    const int postep = GetTop();
    OdczytajZRejestruPolozenieOkna(this, klucz);
    const auto skala = TSLVBazaDanych::SkalujOdleglosc;
    if (GetTop() < postep + skala(111) && GetTop() + GetHeight() > postep) {
        const int nad = postep - GetHeight() - skala(10);
        SetTop(nad >= 0 ? nad : postep + skala(120));
    }
    return PokazIZapamietaj(klucz);
}

int TFmSLVDBDlgBase::PokazIZapamietaj(const AnsiString& klucz)
{
    RequireDesign();
    DostosujWszystkieKontrolki();
    const TAlive istnieje(*this);
    const int wynik = ShowModal();
    if (istnieje)
        ZapiszDoRejestruPolozenieOkna(this, klucz);
    return wynik;
}

namespace {

// Known to the automatic logout as long as it is shown.
class TZarejestrowane {
public:
    explicit TZarejestrowane(TFmSLVDBDlgBase& okno) : FOkno(okno)
    {
        if (!okno.CzyObslugaAutoLogout())
            return;
        TDmSLVDBGraphEnvResources::OnModalFormShow(
            &okno, [&okno](bool& mozna) { mozna = okno.CzyMoznaZablokowac(); },
            [&okno](bool& zamkniete) {
                const TAlive istnieje(okno);
                zamkniete = okno.CzyMoznaZablokowac() && okno.ZamknijDlaWylogowania();
                if (zamkniete && istnieje && !okno.GetModalResult())
                    okno.SetModalResult(mrCancel);
            },
            [&okno](bool& aktywne, bool& naWierzchu) {
                aktywne = Application.GetActiveForm() == &okno;
                naWierzchu = okno.GetForeground();
            },
            [&okno] { okno.BringToFront(); });
    }
    ~TZarejestrowane() { TDmSLVDBGraphEnvResources::OnModalFormHide(&FOkno); }
    TZarejestrowane(const TZarejestrowane&) = delete;
    TZarejestrowane& operator=(const TZarejestrowane&) = delete;

private:
    const TFmSLVDBDlgBase& FOkno;
};

}    // namespace

// A handler may destroy it while it is shown, below other windows too.
TFmSLVDBDlgBase::~TFmSLVDBDlgBase() { TDmSLVDBGraphEnvResources::OnModalFormHide(this); }

int TFmSLVDBDlgBase::ShowModal()
{
    const TAlive istnieje(*this);
    if (!TDmSLVDBGraphEnvResources::WaitForAppRestoreBeforeShowingModalForm(
            this, [&](bool& czekac) { czekac = istnieje && CzyCzekacNaPrzywrocenie(); }))
        return mrCancel;
    const TZarejestrowane zarejestrowane(*this);
    return TFmSLVDBBase::ShowModal();
}

bool TFmSLVDBDlgBase::CloseQuery()
{
    return (CzyMoznaZablokowac() && TDmSLVDBGraphEnvResources::AutoLogoutInProgress()) || TFmSLVDBBase::CloseQuery();
}

bool TFmSLVDBDlgBase::ZamknijDlaWylogowania()
{
    SetModalResult(mrCancel);
    return true;
}

bool TFmSLVDBDlgBase::CzyCzekacNaPrzywrocenie() { return !TDmSLVDBGraphEnvResources::AutoLogoutInProgress(); }
