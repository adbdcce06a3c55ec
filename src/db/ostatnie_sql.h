#pragma once
#include <vector>

#include "rtl/Dates.h"
#include "tollib/TMOdbcLink.h"

inline namespace slvdb {

// The last statement of each thread and kind of operation, at most 15 minutes old when the next one is recorded.
class TOstatnieSQL {
public:
    void ZapamietajOstatniSQL(const AnsiString& sql, TMQueryContext operacja);
    bool OstatniSQLDump(int i, AnsiString& tekst) const;    // false past the end

private:
    struct TWpis {
        uint32_t watek;
        TMQueryContext operacja;
        TDateTime czas;
        AnsiString sql;
    };
    std::vector<TWpis> FWpisy;
};

}    // namespace slvdb
