#include <algorithm>

#include "USLVDB.h"
#include "USLVDBEr.h"
#include "rtl/Program.h"
#include "rtl/System.h"
#include "silniki.h"
#include "tollib/TMConfig.h"
#include "tollib/TMFile.h"
#include "zapytanie.h"

namespace {

AnsiString Tekst(const TMConfig& parametry, const char* klucz) { return Trim(parametry.GetValue(klucz)); }

int LimitCzasu(const TMConfig& parametry, const char* klucz)
{
    const TMCfgParam* parametr = parametry.FindParam(klucz);
    return parametr ? parametr->GetAsInteger() : 60;
}

}    // namespace

void TSLVBazaDanych::DostosujDoParametrowPolaczenia(TMConfig* parametry, const AnsiString& nazwa)
{
    // A thread that still connects again finds its session given up, and stops. A silent server may keep it for longer.
    if (const std::unique_lock chwila(FPowrot, std::chrono::seconds(10)); !chwila)
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (OnDostosujParametryPolaczenia)
        OnDostosujParametryPolaczenia(this, parametry, nazwa);
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);    // another thread may be disconnecting
        FNazwaPolaczenia = Trim(nazwa);
    }
    try {
        OdswiezNazweStanowiska();
        ZastosujParametry(*parametry);
    } catch (const std::exception& blad) {
        const EMException ktore(dynamic_cast<const Exception*>(&blad), "Połączenie \"" + FNazwaPolaczenia + "\"");
        throw ESLVDBError(bladKonfiguracjiPolaczenia, "", &ktore);
    }
}

void TSLVBazaDanych::ZastosujParametry(const TMConfig& parametry)
{
    FRodzajBazyDanych = DekodujRodzajBazyDanych(&parametry);
    const AnsiString blokada = Tekst(parametry, "Blokada");
    FTylkoDoOdczytu = !blokada.IsEmpty() && blokada[0] != '0' && blokada[0] != 'N' && blokada[0] != 'n';
    FStrategiaLadowania = std::max(0, ToInt(Tekst(parametry, "StrategiaLadowania"), 0));
    FLinkGlowny->SetDataSourceName(Trim(parametry.ParamByName("OdbcDsn")->GetAsString()));
    const AnsiString uzytkownik = OdczytajDomyslnegoUzytkownikaPolaczenia(FNazwaPolaczenia);
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);    // others still write to the log, or disconnect
        FPlikLogu->SetPath(Tekst(parametry, "Log"));
        FUzytkownikBazy = Trim(parametry.ParamByName("UserId")->GetAsString());
        FIdentyfikatorUzytkownika = uzytkownik;
    }
    FLinkGlowny->SetConnectionTimeout(LimitCzasu(parametry, "CTO"));
    FLinkGlowny->SetQueryTimeout(LimitCzasu(parametry, "QTO"));
    RodzajBazyDanychDostosujLink(FLinkGlowny.get());
}

void TSLVBazaDanych::RodzajBazyDanychDostosujLink(TMOdbcLink* link) { link->Dialect = Silnik(link).dialekt; }

void TSLVBazaDanych::PrzygotujLinkPrzedPolaczeniem(TMOdbcLink* link)
{
    const TSilnik& silnik = Silnik(link);
    RodzajBazyDanychDostosujLink(link);
    link->ExtraFlag = false;
    link->MultiRowFetch = silnik.wieleWierszy;
    int paczka = silnik.replikacjaPoJednym && Aplikacja.wysylaPoJednym ? 1 : silnik.paczka;

    AnsiString wartosc;
    if (Program::HasSwitch("multifetch", wartosc))
        link->MultiRowFetch = ToInt(wartosc, 0) > 0;
    if (Program::HasSwitch("updatefetch", wartosc))
        paczka = ToInt(wartosc, paczka);
    link->SetBulkParArrayLen(paczka);

    // Without this object: a second connection may still be on its way to a dead server when it goes.
    link->OnBeforeConnect = [konto = FUzytkownikBazy](TMCustomDBLink*, AnsiString& uzytkownik, AnsiString& haslo) {
        uzytkownik = konto;
        haslo = HasloBazy();
    };
    link->OnGetConnectString = [program = TypAplikacji2ConnectString(TypAplikacji)](TMOdbcLink*, AnsiString& tekst,
                                                                                    auto&&...) {
        tekst += (Trim(tekst).IsEmpty() ? "APP=" : ";APP=") + program;
    };
    link->OnQuery = [this](TMCustomDBLink* l, AnsiString& sql, TMParams* parametry, TMQueryContext kontekst,
                           const Exception* blad) { BazaQuery(l, sql, parametry, kontekst, blad); };
}

AnsiString TSLVBazaDanych::HasloBazy() { return Secrets::Get("HasloBazy"); }

AnsiString TSLVBazaDanych::ParametryPolaczenia()
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    return "dsn=" + TMOdbcLink::ConnectUser(FLinkGlowny->GetDataSourceName()) +
           ";uid=" + TMOdbcLink::ConnectUser(FUzytkownikBazy) + ";pwd=" + TMOdbcLink::ConnectValue(HasloBazy());
}

void TSLVBazaDanych::WewnPolacz(std::unique_lock<TTurnLock>& kolejka)
{
    FStanPoprzedniejDatyDok = 0;
    if (FLinkGlowny->GetConnected())
        throw ESLVDBError(bladPolaczenieOtwarte, "", nullptr);
    ZakonczWypozyczanie();
    {
        const std::scoped_lock zajety(FLinkGlowny->InUse);    // else another thread may be within its OnQuery
        PrzygotujLinkPrzedPolaczeniem(FLinkGlowny.get());
    }
    kolejka = FLinkGlowny->OpenAndKeep();
    {
        const TBezOchronyOdczytu bezOchrony(*this);
        DostosujLinkPoPolaczeniu(FLinkGlowny.get());
    }
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        FWypozyczanie = true;
    }
    OkreslWersjeBazy();
}

void TSLVBazaDanych::OkreslWersjeBazy()
{
    static constexpr const char* wersje[][2] = {{"Wersja_7_2", "7.2"}, {"Wersja_7_1", "7.1"}, {"Wersja_7_0", "7.0"}};

    const TBezLogu bezLogu(*this);
    UsunWykryteUpgrade();
    FWykonaneZmianyStruktury.Clear();
    FWersjaBazy = "";
    for (const auto& [tabela, wersja] : wersje)
        if (SprawdzCzyJestTabelaONazwie(tabela)) {
            FWersjaBazy = wersja;
            return;
        }
    try {    // a table that belongs to another account is hidden, and the server says so only when it is used
        const TZapytanie ukryta(*this, "select 1 from Wersja_7_2 where 1 = 0");
    } catch (const Exception& blad) {
        throw ESLVDBError(bladWersjaBazy, "", &blad);
    }
    throw ESLVDBError(bladWersjaBazy, "", nullptr);
}

void TSLVBazaDanych::Odlacz()
{
    const auto porzuc = [this] {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        FUtraconaSesja.reset();
        FStylLiteralow.reset();    // a lost connection keeps it: what is written meanwhile is for its shop
        FLicznikTransakcji = 0;
    };
    porzuc();    // else another thread may connect again meanwhile
    WewnOdlacz();
    porzuc();
}

void TSLVBazaDanych::WewnOdlacz()
{
    // What others have begun still belongs to the session. Held on, the lock would block those who save settings.
    if (FLinkGlowny->GetConnected())
        const std::scoped_lock chwila(FLinkGlowny->InUse);
    const int sesjaId = FSesjaOdziedziczona ? -1 : FSesjaId;
    ZakonczWypozyczanie();
    UsunWykryteUpgrade();
    WyczyscStanPolaczenia();
    OdswiezNazweStanowiska();
    if (FLinkGlowny->GetConnected()) {
        const std::scoped_lock kolejka(FLinkGlowny->InUse);    // else what others do after the rollback is stored
        if (sesjaId >= 0) {
            try {
                FLinkGlowny->Rollback();    // else the session's end would be lost with it
                WewnZarejestrujKoniecSesji(sesjaId);
            } catch (const std::exception&) {    // the server may be gone already
            }
        }
        FLinkGlowny->Close();
    }
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    FTylkoDoOdczytu = false;    // not before: other threads used the link until now
    ZapamietajStan();    // no operation tells other threads of this one
}

// The engine kind, the cashier, the role and the permissions that the user may grant stay until the next connection.
void TSLVBazaDanych::WyczyscStanPolaczenia()
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);    // workers may be borrowing links
    FStanDlaLogu.Polaczony = false;
    FNazwaPolaczenia = FUzytkownikBazy = FWersjaBazy = "";
    FStrategiaLadowania = 0;
    FWykonaneZmianyStruktury.Clear();
    FStanPoprzedniejDatyDok = 0;
    FTickOchronyAgenta = 0;
    FSesjaId = -1;
    FSesjaOdziedziczona = false;
    Uzytkownik() = {.FNrKasjera = FNrKasjera, .FRola = FRola, .FDostepneUprawnienia = FDostepneUprawnienia};
}
