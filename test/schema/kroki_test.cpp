#include "kroki.h"

#include "rtl/Exceptions.h"
#include "wsparcie/struktura.h"

namespace {

struct TWlasnySklep {
    const TProbnaBaza Sklep{TNaSerwerach::GetParam()};
};

class KrokiNaSerwerach : TWlasnySklep, public TPrzezBaze {
protected:
    KrokiNaSerwerach() : TPrzezBaze(Sklep) {}

    // Every step is tried, so that one report shows all that fail.
    void WykonajWszystkie()
    {
        for (const Krok& krok : KrokiStruktury())
            try {
                WykonajKrok(Slv, krok);
            } catch (const Exception& blad) {
                ADD_FAILURE() << krok.modId << ": " << OpisBledu(blad);
            }
    }

    static std::string OpisBledu(const Exception& blad)
    {
        const auto* zTematami = dynamic_cast<const EMException*>(&blad);
        return (zTematami ? zTematami->MacDescription() : blad.GetMessage()).Utf8();
    }
};
NA_SERWERACH(KrokiNaSerwerach);

}    // namespace

TEST_P(KrokiNaSerwerach, ZachowujaWierszeIMogaBiecPonownie)
{
    const TWierszeTabel wiersze = WierszeTabel(Slv);
    WykonajWszystkie();
    EXPECT_EQ(ZgubioneWiersze(Slv, wiersze), "");

    const TOpisStruktury kolumny = Kolumny(Slv), klucze = Klucze(Slv);
    const std::set<std::string> indeksy = Indeksy(Slv);
    WykonajWszystkie();
    EXPECT_EQ(Roznice(kolumny, Kolumny(Slv)), "");
    EXPECT_EQ(Roznice(klucze, Klucze(Slv)), "");
    EXPECT_EQ(indeksy, Indeksy(Slv));
}
