#include "tollib/TMUpdatableQuery.h"

#include "rtl/Exceptions.h"
#include "wsparcie/sterownik.h"
#include "wsparcie/wsparcie.h"

namespace {

// Prices in a query that finds a goods' row by its id, as the buffers do.
class ZmienianeZapytanie : public testing::Test {
protected:
    ZmienianeZapytanie()
    {
        Link.Open();
        Zapytanie.SetLink(&Link);
        for (const auto& [nazwa, typ] : {std::pair("Id", ftInteger), {"Nazwa", ftText}, {"Cena", ftExtended}}) {
            TMField* const pole = Zapytanie.GetFields().Add();
            pole->SetName(nazwa);
            pole->SetType(typ);
        }
        Zapytanie.OnProgress = [this](TMUpdatableQuery* q, int znacznik, int numer, int razem, int& miejsce) {
            const int id = q->FieldByName("Id")->GetAsInteger();
            if (id == Przerwij)
                throw Exception("przerwane");
            Przebieg += ToText(znacznik) + ":" + ToText(numer) + "/" + ToText(razem) + "+" + ToText(q->GetCount()) + " ";
            for (int i = 0; i < static_cast<int>(Znane.size()); i++)
                if (Znane[static_cast<size_t>(i)] == id)
                    miejsce = i;
            if (id == Pomin)
                miejsce = -1;
            else if (miejsce == static_cast<int>(Znane.size()))
                Znane.push_back(id);
        };
    }
    void Odpowiedz(std::initializer_list<AnsiString> kolumny, std::initializer_list<std::initializer_list<TWartosc>> wiersze)
    {
        Sterownik.Odpowiedz("select", kolumny, wiersze);
        Zapytanie.SetSQL("select");
    }
    AnsiString Wiersze()
    {
        AnsiString tekst;
        for (Zapytanie.First(); !Zapytanie.GetEnd(); Zapytanie.Next())
            tekst += Wiersz() + "|";
        return tekst;
    }
    AnsiString Wiersz()
    {
        AnsiString tekst;
        for (const char* pole : {"Id", "Nazwa", "Cena"})
            tekst += (Zapytanie.FieldByName(pole)->GetIsNull() ? "-" : Zapytanie.FieldByName(pole)->GetAsString()) + " ";
        return Trim(tekst);
    }

    TSterownik Sterownik{MSSQLSERVER};
    TMOdbcLink Link;
    TMUpdatableQuery Zapytanie;
    std::vector<int> Znane;
    AnsiString Przebieg;
    int Pomin = 0, Przerwij = 0;
};

TEST_F(ZmienianeZapytanie, ZmianyZastepujaCaleWierszeALubDochodza)
{
    Odpowiedz({"cena", "id", "nazwa", "nazwa"}, {{2.5, 1, "Mleko", "x"}, {nullptr, 2, "Chleb", "x"}});
    Zapytanie.Open();
    Zapytanie.LoadData(0);
    EXPECT_EQ("1 Mleko 2.5|2 Chleb -|", Wiersze());
    EXPECT_EQ("0:0/2+0 0:1/2+1 ", Przebieg);

    AnsiString zmiany;
    Zapytanie.OnBeforeChange = [&](auto*, int, int miejsce) { zmiany += ToText(miejsce) + " [" + Wiersz() + "] -> "; };
    Zapytanie.OnAfterChange = [&](auto*, int, int miejsce) { zmiany += ToText(miejsce) + " [" + Wiersz() + "] "; };
    Odpowiedz({"Id", "Nazwa"}, {{3, "Sól"}, {1, "Mleko 2%"}, {4, "Ser"}});
    Pomin = 4;
    Zapytanie.OpenUpdates();
    Zapytanie.LoadUpdates(3, false);
    EXPECT_EQ("1 Mleko 2.5|2 Chleb -|", Wiersze());
    Zapytanie.MoveUpdates(4);
    EXPECT_EQ("1 Mleko 2% -|2 Chleb -|3 Sól -|", Wiersze());
    EXPECT_EQ("2 [3 Sól -] 0 [1 Mleko 2.5] -> 0 [1 Mleko 2% -] ", zmiany);
}

TEST_F(ZmienianeZapytanie, WieleZmianNieZostawiaSladow)
{
    Odpowiedz({"Id", "Nazwa", "Cena"}, {{1, "Mleko", 2.5}, {2, "Chleb", 4.0}, {3, "", nullptr}});
    Zapytanie.Open();
    Zapytanie.LoadData(0);
    Zapytanie.OpenUpdates();    // all rows at once: none of the old ones stays
    Zapytanie.LoadUpdates(5, true);
    EXPECT_EQ(3u, RowCount(*Zapytanie.GetRows()));
    EXPECT_EQ("3  -", Wiersz());
    for (int i = 0; i < 50; i++) {
        Odpowiedz({"Id", "Nazwa", "Cena"}, {{2, ToText(i), i + 0.5}, {100 + i, "Nowy", 1.0}});
        Zapytanie.OpenUpdates();
        Zapytanie.LoadUpdates(5, true);
    }
    EXPECT_EQ(53, Zapytanie.GetCount());
    EXPECT_EQ("1 Mleko 2.5|2 49 49.5|3  -|100 Nowy 1|101 Nowy 1|", Wiersze().Substring(0, 49));
    EXPECT_LT(RowCount(*Zapytanie.GetRows()), 60u);
    Zapytanie.SetPosition(1);
    EXPECT_EQ("49", (*Zapytanie.GetRows())[1].AsString(Zapytanie.GetPlaces()[1]));
}

TEST_F(ZmienianeZapytanie, NieudaneLadowanieZostawiaWiersze)
{
    EXPECT_THROW(Zapytanie.OpenUpdates(), Exception);
    Odpowiedz({"Id", "Nazwa", "Cena"}, {{1, "Mleko", 2.5}, {2, "Chleb", 4.0}});
    Zapytanie.Open();
    Zapytanie.LoadData(0);
    Przerwij = 3;
    Odpowiedz({"Id", "Nazwa", "Cena"}, {{2, "Bułka", 1.0}, {3, "Ser", 5.0}});
    Zapytanie.OpenUpdates();
    EXPECT_THROW(Zapytanie.LoadData(0), Exception);
    EXPECT_EQ("1 Mleko 2.5|2 Chleb 4|", Wiersze());

    // All rows at once: those of a second query.
    TMUpdatableQuery nowe;
    TMField* const pole = nowe.GetFields().Add();
    pole->SetName("Id");
    pole->SetType(ftInteger);
    nowe.SetLink(&Link);
    nowe.SetSQL("select");
    nowe.Open();
    nowe.LoadData(0);
    TMField* const nazwa = Zapytanie.FieldByName("Nazwa");
    Zapytanie.TakeRows(nowe);
    EXPECT_EQ("2 Bułka 1|3 Ser 5|", Wiersze());
    Zapytanie.SetPosition(1);
    EXPECT_EQ("Ser", nazwa->GetAsString());
    Zapytanie.SetNoPosition();
    EXPECT_TRUE(nazwa->GetIsNull());
    EXPECT_EQ("", nazwa->GetAsString());
    EXPECT_EQ(0, nowe.GetCount());
}

}
