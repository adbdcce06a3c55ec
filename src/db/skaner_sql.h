#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

inline namespace slvdb {

inline bool CzyCyfra(char z) { return z >= '0' && z <= '9'; }
// Letters beyond ASCII may be in names too.
inline bool CzyZnakNazwy(char z)
{
    return CzyCyfra(z) || z == '_' || (z >= 'A' && z <= 'Z') || (z >= 'a' && z <= 'z') || (z & 0x80) != 0;
}

// What a character of a statement belongs to; quote signs belong to what they enclose. Only code means anything to the
// engine: a keyword or a quote sign anywhere else is none.
enum TRodzajZnaku : char {
    kod,
    tekst,        // 'it''s'
    dolary,       // $$it's$$: a text as it stands, perhaps the body of a function
    cudzyslow,    // "Tom's": a name, on some engines a text
    nazwa,        // `Tom's`, [Tom's]
    komentarz,
};

// What engines read in ways of their own.
struct TSkladniaSQL {
    bool ukosnik = false;             // in texts "\" takes the next character along
    bool nawiasy = false;             // [ opens a name
    bool krzyzyk = false;             // # opens a comment
    bool odstepPoKreskach = false;    // 5--1 is 6: only a blank behind "--" makes a comment
    bool wKomentarzach = false;       // a comment may hold others, each with an end of its own
    bool dolary = false;              // $$ and $name$ enclose a text
};

class TSkaner {
public:
    explicit TSkaner(std::string_view sql, TSkladniaSQL skladnia = {}) : FSQL(sql), FRodzaje(sql.size(), kod)
    {
        for (size_t i = 0; i < sql.size();) {
            if (sql[i] == '\'')
                i = Oznacz(i, KoniecCytatu(i, '\'', skladnia.ukosnik || CzyPoE(i)), tekst);
            else if (sql[i] == '"')
                i = Oznacz(i, KoniecCytatu(i, '"', skladnia.ukosnik), cudzyslow);
            else if (sql[i] == '`')
                i = Oznacz(i, KoniecCytatu(i, '`', false), nazwa);
            else if (sql[i] == '[' && skladnia.nawiasy)
                i = Oznacz(i, KoniecCytatu(i, ']', false), nazwa);
            else if (const size_t znak = skladnia.dolary ? ZnakDolarow(i) : 0)
                i = Oznacz(i, KoniecDolarow(i, znak), dolary);
            else if (sql.substr(i, 2) == "/*")
                i = Oznacz(i, KoniecKomentarza(i, skladnia.wKomentarzach), komentarz);
            else if (CzyKreski(i, skladnia.odstepPoKreskach) || (sql[i] == '#' && skladnia.krzyzyk))
                i = Oznacz(i, std::min(sql.find('\n', i), sql.size()), komentarz);
            else
                ++i;
        }
    }

    TRodzajZnaku operator[](size_t i) const { return FRodzaje[i]; }

private:
    size_t Oznacz(size_t od, size_t doZnaku, TRodzajZnaku rodzaj)
    {
        std::fill(FRodzaje.begin() + static_cast<long>(od), FRodzaje.begin() + static_cast<long>(doZnaku), rodzaj);
        return doZnaku;
    }
    // Two closing signs in a row stand for one inside.
    size_t KoniecCytatu(size_t od, char znak, bool ukosnik) const
    {
        for (size_t i = od + 1; i < FSQL.size(); ++i)
            if ((ukosnik && FSQL[i] == '\\') || (FSQL[i] == znak && FSQL.substr(i + 1, 1) == FSQL.substr(i, 1)))
                ++i;
            else if (FSQL[i] == znak)
                return i + 1;
        return FSQL.size();
    }
    size_t KoniecKomentarza(size_t od, bool wKomentarzach) const
    {
        int otwarte = 1;
        for (size_t i = od + 2; i + 1 < FSQL.size(); ++i) {
            const std::string_view znaki = FSQL.substr(i, 2);
            if (znaki != "*/" && !(wKomentarzach && znaki == "/*"))
                continue;
            otwarte += znaki == "*/" ? -1 : 1;
            if (otwarte == 0)
                return i + 2;
            ++i;
        }
        return FSQL.size();
    }
    bool CzyKreski(size_t i, bool odstepPoKreskach) const
    {
        return FSQL.substr(i, 2) == "--" &&
               (!odstepPoKreskach || i + 2 == FSQL.size() || static_cast<unsigned char>(FSQL[i + 2]) <= ' ');
    }
    // PostgreSQL's E'it\'s'.
    bool CzyPoE(size_t i) const
    {
        return i > 0 && (FSQL[i - 1] == 'E' || FSQL[i - 1] == 'e') && (i == 1 || !CzyZnakNazwy(FSQL[i - 2]));
    }
    // The length of the "$$" or "$name$" that opens a text here; 0 when none does.
    size_t ZnakDolarow(size_t i) const
    {
        if (FSQL[i] != '$' || (i > 0 && (FSQL[i - 1] == '$' || CzyZnakNazwy(FSQL[i - 1]))))
            return 0;
        size_t koniec = i + 1;
        while (koniec < FSQL.size() && CzyZnakNazwy(FSQL[koniec]))
            ++koniec;
        const bool numer = koniec > i + 1 && CzyCyfra(FSQL[i + 1]);    // $1 is a parameter
        return koniec < FSQL.size() && FSQL[koniec] == '$' && !numer ? koniec + 1 - i : 0;
    }
    size_t KoniecDolarow(size_t i, size_t znak) const
    {
        const size_t koniec = FSQL.find(FSQL.substr(i, znak), i + znak);
        return koniec == std::string_view::npos ? FSQL.size() : koniec + znak;
    }

    std::string_view FSQL;
    std::vector<TRodzajZnaku> FRodzaje;
};

}    // namespace slvdb
