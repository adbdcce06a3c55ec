#include "sposoby_sortowania.h"

#include <map>

#include "kolejnosc_tekstow.h"
#include "wsparcie/wsparcie.h"

namespace {

// One goods with the given values; its other fields are null.
class TJedenTowar : public TTowary {
public:
    explicit TJedenTowar(const std::map<TPoleTowaru, AnsiString>& wartosci)
    {
        for (int i = 0; i < polaTowaruRazem; i++) {
            const auto pole = static_cast<TPoleTowaru>(i);
            TMColumn& kolumna = FWartosci.emplace_back(polaTowaru[i].Nazwa, polaTowaru[i].Typ);
            const auto wartosc = wartosci.find(pole);
            if (wartosc == wartosci.end())
                kolumna.AddNull();
            else if (kolumna.GetType() == ftText)
                kolumna.AddText(wartosc->second.Bytes());
            else if (kolumna.GetType() == ftInteger)
                kolumna.AddInteger(ToInt(wartosc->second));
            else
                kolumna.AddFloat(std::stod(wartosc->second.Bytes()));
        }
        FKolumny = &FWartosci;
    }
    int MiejsceWSlowniku(TSlownikTowaru slownik, size_t) const override { return 10 + slownik; }
    std::optional<int> WartoscParametru(int kolumna, size_t) const override
    {
        return kolumna == 1 ? std::optional(7) : std::nullopt;
    }

private:
    TMRows FWartosci;
};

}    // namespace

TEST(SposobySortowania, Klucze)
{
    const struct {
        int sposob;
        std::map<TPoleTowaru, AnsiString> towar;
        double liczba;
        const char* tekst;
    } przypadki[] = {
        {0, {{poleNazwa, "Sok"}}, 0, ""},
        {87, {{poleNazwa, "Sok"}}, 0, ""},
        {-1, {{poleNazwa, "Sok"}}, 0, ""},
        {4, {{poleNazwa, "Sok"}}, 13, "Sok"},
        {72, {}, 14, ""},
        {8, {{poleNazwa, "Sok"}, {poleKod, "590"}}, 0, "590"},
        {9, {}, 0, "0"},
        {9, {{poleObslugaPartii, "0"}}, 0, "1"},
        {21, {{poleMarza, "0.25"}}, 0.25, ""},
        {21, {{poleMarza, "0.25"}, {poleOpcjaMarzy, "1"}}, 0.2, ""},
        {21, {{poleMarza, "-1"}, {poleOpcjaMarzy, "1"}}, 0, ""},
        {22, {{poleCenaEw, "2"}, {poleCenaDet, "0"}}, -199, ""},
        {22, {{poleCenaEw, "2"}, {poleCenaDet, "3"}}, 0.3333, ""},
        {32, {{poleCenaDet, "1.00004"}}, 1, ""},
        {33, {{poleCenaDet, "10"}, {poleStawka, "-5"}}, 100000, ""},
        {33, {{poleCenaDet, "10"}, {poleStawka, "2300"}}, 123000, ""},
        {42, {}, 1, ""},
        {42, {{polePoziomCen, "2"}}, 0, ""},
        {47, {{poleRezerwa2, " 0; 5 ;10,5;20"}}, 10.5, ""},
        {48, {{poleRezerwa2, "0;5"}}, 0, ""},
        {51, {{poleRezerwa2, "0; 5 ;x"}}, 5, ""},
        {62, {}, 0, "0"},
        {63, {}, 7, "1"},
        {74, {{poleZywnosc, "2"}}, 2, ""},
        {76, {{poleStanMinWMagCentr, "1234"}}, 1234, ""},
        {78, {{poleNajnizszeCenySp, "1.5;-2;x;4"}}, 1.5, ""},
        {81, {{poleNajnizszeCenySp, "1.5;2"}, {poleStawka, "500"}}, 21000, ""},
        {82, {{poleNajnizszeCenySp, "1.5;-2;x;4"}}, 0, ""},
        {84, {{poleNajnizszeCenySp, "1.5;-2;x;4;5"}}, 4, ""},
        {86, {{poleLokalizacja, "A1"}}, 0, "A1"},
    };
    for (const auto& p : przypadki) {
        const TJedenTowar towar(p.towar);
        const TKluczTowaru klucz = KluczTowaru(towar, 0, TSLVSposobSortowaniaTowarow{p.sposob});
        EXPECT_EQ(klucz.Liczba, p.liczba) << p.sposob;
        EXPECT_EQ(klucz.Tekst, p.tekst) << p.sposob;
    }
}

TEST(KolejnoscTekstow, PolskieLiteryZaZwyklymi)
{
    const char* const kolejne[] = {"", " ", "1", "a", "ab", "aż", "ą", "b", "l", "łA", "Łb", "m", "z", "ź", "Ż", "ß"};
    std::string poprzedni;
    for (size_t i = 0; i < std::size(kolejne); i++) {
        const AnsiString tekst = kolejne[i];
        std::string klucz;
        DopiszKluczTekstu(klucz, tekst.Bytes());
        EXPECT_EQ(PorownajTekstyTowarow(tekst.Bytes(), AnsiUpperCase(tekst).Bytes()), 0) << kolejne[i];
        if (i > 0) {
            EXPECT_LT(PorownajTekstyTowarow(AnsiString(kolejne[i - 1]).Bytes(), tekst.Bytes()), 0) << kolejne[i];
            EXPECT_GT(PorownajTekstyTowarow(tekst.Bytes(), AnsiString(kolejne[i - 1]).Bytes()), 0) << kolejne[i];
            EXPECT_LT(poprzedni, klucz) << kolejne[i];
        }
        poprzedni = klucz;
    }
}
