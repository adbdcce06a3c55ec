#pragma once
#include "USlvTBuf.h"
#include "tollib/TMLgTools.h"

inline namespace slvdb {

// Tells a program how a load goes on, in the texts of one source. Nothing happens without its closure.
class TPostepLadowania {
public:
    TPostepLadowania(const char* sekcja, const TSLVPostep& postep, void* dane)
        : FSekcja(sekcja), FPostep(postep), FDane(dane)
    {
    }
    AnsiString Tekst(const char* klucz, const char* domyslny) const
    {
        return TMLgTools::GetString(FSekcja, klucz, 0, domyslny);
    }
    void Pokaz(const AnsiString& tekst, int procent = -1) const
    {
        if (FPostep)
            FPostep(FDane, procent, tekst);
    }
    // Every 500 rows, from 0.
    template <class TOpis>
    void Wiersze(int ile, const TOpis& opis, bool procenty = false) const
    {
        for (int i = 0; FPostep && i < ile; i += 500)
            Pokaz(opis(ToText(i)), procenty ? static_cast<int>(i * 100LL / ile) : -1);
    }

private:
    const char* FSekcja;
    const TSLVPostep& FPostep;
    void* FDane;
};

}    // namespace slvdb
