#include "przepisywanie.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "USLVDB.h"
#include "silniki.h"

namespace {

bool CzyOdstep(char z) { return z == ' ' || z == '\t'; }
bool CzyKoniecLinii(char z) { return z == '\r' || z == '\n'; }
char Mala(char z) { return z >= 'A' && z <= 'Z' ? static_cast<char>(z + 32) : z; }

bool CzySlowo(std::string_view sql, size_t i, std::string_view slowo)
{
    if (sql.size() - i < slowo.size())
        return false;
    for (size_t j = 0; j < slowo.size(); ++j)
        if (Mala(sql[i + j]) != slowo[j])
            return false;
    return true;
}

// "top 5" at this place: where its number begins, else 0.
size_t LiczbaPoTop(std::string_view sql, size_t i)
{
    const char przed = i > 0 ? sql[i - 1] : '\0';
    if (!(CzyOdstep(przed) || przed == '\n') || i + 5 >= sql.size() || !CzySlowo(sql, i, "top") ||
        !CzyOdstep(sql[i + 3]))
        return 0;
    const size_t liczba = sql.find_first_not_of(" \t", i + 4);
    return liczba != std::string_view::npos && IsDigit(sql[liczba]) ? liczba : 0;
}

// The blank or the line break in front of a removed "top" goes with it.
void UsunOdstepNaKoncu(std::string& sql)
{
    if (sql.size() < 2)
        return;
    if (CzyOdstep(sql.back())) {
        sql.pop_back();
    } else if (CzyKoniecLinii(sql.back())) {
        sql.pop_back();
        if (CzyKoniecLinii(sql.back()))
            sql.pop_back();
    }
}

std::string TopNaLimit(const std::string& sql, TSqlSyntax skladnia)
{
    struct TLimit {
        int poziom;    // of the parentheses round its select
        std::string liczba;
    };
    const TSqlScanner znaki(sql, skladnia);
    std::vector<TLimit> limity;
    std::string wynik;
    int poziom = 0;
    const auto zakonczPolecenie = [&] {
        if (!limity.empty())
            wynik += (wynik.empty() || CzyKoniecLinii(wynik.back()) ? "limit " : "\r\nlimit ") + limity.back().liczba;
        limity.clear();
    };
    for (size_t i = 0; i < sql.size(); ++i) {
        const bool wKodzie = znaki[i] == TSqlPart::Code;
        if (wKodzie && sql[i] == '(')
            ++poziom;
        if (wKodzie && sql[i] == ')') {
            if (!limity.empty() && limity.back().poziom == poziom) {
                wynik += " limit " + limity.back().liczba;
                limity.pop_back();
            }
            --poziom;
        }
        if (wKodzie && sql[i] == ';')
            zakonczPolecenie();
        const size_t liczba = wKodzie ? LiczbaPoTop(sql, i) : 0;
        if (!liczba) {
            wynik += sql[i];
            continue;
        }
        const size_t koniec = std::min(sql.find_first_not_of("0123456789", liczba), sql.size());
        limity.push_back({poziom, sql.substr(liczba, koniec - liczba)});
        if (i < 2 || sql[i - 1] != '\n' || znaki[i - 2] != TSqlPart::Comment)    // else the line break ends a comment
            UsunOdstepNaKoncu(wynik);
        i = koniec - 1;
    }
    zakonczPolecenie();
    return wynik;
}

std::string LikeNaIlike(const std::string& sql, TSqlSyntax skladnia)
{
    const TSqlScanner znaki(sql, skladnia);
    std::string wynik;
    for (size_t i = 0; i < sql.size(); ++i) {
        if (znaki[i] == TSqlPart::Code && CzySlowo(sql, i, "like") && !(i > 0 && IsNameCharacter(sql[i - 1])))
            wynik += sql[i] == 'L' ? 'I' : 'i';
        wynik += sql[i];
    }
    return wynik;
}

// Int1 to Int4 are columns of the price rules; ":Int1" is a parameter.
bool CzyKolumnaReguly(std::string_view sql, size_t i)
{
    const std::string_view slowo = sql.substr(i, 4);
    if (slowo.size() < 4 || !slowo.starts_with("Int") || slowo[3] < '1' || slowo[3] > '4')
        return false;
    const char przed = i > 0 ? sql[i - 1] : ' ', za = i + 4 < sql.size() ? sql[i + 4] : ' ';
    return !IsNameCharacter(przed) && przed != ':' && przed != '@' && !IsNameCharacter(za);
}

std::string KolumnyRegul(const std::string& sql, TSqlSyntax skladnia)
{
    const TSqlScanner znaki(sql, skladnia);
    std::string wynik;
    for (size_t i = 0; i < sql.size(); ++i) {
        if (znaki[i] == TSqlPart::Code && CzyKolumnaReguly(sql, i)) {
            wynik.append("`").append(sql, i, 4).append("`");
            i += 3;
        } else {
            wynik += sql[i];
        }
    }
    return wynik;
}

}    // namespace

AnsiString slvdb::DostosujPolecenie(const AnsiString& sql, const TSilnik& silnik)
{
    if (silnik.komentarzGubiFormatDaty && (sql.Bytes().starts_with("/*") || sql.Bytes().starts_with("--")))
        return "set DATEFORMAT ymd\r\n" + sql;
    std::string wynik = sql.Bytes();
    if (silnik.likeRozrozniaLitery)
        wynik = LikeNaIlike(wynik, silnik.skladnia);
    if (silnik.limitNaKoncu)
        wynik = TopNaLimit(wynik, silnik.skladnia);
    if (silnik.int1ToTyp && wynik.find("Regula") != std::string::npos)
        wynik = KolumnyRegul(wynik, silnik.skladnia);
    return AnsiString::FromBytes(std::move(wynik));
}

AnsiString TSLVBazaDanych::ZamienTopNaLimit(const AnsiString& sql)
{
    return AnsiString::FromBytes(TopNaLimit(sql.Bytes(), {.Dollars = true}));
}

bool slvdb::CzyNazywaHaslo(const AnsiString& tekst, const TMParams* parametry)
{
    constexpr std::string_view uzytkownik = "uzytkownik";    // new rows may do without names of columns
    static constexpr std::string_view nazwy[] = {"haslo",  "kodkart", "kodkasjera", "token",   "password",
                                                 "passwd", "pwd",     "identified", uzytkownik};
    const std::string_view znaki = tekst.Bytes();
    for (size_t i = 0; i < znaki.size(); ++i)
        for (const std::string_view nazwa : nazwy)
            if (Mala(znaki[i]) == nazwa[0] && CzySlowo(znaki, i, nazwa) &&
                (nazwa != uzytkownik || FindText(tekst, "insert") >= 0 || FindText(tekst, "replace") >= 0))
                return true;
    // The names of settings come as values: one called "Token" has its value in the next parameter, or in the
    // statement.
    for (int i = 0; parametry && i < parametry->GetCount(); ++i)
        if (CzyNazywaHaslo(parametry->GetParams(i)->GetName()) || CzyNazywaHaslo(parametry->GetParams(i)->GetText()))
            return true;
    return false;
}

AnsiString slvdb::BezHasel(const AnsiString& sql, TSqlSyntax skladnia, const TMParams* parametry)
{
    if (!CzyNazywaHaslo(sql, parametry))
        return sql;
    const std::string& znaki = sql.Bytes();
    const TSqlScanner rodzaje(znaki, skladnia);
    std::string wynik;
    for (size_t i = 0; i < znaki.size();) {
        const TSqlPart rodzaj = rodzaje[i];
        const size_t poczatek = i;
        // A comment may hold a whole statement, or what one engine takes for a statement.
        const bool wKomentarzu = rodzaj == TSqlPart::Comment && (znaki[i] == '\'' || znaki[i] == '"');
        if (rodzaj == TSqlPart::Text || rodzaj == TSqlPart::DoubleQuoted || rodzaj == TSqlPart::Dollars || wKomentarzu)
            while (i < znaki.size() && rodzaje[i] == rodzaj)
                ++i;
        else if (rodzaj != TSqlPart::Name && IsDigit(znaki[i]) && !(i > 0 && IsNameCharacter(znaki[i - 1])))
            while (i < znaki.size() && rodzaje[i] == rodzaj && (znaki[i] == '.' || IsNameCharacter(znaki[i])))
                ++i;
        if (i > poczatek)
            wynik += "'***'";
        else
            wynik += znaki[i++];
    }
    return AnsiString::FromBytes(std::move(wynik));
}

// Engines quote pieces of the statement in the marks of their language, numbers also bare, and not always so that their
// end can be told. What stands in [ ] are codes and versions.
int slvdb::PoczatekCytatu(const AnsiString& komunikat)
{
    static const AnsiString cudzyslowy = "'\"‘’‚“”„«»‹›";
    bool wKodzie = false;
    for (int i = 0; i < komunikat.Length(); ++i) {
        const char z = static_cast<char>(komunikat[i]);
        wKodzie = z == '[' || (wKodzie && z != ']');
        if (!wKodzie && (IsDigit(z) || cudzyslowy.Bytes().find(z) != std::string::npos))
            return i;
    }
    return -1;
}
