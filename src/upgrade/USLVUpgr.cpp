#include "USLVUpgr.h"

#include <utility>

#include "USLVDBEr.h"
#include "rtl/Dates.h"
#include "tollib/TMConfig.h"
#include "tollib/TdtTools.h"
#include "tollib/TxTools.h"
#include "wylaczny_upgrade.h"

namespace {

constexpr const char* grupa = "Upgrade";

int Liczba(const TMConfig& zapisane, const char* nazwa) { return ToInt(zapisane.GetValue(nazwa), 0); }

TWersjeUpgradeDanych OdczytajWersje(TSLVBazaDanych& baza)
{
    TMConfig zapisane;
    baza.WczytajKonfiguracje(&zapisane, grupa, false);
    TxTools program(baza.FWersjaProgramu);
    return {.PoprzWersja = Liczba(zapisane, "WersjaProgramu"),
            .NowaWersja = ToInt(program.SelectWord(2, '.'), 0),
            .PoprzPreWersja = Liczba(zapisane, "PreWersjaProgramu"),
            .NowaPreWersja = ToInt(program.SelectWord(3, '.'), 0)};
}

void ZapiszWersje(TSLVBazaDanych& baza, const TWersjeUpgradeDanych& wersje)
{
    const std::pair<const char*, AnsiString> wartosci[] = {
        {"WersjaProgramu", ToText(wersje.NowaWersja)},       {"PoprzWersjaProgramu", ToText(wersje.PoprzWersja)},
        {"PreWersjaProgramu", ToText(wersje.NowaPreWersja)}, {"PoprzPreWersjaProgramu", ToText(wersje.PoprzPreWersja)},
        {"Wykonano", TdtTools(Now()).ToString(13)},
    };
    TMConfig zapisywane;
    for (const auto& [nazwa, wartosc] : wartosci)
        zapisywane.Param(nazwa).SetValue(wartosc);
    baza.ZapiszKonfiguracje(&zapisywane, grupa);
}

void PrzeprowadzWTransakcji(TSLVBazaDanych& baza, TWylacznyUpgrade& wylacznosc)
{
    // Others are at work meanwhile: no stricter isolation. Older programs keep each other out by these rows, which are
    // always there.
    const auto transakcja = wylacznosc.RozpocznijTransakcje("update Struktura_7_3 set ModId = ModId");
    const TWersjeUpgradeDanych wersje = OdczytajWersje(baza);
    if (wersje.CzyNowsza()) {    // else another program was first
        UpgradeDanych(baza, wersje);
        ZapiszWersje(baza, wersje);
    }
    transakcja->Koniec();
}

}    // namespace

bool TWersjeUpgradeDanych::CzyNowsza() const
{
    return std::pair(NowaWersja, NowaPreWersja) > std::pair(PoprzWersja, PoprzPreWersja);
}

bool slvdb::PrzeprowadzUpgradeDanych(TSLVBazaDanych& baza)
{
    if (!OdczytajWersje(baza).CzyNowsza())
        return false;

    TWylacznyUpgrade wylacznosc(baza);
    wylacznosc.Wykonaj([&] { wylacznosc.Powtarzaj([&] { PrzeprowadzWTransakcji(baza, wylacznosc); }); });
    return true;
}
