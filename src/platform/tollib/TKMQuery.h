#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "tollib/TMOdbcLink.h"
#include "tollib/TMParams.h"
#include "tollib/TMRows.h"

class TMCustomDataSet;

// A column of a query, read at the row on which the query stands. Null and missing read as 0, empty text, date 0.
class TMField {
public:
    explicit TMField(TMCustomDataSet& dataSet) : FDataSet(dataSet) {}
    const AnsiString& GetName() const { return FName; }
    void SetName(const AnsiString& name);
    bool HasName(const AnsiString& name) const;     // any letter case
    TMFieldType GetType() const { return FType; }
    void SetType(TMFieldType type) { FType = type; }

    bool GetIsNull() const;
    AnsiString GetAsString() const;
    int GetAsInteger() const;                       // fractions are cut, values beyond 32 bits end at the limit
    double GetAsFloat() const { return GetAsExtended(); }
    double GetAsExtended() const;
    TDateTime GetAsDateTime() const;
    AnsiString ToStringSQL(int limit = -1) const;   // literal in the connection's style, or null
    AnsiString ToIntegerSQL() const;

    static AnsiString ValidateName(const AnsiString& name);
    static bool IsTheSameName(const AnsiString& a, const AnsiString& b);

private:
    friend class TMFields;
    TMCustomResultSet* Row() const;                 // null without a value to read

    TMCustomDataSet& FDataSet;
    AnsiString FName;
    TMFieldType FType = ftText;
    int FColumn = -1;                               // in the result; -1 while it has none
    bool FLasting = false;                          // made by the program, not by Open
};

class TMFields {
public:
    explicit TMFields(TMCustomDataSet& dataSet) : FDataSet(dataSet) {}
    int GetCount() const { return static_cast<int>(FFields.size()); }
    TMField* GetFields(int i) const;                // by column from 0
    TMField* Add();                                 // lives as long as the query
    TMField* Find(const AnsiString& name) const;    // null when missing

    void TakeColumns(TMCustomResultSet& rows);      // a field for each column, those that wait for it first
    void DropColumns();

private:
    TMCustomDataSet& FDataSet;
    std::vector<std::unique_ptr<TMField>> FFields;
};

// Rows that a link over memory answers live, value by value. Columns are asked for after DoOpen.
class TMCustomResultSet : public TObject {
    RTL_CLASS(TMCustomResultSet, TObject)
    TMCustomResultSet(TMCustomDBLink* link, TKMQuery* query) : FLink(link), FQuery(query) {}
    virtual int GetFieldCount() = 0;
    virtual int GetPosition() = 0;
    virtual void SetPosition(int row) = 0;
    virtual int GetCount() = 0;
    virtual bool GetCountKnown() = 0;
    virtual bool GetIsEmpty() = 0;
    virtual AnsiString GetFieldNames(int i) = 0;
    virtual TMFieldType GetFieldTypes(int i) = 0;
    virtual void DoOpen(const AnsiString& text, TMParams* params) = 0;
    virtual bool IsValueNull(int i) = 0;
    virtual AnsiString GetStringValue(int i) = 0;
    virtual int GetIntegerValue(int i) = 0;
    virtual double GetFloatValue(int i) = 0;
    virtual double GetExtendedValue(int i) = 0;
    virtual TDateTime GetDateTimeValue(int i) = 0;
    virtual int GetLongDataPortion(int, int, void*, int) { return 0; }
    virtual bool ExternalIndexSupport() { return false; }
    virtual void* GetExternalIndexData() { return nullptr; }
    virtual TMRows* GetRows() { return nullptr; }   // where they are held in memory

protected:
    TMCustomDBLink* FLink;
    TKMQuery* FQuery;
};

enum TMDSCompareResult { crLess = -1, crEqual = 0, crGreater = 1 };   // the current row against the remembered key

class TMCustomDataSet : public TComponent {
    RTL_CLASS(TMCustomDataSet, TComponent)
    explicit TMCustomDataSet(TComponent* owner = nullptr) : TComponent(owner), FFields(*this) {}

    virtual void Open() = 0;
    virtual void Close() = 0;
    virtual bool GetActive() const = 0;
    virtual void First() = 0;
    virtual void Next() = 0;
    virtual bool GetEnd() const = 0;                // true at once on an empty result
    virtual int GetCount() const = 0;
    virtual int GetPosition() const = 0;            // -1 when there are no rows
    virtual void SetPosition(int row) = 0;          // a row that does not exist changes nothing
    virtual void FetchAll() {}

    TMFields& GetFields() { return FFields; }
    TMField* GetFields(int i) { return FFields.GetFields(i); }
    TMField* FindField(const AnsiString& name) const;     // found also when no row came; null when missing
    TMField* FieldByName(const AnsiString& name) const;   // raises when missing

protected:
    friend class TMField;
    virtual TMCustomResultSet* CurrentRow() const = 0;    // null when there is none
    virtual AnsiString Literal(const AnsiString& text, int limit) const = 0;

    TMFields FFields;
};

// A statement and its rows. Open reads all rows into memory and frees the statement, so others may run at any time.
class TKMQuery : public TMCustomDataSet {
    RTL_CLASS(TKMQuery, TMCustomDataSet)
    explicit TKMQuery(TComponent* owner = nullptr);
    ~TKMQuery() override;

    void SetLink(TMCustomDBLink* link);             // closes an open query
    TMCustomDBLink* GetLink() const { return FLink; }
    void SetSQL(const AnsiString& text) { FSQL = text; }
    const AnsiString& GetSQL() const { return FSQL; }
    TMParams& GetParams() { return FParams; }
    void SetForwardOnly(bool on) { FForwardOnly = on; }    // kept; every query can go back and sort
    bool GetForwardOnly() const { return FForwardOnly; }
    void SetCachedUpdates(bool on) { FCachedUpdates = on; }
    void SetOpenEmpty(bool on) { FOpenEmpty = on; }        // opens without rows and without running the statement

    void Open() override;                           // stands on the first row
    void Close() override;                          // harmless when closed
    bool GetActive() const override { return FActive; }
    void First() override;
    void Next() override;
    bool GetEnd() const override;
    int GetCount() const override;
    int GetPosition() const override;
    void SetPosition(int row) override;
    void SetNoPosition() { FPosition = -1; }        // on no row: all fields read null until SetPosition

    // The columns, for those who read many rows. Null while there are none, and over links that answer live.
    const TMRows* GetRows() const { return FRows ? FRows->GetRows() : nullptr; }
    // All rows at once in place of those held: those of another query over the same fields, which is closed by this.
    void TakeRows(TKMQuery& other);

    std::function<void(TKMQuery* query)> OnCacheCurrentValue;      // remembers the current row's key
    std::function<void(TKMQuery* query, TMDSCompareResult& result)> OnCompareCurrentValue;
    void QuickSort();
    int QuickFind();                                // 0 when it stands on the row with the remembered key

protected:
    TMCustomResultSet* CurrentRow() const override;
    AnsiString Literal(const AnsiString& text, int limit) const override;
    std::unique_ptr<TMCustomResultSet> RunStatement();         // null when it opens empty
    void SetRows(std::unique_ptr<TMCustomResultSet> rows);     // stands on the first one

    std::unique_ptr<TMCustomResultSet> FRows;
    std::vector<int> FOrder;                        // rows by position; empty: as they came

private:
    int RowAt(int position) const;
    TMDSCompareResult CompareRow(int row);

    TMCustomDBLink* FLink = nullptr;
    AnsiString FSQL;
    TMParams FParams;
    bool FForwardOnly = false, FCachedUpdates = false, FOpenEmpty = false, FActive = false, FEnd = true;
    int FPosition = -1;
};
