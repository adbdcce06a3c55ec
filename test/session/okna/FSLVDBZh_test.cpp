#include "FSLVDBZh.h"

#include "USLVDBEr.h"
#include "session/okna/zaplecze.h"

namespace {

class ZmianaHasla : public Zaplecze {
protected:
    ZmianaHasla()
    {
        TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", {{"Log", Programy.Sciezka("slv.log")}});
        Zasady(false, false);
        PrzemianujAdmina("ADMIN");
        Podglad.ExecSQL("update Uzytkownik set KodKasjera = '4001' where UzId = 1");
        Slv.Polacz("Sklep", 1, "admin", "admin", false);
        Podglad.ExecSQL("delete from Zmiana");
    }
    void Zasady(bool wielkoscLiter, bool silne)
    {
        Podglad.ExecSQL("delete from Konfig where ParGrupa = 'UserPWDCfg'");
        Podglad.ExecSQL("insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ('UserPWDCfg', 'CaseSensitive', '" +
                        ToText(wielkoscLiter) + "'), ('UserPWDCfg', 'StrongPWD', '" + ToText(silne) + "')");
    }
    void Wypelnij(const AnsiString& stare, const AnsiString& nowe)
    {
        Wpisz(stare);
        Wpisz(nowe);
        Wpisz(nowe);    // Enter in the last field confirms
    }
    bool CzyHaslo(const AnsiString& haslo)
    {
        return Slv.CzyZgadzaSieHasloUzytkownika("ADMIN", haslo, Slv.ZakodowaneHasloBiezacegoUzytkownika());
    }
};
NA_SERWERACH(ZmianaHasla);

}    // namespace

TEST_P(ZmianaHasla, WlasneHaslo)
{
    Wypelnij("admin", "Admin");
    D.Answer("OK", "Nowe hasło musi różnić się od starego.");
    D.Then([&](TForm& okno) {
        EXPECT_EQ(&Kontrolka<TSLVEdit>(okno, "EdNoweHaslo"), okno.GetActiveControl());
        D.Type("nowe");
        D.Key(vkReturn);
        D.Type("now");
        D.Key(vkF2);    // not the same yet
        D.Type("e");
        D.Key(vkF2);
    });
    EXPECT_TRUE(Slv.ZmianaHasla(0));
    EXPECT_TRUE(CzyHaslo("NOWE"));
    EXPECT_EQ("4", Wynik("select Akcja from Zmiana"));

    Wpisz("nowe", vkEscape);
    EXPECT_FALSE(Slv.ZmianaHasla(0));
    for (int i = 0; i < 3; i++) {
        Wypelnij("zle", "inne");
        D.Answer("OK", "Złe hasło użytkownika");
    }
    EXPECT_EQ(bladZleHaslo, KodBledu([&] { Slv.ZmianaHasla(0); }));
    EXPECT_TRUE(CzyHaslo("nowe"));
}

TEST_P(ZmianaHasla, SilneTylkoGdyLiczaSieLitery)
{
    Zasady(false, true);
    Wypelnij("admin", "slabe");
    EXPECT_TRUE(Slv.ZmianaHasla(0));

    Zasady(true, true);
    Wypelnij("slabe", "Slabe123");
    D.Answer("OK", "Proszę wpisać jakieś silne hasło");
    D.Then([&](TForm& okno) {
        const int pelny = Kontrolka<TShape>(okno, "ShpPrgr2").GetWidth() - 2;
        const auto& pasek = Kontrolka<TShape>(okno, "ShpPrgr1");
        EXPECT_EQ(0, pasek.GetWidth());
        D.Type("Silne123");
        EXPECT_EQ(pelny * 4 / 5, pasek.GetWidth());
        D.Type("!");
        EXPECT_EQ(pelny, pasek.GetWidth());
        D.Key(vkReturn);
        D.Type("Silne123!");
        D.Key(vkReturn);
    });
    EXPECT_TRUE(Slv.ZmianaHasla(0));
    EXPECT_TRUE(CzyHaslo("Silne123!"));
    EXPECT_FALSE(CzyHaslo("silne123!"));
}

TEST_P(ZmianaHasla, PusteTylkoNaZyczenie)
{
    Wpisz("admin", vkF2);
    D.Answer("NO", "Nowe hasło jest puste");
    D.Then([&](TForm&) { D.Key(vkF2); });
    D.Answer("YES", "Nowe hasło jest puste");
    EXPECT_TRUE(Slv.ZmianaHasla(0));
    EXPECT_TRUE(CzyHaslo(""));
}

// Stored, all such letters would be the same one.
TEST_P(ZmianaHasla, ObceLitery)
{
    D.Then([&](TForm&) {
        D.Type("admin");
        D.Key(vkReturn);
        D.Type("пароль");
        D.Key(vkReturn);
        D.Type("ключик");
        D.Key(vkReturn);
    });
    D.Answer("OK", "znaki, których nie można zapisać");
    D.Then([&](TForm&) { D.Key(vkEscape); });
    EXPECT_FALSE(Slv.ZmianaHasla(0));
    EXPECT_TRUE(CzyHaslo("admin"));
}

TEST_P(ZmianaHasla, PrzemianowanyUzytkownik)
{
    PrzemianujAdmina("SZEF");
    Wypelnij("admin", "nowe");
    EXPECT_TRUE(Slv.ZmianaHasla(0));
    EXPECT_TRUE(Slv.CzyZgadzaSieHasloUzytkownika("SZEF", "nowe", Slv.ZakodowaneHasloBiezacegoUzytkownika()));
}

TEST_P(ZmianaHasla, KodKarty)
{
    Wypelnij("4001 ", "4002");
    D.Answer("OK", "Zły kod użytkownika");
    Wypelnij("4001", " 4001");
    D.Answer("OK", "Nowy kod musi różnić się od starego");
    Wpisz("4002 ");
    Wpisz("4002 ");
    EXPECT_TRUE(Slv.ZmienKodKarty(0));
    EXPECT_EQ("4002", Wynik("select KodKasjera from Uzytkownik where UzId = 1"));
    EXPECT_EQ("10", Wynik("select Akcja from Zmiana"));
}

TEST_P(ZmianaHasla, NieudanaNieZdradzaNiczego)
{
    Sterownik.Odmawiaj("update Uzytkownik set OstZmiana", 1, "[23000] Duplicate entry 'Sekret77' for key 'KodKasjera'");
    AnsiString slady;
    for (const auto zmien : {&TSLVBazaDanych::ZmianaHasla, &TSLVBazaDanych::ZmienKodKarty}) {
        Wypelnij(zmien == &TSLVBazaDanych::ZmianaHasla ? "admin" : "4001", "Sekret77");
        try {
            (Slv.*zmien)(0);
            ADD_FAILURE();
        } catch (const EMException& blad) {
            slady += blad.GetMessage() + blad.MacDescription();
        }
        AnsiString kontekst;
        slady += Slv.KontekstDump(kontekst) + kontekst;
    }
    EXPECT_FALSE(Slv.GetCzyWTransakcji());
    EXPECT_EQ("", Wynik("select Akcja from Zmiana"));
    slady += AnsiString(Programy.Odczytaj("slv.log"));
    EXPECT_GE(slady.Find("update Uzytkownik"), 0);
    for (const AnsiString& tajne : {AnsiString("Sekret77"), Slv.KodujHasloUzytkownika("ADMIN", "Sekret77")})
        EXPECT_LT(FindText(slady, tajne), 0) << slady.Utf8();

    Slv.FTylkoDoOdczytu = true;
    EXPECT_EQ(bladTylkoDoOdczytu, KodBledu([&] { Slv.ZmianaHasla(0); }));
    Slv.StartTransakcji();
    EXPECT_EQ(bladTransakcjaOtwarta, KodBledu([&] { Slv.ZmienKodKarty(0); }));
}

TEST_P(ZmianaHasla, PoZerwanymPolaczeniu)
{
    D.Then([&](TForm&) { Sterownik.OdmowPrzy(1, true); });
    Wypelnij("admin", "nowe");
    Wpisz("", vkEscape);
    EXPECT_FALSE(Slv.ZmianaHasla(0));
    EXPECT_EQ(std::vector<AnsiString>{"Połączenie nie jest aktywne"}, std::exchange(D.Errors, {}));
    EXPECT_EQ(" PL", Kto());
}
