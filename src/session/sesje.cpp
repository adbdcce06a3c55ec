#include "USLVDBEr.h"
#include "USLVUpgr.h"
#include "logowanie.h"
#include "wylaczny_upgrade.h"
#include "zapis_sesji.h"
#include "zapytanie.h"
#include "zmiany_struktury.h"

namespace {

constexpr int akcjaPoczatekSesji = 1, akcjaKoniecSesji = 2;

// The login dialog of these programs offers the last user again.
void ZapamietajUzytkownika(const TSLVBazaDanych& baza)
{
    if (!baza.Aplikacja.pamietaUzytkownika)
        return;
    try {
        TSLVBazaDanych::ZapiszDomyslnegoUzytkownikaPolaczenia(baza.FNazwaPolaczenia, baza.FIdentyfikatorUzytkownika);
    } catch (const Exception&) {    // the session is open: a full disk must not keep the user from working
    }
}

int DodajSesje(TSLVBazaDanych& baza, int uzId)
{
    WykonajSQL(baza, "insert into Sesja (UzId, Stanowisko, TypAplikacji, Wersja) values ({0}, {1}, {2}, {3})",
               {uzId, baza.FNazwaStanowiska, baza.TypAplikacji, baza.FWersjaProgramu});
    const int sesjaId = baza.PobierzAutoId();
    baza.WewnZarejestrujZdarzenie(sesjaId, akcjaPoczatekSesji, "", bezTabeli, -1, -1, "", false);
    return sesjaId;
}

void ZakonczSesje(TSLVBazaDanych& baza, int sesjaId)
{
    WykonajSQL(baza, "delete from SesjaAktywna where SesjaId = {0}", {sesjaId});
    baza.WewnZarejestrujZdarzenie(sesjaId, akcjaKoniecSesji, "", bezTabeli, -1, -1, "", false);
}

// A failure disconnects. A temporary session may begin anew where it only waited for others.
int ZapiszPoczatekSesji(TSLVBazaDanych& baza, int uzId, bool tymczasowa)
{
    try {
        return PowtarzajPoKolizji(*baza.FLinkGlowny, [&] {
            TZapisSesji zapis(baza);
            const int sesjaId = DodajSesje(baza, uzId);
            zapis.Koniec();
            return sesjaId;
        });
    } catch (const Exception& blad) {
        if (!tymczasowa || !CzyZajete(blad, baza.Silnik()))
            baza.Odlacz();
        throw;
    } catch (...) {    // from a host's handler
        baza.Odlacz();
        throw;
    }
}

void ZapiszKoniecSesji(TSLVBazaDanych& baza, int sesjaId)
{
    PowtarzajPoKolizji(*baza.FLinkGlowny, [&] {
        TZapisSesji zapis(baza);
        ZakonczSesje(baza, sesjaId);
        zapis.Koniec();
    });
}

// The first active administrator, else the last active user, else the last one; -1 when there are no users.
int UzytkownikBezLogowania(TSLVBazaDanych& baza)
{
    int ostatni = -1, aktywny = -1;
    for (TZapytanie uzytkownik(baza, R"(
            select UzId, Aktywny,
                (select UzId from Uprawnienie where UzId = Uzytkownik.UzId and Rodzaj = 0) as Administrator
            from Uzytkownik
            order by UzId)");
         !uzytkownik.GetEnd(); uzytkownik.Next()) {
        ostatni = uzytkownik.FieldByName("UzId")->GetAsInteger();
        if (uzytkownik.FieldByName("Aktywny")->GetAsInteger() == 0)
            continue;
        aktywny = ostatni;
        if (!uzytkownik.FieldByName("Administrator")->GetIsNull())
            break;
    }
    return aktywny >= 0 ? aktywny : ostatni;
}

// A database whose structure is behind cannot take the data upgrade: then that is what people must mend first. Null
// when the structure is whole, or cannot be asked for.
std::unique_ptr<ESLVDBError> BrakStruktury(TSLVBazaDanych& baza, const Exception& przyczyna)
{
    try {
        const TBezLogu bezLogu(baza);
        if (!baza.SprawdzCzyJestTabelaONazwie("Struktura_7_3"))
            return std::make_unique<ESLVDBError>(bladWersjaBazy, "", &przyczyna);
        TMacSetOfIntegers znane, wykonane;
        WypelnijListeUpgradeowStruktury_7_3(znane);
        WczytajPrzeprowadzoneUpgradeyStruktury_7_3(&baza, wykonane);
        for (const int modId : znane)
            if (!wykonane.Contains(modId))
                return std::make_unique<ESLVDBError>(bladBrakUpgradeStruktury, ToText(modId), &przyczyna);
    } catch (const std::exception&) {    // the first failure tells more
    }
    return nullptr;
}

}    // namespace

int TSLVBazaDanych::WewnZarejestrujPoczatekSesji() { return ZapiszPoczatekSesji(*this, FUzId, false); }

void TSLVBazaDanych::WewnZarejestrujKoniecSesji(int sesjaId)
{
    if (!FSesjaOdziedziczona)
        ZapiszKoniecSesji(*this, sesjaId);
}

void TSLVBazaDanych::WewnRozpocznijSesje()
{
    if (Aplikacja.robiUpgradeDanych && !FTylkoDoOdczytu) {
        try {
            // That may have taken minutes: who was switched off meanwhile doesn't get in. Services take any user, and
            // none of his permissions.
            if (PrzeprowadzUpgradeDanych(*this))
                FUprawnienia.Empty() ? OdswiezDaneUzytkownika(true) : PrzejmijUzytkownika(*this, FUzId);
        } catch (const Exception& blad) {
            const std::unique_ptr<ESLVDBError> brak = BrakStruktury(*this, blad);
            Odlacz();
            if (brak)
                throw ESLVDBError(*brak);
            throw;
        } catch (...) {
            Odlacz();
            throw;
        }
    }
    FSesjaId = WewnZarejestrujPoczatekSesji();
    FSesjaOdziedziczona = false;
    ZapamietajUzytkownika(*this);
}

void TSLVBazaDanych::KolejnaSesja()
{
    if (!FLinkGlowny->GetConnected())
        return;
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        if (FLicznikTransakcji > 0 && GetCzyWTransakcji())    // told at once: its statement may take minutes
            throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);
    }

    OdswiezNazweStanowiska();
    PowtarzajPoKolizji(*FLinkGlowny, [&] {
        const std::scoped_lock kolejka(FLinkGlowny->InUse);    // other threads may be writing entries
        if (GetCzyWTransakcji())    // rolled back later, it would take the new session away
            throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);
        TZapisSesji zapis(*this);
        ZakonczSesje(*this, FSesjaId);
        const int sesjaId = DodajSesje(*this, FUzId);
        zapis.Koniec();
        FSesjaId = sesjaId;    // before other threads write entries again
    });
    FSesjaOdziedziczona = false;
    ZapamietajUzytkownika(*this);
}

void TSLVBazaDanych::OdziedziczSesjeZTegoPolaczenia(TSLVBazaDanych* inna)
{
    Uzytkownik() = inna->Uzytkownik();
    FSesjaId = inna->FSesjaId;
    FSesjaOdziedziczona = true;
}

void TSLVBazaDanych::RejestrujZmianeBezSesji(int akcja, const AnsiString& tekst, TSLVTabela tabela, int id, int sklepId)
{
    if (FSesjaId >= 0 && FUzId >= 0) {
        WewnZarejestrujZdarzenie(FSesjaId, akcja, tekst, tabela, id, sklepId, "", false);
        return;
    }
    const int uzId = UzytkownikBezLogowania(*this);
    if (uzId < 0)
        return;
    const int sesjaId = ZapiszPoczatekSesji(*this, uzId, true);
    WewnZarejestrujZdarzenie(sesjaId, akcja, tekst, tabela, id, sklepId, "", false);
    ZapiszKoniecSesji(*this, sesjaId);
}

bool TSLVBazaDanych::WczytajSzczegolySesji(int sesjaId, int& uzId, AnsiString& identyfikator, AnsiString& stanowisko,
                                           int& typAplikacji, AnsiString& wersja, TDateTime& pierwszyWpis,
                                           TDateTime& ostatniWpis)
{
    TZapytanie sesja(*this, R"(
        select S.UzId, U.Identyfikator, S.Stanowisko, S.TypAplikacji, S.Wersja,
            (select min(Czas) from Zmiana where SesjaId = S.SesjaId) as MinCzas,
            (select max(Czas) from Zmiana where SesjaId = S.SesjaId) as MaxCzas
        from Sesja S left join Uzytkownik U on U.UzId = S.UzId
        where S.SesjaId = {0})",
                     {sesjaId});
    const bool jest = !sesja.GetEnd();
    uzId = jest ? sesja.FieldByName("UzId")->GetAsInteger() : -1;
    identyfikator = Trim(sesja.FieldByName("Identyfikator")->GetAsString());
    stanowisko = Trim(sesja.FieldByName("Stanowisko")->GetAsString());
    typAplikacji = jest ? sesja.FieldByName("TypAplikacji")->GetAsInteger() : -1;
    wersja = Trim(sesja.FieldByName("Wersja")->GetAsString());
    pierwszyWpis = sesja.FieldByName("MinCzas")->GetAsDateTime();
    ostatniWpis = sesja.FieldByName("MaxCzas")->GetAsDateTime();
    return uzId >= 0;
}
