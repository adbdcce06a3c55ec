/*
 * Checks which wallpaper, start picture and logo a program gets, and how the picture and photo
 * folders of a connection are stored. The fixture points Binaria at a temporary folder and cuts
 * that folder from the results, so the expected paths are short and carry a star when the default
 * was chosen. Tests create files there, because a wallpaper path counts once its file exists.
 */
#include <set>

#include "USLVDB.h"
#include "wsparcie/stanowisko.h"

class Obrazy : public TStanowisko {
protected:
    Obrazy() { Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", Folder}}); }

    // Below the programs folder, with a star in front when it is the default.
    AnsiString Pulpit(int typAplikacji, const AnsiString& polaczenie, int wydanie = 0)
    {
        bool domyslna = false;
        const AnsiString sciezka =
            TSLVBazaDanych::WczytajSciezkeBitmapyPulpitu(domyslna, typAplikacji, polaczenie, wydanie);
        return (domyslna ? "*" : "") + Replace(sciezka, Folder, "");
    }
    AnsiString Start(int typAplikacji, const AnsiString& polaczenie)
    {
        bool domyslna = false;
        const AnsiString sciezka = TSLVBazaDanych::WczytajSciezkeBitmapyStartowej(domyslna, typAplikacji, polaczenie);
        return (domyslna ? "*" : "") + Replace(sciezka, Folder, "");
    }

    // Initialized before the constructor body, which already writes it to the registry; it needs
    // Ustawienia from the base class, which is built earlier still.
    const AnsiString Folder = Ustawienia.Folder.Sciezka() + "\\";
};

TEST_F(Obrazy, TapetaPolaczeniaAlboDomyslna)
{
    // Edition 2 has no wallpaper file yet, so the Standard one answers until the next line creates
    // it.
    EXPECT_EQ("*Grafika\\Tapety\\Standard\\SlvWallW.png", Pulpit(3, "Sklep", 2));
    Ustawienia.Folder.Zapisz("Grafika/Tapety/Wydanie2/SlvWallW.png", "");
    EXPECT_EQ("*Grafika\\Tapety\\Wydanie2\\SlvWallW.png", Pulpit(3, "Sklep", 2));

    TSLVBazaDanych::ZapiszSciezkeBitmapyPulpitu(false, " " + Folder + "moja.png ", 3, "Sklep");
    TSLVBazaDanych::ZapiszSciezkeBitmapyPulpitu(false, "x", 3, " ");
    EXPECT_EQ("*Grafika\\Tapety\\Wydanie2\\SlvWallW.png", Pulpit(3, "Sklep", 2));    // no such file yet
    Ustawienia.Folder.Zapisz("moja.png", "");
    EXPECT_EQ("moja.png", Pulpit(3, " Sklep "));
    // The choice is kept for each program type: type 4 doesn't see what was saved for type 3.
    EXPECT_EQ("*Grafika\\Tapety\\Standard\\SlvWallW.png", Pulpit(4, "Sklep"));
    // Going back to the default removes the stored value rather than storing a path, so the key is
    // left empty.
    TSLVBazaDanych::ZapiszSciezkeBitmapyPulpitu(true, Folder + "moja.png", 3, "Sklep");
    EXPECT_EQ("", Uzytkownik("Bazy\\Sklep"));
}

TEST_F(Obrazy, ObrazStartowyProgramuAlboWydania)
{
    EXPECT_EQ("*Grafika\\Start\\Start.png", Start(3, "Sklep"));
    TSLVBazaDanych::ZapiszSciezkeBitmapyStartowej(false, "", 3, true, 4, "Sklep");
    EXPECT_EQ("*Grafika\\Start\\Start4.png", Start(3, "Sklep"));
    TSLVBazaDanych::ZapiszDomyslnePolaczenie("Sklep");
    // An empty connection name stands for the default connection, here Sklep with its edition 4.
    EXPECT_EQ("*Grafika\\Start\\Start4.png", Start(3, ""));
    EXPECT_EQ("*Grafika\\Start\\StartCentrala.png", Start(5, "Sklep"));

    Ustawienia.Folder.Zapisz("start.png", "");
    TSLVBazaDanych::ZapiszSciezkeBitmapyStartowej(false, Folder + "start.png", 3, false, 0, "");
    EXPECT_EQ("start.png", Start(3, "Kiosk"));
}

TEST_F(Obrazy, DomyslneWgWydaniaIEkranu)
{
    std::set<AnsiString> tapety, starty;
    // Ten editions with two program types make 20 calls for each set, so the small counts below
    // show that many of them, including editions out of range, share a picture.
    for (int wydanie = -1; wydanie <= 8; wydanie++)
        for (const int typ : {3, 5}) {
            tapety.insert(TSLVBazaDanych::WczytajDomyslnaSciezkeBitmapyPulpitu(typ, true, wydanie));
            starty.insert(TSLVBazaDanych::WczytajDomyslnaSciezkeBitmapyStartowej(typ, true, true, wydanie));
        }
    EXPECT_EQ(6u, tapety.size());
    EXPECT_EQ(7u, starty.size());
    // With the third argument false the edition is ignored, and the folder stays as a placeholder
    // in the text.
    EXPECT_EQ("<BINARIA>\\Grafika\\Start\\Start.png",
              TSLVBazaDanych::WczytajDomyslnaSciezkeBitmapyStartowej(3, true, false, 4));
    EXPECT_EQ(8, TSLVBazaDanych::WczytajDomyslneLogoOpis(5, 2));
    EXPECT_EQ(2, TSLVBazaDanych::WczytajDomyslneLogoOpis(3, 2));

    // The wide picture goes by proportions, not by size: 1366/768 is about 1.78 and counts as
    // wide, 1280/960 is 1.33 and doesn't.
    const struct {
        int szerokosc, wysokosc;
        bool szeroki;
    } ekrany[] = {{1366, 768, true}, {1280, 960, false}, {1024, 768, false}, {1920, 1080, true}};
    for (const auto& ekran : ekrany) {
        const TSubstitute rozmiar(Seams::ScreenSize, [&](int& szerokosc, int& wysokosc) {
            szerokosc = ekran.szerokosc;
            wysokosc = ekran.wysokosc;
        });
        EXPECT_EQ(ekran.szeroki, TSLVBazaDanych::WczytajDomyslnaSciezkeBitmapyPulpitu(3, true, 0).Find("WallW") >= 0)
            << ekran.szerokosc;
    }
}

TEST_F(Obrazy, FolderyZdjecPolaczenia)
{
    // Saving a folder must not bring a connection into being, so nothing is written while its key
    // is missing.
    TSLVBazaDanych::ZapiszKatalogZdjec("Sklep", "C:\\Zdjecia", typZdjecia);
    EXPECT_EQ("brak", Maszyna("Bazy\\Sklep"));
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", {{"Flagi", "C:\\Flagi \\\\"}});
    // Spaces and backslashes are stripped from the end together, in whatever order they come.
    // Reading does the same, which is why the Flagi value written by hand above comes back as
    // C:\Flagi.
    TSLVBazaDanych::ZapiszKatalogZdjec(" Sklep", " C:\\Zdjecia\\ \\ ", typZdjecia);
    EXPECT_EQ("Flagi=\"C:\\Flagi \\\\\" Zdjecia=\"C:\\Zdjecia\"", Maszyna("Bazy\\Sklep"));
    EXPECT_EQ("C:\\Flagi", TSLVBazaDanych::OdczytajKatalogZdjec("Sklep ", typFlagi));
    TSLVBazaDanych::ZapiszKatalogZdjec("Sklep", " \\ ", typFlagi);
    EXPECT_EQ("", TSLVBazaDanych::OdczytajKatalogZdjec("Sklep", typFlagi));
    EXPECT_EQ("", TSLVBazaDanych::OdczytajKatalogZdjec(" ", typZdjecia));
}
