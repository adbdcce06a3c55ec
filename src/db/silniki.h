#pragma once
#include "rodzaj_bazy.h"
#include "rtl/AnsiString.h"
#include "tollib/SqlScanner.h"

class TMOdbcLink;

inline namespace slvdb {

// A function that our statements call and the engine lacks.
struct TFunkcjaSQL {
    const char *nazwa, *tekst;
    bool robiUpgrade;    // made by the structure upgrade, not at every connect
};

// What every engine needs: one that is forgotten doesn't compile.
using TWymaganySQL = const char (&)[];

// Everything in which the engines differ. In the statements {0}, {1} ... stand for what ZlozSQL puts there;
// "name" is a plain name, "literal" a text with its quotes. A null statement is none.
struct TSilnik {
    const char* kod;      // in saved connections
    const char* nazwa;    // for people

    // Links
    int dialekt;
    int literaly;               // TxTools::DBLiterals once connected; 0: 1, unless others are connected
    int paczka;                 // rows that a batch sends at a time
    bool replikacjaPoJednym;    // the replication program sends single rows
    bool wieleWierszy;          // the driver may fetch several rows at a time
    bool klonyWPuli;            // an idle link may be lent again

    // Statements: how they are read, and what the routing changes in them
    TSqlSyntax skladnia;
    bool limitNaKoncu;               // "top 5" becomes "limit 5" at the end of the select
    bool likeRozrozniaLitery;        // "like" becomes "ilike"
    bool int1ToTyp;                  // Int1 to Int4 name types: columns of that name need quotes
    bool komentarzGubiFormatDaty;    // the date order is set again in front of a leading comment

    // Session and transactions
    const char* sesja[8];
    const char* nazwaProgramu;        // 0 name; where the driver doesn't pass it on
    const char *tryb, *nowszyTryb;    // the second for servers that no longer know the words of the first
    const char* literyTabel;          // must give 1: table names are compared in any letter case
    const char* doTychSamychTabel;    // gives a statement that leads another connection to the tables in use here
    bool funkcjeMajaTworce;           // and run with its rights
    TFunkcjaSQL funkcje[4];
    const char *przedTransakcja, *otwarcieTransakcji, *poTransakcji;
    // First statement of a transaction that locks out other workstations, where the engine ignores the isolation set in
    // front of it. Everyday transactions would fail with it.
    const char* izolacjaWTransakcji;

    // Catalogue
    bool grupyPlikow;            // a database consists of named groups of files
    bool slowaSQLServera;        // new tables may be written with dbo., identity and datetime
    TWymaganySQL tabela;         // 0 name as literal; a row when the table exists
    TWymaganySQL typKolumny;     // 0 table, 1 column, literals; column TypDanych
    const char* typCalkowity;    // what the catalogue calls columns asked for as "int" and "numeric"; null: the same
    const char *wersjaSerwera, *serwerRuntime;    // ask a server for its version and whether it is a runtime edition
    TWymaganySQL funkcja;                         // 0 name as literal, 1 name; column isfunction
    TWymaganySQL listaTabel;                      // of the database in use; the names stand in the first column
    bool tabeleWgWlasciciela;                     // 0 number of DBA, 1 of dbo, 2 of DBA's first table instead
    TWymaganySQL kluczObcy;                       // 0 table, 1 key, literals; a row when the table has it
    // Lock between programs that change one key of the settings; 0 its name, a literal, 1 the seconds to wait for it.
    // Gives 1 when it is this program's. It ends with the transaction, or by the second text behind it: there deadlocks
    // between such locks and rows go unseen, and serializable transactions also lock the places beside their rows.
    const char *zajmijKlucz, *zwolnijKlucz;
    bool czasyCoDoSekundy;            // as the tables keep them: two changes may bear the same time
    TWymaganySQL szerokoscKolumny;    // 0 table, 1 column, literals; column Rozmiar, and Cechy where changes lose them
    const char* zalezneOdKolumny;    // 0 table, 1 column, literals; column Nazwy: what must go before it can be widened
    TWymaganySQL zmianaSzerokosci;    // 0 table, 1 column, 2 width, 3 "null" or "not null", 4 Cechy

    // Upgrades: one program at a time. The first answers at once with 1 when the lock is this program's.
    const char *zajmijUpgrade, *zwolnijUpgrade;
    const char *limitPostoju, *zwyklyLimitPostoju;      // ends the connection of a program that has hung for a minute
    const char *limitCzekania, *zwyklyLimitCzekania;    // 0 ms that a statement waits for tables and rows in use
    const char* zajete;                                 // how the end of such a wait is told
    const char* probyZajecia[2];    // 0 table; refused while others change it, or also while they read it
    // Where a change of a table must take it together with those that refer to it: asks for the statement that does so,
    // column Polecenie; 0 table. The second ends that, and what a probe has taken.
    const char *zajmijTabele, *zwolnijTabele;
    const char* bezSprawdzania;    // in front of a new key that holds no row yet: the table is not copied for it
    // Tables kept from others until the transaction ends, while one is made anew: from being written, and from any use.
    // 0 table. Null where one statement does it all.
    const char *wstrzymajZmiany, *wstrzymajUzycie;

    // Compiling large statements: the first switches it off, column Dotad was "on" before; the second on again.
    const char *bezKompilacji, *znowuKompiluj;

    // Everyday statements
    const char*
        teSameLitery;    // 0 column, 1 literal; added to their comparison where that takes "ą" and "a" for equal
    TWymaganySQL polaczTeksty;    // 0, 1 texts
    const char* bezCzekania;      // in front of a statement in a transaction: refused where others use its rows
    const char* liczbaNaTekst = "cast({0} as {1})";    // 0 number, 1 type; goes with columns of texts
    TWymaganySQL ostatnieId;
    TWymaganySQL ostatniaPartia;              // 0 goods item
    TWymaganySQL dodajDni, dodajDniDoDaty;    // 0 date, 1 number of days, 2 its sign where the number must have none
    bool dniPrzezInterval;                    // a number of days times one day
    TWymaganySQL przedrostekTymczasowej;      // of a temporary table's name
    TWymaganySQL utworzTymczasowa;            // 0 name, 1 columns and key
    bool najpierwUsunTymczasowa;              // where creating does not replace the old one
    TWymaganySQL usunTymczasowa;              // 0 name; a missing table is no error
};

const TSilnik* ZnajdzSilnik(int rodzaj);    // null for a number that is no engine kind
// A second connection with the session and the tables of the first one, which tells the way to them. It waits no longer
// than so many ms for what others have locked.
AnsiString DoTychSamychTabel(TMOdbcLink& pierwszy, const TSilnik& silnik);
void OtworzDrugi(TMOdbcLink& drugi, const TSilnik& silnik, const AnsiString& doTychSamychTabel, int czekanie);
AnsiString NazwaWNawiasach(const AnsiString& nazwa);    // any name, as Microsoft SQL Server takes it
AnsiString PolaczTeksty(const TSilnik& silnik,
                        std::initializer_list<AnsiString> tekstySQL);    // one SQL text of several

}    // namespace slvdb
