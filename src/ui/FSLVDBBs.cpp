#include "FSLVDBBs.h"

#include "USLVDB.h"
#include "rtl/Seams.h"
#include "tollib/TMLgTools.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"
#include "vcl/Panels.h"

// ---- Design

AnsiString TFmSLVDBBase::KluczTekstu(const char* nazwa, const char* wlasciwosc)
{
    return AnsiString(nazwa).Substring(0, 8) + wlasciwosc;
}

AnsiString TFmSLVDBBase::Tekst(const AnsiString& klucz, const char* domyslny) const
{
    return TMLgTools::GetString(FSekcjaTekstow, klucz.Bytes().c_str(), 0, domyslny);
}

void TFmSLVDBBase::OpiszOkno(const char* sekcjaTekstow, const char* tytul, int szerokosc, int wysokosc)
{
    FSekcjaTekstow = sekcjaTekstow;
    SetText(Tekst("Caption", tytul));
    SetClientSize(szerokosc, wysokosc);
}

static void NadajStyl(TControl& kontrolka, const TStylNapisu& styl)
{
    TFont czcionka = kontrolka.GetFont();
    czcionka.Bold = czcionka.Bold || styl.Pogrubiony;
    czcionka.Underline = czcionka.Underline || styl.Podkreslony;
    if (styl.Kolor != clParent)
        czcionka.Color = styl.Kolor;
    if (styl.Pogrubiony || styl.Podkreslony || styl.Kolor != clParent)
        kontrolka.SetFont(czcionka);
    if (styl.Wyrownanie == taLeftJustify)
        return;
    if (auto* napis = dynamic_cast<TLabel*>(&kontrolka))
        napis->SetAlignment(styl.Wyrownanie);
    else if (auto* pole = dynamic_cast<TEdit*>(&kontrolka))
        pole->SetAlignment(styl.Wyrownanie);
}

void TFmSLVDBBase::DodajKontrolki(std::initializer_list<TOpisKontrolki> opisy, TWinControl* rodzic)
{
    TControl* napis = nullptr;
    for (const TOpisKontrolki& opis : opisy) {
        TControl& kontrolka = *opis.Kontrolka.Utworz(this, rodzic ? rodzic : this);
        kontrolka.SetName(opis.Nazwa);
        kontrolka.SetBounds(opis.Miejsce.Lewo, opis.Miejsce.Gora, opis.Miejsce.Szerokosc, opis.Miejsce.Wysokosc);
        NadajStyl(kontrolka, opis.Styl);
        if (*opis.Tekst)
            kontrolka.SetText(Tekst(opis.Klucz ? opis.Klucz : KluczTekstu(opis.Nazwa, "Caption"), opis.Tekst));
        PodlaczZdarzenia(kontrolka, opis.Przyjecie);
        if (auto* pole = dynamic_cast<TWinControl*>(&kontrolka); pole && napis && !*opis.Tekst)
            NameField(*pole, *napis);
        napis = *opis.Tekst ? &kontrolka : nullptr;
    }
}

void TFmSLVDBBase::DodajReguly(std::initializer_list<TRegulaKontrolki> reguly)
{
    FReguly.insert(FReguly.end(), reguly);
}

void TFmSLVDBBase::PodlaczZdarzenia(TControl& kontrolka, TPrzyjecie przyjecie)
{
    const TNotifyEvent zmiana = [this](TObject* nadawca) { ZmianaKontrolki(nadawca); };
    if (auto* pole = dynamic_cast<TWinControl*>(&kontrolka); pole && przyjecie == przyjmijPrzyKazdejZmianie)
        pole->OnChange = zmiana;
    if (auto* edytor = dynamic_cast<TMEditor*>(&kontrolka)) {
        edytor->OnAcceptText = std::bind_front(&TFmSLVDBBase::MEditorAcceptText, this);
        edytor->OnGetEditText = std::bind_front(&TFmSLVDBBase::MEditorGetEditText, this);
        edytor->OnGetText = std::bind_front(&TFmSLVDBBase::MEditorGetText, this);
    } else if (auto* lista = dynamic_cast<TCustomComboBox*>(&kontrolka)) {
        lista->OnExit = lista->OnCloseUp = zmiana;
    } else if (auto* data = dynamic_cast<TDateTimePicker*>(&kontrolka)) {
        data->OnExit = data->OnCloseUp = zmiana;
    } else if (auto* edit = dynamic_cast<TCustomEdit*>(&kontrolka)) {
        edit->OnExit = zmiana;
    } else if (auto* przelacznik = dynamic_cast<TButtonControl*>(&kontrolka)) {
        przelacznik->OnClick = zmiana;
    }
}

// ---- Scale and look

bool TFmSLVDBBase::GetBaseFont(int& wielkosc, int& domyslna)
{
    return TSLVBazaDanych::CzySkalowanieOkien(wielkosc, domyslna);
}

void TFmSLVDBBase::ChangeScale(int m, int d)
{
    const TSubstitute ignoruj(FIgnorujZmiany, true), skalowanie(FSkalowanieWToku, true);
    TList* lista = TSLVBazaDanych::WylaczAutoSizeLabelkomRownanymDoPrawej(this);
    TForm::ChangeScale(m, d);
    TSLVBazaDanych::WlaczAutoSizeLabelkomRownanymDoPrawej(lista);
}

void TFmSLVDBBase::Look()
{
    const TSubstitute skalowanie(FSkalowanieWToku, true);
    TSLVBazaDanych::ZastosujNowyWygladKontrolek(this, TSLVBazaDanych::substylZeZmianaWysokosci);
}

void TFmSLVDBBase::AfterConstruction()
{
    Look();    // also for controls that were made since
    TForm::AfterConstruction();
    FIgnorujZmiany = false;
}

void TFmSLVDBBase::SetParent(TWinControl* rodzic)
{
    const bool inny = rodzic != GetParent();
    TForm::SetParent(rodzic);
    if (rodzic && inny)
        Look();
}

void TFmSLVDBBase::Resize()
{
    if (FSkalowanieWToku)
        return;
    TForm::Resize();
    TSLVBazaDanych::OdswiezKontrolkiPoResize(this);
}

// ---- Keys and focus

void TFmSLVDBBase::Dispatch(TMessage& komunikat)
{
    const TShortCut klawisz = KeyOnly(komunikat.Key);
    const auto czyMenu = [this] { return IsNameOfObjectParentClass(GetActiveControl(), "TSLVMenu", true); };
    if (komunikat.Msg != CM_DIALOGKEY)
        TForm::Dispatch(komunikat);
    else if (klawisz == vkTab && komunikat.Key & scCtrl)
        komunikat.Result = 1;
    else if (klawisz == vkUp || klawisz == vkDown)
        Broadcast(komunikat);
    else if (klawisz >= vkF2 && klawisz <= vkF10) {
        Broadcast(komunikat);
        komunikat.Result = 1;
    } else if ((klawisz == vkTab || klawisz == vkLeft || klawisz == vkRight) && czyMenu())
        Broadcast(komunikat);
    else
        TForm::Dispatch(komunikat);
}

void TFmSLVDBBase::PokazKontrolke(TWinControl* kontrolka)
{
    if (!kontrolka)
        return;
    for (TWinControl* rodzic = kontrolka->GetParent(); rodzic; rodzic = rodzic->GetParent())
        if (auto* zakladka = dynamic_cast<TTabSheet*>(rodzic)) {
            if (!zakladka->GetTabVisible() || !zakladka->GetPageControl())
                return;
            zakladka->GetPageControl()->SetActivePage(zakladka);
        }
    if (kontrolka->CanFocus())
        kontrolka->SetFocus();
}

void TFmSLVDBBase::KliknijPrzyciskAnimowany(TSLVSpeedButton* przycisk)
{
    if (!przycisk || !przycisk->GetEnabled() || !przycisk->OnClick)
        return;
    przycisk->SetDown(true);
    przycisk->Update();
    Pause(100);
    przycisk->SetDown(false);
    przycisk->Click();
}

void TFmSLVDBBase::UstawSzerokoscListy(TCustomComboBox* lista)
{
    constexpr int marginesy = 8;
    int szerokosc = lista->GetWidth();
    if (lista->GetItems().GetCount() > lista->GetDropDownCount())
        szerokosc += TCustomComboBox::GetScrollBarWidth();
    for (const AnsiString& pozycja : lista->GetItems())
        szerokosc = std::max(szerokosc, TextWidth(lista->GetFont(), pozycja) + marginesy);
    lista->SetDroppedWidth(szerokosc);
}
