#include "tollib/TMUpdatableQuery.h"

#include <algorithm>
#include <numeric>

#include "rtl/Exceptions.h"

// A changed row goes to the end of the columns, and its number points there.
class TMUpdatableQuery::THeldRows : public TMColumnRows {
public:
    using TMColumnRows::TMColumnRows;
    int GetCount() override { return static_cast<int>(Places.size()); }
    void SetPosition(int row) override { FRow = Places[static_cast<size_t>(row)]; }

    void MakeRoom(size_t more);
    void LeaveReplaced();
    void Take(TMRows&& rows);

    std::vector<uint32_t> Places;

private:
    void Rebuild(size_t room);
    size_t UsualRoom() const { return Places.size() / 16 + 1; }

    size_t FRoom = 0;                               // rows up to which the columns don't grow
};

// Without room each column would double its memory at the first change after a load.
void TMUpdatableQuery::THeldRows::MakeRoom(size_t more)
{
    if (RowCount(FRows) + more > FRoom)
        Rebuild(std::max(more, UsualRoom()));
}

// Few of them may stay until the room is used up; after a change of all rows they would be half of the memory.
void TMUpdatableQuery::THeldRows::LeaveReplaced()
{
    if (RowCount(FRows) > Places.size() + UsualRoom())
        Rebuild(UsualRoom());
}

void TMUpdatableQuery::THeldRows::Rebuild(size_t room)
{
    if (RowCount(FRows) > Places.size()) {
        for (TMColumn& column : FRows)
            column = column.Pick(Places);
        std::iota(Places.begin(), Places.end(), 0);
    }
    for (TMColumn& column : FRows)
        column.SetRoom(room);
    FRoom = Places.size() + room;
}

void TMUpdatableQuery::THeldRows::Take(TMRows&& rows)
{
    if (RowCount(FRows) == 0) {
        FRows = std::move(rows);
        return;
    }
    for (size_t i = 0; i < FRows.size(); i++)
        for (size_t row = 0; row < rows[i].GetCount(); row++)
            FRows[i].AddFrom(rows[i], row);
}

namespace {

TMColumn* Find(TMRows& rows, const AnsiString& name)
{
    const auto found = std::find_if(rows.begin(), rows.end(), [&](const TMColumn& column) {
        return column.GetName().Length() == name.Length() && TMField::IsTheSameName(column.GetName(), name);
    });
    return found == rows.end() ? nullptr : &*found;
}

// What a statement brought, in the columns asked for; one that it lacks is null.
TMRows ByNames(TMRows&& rows, const TMRows& wanted)
{
    const size_t count = RowCount(rows);
    TMRows result;
    for (const TMColumn& column : wanted) {
        if (TMColumn* const found = Find(rows, column.GetName())) {
            result.push_back(std::move(*found).As(column.GetName(), column.GetType()));
        } else {
            TMColumn& missing = result.emplace_back(column.GetName(), column.GetType());
            for (size_t row = 0; row < count; row++)
                missing.AddNull();
        }
    }
    return result;
}

}

TMUpdatableQuery::THeldRows& TMUpdatableQuery::Held() const { return static_cast<THeldRows&>(*FRows); }

TMCustomResultSet* TMUpdatableQuery::CurrentRow() const
{
    return FShowsIncoming ? FIncoming.get() : TKMQuery::CurrentRow();
}

const std::vector<uint32_t>& TMUpdatableQuery::GetPlaces() const
{
    static const std::vector<uint32_t> none;
    return FRows ? Held().Places : none;
}

void TMUpdatableQuery::Close()
{
    FIncoming.reset();
    TKMQuery::Close();
}

void TMUpdatableQuery::Open()
{
    Close();
    const std::unique_ptr<TMCustomResultSet> result = RunStatement();
    TMRows* const brought = result ? result->GetRows() : nullptr;
    if (result && !brought)
        throw Exception("Wiersze tego połączenia nie dają się zmieniać");

    // The fields of the program come first, in their kinds; then what else the statement has.
    auto held = std::make_unique<THeldRows>(GetLink(), this);
    TMRows& columns = *held->GetRows();
    for (int i = 0; i < GetFields().GetCount(); i++)
        columns.emplace_back(GetFields(i)->GetName(), GetFields(i)->GetType());
    for (size_t i = 0; brought && i < brought->size(); i++)
        if (!Find(columns, (*brought)[i].GetName()))
            columns.emplace_back((*brought)[i].GetName(), (*brought)[i].GetType());

    auto incoming = std::make_unique<TMColumnRows>(GetLink(), this);
    *incoming->GetRows() = ByNames(brought ? std::move(*brought) : TMRows(), columns);
    SetRows(std::move(held));
    FIncoming = std::move(incoming);
}

void TMUpdatableQuery::OpenUpdates()
{
    if (!GetActive())
        throw Exception("Zapytanie nie było otwarte");
    FIncoming.reset();
    const std::unique_ptr<TMCustomResultSet> result = RunStatement();
    auto incoming = std::make_unique<TMColumnRows>(GetLink(), this);
    if (result)
        *incoming->GetRows() = ByNames(std::move(*result->GetRows()), *GetRows());
    FIncoming = std::move(incoming);
}

// Shows the waiting row through the fields while the program looks at it.
int TMUpdatableQuery::Report(int tag, int number, int total)
{
    int position = GetCount();
    if (OnProgress) {
        FIncoming->SetPosition(number);
        FShowsIncoming = true;
        try {
            OnProgress(this, tag, number, total, position);
        } catch (...) {
            FShowsIncoming = false;
            throw;
        }
        FShowsIncoming = false;
    }
    return position;
}

void TMUpdatableQuery::LoadData(int tag)
{
    if (!FIncoming)
        return;
    std::vector<uint32_t>& places = Held().Places;
    const size_t before = places.size(), end = RowCount(*GetRows());
    const int total = FIncoming->GetCount();
    try {
        for (int i = 0; i < total; i++) {
            Report(tag, i, total);
            places.push_back(static_cast<uint32_t>(end) + static_cast<uint32_t>(i));
        }
    } catch (...) {
        places.resize(before);
        throw;
    }
    Held().Take(std::move(*FIncoming->GetRows()));
    Held().MakeRoom(1);
    FIncoming.reset();
    FOrder = {};
    First();
}

void TMUpdatableQuery::LoadUpdates(int tag, bool atOnce)
{
    if (atOnce) {
        MoveUpdates(tag);
        return;
    }
    const int total = FIncoming ? FIncoming->GetCount() : 0;
    for (int i = 0; i < total; i++)
        Report(tag, i, total);
}

void TMUpdatableQuery::MoveUpdates(int tag)
{
    const int total = FIncoming ? FIncoming->GetCount() : 0;
    if (total > 0)
        Held().MakeRoom(static_cast<size_t>(total));
    for (int i = 0; i < total; i++)
        if (const int position = Report(tag, i, total); position >= 0)
            Move(tag, i, position);
    FIncoming.reset();
    if (total > 0) {
        Held().LeaveReplaced();
        SetPosition(GetPosition());                 // its row may have moved
    }
}

void TMUpdatableQuery::Move(int tag, int number, int position)
{
    std::vector<uint32_t>& places = Held().Places;
    const bool isHeld = position < GetCount();
    if (isHeld && OnBeforeChange) {
        SetPosition(position);
        OnBeforeChange(this, tag, position);
    }
    TMRows& rows = *Held().GetRows();
    const auto place = static_cast<uint32_t>(RowCount(rows));
    for (size_t i = 0; i < rows.size(); i++)
        rows[i].AddFrom((*FIncoming->GetRows())[i], static_cast<size_t>(number));
    if (isHeld) {
        places[static_cast<size_t>(position)] = place;
    } else {
        position = GetCount();
        places.push_back(place);
        FOrder = {};
    }
    SetPosition(position);
    if (OnAfterChange)
        OnAfterChange(this, tag, position);
}
