#include "ostatnie_sql.h"

#include "rtl/Program.h"
#include "tollib/TdtTools.h"

namespace {

const char* NazwaOperacji(TMQueryContext operacja)
{
    switch (operacja) {
    case qcBeforeExecSQL:
        return "ExecSQL";
    case qcBeforeOpen:
        return "Open";
    case qcBeforeBeginUpdate:
        return "BeginUpdate";
    case qcBeforePrepareUpdate:
        return "PrepareUpdate";
    default:
        return "???";
    }
}

}    // namespace

void TOstatnieSQL::ZapamietajOstatniSQL(const AnsiString& sql, TMQueryContext operacja)
{
    const TWpis nowy{Program::ThreadId(), operacja, Now(), sql};
    std::erase_if(FWpisy, [&](const TWpis& wpis) {
        return (wpis.watek == nowy.watek && wpis.operacja == nowy.operacja) || wpis.czas + Minutes(15) < nowy.czas;
    });
    FWpisy.push_back(nowy);
}

bool TOstatnieSQL::OstatniSQLDump(int i, AnsiString& tekst) const
{
    tekst = "";
    if (i < 0 || i >= static_cast<int>(FWpisy.size()))
        return false;
    const TWpis& wpis = FWpisy[static_cast<size_t>(i)];
    tekst = "Last SQL [" + ToText(wpis.watek) + "/" + TdtTools(wpis.czas).ToString(7) + "/" +
            NazwaOperacji(wpis.operacja) + "]:\r\n" + wpis.sql + "\r\n";
    return true;
}
