#pragma once
#include "USlvTIdx.h"
#include "USlvTKod.h"
#include "slowniki_towarow.h"
#include "tollib/TMUpdatableQuery.h"

inline namespace slvdb {

// All that the buffer holds. A full load fills a second one, whose contents then take the place of the first: until
// then, and when the load fails, lists show the goods held before.
class TPamiecTowarow : public TTowary {
public:
    TPamiecTowarow();
    int MiejsceWSlowniku(TSlownikTowaru slownik, size_t wiersz) const override;
    std::optional<int> WartoscParametru(int kolumna, size_t wiersz) const override;

    void Przejmij(TPamiecTowarow& nowe);
    void PrzejmijSlowniki(TSlownikiTowarow& nowe);
    void PrzyjmijZmiany(bool tylkoNowe = false);    // that wait in the query

    std::optional<int> Liczba(TPoleTowaru pole, size_t wiersz) const    // nothing for null
    {
        const TMColumn& kolumna = (*this)[pole];
        return kolumna.IsNull(wiersz) ? std::nullopt : std::optional(static_cast<int>(kolumna.GetInteger(wiersz)));
    }
    bool CzySaWiersze() const { return FKolumny; }

    const std::unique_ptr<TMUpdatableQuery> Zapytanie = std::make_unique<TMUpdatableQuery>();
    TSLVBufTowIdxTowId Idx;    // to positions of the query
    TSLVBufTowIdxKodDod Kody;
    TSlownikiTowarow Slowniki;
    TPorzadkiTowarow Porzadki;
    std::array<int, 5> Parametry{-1, -1, -1, -1, -1};    // whose values the columns hold
};

// Is the goods a novelty on that day? Nothing when it doesn't say since when, or for how long.
std::optional<bool> CzyNowosc(const TTowary& towary, size_t wiersz, TDateTime dzien);

}    // namespace slvdb
