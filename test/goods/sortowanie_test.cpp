#include "klucze_towarow.h"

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
        {sposobTowId, {{poleNazwa, "Sok"}}, 0, ""},
        {sposobowSortowania, {{poleNazwa, "Sok"}}, 0, ""},
        {-1, {{poleNazwa, "Sok"}}, 0, ""},
        {sposobKategoria, {{poleNazwa, "Sok"}}, 13, "Sok"},
        {sposobKraj, {}, 14, ""},
        {sposobKod, {{poleNazwa, "Sok"}, {poleKod, "590"}}, 0, "590"},
        {sposobObslugaPartii, {}, 0, "0"},
        {sposobObslugaPartii, {{poleObslugaPartii, "0"}}, 0, "1"},
        {sposobMarza, {{poleMarza, "0.25"}}, 0.25, ""},
        {sposobMarza, {{poleMarza, "0.25"}, {poleOpcjaMarzy, "1"}}, 0.2, ""},
        {sposobMarza, {{poleMarza, "-1"}, {poleOpcjaMarzy, "1"}}, 0, ""},
        {sposobMarzaEf, {{poleCenaEw, "2"}, {poleCenaDet, "0"}}, -199, ""},
        {sposobMarzaEf, {{poleCenaEw, "2"}, {poleCenaDet, "3"}}, 0.3333, ""},
        {sposobCenaDet, {{poleCenaDet, "1.00004"}}, 1, ""},
        {sposobCenaDetBrutto, {{poleCenaDet, "10"}, {poleStawka, "-5"}}, 100000, ""},
        {sposobCenaDetBrutto, {{poleCenaDet, "10"}, {poleStawka, "2300"}}, 123000, ""},
        {sposobPoziomCen, {}, 1, ""},
        {sposobPoziomCen, {{polePoziomCen, "2"}}, 0, ""},
        {sposobMinRabatZReki, {{poleRezerwa2, " 0; 5 ;10,5;20"}}, 10.5, ""},
        {sposobMaxRabatZReki, {{poleRezerwa2, "0;5"}}, 0, ""},
        {sposobDodRabatNaKasach, {{poleRezerwa2, "0; 5 ;x"}}, 5, ""},
        {sposobWartParam1, {}, 0, "0"},
        {sposobWartParam2, {}, 7, "1"},
        {sposobZywnosc, {{poleZywnosc, "2"}}, 2, ""},
        {sposobStanMinWMagCentr, {{poleStanMinWMagCentr, "1234"}}, 1234, ""},
        {sposobNajnizszaCenaSp1, {{poleNajnizszeCenySp, "1.5;-2;x;4"}}, 1.5, ""},
        {sposobNajnizszaCenaSp2Brutto, {{poleNajnizszeCenySp, "1.5;2"}, {poleStawka, "500"}}, 21000, ""},
        {sposobNajnizszaCenaSp3, {{poleNajnizszeCenySp, "1.5;-2;x;4"}}, 0, ""},
        {sposobNajnizszaCenaSp4, {{poleNajnizszeCenySp, "1.5;-2;x;4;5"}}, 4, ""},
        {sposobLokalizacja, {{poleLokalizacja, "A1"}}, 0, "A1"},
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
