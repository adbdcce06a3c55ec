#include "FSlvUnUp.h"

#include "rtl/Program.h"

bool TFmSLVNieznanyUpgrade::Pokaz(int subwersja, const AnsiString& nazwa, const AnsiString& nazwaPolaczenia,
                                  TFmSLVDBProgress* postep)
{
    return Zapytaj(postep, [&] {
        const auto okno = New<TFmSLVNieznanyUpgrade>(nullptr, subwersja, nazwa, nazwaPolaczenia);
        return okno->PokazWZapamietanymMiejscu("Okna\\NieznanyUpgrade") == mrOk;
    });
}

void TFmSLVNieznanyUpgrade::Design()
{
    constexpr TStylNapisu wazna{.Kolor = clNavy, .Pogrubiony = true};
    constexpr TStylNapisu odnosnik{.Kolor = clNavy, .Pogrubiony = true, .Podkreslony = true, .Wyrownanie = taCenter};
    TFmPowiadomienieUpgrade::Design();
    OpiszOkno("SlvDB_FSlvUnUp", "Wykryto upgrade nieznany tej wersji", 432, 275);
    DodajNaglowek("W bazie danych jest wpis o przeprowadzeniu operacji upgrade:", 48);
    TLabel* program;
    const auto etykieta = NowaKontrolka<TLabel>();
    const auto wiersz = [](int gora) { return TMiejsce{8, gora, 418, 16}; };
    DodajKontrolki({
        // clang-format off
        {"LblUwaga3",         etykieta, {56, 64, 370, 16},   "przez którąś z nowszych wersji programu.", "LblUwagaCaption_00002", stan},
        {"LblUwaga4",         etykieta, {56, 80, 370, 16},   "Używana teraz wersja nie potrafi pracować z taką bazą danych!", "LblUwagaCaption_00003", stan},
        {"LblJakUpgradowac0", etykieta, wiersz(104),         "Dla tej bazy zaleca się używanie najnowszej wersji programu!", "LblJakUpCaption_00003", wazna},
        {"LblJakUpgradowac1", etykieta, wiersz(120),         "Można też wycofać zmiany przy pomocy programu narzędziowego:", "LblJakUpCaption", rada},
        {"LblJakUpgradowac2", program,  wiersz(136),         "", nullptr, rada},
        {"LblJakUpgradowac3", etykieta, wiersz(152),         "Jest on dostępny począwszy od tej wersji programu, która pierwsza wy-", "LblJakUpCaption_00006", rada},
        {"LblJakUpgradowac4", etykieta, {8, 168, 230, 16},   "magała upgrade'u. Można go ściągnąć z", "LblJakUpCaption_00002", rada},
        {"LblWWW",            LblWWW,   {244, 168, 125, 16}, "www.tolvar.example", nullptr, odnosnik},
        {"LblJakUpgradowac5", etykieta, wiersz(184),         "Jeśli program znajduje się już w katalogu z programami Selvane 7, to", "LblJakUpCaption_00007", rada},
        {"LblJakUpgradowac6", etykieta, wiersz(200),         "można go uruchomić teraz.", "LblJakUpCaption_00004", rada},
        {"LblJakUpgradowac7", etykieta, wiersz(216),         "Downgrade jest dostępny tylko dla użytkowników uprawnionych do prze-", "LblJakUpCaption_00008", rada},
        {"LblJakUpgradowac8", etykieta, wiersz(232),         "prowadzania operacji serwisowych.", "LblJakUpCaption_00005", rada},
        // clang-format on
    });
    program->SetText(NazwaProgramu());
    LblWWW->SetCursor(FWChmurze ? crDefault : crHandPoint);
    LblWWW->OnClick = [this](TObject*) { StatBar->ButtonByName("WWW").DoClick(); };
    DodajPrzyciski({
        {"Wyjscie", "Wyjście", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00005"},
        {"WWW", "Eksploruj stronę Tolvar", vkF3, [this] { OtworzStrone(); }, true, "StatBarButtons1Text_00006"},
        {"Downgrade", "Wykonaj downgrade", vkF5, [this] { Uruchom(true); }, true, "StatBarButtons1Text_00007"},
    });
}

void TFmSLVNieznanyUpgrade::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    pasek->ButtonByName("WWW").SetVisible(!FWChmurze);
    pasek->ButtonByName("WWW").SetEnabled(!FWChmurze);
    TFmPowiadomienieUpgrade::ModyfikujPrzyciski(pasek);
}

void TFmSLVNieznanyUpgrade::OtworzStrone() { Process::OpenAddress("http://" + LblWWW->GetText()); }
