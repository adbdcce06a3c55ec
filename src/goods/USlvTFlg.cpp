#include "USlvTFlg.h"

#include <limits>

#include "USLVDBEr.h"
#include "postep_ladowania.h"
#include "silniki.h"
#include "tollib/TMUpdatableQuery.h"
#include "tollib/TdtTools.h"
#include "zapytanie.h"

namespace {

constexpr std::pair<const char*, TMFieldType> pola[] = {
    {"SklepId", ftInteger},         {"TowId", ftInteger},
    {"BlokDostawcow", ftInteger},   {"BlokCenyZak", ftInteger},
    {"BlokCenSp", ftInteger},       {"BlokZmian", ftInteger},
    {"NarzCenaZak", ftExtended},    {"NarzCenaDet", ftExtended},
    {"NarzCenaHurt", ftExtended},   {"NarzCenaNoc", ftExtended},
    {"NarzCenaDod", ftExtended},    {"NarzCenaOtwarta", ftInteger},
    {"MinNarzDostawca", ftInteger}, {"IluNarzDostawcow", ftInteger},
    {"StareCeny", ftText},
};

void UtworzPolaFlag(TMUpdatableQuery& zapytanie)
{
    for (const auto& [nazwa, typ] : pola) {
        TMField* const pole = zapytanie.GetFields().Add();
        pole->SetName(nazwa);
        pole->SetType(typ);
    }
}

std::pair<int, int> SklepITowar(const TMUpdatableQuery& flagi)
{
    return {flagi.FieldByName("SklepId")->GetAsInteger(), flagi.FieldByName("TowId")->GetAsInteger()};
}

// The rows that wait in the query.
void PrzyjmijZmiany(TMUpdatableQuery& zapytanie, TSLVBufTowIdxSklepIdTowId& idx)
{
    zapytanie.OnProgress = [&](TMUpdatableQuery* flagi, int, int, int, int& pozycja) {
        const auto [sklepId, towId] = SklepITowar(*flagi);
        idx.Contains(sklepId, towId, &pozycja);
    };
    zapytanie.OnAfterChange = [&](TMUpdatableQuery* flagi, int, int pozycja) {
        const auto [sklepId, towId] = SklepITowar(*flagi);
        idx.Add(sklepId, towId, pozycja);
    };
    zapytanie.MoveUpdates(0);
}

}    // namespace

TSLVBuforFlagTowarow::TSLVBuforFlagTowarow(TSLVBazaDanych* baza)
    : FUQFlagi(std::make_unique<TMUpdatableQuery>()), FBazaDanych(baza), FOdswiezanie(*baza)
{
    UtworzPolaFlag(*FUQFlagi);
    baza->PowiazQuery(FUQFlagi.get());
}

TSLVBuforFlagTowarow::~TSLVBuforFlagTowarow() = default;

AnsiString TSLVBuforFlagTowarow::TekstSQLFlag(TJakiTekstSQLFlag jaki, int sklepId, int towId) const
{
    if (jaki == sqlZmienioneFlagi)
        return SelectFlag("where SF.Zmiana >= " + TdtTools(FOdswiezanie.GetOd()).ToDBField(10) +
                          "\norder by SF.Zmiana");
    return SelectFlag((jaki == sqlJedneFlagi
                           ? "where SF.SklepId = " + ToText(sklepId) + " and SF.TowId = " + ToText(towId) + "\n"
                           : "") +
                      "order by SF.SklepId, SF.TowId");
}

// Old prices belong to the shop whose number stands in Typ as a text. Other texts there are no shop's.
AnsiString TSLVBuforFlagTowarow::SelectFlag(const AnsiString& ktore, int najwyzej) const
{
    const AnsiString sklep = WstawDoSQL(FBazaDanych->Silnik().liczbaNaTekst, {"SF.SklepId", "varchar(40)"});
    const AnsiString sql = WstawDoSQL(R"(select {0}SF.*,
 (select min(KontrId) from SklepNarzDost where SklepId = SF.SklepId and TowId = SF.TowId) as MinNarzDostawca,
 (select count(*) from SklepNarzDost where SklepId = SF.SklepId and TowId = SF.TowId) as IluNarzDostawcow,
 (select Sciezka from Zasob where Id = SF.TowId and Typ = {1}
  and Tabela = 1023) as StareCeny
from SklepFlagi SF
{2})",
                                      {najwyzej < 0 ? "" : "top " + ToText(najwyzej) + " ", sklep, ktore});
    return Replace(sql, "\n", "\r\n");
}

void TSLVBuforFlagTowarow::WczytajWszystko(const TSLVPostep& postep, void* dane)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    FOdswiezanie.Laduj([&] { WczytajCalosc({"SlvDB_USlvTFlg", postep, dane}); });
}

void TSLVBuforFlagTowarow::WczytajZmiany(const TSLVPostep& postep, void* dane)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    if (FUQFlagi->GetActive() && FOdswiezanie.CzyCzeka())
        return;
    FOdswiezanie.Laduj([&] {
        const TPostepLadowania p("SlvDB_USlvTFlg", postep, dane);
        FOdswiezanie.CzyCzytacWszystko() || !FUQFlagi->GetActive() ? WczytajCalosc(p) : WczytajNowsze(p);
    });
}

void TSLVBuforFlagTowarow::WczytajCalosc(const TPostepLadowania& postep)
{
    TMUpdatableQuery nowe;
    TSLVBufTowIdxSklepIdTowId idx;
    FOdswiezanie.Calosc([&] {
        postep.Pokaz(postep.Tekst("FFnProgrFProgres", "Wczytywanie flag..."));
        UtworzPolaFlag(nowe);
        FBazaDanych->PowiazQuery(&nowe);
        WczytajCzesciami(nowe, idx,
                         [&](int ile) { postep.Pokaz(postep.Tekst("str", "Wczytywanie flag:") + ToText(ile)); });
    });
    FUQFlagi->TakeRows(nowe);
    FIdx = std::move(idx);
    FDostawcy.clear();
}

// In parts, as the goods: behind the last pair that came there is first the rest of its shop, then the other shops.
// Servers find either by the key.
void TSLVBuforFlagTowarow::WczytajCzesciami(TMUpdatableQuery& flagi, TSLVBufTowIdxSklepIdTowId& idx,
                                            const std::function<void(int ile)>& postep) const
{
    constexpr int czesc = 5000;
    std::pair ostatnie(std::numeric_limits<int>::min(), 0);
    for (bool resztaSklepu = false, koniec = false; !koniec;) {
        postep(flagi.GetCount());
        const auto [sklepId, towId] = ostatnie;
        flagi.SetSQL(
            SelectFlag((resztaSklepu ? "where SF.SklepId = " + ToText(sklepId) + " and SF.TowId > " + ToText(towId)
                                     : "where SF.SklepId > " + ToText(sklepId)) +
                           "\norder by SF.SklepId, SF.TowId",
                       czesc));
        flagi.GetActive() ? flagi.OpenUpdates() : flagi.Open();
        const int przedtem = flagi.GetCount();
        PrzyjmijZmiany(flagi, idx);
        const bool pelna = flagi.GetCount() - przedtem == czesc;
        if (flagi.GetCount() > przedtem)
            ostatnie = SklepITowar(flagi);
        koniec = !pelna && !resztaSklepu;
        resztaSklepu = pelna;
    }
}

void TSLVBuforFlagTowarow::WczytajNowsze(const TPostepLadowania& postep)
{
    const auto czytaj = [&] {
        postep.Pokaz(postep.Tekst("FFnProgrFProgres_00001", "Wczytywanie zmienionych towarów..."));
        FOdswiezanie.CofnijDoSpoznionych(
            {"SklepFlagi", "SklepId, TowId",
             "BlokDostawcow, BlokCenyZak, BlokCenSp, BlokZmian, NarzCenaZak, NarzCenaDet, NarzCenaHurt, NarzCenaNoc, "
             "NarzCenaDod, NarzCenaOtwarta"},
            *FUQFlagi, [&](const TMRows& wiersze, size_t i) {
                return UstawSieNaFlagach(wiersze[0].AsInteger(i), wiersze[1].AsInteger(i));
            });
        FUQFlagi->SetSQL(TekstSQLFlag(sqlZmienioneFlagi, -1, -1));
        FUQFlagi->OpenUpdates();
        const int ile = static_cast<int>(RowCount(*FUQFlagi->GetIncoming()));
        postep.Wiersze(
            ile, [&](const AnsiString& n) { return postep.Tekst("str_00001", "Wczytywanie zmienionych flag: ") + n; });
        postep.Wiersze(
            ile,
            [&](const AnsiString& n) {
                return postep.Tekst("str_00002", "Aktualizacja danych dla flag: ") + n +
                       postep.Tekst("str_00003", " z ") + ToText(ile);
            },
            true);
    };
    FOdswiezanie.Nowsze(czytaj, [&] {
        PrzyjmijZmiany(*FUQFlagi, FIdx);
        FDostawcy.clear();
    });
}

bool TSLVBuforFlagTowarow::UstawSieNaPozycji(int i)
{
    FUQFlagi->SetPosition(i);
    return i >= 0 && FUQFlagi->GetPosition() == i;
}

bool TSLVBuforFlagTowarow::UstawSieNaFlagach(int sklepId, int towId)
{
    int pozycja = -1;
    return FIdx.Contains(sklepId, towId, &pozycja) && UstawSieNaPozycji(pozycja);
}

bool TSLVBuforFlagTowarow::ZablokujNaFlagach(int sklepId, int towId, bool czytaj)
{
    FSekcjaKrytyczna.Enter();
    try {
        bool jest = UstawSieNaFlagach(sklepId, towId);
        if (!jest && czytaj) {
            if (!FUQFlagi->GetActive() || FOdswiezanie.CzyTrwa())
                throw ESLVDBError(bladOdczytuFlag, "", nullptr);
            FUQFlagi->SetSQL(TekstSQLFlag(sqlJedneFlagi, sklepId, towId));
            FUQFlagi->OpenUpdates();
            PrzyjmijZmiany(*FUQFlagi, FIdx);
            jest = UstawSieNaFlagach(sklepId, towId);
            if (!jest)
                throw ESLVDBError(bladOdczytuFlag, "", nullptr);
        }
        if (!jest)
            FSekcjaKrytyczna.Leave();
        return jest;
    } catch (...) {
        FSekcjaKrytyczna.Leave();
        throw;
    }
}

bool TSLVBuforFlagTowarow::ZablokujNaKolejnychFlagach(int i, int& sklepId, int& towId)
{
    FSekcjaKrytyczna.Enter();
    std::tie(sklepId, towId) = UstawSieNaPozycji(i) ? SklepITowar(*FUQFlagi) : std::pair(-1, -1);
    if (sklepId >= 0 && towId >= 0)
        return true;
    FSekcjaKrytyczna.Leave();
    return false;
}

int TSLVBuforFlagTowarow::PobierzDanePierwszegoDostawcyWBlokadzie(AnsiString& nazwa, AnsiString& nip)
{
    nazwa = nip = "";
    const TMField* const dostawca = FUQFlagi->FieldByName("MinNarzDostawca");
    const int kontrId = dostawca->GetIsNull() ? -1 : dostawca->GetAsInteger();
    if (kontrId < 0)
        return -1;
    auto znany = FDostawcy.find(kontrId);
    if (znany == FDostawcy.end()) {
        const TZapytanie dane(*FBazaDanych, "select Nazwa, NIP from Kontrahent where KontrId = {0}", {kontrId});
        const auto pole = [&](const char* p) {
            return dane.GetEnd() ? "???" : Trim(dane.FieldByName(p)->GetAsString());
        };
        znany = FDostawcy.emplace(kontrId, TDostawca{pole("Nazwa"), pole("NIP")}).first;
    }
    nazwa = znany->second.Nazwa;
    nip = znany->second.NIP;
    return kontrId;
}
