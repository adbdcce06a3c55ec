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
    AnsiString Id = TSLVBazaDanych::WygenerujUUID(false), Towar;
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
            Abort();    // the value is refused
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
    // still is one row, even if the first try got through after all.
    void Zapisz()
    {
        AkceptujWszystkieKontrolki();
        FBaza.PolaczPonownie();
        TTransakcja transakcja(FBaza);
        WykonajSQL(FBaza, "delete from Brak where BrId = {0}", {FBrak.Id});
        WykonajSQL(FBaza, "insert into Brak (BrId, Towar, Ilosc) values ({0}, {1}, {2})",
                   {FBrak.Id, FBrak.Towar, TxfTools(FBrak.Ilosc).ToString(1, 3)});
        transakcja.Koniec();
        SetModalResult(mrOk);
    }

    TSLVBazaDanych& FBaza;
    TBrak FBrak;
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
            {"Popraw", "Popraw", vkF3, [this] { Otworz(FBraki[static_cast<size_t>(FLista->GetRow())]); }},
            {"Koniec", "Koniec", vkEscape, Zamknij(mrCancel)},
        });
        FBaza.PolaczPonownie();
        if (!FBaza.SprawdzCzyJestTabelaONazwie("Brak"))
            FBaza.ExecSQL(TStruktura::UtworzTabeleSQL(
                FBaza.FRodzajBazyDanych, "Brak",
                "BrId varchar(40) not null, Towar varchar(60) null, Ilosc numeric(9,3) null", "PK_BRAK", "BrId", ""));
        Wczytaj();
    }

private:
    void Otworz(const TBrak& brak)
    {
        if (New<TFmBrak>(FBaza, brak)->PokazWZapamietanymMiejscu("Okna\\Brak") == mrOk)
            Wczytaj();
    }
    void Wczytaj()
    {
        FBaza.PolaczPonownie();
        std::vector<TBrak> braki;    // the list shows the old ones when this fails
        for (TZapytanie brak(FBaza, "select BrId, Towar, Ilosc from Brak order by Towar"); !brak.GetEnd(); brak.Next())
            braki.push_back({brak.FieldByName("BrId")->GetAsString(), brak.FieldByName("Towar")->GetAsString(),
                             brak.FieldByName("Ilosc")->GetAsFloat()});
        FBraki = std::move(braki);
        FLista->SetRowCount(static_cast<int>(FBraki.size()));
        FLista->Refresh();
        OdswiezPrzyciski();
    }

    TSLVBazaDanych& FBaza;
    std::vector<TBrak> FBraki;
    TMHeader* FNaglowek = nullptr;
    TMTextGrid* FLista = nullptr;
};
