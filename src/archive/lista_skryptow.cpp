#include "USLVDB.h"
#include "USlvArch.h"
#include "linia_skryptu.h"
#include "rtl/Exceptions.h"
#include "rtl/Files.h"

namespace {

// Of the last line that gives one; empty when there is none.
AnsiString OpisSkryptu(const AnsiString& sciezka)
{
    AnsiString opis, linia;
    TMFile plik;
    plik.SetReadOnly(true);
    plik.SetPath(sciezka);
    try {
        plik.Open();
        TStringList parametry;
        while (CzytajLinieSkryptu(plik, linia))
            if (TSLVSkrypt::ParsujLinie(&parametry, linia) == lsOpis && parametry.GetCount() > 0)
                opis = Trim(parametry[0]);
    } catch (const Exception&) {
        // Unreadable to this person: what was read counts.
    }
    return opis;
}

}    // namespace

int TSLVSkrypt::DostepnePliki(TStrings* sciezki, TStrings* opisy)
{
    sciezki->Clear();
    opisy->Clear();
    const AnsiString katalog = TSLVBazaDanych::WczytajSciezkeDoBinariow();
    if (Trim(katalog).IsEmpty())    // else the current folder's would be offered
        return 0;
    TStringList pliki;
    Files::Find(katalog + "*.arh", pliki);
    for (const AnsiString& plik : pliki)
        if (const AnsiString opis = OpisSkryptu(plik); !opis.IsEmpty()) {
            sciezki->Add(plik);
            opisy->Add(opis);
        }
    return sciezki->GetCount();
}
