#include "FSlvDBTw.h"

#include <algorithm>

#include "USLVDB.h"
#include "pola_ustawien.h"
#include "rtl/Exceptions.h"
#include "tollib/TMConfig.h"
#include "tollib/TdtTools.h"
#include "tollib/TxTools.h"
#include "vcl/Buttons.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"
#include "vcl/Panels.h"
#include "zapytanie.h"

using TUstawienia = TSLVUstawieniaZewnBazyTowarow;

TFmSLVDBUstawienieBazyTowarow::TFmSLVDBUstawienieBazyTowarow(TSLVBazaDanych* baza)
    : TFmSLVDBDlgBase(nullptr), FBaza(baza), FUstawienia(baza)
{
}

bool TFmSLVDBUstawienieBazyTowarow::Pokaz(TSLVBazaDanych* baza, bool dostepnyEuroPlatform, bool dostepnyMakro,
                                          const AnsiString& tokenHosta, const TSLVPytaniaKatalogu& pytania)
{
    const auto okno = New<TFmSLVDBUstawienieBazyTowarow>(baza);
    okno->FTokenHosta = tokenHosta;
    okno->FPytania = pytania;
    okno->Odczytaj(nullptr);
    okno->WypelnijRodzaje(dostepnyEuroPlatform, dostepnyMakro);
    okno->PokazPolaRodzaju();
    return okno->PokazWZapamietanymMiejscu("Okna\\KonfiguracjaBazyZewn") == mrOk;
}

bool TSLVBazaDanych::KonfigurujUstawienieZewnBazaTowarow(
    bool dostepnyEuroPlatform, bool dostepnyMakro, const AnsiString& tokenHosta,
    std::function<bool(int pytanie)> komunikat,
    std::function<int(int rodzaj, const AnsiString& adres, const AnsiString& tekst)> testUslugi)
{
    return TFmSLVDBUstawienieBazyTowarow::Pokaz(this, dostepnyEuroPlatform, dostepnyMakro, tokenHosta,
                                                {std::move(komunikat), std::move(testUslugi)});
}

// ---- Design

void TFmSLVDBUstawienieBazyTowarow::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSlvDBTw_001", "Konfiguracja połączenia z zewnętrzną bazą", 484, 376);
    ProjektujPolaczenie();
    ProjektujTamrix();
    ProjektujBazeSLV();
    DodajPrzyciski({
        {"OK", "Zapis i wyjście", vkF2, [this] { Wyjdz(); }},
        {"Anuluj", "Zamknij bez zapisu", vkEscape, Zamknij(mrCancel)},
        {"Test", "Test połączenia", vkF3, [this] { TestPolaczenia(); }},
        {"DemoKody", "Testowe kody EAN", 'T' | scCtrl,
         [this] {
             if (FPytania.Komunikat)
                 FPytania.Komunikat(TSLVPytaniaKatalogu::pokazKodyDemo);
         }},
    });
}

TSLVPanel* TFmSLVDBUstawienieBazyTowarow::DodajPanel(const char* nazwa, int wysokosc)
{
    TSLVPanel* panel = nullptr;
    DodajKontrolki({{nazwa, panel, {0, 0, 484, wysokosc}}});
    panel->SetAlign(alTop);
    return panel;
}

void TFmSLVDBUstawienieBazyTowarow::ProjektujPolaczenie()
{
    const auto napis = NowaKontrolka<TLabel>();
    // clang-format off
    DodajKontrolki({
        {"LblWyborPolaczenia", napis,             {8, 10, 110, 16},  "Wybór połączenia:"},
        {"CbWyborPolaczenia",  CbWyborPolaczenia, {130, 6, 346, 24}},
    }, DodajPanel("PanTop", 35));
    DodajKontrolki({
        {"LblPolacz", napis,  {8, 7, 180, 16}, "Połącz z bazą:"},
        {"CbBaza",    CbBaza, {200, 3, 276, 24}},
    }, PanBazaZewn = DodajPanel("PanBazaZewn", 30));
    DodajKontrolki({
        {"LblAdresSrvCKTLew", LblAdresSrvCKTLew, {8, 7, 180, 16},  "Adres serwisu CKT Lewiatan:"},
        {"EdAdresSrvCKTLew",  EdAdresSrvCKTLew,  {200, 3, 276, 24}},
    }, PanCKTLewiatan = DodajPanel("PanCKTLewiatan", 30));
    DodajKontrolki({
        {"LblUzytkownik", napis,        {8, 7, 180, 16},   "Login:"},
        {"EdUzytkownik",  EdUzytkownik, {200, 3, 276, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
        {"LblHaslo",      napis,        {8, 33, 180, 16},  "Hasło:"},
        {"EdHaslo",       EdHaslo,      {200, 29, 276, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
    }, PanAutoryzacja = DodajPanel("PanAutoryzacja", 55));
    // clang-format on
    EdHaslo->SetPassword(true);
    WypelnijPolaczeniami(*CbBaza, Tekst("FmSLVDBCbBazaItemsInsert", "<połączenia nie ustawiono>"), true);
    CbWyborPolaczenia->OnDropDown = [this](TObject*) { UstawSzerokoscListy(CbWyborPolaczenia); };

    // What is typed before there is anything to log in to doesn't stay.
    const auto poleLogowania = [this](TSLVEdit* pole, AnsiString TUstawienia::*tekst) -> TRegulaKontrolki {
        return {pole,
                [=, this] {
                    if (!FUstawienia.Polaczenie.IsEmpty())
                        FUstawienia.*tekst = Trim(pole->GetText());
                },
                [=, this] { pole->SetText(FUstawienia.Polaczenie.IsEmpty() ? AnsiString() : FUstawienia.*tekst); }};
    };
    DodajReguly({
        {CbWyborPolaczenia, [this] { ZmienRodzaj(WybranyRodzaj()); },
         [this] {
             const auto miejsce = std::ranges::find(FRodzajeNaLiscie, FUstawienia.RodzajPolaczenia);
             CbWyborPolaczenia->SetItemIndex(
                 miejsce == FRodzajeNaLiscie.end() ? -1 : static_cast<int>(miejsce - FRodzajeNaLiscie.begin()));
         }},
        {CbBaza, [this] { PrzyjmijBaze(); },
         [this] {
             if (CzyRodzaj({zewnBazaSLV}))
                 WybierzZListy(*CbBaza, FUstawienia.Polaczenie);
         }},
        {EdAdresSrvCKTLew,
         [this] {
             if (CzyRodzaj({zewnCKTLewiatan, zewnMakro}))
                 FUstawienia.Polaczenie = EdAdresSrvCKTLew->GetText();
         },
         [this] {
             if (CzyRodzaj({zewnCKTLewiatan, zewnMakro}))
                 PokazAdres(*EdAdresSrvCKTLew);
         }},
        poleLogowania(EdUzytkownik, &TUstawienia::Login),
        poleLogowania(EdHaslo, &TUstawienia::Haslo),
    });
}

void TFmSLVDBUstawienieBazyTowarow::ProjektujTamrix()
{
    const auto napis = NowaKontrolka<TLabel>();
    // clang-format off
    DodajKontrolki({
        {"LblAdresNorvex", LblAdresNorvex, {8, 7, 180, 16},   "Adres serwisu Tamrix:", "LblAdresCaption_00001"},
        {"EdAdresNorvex",  EdAdresNorvex,  {200, 3, 276, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
        {"LblTokenNorvex", napis,          {8, 33, 180, 16},  "Token:"},
        {"EdTokenNorvex",  EdTokenNorvex,  {200, 29, 276, 24}, "", nullptr, {}, przyjmijPrzyKazdejZmianie},
    }, PanNorvex = DodajPanel("PanNorvex", 60));
    DodajKontrolki({
        {"LblDodacAsort",     napis,            {8, 5, 240, 16},    "Akcja importu asortymentu z serwisu"},
        {"CbAsortDodac",      CbAsortDodac,     {250, 1, 226, 24}},
        {"LblDodacProducent", napis,            {8, 31, 240, 16},   "Akcja importu producenta z serwisu", "LblDodacCaption_00001"},
        {"CbDodacProducent",  CbDodacProducent, {250, 27, 226, 24}},
        {"LblImportZdjec",    napis,            {8, 57, 240, 16},   "Akcja importu zdjęć produktów z serwisu"},
        {"CbImportZdjec",     CbImportZdjec,    {250, 53, 226, 24}},
    }, PanParam = DodajPanel("PanParam", 80));
    // clang-format on
    EdTokenNorvex->SetPassword(true);
    DodajRegulyAkcji(*CbAsortDodac, zewnTamrix, &TUstawienia::AkcjaNaAsort,
                     Tekst("CbAsortDItems", "nie dodawać, ustawić domyśłny\r\ndodać i ustawić"));
    DodajRegulyAkcji(*CbDodacProducent, zewnTamrix, &TUstawienia::AkcjaNaProduc,
                     Tekst("CbDodacPItems", "nie dodawaj, tylko wyszukaj\r\nwyszukaj lub dodaj nowego\r\n"
                                            "edycja istniejącego lub dodanie nowego"));
    DodajRegulyAkcji(*CbImportZdjec, zewnTamrix, &TUstawienia::AkcjaNaZdjecia, "nie\r\ntak");

    const auto pole = [this](TSLVEdit* edit, AnsiString TUstawienia::*tekst,
                             std::function<AnsiString()> domyslny) -> TRegulaKontrolki {
        return {edit,
                [=, this] {
                    if (CzyRodzaj({zewnTamrix, zewnEuroPlatform}))
                        FUstawienia.*tekst = edit->GetText();
                },
                [=, this] {
                    if (!CzyRodzaj({zewnTamrix, zewnEuroPlatform}))
                        return;
                    if (CzyRodzaj({zewnTamrix}) && Trim(FUstawienia.*tekst).IsEmpty())
                        FUstawienia.*tekst = domyslny();
                    edit->SetText(FUstawienia.*tekst);
                    edit->SetEnabled(CzyRodzaj({zewnTamrix}));
                }};
    };
    DodajReguly({
        pole(EdAdresNorvex, &TUstawienia::Polaczenie, [] { return AdresHTTPZewnBazy(zewnTamrix); }),
        pole(EdTokenNorvex, &TUstawienia::Token, [this] { return FUstawienia.DekodujToken(FTokenHosta); }),
    });
}

void TFmSLVDBUstawienieBazyTowarow::ProjektujBazeSLV()
{
    // clang-format off
    DodajKontrolki({
        {"CbSzukajWgKodowDodWZewnBazieSLV", CbSzukajWgKodowDodWZewnBazieSLV, {8, 6, 460, 17}, "Szukanie towaru wg kodów dod. w zewn. bazie Selvane / Dunmere"},
        {"LblAkcjaImpKodowDod", NowaKontrolka<TLabel>(), {8, 33, 210, 16}, "Akcja importu kodów dodatkowych:"},
        {"CbAkcjaImpKodowDod",  CbAkcjaImpKodowDod,      {220, 29, 256, 24}},
    }, PanParamZewnBazaSLV = DodajPanel("PanParamZewnBazaSLV", 59));
    // clang-format on
    DodajReguly({{CbSzukajWgKodowDodWZewnBazieSLV,
                  [this] {
                      if (CzyRodzaj({zewnBazaSLV}))
                          FUstawienia.SzukacWgKoduDod = CbSzukajWgKodowDodWZewnBazieSLV->GetChecked();
                  },
                  [this] { CbSzukajWgKodowDodWZewnBazieSLV->SetChecked(FUstawienia.SzukacWgKoduDod); }}});
    DodajRegulyAkcji(
        *CbAkcjaImpKodowDod, zewnBazaSLV, &TUstawienia::AkcjaImpKodowDod,
        Tekst("CbAkcjaIItems", "importuj tylko szukany kod dodatkowy\r\nimportuj wszystkie kody dodatkowe"));
}

void TFmSLVDBUstawienieBazyTowarow::DodajRegulyAkcji(TSLVComboBox& lista, int rodzaj, int TUstawienia::*akcja,
                                                     const AnsiString& pozycje)
{
    lista.GetItems().SetText(pozycje);
    lista.OnDropDown = [&lista](TObject*) { UstawSzerokoscListy(&lista); };
    DodajReguly({{&lista,
                  [=, this, &lista] {
                      if (CzyRodzaj({rodzaj}) && lista.GetItemIndex() >= 0)
                          FUstawienia.*akcja = lista.GetItemIndex();
                  },
                  [=, this, &lista] { lista.SetItemIndex(FUstawienia.*akcja); }}});
}

void TFmSLVDBUstawienieBazyTowarow::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    const auto pokaz = [pasek](const char* nazwa, bool dostepny) {
        pasek->ButtonByName(nazwa).SetVisible(dostepny);
        pasek->ButtonByName(nazwa).SetEnabled(dostepny);
    };
    pokaz("Test", CzyRodzaj({zewnBazaSLV, zewnTamrix}));
    pokaz("DemoKody", CzyRodzaj({zewnTamrix}) && TUstawienia::CzyTokenDemoNorvex(FTokenHosta));
    TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
}

// ---- Kind of catalogue

bool TFmSLVDBUstawienieBazyTowarow::CzyRodzaj(std::initializer_list<int> rodzaje) const
{
    return std::ranges::find(rodzaje, FUstawienia.RodzajPolaczenia) != rodzaje.end();
}

void TFmSLVDBUstawienieBazyTowarow::WypelnijRodzaje(bool euroPlatform, bool makro)
{
    for (const TSLVRodzajZewnBazy rodzaj : {zewnBazaSLV, zewnCKTLewiatan, zewnTamrix, zewnEuroPlatform, zewnMakro}) {
        const bool naZyczenie = rodzaj == zewnEuroPlatform ? !euroPlatform : rodzaj == zewnMakro && !makro;
        if (naZyczenie && !CzyRodzaj({rodzaj}))
            continue;
        FRodzajeNaLiscie.push_back(rodzaj);
        CbWyborPolaczenia->GetItems().Add(NazwaRodzajuZewnBazy(rodzaj));
    }
}

int TFmSLVDBUstawienieBazyTowarow::WybranyRodzaj() const
{
    const int ktory = CbWyborPolaczenia->GetItemIndex();
    return ktory < 0 ? FUstawienia.RodzajPolaczenia : FRodzajeNaLiscie[static_cast<size_t>(ktory)];
}

void TFmSLVDBUstawienieBazyTowarow::Odczytaj(const int* rodzaj)
{
    TUstawienia odczytane(FBaza);
    odczytane.Odczytaj(rodzaj);
    if (odczytane.RodzajPolaczenia == zewnTamrix)
        odczytane.Token = "";    // always the program's
    FUstawienia = odczytane;
    if (!rodzaj)
        FRodzajOdczytany = odczytane.RodzajPolaczenia;
}

// Who declines the message keeps the old kind, and what was typed for it.
void TFmSLVDBUstawienieBazyTowarow::ZmienRodzaj(int rodzaj)
{
    if (CzyRodzaj({rodzaj}) ||
        (rodzaj == zewnTamrix && !CzyPrzyjetoKomunikatTamrix() && !CzyPrzyjetoKomunikatTamrix()))    // asked twice
        return;
    if (rodzaj == FRodzajOdczytany || rodzaj == zewnEuroPlatform) {
        Odczytaj(&rodzaj);
    } else {
        FUstawienia.CzyscDane();
        FUstawienia.RodzajPolaczenia = rodzaj;
    }
    PokazPolaRodzaju();
    DostosujWszystkieKontrolki();
}

void TFmSLVDBUstawienieBazyTowarow::PokazPolaRodzaju()
{
    const bool serwis = CzyRodzaj({zewnCKTLewiatan, zewnMakro}), norvex = CzyRodzaj({zewnTamrix, zewnEuroPlatform});
    const std::pair<TSLVPanel*, bool> panele[] = {
        {PanBazaZewn, !serwis && !norvex},   {PanCKTLewiatan, serwis},
        {PanAutoryzacja, !norvex},           {PanNorvex, norvex},
        {PanParam, CzyRodzaj({zewnTamrix})}, {PanParamZewnBazaSLV, !serwis && !norvex},
    };
    for (const auto& [panel, widoczny] : panele)
        panel->SetVisible(widoczny);
    LblAdresSrvCKTLew->SetText(CzyRodzaj({zewnMakro}) ? Tekst("BDostosujLblAdresCaption_00001", "Adres api Makro")
                                                      : Tekst("LblAdresCaption", "Adres serwisu CKT Lewiatan:"));
    LblAdresNorvex->SetText(CzyRodzaj({zewnEuroPlatform}) ? Tekst("BDostosujLblAdresCaption", "Adres api EuroPlatform:")
                                                          : Tekst("LblAdresCaption_00001", "Adres serwisu Tamrix:"));
}

bool TFmSLVDBUstawienieBazyTowarow::CzyPrzyjetoKomunikatTamrix()
{
    if (!FKomunikatPrzyjety)
        FKomunikatPrzyjety = !FPytania.Komunikat || FPytania.Komunikat(TSLVPytaniaKatalogu::czyPrzyjetoKomunikat);
    return FKomunikatPrzyjety;
}

// A password belongs to the connection that it was typed for.
void TFmSLVDBUstawienieBazyTowarow::PrzyjmijBaze()
{
    if (!CzyRodzaj({zewnBazaSLV}))
        return;
    const AnsiString nazwa = WybranaZListy(*CbBaza);
    if (!nazwa.IsEmpty() && AnsiCompareText(nazwa, Trim(FUstawienia.Polaczenie)) == 0)
        return;
    FUstawienia.Polaczenie = nazwa;
    FUstawienia.Login = FUstawienia.Haslo = "";
    DostosujKontrolke(EdUzytkownik);
    DostosujKontrolke(EdHaslo);
}

void TFmSLVDBUstawienieBazyTowarow::PokazAdres(TSLVEdit& pole)
{
    if (Trim(FUstawienia.Polaczenie).IsEmpty())
        FUstawienia.Polaczenie = AdresHTTPZewnBazy(TSLVRodzajZewnBazy(FUstawienia.RodzajPolaczenia));
    pole.SetText(FUstawienia.Polaczenie);
}

// ---- Saving

bool TFmSLVDBUstawienieBazyTowarow::PrzyjmijWszystko()
{
    const bool tenSam = CzyRodzaj({WybranyRodzaj()});
    AkceptujWszystkieKontrolki();
    if (!tenSam)
        DostosujWszystkieKontrolki();
    return tenSam;
}

void TFmSLVDBUstawienieBazyTowarow::Wyjdz()
{
    if (!PrzyjmijWszystko())
        return;
    if (CzyRodzaj({zewnBazaSLV}) && FUstawienia.Polaczenie.IsEmpty())
        TUstawienia::UsunDaneLogowania(FBaza, -1);
    else if (!CzyRodzaj({zewnTamrix}) ||
             ((!FPytania.Komunikat || FPytania.Komunikat(TSLVPytaniaKatalogu::czyZapisac)) &&
              CzyPrzyjetoKomunikatTamrix()))
        Zapisz();
    else
        return;
    SetModalResult(mrOk);
}

void TFmSLVDBUstawienieBazyTowarow::Zapisz()
{
    const AnsiString braki = BrakujaceDane();
    if (!braki.IsEmpty()) {
        TxTools::MsgBox(Tekst("TFmSLVDBZapiszstr", "Konfiguracja nie może zostać zapisana z powodu błędu:\r\n") + braki,
                        Tekst("iszTxToolsMsgBoxstrc_str", "Uwaga"), MB_OK | MB_ICONEXCLAMATION);
        Abort();
    }
    FUstawienia.ZapiszBezTokenu();
    FRodzajOdczytany = FUstawienia.RodzajPolaczenia;
}

AnsiString TFmSLVDBUstawienieBazyTowarow::BrakujaceDane() const
{
    const struct {
        std::initializer_list<int> rodzaje;
        AnsiString TUstawienia::*pole;
        const char *klucz, *tekst;
    } wymagane[] = {
        {{zewnCKTLewiatan},
         &TUstawienia::Polaczenie,
         "TFmSLVDBSprawdzPstr",
         "- adres serwisu CKT Lewiatan nie został podany"},
        {{zewnTamrix},
         &TUstawienia::Polaczenie,
         "TFmSLVDBSprawdzPstr_00003",
         "- adres serwisu Norvex nie został podany"},
        {{zewnMakro}, &TUstawienia::Polaczenie, "TFmSLVDBSprawdzPstr_00005", "- adres serwisu Makro nie został podany"},
        {{zewnCKTLewiatan, zewnMakro}, &TUstawienia::Login, "TFmSLVDBSprawdzPstr_00001", "- login nie został podany"},
        {{zewnCKTLewiatan, zewnMakro}, &TUstawienia::Haslo, "TFmSLVDBSprawdzPstr_00002", "- hasło nie zostało podane"},
    };
    AnsiString braki;
    for (const auto& dana : wymagane)
        if (CzyRodzaj(dana.rodzaje) && Trim(FUstawienia.*dana.pole).IsEmpty())
            braki += (braki.IsEmpty() ? "" : "\r\n") + Tekst(dana.klucz, dana.tekst);
    return braki;
}

// ---- Trying the connection

void TFmSLVDBUstawienieBazyTowarow::TestPolaczenia()
{
    if (!PrzyjmijWszystko())
        return;
    if (CzyRodzaj({zewnTamrix}))
        TestPolaczeniaTamrix();
    else if (!FUstawienia.Polaczenie.IsEmpty() && !FUstawienia.Login.IsEmpty() && !FUstawienia.Haslo.IsEmpty())
        TestPolaczeniaBazaSLV();
    else
        TxTools::MsgBox(Tekst("TFmSLVDBObsluzPrstr", "Dane do połączenia nie zostały podane!"),
                        Tekst("zPrTxToolsMsgBoxstrc_str", "Test połączenia"), MB_OK | MB_ICONSTOP);
}

// A login brings the language of its user along: here one of another shop.
namespace {
struct TJezykProgramu {
    const AnsiString Jezyk = TSLVBazaDanych::LangUsed();
    ~TJezykProgramu() { TSLVBazaDanych::LangUse(Jezyk); }
};
}    // namespace

void TFmSLVDBUstawienieBazyTowarow::TestPolaczeniaBazaSLV()
{
    static constexpr int najdluzej = 15;    // seconds that the window waits for a silent server
    TSLVBazaDanych baza(typOdczytDanych, FBaza->FWersjaProgramu, 0);
    baza.OnDostosujParametryPolaczenia = [](TSLVBazaDanych*, TMConfig* parametry, const AnsiString&) {
        TMCfgParam& limit = parametry->Param("CTO");
        const int sekundy = ToInt(limit.GetValue(), 0);
        limit.SetAsInteger(sekundy > 0 ? std::min(sekundy, najdluzej) : najdluzej);
    };
    TStringList zapisane;
    TSLVBazaDanych::WczytajPolaczenia(&zapisane, false, true);
    if (zapisane.IndexOf(FUstawienia.Polaczenie) >= 0) {    // else the login window would offer other ones
        const TJezykProgramu jezyk;
        baza.Polacz(FUstawienia.Polaczenie, 1, FUstawienia.Login, FUstawienia.Haslo, false);
    }
    if (!baza.GetPolaczenieAktywne()) {
        TxTools::MsgBox(Tekst("TFmSLVDBTestPolastr_00001", "Brak połączenia z bazą ") + FUstawienia.Polaczenie +
                            ".\r\n" +
                            Tekst("TFmSLVDBTestPolastr_00002", "Należy poprawnie skonfigurować połączenie z bazą."),
                        Tekst("olaTxToolsMsgBoxstrc_str_00001", "Brak połączenia"), MB_OK | MB_ICONSTOP);
        if (TWinControl* pole = AktywnaKontrolka())
            pole->BeginTyping();    // the next password replaces the refused one
        return;
    }
    TZapytanie czas(baza, "select GETDATE() as Data");
    if (!czas.GetEnd())
        TxTools::MsgBox(Tekst("TFmSLVDBTestPolastr", "Połączenie zostało nawiązane: ") +
                            TdtTools(czas.FieldByName("Data")->GetAsDateTime()).ToString(7),
                        Tekst("olaTxToolsMsgBoxstrc_str", "Test połączenia"), MB_OK | MB_ICONINFORMATION);
}

void TFmSLVDBUstawienieBazyTowarow::TestPolaczeniaTamrix()
{
    const int wynik = FPytania.TestUslugi ? FPytania.TestUslugi(zewnTamrix, FUstawienia.Polaczenie, "") : -1;
    if (wynik == 0 || wynik == 1)
        TxTools::MsgBox(wynik == 1 ? "Próba nawiązania połączenia z serwisem Tamrix zakończyła się powodzeniem."
                                   : "Próba nawiązania połączenia z serwisem Tamrix zakończyła się niepowodzeniem.\r\n"
                                     "Sprawdź połączenie z internetem.",
                        "Test połączenia z serwisem Tamrix", MB_OK | MB_ICONINFORMATION);
}
