#pragma once
#include <functional>
#include <vector>

#include "FSLVDBDg.h"
#include "zewn_baza_towarow.h"

class TLabel;
class TSLVCheckBox;
class TSLVComboBox;
class TSLVEdit;
class TSLVPanel;

// What only the program can do for the Tamrix service. Either may be missing.
struct TSLVPytaniaKatalogu {
    enum TPytanie { pokazKodyDemo = 0, czyZapisac = 1, czyPrzyjetoKomunikat = 2 };
    std::function<bool(int pytanie)> Komunikat;
    // 0: the service doesn't answer, 1: it does; with any other answer the dialog says nothing.
    std::function<int(int rodzaj, const AnsiString& adres, const AnsiString& tekst)> TestUslugi;
};

// From where the shop takes the data of new goods: the kind of catalogue, and how to log in there.
class TFmSLVDBUstawienieBazyTowarow : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVDBUstawienieBazyTowarow, TFmSLVDBDlgBase)
    explicit TFmSLVDBUstawienieBazyTowarow(TSLVBazaDanych* baza);
    // True when the settings were saved, or removed. Two kinds are offered only on demand, or when one is in use.
    static bool Pokaz(TSLVBazaDanych* baza, bool dostepnyEuroPlatform, bool dostepnyMakro, const AnsiString& tokenHosta,
                      const TSLVPytaniaKatalogu& pytania);

    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override;

protected:
    void Design() override;

private:
    void ProjektujPolaczenie();
    void ProjektujTamrix();
    void ProjektujBazeSLV();
    TSLVPanel* DodajPanel(const char* nazwa, int wysokosc);
    // A list whose places are the numbers of one setting, in use for one kind of catalogue.
    void DodajRegulyAkcji(TSLVComboBox& lista, int rodzaj, int TSLVUstawieniaZewnBazyTowarow::*akcja,
                          const AnsiString& pozycje);

    bool CzyRodzaj(std::initializer_list<int> rodzaje) const;
    void WypelnijRodzaje(bool euroPlatform, bool makro);
    int WybranyRodzaj() const;
    void Odczytaj(const int* rodzaj);    // null: the stored one
    void ZmienRodzaj(int rodzaj);
    void PokazPolaRodzaju();
    bool CzyPrzyjetoKomunikatTamrix();    // asks until the user has accepted it
    void PrzyjmijBaze();
    void PokazAdres(TSLVEdit& pole);    // an emptied one becomes the usual one again

    bool PrzyjmijWszystko();    // false: another kind was chosen, whose fields the user has not seen yet
    void Wyjdz();
    void Zapisz();
    AnsiString BrakujaceDane() const;    // a line for each; empty: none
    void TestPolaczenia();
    void TestPolaczeniaBazaSLV();
    void TestPolaczeniaTamrix();

    TSLVPanel *PanBazaZewn = nullptr, *PanCKTLewiatan = nullptr, *PanAutoryzacja = nullptr, *PanNorvex = nullptr,
              *PanParam = nullptr, *PanParamZewnBazaSLV = nullptr;
    TLabel *LblAdresSrvCKTLew = nullptr, *LblAdresNorvex = nullptr;
    TSLVComboBox *CbWyborPolaczenia = nullptr, *CbBaza = nullptr, *CbAsortDodac = nullptr, *CbDodacProducent = nullptr,
                 *CbImportZdjec = nullptr, *CbAkcjaImpKodowDod = nullptr;
    TSLVEdit *EdAdresSrvCKTLew = nullptr, *EdUzytkownik = nullptr, *EdHaslo = nullptr, *EdAdresNorvex = nullptr,
             *EdTokenNorvex = nullptr;
    TSLVCheckBox* CbSzukajWgKodowDodWZewnBazieSLV = nullptr;

    TSLVBazaDanych* const FBaza;
    TSLVUstawieniaZewnBazyTowarow FUstawienia;    // as they are being edited
    int FRodzajOdczytany = zewnBazaSLV;           // the stored one
    std::vector<int> FRodzajeNaLiscie;
    AnsiString FTokenHosta;    // of Tamrix
    TSLVPytaniaKatalogu FPytania;
    bool FKomunikatPrzyjety = false;
};
