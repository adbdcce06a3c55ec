#pragma once
#include "tollib/TMOdbcLink.h"
#include "tollib/TMRows.h"

// Sends one statement for many rows, BulkParArrayLen at a time. When one row is refused, none of its array is stored.
class TMUpdate : public TComponent {
    RTL_CLASS(TMUpdate, TComponent)
    explicit TMUpdate(TComponent* owner = nullptr);
    ~TMUpdate() override;

    void SetLink(TMOdbcLink* link) { FLink = link; }
    void SetTypeTable(const AnsiString&) {}         // no effect
    void SetSQL(const AnsiString& text);
    const AnsiString& GetSQL() const { return FSQL; }
    TMParam* ParamByName(const AnsiString& name) { return FParams.ByName(name); }   // of the statement
    TMParams& GetParams() { return FParams; }

    void BeginUpdate();
    void ExecSQL();                                 // adds a row of the current values
    void Fetch();                                   // sends what waits
    void EndUpdate();                               // drops what waits; also after a failure

private:
    TMOdbcLink* FLink = nullptr;
    AnsiString FSQL, FSent;                         // as set, and as the before-calls left it
    TMParams FParams;
    TMRows FRows;                                   // that wait
    bool FOpen = false;
};
