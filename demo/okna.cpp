// Opens each of the windows that all programs share, so that a person can try them.
#include "DSlvDbGE.h"
#include "FSlvDBAc.h"
#include "FSlvDBPg.h"
#include "FSlvMBox.h"
#include "FSlvPrPv.h"
#include "USLVDB.h"
#include "USlvArch.h"
#include "lista_okien.h"
#include "rtl/Exceptions.h"
#include "tollib/TxTools.h"

namespace {

void Pytanie()
{
    TxTools::MsgBox("Czy usunąć zaznaczone towary?\r\nTej operacji nie można cofnąć.", "Usuwanie towarów",
                    MB_YESNOCANCEL | MB_ICONQUESTION | MB_DEFBUTTON2);
}

void SeriaPytan()
{
    bool dlaWszystkich = false;
    for (const char* towar : {"Chleb żytni", "Masło extra", "Ser gouda"}) {
        const AnsiString pytanie = AnsiString("Towar \"") + towar + "\" już istnieje. Zastąpić go?";
        if (!dlaWszystkich)
            TFmSLVMessageBox::Pokaz(pytanie, "Import", MB_YESNO | MB_ICONEXCLAMATION, &dlaWszystkich, true, true);
    }
}

void Blad()
{
    EMException blad(nullptr, "Nie udało się zapisać dokumentu.");
    blad.AddTopic("SLV/DB/1002", "Połączenie nie jest aktywne", "Nie ma otwartej sesji połączenia do bazy danych.");
    throw blad;
}

void Postep()
{
    TFmSLVDBProgress::Wykonaj(
        [](TFmSLVDBProgress* postep) {
            for (int i = 0; i < 100 && !postep->CzyZakonczyc(); i++)
                Pause(100);
            TxTools::MsgBox("Baza jest gotowa.", "Upgrade", MB_OK | MB_ICONINFORMATION);
        },
        "Okno pojawi się po czterech sekundach, praca potrwa dziesięć.", true);
}

void Wydruk()
{
    TMPrinter drukarka(nullptr);
    drukarka.Title = "Cennik";
    drukarka.Graphic.OnBuild = [](TMGraphicDocument& dokument) {
        for (int strona = 1; strona <= 5; strona++)
            dokument.AddPage([strona](TPageCanvas& kartka) {
                TFont czcionka;
                czcionka.Height = 50;
                kartka.SetFont(czcionka);
                kartka.Text(200, 200, "Cennik, strona " + ToText(strona));
                for (int wiersz = 0; wiersz < 20; wiersz++) {
                    kartka.Text(200, 400 + wiersz * 100, "Towar " + ToText((strona - 1) * 20 + wiersz + 1));
                    kartka.Line(200, 470 + wiersz * 100, 1900, 470 + wiersz * 100);
                }
            });
    };
    TFmSLVPrintPreview::Execute(&drukarka);
}

void KatalogTowarow()
{
    TSLVBazaDanych sklep(typZaplecze, "7.9.131.139", 0);
    sklep.Polacz(TSLVBazaDanych::WczytajDomyslnePolaczenie(), 3, "", "", true);
    if (sklep.GetPolaczenieAktywne())
        sklep.KonfigurujUstawienieZewnBazaTowarow(true, true, "", nullptr, nullptr);
}

// The back office, not connected. Some windows are about its connection: it takes the first one that is saved.
struct Program : TSLVBazaDanych {
    Program() : TSLVBazaDanych(typZaplecze, "7.9.131.139", 0)
    {
        TStringList polaczenia;
        WczytajPolaczenia(&polaczenia, false, false);
        if (polaczenia.GetCount() > 0)
            FNazwaPolaczenia = polaczenia[0];
    }
};

void Agent()
{
    TStringList serweryWydruku;
    serweryWydruku.SetText("<brak>\nEtykiety zaplecze\nEtykiety sala");
    Program().PokazKonfiguracjeUslugiAgenta(&serweryWydruku, true, true, nullptr, [] { Pytanie(); });
}

const std::vector<TFmListaOkien::TPozycja> okna = {
    {"Pytanie", Pytanie},
    {"Seria pytań", SeriaPytan},
    {"Błąd ze szczegółami", Blad},
    {"Długa praca", Postep},
    {"Podgląd wydruku", Wydruk},
    {"Rozmiary czcionek", [] { TSLVBazaDanych::KonfigurujElementyInterfejsu(); }},
    {"Brak uprawnień", [] { TFmSLVDBNoUserPrivileges::Pokaz(false); }},
    {"Czytnik kodów", [] { Program().PokazKonfiguracjeCzytnika(false); }},
    {"Katalog towarów", KatalogTowarow},
    {"Stanowisko", [] { Program().KonfigurujNazweStanowiska(nullptr, "", nullptr, nullptr, nullptr, nullptr); }},
    {"Usługa: Serwer Kasowy", [] { Program().PokazKonfiguracjeUslugiSerwerKasowy(); }},
    {"Usługa: Agent", Agent},
    {"Usługa: zamykanie dnia", [] { Program().KonfigurujUstawieniaUslugiZamykaniaDnia(); }},
    {"Bitmapa powitalna i tapeta", [] { Program().KonfigurujSciezkeBitmapyPulpitu(0); }},
    {"Archiwizacja", [] { TSLVSkrypt::WykonajWszystko(nullptr, nullptr, nullptr, nullptr); }},    // kopia.arh
};

}    // namespace

int main()
try {
    TDmSLVDBGraphEnvResources::CreateGlobalResources();
    TSLVBazaDanych::LangInit();
    TSLVBazaDanych::OdswiezKonfiguracjeElementowInterfejsu();
    New<TFmListaOkien>("Wspólne okna programów", okna)->ShowModal();
    TDmSLVDBGraphEnvResources::DestroyGlobalResources();
    Application.Stop();
    return 0;
} catch (const Exception& blad) {
    EMException::ShowExceptionNow(&blad);    // such as: there is no screen
    return 1;
}
