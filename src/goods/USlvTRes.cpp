/*
 * Answers a query for a goods list from the buffer in memory. DoOpen takes the conditions from a
 * parameter, picks the columns and fills FWiersze, which holds ids and no field values. The
 * getters then take the buffer's lock and let Znajdz look up the current row's goods afresh, so a
 * refresh between two reads may move goods about without harm to an open list. A list by articles
 * also queries the database, and its result stays in FArtykuly for rows that have no goods to read
 * from.
 */
#include "USlvTRes.h"

#include <algorithm>
#include <climits>

#include "USLVDB.h"
#include "pamiec_towarow.h"
#include "rtl/Exceptions.h"
#include "tollib/TMLgTools.h"
#include "tollib/TxTools.h"
#include "tollib/TxfTools.h"
#include "wybor_towarow.h"

namespace {

void PokazPostep(const TSLVWarunkiListyTowarow& warunki, const AnsiString& tekst)
{
    if (warunki.Postep && warunki.DanePostepu)
        warunki.Postep(warunki.DanePostepu, -1, tekst);
}

// A value outside the known range falls back to the order by id, so the sorting below never meets
// a way it doesn't know.
TSLVSposobSortowaniaTowarow Znany(TSLVSposobSortowaniaTowarow sposob)
{
    return sposob >= 0 && sposob < sposobowSortowania ? sposob : sposobTowId;
}

// Cuts blanks and control characters at both ends and copies nothing: the result points into the
// given text and may not outlive it. Without the cast, bytes from 128 up, as in UTF-8 letters,
// could count as negative and be cut too.
std::string_view BezOdstepow(std::string_view tekst)
{
    while (!tekst.empty() && static_cast<unsigned char>(tekst.front()) <= ' ')
        tekst.remove_prefix(1);
    while (!tekst.empty() && static_cast<unsigned char>(tekst.back()) <= ' ')
        tekst.remove_suffix(1);
    return tekst;
}

}    // namespace

// A value of the current row: where it stands, or what was computed of it.
struct TSLVWynikListyTowarow::TWartosc {
    // True at first, so that the empty value which Znajdz returns when it finds nothing reads as
    // null.
    bool Null = true;
    const TMColumn* Kolumna = nullptr;
    size_t Wiersz = 0;
    std::optional<double> Liczba;    // in place of the column's number
    // When set, the text is made from Liczba; otherwise it comes from Kolumna, even if Liczba is
    // there.
    bool LiczbaTezTekstem = false;
};

TSLVWynikListyTowarow::TSLVWynikListyTowarow(TSLVBuforTowarow* bufor, TKMQuery* query)
    : TMCustomResultSet(bufor, query), FBufor(*bufor), FPamiec(bufor->FPamiec)
{
}

void TSLVWynikListyTowarow::DoOpen(const AnsiString&, TMParams* params)
{
    // The conditions are also written to: IndeksBiezacego goes back to the caller through this
    // pointer, so they must be a changeable object that lives through the call.
    auto* const warunki =
        static_cast<TSLVWarunkiListyTowarow*>(const_cast<void*>(params->ByName("Warunki")->GetAsPointer()));
    if (!warunki)
        throw Exception("Lista towarów nie ma warunków");
    FKolumny = WybierzKolumny(*warunki);
    FWiersze.clear();
    FKody.clear();
    WypelnijListe(*warunki);
}

// The buffer stays locked from the choice of the way to the last row. A refresh that a timer of the program begins
// inside one of its closures does nothing.
void TSLVWynikListyTowarow::WypelnijListe(TSLVWarunkiListyTowarow& warunki)
{
    const TCriticalSection::TGuard blokada(FBufor.FSekcjaKrytyczna);
    const TOdswiezanie::TBezNastepnych bezNastepnych(FBufor.FOdswiezanie);
    // Decides both the rows and the field count, so it must be settled before either is used.
    // While the buffer loads in a limited way, a list by code has one row for each goods, like the
    // others.
    FWgKodow = !warunki.GrupujPoArtykulach && warunki.SposobSortowania == sposobKod && !FBufor.FOgraniczoneWczytywanie;
    warunki.IndeksBiezacego = -1;
    // Articles take their own way out: IdBiezacego is then an article's id, which the search below
    // would compare with ids of goods, and the reversal is done there as well.
    if (warunki.GrupujPoArtykulach) {
        WypelnijArtykulami(warunki);
        return;
    }
    if (FBufor.FPamiec->CzySaWiersze())
        FWgKodow ? WypelnijKodami(warunki) : WypelnijTowarami(warunki);
    if (!warunki.Rosnaco)
        std::reverse(FWiersze.begin(), FWiersze.end());
    // Comes after the reversal, so that the index fits the final order. Of a goods with several
    // codes only the row of its main code counts; if that code is blank there is no such row, and
    // the index stays -1.
    const auto biezacy = std::ranges::find_if(
        FWiersze, [&](const TWiersz& wiersz) { return wiersz.Id == warunki.IdBiezacego && wiersz.KtoryKod < 0; });
    if (biezacy != FWiersze.end())
        warunki.IndeksBiezacego = static_cast<int>(biezacy - FWiersze.begin());
}

void TSLVWynikListyTowarow::WypelnijTowarami(const TSLVWarunkiListyTowarow& warunki)
{
    const TPamiecTowarow& towary = *FBufor.FPamiec;
    for (const uint32_t wiersz : Ulozone(WybierzTowary(towary, warunki), warunki))
        FWiersze.push_back({static_cast<int>(towary[poleTowId].GetInteger(wiersz))});
}

// A long list is read off an order of all goods, which is kept for the next ones; a short one is sorted.
std::vector<uint32_t> TSLVWynikListyTowarow::Ulozone(std::vector<uint32_t> wiersze,
                                                     const TSLVWarunkiListyTowarow& warunki)
{
    const TSLVSposobSortowaniaTowarow sposob = Znany(warunki.SposobSortowania);
    if (sposob == sposobTowId)
        return wiersze;
    TPamiecTowarow& towary = *FBufor.FPamiec;
    const std::vector<uint32_t>& miejsca = towary.Zapytanie->GetPlaces();
    // Of 8000 goods, a list of 999 is sorted by itself, while one of 1000 is read off the kept
    // order.
    if (wiersze.size() < miejsca.size() / 8 || !FBufor.CzySaPorzadki()) {
        SortujTowary(towary, sposob, wiersze, {});
        return wiersze;
    }
    const auto& porzadek = towary.Porzadki.Dodaj(towary, miejsca, sposob, [&](int ile) {
        PokazPostep(warunki, TMLgTools::GetString("SlvDB_USlvTIdx", "AWarunkiPrzekazNAnsiStri", 0,
                                                  "Zakładanie nowego indeksu: ") +
                                 ToText(ile));
    });
    PokazPostep(warunki, "");
    // Marks the chosen rows by row number, then walks the order, whose entries are positions in
    // miejsca and not rows. With miejsca 4, 0, 7, the order 2, 0, 1 and rows 0 and 7 chosen, the
    // walk meets rows 7, 4, 0 and keeps 7, 0.
    std::vector<bool> wybrany(towary[poleTowId].GetCount());
    for (const uint32_t wiersz : wiersze)
        wybrany[wiersz] = true;
    wiersze.clear();
    for (const uint32_t pozycja : porzadek)
        if (wybrany[miejsca[pozycja]])
            wiersze.push_back(miejsca[pozycja]);
    return wiersze;
}

void TSLVWynikListyTowarow::WypelnijKodami(const TSLVWarunkiListyTowarow& warunki)
{
    const TPamiecTowarow& towary = *FBufor.FPamiec;
    std::vector<TWiersz> wiersze;
    TSortownik sortownik;
    size_t miejsce = 0;
    for (const uint32_t wiersz : WybierzTowary(towary, warunki)) {
        const auto towId = static_cast<int>(towary[poleTowId].GetInteger(wiersz));
        const std::string_view nazwa = BezOdstepow(towary[poleNazwa].GetText(wiersz));
        const auto dodaj = [&](std::string_view kod, int ktory) {
            if (kod.empty())
                return;
            // The sorter gets the code as it stands in the buffer, not the copy in FKody, which
            // may move as it grows. For the same reason a row keeps an offset: codes "A1" and "B2"
            // of the first goods begin at 0 and 3.
            sortownik.Dodaj({0, kod}, nazwa, ktory, towId, static_cast<uint32_t>(wiersze.size()));
            wiersze.push_back({towId, ktory, FKody.size()});
            FKody.append(kod).push_back('\0');
        };
        dodaj(BezOdstepow(towary[poleKod].GetText(wiersz)), -1);
        int ktory = 0;
        // Answering false makes CzyKtorys go on through all the extra codes. As miejsce is kept
        // from one goods to the next, the search can start near the last place.
        towary.Kody.CzyKtorys(towId, miejsce, [&](std::string_view kod) {
            dodaj(kod, ktory++);
            return false;
        });
    }
    for (const uint32_t wiersz : sortownik.Posortuj())
        FWiersze.push_back(wiersze[wiersz]);
}

// An article is shown through its goods with the lowest id, whatever the conditions say of that goods.
void TSLVWynikListyTowarow::WypelnijArtykulami(TSLVWarunkiListyTowarow& warunki)
{
    const TPamiecTowarow& towary = *FBufor.FPamiec;
    std::unordered_map<int, uint32_t> przedstawiciele;
    if (towary.CzySaWiersze())
        for (const auto& [towId, pozycja] : towary.Idx.Wpisy()) {
            const uint32_t wiersz = towary.Zapytanie->GetPlaces()[static_cast<size_t>(pozycja)];
            // The entries come by ascending id and emplace keeps what is there, so the first goods
            // of an article stays its representative. Negative ids are left out because in
            // FWiersze they mean an article without goods.
            if (const std::optional<int> artId = towary.Liczba(poleArtId, wiersz); artId && towId >= 0)
                przedstawiciele.emplace(*artId, wiersz);
        }

    FArtykuly = std::make_unique<TKMQuery>();
    FBufor.FBazaDanych->PowiazQuery(FArtykuly.get());
    FArtykuly->SetSQL("select ArtId, ArtNazwa from Artykul order by ArtId");
    FArtykuly->Open();
    const TMRows& artykuly = *FArtykuly->GetRows();

    const TSLVSposobSortowaniaTowarow sposob = Znany(warunki.SposobSortowania);
    TSortownik sortownik;
    for (uint32_t k = 0; k < RowCount(artykuly); k++) {
        const std::string_view artNazwa = artykuly[1].GetText(k);
        if (!CzyBracArtykul(warunki.FiltryKontekstowe, artNazwa))
            continue;
        const int artId = artykuly[0].AsInteger(k);
        const auto towar = przedstawiciele.find(artId);
        // Stays empty in the order by id and for an article without goods, so that such articles
        // differ only by the ArtId handed to the sorter.
        TKluczTowaru klucz;
        std::string_view nazwa;
        if (sposob == sposobArtNazwa) {
            klucz.Tekst = BezOdstepow(artNazwa);
        } else if (sposob != sposobTowId && towar != przedstawiciele.end()) {
            klucz = KluczTowaru(towary, towar->second, sposob);
            nazwa = towary[poleNazwa].GetText(towar->second);
        }
        sortownik.Dodaj(klucz, nazwa, 0, artId, k);
    }
    std::vector<uint32_t> kolejnosc = sortownik.Posortuj();
    if (!warunki.Rosnaco)
        std::reverse(kolejnosc.begin(), kolejnosc.end());
    for (const uint32_t k : kolejnosc) {
        const int artId = artykuly[0].AsInteger(k);
        // The row is added just below, so the count so far is its index.
        if (artId == warunki.IdBiezacego)
            warunki.IndeksBiezacego = GetCount();
        const auto towar = przedstawiciele.find(artId);
        // Row k of the articles becomes -k - 1: row 0 gives -1 and row 4 gives -5, from which
        // Znajdz gets 4 back. A plain -k would turn row 0 into the goods with id 0.
        FWiersze.push_back({towar == przedstawiciele.end()
                                ? -static_cast<int>(k) - 1
                                : static_cast<int>(towary[poleTowId].GetInteger(towar->second))});
    }
}

// SetPosition stores any number, and the bounds are applied here. With three rows, -1 gives 0 and
// 7 gives 2; an empty list gives -1, since both bounds are then -1.
int TSLVWynikListyTowarow::GetPosition() { return std::clamp(FPozycja, FWiersze.empty() ? -1 : 0, GetCount() - 1); }

const TSLVWynikListyTowarow::TWiersz* TSLVWynikListyTowarow::Biezacy()
{
    return FWiersze.empty() ? nullptr : &FWiersze[static_cast<size_t>(GetPosition())];
}

AnsiString TSLVWynikListyTowarow::GetFieldNames(int i)
{
    // Must come first: this column counts in GetFieldCount but has no entry in FKolumny, so the
    // index below would run past the end.
    if (CzyKtoryKod(i))
        return "KtoryKod";
    return i >= 0 && i < GetFieldCount() ? FKolumny[static_cast<size_t>(i)].Nazwa : "";
}

TMFieldType TSLVWynikListyTowarow::GetFieldTypes(int i)
{
    if (CzyKtoryKod(i))
        return ftInteger;
    return i >= 0 && i < GetFieldCount() ? FKolumny[static_cast<size_t>(i)].Typ : ftText;
}

// Nothing when the buffer is gone: a program may close its windows later.
std::optional<TCriticalSection::TGuard> TSLVWynikListyTowarow::ZablokujBufor() const
{
    if (FPamiec.expired())
        return std::nullopt;
    return std::optional<TCriticalSection::TGuard>(std::in_place, FBufor.FSekcjaKrytyczna);
}

// Within the hold of ZablokujBufor.
TSLVWynikListyTowarow::TWartosc TSLVWynikListyTowarow::Znajdz(int i)
{
    // Asked again because the getters call this even when ZablokujBufor gave them no lock; FBufor
    // may not be touched then.
    if (FPamiec.expired())
        return {};
    const TWiersz* const biezacy = Biezacy();
    if (biezacy && CzyKtoryKod(i))
        return {false, nullptr, 0, biezacy->KtoryKod, true};
    if (!biezacy || i < 0 || i >= static_cast<int>(FKolumny.size()))
        return {};
    const TKolumnaListy& kolumna = FKolumny[static_cast<size_t>(i)];
    // An article without goods has just its id and name, read from the query's result; its other
    // columns are null.
    if (biezacy->Id < 0) {
        if (kolumna.Zrodlo != zPola || (kolumna.Ktore != poleArtId && kolumna.Ktore != poleArtNazwa))
            return {};
        const TMColumn& wartosci = (*FArtykuly->GetRows())[kolumna.Ktore == poleArtId ? 0 : 1];
        const size_t wiersz = static_cast<size_t>(-(biezacy->Id + 1));
        return {wartosci.IsNull(wiersz), &wartosci, wiersz, {}};
    }
    const TPamiecTowarow& towary = *FBufor.FPamiec;
    int pozycja = -1;
    // Goods that left the buffer since the list was opened end here and read null.
    if (!towary.Idx.Contains(biezacy->Id, &pozycja))
        return {};
    size_t wiersz = towary.Zapytanie->GetPlaces()[static_cast<size_t>(pozycja)];

    switch (kolumna.Zrodlo) {
    case zeSlownika: {
        const auto slownik = static_cast<TSlownikTowaru>(kolumna.Ktore);
        const std::optional<int> id = towary.Liczba(TSlownikiTowarow::Pole(slownik), wiersz);
        const TMColumn* const wartosci = towary.Slowniki.Znajdz(slownik, id, kolumna.Nazwa, wiersz);
        return {!wartosci || wartosci->IsNull(wiersz), wartosci, wiersz, {}};
    }
    case zParametru: {
        // A missing parameter is null and yet carries 0, so its number is 0 and its text "0". A
        // missing answer of CzyNowosc below carries no number, and its text is empty.
        const std::optional<int> wartosc = towary.WartoscParametru(kolumna.Ktore, wiersz);
        return {!wartosc, nullptr, 0, wartosc.value_or(0), true};
    }
    case zRabatow: {
        // The column holds several discounts parted by ';' and Ktore tells which word to take.
        // Only the number is that word's; the text of the field remains the whole column's.
        const TMColumn& rabaty = towary[poleRezerwa2];
        TxfTools rabat;
        rabat.FromDBField(TxTools(Trim(rabaty.AsString(wiersz))).SelectWord(kolumna.Ktore, ';'));
        return {false, &rabaty, wiersz, rabat.Value()};
    }
    case zNowosci: {
        // Worked out against the current date at each read, so the answer can change while the
        // list is open.
        const std::optional<bool> nowosc = CzyNowosc(towary, wiersz, Date());
        return {!nowosc, nullptr, 0, nowosc, true};
    }
    default: {
        const TMColumn& wartosci = towary[static_cast<TPoleTowaru>(kolumna.Ktore)];
        return {wartosci.IsNull(wiersz), &wartosci, wiersz, {}};
    }
    }
}

bool TSLVWynikListyTowarow::IsValueNull(int i)
{
    // The lock has to be taken before Znajdz and held until the value is read, as the result
    // points into columns of the buffer.
    const auto blokada = ZablokujBufor();
    return Znajdz(i).Null;
}

AnsiString TSLVWynikListyTowarow::GetStringValue(int i)
{
    const TWiersz* const biezacy = Biezacy();
    const auto blokada = ZablokujBufor();
    // In a list by code the field shows the code of this row, which may be an extra one, where
    // Znajdz would give the main code of the goods.
    if (blokada && FWgKodow && biezacy && GetFieldNames(i) == "Kod")
        return AnsiString::FromBytes(std::string(&FKody[biezacy->Kod]));
    const TWartosc wartosc = Znajdz(i);
    if (wartosc.LiczbaTezTekstem)
        return wartosc.Liczba ? ToText(static_cast<int>(*wartosc.Liczba)) : "";
    return wartosc.Kolumna ? wartosc.Kolumna->AsString(wartosc.Wiersz) : "";
}

int TSLVWynikListyTowarow::GetIntegerValue(int i)
{
    const auto blokada = ZablokujBufor();
    const TWartosc wartosc = Znajdz(i);
    // Converting a double that doesn't fit an int is undefined, so it is bounded first: 3000000000
    // gives 2147483647.
    if (wartosc.Liczba)
        return static_cast<int>(std::clamp<double>(*wartosc.Liczba, INT_MIN, INT_MAX));
    return wartosc.Kolumna ? wartosc.Kolumna->AsInteger(wartosc.Wiersz) : 0;
}

double TSLVWynikListyTowarow::GetExtendedValue(int i)
{
    const auto blokada = ZablokujBufor();
    const TWartosc wartosc = Znajdz(i);
    return wartosc.Liczba ? *wartosc.Liczba : wartosc.Kolumna ? wartosc.Kolumna->AsExtended(wartosc.Wiersz) : 0;
}

TDateTime TSLVWynikListyTowarow::GetDateTimeValue(int i)
{
    const auto blokada = ZablokujBufor();
    const TWartosc wartosc = Znajdz(i);
    return wartosc.Kolumna ? wartosc.Kolumna->AsDateTime(wartosc.Wiersz) : 0;
}
