/*
 * Reads the loaded goods, either one at a time through the current position of FUQTowary or all in
 * one pass. Idx leads from an id to a position, and GetPlaces from a position to the row in the
 * columns; the two numbers must not be mixed up. The position and the dictionaries' places are
 * shared by all callers, so whoever moves them and reads on needs the lock throughout. The steps
 * that take no lock themselves rely on the caller for that.
 */
#include <algorithm>

#include "USLVDBEr.h"
#include "USlvTBuf.h"
#include "pamiec_towarow.h"

const TTowary& TSLVBuforTowarow::Towary() const { return *FPamiec; }

size_t TSLVBuforTowarow::BiezacyWiersz() const
{
    // Needs a current goods: a position of -1 would become a huge index, so callers check first.
    // With places 4, 0, 7, position 2 means row 7.
    return FUQTowary->GetPlaces()[static_cast<size_t>(FUQTowary->GetPosition())];
}

// On return the lock is still held, and the caller must give it up after reading. Goods not in
// memory are loaded once and sought again; if they are still missing, or anything else fails, the
// lock is released before the exception goes on.
void TSLVBuforTowarow::ZablokujNaTowarze(int towId)
{
    FSekcjaKrytyczna.Enter();
    try {
        if (!UstawSieNaTowarze(towId)) {
            WczytajTowar(towId, 0);
            if (!UstawSieNaTowarze(towId))
                throw ESLVDBError(bladOdczytuTowaru, "", nullptr);
        }
        UstawSlowniki();
    } catch (...) {
        FSekcjaKrytyczna.Leave();
        throw;
    }
}

// Holds the lock afterwards only if it returns true. Here i counts goods by ascending id, and -1
// in towId means there was none.
bool TSLVBuforTowarow::ZablokujNaKolejnymTowarze(int i, int& towId)
{
    towId = -1;
    FSekcjaKrytyczna.Enter();
    if (WewnUstawSieNaPozycji(i)) {
        UstawSlowniki();
        towId = FUQTowary->GetFields(poleTowId)->GetAsInteger();
    }
    if (towId < 0)
        FSekcjaKrytyczna.Leave();
    return towId >= 0;
}

bool TSLVBuforTowarow::UstawSieNaPozycji(int i)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    return WewnUstawSieNaPozycji(i);
}

bool TSLVBuforTowarow::WewnUstawSieNaPozycji(int i)
{
    if (i < 0 || i >= FPamiec->Idx.GetCount())
        return false;
    // The number i is a place in the order of ids; the entry's Wiersz is a position for FUQTowary,
    // not a row of the columns.
    FUQTowary->SetPosition(FPamiec->Idx.Wpisy()[static_cast<size_t>(i)].Wiersz);
    return true;
}

bool TSLVBuforTowarow::UstawSieNaTowarze(int towId)
{
    int pozycja = -1;
    // When the id is unknown, the position stays where it was.
    if (!FPamiec->Idx.Contains(towId, &pozycja))
        return false;
    FUQTowary->SetPosition(pozycja);
    return true;
}

bool TSLVBuforTowarow::UstawSlownik(int numer)
{
    const auto slownik = static_cast<TSlownikTowaru>(numer);
    // Without a current goods the dictionary is given no id, and BiezacyWiersz isn't called.
    const bool jestTowar = FUQTowary->GetPosition() >= 0;
    return FPamiec->Slowniki.UstawSie(
        slownik, jestTowar ? FPamiec->Liczba(TSlownikiTowarow::Pole(slownik), BiezacyWiersz()) : std::nullopt);
}

void TSLVBuforTowarow::UstawSlowniki()
{
    for (int slownik = 0; slownik < slownikow; slownik++)
        UstawSlownik(slownik);
}

bool TSLVBuforTowarow::UstawSieNaJM() { return UstawSlownik(slownikJM); }
bool TSLVBuforTowarow::UstawSieNaJMCenyJednostkowej() { return UstawSlownik(slownikJMCenyJednostkowej); }
bool TSLVBuforTowarow::UstawSieNaAsortymencie() { return UstawSlownik(slownikAsort); }
bool TSLVBuforTowarow::UstawSieNaKategorii() { return UstawSlownik(slownikKategoria); }
bool TSLVBuforTowarow::UstawSieNaKrajPochodzenia() { return UstawSlownik(slownikKraj); }

bool TSLVBuforTowarow::GetCzyNowosc()
{
    return FUQTowary->GetPosition() >= 0 && CzyNowosc(*FPamiec, BiezacyWiersz(), Date()).value_or(false);
}

int TSLVBuforTowarow::EfektywnaWartoscParametru(bool& null, int kolumna)
{
    const std::optional<int> wartosc =
        FUQTowary->GetPosition() >= 0 ? FPamiec->WartoscParametru(kolumna, BiezacyWiersz()) : std::nullopt;
    null = !wartosc;
    return wartosc.value_or(0);
}

bool TSLVBuforTowarow::ZnajdzPierwszyKodDodatkowy(int towId, AnsiString& kod)
{
    // An empty code asks for the first one. The caller then passes each code it got to
    // ZnajdzKolejnyKodDodatkowy until that returns false.
    kod = "";
    return ZnajdzKolejnyKodDodatkowy(towId, kod);
}

bool TSLVBuforTowarow::ZnajdzKolejnyKodDodatkowy(int towId, AnsiString& kod)
{
    return FPamiec->Kody.FindNextCode(towId, kod);
}

int TSLVBuforTowarow::SpiszTowary(TMacSetOfIntegers& zbior, bool tylkoAktywne)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    zbior.Clear();
    for (const auto& [towId, pozycja] : FPamiec->Idx.Wpisy())
        if (!tylkoAktywne ||
            (*FPamiec)[poleAktywny].GetInteger(FUQTowary->GetPlaces()[static_cast<size_t>(pozycja)]) != 0)
            zbior.Add(towId);
    return zbior.GetCount();
}

int TSLVBuforTowarow::SpiszSlownikTowId2KatId(TMacIntegerIndex& slownik)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    slownik.Clear();
    // Goods without a category are entered too, with -1.
    for (const auto& [towId, pozycja] : FPamiec->Idx.Wpisy())
        slownik.Add(towId,
                    FPamiec->Liczba(poleKatId, FUQTowary->GetPlaces()[static_cast<size_t>(pozycja)]).value_or(-1));
    return slownik.GetCount();
}

int TSLVBuforTowarow::IleJestTowarow()
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    return FPamiec->Idx.GetCount();
}

int TSLVBuforTowarow::MaxTowId()
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    // Entries stand by ascending id, so the last has the highest; an empty index has no last entry
    // and gives -1.
    return FPamiec->Idx.GetCount() > 0 ? FPamiec->Idx.Wpisy().back().TowId : -1;
}

void TSLVBuforTowarow::WypelnijIlosciKodow(const int* asortymenty, int* towary, int* kody, int* typ1, int* typ2,
                                           int* pytajniki, int n, int* sklepInternetowy)
{
    if (n < 1)
        return;
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    for (int* const ilosci : {towary, kody, typ1, typ2, pytajniki, sklepInternetowy})
        std::fill_n(ilosci, n, 0);
    const TPamiecTowarow& t = *FPamiec;
    for (const uint32_t wiersz : FUQTowary->GetPlaces()) {
        const auto asId = static_cast<int>(t[poleAsId].GetInteger(wiersz));
        // Needs asortymenty in ascending order, and each output array must have room for n
        // numbers. With 3, 7, 9, goods of assortment 7 count at index 1; for 8 the search stops at
        // 9, which differs, so they are skipped.
        const int* const asortyment = std::lower_bound(asortymenty, asortymenty + n, asId);
        if (t[poleAktywny].GetInteger(wiersz) == 0 || asortyment == asortymenty + n || *asortyment != asId)
            continue;
        const auto k = asortyment - asortymenty;
        const int64_t typ = t[poleTypTowaru].GetInteger(wiersz);
        if (typ == 1) {
            typ1[k]++;
        } else if (typ == 2) {
            typ2[k]++;
        } else {
            // Only goods of neither type 1 nor 2 add to these three counts; kody sums extra codes
            // without the main one.
            towary[k]++;
            pytajniki[k] += t[poleKod].GetText(wiersz).find('?') != std::string_view::npos;
            kody[k] += static_cast<int>(t[poleIleKodowDod].GetInteger(wiersz));
        }
        sklepInternetowy[k] += t[poleWysylacNaSklepInternetowy].GetInteger(wiersz) != 0;
    }
}
