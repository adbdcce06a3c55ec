#include "pola_ustawien.h"

#include <algorithm>

#include "USLVDB.h"
#include "vcl/Edits.h"

void slvdb::WypelnijPolaczeniami(TCustomComboBox& lista, const AnsiString& brak, bool tylkoZewnetrzne)
{
    TStringList nazwy;
    TSLVBazaDanych::WczytajPolaczenia(&nazwy, tylkoZewnetrzne, false);
    nazwy.Insert(0, brak);
    lista.GetItems().Assign(nazwy);
    lista.SetItemIndex(0);
}

void slvdb::WybierzZListy(TCustomComboBox& lista, const AnsiString& nazwa)
{
    TStringList& pozycje = lista.GetItems();
    int miejsce = 0;
    if (!Trim(nazwa).IsEmpty())
        for (miejsce = 1; miejsce < pozycje.GetCount(); miejsce++)
            if (AnsiCompareText(Trim(pozycje[miejsce]), Trim(nazwa)) == 0)
                break;
    if (miejsce == pozycje.GetCount())
        pozycje.Add(nazwa);
    lista.SetItemIndex(miejsce);
}

AnsiString slvdb::WybranaZListy(TCustomComboBox& lista)
{
    const AnsiString tekst = Trim(lista.GetText());
    return tekst == Trim(lista.GetItems()[0]) ? AnsiString() : tekst;
}

static void PrzyjmijLiczbe(const AnsiString& tekst, int& liczba, const TZakresLiczby& zakres)
{
    if (tekst.IsEmpty()) {
        liczba = zakres.Domyslna;
        return;
    }
    const int wpisana = ToInt(tekst, -1);
    if (wpisana >= 0 || zakres.PoprawBledna)
        liczba = std::clamp(wpisana, zakres.Od, zakres.Do);
}

TRegulaKontrolki slvdb::PoleLiczby(TMEditor& edytor, int& liczba, TZakresLiczby zakres, std::function<bool()> wUzyciu)
{
    edytor.SetEditStyle(mesUpDown);
    edytor.SetMaxLength(3);
    edytor.OnButtonClick = [&edytor, &liczba, zakres](TObject*, int, int, bool& wDol) {
        liczba = std::clamp(liczba + (wDol ? -1 : 1), zakres.Od, zakres.Do);
        edytor.SetText(ToText(liczba));
    };
    return {&edytor, [&edytor, &liczba, zakres] { PrzyjmijLiczbe(Trim(edytor.GetText()), liczba, zakres); },
            [&edytor, &liczba, zakres, wUzyciu] {
                const bool wlaczona = !wUzyciu || wUzyciu();
                edytor.DiscardEditor();
                edytor.SetText(wlaczona                  ? ToText(liczba)
                               : zakres.PustePozaUzyciem ? AnsiString()
                                                         : ToText(zakres.Domyslna));
                edytor.SetEnabled(wlaczona);
            }};
}

void slvdb::PokazTekst(TEdit& pole, const AnsiString& tekst, bool wUzyciu)
{
    pole.SetText(wUzyciu ? tekst : AnsiString());
    pole.SetEnabled(wUzyciu);
    pole.SetColor(wUzyciu ? clWindow : clBtnFace);
}
