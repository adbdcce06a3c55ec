#pragma once
#include <memory>
#include <unordered_map>

#include "USlvTBuf.h"
#include "USlvTKey.h"

// What the head office lays down for the goods of each shop: locks, imposed prices and suppliers. It is used as the
// goods buffer is, and its statements run on the same link; see there.
//
//     if (flagi.ZablokujNaFlagach(sklepId, towId, true)) {
//         cena = flagi.FUQFlagi->FieldByName("NarzCenaDet")->GetAsFloat();
//         flagi.Odblokuj();
//     }
class TSLVBuforFlagTowarow : public TObject {
    RTL_CLASS(TSLVBuforFlagTowarow, TObject)
    explicit TSLVBuforFlagTowarow(TSLVBazaDanych* baza);    // connected; outlives the buffer
    ~TSLVBuforFlagTowarow() override;

    void WczytajWszystko(const TSLVPostep& postep, void* dane);
    void WczytajZmiany(const TSLVPostep& postep, void* dane);    // everything, the first time

    // True: locked on these flags; then call Odblokuj, once. Flags that are not held are read when "czytaj", and 1028
    // is raised when there are none.
    bool ZablokujNaFlagach(int sklepId, int towId, bool czytaj);
    bool ZablokujNaKolejnychFlagach(int i, int& sklepId, int& towId);    // from 0; false and -1 past the end
    void Odblokuj() { FSekcjaKrytyczna.Leave(); }

    // The current flags by field name: SklepId, TowId, BlokDostawcow, BlokCenyZak, BlokCenSp, BlokZmian, NarzCenaZak,
    // NarzCenaDet, NarzCenaHurt, NarzCenaNoc, NarzCenaDod, NarzCenaOtwarta, MinNarzDostawca, IluNarzDostawcow,
    // StareCeny.
    const std::unique_ptr<TMUpdatableQuery> FUQFlagi;
    // The imposed supplier with the lowest id, "???" when he is gone; -1: none.
    int PobierzDanePierwszegoDostawcyWBlokadzie(AnsiString& nazwa, AnsiString& nip);
    bool UstawSieNaPozycji(int i);    // these two within the lock
    bool UstawSieNaFlagach(int sklepId, int towId);

    enum TJakiTekstSQLFlag { sqlWszystkieFlagi = 0, sqlZmienioneFlagi = 1, sqlJedneFlagi = 3 };
    AnsiString TekstSQLFlag(TJakiTekstSQLFlag jaki, int sklepId, int towId) const;
    void UstalCzasAktualizacji() { FOdswiezanie.UstalCzas(); }
    void PrzywrocPoprzedniCzasAktualizacji() { FOdswiezanie.PrzywrocCzas(); }

private:
    struct TDostawca {
        AnsiString Nazwa, NIP;
    };
    void WczytajCalosc(const TPostepLadowania& postep);
    void WczytajNowsze(const TPostepLadowania& postep);
    void WczytajCzesciami(TMUpdatableQuery& flagi, TSLVBufTowIdxSklepIdTowId& idx,
                          const std::function<void(int ile)>& postep) const;
    AnsiString SelectFlag(const AnsiString& ktore, int najwyzej = -1) const;

    TCriticalSection FSekcjaKrytyczna;
    TSLVBazaDanych* const FBazaDanych;
    TOdswiezanie FOdswiezanie;
    TSLVBufTowIdxSklepIdTowId FIdx;
    std::unordered_map<int, TDostawca> FDostawcy;    // asked for since the last load
};
