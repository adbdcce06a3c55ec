#include <algorithm>
#include <list>
#include <memory>
#include <mutex>
#include <ranges>

#include "USLVDBEr.h"
#include "silniki.h"
#include "tollib/Driver.h"
#include "tollib/TxTools.h"
#include "zapytanie.h"

namespace {

// Newer servers refuse a mode whose words they no longer know.
void UstawTryb(TMOdbcLink& link, const TSilnik& silnik)
{
    try {
        link.ExecSQL(silnik.tryb);
    } catch (const EMException& blad) {
        if (blad.GetTopicCount() == 0 || !(blad.GetTopics(0).GetCode() == "MODBCDRV/1231"))
            throw;
        link.ExecSQL(silnik.nowszyTryb);
    }
}

void UstawSesje(TMOdbcLink& link, const TSilnik& silnik)
{
    for (const char* polecenie : silnik.sesja)
        if (polecenie)
            link.ExecSQL(polecenie);
    if (silnik.tryb)
        UstawTryb(link, silnik);
}

// An account is known as name@host, where the host may be a pattern.
AnsiString NazwaKonta(const AnsiString& konto)
{
    return AnsiString::FromBytes(konto.Bytes().substr(0, konto.Bytes().rfind('@')));
}

// How literals are written where no connection is at hand: as the one opened last wants it, of those still open. After
// the last disconnection it stays: what is written then is for the same shop, once it can be reached again.
class TStylLiteralow {
public:
    explicit TStylLiteralow(int styl)    // 0 leaves it to other connections
    {
        const std::scoped_lock blokada(dostep);
        if (styl || otwarte.empty())
            TxTools::DBLiterals = std::max(styl, 1);
        FWlasny = otwarte.insert(otwarte.end(), TxTools::DBLiterals);
    }
    ~TStylLiteralow()
    {
        const std::scoped_lock blokada(dostep);
        otwarte.erase(FWlasny);
        if (!otwarte.empty())
            TxTools::DBLiterals = otwarte.back();
    }
    TStylLiteralow(const TStylLiteralow&) = delete;
    TStylLiteralow& operator=(const TStylLiteralow&) = delete;

private:
    static inline std::mutex dostep;
    static inline auto& otwarte = *new std::list<int>;    // never destroyed: programs disconnect until their very end
    std::list<int>::iterator FWlasny;
};

}    // namespace

// Answered also where the engine has taken back the transaction of another thread, which has yet to end it.
AnsiString slvdb::DoTychSamychTabel(TMOdbcLink& pierwszy, const TSilnik& silnik)
{
    if (!silnik.doTychSamychTabel)
        return "";
    TMRows wiersz;
    pierwszy.Drive(
        [&](TMDriverConnection& polaczenie) {
            polaczenie.Execute(silnik.doTychSamychTabel, nullptr, pierwszy.GetQueryTimeout())->Read(&wiersz);
        },
        true);
    return wiersz.front().AsString(0);
}

void slvdb::OtworzDrugi(TMOdbcLink& drugi, const TSilnik& silnik, const AnsiString& doTychSamychTabel, int czekanie)
{
    drugi.Open();
    UstawSesje(drugi, silnik);
    if (!doTychSamychTabel.IsEmpty())
        drugi.ExecSQL(doTychSamychTabel);
    if (silnik.limitCzekania)
        WykonajSQL(drugi, silnik.limitCzekania, {czekanie});
}

void TSLVBazaDanych::DostosujLinkPoPolaczeniu(TMOdbcLink* link)
{
    const TSilnik& silnik = Silnik(link);
    if (link == FLinkGlowny.get()) {    // worker threads connect links of their own meanwhile
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);    // another thread may be disconnecting
        FStylLiteralow = std::make_shared<TStylLiteralow>(silnik.literaly);
    }
    UstawSesje(*link, silnik);
    if (silnik.nazwaProgramu)
        WykonajSQL(*link, silnik.nazwaProgramu, {TypAplikacji2ConnectString(TypAplikacji)});
    if (link != FLinkGlowny.get())    // which has seen to the database, and may be at another one by now
        return;
    if (silnik.literyTabel && !DlaLinkuSprawdzCzyWylaczoneWielkoscLiterMariaDB(link))
        throw ESLVDBError(bladWielkoscLiterTabel, "", nullptr);
    if (silnik.funkcjeMajaTworce)
        WeryfikacjaIstniejacychFunkcjiMySQL(link);
    for (const TFunkcjaSQL& funkcja : silnik.funkcje)
        if (funkcja.nazwa && !funkcja.robiUpgrade && !DlaLinkuSprawdzCzyJestFunkcjaONazwie(link, funkcja.nazwa))
            try {
                link->ExecSQL(funkcja.tekst);
            } catch (const Exception&) {
                if (!DlaLinkuSprawdzCzyJestFunkcjaONazwie(link, funkcja.nazwa))    // else another program was faster
                    throw;
            }
    if (silnik.funkcjeMajaTworce)
        UwolnijFunkcjeOdTworcy(link);
}

// A backup that was restored elsewhere names a maker whom that server may not know, or gives no rights: then all calls
// fail. The one that tells of it comes last. Where this account may not change them, the next call says what is wrong.
void TSLVBazaDanych::UwolnijFunkcjeOdTworcy(TMOdbcLink* link)
{
    try {
        const TZapytanie proba(*link, "select getdate(), datalength(''), patindex('a', 'a')");
    } catch (const Exception& blad) {
        const auto* zTematami = dynamic_cast<const EMException*>(&blad);
        const AnsiString tematy = zTematami ? TematyBledu(*zTematami) : "";
        if (tematy.Find("MODBCDRV/1449") < 0 && tematy.Find("MODBCDRV/1370") < 0)
            return;
        const TSilnik& silnik = Silnik(link);
        WykonajSQL(*link, silnik.limitCzekania, {1000});    // others may use them in a transaction, and all would queue
        for (const TFunkcjaSQL& funkcja : std::views::reverse(silnik.funkcje))
            try {
                if (funkcja.nazwa)
                    WykonajSQL(*link, "alter function `{0}` sql security invoker", {KodSQL{funkcja.nazwa}});
            } catch (const Exception&) {
            }
        link->ExecSQL(silnik.zwyklyLimitCzekania);
    }
}

bool TSLVBazaDanych::DlaLinkuSprawdzCzyJestFunkcjaONazwie(TMOdbcLink* link, const AnsiString& nazwa)
{
    const TZapytanie funkcja(*link, Silnik(link).funkcja, {nazwa, KodSQL{nazwa}});
    return !funkcja.GetEnd() && funkcja.FieldByName("isfunction")->GetAsInteger() != 0;
}

bool TSLVBazaDanych::DlaLinkuSprawdzCzyWylaczoneWielkoscLiterMariaDB(TMOdbcLink* link)
{
    TZapytanie ustawienie(*link, Silnik(link).literyTabel);
    return !ustawienie.GetEnd() && Trim(ustawienie.GetFields(0)->GetAsString()) == "1";
}

// A function runs with the rights of the account that made it, and fails once that account is gone. Ours are made again
// under this account. Each shop of a shared server has an account, a database and a connection of one name.
void TSLVBazaDanych::WeryfikacjaIstniejacychFunkcjiMySQL(TMOdbcLink* link)
{
    const AnsiString& konto = FUzytkownikBazy;
    if (konto.IsEmpty() || !(FNazwaPolaczenia == konto) || AnsiCompareText(konto, "root") == 0)
        return;
    TZapytanie obce(*link, "show function status where Security_type = 'DEFINER' and Db = database()");
    for (; !obce.GetEnd(); obce.Next()) {
        if (NazwaKonta(obce.FieldByName("Definer")->GetAsString()) == konto)
            continue;
        const AnsiString nazwa = obce.FieldByName("Name")->GetAsString();
        for (const TFunkcjaSQL& funkcja : Silnik(link).funkcje)
            if (funkcja.nazwa && AnsiCompareText(nazwa, funkcja.nazwa) == 0) {
                WykonajSQL(*link, "drop function if exists `{0}`", {KodSQL{funkcja.nazwa}});
                link->ExecSQL(funkcja.tekst);
            }
    }
}
