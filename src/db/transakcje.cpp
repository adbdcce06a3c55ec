#include "USLVDBEr.h"
#include "rtl/Program.h"
#include "silniki.h"
#include "zapytanie.h"

// A transaction that was lost with its connection counts as open until its thread takes it back: till then the new
// connection refuses all statements.

// Where this thread begins transactions of its own. One that never does, such as long work, may end the program's.
static thread_local const TSLVBazaDanych* wlasne = nullptr;

void TSLVBazaDanych::StartTransakcji()
{
    wlasne = this;
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    std::unique_lock kolejka(FLinkGlowny->InUse);    // else another thread begins one, or gets the isolation
    for (int i = 0; i < 50 && FLinkGlowny->GetInOthersTransaction(); i++) {    // a timer's is soon over
        kolejka.unlock();
        Pause(10);
        kolejka.lock();
    }
    if (GetCzyWTransakcji())
        throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);

    const TSilnik& silnik = Silnik();
    WykonajBezOchrony(silnik.przedTransakcja);
    WykonajBezOchrony(silnik.otwarcieTransakcji);
    try {
        FLinkGlowny->StartTransaction();
    } catch (const Exception&) {
        try {    // the engine's transaction is open already, and all later work would be lost in it
            WykonajBezOchrony(silnik.otwarcieTransakcji ? "rollback" : nullptr);
            WykonajBezOchrony(silnik.poTransakcji);
        } catch (const Exception&) {    // the first failure says why
        }
        throw;
    }

    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    ++FLicznikTransakcji;
    FTransakcjaWycofana = false;
}

void TSLVBazaDanych::KoniecTransakcji()
{
    GetPolaczenieAktywne();    // clears a dropped connection away
    const std::scoped_lock kolejka(FLinkGlowny->InUse);    // until the isolation is the everyday one again
    if (!FLinkGlowny->GetConnected()) {
        ZanotujWycofanie();
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    }
    if (!GetCzyWTransakcji())
        throw ESLVDBError(bladBrakTransakcji, "", nullptr);

    try {
        FLinkGlowny->Commit();
    } catch (const Exception&) {    // the link has rolled back
        ZanotujWycofanie();
        throw;
    }
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        --FLicznikTransakcji;
    }
    try {
        WykonajBezOchrony(Silnik().poTransakcji);
    } catch (const Exception&) {    // the work is stored; the next statement tells that the connection is gone
    }
    if (FZegarPoTransakcji)
        WewnSprawdzZegar();
}

void TSLVBazaDanych::WycofTransakcji()
{
    try {
        GetPolaczenieAktywne();
        const auto cudza = [this] {
            const uint32_t watek = FLinkGlowny->GetTransactionThread();
            return wlasne == this && watek != Program::ThreadId() && Program::HasThread(watek);
        };
        for (int i = 0; i < 20 && GetCzyWTransakcji() && cudza(); i++)
            Pause(1);    // a thread that has just ended still counts as running
        const std::scoped_lock kolejka(FLinkGlowny->InUse);
        if (cudza())
            return;
        if (!FLinkGlowny->GetConnected())
            return ZanotujWycofanie();    // nothing of it is stored
        if (GetCzyWTransakcji()) {
            ZanotujWycofanie();
            FLinkGlowny->Rollback();
        }
        WykonajBezOchrony(Silnik().poTransakcji);
    } catch (const std::exception&) {    // the caller is already dealing with a failure
    }
}

void TSLVBazaDanych::ZanotujWycofanie()
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    FLicznikTransakcji = 0;
    FTransakcjaWycofana = true;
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
    return std::max(1, LiczbaSQL(*this, Silnik().ostatniaPartia, {towId}) + 1);
}
