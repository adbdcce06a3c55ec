#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "USLVUpr.h"
#include "rodzaj_bazy.h"
#include "rtl/Classes.h"
#include "rtl/Dates.h"
#include "rtl/Exceptions.h"
#include "tollib/Integers.h"
#include "tollib/TMOdbcLink.h"
#include "typy_aplikacji.h"

class TFmSLVDBCzytnik;
class TFmSLVDBProgress;
class TForm;
class TMConfig;
class TMLogfile;
class TSLVKonfiguracjaWlasnosciInterfejsu;
class TSLVWlasnosciInterfejsu;
enum TSLVElementInterfejsu : int;
inline namespace slvdb {
class TOstatnieSQL;
class TSklonowanyLink;
struct TSilnik;
}    // namespace slvdb

// The table of the record that an event concerns. The numbers belong to the programs.
enum TSLVTabela : int;
constexpr TSLVTabela bezTabeli{0};    // the entry then names no record and no shop either

enum TSLVTypZdjec { typZdjecia = 0, typFlagi = 1 };

// What is known of one kind of operation on the main link.
struct TSLVStanOperacji {
    int Licznik = 0;      // begun and not yet ended
    bool Blad = false;    // the last one failed
    AnsiString OstatniSQL;
};

struct TSLVOstatniePolecenie {
    TDateTime Czas = 0;
    AnsiString SQL;
};

struct TSLVWykrytyUpgrade {
    int Numer;
    AnsiString Nazwa;
};

// The logged-in user of a connection, and what he may do. A copy can be put back whole: baza.Uzytkownik() = poprzedni.
struct TSLVUzytkownik {
    int FUzId = -1;                          // -1: nobody
    AnsiString FIdentyfikatorUzytkownika;    // before the login: the connection's last user
    AnsiString FNazwiskoUzytkownika;
    int FKonfigRegTypZapisu = 0;    // the user's settings: 0 registry, 1 database, 2 database for all users
    int FNrKasjera = 0;
    int FRola = 0;
    TSLVUprawnienia FUprawnienia;
    TSLVUprawnienia FDostepneUprawnienia;    // which the user may grant
    TMacSetOfIntegers FMagazynyUzytkownika{};
    bool FOpiekun = false;    // supervises shops
    TMacSetOfIntegers FSklepyOpiekuna{};
};

// What stays of a connection that the server has dropped.
struct TSLVUtraconaSesja {
    TSLVUzytkownik Uzytkownik;
    int SesjaId;
    bool Odziedziczona;
    AnsiString Polaczenie, Stanowisko, WersjaBazy;
    TMacSetOfIntegers Struktura;    // its changes
};

// One connection of a program to a shop database: its links, user, session and permissions.
// Every statement of every link passes the routing, which fits it to the engine, guards read-only connections and keeps
// the log.
//
// The class follows the life of a program: make, connect and log in, read and write, transactions, event log, the user
// and his rights, settings, leave. Windows come next, and last what the library itself and upgrade programs call.
// Smaller headings name the file of each group. A field stands with the subject that changes it; others only read it.
//
// Threads may share the object: their statements take turns, and one of them at a time has a transaction open. Who must
// not wait borrows a link. Failures are exceptions: ESLVDBError with a number of USLVDBEr.h from the library,
// EMException with the engine's own words from a link; EAbort means that the user knows already. Pointers are never
// null but where a comment allows it.
class TSLVBazaDanych : public TObject, public TSLVUzytkownik {
    RTL_CLASS(TSLVBazaDanych, TObject)

    // ==== Make ====
    // Touches no server, and raises nothing. The end of the object disconnects it and raises nothing either.

    // Object: db/baza_danych.cpp
    // The type is one of TSLVTypAplikacji, or a number of the host's own.
    TSLVBazaDanych(int typAplikacji, const AnsiString& wersjaProgramu, int maskaProcesorow);
    TSLVBazaDanych(const TSLVBazaDanych&) = delete;
    TSLVBazaDanych& operator=(const TSLVBazaDanych&) = delete;
    ~TSLVBazaDanych() override;

    // The mask of the switch "procesor", else of the machine's settings, else the given one; 0 leaves all processors.
    static void SLVUseOneProcessor(const AnsiString& klucz, int typAplikacji, int maska);

    const int TypAplikacji;
    const TSLVAplikacja& Aplikacja;      // what programs of this type do
    const AnsiString FWersjaProgramu;    // four numbers with points between them

    // ==== Connect and log in ====
    // Connecting raises when the shop cannot be reached or the user may not log in. The object is then disconnected,
    // and can try again at once. Connections are called by the names under which they are saved.

    // Without a window: session/laczenie_bez_okna.cpp
    // As the active user of that identifier. When there is none: as the first administrator, unless "dokladnie".
    void PolaczBezOkna(const AnsiString& nazwa, const AnsiString& identyfikator, bool dokladnie);
    void PolaczBezOknaSerwis(const AnsiString& nazwa);
    void PolaczBezSesji(const AnsiString& nazwa);

    // State of the connection: db/baza_danych.cpp, db/polaczenie.cpp
    bool GetPolaczenieAktywne();           // a dropped connection is cleared away first
    bool SprawdzCzyPolaczenieAktywne();    // asks the server; never raises

    // When the server was away: session/powrot.cpp
    // Goes on in the session that was lost, as the same user; harmless while the connection works. False when that
    // can't be, because the session has been ended or the database is another one. Work that was in a transaction is
    // lost: every statement raises, on each thread, until it is rolled back. While another thread connects, this raises
    // 1002: try again later.
    bool PolaczPonownie();

    std::unique_ptr<TSLVUtraconaSesja> FUtraconaSesja;    // null: none, or disconnected on purpose

    const std::unique_ptr<TMOdbcLink> FLinkGlowny;
    TSLVRodzajBazyDanych FRodzajBazyDanych = SYBASESQLANY;
    AnsiString FNazwaPolaczenia;
    AnsiString FUzytkownikBazy;    // the engine's account
    AnsiString FWersjaBazy;        // structure level: 7.0 to 7.3
    bool FTylkoDoOdczytu = false;
    int FStrategiaLadowania = 0;    // of the goods buffer

    // Saved connections: config/polaczenia.cpp
    // Saving makes a connection equal to the set of parameters: what that lacks is deleted.
    static void WczytajPolaczenia(TStringList* lista, bool tylkoZewnetrzne, bool bezLiniiPolecen);
    static void WczytajParametryPolaczenia(TMConfig* parametry, const AnsiString& nazwa);
    static void ZapiszParametryPolaczenia(TMConfig* parametry, const AnsiString& nazwa);
    static void UsunPolaczenie(const AnsiString& nazwa);
    // The user's last one, for Polacz. The program saves it after the login.
    static AnsiString WczytajDomyslnePolaczenie();
    static void ZapiszDomyslnePolaczenie(const AnsiString& nazwa);
    static AnsiString OdczytajDomyslnegoUzytkownikaPolaczenia(const AnsiString& nazwa);
    static void ZapiszDomyslnegoUzytkownikaPolaczenia(const AnsiString& nazwa, const AnsiString& uzytkownik);
    static bool CzyPolaczenieRuntime(const AnsiString& nazwa);

    // Connections on the command line: config/linia_polecen.cpp
    // False when the line has none, or a faulty one. Without a password in it, the password is the character 8.
    static bool DekodujParametryPolaczeniaCpar(AnsiString& polaczenie, AnsiString& uzytkownik, AnsiString& haslo);
    static bool ListaZewnBazZCmdLine(TStringList* lista);
    static bool CzyUruchomionoDlaChmury();

    // ==== Read and write ====
    // Statements that read: TZapytanie. With values in them: WykonajSQL. All raise when the engine refuses, or when the
    // connection is gone or read-only; only some questions answer instead, and say so.

    // Statements on the main link: db/polecenia.cpp
    void ExecSQL(const AnsiString& sql);
    // A text as it must stand in statements on this connection; -1: no limit.
    AnsiString Literal(const AnsiString& tekst, int limit = -1) const;
    void PowiazQuery(TKMQuery* query);      // to the main link; null is ignored
    void PowiazModul(TComponent* modul);    // all queries that it owns; null is ignored

    // Engine differences in everyday statements: db/dialekt.cpp
    TDateTime PobierzCzasSerwera();
    int PobierzAutoId();                   // of the last insert on the main link; -1 none
    void UstawIncrementDlaPostgreSQL();    // sequences go on after the largest value
    AnsiString DateAdd(const AnsiString& data, const AnsiString& dni, bool samaData) const;
    static AnsiString WygenerujUUID(bool zPrefiksem);

    // Temporary tables, seen only by the link that made them: db/tabele_tymczasowe.cpp
    void PrzygotujTabeleTempIdsy(const AnsiString& nazwa);
    void ZaladujTempIdsy(const AnsiString& nazwa, const TMacSetOfIntegers& idsy);
    AnsiString UtworzSelectSQLZTabeliTemp(const AnsiString& nazwa) const;
    void UsunTabeleTempIdsy(const AnsiString& nazwa);
    // The link may be null: the main one.
    void TempTabCreate(const AnsiString& nazwa, const AnsiString& kolumny, const AnsiString& klucz, TMOdbcLink* link);
    void TempTabDrop(const AnsiString& nazwa, TMOdbcLink* link);
    AnsiString TempTabName(const AnsiString& nazwa) const;

    // Links for other threads: db/sklonowane_linki.cpp
    // A borrowed link belongs to the borrower until it is given back, and to its shop for good, also when the main link
    // has gone on to another. Borrow and give back from one thread at a time.
    TMOdbcLink* WypozyczSklonowanyLink();
    void ZwrotSklonowanegoLinku(TMOdbcLink* link, bool zachowaj);
    void WyczyscSklonowaneLinkiDoDyspozycji(bool zostawJeden);

    // Connection log and diagnostics: db/log_polaczenia.cpp
    void LogujKomunikat(const AnsiString& komunikat);    // from any thread; never raises
    void UstawOstatniKontekst(const AnsiString& kontekst);
    AnsiString KontekstDump(AnsiString& kontekst);    // for error reports, with the last statements

    // ==== Transactions ====
    // One at a time, on the main link. TTransakcja ends them in any case. Beginning a second one raises, and so does
    // ending one that isn't open. When the connection breaks in KoniecTransakcji, the work may be stored all the same.

    // db/transakcje.cpp
    void StartTransakcji();
    void KoniecTransakcji();
    // Never raises. A thread that has begun some itself leaves those of other running threads alone.
    void WycofTransakcji();
    bool GetCzyWTransakcji() const;
    int GenerujPMIdWTransakcji(bool& gotowe, int towId);    // next batch number of a goods item

    // Deadlocks, for hosts that repeat their work: db/zakleszczenia.cpp
    static bool CzyJestDeadlock(const AnsiString& tekst);
    static bool CzyPowtorzycPoDeadlocku(const Exception* wyjatek);

    // ==== Event log ====
    // Entries are written within the open transaction or one of their own, also on read-only connections. sklepId: -1
    // for none. Actions have their numbers from actions/USLVAkc.cpp; SLVOpisAkcji of USLVAkc.h tells their names.

    // session/zdarzenia.cpp
    // Returns the entry's id, or -1 when it wasn't needed.
    int RejestrujZmiane(int akcja, const AnsiString& tekst, TSLVTabela tabela, int id, int sklepId,
                        const AnsiString& komentarz);
    void RejestrujZmianeSzybko(int akcja, const AnsiString& tekst, TSLVTabela tabela, int id,
                               int sklepId);    // for frequent entries: a single insert
    int WewnZarejestrujZdarzenie(const int& sesjaId, int akcja, const AnsiString& tekst, TSLVTabela tabela, int id,
                                 int sklepId, const AnsiString& komentarz, bool zwrocId);
    // Keeps the earliest date of a document that was entered later, where the shop watches it.
    void EwentualnieZapiszWczesniejszaDateDokWTransakcji(TDateTime dataDokumentu, TDateTime dataOdniesienia);

    void WewnSprawdzZegar();    // has the server's clock gone back? At most once a minute; never raises

    uint32_t FTickSprawdzeniaZegara = 0;    // when the server's clock was last checked; 0 never
    bool FZegarPoTransakcji = false;        // the check waits for the end of the open transaction
    int FStanPoprzedniejDatyDok = 0;        // is there a row for back-dated documents? 0 not yet asked, 1 yes, -1 no

    // Sessions, to which the entries belong: session/sesje.cpp
    // In a session that lasts for this entry, of an administrator when there is one, where nobody has logged in.
    void RejestrujZmianeBezSesji(int akcja, const AnsiString& tekst, TSLVTabela tabela, int id, int sklepId);
    bool WczytajSzczegolySesji(int sesjaId, int& uzId, AnsiString& identyfikator, AnsiString& stanowisko,
                               int& typAplikacji, AnsiString& wersja, TDateTime& pierwszyWpis, TDateTime& ostatniWpis);
    void OdziedziczSesjeZTegoPolaczenia(TSLVBazaDanych* inna);
    void KolejnaSesja();    // for another user, who is set and loaded already

    int FSesjaId = -1;                   // -1: none
    bool FSesjaOdziedziczona = false;    // taken over from another object, which will end it

    // ==== One at a time ====
    // Work that must not go on twice on one database, whatever workstations it is started on. It needs a session.

    // The label agent: session/ochrona_agenta.cpp
    // Raises where another agent gave a sign of life within ten minutes. From then on KontynuujOchroneAgenta gives ours,
    // at most every 15 seconds however often it is called; when it says that the place is lost, leave. Odlacz frees it.
    void RozpocznijOchroneAgenta();
    void KontynuujOchroneAgenta();
    // For an agent that cannot reach the database any more: its next start on this machine need not wait ten minutes.
    static void AwaryjnieZakonczOchronyAgenta(int sesjaId, const AnsiString& polaczenie);

    uint32_t FTickOchronyAgenta = 0;    // of the last sign of life; 0 none

    // Settling a period, or undoing it: session/rozliczanie_okresu.cpp
    // Raises where somebody settles already. A settlement lasts until its end, also when its program is gone: whether it
    // still lives, the time of its last sign of life tells, and any workstation may then remove it.
    void PoczatekRozliczaniaOkresu(int zmiana, TDateTime nowaData);
    void PodtrzymanieRozliczaniaOkresu();    // the sign of life; raises when the settlement has been removed
    void KoniecRozliczaniaOkresu();          // of our own; else nothing
    void AwaryjnieUbijRozliczanieOkresu();
    void UsunWpisyORozliczaniuOkresuWTransakcji();
    // All times are the server's.
    bool CzyTrwaRozliczanieOkresu(int& zmiana, TDateTime& nowaData, int& sesjaId, TDateTime& start,
                                  TDateTime& podtrzymanie, TDateTime& teraz);
    // Until when no settlement may start by itself; 0: it may.
    bool CzyJestBlokadaAutomatycznegoRozliczaniaOkresu(TDateTime& doKiedy);
    void UstawBlokadeAutomatycznegoRozliczaniaOkresu(TDateTime doKiedy);

    // ==== The user and his rights ====
    // What is loaded once per login answers without the server; the rest reads, and raises as statements do.

    // The logged-in user: session/uzytkownik.cpp
    TSLVUzytkownik& Uzytkownik() { return *this; }
    void OdswiezDaneUzytkownika(bool zmienJezyk);    // of FUzId; also loads what the user may do
    // None behind a broken line: a window asks as it opens, else its button stays grey, and F2 can't connect again.
    TSLVUprawnienia GetUprawnienia() const { return FUprawnienia; }
    TSLVUprawnienia GetDostepneUprawnienia() const { return FDostepneUprawnienia; }
    AnsiString ZakodowaneHasloBiezacegoUzytkownika();
    AnsiString KodKartyBiezacegoUzytkownika();

    // Permissions, warehouses and supervised shops: permissions/
    int GetIleMagazynowUzytkownika() const { return FMagazynyUzytkownika.GetCount(); }
    int GetMagazynyUzytkownika(int i) const { return FMagazynyUzytkownika.GetValues(i); }
    bool CzyPrzydzielonyUzytkownikowiMagazyn(int magId) const { return FMagazynyUzytkownika.Contains(magId); }
    int GetIleSklepowOpiekuna() const { return FSklepyOpiekuna.GetCount(); }
    int GetSklepyOpiekuna(int i) const { return FSklepyOpiekuna.GetValues(i); }
    void WczytajUprawnieniaUzytkownika(TSLVUprawnienia& zbior, int sklepId, int id, bool wgSklepu);
    void WczytajDostepneUprawnieniaUzytkownika(TSLVUprawnienia& zbior, int uzId);
    void WczytajDostepneUprawnieniaRoliUzytkownika(TSLVUprawnienia& zbior, int rola);
    void WczytajUprawnieniaRoliUzytkownika(TSLVUprawnienia& zbior, int sklepId, int rola);
    int WczytajKonfigRegTypZapisuRoliUzytkownika(int rola);
    void WczytajPrzydzialUzytkownikaDoMagazynow(TMacSetOfIntegers& zbior, int sklepId, int uzId);
    void WczytajSklepyOpiekuna(TMacSetOfIntegers& zbior, int sklepId, int uzId);
    void WczytajOpiekunowSklepu(TMacSetOfIntegers& zbior, int sklepId);

    // Passwords, stored in a coded form that fits one identifier: session/hasla.cpp
    AnsiString KodujHasloUzytkownika(const AnsiString& identyfikator, const AnsiString& haslo);
    bool CzyZgadzaSieHasloUzytkownika(const AnsiString& identyfikator, const AnsiString& haslo,
                                      const AnsiString& zakodowane) const;
    AnsiString RekodujHasloUzytkownikaPoZmianieIdentyfikatora(const AnsiString& stary, const AnsiString& nowy,
                                                              const AnsiString& zakodowane) const;
    // The identifier when it cannot be decoded.
    AnsiString DekodujHasloUzytkownika(const AnsiString& identyfikator, const AnsiString& zakodowane) const;
    AnsiString HasloDealera() const;    // for service work at this installation

    // ==== Settings ====
    // Static ones belong to this machine or to its user, and need no connection. Reading never raises for a value that
    // is missing. Before settings of the machine are written, TestPrzedZapisemLocalMachine asks whether the program
    // may. A set of settings is a TMConfig (tollib/TMConfig.h); the program's windows and lists use USlvKoRe.h.

    // Settings in the database, table Konfig and the resource tables: config/konfig.cpp
    // Reading empties what the set held before. Writing makes the group equal to the set: read it first, or what the
    // set lacks is deleted. It changes only the rows that differ, within the open transaction or in one of its own.
    void WczytajKonfiguracje(TMConfig* zbior, const AnsiString& grupa, bool komentarz);
    void ZapiszKonfiguracje(TMConfig* zbior, const AnsiString& grupa);
    void SzybkoOdswiezKonfiguracje(TMConfig* zbior, const AnsiString& grupa);
    void WczytajGrupyKonfiguracji(TStringList* lista);
    void WczytajKonfiguracjeZZasob(TMConfig* zbior, int kodTabeli, int id);
    void ZapiszKonfiguracjeDoZasob(TMConfig* zbior, int kodTabeli, int id);
    void WczytajKonfiguracjeJakZZasob(TMConfig* zbior, int kodTabeli, int id, const AnsiString& tabela, int sklepId);
    void ZapiszKonfiguracjeJakDoZasob(TMConfig* zbior, int kodTabeli, int id, const AnsiString& tabela, int sklepId);

    // The outside goods catalogue: config/zewn_baza_towarow.h
    // What is stored for the shop; false when something is missing that the kind of catalogue needs.
    bool OdczytajKonfPolaczeniaZewnBazyTowarow(AnsiString& polaczenie, AnsiString& login, AnsiString& haslo,
                                               AnsiString& token, int& rodzaj);

    // Workstation name and the test before machine-wide settings are written: config/nazwa_stanowiska.cpp
    static AnsiString OdczytajNazweStanowiska();
    static void FiltrujNazweStanowiska(AnsiString& nazwa);
    void OdswiezNazweStanowiska();
    static int PorownajNazwyStanowisk(const AnsiString& a, const AnsiString& b);
    bool CzyNazwaStanowiskaJest(const AnsiString& nazwa) const;
    void ZmienNazweStanowiska(const AnsiString& nazwa);
    static void TestPrzedZapisemLocalMachine(bool pokaz);    // aborts silently when this program may not write there

    AnsiString FNazwaStanowiska;

    // Language of texts for people, one for the program: config/jezyk.cpp
    // Either LangInit or LangUse comes first. No text may be asked for on another thread meanwhile.
    static void LangInit();
    static void LangUse(const AnsiString& kod);
    static AnsiString LangValidate(const AnsiString& tekst, int od);
    static AnsiString LangUsed();
    static AnsiString DefaultLang();
    static void LangFree();
    static void PrzygotujZasobyJezykoweDlaWydruku(const AnsiString& kod);

    // Font sizes of the programs, which also scale the windows: config/USLVRc.cpp
    static void OdswiezKonfiguracjeElementowInterfejsu();    // from the user's settings
    static TSLVWlasnosciInterfejsu* KonfiguracjaElementuInterfejsu(TSLVElementInterfejsu element);    // null: unknown
    static bool CzySkalowanieOkien(int& wielkosc, int& domyslna);
    static int SkalujOdleglosc(int odleglosc);    // pixels of the design as pixels of a scaled window
    static TSLVKonfiguracjaWlasnosciInterfejsu FKonfiguracjaWlasnosciInterfejsu;

    // Pictures of the programs and photo folders: config/obrazy.cpp
    // "Wydanie" is the edition of the installed product, 0 the standard one. A default is told by the answer or the
    // flag.
    static AnsiString NazwaWRejestrzeDlaTypuZdjec(TSLVTypZdjec typ);
    static AnsiString OdczytajKatalogZdjec(const AnsiString& polaczenie, TSLVTypZdjec typ);
    static void ZapiszKatalogZdjec(const AnsiString& polaczenie, const AnsiString& katalog, TSLVTypZdjec typ);
    static AnsiString WczytajDomyslnaSciezkeBitmapyPulpitu(int typAplikacji, bool makro,
                                                           int wydanie);    // makro: "<BINARIA>\..."
    static AnsiString WczytajDomyslnaSciezkeBitmapyStartowej(int typAplikacji, bool makro, bool wgWydania, int wydanie);
    static int WczytajDomyslneLogoOpis(int typAplikacji, int wydanie);
    static AnsiString WczytajSciezkeBitmapyPulpitu(bool& domyslna, int typAplikacji, const AnsiString& polaczenie,
                                                   int wydanie);
    static AnsiString WczytajSciezkeBitmapyStartowej(bool& domyslna, int typAplikacji, const AnsiString& polaczenie);
    static void ZapiszSciezkeBitmapyPulpitu(bool domyslna, const AnsiString& sciezka, int typAplikacji,
                                            const AnsiString& polaczenie);
    // With wgWydania only the edition is kept, for the connection; else only the path, for the program.
    static void ZapiszSciezkeBitmapyStartowej(bool domyslna, const AnsiString& sciezka, int typAplikacji,
                                              bool wgWydania, int wydanie, const AnsiString& polaczenie);

    // Settings of the background services on this machine: config/uslugi.cpp
    // A reader answers whether the service is set up.
    static bool OdczytajUstawieniaSerKas(AnsiString& polaczenie, bool& autostart, int& sekundyPonowienia,
                                         bool& kolejkowanie);
    static void ZapiszUstawieniaSerKas(const AnsiString& polaczenie, bool autostart, int sekundyPonowienia,
                                       bool kolejkowanie);
    static AnsiString OdczytajUzytkownikaSerKas(const AnsiString& polaczenie);
    static void ZapiszUzytkownikaSerKas(const AnsiString& polaczenie, const AnsiString& uzytkownik);
    static bool OdczytajUstawieniaAgenta(AnsiString& polaczenie, bool& autostart, int& sekundyPonowienia,
                                         int& minutyPrzerwy);
    static void ZapiszUstawieniaAgenta(const AnsiString& polaczenie, bool autostart, int sekundyPonowienia,
                                       int minutyPrzerwy);
    static AnsiString OdczytajUzytkownikaAgenta(const AnsiString& polaczenie);
    static void ZapiszUzytkownikaAgenta(const AnsiString& polaczenie, const AnsiString& uzytkownik);

    // The folder through which the till server talks to the devices of a connection. It is written for saved ones only.
    static AnsiString OdczytajKatalogUrzadzen(const AnsiString& polaczenie);
    static void ZapiszKatalogUrzadzen(const AnsiString& polaczenie, const AnsiString& katalog);

    // The day-closing services: one without a number, further ones with a number each.
    static bool DomyslneUstawieniaUslugiZamykaniaDnia(int& sekundyStartu, int& sekundyPonowienia, int& minutyPrzerwy);
    static bool PoprawUstawieniaUslugiZamykaniaDnia(int& sekundyStartu, int& sekundyPonowienia,
                                                    int& minutyPrzerwy);    // true: changed
    static bool OdczytajUstawieniaUslugiZamykaniaDnia(AnsiString& polaczenie, AnsiString& uzytkownik,
                                                      int& sekundyStartu, int& sekundyPonowienia, int& minutyPrzerwy,
                                                      const AnsiString& numer);
    static void ZapiszUstawieniaUslugiZamykaniaDnia(const AnsiString& polaczenie, const AnsiString& uzytkownik,
                                                    int sekundyStartu, int sekundyPonowienia, int minutyPrzerwy,
                                                    const AnsiString& numer);
    static void OdczytajListeUslugZamykaniaDnia(AnsiString& lista);    // numbers separated by ";"
    static void ZapiszListeUslugZamykaniaDnia(const AnsiString& lista);

    // Exchange of data with the outside system. Texts and the time of day that are not stored keep the caller's value.
    static bool OdczytajUstawieniaUslugiREVU(AnsiString& polaczenie, AnsiString& uzytkownik, int& minutyStartu,
                                             int& sekundyWymiany, int& poziomLogowania, AnsiString& bazaREVU,
                                             AnsiString& uzytkownikREVU, AnsiString& hasloREVU,
                                             AnsiString& typyPlatnosci, TDateTime& poraEksportu);
    static void ZapiszUstawieniaUslugiREVU(const AnsiString& polaczenie, const AnsiString& uzytkownik, int minutyStartu,
                                           int sekundyWymiany, int poziomLogowania, const AnsiString& bazaREVU,
                                           const AnsiString& uzytkownikREVU, const AnsiString& hasloREVU,
                                           const AnsiString& typyPlatnosci, TDateTime poraEksportu);
    static bool OdczytajImportWszystkiegoUslugiREVU();
    static void ZapiszImportWszystkiegoUslugiREVU(bool wszystko);

    // Checking that contractors pay tax, set for each connection. What is not stored keeps the caller's value.
    static void WczytajUstawieniaCzynnyPodatnik(const AnsiString& polaczenie, AnsiString& uzytkownik,
                                                int& sekundyPonowienia, int& cyklicznaWeryfikacja, int& importDanych,
                                                bool& kontaBankowe, int& priorytetAdresu, bool& dataTylkoKontrahentow,
                                                bool& zmiana);
    static void ZapiszUstawieniaCzynnyPodatnik(const AnsiString& polaczenie, const AnsiString& uzytkownik,
                                               int sekundyPonowienia, int cyklicznaWeryfikacja, int importDanych,
                                               bool kontaBankowe, int priorytetAdresu, bool dataTylkoKontrahentow,
                                               bool oznaczZmiane);

    // States of services, 0 (missing) to 4 (running): config/sterowanie_uslugami.cpp. They never raise.
    static int PobierzStatusUslugi(const AnsiString& nazwa);
    static AnsiString PobierzStatusUslugiTxt(int stan);
    static bool ZnajdzUslugePoNazwie(const AnsiString& tekst, bool calaNazwa);    // else the name contains the text

    // Other programs of the family, folders, command line: session/programy.cpp
    static AnsiString OkreslSciezkeDoSterownikow();    // both end with "\"
    static AnsiString WczytajSciezkeDoBinariow();
    void UruchomZewnProgramPrzekazujacHaslo(const AnsiString& program);
    bool DekodujParametryWywolaniaZewnProgramu(AnsiString& polaczenie, AnsiString& uzytkownik, AnsiString& haslo);
    static AnsiString GetPathFromCmdLine(const AnsiString& tekst, int od);
    static void PrzekierujMojFocusNaProces(uint32_t proces);
    static bool SprawdzCzySaAutoNaprawyZCmdLine();    // started for a repair: asks nobody

    // ==== Leave ====
    // db/polaczenie.cpp
    void Odlacz();    // rolls back what is open and ends the session; allowed in any state

    // ==== Windows ====
    // Only in programs that link the library with windows; on the thread of the windows.

    // Login, and who sits in front of the program: session/okna/
    // The login window. With a name of all three no window is seen, unless the login fails. Who gives up leaves the
    // object disconnected, without an exception.
    void Polacz(const AnsiString& nazwaPolaczenia, int liczbaProb, const AnsiString& identyfikator,
                const AnsiString& haslo, bool moznaZmienicPolaczenie);
    // These return when the person has done it, and abort silently when he gave up.
    void ZmianaUzytkownika();    // on the open connection, with a new session; a failure leaves the former user
    void WeryfikacjaHasla(int liczbaProb);
    bool WeryfikacjaHaslaPrzedOperacjaSerwisowa(int liczbaProb, bool naWierzchu);    // which cannot be undone
    // The user's own. False when he gave up. The number has no meaning.
    bool ZmianaHasla(int);
    bool ZmienKodKarty(int);

    // Settings: settings/. True when the user saved them and closed the window.
    static bool KonfigurujElementyInterfejsu();           // font sizes
    bool KonfigurujSciezkeBitmapyPulpitu(int wydanie);    // start picture and wallpaper of this program
    bool PokazKonfiguracjeUslugiSerwerKasowy();           // the till server
    bool KonfigurujUstawieniaUslugiZamykaniaDnia();
    // The Agent. The first entry of the list stands for no print server. The two questions to the program are described
    // in FSlvDBUA.h; either may be missing.
    bool PokazKonfiguracjeUslugiAgenta(
        TStringList* serweryWydruku, bool buforEtykiet, bool zAkcjamiQN,
        std::function<bool(const AnsiString& serwer, bool& juzWybrany, int& gdzie)> sprawdzSerwer,
        std::function<void()> konfigurujDrukarkiQN);
    // The outside goods catalogue. The two questions to the program are described in FSlvDBTw.h; either may be missing.
    bool KonfigurujUstawienieZewnBazaTowarow(
        bool dostepnyEuroPlatform, bool dostepnyMakro, const AnsiString& tokenHosta,
        std::function<bool(int pytanie)> komunikat,
        std::function<int(int rodzaj, const AnsiString& adres, const AnsiString& tekst)> testUslugi);
    // This workstation: its name, its till server and Agent, and the KSeF token unless that is null. The last four are
    // described in FSlvStan.h; each may be missing. The token comes back as it was edited, also without saving.
    bool KonfigurujNazweStanowiska(
        AnsiString* token, const AnsiString& pomocTokenu, std::function<bool(AnsiString& komunikat)> generujTokeny,
        std::function<void(const AnsiString& stanowisko, bool poZapisie)> konfigurujCertyfikaty,
        std::function<bool(AnsiString& opis)> czyJestCertyfikat,
        std::function<bool(AnsiString& konfiguracja, AnsiString& pochodzenie, AnsiString& data)> podajTokenDostepowy);

    // The bar-code reader of this workstation: settings/FSLVDBRd.h says how a program reads it
    TFmSLVDBCzytnik* GetCzytnik();    // made by the first of these calls
    bool GetCzytnikZainstalowany();
    bool GetCzytnikObslugiwany();
    void PokazKonfiguracjeCzytnika(bool otworzPonownie);
    void AplikacjaJestTerazAktywna(bool aktywna);
    bool PodajKodDlaOknaWTimerze(void* okno, AnsiString& kod, TDateTime najstarszy, bool tylkoPierwszy);

    // The one look of all windows: ui/wyglad_okien.cpp
    enum TSLVSubstylOkna { substylBezZmianyWysokosci = 0, substylZeZmianaWysokosci = 1 };
    static void ZastosujNowyWygladKontrolek(TForm* okno, TSLVSubstylOkna substyl);
    static void OdswiezKontrolkiPoResize(TForm* okno);
    // Labels that keep their distance from the right or lower edge must not fit their size while the form is scaled.
    // The list, null when there are none, goes back to the second call, which frees it.
    static TList* WylaczAutoSizeLabelkomRownanymDoPrawej(TForm* okno);
    static void WlaczAutoSizeLabelkomRownanymDoPrawej(TList* lista);

    // ==== For the library itself and for upgrade programs ====
    // Steps of what stands above. Each raises, and leaves the connection as it is, unless a comment says more.

    // Connecting step by step: db/polaczenie.cpp
    // Odlacz, then the parameters of the saved connection, then WewnPolacz.
    void DostosujDoParametrowPolaczenia(TMConfig* parametry, const AnsiString& nazwa);
    // After a failure the link may stay connected; the next attempt begins with Odlacz. Once it is connected, other
    // threads wait until the lock goes.
    void WewnPolacz(std::unique_lock<TTurnLock>& kolejka);
    void WewnPolacz()
    {
        std::unique_lock<TTurnLock> kolejka;
        WewnPolacz(kolejka);
    }
    void PrzygotujLinkPrzedPolaczeniem(TMOdbcLink* link);
    void RodzajBazyDanychDostosujLink(TMOdbcLink* link);
    static AnsiString HasloBazy();
    AnsiString GetOdbcDsn() const { return FLinkGlowny->GetDataSourceName(); }
    AnsiString ParametryPolaczenia();    // data source, account and password as a connect text

    // Called first when parameters are applied; may change them.
    std::function<void(TSLVBazaDanych* baza, TMConfig* parametry, const AnsiString& nazwa)>
        OnDostosujParametryPolaczenia;

    // Sessions step by step: session/sesje.cpp
    int WewnZarejestrujPoczatekSesji();    // a failure disconnects
    void WewnZarejestrujKoniecSesji(int sesjaId);
    // Brings the shop's data along first when the program is newer; a failure disconnects.
    void WewnRozpocznijSesje();

    // Engine kinds and application names: db/silniki.cpp, db/typy_aplikacji.cpp
    const TSilnik& Silnik() const;    // the properties of this connection's engine: db/silniki.h
    static TSLVRodzajBazyDanych DekodujRodzajBazyDanych(const TMConfig* parametry);
    static AnsiString NazwaRodzajuBazyDanych(int rodzaj);
    static AnsiString TypAplikacji2ConnectString(int typAplikacji);

    // Texts of statements: db/polecenia.cpp, db/przepisywanie.cpp
    static bool IsThisABatchSelect(const AnsiString& sql);
    static AnsiString ZamienTopNaLimit(const AnsiString& sql);

    // Each suspension needs its restoration, also after a failure: TBezOchronyOdczytu and TBezLogu see to it. The guard
    // of a borrowed link is suspended only for the thread that asked for it.
    void NeutralizujTylkoDoOdczytu() { ZmienNeutralizacje(1); }
    void PrzywrocTylkoDoOdczytu() { ZmienNeutralizacje(-1); }
    void ZablokujLog() { ++FLicznikBlokadyLogu; }
    void OdblokujLog() { --FLicznikBlokadyLogu; }

    // State of the engine's session, set on every new link: db/sesja_silnika.cpp
    void DostosujLinkPoPolaczeniu(TMOdbcLink* link);
    bool DlaLinkuSprawdzCzyJestFunkcjaONazwie(TMOdbcLink* link, const AnsiString& nazwa);
    bool DlaLinkuSprawdzCzyWylaczoneWielkoscLiterMariaDB(TMOdbcLink* link);
    void WeryfikacjaIstniejacychFunkcjiMySQL(TMOdbcLink* link);
    void UwolnijFunkcjeOdTworcy(TMOdbcLink* link);

    // What the database holds: db/katalog_bazy.cpp
    bool SprawdzCzyJestTabelaONazwie(const AnsiString& tabela);
    // Reads the columns of the rows that meet the condition, so give one that no row meets.
    bool SprawdzCzyJestKolumnaONazwieWTabeliONazwie(const AnsiString& kolumna, const AnsiString& tabela,
                                                    const AnsiString& warunek);
    bool SprawdzCzyJestPoleTowarZmianaIstotna();
    bool SprawdzCzyTypPolaKolumnyWTabeliSieZgadza(const AnsiString& kolumna, const AnsiString& tabela,
                                                  const AnsiString& typ);
    bool SprawdzCzyJestFunkcjaONazwie(const AnsiString& nazwa);
    bool CzySybase5(bool zglosBlad);
    bool CzySybaseRuntime(bool zglosBlad);
    bool SprawdzCzyJestUpgradeStruktury(int numer, bool zglosBlad);
    bool CzyBylUpgradeStruktury_7_3(int numer);
    bool SprawdzCzySaZmianyDlaPartiiMag(bool zglosBlad);
    void PobierzListeTabel(TStringList* lista);    // appends
    static bool CzyMoznaZapisacPlikWKatalogu(const AnsiString& katalog);

    // Structure upgrade: schema/upgrade_struktury.cpp; older upgrades that are required: schema/wymagane_upgrade.cpp
    void UpgradeujStruktureBazyZ_7_2_Do_7_3();
    void WykonajOdpowiednieUpgradeStrukturyBazy_7_3(bool klepsydra);
    void WewnUpgradeDowngrade(const AnsiString& dodatkowyParametr, TFmSLVDBProgress* postep);    // null: no window
    void SprawdzCzyUpgradeWykryty(int numer, bool tylkoInformacja, const AnsiString& dodatkowyParametr,
                                  TFmSLVDBProgress* postep);

    TMacSetOfIntegers FWykonaneZmianyStruktury;

    // Programs that make or undo the older upgrades: schema/programy_upgrade.cpp
    static AnsiString NazwaProgramuUpgrade(int numer, bool zPodkatalogiem);
    static void UruchomUpgradeLubDowngrade(int numer, bool downgrade, const AnsiString& polaczenie,
                                           const AnsiString& dodatkowyParametr);

    // Software elsewhere in the shop network that an upgrade needs first: schema/warunki_upgrade.cpp
    // False when the user declines the upgrade. The queries are bound to the connection, and closed afterwards.
    static bool PokazKomunikatPrzedUpgradeJesliTrzeba(TSLVBazaDanych* baza, int numer, bool tylkoInformacja);
    static bool CzyDzialalOstanioSlvReplNaTejBazie(TSLVBazaDanych* baza, int dni);
    // The version in use is given back when it is too old.
    static bool CzyWersjaPOSZgodna(TKMQuery* query, int numer, const AnsiString& wzorzec, const AnsiString& minimum,
                                   AnsiString& zapisana);
    static bool CzyWersjaReplikacjiZgodna(TKMQuery* query, int numer, const AnsiString& klucz,
                                          const AnsiString& minimum, AnsiString& zapisana);
    static bool CzyJestWBazieAktywnaKasaVANTOR7(TKMQuery* query);
    static bool CzyToCentrala(TKMQuery* query);
    static int IleSklepowWSieci(TKMQuery* query);

    // After a login, what is wrong with the network's software or the server: schema/ostrzezenia.cpp
    void JesliTrzebaPokazKomunikatPoZalogowaniu();
    static void PokazKomunikatOPrzekroszczeniRozmiaruBazyExpress(TSLVBazaDanych* baza);

    // Older upgrades, detected by their records: schema/starsze_upgrade.cpp
    void UsunWykryteUpgrade();
    void WczytajPrzeprowadzoneUpgradeyWpisow();
    void DodajWykrytyUpgrade(int numer, const AnsiString& nazwa, bool spoko);
    int IleWykrytychUpgrade() const;
    int SubwersjaWykrytegoUpgrade(int i) const;
    AnsiString NazwaWykrytegoUpgrade(int i) const;
    bool CzyWykrytyUpgradeJestSpoko(int i) const;
    bool CzyUpgradeWykryty(int numer);    // reads the records at the first question after a connect
    static bool ZnajdzZnanyUpgradeWgSubwersji(int numer, AnsiString& nazwa);
    void ZmienWpisOUpgradzie(int numer, bool dodaj, bool spokoSLV, bool spokoJSLVRepl, bool spokoVantor);

    bool FWczytanoUpgradeyWpisow = false;
    std::vector<TSLVWykrytyUpgrade> FWykryteUpgrade;
    TMacSetOfIntegers FWykryteUpgradeOznaczone;    // those that this program puts up with

private:
    const TSilnik& Silnik(const TMCustomDBLink* link) const;    // that the link is connected to: db/silniki.cpp

    // Connection: db/polaczenie.cpp
    void ZastosujParametry(const TMConfig& parametry);
    void OkreslWersjeBazy();
    void WyczyscStanPolaczenia();
    void WewnOdlacz();    // keeps what PolaczPonownie needs

    // Held by the thread that clears a broken connection away, or connects again. The server may be silent meanwhile:
    // nobody waits for long, a new login ten seconds at most.
    std::recursive_timed_mutex FPowrot;

    // Lending: db/sklonowane_linki.cpp
    std::unique_ptr<TSklonowanyLink> WolnyAlboNowyLink();
    void ZakonczWypozyczanie();    // also: what is lent will not come back to the pool

    std::atomic<bool> FWypozyczanie = false;    // from the end of connecting until the next disconnection begins
    std::vector<std::unique_ptr<TSklonowanyLink>> FSklonowaneLinki;    // idle; the last one was given back last
    int FNumerPolaczenia = 0;
    std::shared_ptr<void> FStylLiteralow;    // the program's literals suit an engine while some connection holds this

    std::shared_ptr<TFmSLVDBCzytnik> FCzytnik;    // null until asked for; settings/

    // Transactions: db/transakcje.cpp
    void WykonajBezOchrony(const char* sql);    // null: nothing
    void ZanotujWycofanie();

    // Routing: db/polecenia.cpp. Links call it before and after each operation, on their own threads.
    void BazaQuery(TMCustomDBLink* link, AnsiString& sql, TMParams* parametry, TMQueryContext kontekst,
                   const Exception* blad);
    void PrzedOperacja(const TMCustomDBLink* link, AnsiString& sql, const TMParams* parametry, TMQueryContext kontekst);
    void ZanotujOperacje(const AnsiString& sql, const TMParams* parametry, TMQueryContext kontekst);
    void ZalogujBlad(const TSilnik& silnik, const AnsiString& sql, const TMParams* parametry, TMQueryContext kontekst,
                     const Exception* blad);
    bool CzyTylkoDoOdczytu(const TMCustomDBLink* link) const;
    void ZmienNeutralizacje(int o);

    // What it writes down: db/log_polaczenia.cpp
    bool CzyLogowac() const;
    AnsiString NaglowekLogu();
    void ZapamietajStan();    // on the thread of the main link

    std::atomic<int> FLicznikBlokadyLogu{0};

    // Guards all fields below. Link first, then this lock: it is never held while a link works.
    TCriticalSection FSekcjaKrytyczna;
    int FLicznikNeutralizacjiTylkoDoOdczytu = 0;     // of all threads together
    std::map<uint32_t, int> FNeutralizacjeWatkow;    // by thread; what comes to 0 is left out
    TSLVStanOperacji FStanExecSQL, FStanOpen, FStanFetch, FStanBeginUpdate, FStanPrepareUpdate, FStanSendUpdate;
    TSLVOstatniePolecenie FOstatniBatchSelect, FOstatniBeginUpdate, FOstatniExecSQL, FPoprzedniExecSQL;
    int FLicznikTransakcji = 0;    // opened and not ended, also when the connection broke meanwhile
    bool FTransakcjaWycofana = false;
    AnsiString FOstatniKontekst;    // the host's
    const std::unique_ptr<TMLogfile> FPlikLogu;
    struct TStanDlaLogu {
        bool Polaczony = false;
        TSLVRodzajBazyDanych Rodzaj = SYBASESQLANY;
        int SesjaId = -1;
        AnsiString Stanowisko;
    } FStanDlaLogu;
    uint32_t FWatekGlowny = 0;    // which used the main link last; at first the one that made the object
    AnsiString FOstatniNaglowekLogu;
    uint32_t FWatekOstatniegoNaglowka = 0;
    const std::unique_ptr<TOstatnieSQL> FOstatnieSQL;    // null without the switch -LastSQLs
};

inline namespace slvdb {

// Lets writes through on a read-only connection for one scope.
class TBezOchronyOdczytu {
public:
    explicit TBezOchronyOdczytu(TSLVBazaDanych& baza) : FBaza(baza) { FBaza.NeutralizujTylkoDoOdczytu(); }
    ~TBezOchronyOdczytu() { FBaza.PrzywrocTylkoDoOdczytu(); }
    TBezOchronyOdczytu(const TBezOchronyOdczytu&) = delete;
    TBezOchronyOdczytu& operator=(const TBezOchronyOdczytu&) = delete;

private:
    TSLVBazaDanych& FBaza;
};

// Keeps failures out of the connection log for one scope.
class TBezLogu {
public:
    explicit TBezLogu(TSLVBazaDanych& baza) : FBaza(baza) { FBaza.ZablokujLog(); }
    ~TBezLogu() { FBaza.OdblokujLog(); }
    TBezLogu(const TBezLogu&) = delete;
    TBezLogu& operator=(const TBezLogu&) = delete;

private:
    TSLVBazaDanych& FBaza;
};

}    // namespace slvdb
