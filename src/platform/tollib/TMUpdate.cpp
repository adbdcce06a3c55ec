#include "tollib/TMUpdate.h"

#include <algorithm>

#include "rtl/Exceptions.h"
#include "tollib/Driver.h"

TMUpdate::TMUpdate(TComponent* owner) : TComponent(owner) {}

TMUpdate::~TMUpdate() = default;

void TMUpdate::SetSQL(const AnsiString& text)
{
    FSQL = text;
    FParams.Clear();
    for (const TMParamPlace& place : FindParams(text))
        if (!FParams.Find(place.Name))
            FParams.Add(place.Name);
}

void TMUpdate::BeginUpdate()
{
    if (!FLink)
        throw Exception("Paczka zmian nie ma połączenia");
    EndUpdate();
    FLink->Report(qcBeforeBeginUpdate, FSQL, &FParams, [&](const AnsiString& text) { FSent = text; });
    FLink->Report(qcBeforePrepareUpdate, FSent, &FParams, [&](const AnsiString& text) { FSent = text; });
    FOpen = true;
}

void TMUpdate::ExecSQL()
{
    if (!FOpen)
        throw Exception("Paczka zmian nie jest rozpoczęta");
    if (!AddRow(FRows, FParams)) {
        Fetch();        // a value changed its type
        AddRow(FRows, FParams);
    }
    if (RowCount(FRows) >= static_cast<size_t>(std::max(FLink->GetBulkParArrayLen(), 1)))
        Fetch();
}

void TMUpdate::Fetch()
{
    if (RowCount(FRows) == 0)
        return;
    const TMRows rows = std::move(FRows);
    FRows.clear();
    FLink->Report(qcBeforeSendUpdate, FSent, &FParams, [&](const AnsiString& text) {
        FLink->Drive([&](TMDriverConnection& connection) {
            connection.ExecuteRows(text, rows, FLink->GetQueryTimeout());
        });
    });
}

void TMUpdate::EndUpdate()
{
    FRows.clear();
    FOpen = false;
}
