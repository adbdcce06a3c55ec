#include "FSLVDBRc.h"

#include <algorithm>

#include "klucz_ustawien.h"
#include "rtl/Exceptions.h"
#include "vcl/Panels.h"

// ---- Columns as the user left them

namespace {

constexpr char kluczKolumn[] = "OdczytajZRejestruPolozenieOkna";

TKluczUstawien KluczKolumny(const TMHeaderSection& kolumna)
{
    return KluczOkien(AnsiString(kluczKolumn) + "\\" + kolumna.GetName());
}

std::vector<TMHeaderSection*> Kolumny(const TMHeader& naglowek)
{
    std::vector<TMHeaderSection*> kolumny;
    for (int i = 0; i < naglowek.GetSectionCount(); i++)
        kolumny.push_back(&naglowek.GetSections(i));
    return kolumny;
}

void OdczytajUkladKolumn(const TMHeader& naglowek)
{
    const TRegistrySnapshot stan;
    std::vector<std::pair<int, TMHeaderSection*>> kolejnosc;
    for (TMHeaderSection* kolumna : Kolumny(naglowek)) {
        int miejsce = naglowek.GetSectionCount() + kolumna->GetIndex();    // behind those that have a place
        int szerokosc = kolumna->GetWidth();
        bool pokazana = kolumna->GetActive();
        OdczytajPola(KluczOkien(kluczKolumn), {{kolumna->GetName(), &szerokosc}});
        if (szerokosc > 0)
            kolumna->SetWidth(szerokosc);
        OdczytajPola(KluczKolumny(*kolumna), {{"Index", &miejsce}, {"Active", &pokazana}});
        OdczytajZKlucza(KluczKolumny(*kolumna), [kolumna](TSLVKonfigReg& klucz) {
            kolumna->SetWidth(KonfigRegUstawSzerokoscKolumny(&klucz, kolumna->GetWidth()));
        });
        kolumna->SetActive(pokazana);
        kolejnosc.emplace_back(miejsce, kolumna);
    }
    std::ranges::stable_sort(kolejnosc, {}, &std::pair<int, TMHeaderSection*>::first);
    for (size_t i = 0; i < kolejnosc.size(); i++)
        kolejnosc[i].second->SetIndex(static_cast<int>(i));
}

// The widths also stand together in the key above, for programs that know no others.
void ZapiszUkladKolumn(const TMHeader& naglowek)
{
    TRegistryTransaction zmiana;
    for (const TMHeaderSection* kolumna : Kolumny(naglowek)) {
        ZapiszPola(KluczOkien(kluczKolumn), {{kolumna->GetName(), kolumna->GetWidth()}});
        ZapiszWKluczu(KluczKolumny(*kolumna), [kolumna](TSLVKonfigReg& klucz) {
            klucz.WriteInteger("Index", kolumna->GetIndex());
            klucz.WriteInteger("Size", kolumna->GetWidth());
            klucz.WriteInteger("Active", kolumna->GetActive());
            KonfigRegZapiszUstawieniaEkranu(&klucz, true, false);
        });
    }
    zmiana.Commit();
}

// Columns are no reason to lose the user's sizes.
void PokazBlad(const std::function<void()>& praca)
{
    try {
        praca();
    } catch (...) {
        EMException::ShowExceptionNow(std::current_exception());
    }
}

}    // namespace

bool TFmSLVRozmiarCzcionki::Pokaz(TSLVKonfiguracjaWlasnosciInterfejsu* konfiguracja)
{
    const auto okno = New<TFmSLVRozmiarCzcionki>(nullptr);
    okno->FKonfiguracja.KopiujRozmiary(konfiguracja);
    PokazBlad([&] { OdczytajUkladKolumn(*okno->HKonfig); });
    const bool potwierdzone = okno->PokazWZapamietanymMiejscu("Okna\\KonfiguracjaCzcionkiInterfejsu") == mrOk;
    PokazBlad([&] { ZapiszUkladKolumn(*okno->HKonfig); });
    if (potwierdzone)
        konfiguracja->KopiujRozmiary(&okno->FKonfiguracja);
    return potwierdzone;
}

// ---- Design

void TFmSLVRozmiarCzcionki::Design()
{
    TFmSLVDBDlgBase::Design();
    OpiszOkno("SlvDB_FSLVDBRc", "Rozmiar czcionki elementu interfejsu", 601, 161);
    SetBorderStyle(bsSizeable);
    SetConstraints(560, 161, 0, 0);
    TSLVPanel* panel;
    DodajKontrolki({{"PKonfig", panel, {0, 0, 601, 140}}});
    panel->SetAlign(alClient);
    DodajKontrolki({{"HKonfig", HKonfig, {0, 0, 601, 20}}, {"GrKonfig", GrKonfig, {0, 20, 601, 120}}}, panel);
    HKonfig->SetAlign(alTop);
    GrKonfig->SetAlign(alClient);
    HKonfig->Add("OpisElementu", Tekst("HKonfigSectionsOpisElemTitle", "Opis elementu"), 320, 320);
    HKonfig->Add("RozmiarCzcionki", Tekst("HKonfigSectionsRozmiarCTitle", "Rozmiar czcionki"), 105, 105);
    HKonfig->Add("Przyklad", Tekst("HKonfigSectionsPrzykladTitle", "Przykładowy tekst"), 160, 115);
    GrKonfig->SetHeader(HKonfig);
    GrKonfig->SetMode(mgmPreferEdit);
    PodlaczSiatke();
    DodajReguly({{GrKonfig, nullptr, [this] { DostosujSiatke(); }}});
    DodajPrzyciski({
        {"Zapisz", "Zapisz i wyjście", vkF2, Zamknij(mrOk)},
        {"Anuluj", "Wyjście bez zapisu", vkEscape, Zamknij(mrCancel)},
        {"WartosciDomyslne", "Wartości domyślne", vkF5, [this] { PrzywrocDomyslne(); }},
    });
}

void TFmSLVRozmiarCzcionki::Construct()
{
    FSzerokoscOpisu = HKonfig->FindSection("OpisElementu")->GetWidth();
    DostosujSzerokoscOpisu();
}

void TFmSLVRozmiarCzcionki::PodlaczSiatke()
{
    GrKonfig->OnGetText = [this](TObject*, int kolumna, int wiersz, AnsiString& tekst) {
        if (TSLVWlasnosciInterfejsu* element = FKonfiguracja.Pozycja(wiersz))
            tekst = TekstKomorki(kolumna, *element);
    };
    GrKonfig->OnGetEditStyle = [](TObject*, int kolumna, int, TMEditStyle& styl, bool& wolno) {
        wolno = kolumna == kolumnaRozmiar;
        styl = wolno ? mesUpDown : mesStatic;
    };
    GrKonfig->OnAcceptText = [this](TObject*, int, int wiersz, const AnsiString& tekst, int) {
        PrzyjmijTekst(*FKonfiguracja.Pozycja(wiersz), tekst);
    };
    GrKonfig->OnButtonClick = [this](TObject*, int, int wiersz, bool& wDol) {
        TSLVWlasnosciInterfejsu& element = *FKonfiguracja.Pozycja(wiersz);
        UstawRozmiar(element, element.WielkoscCzcionki + (wDol ? -1 : 1));
    };
    GrKonfig->OnChangeFont = [this](TObject*, int kolumna, int wiersz, TFont& czcionka) {
        if (const TSLVWlasnosciInterfejsu* element = FKonfiguracja.Pozycja(wiersz);
            element && kolumna == kolumnaPrzyklad && !CzySkalowanieWToku())
            czcionka.Height = element->WielkoscCzcionki;
    };
}

// ---- The sizes

AnsiString TFmSLVRozmiarCzcionki::TekstKomorki(int kolumna, TSLVWlasnosciInterfejsu& element) const
{
    switch (kolumna) {
    case kolumnaOpis:
        return NazwaElementuInterfejsu(element.Element);
    case kolumnaRozmiar:
        return ToText(element.WielkoscCzcionki);
    default:
        return Tekst("TFmSLVRoGrKonfigTxt", "ABCĘŁ abcęł 195");
    }
}

void TFmSLVRozmiarCzcionki::UstawRozmiar(TSLVWlasnosciInterfejsu& element, int rozmiar)
{
    element.UstawWielkoscCzcionki(rozmiar);
    DostosujKontrolke(GrKonfig);
}

void TFmSLVRozmiarCzcionki::PrzyjmijTekst(TSLVWlasnosciInterfejsu& element, const AnsiString& tekst)
{
    UstawRozmiar(element, Trim(tekst).IsEmpty() ? DomyslnaWielkoscCzcionki(element.Element)
                                                : ToInt(Trim(tekst), element.WielkoscCzcionki));
}

void TFmSLVRozmiarCzcionki::PrzywrocDomyslne()
{
    FKonfiguracja.UstawDomyslne();
    GrKonfig->DiscardEditor();
    DostosujKontrolke(GrKonfig);
    DostosujSzerokoscOpisu();
}

void TFmSLVRozmiarCzcionki::DostosujSiatke()
{
    int najwieksza = static_cast<int>(GrKonfig->GetFont().Height);
    for (const TSLVWlasnosciInterfejsu& element : FKonfiguracja.Lista)
        najwieksza = std::max(najwieksza, element.WielkoscCzcionki);
    GrKonfig->SetRowCount(FKonfiguracja.Ilosc());
    GrKonfig->SetRowHeight(najwieksza * 5 / 4 + 4);
    GrKonfig->Refresh();
}

void TFmSLVRozmiarCzcionki::DostosujSzerokoscOpisu()
{
    constexpr int marginesy = 12;
    int szerokosc = FSzerokoscOpisu;
    for (const TSLVWlasnosciInterfejsu& element : FKonfiguracja.Lista)
        szerokosc =
            std::max(szerokosc, TextWidth(GrKonfig->GetFont(), NazwaElementuInterfejsu(element.Element)) + marginesy);
    HKonfig->FindSection("OpisElementu")->SetWidth(szerokosc);
}

bool TSLVBazaDanych::KonfigurujElementyInterfejsu()
{
    if (!TFmSLVRozmiarCzcionki::Pokaz(&FKonfiguracjaWlasnosciInterfejsu))
        return false;
    FKonfiguracjaWlasnosciInterfejsu.ZapiszRozmiaryCzcionekDoRejestru();
    return true;
}
