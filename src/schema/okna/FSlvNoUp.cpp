#include "FSlvNoUp.h"

bool TFmSLVBrakUpgrade::Pokaz(int subwersja, const AnsiString& nazwa, const AnsiString& nazwaPolaczenia,
                              bool dlaWybranejOpcji, TFmSLVDBProgress* postep)
{
    return Zapytaj(postep, [&] {
        const auto okno = New<TFmSLVBrakUpgrade>(nullptr, subwersja, nazwa, nazwaPolaczenia, dlaWybranejOpcji);
        return okno->PokazObokPostepu("Okna\\BrakUpgrade") == mrOk;
    });
}

void TFmSLVBrakUpgrade::Design()
{
    TFmPowiadomienieUpgrade::Design();
    OpiszOkno("SlvDB_FSlvNoUp", "Brak wymaganego upgrade", 434, 146);
    DodajNaglowek("Brak w bazie danych wpisu o przeprowadzeniu operacji upgrade:", 40);
    TLabel *wymagany, *program;
    DodajKontrolki({
        // clang-format off
        {"LblUwaga3",         wymagany,                {56, 64, 370, 16}, "", nullptr, stan},
        {"LblJakUpgradowac1", NowaKontrolka<TLabel>(), {8, 88, 418, 16},  "Operację upgrade należy przeprowadzić przy pomocy programu:", nullptr, rada},
        {"LblJakUpgradowac2", program,                 {8, 104, 418, 16}, "", nullptr, rada},
        // clang-format on
    });
    wymagany->SetText(Tekst("str", "wymaganej do działania") +
                      (FDlaWybranejOpcji ? Tekst("str_00001", " wybranej opcji w") : "") +
                      Tekst("str_00002", " tej wersji programu."));
    program->SetText(NazwaProgramu());
    DodajPrzyciski({
        {"Wyjscie", "Wyjście", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00005"},
        {"Upgrade", "Wykonaj upgrade teraz", vkF5, [this] { Uruchom(false); }, true, "StatBarButtons1Text_00006"},
    });
}
