#pragma once
#include <optional>

#include "USlvTBuf.h"
#include "kolumny_listy.h"
#include "warunki_listy.h"

// A list of goods from the buffer, as the rows of a query:
//
//     TKMQuery lista;
//     lista.SetLink(&bufor);
//     lista.GetParams().Add("Warunki")->SetAsPointer(&warunki);
//     for (lista.Open(); !lista.GetEnd(); lista.Next())
//         std::cout << lista.FieldByName("Nazwa")->GetAsString().Utf8() << '\n';
//
// The list keeps which goods it found, in which order; values are today's. A goods that is gone reads null, and so does
// everything once the buffer is gone.
class TSLVWynikListyTowarow : public TMCustomResultSet {
    RTL_CLASS(TSLVWynikListyTowarow, TMCustomResultSet)
    TSLVWynikListyTowarow(TSLVBuforTowarow* bufor, TKMQuery* query);
    TSLVBuforTowarow* GetBuforTowarow() const { return FPamiec.expired() ? nullptr : &FBufor; }

    // The fields by which lists can be filtered, for a program's choice: i from 0 until it answers false.
    static bool WyliczDostepnePolaFiltrowaniaKontekstowego(bool artykuly, int i, TSLVTypFiltraKontekstowego& typ,
                                                           AnsiString& nazwa, AnsiString& opis, bool& wyrozniony);

    int GetFieldCount() override { return static_cast<int>(FKolumny.size()) + FWgKodow; }
    int GetPosition() override;
    void SetPosition(int row) override { FPozycja = row; }
    int GetCount() override { return static_cast<int>(FWiersze.size()); }
    bool GetCountKnown() override { return true; }
    bool GetIsEmpty() override { return FWiersze.empty(); }
    AnsiString GetFieldNames(int i) override;
    TMFieldType GetFieldTypes(int i) override;
    void DoOpen(const AnsiString& text, TMParams* params) override;
    bool IsValueNull(int i) override;
    AnsiString GetStringValue(int i) override;
    int GetIntegerValue(int i) override;
    double GetFloatValue(int i) override { return GetExtendedValue(i); }
    double GetExtendedValue(int i) override;
    TDateTime GetDateTimeValue(int i) override;

private:
    struct TWiersz {
        int Id;               // of the goods; below 0: row -(Id + 1) of FArtykuly, an article without goods
        int KtoryKod = -1;    // -1 the main code, from 0 the extra codes
        size_t Kod = 0;       // where it begins in FKody, in a list by code
    };
    struct TWartosc;

    void WypelnijListe(TSLVWarunkiListyTowarow& warunki);
    void WypelnijArtykulami(TSLVWarunkiListyTowarow& warunki);
    void WypelnijKodami(const TSLVWarunkiListyTowarow& warunki);
    void WypelnijTowarami(const TSLVWarunkiListyTowarow& warunki);
    std::vector<uint32_t> Ulozone(std::vector<uint32_t> wiersze, const TSLVWarunkiListyTowarow& warunki);
    const TWiersz* Biezacy();
    bool CzyKtoryKod(int i) const { return FWgKodow && i == static_cast<int>(FKolumny.size()); }
    std::optional<TCriticalSection::TGuard> ZablokujBufor() const;
    TWartosc Znajdz(int i);

    TSLVBuforTowarow& FBufor;
    const std::weak_ptr<TPamiecTowarow> FPamiec;    // of the buffer
    std::vector<TKolumnaListy> FKolumny;
    std::vector<TWiersz> FWiersze;
    std::string FKody;        // each ends with 0
    bool FWgKodow = false;    // a row for each code, and a column KtoryKod behind the others
    int FPozycja = -1;
    std::unique_ptr<TKMQuery> FArtykuly;
};
