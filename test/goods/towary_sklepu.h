// The sample shop's goods in a buffer, and lists over them as text.
#pragma once
#include "USlvTRes.h"
#include "rtl/Exceptions.h"
#include "sklep_przykladowy.h"
#include "tollib/TMUpdatableQuery.h"
#include "tollib/TxTools.h"
#include "wsparcie/baza.h"
#include "zapytanie.h"

// A plain list of active goods by name.
struct TZwyklaLista : TSLVWarunkiListyTowarow {
    explicit TZwyklaLista(int sposob = sposobNazwa)
    {
        RodzajeTowarow.fill(true);
        PokazWlasne = PokazObce = Rosnaco = true;
        TylkoArtId = WarunekPodlegaMPP = WarunekMobilnegoMagazyniera = WarunekCenaOtwarta = WarunekZywnosc = -1;
        SposobSortowania = static_cast<TSLVSposobSortowaniaTowarow>(sposob);
    }
};

class TLista : public TKMQuery {
public:
    TLista(TSLVBuforTowarow& bufor, const TSLVWarunkiListyTowarow& warunki)
    {
        SetLink(&bufor);
        GetParams().Add("Warunki")->SetAsPointer(&warunki);
        Open();
    }
    // The fields of all rows, as today's values: "a b|c d"; "-" is null.
    AnsiString Tekst(const AnsiString& pola)
    {
        AnsiString tekst;
        for (First(); !GetEnd(); Next())
            tekst += (GetPosition() ? "|" : "") + Wiersz(*this, pola);
        return tekst;
    }
    static AnsiString Wiersz(const TKMQuery& zapytanie, const AnsiString& pola)
    {
        AnsiString tekst, pole;
        for (int i = 0; !(pole = TxTools(pola).SelectWord(i, ' ')).IsEmpty(); i++) {
            const TMField* const wartosc = zapytanie.FieldByName(pole);
            tekst += (i ? " " : "") + (wartosc->GetIsNull() ? "-" : wartosc->GetAsString());
        }
        return tekst;
    }
};

class TTowarySklepu : public TPoUpgrade {
protected:
    TTowarySklepu()
    {
        for (const AnsiString& sql : SklepPrzykladowy::WierszePoUpgradzie(GetParam()))
            Slv.ExecSQL(sql);
    }
    AnsiString Lista(const TSLVWarunkiListyTowarow& warunki, const AnsiString& pola = "TowId")
    {
        return TLista(Bufor(), warunki).Tekst(pola);
    }
    AnsiString Towar(int towId, const AnsiString& pola)
    {
        Bufor().ZablokujNaTowarze(towId);
        const AnsiString tekst = TLista::Wiersz(*Bufor().FUQTowary, pola);
        Bufor().Odblokuj();
        return tekst;
    }
    TSLVBuforTowarow& Bufor()
    {
        if (!FBufor) {
            FBufor = std::make_unique<TSLVBuforTowarow>(nullptr, &Slv);
            FBufor->WczytajWszystko(sposobTowId, {}, nullptr);
        }
        return *FBufor;
    }

    std::unique_ptr<TSLVBuforTowarow> FBufor;
};
