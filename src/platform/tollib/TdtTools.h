#pragma once
#include "rtl/AnsiString.h"
#include "rtl/Dates.h"

// Works on one date. The forms:
//    1  yyyy-mm-dd            4  hh:nn            7  yyyy-mm-dd hh:nn:ss
//   10  as 7, with .zzz when there are milliseconds (SQL literals)           13  yyyymmddhhnnss (stored texts)
class TdtTools {
public:
    explicit TdtTools(TDateTime date = 0) : FDate(date) {}
    TDateTime Value() const { return FDate; }
    TDateTime Date() const;
    int CompareDate(TDateTime other) const;         // of the days alone: below 0, 0, above 0

    AnsiString ToString(int form) const;
    AnsiString ToDBField(int form) const;           // the same in apostrophes
    void FromString(const AnsiString& text, int form);   // one lenient reader; EConvert when unreadable

    AnsiString ToDayOfWeekNamePl(bool) const;       // "poniedziałek"
    AnsiString ToMonthNamePl(bool) const;           // "styczeń"

private:
    TDateTime FDate;
};
