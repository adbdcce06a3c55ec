#include "powrot.h"

#include <algorithm>

#include "USLVDBEr.h"
#include "rtl/Program.h"
#include "tollib/TMConfig.h"
#include "zapytanie.h"
#include "zmiany_struktury.h"

namespace {

// Drivers notice a broken connection only when they use it.
bool CzyPolaczony(TSLVBazaDanych& baza)
{
    TMOdbcLink& link = *baza.FLinkGlowny;
    const std::scoped_lock kolejka(link.InUse);
    try {
        link.DoExecSQL("select 1", nullptr);    // past the routing: "no" is an answer, and no failure
    } catch (const Exception&) {
        if (link.GetInTransaction() && !Program::HasThread(link.GetTransactionThread()))
            baza.WycofTransakcji();    // a lost one, and nobody is left to take it back
    }
    return link.GetConnected();
}

// Is the database that answers the one that was lost, and has nobody ended the session there? Its structure may have
// been brought up to date meanwhile.
bool CzyTaSama(TSLVBazaDanych& baza, const TSLVUtraconaSesja& sesja)
{
    constexpr int akcjaKoniecSesji = 2;
    const TZapytanie zapisana(baza, R"(
        select UzId, Stanowisko, TypAplikacji
        from Sesja
        where SesjaId = {0} and not exists (select 1 from Zmiana where SesjaId = {0} and Akcja = {1}))",
                              {sesja.SesjaId, akcjaKoniecSesji});
    if (zapisana.GetEnd() || zapisana.FieldByName("UzId")->GetAsInteger() != sesja.Uzytkownik.FUzId ||
        zapisana.FieldByName("TypAplikacji")->GetAsInteger() != baza.TypAplikacji ||
        TSLVBazaDanych::PorownajNazwyStanowisk(zapisana.FieldByName("Stanowisko")->GetAsString(), sesja.Stanowisko) !=
            0)
        return false;
    const TBezOchronyOdczytu bezOchrony(baza);
    TMacSetOfIntegers struktura;
    if (sesja.WersjaBazy == "7.3")
        WczytajPrzeprowadzoneUpgradeyStruktury_7_3(&baza, struktura);
    return std::ranges::includes(struktura, sesja.Struktura);
}

}    // namespace

bool TSLVBazaDanych::PolaczPonownie()
{
    if (CzyPolaczony(*this))
        return true;
    std::unique_lock powrot(FPowrot, std::defer_lock);
    for (int i = 0; i < 20 && !powrot.try_lock(); i++)    // clearing away is soon over
        Pause(10);
    if (!powrot)
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (GetPolaczenieAktywne())    // another thread was faster
        return true;
    const auto utracona = [this] {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        return FUtraconaSesja ? std::make_unique<TSLVUtraconaSesja>(*FUtraconaSesja) : nullptr;
    };
    const std::unique_ptr<TSLVUtraconaSesja> sesja = utracona();    // a copy: the program may disconnect meanwhile
    if (!sesja)
        return false;
    std::unique_lock<TTurnLock> kolejka;    // until the session is the old one again
    const auto zamknij = [&] {
        FLinkGlowny->Close();    // else another thread would store here what is left of its lost transaction
        kolejka = {};            // disconnecting reads the settings, which a thread may hold that waits here
    };
    try {
        TMConfig parametry;
        WczytajParametryPolaczenia(&parametry, sesja->Polaczenie);
        DostosujDoParametrowPolaczenia(&parametry, sesja->Polaczenie);
        WewnPolacz(kolejka);
        const bool taSama = CzyTaSama(*this, *sesja);
        if (!taSama || !FUtraconaSesja) {    // the program may have disconnected meanwhile
            if (taSama && !sesja->Odziedziczona)
                WewnZarejestrujKoniecSesji(sesja->SesjaId);
            zamknij();
            Odlacz();
            return false;
        }
    } catch (...) {
        zamknij();
        WewnOdlacz();    // the server may have gone again
        throw;
    }
    Uzytkownik() = sesja->Uzytkownik;
    FSesjaId = sesja->SesjaId;
    FSesjaOdziedziczona = sesja->Odziedziczona;
    FWersjaBazy = sesja->WersjaBazy;
    FWykonaneZmianyStruktury = sesja->Struktura;
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    FUtraconaSesja.reset();
    if (!Program::HasThread(FLinkGlowny->GetTransactionThread()))
        FLicznikTransakcji = 0;    // nobody is left to take it back
    if (FLicznikTransakcji > 0)
        FLinkGlowny->SetTransactionLost(EMException(nullptr, "Transakcja została przerwana razem z połączeniem"));
    return true;
}

TPytanieOUzytkownika::TPytanieOUzytkownika(const TSLVBazaDanych& baza)
{
    FLink.ConnectLike(*baza.FLinkGlowny);
    const int uzId = baza.FUtraconaSesja ? baza.FUtraconaSesja->Uzytkownik.FUzId : baza.FUzId;
    FWatek.OnProcedure = [this, uzId](TMThread*) {
        FLink.Open();
        FUzytkownik = ZapisanyUzytkownik(FLink, uzId);
        FLink.Close();
    };
    FWatek.SetAlive(true);
}

TZapisanyUzytkownik TPytanieOUzytkownika::Odpowiedz() const
{
    if (const std::exception_ptr blad = FWatek.GetError())
        std::rethrow_exception(blad);
    return FUzytkownik;
}
