#include "kroki.h"

#include "rtl/Exceptions.h"
#include "sklep_przykladowy.h"
#include "wsparcie/struktura.h"

namespace {

std::string OpisBledu(const Exception& blad)
{
    const auto* zTematami = dynamic_cast<const EMException*>(&blad);
    return (zTematami ? zTematami->MacDescription() : blad.GetMessage()).Utf8();
}

// Every step is tried, so that one report shows all that fail.
void WykonajWszystkie(TSLVBazaDanych& baza)
{
    for (const Krok& krok : KrokiStruktury())
        try {
            WykonajKrok(baza, krok);
        } catch (const Exception& blad) {
            ADD_FAILURE() << krok.modId << ": " << OpisBledu(blad);
        }
}

struct TWlasnySklep {
    const TProbnaBaza Sklep{TNaSerwerach::GetParam()};
};
class Kroki : TWlasnySklep, public TPrzezBaze {
protected:
    Kroki() : TPrzezBaze(Sklep) {}
};
NA_SERWERACH(Kroki);

}    // namespace

TEST_P(Kroki, ZachowujaWierszeIMogaBiecPonownie)
{
    const TWierszeTabel wiersze = WierszeTabel(Slv);
    WykonajWszystkie(Slv);
    EXPECT_EQ(ZgubioneWiersze(Slv, wiersze), "");
    const TObrazStruktury struktura(Slv);
    WykonajWszystkie(Slv);
    EXPECT_EQ(Roznice(struktura, TObrazStruktury(Slv)), "");
}

TEST(KrokiBezWierszy, TaSamaStrukturaNaObuSerwerach)
{
    const TWlasneUstawienia ustawienia;
    const auto utworz = [](TSLVRodzajBazyDanych rodzaj) {
        const TProbnaBaza sklep(rodzaj, TProbnaBaza::pusta);
        sklep.ZapiszPolaczenie("Sklep");
        for (const auto link = sklep.Polacz(); const AnsiString& sql : SklepPrzykladowy::Tabele(rodzaj))
            link->ExecSQL(sql);
        TSLVBazaDanych baza(3, "7.9.1.0", 0);
        Polacz(baza, "Sklep");
        WykonajWszystkie(baza);
        return TObrazStruktury(baza);
    };
    EXPECT_EQ(Roznice(utworz(POSTGRESQL_8_0), utworz(MYSQL)), "");
}
