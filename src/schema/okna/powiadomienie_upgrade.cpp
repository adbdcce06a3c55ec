#include "powiadomienie_upgrade.h"

#include "FSlvDBPg.h"
#include "obrazki.h"
#include "vcl/Panels.h"

void TFmPowiadomienieUpgrade::DodajNaglowek(const char* coWykryto, int goraObrazka)
{
    TSLVPanel* baza;
    TImage* obrazek;
    TLabel* upgrade;
    DodajKontrolki({
        {"LblBaza", NowaKontrolka<TLabel>(), {8, 8, 112, 16}, "Nazwa połączenia:"},
        {"PanBaza", baza, {128, 4, 297, 23}},
        {"ImgUwaga", obrazek, {8, goraObrazka, 32, 32}},
        {"LblUwaga1", NowaKontrolka<TLabel>(), {56, 32, 370, 16}, coWykryto, "LblUwagaCaption", stan},
        {"LblUwaga2", upgrade, {56, 48, 370, 16}, "", nullptr, stan},
    });
    baza->SetText(FNazwaPolaczenia);
    baza->SetAlignment(taLeftJustify);
    baza->SetBevel(bvLowered);
    baza->SetColor(clInfoBk);
    obrazek->SetPicture(Obrazek("okna", "UWAGA"));
    upgrade->SetText("[" + ToText(FSubwersja) + "] " + FNazwa + ", ");
}

void TFmPowiadomienieUpgrade::Uruchom(bool downgrade)
{
    TSLVBazaDanych::UruchomUpgradeLubDowngrade(FSubwersja, downgrade, FNazwaPolaczenia, "");
    SetModalResult(mrOk);
}

bool TFmPowiadomienieUpgrade::Zapytaj(TFmSLVDBProgress* postep, const std::function<bool()>& pytanie)
{
    if (!postep)
        return pytanie();
    bool odpowiedz = false;
    postep->WykonajWWatkuGlownym([&] { odpowiedz = pytanie(); });
    return odpowiedz;
}
