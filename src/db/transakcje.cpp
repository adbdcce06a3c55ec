#include "USLVDBEr.h"
#include "silniki.h"
#include "zapytanie.h"

void TSLVBazaDanych::StartTransakcji()
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (GetCzyWTransakcji())
        throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);

    WykonajBezOchrony(Silnik().przedTransakcja);
    WykonajBezOchrony(Silnik().otwarcieTransakcji);
    FLinkGlowny->StartTransaction();

    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    ++FLicznikTransakcji;
    FTransakcjaWycofana = false;
}

void TSLVBazaDanych::KoniecTransakcji()
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (!GetCzyWTransakcji())
        throw ESLVDBError(bladBrakTransakcji, "", nullptr);

    FLinkGlowny->Commit();
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        --FLicznikTransakcji;
    }
    WykonajBezOchrony(Silnik().poTransakcji);
}

void TSLVBazaDanych::WycofTransakcji()
{
    try {
        if (!GetPolaczenieAktywne())
            return;
        if (GetCzyWTransakcji()) {
            FLinkGlowny->Rollback();
            const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
            FLicznikTransakcji = 0;
            FTransakcjaWycofana = true;
        }
        WykonajBezOchrony(Silnik().poTransakcji);
    } catch (const std::exception&) {    // the caller is already dealing with a failure
    }
}

bool TSLVBazaDanych::GetCzyWTransakcji() const { return FLinkGlowny->GetInTransaction(); }

void TSLVBazaDanych::WykonajBezOchrony(const char* sql)
{
    const TBezOchronyOdczytu bezOchrony(*this);
    if (sql)
        FLinkGlowny->ExecSQL(sql);
}

int TSLVBazaDanych::GenerujPMIdWTransakcji(bool& gotowe, int towId)
{
    gotowe = true;
    TZapytanie partie(*this, WstawDoSQL(Silnik().ostatniaPartia, {ToText(towId)}));
    return partie.GetEnd() ? 1 : std::max(1, partie.GetFields(0)->GetAsInteger() + 1);
}
