/*
 * Sorts every byte of an SQL text into code, quoted text, quoted name or comment, so that a search
 * for parameters is not misled by a colon inside a literal. The scanner's constructor makes one
 * pass from left to right and stores one part per byte. CodeOf blanks whatever is not code without
 * changing the length, and FindParams searches that blanked copy, so its positions also hold in
 * the original SQL.
 */
#include "tollib/SqlScanner.h"

#include <algorithm>

namespace {

// Two closing signs in a row stand for one inside.
size_t QuoteEnd(std::string_view sql, size_t from, char sign, bool backslash)
{
    // For 'it''s' the pair at 3 and 4 is skipped and the result is 7, one past the closing sign.
    // An unclosed quote runs to the end of the text.
    for (size_t i = from + 1; i < sql.size(); i++)
        if ((backslash && sql[i] == '\\') || (sql[i] == sign && i + 1 < sql.size() && sql[i + 1] == sign))
            i++;
        else if (sql[i] == sign)
            return i + 1;
    return sql.size();
}

size_t CommentEnd(std::string_view sql, size_t from, bool nested)
{
    int open = 1;
    for (size_t i = from + 2; i + 1 < sql.size(); i++) {
        const std::string_view signs = sql.substr(i, 2);
        if (signs != "*/" && !(nested && signs == "/*"))
            continue;
        open += signs == "*/" ? -1 : 1;
        if (open == 0)
            return i + 2;
        i++;
    }
    return sql.size();
}

bool IsDashes(std::string_view sql, size_t i, bool blankBehind)
{
    // With blankBehind, "5--1" stays code, while "--" at the very end is a comment.
    return sql.substr(i, 2) == "--" &&
           (!blankBehind || i + 2 == sql.size() || static_cast<unsigned char>(sql[i + 2]) <= ' ');
}

// PostgreSQL's E'it\'s'.
bool IsBehindE(std::string_view sql, size_t i)
{
    // The E must stand alone: in NAME'x' it is the tail of a longer word.
    return i > 0 && (sql[i - 1] == 'E' || sql[i - 1] == 'e') && (i == 1 || !IsNameCharacter(sql[i - 2]));
}

// The "$$" or "$name$" that opens a text here; empty when none does.
std::string_view DollarSign(std::string_view sql, size_t i)
{
    if (sql[i] != '$' || (i > 0 && (sql[i - 1] == '$' || IsNameCharacter(sql[i - 1]))))
        return {};
    size_t end = i + 1;
    while (end < sql.size() && IsNameCharacter(sql[end]))
        end++;
    const bool number = end > i + 1 && IsDigit(sql[i + 1]);     // $1 is a parameter
    return end < sql.size() && sql[end] == '$' && !number ? sql.substr(i, end + 1 - i) : std::string_view();
}

size_t DollarsEnd(std::string_view sql, size_t from, std::string_view sign)
{
    // The whole sign must match, so "$$" inside a "$a$" text does not end it.
    const size_t end = sql.find(sign, from + sign.size());
    return end == std::string_view::npos ? sql.size() : end + sign.size();
}

}

TSqlScanner::TSqlScanner(std::string_view sql, TSqlSyntax syntax) : FParts(sql.size(), TSqlPart::Code)
{
    for (size_t i = 0; i < sql.size();) {
        const auto mark = [&](size_t end, TSqlPart part) {
            std::fill(FParts.begin() + static_cast<long>(i), FParts.begin() + static_cast<long>(end), part);
            // Moves the loop on; each end lies beyond i, so the scan cannot stall.
            i = end;
        };
        if (sql[i] == '\'')
            mark(QuoteEnd(sql, i, '\'', syntax.Backslash || IsBehindE(sql, i)), TSqlPart::Text);
        else if (sql[i] == '"')
            mark(QuoteEnd(sql, i, '"', syntax.Backslash), TSqlPart::DoubleQuoted);
        else if (sql[i] == '`')
            mark(QuoteEnd(sql, i, '`', false), TSqlPart::Name);
        else if (sql[i] == '[' && syntax.Brackets)
            mark(QuoteEnd(sql, i, ']', false), TSqlPart::Name);
        else if (const auto sign = syntax.Dollars ? DollarSign(sql, i) : std::string_view(); !sign.empty())
            mark(DollarsEnd(sql, i, sign), TSqlPart::Dollars);
        else if (sql.substr(i, 2) == "/*")
            mark(CommentEnd(sql, i, syntax.NestedComments), TSqlPart::Comment);
        else if (IsDashes(sql, i, syntax.BlankAfterDashes) || (sql[i] == '#' && syntax.Hash))
            mark(std::min(sql.find('\n', i), sql.size()), TSqlPart::Comment);
        else
            i++;
    }
}

std::string tollib::CodeOf(std::string sql, TSqlSyntax syntax)
{
    const TSqlScanner parts(sql, syntax);
    // One blank per byte keeps offsets valid and the words on either side apart.
    for (size_t i = 0; i < sql.size(); i++)
        if (parts[i] != TSqlPart::Code)
            sql[i] = ' ';
    return sql;
}

std::vector<TMParamPlace> tollib::FindParams(const AnsiString& sql, TSqlSyntax syntax)
{
    std::vector<TMParamPlace> places;
    const std::string code = CodeOf(sql.Bytes(), syntax);
    for (size_t i = 0, end = 0; i < code.size(); i = end) {
        end = i + 1;
        // At the last character, code[end] reads the terminating null, which std::string allows. A
        // "::" is skipped whole, so the type in x::int is not taken for a parameter.
        if (code[i] == ':' && code[end] == ':') {
            end++;
        } else if (code[i] == ':') {
            while (IsNameCharacter(code[end]))
                end++;
            // A lone colon, as in ":=", is dropped. "a = :id" gives position 4, that of the colon,
            // and the name "id"; a repeated name is listed each time.
            if (end > i + 1)
                places.push_back({static_cast<int>(i), AnsiString::FromBytes(code.substr(i + 1, end - i - 1))});
        }
    }
    return places;
}
