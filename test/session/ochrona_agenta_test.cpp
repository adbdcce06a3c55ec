#include <mutex>
#include <thread>

#include "USLVDBEr.h"
#include "rtl/Files.h"
#include "rtl/Program.h"
#include "tollib/TdtTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/stanowisko.h"

namespace {

constexpr int agent = 14;

class OchronaAgenta : public TPrzezBaze {
protected:
    OchronaAgenta()
    {
        Slv.ExecSQL("delete from SesjaAktywna");
        TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", Programy.Sciezka()}});
        Zaloguj(Agent);
    }

    static void Zaloguj(TSLVBazaDanych& baza)
    {
        Polacz(baza, "Sklep");
        baza.FUzId = 1;
        baza.FSesjaId = baza.WewnZarejestrujPoczatekSesji();
    }
    static int Rozpocznij(TSLVBazaDanych& baza)
    {
        return KodBledu([&] { baza.RozpocznijOchroneAgenta(); });
    }
    static int Kontynuuj(TSLVBazaDanych& baza)
    {
        return KodBledu([&] { baza.KontynuujOchroneAgenta(); });
    }
    // As if the agent of this session had given its last sign of life so long ago; below zero: in the future.
    void Postarz(int sesjaId, int minuty)
    {
        const AnsiString czas = TdtTools(Slv.PobierzCzasSerwera() - Minutes(minuty)).ToString(10);
        Slv.ExecSQL("update SesjaAktywna set Aktywnosc = '" + czas + "' where SesjaId = " + ToText(sesjaId));
    }
    AnsiString Wpisy() { return Wynik("select SesjaId from SesjaAktywna order by SesjaId"); }

    const TTymczasowyFolder Programy;
    TSLVBazaDanych Agent{agent, "7.9.1.0", 0}, Drugi{agent, "7.9.1.0", 0};
    uint32_t Milisekundy = 100000;

private:
    TSubstitute<std::function<uint32_t()>> FZegar{Seams::Ticks, [this] { return Milisekundy; }};
};
NA_SERWERACH(OchronaAgenta);

}    // namespace

TEST_P(OchronaAgenta, TylkoJeden)
{
    EXPECT_EQ(Rozpocznij(Slv), bladBrakPolaczenia);    // nobody has logged in there
    EXPECT_EQ(Rozpocznij(Agent), 0);
    EXPECT_EQ(Wynik("select SesjaId, Wylacznosc, IdProcesu from SesjaAktywna"),
              ToText(Agent.FSesjaId) + ",0," + ToHex(Program::Id(), 8));

    Zaloguj(Drugi);
    const struct {
        int minuty, wynik;
    } przypadki[] = {{9, bladAgentPracuje}, {-60, bladAgentPracuje}, {-1441, 0}, {11, 0}};
    for (const auto& [minuty, wynik] : przypadki) {
        Slv.ExecSQL("delete from SesjaAktywna");
        EXPECT_EQ(Rozpocznij(Agent), 0);
        Postarz(Agent.FSesjaId, minuty);
        EXPECT_EQ(Rozpocznij(Drugi), wynik) << minuty;
        EXPECT_EQ(Wpisy(), ToText((wynik ? Agent : Drugi).FSesjaId)) << minuty;
    }
    try {
        Agent.RozpocznijOchroneAgenta();
        FAIL();
    } catch (const ESLVDBError& blad) {
        EXPECT_GE(blad.GetDodatek().Find(" / ADMIN / " + ToText(Drugi.FSesjaId) + " / 20"), 0)
            << blad.GetDodatek().Utf8();
    }
    Drugi.Odlacz();
    EXPECT_EQ(Rozpocznij(Agent), 0);
}

TEST_P(OchronaAgenta, WpisInnegoWatkuNieJestTransakcja)
{
    std::unique_lock wpis(Agent.FLinkGlowny->InUse);
    Agent.FLinkGlowny->StartTransaction();
    std::thread watek([&] { EXPECT_EQ(Rozpocznij(Agent), 0); });
    Pause(50);
    Agent.FLinkGlowny->Commit();
    wpis.unlock();
    watek.join();
}

TEST_P(OchronaAgenta, ZnakiZycia)
{
    EXPECT_EQ(Kontynuuj(Agent), bladAgentUtracilWpis);    // it never began
    EXPECT_EQ(Rozpocznij(Agent), 0);
    Postarz(Agent.FSesjaId, 5);
    const AnsiString stary = Wynik("select Aktywnosc from SesjaAktywna");
    Milisekundy += 14000;
    EXPECT_EQ(Kontynuuj(Agent), 0);
    EXPECT_EQ(Wynik("select Aktywnosc from SesjaAktywna"), stary);
    Milisekundy += 1000;
    Agent.StartTransakcji();
    EXPECT_EQ(Kontynuuj(Agent), 0);
    Agent.KoniecTransakcji();
    EXPECT_NE(Wynik("select Aktywnosc from SesjaAktywna"), stary);

    Postarz(Agent.FSesjaId, 11);
    Zaloguj(Drugi);
    EXPECT_EQ(Rozpocznij(Drugi), 0);
    Milisekundy += 15000;
    EXPECT_EQ(Kontynuuj(Agent), bladAgentDrugiWpis);
    EXPECT_EQ(Kontynuuj(Agent), 0);    // not asked again yet
    EXPECT_EQ(Kontynuuj(Drugi), 0);
}

TEST_P(OchronaAgenta, NotatkaPoAwaryjnymKoncu)
{
    const AnsiString teraz = TdtTools(Now()).ToString(13), dawno = TdtTools(Now() - Minutes(11)).ToString(13);
    EXPECT_EQ(Rozpocznij(Agent), 0);
    const AnsiString sesja = ToText(Agent.FSesjaId);
    Zaloguj(Drugi);
    for (const AnsiString& notatka : {dawno + "\r\nSklep\r\n" + sesja, teraz + "\r\nMagazyn\r\n" + sesja,
                                      teraz + "\r\nSklep\r\nx", AnsiString("x\r\nSklep\r\n") + sesja, AnsiString()}) {
        Programy.Zapisz("SlvAgent.snt", notatka.Utf8());
        EXPECT_EQ(Rozpocznij(Drugi), bladAgentPracuje) << notatka.Utf8();
        EXPECT_FALSE(Files::Exists(Programy.Sciezka("SlvAgent.snt"))) << notatka.Utf8();
    }

    Programy.Zapisz("SlvAgent.snt", std::string(500, 'x'));
    TSLVBazaDanych::AwaryjnieZakonczOchronyAgenta(Agent.FSesjaId, " SKLEP ");
    EXPECT_EQ(Rozpocznij(Drugi), 0);
    EXPECT_EQ(Wpisy(), ToText(Drugi.FSesjaId));

    // Without a programs folder the note has no place.
    TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", "Programy"}});
    EXPECT_EQ(KodBledu([] { TSLVBazaDanych::AwaryjnieZakonczOchronyAgenta(1, "Sklep"); }), bladBrakPliku);
    EXPECT_EQ(Rozpocznij(Agent), bladAgentPracuje);
}
