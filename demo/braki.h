// What is missing on the shelves: a list, a form that stores, and a table of the program's own.
#pragma once
#include "FSLVDBDg.h"
#include "USlvSt73.h"
#include "tollib/TxTools.h"
#include "tollib/TxfTools.h"
#include "transakcja.h"
#include "vcl/Edits.h"
#include "vcl/Labels.h"
#include "zapytanie.h"

struct TBrak {
    AnsiString Id = TSLVBazaDanych::WygenerujUUID(false), Wersja, Towar;    // Wersja: a new one with every change
    double Ilosc = 1;
};

class TFmBrak : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmBrak, TFmSLVDBDlgBase)
    TFmBrak(TSLVBazaDanych& baza, const TBrak& brak) : TFmSLVDBDlgBase(nullptr), FBaza(baza), FBrak(brak) {}

protected:
    void Design() override
    {
        TFmSLVDBDlgBase::Design();
        OpiszOkno("", "Brak na półce", 340, 95);
        DodajKontrolki({
            {"LblTowar", NowaKontrolka<TLabel>(), {10, 13, 60, 16}, "Towar:"},
            {"EdTowar", FTowar, {80, 10, 250, 23}},
            {"LblIlosc", NowaKontrolka<TLabel>(), {10, 43, 60, 16}, "Ilość:"},
            {"EdIlosc", FIlosc, {80, 40, 80, 23}},
        });
        FTowar->SetMaxLength(60);
        DodajReguly({
            {FTowar, [this] { PrzyjmijTowar(); }, [this] { FTowar->SetText(FBrak.Towar); }},
            {FIlosc, [this] { PrzyjmijIlosc(); }, [this] { FIlosc->SetText(TxfTools(FBrak.Ilosc).ToString(0, 3)); }},
        });
        DodajPrzyciski({
            {"OK", "Zapisz", vkF2, [this] { Zapisz(); }},
            {"Anuluj", "Wyjście bez zapisu", vkEscape, Zamknij(mrCancel)},
        });
    }

private:
    static void Wymagaj(bool spelnione, const char* powod)
    {
        if (!spelnione) {
            TxTools::MsgBox(powod, "Brak na półce", MB_OK | MB_ICONEXCLAMATION);
            Abort();    // the value is refused, and the window stays open
        }
    }
    void PrzyjmijTowar()
    {
        FBrak.Towar = Trim(FTowar->GetText());
        Wymagaj(!FBrak.Towar.IsEmpty(), "Podaj towar.");
    }
    void PrzyjmijIlosc()
    {
        TxfTools ilosc;
        ilosc.FromString(FIlosc->GetText(), 0, false);    // 0 when it is no number
        FBrak.Ilosc = ilosc.Round(3);
        Wymagaj(FBrak.Ilosc > 0 && FBrak.Ilosc < 10000, "Podaj ilość większą od zera, do 9999.");
    }

    // Here and not behind ShowModal: when storing fails, the window stays open with all that was typed. Stored again it
    // still is one row, even if the first try got through after all. What somebody else has stored since is kept.
    void Zapisz()
    {
        AkceptujWszystkieKontrolki();
        FBaza.PolaczPonownie();
        // Before the transaction: within it, two who add at the same moment collide on MariaDB.
        const bool jest = !FBrak.Wersja.IsEmpty() ||    // else a correction would bring a deleted entry back
                          LiczbaSQL(FBaza, "select count(*) from Brak where BrId = {0}", {FBrak.Id});
        TTransakcja transakcja(FBaza);
        WykonajSQL(
            FBaza,
            jest ? "update Brak set Wersja = {1}, Towar = {2}, Ilosc = {3} where BrId = {0} and Wersja in ({1}, {4})"
                 : "insert into Brak (BrId, Wersja, Towar, Ilosc) values ({0}, {1}, {2}, {3})",
            {FBrak.Id, FWersja, FBrak.Towar, TxfTools(FBrak.Ilosc).ToString(1, 3), FBrak.Wersja});
        transakcja.Koniec();
        Wymagaj(LiczbaSQL(FBaza, "select count(*) from Brak where BrId = {0} and Wersja = {1}", {FBrak.Id, FWersja}),
                "Ktoś inny zmienił ten wpis. Otwórz go jeszcze raz.");
        SetModalResult(mrOk);
    }

    TSLVBazaDanych& FBaza;
    TBrak FBrak;
    const AnsiString FWersja = TSLVBazaDanych::WygenerujUUID(false);    // the one that this window stores
    TSLVEdit *FTowar = nullptr, *FIlosc = nullptr;
};

class TFmBraki : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmBraki, TFmSLVDBDlgBase)
    explicit TFmBraki(TSLVBazaDanych& baza) : TFmSLVDBDlgBase(nullptr), FBaza(baza) {}

    void ModyfikujPrzyciski(TMStatusButtonBar* pasek) override
    {
        TFmSLVDBDlgBase::ModyfikujPrzyciski(pasek);
        pasek->ButtonByName("Popraw").SetEnabled(!FBraki.empty());
    }
    void EnterNaKontrolce(TWinControl*, bool& dalej, bool) override
    {
        dalej = false;
        StatBar->ButtonByName("Popraw").DoClick();
    }

protected:
    void Design() override
    {
        TFmSLVDBDlgBase::Design();
        OpiszOkno("", "Braki na półkach", 360, 220);
        DodajKontrolki({{"Naglowek", FNaglowek, {10, 10, 340, 20}}, {"Lista", FLista, {10, 30, 340, 155}}});
        FNaglowek->Add("Towar", "Towar", 250);
        FNaglowek->Add("Ilosc", "Ilość", 70);
        FLista->SetHeader(FNaglowek);
        FLista->OnGetText = [this](TObject*, int kolumna, int wiersz, AnsiString& tekst) {
            const TBrak& brak = FBraki[static_cast<size_t>(wiersz)];
            tekst = kolumna == 0 ? brak.Towar : TxfTools(brak.Ilosc).ToString(0, 3);
        };
        DodajPrzyciski({
            {"Dodaj", "Dodaj", vkInsert, [this] { Otworz({}); }},
            {"Popraw", "Popraw", vkF3, [this] { Otworz(Wczytaj(FBraki[static_cast<size_t>(FLista->GetRow())])); }},
            {"Koniec", "Koniec", vkEscape, Zamknij(mrCancel)},
        });
        FBaza.PolaczPonownie();
        if (!FBaza.SprawdzCzyJestTabelaONazwie("Brak"))
            FBaza.ExecSQL(TStruktura::UtworzTabeleSQL(FBaza.FRodzajBazyDanych, "Brak",
                                                      "BrId varchar(40) not null, Wersja varchar(40) not null, "
                                                      "Towar varchar(60) null, Ilosc numeric(9,3) null",
                                                      "PK_BRAK", "BrId", ""));
        Wczytaj();
    }

private:
    void Otworz(const TBrak& brak)
    {
        if (New<TFmBrak>(FBaza, brak)->PokazWZapamietanymMiejscu("Okna\\Brak") == mrOk)
            Wczytaj(brak);
    }
    // Marks the entry, wherever it stands, and returns it as it is now; one that was deleted as it was.
    TBrak Wczytaj(TBrak brak = {})
    {
        FBaza.PolaczPonownie();
        std::vector<TBrak> braki;    // the list shows the old ones when this fails
        for (TZapytanie wpis(FBaza, "select BrId, Wersja, Towar, Ilosc from Brak order by Towar"); !wpis.GetEnd();
             wpis.Next())
            braki.push_back({wpis.FieldByName("BrId")->GetAsString(), wpis.FieldByName("Wersja")->GetAsString(),
                             wpis.FieldByName("Towar")->GetAsString(), wpis.FieldByName("Ilosc")->GetAsFloat()});
        FBraki = std::move(braki);
        FLista->SetRowCount(static_cast<int>(FBraki.size()));
        for (const TBrak& wpis : FBraki)
            if (wpis.Id == brak.Id) {
                FLista->SetCell(0, static_cast<int>(&wpis - FBraki.data()));
                brak = wpis;
            }
        FLista->Refresh();
        OdswiezPrzyciski();
        return brak;
    }

    TSLVBazaDanych& FBaza;
    std::vector<TBrak> FBraki;
    TMHeader* FNaglowek = nullptr;
    TMTextGrid* FLista = nullptr;
};
