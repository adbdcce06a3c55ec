#pragma once
#include <string_view>
#include <vector>

#include "rtl/AnsiString.h"

inline namespace tollib {

// What a character of a statement belongs to; quote signs belong to what they enclose. Only code means anything to the
// engine: a keyword or a quote sign anywhere else is none.
enum class TSqlPart : char {
    Code,
    Text,           // 'it''s'
    Dollars,        // $$it's$$: a text as it stands, perhaps the body of a function
    DoubleQuoted,   // "Tom's": a name, on some engines a text
    Name,           // `Tom's`, [Tom's]
    Comment,
};

// What engines read in ways of their own.
struct TSqlSyntax {
    bool Backslash = false;             // in texts "\" takes the next character along
    bool Brackets = false;              // [ opens a name
    bool Hash = false;                  // # opens a comment
    bool BlankAfterDashes = false;      // 5--1 is 6: only a blank behind "--" makes a comment
    bool NestedComments = false;        // a comment may hold others, each with an end of its own
    bool Dollars = false;               // $$ and $name$ enclose a text
};
constexpr TSqlSyntax postgresSyntax = {.NestedComments = true, .Dollars = true};
constexpr TSqlSyntax mariaSyntax = {.Backslash = true, .Hash = true, .BlankAfterDashes = true};

class TSqlScanner {
public:
    explicit TSqlScanner(std::string_view sql, TSqlSyntax syntax = {});
    TSqlPart operator[](size_t i) const { return FParts[i]; }

private:
    std::vector<TSqlPart> FParts;
};

std::string CodeOf(std::string sql, TSqlSyntax syntax);     // with blanks for all that is no code

// A parameter's place in a statement: that of the colon.
struct TMParamPlace {
    int From;
    AnsiString Name;
};
std::vector<TMParamPlace> FindParams(const AnsiString& sql, TSqlSyntax syntax);     // in code; "::" names none

inline bool IsDigit(char c) { return c >= '0' && c <= '9'; }
// Letters beyond ASCII may be in names too.
inline bool IsNameCharacter(char c)
{
    return IsDigit(c) || c == '_' || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c & 0x80) != 0;
}

}    // namespace tollib
