#include "polozenie_okna.h"

#include <algorithm>
#include <optional>

#include "klucz_ustawien.h"
#include "rtl/Exceptions.h"
#include "tollib/TxfTools.h"
#include "vcl/Application.h"

namespace {

std::optional<int> Liczba(TSLVKonfigReg& klucz, const AnsiString& nazwa)
{
    if (!klucz.ValueExists(nazwa) || klucz.GetDataType(nazwa) != rdInteger)
        return std::nullopt;
    return klucz.ReadInteger(nazwa);
}

// A value that has no meaning for this window goes away.
void ZapiszLubUsun(TSLVKonfigReg& klucz, const AnsiString& nazwa, bool zapisz, int wartosc)
{
    if (zapisz)
        klucz.WriteInteger(nazwa, wartosc);
    else
        klucz.DeleteValue(nazwa);
}

int Przelicz(int dlugosc, double skala) { return static_cast<int>(TfTools(dlugosc * skala).RoundUp(0)); }

int Ogranicz(int dlugosc, int granica) { return std::clamp(dlugosc, 0, std::max(granica, 0)); }

// The upper left corner, so that the window ends within the screen; one larger than the screen begins outside it.
int WEkranie(int poczatek, int dlugosc, int ekran) { return poczatek < 0 ? 0 : std::min(poczatek, ekran - dlugosc); }

// The frame needs room too, most of all the title: else the buttons along the bottom end below the screen.
void ZmiescRamke(int& poczatek, int& dlugosc, bool zmienna, int ramka, int ekran)
{
    if (zmienna)
        dlugosc = std::min(dlugosc, ekran - ramka);
    poczatek = std::min(poczatek, ekran - ramka - dlugosc);
}

AnsiString Param(int numer) { return "Param" + ToText(numer); }

void OdczytajListe(TSLVKonfigReg& klucz, TMacListOfIntegers& lista)
{
    lista.Clear();
    for (int i = 1; const std::optional<int> liczba = Liczba(klucz, Param(i)); i++)
        lista.Add(*liczba);
}

void ZapiszListe(TSLVKonfigReg& klucz, const TMacListOfIntegers& lista)
{
    for (int i = 0; i < lista.GetCount(); i++)
        klucz.WriteInteger(Param(i + 1), lista.GetValues(i));
    klucz.DeleteValue(Param(lista.GetCount() + 1));    // reading stops there
}

}    // namespace

bool slvdb::KonfigRegUstawParametryOknaWgEkranu(TSLVKonfigReg* klucz, TFormBorderStyle ramka, int& lewo, int& gora,
                                                int& szerokosc, int& wysokosc)
{
    if (!klucz)
        return false;
    const int szerokoscEkranu = Screen::GetWidth(), wysokoscEkranu = Screen::GetHeight();
    double skalaX = 1, skalaY = 1;
    const std::optional<int> ekranX = Liczba(*klucz, "ScreenWidth"), ekranY = Liczba(*klucz, "ScreenHeight");
    if (ekranX && ekranY && *ekranX != szerokoscEkranu && *ekranY != wysokoscEkranu) {
        skalaX = *ekranX > 0 ? static_cast<double>(szerokoscEkranu) / *ekranX : 1;
        skalaY = *ekranY > 0 ? static_cast<double>(wysokoscEkranu) / *ekranY : 1;
    }
    const std::optional<int> x = Liczba(*klucz, "Left"), y = Liczba(*klucz, "Top");
    if (!x || !y)
        return false;
    const std::optional<int> w = Liczba(*klucz, "Width"), h = Liczba(*klucz, "Height");
    if (ramka == bsSizeable && w && h) {
        szerokosc = Ogranicz(Przelicz(*w, skalaX), szerokoscEkranu);
        wysokosc = Ogranicz(Przelicz(*h, skalaY), wysokoscEkranu);
    }
    lewo = WEkranie(Przelicz(*x, skalaX), szerokosc, szerokoscEkranu);
    gora = WEkranie(Przelicz(*y, skalaY), wysokosc, wysokoscEkranu);
    return true;
}

void slvdb::KonfigRegZapiszUstawieniaEkranu(TSLVKonfigReg* klucz, bool szerokosc, bool wysokosc)
{
    if (klucz && szerokosc)
        klucz->WriteInteger("ScreenWidth", Screen::GetWidth());
    if (klucz && wysokosc)
        klucz->WriteInteger("ScreenHeight", Screen::GetHeight());
}

int slvdb::KonfigRegUstawSzerokoscKolumny(TSLVKonfigReg* klucz, int domyslna)
{
    const std::optional<int> szerokosc = klucz ? Liczba(*klucz, "Size") : std::nullopt;
    if (!szerokosc)
        return domyslna;
    const int ekran = Liczba(*klucz, "ScreenWidth").value_or(0);
    return Przelicz(*szerokosc, ekran >= 1 ? static_cast<double>(Screen::GetWidth()) / ekran : 1);
}

bool slvdb::OdczytajZRejestruPolozenieOkna(TForm* okno, const AnsiString& klucz, TMacListOfIntegers* lista)
{
    const bool zmienne = okno->GetBorderStyle() == bsSizeable;
    int lewo = 0, gora = 0, szerokosc = okno->GetWidth(), wysokosc = okno->GetHeight();
    if (zmienne) {
        szerokosc = Ogranicz(szerokosc, Screen::GetWidth());
        wysokosc = Ogranicz(wysokosc, Screen::GetHeight());
    }
    bool maksymalne = false, znalezione = false;
    try {
        OdczytajZKlucza(KluczOkien(klucz), [&](TSLVKonfigReg& otwarty) {
            if (lista)
                OdczytajListe(otwarty, *lista);
            maksymalne = Liczba(otwarty, "Maximized").value_or(0) != 0;
            znalezione =
                KonfigRegUstawParametryOknaWgEkranu(&otwarty, okno->GetBorderStyle(), lewo, gora, szerokosc, wysokosc);
        });
    } catch (const Exception&) {
    }
    ZmiescRamke(lewo, szerokosc, zmienne, okno->GetFrameWidth(), Screen::GetWidth());
    ZmiescRamke(gora, wysokosc, zmienne, okno->GetFrameHeight(), Screen::GetHeight());
    if (znalezione)
        okno->SetBounds(lewo, gora, szerokosc, wysokosc);
    else
        okno->SetClientSize(szerokosc, wysokosc);    // the desktop centres it
    if (zmienne)
        okno->SetWindowState(maksymalne ? wsMaximized : wsNormal);
    return znalezione;
}

void slvdb::ZapiszDoRejestruPolozenieOkna(TForm* okno, const AnsiString& klucz, const TMacListOfIntegers* lista)
{
    if (!okno->GetPlaced())    // the program was minimised until the logout
        return;
    const bool zmienne = okno->GetBorderStyle() == bsSizeable;
    try {
        ZapiszWKluczu(KluczOkien(klucz), [&](TSLVKonfigReg& otwarty) {
            if (lista)
                ZapiszListe(otwarty, *lista);
            ZapiszLubUsun(otwarty, "Maximized", zmienne, okno->GetWindowState() == wsMaximized);
            if (okno->GetWindowState() != wsNormal)
                return;    // the place before it was maximised stays
            otwarty.WriteInteger("Left", okno->GetLeft());
            otwarty.WriteInteger("Top", okno->GetTop());
            ZapiszLubUsun(otwarty, "Width", zmienne, okno->GetWidth());
            ZapiszLubUsun(otwarty, "Height", zmienne, okno->GetHeight());
            KonfigRegZapiszUstawieniaEkranu(&otwarty, true, true);
        });
    } catch (const Exception&) {
    }
}
