#include "USlvTKod.h"

#include <climits>
#include <cstddef>

#include "tollib/TxfTools.h"

void TSLVBufTowIdxKodDod::Clear() { *this = {}; }

void TSLVBufTowIdxKodDod::AddCode(int towId, const AnsiString& kod)
{
    const std::string nowy = kod.Bytes().c_str();    // no code holds a 0
    if (nowy.empty())
        return;
    const size_t i = Znajdz(towId);
    if (i == FTowary.size() || FTowary[i].TowId != towId) {
        FTowary.insert(FTowary.begin() + static_cast<std::ptrdiff_t>(i),
                       {towId, static_cast<uint32_t>(FTeksty.size())});
        FTeksty += '\0';
    }
    bool jest;
    TTowar& towar = FTowary[i];
    size_t miejsce = MiejsceKodu(towar.Kody, kod, jest);
    if (jest)
        return;
    if (const size_t koniec = KoniecKodow(towar.Kody) + 1; koniec != FTeksty.size()) {    // only the last list can grow
        miejsce += FTeksty.size() - towar.Kody;
        FMartwe += koniec - towar.Kody;
        const std::string kody = FTeksty.substr(towar.Kody, koniec - towar.Kody);
        towar.Kody = static_cast<uint32_t>(FTeksty.size());
        FTeksty += kody;
    }
    FTeksty.insert(miejsce, nowy.c_str(), nowy.size() + 1);
    UsunMartwe();
}

void TSLVBufTowIdxKodDod::RemoveCodes(int towId)
{
    const size_t i = Znajdz(towId);
    if (i == FTowary.size() || FTowary[i].TowId != towId)
        return;
    const size_t koniec = KoniecKodow(FTowary[i].Kody);
    FMartwe += koniec - FTowary[i].Kody;
    FTowary[i].Kody = static_cast<uint32_t>(koniec);
    UsunMartwe();
}

bool TSLVBufTowIdxKodDod::FindNextCode(int towId, AnsiString& kod) const
{
    const size_t i = Znajdz(towId);
    if (i == FTowary.size() || FTowary[i].TowId != towId)
        return false;
    bool jest;
    size_t miejsce = MiejsceKodu(FTowary[i].Kody, kod, jest);
    if (jest)
        miejsce = FTeksty.find('\0', miejsce) + 1;
    if (!FTeksty[miejsce])
        return false;
    kod = Kod(miejsce);
    return true;
}

size_t TSLVBufTowIdxKodDod::Znajdz(int towId, size_t okolica) const
{
    size_t od = okolica < FTowary.size() && FTowary[okolica].TowId <= towId ? okolica : 0, krok = 1;
    while (od + krok < FTowary.size() && FTowary[od + krok].TowId <= towId) {
        od += krok;
        krok *= 2;
    }
    const auto poczatek = FTowary.begin();
    return static_cast<size_t>(
        std::lower_bound(poczatek + static_cast<std::ptrdiff_t>(od),
                         poczatek + static_cast<std::ptrdiff_t>(std::min(od + krok, FTowary.size())), towId,
                         [](const TTowar& towar, int id) { return towar.TowId < id; }) -
        poczatek);
}

size_t TSLVBufTowIdxKodDod::KoniecKodow(size_t kody) const
{
    while (FTeksty[kody])
        kody = FTeksty.find('\0', kody) + 1;
    return kody;
}

size_t TSLVBufTowIdxKodDod::MiejsceKodu(size_t kody, const AnsiString& kod, bool& jest) const
{
    for (jest = false; FTeksty[kody]; kody = FTeksty.find('\0', kody) + 1)
        if (const int roznica = AnsiCompareText(Kod(kody), kod); roznica >= 0) {
            jest = roznica == 0;
            break;
        }
    return kody;
}

void TSLVBufTowIdxKodDod::UsunMartwe()
{
    if (FMartwe <= FTeksty.size() / 2)
        return;
    std::string zywe;
    zywe.reserve(FTeksty.size() - FMartwe);
    for (TTowar& towar : FTowary) {
        const size_t od = towar.Kody;
        towar.Kody = static_cast<uint32_t>(zywe.size());
        zywe.append(FTeksty, od, KoniecKodow(od) + 1 - od);
    }
    FTeksty = std::move(zywe);
    FMartwe = 0;
}

int slvdb::ZakodujStanMagCentrDoParam(double stan)
{
    return static_cast<int>(std::clamp<double>(TxfTools(100 * stan).Round(0), INT_MIN, INT_MAX));
}

double slvdb::OdkodujStanMagCentrZParam(int wartosc) { return wartosc / 100.0; }
