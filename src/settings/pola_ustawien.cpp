#include "pola_ustawien.h"

#include <algorithm>

#include "USLVDB.h"
#include "vcl/Edits.h"

void WypelnijPolaczeniami(TCustomComboBox& lista, const AnsiString& brak, bool tylkoZewnetrzne)
{
    TStringList nazwy;
    TSLVBazaDanych::WczytajPolaczenia(&nazwy, tylkoZewnetrzne, false);
    nazwy.Insert(0, brak);
    lista.GetItems().Assign(nazwy);
    lista.SetItemIndex(0);
}

static int Miejsce(TStringList& pozycje, const AnsiString& nazwa)
{
    for (int i = 1; i < pozycje.GetCount(); i++)
        if (AnsiCompareText(Trim(pozycje[i]), Trim(nazwa)) == 0)
            return i;
    return -1;
}

void WybierzZListy(TCustomComboBox& lista, const AnsiString& nazwa)
{
    int miejsce = 0;
    if (!Trim(nazwa).IsEmpty())
        miejsce = Miejsce(lista.GetItems(), nazwa);
    lista.SetItemIndex(miejsce >= 0 ? miejsce : lista.GetItems().Add(nazwa));
}

AnsiString PisowniaZListy(TCustomComboBox& lista, const AnsiString& nazwa)
{
    const int miejsce = Miejsce(lista.GetItems(), nazwa);
    return miejsce > 0 ? Trim(lista.GetItems()[miejsce]) : nazwa;
}

AnsiString WybranaZListy(const TCustomComboBox& lista)
{
    return lista.GetItemIndex() == 0 ? AnsiString() : Trim(lista.GetText());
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

TRegulaKontrolki PoleLiczby(TMEditor& edytor, int& liczba, TZakresLiczby zakres, std::function<bool()> wUzyciu)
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
                edytor.SetText(ToText(wlaczona ? liczba : zakres.Domyslna));
                edytor.SetEnabled(wlaczona);
            }};
}

void PokazTekst(TEdit& pole, const AnsiString& tekst, bool wUzyciu)
{
    pole.SetText(wUzyciu ? tekst : AnsiString());
    pole.SetEnabled(wUzyciu);
    pole.SetColor(wUzyciu ? clWindow : clBtnFace);
}
