#include "USLVRc.h"

#include "FSLVDBRc.h"
#include "klucz_ustawien.h"
#include "ui/okna.h"

namespace {

class RozmiaryCzcionek : public Okna {
protected:
    static AnsiString
    Rozmiary(TSLVKonfiguracjaWlasnosciInterfejsu& lista = TSLVBazaDanych::FKonfiguracjaWlasnosciInterfejsu)
    {
        AnsiString tekst;
        for (int i = 0; i < lista.Ilosc(); i++)
            tekst += ToText(lista.Pozycja(i)->WielkoscCzcionki) + " ";
        return Trim(tekst);
    }
    // What the user does in the window, and the sizes afterwards.
    AnsiString Ustaw(const std::function<void(TFmSLVRozmiarCzcionki& okno)>& krok)
    {
        D.Then([krok](TForm& okno) { krok(dynamic_cast<TFmSLVRozmiarCzcionki&>(okno)); });
        const bool zapisane = TSLVBazaDanych::KonfigurujElementyInterfejsu();
        return Rozmiary() + (zapisane ? " zapisane" : "");
    }
    const TKluczUstawien Klucz = KluczOkien("KonfiguracjaElementowInterfejsu");
};

}    // namespace

TEST_F(RozmiaryCzcionek, ZostajaWGranicach)
{
    ZapiszPola(Klucz, {{"SKAL_FontSize", 30},
                       {"MMNU_FontSize", AnsiString("15")},
                       {"TBAR_FontSize", 5},
                       {"ZANP_FontSize", 11},
                       {"ZANS_FontSize", 41}});
    TSLVBazaDanych::OdswiezKonfiguracjeElementowInterfejsu();
    EXPECT_EQ("20 13 12 11 40", Rozmiary());
    EXPECT_EQ(615, TSLVBazaDanych::SkalujOdleglosc(400));
    EXPECT_EQ(nullptr, TSLVBazaDanych::KonfiguracjaElementuInterfejsu(TSLVElementInterfejsu(7)));

    TSLVBazaDanych::FKonfiguracjaWlasnosciInterfejsu.UstawDomyslne();
    TSLVBazaDanych::FKonfiguracjaWlasnosciInterfejsu.ZapiszRozmiaryCzcionekDoRejestru();
    OdczytajZKlucza(Klucz, [](TSLVKonfigReg& klucz) {
        TStringList nazwy;
        klucz.GetValueNames(&nazwy);
        EXPECT_EQ(0, nazwy.GetCount());    // defaults are not stored
    });
}

TEST_F(RozmiaryCzcionek, UzytkownikZmieniaJeWOknie)
{
    EXPECT_EQ("16 13 14 11 13 zapisane", Ustaw([this](TFmSLVRozmiarCzcionki& okno) {
                  D.Type("16");
                  D.Key(vkDown);
                  D.Type("abc");
                  D.Key(vkDown);
                  D.Type("14");    // accepted by F2 too
                  EXPECT_EQ(2, okno.GrKonfig->GetRow());
                  D.Key(vkF2);
              }));
    EXPECT_EQ("16 13 14 11 13", Ustaw([this](TFmSLVRozmiarCzcionki&) {
                  D.Key(vkF5);
                  D.Key(vkEscape);
              }));
    EXPECT_EQ("13 13 12 11 40 zapisane", Ustaw([this](TFmSLVRozmiarCzcionki& okno) {
                  D.Key(vkF5);
                  okno.GrKonfig->SetCell(1, 4);
                  D.Type("99");
                  D.Key(vkF2);
              }));
    EXPECT_EQ("13 13 12 11 13 zapisane", Ustaw([this](TFmSLVRozmiarCzcionki& okno) {
                  okno.GrKonfig->SetCell(1, 4);
                  D.Key(vkDelete);    // the empty cell means the default
                  D.Key(vkF2);
              }));
}

TEST_F(RozmiaryCzcionek, KolumnyZostajaJakUstawione)
{
    Ustaw([this](TFmSLVRozmiarCzcionki& okno) {
        okno.HKonfig->FindSection("Przyklad")->SetIndex(0);
        okno.HKonfig->FindSection("Przyklad")->SetWidth(222);
        okno.HKonfig->FindSection("OpisElementu")->SetActive(false);
        D.Key(vkEscape);
    });
    Ustaw([this](TFmSLVRozmiarCzcionki& okno) {
        EXPECT_EQ("Przyklad", okno.HKonfig->GetSections(0).GetName());
        EXPECT_EQ(222, okno.HKonfig->GetSections(0).GetWidth());
        EXPECT_FALSE(okno.HKonfig->FindSection("OpisElementu")->GetActive());
        okno.HKonfig->FindSection("Przyklad")->SetWidth(1);
        D.Key(vkEscape);
    });
    Powieksz(20);
    Ustaw([this](TFmSLVRozmiarCzcionki& okno) {
        TFont czcionka;
        czcionka.Height = 20;    // the narrowest column still has room for the example
        EXPECT_LT(TextWidth(czcionka, "ABCĘŁ abcęł 195"), okno.HKonfig->FindSection("Przyklad")->GetWidth());
        D.Key(vkEscape);
    });
}
