#pragma once
#include <array>
#include <memory>
#include <optional>
#include <unordered_map>

#include "USlvTKey.h"
#include "tollib/TKMQuery.h"
#include "towary.h"

class TSLVBazaDanych;

inline namespace slvdb {

constexpr int slownikow = 5;

// The tables that give names to ids of goods, and what their categories say of the goods' parameters.
class TSlownikiTowarow {
public:
    TSlownikiTowarow();
    // Five short statements, and one more when there are parameters. What is below 0 is no parameter.
    void Wczytaj(TSLVBazaDanych& baza, const std::array<int, 5>& parametry);
    void Przejmij(TSlownikiTowarow& nowe);    // all at once; programs keep the fields of their queries

    TKMQuery* Zapytanie(TSlownikTowaru slownik) const { return FSlowniki[slownik].Zapytanie.get(); }
    static TPoleTowaru Pole(TSlownikTowaru slownik);    // of a goods, with the id
    // Without an entry the query stands on no row, and its fields read null.
    bool UstawSie(TSlownikTowaru slownik, std::optional<int> id) const;
    // Where the value of that column of the query stands; null without an entry.
    const TMColumn* Znajdz(TSlownikTowaru slownik, std::optional<int> id, const char* kolumna, size_t& wiersz) const;
    std::optional<std::string_view> Nazwa(TSlownikTowaru slownik, std::optional<int> id) const;
    int Miejsce(TSlownikTowaru slownik, int id) const;    // among the names; -1 for an unknown id
    bool CzyTaSamaKolejnosc(TSlownikTowaru slownik, const TSlownikiTowarow& inne) const;

    // Null: the category has no such parameter. Else its usual value, if there is one.
    const std::optional<int>* WartoscKategorii(int katId, int parId) const;
    bool CzyTeSameWartosci(const TSlownikiTowarow& inne) const { return FWartosciKategorii == inne.FWartosciKategorii; }

private:
    struct TSlownik {
        std::unique_ptr<TKMQuery> Zapytanie = std::make_unique<TKMQuery>();
        TSLVBufTowSmallIdx Wiersze;
        std::unordered_map<int, int> Miejsca;    // by id
    };

    std::array<TSlownik, slownikow> FSlowniki;
    std::unordered_map<int64_t, std::optional<int>> FWartosciKategorii;
};

}    // namespace slvdb
