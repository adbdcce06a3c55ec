#pragma once
#include "tollib/TMColumnRows.h"

// A query on a TMOdbcLink that holds its rows while later statements bring changes.
//     query.Open();         query.LoadData(0);             // all rows of the statement
//     query.SetSQL(...);    query.OpenUpdates();           // those changed since; the held ones stay
//     query.LoadUpdates(1, false);    query.MoveUpdates(2);
class TMUpdatableQuery : public TKMQuery {
    RTL_CLASS(TMUpdatableQuery, TKMQuery)
    using TKMQuery::TKMQuery;

    void Open() override;                           // runs the statement; no row is held yet
    void Close() override;                          // drops everything
    void LoadData(int tag);                         // appends every row of the statement
    void OpenUpdates();                             // raises when the query was never opened
    void LoadUpdates(int tag, bool atOnce);         // at once: each row moves in; else they wait for MoveUpdates
    void MoveUpdates(int tag);

    // For every row loaded or moved, numbered from 0: the fields show it, GetCount counts the held ones. The position
    // comes in as their number: leave it to append, set that of a held row to replace it whole, or -1 to skip this one.
    // Rows that are loaded, not moved, ignore it.
    std::function<void(TMUpdatableQuery* query, int tag, int number, int total, int& position)> OnProgress;
    // Before a held row is replaced, the query standing on it, and after an update replaced or added one.
    std::function<void(TMUpdatableQuery* query, int tag, int position)> OnBeforeChange, OnAfterChange;

    // Where each row stands in the columns of GetRows. One that is replaced moves. Empty before the first Open.
    const std::vector<uint32_t>& GetPlaces() const;
    // What a statement brought and LoadData, LoadUpdates or MoveUpdates will take, in the columns of GetRows.
    TMRows* GetIncoming() { return FIncoming ? FIncoming->GetRows() : nullptr; }

protected:
    TMCustomResultSet* CurrentRow() const override;

private:
    class THeldRows;

    int Report(int tag, int number, int total);     // the position that the program wants for it
    void Move(int tag, int number, int position);

    THeldRows& Held() const;
    std::unique_ptr<TMColumnRows> FIncoming;        // what a statement brought, by field; null when nothing waits
    bool FShowsIncoming = false;
};
