#include "USlvTFlg.h"

#include "USLVDBEr.h"
#include "towary_sklepu.h"

class FlagiTowarow : public TPoUpgrade {
protected:
    FlagiTowarow() { Flagi.WczytajWszystko({}, nullptr); }
    AnsiString Wartosci(int sklepId, int towId, const AnsiString& pola, bool czytaj = false)
    {
        if (!Flagi.ZablokujNaFlagach(sklepId, towId, czytaj))
            return "brak";
        const AnsiString tekst = TLista::Wiersz(*Flagi.FUQFlagi, pola);
        Flagi.Odblokuj();
        return tekst;
    }
    AnsiString Dostawca(int sklepId, int towId)
    {
        AnsiString nazwa, nip;
        Flagi.ZablokujNaFlagach(sklepId, towId, false);
        const int kontrId = Flagi.PobierzDanePierwszegoDostawcyWBlokadzie(nazwa, nip);
        Flagi.Odblokuj();
        return ToText(kontrId) + " " + nazwa + " " + nip;
    }
    TSLVBuforFlagTowarow Flagi{&Slv};
};
NA_SERWERACH(FlagiTowarow);

TEST_P(FlagiTowarow, WartosciIDostawcy)
{
    EXPECT_EQ("1 3.99 3 2 3.89", Wartosci(1, 1, "BlokCenSp NarzCenaDet MinNarzDostawca IluNarzDostawcow StareCeny"));
    EXPECT_EQ("0 - - 0 -", Wartosci(1, 4, "BlokCenSp NarzCenaDet MinNarzDostawca IluNarzDostawcow StareCeny"));
    EXPECT_EQ("3 Piekarnia Przykładowa 2222222222", Dostawca(1, 1));
    EXPECT_EQ("-1  ", Dostawca(1, 4));
    Slv.ExecSQL("insert into SklepNarzDost (SklepId, TowId, KontrId) values (1, 4, 77)");
    Slv.ExecSQL("update SklepFlagi set Zmiana = getdate() where SklepId = 1 and TowId = 4");
    Flagi.WczytajZmiany({}, nullptr);
    EXPECT_EQ("77 ??? ???", Dostawca(1, 4));

    AnsiString pary;
    int sklepId = 0, towId = 0;
    for (int i = 0; Flagi.ZablokujNaKolejnychFlagach(i, sklepId, towId); i++) {
        pary += ToText(sklepId) + "," + ToText(towId) + " ";
        Flagi.Odblokuj();
    }
    EXPECT_EQ("1,1 1,4 2,1 ", pary);
    EXPECT_EQ(-1, sklepId);
}

TEST_P(FlagiTowarow, BrakujaceIZmienione)
{
    EXPECT_EQ("brak", Wartosci(2, 5, "TowId"));
    EXPECT_EQ(bladOdczytuFlag, KodBledu([&] { Wartosci(2, 5, "TowId", true); }));
    Slv.ExecSQL("insert into SklepFlagi (SklepId, TowId, NarzCenaDet, Zmiana) values (2, 5, 7.5, '2024-03-01')");
    EXPECT_EQ("7.5", Wartosci(2, 5, "NarzCenaDet", true));
    // Old prices of no shop.
    for (const char* sklep : {"x", "", "99999999999", "1a"})
        WykonajSQL(Slv, "insert into Zasob (Tabela, Id, Typ, Sciezka) values (1023, 1, {0}, 'y')", {sklep});
    TSLVBuforFlagTowarow nowe(&Slv);
    EXPECT_EQ(bladOdczytuFlag, KodBledu([&] { nowe.ZablokujNaFlagach(1, 1, true); }));
    nowe.UstalCzasAktualizacji();
    nowe.WczytajZmiany({}, nullptr);    // the first time everything
    EXPECT_TRUE(nowe.UstawSieNaFlagach(1, 1));
    EXPECT_EQ("3.89", nowe.FUQFlagi->FieldByName("StareCeny")->GetAsString());

    // Changed in the very second of the load.
    Slv.ExecSQL("update SklepFlagi set NarzCenaDet = 8, Zmiana = getdate() where SklepId = 2 and TowId = 5");
    Flagi.WczytajZmiany({}, nullptr);
    EXPECT_EQ("8", Wartosci(2, 5, "NarzCenaDet"));
    Slv.ExecSQL("delete from SklepFlagi where SklepId = 2 and TowId = 5");
    Flagi.WczytajWszystko({}, nullptr);
    EXPECT_EQ("brak", Wartosci(2, 5, "NarzCenaDet"));
}
