#include "USLVDB.h"
#include "klucz_ustawien.h"
#include "rtl/Files.h"
#include "rtl/Seams.h"

namespace {

struct TWydanie {
    const char *tapety, *start;    // folder of wallpapers, start picture
};
// clang-format off
constexpr TWydanie wydania[] = {
    {"Standard", "Start.png"},      // 0
    {"Wydanie1", "Start1.png"},
    {"Wydanie2", "Start2.png"},
    {"Wydanie3", "Start3.png"},
    {"Wydanie4", "Start4.png"},
    {"Wydanie1", "Start5.png"},     // 5
    {"Wydanie1", "Start1.png"},
    {"Wydanie3", "Start3.png"},
};
// clang-format on
constexpr TWydanie centrala = {"Centrala", "StartCentrala.png"};

const TWydanie& Wydanie(int typAplikacji, int wydanie)
{
    if (TSLVAplikacja::Typu(typAplikacji).dlaCentrali)
        return centrala;
    return wydania[wydanie >= 0 && wydanie < static_cast<int>(std::size(wydania)) ? wydanie : 0];
}

AnsiString FolderGrafiki(bool makro)
{
    return (makro ? AnsiString("<BINARIA>\\") : TSLVBazaDanych::WczytajSciezkeDoBinariow()) + "Grafika\\";
}

bool CzySzerokiEkran()
{
    int szerokosc = 1920, wysokosc = 1080;
    if (Seams::ScreenSize)
        Seams::ScreenSize(szerokosc, wysokosc);
    return wysokosc * 100 < szerokosc * 70;
}

AnsiString PodkluczPolaczenia(const AnsiString& polaczenie) { return "Bazy\\" + polaczenie; }

TKluczUstawien KluczZdjec(const AnsiString& polaczenie)
{
    TKluczUstawien klucz = KluczMaszyny(PodkluczPolaczenia(Trim(polaczenie)));
    klucz.Instalacji = false;
    return klucz;
}

AnsiString BezUkosnikaNaKoncu(const AnsiString& folder)
{
    AnsiString wynik = Trim(folder);
    while (wynik[wynik.Length() - 1] == '\\')
        wynik = Trim(wynik.Substring(0, wynik.Length() - 1));
    return wynik;
}

AnsiString WartoscTapety(int typAplikacji) { return "BmpPath" + ToText(typAplikacji); }
AnsiString WartoscStartu(int typAplikacji) { return "StartBmpPath" + ToText(typAplikacji); }

// The default is kept as no value at all.
void ZapiszObraz(const AnsiString& podklucz, const AnsiString& nazwa, const AnsiString& sciezka, bool domyslna)
{
    ZapiszPola(KluczUzytkownika(podklucz), {{nazwa, domyslna ? AnsiString() : Trim(sciezka), true}});
}

}    // namespace

AnsiString TSLVBazaDanych::NazwaWRejestrzeDlaTypuZdjec(TSLVTypZdjec typ)
{
    switch (typ) {
    case typZdjecia:
        return "Zdjecia";
    case typFlagi:
        return "Flagi";
    }
    return "";
}

AnsiString TSLVBazaDanych::OdczytajKatalogZdjec(const AnsiString& polaczenie, TSLVTypZdjec typ)
{
    if (Trim(polaczenie).IsEmpty())
        return "";
    return BezUkosnikaNaKoncu(OdczytajTekst(KluczZdjec(polaczenie), NazwaWRejestrzeDlaTypuZdjec(typ)).value_or(""));
}

void TSLVBazaDanych::ZapiszKatalogZdjec(const AnsiString& polaczenie, const AnsiString& katalog, TSLVTypZdjec typ)
{
    if (Trim(polaczenie).IsEmpty())
        return;
    TestPrzedZapisemLocalMachine(true);
    ZapiszPola(KluczZdjec(polaczenie), {{NazwaWRejestrzeDlaTypuZdjec(typ), BezUkosnikaNaKoncu(katalog)}}, false);
}

AnsiString TSLVBazaDanych::WczytajDomyslnaSciezkeBitmapyPulpitu(int typAplikacji, bool makro, int wydanie)
{
    return FolderGrafiki(makro) + "Tapety\\" + Wydanie(typAplikacji, wydanie).tapety + "\\" +
           (CzySzerokiEkran() ? "SlvWallW.png" : "SlvWallN.png");
}

AnsiString TSLVBazaDanych::WczytajDomyslnaSciezkeBitmapyStartowej(int typAplikacji, bool makro, bool wgWydania,
                                                                  int wydanie)
{
    return FolderGrafiki(makro) + "Start\\" + Wydanie(typAplikacji, wgWydania ? wydanie : 0).start;
}

int TSLVBazaDanych::WczytajDomyslneLogoOpis(int typAplikacji, int wydanie)
{
    return TSLVAplikacja::Typu(typAplikacji).dlaCentrali ? 8 : wydanie;
}

AnsiString TSLVBazaDanych::WczytajSciezkeBitmapyPulpitu(bool& domyslna, int typAplikacji, const AnsiString& polaczenie,
                                                        int wydanie)
{
    AnsiString sciezka;
    if (!Trim(polaczenie).IsEmpty())
        sciezka = OdczytajTekst(KluczUzytkownika(PodkluczPolaczenia(Trim(polaczenie))), WartoscTapety(typAplikacji))
                      .value_or("");
    domyslna = !Files::Exists(sciezka);
    if (domyslna)
        sciezka = WczytajDomyslnaSciezkeBitmapyPulpitu(typAplikacji, false, wydanie);
    return Files::Exists(sciezka) ? sciezka : WczytajDomyslnaSciezkeBitmapyPulpitu(-1, false, 0);
}

AnsiString TSLVBazaDanych::WczytajSciezkeBitmapyStartowej(bool& domyslna, int typAplikacji,
                                                          const AnsiString& polaczenie)
{
    const AnsiString sciezka = OdczytajTekst(KluczUzytkownika("Bazy"), WartoscStartu(typAplikacji)).value_or("");
    domyslna = !Files::Exists(sciezka);
    if (!domyslna)
        return sciezka;
    int wydanie = 0;
    const AnsiString nazwa = polaczenie.IsEmpty() ? WczytajDomyslnePolaczenie() : polaczenie;
    OdczytajPola(KluczUzytkownika(PodkluczPolaczenia(nazwa)), {{"SplashScreen", &wydanie}});
    return WczytajDomyslnaSciezkeBitmapyStartowej(typAplikacji, false, true, wydanie);
}

void TSLVBazaDanych::ZapiszSciezkeBitmapyPulpitu(bool domyslna, const AnsiString& sciezka, int typAplikacji,
                                                 const AnsiString& polaczenie)
{
    if (!Trim(polaczenie).IsEmpty())
        ZapiszObraz(PodkluczPolaczenia(Trim(polaczenie)), WartoscTapety(typAplikacji), sciezka, domyslna);
}

void TSLVBazaDanych::ZapiszSciezkeBitmapyStartowej(bool domyslna, const AnsiString& sciezka, int typAplikacji,
                                                   bool wgWydania, int wydanie, const AnsiString& polaczenie)
{
    if (wgWydania)
        ZapiszPola(KluczUzytkownika(PodkluczPolaczenia(polaczenie)), {{"SplashScreen", wydanie}});
    else
        ZapiszObraz("Bazy", WartoscStartu(typAplikacji), sciezka, domyslna);
}
