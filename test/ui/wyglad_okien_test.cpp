#include "rtl/Program.h"
#include "ui/okna.h"
#include "vcl/Edits.h"
#include "vcl/Grid.h"
#include "vcl/Labels.h"
#include "vcl/Panels.h"

using WygladOkien = Okna;

namespace {

constexpr TColor tlo = 0xE0E0E0;

// A window of a host program, as it was before the family's look.
class TFmLista : public TForm {
    RTL_CLASS(TFmLista, TForm)
    TFmLista() : TForm(nullptr) {}
    TSLVPanel *Lista = nullptr, *Zolty = nullptr, *NaZakladce = nullptr;
    TMTextGrid* Siatka = nullptr;
    TSLVEdit *Dol = nullptr, *Wysoki = nullptr;
    TMStatusButtonBar* Pasek = nullptr;

protected:
    void Design() override
    {
        SetClientSize(400, 300);
        SetConstraints(100, 200, 0, 500);
        Lista = new TSLVPanel(this, this);
        Siatka = new TMTextGrid(this, Lista);
        Siatka->SetColor(clWhite);
        Siatka->SetAlign(alClient);
        Zolty = new TSLVPanel(this, this);
        Zolty->SetColor(0x00FFFF);
        auto* zakladki = new TPageControl(this, this);
        NaZakladce = new TSLVPanel(this, new TTabSheet(this, zakladki));
        NaZakladce->SetColor(0x00FFFF);
        Dol = new TSLVEdit(this, this);
        Dol->SetBounds(10, 200, 100, 23);
        Dol->SetAnchors(akLeft | akBottom);
        Wysoki = new TSLVEdit(this, this);
        Wysoki->SetBounds(200, 10, 100, 200);
        Wysoki->SetAnchors(akLeft | akTop | akBottom);
        Pasek = new TMStatusButtonBar(this, this);
        Pasek->SetMarginTB(5);
    }
};

}    // namespace

TEST_F(WygladOkien, JestJedenDlaWszystkich)
{
    const auto okno = New<TFmLista>();
    TSLVBazaDanych::ZastosujNowyWygladKontrolek(okno.get(), TSLVBazaDanych::substylZeZmianaWysokosci);
    EXPECT_EQ(tlo, okno->GetColor());
    EXPECT_EQ(clWhite, okno->Lista->GetColor());    // as the grid on it
    EXPECT_EQ(2, okno->Lista->GetRoundedCorner());
    EXPECT_EQ(0x00FFFF, okno->Zolty->GetColor());
    EXPECT_EQ(tlo, okno->NaZakladce->GetColor());
    EXPECT_EQ(slvcdsAero, okno->Siatka->GetDrawStyle());
    EXPECT_EQ(0u, okno->Dol->GetStyleElements() & seBorder);

    Program::SetWords({"program", "/pokazramki"});
    TSLVBazaDanych::ZastosujNowyWygladKontrolek(okno.get(), TSLVBazaDanych::substylBezZmianyWysokosci);
    Program::SetWords({"program"});
    EXPECT_NE(0u, okno->Dol->GetStyleElements() & seBorder);
}

TEST_F(WygladOkien, WyzszyPasekNieZabieraMiejscaKontrolkom)
{
    const auto okno = New<TFmLista>();
    const int pasek = okno->Pasek->GetHeight();
    TSLVBazaDanych::ZastosujNowyWygladKontrolek(okno.get(), TSLVBazaDanych::substylZeZmianaWysokosci);
    EXPECT_EQ(pasek + 12, okno->Pasek->GetHeight());
    EXPECT_EQ(312, okno->GetHeight());
    EXPECT_EQ(200, okno->Dol->GetTop());
    EXPECT_EQ(200, okno->Wysoki->GetHeight());
    int minSzerokosc, minWysokosc, maxSzerokosc, maxWysokosc;
    okno->GetConstraints(minSzerokosc, minWysokosc, maxSzerokosc, maxWysokosc);
    EXPECT_EQ("100 212 0 512", ToText(minSzerokosc) + " " + ToText(minWysokosc) + " " + ToText(maxSzerokosc) + " " +
                                   ToText(maxWysokosc));
    TSLVBazaDanych::ZastosujNowyWygladKontrolek(okno.get(), TSLVBazaDanych::substylZeZmianaWysokosci);
    EXPECT_EQ(312, okno->GetHeight());    // once is enough
}

TEST_F(WygladOkien, NapisyPrzyPrawejKrawedziNieZmieniajaSzerokosciPodczasSkalowania)
{
    const auto okno = New<TFmLista>();
    TLabel lewy(okno.get(), okno.get()), prawy(okno.get(), okno.get()), staly(okno.get(), okno.get());
    prawy.SetAnchors(akTop | akRight);
    staly.SetAnchors(akTop | akRight);
    staly.SetAutoSize(false);
    const auto ktore = [&] {
        return ToText(lewy.GetAutoSize() * 100 + prawy.GetAutoSize() * 10 + staly.GetAutoSize());
    };
    TList* lista = TSLVBazaDanych::WylaczAutoSizeLabelkomRownanymDoPrawej(okno.get());
    EXPECT_EQ("100", ktore());
    EXPECT_EQ(nullptr, TSLVBazaDanych::WylaczAutoSizeLabelkomRownanymDoPrawej(okno.get()));
    TSLVBazaDanych::WlaczAutoSizeLabelkomRownanymDoPrawej(lista);
    TSLVBazaDanych::WlaczAutoSizeLabelkomRownanymDoPrawej(nullptr);
    EXPECT_EQ("110", ktore());
}
