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
void WykonajWszystkie(TSLVBazaDanych& baza, int od = 0)
{
    for (const Krok& krok : KrokiStruktury())
        try {
            if (krok.modId >= od)
                WykonajKrok(baza, krok);
        } catch (const Exception& blad) {
            ADD_FAILURE() << krok.modId << ": " << OpisBledu(blad);
        }
}

// A till that comes in between any two changes of an upgrade: it stores a rule of a document and changes an older one,
// where the tables let it at once.
class TKasa {
public:
    explicit TKasa(const TProbnaBaza& sklep) : FLink(sklep.Polacz())
    {
        FLink->ExecSQL(sklep.Rodzaj == MYSQL ? "set innodb_lock_wait_timeout = 0, lock_wait_timeout = 0"
                                             : "set lock_timeout to 1");
        for (int i = 1; i <= 300; ++i)
            FLink->ExecSQL("insert into Dok (DokId, TypDok) values (" + ToText(i) + ", 1)");
    }
    void Pilnuj(TSLVBazaDanych& baza)
    {
        baza.FLinkGlowny->OnQuery = [this, dalej = baza.FLinkGlowny->OnQuery](auto* link, AnsiString& sql, auto* parametry,
                                                                              auto kontekst, auto* blad) {
            dalej(link, sql, parametry, kontekst, blad);
            if (kontekst == qcBeforeExecSQL && sql.Find("Regula") >= 0)
                Sprzedaj();
        };
    }
    AnsiString Zapisane() const { return ToText(FWiersze) + "," + ToText(FWartosc); }

private:
    void Sprzedaj()
    {
        if (!FJestRegula)
            FJestRegula = Zapisz("insert into Regula (Typ, Priorytet, Zmiana, Aktywny) values (1, 1, getdate(), 1)");
        FWiersze += Zapisz("insert into RegulaDok (DokId, RegulaId) values (" + ToText(FWiersze + 1) + ", 1)");
        if (FWiersze > 0 && Zapisz("update RegulaDok set Wartosc = " + ToText(FWartosc + 1) + " where DokId = 1"))
            ++FWartosc;
    }
    bool Zapisz(const AnsiString& sql)
    {
        try {
            FLink->ExecSQL(sql);
            return true;
        } catch (const Exception&) {
            return false;
        }
    }

    const std::unique_ptr<TMOdbcLink> FLink;
    bool FJestRegula = false;
    int FWiersze = 0, FWartosc = 0;
};

struct TWlasnySklep {
    const TProbnaBaza Sklep{TNaSerwerach::GetParam()};
};
class Kroki : protected TWlasnySklep, public TPrzezBaze {
protected:
    Kroki() : TPrzezBaze(Sklep) {}
};
NA_SERWERACH(Kroki);

}    // namespace

TEST_P(Kroki, ZachowujaWierszeIMogaBiecPonownie)
{
    const TWierszeTabel wiersze = WierszeTabel(Slv);
    TKasa kasa(Sklep);
    kasa.Pilnuj(Slv);
    WykonajWszystkie(Slv);
    EXPECT_EQ(Wiersze(Slv, "select count(*), max(Wartosc) from RegulaDok"), kasa.Zapisane());
    EXPECT_EQ(ZgubioneWiersze(Slv, wiersze), "");
    const TObrazStruktury struktura(Slv);
    WykonajWszystkie(Slv);
    EXPECT_EQ(Roznice(struktura, TObrazStruktury(Slv)), "");

    // A table that was changed where it stands is like one made today.
    for (const char* tabela : {"RegulaDokSzczeg", "RegulaDok", "SklepRegulaDokSzczeg", "SklepRegulaDok"})
        Slv.ExecSQL(AnsiString("drop table ") + tabela);
    WykonajWszystkie(Slv, 1210);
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
        TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
        Polacz(baza, "Sklep");
        WykonajWszystkie(baza);
        return TObrazStruktury(baza);
    };
    EXPECT_EQ(Roznice(utworz(POSTGRESQL_8_0), utworz(MYSQL)), "");
}
