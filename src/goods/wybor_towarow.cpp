/*
 * Picks the goods that a list shows by starting with all rows of the goods in memory and striking
 * out those that fail, one condition after another. A goods must therefore pass every condition,
 * and the survivors keep the order of the index, since nothing is sorted here. Rows are places in
 * the columns; only the calculated number filters go back to a position in the query. Articles are
 * judged separately, by CzyBracArtykul, with the text filters alone.
 */
#include "wybor_towarow.h"

#include <algorithm>
#include <cmath>

#include "filtry_listy.h"
#include "tollib/TMLgTools.h"

namespace {

// Thins out a list of rows, condition by condition.
class TWybor {
public:
    TWybor(const TPamiecTowarow& towary, const TSLVWarunkiListyTowarow& warunki);
    std::vector<uint32_t> Wybierz();

private:
    // Keeps the rows for which the condition is true, in their order. Each call sees only what
    // earlier calls left, so their order affects the speed but not the result.
    template <class TWarunek>
    void Zostaw(const TWarunek& warunek)
    {
        std::erase_if(FWiersze, [&](uint32_t wiersz) { return !warunek(wiersz); });
    }
    // Gives a plain number, which can't show that a value is missing. Where that matters, the
    // conditions use t.Liczba, which returns an optional, or IsNull.
    int64_t Liczba(TPoleTowaru pole, uint32_t wiersz) const { return t[pole].GetInteger(wiersz); }
    int TowId(uint32_t wiersz) const { return static_cast<int>(Liczba(poleTowId, wiersz)); }
    bool CzyUsluga(uint32_t wiersz) const
    {
        return Liczba(poleTypTowaru, wiersz) == 2 || Liczba(poleTypTowaru, wiersz) == 3;
    }
    bool CzyMaDodWartosc(uint32_t wiersz) const { return w.DodWartosci.Znajdz(TowId(wiersz), nullptr); }

    void WgRodzajuListy();
    void WgStanu(bool (*czyPasuje)(double stan), bool uslugiTez);
    void WgZbiorow();
    void WZbiorze(const TMacSetOfIntegers& zbior, TPoleTowaru pole);
    void WgKategorii();
    void WgRodzajuTowaru();
    void WgCech();
    void WgSklepuInternetowego();
    void WgMagazynuCentralnego();
    void WgTekstow();
    void WgFiltrow();
    void WgFiltruTekstu(const TSLVFiltrKontekstowy& filtr);
    void WgFiltruLiczb(const TSLVFiltrKontekstowy& filtr);
    bool CzyLiczbaPasuje(const TSLVFiltrowanieLiczb& filtr, const TPoleFiltru& pole, uint32_t wiersz) const;

    // Both are references, so the goods and the conditions must outlive this object.
    const TPamiecTowarow& t;
    const TSLVWarunkiListyTowarow& w;
    std::vector<uint32_t> FWiersze;
};

TWybor::TWybor(const TPamiecTowarow& towary, const TSLVWarunkiListyTowarow& warunki) : t(towary), w(warunki)
{
    const std::vector<uint32_t>& wiersze = t.Zapytanie->GetPlaces();
    FWiersze.reserve(wiersze.size());
    // The index gives a goods' position in the query, and GetPlaces turns it into a row: position
    // 3 becomes wiersze[3]. Entries with a negative id are left out.
    for (const auto& [towId, pozycja] : t.Idx.Wpisy())
        if (towId >= 0)
            FWiersze.push_back(wiersze[static_cast<size_t>(pozycja)]);
}

// The quick conditions first: the filters then look at fewer goods.
std::vector<uint32_t> TWybor::Wybierz()
{
    WgRodzajuListy();
    if (!w.PokazNieaktywne)
        Zostaw([&](uint32_t i) { return Liczba(poleAktywny, i) != 0; });
    // Has an effect only with PokazNieaktywne, as otherwise the inactive goods are already gone.
    // It then drops the inactive ones that have a CKU.
    if (!w.PokazNieaktywneZCKU)
        Zostaw([&](uint32_t i) { return Liczba(poleAktywny, i) != 0 || t[poleCKU].GetText(i).empty(); });
    if (!w.PokazWlasne)
        Zostaw([&](uint32_t i) { return Liczba(poleWlasny, i) == 0; });
    if (!w.PokazObce)
        Zostaw([&](uint32_t i) { return Liczba(poleWlasny, i) != 0; });
    WgZbiorow();
    WgKategorii();
    WgRodzajuTowaru();
    WgCech();
    WgSklepuInternetowego();
    WgMagazynuCentralnego();
    WgTekstow();
    WgFiltrow();
    // The move empties FWiersze, so an object can choose only once.
    return std::move(FWiersze);
}

// Services are decided by uslugiTez alone and their stock is never looked at; for other goods the
// stock including blocked quantities decides.
void TWybor::WgStanu(bool (*czyPasuje)(double stan), bool uslugiTez)
{
    Zostaw([&](uint32_t i) { return CzyUsluga(i) ? uslugiTez : czyPasuje(t[poleIloscZBlokada].GetFloat(i)); });
}

// Kinds 5 to 13 don't ask for active goods here; that is left to PokazNieaktywne. Kind 13 passes
// two steps, first the entry in DodWartosci and then the stock. Kinds 5 to 12, 16 and unknown
// numbers end in the default branch.
void TWybor::WgRodzajuListy()
{
    const int rodzaj = w.RodzajListy;
    if ((rodzaj >= 0 && rodzaj <= 4) || rodzaj == 14 || rodzaj == 17 || rodzaj == 18)
        Zostaw([&](uint32_t i) { return Liczba(poleAktywny, i) != 0; });
    if (rodzaj >= 5 && rodzaj <= 13)
        Zostaw([&](uint32_t i) { return CzyMaDodWartosc(i); });
    switch (rodzaj) {
    case 1:
    case 13:
        // Services pass for kinds 1, 4 and 13 and fail for 2 and 3, which is how they count as
        // being in stock.
        return WgStanu([](double stan) { return stan > 0; }, true);
    case 2:
        return WgStanu([](double stan) { return stan == 0; }, false);
    case 3:
        return WgStanu([](double stan) { return stan < 0; }, false);
    case 4:
        return WgStanu([](double stan) { return stan != 0; }, true);
    case 14:
        return Zostaw([&](uint32_t i) { return !CzyMaDodWartosc(i); });
    case 15:
        return Zostaw([&](uint32_t i) { return Liczba(poleAktywny, i) == 0; });
    case 17:
    case 18:
        return Zostaw([&](uint32_t i) {
            // Services are dropped even when no set is given; without a set all other active goods
            // stay.
            return !CzyUsluga(i) && (!w.TowaryRodzajuListy || w.TowaryRodzajuListy->Contains(TowId(i)));
        });
    default:
        return;
    }
}

// An empty set lets nothing through, so callers for whom empty means no condition must test that
// first.
void TWybor::WZbiorze(const TMacSetOfIntegers& zbior, TPoleTowaru pole)
{
    Zostaw([&](uint32_t i) { return zbior.Contains(static_cast<int>(Liczba(pole, i))); });
}

void TWybor::WgZbiorow()
{
    // The sets work together: with 1, 2, 3 in one and 2, 3, 5 in another, only 2 and 3 remain. A
    // null pointer is skipped.
    for (const TMacSetOfIntegers* towary : {w.Towary1, w.Towary2, w.Towary3, w.Towary4})
        if (towary)
            WZbiorze(*towary, poleTowId);
    for (const TMacSetOfIntegers* towary : {w.PominTowary1, w.PominTowary2})
        if (towary)
            Zostaw([&](uint32_t i) { return !towary->Contains(TowId(i)); });
    // The flag is what tells no condition from an empty set, which here allows no goods.
    if (w.FiltrujAsortymenty)
        WZbiorze(w.Asortymenty, poleAsId);
    const struct {
        const TMacSetOfIntegers& Zbior;
        TPoleTowaru Pole;
    } zbiory[] = {{w.Producenci, poleProducent}, {w.StatusyZam, poleStatusZam}, {w.JednostkiMiary, poleJMId}};
    for (const auto& [zbior, pole] : zbiory)
        if (!zbior.GetIsEmpty())
            WZbiorze(zbior, pole);
}

void TWybor::WgKategorii()
{
    if (!w.Kategorie)
        return;
    // A single negative value asks for just the goods without a category. In a larger set, such as
    // -1 and 4, a missing category is looked up as -1, so those goods pass along with category 4.
    const bool tylkoBez = w.Kategorie->GetCount() == 1 && w.Kategorie->GetValues(0) < 0;
    Zostaw([&](uint32_t i) {
        const std::optional<int> katId = t.Liczba(poleKatId, i);
        return tylkoBez ? !katId : w.Kategorie->Contains(katId.value_or(-1));
    });
}

void TWybor::WgRodzajuTowaru()
{
    // Only saves time: the number worked out below is always 0 to 12, so with all kinds allowed
    // each goods would pass.
    if (std::ranges::all_of(w.RodzajeTowarow, std::identity()))
        return;
    Zostaw([&](uint32_t i) {
        const int64_t typ = Liczba(poleTypTowaru, i), partie = Liczba(poleSledzPartii, i);
        // Type 0 with SledzPartii 3 is kind 3, and type 2 is kind 8. Everything outside the known
        // ranges, such as type 9, or type 0 with SledzPartii 7, falls back to kind 0, which keeps
        // the index inside the array.
        const int64_t rodzaj = typ == 0 && partie >= 0 && partie <= 6 ? partie : typ >= 1 && typ <= 6 ? 6 + typ : 0;
        return w.RodzajeTowarow[static_cast<size_t>(rodzaj)];
    });
}

void TWybor::WgCech()
{
    const auto rowne = [&](bool czy, TPoleTowaru pole, int wartosc) {
        if (czy)
            Zostaw([&](uint32_t i) { return Liczba(pole, i) == wartosc; });
    };
    rowne(w.TylkoPoziomCen0, polePoziomCen, 0);
    rowne(w.FiltrujStawke, poleStawka, w.WymaganaStawka);
    rowne(w.WarunekCenaOtwarta >= 0, poleCenaOtwarta, w.WarunekCenaOtwarta);
    if (w.TylkoArtId >= 0)
        Zostaw([&](uint32_t i) { return t.Liczba(poleArtId, i) == w.TylkoArtId; });
    if (w.WarunekUkrycNaKasie >= 1 && w.WarunekUkrycNaKasie <= 3) {
        // Turns the condition into the stored value: 1 looks for 1, 2 for 0 and 3 for 2.
        constexpr int wartosci[] = {1, 0, 2};
        rowne(true, poleUkrycNaKasie, wartosci[w.WarunekUkrycNaKasie - 1]);
    }
    // A value below one whole day, such as 0.5, counts as no date. Otherwise the time of day takes
    // part: from 45000.5 on, a change at 45000.75 passes and one at 45000.25 doesn't.
    if (std::trunc(w.ZmienioneOd) > 0)
        Zostaw([&](uint32_t i) { return w.ZmienioneOd <= t[poleZmiana].GetFloat(i); });
    // The day is taken once, so all goods are measured against the same date even if midnight
    // passes meanwhile. Goods for which CzyNowosc has no answer are dropped.
    if (w.TylkoNowosci)
        Zostaw([&, dzis = Date()](uint32_t i) { return CzyNowosc(t, i, dzis).value_or(false); });
    const auto niezero = [&](TPoleTowaru pole) { Zostaw([&](uint32_t i) { return Liczba(pole, i) != 0; }); };
    const auto jest = [&](TPoleTowaru pole) { Zostaw([&](uint32_t i) { return !t[pole].IsNull(i); }); };
    // Conditions 1 and 4 ask whether there is a value at all, so a stored 0 passes. Conditions 2
    // and 3 need a number other than 0.
    switch (w.WarunekOpakowania) {
    case 1:
        return jest(poleOpakowanieZwrotne);
    case 2:
        return niezero(poleIleOpakJednorazowych);
    case 3:
        return niezero(poleIleOplatZaOpakowanie);
    case 4:
        return jest(poleOpakowanieDRS);
    default:
        return;
    }
}

void TWybor::WgSklepuInternetowego()
{
    if (w.TylkoWysylaneDoSklepuInternetowego)
        Zostaw([&](uint32_t i) { return Liczba(poleWysylacNaSklepInternetowy, i) != 0; });
    // Comparing the two truths serves both cases: 1 needs a value other than 0, 2 needs 0.
    if (w.WarunekAktywnyWSI == 1 || w.WarunekAktywnyWSI == 2)
        Zostaw([&](uint32_t i) { return (Liczba(poleAktywnyWSI, i) != 0) == (w.WarunekAktywnyWSI == 1); });
}

void TWybor::WgMagazynuCentralnego()
{
    if (w.WarunekStanWMagCentr == 0)
        return;
    Zostaw([&](uint32_t i) {
        const std::optional<int> stan = t.Liczba(poleStanWMagCentr, i);
        // An unknown stock is not a zero stock, so it fails condition 2 as well. It also fails for
        // numbers above 4, which let every known stock through.
        if (!stan)
            return false;
        switch (w.WarunekStanWMagCentr) {
        case 1:
            return *stan > 0;
        case 2:
            return *stan == 0;
        case 3:
            return *stan < 0;
        case 4:
            return *stan != 0;
        default:
            return true;
        }
    });
}

void TWybor::WgTekstow()
{
    const auto tekst = [&](TPoleTowaru pole, uint32_t i) { return t[pole].AsString(i); };
    // A CKU of nothing but spaces counts as missing.
    if (w.TylkoZCKU)
        Zostaw([&](uint32_t i) { return !Trim(tekst(poleCKU, i)).IsEmpty(); });
    if (w.WarunekPodlegaMPP >= 0)
        Zostaw([&](uint32_t i) { return ToInt(tekst(polePodlegaMPP, i), 0) == w.WarunekPodlegaMPP; });
    if (w.WarunekZywnosc >= 0)
        Zostaw([&](uint32_t i) { return t[poleZywnosc].AsInteger(i) == w.WarunekZywnosc; });
    if (w.WarunekMobilnegoMagazyniera >= 0 && w.WarunekMobilnegoMagazyniera <= 3)
        Zostaw([&](uint32_t i) {
            const AnsiString magazynier = Trim(tekst(poleTowarZMobilnegoMagazyniera, i));
            // Any text but 1 and 2 counts as 0, that is, neither. A goods with 2 passes conditions
            // 2 and 3.
            const int wartosc = magazynier == "1" ? 1 : magazynier == "2" ? 2 : 0;
            return w.WarunekMobilnegoMagazyniera == 3 ? wartosc > 0 : wartosc == w.WarunekMobilnegoMagazyniera;
        });
    if (!w.WarunekGrupaGTU.IsEmpty()) {
        // An empty condition already means any group, so a special word has to ask for goods
        // without one. It is looked up, with NULL as the default, and turned into the empty text
        // that is then compared.
        const AnsiString bezGrupy = TMLgTools::GetString("SlvDB_USlvTRes", "BifFWarunkiFiltrFiltrGru", 0, "NULL");
        const std::string grupa = w.WarunekGrupaGTU == bezGrupy ? "" : w.WarunekGrupaGTU.Bytes();
        Zostaw([&](uint32_t i) { return t[poleGrupaGTU].GetText(i) == grupa; });
    }
}

// The filter fields of the filter's type that the user ticked, for goods or for articles.
// PoleFiltru ends its table with null. An empty result means that the filter doesn't concern this
// kind of list, and the callers then ignore it.
std::vector<const TPoleFiltru*> WybranePola(const TSLVFiltrKontekstowy& filtr, bool artykuly)
{
    std::vector<const TPoleFiltru*> pola;
    for (int i = 0; const TPoleFiltru* const pole = PoleFiltru(artykuly, i); i++)
        if (pole->Typ == filtr.Typ && filtr.Pola().CzyTakiePoleJestWybrane(pole->Nazwa))
            pola.push_back(pole);
    return pola;
}

void TWybor::WgFiltrow()
{
    for (int k = 0; w.FiltryKontekstowe && k < w.FiltryKontekstowe->GetCount(); k++) {
        const TSLVFiltrKontekstowy* const filtr = TSLVFiltrKontekstowy::KolejnyFiltr(w.FiltryKontekstowe, k);
        // Null entries and filters with nothing entered are skipped. Any type other than text is
        // treated as a filter of numbers.
        if (filtr && filtr->CzyJestCos())
            filtr->Typ == filtrTekstu ? WgFiltruTekstu(*filtr) : WgFiltruLiczb(*filtr);
    }
}

void TWybor::WgFiltruTekstu(const TSLVFiltrKontekstowy& filtr)
{
    const std::vector<const TPoleFiltru*> pola = WybranePola(filtr, false);
    if (pola.empty())
        return;
    // Declared outside the loop so that one variable serves the code lookups of all goods, which
    // follow each other in the order of the rows.
    size_t miejsce = 0;
    Zostaw([&](uint32_t i) {
        // CzyPrzechodzi hands over a test, and it is enough that one of the chosen fields meets
        // it. If it makes several tests, different fields may meet them, for example the name one
        // and the code another.
        return filtr.FiltrowanieTekstu.CzyPrzechodzi([&](const auto& pasuje) {
            return std::any_of(pola.begin(), pola.end(), [&](const TPoleFiltru* pole) {
                // Such a field holds only an id, so the test gets the name from the dictionary.
                // Goods without an entry there don't match by this field.
                if (pole->Skad.Slownik >= 0) {
                    const auto slownik = static_cast<TSlownikTowaru>(pole->Skad.Slownik);
                    const auto nazwa = t.Slowniki.Nazwa(slownik, t.Liczba(TSlownikiTowarow::Pole(slownik), i));
                    return nazwa && pasuje(*nazwa);
                }
                // The code in the goods' own column is tried first, and the further codes are
                // searched only when it doesn't match.
                return pasuje(t[pole->Skad.Pole].GetText(i)) ||
                       (pole->Skad.Pole == poleKod && t.Kody.CzyKtorys(TowId(i), miejsce, pasuje));
            });
        });
    });
}

void TWybor::WgFiltruLiczb(const TSLVFiltrKontekstowy& filtr)
{
    const std::vector<const TPoleFiltru*> pola = WybranePola(filtr, false);
    if (pola.empty())
        return;
    Zostaw([&](uint32_t i) {
        // One chosen field within the range is enough.
        return std::any_of(pola.begin(), pola.end(),
                           [&](const TPoleFiltru* pole) { return CzyLiczbaPasuje(filtr.FiltrowanieLiczb, *pole, i); });
    });
}

bool TWybor::CzyLiczbaPasuje(const TSLVFiltrowanieLiczb& filtr, const TPoleFiltru& pole, uint32_t wiersz) const
{
    // Most of the difference lies here: a field with a column is compared as stored, while the
    // others must be calculated from several fields by the program's functions.
    if (pole.Skad.Pole != polaTowaruRazem) {
        const TMColumn& kolumna = t[pole.Skad.Pole];
        const double wartosc =
            kolumna.GetType() == ftInteger ? static_cast<double>(kolumna.GetInteger(wiersz)) : kolumna.GetFloat(wiersz);
        // The tax rate matters only for fields marked ZPodatkiem, and only when the list compares
        // prices with VAT.
        return filtr.CzyWartoscLiczbowaPasujeDoZakresu(wartosc, pole.Skad.Precyzja,
                                                       static_cast<int>(Liczba(poleStawka, wiersz)),
                                                       pole.Skad.ZPodatkiem && w.CenyBrutto, pole.Skad.Mnoznik);
    }
    int pozycja = 0;
    // The functions take fields of the query, which show its current record, so the query must
    // first be moved to this goods. The index leads from the id back to the position. This moves
    // the shared query, one more reason to hold the buffer's lock.
    t.Idx.Contains(TowId(wiersz), &pozycja);
    t.Zapytanie->SetPosition(pozycja);
    const auto skladnik = [&](int i) { return t.Zapytanie->GetFields(pole.Skad.Skladniki[i]); };
    AnsiString tekst;
    double wartosc = 0;
    // Two things are tested: that the field is calculated from two parts, and that the program
    // supplied the function. Without a function the field never matches, though another chosen
    // field still can.
    if (pole.Skad.ZDwoch && w.*pole.Skad.ZDwoch)
        (w.*pole.Skad.ZDwoch)(skladnik(0), skladnik(1), tekst, wartosc);
    else if (pole.Skad.ZTrzech && w.*pole.Skad.ZTrzech)
        (w.*pole.Skad.ZTrzech)(skladnik(0), skladnik(1), skladnik(2), tekst, wartosc);
    else
        return false;
    // The functions return fractions and the filter is entered in percent: 0.25 is compared as 25.
    // Tax and multiplier don't apply here, hence 0, false and 1.
    return filtr.CzyWartoscLiczbowaPasujeDoZakresu(wartosc * 100, pole.Skad.Precyzja, 0, false, 1);
}

}    // namespace

std::vector<uint32_t> slvdb::WybierzTowary(const TPamiecTowarow& towary, const TSLVWarunkiListyTowarow& warunki)
{
    return TWybor(towary, warunki).Wybierz();
}

// Takes an article unless some text filter rejects its name. Number filters, empty filters and
// those with no article field chosen are passed over, and without filters every article is taken.
// The chosen fields only decide whether a filter applies; what is tested is always nazwa.
bool slvdb::CzyBracArtykul(const TList* filtry, std::string_view nazwa)
{
    for (int k = 0; filtry && k < filtry->GetCount(); k++) {
        const TSLVFiltrKontekstowy* const filtr = TSLVFiltrKontekstowy::KolejnyFiltr(filtry, k);
        if (filtr && filtr->CzyJestCos() && filtr->Typ == filtrTekstu && !WybranePola(*filtr, true).empty() &&
            !filtr->FiltrowanieTekstu.CzyPrzechodzi([&](const auto& pasuje) { return pasuje(nazwa); }))
            return false;
    }
    return true;
}
