#include "FSLVTap.h"

#include "USLVDB.h"
#include "USLVDBEr.h"
#include "rtl/Files.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"
#include "vcl/Panels.h"

bool TFmSLVSciezkaTapety::Pokaz(int typAplikacji, const AnsiString& polaczenie, int wydanie)
{
    const auto okno = New<TFmSLVSciezkaTapety>(typAplikacji, polaczenie, wydanie);
    return okno->PokazWZapamietanymMiejscu("Okna\\UstawieniaTapety") == mrOk;
}

bool TSLVBazaDanych::KonfigurujSciezkeBitmapyPulpitu(int wydanie)
{
    return TFmSLVSciezkaTapety::Pokaz(TypAplikacji, FNazwaPolaczenia, wydanie);
}

bool TFmSLVSciezkaTapety::TObraz::CzyWlasny() const { return RbUser->GetChecked(); }

// ---- Design

namespace {

struct TProgram {
    int typ;
    const char *klucz, *tekst;
};
// clang-format off
constexpr TProgram programy[] = {
    {typZaplecze,   "PanRodzaCaption_00001", "Ustawienia dla programu: Selvane"},
    {typKupiec,     "PanRodzaCaption_00002", "Ustawienia dla programu: Dunmere"},
    {typHandlowiec, "PanRodzaCaption_00003", "Ustawienia dla programu: Quillon"},
};
// clang-format on
constexpr TProgram innyProgram = {0, "PanRodzaCaption_00004", "Ustawienia dla programu: ???"};

const TProgram& ProgramTypu(int typ)
{
    for (const TProgram& program : programy)
        if (program.typ == typ)
            return program;
    return innyProgram;
}

}    // namespace

TSLVPanel& TFmSLVSciezkaTapety::Pas(const char* nazwa, int gora, int wysokosc, const char* tekst, const char* klucz,
                                    int litery, TColor kolor, TWinControl* rodzic)
{
    TSLVPanel* pas;
    DodajKontrolki({{nazwa, pas, {0, gora, 592, wysokosc}, tekst, klucz}}, rodzic);
    pas->SetAlign(alTop);
    TFont czcionka = pas->GetFont();
    czcionka.Bold = czcionka.Italic = true;
    czcionka.Height = litery;
    czcionka.Color = kolor;
    pas->SetFont(czcionka);
    return *pas;
}

void TFmSLVSciezkaTapety::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVTap", "Konfiguracja bitmapy powitalnej i tapety - tła programu", 592, 267);
    const TProgram& program = ProgramTypu(FTypAplikacji);
    TSLVPanel& naglowek = Pas("PanRodzajProgramu", 0, 33, program.tekst, program.klucz, 19, 16319);

    TSLVPanel *start, *tapeta, *baza;
    DodajKontrolki({{"PanStart", start, {0, 33, 592, 88}}, {"PanTapeta", tapeta, {0, 121, 592, 120}}});
    start->SetAlign(alTop);
    tapeta->SetAlign(alTop);
    const auto linia = NowaKontrolka<TBevel>();
    DodajKontrolki({{"BevelProgram", linia, {0, 31, 592, 2}}}, &naglowek);
    DodajKontrolki({{"BevelStart", linia, {0, 86, 592, 2}}}, start);
    Pas("PanTytulStart", 0, 25, "Ścieżka pliku z bitmapą powitalną", "PanTytulCaption", 15, clNavy, start);
    ProjektujObraz(FStart,
                   {"Start", 27, "Używać tapety do&myślnej /", "RbDefaulCaption", "Wy&brany plik:", "RbUserStCaption",
                    "Wskaż plik bitmapy powitalnej", "OpenDlgTitle_00001"},
                   *start);
    Pas("PanTytulTapeta", 0, 25, "Ścieżka pliku z tapetą okna głównego", "PanTytulCaption_00001", 15, clNavy, tapeta);
    DodajKontrolki({{"LblBaza", NowaKontrolka<TLabel>(), {8, 30, 87, 16}, "dla połączenia:"},
                    {"PanBaza", baza, {104, 27, 481, 25}}},
                   tapeta);
    baza->SetText(FPolaczenie);
    baza->SetAlignment(taLeftJustify);
    baza->SetBevel(bvLowered);
    TFont czcionka = baza->GetFont();
    czcionka.Bold = true;
    czcionka.Color = clMaroon;
    baza->SetFont(czcionka);
    ProjektujObraz(FTapeta,
                   {"Tapeta", 63, "Używać tapety &domyślnej /", "RbDefaulCaption_00001",
                    "&Wybrany plik:", "RbUserTaCaption", "Wskaż plik tapety okna głównego", "OpenDlgTitle_00002"},
                   *tapeta);
    OpenDlg.DefaultExt = "bmp";
    OpenDlg.Filter = Tekst("OpenDlgFilter", "Bitmapy (*.BMP)|*.bmp|PNG|*.png|Wszystkie|*.*");
    DodajPrzyciski({
        {"OK", "Zapis zmian i wyjście", vkF2, [this] { Zapisz(); }, true, "StatBarButtons1Text_00005"},
        {"Anuluj", "Wyjście bez zapisu", vkEscape, Zamknij(mrCancel), true, "StatBarButtons1Text_00006"},
    });
}

void TFmSLVSciezkaTapety::ProjektujObraz(TObraz& obraz, const TOpisObrazu& opis, TWinControl& panel)
{
    const std::string koniec = opis.koniecNazw;
    const std::string nazwy[] = {"RbDefault" + koniec, "RbUser" + koniec, "EdPath" + koniec, "SbPath" + koniec};
    DodajKontrolki(
        {
            {nazwy[0].c_str(), obraz.RbDefault, {8, opis.gora, 177, 17}, opis.domyslny, opis.kluczDomyslnego},
            {nazwy[1].c_str(), obraz.RbUser, {188, opis.gora, 101, 17}, opis.wlasny, opis.kluczWlasnego},
            {nazwy[2].c_str(), obraz.EdPath, {8, opis.gora + 25, 553, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
            {nazwy[3].c_str(), obraz.SbPath, {560, opis.gora + 25, 25, 24}},
        },
        &panel);
    obraz.SbPath->SetPictureName("Dots");
    obraz.SbPath->OnClick = [this, &obraz](TObject*) { WskazPlik(obraz); };
    obraz.TytulWyboru = Tekst(opis.kluczTytulu, opis.tytul);
    const auto wybor = [this, &obraz] { DostosujKontrolke(obraz.EdPath); };
    DodajReguly({
        {obraz.RbDefault, wybor},
        {obraz.RbUser, wybor},
        {obraz.EdPath,
         [&obraz] {
             if (obraz.CzyWlasny())
                 obraz.Sciezka = Trim(obraz.EdPath->GetText());
         },
         [&obraz] {
             obraz.EdPath->SetEnabled(obraz.CzyWlasny());
             obraz.SbPath->SetEnabled(obraz.CzyWlasny());
             obraz.EdPath->SetText(obraz.CzyWlasny() ? obraz.Sciezka : obraz.Domyslna);
         }},
    });
}

void TFmSLVSciezkaTapety::Construct()
{
    bool domyslna = false;
    FStart.Domyslna = TSLVBazaDanych::WczytajDomyslnaSciezkeBitmapyStartowej(FTypAplikacji, true, true, FWydanie);
    FStart.Sciezka = TSLVBazaDanych::WczytajSciezkeBitmapyStartowej(domyslna, FTypAplikacji, "");
    (domyslna ? FStart.RbDefault : FStart.RbUser)->SetChecked(true);
    FTapeta.Domyslna = TSLVBazaDanych::WczytajDomyslnaSciezkeBitmapyPulpitu(FTypAplikacji, true, FWydanie);
    FTapeta.Sciezka = TSLVBazaDanych::WczytajSciezkeBitmapyPulpitu(domyslna, FTypAplikacji, FPolaczenie, FWydanie);
    (domyslna ? FTapeta.RbDefault : FTapeta.RbUser)->SetChecked(true);
}

// ---- Choice

void TFmSLVSciezkaTapety::WskazPlik(TObraz& obraz)
{
    if (!obraz.CzyWlasny())
        return;
    OpenDlg.Title = obraz.TytulWyboru;
    OpenDlg.FileName = Trim(obraz.Sciezka);
    if (!OpenDlg.Execute())
        return;
    obraz.Sciezka = OpenDlg.FileName;
    DostosujKontrolke(obraz.EdPath);
    PokazKontrolke(obraz.EdPath);
    OdswiezPrzyciski();
}

void TFmSLVSciezkaTapety::EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl)
{
    for (TObraz* obraz : {&FStart, &FTapeta})
        if (kontrolka == obraz->EdPath && obraz->CzyWlasny()) {
            dalej = false;
            return KliknijPrzyciskAnimowany(obraz->SbPath);
        }
    TFmSLVDBDlgBase::EnterNaKontrolce(kontrolka, dalej, ctrl);
}

void TFmSLVSciezkaTapety::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    const auto gotowy = [](const TObraz& obraz) { return !obraz.CzyWlasny() || !Trim(obraz.Sciezka).IsEmpty(); };
    pasek->ButtonByName("OK").SetEnabled(gotowy(FStart) && gotowy(FTapeta));
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

void TFmSLVSciezkaTapety::Zapisz()
{
    for (TObraz* obraz : {&FStart, &FTapeta}) {
        if (!obraz->CzyWlasny())
            continue;
        obraz->Sciezka = Trim(obraz->Sciezka);
        if (!Files::Exists(obraz->Sciezka)) {
            PokazKontrolke(obraz->EdPath);
            obraz->EdPath->SelectAll();
            throw ESLVDBError(bladBrakPliku, obraz->Sciezka, nullptr);
        }
    }
    const auto sciezka = [](const TObraz& obraz) { return obraz.CzyWlasny() ? obraz.Sciezka : AnsiString(); };
    TSLVBazaDanych::ZapiszSciezkeBitmapyStartowej(!FStart.CzyWlasny(), sciezka(FStart), FTypAplikacji, false, 0, "");
    TSLVBazaDanych::ZapiszSciezkeBitmapyPulpitu(!FTapeta.CzyWlasny(), sciezka(FTapeta), FTypAplikacji, FPolaczenie);
    SetModalResult(mrOk);
}
