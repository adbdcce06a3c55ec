#pragma once
#include <functional>
#include <variant>
#include <vector>

class TSLVBazaDanych;

inline namespace slvdb {

// The form in which the steps of the structure upgrade are written: a step is a list of actions, run from top to
// bottom. Where a table or column is there already, nothing is done and what it holds is skipped. A step that was
// stopped in the middle runs again from its start and makes up what it owes. Empty members may be left out.
//
// Columns are written as for SQL Server, one on a line: name, type, attributes. numeric(9) is an id, identity an id
// that the database gives. In a new table, binary makes a text differ in every letter and its case, where the engine
// would take some for equal. TStruktura makes the engine's own statement of them. A column without attributes keeps a
// blank in front of its comma.

struct Czynnosc;
using Czynnosci = std::vector<Czynnosc>;

// `dalej` holds the keys and indexes that come with a table or column. `wypelnienie` fills it: once, after it was made,
// even when the upgrade stops in between.
struct Tabela {
    const char *nazwa, *kolumny, *klucz, *kolumnyKlucza;
    Czynnosci dalej;
    Czynnosci wypelnienie;
};

struct Kolumna {
    const char *tabela, *kolumna, *definicja;
    Czynnosci dalej;
    Czynnosci wypelnienie;
};

// Stands in a table or column.
struct KluczObcy {
    const char *nazwa, *kolumny, *doTabeli;
    const char* doKolumn;    // null: they are called the same
};

// Stands in a table or column; or by itself with a table, and is then looked for by its own name.
struct Indeks {
    const char *nazwa, *kolumny, *tabela;
    bool unikatowy;
};

// One that stands by itself runs whenever its step does.
struct Sql {
    const char* tekst;
    const char *postgres, *maria;    // where those need texts of their own
};

// Widens a text column.
struct Szerokosc {
    const char *tabela, *kolumna;
    int znaki;
    bool notNull;
};

// Makes a table anew when its old layout lacks the column, or has it in the old type. Its columns then stand in the
// order of `nowa`. Meanwhile its rows stand in a table of their own, the holding table; an interrupted rebuild goes on
// from there. Others at work wait for its end.
struct Przebudowa {
    Tabela nowa;
    const char *kolumna, *staryTyp;    // null: the column is missing
    const char *schowek, *klucz, *kolumnyKlucza;
    const char* kolumny;             // which the old and the new layout share
    const char *postgres, *maria;    // the same as one statement that changes the table where it stands
};

struct Gdy {
    std::function<bool(TSLVBazaDanych&)> warunek;
    Czynnosci dalej;
};

std::function<bool(TSLVBazaDanych&)> BrakKolumny(const char* tabela, const char* kolumna);
std::function<bool(TSLVBazaDanych&)> BrakWypelnionej(const char* tabela, const char* kolumna);    // or not filled yet

// All or nothing, as far as the engine allows: MariaDB commits at every change of a table.
struct WTransakcji {
    Czynnosci dalej;
};

// Tables and indexes in here go into a file group; only SQL Server has them.
struct WGrupiePlikow {
    const char* grupa;
    Czynnosci dalej;
};

// Work that fits no other form.
struct Funkcja {
    std::function<void(TSLVBazaDanych&)> funkcja;
};

using RodzajCzynnosci = std::variant<Tabela, Kolumna, KluczObcy, Indeks, Sql, Szerokosc, Przebudowa, Gdy, WTransakcji,
                                     WGrupiePlikow, Funkcja>;
struct Czynnosc : RodzajCzynnosci {
    using RodzajCzynnosci::RodzajCzynnosci;
};

struct Krok {
    int modId;
    Czynnosci czynnosci;
};

// `dokoncz`: the step was stopped in the middle. Keys and indexes that are missing by name are made up.
void WykonajKrok(TSLVBazaDanych& baza, const Krok& krok, bool dokoncz = false);

}    // namespace slvdb
