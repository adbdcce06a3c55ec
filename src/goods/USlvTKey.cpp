#include "USlvTKey.h"

#include <algorithm>

#include "tollib/TKMQuery.h"

namespace {

void Podaj(int* gdzie, int wartosc)
{
    if (gdzie)
        *gdzie = wartosc;
}

}    // namespace

void TSLVBufTowIdxTowId::Clear()
{
    FWpisy.clear();
    FNowe.clear();
}

const TSLVBufTowIdxTowId::TWpis* TSLVBufTowIdxTowId::Znajdz(int towId) const
{
    const auto wpis =
        std::partition_point(FWpisy.begin(), FWpisy.end(), [&](const TWpis& w) { return w.TowId < towId; });
    return wpis != FWpisy.end() && wpis->TowId == towId ? &*wpis : nullptr;
}

void TSLVBufTowIdxTowId::Add(int towId, int wiersz)
{
    if (FNowe.empty() && (FWpisy.empty() || FWpisy.back().TowId < towId)) {
        FWpisy.push_back({towId, wiersz});
    } else if (const TWpis* const wpis = Znajdz(towId)) {
        FWpisy[static_cast<size_t>(wpis - FWpisy.data())].Wiersz = wiersz;
    } else {
        FNowe[towId] = wiersz;
        if (FNowe.size() > 1000 + FWpisy.size() / 8)
            Wpisy();
    }
}

bool TSLVBufTowIdxTowId::Contains(int towId, int* wiersz) const
{
    if (const TWpis* const wpis = Znajdz(towId)) {
        Podaj(wiersz, wpis->Wiersz);
        return true;
    }
    const auto nowy = FNowe.find(towId);
    if (nowy == FNowe.end())
        return false;
    Podaj(wiersz, nowy->second);
    return true;
}

const std::vector<TSLVBufTowIdxTowId::TWpis>& TSLVBufTowIdxTowId::Wpisy() const
{
    if (!FNowe.empty()) {
        const auto dotad = static_cast<std::ptrdiff_t>(FWpisy.size());
        for (const auto& [towId, wiersz] : FNowe)
            FWpisy.push_back({towId, wiersz});
        FNowe.clear();
        std::inplace_merge(FWpisy.begin(), FWpisy.begin() + dotad, FWpisy.end(),
                           [](const TWpis& a, const TWpis& b) { return a.TowId < b.TowId; });
    }
    return FWpisy;
}

void TSLVBufTowIdxTowId::GetByIdx(int i, int* towId, int* wiersz) const
{
    const auto miejsce = static_cast<size_t>(std::max(i, 0));
    const TWpis wpis = miejsce < Wpisy().size() ? FWpisy[miejsce] : TWpis{-1, -1};
    Podaj(towId, wpis.TowId);
    Podaj(wiersz, wpis.Wiersz);
}

void TSLVBufTowSmallIdx::Set(TMCustomDataSet* tabela, const AnsiString& pole)
{
    Clear();
    FWierszy = tabela->GetCount();
    if (FWierszy < 1)
        return;
    const TMField* const id = tabela->FieldByName(pole);
    for (int i = 0; i < FWierszy; i++) {
        tabela->SetPosition(i);
        FWpisy.push_back({id->GetAsInteger(), i});
    }
    const auto poId = [](const TWpis& a, const TWpis& b) { return a.Id < b.Id; };
    std::stable_sort(FWpisy.begin(), FWpisy.end(), poId);
    FWpisy.erase(std::unique(FWpisy.begin(), FWpisy.end(), [](auto& a, auto& b) { return a.Id == b.Id; }),
                 FWpisy.end());
}

bool TSLVBufTowSmallIdx::Find(int& wiersz, int id) const
{
    int miejsce = 0;
    const bool jest = FindIndex(miejsce, 0, static_cast<int>(FWpisy.size()) - 1, id);
    wiersz = jest ? FWpisy[static_cast<size_t>(miejsce)].Wiersz : -1;
    return jest;
}

bool TSLVBufTowSmallIdx::FindIndex(int& miejsce, int low, int high, int id) const
{
    if (low > high) {
        miejsce = static_cast<int>(FWpisy.size());
        return false;
    }
    const auto wpis = std::partition_point(FWpisy.begin() + low, FWpisy.begin() + high + 1,
                                           [&](const TWpis& w) { return w.Id < id; });
    miejsce = static_cast<int>(wpis - FWpisy.begin());
    return miejsce <= high && wpis->Id == id;
}

int* TSLVBufTowSmallIdx::CreateSortedList(int& ile) const
{
    ile = FWpisy.empty() ? 1 : FWierszy + 1;
    int* const lista = new int[static_cast<size_t>(ile)];
    std::fill_n(lista, ile, -1);
    for (const TWpis& wpis : FWpisy)
        lista[wpis.Wiersz + 1] = wpis.Id;
    return lista;
}

TSLVBufTowIdxTowId* TSLVBufTowIdxSklepIdTowId::FindIdxInRange(int& miejsce, int low, int high, int sklepId) const
{
    miejsce = 0;
    if (low > high)
        return nullptr;
    const auto sklep = std::partition_point(FSklepy.begin() + low, FSklepy.begin() + high + 1,
                                            [&](const auto& s) { return s->GetKlucz() < sklepId; });
    miejsce = static_cast<int>(sklep - FSklepy.begin());
    return miejsce <= high && (*sklep)->GetKlucz() == sklepId ? sklep->get() : nullptr;
}

TSLVBufTowIdxTowId* TSLVBufTowIdxSklepIdTowId::FindIdx(int sklepId, bool utworz)
{
    int miejsce = 0;
    TSLVBufTowIdxTowId* const sklep = FindIdxInRange(miejsce, 0, static_cast<int>(FSklepy.size()) - 1, sklepId);
    if (sklep || !utworz)
        return sklep;
    return FSklepy.insert(FSklepy.begin() + miejsce, std::make_unique<TSLVBufTowIdxTowId>(sklepId))->get();
}

void TSLVBufTowIdxSklepIdTowId::Add(int sklepId, int towId, int wiersz) { FindIdx(sklepId, true)->Add(towId, wiersz); }

bool TSLVBufTowIdxSklepIdTowId::Contains(int sklepId, int towId, int* wiersz) const
{
    int miejsce = 0;
    const TSLVBufTowIdxTowId* const sklep = FindIdxInRange(miejsce, 0, static_cast<int>(FSklepy.size()) - 1, sklepId);
    return sklep && sklep->Contains(towId, wiersz);
}

int TSLVBufTowIdxSklepIdTowId::GetCount() const
{
    int ile = 0;
    for (const auto& sklep : FSklepy)
        ile += sklep->GetCount();
    return ile;
}

void TSLVBufTowIdxSklepIdTowId::GetByIdx(int i, int* sklepId, int* towId, int* wiersz) const
{
    i = std::max(i, 0);
    for (const auto& sklep : FSklepy) {
        if (i < sklep->GetCount()) {
            Podaj(sklepId, sklep->GetKlucz());
            sklep->GetByIdx(i, towId, wiersz);
            return;
        }
        i -= sklep->GetCount();
    }
    for (int* const wynik : {sklepId, towId, wiersz})
        Podaj(wynik, -1);
}
