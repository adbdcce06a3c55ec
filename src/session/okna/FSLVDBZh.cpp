#include "FSLVDBZh.h"

#include "USLVDBEr.h"
#include "USLVHAS.h"
#include "logowanie.h"
#include "obrazki.h"
#include "tollib/TxTools.h"
#include "transakcja.h"
#include "wyglad_opisow.h"
#include "zapytanie.h"

namespace {

constexpr int maksDlugosc = 16, silne = 5;

// The strength bar: its filling, and what it fills.
struct TKolory {
    TColor Pasek, Tlo;
};
constexpr TKolory bezWymagan{0x1FA0EF, 0xFFFFFF}, wystarcza{0x00A700, 0xC0FFC0}, zaSlabe{0x0000FF, 0xD0D0FF};

struct TOpisKontekstu {
    const char *KluczTytulu, *Tytul, *KluczNaglowka, *Naglowek;
};
constexpr TOpisKontekstu konteksty[] = {
    {"TFmSLVDBDostosujCaption", "Zmiana hasła użytkownika", "BDostosujLblTytulCaption",
     "Proszę podać dotychczasowe oraz nowe hasło"},
    {"TFmSLVDBDostosujCaption_00001", "Pierwsze hasło nowego użytkownika", "BDostosujLblTytulCaption_00001",
     "Proszę podać hasło dla nowego użytkownika"},
    {"TFmSLVDBDostosujCaption_00002", "Awaryjna zmiana hasła użytkownika", "BDostosujLblTytulCaption_00002",
     "Proszę podać nowe hasło dla tego użytkownika"},
    {"TFmSLVDBDostosujCaption_00003", "Hasło serwisu PrePaid", "BDostosujLblTytulCaption_00003",
     "Proszę podać nowe hasło dla serwisu PrePaid"},
};

}    // namespace

bool TFmSLVDBZmianaHasla::PobierzHaslo(TSLVBazaDanych* baza, const AnsiString& identyfikator, AnsiString& haslo,
                                       TSLVKontekstZmianyHasla kontekst, int liczba)
{
    haslo = "";
    const auto okno = New<TFmSLVDBZmianaHasla>(nullptr, baza, identyfikator, kontekst, liczba);
    const int wynik = okno->PokazWZapamietanymMiejscu("Okna\\ZmianaHasla");
    if (wynik == mrNo)
        throw ESLVDBError(bladZleHaslo, "", nullptr);
    if (wynik == mrOk)
        haslo = Trim(okno->EdNoweHaslo->GetText());
    return wynik == mrOk;
}

// ---- Design

void TFmSLVDBZmianaHasla::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVDBZh", "Zmiana hasła użytkownika", 439, CzyKodKarty() ? 198 : 340);
    TImage* obrazek;
    TSLVEdit *polaczenie, *identyfikator;
    DodajKontrolki({
        {"LblTytul", LblTytul, {8, 8, 423, 16}, "", nullptr, naglowek},
        {"Image1", obrazek, {8, 36, 32, 32}},
        {"LblPolaczenie", NowaKontrolka<TLabel>(), {52, 36, 140, 16}, "Połączenie:"},
        {"EdPolaczenie", polaczenie, {200, 32, 231, 24}},
        {"LblIdentyfikator", NowaKontrolka<TLabel>(), {52, 64, 140, 16}, "Identyfikator:"},
        {"EdIdentyfikator", identyfikator, {200, 60, 231, 24}},
        {"LblStareHaslo", LblStareHaslo, {52, 92, 140, 16}, "Dotychczasowe hasło:"},
        {"EdStareHaslo", EdStareHaslo, {200, 88, 231, 24}},
        {"LblNoweHaslo", LblNoweHaslo, {52, 120, 140, 16}, "Nowe hasło:"},
        {"EdNoweHaslo", EdNoweHaslo, {200, 116, 231, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
        {"LblPowtorzHaslo", LblPowtorzHaslo, {52, 148, 140, 16}, "Powtórz nowe hasło:"},
        {"EdPowtorzHaslo", EdPowtorzHaslo, {200, 144, 231, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
    });
    obrazek->SetPicture(Obrazek("okna", "KLUCZ"));
    for (auto& [pole, tekst] : {std::pair(polaczenie, FBaza->FNazwaPolaczenia), {identyfikator, FIdentyfikator}}) {
        pole->SetText(tekst);
        pole->SetReadOnly(true);
        pole->SetEnabled(false);
    }
    for (TSLVEdit* pole : {EdStareHaslo, EdNoweHaslo, EdPowtorzHaslo})
        pole->SetPassword(true);
    for (TSLVEdit* pole : {EdNoweHaslo, EdPowtorzHaslo})
        pole->SetMaxLength(maksDlugosc);
    if (!CzyKodKarty())
        DodajMiernik();
    DostosujDoKontekstu();
    DodajPrzyciski({
        {"OK", "OK", vkF2, [this] { Zatwierdz(); }, true, "StatBarButtons1Text_00001"},
        {"Anuluj", "Anuluj", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00002"},
    });
}

void TFmSLVDBZmianaHasla::DodajMiernik()
{
    const auto wiersz = [](int gora) { return TMiejsce{52, gora, 370, 16}; };
    DodajKontrolki({
        {"LblSila", NowaKontrolka<TLabel>(), {52, 178, 140, 16}, "Siła hasła:"},
        {"ShpPrgr2", ShpPrgr2, {200, 179, 209, 14}},
        {"ShpPrgr1", ShpPrgr1, {201, 180, 207, 12}},
        {"LblOpis1", NowaKontrolka<TLabel>(), wiersz(204), "Silne hasło ma przynajmniej 8 znaków i zawiera:"},
        {"LblOpis2", NowaKontrolka<TLabel>(), wiersz(220), "- przynajmniej jedną małą literę*"},
        {"LblOpis3", NowaKontrolka<TLabel>(), wiersz(236), "- przynajmniej jedną dużą literę*"},
        {"LblOpis4", NowaKontrolka<TLabel>(), wiersz(252), "- przynajmniej jedną cyfrę"},
        {"LblOpis5", NowaKontrolka<TLabel>(), wiersz(268), "- przynajmniej jeden inny znak"},
        {"LblOPis6", NowaKontrolka<TLabel>(), {52, 292, 250, 16}, "*) rozróżnianie wielkości liter w hasłach:"},
        {"LblCaseSensitive", LblCaseSensitive, {290, 292, 100, 16}},
    });
    ShpPrgr2->SetFrameColor(niebieski);
    DodajReguly({{EdNoweHaslo, [this] { DostosujWskaznikSilyHasla(); }, [this] { DostosujWskaznikSilyHasla(); }}});
}

void TFmSLVDBZmianaHasla::DostosujDoKontekstu()
{
    LblStareHaslo->SetVisible(CzyWlasne());
    EdStareHaslo->SetVisible(CzyWlasne());
    if (CzyKodKarty()) {
        SetText("Kod karty identyfikacyjnej");
        LblTytul->SetText("Proszę podać nowy kod karty identyfikacyjnej");
        LblStareHaslo->SetText("Dotychczasowy kod:");
        LblNoweHaslo->SetText("Nowy kod:");
        LblPowtorzHaslo->SetText("Powtórz nowy kod:");
        return;
    }
    const TOpisKontekstu& opis = konteksty[CzyWlasne() ? kontekstWlasneHaslo : FKontekst];
    SetText(Tekst(opis.KluczTytulu, opis.Tytul));
    LblTytul->SetText(Tekst(opis.KluczNaglowka, opis.Naglowek));
}

void TFmSLVDBZmianaHasla::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    TMStatusButton& ok = pasek->ButtonByName("OK");
    ok.SetEnabled(CzyZgodneNoweHasla());
    ok.SetKeyText(GetActiveControl() == EdPowtorzHaslo ? "F2, Enter" : "");
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

void TFmSLVDBZmianaHasla::EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl)
{
    if (kontrolka == EdPowtorzHaslo && !ctrl && CzyZgodneNoweHasla())
        dalej = !StatBar->ButtonByName("OK").DoClick();
    else
        TFmSLVDBDlgBase::EnterNaKontrolce(kontrolka, dalej, ctrl);
}

// ---- How strong it is

const TSLVUserPwdCfg& TFmSLVDBZmianaHasla::GetUsrPwdCfg()
{
    if (!FUserPwdCfg) {
        TSLVUserPwdCfg zasady;
        zasady.ReadCfg(FBaza, false);
        FUserPwdCfg = zasady;
        if (LblCaseSensitive)
            LblCaseSensitive->SetText(zasady.CaseSensitive ? Tekst("BGetUsrPwLblCaseSCaption", "włączone")
                                                           : Tekst("BGetUsrPwLblCaseSCaption_00001", "wyłączone"));
    }
    return *FUserPwdCfg;
}

// Without letter case no password is ever strong.
bool TFmSLVDBZmianaHasla::CzyWymaganeSilne() { return GetUsrPwdCfg().StrongPWD && GetUsrPwdCfg().CaseSensitive; }

int TFmSLVDBZmianaHasla::ObliczSileHasla()
{
    AnsiString haslo = EdNoweHaslo->GetText();
    return NormalizujHaslo(haslo, GetUsrPwdCfg().CaseSensitive, maksDlugosc);
}

void TFmSLVDBZmianaHasla::DostosujWskaznikSilyHasla()
{
    const int sila = ObliczSileHasla();
    const TKolory& kolory = !CzyWymaganeSilne() ? bezWymagan : sila == silne ? wystarcza : zaSlabe;
    ShpPrgr2->SetColor(kolory.Tlo);
    ShpPrgr1->SetColor(kolory.Pasek);
    ShpPrgr1->SetFrameColor(kolory.Tlo);
    ShpPrgr1->SetWidth(sila * (ShpPrgr2->GetWidth() - 2) / silne);
}

// ---- What is accepted

bool TFmSLVDBZmianaHasla::CzyZgodneNoweHasla() const { return EdNoweHaslo->GetText() == EdPowtorzHaslo->GetText(); }

bool TFmSLVDBZmianaHasla::CzyObecne(const AnsiString& tekst)
{
    const TZapisanyUzytkownik zapisany = ZapisanyUzytkownik(*FBaza);
    return CzyKodKarty() ? tekst == zapisany.KodKarty : CzyZgodneHaslo(*FBaza, tekst, zapisany);
}

void TFmSLVDBZmianaHasla::Zatwierdz()
{
    AkceptujWszystkieKontrolki();
    if (!CzyZgodneNoweHasla())
        return OdswiezPrzyciski();
    if (!EdNoweHaslo->GetAllKept() || !EdPowtorzHaslo->GetAllKept())
        return Odrzuc(CzyKodKarty() ? "Kod zawiera znaki, których nie można zapisać w bazie."
                                    : Tekst("MDBObsluzPrTxToolsMsgBox_00007",
                                            "Hasło zawiera znaki, których nie można zapisać w bazie."),
                      Tekst("MDBObsluzPrTxToolsMsgBox_00001", "Proszę zmienić hasło"), *EdNoweHaslo);
    if (CzyWymaganeSilne() && ObliczSileHasla() < silne)
        return Odrzuc(Tekst("MDBObsluzPrTxToolsMsgBox_00002", "Proszę wpisać jakieś silne hasło"),
                      Tekst("MDBObsluzPrTxToolsMsgBox_00003", "Zbyt słabe hasło"), *EdNoweHaslo);
    if (CzyWlasne() && !CzyObecne(EdStareHaslo->GetText())) {
        --FPozostaleProby;
        Odrzuc(CzyKodKarty() ? "Zły kod użytkownika" : Tekst("MDBObsluzPrTxToolsMsgBox_00004", "Złe hasło użytkownika"),
               Tekst("MDBObsluzPrTxToolsMsgBox_00005", "Błąd weryfikacji dotychczasowego hasła"), *EdStareHaslo);
        if (FPozostaleProby < 1)
            SetModalResult(mrNo);
        return;
    }
    if (CzyWlasne() && CzyObecne(Trim(EdNoweHaslo->GetText())))
        return Odrzuc(CzyKodKarty() ? "Nowy kod musi różnić się od starego"
                                    : Tekst("MDBObsluzPrTxToolsMsgBox", "Nowe hasło musi różnić się od starego."),
                      Tekst("MDBObsluzPrTxToolsMsgBox_00001", "Proszę zmienić hasło"), *EdNoweHaslo);
    if (!CzyChcePuste())
        return PokazKontrolke(EdNoweHaslo);
    SetModalResult(mrOk);
}

// An OK that came too early leaves no open door.
bool TFmSLVDBZmianaHasla::CzyChcePuste() const
{
    const AnsiString pytanie = CzyKodKarty() ? "Nowy kod jest pusty. Czy na pewno usunąć kod karty?"
                                             : Tekst("MDBObsluzPrTxToolsMsgBox_00006",
                                                     "Nowe hasło jest puste. Czy na pewno ustawić puste hasło?");
    return !Trim(EdNoweHaslo->GetText()).IsEmpty() ||
           TxTools::MsgBox(pytanie, GetText(), MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) == IDYES;
}

// From that field on everything is typed anew.
void TFmSLVDBZmianaHasla::Odrzuc(const AnsiString& powod, const AnsiString& tytul, TSLVEdit& odNowa)
{
    TxTools::MsgBox(powod, tytul, MB_OK | MB_ICONEXCLAMATION);
    if (&odNowa == EdStareHaslo)
        EdStareHaslo->SetText("");
    EdNoweHaslo->SetText("");
    EdPowtorzHaslo->SetText("");
    DostosujWszystkieKontrolki();
    PokazKontrolke(&odNowa);
}

// ---- What programs call

namespace {

constexpr int akcjaZmianaHasla = 4, akcjaZmianaKoduKarty = 10;

void SprawdzPrzedZmiana(TSLVBazaDanych& baza)
{
    if (!baza.GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (baza.GetCzyWTransakcji())
        throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);
    if (baza.FTylkoDoOdczytu)
        throw ESLVDBError(bladTylkoDoOdczytu, "", nullptr);
}

// Engines quote the value that they refuse, such as a card code that somebody else has already.
EMException BezWartosci(const EMException& blad)
{
    const auto poczatek = [](const AnsiString& opis) {
        return AnsiString::FromBytes(opis.Bytes().substr(0, opis.Bytes().find_first_of("'\"\n")));
    };
    EMException wynik(nullptr, poczatek(blad.GetMessage()));
    for (int i = 0; i < blad.GetTopicCount(); i++) {
        const EMException::TTopic& temat = blad.GetTopics(i);
        wynik.AddTopic(temat.GetCode(), temat.GetTitle(), poczatek(temat.GetDescription()));
    }
    return wynik;
}

// The value may depend on the identifier, which nobody changes any more once the row is ours.
void Zapisz(TSLVBazaDanych& baza, const char* sql,
            const std::function<AnsiString(const AnsiString& identyfikator)>& wartosc, int akcja)
{
    const auto zapisz = [&] {
        TTransakcja transakcja(baza);
        try {
            WykonajSQL(baza, "update Uzytkownik set Zmiana = getdate() where UzId = {0}", {baza.FUzId});
            WykonajSQL(baza, sql, {wartosc(ZapisanyUzytkownik(baza).Identyfikator), baza.FUzId});
        } catch (const ESLVDBError&) {
            throw;
        } catch (const EMException& blad) {
            throw BezWartosci(blad);
        }
        baza.RejestrujZmiane(akcja, "", bezTabeli, -1, -1, "");
        transakcja.Koniec();
    };
    DlaCzlowieka(baza, [&] { PowtarzajPoKolizji(*baza.FLinkGlowny, zapisz); });
}

}    // namespace

bool TSLVBazaDanych::ZmianaHasla(int liczba)
{
    SprawdzPrzedZmiana(*this);
    AnsiString haslo;
    if (!TFmSLVDBZmianaHasla::PobierzHaslo(this, FIdentyfikatorUzytkownika, haslo, kontekstWlasneHaslo, liczba))
        return false;
    Zapisz(
        *this, "update Uzytkownik set OstZmianaHasla = getdate(), Zmiana = getdate(), Haslo = {0} where UzId = {1}",
        [&](const AnsiString& identyfikator) { return KodujHasloUzytkownika(identyfikator, haslo); }, akcjaZmianaHasla);
    return true;
}

bool TSLVBazaDanych::ZmienKodKarty(int liczba)
{
    SprawdzPrzedZmiana(*this);
    AnsiString kod;
    if (!TFmSLVDBZmianaHasla::PobierzHaslo(this, FIdentyfikatorUzytkownika, kod, kontekstKodKarty, liczba))
        return false;
    Zapisz(
        *this,
        "update Uzytkownik set OstZmianaKoduKarty = getdate(), Zmiana = getdate(), KodKasjera = {0} "
        "where UzId = {1}",
        [&](const AnsiString&) { return kod; }, akcjaZmianaKoduKarty);
    return true;
}
