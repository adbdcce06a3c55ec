// The one look of all windows of the family.
#include <algorithm>

#include "DSlvDbGE.h"
#include "USLVDB.h"
#include "rtl/Program.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Forms.h"
#include "vcl/Grid.h"
#include "vcl/Labels.h"
#include "vcl/Lists.h"
#include "vcl/Panels.h"
#include "vcl/StatusBar.h"

namespace {

constexpr TColor tlo = 0xE0E0E0, linieSiatki = 0xDFDFDF;
constexpr int ramkaPanelu = 5, zaokragleniePanelu = 2;    // of a panel round a grid
constexpr int marginesPaska = 11;

struct TWyglad {
    const TForm& Okno;
    const bool Ramki = Program::HasSwitch("PokazRamki");
    int WyzszePaski = 0;    // by how much the status bars on the form have grown
};

void Ubierz(TLabel& napis, TWyglad&) { napis.SetStyleElements(0); }
void Ubierz(TPageControl& zakladki, TWyglad&) { zakladki.SetStyleElements(0); }

void Ubierz(TWinControl& kontrolka, TWyglad& wyglad)    // fields, lists, check boxes
{
    kontrolka.SetDrawStyle(slvcdsAero);
    if (wyglad.Ramki && !dynamic_cast<TButtonControl*>(&kontrolka))
        kontrolka.SetStyleElements(seFont | seClient | seBorder);
}

void Ubierz(TMCustomEditor& edytor, TWyglad&) { edytor.SetDrawStyle(slvcdsAero); }

// The panel round a grid, also when the grid lies in a form that is embedded in it.
TSLVPanel* PanelSiatki(const TMCustomGrid& siatka)
{
    TWinControl* rodzic = siatka.GetParent();
    while (dynamic_cast<TForm*>(rodzic))
        rodzic = rodzic->GetParent();
    return dynamic_cast<TSLVPanel*>(rodzic);
}

void Ubierz(TMCustomGrid& siatka, TWyglad&)
{
    siatka.SetDrawStyle(slvcdsAero);
    siatka.SetLineColor(linieSiatki);
    if (siatka.GetAlign() != alClient)
        return;
    if (TMHeader* naglowek = siatka.GetHeader()) {
        naglowek->SetDrawStyle(slvcdsAero);
        naglowek->SetColor(siatka.GetColor());
        naglowek->SetSectionBorderColor(linieSiatki);
    }
    if (TSLVPanel* panel = PanelSiatki(siatka)) {
        panel->SetColor(siatka.GetColor());
        panel->SetBorderWidth(ramkaPanelu);
        panel->SetRoundedCorner(zaokragleniePanelu);
    }
}

bool CzyNaZakladce(const TSLVPanel& panel)
{
    for (TWinControl* rodzic = panel.GetParent(); rodzic; rodzic = rodzic->GetParent())
        if (dynamic_cast<TSLVPanel*>(rodzic) || dynamic_cast<TTabSheet*>(rodzic))
            return dynamic_cast<TTabSheet*>(rodzic);
    return false;
}

void Ubierz(TSLVPanel& panel, TWyglad&)
{
    panel.SetStyleElements(0);
    panel.SetBevel(bvNone);
    const bool wokolSiatki = panel.GetBorderWidth() == ramkaPanelu && panel.GetRoundedCorner() == zaokragleniePanelu;
    if (panel.GetColor() == clBtnFace || (!wokolSiatki && CzyNaZakladce(panel)))
        panel.SetColor(tlo);
}

void Ubierz(TMStatusButtonBar& pasek, TWyglad& wyglad)
{
    TFont czcionka = pasek.GetFont();
    czcionka.Color = 0x3F3F3F;
    pasek.SetFont(czcionka);
    pasek.SetColor(0xEFEFEF);
    pasek.SetDisabledFgColor(0x7F7F7F);
    pasek.SetSeparatorColor(0xBFBFBF);
    const int wysokosc = pasek.GetHeight();
    pasek.SetMarginPic(7);
    pasek.SetMarginLR(9);
    pasek.SetMarginTB(marginesPaska);
    if (pasek.GetParent() == &wyglad.Okno)
        wyglad.WyzszePaski += pasek.GetHeight() - wysokosc;
    pasek.SetDrawStyle(slvcdsAero);
}

void Ubierz(TSLVSpeedButton& przycisk, TWyglad&)
{
    TDmSLVDBGraphEnvResources::WskazIkonkiDlaPrzycisku(&przycisk, false);
    przycisk.SetFlat(true);
}

void Ubierz(TMAdvFilterPanel& panel, TWyglad&)
{
    TDmSLVDBGraphEnvResources::WskazIkonkiDlaPanelaFiltrow(&panel, false);
}

void Ubierz(TScrollBox& obszar, TWyglad&)
{
    obszar.SetStyleElements(0);
    obszar.SetColor(tlo);
}

template <class T>
bool UbierzJako(TComponent& skladnik, TWyglad& wyglad)
{
    auto* kontrolka = dynamic_cast<T*>(&skladnik);
    if (kontrolka)
        Ubierz(*kontrolka, wyglad);
    return kontrolka;
}

// As the first of these classes that it belongs to.
template <class... T>
void UbierzJakoPierwsza(TComponent& skladnik, TWyglad& wyglad)
{
    (UbierzJako<T>(skladnik, wyglad) || ...);
}

// The controls at the lower edge keep their places.
void ZmienWysokosc(TForm& okno, int zmiana)
{
    int minSzerokosc, minWysokosc, maxSzerokosc, maxWysokosc;
    okno.GetConstraints(minSzerokosc, minWysokosc, maxSzerokosc, maxWysokosc);
    okno.SetConstraints(0, 0, 0, 0);
    okno.SetClientSize(okno.GetWidth(), okno.GetHeight() + zmiana);
    for (int i = 0; i < okno.GetControlCount(); i++) {
        TControl& kontrolka = *okno.GetControls(i);
        if (kontrolka.GetAlign() != alNone || !(kontrolka.GetAnchors() & akBottom))
            continue;
        if (kontrolka.GetAnchors() & akTop)
            kontrolka.SetHeight(kontrolka.GetHeight() - zmiana);
        else
            kontrolka.SetTop(kontrolka.GetTop() - zmiana);
    }
    const auto przesun = [zmiana](int granica) { return granica > 0 ? std::max(granica + zmiana, 1) : granica; };
    okno.SetConstraints(minSzerokosc, przesun(minWysokosc), maxSzerokosc, przesun(maxWysokosc));
}

}    // namespace

void TSLVBazaDanych::ZastosujNowyWygladKontrolek(TForm* okno, TSLVSubstylOkna substyl)
{
    okno->SetColor(tlo);
    okno->SetStyleElements(seBorder);
    TWyglad wyglad{*okno};
    for (int i = 0; i < okno->GetComponentCount(); i++)
        UbierzJakoPierwsza<TLabel, TSLVComboBox, TSLVEdit, TSLVMemo, TSLVDateTimePicker, TSLVCheckBox, TSLVRadioButton,
                           TMCustomEditor, TMCustomGrid, TMAdvFilterPanel, TSLVPanel, TPageControl, TMStatusButtonBar,
                           TSLVSpeedButton, TScrollBox>(*okno->GetComponents(i), wyglad);
    if (substyl != substylBezZmianyWysokosci && wyglad.WyzszePaski != 0)
        ZmienWysokosc(*okno, wyglad.WyzszePaski);
}

void TSLVBazaDanych::OdswiezKontrolkiPoResize(TForm* okno)
{
    for (int i = 0; i < okno->GetComponentCount(); i++)
        if (auto* edit = dynamic_cast<TSLVEdit*>(okno->GetComponents(i)))
            edit->Refresh();
}

TList* TSLVBazaDanych::WylaczAutoSizeLabelkomRownanymDoPrawej(TForm* okno)
{
    auto lista = std::make_unique<TList>();
    for (int i = 0; i < okno->GetComponentCount(); i++)
        if (auto* napis = dynamic_cast<TLabel*>(okno->GetComponents(i));
            napis && napis->GetAutoSize() && napis->GetAnchors() & (akRight | akBottom)) {
            napis->SetAutoSize(false);
            lista->Add(napis);
        }
    return lista->GetCount() > 0 ? lista.release() : nullptr;
}

void TSLVBazaDanych::WlaczAutoSizeLabelkomRownanymDoPrawej(TList* lista)
{
    const std::unique_ptr<TList> wlasna(lista);
    for (int i = 0; lista && i < lista->GetCount(); i++)
        static_cast<TLabel*>((*lista)[i])->SetAutoSize(true);
}
