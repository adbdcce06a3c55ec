#pragma once
#include <memory>

#include "tollib/TMOdbcLink.h"

// Sends one statement for many rows, BulkParArrayLen at a time. When one row is refused, none of its array is stored.
class TMUpdate : public TComponent {
    RTL_CLASS(TMUpdate, TComponent)
    explicit TMUpdate(TComponent* owner = nullptr);
    ~TMUpdate() override;

    void SetLink(TMOdbcLink* link) { FLink = link; }
    void SetTypeTable(const AnsiString&) {}         // no effect
    void SetSQL(const AnsiString& text);
    const AnsiString& GetSQL() const { return FSQL; }
    TMParam* ParamByName(const AnsiString& name);   // of the statement; raises when missing
    TMParams& GetParams() { return FParams; }

    void BeginUpdate();
    void ExecSQL();                                 // adds a row of the current values
    void Fetch();                                   // sends what waits
    void EndUpdate();                               // drops what waits; also after a failure

private:
    struct TBatch;
    TMOdbcLink* FLink = nullptr;
    AnsiString FSQL;
    TMParams FParams;
    std::unique_ptr<TBatch> FBatch;
};
