#include "FSlvMBox.h"

#include <algorithm>

#include "USLVDB.h"
#include "obrazki.h"
#include "tollib/TxTools.h"
#include "vcl/Application.h"

namespace {

// A button's tag says what it answers, and whether it does so for all further questions.
constexpr int odpowiada = 1000, odpowiadaNaWszystkie = 2000;

struct TKlawisz {
    const char *nazwa, *tekst;
    TShortCut litera;
    int odpowiedz;
};
// clang-format off
constexpr TKlawisz klawisze[] = {
    {"OK",       "&OK",        'O', IDOK},
    {"YES",      "&Tak",       'T', IDYES},
    {"NO",       "&Nie",       'N', IDNO},
    {"ABORT",    "&Przerwij",  'P', IDABORT},
    {"RETRY",    "Ponó&w",     'W', IDRETRY},
    {"IGNORE",   "&Ignoruj",   'I', IDIGNORE},
    {"CONTINUE", "&Kontynuuj", 'K', IDCONTINUE},
    {"CANCEL",   "&Anuluj",    'A', IDCANCEL},
};

struct TZestaw {
    std::initializer_list<int> odpowiedzi;
    const char* escape;
};
const TZestaw zestawy[] = {    // by the lowest three bits of the flags
    {{IDOK},                          "OK"},
    {{IDOK, IDCANCEL},                "CANCEL"},
    {{IDABORT, IDRETRY, IDIGNORE},    "ABORT"},
    {{IDYES, IDNO, IDCANCEL},         "CANCEL"},
    {{IDYES, IDNO},                   "NO"},
    {{IDRETRY, IDCANCEL},             "CANCEL"},
    {{IDRETRY, IDCONTINUE, IDCANCEL}, "CANCEL"},
    {{IDOK},                          "OK"},
};
// clang-format on

int Skala(int odleglosc) { return TSLVBazaDanych::SkalujOdleglosc(odleglosc); }

}    // namespace

int TFmSLVMessageBox::Pokaz(const AnsiString& tekst, const AnsiString& tytul, int flagi, bool* dlaWszystkich,
                            bool wszystkieTak, bool wszystkieNie, const AnsiString& opisTak, const AnsiString& opisNie)
{
    if (!Application.GetHasScreen())
        return TxTools::MsgBoxWithoutWindow(tekst, tytul, flagi);
    return New<TFmSLVMessageBox>(nullptr, dlaWszystkich)
        ->WewnPokaz(tekst, tytul, flagi, wszystkieTak, wszystkieNie, opisTak, opisNie);
}

void TFmSLVMessageBox::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvMBox_001", "", 400, 121);
    SetBorderStyle(bsDialog);
    IsMessage = true;
    DodajKontrolki({{"ImgIcon", ImgIcon, {16, 24, 64, 64}}, {"Lbl0", Lbl0, {96, 24, 100, 16}}});
    ImgIcon->SetAutoSize(true);
    Lbl0->SetWordWrap(true);
    for (const TKlawisz& klawisz : klawisze) {
        DodajPrzyciski({{klawisz.nazwa, klawisz.tekst, klawisz.litera}});
        FObrazkiPrzyciskow.Add(klawisz.nazwa, Obrazek("odpowiedzi", klawisz.nazwa));
    }
    WczytajObrazki(FObrazkiPrzyciskow, "odpowiedzi", {"YES2ALL", "NO2ALL"});
    DodajPrzyciski({
        {"YES2ALL", "Wszystkie tak", 'T' | scCtrl},
        {"NO2ALL", "Wszystkie nie", 'N' | scCtrl},
        {"DefBtnToLeft", "", vkLeft, [this] { PrzesunDomyslny(-1); }, false},
        {"DefBtnToRight", "", vkRight, [this] { PrzesunDomyslny(1); }, false},
        {"DefBtnPrev", "", vkTab | scShift, [this] { PrzesunDomyslny(-1); }, false},
        {"DefBtnNext", "", vkTab, [this] { PrzesunDomyslny(1); }, false},
        {"Space", "", vkSpace, [this] { StatBar->ButtonByName("Enter").DoClick(); }, false},
        {"DefaultEscape", "", vkEscape, [this] { StatBar->ButtonByName(FKlawiszEscape).DoClick(); }, false},
    });
    StatBar->SetPictureList(&FObrazkiPrzyciskow);
}

// ---- What it shows

AnsiString TFmSLVMessageBox::NazwaIkonki(int flagi)
{
    switch (flagi & 0x70) {
    case MB_ICONSTOP:
        return "STOP";
    case MB_ICONQUESTION:
        return "QUESTION";
    case MB_ICONEXCLAMATION:
        return "EXCLAMATION";
    case MB_ICONINFORMATION:
        return "INFO";
    }
    return "";
}

void TFmSLVMessageBox::DostosujIkonke(int flagi, int& szerokosc, int& wysokosc)
{
    const AnsiString nazwa = NazwaIkonki(flagi);
    ImgIcon->SetVisible(!nazwa.IsEmpty());
    if (!nazwa.IsEmpty())
        ImgIcon->SetPicture(Obrazek("komunikaty", nazwa));
    szerokosc = nazwa.IsEmpty() ? 0 : ImgIcon->GetWidth();
    wysokosc = nazwa.IsEmpty() ? 0 : ImgIcon->GetHeight();
}

void TFmSLVMessageBox::DostosujTytul(const AnsiString& tytul, int& szerokosc)
{
    SetText(tytul);
    szerokosc = ComputeTextLength(GetFont(), tytul);
}

void TFmSLVMessageBox::DostosujKlawisze(int flagi, int& szerokosc, bool wszystkieTak, bool wszystkieNie,
                                        const AnsiString& opisTak, const AnsiString& opisNie)
{
    const TZestaw& zestaw = zestawy[flagi & 7];
    FKlawiszEscape = zestaw.escape;
    {
        const TMStatusButtonBar::TUpdate zmiana(*StatBar);
        for (const TKlawisz& klawisz : klawisze) {
            TMStatusButton& przycisk = StatBar->ButtonByName(klawisz.nazwa);
            const bool jest = std::ranges::count(zestaw.odpowiedzi, klawisz.odpowiedz) > 0;
            przycisk.SetEnabled(jest);
            przycisk.SetVisible(jest);
            przycisk.SetTag(odpowiada + klawisz.odpowiedz);
        }
        PokazDlaWszystkich("YES2ALL", wszystkieTak, IDYES, opisTak);
        PokazDlaWszystkich("NO2ALL", wszystkieNie, IDNO, opisNie);
    }
    SetDomyslnyKlawisz(std::clamp(DekodujDomyslnyKlawisz(flagi), 0, PoliczKlawisze() - 1));
    szerokosc = StatBar->NeedsWidth();
}

void TFmSLVMessageBox::PokazDlaWszystkich(const char* nazwa, bool pokaz, int odpowiedz, const AnsiString& opis)
{
    TMStatusButton& przycisk = StatBar->ButtonByName(nazwa);
    przycisk.SetEnabled(pokaz);
    przycisk.SetVisible(pokaz);
    przycisk.SetTag(odpowiadaNaWszystkie + odpowiedz);
    if (!Trim(opis).IsEmpty())
        przycisk.SetText(opis);
}

void TFmSLVMessageBox::DostosujTekst(const AnsiString& tekst, int& szerokosc, int& wysokosc, int lewo, int gora,
                                     int maxSzerokosc)
{
    Lbl0->SetAutoSize(false);
    Lbl0->SetBounds(lewo, gora, maxSzerokosc, 0);
    Lbl0->SetText(tekst);
    Lbl0->SetAutoSize(true);    // within that width
    szerokosc = std::min(Lbl0->GetWidth(), maxSzerokosc);
    wysokosc = Lbl0->GetHeight();
}

// ---- The default button

std::vector<TMStatusButton*> TFmSLVMessageBox::Widoczne() const
{
    std::vector<TMStatusButton*> widoczne;
    for (int i = 0; i < StatBar->GetButtonCount(); i++)
        if (StatBar->GetButtons(i).GetVisible())
            widoczne.push_back(&StatBar->GetButtons(i));
    return widoczne;
}

TMStatusButton* TFmSLVMessageBox::GetDomyslnyKlawisz(int& numer) const
{
    const std::vector<TMStatusButton*> widoczne = Widoczne();
    const auto domyslny = std::ranges::find_if(widoczne, &TMStatusButton::GetDefault);
    numer = domyslny != widoczne.end() ? static_cast<int>(domyslny - widoczne.begin()) : -1;
    return domyslny != widoczne.end() ? *domyslny : nullptr;
}

void TFmSLVMessageBox::SetDomyslnyKlawisz(int numer)
{
    const std::vector<TMStatusButton*> widoczne = Widoczne();
    for (size_t i = 0; i < widoczne.size(); i++)
        widoczne[i]->SetDefault(static_cast<int>(i) == numer);
}

void TFmSLVMessageBox::PrzesunDomyslny(int kierunek)
{
    int numer;
    const int ile = PoliczKlawisze();
    if (!GetDomyslnyKlawisz(numer) && kierunek < 0)
        numer = 0;    // to the last one
    SetDomyslnyKlawisz((numer + kierunek + ile) % ile);
}

// ---- The show

int TFmSLVMessageBox::WewnPokaz(const AnsiString& tekst, const AnsiString& tytul, int flagi, bool wszystkieTak,
                                bool wszystkieNie, const AnsiString& opisTak, const AnsiString& opisNie)
{
    OdczytajZRejestruPolozenieOkna(this, "Okna\\MsgBox");
    if (FCzyDlaWszystkich)
        *FCzyDlaWszystkich = false;

    int ikonaSzer, ikonaWys, tytulSzer, pasekSzer, tekstSzer, tekstWys;
    DostosujIkonke(flagi, ikonaSzer, ikonaWys);
    DostosujTytul(tytul, tytulSzer);
    DostosujKlawisze(flagi, pasekSzer, FCzyDlaWszystkich && wszystkieTak, FCzyDlaWszystkich && wszystkieNie, opisTak,
                     opisNie);
    const int maxSzer = Screen::GetWidth() - GetFrameWidth(), maxWys = Screen::GetHeight() - GetFrameHeight();
    const int brzeg = ImgIcon->GetLeft(), gora = ImgIcon->GetTop(), pasekWys = StatBar->GetHeight();
    const int lewo = ikonaSzer > 0 ? ikonaSzer + 2 * brzeg : brzeg, marginesy = lewo + brzeg;
    DostosujTekst(tekst, tekstSzer, tekstWys, lewo, gora, maxSzer - marginesy);

    const int szerokosc =
        std::min(maxSzer, std::max({Skala(400), tytulSzer + Skala(48), pasekSzer + Skala(32), tekstSzer + marginesy}));
    const int wysokosc = std::min(maxWys, std::max(Skala(100), std::max(ikonaWys, tekstWys) + 2 * gora + pasekWys));
    SetClientSize(szerokosc, wysokosc);
    Lbl0->SetAutoSize(false);    // a text higher than the screen ends above the buttons
    Lbl0->SetHeight(std::min(tekstWys, wysokosc - pasekWys - gora));
    const auto wSrodku = [&](int wys) { return std::max((wysokosc - pasekWys - wys) / 2, gora); };
    if (ikonaWys > tekstWys)
        Lbl0->SetTop(wSrodku(tekstWys));
    else
        ImgIcon->SetTop(wSrodku(ikonaWys));
    ZmiescNaEkranie();

    DostosujWszystkieKontrolki();
    FTickKlawisza = FTickOtwarcia = Ticks();
    const int wynik = ShowModal();
    if (GetMoved())    // a large box had to move by itself, and the next one belongs to its dialog again
        ZapiszDoRejestruPolozenieOkna(this, "Okna\\MsgBox");
    return Odpowiedz(wynik);
}

void TFmSLVMessageBox::ZmiescNaEkranie()
{
    const int lewo = std::max(std::min(GetLeft(), Screen::GetWidth() - GetFrameWidth() - GetWidth()), 0);
    const int gora = std::max(std::min(GetTop(), Screen::GetHeight() - GetFrameHeight() - GetHeight()), 0);
    if (lewo != GetLeft() || gora != GetTop())
        SetBounds(lewo, gora, GetWidth(), GetHeight());
}

// A box that was closed without a button answers as the mildest of its buttons.
int TFmSLVMessageBox::Odpowiedz(int wynik) const
{
    const std::vector<TMStatusButton*> widoczne = Widoczne();
    for (const int odpowiedz : {wynik, int(IDCANCEL), int(IDNO), int(IDABORT)})
        if (std::ranges::count(widoczne, odpowiada + odpowiedz, &TMStatusButton::GetTag) > 0)
            return odpowiedz;
    return IDOK;
}

// ---- Keys

// During a logout it may open in front of somebody who still types his password: none of its letters is an answer.
void TFmSLVMessageBox::Dispatch(TMessage& komunikat)
{
    const bool pisze = Application.GetLock() == TApplication::lkClosing && Ticks() - FTickKlawisza < 1000 &&
                       Ticks() - FTickOtwarcia < 5000;
    if (!pisze)
        TFmSLVDBDlgBase::Dispatch(komunikat);
    if (!komunikat.Result)
        FTickKlawisza = Ticks();
    if (pisze)
        komunikat.Result = 1;
}

void TFmSLVMessageBox::EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl)
{
    int numer;
    TMStatusButton* domyslny = GetDomyslnyKlawisz(numer);
    if (!domyslny)
        return TFmSLVDBDlgBase::EnterNaKontrolce(kontrolka, dalej, ctrl);
    dalej = false;
    domyslny->DoClick();
}

bool TFmSLVMessageBox::ObsluzPrzycisk(TMStatusButton* przycisk, bool flaga, bool wykonaj)
{
    if (!wykonaj || przycisk->GetTag() < odpowiada)
        return TFmSLVDBDlgBase::ObsluzPrzycisk(przycisk, flaga, wykonaj);
    const bool naWszystkie = przycisk->GetTag() >= odpowiadaNaWszystkie;
    SetModalResult(przycisk->GetTag() - (naWszystkie ? odpowiadaNaWszystkie : odpowiada));
    if (FCzyDlaWszystkich)
        *FCzyDlaWszystkich = naWszystkie;
    return true;
}
