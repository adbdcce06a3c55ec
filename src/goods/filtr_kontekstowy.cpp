/*
 * Keeps the searches a user adds to a goods list, copies them and turns them into SQL, and also
 * keeps numbers for single goods. Each filter has a text half and a number half, and Typ tells
 * which one works. The static methods walk a TList of raw pointers by index until KolejnyFiltr
 * returns null.
 */
#include "filtr_kontekstowy.h"

#include <memory>

bool TSLVFiltrKontekstowy::CzyJestCos() const
{
    switch (Typ) {
    case filtrTekstu:
        return PolaTekstowe.GetIleWybranych() > 0 && FiltrowanieTekstu.IleTekstow() > 0;
    case filtrLiczb:
        return PolaLiczbowe.GetIleWybranych() > 0 && FiltrowanieLiczb.CzyJestWarunek();
    }
    // Reached with a Typ that is neither of the two; such a filter counts as empty.
    return false;
}

AnsiString TSLVFiltrKontekstowy::SkrotUstawien() const
{
    if (!CzyJestCos())
        return "";
    return Typ == filtrTekstu ? FiltrowanieTekstu.Sekwencja : FiltrowanieLiczb.SkrotUstawien();
}

void TSLVFiltrKontekstowy::SkopiujDaneZ(const TSLVPolaFiltrowane* polaTekstowe, const TSLVPolaFiltrowane* polaLiczbowe,
                                        const TSLVFiltrKontekstowy* wzor)
{
    // Typ and both conditions keep their present values here; only the fields are replaced.
    if (!wzor) {
        PolaTekstowe.Kopiuj(polaTekstowe, nullptr);
        PolaLiczbowe.Kopiuj(polaLiczbowe, nullptr);
        return;
    }
    Typ = wzor->Typ;
    // Both halves are copied whichever one works, so switching Typ later finds the other half
    // filled as well.
    PolaTekstowe.Kopiuj(polaTekstowe ? polaTekstowe : &wzor->PolaTekstowe, &wzor->PolaTekstowe);
    PolaLiczbowe.Kopiuj(polaLiczbowe ? polaLiczbowe : &wzor->PolaLiczbowe, &wzor->PolaLiczbowe);
    FiltrowanieTekstu.UstawSekwencje(wzor->FiltrowanieTekstu.Sekwencja, false);
    FiltrowanieLiczb.SkopiujZ(wzor->FiltrowanieLiczb);
}

TSLVFiltrKontekstowy* TSLVFiltrKontekstowy::KolejnyFiltr(const TList* lista, int i)
{
    // A null also ends the callers' loops, so a null pointer within the list would hide the
    // filters behind it.
    return i < 0 || i >= lista->GetCount() ? nullptr : static_cast<TSLVFiltrKontekstowy*>((*lista)[i]);
}

TSLVFiltrKontekstowy* TSLVFiltrKontekstowy::DodajFiltr(TList* lista, const TSLVPolaFiltrowane* polaTekstowe,
                                                       const TSLVPolaFiltrowane* polaLiczbowe,
                                                       const TSLVFiltrKontekstowy* wzor)
{
    auto filtr = std::make_unique<TSLVFiltrKontekstowy>();
    filtr->SkopiujDaneZ(polaTekstowe, polaLiczbowe, wzor);
    // Until the list has the pointer, the unique_ptr owns the filter and frees it if something
    // throws. The caller gets a pointer to use, not to delete.
    lista->Add(filtr.get());
    return filtr.release();
}

void TSLVFiltrKontekstowy::UsunFiltr(TList* lista, int i)
{
    // Takes the filter over and frees it at the end of the method, after its entry has left the
    // list. Outside the list it is null and nothing happens.
    const std::unique_ptr<TSLVFiltrKontekstowy> filtr(KolejnyFiltr(lista, i));
    if (i >= 0 && i < lista->GetCount())
        lista->Delete(i);
}

void TSLVFiltrKontekstowy::WyczyscFiltry(TList* lista)
{
    while (lista->GetCount() > 0)
        UsunFiltr(lista, lista->GetCount() - 1);
}

bool TSLVFiltrKontekstowy::CzyJestFiltrowaniePoTakimPolu(const TList* lista, const AnsiString& nazwa)
{
    for (int i = 0; const TSLVFiltrKontekstowy* filtr = KolejnyFiltr(lista, i); i++)
        if (filtr->CzyJestCos() && filtr->Pola().CzyTakiePoleJestWybrane(nazwa))
            return true;
    return false;
}

int TSLVFiltrKontekstowy::DodajWarunkiSQL(const TList* lista, AnsiString& tekstSQL, bool pierwszy,
                                          const TSLVPoprawWarunekPola& popraw, int param1, int param2)
{
    int ile = 0;
    for (int i = 0; const TSLVFiltrKontekstowy* filtr = KolejnyFiltr(lista, i); i++) {
        if (!filtr->CzyJestCos())
            continue;
        AnsiString warunek;
        if (filtr->Typ == filtrTekstu)
            filtr->FiltrowanieTekstu.CzyDodacWarunekSQLDlaWybranychPol(warunek, &filtr->PolaTekstowe, popraw, param1,
                                                                       param2);
        else
            filtr->FiltrowanieLiczb.CzyDodacWarunekSQLDlaWybranychPol(warunek, &filtr->PolaLiczbowe, popraw, param1,
                                                                      param2);
        // Skipped filters don't count, so "where" goes to the first one that has a condition. Two
        // of them, with pierwszy set, give a "where" line and an "and" line, and 2 is returned.
        tekstSQL += (pierwszy && ile == 0 ? "where " : "and   ") + warunek + "\r\n";
        ile++;
    }
    return ile;
}

bool TSLVDodWartosciWynikuListyTowarow::Znajdz(int towId, extended* wartosc) const
{
    const auto znaleziona = FWartosci.find(towId);
    if (znaleziona == FWartosci.end())
        return false;
    if (wartosc)
        *wartosc = znaleziona->second;
    return true;
}

void TSLVDodWartosciWynikuListyTowarow::DodajLubNadpisz(int towId, bool nadpisz, extended wartosc)
{
    // With 2 stored for a goods, adding 3 leaves 2 unless nadpisz is set.
    if (nadpisz)
        FWartosci.insert_or_assign(towId, wartosc);
    else
        FWartosci.try_emplace(towId, wartosc);
}
