/*
 * Loads a connection's warehouse and column choices from the registry, checks the warehouses
 * against the database, and changes and stores them for the goods buffer. Each Zmien method of the
 * settings only alters memory and reports whether anything changed. The buffer's methods take the
 * lock, call it, and store the result only after a true. A changed warehouse choice or parameter
 * also makes them call CzytajWszystko. In the warehouse sets, empty stands for no restriction.
 */
#include "ustawienia_bufora.h"

#include <algorithm>

#include "USlvTBuf.h"
#include "klucz_ustawien.h"
#include "zapytanie.h"

namespace {

constexpr int najwiecejMagazynow = 255, najwiecejZapisanych = 1000;
// Names of registry values, so a changed text loses what users have stored. StanyZMagId serves
// twice: bare for the single warehouse, and with a number behind it, as in StanyZMagId0, for the
// list.
constexpr char magazyn[] = "StanyZMagId", ileMagazynow[] = "StanyZMagIle", parametr[] = "Parametr",
               magazynWKolumnie[] = "Magazyn";

TKluczUstawien KluczBufora(const TSLVBazaDanych& baza) { return KluczOkien("Bazy\\" + baza.FNazwaPolaczenia); }

// Values "name0", "name1" ...; one that is missing, or no number, is -1.
void OdczytajNumerowane(const TKluczUstawien& klucz, const char* nazwa, std::span<int> wartosci)
{
    // Supplies the -1 for whatever the read below doesn't deliver.
    std::fill(wartosci.begin(), wartosci.end(), -1);
    std::vector<TPoleOdczytu> pola;
    for (size_t i = 0; i < wartosci.size(); i++)
        pola.push_back({nazwa + ToText(static_cast<int>(i)), &wartosci[i]});
    OdczytajPola(klucz, pola);
}

void ZapiszNumerowane(const TKluczUstawien& klucz, const char* nazwa, std::span<const int> wartosci)
{
    std::vector<TPoleZapisu> pola;
    for (size_t i = 0; i < wartosci.size(); i++)
        pola.push_back({nazwa + ToText(static_cast<int>(i)), wartosci[i]});
    ZapiszPola(klucz, pola);
}

// Compares in iteration order, and different lengths are unequal.
bool CzyRowne(const TMacSetOfIntegers& a, const TMacSetOfIntegers& b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end());
}

}    // namespace

TUstawieniaBufora::TUstawieniaBufora(TSLVBazaDanych& baza) : FBaza(baza)
{
    const TRegistrySnapshot stan;
    const TKluczUstawien klucz = KluczBufora(baza);
    OdczytajNumerowane(klucz, parametr, Parametry);
    OdczytajNumerowane(klucz, magazynWKolumnie, MagazynyWKolumnach);

    int ile = -1, jedyny = -1;    // older programs stored a single warehouse, without their number
    OdczytajPola(klucz, {{ileMagazynow, &ile, -1, najwiecejZapisanych}, {magazyn, &jedyny}});
    // Without a stored count the list is just the single value. A count replaces it, even a count
    // of 0: with 2, StanyZMagId0 and StanyZMagId1 are read and the bare StanyZMagId no longer
    // matters.
    std::vector<int> numery(1, jedyny);
    if (ile >= 0) {
        numery.resize(static_cast<size_t>(ile));
        OdczytajNumerowane(klucz, magazyn, numery);
    }
    TMacSetOfIntegers zapisane;
    for (const int magId : numery)
        if (magId >= 0)
            zapisane.Add(magId);
    // Until ZmienMagazyny brings the allowed warehouses, both sets are the same.
    WybraneMagazyny = SumowaneMagazyny = PoprawneMagazyny(zapisane);
}

// Keeps the warehouses that exist in the database. If that is all of them, the set becomes empty,
// so warehouses added later are included too.
TMacSetOfIntegers TUstawieniaBufora::PoprawneMagazyny(const TMacSetOfIntegers& zbior) const
{
    TMacSetOfIntegers istniejace, poprawne;
    for (TZapytanie magazyny(FBaza, "select MagId from Magazyn"); !magazyny.GetEnd(); magazyny.Next())
        istniejace.Add(magazyny.GetFields(0)->GetAsInteger());
    for (const int magId : zbior)
        if (istniejace.Contains(magId))
            poprawne.Add(magId);
    if (poprawne.GetCount() == istniejace.GetCount())
        poprawne.Clear();
    // Comes after the test for all: of 300 warehouses all 300 chosen give an empty set, while 299
    // chosen are cut to 255.
    while (poprawne.GetCount() > najwiecejMagazynow)
        poprawne.Delete(poprawne.GetCount() - 1);
    return poprawne;
}

bool TUstawieniaBufora::ZmienMagazyny(const TMacSetOfIntegers& wybrane, const TMacSetOfIntegers* dozwolone)
{
    TMacSetOfIntegers nowe = PoprawneMagazyny(wybrane);
    const TMacSetOfIntegers widoczne = dozwolone ? PoprawneMagazyny(*dozwolone) : TMacSetOfIntegers();
    // Goes backwards because a deletion moves the later places.
    for (int i = nowe.GetCount(); !widoczne.GetIsEmpty() && i-- > 0;)
        if (!widoczne.Contains(nowe.GetValues(i)))
            nowe.Delete(i);
    // With 2 and 3 allowed, a choice of 1 and 2 leaves 2 in both sets. An empty choice stays
    // empty, but the sums are then limited to 2 and 3.
    const TMacSetOfIntegers& sumowane = nowe.GetIsEmpty() ? widoczne : nowe;
    // Both sets count: other allowed warehouses can change the sums while the choice stays the
    // same.
    if (CzyRowne(nowe, WybraneMagazyny) && CzyRowne(sumowane, SumowaneMagazyny))
        return false;
    WybraneMagazyny = nowe;
    SumowaneMagazyny = sumowane;
    return true;
}

void TUstawieniaBufora::ZapiszMagazyny() const
{
    ZapiszWKluczu(KluczBufora(FBaza), [&](TSLVKonfigReg& klucz) {
        const int ile = WybraneMagazyny.GetCount();
        klucz.WriteInteger(magazyn, ile ? WybraneMagazyny.GetValues(0) : -1);
        klucz.WriteInteger(ileMagazynow, ile);
        for (int i = 0; i < ile; i++)
            klucz.WriteInteger(magazyn + ToText(i), WybraneMagazyny.GetValues(i));
        // The numbers have no gaps, so the first failed deletion ends the loop. Going from four
        // warehouses to two removes StanyZMagId2 and StanyZMagId3 and stops at 4.
        for (int i = ile; klucz.DeleteValue(magazyn + ToText(i)); i++)    // of an earlier, larger choice
            ;
    });
}

void TUstawieniaBufora::ZapiszParametry() const { ZapiszNumerowane(KluczBufora(FBaza), parametr, Parametry); }

void TUstawieniaBufora::ZapiszMagazynyWKolumnach() const
{
    ZapiszNumerowane(KluczBufora(FBaza), magazynWKolumnie, MagazynyWKolumnach);
}

bool TUstawieniaBufora::ZmienKolumne(std::span<int> kolumny, int kolumna, int id)
{
    if (kolumna < 0 || static_cast<size_t>(kolumna) >= kolumny.size())
        return false;
    int& zmieniana = kolumny[static_cast<size_t>(kolumna)];
    // All negative ids mean none, so -5 in place of -1 is no change.
    const bool zmiana = std::max(zmieniana, -1) != std::max(id, -1);
    if (zmiana)
        zmieniana = std::max(id, -1);
    return zmiana;
}

// Under the buffer's lock: another thread's refresh may be using the link, and the settings.

int TSLVBuforTowarow::SpiszStanyDlaMagazynow(TMacSetOfIntegers& zbior, bool sumowane)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    zbior = sumowane ? FUstawienia.SumowaneMagazyny : FUstawienia.WybraneMagazyny;
    return zbior.GetCount();
}

void TSLVBuforTowarow::ZmienStanyDlaMagazynow(const TMacSetOfIntegers& wybrane, const TMacSetOfIntegers* dozwolone)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    if (!FUstawienia.ZmienMagazyny(wybrane, dozwolone))
        return;
    FOdswiezanie.CzytajWszystko();
    FUstawienia.ZapiszMagazyny();
}

int TSLVBuforTowarow::WartosciKtoregoParametru(int kolumna)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    // 0 answers for a column that does not exist, -1 for one without a parameter.
    return kolumna < 0 || kolumna > 4 ? 0 : FUstawienia.Parametry[static_cast<size_t>(kolumna)];
}

void TSLVBuforTowarow::ZmienWartosciKtoregoParametru(int kolumna, int parId)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    if (!FUstawienia.ZmienParametr(kolumna, parId))
        return;
    FOdswiezanie.CzytajWszystko();
    FUstawienia.ZapiszParametry();
}

int TSLVBuforTowarow::MagIdWKolumnie(int kolumna)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    return kolumna < 0 || kolumna > 2 ? 0 : FUstawienia.MagazynyWKolumnach[static_cast<size_t>(kolumna)];
}

void TSLVBuforTowarow::ZmienMagIdWKolumnie(int kolumna, int magId)
{
    // Only stores the choice; unlike the two changes above, it calls no CzytajWszystko.
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    if (FUstawienia.ZmienMagazynWKolumnie(kolumna, magId))
        FUstawienia.ZapiszMagazynyWKolumnach();
}
