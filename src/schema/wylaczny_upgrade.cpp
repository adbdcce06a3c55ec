#include "wylaczny_upgrade.h"

#include <algorithm>
#include <utility>

#include "USLVDBEr.h"
#include "rtl/Dates.h"
#include "silniki.h"
#include "starsze_upgrade.h"
#include "teksty.h"
#include "zapytanie.h"

decltype(TPowiadomieniaUpgrade::Czekanie) TPowiadomieniaUpgrade::Czekanie;

namespace {

// After a second in a queue PostgreSQL looks for deadlocks, and might end a till's sale in favour of the upgrade.
constexpr int krotko = 900;    // ms

// The words of a statement, each once: names of tables are among them.
std::vector<AnsiString> Slowa(const AnsiString& sql)
{
    std::vector<AnsiString> slowa;
    std::string slowo;
    for (const char z : sql.Bytes() + " ") {
        if ((z >= 'a' && z <= 'z') || (z >= 'A' && z <= 'Z') || (z >= '0' && z <= '9') || z == '_') {
            slowo += z;
            continue;
        }
        const AnsiString cale = AnsiString::FromBytes(std::exchange(slowo, ""));
        if (!cale.IsEmpty() && std::ranges::find(slowa, cale) == slowa.end())
            slowa.push_back(cale);
    }
    return slowa;
}

}    // namespace

TWylacznyUpgrade::TWylacznyUpgrade(TSLVBazaDanych& baza, const TSilnik& silnik)
    : FBaza(baza), FSilnik(silnik), FLimit(baza.FLinkGlowny->GetQueryTimeout()), FBezLimitu(*baza.FLinkGlowny),
      FOnQuery(baza.FLinkGlowny->OnQuery)
{
    if (baza.GetCzyWTransakcji())    // changes that the host rolls back would count as made
        throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);
    baza.FLinkGlowny->OnQuery = [this](TMCustomDBLink* link, AnsiString& sql, TMParams* parametry,
                                       TMQueryContext kontekst, const Exception* blad) {
        if (blad)
            FNieudane = sql;
        if (FOnQuery)
            FOnQuery(link, sql, parametry, kontekst, blad);
    };
}

TWylacznyUpgrade::TWylacznyUpgrade(TSLVBazaDanych& baza) : TWylacznyUpgrade(baza, baza.Silnik())
{
    if (FSilnik.limitPostoju)    // at any time while it has the lock, a program may hang
        FBaza.ExecSQL(FSilnik.limitPostoju);
    if (FSilnik.zajmijUpgrade)
        CzekajNaInnyProgram([this] { return FZajety = LiczbaSQL(FBaza, FSilnik.zajmijUpgrade, {}, 1) == 1; });
    OgraniczCzekanie(krotko);
}

TWylacznyUpgrade::~TWylacznyUpgrade()
{
    try {
        if (FZajety)
            FBaza.ExecSQL(FSilnik.zwolnijUpgrade);
        for (const char* zwykly : {FSilnik.zwyklyLimitCzekania, FSilnik.zwyklyLimitPostoju})
            if (zwykly)    // also for who gave up waiting: the program may go on with this connection
                FBaza.ExecSQL(zwykly);
    } catch (const std::exception&) {    // a lost connection has given it back already
    }
    FBaza.FLinkGlowny->OnQuery = FOnQuery;
}

void TWylacznyUpgrade::CzekajNaInnyProgram(const std::function<bool()>& sprobuj)
{
    // Nobody stands behind these tries, and all who wait get on one after the other.
    Czekaj(TekstBazy("CzekanieNaUpgrade", "Inny program aktualizuje bazę danych. Czekam na jego zakończenie..."), 250,
           sprobuj);
}

void TWylacznyUpgrade::Czekaj(const AnsiString& naCo, int przerwa, const std::function<bool()>& sprobuj)
{
    if (sprobuj())
        return;
    const auto dalej = [](const AnsiString& tekst) {
        if (TPowiadomieniaUpgrade::Czekanie && !TPowiadomieniaUpgrade::Czekanie(tekst))
            Abort();
    };
    FBaza.LogujKomunikat(naCo);
    do {
        dalej(naCo);
        Pause(przerwa);
    } while (!sprobuj());
    dalej("");
}

void TWylacznyUpgrade::OgraniczCzekanie(int ms)
{
    FCzekanie = ms;
    if (FSilnik.limitCzekania)
        WykonajSQL(FBaza, FSilnik.limitCzekania, {ms});
}

std::unique_ptr<TTransakcjaLinku> TWylacznyUpgrade::RozpocznijTransakcje(const AnsiString& sql)
{
    std::unique_ptr<TTransakcjaLinku> transakcja;
    CzekajNaInnyProgram([&] {
        const TBezLogu bezLogu(FBaza);
        FBaza.ExecSQL(FSilnik.poTransakcji);    // MariaDB's own isolation refuses rows that others change meanwhile
        transakcja = std::make_unique<TTransakcjaLinku>(*FBaza.FLinkGlowny);
        try {
            FBaza.ExecSQL(sql);
            return true;
        } catch (const Exception& blad) {
            transakcja.reset();
            if (!CzyZajete(blad, FSilnik))
                throw;
            return false;
        }
    });
    return transakcja;
}

bool slvdb::CzyZajete(const Exception& blad, const TSilnik& silnik)
{
    const auto* zTematami = dynamic_cast<const EMException*>(&blad);
    return zTematami && (CzyKolizja(blad) || (silnik.zajete && TematyBledu(*zTematami).Find(silnik.zajete) >= 0) ||
                         (zTematami->GetCause() && CzyZajete(*zTematami->GetCause(), silnik)));
}

void TWylacznyUpgrade::Powtarzaj(const std::function<void()>& praca)
{
    // MariaDB sees at once where two wait for each other's tables, and sales with a question in their middle are seldom
    // all through within a second.
    const int najdluzej = FSilnik.zajmijTabele ? 3 * krotko : krotko;
    constexpr int wyprzedzenie = 600;    // ms for sales that stood behind a try, or they are in the way of the next one
    uint32_t zajeteOd = 0;
    Czekaj(TekstBazy("CzekanieNaStanowiska",
                     "Na innych stanowiskach trwa praca. Czekam, aby zaktualizować bazę danych..."),
           wyprzedzenie, [&] {
               try {
                   praca();
                   return true;
               } catch (const Exception& blad) {
                   if (zajeteOd == 0)
                       zajeteOd = Ticks();
                   if (!CzyZajete(blad, FSilnik) || (FLimit > 0 && Ticks() - zajeteOd >= FLimit * 1000u))
                       throw;
               }
               OgraniczCzekanie(std::min(2 * FCzekanie, najdluzej));
               return false;
           });
}

void TWylacznyUpgrade::Wykonaj(const std::function<void()>& praca)
{
    try {
        praca();
    } catch (const Exception& blad) {
        const AnsiString tabela = CzyZajete(blad, FSilnik) ? ZajetaTabela() : AnsiString();
        if (tabela.IsEmpty())
            throw;
        throw ESLVDBError(bladUpgradeStruktury,
                          TekstBazy("ZajetaTabela", "Na innym stanowisku używana jest tabela ") + tabela +
                              TekstBazy("ZajetaTabela_00001", ". Zakończ tam pracę z programem i spróbuj ponownie."),
                          &blad);
    }
}

// A statement names several tables. In use is the one that can't be had for itself: first among those that others
// change, then among those that they read. Once it is free again, the first table of the statement stands for it.
AnsiString TWylacznyUpgrade::ZajetaTabela()
{
    std::vector<AnsiString> tabele;
    try {
        const TBezLogu bezLogu(FBaza);
        std::ranges::copy_if(Slowa(FNieudane), std::back_inserter(tabele),
                             [&](const AnsiString& slowo) { return FBaza.SprawdzCzyJestTabelaONazwie(slowo); });
        for (const char* proba : FSilnik.probyZajecia)
            for (const AnsiString& tabela : tabele)
                if (proba && CzyZajeta(tabela, proba))
                    return tabela;
    } catch (const Exception&) {    // the failure that led here is the one to report
    }
    return tabele.empty() ? AnsiString() : tabele.front();
}

bool TWylacznyUpgrade::CzyZajeta(const AnsiString& tabela, const char* proba)
{
    const TTransakcjaLinku transakcja(*FBaza.FLinkGlowny);
    try {
        WykonajSQL(FBaza, proba, {KodSQL{tabela}});
        if (FSilnik.zwolnijTabele)
            FBaza.ExecSQL(FSilnik.zwolnijTabele);
        return false;
    } catch (const Exception& blad) {
        return CzyZajete(blad, FSilnik);
    }
}
