#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

inline namespace skaner {

// What a character of a statement belongs to. An apostrophe opens a text only in code; "top" is converted
// also in a comment that stands behind code on its line.
enum TRodzajZnaku : char { kod, tekst, komentarz, komentarzZaKodem };

class TSkaner {
public:
    explicit TSkaner(std::string_view sql) : FSQL(sql), FRodzaje(sql.size(), kod)
    {
        for (size_t i = 0; i < sql.size();) {
            if (sql[i] == '\'')
                i = Oznacz(i, KoniecTekstu(i), tekst);
            else if (sql.substr(i, 2) == "/*")
                i = Oznacz(i, Za("*/", i + 2), komentarz);
            else if (sql.substr(i, 2) == "--")
                i = Oznacz(i, std::min(sql.find('\n', i), sql.size()),
                           i == 0 || sql[i - 1] == '\n' ? komentarz : komentarzZaKodem);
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
    size_t Za(std::string_view koniec, size_t od) const
    {
        const size_t i = FSQL.find(koniec, od);
        return i == std::string_view::npos ? FSQL.size() : i + koniec.size();
    }
    // Two apostrophes in a row stand for one inside the text.
    size_t KoniecTekstu(size_t od) const
    {
        size_t i = Za("'", od + 1);
        while (i < FSQL.size() && FSQL[i] == '\'')
            i = Za("'", i + 1);
        return i;
    }

    std::string_view FSQL;
    std::vector<TRodzajZnaku> FRodzaje;
};

}    // namespace skaner
